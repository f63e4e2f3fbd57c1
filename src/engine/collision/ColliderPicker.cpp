/*
 * Makes what a camera shows a target for pointers. While the component is enabled, its tester is
 * known to the event system; asked for a point, it sends a ray from the camera through it and
 * hands back the objects hit, nearest first.
 */
#include "engine/collision/ColliderPicker.h"

#include "engine/collision/CollisionWorld.h"
#include "engine/interface/EventSystem.h"
#include "engine/picture/Camera.h"
#include "engine/types/Describe.h"

namespace engine {

void ColliderPicker::Describe(TypeBuilder& type) {
  type.Class<ColliderPicker>().Base<Component>().Field("layers", &ColliderPicker::_layers).Requires<Camera>().Single();
}

class ColliderPicker::Tester : public HitTester {
 public:
  explicit Tester(ColliderPicker& picker) : _picker(&picker) {}

  void FindAt(Vector2 point, std::vector<PointerHit>& hits) override {
    const Ref<Camera> camera = _picker->Get<Camera>();
    if (!camera || !camera->IsActiveAndEnabled() || camera->TargetTexture()) return;
    // A layer counts only when both masks have it: 3 and 4 here with 4 and 5 on the camera leave
    // 4.
    const LayerMask shown{_picker->_layers.bits & static_cast<uint32_t>(camera->CullingMask())};
    // Sixteen at most; when more lie on the ray, the farthest drop out.
    RayHit found[16];
    const size_t count =
        CollisionWorld::Current().RaycastAll(camera->ScreenPointToRay(point), found, camera->FarClipPlane(), shown);
    for (size_t i = 0; i < count; ++i) hits.push_back({Ref<SceneObject>(&found[i].Object()), camera});
  }

 private:
  Ref<ColliderPicker> _picker;
};

void ColliderPicker::OnEnable() {
  _tester = New<Tester>(*this);
  EventSystem::Current().AddTester(_tester);
}

void ColliderPicker::OnDisable() {
  EventSystem::Current().RemoveTester(_tester);
  _tester = nullptr;
}

}  // namespace engine
