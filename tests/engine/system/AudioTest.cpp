/*
 * Drives sounds through the static Audio interface, whose time comes from the seconds handed to
 * Audio::Update and not from a clock. With silent output the tests advance by exact fractions of a
 * second and compare whether a source plays with the length of its clip. With device output they
 * use SDL's dummy driver and let frames pass until a warning, a callback or SDL's own state shows
 * the result. Audio is shared by all tests, so the fixture closes it after each and gives each a
 * folder of its own.
 */
#include <SDL2/SDL.h>
#include <gtest/gtest.h>

#include <chrono>
#include <fstream>
#include <random>
#include <thread>

#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/scene/Object.h"
#include "engine/scene/World.h"
#include "engine/system/audio/Audio.h"
#include "engine/system/audio/AudioSource.h"

namespace quillon {
namespace {

/// A sound folder with a clip of half a second and one of ten.
class AudioTest : public testing::Test {
 protected:
  AudioTest() {
    std::filesystem::create_directories(folder_);
    // The second line gives no number as its length, which costs one warning whenever the folder
    // is opened. Tests that count warnings find it first.
    std::ofstream(folder_ / "sounds.txt") << "tap.wav 0.5\nbell.wav long\nmusic.ogg 10\n";
  }
  ~AudioTest() override {
    // Closed first, so that the folder isn't removed while Audio is still open on it.
    Audio::Close();
    std::filesystem::remove_all(folder_);
  }

  /// Plays on a sound card that does not exist.
  void OpenDevice() {
    // The 1 replaces a driver that the environment names already. SDL looks at the variable when
    // its audio starts, so it is set before Open.
    SDL_setenv("SDL_AUDIODRIVER", "dummy", 1);
    Audio::Open(folder_, Audio::Output::Device);
  }

  /// Lets frames pass until something is so, for at most ten seconds.
  template <class Condition>
  static bool Await(Condition condition) {
    for (int frame = 0; frame < 10000 && !condition(); ++frame) {
      Audio::Update(0.001);
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    // Asked once more, since the loop may also have ended by its count.
    return condition();
  }

  std::filesystem::path folder_ =
      std::filesystem::path(testing::TempDir()) / ("audio" + std::to_string(std::random_device()()));
  LogCapture log_;
};

TEST_F(AudioTest, ASourcePlaysForAsLongAsItsClip) {
  Audio::Open(folder_, Audio::Output::Silent);
  SoundSource source;
  source.Clip = "tap";
  source.Play();
  Audio::Update(0.4);
  EXPECT_TRUE(source.IsPlaying());

  source.Pause();
  Audio::Update(5);
  EXPECT_FALSE(source.IsPlaying());
  source.Play();  // goes on: a tenth of a second is left
  Audio::Update(0.05);
  EXPECT_TRUE(source.IsPlaying());
  // Played are now 0.4 + 0.05 + 0.06 = 0.51 seconds, just past the clip's 0.5. The 5 seconds of
  // the pause don't count.
  Audio::Update(0.06);
  EXPECT_FALSE(source.IsPlaying());

  source.Play();  // starts again
  Audio::Update(0.4);
  source.Pause();
  source.Clip = "music";
  source.Play();  // another clip starts at its beginning
  // Had the 0.4 seconds of the other clip been kept as the place, this one would have ended after
  // 9.6.
  Audio::Update(9.9);
  EXPECT_TRUE(source.IsPlaying());

  source.Loop = true;
  source.Play();
  Audio::Update(1000);
  EXPECT_TRUE(source.IsPlaying());
  source.Stop();
  EXPECT_FALSE(source.IsPlaying());
}

TEST_F(AudioTest, AMissingClipIsSilenceWithOneMessage) {
  Audio::Open(folder_, Audio::Output::Silent);
  SoundSource source;
  source.Clip = "trumpet";
  source.Loop = true;
  source.Play();
  Audio::Update(0.01);
  Audio::PlayOnce("trumpet");
  EXPECT_FALSE(source.IsPlaying());

  ASSERT_EQ(log_.Warnings().size(), 2u);
  EXPECT_NE(log_.Warnings()[0].find("sounds.txt:2:"), std::string::npos);  // the line that names no length
  EXPECT_EQ(log_.Warnings()[1], "There is no sound \"trumpet\"");
}

TEST_F(AudioTest, ADamagedClipIsNamed) {
  std::ofstream(folder_ / "tap.wav") << "RIFF of another kind";
  OpenDevice();
  ASSERT_TRUE(Await([&] { return log_.Warnings().size() == 2; }));
  EXPECT_NE(log_.Warnings()[1].find("tap.wav"), std::string::npos);
}

TEST_F(AudioTest, TellsWhenAnotherDeviceTakesOver) {
  OpenDevice();
  int changes = 0;
  Audio::DeviceChanged = [&] { ++changes; };
  ASSERT_TRUE(Await([&] { return log_.Warnings().size() == 2; }));  // it is open, and misses the file of a clip
  EXPECT_EQ(changes, 0);

  SDL_Event headphones{};
  headphones.type = SDL_AUDIODEVICEADDED;
  SDL_PushEvent(&headphones);
  EXPECT_TRUE(Await([&] { return changes == 1; }));
}

TEST_F(AudioTest, LooksForACardAgainAndGivesItBackWhileThereIsNobodyToHear) {
  SDL_setenv("SDL_AUDIODRIVER", "none", 1);  // there is no such driver yet
  Audio::Open(folder_, Audio::Output::Device);
  // The line of information shows that the first try is over. If the driver were changed sooner,
  // that try might already find it.
  ASSERT_TRUE(Await([&] { return !log_.Lines(LogLevel::Info).empty(); }));
  EXPECT_FALSE(SDL_WasInit(SDL_INIT_AUDIO));
  SDL_setenv("SDL_AUDIODRIVER", "dummy", 1);
  auto hasCard = [] { return SDL_WasInit(SDL_INIT_AUDIO) != 0; };
  EXPECT_TRUE(Await(hasCard));
  Audio::Pause();
  EXPECT_TRUE(Await([&] { return !hasCard(); }));
  Audio::Resume();
  EXPECT_TRUE(Await(hasCard));
}

TEST_F(AudioTest, ASourceFallsSilentWithItsObject) {
  Audio::Open(folder_, Audio::Output::Silent);
  Time::Begin(std::make_shared<HandClock>());
  Object& radio = Object::Make("radio");
  auto& source = radio.Add<AudioSource>();
  source.Clip = "music";
  source.PlayOnStart = true;
  // PlayOnStart takes effect here and not in Add.
  World::StartDue();
  EXPECT_TRUE(source.IsPlaying());
  radio.SetActive(false);
  EXPECT_FALSE(source.IsPlaying());
  World::Clear();
}

}  // namespace
}  // namespace quillon
