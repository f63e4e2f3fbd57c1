#pragma once

#include "ui/views/Views.h"

namespace vantor {

class NavigationBarView;

struct MetaTopHudConfig : AAssetConfig {
  std::string PrefabAddress() const override { return "MetaTopHud"; }
  bool IsReusable() const override { return true; }
};
struct MetaBotHudConfig : AAssetConfig {
  std::string PrefabAddress() const override { return "MetaBotHud"; }
  bool IsReusable() const override { return true; }
};

// What stays above the pages of the station while they change: what the player has, and the settings.
class MetaTopHud : public ZelTweenAnimatedHUDView<MetaTopHudConfig> {
 public:
  static void Describe(engine::TypeBuilder& type);
};

// The navigation bar, which opens a page as soon as it comes.
class MetaBotHud : public ZelTweenAnimatedHUDView<MetaBotHudConfig> {
 public:
  static void Describe(engine::TypeBuilder& type);

 protected:
  engine::Task<bool> Activate() override;
  void Deactivate() override;

 private:
  engine::Ref<NavigationBarView> _navigationBarView;
};

}  // namespace vantor
