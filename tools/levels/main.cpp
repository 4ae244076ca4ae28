// For whoever designs levels: makes the game's bundles, and shows what is in one.
#include <cstdio>
#include <map>
#include <stdexcept>
#include <string_view>
#include <vector>

#include "Commands.h"
#include "engine/core/ParseNumber.h"
#include "engine/core/Text.h"
#include "engine/system/Folders.h"

namespace quillon {
namespace {

// Run and Order have to follow what this promises: a new option that takes no value must be named
// in Order too, or it would swallow the next word.
constexpr char Help[] =
    "levels make --out DIR             makes all levels of the game from the recipe in assets/levels\n"
    "levels check [--depth] FILE...    tells what is wrong with the levels of these bundles, and how deep they are\n"
    "levels pack FILE [LEVEL]          prints all levels of a bundle, or one, as a server sends them to the game\n"
    "levels solve FILE [--level N] [--deals D] [--seed S]\n"
    "                                  how many deals careless, careful, thinking and searching players win\n"
    "levels replay FILE LEVEL [--seed S] [--scene]\n"
    "                                  deals a level and answers taps, one key a line; from the game's own board, if\n"
    "                                  that is wanted\n"
    "levels picture FILE LEVEL OUT.png [--seed S]\n"
    "levels judge [LEVEL...] [--deals D]\n"
    "                                  tells how the recipe's levels are to play: these, or all, stretch by stretch\n"
    "levels hunt                       finds designs for levels that the recipe lacks; takes minutes\n"
    "Levels count from 1 within their file.\n";

// A type of its own, so that main can answer a wrong call with 2 and a failed job with 1.
struct WrongUse : std::runtime_error {
  using runtime_error::runtime_error;
};

int ToNumber(std::string_view text, int lowest) {
  const std::optional<int> number = ParseNumber<int>(text);
  if (number && *number >= lowest) return *number;
  throw WrongUse(JoinText(text, " should be a whole number from ", lowest, " up"));
}

/// The words of a command, and its options with their values.
class Order {
 public:
  // Words and options may be mixed. If an option is given twice, the later value stands.
  explicit Order(std::span<char*> words) {
    for (std::size_t i = 0; i < words.size(); i++) {
      const std::string_view word = words[i];
      if (!word.starts_with("--")) {
        Words.emplace_back(word);
      } else if (word == "--scene" || word == "--depth") {
        // Its own name serves as the value, so Run can tell by a non-empty answer that it was
        // given.
        options_[word] = word;  // these have no value
      } else if (i + 1 < words.size()) {
        // Whatever follows is the value, so `--seed --scene` fails later, as no number.
        options_[word] = words[++i];
      } else {
        throw WrongUse(JoinText(word, " needs a value"));
      }
    }
  }

  std::vector<std::string> Words;

  // Hands the option over and forgets it, so that what remains at the end is what the command
  // doesn't know. The view stays valid after the erase, as it points to the arguments of main.
  std::string_view Take(std::string_view option) {
    const auto found = options_.find(option);
    if (found == options_.end()) return {};
    const std::string_view value = found->second;
    options_.erase(found);
    return value;
  }
  int Take(std::string_view option, int lowest, int usual) {
    const std::string_view value = Take(option);
    // A missing option is told by a view without data, not by its length. The usual value isn't
    // held against `lowest`, so --level can have 0 for none.
    return value.data() ? ToNumber(value, lowest) : usual;
  }
  /// The command takes that many words, and knows none of the options that are left.
  void Expect(std::size_t words) const {
    // Has to come after the last Take, or options that the command does know would be refused.
    if (!options_.empty()) throw WrongUse(JoinText("there is no option ", options_.begin()->first, " here"));
    if (Words.size() != words) throw WrongUse("levels --help tells how to use it");
  }

 private:
  std::map<std::string_view, std::string_view> options_;
};

int Run(std::string_view command, Order order) {
  const std::filesystem::path recipe = Folders::Assets() / "levels";
  const std::vector<std::string>& words = order.Words;
  // Taken before the command is looked at, so commands that make no use of it accept it as well.
  const int seed = order.Take("--seed", 0, 1);
  if (command == "make") {
    const std::string_view out = order.Take("--out");
    order.Expect(0);
    if (out.empty()) throw WrongUse("--out names the folder for the bundles");
    return MakeBundles(recipe, out);
  }
  if (command == "check" && !words.empty()) {
    const bool wantsDepth = !order.Take("--depth").empty();
    order.Expect(words.size());
    const int status = CheckBundles(words);
    // Depth is printed only if the check came out with 0.
    return status == 0 && wantsDepth ? PrintDepth(words) : status;
  }
  if (command == "pack" && !words.empty()) {
    // Two is the most: with three words the count differs and Expect throws.
    order.Expect(words.size() > 1 ? 2 : 1);
    return PackForServer(words[0], words.size() > 1 ? ToNumber(words[1], 1) : 0);
  }
  if (command == "solve") {
    const int level = order.Take("--level", 1, 0), deals = order.Take("--deals", 1, 100);
    // Comes before `words[0]`, which doesn't exist if no file was named.
    order.Expect(1);
    return SolveBundle(words[0], level, deals, std::uint64_t(seed));
  }
  if (command == "replay") {
    const bool isInScene = !order.Take("--scene").empty();
    order.Expect(2);
    return (isInScene ? ReplayInScene : ReplayLevel)(words[0], ToNumber(words[1], 1), std::uint64_t(seed));
  }
  if (command == "picture") {
    order.Expect(3);
    return PictureLevel(words[0], ToNumber(words[1], 1), words[2], std::uint64_t(seed));
  }
  if (command == "judge") {
    const int deals = order.Take("--deals", 1, 40);
    order.Expect(words.size());
    std::vector<int> levels;
    for (const std::string& word : words) levels.push_back(ToNumber(word, 1));
    return JudgeRecipe(recipe, levels, deals);
  }
  if (command == "hunt") {
    order.Expect(0);
    return CompleteRecipe(recipe);
  }
  // Also reached by check and pack without a file.
  throw WrongUse("levels --help tells how to use it");
}

}  // namespace
}  // namespace quillon

int main(int count, char* words[]) {
  using namespace quillon;
  const std::string_view command = count > 1 ? words[1] : "";
  if (command == "--help") return std::fputs(Help, stdout), 0;
  try {
    // Leaves out the program's name and the command. Without a command the count is 1, and the
    // list is empty instead of starting behind its end.
    return Run(command, Order({words + std::min(count, 2), words + count}));
  } catch (const WrongUse& wrong) {
    // Caught first, since it is a std::exception too.
    std::fprintf(stderr, "levels: %s\n", wrong.what());
    return 2;
  } catch (const std::exception& error) {
    std::fprintf(stderr, "levels: %s\n", error.what());
    return 1;
  }
}
