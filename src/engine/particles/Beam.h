#pragma once

#include "engine/particles/Line.h"
#include "engine/scene/AuthoredEvent.h"

namespace engine {

class SceneObject;

// A ray from its object to somewhere else; with a jitter, lightning.
//
//   {"type": "engine.Beam", "end": [0, 0, 8], "jitter": 0.5, "duration": 0.25, "width": 0.2, "glow": 0.5,
//    "colors": ["#FFFFFF", "#1F9A88"]}
class Beam : public Line {
 public:
  static void Describe(TypeBuilder& type);

  // Lasts for its duration, again from the beginning.
  void Play();
  void Stop();
  // In the world. It forgets the target.
  void SetEnd(Vector3 end);

  bool playAutomatically = true;  // whenever it is switched on
  Vector3 end{kForward * 5};      // as the object sees it
  Ref<SceneObject> target;        // where it ends instead, also while that moves
  float duration = 0;             // seconds in which it fades; 0 until it is stopped
  float jitter = 0;               // how far its corners lie beside the straight way
  float step = 0.6f;              // between corners
  float frequency = 24;           // new shapes a second

  // When its duration is over. Whoever hears it may destroy it or play it again.
  AuthoredEvent<> stopped;

  void OnEnable() override;

 private:
  void MovePoints(float seconds) override;

  float _time = 0, _untilShape = 0;
  std::vector<Vector3> _corners;  // beside the way
};

}  // namespace engine
