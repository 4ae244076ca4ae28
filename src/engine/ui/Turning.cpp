/*
 * Works the angle out from the clock at each call, so skipped frames add no error.
 */
#include "engine/ui/Turning.h"

#include "engine/core/Time.h"
#include "engine/scene/Object.h"

namespace quillon {

void Turning::Animate() { Place().SetLocalRotation({0, 0, float(std::fmod(Time::RealNow() * DegreesPerSecond, 360))}); }

}  // namespace quillon
