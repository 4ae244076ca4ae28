/*
 * Gathers the names that follow `Sounds::` anywhere in src/ and compares them with the types
 * listed in the sound tuning. The sets must be equal, so a sound without an entry fails just as an
 * entry without a use does. The search is plain text: a name in a comment counts too.
 */
#include <gtest/gtest.h>

#include <cctype>
#include <filesystem>
#include <fstream>
#include <set>
#include <sstream>
#include <string>
#include <string_view>

#include "engine/core/json/Json.h"
#include "engine/core/json/JsonValue.h"
#include "engine/system/Folders.h"

namespace quillon {
namespace {

std::string TextOfFile(const std::filesystem::path& file) {
  std::ostringstream text;
  text << std::ifstream(file).rdbuf();
  return text.str();
}

/// A sound without a clip is passed over in silence, and so is whoever tunes one that nothing plays.
TEST(Sounds, ThoseThatTheCodeAsksForHaveAClipAndNoOthers) {
  constexpr std::string_view start = "Sounds::";
  std::set<std::string> asked;
  for (const auto& entry : std::filesystem::recursive_directory_iterator(Folders::Assets().parent_path() / "src")) {
    if (!entry.is_regular_file()) continue;
    const std::string code = TextOfFile(entry.path());
    for (std::size_t at = code.find(start); at != std::string::npos; at = code.find(start, at)) {
      // Keeps a longer name that merely ends in the prefix, such as `MySounds::Tap`, from
      // counting.
      const bool isOwnWord = at == 0 || !std::isalnum(static_cast<unsigned char>(code[at - 1]));
      // Moves past the prefix, which also lets the next search go on from there. With
      // `Sounds::TileMatch` at 0, the name starts at 8, the loop stops at 17, and nine letters are
      // kept.
      const std::size_t name = at += start.size();
      while (std::isalnum(static_cast<unsigned char>(code[at]))) at++;
      if (isOwnWord) asked.insert(code.substr(name, at - name));
    }
  }
  // Asked for in code, yet it must have no entry in the tuning.
  asked.erase("Default");
  ASSERT_TRUE(asked.contains("TileMatch"));

  std::set<std::string> tuned;
  const std::string config = TextOfFile(Folders::Assets() / "tuning/SFXConfig.json");
  const JsonValue sounds = FromJson<JsonValue>(config).value();
  // Being a set, this does not notice a type that is listed twice.
  for (const JsonValue& sound : sounds.Find("SfxList")->Items()) tuned.emplace(sound.Find("Type")->Text());
  EXPECT_EQ(tuned, asked);
}

}  // namespace
}  // namespace quillon
