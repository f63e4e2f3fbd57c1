#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <vector>

#include "engine/base/Math.h"

namespace engine {

class Collider;

// Colliders by the cells of the ground that their middles stand in. Each size has cells of its own, so that a collider
// reaches at most half a cell beyond its cell and is in one only. The cells repeat like tiles: far apart ones share a
// list.
class CellGrid {
 public:
  static constexpr int kNowhere = -1;

  // Adds it, or moves it to its present box. `place` is kept by the collider.
  void Put(Collider& collider, const Bounds& box, int& place);
  void Remove(int& place);
  Bounds BoxAt(int place) const {
    const Entry& entry = _entries[static_cast<size_t>(place)];
    return {(entry.min + entry.max) / 2, (entry.max - entry.min) / 2};
  }

  // Calls the function with all whose boxes touch this one.
  template <class F>
  void ForEachIn(const Bounds& box, F&& function) const {
    const Vector3 min = box.Min(), max = box.Max();
    for (const Level& level : _levels) {
      if (level.count == 0) continue;
      const int x0 = level.CellOf(min.x - level.reach),
                x1 = std::min(level.CellOf(max.x + level.reach), x0 + kTiles - 1);
      const int z0 = level.CellOf(min.z - level.reach),
                z1 = std::min(level.CellOf(max.z + level.reach), z0 + kTiles - 1);
      for (int x = x0; x <= x1; ++x) {
        for (int z = z0; z <= z1; ++z) {
          for (int i = level.first[ListOf(x, z)]; i >= 0;) {
            const Entry& entry = _entries[static_cast<size_t>(i)];
            i = entry.next;
            if (entry.min.x <= max.x && entry.max.x >= min.x && entry.min.z <= max.z && entry.max.z >= min.z &&
                entry.min.y <= max.y && entry.max.y >= min.y) {
              function(*entry.collider);
            }
          }
        }
      }
    }
  }

  // Calls the function with all whose boxes a ray meets within the limit, roughly in its order. The function may lower
  // the limit.
  template <class F>
  void ForEachAlong(const Ray& ray, float& limit, F&& function) const {
    const Way way(ray);
    for (const Level& level : _levels) {
      if (level.count > 0)
        level.ForEachAlong(way, limit, [&](int x, int z) {
          for (int i = level.first[ListOf(x, z)]; i >= 0;) {
            const Entry& entry = _entries[static_cast<size_t>(i)];
            i = entry.next;
            if (entry.x == x && entry.z == z && way.Meets(entry.min, entry.max, limit)) function(*entry.collider);
          }
        });
    }
  }

 private:
  static constexpr int kTiles = 64;

  struct Entry {
    Vector3 min;
    int next = kNowhere;
    Vector3 max;
    int previous = kNowhere;
    Collider* collider = nullptr;
    int x = 0, z = 0;  // its cell
    int level = 0;
  };

  struct Way {
    explicit Way(const Ray& ray)
        : ray(ray), inverse(Invert(ray.direction.x), Invert(ray.direction.y), Invert(ray.direction.z)) {}
    static float Invert(float value) { return std::abs(value) > 1e-20f ? 1 / value : 1e20f; }
    bool Meets(Vector3 min, Vector3 max, float limit) const {
      const Vector3 a = (min - ray.origin) * inverse, b = (max - ray.origin) * inverse;
      const float enter = std::max({std::min(a.x, b.x), std::min(a.y, b.y), std::min(a.z, b.z), 0.0f});
      return enter <= std::min({std::max(a.x, b.x), std::max(a.y, b.y), std::max(a.z, b.z), limit});
    }
    Ray ray;
    Vector3 inverse;
  };

  struct Level {
    int CellOf(float at) const {
      const float cell = std::max(-kFar, std::min(kFar, at)) * inverse;
      const int whole = static_cast<int>(cell);
      return whole - (cell < static_cast<float>(whole));
    }
    // The cells along a ray whose colliders it can meet.
    template <class F>
    void ForEachAlong(const Way& way, const float& limit, F&& function) const;

    float size;  // of a cell, in metres
    float inverse = 1 / size;
    float reach = 0;  // of the largest collider beyond its middle, at most half a cell
    int count = 0;
    std::vector<int> first;                        // of each list
    int minX = 0, maxX = -1, minZ = 0, maxZ = -1;  // cells outside are empty
    int changes = 0;                               // since those were last measured
  };
  static constexpr float kFar = 1 << 20;

  static size_t ListOf(int x, int z) { return static_cast<size_t>((x & (kTiles - 1)) * kTiles + (z & (kTiles - 1))); }
  void Link(int place);
  void Unlink(int place);
  void Measure(int level);

  std::vector<Entry> _entries;
  int _free = kNowhere;
  Level _levels[4] = {{2}, {8}, {32}, {kFar}};  // the last takes all that is larger
};

template <class F>
void CellGrid::Level::ForEachAlong(const Way& way, const float& limit, F&& function) const {
  // Row by row across the direction in which the ray goes faster.
  const bool alongX = std::abs(way.ray.direction.x) >= std::abs(way.ray.direction.z);
  const auto along = alongX ? &Vector3::x : &Vector3::z, across = alongX ? &Vector3::z : &Vector3::x;
  const float origin = way.ray.origin.*along, inverse = way.inverse.*along;
  const int least = alongX ? minX : minZ, most = alongX ? maxX : maxZ;
  const int leastAcross = alongX ? minZ : minX, mostAcross = alongX ? maxZ : maxX;

  const auto time = [&](float place) { return (place - origin) * inverse; };
  const bool forward = inverse >= 0;
  int row = std::clamp(CellOf(origin + (forward ? -reach : reach)), least, most);
  for (; row >= least && row <= most; row += forward ? 1 : -1) {
    const float low = static_cast<float>(row) * size - reach, high = low + size + reach * 2;
    const float enter = std::max(0.0f, time(forward ? low : high));
    const float leave = std::min(limit, time(forward ? high : low));
    if (enter > limit) return;
    if (enter > leave) continue;
    const float a = way.ray.At(enter).*across, b = way.ray.At(leave).*across;
    const int from = std::max(CellOf(std::min(a, b) - reach), leastAcross);
    const int to = std::min(CellOf(std::max(a, b) + reach), mostAcross);
    for (int cell = from; cell <= to; ++cell) alongX ? function(row, cell) : function(cell, row);
  }
}

}  // namespace engine
