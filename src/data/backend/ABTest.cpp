/*
 * Chooses the form that a test takes in a country. Both lookups share one search and differ in
 * what they accept: one needs groups of players, the other also takes a form without a list of
 * them.
 */
#include "data/backend/ABTest.h"

#include <algorithm>

#include "engine/core/Text.h"

namespace quillon {

std::string ABTestItem::ToString() const {
  std::string text = "ABTestItem Group: " + Group + " Values: ";
  for (std::int32_t value : Values.value_or(std::vector<std::int32_t>())) text += JoinText(value, " , ");
  text += " StringValues: ";
  for (const std::string& value : StringValues.value_or(std::vector<std::string>())) text += value + " , ";
  return text;
}

/// The first form that fits, those for certain countries before those for all others.
template <class Condition>
static const ABTestCountry* Find(const ABTest& test, std::string_view country, const Condition& isUsable) {
  if (!test.CustomCountries || IsBlank(country)) return nullptr;
  // For "DE", a form that names DE wins over one that excludes only "FR", even if the latter
  // stands earlier in the list.
  for (bool isForOthers : {false, true}) {
    for (const ABTestCountry& one : *test.CustomCountries) {
      const bool isNamed = one.Countries && std::ranges::find(*one.Countries, country) != one.Countries->end();
      if (one.ExcludeCountries == isForOthers && isNamed != isForOthers && isUsable(one)) return &one;
    }
  }
  return nullptr;
}

const ABTestCountry* ABTest::GetCountryItems(std::string_view country) const {
  return Find(*this, country, [](const ABTestCountry& one) { return one.Items && !one.Items->empty(); });
}

std::string ABTest::GetForceRollout(std::string_view country) const {
  const bool isSameEverywhere = !CustomCountries || CustomCountries->empty();
  if (isSameEverywhere || IsBlank(country)) return ForceRolloutGroup;
  const auto* found = Find(*this, country, [](const ABTestCountry& one) { return !one.Items || !one.Items->empty(); });
  // Once there are forms for countries, the test's own ForceRolloutGroup no longer steps in for a
  // country that none fits.
  return found ? found->ForceRolloutGroup : "";
}

}  // namespace quillon
