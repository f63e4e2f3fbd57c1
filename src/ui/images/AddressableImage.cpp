/*
 * Puts a picture on the engine image of the same object, at once when the source already holds a
 * sprite, or after an asynchronous load by address. SetSprite drops the load in progress and marks
 * the new source as pending if it has only an address; Load then runs if the component is active,
 * or else from OnEnable. The handle in _load tells which load is current.
 */
#include "ui/images/AddressableImage.h"

#include "engine/content/AssetLoader.h"
#include "engine/interface/Image.h"
#include "engine/picture/Sprite.h"
#include "engine/types/Describe.h"
#include "ui/images/AddressableImageConfig.h"

namespace vantor {

using namespace engine;

void AddressableImage::Describe(TypeBuilder& type) {
  type.Class<AddressableImage>("Game.Core.Components.AddressableImage")
      .Base<Component>()
      .Requires<engine::Image>()
      .Field("_config", &AddressableImage::_config);
}

const Ref<engine::Image>& AddressableImage::Image() const {
  if (!_image) _image = Get<engine::Image>();
  return _image;
}

const vantor::SpriteSource& AddressableImage::SpriteSource() const {
  if (!_spriteSource.IsValid()) _spriteSource = Image()->Sprite();
  return _spriteSource;
}

void AddressableImage::OnWake() {
  Image()->SetPreservesAspect(true);
  FillEmptyImage();
}

void AddressableImage::SetSprite(vantor::SpriteSource source) {
  StopCurrentOperations();
  _spriteSource = std::move(source);
  _isPending = _spriteSource.IsValid() && !_spriteSource.sprite;
  if (!_isPending) return Show(_spriteSource.sprite);
  if (IsActiveAndEnabled()) Load().Forget();
}

void AddressableImage::OnEnable() {
  if (_isPending) Load().Forget();
}

// It begins anew when the image is seen again.
void AddressableImage::OnDisable() {
  if (_isPending) StopCurrentOperations();
}

Task<> AddressableImage::Load() {
  const Ptr<AssetLoad> load = _load = AssetLoader::Current().Load(_spriteSource.Address());
  if (!load->IsDone()) {
    if (_config) {
      _loadingBehaviour = _config->GetLoadingBehaviour(Image());
      StartRoutine([](Ptr<LoadingBehaviour> behaviour) { return behaviour->ShowAnimation(); }, _loadingBehaviour)
          .Forget();
    }
    co_await load->Done();
    // During the wait a newer SetSprite or a disable has replaced or cleared _load, so this result
    // is stale and must not reach the image.
    if (load != _load) co_return;
    // Goes before Show, since stopping may switch the image on or off, and FillEmptyImage has to
    // decide that last.
    StopLoadingBehaviour();
  }
  // Falls only once the load is done, so that a disable in the middle leaves it set and OnEnable
  // loads again.
  _isPending = false;
  if (auto sprite = load->Get<Sprite>()) {
    Show(std::move(sprite));
  } else {
    FillEmptyImage();
  }
}

void AddressableImage::Show(Ptr<Sprite> sprite) {
  Image()->SetSprite(std::move(sprite));
  FillEmptyImage();
}

// Without any picture it would be a white rectangle.
void AddressableImage::FillEmptyImage() {
  if (!Image()->Sprite() && _config) Image()->SetSprite(_config->missingSprite);
  Image()->SetEnabled(static_cast<bool>(Image()->Sprite()));
}

// The image itself keeps the picture that it still shows.
void AddressableImage::StopCurrentOperations() {
  const Ptr<AssetLoad> load = std::exchange(_load, nullptr);
  StopLoadingBehaviour();
  if (load) AssetLoader::Current().Release(load);
}

void AddressableImage::StopLoadingBehaviour() {
  if (!_loadingBehaviour) return;
  // Also ends a spinner's wait, so a load shorter than its delay never shows one.
  StopAllRoutines();
  std::exchange(_loadingBehaviour, nullptr)->StopAnimation();
}

}  // namespace vantor
