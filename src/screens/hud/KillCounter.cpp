/*
 * Counts the targets that the configured behaviours find through an event queue, and shows the
 * total in a view. Count runs when the queue reports a change and again on each update. Only
 * OnUpdate raises the event, so several kills between two updates are told as one new total.
 */
#include "screens/hud/KillCounter.h"

#include "engine/types/Describe.h"
#include "ui/images/CountableResourcePlate.h"

namespace vantor {

void KillCounter::Describe(engine::TypeBuilder& type) {
  type.Class<KillCounter>("Game.Gameplay.UI.KillCounting.KillCounter")
      .Base<EntityComponent>()
      .Field("_targetBehaviours", &KillCounter::_targetBehaviours);
}

void KillCounter::OnInitialize() {
  _targetingEventQueue = engine::New<TargetingEventQueue>(Controller(), _targetBehaviours);
  _targetingEventQueue->OnTargetsChanged.Add(this, &KillCounter::Count);
  // Both start equal, so no event goes out before something is counted.
  _killCount = _toldCount = 0;
}

void KillCounter::Count() {
  const auto request = TargetBehaviourRequest(*this).EventQueue(_targetingEventQueue.Get());
  // The number found is added to the total, so the queue has to yield each target only once, or it
  // would count twice.
  _killCount += static_cast<int>(_targetBehaviours.TryGettingTarget(request).size());
}

void KillCounter::OnUpdate() {
  Count();
  if (std::exchange(_toldCount, _killCount) != _killCount) {
    _eventDispatcherService->Raise(KillCounterChanged{_killCount});
  }
}

void KillCounter::OnReset(bool) { _targetingEventQueue->Dispose(); }

void KillCounterView::Describe(engine::TypeBuilder& type) {
  type.Class<KillCounterView>("Game.Gameplay.UI.KillCounting.KillCounterView")
      .Base<Component>()
      .Field("_counter", &KillCounterView::_counter)
      .Option("Required");
}

void KillCounterView::OnStart() { _counter->SetCount(0, false); }

void KillCounterView::OnKillCounterChanged(const KillCounterChanged& event) { _counter->SetCount(event.count, true); }

}  // namespace vantor
