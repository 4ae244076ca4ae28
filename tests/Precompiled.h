#pragma once
// What nearly every test includes, compiled once.
#include <gtest/gtest.h>

#include "engine/Precompiled.h"
