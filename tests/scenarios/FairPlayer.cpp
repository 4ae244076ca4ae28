/*
 * Plays the game through its screen as one person would, day after day, and keeps a ledger of its
 * own beside the game's records. The rules for pay, prices and chests are worked out again here
 * from the configs, so a reward or price the game gets wrong shows up as a difference. PlayDay and
 * Sleep alternate: the first wins levels and visits the extras, the second moves the clock and
 * resets what lasts a day, a week or a season. Each deed taps, then writes to the ledger, then
 * settles any popups, and Audit compares the two books. Popups come back through Answer, which
 * writes down some of the rewards itself, so the counters must be up to date before popups are
 * closed.
 */
#include "scenarios/FairPlayer.h"

#include <gtest/gtest.h>

#include <cmath>

#include "config/Features.h"
#include "config/VeskClient.h"
#include "config/models/VeskBalanceConfig.h"
#include "config/models/VeskGeneralEconomyConfig.h"
#include "config/models/VeskMetaPaceConfig.h"
#include "config/models/events/VeskDailyChallengeConfig.h"
#include "config/models/events/VeskLeaderboardConfig.h"
#include "config/models/events/VeskSeasonPassConfig.h"
#include "config/models/events/VeskStreakConfig.h"
#include "config/models/rewards/VeskGiftConfigs.h"
#include "config/models/shop/VeskPiggyBankConfig.h"
#include "config/models/shop/VeskRewardedConfig.h"
#include "config/models/shop/VeskShopConfig.h"
#include "data/Game.h"
#include "data/assets/GameData.h"
#include "data/levels/LevelCreateData.h"
#include "data/records/LeaderboardEntity.h"
#include "data/records/MetaEntity.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Text.h"
#include "engine/core/Time.h"
#include "framework/popups/PopupManager.h"
#include "gameplay/scene/GameplayScene.h"
#include "home/episodes/MetaData.h"
#include "playtest/Sight.h"
#include "playtest/Solver.h"
#include "rewards/DailyGiftPopup.h"
#include "rewards/flights/Landing.h"
#include "shop/Shopping.h"

namespace quillon {
namespace {

using Booster = GameplayBoosterType;

// The designers' lists.

template <class List>
const List& ListOf(std::string_view key) {
  // The result is dereferenced unchecked, so the key must hold a value of exactly this list type.
  return *VeskClient::GetFeatureValue<List>(std::string(key));
}
const VeskGeneralEconomyConfig& Economy() {
  return ListOf<VeskGeneralEconomyConfig>(Features::KeyGeneralEconomyConfig);
}
const VeskSeasonPassConfig& Season() { return ListOf<VeskSeasonPassConfig>(Features::KeySeasonPassConfig); }
const VeskBalanceConfig& Balance() { return ListOf<VeskBalanceConfig>(Features::KeyBalanceConfig); }

/// The number of the round that runs now, or −1 between two.
std::int64_t RoundOf(const auto& schedule) {
  // Counted in whole seconds from the first start. With a duration of 5 and an interval of 2,
  // second 8 gives 8 % 7 = 1, inside round 1, while second 12 gives 5, which is the pause.
  // Duration and interval must not both be zero.
  const std::int64_t since = Time::Device().UtcMilliseconds() / 1000 - schedule.StartSeconds;
  const std::int64_t period = schedule.DurationSeconds + schedule.IntervalSeconds;
  return since % period < schedule.DurationSeconds ? since / period : -1;
}

/// For the level that has just been laid out.
Goods PayOfLevel(std::int32_t level, std::size_t tiles) {
  using Type = LevelData::LevelType;
  const Type type = (*GameplayScene::CurrentLevelData)->GetLevelType();
  // Not checked against the end, so the economy needs a row for the type of every level that is
  // played.
  const VeskLevelRewardModel& pay =
      *std::ranges::find(Economy().LevelRewardList, type, &VeskLevelRewardModel::LevelType);
  // The comparisons count as 0 or 1, so a hard level pays 2 stars, a super hard one 3 and the
  // others 1. Likes are rounded up: 0.5 for each of 45 tiles gives 22.5, and so 23.
  return {.Coins = pay.CoinReward,
          .Stars = 1 + (type == Type::Hard) + 2 * (type == Type::SuperHard),
          .Likes = level == 1 ? Economy().FirstLevelLikeReward : int(std::ceil(pay.LikeMultiplier * float(tiles)))};
}

// What he sees on the board.

const GameplayScene& Board() { return *GameplayScene::Instance(); }

// Without a face each tile is compared with itself, so all are counted. Tiles already matching are
// left out, since they no longer take up room for the next move.
int CountHeld(std::optional<std::int32_t> face = {}) {
  return int(std::ranges::count_if(Board().HeldTiles(), [&](const Ref<TileItem>& tile) {
    return !tile->PreMatching && !tile->Matching && tile->ItemId() == face.value_or(tile->ItemId());
  }));
}

int RoomInTray() {
  // The active extra slot adds one: a capacity of 7 with the slot and 5 tiles held leaves 3.
  return Game::Instance()->GameData->TileCollectionAreaCapacity + Board().IsPlusOneActive() - CountHeld();
}

TileList FreeTiles() {
  TileList tiles = Board().TilesInPlay();
  std::erase_if(tiles, [](const Ref<TileItem>& tile) { return tile->IsLocked; });
  return tiles;
}

// A face will do if the tiles it still lacks are both free and fit in the tray. With two held, one
// free tile and one place are enough; with none held it takes three of each. Tiles that would only
// come free on the way are not looked at.
bool CanFinishATriple() {
  std::map<std::int32_t, int> free;
  for (const Ref<TileItem>& tile : FreeTiles()) free[tile->ItemId()]++;
  return std::ranges::any_of(
      free, [](const auto& face) { return 3 - CountHeld(face.first) <= std::min(face.second, RoomInTray()); });
}

}  // namespace

// One seed feeds both the player and the dice, so that a run can be repeated. The answers are set
// before the first Idle, since popups may come up from then on. The callback keeps this object's
// address, so it must stay where it is.
FairPlayer::FairPlayer(std::uint64_t seed, const Habits& habits)
    : habits_(habits), player_({.Seed = seed}), dice_(seed) {
  player_.AnswerPopups([this](const std::string& popup) { return Answer(popup); });
  player_.Idle();
  Goods start{.Coins = Economy().StartingCoin, .Gems = Economy().StartingCosmeticCurrency};
  for (const auto& booster : Economy().BoosterConfig.GameplayBoosterModels) {
    start.Add(booster.GameplayBoosterType, booster.DefaultStartAmount);
  }
  // The starting goods come from the config and not from the records, so the audit below already
  // checks what the game gave.
  Earn("the start", start);
  Audit("the first start");
}

// His days.

void FairPlayer::PlayDay() {
  const std::int64_t start = Time::Device().UtcMilliseconds();
  // The minutes repeat every seven days. The time is checked only between levels, so a level begun
  // before the end is still played out.
  const std::int64_t end = start + habits_.Minutes.at(std::size_t(day_ % 7)) * 60'000;
  if (habits_.TakesPart) BeginDay(), WinDailyChallenge();
  for (int won = 0; won < habits_.MostLevels && Time::Device().UtcMilliseconds() < end; won++) WinLevel();
  // The exchange comes last, so the bundle counts as bought only once he pays and has a network.
  // After that it is never bought again.
  if (habits_.Pays && hasNetwork_ && !std::exchange(hasBundle_, true)) BuyBundle(21);
  if (habits_.TakesPart) EndDay();
}

void FairPlayer::Sleep(bool hasNetworkThen, int nights) {
  // The round is noted before the clock moves, to be compared with the one he wakes up in.
  const std::int64_t season = RoundOf(Season());
  const double now = std::fmod(double(Time::Device().UtcMilliseconds()) / 1000, Player::Day);
  player_.SetNetwork(hasNetwork_ = hasNetworkThen);
  // He wakes at ten in the morning, UTC. From 22:00, one night is 24 - 22 + 10 = 12 hours. The
  // network is set first, so that the restart already runs with it.
  player_.Restart(nights * Player::Day - now + 10 * Player::Hour);
  player_.Idle();
  EXPECT_TRUE(player_.Await([&] { return player_.Game().FeaturesInitializedOnMeta; }));
  hasWatchedAdToday_ = false;
  offers_ = 0;
  const int week = day_ / 7;
  // Weeks are counted from his own first day: going from day 6 to day 7 changes 0 to 1 and clears
  // the row. The old week must be taken before the nights are added.
  if ((day_ += nights) / 7 != week) winsInARow_ = bestRowOfWeek_ = 0;
  if (RoundOf(Season()) != season) seasonPoints_ = freePhasesClaimed_ = goldPhasesClaimed_ = 0, hasGoldPass_ = false;
}

void FairPlayer::BeginDay() {
  if (level_ == 1) return;
  Settle();
  Audit("a night");
  for (const char* icon : {"DailyGiftIcon/Inner", "LeaderboardIcon/Inner"}) {
    if (!player_.CanTap(icon)) continue;
    player_.Tap(icon);
    Settle();
    Audit(icon);
  }
}

void FairPlayer::EndDay() {
  // The result may come up by itself while settling, and then Answer clears isRacing_. Only if it
  // hasn't does he tap the icon to fetch it.
  if (isRacing_) {
    player_.Away(Player::Hour);
    player_.Wait(2);
    Settle();
    if (isRacing_) player_.Tap("FireworkRainIcon/Inner");
    Settle();
    EXPECT_FALSE(isRacing_);
    Audit("the end of the race");
  }
  // The season goes before the tile sets, so that whatever it brings is in the ledger when he
  // looks at what he can afford.
  if (player_.CanTap("SeasonIcon/Inner") && level_ >= Season().UnlockLevel) ClaimSeason();
  BuyTileSets();
}

// On the board.

void FairPlayer::WinLevel() {
  SCOPED_TRACE(JoinText("level ", level_));
  const bool isRaceOpen = habits_.TakesPart && player_.CanTap("FireworkRainIcon/Inner") && !isRacing_ &&
                          level_ >= ListOf<FireworkRainVeskConfig>(Features::KeyFireworkRain).UnlockLevel;
  // The tap only brings up the popup. It is Answer that starts the race and sets isRacing_.
  if (isRaceOpen) player_.Tap("FireworkRainIcon/Inner");
  player_.EnterLevel();
  PlayUntilWon(/*isDaily=*/false);
  // Cleared after the board is won, so that mostPopups_ holds the longest run of popups between a
  // win and home.
  popups_ = 0;
  Settle();
  mostPopups_ = std::max(mostPopups_, popups_);
  // WriteWin has moved level_ on by now, and the game must have done the same. If not, the rest of
  // this level is skipped.
  ASSERT_EQ(player_.Level(), level_);
  Audit("a win");
  MakeOver();
  WatchAd();
  OpenPiggyBank();
}

void FairPlayer::WinDailyChallenge() {
  if (!hasNetwork_ || !player_.CanTap("DailyChallenge/Challenge")) return;
  player_.Tap("DailyChallenge/Challenge");
  player_.EnterLevel();
  PlayUntilWon(/*isDaily=*/true);
  const auto& calendar = ListOf<VeskDailyChallengeConfig>(Features::KeyDailyChallengeConfig);
  Earn("daily challenge", Goods::Of(calendar.Reward));
  const CalendarMonth month = MonthOf(DayOf(Time::Device().UtcMilliseconds() / 1000));
  // The map starts each month at zero. Chests are listed from January at 0, so June reads entry 5;
  // its second chest comes with the 30th win, when every day of the month is done.
  const std::int32_t wins = ++dailyWins_[month];
  const auto& chests = calendar.Chests.at(unsigned(month.month()) - 1);
  if (wins == calendar.FirstChestDayIndex) Earn("calendar chest", Goods::Of(chests.at(0).Reward));
  if (wins == DaysIn(month)) Earn("calendar chest", Goods::Of(chests.at(1).Reward));
  Settle();
  Audit("the daily challenge");
}

void FairPlayer::PlayUntilWon(bool isDaily) {
  const std::int32_t lossesBefore = losses_;
  for (int attempt = 0; attempt < 20; attempt++) {
    LookAround();
    // Worked out before the first move, because the likes depend on how many tiles the level began
    // with and a won board has none left. Tiles already in the tray are counted too.
    const Goods pay = PayOfLevel(level_, Board().TilesInPlay().size() + std::size_t(CountHeld()));
    // A daily challenge doesn't reach the exchange, so the call waits for the next ordinary level.
    // There he makes one move, is gone for ten minutes and starts the level anew, which costs him
    // his row of wins.
    if (!isDaily && std::exchange(isCalledAway_, false)) {
      player_.Take(FindCarefulMove(Board(), dice_));
      player_.Wait(1);
      player_.Restart(10 * Player::Minute);
      player_.EnterLevel();
      winsInARow_ = 0;
    }
    bool isWon = PlayBoard();
    for (std::int32_t times = 0; !isWon && PlayOn(times); times++) isWon = PlayBoard();
    // Each filled tray counts, also one after playing on, so a single attempt can add several
    // losses.
    mostLosses_ = std::max(mostLosses_, losses_ - lossesBefore);
    // A daily win leaves level, row and season points alone; its caller writes down the reward.
    if (isWon) return isDaily ? void() : WriteWin(pay);

    if (!isDaily) winsInARow_ = 0;
    // He leaves for home after every second loss and replays after the others, so both ways back
    // into a level are used.
    const bool goesHome = !isDaily && losses_ % 2 == 0;
    goesHome ? player_.Back() : player_.Tap("Replay");
    player_.EnterLevel();
    Audit("a loss");
  }
  throw CannotBeDone("he can't win this level");
}

/// True if it ends in a win. A loss ends at its popup.
bool FairPlayer::PlayBoard() {
  constexpr double secondsToThink = 1;
  int boosters = 0;
  while (!Board().TilesInPlay().empty() && RoomInTray() > 0) {
    // HelpHimself stands last because it spends. It is asked only when the tray is nearly full, no
    // triple is within reach and he has boosters left for this board.
    if (RoomInTray() <= 2 && !CanFinishATriple() && boosters < habits_.MostBoosters && HelpHimself()) {
      boosters++;
      continue;
    }
    const TileList free = FreeTiles();
    // The upper bound is left out, so with 12 he slips once in twelve moves on average. A slip
    // takes any free tile.
    const bool slips = dice_.Int(0, habits_.MovesToASlip) == 0 && !free.empty();
    player_.Take(slips ? free[std::size_t(dice_.Int(0, int(free.size())))] : FindCarefulMove(Board(), dice_));
    player_.Wait(0.1);
    player_.Sleep(secondsToThink);  // nothing moves meanwhile, so that one frame will do
  }
  // The loop ends on an empty board or a full tray, so room left means that the board is cleared.
  if (RoomInTray() > 0) return true;
  losses_++;
  // An ad may cover the game after a loss. It is closed as often as needed before the failure
  // popup is awaited.
  for (player_.Idle(); player_.Screen() == "outside"; player_.Idle()) player_.Tap("TestAd/Close");
  player_.AwaitPopup("level_fail");
  return false;
}

/// With the booster of which he has most. If he has none he buys one, as long as that leaves him enough to play on.
bool FairPlayer::HelpHimself() {
  std::vector<const VeskGameplayBoosterItemModel*> choice;
  for (const auto& booster : Economy().BoosterConfig.GameplayBoosterModels) {
    // A second extra slot would add nothing while one is active.
    const bool isOfUse = booster.GameplayBoosterType != Booster::PlusOne || !Board().IsPlusOneActive();
    if (booster.UnlockLevel <= level_ && isOfUse) choice.push_back(&booster);
  }
  if (choice.empty()) return false;
  const Goods has = ledger_.Balance();
  const auto* booster =
      std::ranges::max(choice, {}, [&](const auto* one) { return has.Count(one->GameplayBoosterType); });
  // The one he has most of is at zero, so he has none of the useful ones and buys one at random. A
  // saver must keep the first price of playing on: for a booster of 100 and a price of 900 he
  // needs 1000 coins.
  if (has.Count(booster->GameplayBoosterType) == 0) {
    booster = choice[std::size_t(dice_.Int(0, int(choice.size())))];
    const std::int32_t kept = habits_.Saves ? player_.Game().GameData->PlayOnInitialPrice : 0;
    if (has.Coins < booster->CoinPrice + kept) return false;
    Spend("boosters for coins", Goods{.Coins = -booster->CoinPrice}.Add(booster->GameplayBoosterType, 1));
  }
  return UseBooster(booster->GameplayBoosterType);
}

bool FairPlayer::UseBooster(Booster type) {
  player_.Wait(1);
  player_.Tap(JoinText(type == Booster::PlusOne ? "ExtraSlot" : EnumName(type), "/Button"));
  Spend("boosters used", Goods().Add(type, -1));
  player_.Idle();
  player_.Wait(1);
  // On an emptied board the check is left for after the win, since the game may already be paying
  // it out.
  if (!Board().TilesInPlay().empty()) Audit(JoinText("the booster ", EnumName(type)));
  return true;
}

bool FairPlayer::PlayOn(std::int32_t timesBefore) {
  const GameData& prices = *player_.Game().GameData;
  // With a first price of 10, a rise of 5 and a cap of 20 he is asked for 10, 15, 20 and then 20
  // again.
  const std::int32_t price =
      std::min(prices.PlayOnInitialPrice + timesBefore * prices.PlayOnPriceIncrease, prices.PlayOnMaxPrice);
  // A saver pays only if fewer than 40 tiles are left or a row of at least five wins is at stake.
  const bool isWorthIt = !habits_.Saves || Board().TilesInPlay().size() < 40 || winsInARow_ >= 5;
  if (!isWorthIt || ledger_.Balance().Coins < price || !player_.CanTap("PlayOnCoin")) return false;
  EXPECT_TRUE(player_.Sees(std::to_string(price)));
  player_.Tap("PlayOnCoin");
  Spend("playing on", {.Coins = -price});
  player_.Idle();
  player_.Wait(1);
  Audit("playing on");
  return true;
}

void FairPlayer::WriteWin(const Goods& pay) {
  Earn("wins", pay);
  const VeskStreakConfig& streak = *VeskStreakConfig::GetConfig();
  // The row grows only while the streak is unlocked and running, and pays only beyond the week's
  // best. If he loses after four wins, the next four bring nothing and the fifth is looked up
  // again.
  if (level_ >= streak.UnlockLevel && RoundOf(streak) >= 0 && ++winsInARow_ > bestRowOfWeek_) {
    bestRowOfWeek_ = winsInARow_;
    const auto chest = std::ranges::find(streak.Rewards, winsInARow_, &FeatureRewardModel::RequiredPoints);
    if (chest != streak.Rewards.end()) Earn("streak", Goods::Of(*chest));
  }
  if (level_ >= Season().UnlockLevel && RoundOf(Season()) >= 0) seasonPoints_++;
  // What stands above goes by the level just won, the chests below by the one he now reaches. A
  // chest at level 10 with an interval of 5 is due at 10, 15 and 20; with an interval of 0 it
  // comes once, and the division is never reached.
  level_++;
  for (const LevelChestModel& chest : Balance().LevelChestConfig->LevelChestList) {
    const std::int32_t beyond = level_ - chest.Level;
    const bool isDue = beyond == 0 || (beyond > 0 && chest.Interval > 0 && beyond % chest.Interval == 0);
    if (isDue) Earn("level chests", Goods::Of(chest.Reward));
  }
}

// Popups.

/// False for those that he just closes.
bool FairPlayer::Answer(const std::string& popup) {
  popups_++;
  if (popup == "special_offer") mostOffers_ = std::max(mostOffers_, ++offers_);
  EXPECT_EQ(player_.CutTexts(), std::vector<std::string>()) << popup;
  if (popup == "chest_anim_popup") {
    OpenChest();
  } else if (popup == "daily_gift") {
    PickGift();
  } else if (popup == "level_gift") {
    // After a win level_ is already the next level, and the gift is looked up by that. Boosters
    // are found in the same way below.
    const auto& gifts = ListOf<VeskLevelGiftConfig>(Features::KeyLevelGiftConfig).GiftList;
    const auto gift = std::ranges::find(gifts, level_, &GiftModel::Level);
    if (gift != gifts.end()) Earn("level gifts", Goods::Of(gift->Reward));
    player_.Tap("Claim");
  } else if (popup.starts_with("booster_unlock")) {
    const auto& boosters = Economy().BoosterConfig.GameplayBoosterModels;
    const auto booster = std::ranges::find(boosters, level_, &VeskGameplayBoosterItemModel::UnlockLevel);
    if (booster != boosters.end()) Earn("new boosters", Goods().Add(booster->GameplayBoosterType, 1));
    player_.Tap("Claim");
  } else if (popup == "change_name") {
    player_.Tap("Save");
    player_.Wait(2);
    const std::int32_t coins = ListOf<VeskLeaderboardConfig>(Features::KeyLeaderboardConfig).JoinCoin;
    // The coins are paid for the first name only; saving another brings nothing.
    if (!std::exchange(hasName_, true)) Earn("a name", {.Coins = coins});
  } else if (popup == "leaderboard_popup") {
    ReadRanks();
  } else if (popup.starts_with("feature_finish_FR")) {
    // This must be asked before the next branch, since a result popup could end in _FR as well.
    TakeFireworkResult(popup);
  } else if (popup.ends_with("_FR") && player_.CanTap("Start")) {
    player_.Tap("Start");
    isRacing_ = true;
  } else if (popup == "new_character") {
    player_.Tap("Go");
  } else {
    return false;
  }
  return true;
}

void FairPlayer::OpenChest() {
  // Nothing is written down here: what is in the chest is booked where it was earned.
  player_.Tap("OpeningChest/Background");
  player_.Idle();
  player_.Wait(1);
  player_.Tap(player_.CanTap("OpeningChest/Continue") ? "OpeningChest/Continue" : "OpeningChest/Background");
}

/// What is drawn he can only take from the screen.
void FairPlayer::PickGift() {
  player_.Tap("Pink");
  ASSERT_TRUE(player_.Await([&] { return player_.CanTap("Claim"); }));
  const DailyGiftPopup& popup = *PopupManager::Instance()->FindPopup<DailyGiftPopup>();
  const std::string amount = popup.RewardText->Content();
  // A plain number means coins, and a leading x means boosters: "x3" gives no coins and three of
  // the booster whose picture is shown.
  Goods gift{.Coins = amount.starts_with('x') ? 0 : std::stoi(amount)};
  for (Booster type : EnumValues<Booster>()) {
    if (popup.RewardImage->Sprite == BoosterSpriteOf(type)) gift.Add(type, std::stoi(amount.substr(1)));
  }
  Earn("daily gifts", gift);
  player_.Tap("Claim");
}

void FairPlayer::ReadRanks() {
  player_.Wait(2);
  // The popup may have been replaced during the wait, and then there is nothing to read.
  if (player_.Popups().back() != "leaderboard_popup") return;
  // Behind the lesson on likes the standings may come anew.
  if (!player_.CanTap("Shelf/Go") && player_.Sees("Finished")) player_.Tap("Popups/Dim"), player_.Wait(10);
  if (!player_.Sees("Finished")) return player_.Back();
  const auto& chests = ListOf<VeskLeaderboardConfig>(Features::KeyLeaderboardConfig).WeeklyRewards;
  const auto rank = std::size_t(player_.Game().LeaderboardEntity->rank_weekly);
  // Ranks count from 1, so rank 1 takes the first chest. A rank beyond the list is written down as
  // an empty reward.
  Earn("weekly ranks", rank <= chests.size() ? Goods::Of(chests.at(rank - 1).Reward) : Goods());
  player_.Tap("Shelf/Go");
}

void FairPlayer::TakeFireworkResult(const std::string& popup) {
  const auto& chests = ListOf<FireworkRainVeskConfig>(Features::KeyFireworkRain).Rewards;
  Earn("fireworks", popup.ends_with("_1") ? Goods::Of(chests.at(0)) : Goods());
  player_.Tap("Foot/Continue");
  isRacing_ = false;
}

// At home.

void FairPlayer::ClaimSeason() {
  player_.Tap("SeasonIcon/Inner");
  player_.Idle();
  player_.Wait(8);  // his points are counted in
  if (!player_.IsOpen("seasonpass_main_meta")) return Settle();
  if (hasNetwork_ && habits_.Pays && player_.CanTap("Gold/Activate")) {
    player_.Tap("Gold/Activate");
    player_.Tap("SeasonGoldPassOffer/Buy");
    player_.Tap("Sheet/Confirm");
    player_.AwaitPopup("seasonpass_main_meta");
    player_.Wait(3);
    hasGoldPass_ = true;
  }

  const SeasonPassJsonData& track = *Season().SeasonPassItem.JsonData;
  std::vector<SeasonPassPhaseData> reached{track.FreePhase};
  for (std::int32_t points = seasonPoints_; const SeasonPassPhaseData& phase : track.Phases) {
    // The points are used up phase by phase. With 9 points and phases of 3, 5 and 5, the rest is
    // 6, 1 and -4, so the free phase and the first two are reached.
    if ((points -= phase.TotalPoint) >= 0) reached.push_back(phase);
  }

  // Up the track to the first phase that he hasn't claimed, and down again.
  const std::int32_t claimed = hasGoldPass_ ? std::min(freePhasesClaimed_, goldPhasesClaimed_) : freePhasesClaimed_;
  // He drags this often one way and twice as often back, so that he passes the whole stretch again
  // whatever place the track opened at.
  const std::ptrdiff_t way = std::max<std::ptrdiff_t>(3, std::ssize(reached) - claimed);
  for (std::ptrdiff_t drags = 0; drags < 3 * way; drags++) {
    for (const std::string& button : player_.Buttons()) {
      if (button.ends_with("/Claim")) player_.Tap(button), player_.Idle();
    }
    // Read again after the claims, since they can change what is on the screen. Any visible card
    // serves as a handle for the drag.
    const std::vector<std::string> buttons = player_.Buttons();
    const auto card = std::ranges::find_if(buttons, [](const std::string& path) { return path.ends_with("/Card"); });
    ASSERT_NE(card, buttons.end());
    player_.Drag(*card, {0, drags < way ? -150.f : 150.f});
    player_.Wait(2);
  }
  while (freePhasesClaimed_ < std::ssize(reached)) Earn("season", Goods::Of(reached[freePhasesClaimed_++].Reward));
  // The gold rewards have a count of their own, so a pass activated late also brings those of the
  // phases already claimed for free. They are booked as bought, not earned.
  while (hasGoldPass_ && goldPhasesClaimed_ < std::ssize(reached)) {
    ledger_.Write(Ledger::Kind::Bought, "gold pass", Goods::Of(reached[goldPhasesClaimed_++].PaidReward));
  }
  Settle();
  Audit("the season's track");
}

void FairPlayer::MakeOver() {
  auto canPay = [&] {
    const MetaTaskItems open = player_.Game().MetaData->GetActiveMetaTaskItems(*player_.Game().MetaEntity);
    return !open.empty() && open[0]->Cost <= ledger_.Balance().Stars;
  };
  auto isSomebodyWaiting = [&] {
    return player_.Game().MetaEntity->WaitingNewCharacter && hasNetwork_ &&
           episode_ <= std::ssize(VeskMetaPaceConfig::GetConfig()->EpisodeSettings);
  };
  // Whoever doesn't come after so many calls is left to another day.
  for (int calls = 0; canPay() || (isSomebodyWaiting() && calls < 5);) {
    if (player_.Screen() == "home") player_.Tap("EditIcon/Inner");
    player_.ClosePopups();
    // Somebody waiting goes before the tasks, and only those rounds count as calls. Once the
    // waiting is over, he goes on for as long as the stars last.
    if (isSomebodyWaiting()) {
      calls++;
      if (player_.CanTap("Continue/Download")) player_.Tap("Continue/Download");
      player_.ClosePopups();
    } else if (canPay()) {
      DoTask();
    }
  }
  if (player_.Screen() != "edit") return;
  player_.Tap("BackPlace/Back");
  Settle();
  Audit("the make-over");
}

void FairPlayer::DoTask() {
  const MetaData& episodes = *player_.Game().MetaData;
  // Copied before the tap, because doing the task changes which tasks are active.
  const MetaTaskItem task = *episodes.GetActiveMetaTaskItems(*player_.Game().MetaEntity).at(0);
  const VeskMetaPaceConfig& pace = *VeskMetaPaceConfig::GetConfig();
  player_.Tap(JoinText("Task", task.TaskNo));
  Spend("tasks", {.Stars = -task.Cost});
  // The last task closes the episode. Episodes count from 1 and the lists from 0, so episode 3
  // reads entry 2 and episode_ becomes 4. The chest it opens is answered when the popups are
  // closed below.
  if (task.TaskNo == std::ssize(episodes.GetMetaTaskItemsOfLevel(episode_))) {
    const auto index = std::size_t(episode_++ - 1);
    const EpisodeRewardItemData& chest = Balance().EpisodeConfig->EpisodeRewardData->EpisodeRewardList.at(index);
    Earn("episodes", Goods::Of(chest.CurrencyRewards, chest.GameplayBoosterRewards));
    Earn("episodes", {.Likes = pace.EpisodeSettings.at(index).RevealLikeReward});
    player_.AwaitPopup("reveal");
    player_.Tap("RevealPopup/Card");
    player_.AwaitPopup("chest_anim_popup");
  } else {
    // Cut off, not rounded up as for a level: 2.5 times 3 stars gives 7 likes.
    Earn("episodes", {.Likes = std::int32_t(pace.StarLikeMultiplier * float(task.Cost))});
    if (PresentationOf(task).IsOptionalTask) {
      player_.Tap(JoinText("Look", dice_.Int(1, 4)));
      player_.Tap("Options/Confirm");
    }
  }
  player_.ClosePopups();
  Audit("a task");
}

/// One a day is all that he has patience for.
void FairPlayer::WatchAd() {
  if (!habits_.TakesPart || !hasNetwork_ || !player_.CanTap("RewardedVideoIcon/Inner")) return;
  // Asked only once the icon can be tapped, so a day on which no ad is offered doesn't use up his
  // patience.
  if (std::exchange(hasWatchedAdToday_, true)) return;
  player_.Tap("RewardedVideoIcon/Inner");
  player_.Tap("Done");
  Earn("ads", {.Coins = VeskRewardedConfig::GetRewardedConfig()->LevelWinOffer.RewardCoinAmount});
  Settle();
  Audit("an ad");
}

void FairPlayer::BuyTileSets() {
  const auto& sets = ListOf<VeskCosmeticConfig>(Features::KeyCosmeticConfig).ShopCosmeticPackages;
  for (; hasNetwork_ && tileSets_ < std::ssize(sets); tileSets_++) {
    const std::int32_t price = sets[std::size_t(tileSets_)].CosmeticCurrencyCost;
    // He buys in the order of the list and stops at the first set he can't afford, even if a later
    // one is cheaper.
    if (ledger_.Balance().Gems < price) return;
    player_.Tap("TileSets/Button");
    player_.Idle();
    // The rows are two ahead of the index, so the first set is in row 2.
    const std::string card = JoinText("TileSetRow#", tileSets_ + 2, "/Card/");
    if (!player_.CanTap(card + "Buy/Gems")) player_.Tap("Popups/Dim");  // what gems are
    player_.Tap(card + "Buy/Gems");
    Spend("tile sets", {.Gems = -price});
    player_.Idle();
    if (player_.CanTap(card + "Choose")) player_.Tap(card + "Choose");
    Settle();
    Audit("a tile set");
  }
}

// For money.

void FairPlayer::BuyBundle(std::int32_t id) {
  const VeskShopBundleItemModel& bundle = *Balance().ShopConfig->GetBundlePackage(id);
  Goods goods{.Coins = bundle.CoinAmount};
  for (const BundleBoosterExtra& line : bundle.BundleBoosterItemsExtra)
    goods.Add(line.GameplayBoosterType, line.Amount);
  TurnToShop(player_);
  TapPrice(player_, id);
  PayAndGoOn(player_);
  ledger_.Write(Ledger::Kind::Bought, "bundle", goods);
  player_.Tap("HomeTab");
  Settle();
  Audit("a bundle");
}

void FairPlayer::OpenPiggyBank() {
  const std::int32_t least = ListOf<VeskPiggyBankConfig>(Features::KeyPiggyBank).MinValue;
  if (!habits_.Pays || hasPiggyBank_ || !hasNetwork_ || !player_.CanTap("PiggyBankIcon/Inner")) return;
  // The amount is read from the icon before he pays, since that is what the purchase must bring. A
  // label without a number counts as 0.
  const std::int32_t coins = std::atoi(player_.TextAt("PiggyBankIcon/Inner/Plate/Label").c_str());
  if (coins < least) return;
  hasPiggyBank_ = true;
  player_.Tap("PiggyBankIcon/Inner");
  player_.Tap("Content/Buy");
  PayAndGoOn(player_);
  ledger_.Write(Ledger::Kind::Bought, "piggy bank", {.Coins = coins});
  Settle();
  Audit("the piggy bank");
}

// Keeping the book.

/// Until he is at home, and all has landed.
void FairPlayer::Settle() {
  player_.ClosePopups();
  player_.Wait(2);
  // What lands during the wait can bring up further popups, so they are closed a second time.
  player_.ClosePopups();
  LookAround();
}

void FairPlayer::LookAround() {
  // An entry that exists is not overwritten, so each path keeps the level at which it was first
  // seen.
  for (const Sight::Target& button : Sight::Targets()) firstSeen_.emplace(button.Path, level_);
  for (const Sight::Writing& text : Sight::Writings()) {
    // A text that names a level only announces something, so it doesn't count as having seen the
    // thing itself.
    const bool isPromise = text.Words.starts_with("Level") || text.Words.starts_with("Lv");
    if (!isPromise) firstSeen_.emplace(text.Path, level_);
  }
}

std::int32_t FairPlayer::LevelOfFirstSight(std::string_view path) const {
  // Several full paths can end in the same way, and the lowest level among them counts. Zero means
  // never seen, as levels start at 1.
  std::int32_t first = 0;
  for (const auto& [seen, level] : firstSeen_) {
    if (seen.ends_with(path) && (first == 0 || level < first)) first = level;
  }
  return first;
}

void FairPlayer::Audit(const std::string& deed) {
  const Goods own = ledger_.Balance();
  const std::string has = Goods::InRecords(player_.Game()).Text();
  // A difference ends the run at once, because every later check would fail for the same reason.
  // The message carries the whole ledger, to show which entry doesn't fit.
  if (has != own.Text()) {
    throw CannotBeDone(JoinText("after ", deed, " on day ", day_ + 1, " at level ", level_, "\nthe records say ", has,
                                "\nthe ledger says ", own.Text(), "\n\n", ledger_.Text()));
  }
  // The counters are read only at home. A wrong one fails the test but lets him play on, since the
  // records themselves agree.
  if (player_.Screen() != "home") return;
  EXPECT_EQ(player_.TextAt("Coins/Counter/Amount"), std::to_string(own.Coins)) << "after " << deed;
  EXPECT_EQ(player_.TextAt("Likes/Amount"), std::to_string(own.Likes)) << "after " << deed;
}

}  // namespace quillon
