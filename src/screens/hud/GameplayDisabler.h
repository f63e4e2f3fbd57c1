#pragma once

#include "entities/simulation/SimulationService.h"
#include "world/scenery/RenderingService.h"

namespace engine {
class CanvasGroup;
}

namespace vantor {

// On a screen that hides the run: while nothing shines through, the run stands still and isn't drawn.
class GameplayDisabler : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnWake() override;
  void OnEnable() override { UpdateTokens(); }
  void OnFrame() override { UpdateTokens(); }
  void OnDisable() override { _tokens.Clear(); }

 private:
  void UpdateTokens();
  float GetAlpha() const;

  engine::Ref<engine::CanvasGroup> _canvasGroup;                // of the screen; none for the nearest one
  std::vector<engine::Ref<engine::CanvasGroup>> _canvasGroups;  // up to the root
  CachedService<RenderingService> _renderingService;
  CachedService<SimulationService> _simulationService;
  TokenContainer _tokens;
};

}  // namespace vantor
