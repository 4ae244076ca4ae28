#pragma once
#include <cstdint>
#include <filesystem>
#include <span>
#include <string>
#include <vector>

namespace quillon {

// What the program can do. Each gives back the status with which it ends, and throws std::runtime_error for what can't
// be done. Levels of a file count from 1.

/// Makes all bundles of the game from the recipe, a folder of the assets.
int MakeBundles(const std::filesystem::path& recipe, const std::filesystem::path& out);
/// Prints everything that is wrong with the levels of these files.
int CheckBundles(std::span<const std::string> files);
/// Prints the levels of a file, or one of them, as a server sends them to the game.
int PackForServer(const std::string& file, int level);
/// Prints how large and how deep the levels of these files are, except for the very first ones. They must be sound.
int PrintDepth(std::span<const std::string> files);
/// Prints how many deals of a level each player wins, or of all levels if it is 0.
int SolveBundle(const std::string& file, int level, int deals, std::uint64_t seed);
/// Answers taps, which come as lines, with what they did.
int ReplayLevel(const std::string& file, int level, std::uint64_t seed);
/// The same, but the game beside this program answers, from its own board.
int ReplayInScene(const std::string& file, int level, std::uint64_t seed);
int PictureLevel(const std::string& file, int level, const std::filesystem::path& picture, std::uint64_t seed);
/// Prints how the levels of the recipe are to play.
int JudgeRecipe(const std::filesystem::path& recipe, const std::vector<int>& levels, int deals);
/// Finds designs for all levels that the recipe lacks, and adds them to it.
int CompleteRecipe(const std::filesystem::path& recipe);

}  // namespace quillon
