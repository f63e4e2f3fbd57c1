/*
 * Registers the types of the store and a check of its configuration, which wants a read-only rule
 * for the key of each specifier that GetInstances returns.
 */
#include "core/types/TypeReflection.h"
#include "engine/content/ContentChecks.h"
#include "player/store/DataCache.h"
#include "player/store/DataCachePatcher.h"

namespace vantor {

namespace {

void CheckReadOnlyKeys(const DataCacheOnlineConfig& config, const engine::ContentChecks::Tell& tell) {
  for (const auto& specifier : GetInstances<ADataCacheReadOnlyKeySpecifier>()) {
    const KeyComparerEntry wanted = specifier->GetReadOnlyKey();
    const KeyComparerEntry* rule = config.FindRule(wanted.Key);
    // A rule under the same key isn't enough: it must also match by IsSame and be read-only.
    if (rule == nullptr || !rule->IsSame(wanted) || !rule->IsReadOnly) {
      tell("_gameKeyComparers needs the rule " + wanted.ToString());
    }
  }
}

}  // namespace

void RegisterPlayerStoreTypes() {
  engine::TypeRegistry::Current().Add<DataCache, DataCacheOnlineConfig, ServerPatchKeyAuthority>();
  engine::ContentChecks::Current().Add<DataCacheOnlineConfig>(CheckReadOnlyKeys);
}

}  // namespace vantor
