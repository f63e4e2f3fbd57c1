/*
 * Shows the sum of several health changes as one floating number that is reused through a pool.
 * OnGet clears the last use and starts the rise, Init sets the look and the entity, and AddValue
 * adds to the sum and pulses the text. The end of the rise calls Detach, which fades the label and
 * then releases it. The tweens call back into this object, so OnRelease stops them first.
 */
#include "entities/look/DamageLabel.h"

#include <cmath>
#include <cstdlib>

#include "core/values/MathHelper.h"
#include "engine/base/App.h"
#include "engine/base/Format.h"
#include "engine/interface/CanvasGroup.h"
#include "engine/interface/Label.h"
#include "engine/motion/TransformTweens.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"
#include "entities/model/EntityController.h"

namespace vantor {

using engine::Ease;
using engine::kOne;

void DamageLabel::Describe(engine::TypeBuilder& type) {
  type.Class<DamageLabel>()
      .Base<APoolable>()
      .Field("_text", &DamageLabel::_text)
      .Option("Required")
      .Field("_canvasGroup", &DamageLabel::_canvasGroup)
      .Option("Required")
      .Field("_damageTemplate", &DamageLabel::_damageTemplate)
      .Field("_healTemplate", &DamageLabel::_healTemplate)
      .Field("_initialTextAnchor", &DamageLabel::_initialTextAnchor)
      .Option("Required")
      .Field("_finalTextAnchor", &DamageLabel::_finalTextAnchor)
      .Option("Required")
      .Field("_textMoveDuration", &DamageLabel::_textMoveDuration)
      .Field("_disappearingDuration", &DamageLabel::_disappearingDuration)
      .Field("_valueChangeCurve", &DamageLabel::_valueChangeCurve)
      .Field("_valueChangeDuration", &DamageLabel::_valueChangeDuration)
      .Field("_minScale", &DamageLabel::_minScale)
      .Field("_maxScale", &DamageLabel::_maxScale)
      .Field("_maxScaleOnFraction", &DamageLabel::_maxScaleOnFraction);
}

void DamageLabel::OnGet() {
  APoolable::OnGet();
  Owner().SetActive(true);
  _detached = false;
  _creationTime = engine::Time().time;
  _healthDelta = 0;
  _shownValue = 0;
  _text->SetText("");
  _canvasGroup->SetAlpha(1);
  engine::Transform& text = _text->Transform();
  text.SetPosition(_initialTextAnchor->Position());
  text.SetLocalScale(kOne * _minScale);
  // The goal is a local position, so the text arrives at the final anchor only if both have the
  // same parent space.
  _move = TweenLocalPosition(text, _finalTextAnchor->LocalPosition(), _textMoveDuration)
              .SetEase(Ease::OutQuad)
              .OnComplete([this] { Detach(); });
}

void DamageLabel::OnRelease() {
  StopTweens();
  APoolable::OnRelease();
}

void DamageLabel::StopTweens() {
  // Each handle is emptied before its tween is killed, so no member is left holding a dead one.
  for (engine::Tween* tween : {&_move, &_pulse, &_fade}) std::exchange(*tween, {}).Kill();
}

void DamageLabel::Init(engine::Ptr<ElementaryDamageType> type, VersionedEntityController entity) {
  _type = std::move(type);
  _entity = std::move(entity);
  // Without a type the text keeps the colour and material that it has.
  if (!_type) return;
  _text->SetColor(_type->LabelColor());
  if (_type->LabelMaterial()) _text->SetFontMaterial(_type->LabelMaterial());
}

float DamageLabel::ScaleFor(int value) const {
  const float health = _entity ? _entity->GetParameterValue(EntityParameters::MAX_HEALTH) : 0;
  if (health <= std::numeric_limits<float>::denorm_min() || _maxScaleOnFraction == 0) return _minScale;
  return engine::Lerp(_minScale, _maxScale, static_cast<float>(std::abs(value)) / health / _maxScaleOnFraction);
}

void DamageLabel::AddValue(float value) {
  if (FastApproximately(value, 0)) return;
  _healthDelta += value;
  // Fractions are kept in the sum and only cut for display: three changes of -0.4 show nothing
  // twice and then 1. The clamp keeps the value inside what an int can hold, as a cast beyond that
  // is undefined.
  const int shown = static_cast<int>(std::clamp(std::trunc(_healthDelta), -2e9f, 2e9f));
  if (shown == _shownValue) return;
  const float from = ScaleFor(_shownValue), to = ScaleFor(shown);
  _shownValue = shown;
  // The sign picks the template and the number goes in without it, so 30 of damage followed by 50
  // of healing reads as a heal of 20.
  _text->SetText(engine::Format(shown < 0 ? _damageTemplate : _healTemplate, std::abs(shown)));
  // The old pulse has to go first, or two tweens would write the same scale.
  std::exchange(_pulse, {}).Kill();
  _pulse = engine::TweenBetween(*_text, 0.0f, 1.0f, _valueChangeDuration, [this, from, to](float t) {
    // The curve multiplies the old scale on top of the blend. Going from 1 to 1.2, a curve value
    // of 1.5 halfway gives 1.1 + 0.5 = 1.6. The text settles at the new scale only if the curve
    // ends at 1.
    const float scale = engine::Lerp(from, to, t) + from * (_valueChangeCurve.Evaluate(t) - 1);
    _text->Transform().SetLocalScale(kOne * scale);
  });
  // Linear, so that the curve alone shapes the pulse.
  _pulse.SetEase(Ease::Linear);
}

void DamageLabel::Detach() {
  // Only the first call starts a fade, so the label is not released twice by two of them.
  if (std::exchange(_detached, true)) return;
  _fade = engine::TweenTo<&engine::CanvasGroup::Alpha, &engine::CanvasGroup::SetAlpha>(*_canvasGroup, 0.0f,
                                                                                       _disappearingDuration)
              .SetEase(Ease::InQuad)
              .OnComplete([this] { Release(); });
}

}  // namespace vantor
