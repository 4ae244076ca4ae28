/*
 * Deals out loading texts like a pack of cards. Init must run first: it fills source_ from ten
 * numbered keys, skipping empty texts, and GetNextText then empties the shuffled copy in texts_
 * and refills it.
 */
#include "framework/scenes/MakeoverRandomTextProcessor.h"

#include <algorithm>
#include <utility>

#include "app/Localizer.h"
#include "engine/core/Random.h"

namespace quillon {

void MakeoverRandomTextProcessor::Init() {
  for (int number = 1; number <= 10; ++number) {
    std::string text = Localizer::GetLocalizedString("key_loadingmakeovertext_" + std::to_string(number));
    if (!text.empty()) source_.push_back(std::move(text));
  }
  RandomizeQueue();
}

void MakeoverRandomTextProcessor::RandomizeQueue() {
  texts_.assign(source_.begin(), source_.end());
  for (std::size_t left = texts_.size(); left > 1; --left) {
    std::swap(texts_[left - 1], texts_[std::size_t(Random::Shared().Int(0, std::int32_t(left)))]);
  }
}

std::string MakeoverRandomTextProcessor::GetNextText() {
  if (source_.empty()) return {};
  if (texts_.empty()) {
    RandomizeQueue();
    // If the last round ended with B and the new one is B, A, C, it becomes A, C, B.
    if (texts_.front() == lastTextBeforeRefill_) std::rotate(texts_.begin(), texts_.begin() + 1, texts_.end());
  }
  std::string text = std::move(texts_.front());
  texts_.pop_front();
  if (texts_.empty()) lastTextBeforeRefill_ = text;
  return text;
}

}  // namespace quillon
