#pragma once

#include "entities/model/EntityModel.h"
#include "framework/events/EventDispatcher.h"

namespace vantor {

class EntityComponent;
class EntityView;

// One entity, for everybody else: its data, its components, its events. Keep it as a VersionedEntityController, which
// tells when its life is over. Plain references are good until the next frame begins, whatever happens to the entity.
class EntityController : public engine::Shared {
 public:
  EntityController(EntityView& view, EntityTransforms transforms, engine::Ref<engine::Collider> collider,
                   std::span<const engine::Ptr<EntityComponent>> components);
  ~EntityController() override;

  EntityModel& Model() noexcept { return _model; }
  const EntityModel& Model() const noexcept { return _model; }
  const engine::Ref<EntityView>& View() const noexcept { return _view; }
  const std::string& Id() const noexcept { return _model.Id(); }
  EntityTagList& Tags() noexcept { return _model.Tags(); }
  const EntityTagList& Tags() const noexcept { return _model.Tags(); }
  const EntityTransforms& Transforms() const noexcept { return _model.Transforms(); }
  engine::Vector3 TargetPosition() const { return _model.Transforms().target->Position(); }

  bool Enabled() const noexcept { return _enabled; }                // it lives
  bool Destroyed() const noexcept { return _destroyed || !_view; }  // for good
  bool IsPoolable() const noexcept { return _isPoolable; }

  // --- components, by their exact class ---
  template <class T>
  engine::Ref<T> GetEntityComponent() const {
    return engine::Ref<T>(static_cast<T*>(FindComponent(typeid(T))));
  }
  template <class T>
  bool HasEntityComponent() const {
    return FindComponent(typeid(T)) != nullptr;
  }

  // --- events of this entity ---
  const engine::Ptr<vantor::EventDispatcher>& EventDispatcher() const noexcept { return _dispatcher; }
  template <class T>
  void AddListener(vantor::EventDispatcher::Listener<T> listener) {
    _dispatcher->AddListener<T>(std::move(listener));
  }
  template <class U, class C, class T>
  void AddListener(U* object, void (C::*method)(const T&)) {
    _dispatcher->AddListener(object, method);
  }
  template <class T>
  void RemoveListener(vantor::EventDispatcher::Listener<T> listener) {
    _dispatcher->RemoveListener<T>(std::move(listener));
  }
  template <class U, class C, class T>
  void RemoveListener(U* object, void (C::*method)(const T&)) {
    _dispatcher->RemoveListener(object, method);
  }
  // Waits for the entity's next life when it isn't enabled. Raise on the dispatcher doesn't.
  template <class T>
  void Raise(const T& event) {
    if (_enabled) return _dispatcher->Raise(event);
    _pendingEvents.push_back([event](vantor::EventDispatcher& dispatcher) { dispatcher.Raise(event); });
  }

  // --- parameters; one without a name is told to the log, and reads as the default ---
  EntityParameterValue* GetParameter(const EntityParameter& key) { return _model.Parameters().Get(key); }
  float GetParameterValue(const EntityParameter& key, EEntityParameterMode mode = EEntityParameterMode::Modified,
                          float defaultValue = 0) {
    const EntityParameterValue* value = GetParameter(key);
    return value != nullptr ? value->GetValue(mode) : defaultValue;
  }
  // Only the first time in each life of the entity.
  EntityParameterValue* InitializeParameter(const EntityParameter& key, float value,
                                            const ParameterChangeInfo& info = {});
  void SetParameter(const EntityParameter& key, float value, const ParameterChangeInfo& info = {});
  // The modified value, until the effects are counted again.
  void ModifyParameter(const EntityParameter& key, float value, const ParameterChangeInfo& info = {});
  // The base value.
  void AddParameter(const EntityParameter& key, float value, const ParameterChangeInfo& info = {});
  void MultiplyParameter(const EntityParameter& key, float value, const ParameterChangeInfo& info = {});
  // Takes over both values of another entity.
  void SyncParameter(const EntityParameter& key, EntityController& source);
  void SyncParameter(const EntityParameterDTO& change);
  void MarkParameterAsSynced(const EntityParameter& key, EntityParameterSyncType type, bool on) {
    if (EntityParameterValue* value = GetParameter(key)) value->MarkAsSynced(type, on);
  }

  std::string ToString() const;

 private:
  friend class EntityView;
  EntityComponent* FindComponent(const std::type_info& type) const;
  void SetEnabled(bool enabled);
  void Dispose();

  EntityModel _model;
  engine::Ref<EntityView> _view;
  bool _enabled = false, _destroyed = false, _isPoolable = false;
  engine::Ptr<vantor::EventDispatcher> _dispatcher = engine::New<vantor::EventDispatcher>();
  std::vector<std::function<void(vantor::EventDispatcher&)>> _pendingEvents;
  std::vector<std::pair<const std::type_info*, EntityComponent*>> _components;
};

}  // namespace vantor
