#pragma once

#include <vector>

#include "engine/motion/AnimationCurve.h"
#include "engine/motion/Gradient.h"
#include "engine/motion/Motion.h"
#include "engine/particles/Course.h"
#include "engine/particles/NumberRange.h"
#include "engine/picture/Material.h"
#include "engine/picture/Visual.h"
#include "engine/scene/AuthoredEvent.h"
#include "engine/scene/Component.h"

namespace engine {

class Mesh;

// Whether particles stay where they are when their system moves.
ENGINE_ENUM(ParticleSpace, World, Local);
// A ball of wool in the scene's light, a spot that fades towards its rim, a plain disc, a ring.
ENGINE_ENUM(ParticleLook, Puff, Soft, Disc, Ring);

struct ParticleBurst {
  static void Describe(TypeBuilder& type);
  float time = 0;  // seconds after the start
  NumberRange count = 10;
};

// Sends out particles: smoke, sparks, steam. Systems on objects below belong to it: they play, pause, stop and end
// together.
//
//   {"type": "engine.ParticleSystem", "rate": 12, "life": [0.8, 1.2], "speed": [1, 1.5], "spread": 15,
//    "size": [0.4, 0.7], "sizeOverLife": [[0, 0.3], [1, 1]], "colors": ["#FFF3DC", "#FFF3DC00"]}
class ParticleSystem : public Component, private MotionPart, private Visual {
 public:
  static void Describe(TypeBuilder& type);
  ParticleSystem() : MotionPart(MotionOrder::Particles) {}

  // Goes on after a pause; otherwise begins anew, while particles that are under way go on.
  void Play();
  void Pause();
  // Lets go on what was paused; what had ended stays so.
  void Resume();
  // Sends out no more. What is under way goes on to its end.
  void Stop();
  // Takes away all particles.
  void Clear();
  // At once, on top of what it sends out by itself.
  void Emit(int count);
  // Takes along what is under way when the whole world is elsewhere at once.
  void Shift(Vector3 way);

  bool IsPlaying() const noexcept { return _isPlaying; }  // it alone sends out particles, or will
  bool IsPaused() const noexcept { return _isPaused; }
  // Whether it plays or has particles, or one below does.
  bool IsAlive() const;
  size_t Count() const noexcept { return _particles.size(); }
  // Of all its particles; without any, those that it had last.
  Bounds WorldBounds() const;

  // When nothing is alive any more, once for each time that it played. Whoever hears it may destroy it or play it
  // again. Being switched off ends it without a word. A pooled object goes back with
  // "stopped": {"target": "#", "operation": "Release"}.
  AuthoredEvent<> stopped;

  bool playAutomatically = true;  // whenever it is switched on

  // How many. A system without a rate ends after its last burst.
  float duration = 0;  // seconds; 0 until it is stopped
  float rate = 0;      // a second
  float rateMultiplier = 1;
  std::vector<ParticleBurst> bursts;
  int limit = 500;  // at the same time

  // Where to. Lengths and directions are the object's, and its scale counts.
  Vector3 area;            // half the size of the ball in which they begin
  Vector3 direction{kUp};  // without one, away from the middle of that ball
  float spread = 0;        // degrees on each side; 180 is everywhere
  NumberRange speed = 1;
  float gravity = 0;  // units a second, each second, down in the world
  float drag = 0;     // the part of their speed that they lose each second, roughly
  ParticleSpace space = ParticleSpace::World;
  bool unscaled = false;  // follows real time, also while the game stands still

  // What each is like.
  NumberRange life = 1;                  // seconds
  NumberRange size = 1, rotation, spin;  // the last two in degrees, and degrees a second
  // Over life, taken when it is switched on and when it plays.
  AnimationCurve sizeOverLife;
  Gradient colors;
  Color color = kWhite;  // multiplied with the others, at any time

  ParticleLook look = ParticleLook::Puff;
  float glow = 0;          // 1 adds its light to what is behind instead of covering it
  float stretch = 0;       // as long as it flies in so many seconds
  bool flat = false;       // lies on the ground instead of facing the camera
  Ptr<Mesh> mesh;          // instead of such a look: solid, tumbling
  Ptr<Material> material;  // of the mesh, or of squares

  void OnEnable() override;
  void OnDisable() override;

 private:
  struct Particle {
    Vector3 position;
    float age;  // from 0 to 1
    Vector3 velocity;
    float pace;  // by which it ages in a second
    float size, rotation, spin;
    Vector3 axis;  // around which it tumbles
  };

  // For this one and all below.
  template <class F>
  void ForEach(F&& function);
  void Begin();
  void Prepare();
  bool IsAliveAlone() const noexcept { return _isPlaying || !_particles.empty(); }

  void Move(const MotionStep& step) override;
  void MoveParticles(float seconds);
  void EmitFor(float seconds);
  void Emit(int count, float ago, Vector3 offset);
  void Measure();

  void Draw(View& view) const override;

  std::vector<Particle> _particles;
  std::vector<bool> _burstsDone;
  Course _course;
  Ptr<Material> _ownMaterial;
  bool _isPlaying = false, _isPaused = false;
  float _time = 0;
  float _owed = 0;  // of the next particle
  Vector3 _lastPosition;
  Bounds _bounds;  // in the particles' space
};

}  // namespace engine
