/*
 * Collects targeting events from the bus and from the owner's dispatcher, and hands them out in
 * the order they came. The constructor subscribes for each event source among the query's steps;
 * from then on an event is stored if the bit of its type is set. Reading moves an index forward
 * instead of erasing from the front. The filters stand apart from the queue and are applied by the
 * reader.
 */
#include "entities/targeting/TargetingEventQueue.h"

#include "engine/types/Describe.h"
#include "entities/model/EntityController.h"
#include "entities/targeting/TargetSources.h"

namespace vantor {

void TargetingEventFilters::Describe(engine::TypeBuilder& type) {
  type.Class<TargetingEventFilters>()
      .Field("checkElementaryType", &TargetingEventFilters::checkElementaryType)
      .Field("elementaryType", &TargetingEventFilters::elementaryType)
      .Field("checkAttackType", &TargetingEventFilters::checkAttackType)
      .Field("requiredAttackTypes", &TargetingEventFilters::requiredAttackTypes)
      .Field("anyAttackTypes", &TargetingEventFilters::anyAttackTypes)
      .Field("forbiddenAttackTypes", &TargetingEventFilters::forbiddenAttackTypes);
}

namespace {

// Default types stand for each other, any other one only for itself: ice sets nobody on fire.
bool IsElement(const ElementaryDamageType::Pointer& type, const ElementaryDamageType::Pointer& wanted) {
  const auto isDefault = [](const auto& each) { return ElementaryDamageType::IsSameType(each, {}); };
  return type == wanted || (isDefault(type) && isDefault(wanted));
}

}  // namespace

bool TargetingEventFilters::IsSuitable(const TargetingEvent& event) const {
  if (checkElementaryType && !IsElement(event.elementaryType, elementaryType)) return false;
  if (!checkAttackType) return true;
  constexpr EAttackType kNone{};
  // Empty required and forbidden sets pass by themselves, but an empty any set needs its own
  // check, since masking with it gives 0.
  return (event.AttackType & requiredAttackTypes) == requiredAttackTypes &&
         (event.AttackType & forbiddenAttackTypes) == kNone &&
         (anyAttackTypes == kNone || (event.AttackType & anyAttackTypes) != kNone);
}

TargetingEventQueue::TargetingEventQueue(EntityController& owner, const TargetBehaviourContainer& container)
    : _owner(owner.EventDispatcher()) {
  for (const auto& step : container.Steps()) {
    // The cast gives null for other kinds of steps, which are passed over.
    if (const auto* source = dynamic_cast<const EventTargetBehaviourSO*>(step.Get())) {
      source->SubscribeQueueToEvents(this);
    }
  }
}

void TargetingEventQueue::Subscribe(std::span<const ETargetingEventType> types) {
  for (const ETargetingEventType type : types) {
    // Only the first bit adds the listeners, otherwise each event would be queued several times.
    if (_subscribedEvents == 0) {
      _bus->AddListener(this, &TargetingEventQueue::OnTargetingEvent);
      _owner->AddListener(this, &TargetingEventQueue::OnTargetingEvent);
    }
    // A type with value 3 sets bit 8. Values have to stay below 32.
    _subscribedEvents |= 1u << static_cast<int>(type);
  }
}

void TargetingEventQueue::Dispose() {
  // Clears the bits and tells in one go whether there were listeners, so a second call does
  // nothing.
  if (std::exchange(_subscribedEvents, 0) == 0) return;
  _bus->RemoveListener(this, &TargetingEventQueue::OnTargetingEvent);
  _owner->RemoveListener(this, &TargetingEventQueue::OnTargetingEvent);
}

void TargetingEventQueue::OnTargetingEvent(const TargetingEvent& event) {
  if ((_subscribedEvents >> static_cast<int>(event.Type) & 1) == 0) return;
  _queue.push_back({event.target, event});
  // Raised after the event is stored, so that a listener who queries at once finds it.
  if (event.Type == ETargetingEventType::Global_Killed) OnTargetsChanged.Raise();
}

std::optional<TargetingEvent> TargetingEventQueue::TryDequeue() {
  std::optional<TargetingEvent> event;
  if (IsEmpty()) return event;
  const Target& target = _queue[_next++];
  // The event is copied before the clear below destroys the stored one. An outdated entity uses up
  // its place but yields nothing.
  if (!target.entity.IsOutdated()) event.emplace(target.event);
  // Memory is reset only once everything is read: after two of three, all three are still held.
  if (IsEmpty()) {
    _queue.clear();
    _next = 0;
  }
  return event;
}

}  // namespace vantor
