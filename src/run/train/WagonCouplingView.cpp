/*
 * Holds neighbouring wagons together visually: two coupling halves know each other, and each
 * stretches its movable part toward the point midway between them. Coupling two groups pairs up
 * their halves once; after that every half reads its partner's position in each late frame, so
 * moving a wagon needs no further call.
 */
#include "run/train/WagonCouplingView.h"

#include <algorithm>

#include "core/log/ZelLog.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"

namespace vantor {

void WagonCouplingView::Describe(engine::TypeBuilder& type) {
  type.Class<WagonCouplingView>()
      .Base<Component>()
      .Field("_movableWrapper", &WagonCouplingView::_movableWrapper)
      .Option("Required")
      .Field("_minOffset", &WagonCouplingView::_minOffset)
      .Field("_maxOffset", &WagonCouplingView::_maxOffset);
}

void WagonCouplingView::Couple(WagonCouplingView& first, WagonCouplingView& second) {
  first._other = engine::Ref(&second);
  second._other = engine::Ref(&first);
}

void WagonCouplingView::OnLateFrame() {
  if (!_other) return;
  const engine::Vector3 middle = (Transform().Position() + _other->Transform().Position()) * 0.5f;
  // Only the local z of the middle counts, so a sideways or vertical shift between the wagons
  // doesn't bend the part.
  const float reach = Transform().InverseTransformPoint(middle).z;
  // std::clamp needs a lower bound that isn't above the upper one, hence the inner max: offsets
  // 0.5 and 0.2 pin the part at 0.5.
  _movableWrapper->SetLocalPosition({0, 0, std::clamp(reach, _minOffset, std::max(_minOffset, _maxOffset))});
}

void WagonCouplingGroupView::Describe(engine::TypeBuilder& type) {
  type.Class<WagonCouplingGroupView>().Base<Component>().Field("_wagonCouplingViews",
                                                               &WagonCouplingGroupView::_wagonCouplingViews);
}

void WagonCouplingGroupView::Couple(const WagonCouplingGroupView& first, const WagonCouplingGroupView& second) {
  const size_t count = first._wagonCouplingViews.size();
  if (count != second._wagonCouplingViews.size()) {
    return ZelLog::Error(
        "WagonCouplingGroupView: Couple: WagonCouplingGroupViews have different count of WagonCouplingViews");
  }
  for (size_t i = 0; i < count; ++i) {
    // With three halves each, 2 meets 0, 1 meets 1 and 0 meets 2.
    WagonCouplingView::Couple(*first._wagonCouplingViews[count - 1 - i], *second._wagonCouplingViews[i]);
  }
}

}  // namespace vantor
