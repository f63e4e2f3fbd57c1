#pragma once

#include "core/services/ServicesManager.h"
#include "entities/model/EntityComponent.h"

namespace vantor {

class StagesService;

// On the train of the menu: it drives before the first stage of a chapter, and waits for the player before the others.
class EntityMainMenuPlayer : public EntityComponent {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnInitialize() override;

 private:
  int _continueChapterPositionOffset = 0;  // where it drives from
  CachedService<StagesService> _stagesService;
};

}  // namespace vantor
