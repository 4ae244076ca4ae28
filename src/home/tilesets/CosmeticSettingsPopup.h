#pragma once

#include <vector>

#include "engine/ui/Text.h"
#include "events/CommonEvents.h"
#include "events/ShopEvents.h"
#include "framework/lists/RecyclingControllers.h"
#include "framework/popups/BasePopup.h"
#include "framework/widgets/AutoHideDeselectHandler.h"
#include "popups/WarningText.h"

namespace quillon {

struct CosmeticTileSetData;
struct VeskCosmeticConfig;

/// The list of all sets of faces for the tiles. The player buys them with gems or with money, and chooses the one to
/// play with.
class CosmeticSettingsPopup : public BasePopup,
                              public IEventReceiver<ShopEvents::TileSetPurchased>,
                              public IEventReceiver<CommonEvents::TutorialCompleted> {
 public:
  Ref<Text> CurrencyText;
  Ref<Text> TitleText;
  Ref<quillon::WarningText> WarningText;
  Ref<quillon::SingleRecyclingController> SingleRecyclingController;
  Ref<AutoHideDeselectHandler> CurrencyTooltip;

  using Members =
      Fields<BasePopup::Members, Field<&CosmeticSettingsPopup::CurrencyText>, Field<&CosmeticSettingsPopup::TitleText>,
             Field<&CosmeticSettingsPopup::WarningText>, Field<&CosmeticSettingsPopup::SingleRecyclingController>,
             Field<&CosmeticSettingsPopup::CurrencyTooltip>>;

  std::string GetName() const override { return "cosmetic_settings"; }
  /// With a tutorial, it points at the gems once its rows are there.
  void Initialize(bool tutorial, std::int32_t handlerId);

  /// Plays with a set that the player owns.
  Task<> TileSetClicked(std::int32_t index);
  /// For gems, which are only taken once the set is on the device.
  Task<> BuyTileSet(std::int32_t index);
  /// None if it can't be had now.
  static Task<std::shared_ptr<TileData>> GetTileSet(std::int32_t index);

  void OnCurrencyClick();
  using Actions = Methods<BasePopup::Actions, Method<&CosmeticSettingsPopup::OnCurrencyClick>>;

  void OnCreated() override;
  void OnEnabled() override;

 private:
  void OnEvent(ShopEvents::TileSetPurchased e) override { GrantWhenLoaded(e.Index); }
  void OnEvent(CommonEvents::TutorialCompleted e) override;

  Task<> Open();
  void SlideRowsIn();
  Task<> SetUpTutorial();
  Task<> GrantWhenLoaded(std::int32_t index);
  void Grant(std::int32_t index, std::shared_ptr<TileData> faces);
  void Choose(std::int32_t index, std::shared_ptr<TileData> faces);
  Object& Balance() const { return *CurrencyText->Owner().Parent(); }

  std::shared_ptr<VeskCosmeticConfig> config_;
  std::vector<std::shared_ptr<CosmeticTileSetData>> availableTileSetData_;
  TokenSource opening_;
  bool tutorial_ = false;
  std::int32_t handlerId_ = 0;
};

/// The ground of that popup's title.
class CosmeticSettingsView : public Component {
 public:
  Ref<Image> Header;

  using Members = Fields<Field<&CosmeticSettingsView::Header>>;

  void OnCreated() override;
};

/// Tells that a set costs more gems than the player has.
class NotEnoughCosmeticCurrencyPopup : public BasePopup {
 public:
  Ref<Text> CurrencyText;
  Ref<Text> DescriptionText;

  using Members = Fields<BasePopup::Members, Field<&NotEnoughCosmeticCurrencyPopup::CurrencyText>,
                         Field<&NotEnoughCosmeticCurrencyPopup::DescriptionText>>;

  std::string GetName() const override { return "not_enough_cosmetic_currency"; }

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
};

}  // namespace quillon
