#pragma once

#include "engine/base/Math.h"
#include "engine/scene/Component.h"

namespace engine {

// A way between two places on navigation surfaces where there is no ground: a jump, a ladder, a door. One that is
// changed or moved while it is enabled counts as it was until a surface is built again.
class NavigationLink : public Component {
 public:
  static void Describe(TypeBuilder& type);

  // -1 for surfaces of every agent type.
  int AgentType() const noexcept { return _agentType; }
  // In the object's own axes.
  void SetStartPoint(Vector3 point) { _startPoint = point; }
  void SetEndPoint(Vector3 point) { _endPoint = point; }
  // Across the way.
  float Width() const noexcept { return _width; }
  void SetWidth(float width) { _width = width; }
  bool IsBothWays() const noexcept { return _bothWays; }
  int Area() const noexcept { return _area; }

  // In the world.
  Vector3 Start() const;
  Vector3 End() const;

  void OnEnable() override;
  void OnDisable() override;

 private:
  int _agentType = -1;
  Vector3 _startPoint{0, 0, -2.5f}, _endPoint{0, 0, 2.5f};
  float _width = 0;
  bool _bothWays = true;
  int _area = 0;
};

}  // namespace engine
