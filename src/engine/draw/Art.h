#pragma once
#include <memory>
#include <string_view>

#include "engine/core/types/TypeInfo.h"
#include "engine/draw/Atlas.h"

namespace quillon {

/// The pictures of the game, for everybody. They last for the run.
class Art {
 public:
  /// Without an atlas there are no pictures, and the game shows what needs none.
  static void Open(const std::filesystem::path& file);
  static void Close();
  /// None when no picture has this name.
  static const Sprite* Find(std::string_view name);
  /// See `Atlas::KeepOnly`.
  static void KeepOnly(std::span<const DrawItem> shown);

 private:
  static std::unique_ptr<Atlas> atlas_;
};

/// A picture as a designer's field: layouts write its name. It may be none.
class SpriteRef {
 public:
  SpriteRef() = default;
  SpriteRef(const Sprite* sprite) : sprite_(sprite) {}
  explicit SpriteRef(std::string_view name) : sprite_(Art::Find(name)) {}

  explicit operator bool() const { return sprite_ != nullptr; }
  const Sprite* operator->() const { return sprite_; }
  const Sprite& operator*() const { return *sprite_; }
  bool operator==(const SpriteRef&) const = default;

 private:
  const Sprite* sprite_ = nullptr;
};

template <>
struct TypeTrait<SpriteRef> {
  static bool Read(JsonReader& reader, JsonNode json, SpriteRef& value);
  static void Write(JsonWriter& writer, const SpriteRef& value);
};

}  // namespace quillon
