#pragma once

#include "engine/scene/Component.h"
#include "entities/simulation/RunEvents.h"
#include "framework/events/EventSubscriptions.h"

namespace engine {
class CanvasGroup;
class FeedbackPlayer;
}  // namespace engine

// What lies over the edges of the screen.
namespace vantor {

// Flashes when the train was hit.
class DamageOverlay : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnEnable() override { _subscriptions.Subscribe(this, &DamageOverlay::OnDamage); }
  void OnDisable() override { _subscriptions.Clear(); }

 private:
  void OnDamage(const DamageOverlayEffectApplied& damage);

  engine::Ref<engine::FeedbackPlayer> _feedback;
  DefaultEventSubscriptions _subscriptions;
};

// Stays while the train is about to fall.
class LowHealthOverlay : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnWake() override;
  void OnEnable() override;
  void OnDisable() override { _subscriptions.Clear(); }
  void OnFrame() override;

 private:
  void OnVisibilityChanged(const LowHealthOverlayVisiblityChanged& event);

  float _smoothTime = 0.3f;
  engine::Ref<engine::CanvasGroup> _canvasGroup;
  DefaultEventSubscriptions _subscriptions;
  float _targetVisibility = 0, _visibilitySpeed = 0;
};

}  // namespace vantor
