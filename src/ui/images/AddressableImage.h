#pragma once

#include "engine/scene/Component.h"
#include "ui/images/SpriteSource.h"

namespace engine {
class AssetLoad;
class Image;
}  // namespace engine

namespace vantor {

class AddressableImageConfig;
class LoadingBehaviour;

// Shows a picture on the image of its object, wherever it comes from. What is shown while it loads, and in place of a
// missing one, its configuration tells.
class AddressableImage : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);

  // The last one wins. Without a valid one the image is empty. While the object is switched off, loads wait.
  void SetSprite(SpriteSource source);
  // What it shows or will show.
  const vantor::SpriteSource& SpriteSource() const;
  const engine::Ref<engine::Image>& Image() const;

  void OnWake() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnDestroy() override { StopCurrentOperations(); }

 private:
  engine::Task<> Load();
  void Show(engine::Ptr<engine::Sprite> sprite);
  void FillEmptyImage();
  void StopCurrentOperations();
  void StopLoadingBehaviour();

  engine::Ptr<AddressableImageConfig> _config;
  mutable engine::Ref<engine::Image> _image;
  mutable vantor::SpriteSource _spriteSource;
  bool _isPending = false;  // the source still has to be loaded
  engine::Ptr<engine::AssetLoad> _load;
  engine::Ptr<LoadingBehaviour> _loadingBehaviour;
};

}  // namespace vantor
