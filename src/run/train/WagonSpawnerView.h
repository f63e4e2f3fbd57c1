#pragma once

#include "core/services/ServicesManager.h"
#include "loadout/items/ELoadoutMask.h"
#include "run/train/WagonView.h"

namespace engine {
class FeedbackPlayer;
}

namespace vantor {

class LoadoutService;
struct WagonConfigDTO;

// Keeps the wagons of a train as the loadout has them: the locomotive first, the others behind it in the player's
// order.
class WagonSpawnerView : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);

  void Init() { OnLoadoutChanged(ELoadoutMask::WAGON); }
  // After the player has put them into another order.
  void ResortWagons();
  void SetCouplings();  // shows those that hold something

  const engine::Ref<WagonView>& Locomotive() const noexcept { return _locomotive; }
  // With the locomotive.
  const std::vector<engine::Ref<WagonView>>& Wagons() const noexcept { return _wagons; }
  int NotLocomotiveCount() const;
  float TrainLength() const noexcept { return _trainLength; }

  // There may be a new one.
  engine::Event<void()> LocomotiveChanged;

  void OnWake() override;

 private:
  void OnLoadoutChanged(ELoadoutMask mask);
  engine::Task<> Update();
  // Of the wagons that the player has by now; the others go, a locomotive once there is another one. Answers those that
  // aren't there yet.
  std::vector<const WagonConfigDTO*> KeepWagons();
  engine::Task<> RespawnWagons();
  engine::Task<engine::Ref<WagonView>> LoadWagon(const WagonConfigDTO* config);
  void RemoveLocomotive();
  // A new wagon comes from behind, as soon as the run goes on, and couples on.
  engine::Task<> RollIn(engine::Ref<WagonView> wagon);
  void SortWagons();
  void AlignWagons();
  void UpdateLocomotiveWeapon();

  float distanceBetweenWagons = 1;
  engine::Ref<EntityView> _trainEntityView;
  engine::Ref<engine::FeedbackPlayer> _couplingFeedback;  // for wagons that come to a train that is there

  engine::Ref<engine::Transform> _middle;  // follows that of the train

  std::vector<engine::Ref<WagonView>> _wagons;
  engine::Ref<WagonView> _locomotive;
  float _trainLength = 0;  // with a gap behind each wagon
  bool _inInitialization = false;
  ELoadoutMask _deferredRequest = ELoadoutMask::NONE;  // what the next update is about
  CachedService<LoadoutService> _loadoutService;
};

}  // namespace vantor
