#pragma once
#include <filesystem>
#include <functional>
#include <memory>
#include <string_view>

#include "engine/core/types/TypeInfo.h"

namespace quillon {

struct AudioClip;
class ClipRef;
class SoundSource;

/// The sounds of the game, for everybody. They last for the run.
///
///   Audio::PlayOnce("coin", 0.8f);
///
/// Whether something plays is told by the frame's clock alone, so the game runs the same with a sound card, without one
/// and in tests. A clip that is missing or damaged is silence, with one message. `SoundSource` plays music.
class Audio {
 public:
  enum class Output { Device, Silent };

  /// Takes the clips that the list in a folder names. The device is opened later, beside the frames.
  static void Open(const std::filesystem::path& folder, Output output);
  static void Close();

  static void PlayOnce(ClipRef clip, float volume = 1);

  /// Once a frame, with the real seconds since the last.
  static void Update(double seconds);

  /// While the window is hidden nothing is heard, and everything keeps its place.
  static void Pause();
  static void Resume();

  /// Called from `Update` when another device took over, such as headphones. What plays goes on there.
  static std::function<void()> DeviceChanged;

 private:
  friend class ClipRef;
  friend struct TypeTrait<ClipRef>;
  friend class SoundSource;
  struct State;

  static AudioClip* Find(std::string_view name);
  /// The same, with a message at the first time that there is none.
  static AudioClip* Expect(std::string_view name);
  static void ReadList(const std::filesystem::path& folder);
  static void OpenDevice();
  static void LetHear(SoundSource& source);
  static void Silence(SoundSource& source);

  static std::unique_ptr<State> state_;
};

/// A sound, by its name; it may be none. Layouts write the name too.
class ClipRef {
 public:
  ClipRef() = default;
  ClipRef(const char* name) : ClipRef(std::string_view(name)) {}
  ClipRef(std::string_view name);

  double Seconds() const;
  std::string_view Name() const;

  explicit operator bool() const { return clip_ != nullptr; }
  bool operator==(const ClipRef&) const = default;

 private:
  friend class Audio;
  friend struct TypeTrait<ClipRef>;
  AudioClip* clip_ = nullptr;
};

template <>
struct TypeTrait<ClipRef> {
  static bool Read(JsonReader& reader, JsonNode json, ClipRef& value);
  static void Write(JsonWriter& writer, const ClipRef& value);
};

}  // namespace quillon
