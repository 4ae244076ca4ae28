#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Fields.h"
#include "engine/core/types/Bounded.h"

namespace quillon {

/// How events are gathered and sent.
struct DataCollectionParams {
  std::int32_t batch_size = 0;
  std::int32_t batch_count = 0;
  std::int32_t critical_batch_size = 0;
  std::int32_t send_interval_ms = 0;
  std::int32_t attempt_count = 0;

  using Members = Fields<Field<&DataCollectionParams::batch_size>, Field<&DataCollectionParams::batch_count>,
                         Field<&DataCollectionParams::critical_batch_size>,
                         Field<&DataCollectionParams::send_interval_ms>, Field<&DataCollectionParams::attempt_count>>;
};

/// Which versions of the game there are, and what it reports. A value that only announces an update leaves the rest as
/// it ships.
struct VeskModelMainConfig {
  std::string max_version = "1.0.0";    ///< the newest one
  std::string force_version = "1.0.0";  ///< the oldest one that may still be played
  std::string update_desc = "0";
  bool data_collection_enabled = true;
  bool firebase_events_enabled = true;
  bool time_correction_enabled = true;
  std::optional<DataCollectionParams> data_collection_params;

  using Members =
      Fields<Field<&VeskModelMainConfig::max_version>, Field<&VeskModelMainConfig::force_version>,
             Field<&VeskModelMainConfig::update_desc>, Field<&VeskModelMainConfig::data_collection_enabled>,
             Field<&VeskModelMainConfig::firebase_events_enabled>, Field<&VeskModelMainConfig::time_correction_enabled>,
             Field<&VeskModelMainConfig::data_collection_params>>;

  bool IsForceUpdatePresent() const;
  /// One that has to be made counts too.
  bool IsUpdatePresent() const;
};

/// Somebody who gets the developers' tools on his device.
struct Tester {
  std::string Name;
  std::string TesterID;  ///< the device's advertising id

  using Members = Fields<Field<&Tester::Name>, Field<&Tester::TesterID>>;
};

/// The same list as an older service sent it. Nobody asks for it.
struct RemoteMainConfig {
  std::vector<Tester> Testers;

  using Members = Fields<Field<&RemoteMainConfig::Testers>>;
};

// No service sends these two yet.

/// How many pages may tell what a loss costs.
struct VeskLevelFailPopupConfig {
  std::int32_t LevelFailPopupCount = 0;
  using Members = Fields<Bounded<&VeskLevelFailPopupConfig::LevelFailPopupCount, 0, 100>>;
};

/// Which of the two screens celebrates a win.
struct VeskLevelWinScreen {
  bool UseNewWinScreen = false;
  using Members = Fields<Field<&VeskLevelWinScreen::UseNewWinScreen>>;
};

/// Those who test the game.
struct VeskModelTesters {
  std::vector<Tester> Testers;

  using Members = Fields<Field<&VeskModelTesters::Testers>>;

  bool IsTester(std::string_view idfa) const;
};

}  // namespace quillon
