/*
 * Binds a definition's target query to one owner. MakeTargets builds an object whose Find runs the
 * query afresh, while its event queue, made from the same query, reports when the targets may
 * differ.
 */
#include "entities/targeting/TraitDefinitionSO.h"

#include "engine/types/Describe.h"
#include "entities/model/EntityController.h"
#include "entities/targeting/TargetingEventQueue.h"

namespace vantor {
namespace {

// The owner is a plain reference and must outlive this object.
class TraitTargets : public ATraitTargets {
 public:
  TraitTargets(EntityController& owner, const TraitDefinitionSO& definition)
      : _owner(owner),
        _definition(&definition),
        _queue(engine::New<TargetingEventQueue>(owner, definition.TargetBehaviour())) {
    // Listeners know only the base's signal, so the queue's one is passed on through Tell.
    _queue->OnTargetsChanged.Add(this, &TraitTargets::Tell);
  }
  std::span<EntityController* const> Find() override {
    // Each call passes the same queue, so what it holds carries over between calls.
    return _definition->TargetBehaviour().TryGettingTarget(TargetBehaviourRequest(_owner).EventQueue(_queue.Get()));
  }

 private:
  void Tell() { OnTargetsChanged.Raise(); }

  EntityController& _owner;
  engine::Ptr<const TraitDefinitionSO> _definition;
  engine::Ptr<TargetingEventQueue> _queue;
};

}  // namespace

void TraitDefinitionSO::Describe(engine::TypeBuilder& type) {
  type.Class<TraitDefinitionSO>().Base<ATraitDefinition>().Field("_targetBehaviour",
                                                                 &TraitDefinitionSO::_targetBehaviour);
}

engine::Ptr<ATraitTargets> TraitDefinitionSO::MakeTargets(EntityController& owner) const {
  return engine::New<TraitTargets>(owner, *this);
}

}  // namespace vantor
