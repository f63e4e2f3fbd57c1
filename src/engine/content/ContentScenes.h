#pragma once

#include "engine/content/Content.h"
#include "engine/scene/Scene.h"

namespace engine {

// The scenes of content/ that project.json lists, in their order.
class ContentScenes : public SceneSource {
 public:
  std::vector<std::string> Names() override;
  Task<std::vector<Ref<SceneObject>>> Load(std::string name) override;
};

}  // namespace engine
