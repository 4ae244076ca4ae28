/*
 * Reads a character pack's JSON file and yields null unless it can be read and its layout is
 * found.
 */
#include "app/content/CharacterContent.h"

namespace quillon {

template <>
std::shared_ptr<CharacterContent> ReadContent<CharacterContent>(const std::filesystem::path& file) {
  auto content = std::make_shared<CharacterContent>();
  const bool isRead = ReadJson(ReadWholeFile(file).value_or(""), *content, {.Source = file.native()});
  return isRead && content->Template() ? content : nullptr;
}

}  // namespace quillon
