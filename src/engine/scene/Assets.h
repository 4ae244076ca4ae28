#pragma once
#include <filesystem>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <typeindex>
#include <vector>

#include "engine/core/Fields.h"

namespace quillon {

/// What designers tune: prices, curves, animations, sounds. Each asset is one JSON file in one of their folders, read
/// when it is first asked for; all who ask for it share the same record, until the run ends.
class Assets {
 public:
  static void Open(std::initializer_list<std::filesystem::path> folders);
  static void Clear();

  /// None, with one message in a run, when there is no readable file of that name. A record whose class has several
  /// kinds names its own: {"type": "ScaleItem", …}.
  template <class T>
  static std::shared_ptr<T> Find(std::string_view name) {
    const auto [known, isNew] = records_.try_emplace({std::string(name), typeid(T)});
    if (isNew) {
      std::shared_ptr<T> record;
      if (Read(name, TypeOf<std::shared_ptr<T>>(), &record)) known->second = record;
    }
    return std::static_pointer_cast<T>(known->second);
  }

 private:
  static bool Read(std::string_view name, const TypeInfo& type, void* value);

  static std::map<std::string, std::filesystem::path, std::less<>> files_;
  static std::map<std::pair<std::string, std::type_index>, std::shared_ptr<void>> records_;
};

/// A designer's field that holds an asset: layouts and other assets write its name, or the record itself in place.
template <class T>
class Asset {
 public:
  Asset() = default;
  Asset(std::shared_ptr<T> record) : record_(std::move(record)) {}

  explicit operator bool() const { return record_ != nullptr; }
  T* operator->() const { return record_.get(); }
  T& operator*() const { return *record_; }
  const std::shared_ptr<T>& Shared() const { return record_; }
  bool operator==(const Asset&) const = default;

 private:
  std::shared_ptr<T> record_;
};

template <class T>
struct TypeTrait<Asset<T>> {
  static bool Read(JsonReader& reader, JsonNode json, Asset<T>& value) {
    std::shared_ptr<T> record;
    if (json.Kind() == JsonKind::Text) {
      if (!json.Text().empty()) record = Assets::Find<T>(json.Text());
      if (!record && !json.Text().empty())
        return reader.Report("there is no asset \"" + std::string(json.Text()) + "\"");
    } else if (!TypeOf<std::shared_ptr<T>>().Read(reader, json, &record)) {
      return false;
    }
    value = std::move(record);
    return true;
  }
  static void Write(JsonWriter& writer, const Asset<T>& value) {
    TypeOf<std::shared_ptr<T>>().Write(writer, &value.Shared());
  }
};

}  // namespace quillon
