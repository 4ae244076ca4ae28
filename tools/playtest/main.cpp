/*
 * Starts one game from the command line and then lets standard input play it. The arguments become
 * a PlayerStart, the Player is made from that, and each line read goes through Obey, whose answer
 * is written before the next line is read. Failures are told on standard error, so that they don't
 * mix with the answers. The exit code is 0 when the input ends, 2 for a wrong option and 1 for
 * other exceptions.
 */
#include <cstdio>
#include <iostream>
#include <random>

#include "engine/core/ParseNumber.h"
#include "engine/core/Text.h"
#include "playtest/Commands.h"
#include "playtest/Player.h"
#include "program/ProgramOptions.h"

namespace quillon {
namespace {

// Printed as it stands, so line breaks and indentation here are those of the output. The options
// are read in ReadStart, and a new one needs its branch there too.
constexpr const char* Help = R"(playtest: plays Quillon without a window, as standard input tells it to.

  --data DIR            where the player's data lives; without it, in a folder that ends with the program
  --level N             go on with that level; also --coins N, --stars N and --episode N
  --seed S              the same chances every time
  --size WxH            the screen's size in pixels
  --language CODE       en, ko or ja
  --date MOMENT         where the clocks of device and servers begin, like 2027-01-04T10:00:00Z; else now
  --zone HOURS          that the clock on the player's wall is ahead of UTC, like 9 or -8; else 0
  --set KEY=VALUE       another value for a setting of assets/settings.json
  --remote KEY=JSON     another value of the remote configuration

A command a line; each is answered with a line of JSON. The log goes to standard error.

  look                  only answers
  idle                  plays on until input has been free for a second and nothing more comes by itself, at most for a
                        minute
  wait SECONDS
  tap PATH              one of "buttons", or an ending that only one of them has
  board                 answers with the tiles that show: those in the tray, the free and the covered ones, each face
                        with its place, and behind "under" the places of what lies on it
  at X Y                taps there: a pixel of the pictures that "shot" writes, from their top left
  drag PATH DX DY       in pixels to the right and up
  back                  the back key
  close                 closes all popups, also those that follow by themselves
  type TEXT
  play                  closes the popups, and goes from home to the board
  win, lose             the level in play, by taps on tiles; they end with the last tap
  away SECONDS          pause, all clocks move on, resume; with -SECONDS the device's clock is set back meanwhile
  sleep SECONDS         the device sleeps with the window open: its clocks move on, without a frame or a pause
  restart SECONDS       quit, all clocks move on or, with -SECONDS, are set back; then a new run on the same data
  network on|off
  resize WxH
  shot FILE             writes what is seen as a PNG
)";

// Zero is a valid count; a negative number is refused like a word that is no number. The option's
// name is passed along only for the message.
std::int32_t ReadCount(std::string_view option, std::string_view text) {
  const std::optional<std::int32_t> count = ParseNumber<std::int32_t>(text);
  if (!count || *count < 0) throw WrongOption(JoinText(option, " takes a whole number, not \"", text, "\""));
  return *count;
}

/// Every option has a value. Those that the game has too are read as the game reads them.
PlayerStart ReadStart(std::span<const char* const> arguments) {
  PlayerStart start{.Date = ""};
  std::vector<const char*> games;
  // Names stand at even places and their values behind them. With three arguments the last round
  // has i = 2, finds no value at 3 and throws, whether the name is known or not.
  for (std::size_t i = 0; i < arguments.size(); i += 2) {
    const std::string_view option = arguments[i];
    if (i + 1 == arguments.size()) throw WrongOption(JoinText(option, " is no option, or needs a value behind it"));
    const std::string_view value = arguments[i + 1];
    if (option == "--coins") {
      start.Coins = ReadCount(option, value);
    } else if (option == "--stars") {
      start.Stars = ReadCount(option, value);
    } else if (option == "--episode") {
      start.Episode = ReadCount(option, value);
    } else if (option == "--date") {
      start.Date = value;
    } else if (option == "--zone") {
      // Whole hours only, so a zone that is half an hour off can't be given.
      const std::optional<int> hours = ParseNumber<int>(value);
      if (!hours || *hours < -12 || *hours > 14) throw WrongOption("--zone takes whole hours from -12 to 14");
      start.ZoneHours = *hours;
    } else if (option == "--remote") {
      // Only the first '=' divides, so the JSON may hold more of them: "a=b=c" gives the key "a"
      // and the value "b=c". The option may be repeated, and each pair is added to the list.
      const std::size_t sign = value.find('=');
      if (sign == value.npos) throw WrongOption("--remote takes KEY=JSON");
      start.Remote.emplace_back(value.substr(0, sign), value.substr(sign + 1));
    } else if (std::ranges::count(std::array{"--data", "--level", "--seed", "--size", "--language", "--set"}, option)) {
      // Name and value are handed on together and unread, so that ReadOptions finds the pairs just
      // as they were typed.
      games.insert(games.end(), {arguments[i], arguments[i + 1]});
    } else {
      throw WrongOption(JoinText("unknown option ", option, "; --help lists them all"));
    }
  }
  const ProgramOptions options = ReadOptions(games);
  start.Level = options.Level;
  start.Data = options.Data.value_or("");
  // Without a seed, each run draws its own; a run can be repeated only if the seed was given.
  start.Seed = options.Seed.value_or(std::random_device()());
  // Without the option, the size that PlayerStart begins with stays; the language below is treated
  // likewise.
  start.Size = options.Size.value_or(start.Size);
  start.Settings = options.Settings;
  if (!options.Language.empty()) start.Language = options.Language;
  return start;
}

}  // namespace
}  // namespace quillon

int main(int count, char** arguments) {
  using namespace quillon;
  // Help is given only if it is the sole argument; beside others, "--help" is refused as an
  // option. The comma drops what fputs returns, so the exit code is 0.
  if (count == 2 && arguments[1] == std::string_view("--help")) return std::fputs(Help, stdout), 0;
  try {
    // Skips the program's own name. Options are read inside the try, so that a wrong one is
    // reported before a player exists.
    Player player(ReadStart({arguments + 1, std::size_t(count - 1)}));
    // The flush of std::endl matters: a program that talks through pipes waits for the answer
    // before it sends its next command.
    for (std::string line; std::getline(std::cin, line);) std::cout << Obey(player, line) << std::endl;
    return 0;
  } catch (const WrongOption& wrong) {
    std::fprintf(stderr, "playtest: %s\n", wrong.what());
    return 2;
  } catch (const std::exception& failure) {
    std::fprintf(stderr, "playtest: %s\n", failure.what());
    return 1;
  }
}
