/*
 * Each call makes a new path from QUILLON_ASSETS or QUILLON_BUILT.
 */
#include "engine/system/Folders.h"

namespace quillon {

std::filesystem::path Folders::Assets() { return QUILLON_ASSETS; }
std::filesystem::path Folders::Built() { return QUILLON_BUILT; }

}  // namespace quillon
