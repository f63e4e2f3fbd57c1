#pragma once

#include "engine/particles/Line.h"

namespace engine {

// The way that its object took, from where it is to where it was `time` seconds ago.
//
//   {"type": "engine.Trail", "time": 0.3, "width": 0.25, "widthOverLength": [[0, 1], [1, 0]],
//    "colors": ["#FFB53E", "#FFB53E00"]}
class Trail : public Line {
 public:
  static void Describe(TypeBuilder& type);

  float time = 0.5f;
  float step = 0.1f;     // between the places that it remembers
  bool emitting = true;  // without it, what there is gets shorter until nothing is left

  // Forgets the way so far, for objects that are somewhere else at once. The order doesn't matter within a frame.
  void Clear();

  void OnEnable() override;
  void OnDisable() override;

 private:
  struct Place {
    Vector3 position;
    double time;
  };
  void MovePoints(float seconds) override;

  std::vector<Place> _way;  // the oldest first
  double _now = 0;
};

}  // namespace engine
