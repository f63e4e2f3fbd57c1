#pragma once

#include "engine/base/Subscription.h"
#include "engine/scene/Component.h"
#include "meta/station/NavigationPages.h"

namespace engine {
class Label;
class SceneObject;
}  // namespace engine

namespace vantor {

class ADualStateView;
class ButtonView;

// One page in the navigation bar, with the mark that tells whether something waits there.
class NavigationBarButton : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  engine::Event<void(ENavigationBarPageType)> OnClick, OnLockedClick;

  ENavigationBarPageType PageType() const noexcept { return _pageType; }
  bool IsTabSelected() const noexcept { return _isSelected; }
  void SetIsTabSelected(bool selected);
  // What is new hides the other mark.
  bool HasAttention() const noexcept { return _hasAttention; }
  void SetHasAttention(bool hasAttention);
  bool HasNew() const noexcept { return _hasNew; }
  void SetHasNew(bool hasNew);
  // Only clicks go another way; whoever locks it shows that, too.
  bool Locked() const noexcept { return _locked; }
  void SetLocked(bool locked) noexcept { _locked = locked; }
  void SetAmount(int amount);

  void UpdateActivity(bool forced);
  void UpdateAttentions();

  void OnStart() override;
  void OnEnable() override;
  void OnDisable() override { _clicks.Dispose(); }

 private:
  void Clicked() { (_locked ? OnLockedClick : OnClick).Raise(_pageType); }

  ENavigationBarPageType _pageType = ENavigationBarPageType::Main;
  engine::Ref<ButtonView> _buttonView;
  engine::Ref<engine::SceneObject> _attentionIcon, _newIcon;
  engine::Ref<ADualStateView> _selectedUnselected;
  bool _locked = false, _isSelected = false, _hasAttention = false, _hasNew = false;
  engine::Ref<engine::Label> _amountText;
  engine::Subscription _clicks;
};

}  // namespace vantor
