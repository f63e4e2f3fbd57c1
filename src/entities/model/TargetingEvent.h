#pragma once

#include "engine/base/Shared.h"
#include "entities/model/EAttackType.h"
#include "entities/model/ElementaryDamageType.h"

namespace vantor {

class EntityController;

// Global ones are raised on the event bus, local ones on the dispatcher of the entity that did it.
ENGINE_ENUM(ETargetingEventType, Global_Attacked, Local_Impact, Global_Created, Global_AttackedByExplosion,
            Global_ElementaryTypeApplied, Global_Killed);

// Something happened to an entity by which others choose their targets.
struct TargetingEvent {
  ETargetingEventType Type;
  EntityController& target;
  EAttackType AttackType = EAttackType::Unknown;
  engine::Ptr<ElementaryDamageType> elementaryType = {};
};

}  // namespace vantor
