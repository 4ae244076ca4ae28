#include "engine/ui/FirstSight.h"

#include <deque>

#include "engine/core/ClassState.h"
#include "engine/core/Time.h"
#include "engine/draw/View.h"

namespace quillon {
namespace {

struct State {
  std::uint64_t LastSeenFrame = 0;  ///< what was there by then has been seen for long enough
  std::deque<double> Starts;        ///< of the frames since then, in real time
  std::uint64_t LastChange = 0;     ///< the frame in which the screen changed at one blow
  Vec2 ScreenSize;
};
ClassState<State> sight;

}  // namespace

bool FirstSight::IsOver(const Object& object) { return IsOver() && object.ActiveSince() <= sight->LastSeenFrame; }
bool FirstSight::IsOver() { return sight->LastChange <= sight->LastSeenFrame; }
void FirstSight::BeginAnew() { sight->LastChange = Time::Frame(); }

void FirstSight::NextFrame() {
  // In a window of another shape everything lies elsewhere.
  if (std::exchange(sight->ScreenSize, View::ScreenSize()) != View::ScreenSize() && Time::Frame() > 1) BeginAnew();

  constexpr double rounding = 1e-6;
  std::deque<double>& starts = sight->Starts;
  starts.push_back(Time::RealNow());
  // The picture of the first frame is seen from the second on, and a press may be as old as the last but one.
  while (starts.size() > 2 && starts[starts.size() - 2] - starts[1] > Seconds - rounding) {
    sight->LastSeenFrame = Time::Frame() - starts.size() + 1;
    starts.pop_front();
  }
}

}  // namespace quillon
