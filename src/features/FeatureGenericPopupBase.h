#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

#include "framework/popups/BaseFeaturePopup.h"

namespace quillon {

struct FeatureContent;

/// The popups that a feature can bring along.
enum class FeaturePopupTypeEnum : std::int32_t { TimeTeaser, LevelTeaser, Join, Main, Info, Finish };

struct FeaturePopupType {
  /// "LevelTeaser"; empty for a number that stands for none.
  static std::string_view GetPopupType(FeaturePopupTypeEnum type);
};

/// The base of all popups that a feature brings along. It is named after its kind and its feature, and dresses its
/// frame with the feature's pictures.
class FeatureGenericPopupBase : public BaseFeaturePopup {
 public:
  FeaturePopupTypeEnum PopupType = FeaturePopupTypeEnum::TimeTeaser;
  Ref<Image> ClockArea;                  ///< behind its countdown; may be none
  bool UseBasePopupAssetHolder = false;  ///< it looks like any other popup

  using Members =
      Fields<BaseFeaturePopup::Members, Field<&FeatureGenericPopupBase::PopupType>,
             Field<&FeatureGenericPopupBase::ClockArea>, Field<&FeatureGenericPopupBase::UseBasePopupAssetHolder>>;

  /// "feature_main_FR".
  std::string GetName() const override;
  void SetPopupUI() override;
  /// Its opener calls this before it is seen.
  virtual void Initialize(std::shared_ptr<const FeatureContent> featureContent);

 protected:
  std::shared_ptr<const FeatureContent> featureContent_;

 private:
  void SetUI();
};

}  // namespace quillon
