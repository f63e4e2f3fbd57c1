#pragma once

#include "core/services/ServicesManager.h"
#include "engine/scene/Component.h"

namespace engine {
class Label;
}

namespace vantor {

class PlayerInventoryService;
class StagesService;
struct InventoryTransactionData;

// What the button says that starts a run: at the beginning of a chapter, and on the way.
class PlayButtonTextChange : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnStart() override;

 private:
  void OnStageChanged(const InventoryTransactionData&) { UpdateText(); }
  void UpdateText();

  engine::Ref<engine::Label> _text;
  std::string _firstStageText, _defaultText;
  CachedService<StagesService> _stagesService;
  CachedService<PlayerInventoryService> _playerInventoryService;
  engine::Subscription _stageChanges;
};

// What the player's stage is called.
class StageNameView : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnEnable() override;

 private:
  engine::Ref<engine::Label> _stageNameText;
  CachedService<StagesService> _stagesService;
};

// What awaits the player on his stage.
class StageDescriptionView : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnEnable() override;

 private:
  engine::Ref<engine::Label> _stageDescriptionText;
  CachedService<StagesService> _stagesService;
};

}  // namespace vantor
