/*
 * Checks what a popup tells the screen events when it opens and closes, and how popups compare
 * when one has to come first. Both tests build on the combined scene of PopupTest, whose Screens
 * collects the events. The second never goes through the manager but calls two bare templates
 * directly.
 */
#include "PopupTest.h"
#include "data/records/UserEntity.h"

namespace quillon {
namespace {

class BasePopupTest : public PopupTest {};

TEST_F(BasePopupTest, TellsHowItWasOpenedAndForHowLong) {
  struct Case {
    int Milliseconds;
    std::string_view Part;
    PopupOpening Opening;
    std::int64_t Duration;
    std::string Trigger;
  };
  const Case cases[] = {
      {120, "Home", {}, 500, "click_meta"},
      {2340, "Level", {.IsUserClick = false}, 2340, "auto_gameplay"},
      {600, "Home", {.ClickTrigger = ClickTrigger::interactivetooltip}, 600, "click_metainteractivetooltip"},
  };
  for (const Case& c : cases) {
    Screens.Events.clear();
    EnterPart(c.Part);
    Ref<BasePopup> popup = Open("A", c.Opening);
    Play(c.Milliseconds / 1000.);
    popup->ClosePopupClick(true);
    Game.Step(0);
    // One event tells of the opening with duration 0, the other of the closing with the time: 2340
    // ms stay 2340, but the 120 ms of the first case are told as 500.
    ASSERT_EQ(Screens.Events.size(), 2u);
    for (const auto& screen : Screens.Events) {
      EXPECT_EQ(screen.Name, "A");
      EXPECT_EQ(screen.Trigger, c.Trigger);
      EXPECT_EQ(screen.Duration, screen.IsDismiss ? c.Duration : 0);
    }
  }

  Screens.Events.clear();
  WriteWholeFile(Folder / "layouts/B.json", R"({"name": "B", "NamedPopup": {"Name": "  "}})");
  Open("B")->ClosePopupClick(true);
  Frame();
  EXPECT_TRUE(Screens.Events.empty()) << "it has no name to be told by";
}

TEST_F(BasePopupTest, ComesFirstAtItsOwnLevel) {
  Game::Instance()->UserEntity = std::make_shared<UserEntity>(UserEntity{.Level = 12});
  NamedPopup &early = Object::MakeTemplate("").Add<NamedPopup>(), &late = Object::MakeTemplate("").Add<NamedPopup>();
  early.PriorityOrder = 1, late.PriorityOrder = 2;
  EXPECT_LT(early.CompareTo(&late), 0);
  EXPECT_GT(late.CompareTo(&early), 0);
  EXPECT_EQ(late.CompareTo(&late), 0);
  EXPECT_GT(early.CompareTo(nullptr), 0);
  // The level now equals the player's 12, which outweighs order 2 against 1.
  late.AutoPopupFirstShowLevel = 12;
  EXPECT_LT(late.CompareTo(&early), 0);
  EXPECT_LT(early.CompareTo(&late), 0) << "which doesn't keep others from coming before it";
  Game::Instance()->UserEntity = nullptr;
  // Without a player no level can match, so PriorityOrder decides again.
  EXPECT_GT(late.CompareTo(&early), 0);

  int shown = 0;
  // No action is set yet, so this call must pass quietly and only the next one counts.
  late.Show();
  late.SetShowAction([&] { shown++; });
  late.Show();
  EXPECT_EQ(shown, 1);
  Object::FreeTemplate(early.Owner()), Object::FreeTemplate(late.Owner());
}

}  // namespace
}  // namespace quillon
