#pragma once
#include <cstdint>
#include <functional>
#include <string>

#include "engine/core/Task.h"
#include "engine/scene/References.h"
#include "engine/tween/Sequence.h"
#include "engine/ui/Image.h"
#include "framework/core/MorvelSubscriber.h"

namespace quillon {

/// What made the player open a popup, if it isn't the usual button.
enum class ClickTrigger : std::int32_t { none, interactivetooltip };

/// The base of every popup. While one is open the game stands still.
///
/// A popup never removes itself: it asks to be closed, and the `PopupManager` takes it off its stack.
///
///     { "name": "StarPopup", "layout": "PopupFrame", "StarPopup": { "OpenAnimation": true } }
class BasePopup : public MorvelSubscriber {
 public:
  /// Sets up the new popup; called as soon as it is on the stack.
  using PopupCallback = std::function<void(BasePopup& popup)>;

  bool IsSmallPopup = false;       ///< takes the pictures for small ones, which are the same for now
  bool IgnoreAssetHolder = false;  ///< keeps the pictures of its layout
  std::int32_t AutoPopupFirstShowLevel = 0;
  bool OpenAnimation = false;
  bool DisableBackButton = false;
  bool IgnoreAutoPopupCapacity = false;  ///< may open by itself when the player has had his share
  bool HideBanner = false;
  Ref<Object> OpenScaleTarget;  ///< what grows when it opens; without one, all of it

  std::int32_t PriorityOrder = 0;  ///< among the popups that wait to open by themselves
  bool PreventAutoPopup = false;   ///< closing it doesn't open the next of them

  // What it is called and told.
  /// The name under which analytics knows it; one without a name isn't reported.
  virtual std::string GetName() const = 0;
  /// Something more to report, like the package that it sells. Nothing in this game asks.
  const std::string& Detail() const { return detail_; }
  /// False while it is on the stack, but hidden.
  virtual bool IsShown() const { return Owner().IsActive(); }
  bool PreventCrush() const { return preventCrush_; }

  // Closing.
  virtual void ClosePopupClick(bool checkMute);
  virtual void BackButtonAction();
  /// A tap beside it, unless it was opened with `DisableBackground`.
  virtual void BackgroundAction() { ClosePopupClick(true); }
  using Actions = Methods<Method<&BasePopup::ClosePopupClick>>;

  // For the queue of popups that open by themselves. It keeps templates, and tells each how it is opened.
  void SetShowAction(std::function<void()> action) { showAction_ = std::move(action); }
  void Show() const;
  /// Who comes first. Two popups can each come before the other, so this is no order for `std::sort`.
  virtual int CompareTo(const BasePopup* other) const;

  /// Fills it as its opener would, with made-up values, so that the gallery can show it.
  virtual void SetUpSample() {}

  // For the popup manager.
  /// False for one that leaves the screen as bright as it is, for as long as no other is open.
  virtual bool IsDimmedAlone() const { return true; }
  virtual void SetPopupUI();
  virtual void SetTrigger(bool isUserClick, bool isGameplay, ClickTrigger clickTrigger);
  void SetShowEvent(bool isUserClick, bool isGameplay, ClickTrigger clickTrigger);
  void SendShowEvent();
  void SetOpeningSequence(Sequence sequence) { openSequence_ = sequence; }

  void OnCreated() override;
  void OnEnabled() override;
  void OnDestroyed() override;

 protected:
  /// Closes it without a look at those that wait to open by themselves.
  void ClosePopupClickNoTutorial(bool checkMute);
  void SetDetail(std::string detail) { detail_ = std::move(detail); }
  /// It stays open when another popup closes all others.
  void SetPreventCrush(bool preventCrush) { preventCrush_ = preventCrush; }

  // The parts of its frame that its layout names. What is a `PopupPart` is found by itself.
  Ref<Image> Background;
  Ref<Image> Inner;
  Ref<Image> CloseButton;
  Ref<Image> Header;

  std::string trigger;

 private:
  /// How long the popup was open, in the game's own time.
  class PopupTimer {
   public:
    void Start();
    void Stop();
    std::int64_t DiffMilliSeconds() const;

   private:
    std::int64_t popupStartTime_ = 0;
    std::int64_t popupDismissTime_ = 0;
  };

  void SendPopupEvent(bool isDismiss) const;
  static Task<> ResumeGame();

  std::function<void()> showAction_;
  Sequence openSequence_;
  PopupTimer popupTimer_;
  std::string detail_;
  bool preventCrush_ = false;

 public:
  using Members =
      Fields<Field<&BasePopup::IsSmallPopup>, Field<&BasePopup::IgnoreAssetHolder>, Field<&BasePopup::Background>,
             Field<&BasePopup::Inner>, Field<&BasePopup::CloseButton>, Field<&BasePopup::Header>,
             Field<&BasePopup::AutoPopupFirstShowLevel>, Field<&BasePopup::OpenAnimation>,
             Field<&BasePopup::DisableBackButton>, Field<&BasePopup::IgnoreAutoPopupCapacity>,
             Field<&BasePopup::HideBanner>, Field<&BasePopup::OpenScaleTarget>>;
};

}  // namespace quillon
