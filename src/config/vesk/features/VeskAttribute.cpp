/*
 * Keeps the user's attributes in the Vesk instance and saves them all as one JSON text in the
 * preferences. Changes go through SetAttribute or RemoveAttribute, and SaveAttributes writes the
 * result; GetCachedAttributes reads it back and needs no instance. Without an instance, changes
 * are dropped and look-ups find nothing. SetAbTest needs the two lists that SetDefaultAttributes
 * creates, so that method has to run first unless the lists are there already.
 */
#include "config/vesk/features/VeskAttribute.h"

#include "config/vesk/Vesk.h"
#include "config/vesk/features/Utilities.h"
#include "config/vesk/helper/VeskDataSaveWrapper.h"
#include "config/vesk/helper/VeskLogger.h"
#include "engine/Run.h"
#include "engine/core/ParseNumber.h"
#include "engine/system/Preferences.h"

namespace quillon {

static constexpr std::string_view KEY_PREFS_ATTRIBUTES = "vesk_attributes";

static bool IsReady() {
  if (!Vesk::GetInstance()) VeskLogger::LogWarning("Vesk not initialized");
  return Vesk::GetInstance();
}

JsonValue VeskAttribute::GetCachedAttributes() {
  const std::string text = Run::Current().Preferences().GetString(KEY_PREFS_ATTRIBUTES);
  if (IsBlank(text)) return JsonValue::Object();
  const JsonValue attributes = FromJson<JsonValue>(text, {.Source = KEY_PREFS_ATTRIBUTES}).value_or(nullptr);
  // Text that can't be read, or that is no object, counts as having no attributes, so callers get
  // an object in any case.
  return attributes.Kind() == JsonKind::Object ? attributes : JsonValue::Object();
}

void VeskAttribute::SetDefaultAttributes(const std::string& userid, std::string_view platform) {
  if (!IsReady()) return;
  JsonValue::MemberList attributes = {
      {std::string(APP_VERSION), ConvertVersionToInt(Run::Current().Platform().AppVersion)},
      {std::string(USER_ID), userid},
      {std::string(PLATFORM), platform},
  };
  // The lists are only made if they are missing; otherwise each call would wipe out the
  // experiments entered so far.
  if (!GetAttribute(TEST_ENTERED_NAMES)) {
    attributes.emplace_back(TEST_ENTERED_NAMES, JsonValue::List());
    attributes.emplace_back(TEST_ENTERED_VALUES, JsonValue::List());
  }
  SetAttributes(attributes);
}

void VeskAttribute::SetInitAttributes(std::string_view installVersion, std::string_view appVersion,
                                      std::int64_t installDate, std::int32_t inactiveDayCount) {
  if (!IsReady()) return;
  SetAttributes({{std::string(INSTALL_VERSION), ConvertVersionToInt(installVersion)},
                 {std::string(INSTALL_DATE), installDate},
                 {std::string(SESSION_START), VeskUtils::CurrentMillisecond()},
                 {std::string(APP_VERSION), ConvertVersionToInt(appVersion)},
                 {std::string(INACTIVE_DAY_COUNT), inactiveDayCount},
                 {std::string(CUSTOM_ORDER), 0}});
}

void VeskAttribute::SetCountry(const std::string& countryCode) {
  if (!IsReady()) return;
  // A blank code leaves the install country open for a later call, yet it still replaces the
  // current country below.
  if (!GetAttribute(INSTALL_COUNTRY) && !IsBlank(countryCode)) SetAttribute(INSTALL_COUNTRY, countryCode);
  SetAttribute(COUNTRY, countryCode);
}

void VeskAttribute::SetAttributes(const JsonValue::MemberList& attributes) {
  // Saving writes every attribute, so it waits until the whole list is set.
  for (const auto& [key, value] : attributes) SetAttribute(key, value, Save::Later);
  SaveAttributes();
}

void VeskAttribute::SetAttribute(std::string_view key, JsonValue value, Save save) {
  if (!Vesk::GetInstance() || IsBlank(key)) return;
  Vesk::GetInstance()->Attributes.Set(key, std::move(value));
  if (save == Save::Now) SaveAttributes();
}

const JsonValue* VeskAttribute::GetAttribute(std::string_view key) {
  return Vesk::GetInstance() ? Vesk::GetInstance()->Attributes.Find(key) : nullptr;
}

void VeskAttribute::RemoveAttribute(std::string_view key) {
  if (!Vesk::GetInstance() || IsBlank(key)) return;
  Vesk::GetInstance()->Attributes.Remove(key);
  SaveAttributes();
}

void VeskAttribute::SaveAttributes() {
  if (!Vesk::GetInstance()) return;
  VeskDataSaveWrapper::SetString(KEY_PREFS_ATTRIBUTES, ToJson(Vesk::GetInstance()->Attributes));
}

VeskUtils::TestDetail VeskAttribute::SetAbTest(const std::string& testName, std::int32_t variant, JsonValue value) {
  using Status = VeskUtils::TestEnterStatus;
  const JsonValue* names = GetAttribute(TEST_ENTERED_NAMES);
  const JsonValue* values = GetAttribute(TEST_ENTERED_VALUES);
  // Without both lists nothing is noted, and the variant -1 tells the caller so.
  if (!names || !values) return {testName, -1, Status::NOT_ENTER, std::move(value)};

  // Two lists side by side: the names, and the names with the variation.
  JsonValue::ItemList newNames = names->Items(), newValues = values->Items();
  // An entry is found by the place of its name, so both lists need the same length. Missing
  // entries become null, and surplus ones are cut off.
  newValues.resize(newNames.size());
  // Variation 2 of "shop" is noted as "shop_2".
  const JsonValue entry = JoinText(testName, "_", variant);
  std::size_t at = 0;
  while (at < newNames.size() && Utilities::TextOf(newNames[at]) != testName) at++;

  const Status status = at == newNames.size() ? Status::NEW_ENTER : Status::UPDATE;
  if (status == Status::NEW_ENTER) {
    newNames.emplace_back(testName);
    newValues.push_back(entry);
  } else if (newValues[at] == entry) {
    // Nothing has changed, so this returns without saving.
    return {testName, variant, Status::ALREADY_ENTERED, std::move(value)};
  } else {
    // The user has moved to another variation: the entry is replaced in its place, and the name
    // isn't added twice.
    newValues[at] = entry;
  }
  // Both lists go into one call, and so into one save, to stay in step.
  SetAttributes({{std::string(TEST_ENTERED_NAMES), JsonValue::List(std::move(newNames))},
                 {std::string(TEST_ENTERED_VALUES), JsonValue::List(std::move(newValues))}});
  return {testName, variant, status, std::move(value)};
}

std::int32_t VeskAttribute::ConvertVersionToInt(std::string_view version) {
  // Only one leading "0." goes: "0.12.4" becomes "12.4" and then 124, while "0.0.5" becomes "0.5",
  // then "05", and so 5.
  if (version.starts_with("0.")) version.remove_prefix(2);
  std::string digits(version);
  std::erase(digits, '.');
  return ParseNumber<std::int32_t>(digits).value_or(0);
}

}  // namespace quillon
