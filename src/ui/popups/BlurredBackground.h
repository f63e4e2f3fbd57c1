#pragma once

#include <optional>

#include "engine/base/Task.h"
#include "engine/interface/Graphic.h"

namespace engine {
class CanvasGroup;
}

namespace vantor {

class BlurRequest;
class BlurSettings;

// Shows what lies behind it, blurred. It can't be seen before there is something to show.
class BlurredBackground : public engine::Graphic {
 public:
  static void Describe(engine::TypeBuilder& type);

  // Ends when it has its picture, or was switched off. The group can't be seen meanwhile, so that it isn't in the
  // picture.
  engine::Task<> TakeShot(engine::Ref<engine::CanvasGroup> canvasGroupToHide = {});

  engine::Color Color() const override;
  engine::Ptr<engine::Texture> MainTexture() const override;

  void OnEnable() override;
  void OnDisable() override;
  void OnLateFrame() override;

 protected:
  void Draw(engine::GraphicMesh& mesh) override;

 private:
  engine::Task<> Request();
  void EndShot();
  void KeepFitting();
  engine::Task<> Renew();
  engine::Rect GetScreenUv() const;

  engine::Ptr<BlurSettings> _settings;
  engine::Ptr<BlurRequest> _request;
  std::optional<engine::TaskCompletionSource<>> _shot;  // somebody waits for it
  engine::Ref<engine::CanvasGroup> _inFront;            // isn't in the picture
  std::pair<int, int> _screenSize;
  double _sizedAt = 0;  // when the screen got that size
};

}  // namespace vantor
