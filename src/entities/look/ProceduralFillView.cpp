/*
 * Draws a bar that shows one entity parameter as a share of another, with a second end that trails
 * behind each change. Binding finds the EntityView above, subscribes to both parameters and draws
 * once without a trail. After that a change only notes which kind of update is due, and the next
 * OnFrame reads the values, moves both ends and sets the images and the visibility. Pooled bars
 * bind in OnGet and let go in OnRelease, others bind in OnStart.
 */
#include "entities/look/ProceduralFillView.h"

#include <algorithm>

#include "core/values/MathHelper.h"
#include "engine/base/App.h"
#include "engine/interface/CanvasGroup.h"
#include "engine/interface/Image.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"
#include "entities/look/WorldSpaceUI.h"
#include "entities/model/EntityView.h"

namespace vantor {

using engine::Ref;

void ProceduralFillView::Describe(engine::TypeBuilder& type) {
  type.Class<ProceduralFillView>()
      .Base<APoolable>()
      .Field("_foreground", &ProceduralFillView::_foreground)
      .Field("_delayedDecrease", &ProceduralFillView::_delayedDecrease)
      .Field("_delayedIncrease", &ProceduralFillView::_delayedIncrease)
      .Field("_canvasGroup", &ProceduralFillView::_canvasGroup)
      .Option("Required")
      .Field("_parameter", &ProceduralFillView::_parameter)
      .Field("_maxParameter", &ProceduralFillView::_maxParameter)
      .Field("_hideWhenEmpty", &ProceduralFillView::_hideWhenEmpty)
      .Field("_hideWhenFull", &ProceduralFillView::_hideWhenFull)
      .Field("_fillColor", &ProceduralFillView::_fillColor)
      .Field("_increaseColor", &ProceduralFillView::_increaseColor)
      .Field("_decreaseColor", &ProceduralFillView::_decreaseColor)
      .Field("_delay", &ProceduralFillView::_delay)
      .Field("_speed", &ProceduralFillView::_speed);
}

void ProceduralFillView::OnWake() {
  // WorldSpaceUI would otherwise destroy the object in a frame in which it has no parent, and a
  // pooled bar has to live on for its next use.
  if (const auto canvas = Owner().Get<WorldSpaceUI>()) canvas->SetAutoDestroyWithoutParent(false);
}

void ProceduralFillView::OnEnable() {
  if (_foreground) _foreground->SetColor(_fillColor);
  if (_delayedIncrease) _delayedIncrease->SetColor(_increaseColor);
  if (_delayedDecrease) _delayedDecrease->SetColor(_decreaseColor);
}

void ProceduralFillView::OnStart() {
  // A bar from the pool has been bound by OnGet already.
  if (!_fromPool) Bind();
}

void ProceduralFillView::OnGet() {
  APoolable::OnGet();
  _fromPool = true;
  Bind();
}

void ProceduralFillView::OnRelease() {
  // Without this the parameters of the last entity would go on calling a bar that is back in the
  // pool.
  Unbind();
  APoolable::OnRelease();
}

void ProceduralFillView::Bind() {
  // Drops the earlier subscriptions first, so binding twice in a row doesn't subscribe twice.
  Unbind();
  const Ref<EntityView> view = GetInParents<EntityView>();
  if (!view) return;
  _entity = VersionedEntityController(view->Controller());
  // Either parameter changes the share, so both lead to the same handler.
  for (const EntityParameter* parameter : {&_parameter, &_maxParameter}) {
    _entity->Model().Parameters().Subscribe(*parameter, {this, &ProceduralFillView::OnParameterChanged});
  }
  _barUpdateMode = BarUpdateMode::UpdateBarWithoutFeedback;
  OnFrame();  // its own frames may begin after this one is drawn, with what it showed of somebody else
}

void ProceduralFillView::Unbind() {
  if (_entity) {
    for (const EntityParameter* parameter : {&_parameter, &_maxParameter}) {
      _entity->Model().Parameters().Unsubscribe(*parameter, {this, &ProceduralFillView::OnParameterChanged});
    }
  }
  _entity = {};
}

void ProceduralFillView::OnParameterChanged(const EntityParameterDTO& change) {
  // The first change in a frame decides the kind of update. Later ones lose no value, since
  // OnFrame reads both parameters afresh.
  if (_barUpdateMode != BarUpdateMode::None) return;
  _barUpdateMode =
      change.sourceInfo.suppressFeedback ? BarUpdateMode::UpdateBarWithoutFeedback : BarUpdateMode::UpdateBar;
}

float ProceduralFillView::Fill() const {
  const float highest = _entity->GetParameterValue(_maxParameter);
  // A maximum of zero or less gives an empty bar instead of a division by zero.
  return highest > 0 ? engine::Clamp01(_entity->GetParameterValue(_parameter) / highest) : 0;
}

void ProceduralFillView::OnFrame() {
  if (!_entity) return;
  const float fill = Fill();
  const BarUpdateMode mode = std::exchange(_barUpdateMode, BarUpdateMode::None);
  // Each change with feedback starts the delay again, so a quick series of hits trails as one.
  if (mode == BarUpdateMode::UpdateBar) _untilTrail = _delay;
  if (mode != BarUpdateMode::None) _shown = fill;
  if (mode == BarUpdateMode::UpdateBarWithoutFeedback) _trailing = fill;
  const float delta = engine::Time().delta;
  _untilTrail -= delta;
  if (_untilTrail <= 0) {
    // min and max stop the trailing end exactly at the shown one. After a fall from 1 to 0.6 it
    // waits 0.2 seconds, then covers the 0.4 at 1.5 bars a second in about 0.27 seconds.
    _trailing = _trailing < _shown ? std::min(_trailing + _speed * delta, _shown)
                                   : std::max(_trailing - _speed * delta, _shown);
  }
  // The bar itself ends where both agree; beyond lies what is being lost, or what has just been won.
  if (_foreground) _foreground->SetFillAmount(std::min(_shown, _trailing));
  if (_delayedDecrease) _delayedDecrease->SetFillAmount(_trailing);
  if (_delayedIncrease) _delayedIncrease->SetFillAmount(_shown);

  // The trailing end must have arrived too, so a bar that has just run empty stays visible until
  // its loss has been shown.
  const auto isAt = [&](float end) { return FastApproximately(_trailing, end) && FastApproximately(fill, end); };
  _canvasGroup->SetAlpha((_hideWhenEmpty && isAt(0)) || (_hideWhenFull && isAt(1)) ? 0.0f : 1.0f);
}

}  // namespace vantor
