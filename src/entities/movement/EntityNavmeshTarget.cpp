/*
 * Gives a target its base weight while its root entity can be reached in a straight walk, and 0
 * otherwise. An update stores the answer of the navigation queries and derives the current weight
 * from it; a change of the base weight in between derives it again from the stored answer, without
 * new queries.
 */
#include "entities/movement/EntityNavmeshTarget.h"

#include "engine/types/Describe.h"

namespace vantor {

using engine::Vector3;

void EntityNavmeshTarget::Describe(engine::TypeBuilder& type) {
  type.Class<EntityNavmeshTarget>()
      .Base<EntityComponent>()
      .Field("_maxDistance", &EntityNavmeshTarget::_maxDistance)
      .Field("_areaMask", &EntityNavmeshTarget::_areaMask)
      .Field("_agentTypeID", &EntityNavmeshTarget::_agentTypeID)
      .Field("_rootEntityTransform", &EntityNavmeshTarget::_rootEntityTransform)
      .Option("Required");
}

void EntityNavmeshTarget::OnInitialize() {
  Model().Parameters().Subscribe(EntityParameters::BASE_RANDOM_WEIGHT, {this, &EntityNavmeshTarget::OnWeightChanged});
  Controller().SetParameter(EntityParameters::AMOUNT, 0);
}

void EntityNavmeshTarget::OnReset(bool) {
  // Takes back the subscription made in OnInitialize, with the same object and method.
  Model().Parameters().Unsubscribe(EntityParameters::BASE_RANDOM_WEIGHT, {this, &EntityNavmeshTarget::OnWeightChanged});
  Controller().SetParameter(EntityParameters::AMOUNT, 0);
}

void EntityNavmeshTarget::OnUpdate() {
  _isAvailable = CheckAvailability();
  UpdateCurrentWeight();
}

bool EntityNavmeshTarget::CheckAvailability() const {
  // So tall a search box leaves _maxDistance to limit the distance over ground alone.
  constexpr float kAnyHeight = 1000;
  const engine::NavigationFilter filter{_agentTypeID, _areaMask};
  const Vector3 place = Transform().Position();
  // The root is tested first, as the last query reads its position. Without one the target is
  // unavailable.
  return _rootEntityTransform &&
         engine::NearestGround(place, Vector3(_maxDistance, kAnyHeight, _maxDistance), filter) &&
         engine::IsStraightWalkable(place, _rootEntityTransform->Position(), filter);
}

void EntityNavmeshTarget::UpdateCurrentWeight() {
  const float weight = _isAvailable ? Controller().GetParameterValue(EntityParameters::BASE_RANDOM_WEIGHT) : 0;
  Controller().SetParameter(EntityParameters::CURRENT_RANDOM_WEIGHT, weight);
}

void EntityWeight::Describe(engine::TypeBuilder& type) {
  type.Class<EntityWeight>().Base<EntityComponent>().Field("_weight", &EntityWeight::_weight);
}

void EntityWeight::OnInitialize() {
  // Both begin equal. UpdateCurrentWeight changes the current weight alone, so the base is still
  // there to go back to.
  Controller().InitializeParameter(EntityParameters::BASE_RANDOM_WEIGHT, _weight);
  Controller().InitializeParameter(EntityParameters::CURRENT_RANDOM_WEIGHT, _weight);
}

}  // namespace vantor
