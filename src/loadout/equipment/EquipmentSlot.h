#pragma once

#include "configuration/game/EquipmentConfigDTO.h"
#include "engine/base/Shared.h"

namespace vantor {

class EquipmentItem;
class EquipmentService;

// A place for one item of a category.
class EquipmentSlot : public engine::Shared {
 public:
  EquipmentSlot(EquipmentService& service, const EquipmentSlotConfigDTO& config,
                const EquipmentCategoryConfigDTO& category)
      : _service(&service), _config(&config), _category(&category) {}

  const std::string& Id() const { return _config->id; }
  const EquipmentSlotConfigDTO& Config() const { return *_config; }
  const EquipmentCategoryConfigDTO& Category() const { return *_category; }
  bool EmptyAllowed() const { return _config->emptyAllowed; }  // or its item can only be replaced

  int Level() const;  // counted from 0, also while it's empty: that of all items of its category
  bool IsUnlocked() const;
  int RoadStep() const;  // which opens it, counted from 1; 0 when none does
  bool TryUnlock();

  const engine::Ref<EquipmentItem>& Item() const noexcept { return _item; }
  bool IsEquipped() const { return static_cast<bool>(_item); }
  bool CanEquip(const EquipmentItem& item) const;
  bool TryEquip(EquipmentItem& item);  // in place of what is there
  bool TryUnequip();

 private:
  friend EquipmentService;
  engine::Ref<EquipmentService> _service;
  const EquipmentSlotConfigDTO* _config;
  const EquipmentCategoryConfigDTO* _category;
  engine::Ref<EquipmentItem> _item;
};

}  // namespace vantor
