/*
 * Copies the follower's place along the track into the entity's CURRENT_POSITION on each update,
 * so that whoever reads this parameter finds the wagon where it is now.
 */
#include "run/train/EntityWagonTargetView.h"

#include "engine/types/Describe.h"
#include "entities/movement/RailwayDependentFollower.h"

namespace vantor {

void EntityWagonTargetView::Describe(engine::TypeBuilder& type) {
  type.Class<EntityWagonTargetView>()
      .Base<EntityComponent>()
      .Field("_railwayFollower", &EntityWagonTargetView::_railwayFollower)
      .Option("Required");
}

void EntityWagonTargetView::OnUpdate() {
  Controller().SetParameter(EntityParameters::CURRENT_POSITION, _railwayFollower->LinearPosition(),
                            ParameterChangeInfo::Service());
}

}  // namespace vantor
