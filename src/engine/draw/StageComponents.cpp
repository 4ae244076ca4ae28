/*
 * Registers three animated components with ComponentType; this has to happen before a layout names
 * one of them.
 */
#include "engine/draw/StageComponents.h"

#include "engine/draw/animation/FlipBook.h"
#include "engine/draw/animation/ParticleSystem.h"
#include "engine/draw/animation/SkeletonView.h"
#include "engine/scene/ComponentType.h"

namespace quillon {

void RegisterStageComponents() { ComponentType::Register<SkeletonView, ParticleSystem, FlipBook>(); }

}  // namespace quillon
