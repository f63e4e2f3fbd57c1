#pragma once

#include "core/services/ServicesManager.h"
#include "ui/popups/GameAnimatedPopupView.h"

namespace vantor {

class GameContextService;
class MissionRewardsHolder;
class MissionsHolderView;

struct MissionsPopupConfig : AAssetConfig {
  std::string PrefabAddress() const override { return "MissionsPopupView"; }
  bool IsReusable() const override { return true; }
};

// The missions of the day, and what their points bring today and this week.
class MissionsPopupView : public GameAnimatedPopupView<MissionsPopupConfig> {
 public:
  static void Describe(engine::TypeBuilder& type);

 protected:
  engine::Task<bool> Activate() override;
  void Deactivate() override;

 private:
  engine::Ref<MissionsHolderView> _missionsHolderView;
  engine::Ref<MissionRewardsHolder> _weeklyRewardsHolder, _dailyRewardsHolder;
  CachedService<GameContextService> _gameContextService;
};

}  // namespace vantor
