/*
 * Turns skeleton data, a skin and a running animation into placed pictures for the brush. Build,
 * called at the start of many methods, sets everything up anew once Data differs from what was
 * built. Animate moves the track's clock, ApplyAnimation works out the bones beside their parents
 * and what the slots show, PlaceBones chains those bones into places within the skeleton, and Draw
 * reads the result. Ends of animations wait in one list for all views until TellCompletions calls
 * their actions.
 */
#include "engine/draw/animation/SkeletonView.h"

#include "engine/core/Boundary.h"
#include "engine/core/ClassState.h"
#include "engine/core/Presence.h"
#include "engine/core/Time.h"
#include "engine/draw/ScaledPictures.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/scene/Object.h"

namespace quillon {

static constexpr float Fastest = 1000;

/// Ends of animations that somebody may wait for.
struct SkeletonCompletion {
  Ref<SkeletonView> View;
  SkeletonTrack Track;
  int Passes;
};
static ClassState<std::vector<SkeletonCompletion>> completions;

void SkeletonView::Become(Asset<SkeletonData> data, std::string skin, std::string animation) {
  Data = std::move(data);
  Skin = std::move(skin);
  Animation = std::move(animation);
  Rebuild();
}

void SkeletonView::Build() {
  if (built_ != Data) Rebuild();
}

void SkeletonView::Rebuild() {
  // Has to come first: the calls below go through Build, which would otherwise start another
  // Rebuild without end.
  built_ = Data;
  ClearTrack();
  pose_.clear();
  slots_.clear();
  skin_ = {};
  if (!Data) return;
  pose_.assign(Data->Bones.begin(), Data->Bones.end());
  slots_.resize(Data->Slots.size());
  SetSkin(Skin);
  ResetSlots();
  // Begin returns early for an unknown animation, so the bones need their places before it.
  PlaceBones();
  Begin(Animation, Loops);
}

// Clothes.

bool SkeletonView::SetSkin(std::string_view name) {
  Build();
  const SkeletonSkin* skin = Data ? Data->FindSkin(name) : nullptr;
  if (skin) skin_ = *skin;
  return skin != nullptr;
}

void SkeletonView::SetSkin(SkeletonSkin skin) {
  Build();
  skin_ = std::move(skin);
}

void SkeletonView::ResetSlots() {
  Build();
  for (int slot = 0; slot < int(slots_.size()); ++slot) ResetSlot(slot);
}

void SkeletonView::ResetSlot(int slot) {
  const SkeletonSlot& usual = Data->Slots[std::size_t(slot)];
  Show(slot, usual.Shows);
  slots_[std::size_t(slot)].Tint = usual.Tint;
}

void SkeletonView::Show(int slot, std::string_view picture) {
  ShownSlot& shown = slots_[std::size_t(slot)];
  const std::string& name = Data->Slots[std::size_t(slot)].Name;
  const SkeletonPicture* found = skin_.Find(name, picture);
  // The default skin is asked only if the worn one lacks the picture. Found in neither, the slot
  // stays empty and Draw passes over it.
  const SkeletonSkin* usual = found ? nullptr : Data->FindSkin(SkeletonData::DefaultSkin);
  if (usual) found = usual->Find(name, picture);
  shown.Name = found ? picture : std::string_view();
  shown.Picture = found ? *found : SkeletonPicture();
}

std::string_view SkeletonView::ShownIn(std::string_view slot) {
  Build();
  for (std::size_t i = 0; i < slots_.size(); ++i) {
    if (Data->Slots[i].Name == slot) return slots_[i].Name;
  }
  return {};
}

// Playing.

SkeletonTrack SkeletonView::Begin(std::string_view animation, bool loops) {
  Build();
  const SkeletonAnimation* motion = Data ? Data->FindAnimation(animation) : nullptr;
  if (!motion) return {};
  // Only after the lookup, so an unknown name leaves the present track playing. The new motion
  // writes just its own slots; those of the old one must be given back here.
  EndTrack();
  track_.state_ = std::make_shared<SkeletonTrack::State>();
  track_.state_->Name = animation;
  track_.state_->Data = Data.Shared();
  track_.state_->Motion = motion;
  track_.state_->Loops = loops;
  track_.state_->Completed = completed_;
  isBetweenRounds_ = false;
  ApplyAnimation();  // this frame may have been moved already, and must not show a mixture of both
  return track_;
}

const SkeletonTrack& SkeletonView::Track() {
  Build();
  return track_;
}

void SkeletonView::OnCompleted(std::function<void()> action, Ref<Mortal> owner) {
  completed_.push_back({action, owner, owner != nullptr});
  Track().OnCompleted(std::move(action), owner);
}

void SkeletonView::ClearTrack() {
  // Queued completions hold the same state, so the mark also stops those that were not told yet.
  if (track_) track_.state_->IsCleared = true;
  track_ = {};
  fadeTime_ = 0;
}

/// Gives back the slots that the animation moved.
void SkeletonView::EndTrack() {
  if (track_) {
    for (const SlotMotion& slot : track_.state_->Motion->Slots) ResetSlot(slot.Index);
  }
  track_ = {};
  fadeTime_ = 0;
}

void SkeletonView::FadeOut(float seconds) {
  // A fadeTime_ of 0 means no fade, and it is also a divisor, so even an immediate fade gets a
  // tiny length.
  fadeTime_ = fadeLeft_ = std::max(seconds, 0.001f);
  isBetweenRounds_ = false;
}

int SkeletonView::CurrentFrame() {
  Build();
  return track_ ? int(std::nearbyint(track_.AnimationTime() * Data->FramesPerSecond)) : -1;
}

void SkeletonView::Animate() {
  Build();
  if (!IsActive() || Owner().IsDying() || Frozen || !track_) return;
  // A loop that has just passed its end waits there for as long as IsAlone() holds; a fade clears
  // the flag and runs on.
  if (isBetweenRounds_ && Presence::IsAlone()) return;
  SkeletonTrack::State& state = *track_.state_;
  state.Time += double(Time::Delta()) * std::clamp(TimeScale, 0.f, Fastest);
  // Counts the ends since the last update: a 1 s loop going from 0.9 to 2.5 gives 2 - 0 = 2.
  int passes = track_.PassesDone() - std::exchange(state.Passes, track_.PassesDone());
  isBetweenRounds_ = passes > 0 && state.Loops && fadeTime_ == 0;
  if (passes > 0 && !state.Completed.empty()) completions->push_back({*this, track_, passes});
  // Takes the plain frame time, so a fade runs out even while TimeScale is 0.
  if (fadeTime_ > 0) fadeLeft_ = std::max(fadeLeft_ - Time::Delta(), 0.f);
  ApplyAnimation();
  // The bones are back in their usual pose by now, at strength 0; EndTrack returns the slots as
  // well.
  if (fadeTime_ > 0 && fadeLeft_ == 0) EndTrack();
}

void SkeletonView::TellCompletions() {
  // The list is emptied before any action runs, so ends queued meanwhile wait for the next call.
  for (const SkeletonCompletion& ended : std::exchange(*completions, {})) {
    const SkeletonTrack::State& state = *ended.Track.state_;
    for (int pass = 0; pass < ended.Passes; ++pass) {
      bool isReplaced = ended.View && ended.View->track_.state_ != ended.Track.state_;
      // With 3 passes queued, an action that starts another animation in the first one cancels the
      // other two. The first is told even if the track was replaced before.
      if (state.IsCleared || (pass > 0 && isReplaced)) break;
      // An action may add others.
      for (const SkeletonTrack::Action& action : std::vector(state.Completed)) {
        // Asked again before each action, since the one before may have destroyed the view or the
        // owner.
        if (!ended.View || (action.HasOwner && !action.Owner)) continue;
        std::string where = ended.View->Describe();
        Boundary([&] { return where; }, action.Call);
      }
    }
  }
}

// The pose.

void SkeletonView::ApplyAnimation() {
  Build();
  if (!track_) return;
  float time = track_.AnimationTime();
  // Holds each pose for a while: at 10 poses a second, 0.37 becomes floor(3.7) / 10 = 0.3.
  if (const float poses = track_.state_->Motion->PosesASecond; poses > 0) time = std::floor(time * poses) / poses;
  float strength = fadeTime_ > 0 ? fadeLeft_ / fadeTime_ : 1;
  // Starts from the skin's own pose each time; otherwise the offsets added below would pile up
  // from frame to frame.
  std::ranges::transform(Data->Bones, pose_.begin(), [this](const SkeletonBone& bone) { return skin_.Posed(bone); });
  for (const BoneMotion& motion : track_.state_->Motion->Bones) {
    SkeletonPlace& place = pose_[std::size_t(motion.Index)];
    place.At += motion.At.At(time, {}) * strength;
    place.Turn += motion.Turn.At(time, 0) * strength;
    // Fades towards a factor of 1, not 0: a scale of 1.5 at strength 0.5 gives 1.25.
    place.Scale = place.Scale * Lerp(Vec2{1, 1}, motion.Scale.At(time, {1, 1}), strength);
  }
  for (const SlotMotion& motion : track_.state_->Motion->Slots) {
    const SkeletonSlot& usual = Data->Slots[std::size_t(motion.Index)];
    // Pictures cannot be blended, so they follow the animation until the fade is over.
    if (!motion.Shows.IsEmpty()) Show(motion.Index, motion.Shows.At(time, usual.Shows));
    slots_[std::size_t(motion.Index)].Tint = Lerp(usual.Tint, motion.Tint.At(time, usual.Tint), strength);
  }
  PlaceBones();
}

void SkeletonView::PlaceBones() {
  bones_.resize(pose_.size());
  for (std::size_t i = 0; i < pose_.size(); ++i) {
    int parent = Data->Bones[i].ParentIndex;
    // Relies on parents standing before their children in Data->Bones; a later parent would still
    // have its place from the previous call.
    bones_[i] = parent < 0 ? pose_[i].ToOuter() : bones_[std::size_t(parent)] * pose_[i].ToOuter();
  }
}

Affine SkeletonView::PlaceOf(std::string_view bone) {
  Build();
  for (std::size_t i = 0; i < bones_.size(); ++i) {
    if (Data->Bones[i].Name == bone) return FromPictureUnits(Owner()) * bones_[i];
  }
  return {};
}

void SkeletonView::Draw(Brush& brush) {
  Build();
  Affine toPixels = brush.ToPixels * FromPictureUnits(Owner());
  for (std::size_t i = 0; i < slots_.size(); ++i) {
    const SkeletonPicture& picture = slots_[i].Picture;
    if (!picture.Sprite) continue;
    SpriteLook look{.Tint = Tint * slots_[i].Tint * picture.Tint, .Clip = brush.Clip};
    look.Tint.a *= brush.Alpha;
    if (look.Tint.a <= 0) continue;
    if (brush.Colors) look.Colors = *brush.Colors;
    Vec2 size = picture.Sprite->Size;
    Affine place = bones_[std::size_t(Data->Slots[i].BoneIndex)] * picture.ToOuter();
    brush.Items.push_back(
        brush.Pictures.Draw(*picture.Sprite, {-size.x / 2, -size.y / 2, size.x, size.y}, toPixels * place, look));
  }
}

Rect SkeletonView::LocalBounds() const {
  if (Place().HasRect()) return Drawable::LocalBounds();
  Rect all;
  for (std::size_t i = 0; i < slots_.size(); ++i) {
    const SkeletonPicture& picture = slots_[i].Picture;
    if (!picture.Sprite) continue;
    Vec2 size = picture.Sprite->Size;
    // Being const, this cannot call Build, so it reads built_, whose slots are the ones that
    // slots_ was sized for.
    Affine place = FromPictureUnits(Owner()) * bones_[std::size_t(built_->Slots[i].BoneIndex)] * picture.ToOuter();
    Rect own = place.BoundsOf({-size.x / 2, -size.y / 2, size.x, size.y});
    all = all.IsEmpty() ? own : all.Union(own);
  }
  return all;
}

}  // namespace quillon
