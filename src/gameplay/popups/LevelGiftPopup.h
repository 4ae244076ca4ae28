#pragma once
#include <cstdint>
#include <memory>

#include "engine/ui/Text.h"
#include "framework/popups/BasePopup.h"

namespace quillon {

struct GiftModel;

/// Coins at the start of a level, once. Whoever closes it without taking them has had his gift.
class LevelGiftPopup : public BasePopup {
 public:
  Ref<Text> CoinText;
  using Members = Fields<BasePopup::Members, Field<&LevelGiftPopup::CoinText>>;

  std::string GetName() const override { return "level_gift"; }
  void Initialize(const std::shared_ptr<const GiftModel>& gift);

  void ClaimClickAction();
  using Actions = Methods<BasePopup::Actions, Method<&LevelGiftPopup::ClaimClickAction>>;

  void OnDestroyed() override;

 private:
  std::int32_t level_ = 0;
  std::int32_t coinCount_ = 0;
};

}  // namespace quillon
