/*
 * Drives the manager through its stack of open popups: where the dim lies and how strong it is,
 * whom a crush closes, what the back key and a tap on the dim do, and when the game pauses. Tests
 * open and close popups with the helpers of PopupTest, then compare names in the stack and among
 * the children. A closed popup leaves both lists at once, but its object lives until the next
 * frame, so it matters where Frame is called.
 */
#include "PopupTest.h"
#include "gameplay/popups/LevelFailPopup.h"
#include "popups/purchase/LoadingPopup.h"
#include "popups/settings/MetaQuitPopup.h"
#include "popups/tutorial/TutorialController.h"
#include "rewards/RewardMechanicController.h"
#include "services/SDKController.h"

namespace quillon {
namespace {

class PopupManagerTest : public PopupTest {
 protected:
  PopupManagerTest() : PopupTest({{"LevelFailPopup", R"({"name": "LevelFail", "rect": {}, "LevelFailPopup": {}})"}}) {
    ComponentType::Register<LevelFailPopup>();
  }
};

TEST_F(PopupManagerTest, TheDimLiesRightUnderTheTop) {
  EXPECT_FALSE(IsDimShown());
  // DisableBackground takes away the tap on the dim, not the dim itself, which still gets its 0.5.
  Ref<BasePopup> a = Open("A"), b = Open("B", {.DisableBackground = true, .Alpha = 0.5f});
  EXPECT_EQ(Children(), (Names{"A", "Dim", "B"}));
  EXPECT_TRUE(IsDimShown());
  EXPECT_FLOAT_EQ(Dim(), 0.5f);
  EXPECT_FALSE(CanTapDim());

  b->ClosePopupClick(true);
  EXPECT_EQ(Children(), (Names{"Dim", "A"})) << "in the same frame";
  b->ClosePopupClick(true);
  EXPECT_EQ(Stack(), Names{"A"}) << "closing twice is harmless";
  a->ClosePopupClick(true);
  EXPECT_EQ(Children(), Names{"Dim"});
  EXPECT_FALSE(IsDimShown());
}

TEST_F(PopupManagerTest, AMissingLayoutOrAWrongClassIsAnErrorAndClosesNothing) {
  LogCapture log;
  EXPECT_TRUE(Manager->ShowLayout<NamedPopup>("A"));
  // Both failing calls ask for a crush. That A survives shows that the layout is found and its
  // class checked before anything is closed.
  EXPECT_FALSE(Manager->ShowLayout<NamedPopup>("Misspelt", {.CrushPopups = true}));
  // This layout exists, but its popup is no NamedPopup.
  EXPECT_FALSE(Manager->ShowLayout<NamedPopup>("LevelFailPopup", {.CrushPopups = true}));
  EXPECT_EQ(Stack(), Names{"A"});
  EXPECT_EQ(log.Errors().size(), 2u);
}

// Leaves out both the Members and the OnCreated of its base, one for each of the next two tests.
class ForgetfulPopup : public NamedPopup {
 public:
  bool IsNew = false;
  using Members = Fields<Field<&ForgetfulPopup::IsNew>>;
  void OnCreated() override {}
};

TEST_F(PopupManagerTest, WhoForgetsTheFieldsOfHisBaseIsToldSo) {
  ComponentType::Register<ForgetfulPopup>();
  const Names lines = ComponentType::ForgottenBases();
  // The line names BasePopup although the direct base is NamedPopup, and it must come exactly
  // once.
  EXPECT_EQ(std::ranges::count(lines, "The Members of ForgetfulPopup must start with those of BasePopup"), 1);
}

TEST_F(PopupManagerTest, WhoForgetsTheCreatedStepOfHisBaseIsToldSo) {
  LogCapture log;
  // Adding the component is enough to run its OnCreated, and with it the check that the base's
  // step was reached.
  Object::Make("Forgetful").Add<ForgetfulPopup>();
  EXPECT_EQ(log.Errors().size(), 1u);
}

TEST_F(PopupManagerTest, TheGameStandsStillWhileAnyIsOpen) {
  Ref<BasePopup> a = Open("A");
  EXPECT_EQ(Status(), State::GAMEPLAY_PAUSED);
  Ref<BasePopup> b = Open("B");
  b->ClosePopupClick(true);
  Frame(), Frame();
  EXPECT_EQ(Status(), State::GAMEPLAY_PAUSED);

  a->ClosePopupClick(true);
  // The game goes on only in the second frame after the last popup has closed. That gap lets a
  // popup opened right after another take over the pause, as the end of this test shows.
  Frame();
  EXPECT_EQ(Status(), State::GAMEPLAY_PAUSED) << "for the rest of the frame";
  Frame();
  EXPECT_EQ(Status(), State::GAMEPLAY_ACTIVE);

  *Game::GameStatus = State::TUTORIAL;
  Ref<BasePopup> c = Open("C");
  EXPECT_EQ(Status(), State::GAMEPLAY_PAUSED);
  c->ClosePopupClick(true);
  Frame();
  Open("A");
  Frame();
  EXPECT_EQ(Status(), State::GAMEPLAY_PAUSED) << "another one opened in between";
}

TEST_F(PopupManagerTest, ACrushSparesThosePreventingIt) {
  // IsSturdy reaches SetPreventCrush when the popup is created, so B stays where A and C go.
  WritePopup("B", R"(, "IsSturdy": true)");
  Ref<BasePopup> a = Open("A"), b = Open("B"), c = Open("C");
  Screens.Events.clear();
  Ref<BasePopup> top = Open("A", {.CrushPopups = true});
  EXPECT_EQ(Stack(), (Names{"B", "A"}));
  EXPECT_EQ(Children(), (Names{"B", "Dim", "A"})) << "dying ones don't count";
  // Crushed popups are marked with PreventAutoPopup; the one spared and the new one are not. The
  // Refs can still be read here because no frame has passed.
  EXPECT_TRUE(a->PreventAutoPopup && c->PreventAutoPopup);
  EXPECT_FALSE(b->PreventAutoPopup || top->PreventAutoPopup);

  Frame();
  EXPECT_TRUE(!a && b && !c);
  Names told;
  for (const auto& screen : Screens.Events) told.push_back((screen.IsDismiss ? "-" : "+") + screen.Name);
  // The new popup is told first, then the crushed ones from the bottom of the stack up. B is
  // neither opened nor closed, so it isn't told at all.
  EXPECT_EQ(told, (Names{"+A", "-A", "-C"}));
}

TEST_F(PopupManagerTest, ALostLevelAloneIsNotDimmed) {
  Open("LevelFailPopup", {.DisableBackground = true, .Alpha = 0});
  EXPECT_FLOAT_EQ(Dim(), 0);
  Ref<BasePopup> above = Open("A");
  // A was opened without an Alpha and gets 0.8. Closing it must bring back both the 0 and the dim
  // that can't be tapped.
  EXPECT_FLOAT_EQ(Dim(), 0.8f);
  EXPECT_TRUE(CanTapDim());
  above->ClosePopupClick(true);
  EXPECT_FLOAT_EQ(Dim(), 0);
  EXPECT_FALSE(CanTapDim());
}

TEST_F(PopupManagerTest, TheBackKeyClosesTheTop) {
  WritePopup("C", R"(, "DisableBackButton": true)");
  Open("A"), Open("B");
  PressBack(SceneName::GameplayScene);
  EXPECT_EQ(Stack().size(), 2u) << "it was meant for another scene";
  EventBus<CoreEvents::InputStateChange>::Raise({.Block = true});
  // Raised directly instead of through PressBack, so that no time passes between blocking and
  // unblocking.
  EventBus<CommonEvents::BackButtonPressed>::Raise({SceneName::MetaScene});
  EventBus<CoreEvents::InputStateChange>::Raise({});
  EXPECT_EQ(Stack().size(), 2u) << "input was blocked";
  PressBack();
  EXPECT_EQ(Stack(), Names{"A"});
  Open("C");
  // C has its back button disabled, so it stays, and the key doesn't pass through to A below it.
  PressBack();
  EXPECT_EQ(Stack(), (Names{"A", "C"}));
}

TEST_F(PopupManagerTest, WithoutAPopupTheBackKeyLeavesHome) {
  ComponentType::Register<MetaQuitPopup>();
  WriteWholeFile(Folder / "layouts/MetaQuitPopup.json",
                 R"({"name": "MetaQuitPopup", "rect": {},
                     "MetaQuitPopup": {"Farewell": "Farewell", "Streak": "Streak", "Alarm": "Alarm", "News": "News"},
                     "children": [{"name": "Farewell", "rect": {}}, {"name": "Streak", "rect": {}}, {"name": "Alarm", "rect": {}},
                                  {"name": "News", "rect": {}, "Text": {}}]})");
  // This layout is new to the folder, so the folder is opened again. Rewriting one that was there
  // before, as WritePopup does in other tests, needs no such call.
  Layouts::Open(Folder / "layouts");
  Game::Instance()->RewardMechanicController = Object::Make("Rewards").Add<RewardMechanicController>();
  EnterPart("Level");
  // The scene matches the part in front, so the stack stays empty because of the level and not
  // because the key was meant for another scene.
  PressBack(SceneName::GameplayScene);
  EXPECT_EQ(Stack(), Names());
  EnterPart("Home");
  PressBack();
  EXPECT_EQ(Stack(), Names{"MetaQuitPopup"});
}

// Notes that it was told to continue and doesn't close, so that the test can tell going on from
// closing.
class ThankfulPopup : public PurchaseSuccessPopup {
 public:
  void ClickActionContinue() override { IsDone = true; }
  bool IsDone = false;
};

TEST_F(PopupManagerTest, ATapBesideAPopupClosesItOrGoesOn) {
  // With nothing open a tap must simply pass.
  Manager->PopupBackgroundClicked();
  Open("A"), Open("B");
  Manager->PopupBackgroundClicked();
  EXPECT_EQ(Stack(), Names{"A"});

  auto& thanks = Object::MakeTemplate("Thanks").Add<ThankfulPopup>();
  // Show makes a popup of its own from the template, so IsDone is read from what it returns, and
  // the template is left for the test to free.
  BasePopup* shown = Manager->Show(&thanks, {});
  Manager->PopupBackgroundClicked();
  EXPECT_TRUE(dynamic_cast<ThankfulPopup*>(shown)->IsDone);
  EXPECT_EQ(Stack(), (Names{"A", "Thanks"}));
  Object::FreeTemplate(thanks.Owner());
}

/// Its own step of the tutorial goes on while it is open.
class LessonPopup : public NamedPopup {
 public:
  void OnEnabled() override {
    // The base goes first, so that TUTORIAL is the status left behind.
    NamedPopup::OnEnabled();
    *Game::GameStatus = Game::State::TUTORIAL;
  }
};

TEST_F(PopupManagerTest, MostStepsOfATutorialSetTheDimThemselves) {
  auto& lesson = Object::MakeTemplate("Lesson").Add<LessonPopup>();
  Object& stage = Object::Make("Tutorial");
  // Kept inactive, so that the controller merely holds the step the test gives it.
  stage.SetActive(false);
  auto& tutorial = stage.Add<TutorialController>();
  Manager->TutorialController = tutorial;
  const struct {
    std::optional<std::int32_t> Step;
    bool IsDimSet;
  } cases[] = {{std::nullopt, false}, {1, true}, {5, false}, {12, true}};
  for (const auto& c : cases) {
    Manager->TutorialController->ActiveStep =
        c.Step ? std::make_shared<EmptyTutorialStep>(tutorial, std::make_shared<TutorialStepData>(*c.Step)) : nullptr;
    // The 0.3 is a mark: if it is still there afterwards, the manager has left the dim alone, as
    // at step 5 and without a step. Steps 1 and 12 get the 0.6 of the opening.
    Manager->PopupBg->Tint.a = 0.3f;
    Manager->Show(&lesson, {.Alpha = 0.6f})->ClosePopupClick(true);
    EXPECT_FLOAT_EQ(Dim(), c.IsDimSet ? 0.6f : 0.3f) << "step " << c.Step.value_or(0);
  }
  Object::FreeTemplate(lesson.Owner());
}

TEST_F(PopupManagerTest, NothingBringsTheDimBackOverAnEmptyScreen) {
  // A popup that has raised the dim lowers it again when it is disabled, which is after the dim was hidden.
  EventBus<CommonEvents::SetPopupBackgroundOrderInLayer>::Raise({.Order = 5});
  // Raising the order shows the dim even though no popup is open.
  EXPECT_TRUE(IsDimShown());
  EXPECT_EQ(Manager->PopupBg->Owner().Get<Canvas>()->Order, 5);
  Open("A")->ClosePopupClick(true);
  EventBus<CommonEvents::SetPopupBackgroundOrderInLayer>::Raise({.Order = -1});
  EXPECT_FALSE(IsDimShown());
  EXPECT_EQ(Manager->PopupBg->Owner().Get<Canvas>()->Order, -1);
}

TEST_F(PopupManagerTest, EverythingHidesWhileRewardsFly) {
  Ref<BasePopup> a = Open("A");
  Manager->SetActivePopupVisibility(false);
  // The popup is switched off, while the dim only turns invisible and stays active to catch taps.
  EXPECT_FALSE(IsDimShown() || a->Owner().IsActive());
  EXPECT_TRUE(Manager->PopupBg->Owner().IsActive()) << "nothing behind a hidden popup can be tapped";
  PressBack();
  Manager->PopupBackgroundClicked();
  EXPECT_EQ(Stack(), Names{"A"}) << "nobody closes what he can't see";
  *Game::GameStatus = State::GAMEPLAY_ACTIVE;
  // Showing the popup again also pauses again, although the status was set to active in between.
  Manager->SetActivePopupVisibility(true);
  EXPECT_TRUE(IsDimShown() && a->Owner().IsActive());
  EXPECT_EQ(Status(), State::GAMEPLAY_PAUSED);

  a->ClosePopupClick(true);
  // With no popup open there is nothing to hide, and the call must not carry over to the next one
  // opened.
  Manager->SetActivePopupVisibility(false);
  Open("B");
  EXPECT_TRUE(IsDimShown()) << "nothing behind a popup can be tapped";
}

TEST_F(PopupManagerTest, APopupThatFailsToSetItselfUpStillOpens) {
  LogCapture log;
  // The exception ends up in the log and not with the caller, and the popup joins the stack as
  // usual, so the back key can close it.
  Manager->Show(PopupManager::Template<BasePopup>("A"), {},
                [](BasePopup&) { throw std::runtime_error("no star for you"); });
  EXPECT_EQ(Stack(), Names{"A"});
  EXPECT_EQ(log.Errors().size(), 1u);
  PressBack();
  EXPECT_EQ(Stack(), Names());
}

class TestAds : public MediationSDKController {
 public:
  void ShowBanner() override { IsShown = true; }
  void HideBanner() override { IsShown = false; }
  // Starts as shown, so that the first check proves a call to HideBanner.
  bool IsShown = true;
};

TEST_F(PopupManagerTest, TheBannerComesBackWithTheLastPopupThatHidesIt) {
  WritePopup("A", R"(, "HideBanner": true)");
  auto& ads = Object::Make("Services").Add<TestAds>();
  ads.Owner().Add<SDKController>().MediationSDKController = ads;
  ads.bannerAdReady = true;
  // Two popups of one layout count separately: closing the upper one must not bring the banner
  // back while the lower one is open.
  Ref<BasePopup> first = Open("A"), second = Open("A");
  EXPECT_FALSE(ads.IsShown);
  second->ClosePopupClick(true);
  EXPECT_FALSE(ads.IsShown);
  first->ClosePopupClick(true);
  EXPECT_TRUE(ads.IsShown);
}

}  // namespace
}  // namespace quillon
