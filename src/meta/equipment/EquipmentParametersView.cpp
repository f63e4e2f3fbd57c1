/*
 * Writes the numbers of gear into lines that are laid out beforehand, one for each type of
 * parameter. EquipmentParametersView asks the parameters for the type of each line and passes on
 * what it finds, and a line without a parameter hides itself. New numbers can be set at once or
 * one line after another in a routine; either way a routine still under way is stopped first, so
 * older numbers can't overwrite newer ones.
 */
#include "meta/equipment/EquipmentParametersView.h"

#include "configuration/game/EquipmentConfigDTO.h"
#include "core/log/ZelLog.h"
#include "engine/base/Format.h"
#include "engine/base/Waits.h"
#include "engine/interface/Label.h"
#include "engine/motion/FeedbackPlayer.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"
#include "ui/images/AddressableImage.h"

namespace vantor {

void EquipmentParameterView::Describe(engine::TypeBuilder& type) {
  type.Class<EquipmentParameterView>("Game.Meta.Equipment.UI.EquipmentParameterView")
      .Base<Component>()
      .Field("_type", &EquipmentParameterView::_type)
      .Field("_icon", &EquipmentParameterView::_icon)
      .Field("_nameText", &EquipmentParameterView::_nameText)
      .Field("_highlightFeedback", &EquipmentParameterView::_highlightFeedback)
      .Field("_valueText", &EquipmentParameterView::_valueText)
      .Option("Required")
      .Field("_upgradeDeltaText", &EquipmentParameterView::_upgradeDeltaText)
      .Field("_upgradePlate", &EquipmentParameterView::_upgradePlate)
      .Field("_showUpgrade", &EquipmentParameterView::_showUpgrade);
}

void EquipmentParameterView::SetParameter(const EquipmentParameter* parameter, bool asBonus) {
  // On a mismatch the line stays as it was, with its old text and visibility, and the error goes
  // to the log.
  if (parameter != nullptr && parameter->type != _type) {
    return ZelLog::Error(engine::Format("Parameter type mismatch: {0} != {1}", engine::EnumText(parameter->type),
                                        engine::EnumText(_type)));
  }
  Owner().SetActive(parameter != nullptr);
  if (parameter == nullptr) return;
  _valueText->SetText((asBonus ? "+" : "") + parameter->HumanReadableValue());
  const std::string growth = parameter->HumanReadableDeltaValue();
  // A growth that is less than the numbers tell would read "+0".
  if (_upgradePlate) _upgradePlate->SetActive(parameter->HasDelta() && growth != "0" && _showUpgrade);
  // Written even when the plate is hidden, so the text by itself doesn't tell that there is
  // growth.
  if (_upgradeDeltaText) _upgradeDeltaText->SetText("+" + growth);
}

void EquipmentParameterView::SetCustomParameter(const CustomParameterConfigDTO& parameter) {
  Owner().SetActive(parameter.IsValid());
  if (!parameter.IsValid()) return;
  if (_icon) _icon->SetSprite(parameter.iconId);
  if (_nameText) _nameText->SetText(parameter.name);
  // The space belongs to the title: "Range" and "5" give "Range 5", while an empty title gives "5"
  // without a gap in front.
  _valueText->SetText(parameter.title + (parameter.title.empty() ? "" : " ") + parameter.value);
  // A custom parameter has no growth to show, so a plate left from an earlier use of the line is
  // hidden.
  if (_upgradePlate) _upgradePlate->SetActive(false);
}

void EquipmentParameterView::Highlight() {
  if (_highlightFeedback) _highlightFeedback->Play();
}

void EquipmentParametersView::Describe(engine::TypeBuilder& type) {
  type.Class<EquipmentParametersView>("Game.Meta.Equipment.UI.EquipmentParametersView")
      .Base<Component>()
      .Field("_parameterViews", &EquipmentParametersView::_parameterViews)
      .Option("Required")
      .Field("_replacementForEmpty", &EquipmentParametersView::_replacementForEmpty);
}

void EquipmentParametersView::SetParameters(const EquipmentParameters& parameters, bool asBonus) {
  StopAllRoutines();
  bool isEmpty = true;
  for (const auto& view : _parameterViews) {
    const EquipmentParameter* parameter = parameters.GetParameter(view->Type());
    view->SetParameter(parameter, asBonus);
    // One parameter found is enough to make this false for good. With no lines at all it stays
    // true and the replacement is shown.
    isEmpty &= parameter == nullptr;
  }
  if (_replacementForEmpty) _replacementForEmpty->SetActive(isEmpty);
}

void EquipmentParametersView::SetParametersWithHighlightSequence(EquipmentParameters parameters, bool asBonus,
                                                                 float delay) {
  StopAllRoutines();
  // The routine outlives this call, so it gets the parameters as its own value and not as a
  // reference to the caller's.
  StartRoutine(&EquipmentParametersView::Highlight, std::move(parameters), asBonus, delay).Forget();
}

engine::Task<> EquipmentParametersView::Highlight(EquipmentParameters parameters, bool asBonus, float delay) {
  for (const auto& view : _parameterViews) {
    // Lines that are hidden when their turn comes stay hidden. SetParameters has to run
    // beforehand, since it decides which lines are shown.
    if (!view->Owner().IsActive()) continue;
    view->SetParameter(parameters.GetParameter(view->Type()), asBonus);
    view->Highlight();
    // With three visible lines and a delay of 0.2 they change at 0, 0.2 and 0.4 seconds. With 0 or
    // less all change in one go. If the routine is stopped midway, the lines it hasn't reached
    // keep their old numbers until the next call.
    if (delay > 0) co_await engine::Seconds(delay);
  }
}

}  // namespace vantor
