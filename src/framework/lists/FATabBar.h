#pragma once
#include <array>

#include "engine/scene/References.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "engine/ui/arranging/LayoutGroup.h"
#include "framework/lists/FAScrollSnapBehaviour.h"

namespace quillon {

/// How a tab looks, from one that rests to the selected one.
struct FATabBarEffect {
  float FlexibleWidth = 1;
  int PaddingTop = 0;
  float TitlePreferedHeight = 0;
  float TitleFlexibleHeight = 0;
  float TitleAlpha = 0;
};

/// One tab: an icon above a title, which only shows while the tab is selected.
class FATabBarItem : public Component {
 public:
  Ref<Image> icon;  ///< nobody reads it
  Ref<Text> title;
  using Members = Fields<Field<&FATabBarItem::icon>, Field<&FATabBarItem::title>>;

  void ApplyEffect(const FATabBarEffect& effect);
};

/// The tabs of the home pages. The selected one is wider, and a plate slides below it as the pages slide.
///
///     { "name": "Tabs", "HorizontalGroup": { "ControlsWidth": true },
///       "FATabBar": { "scrollSnapRect": "Home", "selector": "Plate", "buttons": ["Shop", "Home", "Ranks"] } }
class FATabBar : public Component {
 public:
  Ref<Object> selector;
  std::vector<Ref<FATabBarItem>> buttons;  ///< in the order of the pages; two at least
  Ref<FAScrollSnapBehaviour> scrollSnapRect;
  std::int32_t startingPage = 2;  ///< the same as the pager's
  float selectedBtnFlexibleWidth = 1.5f;
  std::int32_t selectedBtnPaddingTop = -30;  ///< raises the icon
  float titlePreferedHeight = 15;
  using Members = Fields<Field<&FATabBar::selector>, Field<&FATabBar::buttons>, Field<&FATabBar::scrollSnapRect>,
                         Field<&FATabBar::startingPage>, Field<&FATabBar::selectedBtnFlexibleWidth>,
                         Field<&FATabBar::selectedBtnPaddingTop>, Field<&FATabBar::titlePreferedHeight>>;

  /// This tab is selected, and all others rest.
  void ResetTabItems(int page);
  void ResetTabItem(int page) { buttons.at(std::size_t(page))->ApplyEffect(EffectAt(0)); }

  void OnStarted() override;
  void OnStep() override;

 private:
  void OnScrollStarted();
  void OnScrollEnded(int page);
  void OnScrolled(float fraction);

  /// From a resting tab at 0 to the selected one at 1.
  FATabBarEffect EffectAt(float share) const;
  void PlaceSelector(int page);
  /// Where its left edge meets that of a tab.
  float SelectorPos(int page) const;

  float laidOutWidth_ = 0;
  std::array<int, 2> lastPages_{-1, -1};  ///< the two tabs that it was between
};

}  // namespace quillon
