#pragma once

#include <optional>

#include "engine/base/Task.h"
#include "engine/scene/Component.h"
#include "railway/RailwaysData.h"

namespace vantor {

// On the root of every tile: a stretch of the level with its track, around the tile's origin.
class TileView : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);

  // Along z.
  float TileLength() const noexcept { return _tileLength; }
  float TileMinPosition() const noexcept { return -_tileLength / 2; }
  float TileMaxPosition() const noexcept { return _tileLength / 2; }
  engine::Vector3 Position() const;
  int Index() const noexcept { return _index; }  // in the level
  void ChangeIndex(int index) noexcept { _index = index; }
  const engine::Ref<engine::Transform>& RailwaysContainer() const noexcept { return _railwaysContainer; }

  // Dresses the tile for the biome.
  engine::Task<> InitAsync(int index);
  engine::Task<> InitBiomeAsync();

  // The track in the world, as it was when it was first asked for or last updated.
  const RailwaysData& GetRailwaysData(bool forceUpdate = false);

 private:
  float _tileLength = 50;
  int _index = 0;
  engine::Ref<engine::Transform> _railwaysContainer;
  std::optional<RailwaysData> _railwaysDataCache;
};

// The tracks of all these tiles, in their order.
RailwaysData CombineRailwaysData(const std::vector<engine::Ref<TileView>>& tiles, bool forceUpdate);

}  // namespace vantor
