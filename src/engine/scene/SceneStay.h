#pragma once

#include "engine/scene/Scene.h"

namespace engine {

// The time in which the scene that was active when it was made goes on. For tasks that make objects after they have
// waited: these would come to the next scene, or to one that is ending.
class SceneStay {
 public:
  bool IsOver() const { return _era.IsOver() || SceneWorld::Current().Active() != _scene; }

 private:
  SceneEra _era;
  Ptr<Scene> _scene = SceneWorld::Current().Active();
};

}  // namespace engine
