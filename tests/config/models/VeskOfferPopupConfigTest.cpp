/*
 * Tests which step of an offer applies to the player and whether its demands are met. Ask reads
 * the steps from JSON and returns the offer's answer for the player set up in the constructor.
 * Asking can also clear the counts that are kept for the offer.
 */
#include "config/models/shop/VeskOfferPopupConfig.h"
#include "data/PlayerTest.h"
#include "framework/popups/PopupManager.h"

namespace quillon {
namespace {

class VeskOfferPopupConfigTest : public PlayerTest {
 protected:
  // The cases are written against these numbers: level 20, 500 coins, 3 levels and 2 sessions
  // counted, and a level just won.
  VeskOfferPopupConfigTest() {
    Controller->UserEntity->Level = 20;
    Controller->MainCurrencyEntity->Coins = 500;
    Controller->MetaEntity->OfferPopupLevelCount[SpecialOfferPopupLabel::SuperDealPopup] = 3;
    Controller->MetaEntity->OfferPopupSessionCount[SpecialOfferPopupLabel::SuperDealPopup] = 2;
    *PopupManager::LastTriggerPoint = TriggerPoint::LevelWin;
  }
  /// The offer's answer to one step, which is written like the service sends it.
  static OfferPopupModel::Answer Ask(const std::string& step, std::int32_t unlockLevel = 5) {
    OfferPopupModel offer{.UnlockLevel = unlockLevel};
    EXPECT_TRUE(ReadJson("[" + step + "]", offer.LevelRequirements));
    return offer.AreRequirementsMet();
  }
};

// It starts above the player's level 20, so the step before it has to answer.
constexpr const char* NextInLine = R"({"StartLevel": 30})";

TEST_F(VeskOfferPopupConfigTest, AnOfferOpensWhenItsStepIsMet) {
  struct Case {
    const char* Step;
    bool AreMet;
  };
  // The object is left open, and each case adds its own part and the closing brace. Of a key given
  // twice the later value counts, so LevelCount 4 replaces 3.
  const std::string start = R"({"TriggerPoint": 1, "IsLevel": true, "LevelCount": 3)";
  // A currency demand is met while the player has less than its value: 500 coins meet 501 but not
  // 500.
  for (const Case& example : {
           Case{R"(})", true},
           {R"(, "LevelCount": 4})", false},
           {R"(, "LevelCount": 4, "IsSession": true, "SessionCount": 2})", true},
           {R"(, "TriggerPoint": 2})", false},
           {R"(, "CurrencyList": [{"Type": 0, "Value": 501}]})", true},
           {R"(, "CurrencyList": [{"Type": 0, "Value": 500}]})", false},
           {R"(, "CurrencyList": [{"Type": 0, "Value": 501, "IsOr": true}, {"Type": 0, "Value": 1}]})", true},
           {R"(, "CurrencyList": [{"Type": 0, "Value": 501}, {"Type": 0, "Value": 1}]})", false},
           {R"(, "CurrencyList": [{"Type": 1, "Value": 1}]})", true},  // lives always count as 0
           {R"(, "CurrencyList": [{"Type": 0, "Value": 1}], "BoosterList": [{"Type": 0, "Value": 99}]})", false},
           {R"(, "IsOr": true, "CurrencyList": [{"Type": 0, "Value": 1}], "BoosterList": [{"Type": 0, "Value": 99}]})",
            true},
       }) {
    // A count that a step doesn't use is cleared, so the sessions are set again for each case.
    Controller->MetaEntity->OfferPopupSessionCount[SpecialOfferPopupLabel::SuperDealPopup] = 2;
    const auto answer = Ask(start + example.Step + ", " + NextInLine);
    EXPECT_FALSE(answer.Disabled) << example.Step;
    EXPECT_EQ(answer.AreMet, example.AreMet) << example.Step;
  }
}

TEST_F(VeskOfferPopupConfigTest, ItsLevelDecidesWhetherThereIsOne) {
  EXPECT_TRUE(Ask(NextInLine).Disabled);
  EXPECT_TRUE(Ask("{}", 21).Disabled);
  // The last step whose StartLevel is reached decides, whatever an earlier one says.
  EXPECT_TRUE(Ask(R"({}, {"StartLevel": 20, "Disabled": true})").Disabled);
  EXPECT_FALSE(Ask(R"({"Disabled": true}, {"StartLevel": 20})").Disabled);
}

TEST_F(VeskOfferPopupConfigTest, OnlyWonLevelsLetItComeBehindOthers) {
  EXPECT_FALSE(Ask(R"({"TriggerPoint": 1, "IsLevel": true, "LevelCount": 3})").CheckPrevious);
  EXPECT_TRUE(Ask(R"({"TriggerPoint": 1, "IsSession": true, "SessionCount": 2})").CheckPrevious);
  EXPECT_FALSE(Controller->MetaEntity->OfferPopupLevelCount.Find(SpecialOfferPopupLabel::SuperDealPopup))
      << "what isn't counted begins anew";
}

}  // namespace
}  // namespace quillon
