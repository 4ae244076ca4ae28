#pragma once
#include <functional>
#include <vector>

#include "engine/scene/Component.h"
#include "engine/scene/References.h"
#include "outside/Ads.h"

namespace quillon {

class Image;
class Text;

/// What the player sees in the place of an ad: a television on which three tiles find each other while three seconds
/// are counted down. It can be closed at any time, but only who stays to the end has watched it.
class TestAd : public Component {
 public:
  static constexpr float Seconds = 3;

  std::vector<Ref<Object>> Tiles;  ///< one lands each second
  Ref<Object> Shine;
  Ref<Object> Countdown;
  Ref<Image> Ring;
  Ref<Text> Number;
  Ref<Text> Words;
  Ref<Object> Done;
  Ref<Text> DoneLabel;
  using Members =
      Fields<Field<&TestAd::Tiles>, Field<&TestAd::Shine>, Field<&TestAd::Countdown>, Field<&TestAd::Ring>,
             Field<&TestAd::Number>, Field<&TestAd::Words>, Field<&TestAd::Done>, Field<&TestAd::DoneLabel>>;

  void Begin(AdKind kind, std::function<void(bool wasWatched)> closed);
  bool IsOver() const { return elapsed_ >= Seconds; }

  void Close();
  using Actions = Methods<Method<&TestAd::Close>>;

  void OnStep() override;

 private:
  void Show();
  void End();

  bool isRewarded_ = false;
  float elapsed_ = 0;
  std::function<void(bool)> closed_;
};

}  // namespace quillon
