/*
 * Keeps the switched-on colliders in a grid for each layer, answers ray and box questions from
 * them and steps the bodies. What moves is noted in a list, which Update empties into the grids
 * before a question or a step looks there. A step lets bodies go their whole way first, then looks
 * back along it for touches, stops bodies at the first solid one, keeps the touching pairs for the
 * next step and calls the handlers last. Tickets, new at each switching on, tell whether a
 * remembered pair is still the same two.
 */
#include "engine/collision/CollisionWorld.h"

#include <algorithm>
#include <bit>
#include <tuple>

#include "engine/base/App.h"
#include "engine/collision/Body.h"
#include "engine/collision/CellGrid.h"
#include "engine/scene/Scene.h"

namespace engine {

namespace {

constexpr float kFarthest = 1e6f;  // that a ray goes
constexpr float kParting = 0.01f;  // farther than that, what touched does so no more

// Lists whose members know their places.
template <class T>
void Join(std::vector<T*>& list, T& member, int& place) {
  place = static_cast<int>(list.size());
  list.push_back(&member);
}
template <class T>
void Leave(std::vector<T*>& list, int& place, int T::* itsPlace) {
  if (place < 0) return;
  const int at = std::exchange(place, -1);
  // The one that leaves has -1 by now, so when it is itself the last, it is only popped. Otherwise
  // the last one fills the gap: A leaving [A, B, C] gives [C, B], with C at place 0.
  if (list.back()->*itsPlace >= 0) {
    list[static_cast<size_t>(at)] = list.back();
    list.back()->*itsPlace = at;
  }
  list.pop_back();
}

}  // namespace

CollisionWorld& CollisionWorld::Current() { return App::Current().Static<CollisionWorld>(); }

CollisionWorld::CollisionWorld() : _grids(32) {
  SceneWorld::Current();  // its hooks for a fixed step come before
  App::Current().On(Stage::FixedSteps, [this] {
    if (_isStepping) Step(Time().fixedStep);
  });
}

CollisionWorld::~CollisionWorld() = default;

// --- who takes part ---

void CollisionWorld::Add(Collider& collider) {
  collider._world = this;
  collider._ticket = ++_lastTicket;
  collider._isNew = true;
  Join(_moved, collider, collider._moved);
}

void CollisionWorld::Remove(Collider& collider) {
  collider._world = nullptr;
  collider._ticket = 0;
  Leave(_moved, collider._moved, &Collider::_moved);
  _grids[static_cast<size_t>(collider._layer)].Remove(collider._place);
}

void CollisionWorld::NoteMove(Collider& collider) {
  if (collider._moved < 0) Join(_moved, collider, collider._moved);
}

void CollisionWorld::SetMoving(Collider& collider, bool moving) {
  if (moving == (collider._moving >= 0)) return;
  // Its last middle may be from long ago, so the next step takes the way from the body instead.
  collider._isNew = true;
  moving ? Join(_moving, collider, collider._moving) : Leave(_moving, collider._moving, &Collider::_moving);
}

void CollisionWorld::Add(Body& body) { Join(_bodies, body, body._place); }
void CollisionWorld::Remove(Body& body) { Leave(_bodies, body._place, &Body::_place); }

void CollisionWorld::Place(Collider& collider, const Bounds& box) {
  const int layer = collider.Owner().Layer();
  // Its place counts in the grid of the old layer, so it has to leave there before the layer is
  // overwritten.
  if (layer != collider._layer) _grids[static_cast<size_t>(collider._layer)].Remove(collider._place);
  collider._layer = layer;
  _grids[static_cast<size_t>(layer)].Put(collider, box, collider._place);
  _usedLayers |= 1u << layer;
}

void CollisionWorld::Update() {
  for (Collider* collider : _moved) {
    collider->_moved = -1;
    Place(*collider, collider->WorldBounds());
  }
  _moved.clear();
}

template <class F>
void CollisionWorld::ForEachGrid(LayerMask layers, F&& function) {
  // Takes the lowest bit and then clears it: 0b10100 visits layer 2, then layer 4.
  for (uint32_t left = layers.bits & _usedLayers; left != 0; left &= left - 1) {
    function(_grids[static_cast<size_t>(std::countr_zero(left))]);
  }
}

// --- questions ---

std::optional<RayHit> CollisionWorld::Raycast(const Ray& ray, float maxDistance, LayerMask layers) {
  RayHit hit;
  if (RaycastAll(ray, {&hit, 1}, maxDistance, layers) == 0) return {};
  return hit;
}

size_t CollisionWorld::RaycastAll(const Ray& ray, std::span<RayHit> hits, float maxDistance, LayerMask layers) {
  Update();
  // With a direction of length 1, distances come out in world units however long the given one
  // was.
  const Ray unit{ray.origin, ray.direction.Normalized()};
  if (hits.empty() || unit.direction == kZero) return 0;
  size_t count = 0;
  float limit = std::min(maxDistance, kFarthest);
  const auto meet = [&](Collider& collider) {
    const auto hit = collider.Cast(unit, limit);
    if (!hit) return;
    // While there is room the list grows; once full, the new hit takes the last slot, as the limit
    // already keeps out what is farther. With two slots holding 3 and 7, a hit at 5 replaces the
    // 7, and the limit falls to 5.
    size_t at = count < hits.size() ? count++ : count - 1;
    for (; at > 0 && hits[at - 1].distance > hit->distance; --at) hits[at] = std::move(hits[at - 1]);
    hits[at] = {unit.At(hit->distance), hit->normal, hit->distance, &collider};
    if (count == hits.size()) limit = hits.back().distance;
  };
  ForEachGrid(layers, [&](const CellGrid& grid) { grid.ForEachAlong(unit, limit, meet); });
  return count;
}

size_t CollisionWorld::OverlapBox(Vector3 center, Vector3 halfSize, Quaternion rotation, std::span<Ref<Collider>> found,
                                  LayerMask layers) {
  Update();
  const Shape box{center,
                  {rotation * Vector3(halfSize.x, 0, 0), rotation * Vector3(0, halfSize.y, 0),
                   rotation * Vector3(0, 0, halfSize.z)},
                  3,
                  0};
  size_t count = 0;
  const auto meet = [&](Collider& collider) {
    // Without a way the shapes are compared where they stand, so a time up to 1 means that they
    // touch now. A full span spares the test.
    if (count < found.size() && collider.TimeUntilTouched(box, {}, 0) <= 1) found[count++] = &collider;
  };
  ForEachGrid(layers, [&](const CellGrid& grid) { grid.ForEachIn(box.Bounds(), meet); });
  return count;
}

// --- steps ---

void CollisionWorld::Step(float seconds) {
  // A handler that stepped the world would change the lists that the outer step is still walking.
  if (_isInStep) throw InvalidOperationError("The collision world is in a step already.");
  _isInStep = true;
  MoveBodies(seconds);
  FindWays();
  _touches.clear();
  for (Collider* collider : _moving) FindTouches(*collider);
  StopBodies();
  EndStep();
  Tell();
  _isInStep = false;
}

void CollisionWorld::MoveBodies(float seconds) {
  // Many have the same parent.
  const Transform* parent = nullptr;
  uint32_t revision = 0;
  Matrix4 toParent;
  for (Body* body : _bodies) {
    body->_way = {};
    body->_stop = kNeverTouches;
    if (body->_kinematic || body->_rests) continue;
    const Transform* its = body->Transform().Parent();
    // The matrix is worked out again when the parent differs from the last one or has itself
    // changed since, as when a body moved earlier in this loop carries it.
    if (its != nullptr && (its != parent || its->Revision() != revision)) {
      parent = its;
      revision = its->Revision();
      toParent = its->WorldToLocal();
    }
    body->Advance(seconds, _gravity, toParent);
  }
}

// What has a body stands in its grid with all of its way.
void CollisionWorld::FindWays() {
  // The loop below places these with their whole path, so Update needn't place them first.
  std::erase_if(_moved, [](Collider* collider) {
    if (collider->_body != nullptr) collider->_moved = -1;
    return collider->_body != nullptr;
  });
  Update();
  for (Collider* collider : _moving) {
    const Shape& shape = collider->WorldShape();
    const Body& body = *collider->_body;
    // The difference of the middles also holds what code or a turning parent did to it, not just
    // the body's velocity.
    collider->_way = collider->_isNew ? body._way : shape.center - collider->_before;
    Bounds path = shape.Bounds();
    // A ball of radius 0.5 that went from x 0 to 10 has its box moved back to 5 and widened to 5.5
    // each way, which covers -0.5 to 10.5.
    path.center -= collider->_way / 2;
    path.extents += Vector3{std::abs(collider->_way.x), std::abs(collider->_way.y), std::abs(collider->_way.z)} / 2;
    Place(*collider, path);
  }
}

uint64_t CollisionWorld::PairOf(const Collider& a, const Collider& b) {
  // Sorted, so that both orders give the same number: tickets 7 and 3 become 3 in the upper half
  // and 7 in the lower.
  const auto [low, high] = std::minmax(a._ticket, b._ticket);
  return uint64_t{low} << 32 | high;
}

void CollisionWorld::FindTouches(Collider& a) {
  const auto meet = [&](Collider& b) {
    // Colliders of one body pass each other, and this also skips the collider itself. Of two with
    // bodies, the one with the lower ticket reports the pair, so it is listed once.
    if (b._body == a._body || (b._body != nullptr && b._ticket < a._ticket)) return;  // that one finds this
    if (!b._touches.Contains(a._layer) || (a.IsMesh() && b.IsMesh())) return;
    // A mesh has only its box as a shape, so it must be the still side, and the other one gets the
    // whole relative way.
    const Collider& still = a.IsMesh() ? a : b;
    Shape moving = (a.IsMesh() ? b : a).WorldShape();
    const Vector3 way = a.IsMesh() ? b._way - a._way : a._way - b._way;

    const uint64_t pair = PairOf(a, b);
    bool isNew = true;
    const auto touched = [&] { return std::binary_search(_touching.begin(), _touching.end(), pair); };
    // Back to where the relative way began. If a went from 0 to 10 and b from 20 to 12, the way is
    // 18 and a starts at -8, again 20 away from b.
    moving.center -= way;
    float time = still.TimeUntilTouched(moving, way, 0);
    if (time <= 1) {
      // It may have left at the end of the last step, and come back.
      isNew = !touched() || (time > 0 && still.TimeUntilTouched(moving, {}, kParting) > 1);
    } else {
      // No touch along the way, so look at the end. A pair of the last step holds on across a gap
      // of 0.005, but not 0.02, which keeps a small tremble from counting as a new meeting.
      moving.center += way;
      if (!touched() || still.TimeUntilTouched(moving, {}, kParting) > 1) return;
      time = 0;
      isNew = false;
    }
    _touches.push_back({pair, time, &a, &b, isNew, !a._isTrigger && !b._isTrigger});
  };
  const Bounds path = _grids[static_cast<size_t>(a._layer)].BoxAt(a._place);
  ForEachGrid(a._touches, [&](const CellGrid& grid) { grid.ForEachIn(path, meet); });
}

void CollisionWorld::StopBodies() {
  const auto forEachStop = [&](auto&& function) {
    for (const Touch& touch : _touches) {
      if (!touch.isNew || !touch.isSolid) continue;
      for (Collider* collider : {touch.a, touch.b}) {
        if (collider->_body != nullptr && !collider->_body->_kinematic) function(*collider, touch.time);
      }
    }
  };
  forEachStop([](Collider& collider, float time) {
    Body& body = *collider._body;
    if (time >= body._stop) return;
    body._stop = time;
    // From the end of its way back to the touch: a way of 10 with a touch at 0.3 gives -7.
    body._back = collider._way * (time - 1);
  });
  // What lies behind was never reached.
  std::erase_if(_touches, [](const Touch& touch) {
    const auto isBehind = [&](const Collider& collider) {
      return collider._body != nullptr && touch.time > collider._body->_stop;
    };
    return isBehind(*touch.a) || isBehind(*touch.b);
  });
  // Comes after the erasing, so only touches that were really reached stop a body. Several may
  // name the same one.
  forEachStop([](Collider& collider, float) {
    Body& body = *collider._body;
    if (!body._rests) body.Stop();
  });
}

void CollisionWorld::EndStep() {
  for (Collider* collider : _moving) {
    // Read after the stopping, so the next way begins where the body was put back to.
    collider->_before = collider->WorldShape().center;
    collider->_way = {};
    collider->_isNew = false;
  }
  _touching.clear();
  for (const Touch& touch : _touches) {
    _touching.push_back(touch.pair);
    if (touch.isNew) _meetings.push_back({touch.time, touch.pair, touch.a, touch.b});
  }
  std::sort(_touching.begin(), _touching.end());
  // Handlers hear in order of time over all bodies; equal times go by tickets, not by the order in
  // which the grids gave them.
  std::sort(_meetings.begin(), _meetings.end(),
            [](const Meeting& a, const Meeting& b) { return std::tie(a.time, a.pair) < std::tie(b.time, b.pair); });
}

// Each hook may switch off and destroy what the next meetings are about.
void CollisionWorld::Tell() {
  for (const Meeting& meeting : _meetings) {
    const Ptr<Collider> a = meeting.a.Lock(), b = meeting.b.Lock();
    // Switching off sets the ticket to 0 and switching on gives a new one, so a meeting from
    // before no longer fits.
    if (!a || !b || PairOf(*a, *b) != meeting.pair) continue;
    // Read before the first hook, so both sides hear the same kind even if that hook changes a
    // trigger.
    const bool asTrigger = a->_isTrigger || b->_isTrigger;
    a->CallHandlers(*b, asTrigger);
    if (a.IsAlive() && b.IsAlive()) b->CallHandlers(*a, asTrigger);
  }
  _meetings.clear();
}

}  // namespace engine
