/*
 * Describes shortcuts as authored data and applies their changes to entities. The asset holds
 * categories, each with a context, a color and its shortcuts; the interface asks for the
 * categories of one context and reads the shortcuts in them. When one is used, ModifyParameter
 * finds the target entities from the place of the caller and changes one parameter on each of
 * them.
 */
#include "devtools/shortcuts/Shortcuts.h"

#include "core/values/MathHelper.h"
#include "engine/types/Describe.h"
#include "entities/model/EntityController.h"

namespace vantor {

void ShortcutData::Describe(engine::TypeBuilder& type) {
  type.Class<ShortcutData>("Game.Gameplay.Shortcuts.ShortcutData")
      .Field("_name", &ShortcutData::_name)
      .Field("_key", &ShortcutData::_key)
      .Field("_targetBehaviours", &ShortcutData::_targetBehaviours)
      .Field("_parameter", &ShortcutData::_parameter)
      .Field("_valueType", &ShortcutData::_valueType)
      .Field("_value", &ShortcutData::_value)
      .Field("_customAction", &ShortcutData::_customAction);
}

void ShortcutCategoryData::Describe(engine::TypeBuilder& type) {
  type.Class<ShortcutCategoryData>("Game.Gameplay.Shortcuts.ShortcutCategoryData")
      .Field("_name", &ShortcutCategoryData::_name)
      .Field("_context", &ShortcutCategoryData::_context)
      .Field("_data", &ShortcutCategoryData::_data)
      .Field("_color", &ShortcutCategoryData::_color);
}

void Shortcuts::Describe(engine::TypeBuilder& type) {
  type.Class<Shortcuts>("Game.Gameplay.Shortcuts.Shortcuts")
      .Base<DataAsset>()
      .Field("_categories", &Shortcuts::_categories)
      .Field("_notionLink", &Shortcuts::_notionLink);
}

// Gives pointers into the asset's own list, in authored order, so they hold only as long as the
// asset lives and its categories aren't changed. No match gives an empty list.
std::vector<const ShortcutCategoryData*> Shortcuts::GetCategoriesByContext(EGameContext context) const {
  std::vector<const ShortcutCategoryData*> found;
  for (const ShortcutCategoryData& category : _categories) {
    if (category._context == context) found.push_back(&category);
  }
  return found;
}

// Needs a valid parameter, which the caller checks. If no target is found, nothing happens.
void ShortcutData::ModifyParameter(const engine::Component& place) const {
  for (EntityController* entity : _targetBehaviours.TryGettingTarget(TargetBehaviourRequest(place))) {
    switch (_valueType) {
      case EValueType::ADD:
        entity->AddParameter(_parameter, _value);
        break;
      case EValueType::MULTIPLY:
        entity->MultiplyParameter(_parameter, _value);
        break;
      case EValueType::SET:
        entity->SetParameter(_parameter, _value);
        break;
      case EValueType::SWITCH:
        // Looks at the base value, the one that is set next. 0 becomes 1 and whatever isn't 0
        // becomes 0, so 0.5 goes to 0 and then to 1; _value plays no part. This case must stay
        // last or get braces, because C++ allows no jump to a later label past this initialized
        // variable.
        const bool isOff = entity->GetParameterValue(_parameter, EEntityParameterMode::Base) == 0;
        entity->SetParameter(_parameter, isOff ? 1 : 0);
        break;
    }
  }
}

}  // namespace vantor
