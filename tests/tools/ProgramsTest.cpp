// The game and playtest as programs of their own.
#include <gtest/gtest.h>
#include <sys/wait.h>

#include <sstream>

#include "engine/Run.h"
#include "engine/core/json/Json.h"
#include "engine/core/json/JsonValue.h"
#include "engine/system/Files.h"
#include "engine/system/Folders.h"
#include "playtest/Player.h"
#include "program/GameStart.h"
#include "support/TemporaryFolder.h"

namespace quillon {
namespace {

// Each test has a fresh folder, in which its lines run one after the other and find what earlier
// ones left. `out` and `err` hold the output of the latest `Shell` only.
class ProgramsTest : public testing::Test {
 protected:
  /// Runs a line of the shell in a folder of its own, with the programs at hand. Answers its status.
  int Shell(const std::string& line) {
    // The parentheses gather the output of all commands in the line, not just the last. The
    // programs just built come first in the path, ahead of any installed ones.
    const int status = std::system(JoinText("cd '", folder.Path().native(), "' && PATH='", Folders::Built().native(),
                                            "/bin':$PATH && (", line, ") >out 2>err")
                                       .c_str());
    out = ReadWholeFile(folder / "out").value_or("");
    err = ReadWholeFile(folder / "err").value_or("");
    return WEXITSTATUS(status);
  }

  TemporaryFolder folder;
  std::string out, err;
};

TEST_F(ProgramsTest, PlaytestAnswersEachLineWithOne) {
  // Seven lines go in, one of them empty, and each must be answered, even those that make no
  // sense.
  ASSERT_EQ(Shell("printf 'play\\nwin\\nidle\\ntap Nothing\\nfly\\n\\nshot a.png\\n' | playtest --data data"), 0)
      << err;
  std::vector<JsonValue> answers;
  std::string done;
  std::istringstream lines(out);
  for (std::string line; std::getline(lines, line);) {
    answers.push_back(FromJson<JsonValue>(line).value());
    done += answers.back()["ok"].Bool() ? 'y' : 'n';
  }
  // One letter for each line: `play`, `win`, `idle` and `shot` succeed, while the missing button,
  // the unknown word and the empty line are refused.
  ASSERT_EQ(done, "yyynnny") << out;
  EXPECT_EQ(answers[0]["screen"], "level");
  // The `win` before has led on to the next level.
  EXPECT_EQ(answers[2]["level"], 2);
  EXPECT_EQ(answers[3]["why"], "no button ends in Nothing");
  EXPECT_EQ(answers[6]["errors"].Integer() + answers[6]["warnings"].Integer(), 0) << err;
  EXPECT_TRUE(std::filesystem::exists(folder / "a.png"));
}

TEST_F(ProgramsTest, LevelsSaysUnderWhichNameABundleIsSent) {
  // `make` writes the bundles into a folder that `pack` then reads, so the second needs the first.
  ASSERT_EQ(Shell("levels make --out all && levels pack all/LevelBundle2.json 10"), 0) << err;
  EXPECT_EQ(err, "This is a value for ql_level_bundle_2.\n");
  EXPECT_EQ(Shell("levels pack all/VeskCompressedDailyChallengeBundles/ql_daily_challenge_bundle_1.json"), 1);
  EXPECT_NE(err.find("send it as it is, for ql_daily_challenge_bundle_1"), std::string::npos) << err;
}

TEST_F(ProgramsTest, PlaytestShowsTheBoardAndTakesTheTileAtAPlace) {
  const std::string options = "playtest --level 12 --seed 3 ";
  ASSERT_EQ(Shell("printf 'play\nboard\n' | " + options), 0) << err;
  // The first line answers `play`, so the board's answer starts after the first line break.
  const JsonValue before = FromJson<JsonValue>(out.substr(out.find('\n') + 1)).value();
  ASSERT_GT(before["free"].Items().size(), 3u) << out;
  // A covered tile also tells what it lies under.
  EXPECT_NE(before["covered"].Items().at(0).Text().find(" under "), std::string::npos);

  // A free tile reads as its picture, a blank and its place. `place` keeps the blank, so that "at"
  // + place is a whole command.
  const std::string tile(before["free"].Items()[0].Text()), place = tile.substr(tile.find(' '));
  // The same level and seed deal the same board to this second process, so the place is still
  // right. Of the five answers `tail` leaves the last three, which makes the refusal of the
  // incomplete "at 1" the first line of `out`.
  ASSERT_EQ(Shell("printf 'play\nat" + place + "\nat 1\nwait 1\nboard\n' | " + options + "| tail -3"), 0) << err;
  EXPECT_TRUE(out.starts_with("{\"ok\":false")) << out;
  const JsonValue after = FromJson<JsonValue>(out.substr(out.rfind("{\"tray\""))).value();
  // Exactly the tapped tile lies in the tray; the refused command has added nothing.
  EXPECT_EQ(after["tray"], JsonValue::List({tile.substr(0, tile.find(' '))}));
}

TEST_F(ProgramsTest, TheGameChattersForDevelopersOnly) {
  EXPECT_EQ(Shell("quillon --headless --data data --until playable"), 0);
  EXPECT_EQ(err, "");
  // The same program may write to the error stream once the developer setting is on.
  EXPECT_EQ(Shell("quillon --headless --data data --level 60 --until playable --set developer=true"), 0);
  EXPECT_NE(err, "");
}

TEST_F(ProgramsTest, ALinkOpensTheGame) {
  // The quotes keep the shell from reading the `?` of the link as a pattern.
  EXPECT_EQ(Shell("quillon 'quillon://play?env=dev' --headless --data data --until playable --set log=true"), 0);
  EXPECT_NE(err.find("Deeplink url:quillon://play?env=dev"), err.npos) << err;
}

TEST_F(ProgramsTest, WhatCannotStartSaysWhyInOneLine) {
  EXPECT_EQ(Shell("quillon --headless --data data --scene nowhere"), 1);
  EXPECT_EQ(err, "quillon: there is no scene Nowhere.json\n");

  // A folder can't be made below an ordinary file, whoever runs the test, which gives a data
  // folder that surely can't be used.
  EXPECT_EQ(Shell("touch file; quillon --headless --data file/data"), 1) << "he would play for nothing";
  EXPECT_EQ(err,
            "quillon: Your game can't be saved in file/data: Not a directory. Choose another folder with --data.\n");

  // This player holds the data folder from within the test until the test ends. That is why the
  // case after it uses another folder.
  const Player first({.Data = folder / "data"});
  EXPECT_EQ(Shell("quillon --headless --data data"), 1);
  EXPECT_EQ(err,
            "quillon: The game is running already, with the data in data. "
            "Close it first, or choose another folder with --data.\n");

  // A folder in the place of the database can't be opened as one. Other lines may come before the
  // complaint here, so only the end is compared.
  EXPECT_EQ(Shell("mkdir -p other/preferences.db; quillon --headless --data other"), 1) << "not a new game";
  EXPECT_TRUE(
      err.ends_with("\nquillon: Your game is still there, but its file can't be read. other/preferences.db: "
                    "unable to open database file. Does it belong to another user?\n"))
      << err;
}

TEST_F(ProgramsTest, OtherUsersReadNothingOfThePlayer) {
  // Ends in `--data `, so each use just adds the folder.
  const std::string play = "quillon --headless --until playable --data ";
  // As an earlier version has left it. Where the player keeps other things too, those stay as they are.
  ASSERT_EQ(Shell("umask 022; mkdir -p old/outside shared/outside; touch old/outside/social.old.jsonl shared/photo; " +
                  play + "old && " + play + "new/data && " + play + "shared"),
            0)
      << err;
  // `-perm /077` finds whatever grants the group or others anything at all. The list must name
  // only what isn't the game's: the shared folder itself and the photo. `shared/outside` is
  // missing from it, as the game has closed that one.
  EXPECT_EQ(Shell("test -s new/data/outside/analytics.jsonl; find old new shared -perm /077 | sort"), 0);
  EXPECT_EQ(out, "shared\nshared/photo\n");
}

TEST_F(ProgramsTest, WrongSettingsAndAMissingDisplayAreNamedInOneLineToo) {
  // A wrong setting answers 2, unlike the 1 of a game that can't start.
  EXPECT_EQ(Shell("quillon --headless --data data --set developper=true"), 2);
  EXPECT_EQ(err, "quillon: there is no setting developper; assets/settings.json has them all\n");

  // A made-up `zenity` comes first in the path and would write to the error stream, so the exact
  // comparison below also proves that none of its words end up there. The runtime folder is the
  // test's own, where no Wayland socket can be found by default.
  EXPECT_EQ(Shell("printf '#!/bin/sh\\necho There is no desktop >&2' >zenity; chmod +x zenity; chmod 700 .; "
                  "env -u DISPLAY -u WAYLAND_DISPLAY -u SDL_VIDEODRIVER XDG_RUNTIME_DIR=$PWD PATH=$PWD:$PATH "
                  "quillon --data data"),
            1);
  EXPECT_EQ(err, "quillon: There is no display to open a window on. With --headless the game runs without one.\n");
}

TEST_F(ProgramsTest, WhereTheGameCannotBeBuiltTheSetUpSaysWhy) {
  // Each name has the troublesome character at index 1, which is the one the message must quote.
  for (const char* name : {"a#b", "a;b", "a$b", "a[b"}) {
    std::filesystem::create_directories(folder / name / "tools");
    // The scripts are copied because they must run from within the badly named folder. `copy_file`
    // makes no folders, hence the line before.
    for (const char* script : {"play", "tools/setup.sh"})
      std::filesystem::copy_file(Folders::Assets().parent_path() / script, folder / name / script);
    EXPECT_EQ(Shell(JoinText("'./", name, "/play'")), 1);
    EXPECT_TRUE(err.starts_with(JoinText("The build tools can't work in a path with a ", name[1], " in it."))) << err;
  }
}

TEST_F(ProgramsTest, AClosedTerminalEndsTheGameInOrder) {
  // So many frames never end by themselves, so it is the signal that ends the game. The loop waits
  // until the scene is loaded, and `kill -0` leaves with 9 if the game dies before that, instead
  // of waiting for ever. `wait` then demands a good exit status and `grep` the line about the
  // pause.
  EXPECT_EQ(Shell("quillon --headless --data data --frames 2000000000 --set log=true 2>log & "
                  "until grep -q 'Scene Loading time' log; do kill -0 $! || exit 9; sleep 0.01; done; "
                  "kill -HUP $!; wait $! && grep -q 'Quillon paused' log"),
            0);
}

TEST_F(ProgramsTest, TheGameOutlivesItsTerminalWhereThatIsAskedFor) {
  // `nohup` starts the game with SIGHUP ignored, and the game must leave it so. The mask is
  // hexadecimal with signal 1 in its lowest bit, so an odd last digit means ignored. `isDeafToIt`
  // keeps the status of `grep`, where 0 is a match. A plain `kill` still ends the game.
  EXPECT_EQ(Shell("nohup quillon --headless --data data --frames 2000000000 --set log=true 2>log & "
                  "until grep -q 'Scene Loading time' log; do kill -0 $! || exit 9; sleep 0.01; done; "
                  "grep -q 'SigIgn:.*[13579bdf]$' /proc/$!/status; isDeafToIt=$?; "  // the last bit is SIGHUP
                  "kill $!; wait $! && exit $isDeafToIt"),
            0);
}

TEST_F(ProgramsTest, TheGameOutlivesWhoReadsItsLog) {
  // `true` ends without reading, so the game soon writes into a pipe without a reader. The status
  // goes through a file because the pipeline itself answers with that of `true`.
  EXPECT_EQ(Shell("(quillon --headless --data data --until playable --set log=true; echo $? >status) 2>&1 | true; "
                  "exit $(cat status)"),
            0);
}

/// Games on an invisible desktop.
class DesktopTest : public ProgramsTest {
 protected:
  /// The line knows the desktop as `$desktop` and the game as `$!`, and leaves the game's answer in `$status`.
  int ShellWithGame(const char* line, const char* surroundings = "") {
    // Xvfb picks a free display and writes its number to descriptor 3, so tests can run side by
    // side; the loop waits for that number. `surroundings` comes after the exports and before the
    // game, so it can replace them and start servers without changing what `$!` means for the
    // line. `await` leaves with 8 when the game dies first. Whatever the line does, the log must
    // mention the pause, or the status is never reached.
    return Shell(
        JoinText("Xvfb -displayfd 3 -screen 0 640x600x24 -nolisten tcp 3>number 2>/dev/null & desktop=$!; "
                 "until [ -s number ]; do kill -0 $desktop || exit 9; sleep 0.01; done; "
                 "export DISPLAY=:$(cat number) SDL_VIDEODRIVER=x11 SDL_AUDIODRIVER=dummy; ",
                 surroundings,
                 "timeout -s KILL 200 quillon --data data --size 270x480 --set log=true 2>log & "
                 "await() { until grep -q \"$1\" log; do kill -0 $! || exit 8; sleep 0.01; done; }; ",
                 line, "; kill -9 $desktop; grep -q 'Quillon paused' log && exit $status"));
  }
  // The game's log goes to a file of its own, so `err` lacks it; failed tests print it from here.
  std::string Log() { return ReadWholeFile(folder / "log").value_or(""); }
};

TEST_F(DesktopTest, AGameWhoseDesktopDiesStillSaves) {
  // The connection to the desktop breaks in the middle of play. The game must still end with 0,
  // and `ShellWithGame` asks for the pause in the log.
  EXPECT_EQ(ShellWithGame("await 'Scene Loading time'; kill -9 $desktop; wait $!; status=$?"), 0) << Log();
}

TEST_F(DesktopTest, AGameWhoseDesktopHangsStillEndsAndSaves) {
  // A stopped desktop keeps its connection open but answers nothing, so whoever waits for a reply
  // from it waits for ever. SIGKILL works on a stopped process too, which lets `ShellWithGame`
  // clear it away.
  EXPECT_EQ(ShellWithGame("await 'Scene Loading time'; kill -STOP $desktop; sleep 0.2; kill $!; wait $!; status=$?"), 0)
      << Log();
}

/// It has nothing to save yet, but the player's folder.
TEST_F(DesktopTest, AGameWhoseDesktopHangsAtTheStartStillEnds) {
  // The desktop must hang before the game starts, which `ShellWithGame` can't arrange. A `flock`
  // that fails on the data folder shows that the game has locked it and is thus under way. The
  // status is stored before the desktop is killed. Here an end by the signal itself is expected,
  // which the shell reports as 128 + 15 = 143.
  EXPECT_EQ(Shell("Xvfb -displayfd 3 -nolisten tcp 3>number 2>/dev/null & desktop=$!; "
                  "until [ -s number ]; do kill -0 $desktop || exit 9; sleep 0.01; done; kill -STOP $desktop; "
                  "DISPLAY=:$(cat number) SDL_VIDEODRIVER=x11 timeout -s KILL 60 quillon --data data & "
                  "until [ -d data ] && ! flock -n data true; do kill -0 $! || exit 8; sleep 0.01; done; sleep 0.3; "
                  "kill $!; wait $!; status=$?; kill -9 $desktop; exit $status"),
            128 + SIGTERM);
}

TEST_F(DesktopTest, AGameWhoseWindowIsTakenAwayStillSaves) {
  if (Shell("command -v xdotool") != 0) GTEST_SKIP() << "a window that is taken away: this needs xdotool";
  // `%@` stands for all windows that the search has found. The window goes away while the desktop
  // lives on.
  EXPECT_EQ(ShellWithGame("await 'Scene Loading time'; xdotool search --name '^Quillon$' windowclose %@; "
                          "wait $!; status=$?"),
            0)
      << Log();
}

TEST_F(DesktopTest, WhoOpensTheGameTwiceIsToldWhyItDoesNot) {
  // 124 is how `timeout` reports that it had to end the second game, which was thus still showing
  // its message after three seconds. It runs in the foreground, so `$!` remains the first game,
  // which must still end well.
  EXPECT_EQ(ShellWithGame("await 'Scene Loading time'; timeout 3 quillon --data data; waits=$?; "
                          "kill $!; wait $! && [ $waits = 124 ]; status=$?"),
            0)
      << "a message stays until it is read";
}

TEST_F(DesktopTest, AGameOnWaylandPausesWhileNobodySeesIt) {
  if (Shell("command -v weston && command -v xdotool") != 0) GTEST_SKIP() << "Wayland: this needs weston and xdotool";
  // Weston draws into the invisible X desktop and offers the game a Wayland socket in the test's
  // folder. Its own `WAYLAND_DISPLAY` is emptied so that it doesn't take itself for a client of
  // the socket it is about to open.
  constexpr const char* wayland =  // with a screen that goes dark after a second
      "export XDG_RUNTIME_DIR=$PWD WAYLAND_DISPLAY=screen SDL_VIDEODRIVER=wayland ASAN_OPTIONS=detect_leaks=0; "
      "chmod 700 .; WAYLAND_DISPLAY= weston --backend=x11-backend.so --socket=screen --idle-time=1 >wayland 2>&1 & "
      "wayland=$!; until [ -S screen ]; do kill -0 $wayland || exit 7; sleep 0.01; done; ";
  // On a busy machine that second can be over before there is a desktop: the mouse wakes the screen, which darkens
  // anew.
  EXPECT_EQ(
      ShellWithGame("until grep -q 'Quillon paused' log; do kill -0 $! || exit 8; xdotool mousemove_relative 1 1; "
                    "sleep 5; done; kill $!; wait $!; status=$?; kill $wayland",
                    wayland),
      0)
      << Log();
}

TEST_F(DesktopTest, AGameOutlivesASoundServerWithoutAnyOutput) {
  if (Shell("command -v pulseaudio") != 0) GTEST_SKIP() << "a sound server without outputs: this needs pulseaudio";
  // With `-n` the server loads no default modules, only the protocol named here, so it accepts the
  // game but has nowhere to play a sound. The driver set here replaces the dummy one of
  // `ShellWithGame`.
  constexpr const char* silence =
      "export HOME=$PWD XDG_RUNTIME_DIR=$PWD PULSE_SERVER=unix:$PWD/sound SDL_AUDIODRIVER=pulseaudio; "
      "pulseaudio -n --daemonize=no --exit-idle-time=-1 --use-pid-file=no "
      "-L \"module-native-protocol-unix socket=$PWD/sound auth-anonymous=1\" 2>server & server=$!; "
      "until [ -S sound ]; do kill -0 $server || exit 7; sleep 0.01; done; ";
  EXPECT_EQ(
      ShellWithGame("await 'The game is silent'; await 'Scene Loading time'; kill $!; wait $!; status=$?; kill $server",
                    silence),
      0)
      << Log();
}

TEST_F(ProgramsTest, WithoutAnyStreamsTheGameStillRuns) {
  // The inner shell closes the three streams for the game alone, while `timeout` and `xvfb-run`
  // keep theirs. Files that the game opens then get the descriptors 0 to 2.
  EXPECT_EQ(Shell("xvfb-run --auto-servernum env SDL_VIDEODRIVER=x11 SDL_AUDIODRIVER=dummy timeout -s KILL 200 "
                  "sh -c 'quillon --data data --size 270x480 --set log=true --frames 30 <&- >&- 2>&-'"),
            0);
}

/// Without the help of a graphics card.
TEST_F(ProgramsTest, TheGameShowsItselfOnRareDesktops) {
  // Ten bits for each colour and 16 bits for a whole pixel, instead of the usual 24. There is no
  // library called `none`, so OpenGL can't be loaded.
  for (const char* screen : {"1280x1024x30", "1280x1024x16"}) {
    EXPECT_EQ(Shell(JoinText("xvfb-run --auto-servernum --server-args='-screen 0 ", screen,
                             "' env SDL_OPENGL_LIBRARY=none SDL_VIDEODRIVER=x11 SDL_AUDIODRIVER=dummy "
                             "quillon --data data --size 270x480 --until playable --shot shot.png")),
              0)
        << screen << out << err;
  }
}

/// With the sanitizers, what the desktop's libraries keep for good must not pass for a leak of the game.
TEST_F(ProgramsTest, AGameInAWindowEndsWell) {
  EXPECT_EQ(Shell("xvfb-run --auto-servernum env SDL_VIDEODRIVER=x11 SDL_AUDIODRIVER=dummy "
                  "quillon --data data --size 270x480 --frames 3"),
            0)
      << out << err;
}

TEST_F(ProgramsTest, OthersThanWhoBuiltItCanReadTheLevels) {
  // Lists whatever others may not read, so the list has to be empty.
  EXPECT_EQ(Shell("umask 022; levels make --out all && find all ! -perm -4"), 0);
  EXPECT_EQ(out, "");
}

TEST_F(ProgramsTest, AMissingOrCutEssentialIsNamed) {
  RunSurroundings surroundings{.Assets = folder.Path(), .Built = Folders::Built()};
  // Answers the message of the exception, or nothing if all is there. It sees `surroundings` by
  // reference, so the later change of `Built` counts.
  auto complaint = [&]() -> std::string {
    try {
      RequireEssentials(surroundings);
    } catch (const std::runtime_error& error) {
      return error.what();
    }
    return "";
  };
  for (const char* room : {"layouts", "remote", "skeletons", "tuning"}) {
    std::filesystem::copy(Folders::Assets() / room, folder / room, std::filesystem::copy_options::recursive);
  }
  // The copies are complete to begin with, so each complaint below comes from the damage done
  // there.
  ASSERT_EQ(complaint(), "");
  for (const char* name : {"layouts/MorvelBase.json", "layouts/scenes/Combined.json", "tuning/TileData.json",
                           "tuning/episodes/Episode2.json", "skeletons/person.json"}) {
    const std::string whole = ReadWholeFile(folder / name).value();
    // Half a JSON file has no proper end, so it counts as damaged rather than missing.
    std::filesystem::resize_file(folder / name, whole.size() / 2);
    EXPECT_TRUE(complaint().starts_with((folder / name).string() + " is damaged: line ")) << complaint();
    std::filesystem::remove(folder / name);
    EXPECT_EQ(complaint(), (folder / name).string() + " is missing");
    // Puts the file back, or the next round would complain about this one.
    WriteWholeFile(folder / name, whole);
  }
  // Now the built files are missing as well. The atlas is asked for before the levels, so once it
  // is linked the first bundle is named.
  surroundings.Built = folder.Path();
  EXPECT_NE(complaint().find("quillon.atlas"), std::string::npos);
  std::filesystem::create_symlink(Folders::Built() / "quillon.atlas", folder / "quillon.atlas");
  EXPECT_EQ(complaint(), (folder / "levels/LevelBundle1.json").string() + " is missing");
}

}  // namespace
}  // namespace quillon
