#pragma once

#include "core/services/Service.h"
#include "engine/base/Event.h"

namespace engine {
class TypeBuilder;
}

namespace vantor {

class PlayerInventoryService;
class RatingPopUpService;
class RequirementsService;

// Asks for a rating as soon as the requirement "rating_popup" becomes valid. How often the game was started counts in
// the inventory, for that requirement.
class RatingPopupBridgeService : public engine::Shared, public IService, public IServiceWithDependencies {
 public:
  static void Describe(engine::TypeBuilder& type);
  std::vector<const engine::TypeInfo*> GetDependencyClasses() const override;
  engine::Task<ServiceInitializationResponse> AsyncInit() override;
  void ResetService() override { _validityChange.Dispose(); }

 private:
  void ShowWhenValid();

  engine::Ref<RatingPopUpService> _ratingPopUpService;
  engine::Ref<RequirementsService> _requirementsService;
  engine::Ref<PlayerInventoryService> _inventoryService;
  engine::Subscription _validityChange;
};

}  // namespace vantor
