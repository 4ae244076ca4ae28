#include "engine/draw/animation/SkeletonData.h"

#include <numbers>
#include <set>

#include "engine/core/Text.h"
#include "engine/core/json/Json.h"
#include "engine/scene/Assets.h"

namespace quillon {
namespace {

constexpr float ShortestAnimation = 0.01f;  // a still pose counts as this long, so that loops have an end

template <class T>
const T* FindNamed(const std::map<std::string, T, std::less<>>& all, std::string_view name) {
  auto found = all.find(name);
  return found == all.end() ? nullptr : &found->second;
}

template <class T>
int IndexOf(const std::vector<T>& all, std::string_view name) {
  auto found = std::ranges::find(all, name, &T::Name);
  return found == all.end() ? -1 : int(found - all.begin());
}

/// A skeleton as a designer writes it. Puppets that move alike share a base and differ in their drawing alone.
struct SkeletonFile : SkeletonData {
  bool IsBase = false;  ///< it wears nothing itself, and its slots wait for others to fill them
  std::string Base;     ///< gives bones, slots and animations; own bones and animations replace those of their name
  /// A layered drawing of the puppet at rest. Its layer "skin.slot" is what the slot usually shows in that skin, and
  /// "skin.slot.picture" any other picture.
  std::string Drawing;
  Vec2 DrawingCenter;  ///< where the middle of the drawing lies, seen from the skeleton's origin
  std::vector<std::string> DrawnSkins;
  /// Of skins that change how their wearer stands. Their layers are drawn as they lie then.
  std::map<std::string, decltype(SkeletonSkin::Pose)> Poses;
  using Members = Fields<SkeletonData::Members, Field<&SkeletonFile::IsBase>, Field<&SkeletonFile::Base>,
                         Field<&SkeletonFile::Drawing>, Field<&SkeletonFile::DrawingCenter>,
                         Field<&SkeletonFile::DrawnSkins>, Field<&SkeletonFile::Poses>>;
};

}  // namespace

Affine SkeletonPlace::ToOuter() const {
  float radians = Turn * (std::numbers::pi_v<float> / 180);
  float cosine = std::cos(radians), sine = std::sin(radians);
  return {cosine * Scale.x, sine * Scale.x, -sine * Scale.y, cosine * Scale.y, At.x, At.y};
}

void SkeletonSkin::Add(const SkeletonSkin& other) {
  for (const auto& [slot, pictures] : other.slots_) {
    for (const auto& [name, picture] : pictures) slots_[slot][name] = picture;
  }
  for (const auto& [bone, turn] : other.Pose) Pose[bone] = turn;
}

SkeletonPlace SkeletonSkin::Posed(const SkeletonBone& bone) const {
  SkeletonPlace place = bone;
  if (const float* turn = FindNamed(Pose, bone.Name)) place.Turn += *turn;
  return place;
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
    if (bone.ParentIndex >= int(i)) bone.ParentIndex = -1;
    if (bone.ParentIndex < 0) report("bone ", bone.Name, ": no bone ", bone.Parent, " stands before it");
  }
  std::erase_if(data.Slots, [&](SkeletonSlot& slot) {
    slot.BoneIndex = IndexOf(data.Bones, slot.Bone);
    return slot.BoneIndex < 0 && !report("slot ", slot.Name, ": there is no bone ", slot.Bone);
  });
  for (const auto& [name, skin] : data.Skins) {
    for (std::string_view slot : skin.Slots()) {
      if (IndexOf(data.Slots, slot) < 0) report("skin ", name, ": there is no slot ", slot);
    }
    for (const auto& [bone, turn] : skin.Pose) {
      if (IndexOf(data.Bones, bone) < 0) report("skin ", name, ": there is no bone ", bone);
    }
  }
  for (auto& [name, animation] : data.Animations) {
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

/// All names that a slot may show.
static std::set<std::string> PictureNames(const SkeletonData& data, const SkeletonSlot& slot) {
  std::set<std::string> names{slot.Shows};
  for (const auto& [name, animation] : data.Animations) {
    for (const SlotMotion& motion : animation.Slots) {
      if (motion.Slot != slot.Name) continue;
      for (const Moment<std::string>& moment : motion.Shows.All()) names.insert(moment.Value);
    }
  }
  names.erase("");
  return names;
}

static void CheckPictures(JsonReader& reader, const SkeletonData& data) {
  for (const SkeletonSlot& slot : data.Slots) {
    for (const std::string& picture : PictureNames(data, slot)) {
      auto has = [&](const auto& skin) { return skin.second.Find(slot.Name, picture) != nullptr; };
      if (std::ranges::none_of(data.Skins, has)) {
        reader.Report(JoinText("slot ", slot.Name, ": no skin has the picture ", picture));
      }
    }
  }
}

static bool TakeFromBase(JsonReader& reader, SkeletonFile& file) {
  static bool isReadingBase = false;  // two files that name each other would never end
  if (isReadingBase) return reader.Report("a base cannot have a base itself");
  isReadingBase = true;
  std::shared_ptr<SkeletonData> base = Assets::Find<SkeletonData>(file.Base);
  isReadingBase = false;
  if (!base) return reader.Report(JoinText("there is no base ", file.Base));

  for (const SkeletonBone& own : std::exchange(file.Bones, base->Bones)) {
    if (int place = IndexOf(file.Bones, own.Name); place >= 0) {
      static_cast<SkeletonPlace&>(file.Bones[std::size_t(place)]) = own;
    } else {
      file.Bones.push_back(own);
    }
  }
  file.Slots.insert(file.Slots.begin(), base->Slots.begin(), base->Slots.end());
  file.Animations.insert(base->Animations.begin(), base->Animations.end());
  return true;
}

/// The place beside a slot's bone at which a layer lies just where it was drawn.
static SkeletonPlace PlaceOfLayer(const SkeletonFile& file, const SkeletonSkin& skin, const SkeletonSlot& slot) {
  Affine place = Affine::Move(file.DrawingCenter), bone;
  for (int i = slot.BoneIndex; i >= 0; i = file.Bones[std::size_t(i)].ParentIndex) {
    bone = skin.Posed(file.Bones[std::size_t(i)]).ToOuter() * bone;
  }
  place = bone.Inverse() * place;
  float width = std::copysign(std::hypot(place.a, place.b), place.a);
  return {.At = {place.x, place.y},
          .Turn = std::atan2(place.b / width, place.a / width) * (180 / std::numbers::pi_v<float>),
          .Scale = {width, place.Determinant() / width}};
}

static void PutOnLayers(JsonReader& reader, SkeletonFile& file) {
  // Each skin as a designer would have written it out: slot, name, picture.
  std::map<std::string, std::map<std::string, std::map<std::string, SkeletonPicture>>> skins;
  for (const SkeletonSlot& slot : file.Slots) {
    for (const std::string& picture : PictureNames(file, slot)) {
      const std::string ending = picture == slot.Shows ? slot.Name : slot.Name + "." + picture;
      for (const std::string& skin : file.DrawnSkins) {
        SpriteRef layer(JoinText(file.Drawing, "/", skin, ".", ending));
        if (layer) skins[skin][slot.Name][picture] = {PlaceOfLayer(file, file.Skins[skin], slot), layer};
      }
    }
  }
  for (const std::string& skin : file.DrawnSkins) {
    if (!skins.contains(skin)) reader.Report(JoinText("skin ", skin, ": ", file.Drawing, " has no layer of it"));
    file.Skins[skin].Add(FromJson<SkeletonSkin>(ToJson(skins[skin])).value());
  }
}

bool TypeTrait<SkeletonData>::Read(JsonReader& reader, JsonNode json, SkeletonData& data) {
  SkeletonFile file;
  if (!RecordOf<SkeletonFile>().Read(reader, json, &file)) return false;
  if (!file.Base.empty() && !TakeFromBase(reader, file)) return false;
  for (const auto& [skin, pose] : file.Poses) file.Skins[skin].Pose = pose;
  FindPlaces(reader, file);
  PutOnLayers(reader, file);
  // A base has slots for all that anybody may wear, and nobody wears it all.
  if (!file.IsBase && file.Base.empty()) CheckPictures(reader, file);
  data = std::move(static_cast<SkeletonData&>(file));
  return true;
}

void TypeTrait<SkeletonData>::Write(JsonWriter& writer, const SkeletonData& data) {
  RecordOf<SkeletonData>().Write(writer, &data);
}

}  // namespace quillon
