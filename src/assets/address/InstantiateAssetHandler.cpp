/*
 * Awaits a new scene object from the loader and looks through its components for the wanted type.
 * On success the object gets an InstanceReleaser and the component is answered; otherwise the
 * failure is logged and the object is released here.
 */
#include "assets/address/InstantiateAssetHandler.h"

#include "assets/address/InstanceReleaser.h"
#include "engine/base/Format.h"
#include "engine/base/LogConsole.h"
#include "engine/content/AssetLoader.h"

namespace vantor {

using engine::Component;
using engine::Ref;

// It has an InstanceReleaser from now on.
Ref<Component> InstantiateAssetHandler::TryReturnComponent(const Ref<engine::SceneObject>& instance,
                                                           const engine::TypeInfo& type) {
  if (!instance) return {};
  for (Component* component : instance->Components()) {
    if (type.From(component) == nullptr) continue;
    const Ref<Component> found(component);
    // A template may carry its own releaser, and a second one would give the same instance back
    // twice. The loop must return right after, since Add may change the list it walks.
    if (!instance->Get<InstanceReleaser>()) instance->Add<InstanceReleaser>();
    return found;
  }
  return {};
}

engine::Task<Ref<Component>> InstantiateAssetHandler::Create(AssetKey key, Place place, Kind kind,
                                                             const engine::TypeInfo* type) {
  engine::AssetLoader& loader = engine::AssetLoader::Current();
  Ref<engine::SceneObject> instance;
  try {
    instance = co_await (place.hasPose ? loader.Instantiate(key.Text(), place.position, place.rotation, place.parent)
                                       : loader.Instantiate(key.Text(), place.parent, place.worldPositionStays));
  } catch (const engine::CancelledError&) {  // the game has begun anew
    // Caught ahead of Error, so a cancelled load ends the task and isn't logged as a failed one.
    throw;
  } catch (const engine::Error&) {
    // The loader has told why.
  }
  if (const Ref<Component> component = TryReturnComponent(instance, *type)) co_return component;
  const bool isValid = static_cast<bool>(instance);
  if (kind == Kind::Prefab) {
    engine::LogError(engine::Format("{0} failed: Component [{1}] is null", key.ToString(), type->FullName()));
  } else {
    engine::LogError(engine::Format("{0} failed: Valid Result? {1}, Found component of type {2}? {3}", key.ToString(),
                                    isValid, type->FullName(), false));
  }
  // No releaser was added on this path, so the object has to go back by hand; instance is empty
  // here if the loader failed.
  loader.ReleaseInstance(instance);
  co_return {};
}

}  // namespace vantor
