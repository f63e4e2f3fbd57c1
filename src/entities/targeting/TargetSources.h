/*
 * Offers the places a query can take its entities from. Group and player lookups go through a
 * cached entity service, while the asking entity and the event queue come with the request. The
 * event source can also subscribe a queue ahead of the first query.
 */
#pragma once

#include "entities/model/EntityService.h"
#include "entities/targeting/TargetBehaviourContainer.h"
#include "entities/targeting/TargetingEventQueue.h"

// Steps with which a query begins: each forgets what was in the list, and fills it.
namespace vantor {

class GroupTargetBehaviourSO : public ATargetBehaviourSO {
 public:
  static void Describe(engine::TypeBuilder& type);
  TargetBehaviourStatus TryGettingTarget(const TargetBehaviourRequest& request, TargetList& targets,
                                         const TargetOrderScoreModifier& modifier) override;

 private:
  // Read in this order, so an earlier group's entities stand before a later one's.
  std::vector<EEntityGroup> _groups;
  CachedService<EntityService> _entityService;
};

// Who asks.
class SelfTargetBehaviourSO : public ATargetBehaviourSO {
 public:
  static void Describe(engine::TypeBuilder& type);
  TargetBehaviourStatus TryGettingTarget(const TargetBehaviourRequest& request, TargetList& targets,
                                         const TargetOrderScoreModifier& modifier) override;
};

// Fails quietly while there is no entity service or no player entity.
class PlayerTrainTargetBehaviourSO : public ATargetBehaviourSO {
 public:
  static void Describe(engine::TypeBuilder& type);
  TargetBehaviourStatus TryGettingTarget(const TargetBehaviourRequest& request, TargetList& targets,
                                         const TargetOrderScoreModifier& modifier) override;

 private:
  CachedService<EntityService> _entityService;
};

// Those to whom something has happened since the last query.
class EventTargetBehaviourSO : public ATargetBehaviourSO {
 public:
  static void Describe(engine::TypeBuilder& type);
  TargetBehaviourStatus TryGettingTarget(const TargetBehaviourRequest& request, TargetList& targets,
                                         const TargetOrderScoreModifier& modifier) override;
  // The queue's constructor calls this so that events are collected before the first query. A null
  // queue is ignored.
  void SubscribeQueueToEvents(TargetingEventQueue* queue) const;

 private:
  std::vector<ETargetingEventType> _eventTypes;
  // Applied when events are taken out, not when they are collected, so one that doesn't fit is
  // used up too.
  TargetingEventFilters _filters;
};

}  // namespace vantor
