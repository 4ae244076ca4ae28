/*
 * Pins down the condition language by which rules choose users, and the hash that spreads users
 * over shares. One fixed user is tested against a table of conditions, which either hold, do not
 * hold or are refused with an exception. The hash tests fix exact numbers, because another result
 * would move users into other groups. Nothing here needs a run, a server or the fixture.
 */
#include <gtest/gtest.h>

#include "config/vesk/features/Feature.h"
#include "config/vesk/features/Utilities.h"

namespace quillon {

// Static, as this file does without VeskFixture.h, which has an inline function of the same name.
static JsonValue Parse(std::string_view json) { return FromJson<JsonValue>(json).value(); }

// The value 5 is there as a whole number, as a fraction and as a text, to show which operators
// tell these apart. The entry "nothing" is present but null, unlike "missing", which is not there
// at all.
static const JsonValue User = Parse(R"({
  "level": 5, "score": 5.0, "digits": "5", "country": "TR", "name": "Ömer", "payer": true, "nothing": null,
  "steps": [1, 2], "chests": [{"size": 3}, {"size": 8}], "home": {"rooms": {"kitchen": 2}}, "mixed": [1, "a", 2.5]})");

// Plain equality is strict: 5 is neither 5.0 nor "5". Order and $in are lenient: the text "5" is
// at least 5, and the level 5 is found in ["5"]. Texts are ordered by their characters, so "TA" <
// "TR" < "a". A missing attribute equals a plain null, but fails $eq null, $lt and $in, while $ne
// and $nin hold for it. A null that is present passes $lt 5 and yet does not count as existing.
TEST(UtilitiesTest, DecidesWhetherAConditionHolds) {
  // Some results are easily broken by tidying up. An empty $or holds, so an empty $nor does not.
  // Beside $or, the wrong country is not looked at. An unknown operator, a broken expression such
  // as "(" and a $nin without a list just make the condition false, without an exception.
  const struct {
    bool Holds;
    const char* Condition;
  } cases[] = {
      // Equality knows the kinds of values apart.
      {true, R"({})"},
      {true, R"({"level": 5})"},
      {false, R"({"score": 5})"},
      {false, R"({"digits": 5})"},
      {true, R"({"level": 5, "country": "TR"})"},
      {false, R"({"level": 5, "country": "FI"})"},
      {true, R"({"missing": null})"},
      {true, R"({"missing": {}})"},
      {true, R"({"mixed": [1, "a", 2.5]})"},
      {false, R"({"mixed": ["a", 1, 2.5]})"},
      {true, R"({"score": 5.0000000000000001})"},
      // Paths.
      {true, R"({"home.rooms.kitchen": 2, "steps[1]": 2, "chests[0].size": 3})"},
      {true, R"({"home.rooms": {"kitchen": 2}})"},
      {false, R"({"steps[2]": 2})"},
      {false, R"({"steps[": 2})"},
      // Logic: the first of these operators alone counts.
      {true, R"({"$or": []})"},
      {true, R"({"$and": []})"},
      {false, R"({"$nor": []})"},
      {true, R"({"$or": [{"level": 1}, {"level": 5}]})"},
      {false, R"({"$and": [{"level": 1}, {"level": 5}]})"},
      {true, R"({"$not": {"level": 1}})"},
      {true, R"({"$or": [{"level": 5}], "country": "FI"})"},
      // Order.
      {true, R"({"level": {"$gte": 5}, "score": {"$gte": 5}, "digits": {"$gte": 5}})"},
      {true, R"({"level": {"$gt": 4.5, "$lt": 5.5}})"},
      {false, R"({"level": {"$lt": 5}})"},
      {true, R"({"level": {"$lte": "5"}})"},
      {true, R"({"country": {"$gt": "TA", "$lt": "a"}})"},
      {false, R"({"missing": {"$lt": 5}})"},
      {false, R"({"steps": {"$lt": 5}})"},
      {true, R"({"nothing": {"$lt": 5}})"},
      {true, R"({"payer": {"$eq": true, "$ne": false}})"},
      {false, R"({"missing": {"$eq": null}})"},
      {true, R"({"missing": {"$ne": 1}})"},
      // Texts.
      {true, R"({"name": {"$regex": "^Öm.r$"}})"},
      {true, R"({"level": {"$regex": "5"}})"},
      {false, R"({"country": {"$regex": "tr"}})"},
      {false, R"({"country": {"$regex": "("}})"},
      {false, R"({"missing": {"$regex": ""}})"},
      // Lists.
      {true, R"({"country": {"$in": ["FI", "TR"]}, "level": {"$in": ["5"]}})"},
      {false, R"({"missing": {"$in": ["", null]}})"},
      {true, R"({"missing": {"$nin": ["TR"]}})"},
      {false, R"({"country": {"$nin": "FI"}})"},
      {true, R"({"steps": {"$all": [2, {"$lt": 2}]}})"},
      {false, R"({"steps": {"$all": [3]}})"},
      {true, R"({"steps": {"$all": []}})"},
      {true, R"({"chests": {"$elemMatch": {"size": {"$gt": 7}}}})"},
      {true, R"({"steps": {"$elemMatch": {"$gt": 1}}})"},
      {true, R"({"chests": {"$elemMatch": {"$or": [{"size": 8}, {"size": 9}]}}})"},
      {false, R"({"missing": {"$elemMatch": {"$gt": 1}}})"},
      {true, R"({"steps": {"$size": 2}})"},
      {true, R"({"steps": {"$size": {"$gt": 1}}})"},
      {false, R"({"country": {"$size": 2}})"},
      // The rest.
      {true, R"({"level": {"$exists": true}, "missing": {"$exists": false}, "nothing": {"$exists": "False"}})"},
      {false, R"({"nothing": {"$exists": true}})"},
      {true, R"({"level": {"$type": "number"}, "score": {"$type": "number"}, "missing": {"$type": "null"}})"},
      {true, R"({"payer": {"$type": "boolean"}, "steps": {"$type": "array"}, "home": {"$type": "object"}})"},
      {true, R"({"level": {"$not": {"$lt": 5}}})"},
      {false, R"({"level": {"$unheardOf": 5}})"},
  };
  for (const auto& expected : cases) {
    // The condition is printed on failure, as the cases have no names of their own.
    EXPECT_EQ(Utilities::EvalCondition(User, Parse(expected.Condition)), expected.Holds) << expected.Condition;
  }
}

// A wrong form is an error of whoever wrote the rule, so it must be told apart from a condition
// that does not hold. Comparing the country "TR" with the number 5 belongs here, since the text
// cannot be read as a number, whereas "5" can.
TEST(UtilitiesTest, RefusesConditionsOfTheWrongForm) {
  for (const char* condition :
       {R"(5)", R"({"$or": {}})", R"({"$and": [5]})", R"({"$not": []})", R"({"country": {"$gt": 5}})",
        R"({"level": {"$lt": []}})", R"({"level": {"$exists": "maybe"}})", R"({"steps": {"$elemMatch": 1}})"}) {
    EXPECT_THROW(Utilities::EvalCondition(User, Parse(condition)), std::invalid_argument) << condition;
  }
}

/// Some expressions try more ways than there are atoms.
TEST(UtilitiesTest, AnEvilExpressionGivesUp) {
  // The "!" at the end rules out a match, and the nested repetition lets the 5000 letters be
  // divided in countless ways before that is certain. The evaluation has to end with false,
  // neither hanging nor throwing.
  const JsonValue user = JsonValue::Object({{"name", std::string(5000, 'a') + "!"}});
  EXPECT_FALSE(Utilities::EvalCondition(user, Parse(R"({"name": {"$regex": "^(a+)+$"}})")));
}

TEST(UtilitiesTest, SpreadsUsersByTheirHash) {
  EXPECT_EQ(Utilities::FNV32A("abc"), 440920331u);
  // The letter goes into the hash as one unit, 0xE9, and not as its two UTF-8 bytes, which would
  // give another number.
  EXPECT_EQ(Utilities::FNV32A("é"), 1812687940u);
  // The share is the hash modulo 1000, divided by 1000: 440920331 leaves 331. For the empty text
  // the hash is its start value 2166136261, which leaves 261.
  EXPECT_EQ(Utilities::Hash("abc"), 0.331);
  EXPECT_EQ(Utilities::Hash(""), 0.261);

  // The user and the name of the namespace are hashed with two underscores between them. Using
  // that very value as a bound shows that the range includes its start and excludes its end.
  const double value = Utilities::Hash("user__shop");
  EXPECT_TRUE(Utilities::InNamespace("user", {"shop", value, 1}));
  EXPECT_FALSE(Utilities::InNamespace("user", {"shop", 0, value}));
}

}  // namespace quillon
