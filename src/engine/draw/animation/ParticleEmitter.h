#pragma once
#include <vector>

#include "engine/draw/Art.h"
#include "engine/draw/DrawItem.h"
#include "engine/draw/animation/Timeline.h"

namespace quillon {

/// A number that is different each time: texts give one, or the lowest and the highest: [2, 5].
struct Between {
  float Low = 0, High = 0;
  bool operator==(const Between&) const = default;
};

template <>
struct TypeTrait<Between> {
  static bool Read(JsonReader& reader, JsonNode json, Between& value);
  static void Write(JsonWriter& writer, const Between& value);
};

struct ParticleBurst {
  float Time = 0;  ///< seconds after the beginning
  std::int32_t Count = 10;
  using Members = Fields<Field<&ParticleBurst::Time>, Field<&ParticleBurst::Count>>;
};

/// How particles come, fly and go. Lengths are in units of a canvas, of which a hundred are one of the world's; angles
/// in degrees, counter-clockwise from the right.
struct ParticleEmitter {
  static constexpr int MostParticles = 2000;  ///< at a time

  // When they come.
  std::vector<ParticleBurst> Bursts;
  float Rate = 0;      ///< a second
  float Duration = 0;  ///< seconds for which they come at that rate
  bool Loops = false;  ///< and begins again

  // How they begin.
  Vec2 At;           ///< the middle of where they appear, seen from the object
  Vec2 Area;         ///< the rectangle around it
  float Radius = 0;  ///< how far out from there, in the direction that they fly
  Between Life{1, 1};
  Between Direction{0, 360};
  Between Speed;
  Between Size{30, 30};  ///< the longer side of their pictures
  Between Turn;
  std::vector<SpriteRef> Sprites;  ///< each takes one of these
  std::vector<Color> Colors;       ///< and one of these

  // How they fly.
  Vec2 Gravity;
  float Drag = 0;                ///< the share of their speed that they lose in a second, more or less
  Between Spin;                  ///< degrees a second
  Between Flutter;               ///< how often a second they turn over, like paper
  bool PointsAhead = false;      ///< turned the way that they fly
  Timeline<float> SizeOverLife;  ///< factors at moments from 0 to 1
  Timeline<Color> ColorOverLife;
  Blend Mode = Blend::Over;
  bool StaysInWorld = false;  ///< they go their own way when the object moves

  using Members =
      Fields<Field<&ParticleEmitter::Bursts>, Field<&ParticleEmitter::Rate>, Field<&ParticleEmitter::Duration>,
             Field<&ParticleEmitter::Loops>, Field<&ParticleEmitter::At>, Field<&ParticleEmitter::Area>,
             Field<&ParticleEmitter::Radius>, Field<&ParticleEmitter::Life>, Field<&ParticleEmitter::Direction>,
             Field<&ParticleEmitter::Speed>, Field<&ParticleEmitter::Size>, Field<&ParticleEmitter::Turn>,
             Field<&ParticleEmitter::Sprites>, Field<&ParticleEmitter::Colors>, Field<&ParticleEmitter::Gravity>,
             Field<&ParticleEmitter::Drag>, Field<&ParticleEmitter::Spin>, Field<&ParticleEmitter::Flutter>,
             Field<&ParticleEmitter::PointsAhead>, Field<&ParticleEmitter::SizeOverLife>,
             Field<&ParticleEmitter::ColorOverLife>, Field<&ParticleEmitter::Mode>,
             Field<&ParticleEmitter::StaysInWorld>>;
};

}  // namespace quillon
