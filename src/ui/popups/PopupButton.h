#pragma once

#include "core/services/ServicesManager.h"
#include "engine/scene/Component.h"
#include "ui/views/AAssetConfig.h"

namespace vantor {

class GameButton;
class UIService;

// Lets a button open a popup. Which one it is tells the class that derives from this.
class APopupButton : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnStart() override;

 protected:
  explicit APopupButton(engine::Ptr<AAssetConfig> popup) : _popup(std::move(popup)) {}

 private:
  void Open();

  engine::Ref<GameButton> _button;
  CachedService<UIService> _uiService;
  const engine::Ptr<AAssetConfig> _popup;
};

}  // namespace vantor
