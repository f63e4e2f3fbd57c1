#pragma once

#include "engine/scene/Component.h"

namespace vantor {

// One half of a link between two wagons. Its movable part reaches for the middle between both halves.
class WagonCouplingView : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  static void Couple(WagonCouplingView& first, WagonCouplingView& second);
  void OnLateFrame() override;

 private:
  engine::Ref<engine::Transform> _movableWrapper;
  float _minOffset = 0, _maxOffset = 0;  // of that part along z
  engine::Ref<WagonCouplingView> _other;
};

// All halves at one end of a wagon.
class WagonCouplingGroupView : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  // The ends face each other, so the first half of one meets the last of the other.
  static void Couple(const WagonCouplingGroupView& first, const WagonCouplingGroupView& second);

 private:
  std::vector<engine::Ref<WagonCouplingView>> _wagonCouplingViews;
};

}  // namespace vantor
