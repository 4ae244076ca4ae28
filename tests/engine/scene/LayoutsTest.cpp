/*
 * Reads layouts from JSON into templates, copies them into the world, and checks what their fields
 * then hold. Reading fills the fields that a component lists in Members, turns names of objects
 * into references and logs a warning for what it can't place. A template isn't created or active;
 * Instantiate makes the living copy. What Layouts::Read returns is freed by the test, while
 * templates from Layouts::Find stay with Layouts until it is cleared.
 */
#include <gtest/gtest.h>

#include <fstream>

#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/scene/Action.h"
#include "engine/scene/Instantiate.h"
#include "engine/scene/Layouts.h"
#include "engine/scene/World.h"

namespace quillon {
namespace {

using Lines = std::vector<std::string>;

enum class Mood { Calm, Wild };

/// Something with every kind of designer field.
class Puppet : public Component {
 public:
  std::int32_t Coins = 5;
  Mood Temper = Mood::Calm;
  std::vector<float> Steps;
  Ref<Object> Button;
  Ref<Puppet> Friend;
  std::vector<Ref<Object>> Parts;
  Ref<Object> Copied;
  Action Clicked;
  // Missing from Members, so layouts can't set it and copies don't take it over. It records the
  // calls instead: 100 for being created, the depth for each bow, -1 for a jump.
  int Private = 0;
  using Members =
      Fields<Field<&Puppet::Coins>, Field<&Puppet::Temper>, Field<&Puppet::Steps>, Field<&Puppet::Button>,
             Field<&Puppet::Friend>, Field<&Puppet::Parts>, Field<&Puppet::Copied>, Field<&Puppet::Clicked>>;

  void Bow(int depth) { Private += depth; }
  void Jump() { Private = -1; }
  using Actions = Methods<Method<&Puppet::Bow>, Method<&Puppet::Jump>>;

  void OnCreated() override { Private += 100; }
};

class LayoutsTest : public testing::Test {
 protected:
  void SetUp() override {
    // Layouts name components by class, so Puppet must be registered before one is read.
    Time::Begin(std::make_shared<HandClock>());
    ComponentType::Register<Puppet>();
  }
  void TearDown() override { World::Clear(), Layouts::Clear(); }
};

// Names of objects are paths from the object that holds the field, and "." is that object itself.
// Close also names Judy, who isn't below it, so the rest of the layout is searched too.
constexpr std::string_view show = R"({
  "name": "Show", "tag": "stage", "rect": {"size": [600, 400]},
  "Puppet": {"Coins": 7, "Temper": "Wild", "Steps": [1, 2.5], "Button": "Close", "Friend": "Left/Judy", "Parts": [".", "Left"]},
  "children": [
    {"name": "Left", "rect": {"anchor": "stretch", "margins": [10, 20, 30, 40]}, "children": [
      {"name": "Judy", "active": false, "Puppet": {"enabled": false, "Clicked": ["Puppet.Bow", 3]}}]},
    {"name": "Close", "at": [3, 4], "scale": 2, "Puppet": {"Friend": "Judy", "Clicked": "Puppet.Jump"}}]
})";

TEST_F(LayoutsTest, BuildsATemplateThatIsNeverAlive) {
  LogCapture log;
  Object& root = *Layouts::Read(show, "show.json");
  // Unknown or unresolved names are warnings, so an empty list shows that all references were
  // found.
  EXPECT_EQ(log.Warnings(), Lines());
  Puppet& puppet = *root.Get<Puppet>();
  EXPECT_EQ(puppet.Coins, 7);
  EXPECT_EQ(puppet.Temper, Mood::Wild);
  EXPECT_EQ(puppet.Steps, (std::vector<float>{1, 2.5}));
  EXPECT_EQ(puppet.Button->Path(), "Show/Close");
  EXPECT_EQ(puppet.Friend->Owner().Path(), "Show/Left/Judy");
  EXPECT_EQ(puppet.Parts[0].Get(), &root);
  // Stretched over a parent of 600 by 400, less the margins: 600 - 10 - 30 and 400 - 20 - 40.
  EXPECT_EQ(root.FindChild("Left")->Place().Size(), Vec2(560, 340));
  EXPECT_EQ(puppet.Private, 0) << "templates are not created";
  EXPECT_FALSE(root.IsActive());
  Object::FreeTemplate(root);
}

TEST_F(LayoutsTest, ACopyPointsIntoItselfAndLeavesPrivateStateBehind) {
  Object& original = *Layouts::Read(show, "show.json");
  // A value that neither a fresh puppet nor a created one has, so it would be noticed if it came
  // along.
  original.Get<Puppet>()->Private = 1;
  Ref<Object> outside = Object::Make("outside");
  original.Get<Puppet>()->Copied = outside;

  Puppet& copy = Instantiate(*original.Get<Puppet>());
  EXPECT_EQ(copy.Private, 100) << "created inside the call, from a fresh state";
  EXPECT_EQ(copy.Coins, 7);
  // References to objects within the copied tree are turned to their counterparts in the copy; the
  // original keeps its own, as checked below.
  EXPECT_EQ(copy.Button.Get(), copy.Owner().FindChild("Close"));
  EXPECT_EQ(copy.Parts[0].Get(), &copy.Owner());
  EXPECT_EQ(copy.Copied, outside) << "what lies outside is shared";
  EXPECT_EQ(original.Get<Puppet>()->Button.Get(), original.FindChild("Close"));

  Puppet& judy = *copy.Friend;
  EXPECT_EQ(judy.Private, 0) << "an inactive part is not created";
  // Calls Bow with the 3 from the layout. An action reaches an inactive object too, and as Judy
  // was never created the sum is 0 + 3, without the 100.
  judy.Clicked();
  EXPECT_EQ(judy.Private, 3) << "the copy's own puppet bows";
  EXPECT_EQ(copy.Private, 100);

  // A live object can be copied with its present values.
  copy.Coins = 99;
  EXPECT_EQ(Instantiate(copy).Coins, 99);
  Object::FreeTemplate(original);
}

// Each text has a single mistake and must give just one warning that begins with the file, then
// the path of the object and the field. A mistake costs no more than the part that holds it: the
// template is still returned.
TEST_F(LayoutsTest, NamesFileObjectAndFieldOfWhatIsWrong) {
  struct {
    const char* Text;
    const char* Message;
  } cases[] = {
      {R"({"name": "A", "Pupet": {}})", "a.json: A.Pupet: unknown component, or not in its folder's list"},
      {R"({"name": "A", "children": [{"name": "B", "Pupet": {}}]})", "a.json: A/B.Pupet: unknown component"},
      {R"({"name": "A", "Puppet": {"Coin": 1}})", "a.json: A.Puppet.Coin: "},
      {R"({"name": "A", "children": [{"name": "B", "Puppet": {"Coins": "many"}}]})", "a.json: A/B.Puppet.Coins: "},
      {R"({"name": "A", "Puppet": {"Button": "Cloze"}})", "a.json: A.Puppet.Button: no object Cloze"},
      {R"({"name": "A", "Puppet": {"Clicked": "Puppet.Fly"}})", "a.json: A.Puppet.Clicked: no action Puppet.Fly"},
      {R"({"name": "A", "Puppet": {"Clicked": ["Puppet.Jump", 1]}})", "a.json: A.Puppet.Clicked: Puppet.Jump takes no"},
      {R"({"name": "A", "layout": "Missing"})", "a.json: no layout Missing"},
      {R"({"name": "A", "rect": {"anchor": "middle"}})", "a.json: A.rect: no anchor middle"},
      {R"({"name": "A", "colour": "red"})", "a.json: A.colour: unknown name"},
  };
  for (auto& c : cases) {
    LogCapture log;
    Object* root = Layouts::Read(c.Text, "a.json");
    ASSERT_TRUE(root) << "the rest of the layout stands: " << c.Text;
    ASSERT_EQ(log.Warnings().size(), 1u) << c.Text;
    // Compares the beginning alone, so the rest of a message may be reworded freely.
    EXPECT_EQ(log.Warnings()[0].substr(0, std::string_view(c.Message).size()), c.Message);
    Object::FreeTemplate(*root);
  }
  LogCapture log;
  // Text that isn't JSON has no usable part, so there is no template and an error instead of a
  // warning. The missing colon is on the second line, and the message says so.
  EXPECT_EQ(Layouts::Read("{\"name\": \"A\",\n  \"at\" 3}", "a.json"), nullptr);
  EXPECT_EQ(log.Errors().at(0).substr(0, 14), "a.json: line 2");
}

TEST_F(LayoutsTest, LayoutsStandInEachOtherWithChanges) {
  std::filesystem::path folder = std::filesystem::path(testing::TempDir()) / "layouts";
  std::filesystem::create_directories(folder / "parts");
  auto write = [&](const char* name, const char* text) { std::ofstream(folder / name) << text; };
  // Popup uses Button twice. Under Ok it changes Coins from 1 to 2 and Label's from 10 to 20, and
  // adds Badge; under No it changes nothing.
  write("parts/Button.json", R"({"name": "Button", "Puppet": {"Coins": 1, "Steps": [1], "Button": "Label"},
                                 "children": [{"name": "Label", "Puppet": {"Coins": 10}}]})");
  write("Popup.json", R"({"name": "Popup", "Puppet": {"Copied": {"layout": "Popup"}}, "children": [
                          {"name": "Ok", "layout": "Button", "Puppet": {"Coins": 2},
                           "children": [{"name": "Label", "Puppet": {"Coins": 20}}, {"name": "Badge"}]},
                          {"name": "No", "layout": "Button"}, {"name": "Star"}, {"name": "Star"}]})");
  write("Bad.json", "{");
  Layouts::Open(folder);
  // Names come from the files, without their folders and in order. Bad is listed although it can't
  // be read, which shows when it is asked for.
  EXPECT_EQ(Layouts::Names(), (Lines{"Bad", "Button", "Popup"}));

  LogCapture log;
  Object& popup = *Layouts::Find("Popup");
  EXPECT_EQ(log.Warnings(), Lines());
  EXPECT_EQ(popup.Get<Puppet>()->Copied.Get(), &popup) << "a layout may name itself";
  Puppet& ok = *popup.FindChild("Ok")->Get<Puppet>();
  EXPECT_EQ(ok.Coins, 2);
  EXPECT_EQ(ok.Steps.size(), 1u) << "what isn't changed stays";
  // The name is looked up within this use of Button, so Ok and No don't share a label.
  EXPECT_EQ(ok.Button->Path(), "Popup/Ok/Label");
  EXPECT_EQ(popup.FindChild("Ok/Label")->Get<Puppet>()->Coins, 20);
  EXPECT_TRUE(popup.FindChild("Ok/Badge"));
  EXPECT_EQ(popup.FindChild("No/Label")->Get<Puppet>()->Coins, 10);
  // Children that match one in the used layout by name change it. Popup uses no layout itself, so
  // both stars are new: Ok, No, Star, Star.
  EXPECT_EQ(popup.Children().size(), 4u) << "new children may share a name";
  EXPECT_EQ(Layouts::Find("Popup"), &popup) << "one template a file";
  EXPECT_EQ(Layouts::Find("Bad"), nullptr);
  EXPECT_EQ(log.Errors().size(), 1u);
  EXPECT_EQ(Layouts::Find("Nothing"), nullptr);
  std::filesystem::remove_all(folder);
}

}  // namespace
}  // namespace quillon
