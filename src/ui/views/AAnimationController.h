#pragma once

#include "engine/base/Task.h"
#include "engine/scene/Component.h"
#include "ui/sound/ClipId.h"

namespace engine {
class CanvasGroup;
}

namespace vantor {

class AUIView;

// Shows and hides the view on its object: by itself at once, with a sound; derived classes add a movement.
class AAnimationController : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);

  // Leaves the view hidden and out of reach, without a sound.
  virtual void Initialize() { SetVisible(false); }
  // They end with the animation.
  virtual engine::Task<> Show(engine::Ref<AUIView> view);
  virtual engine::Task<> Hide(engine::Ref<AUIView> view);

 protected:
  // Of the view; that of the same object unless data names another.
  engine::CanvasGroup& Group();

 private:
  void SetVisible(bool isVisible);
  void Play(const ClipId& sound) const;

  engine::Ref<engine::CanvasGroup> canvasGroup;
  ClipId _onAppearSound, _onHideSound;
};

}  // namespace vantor
