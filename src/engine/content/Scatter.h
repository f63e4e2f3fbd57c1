#pragma once

#include "engine/content/DataAsset.h"
#include "engine/scene/Component.h"

namespace engine {

// Places copies of templates around its object when it wakes, in place of as many authored ones: plants along a way,
// stones on a field. The same seed places them in the same way. What is listed twice comes twice as often.
class Scatter : public Component {
 public:
  static void Describe(TypeBuilder& type);

  std::vector<Ptr<Template>> templates;
  int seed = 1;
  int count = 10;                  // fewer where there is no room
  Vector2 area{50, 50};            // along x and z, with the object in its middle
  float corridor = 0;              // stays free on both sides of the z axis
  float distance = 0;              // the least between two of them
  std::vector<Vector3> clearings;  // round places that stay free: x, z and radius
  Vector2 scale{1, 1};             // the least and the most
  Vector2 turn{0, 360};            // degrees

  void OnWake() override;

 private:
  bool _isPlaced = false;  // copies of an object that is awake have all of it
};

}  // namespace engine
