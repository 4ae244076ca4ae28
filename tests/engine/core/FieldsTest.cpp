/*
 * Checks how records, described by their Members lists, are written to JSON, read back, compared,
 * copied and searched for references. Reading changes a record in place: members that are missing
 * or unfit keep their values, and the unfit ones are reported with their path, while a text that
 * is wrong as a whole leaves the record untouched. The rules given to ReadJson decide how names,
 * quoted numbers and unknown kinds are taken. The types at the top serve several tests; later ones
 * stand beside the test that needs them.
 */
#include <gtest/gtest.h>

#include <limits>
#include <map>

#include "engine/core/Log.h"
#include "engine/core/json/Json.h"
#include "engine/core/types/KindField.h"

namespace quillon {
namespace {

enum class Obstacle { Matte = 1, Cage = 10 };

/// A dictionary as the game will have them: its pairs keep the order in which they came.
template <class Key, class Value>
class OrderedMap {
 public:
  using key_type = Key;
  using mapped_type = Value;
  // Looks through the pairs in order and appends an empty value for a new key. The reference holds
  // until another key is added, as the vector may then move its pairs.
  Value& operator[](const Key& key) {
    for (auto& [known, value] : pairs_) {
      if (known == key) return value;
    }
    return pairs_.emplace_back(key, Value()).second;
  }
  void clear() { pairs_.clear(); }
  auto begin() { return pairs_.begin(); }
  auto end() { return pairs_.end(); }

 private:
  std::vector<std::pair<Key, Value>> pairs_;
};

struct Cell {
  std::int32_t X = 0, Y = 0;
  using Members = Fields<Field<&Cell::X, "x">, Field<&Cell::Y, "y">>;
};

struct Everything {
  bool Flag = false;
  std::int8_t Tiny = 0;
  std::uint32_t Middle = 0;
  std::int64_t Long = 0;
  std::uint64_t Longest = 0;
  float Single = 0;
  double Double = 0;
  std::string Text;
  Obstacle Kind = Obstacle::Matte;
  Vec3 Place;
  Color Tint;
  std::optional<std::int32_t> Perhaps;
  std::shared_ptr<Cell> Shared;
  std::vector<std::vector<Cell>> Rows;
  std::map<std::int32_t, std::string> Names;
  OrderedMap<Obstacle, std::int32_t> Counts;
  JsonValue Free;
  Cell Nested;
  // Isn't in Members, so it is neither written nor compared.
  std::int32_t NotListed = 0;

  using Members = Fields<Field<&Everything::Flag>, Field<&Everything::Tiny>, Field<&Everything::Middle>,
                         Field<&Everything::Long>, Field<&Everything::Longest>, Field<&Everything::Single>,
                         Field<&Everything::Double>, Field<&Everything::Text>, Field<&Everything::Kind>,
                         Field<&Everything::Place>, Field<&Everything::Tint>, Field<&Everything::Perhaps>,
                         Field<&Everything::Shared>, Field<&Everything::Rows>, Field<&Everything::Names>,
                         Field<&Everything::Counts>, Field<&Everything::Free>, Field<&Everything::Nested, "n">>;
};

TEST(Fields, WriteAndReadEveryKindOfMember) {
  // Tiny to Longest sit at the ends of their types, and the members stand in the order of the
  // Members list, so that the written text can be compared letter by letter. Kind 7 and the key 99
  // have no name and stay numbers.
  const std::string text =
      R"({"Flag":true,"Tiny":-128,"Middle":4294967295,"Long":-9223372036854775808,"Longest":18446744073709551615,)"
      R"("Single":0.1,"Double":5.0,"Text":"a\"\n\u0001é😀","Kind":7,"Place":{"x":1.0,"y":2.5,"z":-3.0},)"
      R"("Tint":{"r":1.0,"g":0.0,"b":0.0,"a":0.5},"Perhaps":0,"Shared":{"x":1,"y":2},"Rows":[[],[{"x":3,"y":4}]],)"
      R"("Names":{"-1":"one","2":""},"Counts":{"Cage":2,"Matte":1,"99":3},"Free":{"b":[1,1.0,null],"a":{}},)"
      R"("n":{"x":5,"y":6}})";

  const auto read = FromJson<Everything>(text);
  ASSERT_TRUE(read);
  EXPECT_EQ(ToJson(*read), text);
  EXPECT_EQ(read->Longest, std::numeric_limits<std::uint64_t>::max());
  EXPECT_EQ(read->Single, 0.1f);
  EXPECT_EQ(read->Rows[1][0].Y, 4);

  Everything other = *read;
  other.NotListed = 1;
  EXPECT_TRUE(AreEqual(*read, other));
  // A second Cell of equal content still counts as equal: what a shared pointer points at is
  // compared, not its address.
  other.Shared = std::make_shared<Cell>(*other.Shared);
  EXPECT_TRUE(AreEqual(*read, other));
  other.Shared->Y = 0;
  EXPECT_FALSE(AreEqual(*read, other));
}

TEST(Fields, WriteMembersWithoutAValueAsNullOrNotAtAll) {
  struct Offer {
    std::optional<std::int32_t> Price;
    std::shared_ptr<Cell> Place;
    JsonValue Extra;
    std::string Name;
    // JSON has no NaN, so it is written as null. LeftOut skips members that hold nothing, but this
    // one holds a number type and stays.
    double Share = std::numeric_limits<double>::quiet_NaN();
    using Members = Fields<Field<&Offer::Price>, Field<&Offer::Place>, Field<&Offer::Extra>, Field<&Offer::Name>,
                           Field<&Offer::Share>>;
  };
  EXPECT_EQ(ToJson(Offer()), R"({"Price":null,"Place":null,"Extra":null,"Name":"","Share":null})");
  EXPECT_EQ(ToJson(Offer(), JsonNulls::LeftOut), R"({"Name":"","Share":null})");
}

TEST(Fields, KeepWhatATextDoesNotSayRightly) {
  struct Case {
    const char* Text;
    const char* Expected;
    std::vector<std::string> Warnings;
  };
  // Each case starts from the Cell {7, 8}, so a 7 or 8 in the expected text is a member that
  // wasn't read. 2.0 passes as whole and 1.5 doesn't; of two x the last one counts; 2147483648 is
  // one more than a std::int32_t holds.
  const Case cases[] = {
      {R"({"x":1,"z":{"x":3}})", R"({"x":1,"y":8})", {}},
      {R"({"x":null,"y":2.0})", R"({"x":7,"y":2})", {}},
      {R"({"x":1,"x":2})", R"({"x":2,"y":8})", {}},
      {R"({"x":"5","y":2})", R"({"x":7,"y":2})", {"Cell.x: expected a number, found text"}},
      {R"({"x":2147483648,"y":-2147483648})",
       R"({"x":7,"y":-2147483648})",
       {"Cell.x: expected a number from -2147483648 to 2147483647, found 2147483648"}},
      {R"({"x":1.5,"y":1e300})",
       R"({"x":7,"y":8})",
       {"Cell.x: expected a whole number, found 1.5",
        "Cell.y: expected a number from -2147483648 to 2147483647, found 1e+300"}},
      {R"({"x":123456789012345678901234567890,"y":[]})",
       R"({"x":7,"y":8})",
       {"Cell.x: expected a number from -2147483648 to 2147483647, found 1.2345678901234568e+29",
        "Cell.y: expected a number, found a list"}},
  };
  for (const Case& c : cases) {
    Cell cell{7, 8};
    LogCapture log;
    EXPECT_TRUE(ReadJson(c.Text, cell)) << c.Text;
    EXPECT_EQ(ToJson(cell), c.Expected) << c.Text;
    EXPECT_EQ(log.Warnings(), c.Warnings) << c.Text;
  }
}

TEST(Fields, NameThePlaceOfAProblem) {
  LogCapture log;
  const auto read = FromJson<Everything>(
      R"({"Rows":[[],[{},{"x":true}]],"Names":{"a":"","1":5},"Kind":"Cag","Tint":"red","Place":[1],"n":3})",
      {.Source = "level.json"});
  ASSERT_TRUE(read);
  EXPECT_EQ(read->Rows[1].size(), 2u);
  // The key "a" brings no pair, but "1" does, even though its value 5 is refused.
  EXPECT_EQ(read->Names.size(), 1u);
  // The warnings follow the order of the text, and indexes count from 0, so Rows[1][1] is the
  // second cell of the second row.
  EXPECT_EQ(log.Warnings(), (std::vector<std::string>{
                                "level.json: Everything.Rows[1][1].x: expected a number, found true",
                                "level.json: Everything.Names.a: this can't be a key here",
                                "level.json: Everything.Names.1: expected text, found 5",
                                "level.json: Everything.Kind: no value is called \"Cag\"",
                                "level.json: Everything.Tint: expected a colour like \"#FFCC00\"",
                                "level.json: Everything.Place: expected 3 numbers",
                                "level.json: Everything.n: expected an object, found 3",
                            }));
}

TEST(Fields, LeaveARecordAloneIfTheWholeTextIsWrong) {
  Cell cell{7, 8};
  LogCapture log;
  EXPECT_FALSE(ReadJson("{\"x\":1,\n\"y\"}", cell, {.Source = "cell.json"}));
  EXPECT_FALSE(ReadJson("[1]", cell));
  EXPECT_FALSE(ReadJson("null", cell));
  EXPECT_EQ(ToJson(cell), R"({"x":7,"y":8})");
  EXPECT_EQ(log.Warnings(), (std::vector<std::string>{"cell.json: line 2, column 4: expected ':'",
                                                      "expected an object, found a list"}));
}

TEST(Fields, ReportUnknownNamesInDesignedTexts) {
  std::vector<std::string> problems;
  Everything read;
  // Designed texts have to match names letter for letter: X and flag are reported and skipped. Two
  // numbers are enough for a Vec3 and leave z at 0, and the 80 at the end of the colour is 128 of
  // 255.
  EXPECT_TRUE(ReadJson(R"({"Place":[1,2],"Tint":"#FF000080","Kind":"Cage","n":{"x":1,"X":2},"flag":true})", read,
                       {.Rules = JsonRules::Designed, .Problems = &problems}));
  EXPECT_EQ(problems, (std::vector<std::string>{"Everything.n.X: Cell has no such member",
                                                "Everything.flag: Everything has no such member"}));
  EXPECT_EQ(read.Place, Vec3(1, 2, 0));
  EXPECT_EQ(read.Tint, (Color{1, 0, 0, 128 / 255.f}));
  EXPECT_EQ(read.Kind, Obstacle::Cage);
}

TEST(Fields, ReadRemoteTextsForgivingly) {
  Everything read;
  // The text below gives null for these three, and each has to keep its value.
  read.Text = "designed";
  read.Perhaps = 3;
  read.Free = 4;
  LogCapture log;
  EXPECT_TRUE(ReadJson(R"({"flag":true,"LONG":"-12","double":"2.5","TEXT":null,"perhaps":null,"free":null,)"
                       R"("names":{"1":5.0,"2":7},"kind":"10","Tiny":"300","single":"many"})",
                       read, {.Rules = JsonRules::Remote}));
  EXPECT_TRUE(read.Flag);
  EXPECT_EQ(read.Long, -12);
  EXPECT_EQ(read.Double, 2.5);
  EXPECT_EQ(read.Text, "designed");
  EXPECT_EQ(read.Perhaps, 3);
  EXPECT_EQ(read.Free, JsonValue(4));
  // A number where text belongs keeps its spelling, so 5.0 stays "5.0".
  EXPECT_EQ(read.Names, (std::map<std::int32_t, std::string>{{1, "5.0"}, {2, "7"}}));
  EXPECT_EQ(read.Kind, Obstacle::Cage);
  // One is for Tiny, as 300 is more than 127, and one for single, as "many" is no number.
  EXPECT_EQ(log.Warnings().size(), 2u);
}

/// So many of something, and what lies in it.
struct Thing {
  Obstacle Kind{};
  std::int32_t Count = 0;
  std::vector<Thing> Inside;
  using Members = Fields<KindField<&Thing::Kind>, Field<&Thing::Count>, Field<&Thing::Inside>>;
};

TEST(Fields, ReadNoUnknownKindAsAnotherFromAServer) {
  constexpr std::string_view json =
      R"([{"Count":1,"Kind":"Magnet"},{"Count":2,"Kind":"Cage","Inside":[{"Kind":9999}]},)"
      R"({"Count":3}])";
  std::vector<Thing> read;
  std::vector<std::string> problems;
  // By the rules for remote texts a record of unknown kind leaves its list, also inside another
  // record, so three become two. The last one gives no kind at all and stays.
  EXPECT_TRUE(ReadJson(json, read, {.Rules = JsonRules::Remote, .Problems = &problems}));
  EXPECT_EQ(problems, (std::vector<std::string>{"[0].Kind: no value is called \"Magnet\"",
                                                "[1].Inside[0].Kind: no value has the number 9999"}));
  ASSERT_EQ(read.size(), 2u);
  EXPECT_EQ(read[0].Kind, Obstacle::Cage);
  EXPECT_EQ(read[0].Count, 2);
  EXPECT_TRUE(read[0].Inside.empty());
  EXPECT_EQ(read[1].Count, 3);

  EXPECT_TRUE(ReadJson(json, read, {.Problems = &problems}));
  EXPECT_EQ(read.size(), 3u) << "the game's own records keep their places";
}

TEST(Fields, TakeNoNumberThatIsNone) {
  // Number parsers often accept these words, and 1e999 is beyond what a double holds. They come in
  // quotes, which the remote rules allow for a proper number.
  for (const char* text : {"nan", "inf", "-infinity", "1e999"}) {
    Everything read;
    read.Double = 1;
    LogCapture log;
    ReadJson(JoinText(R"({"double":")", text, R"("})"), read, {.Rules = JsonRules::Remote});
    EXPECT_EQ(read.Double, 1) << text;
    EXPECT_EQ(log.Warnings().size(), 1u) << text;
  }
}

/// Points at one of a few places, as a reference points at an object.
struct Pointer {
  Mortal* Thing = nullptr;
  bool operator==(const Pointer&) const = default;
};

}  // namespace

// Has to stand in quillon itself, since a template can't be specialised from the unnamed namespace
// within it, and before Binding lists a Pointer among its members.
template <>
struct TypeTrait<Pointer> {
  static bool Read(JsonReader& reader, JsonNode json, Pointer&) { return reader.Expected("no pointer", json); }
  static void Write(JsonWriter& writer, const Pointer&) { writer.Null(); }
  // Offers the pointer to the visitor and keeps the answer, which may be the same pointer.
  static void VisitReferences(Pointer& pointer, ReferenceVisitor& visitor) {
    pointer.Thing = visitor.Redirect(pointer.Thing);
  }
};

namespace {

// Holds further bindings, so references can lie several levels below a component.
struct Binding {
  Pointer Target;
  std::string Action;
  std::vector<Binding> Then;
  using Members = Fields<Field<&Binding::Target>, Field<&Binding::Action>, Field<&Binding::Then>>;
};

struct Widget {
  virtual ~Widget() = default;
  std::string Title;
  std::shared_ptr<Binding> OnClick;
  std::shared_ptr<Cell> Place;
  using Members = Fields<Field<&Widget::Title>, Field<&Widget::OnClick>, Field<&Widget::Place>>;
};
struct Pressable {
  virtual ~Pressable() = default;
  std::int64_t Presses = 0;
};
// Widget is the second base, so its members lie further into a Button than into a Widget of its
// own, and the record has to allow for that. Private isn't listed; it makes a Button impossible to
// copy as a whole.
struct Button : Pressable, Widget {
  std::unique_ptr<int> Private;
  std::map<std::int32_t, Binding> More;
  using Members = Fields<Widget::Members, Field<&Pressable::Presses>, Field<&Button::More>>;
};

TEST(Fields, CopyAComponentsMembersAndPointItsReferencesAtTheCopy) {
  // The addresses stand for an object and its copy; nobody looks inside.
  char places[2];
  auto* old = reinterpret_cast<Mortal*>(&places[0]);
  auto* fresh = reinterpret_cast<Mortal*>(&places[1]);
  Button button;
  button.Title = "Close";
  button.Presses = 3;
  button.Place = std::make_shared<Cell>();
  button.OnClick = std::make_shared<Binding>(Binding{{old}, "Close", {{{old}, "Save", {}}}});
  button.More[4].Target.Thing = old;

  Button copy;
  RecordOf<Button>().Copy(&button, &copy);
  EXPECT_EQ(copy.Title, "Close");
  EXPECT_EQ(copy.Presses, 3);
  // This holds while both still point at the same object; the copy's references are redirected
  // afterwards.
  EXPECT_TRUE(RecordOf<Button>().Equal(&button, &copy));

  struct ToTheCopy : ReferenceVisitor {
    Mortal *Old, *Fresh;
    Mortal* Redirect(Mortal* thing) override { return thing == Old ? Fresh : thing; }
  } visitor;
  visitor.Old = old;
  visitor.Fresh = fresh;
  RecordOf<Button>().VisitReferences(&copy, visitor);
  EXPECT_EQ(copy.OnClick->Target.Thing, fresh);
  EXPECT_EQ(copy.OnClick->Then[0].Target.Thing, fresh);
  EXPECT_EQ(copy.More[4].Target.Thing, fresh);
  // The bindings were copied and not shared, or redirecting the copy would have changed the
  // original too.
  EXPECT_EQ(button.OnClick->Target.Thing, old);
  EXPECT_EQ(copy.Place, button.Place) << "what holds no reference stays shared";
}

struct AnimationItem {
  virtual ~AnimationItem() = default;
  virtual float End() const = 0;
  float Duration = 1;
  using Members = Fields<Field<&AnimationItem::Duration>>;
};
struct ScaleItem : AnimationItem {
  float End() const override { return Duration; }
  Vec2 To;
  using Members = Fields<AnimationItem::Members, Field<&ScaleItem::To>>;
};
struct WaitItem : AnimationItem {
  float End() const override { return 2 * Duration; }
};

TEST(Fields, ReadListsOfSeveralKinds) {
  // The kinds must be known before the first reading, as "type" is looked up among them.
  AddKinds<AnimationItem, ScaleItem, WaitItem>();
  using Items = std::vector<std::shared_ptr<AnimationItem>>;
  const std::string text =
      R"([{"type":"WaitItem","Duration":2.0},{"type":"ScaleItem","Duration":3.0,"To":{"x":1.0,"y":2.0}},null])";
  const auto items = FromJson<Items>(text, {.Rules = JsonRules::Designed});
  ASSERT_TRUE(items);
  EXPECT_EQ((*items)[0]->End(), 4);
  EXPECT_EQ(ToJson(*items), text);
  EXPECT_TRUE(AreEqual(*items, *FromJson<Items>(text)));

  LogCapture log;
  // Items(2) is two empty pointers: an unknown or missing type leaves its place in the list empty
  // instead of closing the gap.
  EXPECT_EQ(FromJson<Items>(R"([{"type":"Scale"},{"Duration":1}])"), Items(2));
  EXPECT_EQ(log.Warnings(), (std::vector<std::string>{"[0]: no kind of object is called \"Scale\"",
                                                      "[1]: no kind of object is called \"\""}));
}

TEST(Fields, KnowWhetherASubclassForgetsItsBase) {
  struct Forgetful : ScaleItem {
    using Members = Fields<AnimationItem::Members, Field<&Forgetful::Duration>>;
  };
  EXPECT_TRUE((ListsItsBases<ScaleItem, AnimationItem, ScaleItem, WaitItem>));
  EXPECT_TRUE((ListsItsBases<WaitItem, AnimationItem>));
  EXPECT_TRUE((ListsItsBases<Forgetful, AnimationItem>));
  // Forgetful comes from ScaleItem but lists AnimationItem's members, so To would be lost. That
  // shows once ScaleItem is among the types asked about; a type that is no base, like WaitItem
  // above, doesn't matter.
  EXPECT_FALSE((ListsItsBases<Forgetful, AnimationItem, ScaleItem>));
}

TEST(Fields, RefuseTwoMembersOfOneName) {
  struct Twice {
    std::int32_t Level = 0, Lives = 0;
    using Members = Fields<Field<&Twice::Level, "l">, Field<&Twice::Lives, "l">>;
  };
  // Both members claim the name l, so writing throws instead of giving an object with two of them.
  EXPECT_THROW(ToJson(Twice()), std::logic_error);
}

}  // namespace
}  // namespace quillon
