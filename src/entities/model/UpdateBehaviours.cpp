/*
 * Answers whether a component takes part in a step. The container asks its behaviours for that
 * kind of step in order, and each compares its own settings with the game time, the frame number
 * or the component's counter. The behaviours change nothing in themselves; what they remember goes
 * into the counter, so asking isn't free of effects.
 */
#include "entities/model/UpdateBehaviours.h"

#include <cmath>

#include "engine/base/App.h"
#include "engine/types/Describe.h"
#include "entities/simulation/SimulationService.h"

namespace vantor {
namespace {

float GameTime() { return static_cast<float>(SimulationService::Now()); }

}  // namespace

void UpdateBehaviourSO::Describe(engine::TypeBuilder& type) {
  type.Class<UpdateBehaviourSO>().Base<DataAsset>().Field("_updateType", &UpdateBehaviourSO::_updateType);
}

void DelayUpdateBehaviour::Describe(engine::TypeBuilder& type) {
  type.Class<DelayUpdateBehaviour>().Base<UpdateBehaviourSO>().Field("_delayInSeconds",
                                                                     &DelayUpdateBehaviour::_delayInSeconds);
}

bool DelayUpdateBehaviour::ShouldUpdate(EntityComponent&, UpdateCounter& counter) const {
  // Zero stands for a delay that hasn't begun. With a delay of 2, a first look at 5 seconds gives
  // yes from 7 seconds on.
  if (counter.delayStartTime == 0) counter.delayStartTime = GameTime();
  return GameTime() - counter.delayStartTime >= _delayInSeconds;
}

void FixedUpdateBehaviourSO::Describe(engine::TypeBuilder& type) {
  type.Class<FixedUpdateBehaviourSO>().Base<UpdateBehaviourSO>().Field(
      "_updateIntervalInSeconds", &FixedUpdateBehaviourSO::_updateIntervalInSeconds);
}

bool FixedUpdateBehaviourSO::ShouldUpdate(EntityComponent&, UpdateCounter& counter) const {
  if (GameTime() - counter.lastUpdateTime < _updateIntervalInSeconds) return false;
  // Counts from now, not from when it was due: with an interval of 0.5, an update at 1.6 makes 2.1
  // the next.
  counter.lastUpdateTime = GameTime();
  return true;
}

void FramesUpdateBehaviourSO::Describe(engine::TypeBuilder& type) {
  type.Class<FramesUpdateBehaviourSO>().Base<UpdateBehaviourSO>().Field("_numberOfFrames",
                                                                        &FramesUpdateBehaviourSO::_numberOfFrames);
}

bool FramesUpdateBehaviourSO::ShouldUpdate(EntityComponent&, UpdateCounter&) const {
  // With 3 it agrees in frames 0, 3, 6. With 0 the remainder is NaN, which equals nothing, so it
  // never agrees.
  return std::fmod(static_cast<float>(engine::Time().frame), _numberOfFrames) == 0;
}

void LimitedUpdateBehaviourSO::Describe(engine::TypeBuilder& type) {
  type.Class<LimitedUpdateBehaviourSO>().Base<UpdateBehaviourSO>().Field("_numberOfUpdates",
                                                                         &LimitedUpdateBehaviourSO::_numberOfUpdates);
}

bool LimitedUpdateBehaviourSO::ShouldUpdate(EntityComponent&, UpdateCounter& counter) const {
  // Each question counts, also a refused one: with 2, the counts 0 and 1 pass and 2 doesn't.
  return _numberOfUpdates > static_cast<float>(counter.numberOfUpdates++);
}

void NeverUpdateBehaviourSO::Describe(engine::TypeBuilder& type) {
  // The inherited number of updates starts as 0, and 0 > 0 already fails at the first question.
  type.Class<NeverUpdateBehaviourSO>().Base<LimitedUpdateBehaviourSO>();
}

void UpdateBehaviourContainer::Describe(engine::TypeBuilder& type) {
  type.Class<UpdateBehaviourContainer>().Field("_updateBehaviours", &UpdateBehaviourContainer::_updateBehaviours);
}

bool UpdateBehaviourContainer::Ask(EntityComponent& component, UpdateCounter& counter, UpdateType type,
                                   bool defaultResult) const {
  bool isFound = false;
  for (const auto& behaviour : _updateBehaviours) {
    if (!behaviour || behaviour->UpdateType() != type) continue;
    // Those behind a refusal aren't asked, so their counters stand still. A limited behaviour
    // before a delay uses up its updates during the wait, one after it doesn't.
    if (!behaviour->ShouldUpdate(component, counter)) return false;
    isFound = true;
  }
  return isFound || defaultResult;
}

}  // namespace vantor
