/*
 * Chooses a level by the part of the picture's height that the group fills, and marks its
 * renderers with their group and level. Enabling, disabling and SetLevels write the marks through
 * Attach; Sight::Sees asks LevelFor and compares the answer with the mark.
 */
#include "engine/picture/LodGroup.h"

#include <algorithm>

#include "engine/picture/Camera.h"
#include "engine/scene/Transform.h"
#include "engine/types/Describe.h"

namespace engine {

void LodGroup::Level::Describe(TypeBuilder& type) {
  type.Class<Level>().Field("height", &Level::height).Field("renderers", &Level::renderers);
}

void LodGroup::Describe(TypeBuilder& type) {
  type.Class<LodGroup>().Base<Component>().Field("levels", &LodGroup::_levels).Single();
}

void LodGroup::SetLevels(std::vector<Level> levels) {
  // The old renderers must be let go while `_levels` still lists them, or they would go on
  // pointing to this group.
  Attach(false);
  _levels = std::move(levels);
  Attach(IsActiveAndEnabled());
}

void LodGroup::Attach(bool on) {
  for (size_t i = 0; i < _levels.size(); ++i) {
    for (const Ref<MeshRenderer>& renderer : _levels[i].renderers) {
      if (!renderer) continue;
      renderer->_lod = on ? this : nullptr;
      renderer->_lodLevel = static_cast<int>(i);
    }
  }
}

int LodGroup::LevelFor(const Camera& camera) const {
  // All levels stand for the same thing, so the first that has a size tells it.
  float size = 0;
  for (const Level& level : _levels) {
    for (const Ref<MeshRenderer>& renderer : level.renderers) {
      if (renderer) size = std::max(size, renderer->WorldBounds().extents.Length() * 2);
    }
    if (size > 0) break;
  }
  const float distance = Distance(camera.Transform().Position(), Transform().Position());
  const float seen = camera.IsOrthographic() ? camera.OrthographicSize() * 2
                                             : 2 * std::max(distance, camera.NearClipPlane()) *
                                                   std::tan(camera.FieldOfView() * kRadians / 2);
  // With a size of 2, a distance of 10 and a field of view of 60 degrees, `seen` is about 11.5 and
  // the part 0.17: height 0.2 is passed over, 0.1 is taken.
  const auto level =
      std::find_if(_levels.begin(), _levels.end(), [&](const Level& l) { return size >= l.height * seen; });
  return static_cast<int>(level - _levels.begin());
}

}  // namespace engine
