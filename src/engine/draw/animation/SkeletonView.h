#pragma once
#include "engine/draw/Drawable.h"
#include "engine/draw/animation/Animated.h"
#include "engine/draw/animation/SkeletonTrack.h"
#include "engine/scene/Assets.h"

namespace quillon {

/// A skeleton on the stage: it wears a skin and plays one animation. It looks the same in canvases and in the world,
/// where a hundred of its units are one of the world's. It builds itself when it is first asked for anything, so it can
/// be told what to do before it was ever shown. Hidden, it stands still.
///
///     "SkeletonView": { "Data": "gift", "Skin": "PINK_BOX", "Animation": "IDLE", "Loops": true }
///
/// Unknown skins and animations change nothing.
class SkeletonView : public Drawable, public Animated {
 public:
  Asset<SkeletonData> Data;
  // What it begins with.
  std::string Skin;
  std::string Animation;
  bool Loops = false;

  float TimeScale = 1;  ///< 0 holds the first frame
  bool Frozen = false;  ///< no update at all
  using Members =
      Fields<Drawable::Members, Field<&SkeletonView::Data>, Field<&SkeletonView::Skin>, Field<&SkeletonView::Animation>,
             Field<&SkeletonView::Loops>, Field<&SkeletonView::TimeScale>, Field<&SkeletonView::Frozen>>;

  /// Begins anew as something else.
  void Become(Asset<SkeletonData> data, std::string skin, std::string animation = {});

  // Clothes. What it wears stays on until the slots are reset:
  //   view.SetSkin(combined), view.ResetSlots(), view.ApplyAnimation();
  bool SetSkin(std::string_view name);
  void SetSkin(SkeletonSkin skin);
  /// Each slot shows its usual picture and colour again, from the present skin or else from the default one.
  void ResetSlots();
  /// Takes the pose of the present moment at once.
  void ApplyAnimation();

  // Playing. Each takes the place of what played before.
  SkeletonTrack Play(std::string_view animation) { return Begin(animation, false); }
  SkeletonTrack Loop(std::string_view animation) { return Begin(animation, true); }
  bool HasAnimation(std::string_view name) const { return Data && Data->FindAnimation(name); }
  /// What plays; one that ended stays until another begins, and holds its last pose.
  const SkeletonTrack& Track();
  /// Called at the end of whatever plays, now or later.
  void OnCompleted(std::function<void()> action, Ref<Mortal> owner = {});
  /// Nothing plays any more, and nothing of it completes. The pose stays.
  void ClearTrack();
  /// Goes over to its usual pose while the animation plays on, and then nothing plays.
  void FadeOut(float seconds);
  /// The frame of the animation that shows, −1 when nothing plays.
  int CurrentFrame();

  /// The name of what a slot shows; empty for nothing.
  std::string_view ShownIn(std::string_view slot);
  /// From a bone's own units to the skeleton's: for what is fixed to a hand or a lid.
  Affine PlaceOf(std::string_view bone);

  void Draw(Brush& brush) override;
  Rect LocalBounds() const override;
  void Animate() override;

  /// For the frame loop, when all skeletons have moved: tells who waits for the ends of their animations.
  static void TellCompletions();

 private:
  struct ShownSlot {
    std::string Name;  ///< of the picture
    SkeletonPicture Picture;
    Color Tint;
  };

  /// Builds what its data describes, unless it stands already.
  void Build();
  void Rebuild();
  SkeletonTrack Begin(std::string_view animation, bool loops);
  void EndTrack();
  void Show(int slot, std::string_view picture);
  void ResetSlot(int slot);
  void PlaceBones();

  Asset<SkeletonData> built_;
  SkeletonSkin skin_;
  SkeletonTrack track_;
  std::vector<SkeletonTrack::Action> completed_;  ///< for every track
  std::vector<SkeletonPlace> pose_;               ///< of each bone beside its parent
  std::vector<Affine> bones_;                     ///< from each bone to the skeleton
  std::vector<ShownSlot> slots_;
  float fadeTime_ = 0, fadeLeft_ = 0;
  bool isBetweenRounds_ = false;  ///< of a loop
};

}  // namespace quillon
