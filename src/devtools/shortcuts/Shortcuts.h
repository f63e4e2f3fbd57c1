#pragma once

#include "configuration/types/EntityParameter.h"
#include "engine/base/Math.h"
#include "engine/input/Input.h"
#include "engine/scene/AuthoredEvent.h"
#include "entities/targeting/TargetBehaviourContainer.h"
#include "ui/context/GameContextService.h"

namespace vantor {

// How a shortcut changes the base value of a parameter. SWITCH goes between 0 and 1.
ENGINE_ENUM(EValueType, ADD, MULTIPLY, SET, SWITCH);

// A change of some entities, an action, or both.
struct ShortcutData {
  static void Describe(engine::TypeBuilder& type);
  void ModifyParameter(const engine::Component& place) const;

  std::string _name;
  engine::Key _key = engine::Key::None;  // for lists of the shortcuts; the game doesn't listen to it
  TargetBehaviourContainer _targetBehaviours;
  EntityParameter _parameter;  // none for an action alone
  EValueType _valueType = EValueType::ADD;
  float _value = 0;
  engine::AuthoredEvent<> _customAction;
};

struct ShortcutCategoryData {
  static void Describe(engine::TypeBuilder& type);

  std::string _name;
  EGameContext _context = EGameContext::GAMEPLAY;  // the part of the game in which it is seen
  std::vector<ShortcutData> _data;
  engine::Color _color = engine::kWhite;
};

class Shortcuts : public engine::DataAsset {
 public:
  static void Describe(engine::TypeBuilder& type);
  std::vector<const ShortcutCategoryData*> GetCategoriesByContext(EGameContext context) const;

 private:
  std::vector<ShortcutCategoryData> _categories;
  std::string _notionLink;  // where people read about them
};

}  // namespace vantor
