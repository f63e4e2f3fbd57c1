#pragma once

#include "engine/content/LayerMask.h"
#include "entities/model/EntityController.h"
#include "entities/targeting/TargetBehaviourContainer.h"
#include "entities/targeting/VisibilityCache.h"

// Steps that drop targets. Those that stay keep their order.
namespace vantor {

class AFilterTargetBehaviourSO : public ATargetBehaviourSO {
 public:
  static void Describe(engine::TypeBuilder& type);
  TargetBehaviourStatus TryGettingTarget(const TargetBehaviourRequest& request, TargetList& targets,
                                         const TargetOrderScoreModifier& modifier) override;
  virtual bool IsSuitableTarget(EntityController& target, const TargetBehaviourRequest& request) = 0;
};

class ExcludeSelfTargetBehaviourSO : public AFilterTargetBehaviourSO {
 public:
  static void Describe(engine::TypeBuilder& type);
  bool IsSuitableTarget(EntityController& target, const TargetBehaviourRequest& request) override;
};

class FilterGroupTargetBehaviourSO : public AFilterTargetBehaviourSO {
 public:
  static void Describe(engine::TypeBuilder& type);
  bool IsSuitableTarget(EntityController& target, const TargetBehaviourRequest& request) override;

 private:
  std::vector<EEntityGroup> _groups;
};

class FilterRangeTargetBehaviourSO : public AFilterTargetBehaviourSO {
 public:
  static void Describe(engine::TypeBuilder& type);
  bool IsSuitableTarget(EntityController& target, const TargetBehaviourRequest& request) override;

 private:
  bool _customRange = false;  // else it is that of the request
  float _range = 0;
};

class FilterTagTargetBehaviourSO : public AFilterTargetBehaviourSO {
 public:
  static void Describe(engine::TypeBuilder& type);
  bool IsSuitableTarget(EntityController& target, const TargetBehaviourRequest& request) override;

 private:
  EntityTagList _tags;  // all of them
};

// Whom an effect of one of these elements is on.
class FilterElementaryTypeTargetBehaviourSO : public AFilterTargetBehaviourSO {
 public:
  static void Describe(engine::TypeBuilder& type);
  bool IsSuitableTarget(EntityController& target, const TargetBehaviourRequest& request) override;

 private:
  std::vector<engine::Ptr<ElementaryDamageType>> _types;
};

class FilterParameterTargetBehaviourSO : public AFilterTargetBehaviourSO {
 public:
  static void Describe(engine::TypeBuilder& type);
  bool IsSuitableTarget(EntityController& target, const TargetBehaviourRequest& request) override;

 private:
  EntityParameter _parameter;
  bool _hasMinLimit = false, _hasMaxLimit = false;
  float _minLimitIncluded = 0, _maxLimitIncluded = 0;
};

// Whom the asking entity can see.
class FilterVisibleTargetBehaviourSO : public AFilterTargetBehaviourSO {
 public:
  ENGINE_NESTED_ENUM(Mode,
                     TargetOverlapping,      // the layers hold the targets too, and the first thing in sight counts
                     TargetNonOverlapping);  // the layers hold obstacles only
  static void Describe(engine::TypeBuilder& type);
  bool IsSuitableTarget(EntityController& target, const TargetBehaviourRequest& request) override;

 private:
  bool Sees(const EntityController& from, const EntityController& target) const;

  float _cacheLifetime = 1;  // in seconds of game time
  engine::LayerMask _layerMask = engine::kAllLayers;
  Mode _mode = Mode::TargetOverlapping;
  VisibilityCache _cache;
};

}  // namespace vantor
