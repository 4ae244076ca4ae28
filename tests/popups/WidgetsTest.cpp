/*
 * Tries out small widgets that popups are built from, each placed in the running game under the
 * popup manager's object. A test builds a bare object with a rectangle, adds the component in
 * question, and drives it through its methods, an event or a tap. The player supplies the frames
 * that animations need, so nothing moves between two waits. What is checked is the state left
 * behind: scale, position, sprites and the order of callbacks.
 */
#include <gtest/gtest.h>

#include "app/CombinedSceneController.h"
#include "data/assets/AssetHolders.h"
#include "data/assets/MainAssetHolder.h"
#include "engine/draw/Camera.h"
#include "engine/scene/Instantiate.h"
#include "engine/scene/Layouts.h"
#include "engine/ui/Selection.h"
#include "framework/core/MorvelScene.h"
#include "framework/widgets/CurvedText.h"
#include "popups/CombinedPopupManager.h"
#include "popups/ScreenTypeObjectHandler.h"
#include "popups/widgets/AnimatedRibbon.h"
#include "popups/widgets/BackButtonView.h"
#include "popups/widgets/PopupDeselectHandler.h"
#include "popups/widgets/WorldspaceCanvasController.h"
#include "support/QuietHome.h"

namespace quillon {
namespace {

class PopupWidgets : public testing::Test {
 protected:
  PopupWidgets() { player.ClosePopups(); }
  static Object& Stage() { return CombinedPopupManager::GetInstance()->Owner(); }
  // The rectangle is added here because the widgets are laid out by anchored position, and the
  // parent puts them on the popup canvas.
  static Object& MakeWidget() {
    Object& widget = Object::Make("Widget", &Stage());
    widget.Place().AddRect();
    return widget;
  }
  Player player{AtQuietHome(3)};
};

TEST_F(PopupWidgets, ATransitionThatIsInterruptedCallsBackFirstAndIsNeverHeardOfAgain) {
  using enum ScreenObjectAnimationType;
  auto& handler = MakeWidget().Add<ScreenTypeObjectHandler>();
  const Ref<Object> bar = MakeWidget();
  for (const auto& [object, type] :
       {std::pair(Ref(MakeWidget()), Scale), {bar, SlideDown}, {MakeWidget(), SlideLeft}}) {
    handler.AddObjectToScreenTypeObjectList(
        std::make_shared<ScreenTypeObjectModel>(ScreenTypeObjectModel{.AnimationType = type, .Object = object}));
  }
  // Hiding returns how long the transition takes, and the loop derives its moments of interruption
  // from that.
  const float duration = handler.SetUIElementTransition({.Hide = true});
  for (const float interruptedAfter : {duration / 2, duration + 0.07f}) {  // while it slides, and while it settles
    player.Wait(1);
    std::string arrived;
    handler.SetUIElementTransition({.Callback = [&] { arrived += "shown "; }});
    player.Wait(interruptedAfter);
    ASSERT_EQ(arrived, "");
    // An instant change ends the one under way and calls its callback at once, before the new
    // one's. One second later "shown " must not have come again, and "hidden " has followed.
    handler.SetUIElementTransition({.Hide = true, .Instant = true, .Callback = [&] { arrived += "hidden "; }});
    EXPECT_EQ(arrived, "shown ");
    player.Wait(1);
    EXPECT_EQ(arrived, "shown hidden ");
    // The bar was hidden downwards. If the interrupted slide had gone on, it would be back near
    // its old place by now.
    EXPECT_LT(bar->Place().AnchoredPosition().y, -99) << "it has settled back into view";
  }
}

TEST_F(PopupWidgets, ARibbonIsBentByTheLengthOfItsTitle) {
  auto& ribbon = Instantiate(*Layouts::Find<AnimatedRibbon>("AnimatedRibbon"), &Stage());
  ribbon.SetSkin("NORMAL");
  ribbon.Animate();
  // The Korean title has 6 characters, as "Bravo!" has, but takes 16 bytes in UTF-8, and it must
  // get the same curve of 4.5. The title of 20 characters gets 9.
  for (const auto& [title, curve] : {std::pair("Bravo!", 4.5f), {"참잘했어요!", 4.5f}, {"What a wonderful day", 9.f}}) {
    ribbon.SetText(title, Color{1, 1, 1});
    player.Frame();
    // The shadow is a text of its own and has to follow each change of the title.
    EXPECT_EQ(ribbon.RibbonTextShadow->Content(), title);
    EXPECT_FLOAT_EQ(ribbon.RibbonText->Owner().Get<CurvedText>()->CurveScale, curve);
  }
  ribbon.Disable();
  EXPECT_TRUE(ribbon.RibbonText->IsActive() && !ribbon.RibbonAnimation->IsActive());
}

TEST_F(PopupWidgets, ABubbleGoesWithATapElsewhereAndComesBackAtFullSize) {
  Object& bubble = MakeWidget();
  bubble.Add<PopupDeselectHandler>();
  // Losing the selection from code leaves the bubble open, unlike the tap further down.
  Selection::Set(nullptr);
  EXPECT_TRUE(bubble.IsActive()) << "only a finger closes it";
  bubble.SetActive(false);
  // A bubble that was shrunk to nothing would be active and still invisible. Switching it on has
  // to set the scale back to 1.
  bubble.Place().SetLocalScale(0);
  bubble.SetActive(true);
  EXPECT_EQ(bubble.Place().LocalScale().x, 1);
  player.TapAt({360, 700});
  EXPECT_FALSE(bubble.IsActive());
}

TEST_F(PopupWidgets, ACanvasInTheWorldGrowsWithTheCamerasView) {
  Object& canvas = MakeWidget();
  canvas.Place().SetLocalScale(0.5f);
  canvas.Add<WorldspaceCanvasController>();
  Camera& camera = *CombinedSceneController::Instance()->ActiveSubScene()->MainCamera;
  // The zoom factors build on each other. Doubling the view takes the scale from 0.5 to 1, and
  // halving it again brings back 0.5, so no error adds up.
  for (const auto& [zoom, scale] : {std::pair(2.f, 1.f), {0.5f, 0.5f}}) {
    camera.Size *= zoom;
    EventBus<UIEvents::CameraSizeChanged>::Raise({});
    EXPECT_FLOAT_EQ(canvas.Place().LocalScale().x, scale);
  }
}

TEST_F(PopupWidgets, ABackButtonTakesTheCommonLook) {
  Object& button = MakeWidget();
  // The object is off while the view is added and its three images are filled in. Switching it on
  // afterwards lets the view find them when it sets the common sprites.
  button.SetActive(false);
  auto& view = button.Add<BackButtonView>();
  for (Ref<Image>* part : {&view.Background, &view.Inner, &view.Border})
    *part = Object::Make("Part", &button).Add<Image>();
  button.SetActive(true);
  EXPECT_EQ(view.Inner->Sprite, MainAssetHolder::GetCommonAssetHolder()->BackButtonInner);
  EXPECT_EQ(view.Background->Sprite, MainAssetHolder::GetCommonAssetHolder()->BackButtonBackground);
}

}  // namespace
}  // namespace quillon
