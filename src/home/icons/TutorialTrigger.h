#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "events/kinds/TutorialTriggerAction.h"

namespace quillon {

struct MorvelAction;

/// How a button of home tells its feature's tutorial that it was tapped, or that its turn among the tooltips has come.
class TutorialTrigger {
 public:
  using Listener = std::function<void(TutorialTriggerAction)>;

  void AddListener(Listener listener) { listeners_.push_back(std::move(listener)); }
  void Fire(TutorialTriggerAction action) const;

  /// `show` runs when the tooltip's turn comes.
  void SetTooltip(std::string name, std::int32_t priority, std::function<bool()> isDue, std::function<void()> show);
  bool HasTooltip() const { return tooltip_ != nullptr; }
  bool IsTooltipDue() const { return tooltip_ && isDue_ && isDue_(); }
  void QueueTooltip() const;

 private:
  std::vector<Listener> listeners_;
  std::shared_ptr<MorvelAction> tooltip_;
  std::function<bool()> isDue_;
};

}  // namespace quillon
