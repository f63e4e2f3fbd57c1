#pragma once

#include <vector>

#include "engine/picture/MeshRenderer.h"

namespace engine {

class Camera;

// Shows one of several sets of renderers, by how large they look.
class LodGroup : public Component {
 public:
  // Seen while the group takes at least this part of the picture's height; below the last level's, nothing is.
  struct Level {
    static void Describe(TypeBuilder& type);
    float height = 0;
    std::vector<Ref<MeshRenderer>> renderers;
  };
  static void Describe(TypeBuilder& type);

  // The finest first.
  const std::vector<Level>& Levels() const noexcept { return _levels; }
  void SetLevels(std::vector<Level> levels);
  // The level that a camera sees; the number of levels when it sees none.
  int LevelFor(const Camera& camera) const;

  void OnEnable() override { Attach(true); }
  void OnDisable() override { Attach(false); }

 private:
  void Attach(bool on);
  std::vector<Level> _levels;
};

}  // namespace engine
