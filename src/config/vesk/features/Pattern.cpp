/*
 * Searches texts with PCRE2 and keeps the compiled expressions in a map. Matches gets the code
 * from Find, which compiles it on the first request, and runs it under limits on steps and memory.
 * An expression that is too long or faulty is kept as a null pointer, so that it isn't compiled
 * again at each call.
 */
#include "config/vesk/features/Pattern.h"

// The header needs this before it is included, to choose the 8-bit functions.
#define PCRE2_CODE_UNIT_WIDTH 8
#include <pcre2.h>

#include <map>
#include <memory>

#include "engine/core/ClassState.h"

namespace quillon {
namespace {

using Code = std::shared_ptr<pcre2_code>;

// Far more than the rules of a service need.
constexpr std::size_t LongestExpression = 1000;
constexpr std::size_t MostKept = 200;
constexpr std::uint32_t MostSteps = 100'000;
constexpr std::uint32_t MostKilobytes = 1000;

ClassState<std::map<std::string, Code>> compiled;

Code Compile(const std::string& expression) {
  if (expression.size() > LongestExpression) return nullptr;
  int error;
  PCRE2_SIZE place;
  return {pcre2_compile(reinterpret_cast<PCRE2_SPTR>(expression.data()), expression.size(),
                        PCRE2_UTF | PCRE2_MATCH_INVALID_UTF | PCRE2_NEVER_BACKSLASH_C, &error, &place, nullptr),
          pcre2_code_free};
}

const Code& Find(const std::string& expression) {
  auto found = compiled->find(expression);
  if (found != compiled->end()) return found->second;
  if (compiled->size() >= MostKept) compiled->clear();
  return (*compiled)[expression] = Compile(expression);
}

}  // namespace

bool Pattern::Matches(const std::string& expression, std::string_view text) {
  // A copy, not a reference: it holds the code even if the map is emptied.
  const Code code = Find(expression);
  if (!code) return false;
  std::unique_ptr<pcre2_match_context, void (*)(pcre2_match_context*)> limits(pcre2_match_context_create(nullptr),
                                                                              pcre2_match_context_free);
  pcre2_set_match_limit(limits.get(), MostSteps);
  pcre2_set_heap_limit(limits.get(), MostKilobytes);
  std::unique_ptr<pcre2_match_data, void (*)(pcre2_match_data*)> match(pcre2_match_data_create(1, nullptr),
                                                                       pcre2_match_data_free);
  // 0 is a match too: the one pair of offsets just has no room for the groups. No match and a
  // reached limit are both negative.
  return pcre2_match(code.get(), reinterpret_cast<PCRE2_SPTR>(text.data()), text.size(), 0, 0, match.get(),
                     limits.get()) >= 0;
}

}  // namespace quillon
