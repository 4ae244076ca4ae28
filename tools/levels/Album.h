#pragma once
#include <map>
#include <set>
#include <string>

#include "Depth.h"
#include "Design.h"

namespace quillon {

/// What was made already, so that new levels look new.
class Album {
 public:
  explicit Album(const Shapes& shapes) : shapes_(shapes) {}

  void Add(const Design& design);
  /// For a level of another road, whose number says nothing here.
  void AddLook(const Design& design);

  /// Whether a level is there that looks the same before the first tap, or one near this level that almost does.
  bool HasLike(int level, const Depth& depth) const;
  /// Whether one of the ten levels before or behind this one is a frame.
  bool HasFrameNear(int level) const;
  /// Whether a shape is in a level near this one.
  bool IsNear(int level, const std::string& shape) const;

 private:
  const Shapes& shapes_;
  std::set<std::string> looks_;
  std::map<int, std::string> lookOf_;       ///< by level
  std::multimap<std::string, int> levels_;  ///< by shape
};

}  // namespace quillon
