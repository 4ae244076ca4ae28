/*
 * Drives whole runs frame by frame and checks the order in which components, tweens and tasks are
 * called, how taps and scene changes fall into frames, what the end of a run leaves behind and how
 * assets are shared. Witness components write their calls into one static story; a test steps the
 * Run and then takes the lines with Told. A test ends one Run before it makes the next, since the
 * world, tasks and time are reached through static calls.
 */
#include <gtest/gtest.h>

#include "engine/Run.h"
#include "engine/core/ClassState.h"
#include "engine/core/Log.h"
#include "engine/core/Task.h"
#include "engine/scene/Assets.h"
#include "engine/scene/Layouts.h"
#include "engine/scene/References.h"
#include "engine/scene/Scenes.h"
#include "engine/scene/World.h"
#include "engine/system/Files.h"
#include "engine/system/HearsPause.h"
#include "engine/system/Input.h"
#include "engine/system/Preferences.h"
#include "engine/system/Workers.h"
#include "engine/system/web/Web.h"
#include "engine/tween/Tweens.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/controls/Button.h"
#include "support/TemporaryFolder.h"

namespace quillon {
namespace {

using Lines = std::vector<std::string>;

Lines story;
// Empties the story as it returns it, so each expectation sees what came since the last call.
Lines Told() { return std::exchange(story, {}); }

/// Tells in which phase each of its calls comes.
class Witness : public Component, public HearsPause {
 public:
  std::string Name;
  using Members = Fields<Field<&Witness::Name>>;
  static inline ClassState<int> Count;

  void OnCreated() override { Tell("created"), ++*Count; }
  void OnStarted() override { Tell("started"); }
  void OnFixedStep() override { Tell("fixed step"); }
  // Starts a tween of no length, which ends in the same frame, and a task that waits for the next
  // one. No second task starts while the first still waits, so frame two tells "task" once, after
  // its step.
  void OnStep() override {
    Tell("step");
    Tweens::Number(this, 0, 1, 0, [this](float) { Tell("tween"); });
    if (!task_.IsRunning()) task_ = Wait();
  }
  void OnDestroyed() override {
    Tell("destroyed");
    Wait();  // a run that ends takes this along
  }
  void OnPause(bool isPaused) override { Tell(isPaused ? "paused" : "resumed"); }

 private:
  Task<> Wait() {
    co_await NextFrame();
    Tell("task");
  }
  void Tell(const std::string& what) { story.push_back(Name + what); }

  Task<> task_;
};

class RunTest : public testing::Test {
 protected:
  using Run = quillon::Run;  // and not the test's own function

  // Layouts name Witness in their JSON, so its type must be registered before a scene is loaded.
  // The story is static and would otherwise carry over lines from an earlier test.
  RunTest() {
    ComponentType::Register<Witness>();
    story.clear();
  }
  // Every Run of a test gets the same data folder, which is how a second one finds the first one's
  // preferences.
  RunSurroundings Surroundings() const {
    RunSurroundings surroundings;
    surroundings.Clock = std::make_shared<HandClock>();
    surroundings.IsStepped = true;
    surroundings.Assets = folder_.Path();
    surroundings.Data = folder_.Path() / "data";
    return surroundings;
  }
  void Write(const std::string& name, const std::string& text) { WriteWholeFile(folder_.Path() / name, text); }

  TemporaryFolder folder_;
};

TEST_F(RunTest, AFrameGoesThroughItsPhasesInOrder) {
  Run run(Surroundings());
  Object::Make("witness").Add<Witness>();
  run.Step(0.02);
  EXPECT_EQ(Told(), (Lines{"created", "started", "fixed step", "step", "tween"}));
  run.Step(0.02);
  EXPECT_EQ(Told(), (Lines{"fixed step", "step", "task", "tween"}));
}

TEST_F(RunTest, WhatATapOpensIsStartedAndStepsInTheSameFrame) {
  Run run(Surroundings());
  Object& canvas = Object::Make("canvas");
  canvas.Add<Canvas>();
  canvas.Add<TapReceiver>();
  Object& button = Object::Make("button", &canvas);
  button.Place().SetSize({300, 100});
  button.Add<Image>();
  button.Add<Button>().Clicked.Add([] { Object::Make("popup").Add<Witness>(); });
  run.Step(0.01);
  // Press and release both arrive before the next frame, yet the click takes two frames: the first
  // step tells nothing, the second opens the popup.
  Input::Press(View::ScreenSize() / 2);
  Input::Release(View::ScreenSize() / 2);
  run.Step(0.01);
  EXPECT_EQ(Told(), Lines());
  run.Step(0.01);
  EXPECT_EQ(Told(), (Lines{"created", "started", "step", "tween"}));
}

TEST_F(RunTest, ScenesTakeEachOthersPlaceInOrder) {
  Write("layouts/Home.json", R"({"name": "Home", "Witness": {"Name": "home "}})");
  Write("layouts/Board.json", R"({"name": "Board", "Witness": {"Name": "board "}})");
  Run run(Surroundings());
  Scenes::SetList({"Home", "Board"});
  Object& shell = Object::Make("shell");
  Scenes::Stay(shell);
  // The object "lost" isn't told to stay, so loading a scene alone destroys it and empties this
  // reference.
  Ref<Object> kept = shell, lost = Object::Make("lost");

  // Load takes effect during the next step. The scene arrives after that frame's own steps, so its
  // witness is created but not yet started.
  Scenes::Load(0, SceneMode::Alone);
  EXPECT_FALSE(Scenes::IsLoaded(0));
  run.Step(0);
  EXPECT_TRUE(kept && !lost);
  EXPECT_EQ(Told(), (Lines{"home created"}));

  Scenes::Progress progress = Scenes::Load(0, SceneMode::Alone, [] { story.push_back("completed"); });
  run.Step(0);
  EXPECT_TRUE(progress.IsDone());
  EXPECT_EQ(Told(), (Lines{"home started", "home step", "home tween", "home destroyed", "home created", "completed"}))
      << "a scene may replace itself";

  Scenes::Load(1, SceneMode::Added);
  run.Step(0);
  EXPECT_TRUE(Scenes::IsLoaded(0) && Scenes::IsLoaded(1));
  Scenes::Unload(0);
  run.Step(0);
  EXPECT_FALSE(Scenes::IsLoaded(0));
  EXPECT_EQ(World::FindAll<Witness>().size(), 1u);
}

TEST_F(RunTest, EndsInOrderAndTheNextOneStartsClean) {
  {
    Run run(Surroundings());
    Witness& witness = Object::Make("witness").Add<Witness>();
    run.Step(0);
    EXPECT_EQ(*Witness::Count, 1);
    run.Preferences().SetInt("coins", 5);
    // The second function writes a preference once the job is done. No step follows, so the end of
    // the run has to wait for the job and make this call.
    run.Workers().Run([] { return 7; },
                      [&run](std::future<int> result) { run.Preferences().SetInt("stars", result.get()); });
    Told();
    // The second Pause tells nothing, as the run is paused already.
    run.Pause(), run.Pause(), run.Resume();
    EXPECT_EQ(Told(), (Lines{"paused", "resumed"}));
    EXPECT_FALSE(witness.IsObjectDestroyed());
  }
  // Ending a run pauses it first and then destroys its objects; the task begun in OnDestroyed is
  // dropped.
  EXPECT_EQ(Told(), (Lines{"paused", "destroyed"}));
  EXPECT_EQ(Tasks::Waiting(), 0u);

  Run next(Surroundings());
  EXPECT_EQ(*Witness::Count, 0);
  EXPECT_EQ(World::FindAll<Component>().size(), 0u);
  EXPECT_EQ(next.Preferences().GetInt("coins"), 5);
  EXPECT_EQ(next.Preferences().GetInt("stars"), 7) << "what a job had to add was waited for";
  EXPECT_EQ(Time::Frame(), 0u);
}

/// Makes another, asks the world outside and starts something, when it is too late for all of it.
class Unready : public Component {
 public:
  void OnDestroyed() override {
    Object::Make("heir").Add<Witness>();
    quillon::Run::Current().Web().Send({}, [](WebAnswer) { story.push_back("answer"); });
    Tasks::Later([guard = std::make_shared<Guard>([] { story.push_back("released"); })] {});
  }
};

TEST_F(RunTest, LastStepsLeaveNothingForTheNextRun) {
  {
    Run run(Surroundings());
    Object::Make("unready").Add<Unready>();
  }
  // The heir is created and destroyed within the ending run but never started, and the web answer
  // isn't told.
  EXPECT_EQ(Told(), (Lines{"created", "destroyed"}));
  Run next(Surroundings());
  next.Step(0.1);
  EXPECT_EQ(Told(), Lines());
  EXPECT_TRUE(World::Roots().empty());
}

struct Price {
  std::int32_t Coins = 0;
  Ref<Object> Popup;
  using Members = Fields<Field<&Price::Coins>, Field<&Price::Popup>>;
};
// An Asset is given by the name of a file or written out in place, as First and Second show below.
struct Offer {
  Asset<Price> First, Second;
  using Members = Fields<Field<&Offer::First>, Field<&Offer::Second>>;
};

TEST_F(RunTest, AssetsAreSharedUntilTheRunEnds) {
  Write("layouts/Shop.json", R"({"name": "Shop"})");
  Write("tuning/prices/Undo.json", R"({"Coins": 90, "Popup": {"layout": "Shop"}})");
  Write("tuning/Offer.json", R"({"First": "Undo", "Second": {"Coins": 5}})");
  Write("tuning/Broken.json", R"({"First": "Nothing"})");
  Write("tuning/Cut.json", R"({"First": )");
  Run run(Surroundings());
  std::shared_ptr<Offer> offer = Assets::Find<Offer>("Offer");
  // Undo is found by its name alone in the subfolder prices, and both ways lead to one shared
  // object.
  EXPECT_EQ(offer->First.Shared(), Assets::Find<Price>("Undo"));
  EXPECT_EQ(offer->First->Coins, 90);
  EXPECT_EQ(offer->First->Popup->Name(), "Shop");
  EXPECT_EQ(offer->Second->Coins, 5);

  LogCapture log;
  EXPECT_FALSE(Assets::Find<Offer>("Broken")->First);
  EXPECT_EQ(log.Warnings(),
            (Lines{"There is no asset Nothing", "Broken.json: Offer.First: there is no asset \"Nothing\""}));
  for (int asked = 0; asked < 3; ++asked) EXPECT_FALSE(Assets::Find<Offer>("Cut"));
  // Two warnings come from Broken and one from Cut, though Cut was asked for three times.
  EXPECT_EQ(log.Warnings().size(), 3u) << "it is read once";
}

}  // namespace
}  // namespace quillon
