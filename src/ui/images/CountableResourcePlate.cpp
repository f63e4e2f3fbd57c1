/*
 * Computes the number on the plate as a base count plus the amounts of its modifiers, and plays a
 * feedback when that sum changes. SetCount does this work; UpdateCount sends the stored base
 * through it again when the plate is enabled or started, or when a modifier reports a change. On
 * growth the label first keeps the old number, and the feedback calls
 * OnAdditionFeedbackIncreasedValue to reveal the new one.
 */
#include "ui/images/CountableResourcePlate.h"

#include "core/objects/StringHelper.h"
#include "engine/base/Format.h"
#include "engine/interface/Label.h"
#include "engine/motion/FeedbackPlayer.h"
#include "engine/types/Describe.h"
#include "ui/images/AddressableImage.h"

namespace vantor {

using namespace engine;

void ACountableResourcePlateModifier::Describe(TypeBuilder& type) {
  type.Class<ACountableResourcePlateModifier>("Game.Core.Components.ACountableResourcePlateModifier").Base<Component>();
}

void CountableResourcePlate::Describe(TypeBuilder& type) {
  type.Class<CountableResourcePlate>("Game.Core.Components.CountableResourcePlate")
      .Base<Component>()
      .Field("_count", &CountableResourcePlate::_count)
      .Option("Required")
      .Field("_animatedAddCount", &CountableResourcePlate::_animatedAddCount)
      .Option("Required")
      .Field("_animatedAddCountTemplate", &CountableResourcePlate::_animatedAddCountTemplate)
      .Field("_icon", &CountableResourcePlate::_icon)
      .Option("Required")
      .Field("_changedFeedback", &CountableResourcePlate::_changedFeedback)
      .Field("_addingFeedback", &CountableResourcePlate::_addingFeedback)
      .Field("_notEnoughFeedback", &CountableResourcePlate::_notEnoughFeedback)
      .Field("_useOnlyModifierValues", &CountableResourcePlate::_useOnlyModifierValues)
      .Operation("OnAdditionFeedbackIncreasedValue", &CountableResourcePlate::OnAdditionFeedbackIncreasedValue);
}

void CountableResourcePlate::OnStart() {
  // Collected once, so a modifier added after the start isn't counted.
  _modifiers = Owner().GetAll<ACountableResourcePlateModifier>();
  for (const auto& modifier : _modifiers) {
    _listening.push_back(modifier->OnChanged.Subscribe(this, &CountableResourcePlate::UpdateModifications));
  }
  UpdateCount(false);
}

void CountableResourcePlate::ShowCount(int count) { _count->SetText(AmountText(count)); }
void CountableResourcePlate::OnAdditionFeedbackIncreasedValue() { ShowCount(_lastCount); }

void CountableResourcePlate::SetCount(int count, bool withFeedback) {
  // Stored without the modifiers, so that UpdateCount doesn't add them twice.
  _baseCount = count;
  int shown = _useOnlyModifierValues ? 0 : count;
  for (const auto& modifier : _modifiers) {
    if (modifier) shown += modifier->AdditionalAmount();
  }
  const int previous = std::exchange(_lastCount, shown);
  // The final number goes up first, so it stands when no feedback is to play or none is set.
  ShowCount(shown);
  _animatedAddCount->SetText({});
  if (_changedFeedback) _changedFeedback->Stop();
  // Equal sums end here, such as a base that falls by 3 while a modifier rises by 3.
  if (!withFeedback || shown == previous) return;
  if (shown < previous) {
    if (_changedFeedback) _changedFeedback->Play();
  } else if (_addingFeedback) {
    // Back to the old number: from 10 to 15 the label reads 10 beside +5 until the feedback calls
    // back.
    ShowCount(previous);
    _animatedAddCount->SetText(Format(_animatedAddCountTemplate, AmountText(shown - previous)));
    _addingFeedback->Play();
  }
}

const SpriteSource& CountableResourcePlate::Icon() const { return _icon->SpriteSource(); }
void CountableResourcePlate::SetIcon(SpriteSource icon) { _icon->SetSprite(std::move(icon)); }
void CountableResourcePlate::PlayNotEnoughFeedback() {
  if (_notEnoughFeedback) _notEnoughFeedback->Play();
}

}  // namespace vantor
