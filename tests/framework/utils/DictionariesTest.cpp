/*
 * Compares two dictionaries that remember the order of their pairs, in memory and through JSON.
 * SerializableDictionary leaves a known key where it is when its value is written, while
 * LinkedHashMap moves a written key to the end. They also differ in how they compare pairs and in
 * what they throw, so the tests spell out the whole order after most steps.
 */
#include <gtest/gtest.h>

#include "engine/core/Text.h"
#include "engine/core/json/Json.h"
#include "framework/utils/LinkedHashMap.h"
#include "framework/utils/SerializableDictionary.h"

namespace quillon {
namespace {

enum class Offer : std::uint8_t { SuperDealPopup, TrendyBundlePopup };

// One member for each kind of key that has to become a JSON name: an enum, a number and a text.
// Popups is stored under "opl", the others under their own names.
struct Shown {
  SerializableDictionary<Offer, std::int32_t> Popups;
  SerializableDictionary<std::int32_t, std::vector<std::string>> Days;
  LinkedHashMap<std::string, std::int32_t> Recent;
  using Members = Fields<Field<&Shown::Popups, "opl">, Field<&Shown::Days>, Field<&Shown::Recent>>;
};

/// All pairs in order: "a3 b2 ".
template <class Dictionary>
std::string Told(const Dictionary& dictionary) {
  std::string text;
  // JoinText writes an enum key as its number, so TrendyBundlePopup with the value 9 reads "19".
  for (const auto& [key, value] : dictionary) text += JoinText(key, value, " ");
  return text;
}

/// a = 1, b = 2, c = 3.
template <class Dictionary>
Dictionary Abc() {
  Dictionary abc;
  abc.Add("a", 1);
  abc.Add("b", 2);
  abc.Add("c", 3);
  return abc;
}

}  // namespace

TEST(Dictionaries, KeepTheirOrderInTexts) {
  const std::string text =
      R"({"opl":{"TrendyBundlePopup":1,"SuperDealPopup":4},"Days":{"12":["a","b"],"-3":[]},"Recent":{"z":1,"a":2}})";
  std::optional<Shown> shown = FromJson<Shown>(text);
  ASSERT_TRUE(shown);
  // Getting the very same text back proves the order as well, as the names are neither in the
  // order of the enum nor sorted.
  EXPECT_EQ(ToJson(*shown), text);
  EXPECT_EQ(shown->Popups.Keys(), (std::vector{Offer::TrendyBundlePopup, Offer::SuperDealPopup}));

  // Copies stand on their own.
  Shown copy = *shown;
  EXPECT_TRUE(AreEqual(copy, *shown));
  copy.Recent["z"] = 5;
  // The source is gone before the copy is read, so nodes shared between them would show up here.
  shown.reset();
  EXPECT_EQ(Told(copy.Recent), "a2 z5 ");

  // A name that comes twice keeps its first place and its last value; numbers stand for names.
  ASSERT_TRUE(ReadJson(R"({"opl":{"1":7,"SuperDealPopup":8,"TrendyBundlePopup":9}})", copy));
  // "1" and "TrendyBundlePopup" are the same key. It keeps the first place from "1":7 and the
  // value 9 that came last.
  EXPECT_EQ(Told(copy.Popups), "19 08 ");
}

TEST(SerializableDictionary, KnownKeysKeepTheirPlaces) {
  using Dictionary = SerializableDictionary<std::string, int>;
  auto abc = Abc<Dictionary>();
  // Brackets overwrite a known key in place and append an unknown one.
  abc["a"] = 5;
  abc["d"] = 4;
  EXPECT_EQ(Told(abc), "a5 b2 c3 d4 ");
  EXPECT_TRUE(abc.Remove("b"));
  EXPECT_FALSE(abc.Remove("b"));
  EXPECT_EQ(Told(abc), "a5 c3 d4 ");
  EXPECT_EQ(abc.At("d"), 4);

  EXPECT_THROW(abc.Add("a", 9), std::invalid_argument);
  EXPECT_THROW(abc.At("b"), std::out_of_range);
  int value = 7;
  EXPECT_FALSE(abc.TryGetValue("b", value));
  // A miss doesn't leave the variable alone but resets it to the default, so the 7 is gone.
  EXPECT_EQ(value, 0);
  // None of the failed calls above may have added a key or changed a value.
  EXPECT_EQ(Told(abc), "a5 c3 d4 ");

  // Pairs are known by their keys alone.
  EXPECT_TRUE(abc.Contains(Dictionary::Pair{"a", 100}));
  EXPECT_TRUE(abc.Remove(Dictionary::Pair{"a", 100}));

  std::vector<Dictionary::Pair> pairs(3);
  // Two pairs are left, and from index 2 only one slot of three is free. Index 4 lies beyond the
  // end altogether. Index 1 just fits and leaves slot 0 untouched.
  EXPECT_THROW(abc.CopyTo(pairs, 2), std::invalid_argument);
  EXPECT_THROW(abc.CopyTo(pairs, 4), std::invalid_argument);
  abc.CopyTo(pairs, 1);
  EXPECT_EQ(pairs, (std::vector<Dictionary::Pair>{{"", 0}, {"c", 3}, {"d", 4}}));

  abc.Clear();
  EXPECT_FALSE(abc.ContainsKey("c"));
  abc.Add("c", 1);
  EXPECT_EQ(Told(abc), "c1 ");
}

TEST(SerializableDictionary, MayNotChangeItsKeysWhileSomebodyGoesThroughIt) {
  auto abc = Abc<SerializableDictionary<std::string, int>>();
  // Writing to a key that exists is allowed during a loop, because no pair is added or moved.
  for (auto& [key, value] : abc) abc[key] = value * 2;
  EXPECT_EQ(Told(abc), "a2 b4 c6 ");
  // The removal itself succeeds and it is the step to the next pair that throws, so "a" is gone
  // afterwards while "b" and "c" remain.
  EXPECT_THROW(for (auto& pair : abc) abc.Remove(pair.Key), std::logic_error);
  EXPECT_EQ(Told(abc), "b4 c6 ");
}

TEST(LinkedHashMap, WrittenKeysGoToTheEnd) {
  using Map = LinkedHashMap<std::string, int>;
  auto abc = Abc<Map>();
  // Writing moves "b" behind "c"; the second write finds it at the end already and changes only
  // the value.
  abc["b"] = 5;
  EXPECT_EQ(Told(abc), "a1 c3 b5 ");
  abc["b"] = 6;
  EXPECT_EQ(Told(abc), "a1 c3 b6 ");
  EXPECT_EQ(abc.First()->first, "a");
  EXPECT_EQ(abc.Last()->first, "b");

  EXPECT_THROW(abc.Add("a", 9), std::invalid_argument);
  EXPECT_THROW(abc.At("d"), std::out_of_range);
  // Here a pair is contained only if its value matches too, unlike in SerializableDictionary.
  EXPECT_FALSE(abc.Contains(Map::Pair{"a", 2}));
  EXPECT_TRUE(abc.Contains(Map::Pair{"a", 1}));
  EXPECT_EQ(Told(abc), "a1 c3 b6 ");

  std::vector<std::pair<std::string, int>> pairs(5);
  // Three pairs from index 3 would need six slots, and there are five. The exception is another
  // one than SerializableDictionary throws.
  EXPECT_THROW(abc.CopyTo(pairs, 3), std::out_of_range);
  abc.CopyTo(pairs, 2);
  EXPECT_EQ(pairs[2].first + pairs[3].first + pairs[4].first, "acb");

  // Removing goes by the key alone, although Contains compares the value.
  EXPECT_TRUE(abc.Remove(Map::Pair{"c", 100}));
  EXPECT_EQ(Told(abc), "a1 b6 ");
  EXPECT_EQ(abc.Count(), 2);
  abc.Clear();
  EXPECT_EQ(abc.Count(), 0);
  EXPECT_EQ(abc.First(), nullptr);
}

}  // namespace quillon
