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

// A text that follows the player's stage, also while the screen that it's on is kept for later.
class AStageText : public engine::Component {
 public:
  void OnStart() override;

 protected:
  virtual void UpdateText() = 0;

  CachedService<StagesService> _stagesService;

 private:
  void OnStageChanged(const InventoryTransactionData&) { UpdateText(); }

  CachedService<PlayerInventoryService> _playerInventoryService;
  engine::Subscription _stageChanges, _chapterChanges;  // a chapter of one stage ends without another stage's number
};

// What the button says that starts a run: at the beginning of a chapter, and on the way.
class PlayButtonTextChange : public AStageText {
 public:
  static void Describe(engine::TypeBuilder& type);

 private:
  void UpdateText() override;

  engine::Ref<engine::Label> _text;
  std::string _firstStageText, _defaultText;
};

// What the player's stage is called.
class StageNameView : public AStageText {
 public:
  static void Describe(engine::TypeBuilder& type);

 private:
  void UpdateText() override;

  engine::Ref<engine::Label> _stageNameText;
};

// What awaits the player on his stage.
class StageDescriptionView : public AStageText {
 public:
  static void Describe(engine::TypeBuilder& type);

 private:
  void UpdateText() override;

  engine::Ref<engine::Label> _stageDescriptionText;
};

}  // namespace vantor
