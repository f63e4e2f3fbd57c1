/*
 * Keeps labels in step with the player's current stage and chapter. AStageText::OnStart listens to
 * both inventory items and fills the text once, and each later change runs the same virtual
 * UpdateText. The subclasses read what they need anew from StagesService there, so they hold no
 * copy of the stage that could grow old.
 */
#include "meta/station/StageTexts.h"

#include "configuration/game/GameConfigDTO.h"
#include "engine/interface/Label.h"
#include "engine/types/Describe.h"
#include "inventory/resources/PlayerInventoryService.h"
#include "inventory/resources/ResourceKeys.h"
#include "progress/chapters/StagesService.h"

namespace vantor {

void AStageText::OnStart() {
  _stageChanges =
      _playerInventoryService->RegisterToItemChange(ResourceKeys::currentStage, {this, &AStageText::OnStageChanged});
  _chapterChanges =
      _playerInventoryService->RegisterToItemChange(ResourceKeys::currentChapter, {this, &AStageText::OnStageChanged});
  // The label is right from the start, without waiting for the first change.
  UpdateText();
}

void PlayButtonTextChange::Describe(engine::TypeBuilder& type) {
  // AStageText has no Describe of its own, so its subclasses are registered straight under
  // Component.
  type.Class<PlayButtonTextChange>("Views.UI.Meta.PlayButtonTextChange")
      .Base<Component>()
      .Field("_text", &PlayButtonTextChange::_text)
      .Option("Required")
      .Field("_firstStageText", &PlayButtonTextChange::_firstStageText)
      .Field("_defaultText", &PlayButtonTextChange::_defaultText);
}

void PlayButtonTextChange::UpdateText() {
  // The choice is made anew at each change, so the text turns back to the first one when the next
  // chapter begins.
  _text->SetText(_stagesService->IsFirstStageInChapter() ? _firstStageText : _defaultText);
}

void StageNameView::Describe(engine::TypeBuilder& type) {
  type.Class<StageNameView>("Views.UI.Meta.StageNameView")
      .Base<Component>()
      .Field("_stageNameText", &StageNameView::_stageNameText)
      .Option("Required");
}

void StageNameView::UpdateText() {
  _stageNameText->SetText(_stagesService->GetCurrentStageConfig(EStageVisibility::Actual).name);
}

void StageDescriptionView::Describe(engine::TypeBuilder& type) {
  type.Class<StageDescriptionView>("Views.UI.Meta.StageDescriptionView")
      .Base<Component>()
      .Field("_stageDescriptionText", &StageDescriptionView::_stageDescriptionText)
      .Option("Required");
}

void StageDescriptionView::UpdateText() {
  _stageDescriptionText->SetText(_stagesService->GetCurrentStageConfig(EStageVisibility::Actual).description);
}

}  // namespace vantor
