#pragma once
#include <filesystem>
#include <string>
#include <vector>

namespace quillon {

/// One layer of a voice: something that sounds, and how loudly over time.
struct Layer {
  enum class Kind { Sine, Pluck, Noise };

  Kind Source = Kind::Sine;
  float Ratio = 1;  ///< pitch against that of the note
  float Level = 1;
  float Attack = 0.002f;  ///< seconds until it is at its loudest
  float Decay = 0.5f;     ///< seconds in which it fades to a thousandth; high notes fade sooner
  float Held = 0;         ///< 1: it fades only when the note is over
  float Bend = 0;         ///< semitones by which it starts beside its pitch
  float Glide = 0.05f;    ///< seconds until the bend is gone
  float Low = 200;        ///< noise: the band that is left of it, in hertz
  float High = 3000;
};

using Voice = std::vector<Layer>;

struct Note {
  float Start = 0;  ///< seconds
  float Length = 0;
  float Frequency = 0;
  float Level = 1;
};

/// The notes that one voice plays in a sound.
struct Line {
  Voice Instrument;
  float Level = 1;
  float Pan = 0;  ///< -1 is left, 1 is right; heard in loops only
  std::vector<Note> Notes;
};

/// One sound of the game.
struct Sound {
  std::string Name;
  float LoopSeconds = 0;  ///< 0: it is heard once and ends when it has faded
  float Room = 0.12f;     ///< how much of it comes back from the walls
  float Loudness = 0;     ///< decibels above what all sounds have
  std::vector<Line> Lines;
};

/// Reads all sounds of one recipe file; the file itself explains how it is written. Throws with file and line.
std::vector<Sound> ReadRecipes(const std::filesystem::path& path);

}  // namespace quillon
