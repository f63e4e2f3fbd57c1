/*
 * Pauses the simulation and the gameplay rendering while the canvas groups from here upwards
 * multiply to an opacity of about 1. The groups are collected once, on waking. UpdateTokens
 * compares on enabling and on every frame, and the tokens it holds keep both pauses until the
 * opacity drops or the component is disabled.
 */
#include "screens/hud/GameplayDisabler.h"

#include "core/values/MathHelper.h"
#include "engine/interface/CanvasGroup.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"

namespace vantor {

void GameplayDisabler::Describe(engine::TypeBuilder& type) {
  type.Class<GameplayDisabler>().Base<Component>().Field("_canvasGroup", &GameplayDisabler::_canvasGroup);
}

void GameplayDisabler::OnWake() {
  const engine::SceneObject& from = _canvasGroup ? _canvasGroup->Owner() : Owner();
  _canvasGroups = from.GetAllInParents<engine::CanvasGroup>();
}

float GameplayDisabler::GetAlpha() const {
  float alpha = 1;
  for (const auto& group : _canvasGroups) {
    if (!group || !group->IsEnabled()) continue;
    alpha *= group->Alpha();
    // The groups further up have no effect on this one, so they mustn't count.
    if (group->IgnoresParents()) break;
  }
  return alpha;
}

void GameplayDisabler::UpdateTokens() {
  if (!FastApproximately(GetAlpha(), 1)) return _tokens.Clear();
  // Without this, every frame would add two more tokens.
  if (!_tokens.IsEmpty()) return;
  _tokens.Add(_renderingService->PauseGameplayRendering());
  _tokens.Add(_simulationService->Pause());
}

}  // namespace vantor
