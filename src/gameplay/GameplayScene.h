#pragma once
// It has moved to its own room; this name goes once nobody uses it any more.
#include "gameplay/scene/GameplayScene.h"
