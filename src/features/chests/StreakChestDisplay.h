#pragma once
#include <cstdint>
#include <vector>

#include "config/models/rewards/FeatureRewardModel.h"
#include "engine/core/Task.h"
#include "features/chests/DisplayReward.h"
#include "framework/scenes/ObjectPooler.h"

namespace quillon {

struct StreakCheckpoint;

/// The bubble in which a chest tells what it holds: currencies and boosters in even rows, with a plus between
/// neighbours. It can be turned so that its pointer faces the chest from any side. Its owner shows it; it gives
/// nothing.
///
///     { "name": "Contents", "layout": "ChestPanel", "StreakChestDisplay": { "IsCenter": true } }
class StreakChestDisplay : public Component {
 public:
  static constexpr std::int32_t MAX_REWARD_COUNT = 5;  ///< so many cells are kept ready

  Ref<ObjectPooler> ItemPool;
  Ref<Image> Background;
  Ref<Image> MiddleArrow;
  // Templates.
  Ref<quillon::DisplayReward> DisplayReward;
  Ref<Object> Plus;
  Ref<Object> Row;
  bool IsCenter = false;  ///< else it hangs to the left, with its pointer near its right edge

  using Self = StreakChestDisplay;
  using Members = Fields<Field<&Self::ItemPool>, Field<&Self::Background>, Field<&Self::MiddleArrow>,
                         Field<&Self::DisplayReward>, Field<&Self::Plus>, Field<&Self::Row>, Field<&Self::IsCenter>>;

  /// How many cells each row gets: as even as can be, the fuller ones first.
  static std::vector<std::int32_t> GetRewardRows(std::int32_t totalRewards, std::int32_t maxPerRow);

  enum class TopRow : bool { No, Yes };  ///< the chest on the roof of the streak's tower
  /// In place of what it showed. The first time takes some frames; of several calls meanwhile the last one counts.
  Task<> InitializeByInstantiating(FeatureRewardModel reward, TopRow topRow = TopRow::No);
  /// The designers' own checkpoints aren't shown.
  void Initialize(const StreakCheckpoint&, TopRow = TopRow::No) {}

  // Both have put it into its place a frame later.
  enum class Opens { Above, Below };
  Task<> Rotate(Opens side);
  enum class Mirrored : bool { No, Yes };
  Task<> Rotate(Vec2 position, Mirrored left);

  void OnCreated() override;

 private:
  void Reset();
  Task<> InitObjectPool();
  Object& TakeFromPool(std::string_view kind, Object& row);
  /// The next cell of a row, behind a plus unless it is the first.
  quillon::DisplayReward& AddRewardToRow(Object& row);
  Task<> Turn(float anchorY, Vec3 rotation, Vec2 position);

  std::vector<Ref<Object>> rows_;
  std::vector<Ref<Object>> poolList_;  ///< what was taken for the present content
  Task<> poolSetUp_;
  bool poolInitialized_ = false;
  std::uint32_t latestBuild_ = 0;
  TopRow topRow_ = TopRow::No;
};

}  // namespace quillon
