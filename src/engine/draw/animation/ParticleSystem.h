#pragma once
#include <vector>

#include "engine/draw/Drawable.h"
#include "engine/draw/animation/Animated.h"
#include "engine/draw/animation/ParticleEmitter.h"
#include "engine/scene/Assets.h"

namespace quillon {

/// Sparks, dust, confetti: many small pictures that fly by themselves. An effect of several kinds is an object with a
/// system for each kind below it; all of them play, stop and begin again together. `Tint` colours a system's particles.
///
///     "ParticleSystem": { "Emitter": "confetti", "Layer": "Popup", "RemovesItself": true }
class ParticleSystem : public Drawable, public Animated {
 public:
  Asset<ParticleEmitter> Emitter;
  bool PlaysAtOnce = true;     ///< whenever its object is shown
  bool RemovesItself = false;  ///< destroys its object when it and all below it have ended
  using Members = Fields<Drawable::Members, Field<&ParticleSystem::Emitter>, Field<&ParticleSystem::PlaysAtOnce>,
                         Field<&ParticleSystem::RemovesItself>>;

  // These mean all systems below the object too.
  void Play();
  /// No more particles come; those on their way end as they would.
  void Stop();
  /// From the beginning, with nothing in the air.
  void Restart();
  /// Particles come or fly.
  bool IsPlaying() const;

  std::size_t Count() const { return particles_.size(); }  ///< for tests

  void OnEnabled() override;
  void Animate() override;
  void Draw(Brush& brush) override;

 private:
  struct Particle {
    Vec2 Position, Velocity;
    float Age, Life, Size, Turn, Spin, Flutter;
    std::uint32_t Chosen;  ///< a picture and a colour
  };
  /// A picture that particles share, and how its pixels lie in a square of the size 1 around its middle.
  struct Look {
    DrawItem Item;
    Affine ToUnit;
  };

  template <class Call>
  void ForEachBelow(const Call& call) const;
  void Begin();
  void Emit(float seconds);
  void Add(int count);
  void Move(float seconds);
  Look PrepareLook(const SpriteRef& sprite, Brush& brush, float pixels) const;

  std::vector<Particle> particles_;
  std::vector<Look> looks_;  ///< of this frame
  bool isEmitting_ = false;
  bool hasPlayed_ = false;
  float time_ = 0;  ///< since it began
  float due_ = 0;   ///< particles that the rate still owes
};

}  // namespace quillon
