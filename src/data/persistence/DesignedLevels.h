#pragma once
#include <cstdint>
#include <memory>
#include <string>

#include "data/levels/LevelCreateBundleData.h"

namespace quillon {

/// What tells a bundle's file from the others: "3", or "3_B" for another group of players than A. An empty group is the
/// player's own.
std::string NameOfBundle(std::int32_t number, const std::string& group);

/// A bundle that was saved in the level editor; none if there is none. Throws for one that can't be read or played.
std::shared_ptr<LevelCreateBundleData> ReadDesignedBundle(std::int32_t number, const std::string& group);

/// Whether a designer has saved a level of that number. For the level editor.
bool HasDesign(std::int32_t level);
/// Copies its bundle aside, unless the designer has begun from what is saved there: the two then have the same time
/// stamp. Answers the copy's name; empty if nothing had to be kept.
std::string KeepDesign(std::int32_t level, const std::string& group, std::int64_t begunFrom);

}  // namespace quillon
