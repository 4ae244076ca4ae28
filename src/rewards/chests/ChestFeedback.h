#pragma once
#include <functional>

#include "engine/core/Task.h"
#include "engine/draw/animation/SkeletonTrack.h"

// What is heard and felt of a chest, on whichever screen it stands.
namespace quillon {

/// A chest that waits hops shortly before its animation at rest ends, unless it was opened by then.
Task<> PlayChestHop(SkeletonTrack idle, std::function<bool()> isWaiting);
void PlayChestOpening();

// The music that lies under its screen.
void StartChestMusic();
void StopChestMusic();

}  // namespace quillon
