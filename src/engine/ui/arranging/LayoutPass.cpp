#include "engine/ui/arranging/LayoutPass.h"

#include "engine/core/Boundary.h"
#include "engine/scene/Object.h"
#include "engine/ui/Canvas.h"

namespace quillon {
namespace {

constexpr int MostRounds = 10;  // rules that contradict each other would go on for ever

std::vector<LayoutRule*> active;
std::uint64_t lastStamp = 0;
bool isRunning = false;

/// Widths come first, since the height of a text depends on its width. What one rule moves may matter to another, so
/// they are asked until all of them are content.
void Settle(std::span<LayoutRule* const> rules, LayoutRule::Moves moves) {
  isRunning = true;
  for (int round = 0; round < MostRounds; ++round) {
    std::uint64_t before = ++lastStamp;
    for (Axis axis : {Axis::Across, Axis::Down}) {
      for (LayoutRule* rule : rules) {
        Boundary([&] { return rule->Describe(); }, [&] { lastStamp += rule->LayOut(axis, moves) ? 1 : 0; });
      }
    }
    if (lastStamp == before) break;
    moves = LayoutRule::Moves::IfChanged;
  }
  isRunning = false;
}

}  // namespace

void LayoutRule::OnEnabled() { active.push_back(this); }

void LayoutRule::OnDisabled() { std::erase(active, this); }

std::uint64_t LayoutPass::Stamp() { return isRunning ? lastStamp : 0; }

void LayoutPass::Run() {
  Canvas::FitAll();
  Settle(active, LayoutRule::Moves::IfChanged);
}

void LayoutPass::RebuildNow(Object& object) {
  std::vector<LayoutRule*> rules;
  object.GetAllInChildren(rules);
  std::erase_if(rules, [](const LayoutRule* rule) { return !rule->IsEnabled(); });
  Settle(rules, LayoutRule::Moves::Always);
}

}  // namespace quillon
