#include <gtest/gtest.h>

#include <cctype>
#include <cmath>
#include <iostream>
#include <map>
#include <optional>

#include "engine/core/Random.h"
#include "engine/core/Text.h"
#include "engine/core/Time.h"
#include "engine/draw/View.h"
#include "engine/system/Input.h"
#include "engine/ui/Image.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/Text.h"
#include "engine/ui/arranging/ScrollView.h"
#include "engine/ui/controls/Button.h"
#include "events/FirebaseEvents.h"
#include "framework/widgets/MorvelButton.h"
#include "gameplay/scene/GameplayScene.h"
#include "playtest/Player.h"
#include "playtest/Sight.h"
#include "support/Heard.h"
#include "support/Seeds.h"

namespace quillon {
namespace {

/// Hears whether a press reaches the button that it is put on.
class Fingertip : public Component, public TakesPress {
 public:
  bool HasPressed = false;
  void OnPress(const PointerEvent&) override { HasPressed = true; }
};

/// Plays as fast as people can, and never waits for anything. He knows what he aims at: from the moment in which he
/// sees it, his finger takes a third of a second, and nothing that happens meanwhile stops it any more. What looks the
/// same he takes for the same.
class QuickHand {
 public:
  QuickHand(Player& player, std::uint64_t seed) : player_(player), dice_(seed) {}

  void Act();

  std::vector<std::string> Unmeant;  ///< what he has pressed without having aimed at it
  int Meant = 0;                     ///< taps on buttons that were still there
  int Refused = 0;                   ///< of those, the ones that took no press

 private:
  static constexpr int FramesOnItsWay = 19;

  struct Aim {
    Vec2 Point;
    std::string Name;
    Ref<Object> Button;  ///< none for a tile
    std::string Place, Looks;
    Vec2 Center;
  };
  std::optional<Aim> ChooseTile();
  std::optional<Aim> ChooseButton();
  void Touch(const Aim& aim);
  void Pass(int frames);

  Player& player_;
  Random dice_;
  std::map<std::string, int> taps_;  ///< by path
};

Object* ButtonAt(Vec2 point) { return Pointer::Nearest<TakesClick>(Pointer::ObjectAt(point)); }

/// The path with the number of each child. A list may make the same row anew.
std::string PlaceOf(const Object& object) {
  return object.Parent() ? JoinText(PlaceOf(*object.Parent()), "/", object.Name(), ":", object.SiblingIndex())
                         : object.Name();
}

/// Its picture and its words. Numbers may count on meanwhile.
std::string LooksOf(const Object* button) {
  if (!button) return "";
  const Image* face = button->Get<Image>();
  std::string looks = face && face->Sprite ? face->Sprite->Name : "plain";
  std::vector<Text*> texts;
  button->GetAllInChildren(texts);
  for (const Text* text : texts) {
    if (text->IsActive()) looks += " " + text->Content();
  }
  std::erase_if(looks, [](unsigned char letter) { return std::isdigit(letter); });
  return looks;
}

bool Answers(const Object& button) {
  const MorvelButton* ours = button.Get<MorvelButton>();
  const Button* engines = button.Get<Button>();
  return (!ours || ours->IsClickable()) && (!engines || engines->IsClickable);
}

void QuickHand::Pass(int frames) {
  for (; frames > 0; frames--) {
    player_.Frame();
    if (player_.HasQuit()) player_.Restart(Player::Minute);
  }
}

/// Rather one whose face lies in the tray. He doesn't look further ahead, and loses often.
std::optional<QuickHand::Aim> QuickHand::ChooseTile() {
  const GameplayScene* scene = GameplayScene::Instance();
  if (!scene || player_.Screen() != "level" || !player_.Popups().empty()) return {};
  std::vector<const TileItem*> choices;
  for (const Ref<TileItem>& tile : scene->TilesInPlay()) {
    const auto isAlike = [&](const Ref<TileItem>& held) { return held->ItemId() == tile->ItemId(); };
    if (!tile->IsLocked)
      choices.insert(choices.end(), std::ranges::any_of(scene->HeldTiles(), isAlike) ? 4 : 1, tile.Get());
  }
  if (choices.empty()) return {};
  const TileItem& tile = *choices[std::size_t(dice_.Int(0, int(choices.size())))];
  return Aim{.Point = View::ToScreen(tile.Place().Position().Flat()), .Name = "a tile"};
}

/// Gladly one that he hasn't tried yet, and most gladly one that leads into a level.
std::optional<QuickHand::Aim> QuickHand::ChooseButton() {
  std::vector<Sight::Target> targets = Sight::Targets();
  std::erase_if(targets, [](const Sight::Target& one) { return !one.Answers || !ButtonAt(one.Point); });
  const auto weigh = [&](const Sight::Target& one) {
    const bool isLoved = one.Path.ends_with("/Play") || one.Path.ends_with("/Replay");
    return (isLoved ? 8 : 1) / std::sqrt(1.f + float(taps_[one.Path]));
  };
  float sum = 0;
  for (const Sight::Target& one : targets) sum += weigh(one);
  float left = dice_.Float(0, sum);
  for (const Sight::Target& one : targets) {
    if ((left -= weigh(one)) >= 0) continue;
    taps_[one.Path]++;
    Object& button = *ButtonAt(one.Point);
    return Aim{one.Point, one.Path, button, PlaceOf(button), LooksOf(&button), button.Place().WorldCenter()};
  }
  return {};
}

void QuickHand::Act() {
  std::optional<Aim> aim = dice_.Int(0, 40) > 0 ? ChooseTile() : std::nullopt;
  if (!aim) aim = ChooseButton();
  if (!aim) return Pass(10);
  const std::vector<std::string> popups = player_.Popups();
  Pass(dice_.Int(6, 20));
  const auto isMoving = [&] {
    return aim->Button && (aim->Button->Place().WorldCenter() - aim->Center).Length() > 0.02f;
  };
  // What has come by now he sees in time.
  if (player_.Popups() != popups || LooksOf(ButtonAt(aim->Point)) != aim->Looks || isMoving()) return;
  Pass(FramesOnItsWay);
  Touch(*aim);
}

void QuickHand::Touch(const Aim& aim) {
  const Ref<Object> button = ButtonAt(aim.Point);
  const std::string place = button ? PlaceOf(*button) : "", looks = LooksOf(button.Get());
  const bool isMeant = button == aim.Button || (place == aim.Place && looks == aim.Looks);
  // A list that begins to scroll by itself brings another of its rows.
  const ScrollView* list = button ? button->GetInParents<ScrollView>() : nullptr;
  const bool isNeighbour = list && aim.Button && aim.Button->GetInParents<ScrollView>() == list;

  const Ref<Fingertip> tip = button ? &button->Add<Fingertip>() : nullptr;
  Input::Press(aim.Point);
  Pass(1);
  const bool isRefused = tip && !tip->HasPressed, hasPressed = tip && tip->HasPressed && Answers(*button);
  if (tip) tip->Remove();
  std::string where = player_.Screen();
  for (const std::string& popup : player_.Popups()) where += " > " + popup;
  Input::Release(aim.Point);
  Pass(1);

  if (button && isMeant) Meant++, Refused += isRefused;
  if (!hasPressed || isMeant || isNeighbour) return;
  Unmeant.push_back(JoinText(where, ", frame ", Time::Frame(), ": aimed at ", aim.Name, " (", aim.Looks, "), pressed ",
                             place, " (", looks, ")"));
}

class QuickHands : public testing::TestWithParam<int> {};

TEST_P(QuickHands, DecideNothingThatTheyDidntMean) {
  constexpr std::int32_t levels[] = {30, 24, 60, 21, 120, 12};
  const int seed = FirstSeed() + GetParam();
  Player player({.Level = levels[seed % 6], .Coins = 20'000, .Stars = 5, .Seed = std::uint64_t(seed)});
  Heard<FirebaseEvents::LevelFail> losses;
  Heard<FirebaseEvents::LevelWin> wins;
  player.InEveryRun([&] { EventBus<>::Register(losses), EventBus<>::Register(wins); });
  QuickHand hand(player, std::uint64_t(seed));
  const double seconds = IsLongCheck() ? 3 * Player::Hour : 10 * Player::Minute;
  while (player.SecondsPlayed() < seconds) hand.Act();

  for (const std::string& one : hand.Unmeant) ADD_FAILURE() << one;
  EXPECT_GT(losses.Events.size(), 0u);
  EXPECT_GT(wins.Events.size(), 0u);
  EXPECT_LT(hand.Refused * 50, hand.Meant) << "what was meant counts";
  std::cout << hand.Meant << " taps on buttons, " << losses.Events.size() << " losses, " << wins.Events.size()
            << " wins\n";
}

INSTANTIATE_TEST_SUITE_P(Seeds, QuickHands, testing::Range(0, 6));

TEST(QuickTaps, DontPayForAnOfferThatIsStillComing) {
  std::optional<Vec2> button;
  for (const double seconds : {1.0, 0.1, 0.2, 0.25, 0.4}) {
    SCOPED_TRACE(seconds);
    Player player({.Level = 30, .Coins = 5000});
    player.EnterLevel();
    player.Lose();
    ASSERT_TRUE(player.Await([&] { return player.IsOpen("level_fail"); }));
    player.Wait(seconds);
    if (!button) {
      for (const Sight::Target& one : Sight::Named(Sight::Targets(), "PlayOnCoin")) button = one.Point;
      ASSERT_TRUE(button);
    }
    player.TapAt(*button);
    player.Wait(0.5);
    EXPECT_EQ(player.Coins() < 5000, seconds > 0.3);
  }
}

}  // namespace
}  // namespace quillon
