/*
 * Hands the interface's component classes to `ComponentType::Register`, in one call for each group
 * of related ones. A new widget needs its header above and its name in one of the lists.
 */
#include "engine/ui/UiComponents.h"

#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/GradientImage.h"
#include "engine/ui/Image.h"
#include "engine/ui/RawImage.h"
#include "engine/ui/TapArea.h"
#include "engine/ui/Text.h"
#include "engine/ui/Turning.h"
#include "engine/ui/Unmasked.h"
#include "engine/ui/arranging/LayoutGroup.h"
#include "engine/ui/arranging/Pager.h"
#include "engine/ui/arranging/RecyclingScrollView.h"
#include "engine/ui/arranging/ScrollView.h"
#include "engine/ui/controls/Button.h"
#include "engine/ui/controls/Dropdown.h"
#include "engine/ui/controls/InputField.h"
#include "engine/ui/controls/Slider.h"
#include "engine/ui/controls/Toggle.h"

namespace quillon {

void RegisterUiComponents() {
  ComponentType::Register<Canvas, TapReceiver, CanvasGroup, Mask, Unmasked, ColorShift, Image, RawImage, GradientImage,
                          Text>();
  // `LayoutGroup` and `LineGroup` are left out because neither can be created by itself: the first
  // has a pure virtual method, the second a protected constructor.
  ComponentType::Register<HorizontalGroup, VerticalGroup, GridGroup, LayoutElement, ContentSizeFitter>();
  ComponentType::Register<Turning>();
  ComponentType::Register<TapArea, Button, Toggle, Slider, Dropdown, InputField>();
  ComponentType::Register<ScrollView, RecyclingScrollView, Pager>();
}

}  // namespace quillon
