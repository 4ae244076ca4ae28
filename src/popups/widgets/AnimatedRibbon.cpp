/*
 * Shows a popup's title on an animated ribbon, writing the same text to the title and its shadow
 * and bending both alike.
 */
#include "popups/widgets/AnimatedRibbon.h"

#include <algorithm>

#include "engine/core/Text.h"
#include "framework/widgets/CurvedText.h"

namespace quillon {

void AnimatedRibbon::SetShown(bool isShown) {
  RibbonAnimation->Owner().SetActive(isShown);
  RibbonTextShadow->Owner().SetActive(isShown);
}

void AnimatedRibbon::SetText(const std::string& text, Color color) {
  constexpr float fullCurve = 9, fullLength = 12;
  float length = 0;
  for (char32_t letter : ToCharacters(text)) length += letter > 0xFFFF ? 2 : 1;  // an emoji is as wide as two
  RibbonText->SetColor(color);
  for (const Ref<Text>& line : {RibbonText, RibbonTextShadow}) {
    line->SetContent(text);
    const Ref<CurvedText> curve = line->Owner().Get<CurvedText>();
    // The curve grows with the length and stops at 12: six plain letters give 4.5, three emojis
    // count as six and give the same, and twenty letters give 9.
    curve->CurveScale = fullCurve * std::min(length / fullLength, 1.f);
    curve->Refresh();
  }
}

void AnimatedRibbon::SetSkin(std::string_view skinName) {
  RibbonAnimation->SetSkin(skinName);
  RibbonAnimation->ResetSlots();
}

void AnimatedRibbon::Animate() {
  RibbonAnimation->Play("Animation");
  RibbonAnimation->ApplyAnimation();
}

}  // namespace quillon
