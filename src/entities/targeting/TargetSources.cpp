/*
 * Starts a target list from entity groups, the asking entity, the player's entity or queued
 * events. Finding nobody is reported as a failure, and new entries start with all scores at 0. The
 * event source also uses up what it reads, so asking twice in a row doesn't give the same events
 * again.
 */
#include "entities/targeting/TargetSources.h"

#include "core/log/ZelLog.h"
#include "engine/types/Describe.h"

namespace vantor {

using Modifier = TargetOrderScoreModifier;
using Request = TargetBehaviourRequest;
using Status = TargetBehaviourStatus;

namespace {

Status Answer(const TargetList& targets) { return targets.empty() ? Status::Failure : Status::Success; }

// Null leaves the list empty and so turns into a failure, which lets callers pass on a lookup that
// found nobody.
Status AnswerOnly(EntityController* entity, TargetList& targets) {
  targets.clear();
  if (entity != nullptr) targets.emplace_back(entity);
  return Answer(targets);
}

}  // namespace

void GroupTargetBehaviourSO::Describe(engine::TypeBuilder& type) {
  type.Class<GroupTargetBehaviourSO>().Base<ATargetBehaviourSO>().Field("_groups", &GroupTargetBehaviourSO::_groups);
}

Status GroupTargetBehaviourSO::TryGettingTarget(const Request&, TargetList& targets, const Modifier&) {
  targets.clear();
  for (const EEntityGroup group : _groups) {
    // Nothing removes duplicates: a group that is listed twice enters its entities twice.
    for (EntityController& entity : _entityService->GetControllers(group)) targets.emplace_back(&entity);
  }
  return Answer(targets);
}

void SelfTargetBehaviourSO::Describe(engine::TypeBuilder& type) {
  type.Class<SelfTargetBehaviourSO>().Base<ATargetBehaviourSO>();
}

Status SelfTargetBehaviourSO::TryGettingTarget(const Request& request, TargetList& targets, const Modifier&) {
  return AnswerOnly(request.entity, targets);
}

void PlayerTrainTargetBehaviourSO::Describe(engine::TypeBuilder& type) {
  type.Class<PlayerTrainTargetBehaviourSO>().Base<ATargetBehaviourSO>();
}

Status PlayerTrainTargetBehaviourSO::TryGettingTarget(const Request&, TargetList& targets, const Modifier&) {
  const auto& service = _entityService.TryCache();
  return AnswerOnly(service ? service->TryGettingPlayerEntity() : nullptr, targets);
}

void EventTargetBehaviourSO::Describe(engine::TypeBuilder& type) {
  type.Class<EventTargetBehaviourSO>()
      .Base<ATargetBehaviourSO>()
      .Field("_eventTypes", &EventTargetBehaviourSO::_eventTypes)
      .Field("_filters", &EventTargetBehaviourSO::_filters);
}

void EventTargetBehaviourSO::SubscribeQueueToEvents(TargetingEventQueue* queue) const {
  if (queue != nullptr) queue->Subscribe(_eventTypes);
}

Status EventTargetBehaviourSO::TryGettingTarget(const Request& request, TargetList& targets, const Modifier&) {
  targets.clear();
  if (request.eventQueue == nullptr) {
    ZelLog::Error("EventTargetBehaviourSO requires eventQueue in request to work. Dev team should help with this");
    return Status::Failure;
  }
  // Covers a queue that doesn't listen for these types yet, or that was disposed. Repeating it
  // changes nothing, as the queue keeps one bit for each type.
  SubscribeQueueToEvents(request.eventQueue);
  // Ends at the first empty answer, which an outdated entity gives as well. What is queued behind
  // it waits for the next query.
  while (const std::optional<TargetingEvent> event = request.eventQueue->TryDequeue()) {
    // The target is a reference to the entity, so its address stays valid after the local event is
    // gone.
    if (_filters.IsSuitable(*event)) targets.emplace_back(&event->target);
  }
  return Answer(targets);
}

}  // namespace vantor
