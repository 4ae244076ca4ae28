#pragma once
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
  bool IsRecent(const std::string& shape) const;

  const std::vector<std::string>& Pictures() const { return pictures_; }
  const std::vector<std::string>& SmallPictures() const { return smallPictures_; }

 private:
  static std::string PartsOf(Design design);

  std::vector<std::string> pictures_, smallPictures_, recent_;
  std::set<std::string> seen_;
};

/// Puts shapes together in many ways.
class Inventor {
 public:
  enum class Kind { Picture, Ornament, OnPlate, Framed, FourPictures, Word, Letter, Pyramid };

  Inventor(const Shapes& shapes, const Album& album, std::uint64_t seed)
      : shapes_(shapes), album_(album), random_(seed) {}

  /// Some kinds come more often than others.
  Kind DrawKind();
  std::vector<Part> Invent(Kind kind);
  /// The digits of a number, for levels that are milestones.
  std::vector<Part> Write(int number, int layers) const;

 private:
  std::string Draw(const std::vector<std::string>& names);
  Part Thicken(Part part);
  std::vector<Part> Group(const std::vector<std::string>& names, int layers, bool mirrors) const;

  const Shapes& shapes_;
  const Album& album_;
  Random random_;
};

}  // namespace quillon
