#pragma once

#include <array>
#include <forward_list>

#include "core/values/Sparsedlist.h"
#include "engine/base/Event.h"
#include "entities/model/ParameterChangeInfo.h"

namespace vantor {

class EntityParametersContainer;
class EffectsContainer;
struct EffectsScratch;

// Of an entity whose parameter is kept equal to that of another one.
ENGINE_ENUM(EntityParameterSyncType, AsParent, AsChild);

// One number of an entity. The base value stays until somebody sets it; the modified one is what the effects of the
// entity make of it in each frame. Whoever holds the entity's controller can keep a reference.
class EntityParameterValue {
 public:
  EntityParameterValue() = default;
  EntityParameterValue(EntityParametersContainer& container, const EntityParameter& parameter)
      : _container(&container), _parameter(parameter) {}

  const EntityParameter& Parameter() const noexcept { return _parameter; }
  float BaseValue() const noexcept { return _baseValue; }
  float ModifiedValue() const noexcept { return _modifiedValue; }
  float GetValue(EEntityParameterMode mode) const noexcept {
    return mode == EEntityParameterMode::Base ? _baseValue : _modifiedValue;
  }
  bool IsBaseValuePositive() const noexcept;
  bool IsModifiedValuePositive() const noexcept;
  bool IsModified() const noexcept { return _isModified; }  // the values differ

  // Sets both values, the first time in a life of the entity only.
  void Initialize(float value, const ParameterChangeInfo& info = {});
  // Sets both. Changes below a millionth of the value are none.
  void SetBaseValue(float value, const ParameterChangeInfo& info = {}) { SetValues(value, value, info); }
  // Lasts until the entity's effects are counted again.
  void SetModifiedValue(float value, const ParameterChangeInfo& info = {}) { SetValues(_baseValue, value, info); }
  void SetValues(float baseValue, float modifiedValue, const ParameterChangeInfo& info = {});

  // It follows the parameter of a parent, and no effect changes it.
  bool SyncedWithParent() const noexcept { return _syncedWithParent > 0; }
  bool SyncedWithChildren() const noexcept { return _syncedWithChildren > 0; }
  void MarkAsSynced(EntityParameterSyncType type, bool on) noexcept;

  std::string ToString() const;

 private:
  friend class EntityParametersContainer;
  bool IsStored(float baseValue, float modifiedValue) const noexcept;

  EntityParametersContainer* _container = nullptr;
  EntityParameter _parameter;
  float _baseValue = 0, _modifiedValue = 0;
  uint32_t _storedAt = 0;  // which change of the container the last one was
  uint16_t _syncedWithParent = 0, _syncedWithChildren = 0;
  bool _initialized = false;
  bool _isObserved = false;  // has listeners or validators
  bool _isModified = false;  // the values differ
};

// The parameters of an entity. Each exists from its first use on.
class EntityParametersContainer {
 public:
  using OnChange = engine::Delegate<void(const EntityParameterDTO&)>;
  // May rewrite the new value before it is stored. An error that it throws reaches whoever sets the parameter.
  using Validator =
      engine::Delegate<void(EEntityParameterMode, const ParameterChangeInfo&, float previous, float& value)>;

  EntityParametersContainer();
  EntityParametersContainer(const EntityParametersContainer&) = delete;
  EntityParametersContainer& operator=(const EntityParametersContainer&) = delete;

  // None, after a word to the log, for a parameter without a name.
  EntityParameterValue* Get(const EntityParameter& parameter) {
    EntityParameterValue* value = Find(parameter);
    return value != nullptr ? value : Make(parameter);
  }
  EntityParameterValue* Find(const EntityParameter& parameter) const { return _byIndex[parameter.Index()]; }
  // In the order of their first use.
  const std::vector<EntityParameterValue*>& Values() const noexcept { return _values; }

  // Listeners hear of a change when it is stored. They may set parameters, and end or begin lives.
  void Subscribe(const EntityParameter& parameter, OnChange listener);
  void Unsubscribe(const EntityParameter& parameter, const OnChange& listener);
  void AddValidator(const EntityParameter& parameter, Validator validator);
  void RemoveValidator(const EntityParameter& parameter, const Validator& validator);

  // The modified values of this frame: the base values, changed by the modifiers of all effects in their order.
  void ApplyEffects(EffectsContainer& effects, float deltaTime);

  // At the end of a life. Values stay readable.
  void Reset();
  // At the beginning of the next one: all values are 0, and nobody hears of it.
  void Clear();

 private:
  friend class EntityParameterValue;
  struct Observers : engine::Shared {
    engine::Event<void(const EntityParameterDTO&)> listeners;
    std::vector<Validator> validators;
    void Validate(EEntityParameterMode mode, const ParameterChangeInfo& info, float previous, float& value) const;
  };
  static bool Check(const EntityParameter& parameter);
  EntityParameterValue* Make(const EntityParameter& parameter);
  Observers* Observe(const EntityParameter& parameter);
  template <class F>
  void RestoreOthers(uint32_t begin, EAttackType attackType, F&& isChanged);

  EffectsScratch& _scratch;
  Sparsedlist<EntityParameterValue*> _byIndex;
  int _modifiedCount = 0;  // of those whose values differ
  uint32_t _changes = 0;
  uint32_t _lives = 0;
  std::array<EntityParameterValue, 12> _first;  // within the entity, so that a frame finds them without a wait
  std::forward_list<EntityParameterValue> _others;
  std::vector<EntityParameterValue*> _values;
  Sparsedlist<engine::Ptr<Observers>> _observers;
};

}  // namespace vantor
