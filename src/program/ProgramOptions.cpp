/*
 * Turns the words of the command line into one ProgramOptions, or throws WrongOption at the first
 * word or value that can't be used. ReadOptions walks through the words in order and leaves each
 * value that needs checking to a small reader, which returns it in its final type or throws with
 * the option's name. An option given twice keeps its last value, except for settings, which pile
 * up in the order given. Defaults that depend on the scene come last, when it is known what the
 * player has said himself.
 */
#include "program/ProgramOptions.h"

#include <cstdio>

#include "engine/core/EnumNames.h"
#include "engine/core/ParseNumber.h"
#include "engine/core/Text.h"
#include "framework/utils/DateTime.h"

namespace quillon {

// The declaration in the header, with its extern, lets other files see this; a const pointer at
// namespace scope would otherwise be local to this one. The text is kept by hand, so an option
// added to ReadOptions has to be added here too.
const char* const ProgramHelp = R"(Quillon: three alike clear, a full tray loses.

  --level N             go on with that level
  --scene NAME          open on another scene: "gallery", "levelCreator" or "veskDemo"
  --size WxH            the window's size in pixels
  --data DIR            where the player's data lives
  --seed S              the same chances every time
  --language CODE       en, ko or ja
  --platform NAME       what the game takes its device for: android, ios, editor or other
  --set KEY=VALUE       another value for a setting of assets/settings.json, like developer=true
  --headless            no window, no sound, and a clock that is driven by hand: frames run as fast as they can
  --date MOMENT         where that clock begins, like 2027-01-04T10:00:00Z
  --frames N            end after so many frames (headless: 60, if not said)
  --until playable      end as soon as the player can begin, and tell how long that took
  --shot FILE           write the last frame as a PNG
  --replay FILE         answer taps on level N of this bundle, as "levels replay" does
  LINK                  what opened the game; quillon://play?env=dev leads testers to the developers' service
  --help                this text
)";

namespace {

// The type of `least` chooses what is read: a plain 1 reads an int, std::uint64_t(0) a seed of 64
// bits. `least` itself is allowed, so "--frames 1" passes and "--frames 0" throws.
template <class Number>
Number ReadNumber(std::string_view option, std::string_view text, Number least) {
  const std::optional<Number> number = ParseNumber<Number>(text);
  if (number && *number >= least) return *number;
  throw WrongOption(JoinText(option, " takes a whole number from ", least, ", not \"", text, "\""));
}

// Compares letter by letter, so "EN" is refused, while platforms and scenes may be written in any
// case.
std::string ReadLanguage(std::string_view text) {
  if (text == "en" || text == "ko" || text == "ja") return std::string(text);
  throw WrongOption(JoinText("--language is en, ko or ja, not \"", text, "\""));
}

Platform ReadPlatform(std::string_view text) {
  // The names come from the enum itself, so a platform added there is understood at once. Only the
  // list in the message has to follow by hand.
  for (Platform platform : EnumValues<Platform>()) {
    if (EqualIgnoringCase(EnumName(platform), text)) return platform;
  }
  throw WrongOption(JoinText("--platform is android, ios, editor or other, not \"", text, "\""));
}

std::pair<std::string, std::string> ReadSetting(std::string_view text) {
  const std::size_t sign = text.find('=');
  // The first sign parts the two, so "a=b=c" gives the key "a" and the value "b=c". An empty value
  // passes, an empty key doesn't.
  if (sign == 0 || sign == text.npos) throw WrongOption("--set takes KEY=VALUE");
  return {std::string(text.substr(0, sign)), std::string(text.substr(sign + 1))};
}

/// What the developers' scenes need, unless the command line has said otherwise.
void FitToScene(ProgramOptions& options) {
  const bool isAtDesk = IsLevelEditor(options.Scene) || EqualIgnoringCase(options.Scene, "VeskDemo");
  if (isAtDesk && !options.Size) options.Size = Vec2{1600, 900};
  if (IsLevelEditor(options.Scene)) {
    // A designer needs no tutorial, but a way back from a test play.
    options.Settings.emplace(options.Settings.begin(), "developer", "true");
    // Only for a designer who has named neither a level nor a folder of data. With --data alone,
    // the level stays unset.
    if (!options.Level && !options.Data) options.Level = 8;
  }
}

}  // namespace

// For "720x1280" the cross is at 3, which leaves "720" and "1280" to be read as whole numbers from
// 1. The limit is checked while they are still ints; up to it, a float holds them exactly.
Vec2 ReadScreenSize(std::string_view text) {
  std::size_t cross = text.find('x');
  if (cross == text.npos) throw WrongOption(JoinText("--size takes a size like 720x1280, not \"", text, "\""));
  int width = ReadNumber("--size", text.substr(0, cross), 1), height = ReadNumber("--size", text.substr(cross + 1), 1);
  if (width > 16384 || height > 16384) throw WrongOption("--size is at most 16384x16384");
  return {float(width), float(height)};
}

std::int64_t ReadDate(std::string_view text) {
  DateTime date;
  // Stays 0 unless sscanf gets as far as %n, which stands behind the Z. So a moment that breaks
  // off early is refused by this one number.
  int length = 0;
  // The copy ends in a null character, which sscanf needs and a string_view doesn't promise. The
  // widths are upper limits: "2027-1-4T9:0:0Z" is read as well. Comparing the length with the
  // whole text refuses whatever follows the Z; the example in the message below gives 20 for both.
  std::sscanf(std::string(text).c_str(), "%4d-%2d-%2dT%2d:%2d:%2dZ%n", &date.Year, &date.Month, &date.Day, &date.Hour,
              &date.Minute, &date.Second, &length);
  // A day that no calendar has comes back as another one.
  const bool isRead = length > 0 && length == std::ssize(text) && date.Year >= 1970 && date.Year < 9000;
  if (isRead && DateTime::FromMilliseconds(date.Milliseconds(), date.Kind) == date) return date.Milliseconds();
  throw WrongOption(JoinText("--date takes a moment like 2027-01-04T10:00:00Z, not \"", text, "\""));
}

ProgramOptions ReadOptions(std::span<const char* const> arguments) {
  ProgramOptions options;
  for (std::size_t i = 0; i < arguments.size(); ++i) {
    std::string_view option = arguments[i];
    // Moves `i` on to the value, so the loop continues behind it. It must be called once for each
    // option that takes a value. The next word is taken whatever it looks like: "--shot
    // --headless" names a file "--headless" and opens a window.
    auto value = [&]() -> std::string_view {
      if (i + 1 == arguments.size()) throw WrongOption(JoinText(option, " needs a value behind it"));
      return arguments[++i];
    };
    if (option == "--help") {
      // Reading goes on, so a wrong option behind this one still throws.
      options.Help = true;
    } else if (option == "--headless") {
      options.Headless = true;
    } else if (option == "--frames") {
      options.Frames = ReadNumber(option, value(), 1);
    } else if (option == "--shot") {
      options.Shot = value();
    } else if (option == "--replay") {
      options.Replay = value();
    } else if (option == "--size") {
      options.Size = ReadScreenSize(value());
    } else if (option == "--seed") {
      options.Seed = ReadNumber(option, value(), std::uint64_t(0));
    } else if (option == "--data") {
      options.Data = value();
      // As from a variable of the shell that nobody has set. He would play for nothing.
      if (options.Data->empty()) throw WrongOption("--data needs the name of a folder");
    } else if (option == "--language") {
      options.Language = ReadLanguage(value());
    } else if (option == "--date") {
      options.Date = ReadDate(value());
    } else if (option == "--platform") {
      options.Platform = ReadPlatform(value());
    } else if (option == "--scene") {
      options.Scene = value();
    } else if (option == "--level") {
      options.Level = ReadNumber(option, value(), 1);
    } else if (option == "--until") {
      std::string_view moment = value();
      if (moment != "playable") throw WrongOption(JoinText("--until takes \"playable\", not \"", moment, "\""));
      options.UntilPlayable = true;
    } else if (option == "--set") {
      // Appended, so a key that is set twice is in the list twice, the later one behind.
      options.Settings.push_back(ReadSetting(value()));
    } else if (option.find("://") != option.npos) {
      // Tested after all the options, so a value with "://" in it that belongs to one of them
      // never gets here.
      options.Link = option;
    } else {
      throw WrongOption(JoinText("unknown option ", option, "; --help lists them all"));
    }
  }
  // Not before the loop has ended, so that "--size" counts the same before and behind "--scene".
  FitToScene(options);
  return options;
}

bool IsLevelEditor(std::string_view scene) { return EqualIgnoringCase(scene, "LevelCreator"); }

}  // namespace quillon
