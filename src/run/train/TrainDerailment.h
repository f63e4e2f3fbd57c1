#pragma once

#include "engine/content/AssetReference.h"
#include "entities/model/EntityComponent.h"

namespace vantor {

class WagonSpawnerView;
class WreckedWagon;

// How the player's train goes, and how the next one comes: its wagons hop off the rails, and a spare train clears its
// way with a whistle blow.
class TrainDerailment : public EntityComponent {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnInitialize() override;
  void OnUpdate() override;
  void OnReset(bool isBeingDestroyed) override;

 private:
  engine::Ref<vantor::WagonSpawnerView> _wagonSpawnerView;
  engine::Ref<WreckedWagon> _wreck;  // a template
  std::string _whistleId;            // the address of its template
  float _speed = 0;                  // at the end it isn't known any more
  bool _isSpareTrain = false;
};

}  // namespace vantor
