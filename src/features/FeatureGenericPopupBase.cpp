/*
 * Names a feature's popup and puts the feature's pictures on its frame. `Initialize` stores the
 * content before it calls `SetPopupUI`, because both the pictures and the end of the name come
 * from it.
 */
#include "features/FeatureGenericPopupBase.h"

#include <cctype>

#include "features/FeatureContent.h"

namespace quillon {

std::string_view FeaturePopupType::GetPopupType(FeaturePopupTypeEnum type) {
  // A number outside the enum, such as 6, gives an empty text instead of reaching `EnumName`.
  const bool isKnown = type >= FeaturePopupTypeEnum::TimeTeaser && type <= FeaturePopupTypeEnum::Finish;
  return isKnown ? EnumName(type) : "";
}

void FeatureGenericPopupBase::Initialize(std::shared_ptr<const FeatureContent> featureContent) {
  featureContent_ = std::move(featureContent);
  SetPopupUI();
}

std::string FeatureGenericPopupBase::GetName() const {
  std::string kind(FeaturePopupType::GetPopupType(PopupType));
  // Only the kind becomes lower case: `LevelTeaser` with "FR" gives "feature_levelteaser_FR".
  for (char& letter : kind) letter = char(std::tolower(letter));
  return JoinText("feature_", kind, "_", featureContent_ ? featureContent_->FeatureNameAbbreviation : "");
}

void FeatureGenericPopupBase::SetPopupUI() {
  if (UseBasePopupAssetHolder) return BaseFeaturePopup::SetPopupUI();
  SetUI();
}

void FeatureGenericPopupBase::SetUI() {
  if (!featureContent_ || IgnoreAssetHolder || !featureContent_->FeatureAssetHolder) return;
  const FeatureAssetHolder& look = *featureContent_->FeatureAssetHolder;
  const auto dress = [](const Ref<Image>& part, const SpriteRef& sprite) {
    // A missing part is skipped, and a missing picture leaves the part as it was.
    if (part && sprite) part->Sprite = sprite;
  };
  dress(Background, IsSmallPopup ? look.SmallPopupBackground : look.StandardPopupBackground);
  dress(Inner, IsSmallPopup ? look.SmallPopupInnerPanel : look.StandardPopupInnerPanel);
  dress(Header, look.StandardPopupHeaderBackground);
  dress(CloseButton, look.StandardPopupCloseButton);
  dress(ClockArea, look.PopupClockArea);
}

}  // namespace quillon
