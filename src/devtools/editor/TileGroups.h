#pragma once
#include <string>

#include "framework/utils/SerializableDictionary.h"
#include "gameplay/board/TileItem.h"

namespace quillon {

struct LevelCreateData;

/// Sets of tiles that a designer has named, to select them together again. They are kept beside the level, each tile by
/// its key on the board. What names a group that isn't there changes nothing.
class TileGroups {
 public:
  void Add(const std::string& name) { groups_[name]; }
  /// It takes the place of one that has the new name.
  void Rename(const std::string& oldName, const std::string& newName);
  void Delete(const std::string& name) { groups_.Remove(name); }
  void Clear() { groups_.Clear(); }

  TileList* Find(const std::string& name) { return groups_.Find(name); }
  std::vector<std::string> Names() const { return groups_.Keys(); }
  /// Takes a tile out of all of them.
  void Dismiss(TileItem& tile);

  using Keys = SerializableDictionary<std::string, std::vector<std::string>>;
  /// Not the keys that the tiles have now, but those that they get when the level is next laid out.
  Keys ToKeys(const LevelCreateData& level) const;
  /// A key that none of these tiles has adds nothing.
  void AddFromKeys(const Keys& groups, const TileList& tiles);

 private:
  SerializableDictionary<std::string, TileList> groups_;
};

}  // namespace quillon
