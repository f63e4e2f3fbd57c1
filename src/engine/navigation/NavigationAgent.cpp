/*
 * Steers an object over navigation ground as one agent in a Detour crowd. Prepare runs before the
 * crowd moves: it enters ground if the agent is off it, searches for a way if the destination
 * needs one, and hands over settings and speed. Follow runs afterwards and brings the crowd's
 * result to the transform, or begins a link. EnterGround sets _surface, _body and _number
 * together, and a null _body means that the other two don't count. While _link is set there is no
 * body.
 */
#include "engine/navigation/NavigationAgent.h"

#include <DetourCrowd.h>

#include <algorithm>
#include <cfloat>
#include <cstring>

#include "engine/navigation/NavigationLink.h"
#include "engine/navigation/NavigationMesh.h"
#include "engine/navigation/NavigationSurface.h"
#include "engine/navigation/NavigationWorld.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"

namespace engine {
namespace {

constexpr float kNearGoal = 0.1f;    // as good as there
constexpr float kShortShift = 2;     // of a destination, which takes no new search
constexpr float kLeastSpeed = 0.3f;  // towards the place where it stops
constexpr float kTurningSpeed = 0.1f;

Vector3 Of(const float* v) { return {v[0], v[1], v[2]}; }
float FlatDistance(Vector3 a, Vector3 b) { return Vector2(a.x - b.x, a.z - b.z).Length(); }

// In the crowd, what is no number spreads from one agent to all.
float Within(float most, float value) { return std::min(most, std::max(0.0f, value)); }
// Within keeps sizes and speeds between 0 and these: a radius of 60 becomes 50, and -1 becomes 0.
// So does NaN, because std::max returns its first argument when the comparison fails.
constexpr float kLargest = 50, kFastest = 1000;

}  // namespace

void NavigationAgent::Describe(TypeBuilder& type) {
  type.Class<NavigationAgent>()
      .Base<Component>()
      .Field("agentType", &NavigationAgent::_agentType)
      .Field("areaMask", &NavigationAgent::_areaMask)
      .Field("radius", &NavigationAgent::_radius)
      .Field("radiusForObstacles", &NavigationAgent::_radiusForObstacles)
      .Field("height", &NavigationAgent::_height)
      .Field("speed", &NavigationAgent::_speed)
      .Field("acceleration", &NavigationAgent::_acceleration)
      .Field("angularSpeed", &NavigationAgent::_angularSpeed)
      .Field("stoppingDistance", &NavigationAgent::_stoppingDistance)
      .Field("baseOffset", &NavigationAgent::_baseOffset)
      .Field("flies", &NavigationAgent::_flies)
      .Field("avoidanceQuality", &NavigationAgent::_avoidanceQuality)
      .Field("crossesLinks", &NavigationAgent::_crossesLinks)
      .Single();
}

// --- on the ground and off it ---

void NavigationAgent::OnEnable() {
  NavigationWorld::Current().agents.push_back(this);
  EnterGround();
}

void NavigationAgent::OnDisable() {
  std::erase(NavigationWorld::Current().agents, this);
  _link.reset();
  ResetPath();
  LeaveGround();
}

void NavigationAgent::SetAgentType(int type) {
  if (type == std::exchange(_agentType, type) || _body == nullptr) return;
  LeaveGround();
  EnterGround();
}

// Takes the nearest place on the surfaces of its agent type and joins that surface's crowd. A
// disabled agent joins none and only has its object put there, as Warp needs it.
bool NavigationAgent::EnterGround() {
  NavigationWorld& world = NavigationWorld::Current();
  // Prepare compares these two marks and doesn't try again until the ground or the transform has
  // changed.
  _triedGround = world.GroundRevision();
  _triedPlace = Transform().Revision();
  const Vector3 feet = Transform().Position() - kUp * _baseOffset;
  // It may be in the middle of a jump.
  const float reach = _height * 2;
  NavigationPlace place;
  for (NavigationSurface* surface : world.surfaces) {
    if (surface->AgentType() != _agentType) continue;
    const NavigationPlace at = surface->Ground().Nearest(feet, {reach, reach * 2, reach}, _areaMask);
    if (!at || (place && Distance(at.position, feet) >= Distance(place.position, feet))) continue;
    place = at;
    _surface = surface;
  }
  // The loop kept the best surface in the field. It is taken out again, as _surface may only be
  // set along with _body.
  NavigationSurface* surface = std::exchange(_surface, nullptr);
  if (!place) return false;
  if (IsActiveAndEnabled()) {
    const dtCrowdAgentParams params = CrowdSettings(surface->Ground());
    _number = surface->Ground().Crowd().addAgent(&place.position.x, &params);
    // Detour answers -1 when the crowd is full. Enlarging a NavigationMesh replaces its crowd, so
    // Crowd() is asked again afterwards.
    if (_number < 0) {
      surface->EnlargeCrowd();
      _number = surface->Ground().Crowd().addAgent(&place.position.x, &params);
    }
    _surface = surface;
    _body = surface->Ground().Crowd().getEditableAgent(_number);
    // The slot may still hold corners of an agent that had it before, and RemainingDistance would
    // count them.
    _body->ncorners = 0;
    _changed = false;
  }
  Show(place.position);
  return true;
}

// Leaves _destination and _link alone, so that after a link or a change of agent type it goes on
// to the same destination. The cleared _searched makes NeedsSearch ask for a new way there.
void NavigationAgent::LeaveGround() {
  if (_body != nullptr) _surface->Ground().RemoveAgent(_number);
  _body = nullptr;
  _surface = nullptr;
  _searched.reset();
  _resting = false;
  _triedGround = 0;
}

bool NavigationAgent::Warp(Vector3 position) {
  _link.reset();
  ResetPath();
  LeaveGround();
  Transform().SetPosition(position + kUp * _baseOffset);
  return EnterGround();
}

// Quality 0 switches avoidance off, and 1 to 4 choose the settings 0 to 3 that
// NavigationMesh::MakeCrowd fills in. Without a destination or at rest it gets no update flags and
// doesn't steer around others. A radius of 0.5 gives a query range of 6.
dtCrowdAgentParams NavigationAgent::CrowdSettings(NavigationMesh& ground) const {
  const int quality = std::clamp(_avoidanceQuality, 0, 4);
  dtCrowdAgentParams params{};
  params.radius = Within(kLargest, _radius);
  params.height = Within(kLargest, _height);
  params.maxAcceleration = Within(kFastest, _acceleration);
  params.maxSpeed = Within(kFastest, _speed);
  params.collisionQueryRange = params.radius * 12;
  params.pathOptimizationRange = params.radius * 30;
  params.separationWeight = 2;
  params.obstacleAvoidanceType = static_cast<unsigned char>(std::max(quality - 1, 0));
  if (_destination && !_resting) {
    params.updateFlags =
        DT_CROWD_ANTICIPATE_TURNS | DT_CROWD_SEPARATION | DT_CROWD_OPTIMIZE_VIS | DT_CROWD_OPTIMIZE_TOPO;
    if (quality > 0) params.updateFlags |= DT_CROWD_OBSTACLE_AVOIDANCE;
  }
  params.queryFilterType = ground.FilterFor(_areaMask);
  return params;
}

void NavigationAgent::SetResting(bool resting) {
  _changed = _changed || _resting != resting;
  _resting = resting;
}

// --- the way ---

bool NavigationAgent::SetDestination(Vector3 destination) {
  if (!IsPlace(destination)) {
    ResetPath();
    return false;
  }
  _changed = _changed || !_destination;
  _destination = destination;
  return IsOnGround();
}

Vector3 NavigationAgent::Destination() const { return _destination ? *_destination : Transform().Position(); }

bool NavigationAgent::IsWalking() const { return _body != nullptr && _body->targetState == DT_CROWDAGENT_TARGET_VALID; }
bool NavigationAgent::HasPath() const { return _resting || IsWalking() || (_link && _destination); }

// Small shifts of the destination are ignored in proportion to its distance: a shift of 4 needs no
// search at 50 away, but does at 30.
bool NavigationAgent::NeedsSearch() const {
  if (!_destination || _body == nullptr) return false;
  if (!_searched) return true;
  // The farther away it is, the less it matters where exactly.
  const float moved = Distance(*_searched, *_destination);
  if (moved > kNearGoal && moved > 0.1f * Distance(Of(_body->npos), *_destination)) return true;
  // A lost or short way is searched for again only once the ground has changed, else the same
  // search would be repeated in vain.
  const bool lost = !_resting && (_body->targetState == DT_CROWDAGENT_TARGET_NONE ||
                                  _body->targetState == DT_CROWDAGENT_TARGET_FAILED);
  return (lost || _short) && _searchedGround != NavigationWorld::Current().GroundRevision();
}

bool NavigationAgent::IsPathPending() const {
  if (!_destination || _link) return false;
  return _body == nullptr || NeedsSearch() ||
         (_body->targetState >= DT_CROWDAGENT_TARGET_REQUESTING &&
          _body->targetState <= DT_CROWDAGENT_TARGET_WAITING_FOR_PATH);
}

void NavigationAgent::Search() {
  const Vector3 goal = *_destination;
  // Tried before MaySearch is asked, since it needs no search. When MaySearch refuses, _searched
  // stays as it was, so NeedsSearch asks again next time.
  if (MoveEnd(goal)) return;
  NavigationWorld& world = NavigationWorld::Current();
  if (!world.MaySearch()) return;
  NavigationMesh& ground = _surface->Ground();
  NavigationPlace place;
  for (const float reach : {2.0f, 30.0f}) {
    if (!place) place = ground.Nearest(goal, {reach, reach * 2, reach}, _areaMask);
  }
  _searched = goal;
  _searchedGround = world.GroundRevision();
  _shifted = 0;
  _short = !place || FlatDistance(place.position, goal) > kNearGoal;
  SetResting(false);
  if (!place) {
    ground.Crowd().resetMoveTarget(_number);
  } else if (!GoStraight(place.position)) {
    ground.Crowd().requestMoveTarget(_number, place.polygon, &place.position.x);
  }
}

// A destination that has moved a little only moves the end of the path.
bool NavigationAgent::MoveEnd(Vector3 goal) {
  // Shifts add up in _shifted until a search clears them. With the goal 10 away the limit is 5: a
  // first shift of 3 is taken, a second makes 6 and needs a search. Without an earlier search the
  // distance is infinite and fails the test.
  const float moved = _searched ? Distance(*_searched, goal) : INFINITY;
  const bool isShort = _shifted + moved < std::max(kShortShift, Distance(Of(_body->npos), goal) / 2);
  const bool hasPath = (IsWalking() || _resting) && !_short && !_body->partial;
  if (!isShort || !hasPath) return false;
  NavigationMesh& ground = _surface->Ground();
  _body->corridor.moveTargetPosition(&goal.x, &ground.Query(), ground.Crowd().getFilter(_body->params.queryFilterType));
  const float* end = _body->corridor.getTarget();
  // The end slides over the ground and may stick at an edge short of the goal. Then only a search
  // finds the way round.
  if (!(FlatDistance(Of(end), goal) < kNearGoal)) return false;
  _body->targetRef = _body->corridor.getLastPoly();
  std::memcpy(_body->targetPos, end, sizeof _body->targetPos);
  _shifted += moved;
  _searched = goal;
  return true;
}

// On open ground there is a better way than over the middles of polygons, and it is found sooner.
bool NavigationAgent::GoStraight(Vector3 end) {
  NavigationMesh& ground = _surface->Ground();
  dtPolyRef polygons[64];
  dtRaycastHit hit{};
  hit.path = polygons;
  hit.maxPath = std::size(polygons);
  const dtQueryFilter* filter = ground.Crowd().getFilter(_body->params.queryFilterType);
  ground.Query().raycast(_body->corridor.getFirstPoly(), _body->npos, &end.x, filter, 0, &hit);
  if (hit.t != FLT_MAX || hit.pathCount == 0) return false;
  Vector3 met{INFINITY, 0, 0};  // the same place may belong to several polygons
  ground.Query().closestPointOnPoly(polygons[hit.pathCount - 1], &end.x, &met.x, nullptr);
  // The ray ignores height and may have ended on a floor below the end, which this distance in
  // three dimensions turns down. It also catches a list that was full before the end.
  if (!(Distance(met, end) < kNearGoal)) return false;
  Take({polygons, static_cast<size_t>(hit.pathCount)}, end);
  return true;
}

// Makes the crowd follow these polygons at once, as though its own search had just succeeded. They
// mustn't be empty and have to begin with the polygon under the agent, which GoStraight and
// SetPath see to.
void NavigationAgent::Take(std::span<const uint32_t> polygons, Vector3 end) {
  _body->corridor.setCorridor(&end.x, polygons.data(), static_cast<int>(polygons.size()));
  _body->targetState = DT_CROWDAGENT_TARGET_VALID;
  _body->targetRef = polygons.back();
  std::memcpy(_body->targetPos, &end, sizeof _body->targetPos);
  _body->targetPathqRef = DT_PATHQ_INVALID;
  _body->targetReplan = false;
  _body->partial = false;
}

void NavigationAgent::ResetPath() {
  _destination.reset();
  _searched.reset();
  _changed = true;
  _resting = false;
  if (_body == nullptr) return;
  _surface->Ground().Crowd().resetMoveTarget(_number);
}

// Adds up the corners that the crowd knows, then a straight line to the target, so far from the
// end it may be too short. Corners after 3 and 4 more, with the target 10 beyond, give 17.
float NavigationAgent::RemainingDistance() const {
  if (!_destination) return 0;
  if (!IsWalking() && !_resting) return INFINITY;
  float length = 0;
  Vector3 at = Of(_body->npos);
  const auto go = [&](Vector3 to) { length += Distance(std::exchange(at, to), to); };
  for (int i = 0; i < _body->ncorners; ++i) go(Of(&_body->cornerVerts[i * 3]));
  // The crowd knows the next few corners only.
  if (_resting || _body->ncorners == 0 || (_body->cornerFlags[_body->ncorners - 1] & DT_STRAIGHTPATH_END) == 0) {
    go(Of(_body->corridor.getTarget()));
  }
  return length;
}

NavigationPath NavigationAgent::Path() const {
  NavigationPath path;
  if (!IsWalking() && !_resting) return path;
  const dtPathCorridor& corridor = _body->corridor;
  path.polygons.assign(corridor.getPath(), corridor.getPath() + corridor.getPathCount());
  // Besides start and end, corners lie on the edges between polygons: 3 polygons have 2 such
  // edges, so at most 4 corners.
  path.corners.resize(path.polygons.size() + 1);
  int count = 0;
  _surface->Ground().Query().findStraightPath(corridor.getPos(), corridor.getTarget(), corridor.getPath(),
                                              corridor.getPathCount(), &path.corners[0].x, nullptr, nullptr, &count,
                                              static_cast<int>(path.corners.size()));
  path.corners.resize(static_cast<size_t>(count));
  return path;
}

void NavigationAgent::SetPath(const NavigationPath& path) {
  if (path.corners.empty()) return ResetPath();
  const Vector3 end = path.corners.back();
  if (!_destination || FlatDistance(*_destination, end) > kNearGoal) SetDestination(end);
  if (_body == nullptr || path.polygons.empty() || path.polygons[0] != _body->corridor.getFirstPoly()) return;
  const dtNavMeshQuery& query = _surface->Ground().Query();
  const dtQueryFilter* filter = _surface->Ground().Crowd().getFilter(_body->params.queryFilterType);
  for (const uint32_t polygon : path.polygons) {
    if (!query.isValidPolyRef(polygon, filter)) return;
  }
  Take(path.polygons, end);
  _searched = _destination;
  _searchedGround = NavigationWorld::Current().GroundRevision();
  _short = false;
  _shifted = 0;
  SetResting(false);
}

// --- moving ---

Vector3 NavigationAgent::NextPosition() const {
  return _body != nullptr ? Of(_body->npos) + kUp * _baseOffset : Transform().Position();
}

void NavigationAgent::SetNextPosition(Vector3 position) {
  if (_body == nullptr || !IsPlace(position)) return;
  const Vector3 feet = position - kUp * _baseOffset;
  NavigationMesh& ground = _surface->Ground();
  // This goes along the ground and stops at its edge, so npos is taken from the corridor, not from
  // the argument.
  _body->corridor.movePosition(&feet.x, &ground.Query(), ground.Crowd().getFilter(_body->params.queryFilterType));
  std::memcpy(_body->npos, _body->corridor.getPos(), sizeof _body->npos);
}

Vector3 NavigationAgent::Velocity() const {
  if (_link && _crossesLinks && !_stopped) return (_link->end - _link->start).Normalized() * _speed;
  return _body != nullptr ? Of(_body->vel) : kZero;
}

void NavigationAgent::SetVelocity(Vector3 velocity) {
  if (_body != nullptr && IsPlace(velocity)) std::memcpy(_body->vel, &velocity, sizeof _body->vel);
}

Vector3 NavigationAgent::DesiredVelocity() const { return _body != nullptr ? Of(_body->nvel) : kZero; }

void NavigationAgent::Prepare(float delta) {
  // Without this return the agent would enter the nearest ground in the middle of its link.
  if (_link) {
    if (_crossesLinks && !_stopped) Cross(delta);
    return;
  }
  if (_body == nullptr) {
    if (_triedGround == NavigationWorld::Current().GroundRevision() && _triedPlace == Transform().Revision()) return;
    if (!EnterGround()) return;
  }
  if (NeedsSearch()) Search();
  const float speed = Steer();
  // Comes after Search and Steer, as both may change _resting and with it the flags. CrowdSettings
  // writes the full speed, so the one from Steer has to follow.
  if (std::exchange(_changed, false)) _body->params = CrowdSettings(_surface->Ground());
  _body->params.maxSpeed = Within(kFastest, speed);
}

// Lets it rest at its destination until that has moved away. The answer is how fast it may be now.
float NavigationAgent::Steer() {
  if (!IsWalking() && !_resting) return _stopped ? 0 : _speed;
  float speed = _speed;
  bool rests = _stopped;
  const float stopping = std::max(_stoppingDistance, kNearGoal);
  // The way it needs to brake: 0.77 at speed 3.5 and acceleration 8. Beyond this and the stopping
  // distance it needn't slow down.
  const float braking = _speed * _speed / std::max(_acceleration, 0.1f) / 2;
  if (!_stopped && Distance(Of(_body->npos), Of(_body->corridor.getTarget())) < stopping + braking) {
    const float left = RemainingDistance() - stopping;
    // Rest begins at 0 but ends only beyond 0.1, so that it doesn't flicker between the two.
    rests = left <= (_resting ? kNearGoal : 0);
    // The speed from which it can just stop in time: 0.25 left at acceleration 8 allows 2.
    speed = std::min(speed, std::max(std::sqrt(2 * _acceleration * std::max(left, 0.0f)), kLeastSpeed));
  }
  if (rests != _resting) {
    SetResting(rests);
    // The corridor stays, so it can walk on later. Without a target the crowd no longer works out
    // dvel, and the old one would carry the agent on.
    _body->targetState = rests ? DT_CROWDAGENT_TARGET_NONE : DT_CROWDAGENT_TARGET_VALID;
    if (rests) std::fill_n(_body->dvel, 3, 0.0f);
  }
  return speed;
}

void NavigationAgent::Follow(float delta) {
  if (_body == nullptr) return;
  if (_body->state == DT_CROWDAGENT_STATE_INVALID) return LeaveGround();
  if (_body->state == DT_CROWDAGENT_STATE_OFFMESH) return BeginLink();
  if (!_flies) {
    const Vector3 place = Of(_body->npos), free = NavigationWorld::Current().BesideObstacles(*this, place);
    if (free != place) SetNextPosition(free + kUp * _baseOffset);
  }
  const Vector3 ahead = Of(_body->nvel);
  if (!_resting && Vector2(ahead.x, ahead.z).SquaredLength() > kTurningSpeed * kTurningSpeed) {
    const Quaternion rotation = Transform().Rotation(), goal = Quaternion::Look({ahead.x, 0, ahead.z});
    const float angle = Angle(rotation, goal);
    const float turn = _angularSpeed * delta;
    // At 120 degrees a second and a delta of 0.05 it may turn 6, a fifth of an angle of 30.
    if (angle > 0.1f) Transform().SetRotation(angle <= turn ? goal : Slerp(rotation, goal, turn / angle));
  }
  Show(Of(_body->npos));
}

void NavigationAgent::Show(Vector3 feet) {
  const Vector3 position = feet + kUp * _baseOffset;
  if (position != Transform().Position()) Transform().SetPosition(position);
}

// --- links ---

void NavigationAgent::BeginLink() {
  // The crowd has moved the path on to the far end, and left the corner at which it found the link.
  Crossing crossing{{}, Of(_body->npos), Of(_body->corridor.getPos())};
  for (int i = 0; i < DT_CROWDAGENT_MAX_CORNERS; ++i) {
    if ((_body->cornerFlags[i] & DT_STRAIGHTPATH_OFFMESH_CONNECTION) == 0) continue;
    const auto* connection = _surface->Ground().Tiles().getOffMeshConnectionByRef(_body->cornerPolys[i]);
    for (NavigationLink* link : NavigationWorld::Current().links) {
      // When no enabled link has this id, crossing.link stays empty and the crossing goes on with
      // its two points.
      if (connection != nullptr && static_cast<uint32_t>(link->InstanceId()) == connection->userId) {
        crossing.link = Ref<NavigationLink>(link);
      }
    }
    break;
  }
  // Only now, since the crossing is read from the body and the surface, which this lets go.
  LeaveGround();
  _link = crossing;
}

void NavigationAgent::Cross(float delta) {
  const Vector3 end = _link->end + kUp * _baseOffset;
  const Vector3 way = end - Transform().Position();
  const float step = _speed * delta;
  if (way.Length() <= step) return CompleteLink();
  Transform().SetPosition(Transform().Position() + way.Normalized() * step);
}

// The velocity is worked out before _link goes, and the position is set before EnterGround, which
// looks around it. The agent keeps its pace without the vertical part, and Prepare then searches
// onward.
void NavigationAgent::CompleteLink() {
  if (!_link) return;
  const Vector3 velocity = (_link->end - _link->start).Normalized() * _speed;
  Transform().SetPosition(_link->end + kUp * _baseOffset);
  _link.reset();
  if (EnterGround()) SetVelocity({velocity.x, 0, velocity.z});
}

}  // namespace engine
