/*
 * Takes the SDK through its whole path over real HTTP: a request, the decrypted and unpacked
 * answer, the cache file, the rules, and the value the game reads. The constructor starts the SDK
 * with two local features, which show through wherever nothing better is known. Most tests change
 * a feature at the server, call Fetch() and read the value; StartAnew() then shows what was kept.
 * Values are read either calculated on the spot or as they stood at the last ActivateFeatures(),
 * and the tests keep the two apart.
 */
#include "VeskFixture.h"
#include "config/vesk/Vesk.h"
#include "config/vesk/features/FeaturesAnswer.h"
#include "config/vesk/features/Utilities.h"
#include "config/vesk/helper/VeskDataSaveWrapper.h"
#include "config/vesk/helper/VeskExceptionHandler.h"
#include "config/vesk/helper/VeskSDKRestClient.h"
#include "config/vesk/helper/VeskStatusHandler.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/system/Files.h"

namespace quillon {
namespace {

// A record as a game would define it. Members lists the fields by which it is read from JSON and
// written back.
struct Shop {
  std::int32_t Price = 0;
  std::string Name;
  using Members = Fields<Field<&Shop::Price>, Field<&Shop::Name>>;
};

// Has to stay equal to vesk_decryption_key_prod in VeskFixture::Surround(), the settings that the
// features server is given.
constexpr const char* Key = "Tp7Gh3Jk1Sa5Du9Eo2Wi6H==";
constexpr const char* Timestamp = "vesksdk_last_updated_timestamp";

}  // namespace

class VeskTest : public VeskFixture {
 protected:
  VeskTest() : VeskFixture(Line::Http) { Start(); }

  void Start() {
    Vesk::Context context;
    // These two are the fallback that many tests look for: the shop called "local" and the size 7
    // mean that no remote value applied.
    context.StaticFeatures = {{"shop", Feature(Parse(R"({"Price": 5, "Name": "local"})"))}, {"size", Feature(7)}};
    // Both kinds of news go into one list, so tests can check their order as well as their text.
    context.ForcedValueTrackingCallback = [this](const auto& detail) { news_.push_back(detail.ToString()); };
    context.ExperimentTrackingCallback = [this](const auto& detail) { news_.push_back(detail.ToString()); };
    // The last argument is the time limit for requests, which GivesUpOnASlowService lowers to 1.
    Vesk::Init(address_ + "/client", "prod", "user", std::move(context), 30);
    Step();
  }
  void StartAnew() {
    Restart();
    Start();
    Step(5);
  }

  /// Whether the answer was a success.
  bool Fetch(Vesk::FeaturesRequest request = {.Suffix = "WyJzaG9wIiwic2l6ZSIsInVua25vd24iXQ==", .DecryptionKey = Key}) {
    // Success and answer arrive by separate ways: the listener hears whether it worked, the
    // callback only that it is over. A failed fetch therefore still counts one answer.
    int successes = 0, answers = 0;
    Vesk::GetInstance()->OnVeskRestClientResult = [&](bool isSuccess) { successes += isSuccess; };
    Vesk::GetFeatures(std::move(request), [&](FeatureMap* features) {
      EXPECT_EQ(features, &Vesk::GetInstance()->Features);
      answers++;
    });
    EXPECT_EQ(answers, 0) << "never inside the call";
    EXPECT_TRUE(StepUntil([&] { return answers > 0; }));
    // A few more frames, in which a second answer would show up.
    Step(5);
    EXPECT_EQ(answers, 1);
    return successes == 1;
  }

  std::string ShopName() {
    // Calculated applies the rules now, with the present attributes. Without it, the value of the
    // last activation would come back.
    return Vesk::GetInstance()->GetFeatureValueInternal<Shop>("shop", Vesk::Read::Calculated)->Name;
  }
  void SetRules(const std::string& key, std::string_view rules) {
    // The rules replace the whole feature at the server and reach the game with the next Fetch().
    features_.SetFeature(key, JsonValue::Object({{"rules", Parse(rules)}}));
  }
  std::string Saved(std::string_view key) { return run_->Preferences().GetString(key); }

  std::vector<std::string> news_;
};

TEST_F(VeskTest, TakesWhatTheServiceSendsAndRemembersIt) {
  EXPECT_EQ(ShopName(), "local");
  // The price comes under a differently written name and as a text, which must not spoil the rest
  // of the record.
  features_.SetValue("shop", Parse(R"({"price": "6", "Name": "remote"})"));
  features_.SetValue("unknown", 1);
  EXPECT_TRUE(Fetch());
  // The path holds the first timestamp from the settings, as no answer has come yet.
  EXPECT_EQ(service_.Asked().back().Path, "/client/api/features/prod/1000/WyJzaG9wIiwic2l6ZSIsInVua25vd24iXQ==");
  EXPECT_EQ(ShopName(), "remote");
  EXPECT_EQ(Vesk::GetInstance()->Features.Count(), 2u);

  // Without the service, the last answer holds. The next one lays itself over it.
  StartAnew();
  EXPECT_EQ(ShopName(), "remote");
  // The timestamp of the last answer outlived the restart. Had it been lost, the server would send
  // everything again and this would be a success.
  EXPECT_FALSE(Fetch()) << "nothing is new";
  features_.SetValue("size", 8);
  EXPECT_TRUE(Fetch({.Suffix = "WyJzaXplIl0=", .DecryptionKey = Key}));
  EXPECT_FALSE(Fetch({.Suffix = "WyJzaXplIl0=", .DecryptionKey = Key}));
  StartAnew();
  // The second answer came for a narrower request and brought the new size. The shop from the
  // first one must still be in the cache beside it.
  EXPECT_EQ(ShopName(), "remote");
  EXPECT_EQ(Vesk::GetInstance()->GetFeatureValueInternalStruct<int>("size", Vesk::Read::Calculated), 8);
}

TEST_F(VeskTest, ADamagedAnswerChangesNothing) {
  const std::string features = R"({"shop": {"rules": [{"force": {"Name": "remote"}}]}})";
  // The result is the start value and the encrypted text with a dot between them. The second case
  // cuts off everything up to that dot.
  const std::string good = FeaturesAnswer::Encrypt(features, Key, "0123456789012345");
  auto encrypted = [](const std::string& text) {
    // The timestamp differs from the 1000 of the settings, so an answer that was wrongly taken
    // would betray itself in the preferences.
    return JoinText(R"({"encryptedFeatures": ")", text, R"(", "lastUpdatedTimestamp": "1700000000001"})");
  };
  const struct {
    const char* Name;
    ServiceAnswer Answer;
  } cases[] = {
      {"nothing new", {200, R"({"hasUpdate": false})"}},
      {"no start value", {200, encrypted(good.substr(good.find('.') + 1))}},
      {"another key",
       {200, encrypted(FeaturesAnswer::Encrypt(features, "Lm4Qx8Rt2Vw6Zy0Bc5Nd9F==", "0123456789012345"))}},
      {"cut", {200, encrypted(good.substr(0, good.size() / 2))}},
      {"not features", {200, encrypted(FeaturesAnswer::Encrypt("[]", Key, "0123456789012345"))}},
      {"no JSON", {200, "<html>"}},
      {"a list", {200, "[1, 2]"}},
      {"no features", {200, "{}"}},
      {"an error", {404, encrypted(good)}},
      {"half of it", {200, encrypted(good), 0, Arrives::Half}},
  };
  // After each case nothing may have moved: not the value, not the timestamp, and no cache file
  // may have appeared. If the timestamp alone went ahead, the server would later hold back changes
  // that never arrived.
  for (const auto& damaged : cases) {
    service_.Script("/client/*", damaged.Answer);
    EXPECT_FALSE(Fetch()) << damaged.Name;
    EXPECT_EQ(ShopName(), "local") << damaged.Name;
    EXPECT_EQ(Saved(Timestamp), "1000") << damaged.Name;
    EXPECT_FALSE(std::filesystem::exists(folder_ / "all_config_data.txt")) << damaged.Name;
  }
  // The same content undamaged goes through, so the refusals above were due to the damage. The 404
  // case even carried this very body.
  service_.Script("/client/*", {200, encrypted(good)});
  EXPECT_TRUE(Fetch());
  EXPECT_EQ(ShopName(), "remote");
  EXPECT_EQ(Saved(Timestamp), "1700000000001");
}

TEST(FeaturesAnswerTest, ReadsWhatTheRealServiceEncrypts) {
  // A fixed text instead of a round trip, since Encrypt and Decrypt could share a mistake and
  // still agree with each other. Decrypt leaves the text packed; Decompress turns it into JSON.
  const std::string text = FeaturesAnswer::Decrypt(
      "AAECAwQFBgcICQoLDA0ODw==.3vMMh8j7JpTXaJyVJpFV1tvAzbNWcwSagFmW3vHQhCaa1ijTJNx1b9Kc+1Z5Vkd3DeJ2tYZ0/"
      "vJa24tg5GJTNwV+88a2mtLhZmJHfjUTXmiPqh92u1jrtK7fu5ul56q8",
      Key);
  EXPECT_EQ(FeaturesAnswer::Decompress(text), R"({"aa_test_config_0":{"rules":[{"force":7}]}})");
}

TEST_F(VeskTest, PlainAnswersAreReadToo) {
  features_.SetValue("shop", Parse(R"({"Name": "remote"})"));
  // An empty request has neither a suffix nor a key, and its answer is read as plain JSON. The
  // saved timestamp remains the 1000 from the settings.
  EXPECT_TRUE(Fetch({}));
  EXPECT_EQ(ShopName(), "remote");
  EXPECT_EQ(Saved(Timestamp), "1000") << "they tell no time";
}

TEST_F(VeskTest, ADamagedCacheIsFetchedAnew) {
  features_.SetValue("shop", Parse(R"({"Name": "remote"})"));
  EXPECT_TRUE(Fetch());
  // Decrypts without trouble but holds half an object, so that reading the JSON fails rather than
  // the cipher.
  const std::string cut = VeskDataSaveWrapper::Encrypt(VeskDataSaveWrapper::CacheCipher(), R"({"shop": )");
  for (const std::string& content : {std::string(), std::string("no Base64!"), std::string("QUJD"), cut}) {
    WriteWholeFile(folder_ / "all_config_data.txt", content);
    StartAnew();
    EXPECT_EQ(ShopName(), "local");
    // The earlier fetch had saved its timestamp. If that were still sent after the cache was lost,
    // the answer would be that nothing is new, and the shop would stay "local".
    EXPECT_TRUE(Fetch()) << content;
    StartAnew();
    EXPECT_EQ(ShopName(), "remote") << content;
  }
}

/// The game fetches a few levels now and then. That must not hide what else has changed meanwhile.
TEST_F(VeskTest, WhatOlderVersionsKeptHoldsUntilTheFirstAnswer) {
  auto shop = [](const char* name) {
    return JoinText(R"({"shop": {"rules": [{"force": {"Name": ")", name, R"("}}]}})");
  };
  // The older form: all features in one text under one key.
  run_->Preferences().SetString("vesk_features", shop("oldest"));
  StartAnew();
  EXPECT_EQ(ShopName(), "oldest");

  run_->Preferences().SetInt("vesk_separated_system_save", 1);
  // The later form: a list of names separated by semicolons and one entry for each feature.
  // "unknown" is listed without an entry, which must not keep the shop from being read. The older
  // text is still there, but the separated entries win.
  run_->Preferences().SetString("vesk_all_config_key_list", "unknown;shop");
  run_->Preferences().SetString("vesk_shop", shop("separated"));
  StartAnew();
  EXPECT_EQ(ShopName(), "separated");

  features_.SetValue("shop", Parse(R"({"Name": "remote"})"));
  EXPECT_TRUE(Fetch());
  // The test has not removed the old entries, so this shows that the cache of the first answer
  // goes before them.
  StartAnew();
  EXPECT_EQ(ShopName(), "remote");
}

TEST_F(VeskTest, APartialFetchLeavesTheRestToTheNextFullOne) {
  EXPECT_TRUE(Fetch());
  features_.SetValue("shop", Parse(R"({"Name": "remote"})"));
  features_.SetValue("size", 8);
  // The shop changed before this request, which does not bring it. If a partial answer moved the
  // timestamp on, the full fetch below would hear that nothing is new and the shop would stay
  // "local" for good.
  EXPECT_TRUE(Fetch({.Suffix = "WyJzaXplIl0=", .DecryptionKey = Key, .IsPartial = true}));
  EXPECT_EQ(ShopName(), "local");
  EXPECT_TRUE(Fetch());
  EXPECT_EQ(ShopName(), "remote");
}

TEST_F(VeskTest, ANewVersionOfTheGameAsksForEverything) {
  features_.SetValue("shop", Parse(R"({"Name": "remote"})"));
  EXPECT_TRUE(Fetch());
  // Nothing changes at the server. The first fetch succeeds merely because the version differs
  // from the one that saved the timestamp, and the second finds nothing new again.
  surroundings_.Platform.AppVersion = "2.0.0";
  StartAnew();
  EXPECT_TRUE(Fetch());
  EXPECT_FALSE(Fetch());
}

TEST_F(VeskTest, GivesUpOnASlowService) {
  Vesk::Destroy();
  Vesk::Init(address_ + "/client", "prod", "user", {}, 1);
  // The answer is held back for 30, well beyond the limit of 1. Fetch() still expects exactly one
  // callback, so giving up has to be reported like any other failure.
  service_.Script("/client/*", {200, "{}", 30});
  EXPECT_FALSE(Fetch());
}

/// The start of the game waits for the answer.
TEST_F(VeskTest, AFailingListenerHoldsNobodyUp) {
  LogCapture log;
  // The listener's exception has to be caught and logged before it can keep the request's own
  // callback from being called.
  Vesk::GetInstance()->OnVeskRestClientResult = [](bool) { throw std::runtime_error("analytics is broken"); };
  bool isAnswered = false;
  Vesk::GetFeatures({}, [&](FeatureMap*) { isAnswered = true; });
  EXPECT_TRUE(StepUntil([&] { return isAnswered; }));
  EXPECT_NE(log.Text().find("analytics is broken"), std::string::npos);
}

TEST_F(VeskTest, ListenersFollowAnAnswerStepByStep) {
  // Writes a bracket with the number when a stage starts and a closing one when it ends. The text
  // thus shows order and nesting: "(7(8)(9)" means that 8 and 9 ran while 7 was still open.
  struct Progress final : IVeskStatusListener {
    void SetListenerStatus(VeskStatus status, StatusState state) override {
      Steps += JoinText(state == StatusState::Start ? "(" : "",
                        state == StatusState::Start ? std::to_string(int(status)) : ")");
    }
    void AllStatusFinalized() override { Steps += " done"; }
    std::string Steps;
  } progress;
  VeskStatusHandler::TryAddListener(progress);
  features_.SetValue("size", 8);
  Fetch();
  // Emptied in the same step, so that the next comparison sees only what is added afterwards.
  EXPECT_EQ(std::exchange(progress.Steps, {}), "(1)(2)(3)(4)(6)(7(8)(9)(11)(12)(13)) done");
  // Without news there are no stages, and not even the final call.
  Fetch();
  EXPECT_EQ(progress.Steps, "") << "nothing is new";
  features_.SetValue("size", 9);
  // A plain answer passes stage 5 where the encrypted one went through 1 to 4. From 6 on both take
  // the same path, except that 10 comes in as well.
  Fetch({});
  EXPECT_EQ(progress.Steps, "(5)(6)(7(8)(9)(10)(11)(12)(13)) done");
}

TEST_F(VeskTest, EachKindOfErrorIsReportedOnce) {
  struct Reports final : IVeskExceptionLogger {
    void LogFirebaseEvent(VeskSDKErrorName name, const std::string&, std::int32_t) override { Names.push_back(name); }
    std::vector<VeskSDKErrorName> Names;
  } reports;
  VeskExceptionHandler::Initialize(&reports);
  // Three failures but two kinds: the 404 and the 500 are reported under the same name, so the
  // second of them stays silent. The page that is no JSON has a name of its own.
  for (const ServiceAnswer& answer : {ServiceAnswer{404, "x"}, {200, "<html>"}, {500, "y"}}) {
    service_.Script("/client/*", answer);
    EXPECT_FALSE(Fetch());
  }
  // No restart follows, and yet the broken cache file is reported. The fetch succeeds all the
  // same.
  WriteWholeFile(folder_ / "all_config_data.txt", "no Base64!");
  // A text that cannot be read as a number. The read below reports it and falls back to the local
  // 7.
  features_.SetValue("size", "large");
  EXPECT_TRUE(Fetch());
  EXPECT_EQ(Vesk::GetInstance()->GetFeatureValueInternalStruct<int>("size", Vesk::Read::Calculated), 7);
  using enum VeskSDKErrorName;
  EXPECT_EQ(reports.Names, (std::vector{FetchFeaturesInner, FetchFeatureProcess, LoadDataFromLocalFileAsync,
                                        GetFeatureValueInternal}));
}

TEST_F(VeskTest, APlainRequestTellsWhatCameOfIt) {
  auto get = [&] {
    Task<VeskResponse> request = VeskSDKRestClient::GetRequest(address_ + "/collect/ping");
    EXPECT_TRUE(StepUntil([&] { return request.IsDone(); }));
    // Success flag, status and body in one line. The body of a failed request is left out, which
    // explains the space at the end of "0 404 ".
    return JoinText(int(request.Result().IsSuccess), " ", request.Result().StatusCode, " ", request.Result().Response);
  };
  service_.Script("/collect/ping", {200, "here"});
  EXPECT_EQ(get(), "1 200 here");
  service_.Script("/collect/ping", {404, "gone"});
  EXPECT_EQ(get(), "0 404 ");
  // Set on the running platform, so it works without a restart. The client makes up the status 550
  // itself: the server has still been asked only twice.
  run_->Platform().IsNetworkReachable = false;
  EXPECT_EQ(get(), "0 550 ");
  EXPECT_EQ(service_.Asked().size(), 2u);
}

TEST_F(VeskTest, HasNothingToSayBeforeItsStart) {
  Vesk::Destroy();
  int answers = 0;
  // Without an instance the callback comes at once, inside the call, and with a null pointer. That
  // differs from a started SDK, for which Fetch() demands an answer in a later frame.
  Vesk::GetFeatures({}, [&](FeatureMap* features) { answers += features == nullptr; });
  EXPECT_EQ(answers, 1);
  EXPECT_FALSE(Vesk::HasFeature("shop"));
  // With no instance the attribute is dropped, not kept for a later start.
  VeskAttribute::SetAttribute("level", 1);
  EXPECT_EQ(VeskAttribute::GetAttribute("level"), nullptr);
}

TEST_F(VeskTest, TheFirstRuleThatAppliesDecides) {
  SetRules("shop", R"([{"condition": {"level": {"$gt": 10}}, "force": {"Name": "veteran"}, "description": "old"},
                       {"condition": {"level": {"$gt": 5}}, "force": {"Name": "player"}}])");
  EXPECT_TRUE(Fetch());
  // Level 12 fulfils both conditions and gets the first rule, 7 fulfils the second alone, and 3
  // none, which leaves the local value. No fetch is needed in between, as the value is calculated
  // at each read.
  for (auto [level, name] : {std::pair(3, "local"), {7, "player"}, {12, "veteran"}}) {
    VeskAttribute::SetAttribute("level", level);
    EXPECT_EQ(ShopName(), name);
  }
  // The description of the rule serves as the name under which it is tracked.
  EXPECT_EQ(news_.back(), "ForcedValueTrackingDetail=> Key: shop TrackerName: old Type: force");

  // Forced values that amount to "off" do not count as values. The rule is passed over and the
  // local 7 stays, rather than becoming 0.
  for (const char* off : {"false", "0", "\"\"", "\"False\""}) {
    SetRules("size", JoinText(R"([{"force": )", off, "}]"));
    EXPECT_TRUE(Fetch());
    EXPECT_EQ(Vesk::GetInstance()->GetFeatureValueInternalStruct<int>("size", Vesk::Read::Calculated), 7) << off;
  }
}

/// The name of a user whom the hash puts there.
static std::string UserAt(double place, const std::string& key) {
  // Tries the numbers from 0 upwards. The hash yields whole thousandths, so place must be one of
  // them, from 0 to 0.999; with 0.3005 the loop would not end.
  int user = 0;
  while (Utilities::Hash(std::to_string(user) + key) != place) user++;
  return std::to_string(user);
}

// A forced value with coverage 0.3 still reaches the user at exactly 0.3. Variations have ranges
// without their end: two equal ones are [0, 0.5) and [0.5, 1), so 0.499 gets "a" and 0.5 gets "b".
// Coverage shortens each range but leaves its start in place: with 0.5 they are [0, 0.25) and
// [0.5, 0.75), and 0.3 falls into the gap.
TEST_F(VeskTest, RulesReachAShareOfTheUsers) {
  // Weights of 0.1 and 0.9 put 0.3 into "b". Those of 0.11 and 0.9 add up to more than 1 and are
  // replaced by equal ones, which gives "a". The namespace from 0 to 0 has room for nobody, and
  // fewer than two variations make no experiment.
  const struct {
    const char* Rule;
    double Place;  ///< of the user
    const char* Name;
  } cases[] = {
      {R"({"force": {"Name": "a"}, "coverage": 0.3, "HashAttribute": "user_id"})", 0.3, "a"},
      {R"({"force": {"Name": "a"}, "coverage": 0.3, "HashAttribute": "user_id"})", 0.301, "local"},
      {R"({"force": {"Name": "a"}, "coverage": 0.3})", 0.1, "local"},  // nobody has an "id"
      {R"({"variations": [{"Name": "a"}, {"Name": "b"}], "HashAttribute": "user_id"})", 0.499, "a"},
      {R"({"variations": [{"Name": "a"}, {"Name": "b"}], "HashAttribute": "user_id"})", 0.5, "b"},
      {R"({"variations": [{"Name": "a"}, {"Name": "b"}], "HashAttribute": "user_id", "coverage": 0.5})", 0.3, "local"},
      {R"({"variations": [{"Name": "a"}, {"Name": "b"}], "HashAttribute": "user_id", "weights": [0.1, 0.9]})", 0.3,
       "b"},
      {R"({"variations": [{"Name": "a"}, {"Name": "b"}], "HashAttribute": "user_id", "weights": [0.11, 0.9]})", 0.3,
       "a"},
      {R"({"variations": [{"Name": "a"}, {"Name": "b"}], "HashAttribute": "user_id", "weights": [1]})", 0.3, "a"},
      {R"({"variations": [{"Name": "a"}, {"Name": "b"}], "HashAttribute": "user_id", "namespace": ["x", 0, 0]})", 0.3,
       "local"},
      {R"({"variations": [{"Name": "a"}], "HashAttribute": "user_id"})", 0.3, "local"},
      {R"({"variations": [], "HashAttribute": "user_id"})", 0.3, "local"},
  };
  for (const auto& expected : cases) {
    SetRules("shop", JoinText("[", expected.Rule, "]"));
    Fetch();
    // These rules have no "key", so the name of the feature goes into the hash. In the next test
    // the rule has one, and the user must be sought with "test" instead.
    VeskAttribute::SetAttribute("user_id", UserAt(expected.Place, "shop"));
    EXPECT_EQ(ShopName(), expected.Name) << expected.Rule;
  }
}

TEST_F(VeskTest, TellsOnceIntoWhichVariationAUserCame) {
  SetRules("shop", R"([{"variations": [{"Name": "a"}, {"Name": "b"}], "HashAttribute": "user_id", "key": "test"}])");
  EXPECT_TRUE(Fetch());
  int heard = 0;
  // Subscribing returns a function that ends the subscription.
  auto end = Vesk::GetInstance()->Subscribe([&](const Experiment&, const ExperimentResult&) { heard++; });
  VeskAttribute::SetAttribute("user_id", UserAt(0.7, "test"));
  news_.clear();
  // The second part names the feature, the experiment and the index of the variation. At 0.7 that
  // is index 1, the second half.
  EXPECT_EQ(Vesk::GetInstance()->EvalFeature("shop").second, "shop_test_1");
  // Evaluated again for the same user and variation. The news below must still hold only one pair.
  ShopName();
  EXPECT_EQ(news_,
            (std::vector<std::string>{
                R"(TestDetail=> Key: test Status: NEW_ENTER VariationID: 1 VariationName: B Value: {"Name":"b"})",
                "ForcedValueTrackingDetail=> Key: shop TrackerName: test Type: experiment"}));
  EXPECT_EQ(heard, 1);

  // At 0.2 the user comes into variation 0. That is a new result and is told again, although the
  // experiment is the same.
  VeskAttribute::SetAttribute("user_id", UserAt(0.2, "test"));
  ShopName();
  EXPECT_EQ(heard, 2);
  end();
  VeskAttribute::SetAttribute("user_id", UserAt(0.7, "test"));
  ShopName();
  EXPECT_EQ(heard, 2);
  // The user came into variations 1, 0 and 1 in turn, yet each list has a single entry: one for
  // each experiment, not one for each entry into it.
  EXPECT_EQ(ToJson(*VeskAttribute::GetAttribute("tests_entered_names")), R"(["test"])");
  EXPECT_EQ(ToJson(*VeskAttribute::GetAttribute("tests_entered_values")), R"(["test_1"])");
}

// The query in the address goes first and works even for an inactive experiment. Its key is
// decoded, with "+" or "%20" for the space, "%32" is the digit 2, and "#top" is cut off. An index
// beyond the three variations, a key given twice or broken escapes are ignored, and chance
// decides. An unfulfilled condition keeps the user out even when Force is set.
TEST_F(VeskTest, AnExperimentCanBeDecidedWithoutChance) {
  const JsonValue abroad = Parse(R"({"country": "TR"})");
  const struct {
    const char* Query;
    bool Active = true;
    JsonValue Condition = {};
    std::optional<std::int32_t> Force = {};
    const char* Expected;
  } cases[] = {
      {.Query = "", .Expected = "b by chance"},
      {.Query = "?x=2&new+shop=0", .Expected = "a"},
      {.Query = "?new%20shop=%32#top", .Active = false, .Expected = "c"},
      {.Query = "?new+shop=3", .Expected = "b by chance"},
      {.Query = "?new+shop=0&new+shop=0", .Expected = "b by chance"},
      {.Query = "?new+shop&%=%3", .Expected = "b by chance"},
      {.Query = "", .Active = false, .Expected = "out"},
      {.Query = "", .Force = 2, .Expected = "c"},
      {.Query = "", .Condition = abroad, .Force = 2, .Expected = "out"},
  };
  Vesk& vesk = *Vesk::GetInstance();
  // Of three equal ranges, 0.5 lies in the middle one, from 1/3 to 2/3, hence "b" wherever chance
  // decides.
  VeskAttribute::SetAttribute("id", UserAt(0.5, "new shop"));
  for (const auto& one : cases) {
    vesk.Url = address_ + one.Query;
    VeskUtils::TestDetail detail;
    const ExperimentResult result = vesk.RunExperiment({.Key = "new shop",
                                                        .Variations = Parse(R"(["a", "b", "c"])"),
                                                        .Active = one.Active,
                                                        .Condition = one.Condition,
                                                        .Force = one.Force},
                                                       detail);
    EXPECT_EQ(result.InExperiment ? JoinText(result.Value.Text(), result.HashUsed ? " by chance" : "") : "out",
              one.Expected)
        << one.Query;
    // The detail is filled in for a result by hash alone. Forced variations would otherwise
    // distort the figures of the experiment.
    EXPECT_EQ(detail.TestName.empty(), !result.HashUsed) << "only chance is tracked";
  }
}

TEST_F(VeskTest, ActivatedValuesAreSharedAndKept) {
  features_.SetValue("shop", Parse(R"({"Name": "remote"})"));
  EXPECT_TRUE(Fetch());
  Vesk& vesk = *Vesk::GetInstance();
  vesk.ActivateFeatures();
  auto shop = vesk.GetFeatureValueInternal<Shop>("shop");
  EXPECT_EQ(shop->Name, "remote");
  // Compares the pointers: after an activation, repeated reads share one record instead of
  // building a new one.
  EXPECT_EQ(vesk.GetFeatureValueInternal<Shop>("shop"), shop);
  // A record cannot be read as a number. The result is null here, so callers that ask for another
  // type have to check it.
  EXPECT_EQ(vesk.GetFeatureValueInternal<int>("shop"), nullptr);

  features_.SetValue("shop", Parse(R"({"Name": "newer"})"));
  EXPECT_TRUE(Fetch());
  EXPECT_EQ(vesk.GetFeatureValueInternal<Shop>("shop")->Name, "remote") << "until the next activation";

  // The game may put a record of its own there.
  auto own = std::make_shared<Shop>(Shop{3, "own"});
  // A record put in by the game comes back as the same object when its own type is asked for.
  // Asked for as JSON, it is converted through Members.
  vesk.FetchedStartupFeatures["shop"] = Feature(own);
  EXPECT_EQ(vesk.GetFeatureValueInternal<Shop>("shop"), own);
  EXPECT_EQ(vesk.GetFeatureValueInternal<JsonValue>("shop")->operator[]("Name").Text(), "own");

  // The second argument names the features to leave out. The skipped shop falls back to the local
  // value, so neither the game's own record nor the activated one survives the call.
  vesk.ActivateFeatures(Vesk::Print::Yes, {"shop"});
  EXPECT_EQ(vesk.GetFeatureValueInternal<Shop>("shop")->Name, "local") << "was skipped";
}

/// A feature may test what an earlier one has decided.
TEST_F(VeskTest, ActivatesInTheOrderThatTheRulesAskFor) {
  // The shop's rule needs feature_value_size to be "big", which becomes true once the size has
  // been decided by the rule with that description. The size therefore has to be activated first,
  // although the shop was set first. The two conditions on custom_order ask for this order.
  SetRules("shop", R"([{"condition": {"custom_order": {"$ne": 2}, "feature_value_size": "big"},
                        "force": {"Name": "big"}}])");
  SetRules("size", R"([{"condition": {"custom_order": {"$ne": 1}}, "force": 9, "description": "big"}])");
  EXPECT_TRUE(Fetch());
  VeskAttribute::SetInitAttributes("1.0.0", "1.2.3", 0, 0);
  Vesk::GetInstance()->ActivateFeatures();
  EXPECT_EQ(Vesk::GetInstance()->GetFeatureValueInternal<Shop>("shop")->Name, "big");
}

TEST_F(VeskTest, AMistakeAtTheServiceCostsOnlyItsOwnFeature) {
  // A sound feature beside the broken one. Its 9 at the end shows that activation got past the
  // shop.
  SetRules("size", R"([{"force": 9}])");
  // In turn: an $or without a list, for which EvalCondition throws, a text and a list where a
  // record belongs, a coverage that is no number, and a hash attribute that is no name.
  for (const char* mistake : {R"([{"condition": {"$or": 5}, "force": {"Name": "remote"}}])", R"([{"force": "a shop"}])",
                              R"([{"force": [1]}])", R"([{"force": {"Name": "remote"}, "coverage": "a third"}])",
                              R"([{"force": {"Name": "remote"}, "coverage": 0.5, "HashAttribute": []}])"}) {
    SetRules("shop", mistake);
    EXPECT_TRUE(Fetch());
    EXPECT_EQ(ShopName(), "local") << mistake;
    // The activated path is checked as well as the calculated one, since an exception here could
    // stop the features that follow.
    Vesk::GetInstance()->ActivateFeatures();
    EXPECT_EQ(Vesk::GetInstance()->GetFeatureValueInternal<Shop>("shop")->Name, "local") << mistake;
  }
  EXPECT_EQ(Vesk::GetInstance()->GetFeatureValueInternalStruct<int>("size"), 9);
}

TEST_F(VeskTest, RemembersWhatIsKnownOfTheUser) {
  // The empty country must not count as the first one. Otherwise install_country, which keeps the
  // first value while country follows the last, would stay empty.
  VeskAttribute::SetCountry("");
  VeskAttribute::SetCountry("DE");
  VeskAttribute::SetCountry("FR");
  // The blank name in the middle does not keep "b" after it from being stored.
  VeskAttribute::SetAttributes({{"a", 1}, {" ", 2}, {"b", 3}});
  VeskAttribute::RemoveAttribute("a");
  StartAnew();
  EXPECT_EQ(VeskAttribute::GetAttribute("install_country")->Text(), "DE");
  EXPECT_EQ(VeskAttribute::GetAttribute("country")->Text(), "FR");
  EXPECT_EQ(VeskAttribute::GetAttribute("platform")->Text(), "android");
  EXPECT_EQ(VeskAttribute::GetAttribute("a"), nullptr);
  EXPECT_EQ(VeskAttribute::GetAttribute("b")->Integer(), 3);

  run_->Preferences().SetString("vesk_attributes", "{damaged");
  StartAnew();
  EXPECT_EQ(VeskAttribute::GetAttribute("b"), nullptr);
  // Comes from Vesk::Init() at each start and so does not depend on the damaged memory.
  EXPECT_EQ(VeskAttribute::GetAttribute("user_id")->Text(), "user");

  // The dots are dropped and the digits read as one number: "1.10.0" gives 1100, and "0.9.1" gives
  // 91, as the leading zero disappears. Other characters, an empty text or a number too large for
  // an int give 0.
  for (auto [version, number] : {std::pair("1.2.3", 123),
                                 {"0.9.1", 91},
                                 {"0.0.5", 5},
                                 {"1.10.0", 1100},
                                 {"2.0", 20},
                                 {"1.2-beta", 0},
                                 {"", 0},
                                 {"1.99999999999", 0}}) {
    EXPECT_EQ(VeskAttribute::ConvertVersionToInt(version), number) << version;
  }
}

}  // namespace quillon
