/*
 * Lets a random player buy, claim and spend while the store fails or repeats itself and the power
 * goes, and checks his purse after each deed. RashBuyer keeps a book from the analytics events,
 * without what was paid for, and reads paid orders from the store's own file. IsPurseRight adds
 * the two and compares them with the game's records. Since a power failure may undo the last
 * seconds, the book also keeps snapshots of its recent past, and LosePower picks the one that
 * fits. Settle brings open orders to an end before a stricter check.
 */
#include <gtest/gtest.h>

#include <deque>

#include "data/Game.h"
#include "data/records/RewardMechanicEntity.h"
#include "data/records/UserEntity.h"
#include "data/records/services/AnalyticsEntity.h"
#include "data/records/shop/ActiveSeason.h"
#include "data/records/shop/SeasonPassEntity.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/core/Text.h"
#include "engine/core/json/Json.h"
#include "engine/system/Files.h"
#include "events/FirebaseEvents.h"
#include "features/FeatureHandler.h"
#include "playtest/Sight.h"
#include "scenarios/Ledger.h"
#include "scenarios/Scatterbrain.h"
#include "services/SDKController.h"
#include "shop/Shopping.h"
#include "shop/catalogue/ShopData.h"
#include "support/Seeds.h"

namespace quillon {
namespace {

/// What the store has been paid for, by its own book.
struct StoreBook {
  // An unfinished order may have been delivered or not, so the checks must allow for both.
  struct Order {
    std::string Product;
    bool IsFinished = false;
    using Members = Fields<Field<&Order::Product>, Field<&Order::IsFinished>>;
  };
  std::vector<Order> Orders;
  using Members = Fields<Field<&StoreBook::Orders>>;
};

/// What is counted of a product. The piggy bank tells itself what it has held.
Goods GoodsOf(const std::string& product) {
  // A package that is none of the three kinds below adds nothing to the goods.
  const ShopData::Package package = ShopData::Current()->GetPackageFromID(product);
  Goods goods;
  if (const auto* coins = package->As<ShopCoinPackage>()) goods.Coins = coins->GetValues().CoinAmount;
  if (const auto* bundle = package->As<ShopBundlePackage>()) {
    const VeskShopBundleItemModel values = bundle->GetValues();
    goods.Coins = values.CoinAmount;
    for (const auto& line : values.BundleBoosterItemsExtra) goods.Add(line.GameplayBoosterType, line.Amount);
  }
  if (const auto* tier = package->As<SpecialOfferData>()) {
    using enum GameplayBoosterType;
    const VeskShopSpecialItemModel values = tier->GetValues();
    goods.Coins = values.CoinAmount;
    // The one amount holds for each of the four boosters: with 2 he gets two hints, two reverts,
    // two undos and two shuffles.
    for (GameplayBoosterType type : {Hint, Revert, Undo, Shuffle}) goods.Add(type, values.GameplayBoosterAmount);
  }
  return goods;
}

/// A scatterbrain who can't pass a shop. He buys and claims wherever he can, while the store dawdles, declines or
/// delivers twice, and the power fails. He writes down what the game tells analytics of his wins and expenses, and
/// holds that and the store's book against his purse.
class RashBuyer : public IEventReceiver<FirebaseEvents::CurrencyGet>,
                  public IEventReceiver<FirebaseEvents::CoinSpend>,
                  public IEventReceiver<FirebaseEvents::StarSpend>,
                  public IEventReceiver<FirebaseEvents::CosmeticCurrencySpend>,
                  public IEventReceiver<FirebaseEvents::BoosterGet>,
                  public IEventReceiver<FirebaseEvents::BoosterUsed>,
                  public IEventReceiver<FirebaseEvents::SeasonPassClaimClicked> {
 public:
  explicit RashBuyer(int seed)
      : player_(Start(seed)), dice_(std::uint64_t(seed)), habits_(player_, dice_.Int(0, 1000)) {
    player_.ClosePopups();
    if (player_.Game().ActiveSeason->Available) player_.Game().ActiveSeason->SeasonPassItemEntity->Point = 12;
    player_.Away(1);
    // The opening balance is taken after the popups are closed; from here on the book only follows
    // changes.
    book_.Balance = Goods::InRecords(player_.Game());
    habits_.Taste = Taste;
    // Listeners and the store's settings belong to a run, so they are set again in each one. The
    // store takes 0 to 3 seconds to answer.
    player_.InEveryRun([this] {
      EventBus<>::Register(*this);
      TestStoreOfRun().AnswerSeconds = dice_.Int(0, 4);
    });
  }

  void Act() {
    const bool isBuying = player_.IsOpen("loading") || player_.IsOpen("purchase_success");
    // Power fails in one deed of 12 while a purchase is on the screen, but in one of 60 otherwise,
    // so that it often hits an order halfway.
    if (dice_.Int(0, isBuying ? 12 : 60) == 0) return LosePower();
    LocalStore& store = TestStoreOfRun();
    // Of sixty cases one repeats an order and one changes the store's mood, with even chances of
    // failing; the other 58 are his usual habits.
    switch (dice_.Int(0, 60)) {
      case 0:
        return store.RepeatLastOrder();
      case 1:
        store.Behaviour = dice_.Int(0, 2) == 0 ? LocalStore::Mood::Failing : LocalStore::Mood::On;
        return;
      default:
        habits_.Act();
    }
  }

  /// Until all that was paid for is there.
  void Settle() {
    // The finger is lifted first, so that it doesn't stay down across the restart.
    habits_.LetGo();
    player_.SetNetwork(true);
    player_.Restart();
    // This must follow the restart, because each new run draws its own answer time.
    TestStoreOfRun().AnswerSeconds = 0;
    AwaitStore(player_);
    player_.Wait(1);
  }

  void CheckBooks() {
    // While the splash is up the records are not compared; the next deed checks again.
    if (player_.Screen() == "splash") return;
    EXPECT_TRUE(IsPurseRight()) << "he has " << Goods::InRecords(player_.Game()).Text() << "\nof "
                                << book_.Balance.Text() << "\nand orders of " << Orders();
    // Sorting puts equal claims side by side. The order in which they were made is lost, but only
    // equality matters here.
    std::ranges::sort(book_.Claims);
    const auto twice = std::ranges::adjacent_find(book_.Claims);
    if (twice != book_.Claims.end()) ADD_FAILURE() << *twice << " was given twice";

    const UserEntity& user = *player_.Game().UserEntity;
    constexpr std::string_view tileSet = "com.quillon.game.tile_set_";
    for (const auto& [product, isFinished] : ReadStoreBook().Orders) {
      // An unfinished order proves nothing yet about what he should own.
      if (!isFinished) continue;
      if (product == "remove_ads" || product.starts_with("bundle_ads")) EXPECT_TRUE(user.NoAdsPurchased);
      // The number after the prefix is the tile set, so a product ending in "tile_set_4" must make
      // him the owner of set 4.
      if (product.starts_with(tileSet))
        EXPECT_TRUE(user.CosmeticSettingsEntity->Owns(std::stoi(product.substr(tileSet.size())))) << product;
    }
    for (const Sight::Writing& one : Sight::Writings()) {
      // A minus counts only with a digit right behind it: "-5" fails, while "-" and "- 5" pass.
      // The size is asked first, so the second character is there to read.
      const bool isNegative = one.Words.size() > 1 && one.Words[0] == '-' && std::isdigit(one.Words[1]);
      EXPECT_FALSE(isNegative) << one.Path << " says " << one.Words;
    }
  }

  // Open orders count too.
  std::size_t CountOrders() const { return ReadStoreBook().Orders.size(); }

 private:
  struct Book {
    Goods Balance;                    ///< without what was paid for
    std::vector<std::string> Claims;  ///< of what can be had only once
  };

  static PlayerStart Start(int seed) {
    PlayerStart start{.Level = 30, .Coins = 1000, .Stars = 3, .Seed = std::uint64_t(seed)};
    // Seeds give days 4 to 9, so the day stays one digit behind the written zero. Odd seeds begin
    // ten minutes before midnight UTC, so that a change of day comes soon.
    start.Date = JoinText("2027-01-0", 4 + seed % 6, seed % 2 == 0 ? "T10:00:00Z" : "T23:50:00Z");
    start.Arrange = [](Game& game) {
      game.RewardMechanicEntity->PiggyBank.CurrentPiggyPoint = 1200;
      SDKController::Instance()->AnalyticsEntity->SeenFirstAd = true;  // or there is no super deal
    };
    return start;
  }

  // Gives the weight with which a button is chosen. Any part of the path may match, and the loved
  // words are tried first, so "Settings/Continue" weighs 12 and not 0.2.
  static float Taste(const std::string& path) {
    auto has = [&](std::string_view part) { return path.find(part) != path.npos; };
    for (std::string_view loved : {"/Buy", "Confirm", "Claim", "Continue", "Bundle", "Deal", "Piggy", "Activate",
                                   "PlayOn", "More", "ShopTab", "SeasonIcon", "OpeningChest", "Start"}) {
      if (has(loved)) return 12;
    }
    for (std::string_view disliked : {"Quit", "Visit", "Avatar", "Like", "Settings", "Edit", "Task"}) {
      if (has(disliked)) return 0.2f;
    }
    return 1;
  }

  // Read from the file at each call, so the book is the store's and doesn't depend on what the
  // game believes. Without a file there are no orders yet.
  StoreBook ReadStoreBook() const {
    const auto text = ReadWholeFile(player_.DataFolder() / LocalStore::FileName);
    return text ? FromJson<StoreBook>(*text).value() : StoreBook();
  }
  // A question mark follows a product whose order is still open.
  std::string Orders() const {
    std::string text;
    for (const auto& [product, isFinished] : ReadStoreBook().Orders)
      text += JoinText(product, isFinished ? ", " : "?, ");
    return text;
  }

  /// What the store still waits for may be there already, or not yet.
  bool IsPurseRight() const {
    // Holds each balance that would be right. With 100 coins in the book, a finished order of 50
    // gives {150}; an open one of 20 then gives {170, 150}, and a purse of 100 is wrong. Each open
    // order doubles the list.
    std::vector<Goods> choices{book_.Balance};
    for (const auto& [product, isFinished] : ReadStoreBook().Orders) {
      // Copied before the goods are added below, or the choice without the delivery would be lost.
      std::vector<Goods> without = isFinished ? std::vector<Goods>() : choices;
      for (Goods& one : choices) one += GoodsOf(product);
      choices.insert(choices.end(), without.begin(), without.end());
    }
    // Compared as text, so only what Text writes can tell two purses apart.
    const std::string purse = Goods::InRecords(player_.Game()).Text();
    return std::ranges::any_of(choices, [&](const Goods& one) { return one.Text() == purse; });
  }

  /// That may cost what he has won in the last seconds, but all of it together.
  void LosePower() {
    Log::Info("The buyer's power fails");
    player_.Kill();
    ForgetOldBooks();
    // The old books are set aside and the current one emptied, because events during the start
    // write into the same fields. The current book goes in last, as the newest; its time is not
    // used.
    auto books = std::exchange(recent_, {});
    books.emplace_back(0, std::exchange(book_, {}));
    ASSERT_TRUE(player_.Await([&] { return player_.Screen() != "splash"; }));
    // Snapshots taken during the start stem from an empty book and would be wrong to go back to.
    recent_.clear();
    const Book sinceStart = std::exchange(book_, {});
    // The oldest first: some things can be claimed that no purse shows.
    for (const auto& [time, book] : books) {
      // Each old book is tried with what came since the start added, and the first that fits
      // stays. If none fits, the newest remains and CheckBooks reports it. Preferring a newer one
      // could keep a claim that was lost, and claiming it again would then look like a second
      // gift.
      book_ = book;
      book_.Balance += sinceStart.Balance;
      book_.Claims.insert(book_.Claims.end(), sinceStart.Claims.begin(), sinceStart.Claims.end());
      if (IsPurseRight()) return;
    }
  }

  // His book.

  void ForgetOldBooks() {
    // A snapshot from second 10 is still there at 12.5 and gone at 12.6.
    std::erase_if(recent_, [now = player_.SecondsPlayed()](const auto& one) { return one.first < now - 2.5; });
  }
  void Write(const Goods& goods) {
    const double now = player_.SecondsPlayed();
    ForgetOldBooks();
    // Only the first change of a moment takes a snapshot, so changes made at the same time are
    // undone together or not at all.
    if (recent_.empty() || recent_.back().first != now) recent_.push_back({now, book_});
    book_.Balance += goods;
  }
  void Earn(const Goods& goods, const std::string& trigger, const std::string& what) {
    // Goods from purchases come in through the store's book and GoodsOf; written here as well they
    // would count twice.
    if (trigger.starts_with("purchase_")) return;
    // Written before the claim is added, so that the snapshot is without both.
    Write(goods);
    auto roundOf = [](FeatureID id) {
      return FeatureHandler::GetFeatureHandlerWithId(id)->FeatureRuntimeData.FeatureEntity->SavedStartSeconds;
    };
    // Names the round in which a reward can be had only once. Triggers without a round make no
    // claim and may come again.
    std::optional<std::int64_t> round;
    // The level makes the claim unique: a hint from the chest of level 30 reads "Hint of
    // level_chest 30", and a second one like it is an error.
    if (trigger == "level" || trigger == "level_chest") round = Game::Instance()->UserEntity->Level;
    if (trigger.starts_with("winstreak")) round = roundOf(FeatureID::Streak);
    if (trigger.starts_with("feature_finish_FR")) round = roundOf(FeatureID::FireworkRain);
    if (trigger == "piggy_bank")
      round = std::ranges::count(ReadStoreBook().Orders, "com.quillon.game.piggy_bank", &StoreBook::Order::Product);
    if (round) book_.Claims.push_back(JoinText(what, " of ", trigger, " ", *round));
  }

  void OnEvent(FirebaseEvents::CurrencyGet e) override {
    // Lives and season currency are not in the book, so they must not change it.
    if (e.Type != CurrencyType::Life && e.Type != CurrencyType::SeasonCurrency)
      Earn(Goods().Add(e.Type, e.Amount), e.Trigger, std::string(EnumName(e.Type)));
  }
  void OnEvent(FirebaseEvents::BoosterGet e) override {
    const auto type = GameplayBoosterType(e.Id);
    if (e.Type == 0) Earn(Goods().Add(type, e.Amount), e.Trigger, std::string(EnumName(type)));
  }
  void OnEvent(FirebaseEvents::SeasonPassClaimClicked e) override {
    if (e.PassRank == 0) return;  // also tells of the purchase
    // Adds no goods but takes the snapshot, so that a power failure can undo the claim as well.
    Write({});
    const std::int64_t round = Game::Instance()->ActiveSeason->SeasonPassItemEntity->StartSeconds;
    // The free and the golden reward of one step are two claims, and the start of the season keeps
    // the same step of another season apart.
    book_.Claims.push_back(JoinText("step ", e.PassRank, e.IsPaid ? " in gold" : "", " of the season ", round));
  }
  // Coins and stars are added as the event gives them, so the book balances only if spending comes
  // as a negative amount; for the cosmetic currency the sign is turned here.
  void OnEvent(FirebaseEvents::CoinSpend e) override { Write({.Coins = e.Amount}); }
  void OnEvent(FirebaseEvents::StarSpend e) override { Write({.Stars = e.Amount}); }
  void OnEvent(FirebaseEvents::CosmeticCurrencySpend e) override { Write({.Gems = -e.Amount}); }
  void OnEvent(FirebaseEvents::BoosterUsed e) override { Write(Goods().Add(GameplayBoosterType(e.Id), -1)); }

  // The order of these fields matters: habits_ is built from player_ and a number drawn from
  // dice_, so both must exist before it.
  Player player_;
  Random dice_;
  Scatterbrain habits_;
  Book book_;
  std::deque<std::pair<double, Book>> recent_;  ///< what it said before each change of the last seconds
};

class RashBuyers : public testing::TestWithParam<int> {};

TEST_P(RashBuyers, HaveAllThatTheyPaidForAndNothingTwice) {
  const int deeds = IsLongCheck() ? 4000 : 400;
  RashBuyer buyer(FirstSeed() + GetParam());
  for (int deed = 1; deed <= deeds && !HasFailure(); deed++) {
    buyer.Act();
    buyer.CheckBooks();
    // Each hundredth deed also settles, so open orders pile up for a while and then have to come
    // out right.
    if (deed % 100 != 0 || HasFailure()) continue;
    buyer.Settle();
    buyer.CheckBooks();
  }
  // Without a single order the checks above would have shown nothing about buying.
  EXPECT_GT(buyer.CountOrders(), 0u);
}

INSTANTIATE_TEST_SUITE_P(Seeds, RashBuyers, testing::Range(0, 4));

}  // namespace
}  // namespace quillon
