/*
 * Carries the reason for a parameter change from whoever makes it to whoever hears of it. The
 * reason is built by chained calls, each of which returns a changed copy, and then travels inside
 * the record of old and new values.
 */
#pragma once

#include "configuration/types/EntityParameters.h"
#include "engine/base/Math.h"
#include "entities/model/EAttackType.h"
#include "entities/model/ElementaryDamageType.h"

namespace vantor {

ENGINE_ENUM(EEntityParameterMode, Base, Modified);

// Why a parameter changes:
//
//   ParameterChangeInfo().AttackType(EAttackType::Melee).SourceInstanceId(InstanceId()).HitRay(point, direction)
struct ParameterChangeInfo {
  engine::Ptr<ElementaryDamageType> elementaryType;
  EAttackType attackType = EAttackType::Unknown;
  int sourceInstanceId = 0;  // 0 for none
  engine::Ray worldHitRay;
  bool suppressFeedback = false;  // nobody shows it as a hit

  // A change by the game's rules, not by a hit.
  static ParameterChangeInfo Service() { return ParameterChangeInfo().SuppressFeedback(); }

  // Like its siblings it leaves this object as it is, so a result that is not used is lost.
  ParameterChangeInfo ElementaryType(engine::Ptr<ElementaryDamageType> type) const {
    return With(&ParameterChangeInfo::elementaryType, std::move(type));
  }
  ParameterChangeInfo AttackType(EAttackType type) const { return With(&ParameterChangeInfo::attackType, type); }
  ParameterChangeInfo SourceInstanceId(int id) const { return With(&ParameterChangeInfo::sourceInstanceId, id); }
  ParameterChangeInfo HitRay(engine::Ray ray) const { return With(&ParameterChangeInfo::worldHitRay, ray); }
  // Brings the direction to length 1, so (0, 0, 5) becomes (0, 0, 1). The overload above takes its
  // ray unchanged.
  ParameterChangeInfo HitRay(engine::Vector3 position, engine::Vector3 direction) const {
    return HitRay(engine::Ray{position, direction.Normalized()});
  }
  ParameterChangeInfo SuppressFeedback(bool on = true) const {
    return With(&ParameterChangeInfo::suppressFeedback, on);
  }

 private:
  // T is deduced from the field and from the value, so both must have exactly the same type to
  // compile.
  template <class T>
  ParameterChangeInfo With(T ParameterChangeInfo::* field, T value) const {
    ParameterChangeInfo copy = *this;
    copy.*field = std::move(value);
    return copy;
  }
};

// What listeners hear when a parameter has changed.
struct EntityParameterDTO {
  EntityParameter id;
  // Both pairs are needed: a modifier can move 70 to 60 in the modified value while the base stays
  // at 70.
  float previousBaseValue = 0, previousModifiedValue = 0;
  float baseValue = 0, modifiedValue = 0;
  ParameterChangeInfo sourceInfo;
};

}  // namespace vantor
