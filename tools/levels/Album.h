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

  /// Whether a level is there that looks the same before the first tap.
  bool Has(const Depth& depth) const { return looks_.contains(depth.Look); }
  /// Whether a shape is in a level near this one.
  bool IsNear(int level, const std::string& shape) const;

 private:
  const Shapes& shapes_;
  std::set<std::string> looks_;
  std::multimap<std::string, int> levels_;  ///< by shape
};

}  // namespace quillon
