#pragma once

#include <optional>

#include "core/services/ServicesManager.h"
#include "engine/scene/Component.h"
#include "loadout/upgrades/UpgradePicker.h"

namespace vantor {

class ExclusiveButtonGroup;
class UpgradeButton;
class UpgradeService;
struct UpgradeBoxesDTO;

// For analytics.
struct AnalyticsShowUpgradesEvent {
  std::vector<std::string> upgrades;
};

// What a level-up offers, a card for each thing.
class UpgradeButtons : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);

  engine::Event<void()> OnUpgraded;  // the player has taken one

  // Draws an offer, and answers whether there is one. A new box has nothing to do with what was offered before; another
  // offer of the same box brings something else where it can.
  bool Init(const UpgradeBoxesDTO& box, bool isReroll);
  engine::Task<> ShowAsync();

  const std::vector<std::string>& Upgrades() const noexcept { return _upgrades; }
  const UpgradePickerGroup& PickerGroup() const { return *_pickerGroup; }
  bool IsRerollAvailable() const noexcept { return _isRerollAvailable; }

 private:
  engine::Task<engine::Ref<UpgradeButton>> MakeButton(std::string loadoutId);
  // One after another, with names of one size.
  std::vector<engine::TaskBase> Appear(const std::vector<engine::Ref<UpgradeButton>>& buttons) const;
  void Taken(const engine::Ref<UpgradeButton>& button);

  engine::Ref<engine::Transform> _holder;
  float _appearanceDelay = 0;
  engine::Ref<ExclusiveButtonGroup> _exclusiveButtonGroup;
  CachedService<UpgradeService> _upgradeService;
  std::optional<UpgradePicker> _picker;
  const UpgradePickerGroup* _pickerGroup = nullptr;
  std::vector<std::string> _upgrades;
  engine::Ptr<UpdgradePickerTimesShownCounter> _shownCounter = engine::New<UpdgradePickerTimesShownCounter>();
  bool _isRerollAvailable = true;
  int _showings = 0;  // and offers, so that a late card is known
};

}  // namespace vantor
