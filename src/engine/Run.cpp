/*
 * Builds everything a run stands on, drives it frame by frame and takes it down in reverse. The
 * constructor opens services, then assets, then the world, and enters an ending for what must be
 * undone by hand. Step is the one path through a frame: input and time, game steps, answers from
 * outside, tweens, cameras, layout, drawing, and last the removal of what has ended. Draw may skip
 * a frame when the picture rests, and the stale flag is how SetTarget and RedrawAll overrule that.
 */
#include "engine/Run.h"

#include <stdexcept>

#include "engine/core/ClassState.h"
#include "engine/core/Presence.h"
#include "engine/core/Random.h"
#include "engine/core/Task.h"
#include "engine/draw/Art.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Screen.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/draw/StageComponents.h"
#include "engine/draw/View.h"
#include "engine/draw/animation/Animated.h"
#include "engine/draw/animation/SkeletonView.h"
#include "engine/scene/Assets.h"
#include "engine/scene/Layouts.h"
#include "engine/scene/Scenes.h"
#include "engine/scene/World.h"
#include "engine/system/Answers.h"
#include "engine/system/Files.h"
#include "engine/system/HearsPause.h"
#include "engine/system/Input.h"
#include "engine/system/Preferences.h"
#include "engine/system/StringTables.h"
#include "engine/system/Workers.h"
#include "engine/system/audio/Audio.h"
#include "engine/system/audio/AudioSource.h"
#include "engine/system/storage/ValueStore.h"
#include "engine/system/web/ContentPacks.h"
#include "engine/system/web/Web.h"
#include "engine/tween/Tweens.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/Text.h"
#include "engine/ui/Typefaces.h"
#include "engine/ui/UiComponents.h"
#include "engine/ui/arranging/LayoutPass.h"

namespace quillon {

Run& Run::Current() {
  if (!current_) throw std::logic_error("no run of the game has begun");
  return *current_;
}

/// The texts that the build has made, like the levels.
static std::filesystem::path Made(const RunSurroundings& surroundings) {
  // An empty path stays empty; joined with "levels" it would become a folder relative to the
  // working directory.
  return surroundings.Built.empty() ? std::filesystem::path() : surroundings.Built / "levels";
}

Run::Endings::~Endings() {
  // An ending is called before it is popped, so the function still exists while it runs.
  for (; !all_.empty(); all_.pop_back()) all_.back()();
}

Run::Run(RunSurroundings surroundings) : surroundings_(std::move(surroundings)) {
  // This throws before any ending is entered, so a refused second run leaves the first one's
  // `current_` alone.
  if (current_) throw std::logic_error("a run of the game has begun already");
  current_ = this;
  endings_.Add([] { current_ = nullptr; });
  // Runs just before `current_` is cleared, and from then on each ClassState goes back to its
  // initial value at its next use.
  endings_.Add(&RunNumber::Next);

  Time::Begin(surroundings_.Clock);
  // Without a seed the shared generator is left as it is.
  if (surroundings_.Seed) Random::Shared().Seed(*surroundings_.Seed);
  View::Reset();
  View::SetScreen(surroundings_.ScreenSize);
  Input::Reset();
  endings_.Add(&Input::Reset);
  Presence::Notice();
  OpenServices();
  OpenAssets();
  OpenWorld();
}

// Defined here because the unique_ptrs need the complete classes, which the header only declares.
// `endings_` is the last member and so is destroyed first, while the services are still there.
Run::~Run() = default;

void Run::OpenServices() {
  const std::filesystem::path& data = surroundings_.Data;
  workers_ = std::make_unique<quillon::Workers>();
  files_ = std::make_unique<quillon::Files>(data, surroundings_.Assets, *workers_, Made(surroundings_));
  // While a clock that is driven by hand stands still, nobody lets go of a file.
  ValueStore::ArePatient = !surroundings_.IsStepped;
  // Without a data folder the preferences get neither a file nor workers.
  preferences_ = data.empty() ? std::make_unique<quillon::Preferences>()
                              : std::make_unique<quillon::Preferences>(data / "preferences.db", workers_.get());
  ValueStore::ArePatient = true;
  if (!data.empty()) Platform().LoadDeviceIds(*files_);
  web_ = std::make_unique<quillon::Web>();
  answers_ = std::make_unique<quillon::Answers>();
  contentPacks_ = std::make_unique<quillon::ContentPacks>(*files_, *workers_, surroundings_.Platform);
  stringTables_ = std::make_unique<quillon::StringTables>(*files_, Platform().Locale);
  screen_ = std::make_unique<Screen>();
}

void Run::OpenAssets() {
  const std::filesystem::path &made = surroundings_.Assets, &built = surroundings_.Built;
  // Each closing is entered before its opening, so that an opening that throws is closed too. It
  // also runs when the folder was empty and nothing was opened.
  endings_.Add(&Art::Close);
  if (!built.empty()) Art::Open(built / "quillon.atlas");
  endings_.Add(&Audio::Close);
  if (!built.empty())
    Audio::Open(built / "sounds", surroundings_.HasSound ? Audio::Output::Device : Audio::Output::Silent);
  endings_.Add(&Typefaces::Close);
  if (!made.empty()) Typefaces::Open(made / "fonts.json", made / "textstyles.json");
  Text::SetTranslator([this](std::string_view key) { return stringTables_->Current()->Text(key).value_or(""); });
  // The translator holds `this`, so it must be gone before the run is.
  endings_.Add([] { Text::SetTranslator({}); });
  stringTables_->WhenSelected([] { return Typefaces::Renew(), true; });
}

/// Its end is heard by everything in it, while all that may be needed for it is still there.
void Run::OpenWorld() {
  ComponentType::Register<AudioSource, Camera, SortingGroup, SpriteRenderer>();
  RegisterStageComponents();
  RegisterUiComponents();
  const std::filesystem::path& made = surroundings_.Assets;
  // Entered first, this save runs last of the world's endings, after the objects have been cleared
  // and could still write something.
  endings_.Add([this] { SaveAll(); });
  endings_.Add(&Layouts::Clear);
  if (!made.empty()) Layouts::Open(made / "layouts");
  endings_.Add(&Assets::Clear);
  if (!made.empty()) Assets::Open({made / "tuning", made / "skeletons", made / "particles"});
  endings_.Add(&Scenes::Clear);
  endings_.Add(&Tweens::Clear);
  endings_.Add(&Tasks::UnwindAll);  // what the last steps have started
  endings_.Add([] { World::Clear(); });
  // Unwinds tasks while their objects still live; the call entered above it catches those begun
  // during World::Clear.
  endings_.Add(&Tasks::UnwindAll);
  endings_.Add([this] { web_ = std::make_unique<quillon::Web>(); });  // no answer comes, but last steps may still ask
  endings_.Add([this] { Pause(); });
}

static void AnimateAll() {
  World::ForEach<Animated>([](const Component& component, Animated& animated) {
    // Each component has its own Boundary, so one that throws is logged and the rest still move.
    if (component.IsActive()) Boundary([&] { return component.Describe(); }, [&] { animated.Animate(); });
    return true;
  });
}

void Run::Step(double seconds) {
  // 1, 2: what the player did, and the clocks
  Input::NextFrame();
  Time::NextFrame(seconds);

  // 3: fixed steps
  World::StartDue();
  while (Time::TakeFixedStep()) World::FixedStep();

  // 4, 5: the finger, and per-frame steps
  World::StartDue();
  Pointer::Dispatch();
  // Asked again after the dispatch, so that whatever the finger brought about is started before
  // this frame's step.
  World::StartDue();
  World::Step();

  // 6: answers from outside, then whoever waited
  TakeAnswers();
  Tasks::RunPhase();

  // 7: movements
  World::StartDue();
  Tweens::Update();

  // 8: cameras, and what moves by itself
  Camera::UpdateView();
  AnimateAll();
  SkeletonView::TellCompletions();

  // 9: layout and drawing
  World::StartDue();
  LayoutPass::Run();
  Draw(seconds);
  Audio::Update(seconds);

  // 10: the end of all that was asked to end
  World::EndFrame();
  Scenes::EndFrame();
  Tweens::EndFrame();
  preferences_->EndFrame();
}

void Run::Draw(double seconds) {
  // While nobody is there and the picture rests, a few looks a second keep it true.
  constexpr std::uint64_t framesBetweenLooks = 6;
  // `changed_` still holds the last drawn result here. If frame 12 changes something, 13 is drawn
  // as well; if that changes nothing, 14 to 17 are skipped and 18 looks again.
  const bool rests = changed_.empty() && !isStale_ && Presence::IsAlone();
  if (!target_ || (rests && Time::Frame() % framesBetweenLooks != 0)) {
    // A skipped frame must report no changes, or the last rectangles would be handed out again.
    // The stale flag stays, so a target that comes later is drawn at once.
    changed_ = {};
    return;
  }
  Typefaces::BeginFrame();
  changed_ = screen_->Draw(*target_, seconds);
  isStale_ = false;
}

void Run::SetTarget(std::optional<PixelTarget> target) {
  // The flag is only ever added to here: setting the same target again must not cancel a redraw
  // that is still due.
  isStale_ |= target != target_;
  target_ = target;
}

void Run::RedrawAll() {
  screen_->RedrawAll();
  // Without the flag, a resting picture could skip the very frame that was asked for.
  isStale_ = true;
}

void Run::SoftenCut() {
  if (target_) screen_->SoftenCut();
}

void Run::TakeAnswers() {
  if (surroundings_.IsStepped) {
    // When driven by hand, a frame waits for its results, so they arrive in the same frame however
    // fast the machine is.
    workers_->WaitForJobs();
    web_->WaitForServers();
  }
  workers_->Deliver();
  web_->Deliver();
  contentPacks_->Deliver();
  answers_->Deliver();
}

static void TellPause(const std::function<void(HearsPause&)>& tell) {
  for (HearsPause* listener : World::FindAll<HearsPause>()) {
    // A listener that throws is logged, and neither the others nor the save after them is lost.
    Boundary([] { return std::string("a pause notice"); }, [&] { tell(*listener); });
  }
}

void Run::Pause() {
  // The exchange sets the flag and returns the old one, so a second call leaves before anybody is
  // told twice.
  if (std::exchange(isPaused_, true)) return;
  TellPause([](HearsPause& listener) { listener.OnPause(true); });
  // A second round, so that every listener has had OnPause before the first one gets OnPaused.
  TellPause([](HearsPause& listener) { listener.OnPaused(); });
  Audio::Pause();
  // Comes last, to include what the listeners wrote when they were told.
  SaveAll();
}

void Run::Resume() {
  if (!std::exchange(isPaused_, false)) return;
  Presence::Notice();
  Audio::Resume();
  TellPause([](HearsPause& listener) { listener.OnPause(false); });
}

/// Whatever happens next, what was saved until now is on the disk.
void Run::SaveAll() {
  // Jobs under way are finished first, so none is still pending when the preferences are written.
  workers_->FinishAll();
  preferences_->WriteNow();
}

}  // namespace quillon
