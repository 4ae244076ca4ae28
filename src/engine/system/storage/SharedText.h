#pragma once
#include <memory>
#include <string>

namespace quillon {

/// A text whose copies share one memory. Some are long, and a player without a network gathers thousands.
class SharedText {
 public:
  SharedText(std::string words) : words_(std::make_shared<const std::string>(std::move(words))) {}

  const std::string& Words() const { return *words_; }
  bool operator==(const SharedText& other) const { return words_ == other.words_ || *words_ == *other.words_; }

 private:
  std::shared_ptr<const std::string> words_;
};

}  // namespace quillon
