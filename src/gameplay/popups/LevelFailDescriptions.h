#pragma once
#include <cstdint>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "engine/draw/Art.h"
#include "engine/scene/References.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

namespace quillon {

// What a lost level costs, told on pages that a popup shows one after the other before it lets the player go. No popup
// has any today.

enum class LevelFailDescriptionType : std::int32_t { BubbleFever, BalloonFever, AreYouSure, FireworkRain, FreeSpace };

/// A tile in the tray, as a page shows it.
struct HeldTileItem {
  SpriteRef TileSprite;
};

/// One page: how much of something would be lost.
class BaseLevelFailDescription : public Component {
 public:
  LevelFailDescriptionType Type = LevelFailDescriptionType::AreYouSure;
  std::int32_t Priority = 0;  ///< lower ones come first
  Ref<Text> CountText;
  Ref<Text> DescriptionText;
  std::string SingularKey;
  std::string PluralKey;
  using Members = Fields<Field<&BaseLevelFailDescription::Type>, Field<&BaseLevelFailDescription::Priority>,
                         Field<&BaseLevelFailDescription::CountText>, Field<&BaseLevelFailDescription::DescriptionText>,
                         Field<&BaseLevelFailDescription::SingularKey>, Field<&BaseLevelFailDescription::PluralKey>>;

  void SetCount(std::int32_t count);
};

/// Stars and lives.
class LevelFailLifePopup final : public BaseLevelFailDescription {
 public:
  Ref<Object> InfinityIcon;
  using Members = Fields<BaseLevelFailDescription::Members, Field<&LevelFailLifePopup::InfinityIcon>>;

  void Initialize(std::int32_t starCount, bool spentLife);
};

/// The tray as it was when it was full.
class LevelFailOutOfSpaceController final : public BaseLevelFailDescription {
 public:
  Ref<Object> Area;
  std::vector<Ref<Object>> Slots;      ///< eight; the first shows only when the extra slot is open
  std::vector<Ref<Image>> TileImages;  ///< one in each
  using Members =
      Fields<BaseLevelFailDescription::Members, Field<&LevelFailOutOfSpaceController::Area>,
             Field<&LevelFailOutOfSpaceController::Slots>, Field<&LevelFailOutOfSpaceController::TileImages>>;

  void Initialize(const std::vector<std::shared_ptr<HeldTileItem>>& tiles);
};

/// The time that playing on would add.
class LevelFailTimeOutPopup final : public BaseLevelFailDescription {
 public:
  using Members = BaseLevelFailDescription::Members;

  void Initialize(std::int32_t addedSeconds);
};

/// Turns the pages.
class LevelFailDescriptionController : public Component {
 public:
  std::vector<Ref<BaseLevelFailDescription>> Pages;
  Ref<Text> TitleText;
  Ref<Text> HoldText;
  using Members =
      Fields<Field<&LevelFailDescriptionController::Pages>, Field<&LevelFailDescriptionController::TitleText>,
             Field<&LevelFailDescriptionController::HoldText>>;

  /// With so many pages at most, the most important ones.
  void Initialize(std::size_t pageCount);
  /// With as many as the remote configuration allows.
  void Initialize();
  /// False on the last one.
  bool NextPage();
  const std::set<LevelFailDescriptionType>& Shown() const { return shown_; }

 private:
  void Show(std::size_t page);

  std::size_t page_ = 0;
  std::set<LevelFailDescriptionType> shown_;
};

}  // namespace quillon
