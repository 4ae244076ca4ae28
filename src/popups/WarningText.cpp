/*
 * Chooses the words of a warning, places its container at the given point and plays the motion
 * that carries it off. The Throw methods differ only in their text; all go on to AnimateWarning,
 * which stops the previous message, uses PutMessage to keep the new one in view and hides the
 * container at the end.
 */
#include "popups/WarningText.h"

#include "app/Feedback.h"
#include "app/Localizer.h"
#include "engine/Run.h"
#include "engine/core/Text.h"
#include "engine/draw/View.h"
#include "engine/tween/Tweens.h"

namespace quillon {
namespace {

/// The letters of western Europe; those of Korean and Japanese have no capitals.
std::string ToCapitals(std::string_view text) {
  std::u32string letters = ToCharacters(text);
  for (char32_t& letter : letters) {
    // Small and capital letters lie 32 apart in both ranges: é (E9) becomes É (C9). The division
    // sign (F7) sits among the letters and would turn into a multiplication sign (D7).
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

std::string WarningText::WithLineBreaks(std::string text) {
  // Each round makes the text one character shorter, so the loop ends.
  for (std::size_t at; (at = text.find("\\n")) != text.npos;) text.replace(at, 2, "\n");
  return text;
}

void WarningText::AnimateWarning(Vec3 position) {
  if (!WarningContainer || !WarningMoveUp) return;
  // Killed before the container is switched on, so that the end of the old motion can't hide the
  // new message.
  Tweens::Kill(WarningContainer);
  WarningContainer->SetActive(true);
  PutMessage(position);
  PlaySound(Sounds::Refusal);
  WarningMoveUp->StartSingle(WarningContainer).OnCompleted([this] { WarningContainer->SetActive(false); }, this);
}

/// Near the edge of the screen, or of a row of a list, it stands a little aside, so that it can be read as a whole.
void WarningText::PutMessage(Vec3 position) {
  Transform& message = WarningContainer->Place();
  message.SetPosition(position);
  const auto corners = message.WorldCorners();
  const float margin = (corners[2].x - corners[0].x) * 0.06f;
  float left = View::Visible().x, right = left + View::Visible().width;
  const auto row = Owner().Parent()->Place().WorldCorners();
  if (row[2].x - row[0].x > corners[2].x - corners[0].x + 2 * margin) {
    left = std::max(left, row[0].x);
    right = std::min(right, row[2].x);
  }
  // With a view from -5 to 5, a message 4 wide has a margin of 0.24. Put at x = 4 it reaches from
  // 2 to 6, so it moves by 5 - 0.24 - 6 = -1.24 to 2.76.
  position.x += std::max(0.f, left + margin - corners[0].x) + std::min(0.f, right - margin - corners[2].x);
  message.SetPosition(position);
}

void WarningText::OnDestroyed() {
  if (WarningContainer) Tweens::Kill(WarningContainer);
}

}  // namespace quillon
