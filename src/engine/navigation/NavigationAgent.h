#pragma once

#include <algorithm>
#include <optional>
#include <span>
#include <vector>

#include "engine/base/Math.h"
#include "engine/scene/Component.h"

struct dtCrowdAgent;
struct dtCrowdAgentParams;

namespace engine {

class NavigationLink;
class NavigationMesh;
class NavigationSurface;

// What is left of a way: the corners, the first of which is where the agent stands, and the ground that it crosses.
struct NavigationPath {
  std::vector<Vector3> corners;
  std::vector<uint32_t> polygons;
};

// Moves its object over the ground of the navigation surfaces of its agent type, around others. While it's on the
// ground the object's position and, as long as it moves, its rotation are the agent's: whoever wants it elsewhere warps
// it. Switched off it forgets its way and leaves the object alone. An agent away from all ground waits until there is
// some.
class NavigationAgent : public Component {
 public:
  static void Describe(TypeBuilder& type);

  void SetAgentType(int type);
  float Radius() const noexcept { return _radius; }
  void SetRadius(float radius) { Set(_radius, radius); }
  // What obstacles leave free around it. Somebody large is wider for them than in a crowd, which doesn't hold him up.
  float RadiusForObstacles() const noexcept { return std::max(_radius, _radiusForObstacles); }
  void SetRadiusForObstacles(float radius) { _radiusForObstacles = radius; }
  float Height() const noexcept { return _height; }
  float Speed() const noexcept { return _speed; }
  void SetSpeed(float speed) { Set(_speed, speed); }
  float Acceleration() const noexcept { return _acceleration; }
  void SetAcceleration(float acceleration) { Set(_acceleration, acceleration); }
  // Degrees a second.
  float AngularSpeed() const noexcept { return _angularSpeed; }
  // How far from its destination it may stop.
  float StoppingDistance() const noexcept { return _stoppingDistance; }
  void SetStoppingDistance(float distance) { _stoppingDistance = distance; }
  // Height of the object above the ground.
  float BaseOffset() const noexcept { return _baseOffset; }
  void SetBaseOffset(float offset) { _baseOffset = offset; }
  // From 0, where it avoids nobody, to 4.
  void SetAvoidanceQuality(int quality) { Set(_avoidanceQuality, quality); }

  // Whether it stands on ground or is on a link.
  bool IsOnGround() const noexcept { return _body != nullptr || _link; }
  // The point that it was sent to; where it is when it wasn't sent anywhere. A point away from the ground stands for
  // the nearest one on it. False when the agent isn't on the ground: then it goes there once it is.
  bool SetDestination(Vector3 destination);
  Vector3 Destination() const;
  bool IsPathPending() const;
  bool HasPath() const;
  void ResetPath();
  NavigationPath Path() const;
  // Goes this way; where it isn't there any more, another one to the same end.
  void SetPath(const NavigationPath& path);
  // Along the path; infinite while there is none yet, 0 without a destination.
  float RemainingDistance() const;
  // A stopped agent keeps its path.
  bool IsStopped() const noexcept { return _stopped; }
  void SetStopped(bool stopped) { _stopped = stopped; }

  // Where the object will be put next. Setting it moves the agent over the ground towards that place.
  Vector3 NextPosition() const;
  void SetNextPosition(Vector3 position);
  Vector3 Velocity() const;
  void SetVelocity(Vector3 velocity);
  Vector3 DesiredVelocity() const;  // along the path, with regard to others

  // Puts the object onto the ground nearest to a point and forgets the path; also while it is switched off. False when
  // there is no ground near: then it is at the point itself.
  bool Warp(Vector3 position);

  // Links. With automatic crossing the agent goes straight to the link's end. Else it stands still, and its object
  // belongs to whoever moves it, until CompleteLink puts it on the ground at the end.
  struct Crossing {
    Ref<NavigationLink> link;  // none when it has gone meanwhile
    Vector3 start, end;        // on the ground
  };
  void SetCrossesLinks(bool on) { _crossesLinks = on; }
  const std::optional<Crossing>& CurrentLink() const noexcept { return _link; }
  void CompleteLink();

  void OnEnable() override;
  void OnDisable() override;

 private:
  friend class NavigationSurface;
  friend class NavigationWorld;

  template <class T>
  void Set(T& setting, T value) {
    _changed = _changed || setting != value;
    setting = value;
  }

  // In a frame: before the crowd moves, and after.
  void Prepare(float delta);
  void Follow(float delta);

  bool EnterGround();
  void LeaveGround();
  dtCrowdAgentParams CrowdSettings(NavigationMesh& ground) const;
  void SetResting(bool resting);
  bool IsWalking() const;  // it has a whole path and follows it
  bool NeedsSearch() const;
  void Search();
  bool MoveEnd(Vector3 goal);
  bool GoStraight(Vector3 end);
  void Take(std::span<const uint32_t> polygons, Vector3 end);
  float Steer();
  void BeginLink();
  void Cross(float delta);
  void Show(Vector3 ground);

  int _agentType = 0;
  int _areaMask = -1;  // a bit for each area that it may walk on
  float _radius = 0.5f, _radiusForObstacles = 0, _height = 2;
  float _speed = 3.5f, _acceleration = 8, _angularSpeed = 120;
  float _stoppingDistance = 0, _baseOffset = 0;
  bool _flies = false;  // over obstacles
  int _avoidanceQuality = 4;
  bool _crossesLinks = true;

  bool _stopped = false;
  bool _changed = false;                // settings that the crowd has to hear of
  std::optional<Vector3> _destination;  // that it was sent to
  std::optional<Vector3> _searched;     // for which it has looked for a way
  bool _short = false;                  // the way ends away from the destination
  bool _resting = false;                // it has a path and doesn't walk: it has arrived or is stopped
  float _shifted = 0;                   // how far the path's end was moved since the search
  uint32_t _searchedGround = 0, _triedGround = 0, _triedPlace = 0;
  std::optional<Crossing> _link;

  NavigationSurface* _surface = nullptr;  // with the next two: none away from the ground
  dtCrowdAgent* _body = nullptr;
  int _number = 0;  // in the crowd
};

}  // namespace engine
