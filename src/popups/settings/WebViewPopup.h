#pragma once
#include <optional>

#include "engine/ui/Text.h"
#include "engine/ui/arranging/ScrollView.h"
#include "engine/ui/controls/Slider.h"
#include "framework/popups/BasePopup.h"

namespace quillon {

/// Shows a document from the web, like the terms of service: the plain text that its page has in "<pre>".
class WebViewPopup : public BasePopup {
 public:
  /// No document is longer, in bytes; it would take seconds to lay out.
  static constexpr std::size_t LargestPage = 64 << 10;

  Ref<Text> Title, Status, ResponseUI;
  Ref<Object> ParentTransform;  ///< as high as the text
  Ref<Slider> ScrollBar;
  using Members =
      Fields<BasePopup::Members, Field<&WebViewPopup::Title>, Field<&WebViewPopup::Status>,
             Field<&WebViewPopup::ResponseUI>, Field<&WebViewPopup::ParentTransform>, Field<&WebViewPopup::ScrollBar>>;

  std::string GetName() const override { return "web_view"; }
  void Initialize(const std::string& url, const std::string& title);
  void SetUpSample() override;
  Task<> Load(std::string url);

  /// From the first "<pre>" to the last "</pre>"; none for a page without them.
  static std::optional<std::string> DocumentOf(std::string_view page);
};

}  // namespace quillon
