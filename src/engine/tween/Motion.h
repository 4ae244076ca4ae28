#pragma once
#include <cstdint>
#include <functional>
#include <vector>

#include "engine/draw/HasColor.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Ease.h"
#include "engine/tween/HasValue.h"

namespace quillon {

/// Four numbers that are reckoned with at once: a place, a scale, or a colour.
using Four = float __attribute__((vector_size(16)));

inline Four Pack(float v) { return {v, v, v, v}; }
inline Four Pack(Vec2 v) { return {v.x, v.y}; }
inline Four Pack(Vec3 v) { return {v.x, v.y, v.z}; }
inline Four Pack(Color c) { return {c.r, c.g, c.b, c.a}; }

/// What a tween does to a value, as a function of the share of its time. It knows neither clocks nor callbacks.
class Motion {
 public:
  /// The value that moves.
  enum class Value : std::uint8_t {
    None,  ///< a pause, or a sequence
    Position,
    LocalPosition,
    AnchoredPosition,
    Scale,
    Rotation,
    Color,
    Number,  ///< of something that has a value
    Told,    ///< a number told to a function
  };
  enum class Way : std::uint8_t { Straight, Blended, Punch, Shake, Jump, Path };

  /// Shows the value after a share of the time. `rounds` is how many whole ways it has gone before. The first call
  /// reads the start value.
  void Show(float share, int rounds);
  /// Takes back all that it did.
  void Undo();
  /// How far it is from the present value to the end.
  float Distance() const;

  // What is moved. The tween looks after the life of these.
  Value Moved = Value::None;
  std::uint8_t Axes = 0b1111;  ///< those that it writes; x is the lowest
  Transform* Place = nullptr;
  HasColor* Colored = nullptr;
  HasValue* Valued = nullptr;
  std::function<void(float)> Tell;

  // Where to, and on which way.
  Way Kind = Way::Straight;
  bool IsRelative = false;
  bool TakesShortestTurn = false;
  bool IsCalming = true;  ///< of a shake
  quillon::Ease Ease = quillon::Ease::OutQuad;
  int Count = 1;        ///< swings of a punch or shake, arcs of a jump
  float Strength = 1;   ///< a jump's height, a punch's elasticity, a shake's randomness
  Four Start{}, End{};  ///< of a punch or shake, `End` is how far it swings
  std::vector<Four> Points;
  Curve Drawn;  ///< in place of `Ease`, if it has samples

 private:
  void Begin();
  Four Read() const;
  void Write(Four value) const;
  Four WayFrom(Four start) const;
  Four OnPath(float share) const;
  Four OfPunch(float share) const;
  Four OfShake(float share) const;

  bool hasStart_ = false;
  Four blended_{};  ///< what it has added so far
  std::uint32_t seed_ = 0;
};

}  // namespace quillon
