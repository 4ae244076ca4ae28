#pragma once
#include <cstdint>
#include <deque>
#include <map>
#include <string>
#include <string_view>
#include <unordered_set>
#include <vector>

#include "engine/core/Task.h"
#include "engine/scene/Object.h"

namespace quillon {

/// One kind of pooled object.
struct PoolableType {
  std::string TypeName;
  Ref<Object> Template;
  std::string SortingTag;  ///< every copy carries it
  std::int32_t InitSize = 0;
  bool AutoExpand = false;  ///< makes another copy when none is left
};

/// Keeps copies of templates ready, so that what appears often is not made anew each time. A copy sleeps in its pool,
/// is taken out, and is given back.
class ObjectPooler : public Component {
 public:
  /// How many copies may be too many before some go.
  static constexpr std::int32_t MIN_EXTRA_COUNT_TO_DECREASE_SIZE = 20;

  bool UseParentTransforms = false;  ///< an object for each kind, with its copies below it
  using Members = Fields<Field<&ObjectPooler::UseParentTransforms>>;

  // Copies are made over several frames. An unknown or repeated kind fails the task.
  /// Begins anew: copies of earlier pools are forgotten.
  Task<> Initialize(std::vector<PoolableType> poolableTypes);
  Task<> CheckToResizePool(std::string sortingTag, std::int32_t requiredCount);

  /// Takes a copy out; none if the pool is empty, or if there is no such pool.
  Object* Generate(std::string_view sortingTag, Vec3 position = {}, Vec3 rotation = {});
  Object* Generate(const Object& original, Vec3 position = {}, Vec3 rotation = {});
  /// Gives a copy back. Anything else is left alone.
  void DisableObject(Object& object);

 private:
  struct Pool {
    PoolableType Type;
    Ref<Object> Parent;
    std::deque<Ref<Object>> Sleeping;
    std::unordered_set<Ref<Object>> Active;
  };

  Pool& Get(const std::string& sortingTag);
  static Object& MakeCopy(const Pool& pool);
  static void ForgetDead(Pool& pool);
  Task<> AddToPool(std::string sortingTag, std::int32_t count);
  static void RemoveFromPool(Pool& pool, std::int32_t count);

  std::map<std::string, Pool, std::less<>> pools_;
};

}  // namespace quillon
