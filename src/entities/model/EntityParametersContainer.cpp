#include "entities/model/EntityParametersContainer.h"

#include "core/log/ZelLog.h"
#include "core/values/MathHelper.h"
#include "engine/base/App.h"
#include "engine/base/Format.h"
#include "entities/model/EntityController.h"

namespace vantor {

// --- values ---

bool EntityParameterValue::IsBaseValuePositive() const noexcept { return _baseValue > kEpsilon; }
bool EntityParameterValue::IsModifiedValuePositive() const noexcept { return _modifiedValue > kEpsilon; }

void EntityParameterValue::Initialize(float value, const ParameterChangeInfo& info) {
  if (!std::exchange(_initialized, true)) SetBaseValue(value, info);
}

void EntityParameterValue::MarkAsSynced(EntityParameterSyncType type, bool on) noexcept {
  uint16_t& count = type == EntityParameterSyncType::AsParent ? _syncedWithChildren : _syncedWithParent;
  if (on) {
    ++count;
  } else if (count > 0) {
    --count;
  }
}

bool EntityParameterValue::IsStored(float baseValue, float modifiedValue) const noexcept {
  return FastApproximately(baseValue, _baseValue) && FastApproximately(modifiedValue, _modifiedValue);
}

void EntityParameterValue::SetValues(float baseValue, float modifiedValue, const ParameterChangeInfo& info) {
  if (IsStored(baseValue, modifiedValue)) return;
  const engine::Ptr<EntityParametersContainer::Observers> observers =
      _isObserved ? _container._observers[_parameter.Index()] : nullptr;
  if (observers) {
    observers->Validate(EEntityParameterMode::Base, info, _baseValue, baseValue);
    observers->Validate(EEntityParameterMode::Modified, info, _modifiedValue, modifiedValue);
    if (IsStored(baseValue, modifiedValue)) return;
  }
  const EntityParameterDTO change{_parameter, _baseValue, _modifiedValue, baseValue, modifiedValue, info};
  _baseValue = baseValue;
  _modifiedValue = modifiedValue;
  _storedAt = ++_container._changes;
  const bool wasModified = std::exchange(_isModified, !FastApproximately(baseValue, modifiedValue));
  _container._modifiedCount += _isModified - wasModified;
  if (observers) observers->listeners.Raise(change);
}

std::string EntityParameterValue::ToString() const {
  const auto& observers = _container._observers[_parameter.Index()];
  const std::string remarks = std::string(observers && !observers->validators.empty() ? " (validated)" : "") +
                              (SyncedWithParent() ? " (synced as child)" : "") +
                              (SyncedWithChildren() ? " (synced as parent)" : "");
  if (!_isModified) return engine::Format("{0}: {1}{2}", _parameter.Name(), _baseValue, remarks);
  return engine::Format("{0}: base {1} , modified {2}{3}", _parameter.Name(), _baseValue, _modifiedValue, remarks);
}

// --- the container ---

EntityParameterValue* EntityParametersContainer::Make(const EntityParameter& parameter) {
  if (!Check(parameter)) return nullptr;
  EntityParameterValue& value = _values.emplace_back(*this, parameter);
  value._isObserved = _observers[parameter.Index()] != nullptr;
  _byIndex.Set(parameter.Index(), &value);
  return &value;
}

bool EntityParametersContainer::Check(const EntityParameter& parameter) {
  if (!parameter.IsValid()) ZelLog::Error("Invalid parameter " + parameter.ToString());
  return parameter.IsValid();
}

EntityParametersContainer::Observers* EntityParametersContainer::Observe(const EntityParameter& parameter) {
  if (!Check(parameter)) return nullptr;
  if (!_observers[parameter.Index()]) _observers.Set(parameter.Index(), engine::New<Observers>());
  if (EntityParameterValue* value = Find(parameter)) value->_isObserved = true;
  return _observers[parameter.Index()].Get();
}

void EntityParametersContainer::Subscribe(const EntityParameter& parameter, OnChange listener) {
  if (Observers* observers = Observe(parameter)) observers->listeners.Add(std::move(listener));
}

void EntityParametersContainer::Unsubscribe(const EntityParameter& parameter, const OnChange& listener) {
  if (Observers* observers = Observe(parameter)) observers->listeners.Remove(listener);
}

void EntityParametersContainer::AddValidator(const EntityParameter& parameter, Validator validator) {
  if (Observers* observers = Observe(parameter)) observers->validators.push_back(std::move(validator));
}

void EntityParametersContainer::RemoveValidator(const EntityParameter& parameter, const Validator& validator) {
  Observers* observers = Observe(parameter);
  if (observers == nullptr) return;
  const auto place = std::ranges::find(observers->validators, validator);
  if (place != observers->validators.end()) observers->validators.erase(place);
}

void EntityParametersContainer::Observers::Validate(EEntityParameterMode mode, const ParameterChangeInfo& info,
                                                    float previous, float& value) const {
  for (size_t i = 0; i < validators.size(); ++i) {
    const Validator validator = validators[i];  // it may change the list
    validator(mode, info, previous, value);
  }
}

void EntityParametersContainer::Reset() {
  ++_lives;
  for (EntityParameterValue& value : _values) value._initialized = false;
}

void EntityParametersContainer::Clear() {
  ++_lives;
  _modifiedCount = 0;
  for (EntityParameterValue& value : _values) {
    value._baseValue = value._modifiedValue = 0;
    value._initialized = value._isModified = false;
  }
}

// --- modifiers ---

namespace {

// What the modifiers make of one parameter, before it is stored.
struct Change {
  EntityParameterValue* target;
  float baseValue, modifiedValue;
  bool hasNewBase = false, suppressFeedback = false;
  engine::Ptr<ElementaryDamageType> elementaryType;
};

// A modifier of the caster. It keeps its effect, which may end meanwhile.
struct CasterChange {
  engine::Ptr<const Effect> effect;
  ParameterModifier modifier;
  float sourceValue;
};

// Lists that all entities share. Listeners can begin to count another entity's effects in the middle of this one's:
// each count works behind the end of the one around it.
struct Scratch {
  std::vector<Change> changes;
  std::vector<CasterChange> casterChanges;
};

class Count {
 public:
  explicit Count(Scratch& scratch)
      : _scratch(scratch), _first(scratch.changes.size()), _firstOfCaster(scratch.casterChanges.size()) {}
  Count(const Count&) = delete;
  ~Count() {
    _scratch.changes.erase(_scratch.changes.begin() + static_cast<std::ptrdiff_t>(_first), _scratch.changes.end());
    _scratch.casterChanges.erase(_scratch.casterChanges.begin() + static_cast<std::ptrdiff_t>(_firstOfCaster),
                                 _scratch.casterChanges.end());
  }

  std::span<Change> Changes() { return std::span(_scratch.changes).subspan(_first); }
  std::span<CasterChange> CasterChanges() { return std::span(_scratch.casterChanges).subspan(_firstOfCaster); }
  Change* Find(const EntityParameterValue* target) {
    for (Change& change : Changes()) {
      if (change.target == target) return &change;
    }
    return nullptr;
  }
  Change& Of(EntityParameterValue* target) {
    if (Change* change = Find(target)) return *change;
    return _scratch.changes.emplace_back(target, target->BaseValue(), target->BaseValue());
  }
  void AddForCaster(const ParameterModifier& modifier, float sourceValue) {
    _scratch.casterChanges.emplace_back(modifier.effect, modifier, sourceValue);
  }

 private:
  Scratch& _scratch;
  size_t _first, _firstOfCaster;
};

float ReadSource(const ParameterModifier& modifier, const EntityParametersContainer& own, Count& count) {
  const ParameterModifierDefinition& definition = *modifier.definition;
  if (!definition.source.IsValid()) return 0;
  if (definition.sourceEntity == EAffectedEntity::TraitCaster) {
    if (EntityController* caster = modifier.effect->Caster().Get()) {
      return caster->GetParameterValue(definition.source, definition.sourceMode);
    }
  }
  const EntityParameterValue* source = own.Find(definition.source);
  if (source == nullptr) return 0;
  const Change* change = count.Find(source);
  if (change == nullptr) return source->BaseValue();
  return definition.sourceMode == EEntityParameterMode::Base ? change->baseValue : change->modifiedValue;
}

void ChangeCaster(const CasterChange& change) {
  const ParameterModifierDefinition& definition = *change.modifier.definition;
  EntityController* caster = change.effect->Caster().Get();
  EntityParameterValue* target = caster != nullptr ? caster->GetParameter(definition.target) : nullptr;
  if (target == nullptr || target->SyncedWithParent()) return;
  const EffectDefinition& effect = change.effect->Definition();
  target->SetBaseValue(
      change.modifier.Apply(target->GetValue(definition.targetMode), change.sourceValue),
      ParameterChangeInfo().ElementaryType(effect.elementaryType).SuppressFeedback(effect.suppressFeedback));
}

}  // namespace

void EntityParametersContainer::ApplyModifiers(std::span<const ParameterModifier> modifiers) {
  if (modifiers.empty() && _modifiedCount == 0) return;
  Count count(engine::App::Current().Static<Scratch>());
  for (const ParameterModifier& modifier : modifiers) {
    const ParameterModifierDefinition& definition = *modifier.definition;
    if (!definition.target.IsValid()) continue;
    const float source = ReadSource(modifier, *this, count);
    if (definition.targetEntity == EAffectedEntity::TraitCaster) {
      count.AddForCaster(modifier, source);
      continue;
    }
    Change& change = count.Of(Get(definition.target));
    const bool isBase = definition.targetMode == EEntityParameterMode::Base;
    float& value = isBase ? change.baseValue : change.modifiedValue;
    value = modifier.Apply(value, source);
    const EffectDefinition& effect = modifier.effect->Definition();
    change.hasNewBase |= isBase;
    change.suppressFeedback |= effect.suppressFeedback;
    if (effect.elementaryType) {
      change.elementaryType = ElementaryDamageType::TakeMostImportant(change.elementaryType, effect.elementaryType);
    }
  }

  // From here on listeners are called, who may do anything: also end this life, and begin the next one.
  const uint32_t life = _lives;
  const size_t size = count.Changes().size();
  const auto counted = std::ranges::count_if(count.Changes(), [](const Change& c) { return c.target->_isModified; });
  if (_modifiedCount > counted) {
    const uint32_t begin = _changes;
    const auto info = ParameterChangeInfo().AttackType(size > 0 ? EAttackType::Effect : EAttackType::Unknown);
    for (size_t i = 0; i < _values.size() && _lives == life; ++i) {
      EntityParameterValue& value = _values[i];
      const bool isNew = static_cast<int32_t>(value._storedAt - begin) > 0;
      if (!value._isModified || isNew || value.SyncedWithParent() || count.Find(&value) != nullptr) continue;
      value.SetBaseValue(value._baseValue, info);
    }
  }
  for (size_t i = 0; i < size && _lives == life; ++i) {
    const Change& change = count.Changes()[i];
    EntityParameterValue& target = *change.target;
    // A base value that no modifier changes may have got another one meanwhile.
    const float base = change.hasNewBase ? change.baseValue : target._baseValue, modified = change.modifiedValue;
    if (target.SyncedWithParent() || target.IsStored(base, modified)) continue;
    target.SetValues(base, modified,
                     ParameterChangeInfo()
                         .ElementaryType(change.elementaryType)
                         .AttackType(EAttackType::Effect)
                         .SuppressFeedback(change.suppressFeedback));
  }
  for (size_t i = 0; i < count.CasterChanges().size(); ++i) ChangeCaster(CasterChange(count.CasterChanges()[i]));
}

}  // namespace vantor
