/*
 * Loads assets by address and hands them to a component's setter through one shared coroutine,
 * Set. The public functions choose the setter, and its parameter type decides which type of asset
 * is loaded. Set notes the newest wish for each component and asset type in app-wide storage, so
 * that a late answer can't replace a newer one.
 */
#include "assets/address/AddressableAssetExtensions.h"

#include <map>
#include <typeinfo>

#include "assets/address/AddressableAssetsUtility.h"
#include "engine/base/App.h"
#include "engine/base/Waits.h"
#include "engine/interface/Image.h"
#include "engine/interface/Label.h"
#include "engine/motion/Animator.h"
#include "engine/picture/MeshRenderer.h"
#include "engine/picture/Sprite.h"
#include "engine/picture/SpriteRenderer.h"

namespace vantor {

using namespace engine;

namespace {

// The newest wish for each property of a component. What was wished for before may come later, and is left then.
struct Wishes {
  // Keyed by component and asset type: an image's sprite and material don't displace each other,
  // while two sprites for it do.
  std::map<std::pair<int, const std::type_info*>, int> newest;
  int count = 0;
};

// The target is read before the first wait, which is why an absent one fails the task. If "One" is
// wish 1 and "Two" wish 2, the entry holds 2, and "One" is dropped whenever it comes.
template <class Target, class Class, class Asset>
Task<> Set(Ref<Target> target, std::string address, void (Class::*set)(Ptr<Asset>)) {
  const std::pair property{target->InstanceId(), &typeid(Asset)};
  const int wish = ++App::Current().Static<Wishes>().count;
  App::Current().Static<Wishes>().newest[property] = wish;
  const auto asset = co_await AddressableAssetsUtility::LoadAssetAsync<Asset>(std::move(address), &target->Owner());
  auto& newest = App::Current().Static<Wishes>().newest;
  const auto found = newest.find(property);
  // No entry means that a newer wish has been here already and removed it.
  if (found == newest.end() || found->second != wish) co_return;
  newest.erase(found);
  // The component may have been destroyed during the wait, and a failed load brings no asset; what
  // was shown before then stays.
  if (target && asset) (target.Get()->*set)(asset);
}

}  // namespace

Task<> SetSpriteFromAddressAsync(Ref<Image> image, std::string address) {
  return Set(std::move(image), std::move(address), &Image::SetSprite);
}
Task<> SetMaterialFromAddressAsync(Ref<Image> image, std::string address) {
  return Set(std::move(image), std::move(address), &Image::SetMaterial);
}
Task<> SetupImageFromAddressesAsync(Ref<Image> image, std::string spriteAddress, std::string materialAddress) {
  // The image is copied here because the second setter may need it too. Both loads are started
  // before either is awaited.
  std::vector<TaskBase> setters{SetSpriteFromAddressAsync(image, std::move(spriteAddress))};
  if (!materialAddress.empty()) setters.push_back(SetMaterialFromAddressAsync(image, std::move(materialAddress)));
  return WhenAll(std::move(setters));
}

Task<> SetSpriteFromAddressAsync(Ref<SpriteRenderer> spriteRenderer, std::string address) {
  return Set(std::move(spriteRenderer), std::move(address), &SpriteRenderer::SetSprite);
}
Task<> SetMaterialFromAddressAsync(Ref<MeshRenderer> renderer, std::string address) {
  return Set(std::move(renderer), std::move(address), &MeshRenderer::SetMaterial);
}
Task<> SetAnimatorControllerFromAddressAsync(Ref<Animator> animator, std::string address) {
  return Set(std::move(animator), std::move(address), &Animator::SetGraph);
}

Task<> SetFontMaterialFromAddressAsync(Ref<Label> textView, std::string address) {
  return Set(std::move(textView), std::move(address), &Label::SetFontMaterial);
}
Task<> SetFontSharedMaterialFromAddressAsync(Ref<Label> textView, std::string address) {
  return SetFontMaterialFromAddressAsync(std::move(textView), std::move(address));
}
Task<> SetMaterialFromAddressAsync(Ref<Label> textView, std::string address) {
  return SetFontMaterialFromAddressAsync(std::move(textView), std::move(address));
}

}  // namespace vantor
