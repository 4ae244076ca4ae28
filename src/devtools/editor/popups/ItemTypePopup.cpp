/*
 * Fills the fields from the level's data, reads them back into one settings event, and raises that
 * event when nothing is wrong. Read serves both saving and closing, so the two judge the typed
 * text alike: it answers with the first complaint, or with an empty string if the settings can be
 * used. A complaint keeps the popup open, while findings about the level go to the error popup and
 * this one closes. What is typed reaches data_ only on closing. Initialize pauses the game and
 * OnDisabled lets it go on.
 */
#include "devtools/editor/popups/ItemTypePopup.h"

#include <numeric>

#include "data/Game.h"
#include "devtools/editor/DesignRules.h"
#include "devtools/editor/DesignersInput.h"
#include "devtools/editor/StatusLine.h"

namespace quillon {

/// Phases without a time of their own get their share of a minute.
static std::vector<std::int64_t> SecondsOfPhases(const LevelCreateData& level) {
  constexpr std::int64_t minute = 60;
  std::vector<std::int64_t> seconds = level.LevelData->LevelSeconds.value_or(std::vector<std::int64_t>());
  // A list that adds up to nothing counts as none. The sum starts from 0.0, so it is taken in
  // floating point and large entries can't overflow it.
  if (std::accumulate(seconds.begin(), seconds.end(), 0.0) <= 0) seconds.clear();
  // Entries that are there stay, missing ones are filled in and surplus ones are cut. With two
  // phases {45} becomes {45, 30}; without a list, seven phases get 60 / 7 = 8 each, as the
  // remainder is dropped.
  seconds.resize(std::size_t(level.GetTotalPhaseCount()), minute / level.GetTotalPhaseCount());
  return seconds;
}

void ItemTypePopup::Initialize(std::shared_ptr<LevelCreateData> data) {
  data_ = std::move(data);
  const LevelData& rules = *data_->LevelData;
  VersionStringInput->SetContent(data_->UpdateVersionString.empty() ? "LDS001_00x" : data_->UpdateVersionString);
  GuaranteedItemSetsInput->SetContent(JoinWithCommas(data_->GuaranteedItemSets));
  TotalItemInput->SetContent(JoinWithCommas(data_->TotalItemCounts));
  // The entries of both type dropdowns have to stand in the order of the enum's values, since
  // ChosenType and Read cast the index straight back.
  TypeDropdown->SetIndex(int(rules.Type));
  EndTypeDropdown->SetIndex(int(rules.EndType));
  ChronoIdInput->SetContent(std::to_string(rules.ChronoTileId));
  LevelCoinRewardInput->SetContent(std::to_string(rules.LevelCoin));
  LevelSecondsInput->SetContent(JoinWithCommas(SecondsOfPhases(*data_)));
  CostumIdsToggle->SetOn(data_->UseCustomItemIds);
  SetChronoRandomToggle->SetOn(data_->SetChronoRandom);
  TotalItemInput->Focus();
  TotalItemInput->MarkAll();
  Game::SetStatus(Game::State::GAMEPLAY_PAUSED);
}

void ItemTypePopup::SetUpSample() {
  Initialize(std::make_shared<LevelCreateData>(LevelCreateData::Instantiate(12, 1, std::vector{2})));
}

// Looks at the controls at every step instead of waiting for a change, so the fields fit the type
// and the toggle however these were set. The chrono id and the random count exclude each other.
void ItemTypePopup::OnStep() {
  const bool isTimed = IsAgainstTheClock(ChosenType());
  LevelSecondsInput->Owner().SetActive(isTimed);
  SetChronoRandomToggle->Owner().SetActive(isTimed);
  ChronoIdInput->Owner().SetActive(isTimed && !SetChronoRandomToggle->IsOn());
  RandomChronoCount->Owner().SetActive(isTimed && SetChronoRandomToggle->IsOn());
}

void ItemTypePopup::OnDisabled() {
  BasePopup::OnDisabled();
  Game::SetStatus(Game::State::GAMEPLAY_ACTIVE);
}

// The level goes out as data_ holds it. What has been typed since the popup opened isn't in it
// yet.
void ItemTypePopup::ClickActionDetails() { EventBus<SceneLevelCreatorEvents::ClickActionDetails>::Raise({data_}); }

// Fills the lists that settings already points to, so they must exist before the call. The first
// text that can't be read ends the reading, and the fields after it keep what they had.
std::string ItemTypePopup::ReadCounts(Settings& settings) const {
  try {
    *settings.TotalItemCounts = ReadTypedNumbers({.Name = "faces"}, TotalItemInput->Content());
    *settings.GuaranteedItemSets =
        ReadTypedNumbers({.Name = "guaranteed item sets"}, GuaranteedItemSetsInput->Content());
    settings.RewardCoin = ReadTypedNumberOrZero({.Name = "coins"}, LevelCoinRewardInput->Content());
  } catch (const std::invalid_argument& error) {
    return JoinText(error.what(),
                    " Enter a decimal number for item type counts separated by a comma for each phase. Enter decimal "
                    "numbers separated by commas for guaranteed item sets.");
  }
  if (settings.UseCustomItemIds && settings.GuaranteedItemSets->empty())
    *settings.GuaranteedItemSets = SetsOfOwnFaces(*data_);
  // A level of three phases takes 4,5,6 but not 4,5.
  const bool fits = std::ssize(*settings.TotalItemCounts) == data_->GetTotalPhaseCount();
  return fits ? ""
              : JoinText("Item count list size does not match phase number. Faces: one number for each phase, ",
                         data_->GetTotalPhaseCount(), " in all.");
}

std::string ItemTypePopup::ReadSeconds(Settings& settings) const {
  // Other types leave the durations empty, and what stands in the hidden field can't hold up the
  // saving.
  if (!IsAgainstTheClock(settings.Type)) return "";
  try {
    const std::vector<std::int32_t> seconds =
        ReadTypedNumbers({.Name = "seconds", .Least = 1}, LevelSecondsInput->Content());
    if (std::ssize(seconds) != data_->GetTotalPhaseCount()) {
      // Caught just below, so that a wrong count gets the same advice as a wrong number.
      throw std::invalid_argument("seconds: one number for each phase.");
    }
    settings.LevelDurations->assign(seconds.begin(), seconds.end());
    return "";
  } catch (const std::invalid_argument& error) {
    return JoinText(error.what(), " Enter the seconds of the phases, separated by commas.");
  }
}

std::string ItemTypePopup::Read(Settings& settings) const {
  // Replaces the whole of settings, with new lists, so nothing of an earlier reading is left.
  // PlayMode has no field here; ClickActionSaveLevel sets it afterwards.
  settings = {.TotalItemCounts = AsEventList<std::int32_t>({}),
              .GuaranteedItemSets = AsEventList<std::int32_t>({}),
              .Type = ChosenType(),
              .EndType = LevelEndType(EndTypeDropdown->Index()),
              .UseCustomItemIds = CostumIdsToggle->IsOn(),
              .SetChronoRandom = SetChronoRandomToggle->IsOn(),
              .VersionString = VersionStringInput->Content(),
              .LevelDurations = AsEventList<std::int64_t>({})};
  const std::string complaint = ReadCounts(settings);
  return complaint.empty() ? ReadSeconds(settings) : complaint;
}

void ItemTypePopup::ClickActionSaveLevel(bool playMode) {
  Settings settings;
  if (const std::string complaint = Read(settings); !complaint.empty()) return StatusLine::Warn(complaint);
  settings.PlayMode = playMode;

  std::string errorText;
  for (const std::string& finding : FindingsBeforeSaving(*data_, settings.UseCustomItemIds)) {
    StatusLine::Tell(finding);
    errorText += finding + " ";
  }
  if (errorText.empty()) {
    EventBus<Settings>::Raise(settings);
  } else {
    EventBus<SceneLevelCreatorEvents::OpenCreatorErrorPopup>::Raise({errorText});
  }
  ClosePopupClick(true);
}

/// What was found may have to be mended on the board first. All that was typed is still there then.
void ItemTypePopup::ClosePopupClick(bool checkMute) {
  // If there is a complaint nothing is written, not even the fields that could be read.
  if (Settings settings; Read(settings).empty()) WriteSettings(*data_, settings);
  BasePopup::ClosePopupClick(checkMute);
}

}  // namespace quillon
