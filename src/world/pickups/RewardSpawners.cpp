/*
 * Splits an amount of train parts into pieces and spawns a pickup for each. One spawner shares the
 * parts of the way evenly along a newly generated track, the other drops a share of the enemy
 * parts where its entity ends. Both work out count, amounts and places at once and hand them to a
 * common coroutine, which fills in the parameters as the objects arrive.
 */
#include "world/pickups/RewardSpawners.h"

#include <cmath>

#include "core/values/AmountDistributor.h"
#include "core/values/MathHelper.h"
#include "core/values/RandomHelper.h"
#include "engine/types/Describe.h"
#include "entities/model/EntityView.h"
#include "railway/RailwaySearcher.h"

namespace vantor {

using engine::Vector3;

namespace {

struct Piece {
  int amount;
  Vector3 position;
  std::optional<float> linearPosition;  // of the train when it picks it; otherwise when it is nearest
};

// Prefab and pieces are taken by value because the coroutine outlives the call, and perhaps the
// spawner too.
engine::Task<> SpawnRewards(PoolableAssetReference prefab, std::vector<Piece> pieces) {
  std::vector<engine::Task<engine::Ref<engine::SceneObject>>> objects;
  // Everything is requested before the first wait; the order is kept, so object i belongs to piece
  // i.
  for (const Piece& piece : pieces) objects.push_back(prefab.TryGet(piece.position, {}));
  for (size_t i = 0; i < pieces.size(); ++i) {
    const engine::Ref<engine::SceneObject> object = co_await objects[i];
    const auto view = object ? object->Get<EntityView>() : engine::Ref<EntityView>();
    // A piece without an object or view is skipped, and the others still get their amounts.
    if (!view) continue;
    view->Controller().SetParameter(EntityParameters::AMOUNT, static_cast<float>(pieces[i].amount));
    if (pieces[i].linearPosition) {
      view->Controller().SetParameter(EntityParameters::CURRENT_POSITION, *pieces[i].linearPosition);
    }
  }
}

}  // namespace

// --- along the way ---

void EntityWayRewardsSpawner::Describe(engine::TypeBuilder& type) {
  type.Class<EntityWayRewardsSpawner>()
      .Base<EntityComponent>()
      .Field("_rewardPrefab", &EntityWayRewardsSpawner::_rewardPrefab)
      .Field("_distanceBetweenRewards", &EntityWayRewardsSpawner::_distanceBetweenRewards)
      .Field("_startOffset", &EntityWayRewardsSpawner::_startOffset)
      .Field("_endOffset", &EntityWayRewardsSpawner::_endOffset);
}

// Listens from wake to destroy, not from initialize to reset, so the entity's lives do not matter
// here.
void EntityWayRewardsSpawner::OnWake() {
  _eventDispatcherService->AddListener(this, &EntityWayRewardsSpawner::OnRailwaysGenerated);
}

void EntityWayRewardsSpawner::OnDestroy() {
  if (const auto& events = _eventDispatcherService.TryCache()) {
    events->RemoveListener(this, &EntityWayRewardsSpawner::OnRailwaysGenerated);
  }
}

void EntityWayRewardsSpawner::OnRailwaysGenerated(const RailwaysGenerated&) {
  const int total = _gameplayService->GameplayRewardController().WayTrainParts();
  const engine::Ref<RailwaysController>& railways = RailwaysController::Current();
  if (total < 1 || !railways) return;
  const float length = railways->RailwaysLength() - _startOffset - _endOffset;
  // At least one piece, even if the stretch is shorter than the distance, and no more pieces than
  // parts. 90 m at 14.9 gives 6; with only 4 parts it would be 4.
  const int count = static_cast<int>(
      std::min(std::max(1.f, std::floor(length / _distanceBetweenRewards)), static_cast<float>(total)));
  // The distance is stretched to fill the length: 90 / 6 = 15 instead of 14.9.
  const float step = length / static_cast<float>(count);
  AmountDistributor amounts(total, count);
  RailwaySearcher searcher(railways);
  std::vector<Piece> pieces;
  for (int i = 0; i < count; ++i) {
    // Each piece lies in the middle of its step: with an offset of 5 and steps of 15 they run from
    // 12.5 to 87.5, half a step from both ends.
    const float place = _startOffset + (static_cast<float>(i) + 0.5f) * step;
    pieces.push_back({amounts.Take(), searcher.SearchPoint(place).EvaluatePosition(), place});
  }
  SpawnRewards(_rewardPrefab, std::move(pieces)).Forget();
}

// --- from enemies ---

void EntityDeathRewardSpawner::Describe(engine::TypeBuilder& type) {
  type.Class<EntityDeathRewardSpawner>()
      .Base<EntityComponent>()
      .Field("_rewardPrefab", &EntityDeathRewardSpawner::_rewardPrefab)
      .Field("_entitiesCountPer100Percent", &EntityDeathRewardSpawner::_entitiesCountPer100Percent)
      .Field("_maxEntitiesCount", &EntityDeathRewardSpawner::_maxEntitiesCount);
}

void EntityDeathRewardSpawner::OnReset(bool) {
  // Pools make some in advance, whose first life is over at once.
  if (_simulationService->SimulationFrame() == _firstFrame) return;
  if (!IsPercentageChanceSuccessful(Controller().GetParameterValue(EntityParameters::REWARD_CHANCE))) return;
  const float percentage = Controller().GetParameterValue(EntityParameters::REWARD_PERCENTAGE);
  const auto available = static_cast<float>(_gameplayService->GameplayRewardController().EnemyTrainParts());
  // Rounded up, so that any share above zero is worth at least one part: 1 percent of 20 is 0.2
  // and gives 1.
  const int total = CeilToInt(TakePercentage(available, percentage));
  if (total <= 0) return;
  const int wanted = CeilToInt(TakePercentage(static_cast<float>(_entitiesCountPer100Percent), percentage));
  // Bounded by the limit and by the parts themselves. With 5 parts, 3 wanted and a limit of 3
  // there are 3 pieces; with 2 parts there would be 2.
  const int count = std::min({std::max(wanted, 1), _maxEntitiesCount, total});
  AmountDistributor amounts(total, count);
  std::vector<Piece> pieces;
  // All pieces start at the same point and carry no place on the track, as an enemy may end beside
  // it.
  for (int i = 0; i < count; ++i) pieces.push_back({amounts.Take(), Controller().TargetPosition(), {}});
  SpawnRewards(_rewardPrefab, std::move(pieces)).Forget();
}

}  // namespace vantor
