#pragma once

#include "engine/scene/Component.h"

namespace engine {
class Label;
}

namespace vantor {

class EquipmentItem;
class Stylizer;
struct EquipmentRarityConfigDTO;

// Something that an item brings along from a rarity on.
class EquipmentLoadoutLineView : public engine::Component {
 public:
  struct LoadoutEntity {
    const EquipmentRarityConfigDTO* rarity = nullptr;
    bool isUnlocked = false;
    std::string description;
    int priority = 0;
  };
  static void Describe(engine::TypeBuilder& type);
  void Init(const LoadoutEntity& entity);

 private:
  engine::Ref<engine::SceneObject> _unlockedIcon, _lockedIcon;
  engine::Ref<engine::Label> _unlockedDescription, _lockedDescription;
  engine::Ref<Stylizer> _stylizer;
};

// All that an item brings along, in this rarity and in others.
class EquipmentLoadoutLinesView : public engine::Component {
 public:
  using LoadoutEntities = std::vector<EquipmentLoadoutLineView::LoadoutEntity>;
  static void Describe(engine::TypeBuilder& type);
  static LoadoutEntities GetLoadoutEntities(const EquipmentItem& item);
  void Init(const EquipmentItem& item);

 private:
  engine::Ref<engine::Transform> _loadoutLineContainer;
  engine::Ref<EquipmentLoadoutLineView> _loadoutLinePrefab;
  std::vector<engine::Ref<EquipmentLoadoutLineView>> _loadoutLines;
};

}  // namespace vantor
