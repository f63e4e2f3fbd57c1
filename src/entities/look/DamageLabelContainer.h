#pragma once

#include <vector>

#include "entities/look/DamageLabel.h"
#include "entities/model/EntityController.h"

namespace vantor {

// The numbers over an entity's head: one for each kind of damage at a time.
class DamageLabelContainer : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);

  void Init(EntityController& controller);
  // All of them go back at once.
  void Clear();

 private:
  void OnHealthChanged(const EntityParameterDTO& change);
  engine::Task<> Show(engine::Ptr<ElementaryDamageType> type, float delta);
  DamageLabel* Find(const engine::Ptr<ElementaryDamageType>& type) const;
  void ResortLabels();
  int FreeLane() const;

  PoolableAssetReference _damageLabelAddressable;
  engine::Ptr<ElementaryDamageType> _defaultType, _healType;
  engine::Ref<engine::Transform> _labelParent;
  float _laneHeight = 0;  // numbers that are there together stand so far above each other

  struct Taken {
    engine::Ref<DamageLabel> label;
    uint32_t use;
    int lane;
    bool IsOurs() const { return label && label->IsHandedOut() && label->Uses() == use; }
  };
  std::vector<Taken> _labels;  // also those that fade
  VersionedEntityController _controller;
  uint32_t _life = 0;
};

}  // namespace vantor
