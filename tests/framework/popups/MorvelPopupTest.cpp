/*
 * Shows MorvelPopup components directly, without a manager, and checks when input is blocked, when
 * the arrival is reported and how long the shared dim stays. The popups and the dim hang under one
 * Room, whose order of children tells what lies in front.
 */
#include "engine/core/json/Json.h"
#include "framework/popups/MorvelPopup.h"
#include "framework/popups/PopupTest.h"

namespace quillon {
namespace {

class MorvelPopupTest : public PopupTest {
 protected:
  MorvelPopupTest() {
    Shade.SetActive(false);
    MorvelBase::CurrentScene()->PopupUIBackground = Shade;
  }
  MorvelPopup& Make() {
    // Switched off before the component is added, so that Show is what brings the popup up.
    Object& object = Object::Make("Popup", &Room);
    object.SetActive(false);
    return object.Add<MorvelPopup>();
  }

  Object& Room = Object::Make("Room");
  Object& Shade = Object::Make("Shade", &Room);
  int Arrivals = 0;
  std::function<void(bool)> Arrived = [this](bool hasArrived) { Arrivals += hasArrived; };
};

TEST_F(MorvelPopupTest, BlocksInputUntilItHasArrived) {
  MorvelPopup& popup = Make();
  // Growing takes 0.2 seconds: at 0.1 the popup is under way and input blocked, at 0.3 both are
  // over.
  popup.PopupArrivalAnimation = std::make_shared<AnimationLoop>(
      FromJson<AnimationLoop>(
          R"({"AnimationItems": {"grow": {"type": "DoScale", "Duration": 0.2, "scale": [1, 1, 1]}}})")
          .value());
  popup.Show(Arrived, /*showBackground=*/false, 0, /*dismissWithOutsideClick=*/false);
  Play(0.1);
  EXPECT_FALSE(MorvelBase::IsInputActive());
  EXPECT_EQ(Arrivals, 0);
  EXPECT_LT(popup.Place().LocalScale().x, 1);
  Play(0.2);
  EXPECT_TRUE(MorvelBase::IsInputActive());
  EXPECT_EQ(Arrivals, 1);
}

TEST_F(MorvelPopupTest, TheDimStaysForAsLongAsOneWantsIt) {
  const Ref<MorvelPopup> plain = Make(), dimmed = Make();
  plain->Show(Arrived, /*showBackground=*/false, 0, /*dismissWithOutsideClick=*/false);
  EXPECT_FALSE(Shade.IsActive());
  dimmed->Show(Arrived, /*showBackground=*/true, 0.8f, /*dismissWithOutsideClick=*/true);
  // Without an arrival animation both have arrived before Show returns.
  EXPECT_EQ(Arrivals, 2);
  EXPECT_TRUE(Shade.IsActive());
  EXPECT_EQ(Room.Children()[1], &Shade) << "between the two";

  // Only the second popup agreed to close this way, and with it goes the last one that wanted the
  // dim.
  plain->OnOutsideClick();
  dimmed->OnOutsideClick();
  Frame();
  EXPECT_FALSE(dimmed);
  EXPECT_EQ(MorvelPopup::ActivePopups(), std::vector{plain});
  EXPECT_FALSE(Shade.IsActive());
}

}  // namespace
}  // namespace quillon
