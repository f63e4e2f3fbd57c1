/*
 * Describes the inventory settings to the engine and decides which of two copies of an inventory
 * is ahead. Compare hands the two copies to the comparer set in the asset, or counts their entries
 * when there is none or a copy is empty. Both ways end in TheGreater, as far as the comparers here
 * go.
 */
#include "inventory/resources/PlayerInventorySettings.h"

#include "core/services/ConfigGetter.h"
#include "engine/types/Describe.h"

namespace vantor {

namespace {

template <class T>
ComparerResult TheGreater(T local, T remote) {
  // Equality is its own result, so that neither side is called ahead without a reason.
  if (local == remote) return ComparerResult::LOCAL_IS_EQUIVALENT_TO_REMOTE;
  return local > remote ? ComparerResult::LOCAL_IS_MORE_ADVANCED : ComparerResult::REMOTE_IS_MORE_ADVANCED;
}

}  // namespace

void AInventoryComparer::Describe(engine::TypeBuilder& type) {
  type.Class<AInventoryComparer>("Zelkor.PlayerInventoryNS.AInventoryComparer").Base<engine::DataAsset>();
}

void NbResourceInventoryComparer::Describe(engine::TypeBuilder& type) {
  type.Class<NbResourceInventoryComparer>("Zelkor.PlayerInventoryNS.NbResourceInventoryComparer")
      .Base<AInventoryComparer>();
}

ComparerResult NbResourceInventoryComparer::ShouldKeepLocalStatic(const PlayerInventory& local,
                                                                  const PlayerInventory& remote) {
  // Only the number of entries matters, not their quantities: one entry of 100 gold is behind two
  // entries of 1 each.
  return TheGreater(local.Items().size(), remote.Items().size());
}

void MaxResourceInventoryComparer::Describe(engine::TypeBuilder& type) {
  type.Class<MaxResourceInventoryComparer>("Zelkor.PlayerInventoryNS.MaxResourceInventoryComparer")
      .Base<AInventoryComparer>()
      .Field("_resourceId", &MaxResourceInventoryComparer::_resourceId);
}

ComparerResult MaxResourceInventoryComparer::ShouldKeepLocal(const PlayerInventory& local,
                                                             const PlayerInventory& remote) const {
  // A resource that a copy doesn't list counts as 0, so a copy with 1 of it is ahead of one
  // without it. When both lack it, they are equivalent.
  return TheGreater(local.GetQuantity(_resourceId), remote.GetQuantity(_resourceId));
}

void AInventoryPatcher::Describe(engine::TypeBuilder& type) {
  type.Class<AInventoryPatcher>("Zelkor.PlayerInventoryNS.AInventoryPatcher").Base<engine::DataAsset>();
}

void PlayerInventorySettings::Describe(engine::TypeBuilder& type) {
  // The quoted names are the keys under which settings are read, as in {"_useInventoryRoutes":
  // true}, so they have to stay the same even if a member is renamed.
  type.Class<PlayerInventorySettings>("Zelkor.PlayerInventoryNS.PlayerInventorySettings")
      .Base<OverridableRemoteSettingsAsset>()
      .Field("_saveDataOnline", &PlayerInventorySettings::_saveDataOnline)
      .Field("_debugApiCalls", &PlayerInventorySettings::_debugApiCalls)
      .Field("_debounceWindowMs", &PlayerInventorySettings::_debounceWindowMs)
      .Field("_debounceMaxDelayMs", &PlayerInventorySettings::_debounceMaxDelayMs)
      .Field("_useInventoryRoutes", &PlayerInventorySettings::_useInventoryRoutes)
      .Field("_inventoryComparer", &PlayerInventorySettings::_inventoryComparer)
      .Field("_inventoryPatchers", &PlayerInventorySettings::_inventoryPatchers);
}

engine::Ptr<PlayerInventorySettings> PlayerInventorySettings::Instance() {
  return ConfigGetter::GetConfigOrCreateInEditor<PlayerInventorySettings>("ZelkorServices/AccountProgression",
                                                                          "PlayerInventory");
}

ComparerResult PlayerInventorySettings::Compare(const PlayerInventory& local, const PlayerInventory& remote) const {
  // Whatever is compared, a new device has nothing to set against what the player owns.
  const bool isAnyEmpty = local.IsEmpty() || remote.IsEmpty();
  // A new device with no entries against a server with 7 gold is compared as 0 to 1 entries, so
  // the remote copy is ahead. A comparer that looks at some other resource would find 0 on both
  // sides and call them equivalent. Two empty copies are equivalent here as well.
  return _inventoryComparer && !isAnyEmpty ? _inventoryComparer->ShouldKeepLocal(local, remote)
                                           : NbResourceInventoryComparer::ShouldKeepLocalStatic(local, remote);
}

}  // namespace vantor
