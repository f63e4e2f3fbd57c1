#pragma once

#include "assets/pools/PoolableAssetReference.h"
#include "engine/scene/Component.h"

namespace engine {
class FeedbackPlayer;
class Label;
}  // namespace engine

namespace vantor {

// A short message beside whatever was touched. Its feedbacks bring it and take it away.
class ToasterView : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void Show(std::string text);
  void Hide();

 private:
  void ClampToScreen();

  engine::Ref<engine::Label> _text;
  engine::Ref<engine::FeedbackPlayer> _feedbacks;
};

// Has one message to show, at its own place.
class ToasterHolderView : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  // Once more from the start when it is there already.
  void Show() { ShowToaster().Forget(); }
  void ShowText(std::string text) {
    _defaultText = std::move(text);
    Show();
  }

  void OnStart() override;
  void OnDisable() override;
  void OnDestroy() override;

 private:
  engine::Task<> ShowToaster();

  PoolableAssetReference _toaster;
  std::string _defaultText;
  engine::Vector2 _offset;
  bool _attachToButton = false;  // to every click of the button on the same object
  engine::Ref<ToasterView> _toasterInstance;
};

}  // namespace vantor
