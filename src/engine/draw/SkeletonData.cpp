/*
 * Reads and writes skeleton data, and looks up its parts. Reading fills the record from JSON
 * first; FindPlaces then turns the names that bones, slots and animations refer to into indices
 * and reports those it can't find. These indices hold only while Bones and Slots keep their order.
 * Skins stay keyed by name: by slot, then by picture.
 */
#include "engine/draw/SkeletonData.h"

#include <numbers>

#include "engine/core/Text.h"

namespace quillon {
namespace {

constexpr float ShortestAnimation = 0.01f;  // a still pose counts as this long, so that loops have an end

// The map's `less<>` lets a view be looked up without making a string of it. The pointer leads
// into the map, so it lasts only as long as the entry.
template <class T>
const T* FindNamed(const std::map<std::string, T, std::less<>>& all, std::string_view name) {
  auto found = all.find(name);
  return found == all.end() ? nullptr : &found->second;
}

// The first one wins if a name stands twice; -1 if there is none.
template <class T>
int IndexOf(const std::vector<T>& all, std::string_view name) {
  auto found = std::ranges::find(all, name, &T::Name);
  return found == all.end() ? -1 : int(found - all.begin());
}

}  // namespace

Affine SkeletonPlace::ToOuter() const {
  float radians = Turn * (std::numbers::pi_v<float> / 180);
  float cosine = std::cos(radians), sine = std::sin(radians);
  // Scaled first, then turned, then moved: with a turn of 90 and a scale of 2 by 1, the point (1,
  // 0) lands at At + (0, 2).
  return {cosine * Scale.x, sine * Scale.x, -sine * Scale.y, cosine * Scale.y, At.x, At.y};
}

// Where both have a picture of the same name in the same slot, the other's replaces this one's.
void SkeletonSkin::Add(const SkeletonSkin& other) {
  for (const auto& [slot, pictures] : other.slots_) {
    for (const auto& [name, picture] : pictures) slots_[slot][name] = picture;
  }
}

const SkeletonPicture* SkeletonSkin::Find(std::string_view slot, std::string_view picture) const {
  const Named<SkeletonPicture>* pictures = FindNamed(slots_, slot);
  return pictures ? FindNamed(*pictures, picture) : nullptr;
}

std::vector<std::string_view> SkeletonSkin::Slots() const {
  std::vector<std::string_view> names;
  for (const auto& [slot, pictures] : slots_) names.push_back(slot);
  return names;
}

bool TypeTrait<SkeletonSkin>::Read(JsonReader& reader, JsonNode json, SkeletonSkin& skin) {
  return TypeOf<decltype(skin.slots_)>().Read(reader, json, &skin.slots_);
}

void TypeTrait<SkeletonSkin>::Write(JsonWriter& writer, const SkeletonSkin& skin) {
  TypeOf<decltype(skin.slots_)>().Write(writer, &skin.slots_);
}

const SkeletonSkin* SkeletonData::FindSkin(std::string_view name) const { return FindNamed(Skins, name); }

const SkeletonAnimation* SkeletonData::FindAnimation(std::string_view name) const {
  return FindNamed(Animations, name);
}

/// What the data's parts hang on stands in it as names; this finds their places.
static void FindPlaces(JsonReader& reader, SkeletonData& data) {
  auto report = [&](const auto&... parts) { return reader.Report(JoinText(parts...)); };

  for (std::size_t i = 0; i < data.Bones.size(); ++i) {
    SkeletonBone& bone = data.Bones[i];
    if (bone.Parent.empty()) continue;
    bone.ParentIndex = IndexOf(data.Bones, bone.Parent);
    // A parent that is found must stand before its child: bone 2 naming bone 5, or itself, gets
    // -1.
    if (bone.ParentIndex >= int(i)) bone.ParentIndex = -1;
    if (bone.ParentIndex < 0) report("bone ", bone.Name, ": no bone ", bone.Parent, " stands before it");
  }
  // A slot without its bone goes only if `report` answers false; else it stays with a BoneIndex of
  // -1. This must come before the animations, as removing slots shifts the indices that their
  // motions get.
  std::erase_if(data.Slots, [&](SkeletonSlot& slot) {
    slot.BoneIndex = IndexOf(data.Bones, slot.Bone);
    return slot.BoneIndex < 0 && !report("slot ", slot.Name, ": there is no bone ", slot.Bone);
  });
  for (const auto& [name, skin] : data.Skins) {
    for (std::string_view slot : skin.Slots()) {
      if (IndexOf(data.Slots, slot) < 0) report("skin ", name, ": there is no slot ", slot);
    }
  }
  auto check = [&](std::string_view slot, const std::string& picture) {
    auto has = [&](const auto& skin) { return skin.second.Find(slot, picture) != nullptr; };
    // One skin with the picture is enough, and an empty name asks for none.
    if (!picture.empty() && std::ranges::none_of(data.Skins, has)) {
      report("slot ", slot, ": no skin has the picture ", picture);
    }
  };
  for (const SkeletonSlot& slot : data.Slots) check(slot.Name, slot.Shows);
  for (auto& [name, animation] : data.Animations) {
    for (const SlotMotion& motion : animation.Slots) {
      for (const Moment<std::string>& moment : motion.Shows.All()) check(motion.Slot, moment.Value);
    }
    animation.Duration = std::max(animation.Duration, ShortestAnimation);
    std::erase_if(animation.Bones, [&](BoneMotion& motion) {
      motion.Index = IndexOf(data.Bones, motion.Bone);
      return motion.Index < 0 && !report("animation ", name, ": there is no bone ", motion.Bone);
    });
    std::erase_if(animation.Slots, [&](SlotMotion& motion) {
      motion.Index = IndexOf(data.Slots, motion.Slot);
      return motion.Index < 0 && !report("animation ", name, ": there is no slot ", motion.Slot);
    });
  }
}

bool TypeTrait<SkeletonData>::Read(JsonReader& reader, JsonNode json, SkeletonData& data) {
  if (!RecordOf<SkeletonData>().Read(reader, json, &data)) return false;
  FindPlaces(reader, data);
  return true;
}

void TypeTrait<SkeletonData>::Write(JsonWriter& writer, const SkeletonData& data) {
  RecordOf<SkeletonData>().Write(writer, &data);
}

}  // namespace quillon
