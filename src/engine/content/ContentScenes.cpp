/*
 * Hands the project's scenes to the scene world.
 */
#include "engine/content/ContentScenes.h"

namespace engine {

std::vector<std::string> ContentScenes::Names() {
  std::vector<std::string> names;
  // "scenes/First" gives "First"; without a slash, npos + 1 is 0 and the whole id stays.
  for (const std::string& id : Content::Current().Scenes()) names.push_back(id.substr(id.rfind('/') + 1));
  return names;
}

Task<std::vector<Ref<SceneObject>>> ContentScenes::Load(std::string name) {
  co_return Content::Current().LoadScene(name);
}

}  // namespace engine
