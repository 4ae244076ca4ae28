#pragma once
#include <memory>
#include <string>

#include "engine/ui/Text.h"
#include "events/MetaEvents.h"
#include "framework/popups/BasePopup.h"

namespace quillon {

/// Introduces the person of the next episode and lets him or her in. After the last one it says that more are coming.
class NewCharacterPopup : public BasePopup, public IEventReceiver<MetaEvents::CharacterReInitialized> {
 public:
  Ref<Image> NewCharImage;  ///< the person's place; hidden as long as nobody is introduced
  Ref<Image> NewCharProfileImage;
  Ref<Text> CharNameText;
  Ref<Text> IntroText;
  Ref<Text> CharText;  ///< in place of all that, when nobody comes
  Ref<Text> ButtonText;

  using Self = NewCharacterPopup;
  using Members =
      Fields<BasePopup::Members, Field<&Self::NewCharImage>, Field<&Self::NewCharProfileImage>,
             Field<&Self::CharNameText>, Field<&Self::IntroText>, Field<&Self::CharText>, Field<&Self::ButtonText>>;

  /// For a player whose episode is done: this popup, or the download of a person who isn't on the device yet.
  static void Offer();

  std::string GetName() const override { return "new_character"; }
  /// `finished`: there is no further episode.
  void Initialize(const std::shared_ptr<MetaData>& metaData, bool finished);
  void SetUpSample() override;

  void ClickAction();
  using Actions = Methods<BasePopup::Actions, Method<&Self::ClickAction>>;

 private:
  void OnEvent(MetaEvents::CharacterReInitialized) override;

  bool finished_ = false;
};

}  // namespace quillon
