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
  void SetAgentType(int type) { _agentType = type; }
  // In the object's own axes.
  Vector3 StartPoint() const noexcept { return _startPoint; }
  void SetStartPoint(Vector3 point) { _startPoint = point; }
  Vector3 EndPoint() const noexcept { return _endPoint; }
  void SetEndPoint(Vector3 point) { _endPoint = point; }
  // An end with a transform is there, and its point doesn't count.
  Ref<engine::Transform> StartTransform() const noexcept { return _startTransform; }
  void SetStartTransform(Ref<engine::Transform> transform) { _startTransform = std::move(transform); }
  Ref<engine::Transform> EndTransform() const noexcept { return _endTransform; }
  void SetEndTransform(Ref<engine::Transform> transform) { _endTransform = std::move(transform); }
  // Across the way.
  float Width() const noexcept { return _width; }
  void SetWidth(float width) { _width = width; }
  bool IsBothWays() const noexcept { return _bothWays; }
  void SetBothWays(bool on) { _bothWays = on; }
  int Area() const noexcept { return _area; }
  void SetArea(int area) { _area = area; }

  // In the world.
  Vector3 Start() const;
  Vector3 End() const;

  void OnEnable() override;
  void OnDisable() override;

 private:
  int _agentType = -1;
  Vector3 _startPoint{0, 0, -2.5f}, _endPoint{0, 0, 2.5f};
  Ref<engine::Transform> _startTransform, _endTransform;
  float _width = 0;
  bool _bothWays = true;
  int _area = 0;
};

}  // namespace engine
