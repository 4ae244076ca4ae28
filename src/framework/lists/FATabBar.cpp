/*
 * Blends the looks of the tabs and the place of the plate as the pages slide. While a scroll goes
 * on, OnScrolled mixes the two tabs on either side of the position; when it ends, OnScrollEnded
 * gives each tab its final look. OnStep places the plate afresh when the width of the bar changes.
 * Both ways take looks from EffectAt and x from SelectorPos, so the plate doesn't jump between
 * them.
 */
#include "framework/lists/FATabBar.h"

#include "engine/ui/arranging/LayoutPass.h"

namespace quillon {
namespace {

constexpr Vec2 SelectorShift{2.3f, -5};
constexpr float SelectorLower = 15;  // than the bar

}  // namespace

void FATabBarItem::ApplyEffect(const FATabBarEffect& effect) {
  Owner().GetOrAdd<LayoutElement>().FlexibleWidth = effect.FlexibleWidth;
  Owner().GetOrAdd<VerticalGroup>().Padding = {.Top = float(effect.PaddingTop)};
  LayoutElement& titleSize = title->Owner().GetOrAdd<LayoutElement>();
  titleSize.PreferredHeight = effect.TitlePreferedHeight;
  titleSize.FlexibleHeight = effect.TitleFlexibleHeight;
  title->SetColor(title->GetColor().WithAlpha(effect.TitleAlpha));
}

FATabBarEffect FATabBar::EffectAt(float share) const {
  // Halfway, with the default fields, the width is 1.25, the padding -15 and the title's height
  // 7.5. The cast cuts the padding towards zero.
  return {Lerp(1, selectedBtnFlexibleWidth, share), int(float(selectedBtnPaddingTop) * share),
          titlePreferedHeight * share, share, share};
}

void FATabBar::ResetTabItems(int page) {
  for (int i = 0; i < int(buttons.size()); ++i) buttons[std::size_t(i)]->ApplyEffect(EffectAt(i == page ? 1 : 0));
}

void FATabBar::OnStarted() {
  scrollSnapRect->onScrollStarted.Add([this] { OnScrollStarted(); }, this);
  scrollSnapRect->onScrolledPercentage.Add([this](float fraction) { OnScrolled(fraction); }, this);
  scrollSnapRect->onScrollEnded.Add([this](int page) { OnScrollEnded(page); }, this);
}

void FATabBar::OnStep() {
  float width = Place().Size().x;
  // The exchange stores the new width and yields the old one, so the work is done once per change.
  // The stored width starts at 0, so the first step with a real width places the plate.
  if (std::exchange(laidOutWidth_, width) == width) return;
  PlaceSelector(scrollSnapRect->DidInit() ? scrollSnapRect->GetCurrentPage() : startingPage);
}

void FATabBar::PlaceSelector(int page) {
  ResetTabItems(page);
  // ResetTabItems only changes layout wishes. Without this pass, the sizes and positions read
  // below would still be the old ones.
  LayoutPass::RebuildNow(Owner());
  const Transform& button = buttons.at(std::size_t(page))->Place();
  Transform& place = selector->Place();
  place.SetAnchors(button.AnchorMin(), button.AnchorMax());
  place.SetPivot(button.Pivot());
  // The size and pivot must be set before SelectorPos is called, which reads both.
  place.SetSize({button.Size().x, Place().Size().y - SelectorLower});
  place.SetAnchoredPosition(Vec2{SelectorPos(page), buttons[0]->Place().AnchoredPosition().y} + SelectorShift);
}

float FATabBar::SelectorPos(int page) const {
  const Transform& button = buttons.at(std::size_t(page))->Place();
  const Transform& place = selector->Place();
  // A tab at 100, 80 wide with pivot 0.5, has its left edge at 60. A plate 120 wide with the same
  // pivot then goes to 120.
  return button.AnchoredPosition().x - button.Size().x * button.Pivot().x + place.Size().x * place.Pivot().x;
}

void FATabBar::OnScrollStarted() { EventBus<MetaEvents::TabScrollStart>::Raise({}); }

void FATabBar::OnScrollEnded(int page) {
  ResetTabItems(page);
  EventBus<MetaEvents::TabScrollEnd>::Raise({.Index = page});
}

void FATabBar::OnScrolled(float fraction) {
  // On a tab, that one counts as the upper of the two.
  float place = float(buttons.size() - 1) * fraction;
  // With five tabs, a fraction of 0.6 gives place 2.4: lower 2, upper 3, share 0.4. At 0.5 it is
  // 2: lower 1, upper 2, share 1. The small subtraction keeps a rounding error from moving on to
  // the next pair, and the clamp keeps both in range when the pager is pulled past its ends.
  int upper = std::clamp(int(std::ceil(place - 1e-4f)), 1, int(buttons.size()) - 1), lower = upper - 1;
  float share = std::clamp(place - float(lower), 0.f, 1.f);

  // A quick scroll can skip tabs, which would stay half selected. From 0 and 1 to 1 and 2, only 0
  // is reset; the initial -1 means no tab.
  for (int last : std::exchange(lastPages_, {lower, upper})) {
    if (last >= 0 && last != lower && last != upper) ResetTabItem(last);
  }
  buttons[std::size_t(lower)]->ApplyEffect(EffectAt(1 - share));
  buttons[std::size_t(upper)]->ApplyEffect(EffectAt(share));

  Transform& plate = selector->Place();
  float x = Lerp(SelectorPos(lower), SelectorPos(upper), share) + SelectorShift.x;
  plate.SetAnchoredPosition({x, plate.AnchoredPosition().y});
  EventBus<MetaEvents::TabScrolling>::Raise({.Index1 = lower, .Index2 = upper});
}

}  // namespace quillon
