#pragma once
#include <map>
#include <set>
#include <string>
#include <vector>

#include "Design.h"
#include "engine/core/Random.h"

namespace quillon {

/// What was made already, so that new levels look new.
class Album {
 public:
  explicit Album(const Shapes& shapes);

  void Add(const Design& design);
  /// Whether a level with the same parts is there.
  bool Has(const Design& design) const { return seen_.contains(PartsOf(design)); }
  /// Whether a shape is in a level near this one.
  bool IsNear(int level, const std::string& shape) const;

  const std::vector<std::string>& Pictures() const { return pictures_; }
  const std::vector<std::string>& SmallPictures() const { return smallPictures_; }

 private:
  static std::string PartsOf(Design design);

  std::vector<std::string> pictures_, smallPictures_;
  std::set<std::string> seen_;
  std::multimap<std::string, int> levels_;  ///< by shape
};

/// Puts shapes together in many ways, for a certain level.
class Inventor {
 public:
  enum class Kind { Picture, Ornament, OnPlate, Framed, FourPictures, Word, Letter, Pyramid };

  Inventor(int level, const Shapes& shapes, const Album& album, std::uint64_t seed)
      : level_(level), shapes_(shapes), album_(album), random_(seed) {}

  /// Some kinds come more often than others.
  Kind DrawKind();
  std::vector<Part> Invent(Kind kind);
  /// The level's own number, for milestones.
  std::vector<Part> WriteNumber(int layers) const;

 private:
  std::string Draw(const std::vector<std::string>& names);
  Part Thicken(Part part);
  std::vector<Part> Group(const std::vector<std::string>& names, int layers, bool mirrors) const;

  const int level_;
  const Shapes& shapes_;
  const Album& album_;
  Random random_;
};

}  // namespace quillon
