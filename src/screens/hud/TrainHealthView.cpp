/*
 * Reads the health of the player's entity in each frame and shows it as a number, a coloured bar
 * and a second bar that trails behind losses. It waits for no events, so a train that is gone
 * reads as zero in the next frame.
 */
#include "screens/hud/TrainHealthView.h"

#include <cmath>

#include "core/objects/StringHelper.h"
#include "engine/base/App.h"
#include "engine/interface/Image.h"
#include "engine/interface/Label.h"
#include "engine/types/Describe.h"
#include "entities/model/EntityService.h"

namespace vantor {

void TrainHealthView::Describe(engine::TypeBuilder& type) {
  type.Class<TrainHealthView>()
      .Base<Component>()
      .Field("_fill", &TrainHealthView::_fill)
      .Option("Required")
      .Field("_lost", &TrainHealthView::_lost)
      .Option("Required")
      .Field("_amount", &TrainHealthView::_amount)
      .Option("Required")
      .Field("_color", &TrainHealthView::_color)
      .Field("_colorBelowHalf", &TrainHealthView::_colorBelowHalf)
      .Field("_colorBelowQuarter", &TrainHealthView::_colorBelowQuarter)
      .Field("_smoothTime", &TrainHealthView::_smoothTime);
}

engine::Color TrainHealthView::ColorFor(float fraction) const {
  // The bounds are strict: exactly 0.25 still has the colour below half, and exactly 0.5 the
  // normal one.
  return fraction < 0.25f ? _colorBelowQuarter : fraction < 0.5f ? _colorBelowHalf : _color;
}

void TrainHealthView::OnFrame() {
  float health = 0, fraction = 0;  // without a train it has just fallen
  if (EntityController* train = _entityService->TryGettingPlayerEntity()) {
    const float max = train->GetParameterValue(EntityParameters::MAX_HEALTH);
    health = std::max(train->GetParameterValue(EntityParameters::CURRENT_HEALTH), 0.0f);
    fraction = max > 0 ? engine::Clamp01(health / max) : 0;
  }
  // Rounded up, so 0.3 reads as 1 and zero appears only when nothing is left.
  const int whole = static_cast<int>(std::ceil(health));
  // _shownAmount starts at -1, which no health rounds to, so the first frame writes its text too.
  if (std::exchange(_shownAmount, whole) != whole) _amount->SetText(AmountText(whole));
  _fill->SetFillAmount(fraction);
  _fill->SetColor(ColorFor(fraction));
  // From 0.7 to 0.4 this bar glides down; from 0.4 to 0.7 the maximum lifts it at once, so it is
  // never shorter than the fill.
  _lost->SetFillAmount(std::max(
      engine::SmoothDamp(_lost->FillAmount(), fraction, _lostSpeed, _smoothTime, engine::Time().delta), fraction));
}

}  // namespace vantor
