/*
 * Puts a canvas just below the ads that stays across scenes, and takes the target from presses
 * that hit anything lower. Presses already under way are cancelled when the shield goes up. The
 * returned subscription owns the shield and removes it when it ends.
 */
#include "ui/components/TouchShield.h"

#include "engine/input/Input.h"
#include "engine/interface/Canvas.h"
#include "engine/interface/EventSystem.h"
#include "engine/interface/Image.h"
#include "engine/scene/Scene.h"
#include "engine/types/Describe.h"
#include "ui/components/BackButton.h"

namespace vantor {

using namespace engine;

namespace {

constexpr int kLowestAd = 1000;

// Presses that begin below ads meet nothing.
class TouchShield : public Component {
 public:
  static void Describe(TypeBuilder& type) { type.Class<TouchShield>("vantor.TouchShield").Base<Component>(); }
  void OnEnable() override { _presses = EventSystem::Current().Pressed.Subscribe(this, &TouchShield::OnPressed); }
  void OnDisable() override { _presses.Dispose(); }

 private:
  void OnPressed(PointerEvent& press) {
    const Ref<Canvas> canvas = press.hit ? press.hit->GetInParents<Canvas>() : Ref<Canvas>();
    // The root canvas decides, since a nested one may have an order of its own. From 1000 up a
    // press keeps its target; the shield itself, at 999, loses it too.
    if (!canvas || canvas->Root().SortingOrder() < kLowestAd) press.hit = {};
  }
  Subscription _presses;
};

// Fingers that are down don't click any more; those that are let go in this frame meet a layer over everything.
void CancelPresses(Transform& root) {
  for (InputDevice& device : Input::Current().Devices()) {
    // Devices that are already off are passed over, or the switch below would turn them on.
    if (device.Kind() != InputDeviceKind::Pointer || !device.IsEnabled()) continue;
    device.SetEnabled(false);
    device.SetEnabled(true);
  }
  const Ref<SceneObject> layer = SceneObject::CreateRect("Layer", &root);
  layer->RectTransform()->SetAnchors({0, 0}, {1, 1});
  layer->RectTransform()->SetSizeDelta({0, 0});
  layer->Add<Image>().SetColor({0, 0, 0, 0});
  Destroy(layer);  // when the frame is over
}

}  // namespace

Subscription ShieldFromTouches() {
  const Ref<SceneObject> shield = SceneObject::CreateRect("TouchShield");
  SceneWorld::Current().KeepForever(*shield);
  shield->Add<Canvas>().SetSortingOrder(kLowestAd - 1);
  shield->Add<BackButtonIgnore>();
  shield->Add<TouchShield>();
  CancelPresses(shield->Transform());
  // The shield may be gone by then, hence the check. Destroying waits for the end of the frame, so
  // it is made inactive first and stops taking presses at once.
  return Subscription([shield] {
    if (!shield) return;
    shield->SetActive(false);
    Destroy(shield);
  });
}

}  // namespace vantor
