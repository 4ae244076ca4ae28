#pragma once
#include <cstdint>
#include <memory>
#include <string>

namespace quillon {

class Game;
struct MetaData;
struct MetaEntity;
struct MetaTaskItem;

// What tasks cost and bring, for the player who is playing.

/// For the gallery, which has no home to bring them.
std::shared_ptr<MetaData> SampleEpisodes();

/// How many tasks of the present episode are done, and how many it has.
struct EpisodeProgress {
  std::int32_t Done = 0;
  std::int32_t Total = 0;

  static EpisodeProgress Now();
  /// "3/10"
  std::string Text() const;
};

bool CanPayFor(const MetaTaskItem& task);
/// The last task of an episode changes nothing more: it shows the person to everybody.
bool IsRevealTask(const MetaTaskItem& task);
/// Whether the episode that the player is at is the last one there is.
bool IsLastEpisode();

std::int32_t LikesForTask(const MetaTaskItem& task);
std::int32_t LikesForReveal(std::int32_t level);

/// Grants its likes, takes its stars and notes it as done, each saved. `option` is -1 for a task without a choice.
/// False, and nothing is booked, if it is done already.
bool BuyTask(const MetaTaskItem& task, std::int32_t option);

enum class RevealLikes : bool { Without, With };
/// The same for the task behind the last one that is done, when the chest of the episode opens.
void BuyRevealTask(RevealLikes likes);

/// A remote list that has grown shorter can end in a task that is done already, and then nothing would end the episode.
/// That task, which is the reveal now, is opened again; those behind it are forgotten.
void KeepRevealOpen(const MetaData& episodes, MetaEntity& meta);

/// "Dry off" is called by "key_taskitem_dryoff".
std::string TaskNameKey(const MetaTaskItem& task);
std::string CharacterNameKey(std::int32_t level);

/// How a number counts up within a time, without changing faster than anybody could read.
struct CountingPace {
  std::int32_t PerTick = 1;
  double TickSeconds = 0;

  static CountingPace For(std::int32_t total, double seconds);
};

}  // namespace quillon
