#pragma once

#include "core/services/ServicesManager.h"
#include "engine/scene/Component.h"

namespace engine {
class SceneObject;
}

namespace vantor {

class GameButton;
class NavigationBarButton;
class RequirementsService;
class ToasterHolderView;
enum class ENavigationBarPageType : int;
struct RequirementValidity;

// Makes a button follow a requirement. While it isn't met, something shows that, and a press is answered by a message.
class ARequirementGate : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnWake() override;

 protected:
  virtual void SetOpen(bool isOpen) = 0;
  void ShowFeedback();
  bool HasRequirement() const noexcept { return !_requirementId.empty(); }

 private:
  void OnValidityChanged(const std::string&, const RequirementValidity&) { Apply(); }
  void Apply();

  std::string _requirementId;  // none leaves the button as it is
  engine::Ref<ToasterHolderView> _toasterFeedback;
  engine::Ref<engine::SceneObject> _lockedFeedback;  // without it there is no message either
  CachedService<RequirementsService> _requirementsService;
  engine::Subscription _validityChanges;
};

class ButtonRequirementView : public ARequirementGate {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnWake() override;

 protected:
  void SetOpen(bool isOpen) override;

 private:
  engine::Ref<GameButton> _button;
};

class NavigationButtonRequirementView : public ARequirementGate {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnWake() override;

 protected:
  void SetOpen(bool isOpen) override;

 private:
  void OnLockedClick(ENavigationBarPageType) { ShowFeedback(); }
  engine::Ref<NavigationBarButton> _button;
};

}  // namespace vantor
