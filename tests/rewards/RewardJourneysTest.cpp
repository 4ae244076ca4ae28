/*
 * Plays rewards through a simulated game and checks that the wallet, the counters on screen and
 * the blocking of input agree once the flights are over. Typically a Player starts at a given
 * level, rewards are booked, queued for a flight or put into a chest, and Await, Wait or Idle lets
 * time pass until they have landed. Booking and showing are separate steps, so many tests compare
 * player.Coins(), the booked sum, with ShownCoins, the text of the counter. ClosePopups clears the
 * home screen in between, and Heard collects the events raised meanwhile.
 */
#include <gtest/gtest.h>

#include <set>

#include "app/CombinedSceneController.h"
#include "config/models/rewards/FeatureRewardModel.h"
#include "config/models/rewards/RewardOfferData.h"
#include "data/Game.h"
#include "data/assets/AnimationController.h"
#include "data/records/BoosterEntity.h"
#include "data/records/CurrencyEntity.h"
#include "engine/core/Random.h"
#include "engine/draw/View.h"
#include "engine/draw/animation/SkeletonView.h"
#include "engine/scene/Instantiate.h"
#include "engine/scene/Layouts.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "events/FirebaseEvents.h"
#include "framework/core/MorvelScene.h"
#include "framework/tweens/CharAnimator.h"
#include "framework/widgets/MorvelButton.h"
#include "home/frame/MetaTopView.h"
#include "playtest/Player.h"
#include "popups/CombinedPopupManager.h"
#include "rewards/AnimationHelper.h"
#include "rewards/RewardAnimationController.h"
#include "rewards/RewardLists.h"
#include "rewards/RewardMechanicController.h"
#include "rewards/chests/ChestAnimPopup.h"
#include "rewards/chests/FeatureChests.h"
#include "rewards/chests/LevelChestPopups.h"
#include "rewards/chests/OpeningChest.h"
#include "rewards/flights/JumpingToken.h"
#include "rewards/flights/RewardStage.h"
#include "rewards/flights/TierFlights.h"
#include "services/StandIns.h"
#include "support/Heard.h"
#include "support/Journey.h"

namespace quillon {
namespace {

RewardAnimationController& Rewards() { return *Game::Instance()->RewardAnimationController; }
// Rewards in flight are children of this object, so tests take an empty list of children to mean
// that they have landed. value() needs a screen with reward targets in front.
Object& Area() { return *RewardTargets::InFront().value().Area; }

// Reads the text of the counter, not the wallet: the two differ while coins are waiting or flying.
// std::stoi stops at the first character that isn't a digit, so a text such as 1,000 would read as
// 1.
int ShownCoins(const Player& player) { return std::stoi(player.TextAt("Coins/Counter/Amount")); }
int ShownStars() {
  const Object& home = CombinedSceneController::Instance()->MetaScene->Owner();
  return std::stoi(home.GetInChildren<MetaTopView>()->StarCount->Content());
}

TEST(RewardJourneys, TheCoinsOfAWinAreCountedAsTheyLandAtHome) {
  Player player({.Level = 7, .Coins = 500, .Stars = 0});
  player.EnterLevel();
  player.Win();
  ASSERT_TRUE(player.Await([] { return Rewards().IsAnimating(); }));
  EXPECT_EQ(player.Screen(), "home");
  EXPECT_EQ(player.Coins(), 530) << "they are booked before they fly";

  // Await runs its condition again and again, so the condition can double as a recorder: a value
  // is noted when it differs from the last one noted.
  std::vector<int> shown;
  ASSERT_TRUE(player.Await(
      [&] {
        if (shown.empty() || shown.back() != ShownCoins(player)) shown.push_back(ShownCoins(player));
        return !Rewards().IsAnimating();
      },
      2));
  // The 30 coins of the win arrive in ten portions of 3. A counter that jumped, skipped a portion
  // or fell back would change this list.
  EXPECT_EQ(shown, (std::vector{500, 503, 506, 509, 512, 515, 518, 521, 524, 527, 530}));
  player.ClosePopups();
  EXPECT_EQ(ShownStars(), 1);
  EXPECT_FALSE(player.Game().IsAnimating);
}

/// The counter must neither fall nor run ahead.
TEST(RewardJourneys, CoinsAreCountedOnceWhicheverWayTheyAreGiven) {
  Player player({.Level = 6, .Coins = 1000});
  player.ClosePopups();
  const FeatureRewardModel reward{.Currencies = {{CurrencyType::Coin, 100}}};
  const RewardOfferData offer{.Currencies = {{CurrencyType::Coin, 100}}};
  const std::pair<std::string_view, std::function<void()>> ways[] = {
      {"alone", [] { GiveToPlayer(CurrencyType::Coin, 100, "test"); }},
      {"with a whole reward", [&] { RewardLists::Of(reward).Give("test"); }},
      {"booked for a chest, and let fly without one",
       [&] {
         // Booking and queueing are two calls here: the first changes the wallet, the second makes
         // the coins fly and must not add another 100.
         reward.AddRewardsToEntity("test", /*isDelayed=*/false);
         RewardLists::Of(reward).Queue({});
       }},
      {"at the end of a season",
       [&] {
         RewardMechanicController::AddSeasonRewardsToEntity(offer, RewardMechanicController::Claim::Later, "test");
       }},
  };
  for (const auto& [way, give] : ways) {
    SCOPED_TRACE(way);
    const int before = ShownCoins(player);
    give();
    Rewards().AnimateWaitingRewards();
    int shown = before;
    ASSERT_TRUE(player.Await([&] {
      // The bound rises with each value seen, so the counter can't fall. Together with the exact
      // end of before + 100 this also rules out running ahead, since an overshoot would have to be
      // taken back.
      EXPECT_GE(ShownCoins(player), shown);
      shown = ShownCoins(player);
      return !Rewards().IsAnimating();
    }));
    EXPECT_EQ(shown, before + 100);
    EXPECT_EQ(player.Coins(), before + 100);
  }
}

/// The icons at home may give input back before the coins of a win have landed, but not before they have started.
TEST(RewardJourneys, AnImpatientPlayerLosesNoCoinOfAWin) {
  Player player({.Level = 11, .Coins = 500});
  for (const std::string_view button : {"DailyGiftIcon/Inner", "EditIcon/Inner", "PlayButton/Play"}) {
    SCOPED_TRACE(button);
    player.EnterLevel();
    const std::int32_t before = player.Coins();
    player.Win();
    // Stops as soon as the button accepts a tap, the earliest moment at which an impatient player
    // could get in the way of the coins.
    ASSERT_TRUE(
        player.Await([&] { return player.Screen() == "home" && !player.IsBlocked() && player.CanTap(button); }));
    ASSERT_FALSE(Rewards().IsWaitingAnimation()) << "a tap now would keep the coins from starting";
    player.TapNow(button);
    player.Wait(3);
    player.ClosePopups();
    if (player.Screen() == "edit") player.Tap("BackPlace/Back");
    player.ClosePopups();
    EXPECT_FALSE(Rewards().IsWaitingAnimation()) << player.Screen();
    EXPECT_FALSE(Rewards().IsAnimating()) << player.Screen();
    EXPECT_FALSE(player.Game().IsAnimating) << player.Screen();
    EXPECT_EQ(player.Coins(), before + 30);
    EXPECT_TRUE(player.Sees(std::to_string(before + 30)));
  }
}

TEST(RewardJourneys, TheLevelChestShowsWhatTheWinHasBooked) {
  Player player({.Level = 9, .Coins = 500});
  player.EnterLevel();
  const std::int32_t undos = player.Game().BoosterEntity->GetGameplayBoosterCount(GameplayBoosterType::Undo);
  Heard<FirebaseEvents::LevelChestOpen> opened;
  player.Win();
  player.AwaitPopup("chest_anim_popup");
  // The 500 coins, 30 for the win and 100 from the chest are already booked, while the counter
  // holds back the 100 until the chest has opened.
  EXPECT_EQ(player.Coins(), 630);
  EXPECT_EQ(ShownCoins(player), 530) << "the chest is still shut";

  OpenChest(player, "OpeningChest/Continue");
  player.ClosePopups();
  EXPECT_EQ(player.Coins(), 630);
  EXPECT_EQ(ShownCoins(player), 630);
  EXPECT_EQ(player.Game().BoosterEntity->GetGameplayBoosterCount(GameplayBoosterType::Undo), undos + 1);
  ASSERT_EQ(opened.Events.size(), 1u);
  EXPECT_EQ(opened.Events[0].CoinAmount, 100);
  EXPECT_EQ(*opened.Events[0].BoosterAmounts, (std::vector{1, 0, 0, 0, 0}));
}

TEST(RewardJourneys, CoinsFlyDuringALevelAndBoostersDoNot) {
  Player player({.Level = 7, .Coins = 500});
  player.EnterLevel();
  // With UpdateDisplay off the wallet holds 507 while the counter is left for the flight to bring
  // up to date.
  player.Game().MainCurrencyEntity->ChangeCoin(7, {.UpdateDisplay = false});
  // Without LevelWin a booster isn't taken into the waiting list while a level runs.
  Rewards().AddBoosterToWaitingAnimationList(GameplayBoosterType::Hint, 1);
  EXPECT_FALSE(Rewards().IsWaitingAnimation());
  Rewards().AddBoosterToWaitingAnimationList(GameplayBoosterType::Hint, 1, {.LevelWin = true});
  Rewards().AddCollectableToWaitingAnimationList(CurrencyType::Coin, 7);
  int ends = 0;
  Rewards().AnimateWaitingRewards([&] { ends++; });
  player.Wait(0.3);
  EXPECT_TRUE(player.Sees("+7"));
  player.Idle();
  EXPECT_TRUE(player.Sees("507"));
  EXPECT_EQ(ends, 1);
}

// The gift of the day.

constexpr double AdLoading = 12;
constexpr std::string_view GiftIcon = "DailyGiftIcon/Inner";

// Expects the home screen with the gift icon ready, and leaves the popup open with a box picked.
// The caller still has to claim, double or leave.
void PickGift(Player& player, std::string_view box) {
  player.Tap(GiftIcon);
  player.AwaitPopup("daily_gift");
  EXPECT_EQ(player.CutTexts(), std::vector<std::string>());
  player.Tap(box);
}

// The clock starts at 23:50 and the gift is 50 coins. The sums follow the gifts: 50 after the
// first, 150 after the second, which an ad doubles, and 200 after the third.
TEST(DailyGift, ComesOnceADayWhateverTheClockIsToldAndTwiceForAnAd) {
  Player player(
      {.Level = 8,
       .Coins = 0,
       .Date = "2027-01-04T23:50:00Z",
       .Remote = {{"ql_daily_gift_config",
                   R"({"ShowLevel": 8, "DailyGiftReward": {"Currencies": [{"Type": 0, "Quantity": 50}]}})"}}});
  player.ClosePopups();
  Heard<FirebaseEvents::DailyGiftGet> gifts;
  PickGift(player, "Pink");
  EXPECT_EQ(player.Coins(), 50) << "it is booked with the pick";
  player.Tap("Claim");
  player.ClosePopups();
  EXPECT_EQ(ShownCoins(player), 50);
  EXPECT_FALSE(player.CanTap(GiftIcon));

  // Fifteen minutes from 23:50 lead past midnight, so a new gift is due although hardly any time
  // has gone by: the date counts, not the hours since the last gift.
  player.Away(15 * Player::Minute);
  player.Wait(AdLoading);
  player.ClosePopups();
  PickGift(player, "Purple");
  player.Tap("Double");
  player.Tap("Done");
  player.ClosePopups();
  EXPECT_EQ(player.Coins(), 150);
  EXPECT_EQ(ShownCoins(player), 150);
  // The first gift raises one event and the doubled one two: the plain claim at index 1 and the
  // one for the ad at index 2, with Pick 2 for the purple box.
  ASSERT_EQ(gifts.Events.size(), 3u);
  EXPECT_TRUE(gifts.Events[2].Pick == 2 && gifts.Events[2].Rewarded && !gifts.Events[1].Rewarded);

  // The shifts add up. The first sets the clock two days back, the second brings it about an hour
  // past where it stood, which is still the day of the second gift, so neither may bring a new
  // one.
  for (double seconds : {-2 * Player::Day, 2 * Player::Day + Player::Hour}) {
    player.Restart(seconds);
    player.ClosePopups();
    EXPECT_FALSE(player.CanTap(GiftIcon)) << seconds;
  }

  player.Restart(Player::Day);
  player.ClosePopups();
  PickGift(player, "Green");
  ASSERT_TRUE(player.Await([&] { return player.CanTap("Claim"); }));
  player.Back();
  player.ClosePopups();
  EXPECT_EQ(ShownCoins(player), 200) << "leaving is claiming";
}

TEST(DailyGift, AsItIsShippedIsDrawnAnewEachDay) {
  Player player({.Level = 8});
  Heard<FirebaseEvents::DailyGiftGet> gifts;
  std::set<std::string> different;
  for (std::size_t day = 1; day <= 6; ++day) {
    player.ClosePopups();
    PickGift(player, "Green");
    player.Tap("Claim");
    player.ClosePopups();
    ASSERT_EQ(gifts.Events.size(), day);
    different.insert(gifts.Events.back().Amount);
    EXPECT_EQ(ShownCoins(player), player.Coins());
    player.Away(Player::Day);
  }
  EXPECT_GT(different.size(), 1u);
  EXPECT_EQ(player.Warnings(), std::vector<std::string>());
}

TEST(DailyGift, WaitsForItsLevelAndOutlastsAnAdThatIsClosedEarly) {
  Player player(
      {.Level = 7,
       .Remote = {{"ql_daily_gift_config",
                   R"({"ShowLevel": 8, "DailyGiftReward": {"GameplayBoosters": [{"Type": 4, "Quantity": 2}]}})"}}});
  player.ClosePopups();
  EXPECT_FALSE(player.CanTap(GiftIcon));
  player.EnterLevel();
  player.Win();
  ASSERT_TRUE(player.Await([&] { return player.Screen() == "home"; }));
  player.Wait(AdLoading);
  player.ClosePopups();

  // Type 4 in the config is PlusOne, which appears as b5 in the event checked at the end.
  auto slots = [&] { return player.Game().BoosterEntity->GetGameplayBoosterCount(GameplayBoosterType::PlusOne); };
  const std::int32_t before = slots();
  Heard<FirebaseEvents::DailyGiftGet> gifts;
  PickGift(player, "Green");
  player.Tap("Double");
  // Closing the ad early earns nothing, but the popup must stay usable: it doesn't claim that the
  // ad was not ready, and Double can be tapped again after the next wait.
  player.Tap("TestAd/Close");
  player.Wait(0.3);
  EXPECT_FALSE(player.Sees("Not ready")) << "the ad was";
  player.Wait(AdLoading);
  // This time the ad fails to show. The gift is then claimed plainly, so 2 boosters are added
  // rather than 4, and one event is raised.
  AdService().Trouble = LocalAds::Fault::FailsToShow;
  player.Tap("Double");
  EXPECT_TRUE(player.Await([&] { return player.Sees("Not ready"); }, 1));
  player.Tap("Claim");
  player.ClosePopups();
  EXPECT_EQ(slots(), before + 2);
  ASSERT_EQ(gifts.Events.size(), 1u);
  EXPECT_EQ(gifts.Events[0].Amount, R"({"coin":"0","b1":"0","b2":"0","b3":"0","b4":"0","b5":"2"})");
}

TEST(DailyGift, StandsOnAStageThatFillsTheScreenFromTheFirst) {
  Player player({.Level = 8});
  player.ClosePopups();
  PickGift(player, "Green");
  int seen = 0;
  // Looks at each frame from the pick until the claim is offered, so a stage that only grew to
  // full width later would be caught.
  while (!player.CanTap("Claim")) {
    player.Frame();
    std::vector<Image*> pictures;
    PopupManager::Instance()->Owner().GetAllInChildren(pictures);
    for (const Image* picture : pictures) {
      if (!picture->Owner().IsActive() || picture->Sprite != SpriteRef("background/stage")) continue;
      const auto corners = picture->Place().WorldCorners();
      ASSERT_GE(corners[2].x - corners[0].x, View::Visible().width);
      ++seen;
    }
  }
  // Without this the test would also pass if no active picture with that sprite had ever been
  // measured.
  EXPECT_GT(seen, 0);
}

// Any mix of rewards, on any way.

FeatureRewardModel AnyMix(Random& random) {
  // The 0 brings in rewards without an amount, and the repeated 1 makes single pieces twice as
  // likely. Int leaves out its upper bound, so Int(0, 6) covers just these six entries.
  const std::int32_t amounts[] = {0, 1, 1, 7, 50, 4321};
  // Rolled once per mix: at 2 about half of the types get in, at 11 about one in eleven, so both
  // full and nearly empty mixes occur.
  const std::int32_t rarity = random.Int(2, 12);
  FeatureRewardModel mix;
  auto fill = [&](auto& list) {
    for (auto type : EnumValues<decltype(list[0].Type)>()) {
      if (random.Int(0, rarity) == 0) list.push_back({type, amounts[random.Int(0, 6)]});
    }
  };
  fill(mix.Currencies);
  fill(mix.GameplayBoosters);
  fill(mix.PreBoosters);
  fill(mix.TimedBoosters);
  return mix;
}

std::int32_t CoinsIn(const FeatureRewardModel& mix) {
  // Takes the first coin entry, which is enough for AnyMix, where a type occurs at most once. No
  // entry and an entry of 0 look the same to the caller.
  const auto coins = std::ranges::find(mix.Currencies, CurrencyType::Coin, &FeatureCurrencyModel::Type);
  return coins == mix.Currencies.end() ? 0 : coins->Quantity;
}

// Books coins and stars without updating the counters, then queues the whole mix and starts the
// flight. Boosters are queued but not booked, which is why AnyRewards expects their stock
// unchanged after these ways.
void PlayWaiting(const FeatureRewardModel& mix, bool levelWin, const std::function<void()>& end) {
  CurrencyEntity& wallet = *Game::Instance()->MainCurrencyEntity;
  const RewardQueueing queueing{.LevelWin = levelWin, .SetDisplay = true};
  for (const auto& [type, amount] : mix.Currencies) {
    if (type == CurrencyType::Coin) wallet.ChangeCoin(amount, {.UpdateDisplay = false});
    if (type == CurrencyType::Star) wallet.ChangeStar(amount, {.UpdateDisplay = false});
    Rewards().AddCollectableToWaitingAnimationList(type, amount, queueing);
  }
  for (const auto& [type, amount] : mix.GameplayBoosters)
    Rewards().AddBoosterToWaitingAnimationList(type, amount, queueing);
  for (const auto& [type, amount] : mix.PreBoosters) Rewards().AddBoosterToWaitingAnimationList(type, amount, queueing);
  for (const auto& [type, amount] : mix.TimedBoosters)
    Rewards().AddBoosterToWaitingAnimationList(type, amount, queueing);
  Rewards().AnimateWaitingRewards(end);
}

/// Lets a chest jump to the middle, whose opening does that.
void BringChest(std::function<void()> opening) {
  // The chest has to outlast this function: the lambda holds a copy of the Ref, and FinishAction
  // destroys the object at the end.
  const Ref<Object> stand = Instantiate(*Layouts::Find("HomeChest"), &Area());
  CombinedPopupManager::GetInstance()->OpenChestAnimPopup({.FinishAction = [stand] { stand->Destroy(); },
                                                           .EntityAction = std::move(opening),
                                                           .JumpDuration = 0.1f,
                                                           .Size = {0.6f, 0.6f, 0.6f},
                                                           .Chest = stand->GetInChildren<SkeletonView>(),
                                                           .MoveRewardsAtChestOpen = true},
                                                          FeatureID::None);
}

TEST(RewardJourneys, AChestThatOpensDimsTheScreen) {
  Player player({.Level = 7});
  player.ClosePopups();
  const Ref<Object> stand = Instantiate(*Layouts::Find("HomeChest"), &Area());
  CombinedPopupManager::GetInstance()->OpenChestAnimPopup({.Chest = stand->GetInChildren<SkeletonView>()},
                                                          FeatureID::None);
  const ChestAnimPopup& popup = *PopupManager::Instance()->FindPopup<ChestAnimPopup>();
  EXPECT_FLOAT_EQ(popup.ChestAnim->ChestBackground->Owner().Get<Image>()->Tint.a, 0.8f);
}

/// The fever books its rewards itself. Its chest takes the first currency for coins.
void BringFeverChest(const FeatureRewardModel& mix) {
  Game::Instance()->MainCurrencyEntity->ChangeCoin(CoinsIn(mix), {.UpdateDisplay = false});
  // The coin entry is written even when the mix has no coins, and other currencies are left out,
  // so nothing else can stand first.
  FeverCheckpoint checkpoint{.CurrencyRewards = {{CurrencyType::Coin, CoinsIn(mix)}}};
  for (const auto& [type, count] : mix.GameplayBoosters) checkpoint.GameplayBoosterRewards.push_back({type, count});
  for (const auto& [type, count] : mix.PreBoosters) checkpoint.PreBoosterRewards.push_back({type, count});
  for (const auto& [type, time] : mix.TimedBoosters) checkpoint.TimedBoosterRewards.push_back({type, time});
  BringChest([checkpoint] { FeatureChests::SetFeverChestRewards({0, -400}, checkpoint, /*initialLoad=*/false); });
}

/// By their type.
std::vector<std::int32_t> BoostersOf(const Player& player) {
  // A count's place equals the number of its type as long as the enum runs from 0 without gaps.
  // AnyRewards relies on that when it adds to an entry.
  std::vector<std::int32_t> counts;
  for (GameplayBoosterType type : EnumValues<GameplayBoosterType>())
    counts.push_back(player.Game().BoosterEntity->GetGameplayBoosterCount(type));
  return counts;
}

class AnyRewards : public testing::TestWithParam<std::uint64_t> {};

// Runs 14 rounds with one player, two for each of seven ways: 0 to 2 play a waiting list, 3 and 4
// open a reward chest, 5 a fever chest and 6 an episode chest. The expected coins and boosters are
// carried from round to round, and the checks at the end of a round compare them with the wallet,
// the counter and the stock.
TEST_P(AnyRewards, EndWithFreeInputAndCountersThatTellTheTruth) {
  // Episode 0 gives a currency other than coins, episode 1 zero coins beside a timed booster, and
  // episode 2 two coin entries, 100 + 1, which must both be counted.
  const std::string episodes = R"({"EpisodeRewardData": {"EpisodeRewardList": [
      {"Episode": 0, "CurrencyRewards": [{"Type": 3, "Quantity": 5}]},
      {"Episode": 1, "CurrencyRewards": [{"Type": 0, "Quantity": 0}], "TimedBoosterRewards": [{"Type": 3, "Seconds": 60}]},
      {"Episode": 2, "CurrencyRewards": [{"Type": 0, "Quantity": 100}, {"Type": 0, "Quantity": 1}]}]}})";
  Player player({.Level = 6, .Coins = 0, .Remote = {{"ql_episode_config", episodes}}});
  player.ClosePopups();
  Random random(GetParam());
  std::int32_t coins = 0;
  std::vector<std::int32_t> boosters = BoostersOf(player);
  for (int round = 0; round < 14; ++round) {
    const FeatureRewardModel mix = AnyMix(random);
    const int way = round % 7;
    SCOPED_TRACE(JoinText("round ", round, ": ", ToJson(mix)));
    const auto ends = std::make_shared<int>(0);
    Heard<MetaEvents::ContinueHomeIconInitSequence> goOn;
    // A fever chest tells of its end by an event, not through showing.Callback, so both are added
    // up and one end is expected in total.
    auto countEnds = [&] {
      return *ends + std::ranges::count_if(goOn.Events, [](const auto& e) { return e.AnimatedFeverRewards; });
    };
    const ChestShowing showing{.Origin = {0, -247}, .Callback = [ends] { ++*ends; }};
    if (way < 3) {
      coins += CoinsIn(mix);
      PlayWaiting(mix, way == 2, showing.Callback);
    } else if (way < 5) {
      coins += CoinsIn(mix);
      // In the other ways no gameplay booster is booked, so the expected stock grows only here.
      for (const auto& [type, count] : mix.GameplayBoosters) boosters.at(std::size_t(type)) += count;
      mix.AddRewardsToEntity("test", true);
      BringChest([=] { Rewards().SetChestRewards(mix, showing); });
    } else if (way == 5) {
      coins += CoinsIn(mix);
      BringFeverChest(mix);
    } else {
      const std::int32_t episode = random.Int(0, 4);  // the last has no entry
      coins += episode == 2 ? 101 : 0;
      BringChest([=] { Rewards().SetEpisodeRewards(episode, showing); });
    }
    if (way >= 3) OpenChest(player);

    player.Wait(random.Float(0, 1));
    // Of the eight outcomes, 0 restarts the game, 1 and 2 send the player away for a minute, and 3
    // to 7 change nothing. The random wait before it moves the interruption to different points of
    // the flight.
    const int interruption = random.Int(0, 8);
    const bool restarts = interruption == 0;
    if (interruption < 3) restarts ? player.Restart() : player.Away(Player::Minute);
    // After a restart no callback is waited for, but the booked rewards must have survived it, so
    // the checks of wallet, counters and stock below hold for that case too.
    if (!restarts) ASSERT_TRUE(player.Await([&] { return countEnds() > 0 && Area().Children().empty(); }, 12));
    player.ClosePopups();

    if (!restarts) ASSERT_EQ(countEnds(), 1);
    ASSERT_FALSE(player.IsBlocked() || Rewards().IsAnimating() || Rewards().IsWaitingAnimation());
    ASSERT_EQ(player.Coins(), coins);
    ASSERT_EQ(ShownCoins(player), coins);
    ASSERT_EQ(ShownStars(), player.Stars());
    ASSERT_EQ(BoostersOf(player), boosters);
  }
}
INSTANTIATE_TEST_SUITE_P(Seeds, AnyRewards, testing::Values(1, 2, 3));

// What waits for features that aren't switched on.

TEST(RewardJourneys, TheChestsOfFeaturesEndEachInItsOwnWay) {
  Player player({.Level = 6, .Coins = 0});
  player.ClosePopups();

  Heard<MetaEvents::ContinueHomeIconInitSequence> goOn;
  // Setting up the fever chest books nothing, so the coins are put into the wallet by hand.
  player.Game().MainCurrencyEntity->ChangeCoin(80, {.UpdateDisplay = false});
  BringChest(
      [] { FeatureChests::SetFeverChestRewards({0, -400}, {.CurrencyRewards = {{CurrencyType::Coin, 80}}}, true); });
  OpenChest(player);
  player.ClosePopups();
  EXPECT_EQ(ShownCoins(player), 80);
  EXPECT_EQ(std::ranges::count_if(goOn.Events, [](auto e) { return e.InitialLoad && e.AnimatedFeverRewards; }), 1);

  FeatureChests::SetStreakChestRewards(
      {0, -400}, {.Currencies = {{CurrencyType::Coin, 9}}, .PreBoosters = {{PreBoosterType::Joker, 1}}});
  // The fan is still up after half a second, so the dismissal below breaks it off before its
  // rewards have flown.
  player.Wait(0.5);
  EXPECT_TRUE(RewardStage::Current().ActiveChestGlow());
  EventBus<MetaEvents::LadderOfFameChestScreenDismissed>::Raise({});
  EXPECT_TRUE(Area().Children().empty()) << "a screen that is dismissed takes its fan along";
  // The coins and the joker are still waiting, so a dismissed screen doesn't lose them.
  EXPECT_EQ(Rewards().Waiting().List().size(), 2u);
}

TEST(RewardJourneys, ThePopupsOfTheLevelChestGiveInputBack) {
  Player player({.Level = 6, .Coins = 0});
  player.ClosePopups();
  const LevelChestModel chest{.Reward = {.Currencies = {{CurrencyType::Coin, 120}}}};
  chest.Reward.AddRewardsToEntity("level_chest", true);
  PopupManager::Instance()->Show<LevelChestRewardPopup>({.DisableBackground = true}, chest);
  OpenChest(player);
  player.Idle();
  EXPECT_FALSE(player.IsOpen("level_chest"));
  EXPECT_EQ(ShownCoins(player), 120);

  PopupManager::Instance()->Show<LevelChestInfoPopup>({}, std::string("ladder"));
  // The block begins with the call, before the popup has come in. That Continue can be tapped
  // afterwards shows that it was lifted.
  EXPECT_TRUE(player.IsBlocked());
  player.AwaitPopup("ladder_info");
  player.Tap("Continue");
  EXPECT_TRUE(player.Await([&] { return player.Popups().empty(); }));
}

TEST(RewardJourneys, TokensJumpOntoTheirIconsAndLeaveNothingBehind) {
  Player player({.Level = 6});
  player.ClosePopups();
  const RewardTargets targets = RewardTargets::AtHome().value();
  // A multiset keeps repeats, so a callback that ran twice would show in the comparison at the
  // end.
  std::multiset<std::string> hits;
  Instantiate(*Layouts::Find<AnimatedSeasonPass>("SeasonToken"), &Area())
      .Initialize(
          targets.StarIcon, SpriteRef("icon/ticket"), 3, [&] { hits.insert("token"); }, [&] { hits.insert("rest"); });
  Instantiate(*Layouts::Find<AnimatedLevelCrown>("LevelCrown"), &Area())
      .Initialize(targets.Coins, player.Game().AnimationController, [&] { hits.insert("crown"); });
  AnimateObject({.Quantity = 4, .SecondarySprite = SpriteRef("icon/star"), .Target = targets.PlayButton}, targets);
  player.Wait(0.4);
  EXPECT_TRUE(player.Sees("+3") && player.Sees("x4"));
  EXPECT_TRUE(player.Await([] { return Area().Children().empty(); }, 4));
  EXPECT_EQ(hits, (std::multiset<std::string>{"crown", "rest", "token"}));
}

TEST(RewardJourneys, LettersComeAndGoOneAfterTheOther) {
  Player player({.Level = 6});
  player.Idle();
  const Ref<Text> text = Object::Make("Words", &Area()).Add<Text>();
  text->SetContent("Wonderful");
  // The word has nine letters, so 0 is the first and 8 the last. Comparing the two shows the delay
  // from letter to letter.
  auto letter = [&](int index) { return text->Owner().Get<CharAnimator>()->At(index); };

  AnimationHelper::ScaleIn(*text);
  player.Wait(0.22);
  EXPECT_EQ(letter(0).Scale, (Vec2{1, 1}));
  EXPECT_EQ(letter(8).Scale, Vec2());
  player.Wait(0.3);
  AnimationHelper::BounceIn(*text, 40);
  player.Wait(0.25);
  EXPECT_NEAR(letter(0).Offset.y, 40, 1);
  EXPECT_EQ(letter(8).Alpha, 0);
  player.Wait(1.7);
  // Nothing of the bounce may remain, or the last letter would stay shifted, turned, scaled or
  // faint.
  EXPECT_TRUE(letter(8).Scale == (Vec2{1, 1}) && letter(8).Alpha == 1 && letter(8).Turn == 0 &&
              letter(8).Offset == Vec2());
  AnimationHelper::ScaleOut(*text);
  player.Wait(0.55);
  EXPECT_EQ(letter(0).Alpha, 0);
  EXPECT_GT(letter(8).Alpha, 0.9f);
}

TEST(RewardJourneys, TimesAreToldInTheirTwoLargestUnits) {
  Player player({.Level = 6});
  player.Idle();
  using enum AnimationHelper::Days;
  // Units of zero are left out, so 60 gives 1m, and a third unit is dropped: 3661 seconds are 1h,
  // 1m and 1s but read 1h1m.
  const std::pair<std::int64_t, std::string> cases[] = {{0, "0s"},      {59, "59s"},    {60, "1m"},      {61, "1m1s"},
                                                        {3661, "1h1m"}, {86'400, "1d"}, {90'000, "1d1h"}};
  for (const auto& [seconds, text] : cases) {
    EXPECT_EQ(AnimationHelper::GetDisplayStringFromSeconds(seconds, Shown), text);
    // A fraction is cut off, not rounded: 59.9 stays 59s and doesn't become 1m.
    EXPECT_EQ(AnimationHelper::GetDisplayStringFromSeconds(double(seconds) + 0.9, Shown), text);
  }
  EXPECT_EQ(AnimationHelper::GetDisplayStringFromSeconds(std::int64_t(90'000), AsHours), "25h");
}

}  // namespace
}  // namespace quillon
