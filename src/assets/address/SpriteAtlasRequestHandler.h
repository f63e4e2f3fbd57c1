#pragma once

#include "engine/base/Event.h"
#include "engine/base/Task.h"

namespace engine {
class Texture;
}

namespace vantor {

// Fetches the textures of sprites that came without them. Those of the program's own pictures always have theirs.
class SpriteAtlasRequestHandler {
 public:
  using Callback = std::function<void(engine::Ptr<engine::Texture>)>;
  // For whoever brings such sprites: the address of the texture, and what to do with it.
  static engine::Event<void(const std::string&, const Callback&)>& AtlasRequested();

  // Begins to answer, if it hasn't yet. Called with each new scene.
  static void Initialize();
  // Calls back with none when there is no such texture. It stays loaded for good.
  static void OnAtlasRequested(const std::string& assetName, const Callback& callback);

 private:
  static engine::Task<> Answer(std::string assetName, Callback callback);
};

}  // namespace vantor
