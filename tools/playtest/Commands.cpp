/*
 * Turns one line of text into a call on the player, and the outcome into one line of JSON. Obey
 * cuts off the first word, CarryOut finds the call for it, and an exception from there becomes
 * `why` in the answer, so a failed command still reports how the game stands. Pixels are counted
 * down from the top here and up from the bottom in the game; TapPixel and PixelOf convert one way
 * each and have to match, so that a place printed by `board` can be given to `at`.
 */
#include "playtest/Commands.h"

#include <cmath>

#include "engine/core/ParseNumber.h"
#include "engine/core/Text.h"
#include "engine/core/json/Json.h"
#include "engine/core/json/JsonValue.h"
#include "engine/draw/View.h"
#include "playtest/Player.h"
#include "playtest/Sight.h"
#include "program/ProgramOptions.h"

namespace quillon {
namespace {

std::string_view Trimmed(std::string_view text) {
  // Nothing but blanks has no first letter to cut to, so it is dealt with first.
  if (IsBlank(text)) return {};
  text.remove_prefix(text.find_first_not_of(" \t\r"));
  return text.substr(0, text.find_last_not_of(" \t\r") + 1);
}

double ReadAmount(std::string_view text, double least, double most) {
  const std::optional<double> number = ParseNumber<double>(text);
  // Both ends are allowed. NaN fails the comparisons and is refused.
  if (number && *number >= least && *number <= most) return *number;
  throw CannotBeDone(JoinText("\"", text, "\" is no number from ", std::llround(least), " to ", std::llround(most)));
}

Vec2 ReadSize(std::string_view text) {
  try {
    return ReadScreenSize(text);
  } catch (const WrongOption&) {
    throw CannotBeDone(JoinText("\"", text, "\" is no size like 720x1280 that a screen can have"));
  }
}

/// The last word, which it leaves out from then on.
std::string_view TakeLastWord(std::string_view& words) {
  // Without a blank `npos + 1` is 0: the whole text is the last word, and nothing remains.
  const std::size_t blank = words.find_last_of(" \t");
  const std::string_view last = words.substr(blank + 1);
  words = Trimmed(words.substr(0, blank == words.npos ? 0 : blank));
  return last;
}

/// "X Y", as in the pictures that `shot` writes.
void TapPixel(Player& player, std::string_view words) {
  const Vec2 screen = View::ScreenSize();
  // The last word is read first, so "120 300" gives down 300 and across 120. On a screen 1280 high
  // that is y 980.
  const double down = ReadAmount(TakeLastWord(words), 0, screen.y), across = ReadAmount(words, 0, screen.x);
  player.TapAt({float(across), screen.y - float(down)});
}

/// "PATH DX DY"; a path may have blanks in it.
void Drag(Player& player, std::string_view words) {
  auto takeLast = [&words] {
    constexpr double furthest = 100'000;
    return float(ReadAmount(TakeLastWord(words), -furthest, furthest));
  };
  // DY stands last and so is read first; it counts upwards, unlike the Y of `at`.
  const float up = takeLast(), across = takeLast();
  if (words.empty()) throw CannotBeDone("drag takes a path and two numbers");
  player.Drag(words, {across, up});
}

void CarryOut(Player& player, std::string_view command, std::string_view rest) {
  // About a hundred years. Going back is allowed for away and restart, but not for sleep.
  constexpr double longestAbsence = 36'500 * Player::Day;
  // Commands with and without an argument are kept apart, so `tap` alone or `idle 5` end in the
  // message at the bottom, like an unknown word.
  if (rest.empty()) {
    // Nothing to do: their result is the answer that Obey gives anyway.
    if (command == "look" || command == "board") return;
    if (command == "idle") return player.Idle();
    if (command == "back") return player.Back();
    if (command == "close") return player.ClosePopups();
    if (command == "play") return player.EnterLevel();
    if (command == "win") return player.Win();
    if (command == "lose") return player.Lose();
    if (command == "restart") return player.Restart();
  } else {
    if (command == "wait") return player.Wait(ReadAmount(rest, 0, Player::Day));
    if (command == "tap") return player.TapNow(rest);
    if (command == "at") return TapPixel(player, rest);
    if (command == "drag") return Drag(player, rest);
    if (command == "type") return player.Type(rest);
    if (command == "away") return player.Away(ReadAmount(rest, -longestAbsence, longestAbsence));
    if (command == "sleep") return player.Sleep(ReadAmount(rest, 0, longestAbsence));
    if (command == "restart") return player.Restart(ReadAmount(rest, -longestAbsence, longestAbsence));
    if (command == "network" && (rest == "on" || rest == "off")) return player.SetNetwork(rest == "on");
    if (command == "resize") return player.Resize(ReadSize(rest));
    if (command == "shot") return player.Shot(rest);
  }
  throw CannotBeDone(JoinText("there is no command \"", command, rest.empty() ? "" : " ", rest,
                              "\"; --help lists all, and what each takes"));
}

JsonValue ListOf(const std::vector<std::string>& texts) {
  JsonValue list = JsonValue::List();
  for (const std::string& text : texts) list.Add(text);
  return list;
}

std::string PixelOf(Vec2 point) {
  return JoinText(std::lround(point.x), ' ', std::lround(View::ScreenSize().y - point.y));
}

/// What there is to see of the level in play. Behind each face stands where to tap, and what lies on it.
JsonValue BoardSeen() {
  std::vector<std::string> free, covered;
  for (const Sight::Tile& tile : Sight::Tiles()) {
    std::string text = JoinText(tile.Face, ' ', PixelOf(tile.Point));
    // Comparing addresses finds the first one, which gives "apple 120 300 under 110 280, 130 280".
    for (const Vec2& upper : tile.Under) text += JoinText(&upper == &tile.Under[0] ? " under " : ", ", PixelOf(upper));
    (tile.Under.empty() ? free : covered).push_back(text);
  }
  return JsonValue::Object({{"tray", ListOf(Sight::Tray())}, {"free", ListOf(free)}, {"covered", ListOf(covered)}});
}

}  // namespace

std::string Obey(Player& player, std::string_view line) {
  line = Trimmed(line);
  const std::string_view command = line.substr(0, line.find_first_of(" \t"));
  std::string why;
  try {
    CarryOut(player, command, Trimmed(line.substr(command.size())));
  } catch (const std::exception& failure) {
    // The message may quote bytes of the command, and JSON takes valid UTF-8 only.
    why = ToValidUtf8(failure.what());
    why = why.substr(0, why.find('\n'));  // the answer itself tells what is on the screen
  }
  // A board command that failed gets the usual answer, with the reason in it.
  if (why.empty() && command == "board") return ToJson(BoardSeen());
  return ToJson(JsonValue::Object({{"ok", why.empty()},
                                   {"why", why},
                                   {"screen", player.Screen()},
                                   {"popups", ListOf(player.Popups())},
                                   {"blocked", player.IsBlocked()},
                                   {"level", player.Level()},
                                   {"coins", player.Coins()},
                                   {"stars", player.Stars()},
                                   {"likes", player.Likes()},
                                   {"buttons", ListOf(player.Buttons())},
                                   {"texts", ListOf(player.Texts())},
                                   {"cut", ListOf(player.CutTexts())},
                                   {"errors", player.Errors().size()},
                                   {"warnings", player.Warnings().size()}}));
}

}  // namespace quillon
