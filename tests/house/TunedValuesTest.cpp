#include <gtest/gtest.h>

#include <cctype>
#include <filesystem>
#include <map>
#include <set>
#include <string>
#include <string_view>

#include "data/assets/AnimationLabels.h"
#include "engine/core/EnumNames.h"
#include "engine/core/json/Json.h"
#include "engine/core/json/JsonValue.h"
#include "engine/system/Files.h"
#include "engine/system/Folders.h"

namespace quillon {
namespace {

/// How often the sources name each thing, comments left out.
class Sources {
 public:
  Sources() {
    for (const auto& entry : std::filesystem::recursive_directory_iterator(Folders::Assets().parent_path() / "src")) {
      if (entry.is_regular_file()) Read(ReadWholeFile(entry.path()).value());
    }
  }

  int Mentions(std::string_view name) const { return CountIn(mentions_, name); }
  /// In how many records it is a member.
  int Records(std::string_view name) const { return CountIn(members_, name); }

 private:
  using Counts = std::map<std::string, int, std::less<>>;

  static int CountIn(const Counts& counts, std::string_view name) {
    const auto found = counts.find(name);
    return found == counts.end() ? 0 : found->second;
  }

  void Read(std::string_view code) {
    auto isLetter = [](char one) { return std::isalnum(static_cast<unsigned char>(one)) || one == '_'; };
    bool isInEntry = false;  // of a record's list: Field<&GiftModel::Level, …>
    for (std::size_t at = 0; at < code.size(); ++at) {
      if (code.substr(at, 2) == "//") at = code.find('\n', at);
      if (at == code.npos) return;
      if (code.substr(at, 7) == "Field<&") isInEntry = true;
      if (!isLetter(code[at])) continue;
      const std::size_t start = at;
      while (at + 1 < code.size() && isLetter(code[at + 1])) ++at;
      const std::string_view word = code.substr(start, at + 1 - start);
      ++mentions_[std::string(word)];
      if (isInEntry && word != "Field" && code.substr(at + 1, 2) != "::") {
        ++members_[std::string(word)];
        isInEntry = false;
      }
    }
  }

  Counts mentions_, members_;
};

/// Who changes a value that nobody reads looks for the mistake on his own side.
TEST(TunedValues, TheGameReadsAllThatDesignersCanChange) {
  const Sources sources;
  ASSERT_EQ(sources.Records("CollectSpeed"), 1);
  std::set<std::string> unread;
  auto check = [&](auto& self, const JsonValue& value) -> void {
    for (const auto& [name, member] : value.Members()) {
      // Each record names a member twice: where it is, and in its list.
      const int records = sources.Records(name);
      if (records > 0 && sources.Mentions(name) <= 2 * records) unread.insert(name);
      self(self, member);
    }
    for (const JsonValue& item : value.Items()) self(self, item);
  };
  for (const auto& [name, path] : JsonFilesIn(Folders::Assets() / "tuning")) {
    check(check, FromJson<JsonValue>(ReadWholeFile(path).value()).value());
  }
  unread.erase("GuaranteedTileId");  // tells designers by which number levels name the face
  EXPECT_EQ(unread, std::set<std::string>()) << "nobody reads them";
}

TEST(TunedValues, EveryAnimationThatHasANameIsPlayed) {
  const Sources sources;
  auto check = [&]<class Label>(Label) {
    for (Label label : EnumValues<Label>())
      EXPECT_GT(sources.Mentions(EnumName(label)), 1) << "nobody plays " << EnumName(label);
  };
  check(AnimationLoopLabel());
  check(AnimationItemLabel());
}

}  // namespace
}  // namespace quillon
