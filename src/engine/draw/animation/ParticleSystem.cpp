/*
 * Simulates and draws the particles of one emitter. Begin starts the clock; in each frame Animate
 * first moves what is in the air and then lets Emit add new particles, so that these start at age
 * 0. Particles are kept in world units if they stay in the world, else in the object's picture
 * units, and Add, Move and Draw must agree on that. Draw prepares each picture once and places a
 * copy of it for each visible particle.
 */
#include "engine/draw/animation/ParticleSystem.h"

#include <numbers>

#include "engine/core/ClassState.h"
#include "engine/core/Presence.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/draw/ScaledPictures.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/scene/Object.h"

namespace quillon {
namespace {

constexpr float FullTurn = 2 * std::numbers::pi_v<float>;
constexpr float ToRadians = FullTurn / 360;

/// The looks of effects change nothing in the game, so they take none of its random numbers.
Random& Chance() {
  static ClassState random(Random(1));
  return *random;
}

float Pick(const Between& range) { return Lerp(range.Low, range.High, Chance().Float()); }

}  // namespace

// Calls for the systems of this object and then of all objects below it, switched off or not. The
// lambda gets itself as an argument because it cannot name itself.
template <class Call>
void ParticleSystem::ForEachBelow(const Call& call) const {
  auto visit = [&](auto& self, const Object& object) -> void {
    for (Component* component : object.Components()) {
      if (auto* system = dynamic_cast<ParticleSystem*>(component)) call(*system);
    }
    for (Object* child : object.Children()) self(self, *child);
  };
  visit(visit, Owner());
}

void ParticleSystem::OnEnabled() {
  Drawable::OnEnabled();
  if (PlaysAtOnce) Begin();
}

void ParticleSystem::Play() {
  ForEachBelow([](ParticleSystem& system) { system.Begin(); });
}

void ParticleSystem::Stop() {
  ForEachBelow([](ParticleSystem& system) { system.isEmitting_ = false; });
}

void ParticleSystem::Restart() {
  ForEachBelow([](ParticleSystem& system) {
    system.particles_.clear();
    system.Begin();
  });
}

bool ParticleSystem::IsPlaying() const {
  bool isPlaying = false;
  ForEachBelow([&](ParticleSystem& system) {
    // A system that is switched off doesn't count: it isn't animated, so its particles would never
    // end and would hold up RemovesItself.
    isPlaying |= system.IsActive() && (system.isEmitting_ || !system.particles_.empty());
  });
  return isPlaying;
}

// Particles in the air stay, so playing again adds to them; Restart clears them first.
void ParticleSystem::Begin() {
  isEmitting_ = hasPlayed_ = true;
  time_ = due_ = 0;
}

void ParticleSystem::Animate() {
  if (!IsActive() || Owner().IsDying()) return;
  if (Emitter) {
    Move(Time::Delta());
    // A looping emitter pauses while IsAlone holds: its clock stands still, but particles in the
    // air fly on.
    if (isEmitting_ && !(Emitter->Loops && Presence::IsAlone())) Emit(Time::Delta());
  } else {
    isEmitting_ = false;
  }
  // An effect that hasn't begun yet is kept, because hasPlayed_ is set only by Begin.
  if (RemovesItself && hasPlayed_ && !IsPlaying()) Owner().Destroy();
}

void ParticleSystem::Emit(float seconds) {
  const ParticleEmitter& emitter = *Emitter;
  float end = emitter.Duration;
  for (const ParticleBurst& burst : emitter.Bursts) {
    // The start of the frame counts and its end doesn't, so a burst on the border of two frames
    // comes once, and one at 0 comes in the first frame.
    if (burst.Time >= time_ && burst.Time < time_ + seconds) Add(burst.Count);
    end = std::max(end, burst.Time);
  }
  // Only the part of the frame within Duration counts. At a rate of 30 and 60 frames a second,
  // each frame adds 0.5, so a particle comes every second frame; due_ carries the rest.
  due_ += std::min(emitter.Rate * std::clamp(emitter.Duration - time_, 0.f, seconds), float(emitter.MostParticles));
  Add(int(due_));
  due_ -= std::floor(due_);
  time_ += seconds;
  // At exactly the end it goes on for one more frame, as a burst at that moment is still to come.
  if (time_ <= end) return;
  time_ = 0;
  isEmitting_ = emitter.Loops;
}

void ParticleSystem::Add(int count) {
  const ParticleEmitter& emitter = *Emitter;
  // Leads from the emitter's units to those in which the particles are kept.
  Affine birth = emitter.StaysInWorld ? Place().World() * FromPictureUnits(Owner()) : Affine();
  // One factor for both directions: stretched by 2 and by 8, sizes grow by 4.
  float scale = std::sqrt(std::abs(birth.Determinant()));
  count = std::min(count, ParticleEmitter::MostParticles - int(particles_.size()));
  for (int i = 0; i < count; ++i) {
    // Those of one burst fly evenly to all sides.
    float side = (float(i) + Chance().Float()) / float(count);
    // With four particles over 0 to 360 degrees, the second gets a side between 0.25 and 0.5, so
    // it flies at 90 to 180 degrees.
    float direction = Lerp(emitter.Direction.Low, emitter.Direction.High, side) * ToRadians;
    Vec2 ahead{std::cos(direction), std::sin(direction)};
    Vec2 from =
        emitter.At + emitter.Area * Vec2{Chance().Float() - 0.5f, Chance().Float() - 0.5f} + ahead * emitter.Radius;
    // Life is at least 0.01, since Draw divides by it.
    particles_.push_back({birth * from, birth.Direction(ahead * Pick(emitter.Speed)), 0,
                          std::max(Pick(emitter.Life), 0.01f), Pick(emitter.Size) * scale, Pick(emitter.Turn),
                          Pick(emitter.Spin), Pick(emitter.Flutter), std::uint32_t(Chance().Bits())});
  }
}

void ParticleSystem::Move(float seconds) {
  const ParticleEmitter& emitter = *Emitter;
  Vec2 pull = emitter.Gravity * seconds;
  // Only the strength of the pull follows the object's stretch; its direction stays that of the
  // world, however the object is turned.
  if (emitter.StaysInWorld) pull = pull * FromPictureUnits(Owner()).a * Place().World().Direction({0, 1}).Length();
  // The exponential makes drag independent of the frame rate: a drag of 1 leaves about 37% of the
  // speed after a second.
  float kept = std::exp(-emitter.Drag * seconds);
  for (Particle& particle : particles_) {
    particle.Age += seconds;
    particle.Velocity = particle.Velocity * kept + pull;
    particle.Position += particle.Velocity * seconds;
    particle.Turn += particle.Spin * seconds;
  }
  std::erase_if(particles_, [](const Particle& particle) { return particle.Age >= particle.Life; });
}

void ParticleSystem::Draw(Brush& brush) {
  if (particles_.empty() || !Emitter || Emitter->Sprites.empty()) return;
  const ParticleEmitter& emitter = *Emitter;
  Affine toPixels = brush.ToPixels * (emitter.StaysInWorld ? Place().World().Inverse() : FromPictureUnits(Owner()));
  Affine own = brush.ToPixels * FromPictureUnits(Owner());
  // The largest size at birth, in pixels on the screen.
  float pixels = std::max(emitter.Size.Low, emitter.Size.High) * std::sqrt(std::abs(own.Determinant()));
  looks_.clear();
  for (const SpriteRef& sprite : emitter.Sprites) looks_.push_back(PrepareLook(sprite, brush, pixels));

  for (const Particle& particle : particles_) {
    const Look& look = looks_[particle.Chosen % looks_.size()];
    float share = particle.Age / particle.Life;
    float size = particle.Size * emitter.SizeOverLife.At(share, 1);
    Color tint = Tint * emitter.ColorOverLife.At(share, White);
    // Other bits than for the picture, or with two pictures and two colours each picture would
    // always have the same colour.
    if (!emitter.Colors.empty()) tint = tint * emitter.Colors[(particle.Chosen >> 8) % emitter.Colors.size()];
    tint.a *= brush.Alpha;
    if (size <= 0 || tint.a <= 0 || !look.Item.Picture.Pixels) continue;

    float turn = particle.Turn * ToRadians;
    if (emitter.PointsAhead) turn += std::atan2(particle.Velocity.y, particle.Velocity.x);
    // The cosine narrows the picture and then mirrors it: at a flutter of 2, it is turned over
    // after 0.25 seconds.
    float width = size * std::cos(particle.Flutter * particle.Age * FullTurn);
    float cosine = std::cos(turn), sine = std::sin(turn);
    Affine place{cosine * width, sine * width, -sine * size, cosine * size, particle.Position.x, particle.Position.y};
    DrawItem& item = brush.Items.emplace_back(look.Item);
    // Read from the right: the picture's pixels to a unit square, to the particle's size, turn and
    // position, to the screen.
    item.Place = toPixels * place * look.ToUnit;
    item.Tint = tint;
  }
}

/// The picture as large as the largest particles begin; all share it.
ParticleSystem::Look ParticleSystem::PrepareLook(const SpriteRef& sprite, Brush& brush, float pixels) const {
  // An empty look still takes its place in looks_, and Draw skips it for having no pixels.
  if (!sprite) return {};
  float longer = std::max(sprite->Size.x, sprite->Size.y);
  SpriteLook asked{.Mode = Emitter->Mode};
  if (brush.Colors) asked.Colors = *brush.Colors;
  Rect whole{0, 0, sprite->Size.x, sprite->Size.y};
  float scale = pixels / longer;
  Look look{brush.Pictures.Draw(*sprite, whole, Affine::Stretch({scale, -scale}), asked), {}};
  look.Item.Clip = brush.Clip;

  const Rect& drawn = sprite->Drawn;
  float width = float(std::max(look.Item.Picture.Width, 1)), height = float(std::max(look.Item.Picture.Height, 1));
  // Turns y upwards, moves the middle to 0 and divides by the longer side. If a sprite of 100 × 50
  // is drawn whole in 200 × 100 pixels, pixel (0, 0) lands at (-0.5, 0.25).
  look.ToUnit = Affine::Stretch(Vec2{1, 1} / longer) * Affine{drawn.width / width,
                                                              0,
                                                              0,
                                                              -drawn.height / height,
                                                              drawn.x - sprite->Size.x / 2,
                                                              drawn.y + drawn.height - sprite->Size.y / 2};
  return look;
}

}  // namespace quillon
