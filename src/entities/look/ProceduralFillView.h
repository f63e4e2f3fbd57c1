#pragma once

#include "assets/pools/APoolable.h"
#include "entities/model/EntityParametersContainer.h"
#include "entities/model/VersionedEntityController.h"

namespace engine {
class CanvasGroup;
class Image;
}  // namespace engine

namespace vantor {

// A bar with the part that a parameter of the entity above it has of another one: health, steam. What was lost or won
// stays visible for a moment.
class ProceduralFillView : public APoolable {
 public:
  static void Describe(engine::TypeBuilder& type);

  void OnWake() override;
  void OnEnable() override;
  void OnStart() override;
  void OnFrame() override;
  void OnDestroy() override { Unbind(); }
  void OnGet() override;
  void OnRelease() override;

 private:
  enum class BarUpdateMode { None, UpdateBar, UpdateBarWithoutFeedback };
  void Bind();
  void Unbind();
  void OnParameterChanged(const EntityParameterDTO& change);
  float Fill() const;

  engine::Ref<engine::Image> _foreground, _delayedDecrease, _delayedIncrease;
  engine::Ref<engine::CanvasGroup> _canvasGroup;
  EntityParameter _parameter, _maxParameter;
  bool _hideWhenEmpty = false, _hideWhenFull = false;
  engine::Color _fillColor, _increaseColor, _decreaseColor;
  float _delay = 0.2f, _speed = 1.5f;  // seconds, and bars a second

  VersionedEntityController _entity;
  bool _fromPool = false;
  BarUpdateMode _barUpdateMode = BarUpdateMode::None;
  float _shown = 0, _trailing = 0, _untilTrail = 0;  // the trailing end follows the shown one
};

}  // namespace vantor
