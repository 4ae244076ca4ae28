#pragma once
#include <cstdint>
#include <functional>
#include <string>
#include <utility>

namespace quillon {

/// Something that home does by itself, one after the other: those with the lower order first.
struct MorvelAction {
  enum class ActionType : std::int32_t { InteractiveTooltip = 1, Tooltip = 100 };

  MorvelAction(std::function<void()> action, std::string actionName, bool ignoreAutoActionCapacity,
               std::int32_t priorityOrder, ActionType type)
      : Action(std::move(action)),
        ActionName(std::move(actionName)),
        IgnoreAutoActionCapacity(ignoreAutoActionCapacity),
        PriorityOrder(priorityOrder + std::int32_t(type)),
        Type(type) {}

  std::function<void()> Action;
  std::string ActionName;
  bool IgnoreAutoActionCapacity;  ///< may run when the session has had its share
  std::int32_t PriorityOrder;
  ActionType Type;  ///< nobody reads it

  int CompareTo(const MorvelAction& other) const {
    return (PriorityOrder > other.PriorityOrder) - (PriorityOrder < other.PriorityOrder);
  }
};

}  // namespace quillon
