#pragma once
#include <functional>
#include <string>

#include "engine/core/ClassState.h"

namespace quillon {

class Game;
class MakersServers;
struct ProgramOptions;
struct RunSurroundings;

// The one way to start the game. The program, the tests and the measures all take it:
//
//     const RunSurroundings surroundings = Surround(options);
//     MakersServers servers(surroundings);
//     Run run(surroundings);
//     StartGame(servers);

/// What a run with these options is given. Without a window, its clock is driven by hand.
RunSurroundings Surround(const ProgramOptions& options);

/// Throws, naming the file, when something is missing or damaged that the game can't start without.
void RequireEssentials(const RunSurroundings& surroundings);

/// Brings the current run to life. It opens on the game itself, unless another scene is named; throws if there is no
/// such scene.
void StartGame(MakersServers& servers, std::string scene = {});

/// The player can begin: at home, or on the board that a new player is led to.
bool IsPlayable();

/// For those who want to begin in the middle of the game. Called in each start, when the records are loaded and the
/// configuration has come, before anything is shown of them.
inline ClassState<std::function<void(Game&)>> ArrangeRecords;

}  // namespace quillon
