/*
 * Turns a recipe file into the list of sounds that Render can play. Reader goes through the lines
 * once, from top to bottom, so voices and phrases must stand before the lines that use them. The
 * words before a colon say what a line is and set its values, those behind it are notes. Layers go
 * to the voice opened last, and lines of notes to the sound opened last. Whatever can't be
 * understood throws, and Read puts the path and the line number in front of the message.
 */
#include "Recipe.h"

#include <charconv>
#include <cmath>
#include <fstream>
#include <map>
#include <sstream>
#include <stdexcept>
#include <string_view>

namespace quillon {
namespace {

using Words = std::vector<std::string>;

const std::map<std::string_view, Layer::Kind> LayerKinds = {
    {"sine", Layer::Kind::Sine}, {"pluck", Layer::Kind::Pluck}, {"noise", Layer::Kind::Noise}};

// Pointers to members let AddLayer write to a field by its name; another value needs only an entry
// here.
const std::map<std::string_view, float Layer::*> LayerValues = {
    {"ratio", &Layer::Ratio}, {"level", &Layer::Level}, {"attack", &Layer::Attack},
    {"decay", &Layer::Decay}, {"held", &Layer::Held},   {"bend", &Layer::Bend},
    {"glide", &Layer::Glide}, {"low", &Layer::Low},     {"high", &Layer::High}};

constexpr float LongestSeconds = 120;

// The whole word must be a number: "1.5x" fails because the reading stops before its end. "inf"
// and "nan" can be parsed, so they are refused separately.
float ReadNumber(const std::string& word) {
  float value = 0;
  auto [end, error] = std::from_chars(word.data(), word.data() + word.size(), value);
  if (error != std::errc() || end != word.data() + word.size() || !std::isfinite(value))
    throw std::runtime_error("'" + word + "' is no number");
  return value;
}

/// "A4" is 440 hertz; "Bb3" and "F#5" are notes as well; "x" is a beat of something that has no pitch.
float ReadPitch(std::string_view word) {
  if (word == "x") return 440;
  static constexpr int Semitones[] = {9, 11, 0, 2, 4, 5, 7};  // from A to G, counted from C
  std::string_view rest = word;
  if (rest.size() >= 2 && rest[0] >= 'A' && rest[0] <= 'G') {
    int semitone = Semitones[rest[0] - 'A'];
    rest.remove_prefix(1);
    // One character is surely left here, since at least two were asked for above.
    if (rest[0] == 'b' || rest[0] == '#') {
      semitone += rest[0] == '#' ? 1 : -1;
      rest.remove_prefix(1);
    }
    // Counts semitones from A4. "Bb3" is 11 for B, 10 with the flat, and 10 - 9 + 12 * (3 - 4) =
    // -11, which gives about 233 hertz.
    if (rest.size() == 1 && rest[0] >= '0' && rest[0] <= '8')
      return 440 * std::exp2(float(semitone - 9 + 12 * (rest[0] - '4')) / 12);
  }
  throw std::runtime_error("'" + std::string(word) + "' is neither a note nor a phrase");
}

/// Walks through a recipe file line by line, and keeps what later lines refer to.
class Reader {
 public:
  std::vector<Sound> Read(const std::filesystem::path& path) {
    std::ifstream file(path);
    if (!file) throw std::runtime_error(path.string() + ": cannot be read");
    std::string line;
    for (int number = 1; std::getline(file, line); ++number) {
      try {
        // A '#' starts a comment only with a space behind it, so "F#5" stays whole. The added
        // space lets a '#' at the end of the line count too.
        if (auto comment = (line + ' ').find("# "); comment != std::string::npos) line.resize(comment);
        ReadLine(line);
      } catch (const std::runtime_error& error) {
        throw std::runtime_error(path.string() + ":" + std::to_string(number) + ": " + error.what());
      }
    }
    return std::move(sounds_);
  }

 private:
  void ReadLine(const std::string& line) {
    // Without a colon, find gives npos and substr takes the whole line as words.
    auto colon = line.find(':');
    Words words = Split(line.substr(0, colon));
    Words notes = colon == std::string::npos ? Words() : Split(line.substr(colon + 1));
    if (words.empty()) return;

    const std::string& first = words[0];
    if (first == "voice" || first == "phrase" || first == "sound" || first == "loop") {
      if (words.size() < 2) throw std::runtime_error("a " + first + " needs a name");
      // A name used before opens the same voice again, and new layers join those it has.
      if (first == "voice")
        voice_ = &voices_[words[1]];
      else if (first == "phrase")
        phrases_[words[1]] = Unfold(notes);
      else
        StartSound(words);
    } else if (auto kind = LayerKinds.find(first); kind != LayerKinds.end()) {
      // Kinds of layers are looked up before voices, so a voice called "sine" could be filled but
      // not played.
      AddLayer(kind->second, words);
    } else if (auto voice = voices_.find(first); voice != voices_.end()) {
      AddNotes(voice->second, words, Unfold(notes));
    } else {
      throw std::runtime_error("nothing is called '" + first + "'");
    }
  }

  void AddLayer(Layer::Kind kind, const Words& words) {
    if (!voice_) throw std::runtime_error("a layer stands outside a voice");
    Layer layer;
    layer.Source = kind;
    ReadValues(words, 1, [&](const std::string& name) -> float* {
      auto value = LayerValues.find(name);
      return value == LayerValues.end() ? nullptr : &(layer.*value->second);
    });
    // Synth divides by decay and glide, so they can't be zero; an attack of zero is allowed.
    if (layer.Attack < 0 || layer.Decay <= 0 || layer.Glide <= 0 || layer.Attack + layer.Decay > LongestSeconds)
      throw std::runtime_error("attack, decay and glide are seconds, up to two minutes");
    voice_->push_back(layer);
  }

  void StartSound(const Words& words) {
    Sound& sound = sounds_.emplace_back();
    sound.Name = words[1];
    // Each sound starts with this step again, so that the step of the one before doesn't carry
    // over.
    step_ = 0.1f;
    float steps = 0;
    ReadValues(words, 2, [&](const std::string& name) -> float* {
      if (name == "room") return &sound.Room;
      if (name == "loudness") return &sound.Loudness;
      if (name == "step") return &step_;
      if (name == "steps" && words[0] == "loop") return &steps;
      return nullptr;
    });
    // Worked out after all values are read, so their order doesn't matter: 32 steps of 0.25 make 8
    // seconds. A plain sound can't set steps and stays at 0, which means that it is heard once.
    sound.LoopSeconds = steps * step_;
    if (words[0] == "loop" && !(sound.LoopSeconds > 0 && sound.LoopSeconds <= LongestSeconds))
      throw std::runtime_error("a loop lasts up to two minutes: give it 'steps' and 'step'");
  }

  void AddNotes(const Voice& voice, const Words& words, const Words& notes) {
    if (sounds_.empty()) throw std::runtime_error("notes stand outside a sound");
    Sound& sound = sounds_.back();
    Line& line = sound.Lines.emplace_back();
    // A copy: layers added to the voice later don't reach this line.
    line.Instrument = voice;
    float at = 0, step = step_;
    ReadValues(words, 1, [&](const std::string& name) -> float* {
      if (name == "level") return &line.Level;
      if (name == "pan") return &line.Pan;
      if (name == "step") return &step;
      if (name == "at") return &at;
      return nullptr;
    });

    // Must come before the division below, which needs a line longer than zero.
    if (notes.empty() || step <= 0 || at < 0) throw std::runtime_error("a line needs notes, and time for them");

    // A line shorter than its loop is played again and again.
    float lineSeconds = step * float(notes.size());
    // In a loop of 8 seconds, 16 notes of 0.25 last 4 seconds and are played in 2 rounds. A line
    // of 3 seconds is rounded to 3 rounds, which make 9, and is refused; the millisecond only
    // forgives rounding.
    int rounds = sound.LoopSeconds > 0 ? int(std::lround(sound.LoopSeconds / lineSeconds)) : 1;
    if (sound.LoopSeconds > 0 && std::abs(lineSeconds * float(rounds) - sound.LoopSeconds) > 0.001f)
      throw std::runtime_error("a line of " + std::to_string(notes.size()) + " steps does not fill the loop");
    // In a loop, "at" may push notes past the end; Play carries them round to the start.
    for (int round = 0; round < rounds; ++round) PlaceNotes(line, notes, at + lineSeconds * float(round), step);
    if (line.Notes.empty()) throw std::runtime_error("a line without notes");
    // Notes are placed in order of time, so the last one starts latest.
    if (line.Notes.back().Start > LongestSeconds) throw std::runtime_error("a sound lasts up to two minutes");
  }

  // Each word takes one step: "." is a rest, "-" lengthens the chord before it, and '+' joins
  // pitches. With a step of 0.5, "C4+E4 -" gives two notes that both start at 0 and last 1 second.
  // A "-" at the head of a round lengthens nothing, as chordStart then lies behind all notes.
  static void PlaceNotes(Line& line, const Words& notes, float start, float step) {
    std::size_t chordStart = line.Notes.size();
    for (const std::string& word : notes) {
      if (word == "-") {
        for (std::size_t i = chordStart; i < line.Notes.size(); ++i) line.Notes[i].Length += step;
      } else if (word != ".") {
        chordStart = line.Notes.size();
        std::istringstream chord(word);
        for (std::string pitch; std::getline(chord, pitch, '+');) {
          // The mark belongs to one pitch: in "C4+E4'" only E4 has half the level.
          bool soft = pitch.ends_with('\'');
          if (soft) pitch.pop_back();
          line.Notes.push_back({start, step, ReadPitch(pitch), soft ? 0.5f : 1.f});
        }
      }
      start += step;
    }
  }

  // Reads pairs of name and number. The caller's find says where a number goes, or gives null for
  // a name that isn't allowed there; of a repeated name the last number stays.
  template <class Find>
  static void ReadValues(const Words& words, std::size_t first, Find find) {
    for (std::size_t i = first; i < words.size(); i += 2) {
      float* value = find(words[i]);
      if (!value) throw std::runtime_error("'" + words[i] + "' has no meaning here");
      if (i + 1 == words.size()) throw std::runtime_error("'" + words[i] + "' needs a number");
      *value = ReadNumber(words[i + 1]);
    }
  }

  static Words Split(const std::string& text) {
    std::istringstream stream(text);
    Words words;
    // Bars are there for the eye and count only when they stand alone; "|A4" would be kept as a
    // word.
    for (std::string word; stream >> word;)
      if (word != "|") words.push_back(word);
    return words;
  }

  /// Puts the notes of phrases in place of their names.
  Words Unfold(const Words& notes) const {
    // One pass is enough, because a phrase is unfolded when it is defined. It therefore keeps the
    // notes its parts had then, even if one of them is defined anew later.
    Words unfolded;
    for (const std::string& word : notes) {
      auto phrase = phrases_.find(word);
      if (phrase == phrases_.end())
        unfolded.push_back(word);
      else
        unfolded.insert(unfolded.end(), phrase->second.begin(), phrase->second.end());
    }
    return unfolded;
  }

  std::map<std::string, Voice> voices_;
  std::map<std::string, Words> phrases_;
  std::vector<Sound> sounds_;
  // Points into voices_; a std::map doesn't move its entries when others are added, so it stays
  // valid.
  Voice* voice_ = nullptr;
  float step_ = 0.1f;
};

}  // namespace

// Each file gets a new Reader, so voices and phrases don't reach from one file into another.
std::vector<Sound> ReadRecipes(const std::filesystem::path& path) { return Reader().Read(path); }

}  // namespace quillon
