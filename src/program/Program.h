#pragma once
#include "program/ProgramOptions.h"

namespace quillon {

/// Plays the game as the command line says, and gives back the program's exit status.
int Play(const ProgramOptions& options);

}  // namespace quillon
