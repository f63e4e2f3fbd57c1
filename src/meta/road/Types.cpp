/*
 * Makes the road's components known to the type registry and adds the train road to the navigation
 * pages, with a config that names the prefab of its view.
 */
#include "engine/types/Type.h"
#include "meta/road/ParticleActivator.h"
#include "meta/road/TrainRoadPageView.h"
#include "meta/road/TrainRoadWaypointCard.h"
#include "meta/road/TrainRoadWaypointsScroller.h"
#include "meta/station/NavigationPages.h"

namespace vantor {

void RegisterMetaRoadTypes() {
  engine::TypeRegistry& types = engine::TypeRegistry::Current();
  types.Add<TrainRoadPageView, TrainRoadWaypointsScroller, TrainRoadWaypointCard, ParticleActivator>();
  NavigationPages::Current().Add(ENavigationBarPageType::TrainRoad, EGameContext::TRAIN_ROAD,
                                 engine::New<TrainRoadPageConfig>());
}

}  // namespace vantor
