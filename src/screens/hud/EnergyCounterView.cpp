/*
 * Shows the energy as a whole number and a bar, and plays feedback as it changes. OnFrame polls
 * the current energy object, calls Bind when it is another than before, and then updates the
 * label, the bar and the pulse. A listener on the amount works beside the polling and plays the
 * feedback for gains. The two share _previousAmount: the listener moves it forward so that OnFrame
 * doesn't answer the same change with a pulse.
 */
#include "screens/hud/EnergyCounterView.h"

#include <cmath>

#include "engine/interface/Image.h"
#include "engine/interface/Label.h"
#include "engine/motion/FeedbackPlayer.h"
#include "engine/types/Describe.h"

namespace vantor {

using P = EntityParameters;

void EnergyCounterView::Describe(engine::TypeBuilder& type) {
  type.Class<EnergyCounterView>()
      .Base<Component>()
      .Field("_currentManaText", &EnergyCounterView::_currentManaText)
      .Option("Required")
      .Field("_energyFillImage", &EnergyCounterView::_energyFillImage)
      .Option("Required")
      .Field("m_hudeAddFeedback", &EnergyCounterView::m_hudeAddFeedback)
      .Field("m_pulseFeedback", &EnergyCounterView::m_pulseFeedback)
      .Field("_mode", &EnergyCounterView::_mode)
      .Field("_artificialStepLimit", &EnergyCounterView::_artificialStepLimit)
      .Field("_constantProgress", &EnergyCounterView::_constantProgress)
      .Field("_artificialMax", &EnergyCounterView::_artificialMax)
      .Operation("DebugAddEnergy", &EnergyCounterView::DebugAddEnergy);
}

void EnergyCounterView::DebugAddEnergy() {
  if (const auto& energy = _entityEnergy.Get()) energy->AddEnergy(10);
}

// Moves the listener from the former energy object to the given one. An empty reference, as
// OnDestroy passes it, only detaches.
void EnergyCounterView::Bind(const engine::Ref<EntityEnergy>& energy) {
  const EntityParametersContainer::OnChange listener(this, &EnergyCounterView::OnEnergyAmountChanged);
  if (_previousEntityEnergy) _previousEntityEnergy->Model().Parameters().Unsubscribe(P::AMOUNT, listener);
  _previousEntityEnergy = energy;
  if (!energy) return;
  energy->Model().Parameters().Subscribe(P::AMOUNT, listener);
  // The time and the amount start afresh with each object, so the difference between the old one's
  // amount and the new one's plays no pulse.
  _initialTime = _simulationService->SimulationTime();
  _previousAmount = energy->Controller().GetParameterValue(P::AMOUNT);
}

// What grows by itself and what is spent comes without feedback.
void EnergyCounterView::OnEnergyAmountChanged(const EntityParameterDTO& change) {
  // Leaving here keeps _previousAmount as it was, so OnFrame can still pulse if the change passes
  // a whole point.
  if (change.sourceInfo.suppressFeedback || !m_hudeAddFeedback) return;
  m_hudeAddFeedback->Play();
  _previousAmount = _previousEntityEnergy->Controller().GetParameterValue(P::AMOUNT);  // no pulse as well
}

void EnergyCounterView::OnFrame() {
  const engine::Ref<EntityEnergy>& energy = _entityEnergy.Get();
  if (!energy) return;
  if (energy != _previousEntityEnergy) Bind(energy);
  const float amount = energy->Controller().GetParameterValue(P::AMOUNT);
  const float max = energy->Controller().GetParameterValue(P::MAX_AMOUNT);
  const int whole = static_cast<int>(std::floor(amount));
  // The label is set only when the whole number changes. _shownAmount starts at -1, so an initial
  // 0 is written as well.
  if (std::exchange(_shownAmount, whole) != whole) _currentManaText->SetText(std::to_string(whole));
  _energyFillImage->SetFillAmount(GetFillAmount(amount, max, _simulationService->SimulationTime() - _initialTime));
  // Passing a whole number in either direction counts: 3.9 to 4.1 pulses and so does 4.1 to 3.9,
  // but 4.1 to 4.8 doesn't.
  const bool isNextPoint = std::floor(std::exchange(_previousAmount, amount)) != std::floor(amount);
  if (isNextPoint && m_pulseFeedback) m_pulseFeedback->Play();
}

float EnergyCounterView::GetFillAmount(float amount, float maxAmount, float time) const {
  // A whole of zero or less gives 0 and not a division by it. The limits in the fields are 0 by
  // default, so a mode whose limit isn't set shows an empty bar.
  const auto fraction = [](float value, float whole) { return whole > 0 ? value / whole : 0; };
  const auto progress = [&](float value, float step) {
    const float steps = fraction(value, step);
    // Keeps what is past the last full step: an amount of 7 with steps of 5 is 1.4 steps, so 0.4.
    // An exact multiple gives 0, an empty bar.
    return steps - std::floor(steps);
  };
  switch (_mode) {
    case Mode::FractionOfOne:
      return progress(amount, 1);
    case Mode::FractionOfMax:
      return fraction(amount, maxAmount);
    case Mode::FractionOfArtificialMax:
      return fraction(amount, _artificialMax);
    case Mode::FractionOfArtificialStep:
      return progress(amount, _artificialStepLimit);
    case Mode::ConstantProgress:
      return progress(time, _constantProgress);
  }
  return 0;
}

}  // namespace vantor
