#pragma once

#include "entities/model/EntityService.h"

namespace engine {
class Label;
}

namespace vantor {

// Shows how many entities of a group live, for those who look for faults.
class EntityCounterView : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnFrame() override;

 private:
  EEntityGroup _group = EEntityGroup::NONE;
  engine::Ref<engine::Label> _text;
  CachedService<EntityService> _entityService;
};

}  // namespace vantor
