#pragma once

#include <optional>
#include <span>

#include "engine/base/Event.h"
#include "entities/model/TargetingEvent.h"
#include "entities/model/VersionedEntityController.h"
#include "framework/events/EventDispatcherService.h"

namespace vantor {

class TargetBehaviourContainer;

// Which of the events that a queue has collected count.
struct TargetingEventFilters {
  static void Describe(engine::TypeBuilder& type);
  bool IsSuitable(const TargetingEvent& event) const;

  bool checkElementaryType = false;
  engine::Ptr<ElementaryDamageType> elementaryType;
  bool checkAttackType = false;
  EAttackType requiredAttackTypes{};   // all of these
  EAttackType anyAttackTypes{};        // one of these at least
  EAttackType forbiddenAttackTypes{};  // none of these
};

// Collects whom something happened to, for a query that chooses its targets by that. It listens on the event bus and to
// its owner, as long as it is kept.
class TargetingEventQueue : public engine::Shared {
 public:
  TargetingEventQueue(EntityController& owner, const TargetBehaviourContainer& container);

  void Subscribe(std::span<const ETargetingEventType> types);
  bool IsEmpty() const noexcept { return _next == _queue.size(); }
  // The oldest one; none as well when its entity has ended another life since.
  std::optional<TargetingEvent> TryDequeue();
  // Listens no longer, until it is subscribed anew. What it holds stays.
  void Dispose();

  // Somebody was killed, who may be gone in the next frame.
  engine::Event<void()> OnTargetsChanged;

 private:
  void OnTargetingEvent(const TargetingEvent& event);

  struct Target {
    VersionedEntityController entity;
    TargetingEvent event;
  };
  std::vector<Target> _queue;
  size_t _next = 0;
  engine::Ptr<EventDispatcher> _owner;
  CachedService<EventDispatcherService> _bus;
  uint32_t _subscribedEvents = 0;  // a bit for each type
};

}  // namespace vantor
