#pragma once

#include "core/services/ServicesManager.h"
#include "engine/scene/Component.h"

namespace engine {
class InputAction;
}

namespace vantor {

class ABackButton;
class ButtonView;

// The back key of phones, and Escape. It goes to the handler that was enabled last and can be seen.
class BackButtonService : public engine::Shared, public IService {
 public:
  static void Describe(engine::TypeBuilder& type);
  engine::Task<ServiceInitializationResponse> AsyncInit() override;
  void ResetService() override;

  void Register(ABackButton& handler);  // one that is there already keeps its place
  void Unregister(ABackButton& handler);
  void Handle();
  engine::Ref<ABackButton> TryGetHandler() const;  // who would get the key now

 private:
  engine::Ptr<engine::InputAction> _backAction;
  std::vector<engine::Ref<ABackButton>> _backButtons;  // the oldest first
};

// Hears the back key while it is enabled and nothing newer does.
class ABackButton : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  virtual void Handle() = 0;
  // Hidden screens are kept, and wait for their turn, as objects that are active.
  bool IsSeen() const;
  void OnEnable() override;
  void OnDisable() override;

 private:
  CachedService<BackButtonService> _backButtonService;
};

// Presses the button of its object.
class BackButton : public ABackButton {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnWake() override;
  void Handle() override;

 private:
  engine::Ref<ButtonView> _buttonView;
};

// Keeps the key from what lies behind.
class BackButtonIgnore : public ABackButton {
 public:
  static void Describe(engine::TypeBuilder& type);
  void Handle() override {}
};

}  // namespace vantor
