#pragma once

#include "assets/pools/APoolable.h"
#include "engine/motion/AnimationCurve.h"
#include "engine/motion/Tween.h"
#include "entities/model/ElementaryDamageType.h"
#include "entities/model/EntityParametersContainer.h"
#include "entities/model/VersionedEntityController.h"

namespace engine {
class CanvasGroup;
class Label;
}  // namespace engine

namespace vantor {

// A number that rises over somebody's head and sums up what he gets of one kind meanwhile. Then it fades.
class DamageLabel : public APoolable {
 public:
  static void Describe(engine::TypeBuilder& type);

  void Init(engine::Ptr<ElementaryDamageType> type, VersionedEntityController entity);
  void AddValue(float value);
  // Takes no more, fades and goes back to its pool.
  void Detach();

  const engine::Ptr<ElementaryDamageType>& Type() const noexcept { return _type; }
  double CreationTime() const noexcept { return _creationTime; }
  bool Detached() const noexcept { return _detached; }

  void OnGet() override;
  void OnRelease() override;

 private:
  void StopTweens();
  float ScaleFor(int value) const;

  engine::Ref<engine::Label> _text;
  engine::Ref<engine::CanvasGroup> _canvasGroup;
  std::string _damageTemplate = "{0:N0}", _healTemplate = "+{0:N0}";
  engine::Ref<engine::Transform> _initialTextAnchor, _finalTextAnchor;
  float _textMoveDuration = 0.6f, _disappearingDuration = 0.3f;
  engine::AnimationCurve _valueChangeCurve = engine::AnimationCurve::Constant(1);
  float _valueChangeDuration = 0.15f;
  float _minScale = 1, _maxScale = 1.75f, _maxScaleOnFraction = 0.5f;

  engine::Ptr<ElementaryDamageType> _type;
  VersionedEntityController _entity;
  float _healthDelta = 0;
  int _shownValue = 0;
  double _creationTime = 0;
  bool _detached = false;
  engine::Tween _move, _pulse, _fade;
};

}  // namespace vantor
