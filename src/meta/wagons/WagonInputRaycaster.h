#pragma once

#include <optional>

#include "core/services/ServicesManager.h"
#include "engine/base/Event.h"
#include "engine/base/Math.h"
#include "engine/scene/Component.h"

namespace vantor {

class PointerInputListener;
class UIService;
class WagonView;

struct RaycastPoint {
  engine::Vector3 point;           // where the wagon was touched
  engine::Vector3 groundPosition;  // where the finger is now, on the ground or at the height of that point
};

struct RaycastData {
  engine::Vector2 screenPosition;  // pixels
  RaycastPoint hit;
  engine::Ref<vantor::WagonView> wagonView;
};

// Tells which wagon a player picks up, by holding it for a while, and where he drags it. Taps and swipes do nothing,
// nor do presses on the interface. A popup ends the drag.
class WagonInputRaycaster : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);

  engine::Event<void(const RaycastData&)> WagonTouched, WagonMoved;
  engine::Event<void(const engine::Ref<WagonView>&)> WagonReleased;

  void OnWake() override;
  void OnFrame() override;
  void OnDisable() override { Release(); }

 private:
  void OnPointerDown(engine::Vector2 position);
  void OnPointerDownMoving(engine::Vector2 position);
  void OnPointerUp(engine::Vector2 position);
  void Release();
  engine::Task<> Hold();
  engine::Ray ScreenPositionToWorldRay(engine::Vector2 position) const;
  std::optional<RaycastData> TryRaycast(engine::Vector2 position) const;
  engine::Vector3 FindGroundPosition(const engine::Ray& ray) const;

  float _touchDurationToSelect = 0.5f;                // seconds
  float _touchMoveDistanceToIgnoreSelectionInCM = 1;  // during them

  engine::Ref<PointerInputListener> _pointerInputListener;
  std::optional<RaycastData> _deferredPointerDownData;  // a press that has still to last
  engine::Task<> _hold;
  engine::Ref<WagonView> _selectedWagonView;
  RaycastPoint _lastHitPoint;  // of the selected wagon
  engine::Vector2 _lastPointerPosition;
  CachedService<UIService> _uiService;
};

}  // namespace vantor
