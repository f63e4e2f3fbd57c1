/*
 * Holds the parameters of one entity as pairs of a base and a modified value, and counts the
 * modified ones anew from the entity's effects. Single changes go through SetValues, which asks
 * the validators, stores both values and only then calls the listeners. ApplyEffects first
 * collects the results of the modifiers in lists, then stores them, puts back what no effect
 * changes any more, and changes the casters last. Listeners can come back into the container from
 * any store, so the loops around a store go by index, and those over the entity's own values stop
 * once _lives has moved on.
 */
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
  // The flag is set before the value, so a listener that calls Initialize again during
  // SetBaseValue changes nothing.
  if (!std::exchange(_initialized, true)) SetBaseValue(value, info);
}

void EntityParameterValue::MarkAsSynced(EntityParameterSyncType type, bool on) noexcept {
  // The two sides are counted apart. Counts instead of flags let one link end while another goes
  // on.
  uint16_t& count = type == EntityParameterSyncType::AsParent ? _syncedWithChildren : _syncedWithParent;
  if (on) {
    ++count;
  } else if (count > 0) {
    // An end without a beginning is ignored, as the unsigned count would wrap from 0 to 65535.
    --count;
  }
}

namespace {

// The exact test also takes two equal infinities as the same, whatever the tolerance makes of
// their difference.
bool IsSame(float a, float b) { return a == b || FastApproximately(a, b); }

}  // namespace

bool EntityParameterValue::IsStored(float baseValue, float modifiedValue) const noexcept {
  return IsSame(baseValue, _baseValue) && IsSame(modifiedValue, _modifiedValue);
}

void EntityParameterValue::SetValues(float baseValue, float modifiedValue, const ParameterChangeInfo& info) {
  if (IsStored(baseValue, modifiedValue)) return;
  // The flag spares values that nobody observes the lookup. The pointer held here keeps the
  // observers alive while their delegates run.
  const engine::Ptr<EntityParametersContainer::Observers> observers =
      _isObserved ? _container->_observers[_parameter.Index()] : nullptr;
  if (observers) {
    observers->Validate(EEntityParameterMode::Base, info, _baseValue, baseValue);
    observers->Validate(EEntityParameterMode::Modified, info, _modifiedValue, modifiedValue);
    // Validators got the new values by reference and may have turned them back into the stored
    // ones; then there is no change to tell.
    if (IsStored(baseValue, modifiedValue)) return;
  }
  // The previous values are taken only now, since a validator may itself have set this parameter.
  const float previousBaseValue = std::exchange(_baseValue, baseValue);
  const float previousModifiedValue = std::exchange(_modifiedValue, modifiedValue);
  // RestoreOthers compares this number with that of the start of a count, to spare what a listener
  // has set meanwhile.
  _storedAt = ++_container->_changes;
  const bool wasModified = std::exchange(_isModified, !IsSame(baseValue, modifiedValue));
  // The difference of the flags is 1, 0 or -1. From 10/10 to 10/15 the count goes up by one, from
  // 10/15 to 10/20 it stays, and back at 10/10 it goes down.
  _container->_modifiedCount += _isModified - wasModified;
  if (!observers) return;
  // Comes last, when values, flag and count agree, because a listener may set this same parameter
  // again or start another count.
  observers->listeners.Raise({_parameter, previousBaseValue, previousModifiedValue, baseValue, modifiedValue, info});
}

std::string EntityParameterValue::ToString() const {
  const auto& observers = _container->_observers[_parameter.Index()];
  const std::string remarks = std::string(observers && !observers->validators.empty() ? " (validated)" : "") +
                              (SyncedWithParent() ? " (synced as child)" : "") +
                              (SyncedWithChildren() ? " (synced as parent)" : "");
  if (!_isModified) return engine::Format("{0}: {1}{2}", _parameter.Name(), _baseValue, remarks);
  return engine::Format("{0}: base {1} , modified {2}{3}", _parameter.Name(), _baseValue, _modifiedValue, remarks);
}

// --- the container ---

EntityParameterValue* EntityParametersContainer::Make(const EntityParameter& parameter) {
  if (!Check(parameter)) return nullptr;
  const size_t count = _values.size();
  // The first twelve values lie in the array, later ones in list nodes. Neither moves, and the
  // pointers in _values and _byIndex rely on that.
  EntityParameterValue* value = count < _first.size() ? &_first[count] : &_others.emplace_front();
  *value = EntityParameterValue(*this, parameter);
  // Somebody may have subscribed before the parameter was first used, when Observe found no value
  // to mark.
  value->_isObserved = _observers[parameter.Index()] != nullptr;
  _values.push_back(value);
  _byIndex.Set(parameter.Index(), value);
  return value;
}

bool EntityParametersContainer::Check(const EntityParameter& parameter) {
  if (!parameter.IsValid()) ZelLog::Error("Invalid parameter " + parameter.ToString());
  return parameter.IsValid();
}

EntityParametersContainer::Observers* EntityParametersContainer::Observe(const EntityParameter& parameter) {
  if (!Check(parameter)) return nullptr;
  if (!_observers[parameter.Index()]) _observers.Set(parameter.Index(), engine::New<Observers>());
  // SetValues looks at this flag first, so without it a value that exists already would not call
  // its new observers.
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
  // Only the first equal validator goes. One that was added twice still runs once, and an unknown
  // one changes nothing.
  const auto place = std::ranges::find(observers->validators, validator);
  if (place != observers->validators.end()) observers->validators.erase(place);
}

void EntityParametersContainer::Observers::Validate(EEntityParameterMode mode, const ParameterChangeInfo& info,
                                                    float previous, float& value) const {
  // Each validator gets the value as the one before left it, while previous stays the same for
  // all. If 120 is proposed, one that caps at 100 hands 100 to the next. The size is read again in
  // each round because the list can change.
  for (size_t i = 0; i < validators.size(); ++i) {
    const Validator validator = validators[i];  // it may change the list
    validator(mode, info, previous, value);
  }
}

void EntityParametersContainer::Reset() {
  // The new number ends loops of ApplyEffects and RestoreOthers that are under way further up the
  // stack. With the marks below gone, Initialize works once more.
  ++_lives;
  for (EntityParameterValue* value : _values) value->_initialized = false;
}

void EntityParametersContainer::Clear() {
  ++_lives;
  // The count goes to 0 together with the flags it counts, since these writes go past SetValues,
  // which otherwise keeps the two in step. Observers and sync counts stay.
  _modifiedCount = 0;
  for (EntityParameterValue* value : _values) {
    value->_baseValue = value->_modifiedValue = 0;
    value->_initialized = value->_isModified = false;
  }
}

// --- effects ---

// What the effects make of one parameter, before it is stored.
struct ParameterChange {
  EntityParameterValue* target;
  // Points into an effect's definition, which must live until the change is stored.
  const engine::Ptr<ElementaryDamageType>* elementaryType;  // of one of the effects
  float baseValue, modifiedValue;
  // hasNewBase chooses the pass of ApplyEffects that stores the entry. suppressFeedback holds as
  // soon as one of the effects asks for it.
  bool hasNewBase, suppressFeedback;
};

using Active = EffectsContainer::Active;

struct CasterChange {
  Active active;
  engine::Ptr<Effect> kept;  // the end of the entity doesn't take it from the caster
  float timeFactor, sourceValue;
};

// Lists that all entities share. Listeners can begin to count another entity's effects in the middle of this one's:
// each count works behind the end of the one around it.
struct EffectsScratch {
  std::vector<ParameterChange> changes;
  std::vector<CasterChange> casterChanges;
};

// Containers work in the same lists, so the memory is used again from entity to entity and from
// frame to frame.
EntityParametersContainer::EntityParametersContainer() : _scratch(engine::App::Current().Static<EffectsScratch>()) {}

namespace {

float ByAttack(float value, const ParameterModifierDefinition& modifier, const Effect& effect) {
  if (!modifier.useCasterAttack) return value;
  EntityController* caster = effect.Caster().Get();
  // An attack of 150 makes 30 out of 20, and 100 changes nothing. Without a caster, or with an
  // attack of 0 or less, the value stays as it is.
  const float attack = caster != nullptr ? caster->GetParameterValue(EntityParameters::ATTACK) : 0;
  return attack > 0 ? value * attack / 100 : value;
}

float Changed(float target, float source, const ParameterModifierDefinition& modifier, const Effect& effect,
              float timeFactor) {
  const auto scaled = [&](float value) { return ByAttack(value, modifier, effect); };
  const float constant = modifier.constant;
  // The kinds that set a value leave out timeFactor. With a target of 50, a source of 80, a
  // constant of 25 and a time factor of 0.5, AddValuePercentage gives 50 + 10 = 60, and
  // SetValuePercentage gives 20.
  switch (modifier.calculationType) {
    case EValueCalculationType::SetEmpty:
      return 0;
    case EValueCalculationType::SetConstant:
      return scaled(constant);
    case EValueCalculationType::AddConstant:
      return target + scaled(constant * timeFactor);
    case EValueCalculationType::RemoveConstant:
      return target - scaled(constant * timeFactor);
    case EValueCalculationType::SetValuePercentage:
      return scaled(constant / 100 * source);
    case EValueCalculationType::AddValuePercentage:
      return target + scaled(constant / 100 * source * timeFactor);
    case EValueCalculationType::RemoveValuePercentage:
      return target - scaled(constant / 100 * source * timeFactor);
  }
  return target;
}

// Collects the changes of one ApplyEffects in the shared lists. It remembers where they ended and
// cuts them back to that place when it goes, also when a validator throws, so that a count around
// it finds its own entries untouched. Counts must therefore end in the reverse order of their
// start, as local variables do.
class Count {
 public:
  Count(EffectsScratch& scratch, EntityParametersContainer& parameters)
      : _changes(scratch.changes),
        _casterChanges(scratch.casterChanges),
        _parameters(parameters),
        _first(_changes.size()),
        _firstOfCaster(_casterChanges.size()) {}
  Count(const Count&) = delete;
  ~Count() {
    _changes.resize(_first);
    if (_casterChanges.size() > _firstOfCaster) _casterChanges.resize(_firstOfCaster);
  }

  void Add(const Active& active, float timeFactor) {
    const ParameterModifierDefinition& modifier = *active.modifier;
    if (!modifier.target.IsValid()) return;
    // Read before the branch, so a change for the caster also uses the source as it stood at this
    // modifier's turn.
    const float source = modifier.source.IsValid() ? ReadSource(*active.effect, modifier) : 0;
    if (modifier.targetEntity == EAffectedEntity::TraitCaster) {
      _casterChanges.push_back({active, engine::Ptr(active.effect), timeFactor, source});
      return;
    }
    // The reference holds only until the next entry is added, so Of must not be called while it is
    // in use.
    ParameterChange& change = Of(_parameters.Get(modifier.target));
    const bool isBase = modifier.targetMode == EEntityParameterMode::Base;
    float& value = isBase ? change.baseValue : change.modifiedValue;
    value = Changed(value, source, modifier, *active.effect, timeFactor);
    const EffectDefinition& definition = *active.definition;
    change.hasNewBase |= isBase;
    change.suppressFeedback |= definition.suppressFeedback;
    if (!definition.elementaryType) return;
    const auto* before = change.elementaryType;
    change.elementaryType = before == nullptr
                                ? &definition.elementaryType
                                : &ElementaryDamageType::TakeMostImportant(*before, definition.elementaryType);
  }

  // Where they begin in the lists, which can move whenever a listener is called.
  size_t First() const { return _first; }
  size_t FirstOfCaster() const { return _firstOfCaster; }
  int Modified() const { return _modified; }  // of its targets, those whose values differ
  ParameterChange* Find(const EntityParameterValue* target) {
    // Entries before _first belong to counts further up the stack.
    for (size_t i = _first; i < _changes.size(); ++i) {
      if (_changes[i].target == target) return &_changes[i];
    }
    return nullptr;
  }

 private:
  ParameterChange& Of(EntityParameterValue* target) {
    if (ParameterChange* change = Find(target)) return *change;
    // Both values start from the base, not from the modified value of the last frame. With a base
    // of 10, a modifier that adds 5 to the modified value gives 15 in each frame, and not 20 in
    // the second.
    const float value = target->BaseValue();
    _modified += target->IsModified();
    return _changes.emplace_back(target, nullptr, value, value, false, false);
  }
  // Of this entity, as the modifiers before have made it.
  float ReadSource(const Effect& effect, const ParameterModifierDefinition& modifier) {
    if (modifier.sourceEntity == EAffectedEntity::TraitCaster) {
      EntityController* caster = effect.Caster().Get();
      // When the caster is gone, the entity's own parameter takes its place.
      if (caster != nullptr) return caster->GetParameterValue(modifier.source, modifier.sourceMode);
    }
    // Find and not Get, because reading shouldn't create a parameter. One that doesn't exist
    // counts as 0.
    const EntityParameterValue* source = _parameters.Find(modifier.source);
    if (source == nullptr) return 0;
    const ParameterChange* change = Find(source);
    // No modifier has touched it in this count, so even the modified mode gets the base value; the
    // stored modified one may be left from the count before.
    if (change == nullptr) return source->BaseValue();
    return modifier.sourceMode == EEntityParameterMode::Base ? change->baseValue : change->modifiedValue;
  }

  std::vector<ParameterChange>& _changes;
  std::vector<CasterChange>& _casterChanges;
  EntityParametersContainer& _parameters;
  size_t _first, _firstOfCaster;
  int _modified = 0;
};

void ChangeCaster(const CasterChange& change) {
  const auto& [modifier, definition, effect] = change.active;
  EntityController* caster = effect->Caster().Get();
  EntityParameterValue* target = caster != nullptr ? caster->GetParameter(modifier->target) : nullptr;
  if (target == nullptr || target->SyncedWithParent()) return;
  // The value is read now and not while counting, so several changes of one parameter add up: from
  // 10, +2 and +3 give 15. The result becomes the base value, and so outlasts the effect.
  const float value = target->GetValue(modifier->targetMode);
  target->SetBaseValue(
      Changed(value, change.sourceValue, *modifier, *effect, change.timeFactor),
      ParameterChangeInfo().ElementaryType(definition->elementaryType).SuppressFeedback(definition->suppressFeedback));
}

}  // namespace

void EntityParametersContainer::ApplyEffects(EffectsContainer& effects, float deltaTime) {
  // Even without modifiers there can be values that past effects left modified, and these have to
  // be put back.
  if (!effects.HasModifiers() && _modifiedCount == 0) return;
  Count count(_scratch, *this);
  effects.ForEachModifier(deltaTime, [&](const Active& active, float timeFactor) { count.Add(active, timeFactor); });

  // From here on listeners are called, who may do anything: also end this life, and begin the next one. Effects that
  // they remove are there until the next frame.
  const uint32_t life = _lives, begin = _changes;
  // Nested counts work behind these ends and cut the lists back to them before they return, so the
  // ranges stay this count's own even if the lists move.
  const size_t first = count.First(), end = _scratch.changes.size(), endOfCaster = _scratch.casterChanges.size();
  // With three modified values, two of them targets here, one is left for RestoreOthers. When the
  // numbers are equal, the walk through all values is spared.
  const bool isAnyLeft = _modifiedCount > count.Modified();
  // Base values first: who listens to a modified one, such as the greatest health, may change them in turn.
  bool isAnyModified = false;
  for (const bool isBase : {true, false}) {
    for (size_t i = first; i < end && _lives == life; ++i) {
      const ParameterChange change = _scratch.changes[i];  // listeners can move the list
      EntityParameterValue& target = *change.target;
      if (change.hasNewBase != isBase) {
        // The first pass leaves out targets without a new base, but notes whether one of them
        // differs. If none does, there is no second pass.
        isAnyModified |= target._modifiedValue != change.modifiedValue;
        continue;
      }
      // A base value that no modifier changes may have got another one meanwhile.
      const float baseValue = isBase ? change.baseValue : target._baseValue;
      // Asked at the moment of storing, since a listener may have changed the value, or linked it
      // to a parent, after the counting.
      if (target.SyncedWithParent() || target.IsStored(baseValue, change.modifiedValue)) continue;
      ParameterChangeInfo info;
      if (change.elementaryType != nullptr) info.elementaryType = *change.elementaryType;
      info.attackType = EAttackType::Effect;
      info.suppressFeedback = change.suppressFeedback;
      target.SetValues(baseValue, change.modifiedValue, info);
    }
    if (!isAnyModified) break;
  }
  if (isAnyLeft && _lives == life) {
    const bool isAnyEffect = end > first || endOfCaster > count.FirstOfCaster();
    RestoreOthers(begin, isAnyEffect ? EAttackType::Effect : EAttackType::Unknown,
                  [&](const EntityParameterValue& value) { return count.Find(&value) != nullptr; });
  }
  // This runs even when a listener has ended the entity's life, as the changes belong to the
  // casters.
  for (size_t i = count.FirstOfCaster(); i < endOfCaster; ++i) {
    // A copy, because listeners of the caster may start counts of their own and move the list.
    ChangeCaster(CasterChange(_scratch.casterChanges[i]));
  }
}

// Those that effects have changed before, and now no longer do.
template <class F>
void EntityParametersContainer::RestoreOthers(uint32_t begin, EAttackType attackType, F&& isChanged) {
  const uint32_t life = _lives;
  // By index, because a listener may use a parameter for the first time and so lengthen _values.
  for (size_t i = 0; i < _values.size() && _lives == life; ++i) {
    EntityParameterValue& value = *_values[i];
    // The unsigned difference is read as a signed one, so it also works when the counter wraps:
    // begin 4294967295 and a store at 1 give 2, which is new.
    const bool isNew = static_cast<int32_t>(value._storedAt - begin) > 0;  // set by a listener
    if (!value._isModified || isNew || value.SyncedWithParent() || isChanged(value)) continue;
    // Setting the base value to itself brings the modified one back to it, and validators and
    // listeners hear of it as of other changes.
    value.SetBaseValue(value._baseValue, ParameterChangeInfo().AttackType(attackType));
  }
}

}  // namespace vantor
