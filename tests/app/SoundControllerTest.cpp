/*
 * Checks how scene music changes, falls silent and returns, how ambience plays beside it, and how
 * some effects climb through a row of clips. The fixture sets up three sounds, a silent output,
 * the controller with its two sources and a player's record; after that the tests mostly raise
 * events, let time pass and read the sources. Two kinds of silence are kept apart throughout: the
 * player's own wish, which is saved, and the mute of a scene change, which is not.
 */
#include "app/SoundController.h"
#include "data/Game.h"
#include "data/assets/MainAssetHolder.h"
#include "data/records/UserEntity.h"
#include "program/GameController.h"
#include "support/GameTest.h"

namespace quillon {
namespace {

/// A game with two pieces of scene music, and a player who has switched off nothing.
class SoundControllerTest : public GameTest {
 protected:
  SoundControllerTest() {
    WriteWholeFile(Folder / "sounds.txt", "board.wav 60\nhome.wav 60\nglow.wav 60\n");
    Audio::Open(Folder.Path(), Audio::Output::Silent);
    auto sounds = std::make_shared<SFXConfig>();
    // Board and home take turns on the music source. Glow, the one with true at its end, plays on
    // the second source beside them.
    for (const SfxItem& item : {SfxItem{Sounds::Gameplay, "board", 0.8f, false},
                                {Sounds::Meta, "home", 0.5f, false},
                                {Sounds::ChestAmb, "glow", 0.3f, true}}) {
      sounds->SfxList.push_back(std::make_shared<SfxItem>(item));
    }
    *MainAssetHolder::Current = std::make_shared<MainAssetHolder>(MainAssetHolder{.SfxConfig = sounds});

    Object::Make("MorvelBase").Add<MorvelBase>();
    Object& object = Object::Make("Sound");
    Controller = &object.Add<SoundController>();
    Controller->GameMusicSource = Music = &Object::Make("Music", &object).Add<AudioSource>();
    Controller->SecondaryMusicSource = Ambience = &Object::Make("Ambience", &object).Add<AudioSource>();
    Music->Loop = Ambience->Loop = true;

    GameController& game = Object::Make("GameController").Add<GameController>();
    game.UserEntity = Player = std::make_shared<UserEntity>();
    // Raised last, when the sounds, both sources and the player's record are in place for whatever
    // the controller reads on this event.
    EventBus<CommonEvents::EntitiesLoaded>::Raise({});
  }

  void Ask(Sounds sound) { EventBus<SoundEvents::Play>::Raise({.Sound = sound}); }
  /// What plays now, and how loud.
  void ExpectMusic(std::string_view clip, float volume) {
    // A source that has stopped counts as an empty name, whatever clip it still holds.
    EXPECT_EQ(Music->IsPlaying() ? Music->Clip.Name() : "", clip);
    EXPECT_NEAR(Music->Volume, volume, 0.01f);
  }

  SoundController* Controller;
  AudioSource *Music, *Ambience;
  std::shared_ptr<UserEntity> Player;
};

TEST_F(SoundControllerTest, FadesFromOneSceneMusicToTheOther) {
  Ask(Sounds::Gameplay);
  Play(2.1);
  ExpectMusic("board", 0.8f);
  Ask(Sounds::Meta);
  // The old music stops at once, with its volume still at 0.8. About a second later home has
  // started near zero, and another second brings it to its own 0.5.
  ExpectMusic("", 0.8f);
  Play(1.04);
  ExpectMusic("home", 0);
  Play(1.04);
  ExpectMusic("home", 0.5f);

  Ask(Sounds::ChestAmb);
  EXPECT_TRUE(Ambience->IsPlaying());
  ExpectMusic("home", 0.5f);
  EventBus<SoundEvents::Stop>::Raise({.StopSecondaryMusic = true});
  EXPECT_FALSE(Ambience->IsPlaying());
}

TEST_F(SoundControllerTest, AnotherDeviceGetsTheMusicButNoAmbienceThatHadEnded) {
  Ask(Sounds::Gameplay);
  Ask(Sounds::ChestAmb);
  Play(2.1);
  EventBus<SoundEvents::Stop>::Raise({.StopSecondaryMusic = true});
  // After a change of device the music has to be playing at its volume, while the ambience that
  // was stopped just before must stay silent.
  Audio::DeviceChanged();
  ExpectMusic("board", 0.8f);
  EXPECT_FALSE(Ambience->IsPlaying());
}

TEST_F(SoundControllerTest, StaysWithMusicThatIsAskedForAgainWhileItFades) {
  Ask(Sounds::Gameplay);
  Play(2.1);
  Ask(Sounds::Meta);
  // Half a second is too early for home to be heard. The three seconds afterwards outlast a
  // complete change, so a leftover step towards home would show.
  Play(0.5);
  Ask(Sounds::Gameplay);
  Play(3);
  ExpectMusic("board", 0.8f);
}

TEST_F(SoundControllerTest, TellsThePlayersWishFromTheSilenceOfASceneChange) {
  // With true it is the silence of a scene change, which leaves the saved setting alone; with
  // false it is the player's own switch, which ends up in SettingsEntity.
  auto toggle = [](bool isTransition) {
    EventBus<SoundEvents::MusicSettings>::Raise({.SkipSave = isTransition, .WaitForScene = SceneName::SplashScene});
  };
  toggle(true);
  EXPECT_TRUE(Music->Mute && *SoundController::TransitionMuted);
  Ask(Sounds::Gameplay);
  Play(2.1);
  // Music that is asked for during the silence does not start, and the source's volume stays at 1
  // rather than moving to board's 0.8.
  ExpectMusic("", 1);
  toggle(true);
  EXPECT_FALSE(Music->Mute || *SoundController::TransitionMuted);

  toggle(false);
  EXPECT_TRUE(Music->Mute && Player->SettingsEntity.IsMusicMuted);
  toggle(true);
  EXPECT_TRUE(Music->Mute && !*SoundController::TransitionMuted) << "the player's wish holds";
  toggle(false);
  EXPECT_FALSE(Music->Mute || Player->SettingsEntity.IsMusicMuted);
  // Nobody asks for board again: the request made during the silence still counts when the mute is
  // gone.
  Play(2.1);
  ExpectMusic("board", 0.8f);
}

TEST_F(SoundControllerTest, SomeSoundsRiseWhileTheyFollowEachOther) {
  const SfxItem match{.Clip = "board", .Rising = {"home", "glow"}};
  std::string heard;
  // The first call gives the clip itself, and calls a second apart go through Rising and begin it
  // again: home, glow, home, glow. A pause of seven seconds ends the row, and board returns.
  for (double pause : {0.0, 1.0, 1.0, 1.0, 1.0, 7.0}) {
    Play(pause);
    heard += std::string(Controller->NextClipOf(match).Name()) + " ";
  }
  EXPECT_EQ(heard, "board home glow home glow board ");
}

TEST_F(SoundControllerTest, SilencesTheMusicOnceTheAwaitedSceneIsInFront) {
  MorvelScene& scene = Object::Make("Scene").Add<MorvelScene>();
  scene.Index = SceneName::GameplayScene;
  Object::Make("Shell").Add<MorvelBase>();  // finds the scene
  EventBus<CommonEvents::OpenSplashScreen>::Raise({});
  // The gameplay scene stays in front here, so neither request may mute anything yet. The second
  // one, for the meta scene, is the one that comes true below.
  for (SceneName awaited : {SceneName::OpeningScene, SceneName::MetaScene}) {
    EventBus<SoundEvents::MusicSettings>::Raise({.SkipSave = true, .WaitForScene = awaited});
    Frame();
    EXPECT_FALSE(*SoundController::TransitionMuted);
  }
  scene.Index = SceneName::MetaScene;
  Frame();
  EXPECT_TRUE(*SoundController::TransitionMuted);
  // The scene is still in front, and since the event toggles, acting on it twice would lift the
  // mute again.
  Frame();
  EXPECT_TRUE(*SoundController::TransitionMuted) << "once";
}

}  // namespace
}  // namespace quillon
