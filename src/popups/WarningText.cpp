#include "popups/WarningText.h"

#include "app/Localizer.h"
#include "engine/Run.h"
#include "engine/core/Text.h"
#include "engine/tween/Tweens.h"

namespace quillon {
namespace {

/// The letters of western Europe; those of Korean and Japanese have no capitals.
std::string ToCapitals(std::string_view text) {
  std::u32string letters = ToCharacters(text);
  for (char32_t& letter : letters) {
    const bool isLatin = (letter >= U'a' && letter <= U'z') || (letter >= U'à' && letter <= U'þ' && letter != U'÷');
    if (isLatin) letter -= U'a' - U'A';
  }
  return ToUtf8(letters);
}

std::string OfflineOr(std::string_view key) {
  return Localizer::GetLocalizedString(Run::Current().Platform().IsNetworkReachable ? key : "key_no_internet");
}

}  // namespace

void WarningText::ThrowInternetWarning(Vec3 position) {
  if (Text) Text->SetContent(OfflineOr("key_notready"));
  AnimateWarning(position);
}

void WarningText::ThrowInternetWarningLoading(Vec3 position) {
  if (Text) Text->SetContent(OfflineOr("key_loading_upper"));
  AnimateWarning(position);
}

void WarningText::ThrowCustomWarning(Vec3 position, const std::string& warningText) {
  if (Text) Text->SetContent(ToCapitals(warningText));
  AnimateWarning(position);
}

void WarningText::AnimateWarning(Vec3 position) {
  if (!WarningContainer || !WarningMoveUp) return;
  Tweens::Kill(WarningContainer);
  WarningContainer->Place().SetPosition(position);
  WarningContainer->SetActive(true);
  WarningMoveUp->StartSingle(WarningContainer).OnCompleted([this] { WarningContainer->SetActive(false); }, this);
}

void WarningText::OnDestroyed() {
  if (WarningContainer) Tweens::Kill(WarningContainer);
}

}  // namespace quillon
