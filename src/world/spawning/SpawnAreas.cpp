/*
 * Computes the points of a spawner's area in the spawner's own space. The circle spreads them at
 * random, in a spiral or in rings, and goes through Sector to turn a part of the angle and a
 * radius into a point. The rectangle lays out centred lines, and the anchors area gathers the ends
 * of the transform tree below the spawner. Results depend on the fields and arguments alone, but
 * for the random mode, which draws from the shared generator.
 */
#include "world/spawning/SpawnAreas.h"

#include <cmath>

#include "engine/base/Random.h"
#include "engine/scene/Transform.h"
#include "engine/types/Describe.h"

namespace vantor {

using engine::Vector3;
using Points = std::vector<Vector3>;

namespace {

// Of a full turn: whatever follows in such steps never comes to lie on a line.
constexpr float kGoldenTurn = 2.3999631f / (2 * std::numbers::pi_v<float>);

// Rounds down also below 0, so -0.25 gives 0.75 and stays a valid part of a turn.
float Fraction(float value) { return value - std::floor(value); }

}  // namespace

// --- circle ---

struct EntitySpawnerCircleArea::Sector {
  float start, angle;  // radians, from the right to the left
  float innerRadius, outerRadius;

  Vector3 At(float turn, float radius) const {
    const float theta = start + turn * angle;
    return {radius * std::cos(theta), 0, radius * std::sin(theta)};
  }
  // Where this part of the area lies further inside.
  float RadiusOf(float part) const {
    const float inner = innerRadius * innerRadius;
    // The square root makes equal parts cover equal areas, else points would crowd near the
    // centre. From 0 to 10 a part of 0.25 gives radius 5, which encloses a quarter of the disc.
    return std::sqrt(inner + part * (outerRadius * outerRadius - inner));
  }
};

void EntitySpawnerCircleArea::Describe(engine::TypeBuilder& type) {
  type.Class<EntitySpawnerCircleArea>()
      .Field("_innerRadius", &EntitySpawnerCircleArea::_innerRadius)
      .Field("_outerRadius", &EntitySpawnerCircleArea::_outerRadius)
      .Field("_angleRange", &EntitySpawnerCircleArea::_angleRange)
      .Field("_distributionMode", &EntitySpawnerCircleArea::_distributionMode)
      .Field("_minSpacing", &EntitySpawnerCircleArea::_minSpacing);
}

void EntitySpawnerCircleArea::Validate(const engine::ContentChecks::Tell& tell) const {
  if (_innerRadius < 0 || _outerRadius < _innerRadius) tell("The outer radius is the larger one, and none is below 0.");
  if (_minSpacing < 0) tell("The spacing isn't below 0.");
}

Points EntitySpawnerCircleArea::GetLocalSpawnPositions(int amount, const engine::Transform&) const {
  // The 90 degrees make an angle of 0 point along z. A range from -90 to 90 runs from 0 to pi, so
  // from x over z to -x.
  const float start = (_angleRange.x + 90) / engine::kDegrees, end = (_angleRange.y + 90) / engine::kDegrees;
  const Sector sector{start, end - start, _innerRadius, _outerRadius};
  // With equal radii there is no area to fill, and PolarGrid would give no points. Both
  // deterministic modes then space them evenly along the arc.
  const bool isLine = std::abs(_outerRadius - _innerRadius) < 0.00001f;
  const float count = static_cast<float>(amount);

  if (!isLine && _distributionMode == DistributionMode::DeterministicPolarGrid) {
    return PolarGrid(sector, amount, _minSpacing);
  }
  Points points;
  for (int i = 0; i < amount; ++i) {
    const float index = static_cast<float>(i);
    if (_distributionMode == DistributionMode::RandomUniform) {
      const float turn = engine::SharedRandom().Value();
      points.push_back(sector.At(turn, isLine ? _innerRadius : sector.RadiusOf(engine::SharedRandom().Value())));
    } else if (isLine) {
      // The half step keeps the ends free: 4 points stand at 1/8, 3/8, 5/8 and 7/8 of the angle,
      // so the first and last don't meet on a full circle.
      points.push_back(sector.At((index + 0.5f) / count, _innerRadius));
    } else if (_distributionMode == DistributionMode::DeterministicFibonacci) {
      // Each point stands in the middle of an equal share of the area. Two points from radius 0 to
      // 10 have parts of 0.25 and 0.75, so radii of 5 and about 8.66.
      points.push_back(sector.At(Fraction(index * kGoldenTurn), sector.RadiusOf((index + 0.5f) / count)));
    }
  }
  return points;
}

// Rings as far apart as the points on them, each with points by its length.
Points EntitySpawnerCircleArea::PolarGrid(const Sector& sector, int count, float minSpacing) {
  const float inner = sector.innerRadius, outer = sector.outerRadius, total = static_cast<float>(count);
  const float area = sector.angle * (outer * outer - inner * inner) / 2;
  // An angle range that runs backward has an area below 0 and gets no points either.
  if (count <= 0 || area <= 0) return {};
  // This is the side of the square that each point would have to itself.
  const float ringSpacing = std::max(std::sqrt(area / total), minSpacing);
  // A ring lies closer than that, since its points stand before the gaps of the next one.
  const float rings = std::clamp(std::nearbyint((outer - inner) / (ringSpacing * 0.8660254f)), 1.f, total);
  const int ringCount = static_cast<int>(rings);
  const float step = (outer - inner) / rings;
  // The term in brackets is the sum of the radii of the rings, so this divides their whole length
  // by the number of points. In the same example that is 2 * pi * 10 / 10, or about 6.28.
  const float spacing = std::max(sector.angle * (inner * rings + step * rings * rings / 2) / total, minSpacing);

  Points points;
  float carried = 0;  // parts of points that earlier rings would have had room for
  int left = count;
  for (int ring = 0; ring < ringCount; ++ring) {
    const float radius = inner + (static_cast<float>(ring) + 0.5f) * step;
    const float room = std::max(1.f, sector.angle * radius / spacing);
    const int most = left - (ringCount - ring - 1);  // at least one for each later ring
    int onRing = static_cast<int>(room);
    // Cut-off parts add up until they make a point: rooms of 2.4 and 2.7 give 2 and then 3, with
    // 0.1 left over.
    carried += room - static_cast<float>(onRing);
    if (carried >= 1 && onRing < most) {
      ++onRing;
      --carried;
    }
    // The last ring takes what is left, so the sum is the count even where the least spacing has
    // room for fewer. The 10 points of the example come out as 2 and 8.
    onRing = ring == ringCount - 1 ? std::max(left, 1) : std::clamp(onRing, 1, std::max(most, 1));
    left -= onRing;

    const float share = 1 / static_cast<float>(onRing);
    // The start depends on the radius, so that the rings don't all begin at the same angle.
    const float phase = Fraction(Fraction(radius * kGoldenTurn) + 0.5f * share);
    for (int i = 0; i < onRing; ++i) {
      // A point beyond the end of the sector comes in again at its start.
      points.push_back(sector.At(Fraction(phase + static_cast<float>(i) * share), radius));
    }
  }
  return points;
}

// --- rectangle ---

void EntitySpawnerRectArea::Describe(engine::TypeBuilder& type) {
  type.Class<EntitySpawnerRectArea>()
      .Field("_byRow", &EntitySpawnerRectArea::_byRow)
      .Field("_entitiesPerRow", &EntitySpawnerRectArea::_entitiesPerRow)
      .Field("_entitiesPerColumn", &EntitySpawnerRectArea::_entitiesPerColumn)
      .Field("_distanceBetweenEntities", &EntitySpawnerRectArea::_distanceBetweenEntities)
      .Field("_useTwoDistances", &EntitySpawnerRectArea::_useTwoDistances)
      .Field("_secondaryDistanceBetweenEntities", &EntitySpawnerRectArea::_secondaryDistanceBetweenEntities);
}

void EntitySpawnerRectArea::Validate(const engine::ContentChecks::Tell& tell) const {
  if (_entitiesPerRow < 1 || _entitiesPerColumn < 1) tell("A line has one entity at least.");
  if (_distanceBetweenEntities < 0.01f) tell("Entities stand 0.01 m apart at least.");
  if (_secondaryDistanceBetweenEntities < 0.001f) tell("Lines stand 0.001 m apart at least.");
}

Points EntitySpawnerRectArea::GetLocalSpawnPositions(int amount, const engine::Transform&) const {
  // A line length of 0 would make the divisions below fail.
  const int perLine = std::max(_byRow ? _entitiesPerRow : _entitiesPerColumn, 1);
  const float distance = _distanceBetweenEntities;
  const float lineDistance = _useTwoDistances ? _secondaryDistanceBetweenEntities : distance;
  // Rounds up: 7 entities with 3 in a line need 3 lines.
  const int lines = amount > 0 ? (amount - 1) / perLine + 1 : 0;
  Points points;
  for (int i = 0; i < amount; ++i) {
    // The last line may be shorter and is centred by its own number, so a single entity in it
    // stands in the middle.
    const int line = i / perLine, inThisLine = std::min(amount - line * perLine, perLine);
    // With 3 in a line and a distance of 2 this gives -2, 0 and 2.
    const float along = (static_cast<float>(i % perLine) + 0.5f - static_cast<float>(inThisLine) / 2) * distance;
    const float across = (static_cast<float>(line) + 0.5f - static_cast<float>(lines) / 2) * lineDistance;
    points.push_back(_byRow ? Vector3{along, 0, across} : Vector3{across, 0, along});
  }
  return points;
}

// --- anchors ---

namespace {

void AddAnchors(const engine::Transform& from, const engine::Matrix4& toLocal, Points& points) {
  // A transform with children is no anchor itself, only the ends below it are. A spawner without
  // children is its own single anchor.
  if (from.Children().empty()) points.push_back(toLocal.Point(from.Position()));
  for (const engine::Transform* child : from.Children()) AddAnchors(*child, toLocal, points);
}

}  // namespace

void EntitySpawnerAnchorsArea::Describe(engine::TypeBuilder& type) { type.Class<EntitySpawnerAnchorsArea>(); }

Points EntitySpawnerAnchorsArea::GetLocalSpawnPositions(int, const engine::Transform& spawnerTransform) const {
  Points points;
  // The amount plays no part here: there are as many points as ends. They are brought into the
  // spawner's space because GetSpawnPosition applies its transform again.
  AddAnchors(spawnerTransform, spawnerTransform.WorldToLocal(), points);
  return points;
}

}  // namespace vantor
