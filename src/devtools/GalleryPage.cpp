#include "devtools/GalleryPage.h"

#include "engine/Run.h"
#include "engine/scene/Instantiate.h"
#include "engine/system/StringTables.h"
#include "engine/tween/Tweens.h"
#include "engine/ui/Button.h"
#include "engine/ui/CanvasGroup.h"

namespace quillon {

void GalleryPage::OpenPopup() {
  if (open_) return;
  PopupRoom->SetActive(true);
  CanvasGroup& fading = *PopupRoom->Get<CanvasGroup>();
  fading.Alpha = 0;
  Tweens::Fade(&fading, 1, 0.15f);

  open_ = Instantiate(*Popup, PopupRoom.Get());
  open_->Place().SetLocalScale(0.6f);
  Tweens::Scale(open_, 1, 0.35f).Ease(Ease::OutBack);
  std::vector<Button*> buttons;
  open_->GetAllInChildren(buttons);
  for (Button* button : buttons) button->Clicked.Add([this] { ClosePopup(); }, this);
}

void GalleryPage::ClosePopup() {
  if (!open_) return;
  Ref<Object> closing = std::exchange(open_, {});
  Tweens::Fade(PopupRoom->Get<CanvasGroup>(), 0, 0.2f);
  Tweens::Scale(closing, 0.6f, 0.2f)
      .Ease(Ease::InBack)
      .OnCompleted(
          [this, closing] {
            closing->Destroy();
            PopupRoom->SetActive(bool(open_));
          },
          this);
}

void GalleryPage::SelectLanguage(int number) {
  constexpr const char* locales[] = {"en", "ko", "ja"};
  Run::Current().StringTables().Select(locales[number]);
}

}  // namespace quillon
