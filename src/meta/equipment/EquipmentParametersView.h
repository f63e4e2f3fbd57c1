#pragma once

#include "engine/scene/Component.h"
#include "loadout/items/EquipmentParameters.h"

namespace engine {
class FeedbackPlayer;
class Label;
}  // namespace engine

namespace vantor {

class AddressableImage;
struct CustomParameterConfigDTO;

// One number of gear, and by how much the next level raises it; or a line that an item has of its own.
class EquipmentParameterView : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  EquipmentParameterType Type() const noexcept { return _type; }

  // None hides it. A bonus begins with a plus.
  void SetParameter(const EquipmentParameter* parameter, bool asBonus);
  void SetCustomParameter(const CustomParameterConfigDTO& parameter);
  void Highlight();

 private:
  EquipmentParameterType _type = EquipmentParameterType::Power;
  engine::Ref<AddressableImage> _icon;
  engine::Ref<engine::Label> _nameText, _valueText, _upgradeDeltaText;
  engine::Ref<engine::SceneObject> _upgradePlate;
  engine::Ref<engine::FeedbackPlayer> _highlightFeedback;
  bool _showUpgrade = true;
};

// The numbers of an item, or of all gear.
class EquipmentParametersView : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);

  void SetParameters(const EquipmentParameters& parameters, bool asBonus);
  // One line after another, each with a flash.
  void SetParametersWithHighlightSequence(EquipmentParameters parameters, bool asBonus, float delay);

 private:
  engine::Task<> Highlight(EquipmentParameters parameters, bool asBonus, float delay);

  std::vector<engine::Ref<EquipmentParameterView>> _parameterViews;
  engine::Ref<engine::SceneObject> _replacementForEmpty;
};

}  // namespace vantor
