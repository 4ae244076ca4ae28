#include <SDL2/SDL.h>
#include <gtest/gtest.h>

#include <chrono>
#include <fstream>
#include <random>
#include <thread>

#include "engine/core/Log.h"
#include "engine/system/Audio.h"

namespace quillon {
namespace {

/// A sound folder with a clip of half a second and one of ten.
class AudioTest : public testing::Test {
 protected:
  AudioTest() {
    std::filesystem::create_directories(folder_);
    std::ofstream(folder_ / "sounds.txt") << "tap.wav 0.5\nmusic.ogg 10\n";
  }
  ~AudioTest() override { std::filesystem::remove_all(folder_); }

  /// Lets frames pass until something is so, for at most ten seconds.
  template <class Condition>
  static bool Await(Audio& audio, Condition condition) {
    for (int frame = 0; frame < 10000 && !condition(); ++frame) {
      audio.Update(0.001);
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    return condition();
  }

  std::filesystem::path folder_ =
      std::filesystem::path(testing::TempDir()) / ("audio" + std::to_string(std::random_device()()));
};

TEST_F(AudioTest, ASourcePlaysForAsLongAsItsClip) {
  Audio audio(folder_, Audio::Output::Silent);
  std::shared_ptr<SoundSource> source = audio.NewSource();
  source->Clip = "tap";
  source->Play();
  audio.Update(0.4);
  EXPECT_TRUE(source->IsPlaying());

  source->Pause();
  audio.Update(5);
  EXPECT_FALSE(source->IsPlaying());
  source->Play();  // goes on: a tenth of a second is left
  audio.Update(0.05);
  EXPECT_TRUE(source->IsPlaying());
  audio.Update(0.05);
  EXPECT_FALSE(source->IsPlaying());

  source->Play();  // starts again
  audio.Update(0.4);
  source->Pause();
  source->Clip = "music";
  source->Play();  // another clip starts at its beginning
  audio.Update(9.9);
  EXPECT_TRUE(source->IsPlaying());

  source->Loop = true;
  source->Play();
  audio.Update(1000);
  EXPECT_TRUE(source->IsPlaying());
  source->Stop();
  EXPECT_FALSE(source->IsPlaying());
}

TEST_F(AudioTest, AMissingClipIsSilenceWithOneMessage) {
  LogCapture log;
  Audio audio(folder_, Audio::Output::Silent);
  std::shared_ptr<SoundSource> source = audio.NewSource();
  source->Clip = "trumpet";
  source->Loop = true;
  source->Play();
  audio.Update(0.01);
  audio.PlayOnce("trumpet");
  EXPECT_FALSE(source->IsPlaying());
  EXPECT_EQ(log.Warnings(), std::vector<std::string>{"There is no sound 'trumpet'"});
}

TEST_F(AudioTest, ADamagedListOrClipIsNamedAndTheRestGoesOn) {
  SDL_setenv("SDL_AUDIODRIVER", "dummy", 1);
  std::ofstream(folder_ / "sounds.txt") << "tap.wav 0.5\nbell.wav long\nmusic.ogg 10\n";
  std::ofstream(folder_ / "tap.wav") << "RIFF of another kind";
  LogCapture log;
  Audio audio(folder_, Audio::Output::Device);
  ASSERT_EQ(log.Warnings().size(), 1u);
  EXPECT_NE(log.Warnings()[0].find("sounds.txt:2:"), std::string::npos);
  EXPECT_EQ(audio.Length("music"), 10);

  ASSERT_TRUE(Await(audio, [&] { return log.Warnings().size() == 2; }));
  EXPECT_NE(log.Warnings()[1].find("tap.wav"), std::string::npos);
}

TEST_F(AudioTest, TellsWhenAnotherDeviceTakesOver) {
  SDL_setenv("SDL_AUDIODRIVER", "dummy", 1);
  LogCapture log;  // the clips of this folder are only names
  Audio audio(folder_, Audio::Output::Device);
  int changes = 0;
  audio.DeviceChanged = [&] { ++changes; };
  ASSERT_TRUE(Await(audio, [&] { return log.Warnings().size() == 1; }));  // the device is open and has read
  EXPECT_EQ(changes, 0);

  SDL_Event headphones{};
  headphones.type = SDL_AUDIODEVICEADDED;
  SDL_PushEvent(&headphones);
  audio.Update(0.01);
  audio.Update(0.01);
  EXPECT_EQ(changes, 1);
}

}  // namespace
}  // namespace quillon
