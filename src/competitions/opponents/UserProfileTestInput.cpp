/*
 * Drives the form with which the simulated opponents are tuned. Its inputs become one or more
 * rounds played through UserProfileHandler, against the feature's real record, which is saved
 * after each of them. The results are collected in a list of rounds, and the chosen one goes to
 * the popup. Clearing empties that list and also removes the opponents from the record.
 */
#include "competitions/opponents/UserProfileTestInput.h"

#include <algorithm>
#include <charconv>

#include "data/persistence/SaveManager.h"
#include "engine/core/Random.h"
#include "features/FeatureHandler.h"

namespace quillon {

/// 0 for an empty field.
static std::int32_t NumberIn(const InputField& field) {
  const std::string& text = field.Content();
  std::int32_t number = 0;
  // Text that doesn't begin with a number, or whose number is too large, leaves the 0 in place. Of
  // "12abc" the 12 is taken.
  std::from_chars(text.data(), text.data() + text.size(), number);
  return number;
}

// Switches the control's parent, so that the label beside it goes along.
static void ShowWithLabel(const Component& control, bool isShown) { control.Owner().Parent()->SetActive(isShown); }

// Saved opponents don't carry the factors of their last gain, so those columns stay at 0.
static std::vector<DebugBotUserProfile> AsResultRows(const std::optional<UserProfileHandler::Bots>& bots) {
  std::vector<DebugBotUserProfile> rows;
  for (const BotUserProfile& bot : bots.value_or(UserProfileHandler::Bots())) rows.push_back({bot});
  return rows;
}

// The form.

void UserProfileTestInput::OnCreated() {
  FeatureTypeDropdown->Changed.Add([this](int entry) { FeatureType(entry); }, this);
  // Shows the same round again from the other list. With no round there yet the number is 0, which
  // ShowRound ignores.
  SyncWithFeatureToggle->Changed.Add([this](bool) { ShowRound(*CalculatedRound); }, this);
  CalculateButton->ClickAction.Add([this] { Calculate(); }, this);
  ClearButton->ClickAction.Add([this] { Clear(); }, this);
  CloseButton->ClickAction.Add([this] { CloseClicked(); }, this);
}

void UserProfileTestInput::OnEnabled() {
  config_ = VeskUserProfileConfig::GetUserProfileConfig();
  Reset();
  ForgetRounds();
}

void UserProfileTestInput::Reset() {
  // Set without notice, as FeatureType would otherwise run and could load a saved round. The field
  // behind it is therefore reset by hand.
  FeatureTypeDropdown->SetWithoutNotice(0);
  featureType_ = {};
  for (const auto& field :
       {PlayerCurrencyCount, RandomCurrencyCountMin, RandomCurrencyCountMax, TimePassed, LevelCount})
    field->SetContent("");
  for (const auto& field : ManualBotCounts) field->SetContent("");
  RandomUserCurrencyToggle->SetOn(false);
  UseVeskTimeModelToggle->SetOn(true);
  UseVeskBotCountToggle->SetOn(true);
  multiplier_ = 1;
  MultiplierDropdown->SetIndex(0);
  RandomMultiplierToggle->SetOn(false);
}

void UserProfileTestInput::OnStep() {
  for (const auto& field : ManualBotCounts) ShowWithLabel(*field, !UseVeskBotCounts());
  ShowWithLabel(*TimeThreshold, !UseVeskTimeModel());
  ShowWithLabel(*TimeMultiplier, !UseVeskTimeModel());
  // Both multiplier controls stay hidden whatever the toggles say.
  ShowWithLabel(*RandomMultiplierToggle, false);
  ShowWithLabel(*MultiplierDropdown, false);
  ShowWithLabel(*PlayerCurrencyCount, !UseRandomCurrency());
  ShowWithLabel(*RandomCurrencyCountMin, UseRandomCurrency());
  ShowWithLabel(*RandomCurrencyCountMax, UseRandomCurrency());
}

std::shared_ptr<FeatureEntity> UserProfileTestInput::Record() const {
  const FeatureHandler* handler = FeatureHandler::GetFeatureHandlerWithId(featureType_);
  return handler ? handler->FeatureRuntimeData.FeatureEntity : nullptr;
}

void UserProfileTestInput::FeatureType(int entry) {
  constexpr int fireworkEntry = 2;
  featureType_ = entry == fireworkEntry ? FeatureID::FireworkRain : FeatureID(entry);
  // For this feature the saved state appears at once, as the first round.
  if (featureType_ == FeatureID::FireworkRain) LoadSavedRound();
}

// Rounds.

void UserProfileTestInput::LoadSavedRound() {
  const std::shared_ptr<FeatureEntity> record = Record();
  if (!record) return;
  // A reference to the record's own field, so that what AddBots puts there is seen below. It may
  // still be empty afterwards, if the configuration has no opponents for this feature.
  const std::optional<BotUserProfileData>& bots = record->BotUserProfileSavedData;
  if (!bots || !bots->SavedBotUserData) UserProfileHandler::AddBots(featureType_);
  if (!bots) return;
  ForgetRounds();
  KeepRound({AsResultRows(bots->SavedBotUserData), AsResultRows(bots->ShownBotUserData)}, /*hasPlayerGained=*/false);
  ShowRound(1);
}

void UserProfileTestInput::Calculate() {
  constexpr std::int32_t mostRounds = 1000;  // all are played within one frame
  // An entry of 5000 plays 1000 rounds. If there is a time but no count, one round is played; a
  // negative count plays none.
  std::int32_t rounds = std::min(NumberIn(*LevelCount), mostRounds);
  if (rounds == 0 && NumberIn(*TimePassed) != 0) rounds = 1;
  if (rounds <= 0) return;
  while (rounds-- > 0) PlayRound();
  ShowRound(std::int32_t(debugBotUserProfileData_.size()));
}

void UserProfileTestInput::DrawMultiplier() {
  // If one of these isn't met, the multiplier of the round before stays in use.
  if (featureType_ != FeatureID::FireworkRain || !UseRandomMultiplier() || !config_) return;
  const auto model = std::ranges::find(config_->FeatureModels, featureType_, &FeatureUserProfileModel::FeatureID);
  if (model == config_->FeatureModels.end() || model->Multipliers.empty()) return;
  multiplier_ = model->Multipliers[std::size_t(Random::Shared().Int(0, std::int32_t(model->Multipliers.size())))];
}

void UserProfileTestInput::PlayRound() {
  // The upper limit itself isn't drawn: from 5 to 10 gives 5 to 9.
  const std::int32_t gain =
      UseRandomCurrency() ? Random::Shared().Int(NumberIn(*RandomCurrencyCountMin), NumberIn(*RandomCurrencyCountMax))
                          : NumberIn(*PlayerCurrencyCount);
  DrawMultiplier();
  // The 0 stands for a competition without an end. A time left empty lets the handler measure the
  // real minutes instead.
  auto round = UserProfileHandler::GetAllBotUserCurrencyDebug(
      featureType_, {.Currency = gain, .Multiplier = multiplier_}, 0, float(NumberIn(*TimePassed)));
  if (round) KeepRound(std::move(*round), gain > 0);
}

// Needs a feature with a record of opponents. Both callers see to that: one checks it, and the
// other has a round only if the handler has made the record.
void UserProfileTestInput::KeepRound(UserProfileHandler::DebugRound round, bool hasPlayerGained) {
  const std::shared_ptr<FeatureEntity> record = Record();
  round.All.push_back({{.Name = "Player", .Currency = record->BotUserProfileSavedData->SavedPlayerCurrency}});
  round.All.back().IsActive = hasPlayerGained;
  // The player is added to both lists, with his running total in one and the feature's points in
  // the other. A round that he wouldn't have seen thus has exactly one row here, which ResultList
  // relies on.
  round.Shown.push_back({{.Name = "Player", .Currency = record->Points}});
  debugBotUserProfileData_.push_back(std::move(round));
  // The handler changes the record only in memory, so it is saved here.
  SaveManager::SaveFeatureEntity(record);
}

void UserProfileTestInput::Clear() {
  ForgetRounds();
  const std::shared_ptr<FeatureEntity> record = Record();
  if (!record || !record->BotUserProfileSavedData) return;
  BotUserProfileData& bots = *record->BotUserProfileSavedData;
  // With no list left, the next round makes new opponents. The marks of the last update stay.
  bots.SavedBotUserData = bots.ShownBotUserData = std::nullopt;
  bots.SavedPlayerCurrency = 0;
  SaveManager::SaveFeatureEntity(record);
}

// The list.

void UserProfileTestInput::ForgetRounds() {
  debugBotUserProfileData_.clear();
  *CalculatedRound = 0;
  RoundText->SetContent("No round");
  UserProfileTestPopup->ShowResults({});
}

void UserProfileTestInput::ShowRound(std::int32_t round) {
  // Rounds count from 1, so 0 and anything beyond the last one change nothing.
  if (round < 1 || std::size_t(round) > debugBotUserProfileData_.size()) return;
  *CalculatedRound = round;
  RoundText->SetContent(JoinText("Round ", round, " of ", debugBotUserProfileData_.size()));
  // The number has to be set before this, because ResultList reads it from there.
  UserProfileTestPopup->ShowResults(ResultList());
}

std::vector<DebugBotUserProfile> UserProfileTestInput::ResultList() const {
  auto round = std::size_t(*CalculatedRound);
  if (!SyncWithFeature()) return debugBotUserProfileData_.at(round - 1).All;
  // In a round that the player wouldn't have seen, he stands alone.
  while (round-- > 0) {
    // Goes back to the latest round that the player would have seen. If round 5 is chosen and 2
    // and 4 were shown, he still sees 4; if none was, the list is empty.
    if (debugBotUserProfileData_.at(round).Shown.size() > 1) return debugBotUserProfileData_[round].Shown;
  }
  return {};
}

}  // namespace quillon
