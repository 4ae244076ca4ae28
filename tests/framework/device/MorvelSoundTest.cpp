/*
 * Tests music playback on numbered channels with a silent audio output, and the log lines that a
 * tracking request leaves behind. The sound fixture writes its sound list before it opens Audio on
 * that folder, and closes Audio again at the end. Requests and destroyed objects need a Frame
 * before their effect can be checked.
 */
#include "engine/core/Log.h"
#include "engine/scene/Object.h"
#include "framework/device/AppTrackingTransparency.h"
#include "framework/device/MorvelSound.h"
#include "support/GameTest.h"

namespace quillon {
namespace {

class MorvelSoundTest : public GameTest {
 protected:
  MorvelSoundTest() {
    WriteWholeFile(Folder / "sounds.txt", "music.ogg 10\n");
    Audio::Open(Folder.Path(), Audio::Output::Silent);
  }
  ~MorvelSoundTest() override { Audio::Close(); }
};

TEST_F(MorvelSoundTest, PlaysMusicOnItsChannelsWhileItMay) {
  const SoundItem music{.AudioClip = "music"};
  auto& sound = Object::Make("Sound").Add<MorvelSound>();
  // Puts a new source on channel 1 at every call, so StopMusic below acts on the source of the
  // latest call.
  auto initialize = [&](int sources, bool isMusicOn) -> AudioSource& {
    sound.Initialize(sources, /*sfxEnabled=*/true, isMusicOn);
    auto& source = Object::Make("Channel").Add<AudioSource>();
    source.Clip = music.AudioClip;
    sound.AudioChannels[1] = source;
    sound.PlayMusic(1, music);
    return source;
  };
  EXPECT_FALSE(initialize(0, true).IsPlaying());
  EXPECT_FALSE(initialize(1, false).IsPlaying());
  AudioSource& source = initialize(1, true);
  // Neither call may stop the music: channel 2 never got a source, and the empty item names
  // another clip than the one playing.
  EXPECT_FALSE(sound.StopMusic(2, music));
  EXPECT_FALSE(sound.StopMusic(1, {}));
  EXPECT_TRUE(source.IsPlaying());
  EXPECT_TRUE(sound.StopMusic(1, music));
  EXPECT_FALSE(source.IsPlaying());

  sound.PlayMusic(1, music);
  // The source sits on an object of its own, so it falls silent because the MorvelSound goes and
  // not because it is destroyed itself.
  sound.Owner().Destroy();
  Frame();
  EXPECT_FALSE(source.IsPlaying());
}

class TrackingTest : public GameTest {};

TEST_F(TrackingTest, NoDeviceOfOursTellsWhoThePlayerIs) {
  LogCapture log;
  const Task<> request = AppTrackingTransparency::RequestTrackingAuthorization();
  EXPECT_FALSE(request.IsDone());
  Frame();
  EXPECT_TRUE(request.IsDone());
  auto& advertising = Object::Make("Ads").Add<MorvelAdvertising>();
  advertising.OnAuthorizationRequestDone(AppTrackingTransparency::TrackingAuthorizationStatus());
  advertising.OnAuthorizationRequestDone(AppTrackingTransparency::AuthorizationStatus::AUTHORIZED);
  const std::string unsupported = "Platform 'android' not supported";
  // An ADID line follows AUTHORIZED but not NOT_DETERMINED, and the id in it is blank.
  EXPECT_EQ(log.Lines(LogLevel::Info),
            (std::vector<std::string>{unsupported, "AuthorizationStatus: NOT_DETERMINED",
                                      "AuthorizationStatus: AUTHORIZED", unsupported, "ADID: "}));
}

}  // namespace
}  // namespace quillon
