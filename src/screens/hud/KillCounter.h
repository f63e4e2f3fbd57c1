#pragma once

#include "entities/model/EntityComponent.h"
#include "entities/targeting/TargetBehaviourContainer.h"
#include "entities/targeting/TargetingEventQueue.h"
#include "framework/events/EventSubscriptions.h"

namespace vantor {

class CountableResourcePlate;

// On the event bus: how many have fallen by now.
struct KillCounterChanged {
  int count = 0;
};

// Counts those whom its query finds. The query begins with events, so that each is found once.
class KillCounter : public EntityComponent {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnInitialize() override;
  void OnUpdate() override;
  void OnReset(bool isBeingDestroyed) override;

 private:
  void Count();  // also at each death: who dies after the counter's turn may be gone at the next one

  TargetBehaviourContainer _targetBehaviours;
  CachedService<EventDispatcherService> _eventDispatcherService;
  engine::Ptr<TargetingEventQueue> _targetingEventQueue;
  int _killCount = 0, _toldCount = 0;
};

class KillCounterView : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnWake() override { _defaultEventSubscriptions.Subscribe(this, &KillCounterView::OnKillCounterChanged); }
  void OnStart() override;
  void OnDestroy() override { _defaultEventSubscriptions.Dispose(); }

 private:
  void OnKillCounterChanged(const KillCounterChanged& event);

  engine::Ref<CountableResourcePlate> _counter;
  DefaultEventSubscriptions _defaultEventSubscriptions;
};

}  // namespace vantor
