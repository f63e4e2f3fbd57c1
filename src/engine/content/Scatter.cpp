/*
 * Fills the surroundings of its object once, when it wakes. Places, templates, sizes and turns
 * come from one generator started with the seed, so the number and order of the draws decide the
 * result: another draw in between would change all later copies.
 */
#include "engine/content/Scatter.h"

#include <algorithm>

#include "engine/base/Random.h"
#include "engine/scene/Transform.h"
#include "engine/types/Describe.h"

namespace engine {

// `isPlaced` is a field like the settings, so a copy of an awake object takes it along and places
// nothing again.
void Scatter::Describe(TypeBuilder& type) {
  type.Class<Scatter>()
      .Base<Component>()
      .Field("templates", &Scatter::templates)
      .Field("seed", &Scatter::seed)
      .Field("count", &Scatter::count)
      .Field("area", &Scatter::area)
      .Field("corridor", &Scatter::corridor)
      .Field("distance", &Scatter::distance)
      .Field("clearings", &Scatter::clearings)
      .Field("scale", &Scatter::scale)
      .Field("turn", &Scatter::turn)
      .Field("isPlaced", &Scatter::_isPlaced);
}

void Scatter::OnWake() {
  // The flag is set before the other checks. With an area 60 wide a corridor of 30 still passes,
  // 31 places nothing.
  if (std::exchange(_isPlaced, true) || templates.empty() || corridor > area.x / 2) return;
  constexpr int kTries = 20, kMost = 10000;
  Random random(static_cast<uint64_t>(seed));
  std::vector<Vector2> places;
  const auto isFree = [&](Vector2 place) {
    const auto isBeyond = [place](Vector2 other, float reach) {
      return (place - other).SquaredLength() >= reach * reach;
    };
    return std::all_of(places.begin(), places.end(), [&](Vector2 other) { return isBeyond(other, distance); }) &&
           std::all_of(clearings.begin(), clearings.end(), [&](Vector3 c) { return isBeyond({c.x, c.y}, c.z); });
  };
  for (int i = 0; i < std::min(count, kMost); ++i) {
    Vector2 place;
    int tries = 0;
    do {
      const float side = random.Range(0, 2) == 0 ? -1.0f : 1.0f;
      // Braces evaluate from left to right, so x is drawn before z.
      place = {side * random.Range(corridor, area.x / 2), random.Range(-area.y / 2, area.y / 2)};
    } while (!isFree(place) && ++tries < kTries);
    if (tries == kTries) continue;
    places.push_back(place);
    const Ptr<Template>& one = templates[static_cast<size_t>(random.Range(0, static_cast<int>(templates.size())))];
    const float size = random.Range(scale.x, scale.y), angle = random.Range(turn.x, turn.y);
    // Comes after the draws, so that an empty entry uses up as many as a full one.
    if (!one) continue;
    const Ref<SceneObject> copy = one->Instantiate(&Transform());
    copy->Transform().SetLocalPosition({place.x, copy->Transform().LocalPosition().y, place.y});
    copy->Transform().SetLocalRotation(Quaternion::FromEuler({0, angle, 0}) * copy->Transform().LocalRotation());
    copy->Transform().SetLocalScale(copy->Transform().LocalScale() * size);
  }
}

}  // namespace engine
