#pragma once
#include <map>
#include <string>
#include <vector>

#include "engine/draw/Art.h"
#include "engine/draw/animation/Timeline.h"

namespace quillon {

/// Where something stands beside what it hangs on: moved, turned (in degrees) and stretched.
struct SkeletonPlace {
  Vec2 At;
  float Turn = 0;
  Vec2 Scale{1, 1};
  using Members = Fields<Field<&SkeletonPlace::At>, Field<&SkeletonPlace::Turn>, Field<&SkeletonPlace::Scale>>;

  Affine ToOuter() const;
  bool operator==(const SkeletonPlace&) const = default;
};

/// What moves. Parents are listed before their children.
struct SkeletonBone : SkeletonPlace {
  std::string Name, Parent;
  int ParentIndex = -1;
  using Members = Fields<SkeletonPlace::Members, Field<&SkeletonBone::Name>, Field<&SkeletonBone::Parent>>;
  bool operator==(const SkeletonBone&) const = default;
};

/// What shows: one picture at a time on one bone. The order of the slots is that of drawing, from back to front.
struct SkeletonSlot {
  std::string Name, Bone;
  std::string Shows;  ///< the name of its picture as long as no animation shows another
  Color Tint = White;
  int BoneIndex = 0;
  using Members = Fields<Field<&SkeletonSlot::Name>, Field<&SkeletonSlot::Bone>, Field<&SkeletonSlot::Shows>,
                         Field<&SkeletonSlot::Tint>>;
  bool operator==(const SkeletonSlot&) const = default;
};

/// A picture, centred on its place beside the bone.
struct SkeletonPicture : SkeletonPlace {
  SpriteRef Sprite;
  Color Tint = White;
  using Members = Fields<SkeletonPlace::Members, Field<&SkeletonPicture::Sprite>, Field<&SkeletonPicture::Tint>>;
  bool operator==(const SkeletonPicture&) const = default;
};

/// A set of clothes: for each slot, the pictures behind the names that it may show.
class SkeletonSkin {
 public:
  /// How far it turns bones, in degrees, whatever they do besides: an arm raises what it holds.
  std::map<std::string, float, std::less<>> Pose;

  /// Puts on another skin; where both have something, the other one wins.
  void Add(const SkeletonSkin& other);
  const SkeletonPicture* Find(std::string_view slot, std::string_view picture) const;
  SkeletonPlace Posed(const SkeletonBone& bone) const;
  /// That it has something for.
  std::vector<std::string_view> Slots() const;
  bool operator==(const SkeletonSkin&) const = default;

 private:
  friend struct TypeTrait<SkeletonSkin>;
  template <class T>
  using Named = std::map<std::string, T, std::less<>>;

  Named<Named<SkeletonPicture>> slots_;
};

template <>
struct TypeTrait<SkeletonSkin> {
  static bool Read(JsonReader& reader, JsonNode json, SkeletonSkin& skin);
  static void Write(JsonWriter& writer, const SkeletonSkin& skin);
};

/// How one bone moves, seen from where it usually is.
struct BoneMotion {
  std::string Bone;
  Timeline<Vec2> At, Scale;
  Timeline<float> Turn;
  int Index = -1;
  using Members =
      Fields<Field<&BoneMotion::Bone>, Field<&BoneMotion::At>, Field<&BoneMotion::Scale>, Field<&BoneMotion::Turn>>;
  bool operator==(const BoneMotion&) const = default;
};

/// What one slot shows.
struct SlotMotion {
  std::string Slot;
  Timeline<std::string> Shows;
  Timeline<Color> Tint;
  int Index = -1;
  using Members = Fields<Field<&SlotMotion::Slot>, Field<&SlotMotion::Shows>, Field<&SlotMotion::Tint>>;
  bool operator==(const SlotMotion&) const = default;
};

struct SkeletonAnimation {
  float Duration = 0;  ///< in seconds
  /// Something large and slow needn't be drawn anew in every frame. 0: as often as it can be.
  float PosesASecond = 0;
  std::vector<BoneMotion> Bones;
  std::vector<SlotMotion> Slots;
  using Members = Fields<Field<&SkeletonAnimation::Duration>, Field<&SkeletonAnimation::PosesASecond>,
                         Field<&SkeletonAnimation::Bones>, Field<&SkeletonAnimation::Slots>>;
  bool operator==(const SkeletonAnimation&) const = default;
};

/// A puppet: its bones, what hangs on them, its clothes and the ways it moves. Each is a file in `assets/skeletons`,
/// and many views share it.
struct SkeletonData {
  static constexpr std::string_view DefaultSkin = "default";

  float FramesPerSecond = 30;  ///< that its animations were drawn with
  std::vector<SkeletonBone> Bones;
  std::vector<SkeletonSlot> Slots;
  std::map<std::string, SkeletonSkin, std::less<>> Skins;
  std::map<std::string, SkeletonAnimation, std::less<>> Animations;
  using Members = Fields<Field<&SkeletonData::FramesPerSecond>, Field<&SkeletonData::Bones>,
                         Field<&SkeletonData::Slots>, Field<&SkeletonData::Skins>, Field<&SkeletonData::Animations>>;

  /// None for an unknown name.
  const SkeletonSkin* FindSkin(std::string_view name) const;
  const SkeletonAnimation* FindAnimation(std::string_view name) const;
  bool operator==(const SkeletonData&) const = default;
};

template <>
struct TypeTrait<SkeletonData> {
  /// Also finds what the names in it mean. What hangs on something unknown is reported and left out.
  static bool Read(JsonReader& reader, JsonNode json, SkeletonData& data);
  static void Write(JsonWriter& writer, const SkeletonData& data);
};

}  // namespace quillon
