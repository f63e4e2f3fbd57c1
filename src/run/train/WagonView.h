#pragma once

#include "entities/movement/RailwayDependentFollower.h"
#include "run/train/EntityWagonView.h"
#include "run/train/WagonCouplingView.h"

namespace engine {
class BoxCollider;
class FeedbackPlayer;
class Material;
}  // namespace engine

namespace vantor {

// On the root of a wagon's template, whose origin is the wagon's front end.
class WagonView : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);

  const std::string& WagonId() const noexcept { return _wagonId; }  // in the configuration
  void Init(std::string wagonId) { _wagonId = std::move(wagonId); }
  bool IsLocomotive() const noexcept { return _isLocomotive; }
  const engine::Ref<engine::BoxCollider>& Collider() const noexcept { return _collider; }
  const engine::Ref<RailwayDependentFollower>& RailwayFollower() const noexcept { return _railwayFollower; }
  const engine::Ref<engine::Transform>& DefaultVfxTransform() const noexcept { return _vfxRoot; }
  engine::Ref<vantor::EntityWagonView> EntityWagonView() const { return Get<vantor::EntityWagonView>(); }
  const engine::Ref<WagonCouplingGroupView>& FrontCoupling() const noexcept { return _frontCoupling; }
  const engine::Ref<WagonCouplingGroupView>& BackCoupling() const noexcept { return _backCoupling; }

  // It has come to the train, or got better.
  void Celebrate();
  void Nod();
  // Lifts it, or sets it down again.
  void MarkAsSelected(bool isSelected);

 private:
  engine::Ref<engine::BoxCollider> _collider;
  engine::Ref<RailwayDependentFollower> _railwayFollower;
  engine::Ref<engine::Transform> _vfxRoot;
  engine::Ref<engine::FeedbackPlayer> _selectionFeedback, _celebrationFeedback, _nodFeedback;
  engine::Ptr<engine::Material> _celebrationMaterial;  // flashes over it
  engine::Ref<WagonCouplingGroupView> _frontCoupling, _backCoupling;
  bool _isLocomotive = false;

  std::string _wagonId;
};

}  // namespace vantor
