#pragma once

#include <vector>

#include "assets/pools/PoolableAssetReference.h"
#include "engine/scene/Component.h"

namespace engine {
class NavigationSurface;
class SplineContainer;
}  // namespace engine

namespace vantor {

class EntityView;

// A fight without a run around it: a train goes round after round, and Burrs come at it. When the train is lost the
// scene begins anew.
class Arena : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnStart() override;

 private:
  engine::Task<> Fight();
  engine::Task<> UseAbilities();
  void Publish() const;
  void SendGroup();

  engine::Ref<engine::SplineContainer> track;  // a closed one
  int rounds = 20;
  engine::Ref<engine::NavigationSurface> ground;
  engine::Ref<engine::SceneObject> managers, fight;  // switched on one after the other when the services are there
  engine::Ref<EntityView> train;
  std::vector<std::string> loadout;           // ids of what the player takes along, besides his own
  int level = 1;                              // of these
  std::vector<PoolableAssetReference> burrs;  // as likely as they are listed
  bool companions = false;                    // all of them
  float abilityPause = 0;                     // seconds between abilities, which take turns; 0 for none
  int groupSize = 7, limit = 32;              // as many live at once
  engine::Vector2 distance{26, 34};           // at which they appear
  float pause = 2.5f;                         // seconds between groups
  bool indestructible = false;                // the train
};

}  // namespace vantor
