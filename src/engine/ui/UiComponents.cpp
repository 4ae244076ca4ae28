#include "engine/ui/UiComponents.h"

#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/GradientImage.h"
#include "engine/ui/Image.h"
#include "engine/ui/InputField.h"
#include "engine/ui/LayoutGroup.h"
#include "engine/ui/Pager.h"
#include "engine/ui/RawImage.h"
#include "engine/ui/RecyclingScrollView.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Slider.h"
#include "engine/ui/TapArea.h"
#include "engine/ui/Text.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/Turning.h"

namespace quillon {

void RegisterUiComponents() {
  ComponentType::Register<Canvas, TapReceiver, CanvasGroup, Mask, ColorShift, Image, RawImage, GradientImage, Text>();
  ComponentType::Register<HorizontalGroup, VerticalGroup, GridGroup, LayoutElement, ContentSizeFitter>();
  ComponentType::Register<Turning>();
  ComponentType::Register<TapArea, Button, Toggle, ToggleGroup, Slider, Dropdown, InputField>();
  ComponentType::Register<ScrollView, RecyclingScrollView, Pager>();
}

}  // namespace quillon
