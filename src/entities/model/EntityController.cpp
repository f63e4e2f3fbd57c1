/*
 * Runs the outer side of an entity: it finds components by class, holds back events between lives,
 * and passes parameter changes on to the model. The object can serve several lives, so references
 * compare the model's version with the one they were made with. SetEnabled delivers what Raise has
 * kept; Dispose ends the use of the object.
 */
#include "entities/model/EntityController.h"

#include "core/log/ZelLog.h"
#include "engine/base/Format.h"
#include "entities/model/EntityView.h"

namespace vantor {

using engine::Ptr;

// --- references ---

VersionedEntityController::VersionedEntityController(EntityController* controller)
    : _controller(controller), _version(controller != nullptr ? controller->Model().Version() : 0) {}

// A reference made in life 2 is outdated once the model begins life 3, though the controller is
// the same object.
bool VersionedEntityController::IsOutdated() const {
  return !_controller || _controller->Destroyed() || _controller->Model().Version() != _version;
}

// An outdated reference goes through an empty Ptr, so its use is treated like that of any empty
// one.
EntityController* VersionedEntityController::operator->() const {
  return IsOutdated() ? Ptr<EntityController>().operator->() : _controller.Get();
}

// --- the controller ---

EntityController::EntityController(EntityView& view, EntityTransforms transforms,
                                   engine::Ref<engine::Collider> collider,
                                   std::span<const Ptr<EntityComponent>> components)
    : _model(*this, std::move(transforms), std::move(collider)), _view(&view) {
  // The first component of a class wins; a second one is logged and can't be found through the
  // controller.
  for (const Ptr<EntityComponent>& component : components) {
    const EntityComponent& its = *component;
    const std::type_info& type = typeid(its);
    if (FindComponent(type) == nullptr) {
      _components.emplace_back(&type, component.Get());
    } else {
      ZelLog::Error(engine::Format("Entity {0} already has component of type {1}", component->Name(),
                                   component->Type().FullName()),
                    &component->Owner());
    }
  }
}

EntityController::~EntityController() = default;

// Matches the exact class, so a derived component isn't found under its base. One that is no
// longer alive counts as missing.
EntityComponent* EntityController::FindComponent(const std::type_info& type) const {
  for (const auto& [its, component] : _components) {
    if (its == &type && component->IsAlive()) return component;
  }
  return nullptr;
}

// The flag is set before the kept events go out, so what their listeners raise is delivered at
// once. The list is emptied first, so an event kept meanwhile goes to a new list and doesn't
// disturb this loop.
void EntityController::SetEnabled(bool enabled) {
  _enabled = enabled;
  if (!enabled) return;
  for (const auto& raise : std::exchange(_pendingEvents, {})) raise(*_dispatcher);
}

EntityParameterValue* EntityController::InitializeParameter(const EntityParameter& key, float value,
                                                            const ParameterChangeInfo& info) {
  EntityParameterValue* parameter = GetParameter(key);
  if (parameter != nullptr) parameter->Initialize(value, info);
  return parameter;
}

void EntityController::SetParameter(const EntityParameter& key, float value, const ParameterChangeInfo& info) {
  if (EntityParameterValue* parameter = GetParameter(key)) parameter->SetBaseValue(value, info);
}

void EntityController::ModifyParameter(const EntityParameter& key, float value, const ParameterChangeInfo& info) {
  if (EntityParameterValue* parameter = GetParameter(key)) parameter->SetModifiedValue(value, info);
}

// Starts from the base value, so that effects don't become part of it: with base 10 and modified
// 15, adding 5 sets the base to 15, not 20.
void EntityController::AddParameter(const EntityParameter& key, float value, const ParameterChangeInfo& info) {
  if (EntityParameterValue* parameter = GetParameter(key))
    parameter->SetBaseValue(parameter->BaseValue() + value, info);
}

void EntityController::MultiplyParameter(const EntityParameter& key, float value, const ParameterChangeInfo& info) {
  if (EntityParameterValue* parameter = GetParameter(key))
    parameter->SetBaseValue(parameter->BaseValue() * value, info);
}

// Does nothing unless both entities yield the parameter.
void EntityController::SyncParameter(const EntityParameter& key, EntityController& source) {
  EntityParameterValue *from = source.GetParameter(key), *to = GetParameter(key);
  if (from != nullptr && to != nullptr) to->SetValues(from->BaseValue(), from->ModifiedValue());
}

void EntityController::SyncParameter(const EntityParameterDTO& change) {
  if (EntityParameterValue* to = GetParameter(change.id)) {
    to->SetValues(change.baseValue, change.modifiedValue, change.sourceInfo);
  }
}

// Disabled first, so an event raised through the controller while the model is cleared is only
// kept, and then dropped with the others. The component pointers don't own anything and must go,
// since the components may be destroyed after this.
void EntityController::Dispose() {
  _enabled = false;
  _destroyed = true;
  _model.Traits().Clear();
  _model.Effects().Close();
  _model.Parameters().Reset();
  _pendingEvents.clear();
  _components.clear();
}

// Without a target the name stays empty: "Controller: (id :orc)" for the id "orc".
std::string EntityController::ToString() const {
  const auto& target = Transforms().target;
  return "Controller: " + (target ? target->Name() : "") + "(id :" + Id() + ")";
}

}  // namespace vantor
