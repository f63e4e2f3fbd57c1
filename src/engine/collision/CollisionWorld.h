#pragma once

#include <span>
#include <vector>

#include "engine/collision/Collider.h"

namespace engine {

class CellGrid;

// All colliders that are switched on. Answers go by where objects are now, whether the world is stepped or not.
class CollisionWorld {
 public:
  static CollisionWorld& Current();
  CollisionWorld();
  ~CollisionWorld();

  // The first collider on a ray, triggers included. It passes through those that it begins in.
  std::optional<RayHit> Raycast(const Ray& ray, float maxDistance = kAnyDistance, LayerMask layers = kAllLayers);
  // All that it meets, the nearest first, as many as have room. Gives their number.
  size_t RaycastAll(const Ray& ray, std::span<RayHit> hits, float maxDistance = kAnyDistance,
                    LayerMask layers = kAllLayers);
  // The colliders that a turned box touches, as many as have room. Gives their number.
  size_t OverlapBox(Vector3 center, Vector3 halfSize, Quaternion rotation, std::span<Ref<Collider>> found,
                    LayerMask layers = kAllLayers);

  Vector3 Gravity() const noexcept { return _gravity; }
  void SetGravity(Vector3 gravity) { _gravity = gravity; }

  // Bodies move and colliders meet in the fixed steps, unless that is switched off; then whoever wants it steps.
  bool IsStepping() const noexcept { return _isStepping; }
  void SetStepping(bool on) { _isStepping = on; }
  void Step(float seconds);

 private:
  friend class Body;
  friend class Collider;
  // Two that touch each other within the step.
  struct Touch {
    uint64_t pair;  // of their tickets
    float time;
    Collider *a, *b;
    bool isNew, isSolid;
  };
  struct Meeting {
    float time;
    uint64_t pair;
    Ref<Collider> a, b;
  };

  void Add(Collider& collider);
  void Remove(Collider& collider);
  void NoteMove(Collider& collider);
  void SetMoving(Collider& collider, bool moving);
  void Add(Body& body);
  void Remove(Body& body);

  void Place(Collider& collider, const Bounds& box);
  void Update();
  template <class F>
  void ForEachGrid(LayerMask layers, F&& function);
  void MoveBodies(float seconds);
  void FindWays();
  void FindTouches(Collider& collider);
  void StopBodies();
  void EndStep();
  void Tell();
  static uint64_t PairOf(const Collider& a, const Collider& b);

  std::vector<CellGrid> _grids;  // one for each layer
  uint32_t _usedLayers = 0;
  std::vector<Collider*> _moved;   // since they were put into the grids
  std::vector<Collider*> _moving;  // those with a body
  std::vector<Body*> _bodies;
  std::vector<Touch> _touches;
  std::vector<uint64_t> _touching;  // the pairs of the last step, sorted
  std::vector<Meeting> _meetings;
  Vector3 _gravity{0, -9.81f, 0};
  uint32_t _lastTicket = 0;
  bool _isStepping = true, _isInStep = false;
};

}  // namespace engine
