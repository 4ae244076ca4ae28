#pragma once
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>

#include "config/vesk/features/Feature.h"
#include "engine/core/ClassState.h"
#include "framework/utils/UtilsData.h"

namespace quillon {

/// What the remotely configured records have in common. Such a record can ask for the values that were shipped with the
/// game, which designers write as files of their own. `Remote<Record>()` of `RemoteValues.h` does so by itself.
struct VeskModels {
  /// Under this name testers choose whose levels they play.
  static constexpr std::string_view LevelABGroupDebug = "LevelABGroupDebug";
  /// Where the shipped values lie among the game's texts.
  static constexpr std::string_view DefaultFolder = "remote/";

  /// The record itself, or the shipped one if it asks for that; none if that is missing.
  template <class T>
  static std::shared_ptr<T> GetValue(std::shared_ptr<T> record) {
    if (!record || !record->IsDefault) return record;
    const std::string name = NameOfDefault(record->DefaultResource());
    TypedValue& known = (*defaults)[name];
    if (!known) {
      const std::optional<std::string> text = UtilsData::ReadFile(name, DefaultFolder);
      auto value = text ? FromJson<T>(*text, {.Rules = JsonRules::Designed, .Source = name}) : std::nullopt;
      if (!value) return WarnOfMissing(name), nullptr;
      known = TypedValue(std::make_shared<T>(std::move(*value)));
    }
    return known.As<T>();
  }

 private:
  /// The other game that is made of this code has a few values of its own.
  static std::string NameOfDefault(std::string_view resource);
  static void WarnOfMissing(std::string_view name);

  static inline ClassState<std::map<std::string, TypedValue>> defaults;
};

}  // namespace quillon
