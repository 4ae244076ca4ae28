/*
 * Follows records from a value through JSON, packing and the preferences and back again, including
 * what happens to damaged data. Packed records are Base64 around deflated JSON, and plain JSON is
 * accepted as well. Most tests store a text under "Wallet", load it and then read the captured
 * log, because a problem may show as an empty result with a warning or as an exception. Others
 * cover late save results, the session time and text files.
 */
#include "data/Game.h"
#include "engine/system/Preferences.h"
#include "framework/encoding/Base64.h"
#include "framework/encoding/Deflate.h"
#include "framework/utils/UtilsData.h"
#include "framework/utils/UtilsTest.h"
#include "program/GameController.h"
#include "services/SDKController.h"

namespace quillon {
namespace {

struct Wallet {
  std::int32_t Coins = 0;
  std::string Owner;
  // An empty optional is written as null and not left out, which the expected JSON below relies
  // on.
  std::optional<std::int32_t> Stars;
  using Members = Fields<Field<&Wallet::Coins, "c">, Field<&Wallet::Owner>, Field<&Wallet::Stars, "s">>;
};

/// A value that can't be written the first few times.
struct Stubborn {
  // A pointer, because the writer sees the value as const and yet has to count down across
  // attempts.
  int* Failures;
  bool operator==(const Stubborn&) const = default;
};

class UtilsDataTest : public UtilsTest {
 protected:
  // Puts the text into the store just as it is, so a test can plant forms that saving wouldn't
  // produce.
  void Store(const std::string& text) { UtilsData::SaveString("Wallet", text); }
  LogCapture Log;
};

}  // namespace

template <>
struct TypeTrait<Stubborn> {
  // Only writing is tried with this type, so reading just reports failure.
  static bool Read(JsonReader&, JsonNode, Stubborn&) { return false; }
  static void Write(JsonWriter& writer, const Stubborn& value) {
    // Counts down at each attempt: with 4 failures the first four throw and the fifth finds 0 and
    // writes.
    if ((*value.Failures)-- > 0) throw std::runtime_error("not now");
    writer.Integer(1);
  }
};

TEST_F(UtilsDataTest, ReadsEveryFormThatWasEverStored) {
  const Wallet wallet{12, "Zoë", {}};
  const std::string json = R"({"c":12,"Owner":"Zoë","s":null})";
  EXPECT_EQ(UtilsData::ForceSerializeToJson(wallet), json);
  EXPECT_EQ(Inflate(*FromBase64(UtilsData::GzipCompress(json))), json);

  for (const std::string& text : {
           UtilsData::GzipCompress(json),
           std::string("q1ZKVrIyNNJR8i/PSy1SslKKyj+8WklHqVjJKq80J6cWAA=="),      // packed by another library
           std::string("ASAA3/97ImMiOjEyLCJPd25lciI6Ilpvw6siLCJzIjpudWxsfQ=="),  // and not made smaller at all
           json,
       }) {
    Store(text);
    const std::optional<Wallet> loaded = UtilsData::Load<Wallet>("Wallet");
    ASSERT_TRUE(loaded) << text << Log.Text();
    EXPECT_TRUE(AreEqual(*loaded, wallet)) << text;
  }
  // The older forms count as normal, so reading them must not leave a warning.
  EXPECT_TRUE(Log.Warnings().empty()) << Log.Text();
}

TEST_F(UtilsDataTest, TellsDamagedRecordsFromAbsentOnesAndKeepsThem) {
  EXPECT_FALSE(UtilsData::Load<Wallet>("Wallet"));
  // A packed null is treated like a missing record: no value and no warning.
  Store(UtilsData::GzipCompress("null"));
  EXPECT_FALSE(UtilsData::Load<Wallet>("Wallet"));
  EXPECT_TRUE(Log.Warnings().empty()) << Log.Text();

  const std::string whole = UtilsData::GzipCompress(R"({"c":12,"Owner":"Zoe"})");
  const struct {
    std::string Stored;
    bool Throws = false;
  } cases[] = {
      {"AAAA"},
      {""},
      {whole.substr(0, 12)},
      {"eJyrVkpWsjI00lHyL89LLVKyUorKP7xaSUepWMkqrzQnpxYAnE4KRQ=="},  // with a header and a sum
      {UtilsData::GzipCompress(R"({"c":12,"Owner":)")},
      {UtilsData::GzipCompress("[12]")},
      {R"({"c":12,"Owner":)", true},
      {"[12]", true},
      {"no record at all", true},
  };
  for (const auto& [stored, throws] : cases) {
    // A capture for each case, so that the count of one warning isn't mixed with those of earlier
    // cases.
    LogCapture log;
    Store(stored);
    // Damage in a packed record gives an empty result and one warning with the key's name, while
    // text that isn't packed and can't be read as a record throws.
    if (throws) {
      EXPECT_THROW(UtilsData::Load<Wallet>("Wallet"), std::exception) << stored;
    } else {
      EXPECT_FALSE(UtilsData::Load<Wallet>("Wallet")) << stored;
      ASSERT_EQ(log.Warnings().size(), 1u) << stored << log.Text();
      EXPECT_NE(log.Warnings()[0].find("Wallet"), std::string::npos) << log.Text();
    }
    EXPECT_TRUE(UtilsData::HasKey("Wallet"));
    // Either way the text is kept under a second key, so a later save under "Wallet" doesn't wipe
    // out the only trace of it.
    EXPECT_EQ(UtilsData::LoadString(UtilsData::KeyOfDamaged("Wallet")), stored);
  }
}

TEST_F(UtilsDataTest, OneDamagedMemberCostsOnlyItself) {
  Store(UtilsData::GzipCompress(R"({"c":"twelve","Owner":"Zoe","s":3,"new":[1]})"));
  const std::optional<Wallet> loaded = UtilsData::Load<Wallet>("Wallet");
  ASSERT_TRUE(loaded);
  // The text in "c" doesn't fit a number, so Coins keeps its default of 0. The unknown name "new"
  // is passed over silently, which leaves a single warning.
  EXPECT_TRUE(AreEqual(*loaded, Wallet{0, "Zoe", 3}));
  EXPECT_EQ(Log.Warnings().size(), 1u) << Log.Text();
}

TEST_F(UtilsDataTest, PackedTextsCantFillTheMemory) {
  const std::string packed = Deflate(std::string(100'000, ' '));
  EXPECT_LT(packed.size(), 200u);
  EXPECT_EQ(Inflate(packed).size(), 100'000u);
  // The second argument limits the unpacked size; a text of under 200 bytes would otherwise grow
  // to 100,000.
  EXPECT_THROW(Inflate(packed, 50'000), std::runtime_error);
}

TEST_F(UtilsDataTest, TriesToWriteARecordFiveTimes) {
  int failures = 4;
  EXPECT_EQ(UtilsData::ForceSerializeToJson(Stubborn{&failures}), "1");
  EXPECT_TRUE(Log.Warnings().empty()) << Log.Text();

  failures = 5;
  EXPECT_THROW(UtilsData::ForceSerializeToJson(Stubborn{&failures}), std::runtime_error);
  // Only giving up is logged, once and not for each attempt.
  EXPECT_EQ(Log.Warnings(), std::vector<std::string>{"MorvelGames: Serialize exception while saving: not now"});

  // A null pointer gives an empty text and a warning and doesn't throw.
  EXPECT_EQ(UtilsData::GetJsonString(std::shared_ptr<Wallet>()), "");
  EXPECT_EQ(Log.Warnings().back(), "MorvelGames: GetJsonString exception: object null");
}

TEST_F(UtilsDataTest, ReadsTextsQuietlyIfAsked) {
  EXPECT_EQ(UtilsData::DeserializeJson<Wallet>(R"({"c":5})")->Coins, 5);
  EXPECT_FALSE(UtilsData::DeserializeJson<Wallet>("{", false));
  EXPECT_TRUE(Log.Warnings().empty()) << Log.Text();

  EXPECT_FALSE(UtilsData::DeserializeJson<Wallet>("{" + std::string(10'000, 'x')));
  ASSERT_EQ(Log.Warnings().size(), 1u);
  EXPECT_TRUE(Log.Warnings()[0].starts_with("MorvelGames: json deserialize error: "));
  EXPECT_NE(Log.Warnings()[0].find(" Data: {xxx"), std::string::npos);
  // The message quotes only a part of the text, which is 10,001 characters long.
  EXPECT_LT(Log.Warnings()[0].size(), 400u);  // a whole level bundle would drown everything else
}

// A result is stored unless its stamp is older than the newest one stored for its key; an equal
// stamp wins. The failed job with 3000 must not count as the newest, or "e" with 2500 would be
// refused. Skipping the disk still changes the value but adds no flush, and "f" with 2400 comes
// too late.
TEST_F(UtilsDataTest, TheNewestSaveStaysWhateverTheOrder) {
  Preferences& preferences = Game.Preferences();
  const struct {
    std::int64_t Stamp;
    bool SkipsDisk;
    bool Fails;
    std::string Stored;
    int Flushes;
  } jobs[] = {
      {2000, false, false, "a", 1}, {1000, false, false, "a", 1}, {2000, false, false, "c", 2},
      {3000, false, true, "c", 2},  {2500, true, false, "e", 2},  {2400, false, false, "e", 2},
  };
  std::string text = "a";
  for (const auto& job : jobs) {
    const std::exception_ptr error =
        job.Fails ? std::make_exception_ptr(std::runtime_error("no memory")) : std::exception_ptr();
    UtilsData::ProcessSaveReturn(error, {{"Wallet", text}}, job.Stamp, job.SkipsDisk);
    EXPECT_EQ(preferences.GetString("Wallet"), job.Stored) << text;
    EXPECT_EQ(preferences.FlushCount(), job.Flushes) << text;
    // Gives each job its own letter, "a" to "f", so the stored text tells which job won.
    text[0]++;
  }
  EXPECT_EQ(Log.Warnings(), std::vector<std::string>{"MorvelGames: AsyncSaveMap fail:  , exception: \nno memory"});

  // An old result takes nothing from the others of its job.
  UtilsData::ProcessSaveReturn({}, {{"Wallet", "old"}, {"Shop", "first"}}, 2100, false);
  EXPECT_EQ(preferences.GetString("Wallet"), "e");
  EXPECT_EQ(preferences.GetString("Shop"), "first");
}

TEST_F(UtilsDataTest, NotesTheSessionOnceTheLastOneWasReported) {
  Object::Make("game").Add<GameController>().SessionDuration = 61.9;
  UtilsData::SaveSessionTime();
  // As long as CanSaveTime isn't set, nothing is written.
  EXPECT_FALSE(UtilsData::HasKey("last_session_duration"));
  *SDKController::CanSaveTime = true;
  UtilsData::SaveSessionTime();
  // The fraction is cut off and not rounded, which would give 62.
  EXPECT_EQ(UtilsData::LoadString("last_session_duration"), "61");
}

TEST_F(UtilsDataTest, FindsShippedTextsAndStaysAmongThem) {
  EXPECT_TRUE(UtilsData::WriteFile("wallet.json", R"({"c":7})", "defaults/"));
  // Writing ends the text with a newline, so it doesn't come back exactly as it was passed.
  EXPECT_EQ(UtilsData::ReadFile("wallet.json", "defaults/"), "{\"c\":7}\n");
  // The readers for records add the .json ending to the name themselves.
  EXPECT_EQ(UtilsData::ReadAndDeserializeJson<Wallet>("wallet", "defaults/")->Coins, 7);
  EXPECT_EQ(UtilsData::LoadFromFile<Wallet>("defaults/wallet")->Coins, 7);
  EXPECT_TRUE(Log.Warnings().empty()) << Log.Text();

  // Without its folder the name isn't found, which gives an empty result and no exception.
  EXPECT_FALSE(UtilsData::ReadFile("wallet"));
  EXPECT_FALSE(UtilsData::LoadFromFile<Wallet>("wallet"));
  EXPECT_FALSE(UtilsData::LoadTxtFile("wallet"));
  // Paths that climb out or start at the root are refused for writing and reading alike. In
  // "defaults/../../" the first step up only undoes "defaults", and the second one leaves the root
  // folder.
  for (const char* folder : {"../", "/tmp/", "defaults/../../"}) {
    EXPECT_FALSE(UtilsData::WriteFile("wallet.json", "", folder)) << folder;
    EXPECT_FALSE(UtilsData::ReadFile("wallet.json", folder)) << folder;
  }
}

}  // namespace quillon
