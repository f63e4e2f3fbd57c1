/*
 * Decides once, at initialization, whether the train of the menu moves. Before a first stage it
 * starts from the configured offset, already at its maximum speed; otherwise that maximum becomes
 * zero, so that it stands still.
 */
#include "run/train/EntityMainMenuPlayer.h"

#include "engine/types/Describe.h"
#include "progress/chapters/StagesService.h"

namespace vantor {

using P = EntityParameters;

void EntityMainMenuPlayer::Describe(engine::TypeBuilder& type) {
  type.Class<EntityMainMenuPlayer>().Base<EntityComponent>().Field(
      "_continueChapterPositionOffset", &EntityMainMenuPlayer::_continueChapterPositionOffset);
}

void EntityMainMenuPlayer::OnInitialize() {
  if (_stagesService->GetCurrentStage(EStageVisibility::Actual).isFirst()) {
    Controller().SetParameter(P::CURRENT_POSITION, static_cast<float>(_continueChapterPositionOffset));
    Controller().SetParameter(P::CURRENT_SPEED, Controller().GetParameterValue(P::MAX_SPEED));
  } else {
    Controller().SetParameter(P::MAX_SPEED, 0);
  }
}

}  // namespace vantor
