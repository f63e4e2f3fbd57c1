#pragma once

#include "engine/scene/Component.h"

namespace engine {

// Says what its object, with all below it, is to navigation surfaces. The nearest modifier above a thing counts.
class NavigationModifier : public Component {
 public:
  static void Describe(TypeBuilder& type);

  // -1 for surfaces of every agent type.
  int AgentType() const noexcept { return _agentType; }
  // The area of the ground; -1 leaves the surface's.
  int Area() const noexcept { return _area; }
  void SetArea(int area) { _area = area; }
  // Surfaces are built as if it weren't there.
  bool IsIgnored() const noexcept { return _ignored; }
  void SetIgnored(bool on) { _ignored = on; }
  // Whether links count.
  bool HasLinks() const noexcept { return _links; }

  void OnEnable() override;
  void OnDisable() override;

 private:
  int _agentType = -1, _area = -1;
  bool _ignored = false, _links = true;
};

}  // namespace engine
