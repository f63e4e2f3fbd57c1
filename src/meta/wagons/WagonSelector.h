#pragma once

#include <memory>

#include "core/services/ServicesManager.h"
#include "engine/scene/Component.h"

namespace engine {
class FeedbackPlayer;
class Material;
}  // namespace engine

namespace vantor {

class EntityService;
class LoadoutService;
class ManagersLocatorService;
class WagonInputRaycaster;
class WagonView;
struct RaycastData;

// Lets players put the wagons of their train into another order, by dragging them along the track. The train is built
// so for the next run. Distances are in metres along the track.
class WagonSelector : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  WagonSelector();
  ~WagonSelector() override;

  void OnWake() override;
  void OnFrame() override;
  void OnDisable() override { EndOrdering(); }

 private:
  struct Train;
  struct Drag;
  struct WagonState {
    engine::Ref<WagonView> wagonView;
    float initialLinearOffset = 0;  // where it belongs, from the train's place
    float targetLinearOffset = 0;   // where it glides to
    float linearVelocity = 0;
  };

  Train FindTrain() const;
  void OnWagonTouched(const RaycastData& data);
  void OnWagonMoved(const RaycastData& data);
  void OnWagonReleased(const engine::Ref<WagonView>&) { EndOrdering(); }
  void EndOrdering();

  void SaveWagonStates(const Train& train);
  void LimitTrainPosition(const Train& train);
  void DisableCouplings() const;
  void Mark(const engine::Ref<WagonView>& wagon, bool isSelected) const;
  bool UpdateWagonMovement();  // true when all have come to rest
  void FollowFinger(const Train& train);
  void TryUpdateOrdering(const Train& train);
  void ResortWagons(const Train& train);  // what is seen glides to the new places

  engine::Ptr<engine::Material> _selectionMaterial;
  float _movementSmoothTime = 0.1f;  // seconds
  float _distanceToSnapping = 0.1f;  // within it a wagon stays where it belongs
  float _distanceToMoveWithSmoothing = 0.01f;
  float _additionalSpaceBehindWagons = 0.5f;  // that a train needs behind it
  float _backLimit = 0;                       // of a dragged wagon, from the train's rear end
  float _frontLimit = 0;                      // behind the locomotive
  engine::Ref<engine::FeedbackPlayer> _startFeedback, _changeFeedback, _endFeedback;

  engine::Ref<WagonInputRaycaster> _wagonInputRaycaster;
  std::unique_ptr<Drag> _drag;           // while a wagon is dragged
  std::vector<WagonState> _wagonStates;  // from the rear to the front, until all have come to rest
  CachedService<EntityService> _entityService;
  CachedService<LoadoutService> _loadoutService;
  CachedService<ManagersLocatorService> _managers;
};

}  // namespace vantor
