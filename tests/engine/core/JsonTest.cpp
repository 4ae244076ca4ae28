/*
 * Pins down how JSON is read, held, changed and written. A text becomes a JsonDocument whose nodes
 * are walked from Root(), or goes through FromJson and ReadJson into a JsonValue or a struct with
 * a Members list; ToJson and JsonWriter lead back to text. The last test joins both ways: it
 * damages one good text thousands of times and compares what is still readable with its own round
 * trip.
 */
#include <gtest/gtest.h>

#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/core/json/Json.h"

namespace quillon {

TEST(JsonDocument, NamesThePlaceOfAMistake) {
  // Both end at column 101, for different reasons: in deeper the 101st bracket itself is refused,
  // while in deep all 100 are accepted and the value behind them is missing.
  const std::string deep(JsonDocument::MaxDepth, '['), deeper = deep + "[";
  // Columns count characters, not bytes: é takes two bytes but one column, so the 2 behind it
  // stands at column 6. A bad escape is placed at its backslash. [01] fails at column 3 because
  // the 0 is already a complete number.
  const std::pair<std::string, std::string> cases[] = {
      {"", "line 1, column 1: expected a value"},
      {"  \n ", "line 2, column 2: expected a value"},
      {"{\"a\":1,\n \"é\" 2}", "line 2, column 6: expected ':'"},
      {"{\"a\":1,}", "line 1, column 8: expected a name in quotes"},
      {"{a:1}", "line 1, column 2: expected a name in quotes"},
      {"[1 2]", "line 1, column 4: expected ',' or ']'"},
      {"[1,]", "line 1, column 4: expected a value"},
      {"{\"a\":1", "line 1, column 7: expected ',' or '}'"},
      {"[1] 2", "line 1, column 5: expected the end of the text"},
      {"[01]", "line 1, column 3: expected ',' or ']'"},
      {"[1.]", "line 1, column 4: expected a digit"},
      {"[1e+]", "line 1, column 5: expected a digit"},
      {"[-]", "line 1, column 2: expected a value"},
      {"[tru]", "line 1, column 2: expected a value"},
      {"[NaN]", "line 1, column 2: expected a value"},
      {"\"ab", "line 1, column 4: the text in quotes has no end"},
      {"\"a\nb\"", "line 1, column 3: a text must not contain control characters or line ends"},
      {"\"a\\x\"", "line 1, column 3: nothing is written with this '\\'"},
      {"\"\\ud83d\"", "line 1, column 2: nothing is written with this '\\'"},
      {"\"\\ude00\"", "line 1, column 2: nothing is written with this '\\'"},
      {"\"\\u12g4\"", "line 1, column 2: nothing is written with this '\\'"},
      {"\"\xC3(\"", "line 1, column 2: the text is not UTF-8"},
      {deeper, "line 1, column 101: lists and objects lie too deep in each other"},
      {deep, "line 1, column 101: expected a value"},
  };
  for (const auto& [text, error] : cases) {
    const JsonDocument document(text);
    EXPECT_EQ(document.Error(), error) << text;
    EXPECT_TRUE(document.Root().IsNull()) << text;
  }
  EXPECT_EQ(JsonDocument(deep + std::string(JsonDocument::MaxDepth, ']')).Error(), "");
}

TEST(JsonDocument, ReadsNumbersThatNoTypeHolds) {
  // 18446744073709551615 is 2^64 - 1 and shares its kind with 1. One more no longer fits 64 bits
  // and is grouped with 10^20, while -1e999 lies beyond a double and gets a third kind.
  const JsonDocument document("[1, 100000000000000000000, -1e999, 18446744073709551615, 18446744073709551616]");
  std::string kinds;
  for (JsonNode item : document.Root().Items()) kinds += JoinText(static_cast<int>(item.Kind()), " ");
  EXPECT_EQ(kinds, "2 3 4 2 3 ");
}

TEST(JsonDocument, CanBeOpenWhileAnotherIsRead) {
  const JsonDocument outer(R"({"file":"[1,2,3]","after":true})");
  // Each inner document reads a text taken from outer while outer stays open, and outer must still
  // answer afterwards.
  for (int i = 0; i < 3; i++) {
    const JsonDocument inner(outer.Root()["file"].Text());
    EXPECT_EQ(inner.Root().Count(), 3u);
  }
  EXPECT_TRUE(outer.Root()["after"].Bool());
}

TEST(JsonValue, EqualsInAnyOrderOfMembersButTellsWholeFromReal) {
  auto parse = [](const char* text) { return *FromJson<JsonValue>(text); };
  EXPECT_EQ(parse(R"({"a":1,"b":{"c":[1,2],"d":null}})"), parse(R"({"b":{"d":null,"c":[1,2]},"a":1})"));
  // Of two members with the same name the last value counts, so a is 3.
  EXPECT_EQ(parse(R"({"a":1,"b":2,"a":3})"), JsonValue::Object({{"a", 3}, {"b", 2}}));
  const std::pair<const char*, const char*> different[] = {
      {"5", "5.0"},   {"[1,2]", "[2,1]"}, {R"({"a":1})", R"({"a":1,"b":null})"},
      {"0", "false"}, {"\"\"", "{}"},     {"[]", "{}"},
  };
  for (auto [a, b] : different) EXPECT_NE(parse(a), parse(b)) << a << " " << b;
}

TEST(JsonValue, ChangesAndAnswers) {
  JsonValue user = JsonValue::Object({{"level", 12}, {"share", 0.5}, {"country", "FI"}, {"tester", true}});
  // The copy must keep level 12 when user is changed below.
  const JsonValue before = user;
  EXPECT_EQ(user["level"].Integer(), 12);
  EXPECT_EQ(user["level"].Real(), 12.0);
  // 0.5 is not whole, so the fallback comes back rather than a rounded number.
  EXPECT_EQ(user["share"].Integer(7), 7);
  EXPECT_EQ(user["country"].Text(), "FI");
  EXPECT_EQ(user["coins"].Integer(5), 5);
  // Looking for a member inside a number is no error; the chain ends in the fallback.
  EXPECT_EQ(user["level"]["nothing"].Text("none"), "none");

  user.Set("level", 13);
  // The first call creates the missing member and makes it a list, the second finds the same list
  // again.
  user.Member("tests").Add("first");
  user.Member("tests").Add(JsonValue::List());
  user.Remove("share");
  EXPECT_EQ(ToJson(user), R"({"level":13,"country":"FI","tester":true,"tests":["first",[]]})");
  EXPECT_EQ(before["level"].Integer(), 12);
}

TEST(JsonWriter, WritesTextsThatCanAlwaysBeRead) {
  std::string text = "kept ";
  JsonWriter json(text);
  json.BeginObject();
  json.Name("a");
  json.BeginList();
  json.Text("x,[");
  // \xFF cannot occur in UTF-8 and becomes U+FFFD, the control character \x1F is escaped, and \x7F
  // passes unchanged.
  json.Text("\xFF\x1F\x7F");
  json.Raw("{\"raw\":1}");
  json.Real(1e21);
  // The written .0 keeps the number real when it is read again, since 5 and 5.0 are different
  // values.
  json.Real(16777216.f);
  json.EndList();
  json.Name("b");
  json.BeginObject();
  json.EndObject();
  json.EndObject();
  EXPECT_EQ(text, "kept {\"a\":[\"x,[\",\"\uFFFD\\u001f\x7F\",{\"raw\":1},1e+21,16777216.0],\"b\":{}}");
}

// Has a number, a list, an optional and a list of pointers to its own type, so that one text
// reaches nested, absent and null values.
struct Chore {
  std::int32_t Number = 0;
  std::vector<std::string> Words;
  std::optional<double> Share;
  std::vector<std::shared_ptr<Chore>> Parts;
  using Members = Fields<Field<&Chore::Number, "n">, Field<&Chore::Words, "w">, Field<&Chore::Share, "s">,
                         Field<&Chore::Parts, "p">>;
};

TEST(Json, SurvivesDamagedTexts) {
  const std::string good =
      R"({"n":-12,"w":["a\n\u00e9😀",""],"s":1.5e3,"p":[{"n":0,"w":[],"s":null,"p":[]},null,{"x":[true,false,{}]}]})";
  // Signs of the grammar, letters of true, false and null, a control character and bytes that
  // break UTF-8 when they stand alone.
  constexpr std::string_view letters = "{}[]\",:\\0123456789eE+-.tfnu\x01\x80\xC3\xED\xF0\n";
  Random random(1);
  int readable = 0;
  for (int round = 0; round < 20'000; round++) {
    std::string text = good;
    for (int change = random.Int(1, 4); change > 0; change--) {
      const int at = random.Int(0, static_cast<int>(text.size()));
      switch (random.Int(0, 4)) {
        case 0:
          text.resize(at);
          break;
        case 1:
          text.erase(at, random.Int(1, 9));
          break;
        case 2:
          text.insert(at, text.substr(random.Int(0, static_cast<int>(text.size())), random.Int(1, 30)));
          break;
        default:
          text.insert(at, 1, letters[random.Int(0, static_cast<int>(letters.size()))]);
      }
      // An empty text has no place left to change, so the remaining changes are skipped.
      if (text.empty()) break;
    }
    // Holds errors logged while reading damaged texts, which would otherwise fail the test.
    LogCapture log;
    const JsonDocument document(text);
    Chore task;
    // Checked only when the document has an error: valid JSON may still not fit a Chore, for
    // instance with a text as n.
    const bool isRead = ReadJson(text, task);
    if (!document.Error().empty()) {
      EXPECT_TRUE(document.Error().starts_with("line ")) << document.Error() << " in " << text;
      EXPECT_FALSE(isRead);
      continue;
    }
    readable++;
    // Whatever could be read can be written, and reads the same again.
    const std::string written = ToJson(task);
    const auto again = FromJson<Chore>(written);
    ASSERT_TRUE(again) << written;
    EXPECT_TRUE(AreEqual(task, *again)) << text;
    const JsonValue value(document.Root());
    // A failed second read becomes null here and so differs from any value that is not null
    // itself.
    EXPECT_EQ(value, FromJson<JsonValue>(ToJson(value)).value_or(nullptr)) << text;
  }
  // Without this the test could pass with nearly all texts rejected and the round trip hardly
  // tried.
  EXPECT_GT(readable, 100);
}

}  // namespace quillon
