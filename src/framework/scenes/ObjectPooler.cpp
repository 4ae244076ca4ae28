/*
 * Manages pools of copies, one pool for each sorting tag. Initialize builds them and must run
 * before the others have anything to work with; Generate moves a copy from Sleeping to Active, and
 * DisableObject moves it back, finding the pool by the tag that the copy carries. References to
 * copies can turn empty when an object dies elsewhere, so dead ones are dropped before counting or
 * handing out.
 */
#include "framework/scenes/ObjectPooler.h"

#include <algorithm>
#include <stdexcept>
#include <utility>

#include "engine/scene/Instantiate.h"

namespace quillon {

Task<> ObjectPooler::Initialize(std::vector<PoolableType> poolableTypes) {
  // Only sleeping copies are destroyed. Those still out stay in the scene, but no pool lists them
  // as active any more, so DisableObject ignores them.
  for (const auto& [tag, pool] : std::exchange(pools_, {})) {
    for (const Ref<Object>& copy : pool.Sleeping) {
      if (copy) copy->Destroy();
    }
  }
  for (PoolableType& type : poolableTypes) {
    for (const auto& [tag, pool] : pools_) {
      if (tag == type.SortingTag || pool.Type.Template == type.Template) {
        throw std::invalid_argument("there is a pool of " + type.TypeName + " already");
      }
    }
    Object* parent = &Owner();
    if (UseParentTransforms) parent = &Object::Make(type.TypeName + " Parent", parent);
    // Tag and count are read out first, because type is moved into the pool before they are used.
    std::string tag = type.SortingTag;
    std::int32_t count = type.InitSize;
    pools_[tag] = {std::move(type), parent, {}, {}};
    co_await AddToPool(tag, count);
    if (IsObjectDestroyed()) co_return;
  }
}

Task<> ObjectPooler::AddToPool(std::string sortingTag, std::int32_t count) {
  for (std::int32_t i = 0; i < count; ++i) {
    Pool& pool = Get(sortingTag);  // which may be another one after each wait
    Object& copy = MakeCopy(pool);
    copy.SetActive(false);
    pool.Sleeping.push_back(copy);
    // Waits after the first copy and then after every fifth: 12 copies pause after numbers 1, 6
    // and 11.
    if (i % 5 == 0) co_await NextFrame();
    if (IsObjectDestroyed()) co_return;
  }
}

Task<> ObjectPooler::CheckToResizePool(std::string sortingTag, std::int32_t requiredCount) {
  Pool& pool = Get(sortingTag);
  ForgetDead(pool);
  std::int32_t extra = std::int32_t(pool.Sleeping.size() + pool.Active.size()) - requiredCount;
  // With 30 copies, a need of 35 adds 5, a need of 11 changes nothing, and a need of 10 asks for
  // 20 to go.
  if (extra < 0) {
    co_await AddToPool(sortingTag, -extra);
  } else if (extra >= MIN_EXTRA_COUNT_TO_DECREASE_SIZE) {
    RemoveFromPool(pool, extra);
  }
}

void ObjectPooler::RemoveFromPool(Pool& pool, std::int32_t count) {
  // All or nothing: if fewer copies sleep than should go, none is removed, and active ones are
  // never touched.
  if (std::int32_t(pool.Sleeping.size()) < count) return;
  for (std::int32_t i = 0; i < count; ++i) {
    Ref<Object> oldest = pool.Sleeping.front();
    pool.Sleeping.pop_front();
    oldest->SetParent(nullptr);
    oldest->Destroy(2 + 0.05 * i);
  }
}

Object* ObjectPooler::Generate(std::string_view sortingTag, Vec3 position, Vec3 rotation) {
  auto found = pools_.find(sortingTag);
  if (found == pools_.end()) return nullptr;
  Pool& pool = found->second;
  // Copies can die with a parent that somebody else gave them.
  while (!pool.Sleeping.empty() && !pool.Sleeping.front()) pool.Sleeping.pop_front();

  Ref<Object> copy;
  if (!pool.Sleeping.empty()) {
    copy = pool.Sleeping.front();
    pool.Sleeping.pop_front();
  } else if (pool.Type.AutoExpand) {
    copy = MakeCopy(pool);
  } else {
    return nullptr;
  }
  // The copy is placed and listed as active before it is shown, so whatever reacts to its
  // activation finds it in position and may already give it back.
  copy->Place().SetPosition(position);
  copy->Place().SetLocalRotation(rotation);
  pool.Active.insert(copy);
  copy->SetActive(true);
  return copy.Get();
}

Object* ObjectPooler::Generate(const Object& original, Vec3 position, Vec3 rotation) {
  for (const auto& [tag, pool] : pools_) {
    if (pool.Type.Template.Get() == &original) return Generate(tag, position, rotation);
  }
  return nullptr;
}

void ObjectPooler::DisableObject(Object& object) {
  auto pool = pools_.find(object.Tag());
  // Erasing doubles as the ownership check. Giving a copy back twice does nothing the second time;
  // otherwise it would sleep in the queue twice and be handed out to two callers.
  if (pool == pools_.end() || !pool->second.Active.erase(object)) return;
  object.SetActive(false);
  pool->second.Sleeping.push_back(object);
}

ObjectPooler::Pool& ObjectPooler::Get(const std::string& sortingTag) {
  auto pool = pools_.find(sortingTag);
  if (pool == pools_.end()) throw std::invalid_argument("there is no pool of " + sortingTag);
  return pool->second;
}

Object& ObjectPooler::MakeCopy(const Pool& pool) {
  Object& copy = Instantiate(*pool.Type.Template, pool.Parent.Get());
  copy.SetTag(pool.Type.SortingTag);
  return copy;
}

void ObjectPooler::ForgetDead(Pool& pool) {
  std::erase_if(pool.Sleeping, [](const Ref<Object>& copy) { return !copy; });
  std::erase_if(pool.Active, [](const Ref<Object>& copy) { return !copy; });
}

}  // namespace quillon
