#pragma once

#include "entities/model/EntityController.h"
#include "entities/targeting/TargetBehaviourContainer.h"

// Steps that tell which targets are better than others. An earlier one decides before a later one.
namespace vantor {

ENGINE_ENUM(ETargetOrder, ACCENDING, DECENDING, RANDOM);
ENGINE_ENUM(EDistanceTargetOrder, CLOSEST, FARTHEST, RANDOM);

class ASortedTargetBehaviourSO : public ATargetBehaviourSO {
 public:
  static void Describe(engine::TypeBuilder& type);
  TargetBehaviourStatus TryGettingTarget(const TargetBehaviourRequest& request, TargetList& targets,
                                         const TargetOrderScoreModifier& modifier) override;
  virtual ETargetOrder TargetOrder() const = 0;
  virtual float GetScore(EntityController& target, const TargetBehaviourRequest& request) = 0;
};

// By the angle between the request's direction and the way to the target.
class SortedAngleTargetBehaviourSO : public ASortedTargetBehaviourSO {
 public:
  static void Describe(engine::TypeBuilder& type);
  ETargetOrder TargetOrder() const override;
  float GetScore(EntityController& target, const TargetBehaviourRequest& request) override;

 private:
  EDistanceTargetOrder _targetOrder = EDistanceTargetOrder::CLOSEST;
};

class SortedDistanceTargetBehaviourSO : public ASortedTargetBehaviourSO {
 public:
  static void Describe(engine::TypeBuilder& type);
  ETargetOrder TargetOrder() const override;
  float GetScore(EntityController& target, const TargetBehaviourRequest& request) override;

 private:
  EDistanceTargetOrder _targetOrder = EDistanceTargetOrder::CLOSEST;
  bool _useBounds = false;  // to its collider
};

class SortedParameterTargetBehaviourSO : public ASortedTargetBehaviourSO {
 public:
  static void Describe(engine::TypeBuilder& type);
  ETargetOrder TargetOrder() const override { return _targetOrder; }
  float GetScore(EntityController& target, const TargetBehaviourRequest& request) override;

 private:
  EntityParameter _parameter;
  ETargetOrder _targetOrder = ETargetOrder::ACCENDING;
};

// By the first tag of the list that the target has. An empty one stands for all targets without any of them.
class SortedTagTargetBehaviourSO : public ASortedTargetBehaviourSO {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnLoad() override;
  ETargetOrder TargetOrder() const override { return ETargetOrder::ACCENDING; }
  float GetScore(EntityController& target, const TargetBehaviourRequest& request) override;

 private:
  std::vector<EntityTag> _priorities;
  std::vector<std::pair<EntityTag, float>> _scores;  // the lowest first
  float _defaultPriority = 0;
};

// Several sorts that count together.
class SortedMultiCriteriaTargetBehaviourSO : public ATargetBehaviourSO {
 public:
  struct Criteria {
    static void Describe(engine::TypeBuilder& type);
    engine::Ptr<ASortedTargetBehaviourSO> targetBehaviour;
    float weight = 0;
    bool hasNormalizationLimit = false;
    float normalizationLimit = 1;
  };
  static void Describe(engine::TypeBuilder& type);
  TargetBehaviourStatus TryGettingTarget(const TargetBehaviourRequest& request, TargetList& targets,
                                         const TargetOrderScoreModifier& modifier) override;

 private:
  std::vector<Criteria> _criteria;
};

}  // namespace vantor
