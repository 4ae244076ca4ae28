#include "engine/draw/StageComponents.h"

#include "engine/draw/FlipBook.h"
#include "engine/draw/ParticleSystem.h"
#include "engine/draw/SkeletonView.h"
#include "engine/scene/ComponentType.h"

namespace quillon {

void RegisterStageComponents() { ComponentType::Register<SkeletonView, ParticleSystem, FlipBook>(); }

}  // namespace quillon
