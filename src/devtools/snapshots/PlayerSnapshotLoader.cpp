/*
 * Swaps the cached player data for a given snapshot and has the game restart shortly after, or
 * hands out the present data as a snapshot.
 */
#include "devtools/snapshots/PlayerSnapshotLoader.h"

#include "engine/base/Waits.h"
#include "engine/types/Describe.h"
#include "framework/scenes/CoroutineRunner.h"
#include "framework/scenes/ScenesCommands.h"
#include "player/store/DataCache.h"

namespace vantor {

void PlayerSnapshotLoader::Describe(engine::TypeBuilder& type) {
  type.Class<PlayerSnapshotLoader>("ScriptableObjects.Utils.PlayerSnapshotLoader").Base<DataAsset>();
}

// Both are defined here because the header only declares CoroutineRunner, and the unique_ptr needs
// the whole type to delete it.
PlayerSnapshotLoader::PlayerSnapshotLoader() = default;
PlayerSnapshotLoader::~PlayerSnapshotLoader() = default;

void PlayerSnapshotLoader::LoadPlayerSnapshot(const std::string& snapshot) {
  // Comes first: if it throws, no runner is made and no restart follows.
  _dataCache->ForceReloadFromSnapshot(snapshot);
  _runner = std::make_unique<CoroutineRunner>();
  _runner->StartCoroutine(this, &PlayerSnapshotLoader::RestartSoon);
}

// Until then nothing is stored. The game's time may stand still.
engine::Task<> PlayerSnapshotLoader::RestartSoon() {
  co_await engine::RealSeconds(1);
  ScenesCommands::RestartGame();
}

std::string PlayerSnapshotLoader::PrintPlayerSnapshot() const { return _dataCache->GetSnapshot(); }

}  // namespace vantor
