#pragma once

#include <optional>

#include "engine/scene/Component.h"
#include "framework/events/EventSubscriptions.h"
#include "meta/station/NavigationPages.h"

namespace vantor {

class CurrencyService;
class EquipmentService;
class GameplayService;
class InputBlockerService;
class NavigationBarButton;
class RequirementsService;
class StagesService;
class TrainRoadService;
class UIService;
struct CurrencyChanged;
struct EquipmentAttentionChanged;
struct RequirementValidity;
struct TrainRoadChanged;

// The buttons below the pages of the station, one of which is selected.
class NavigationBarView : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);

  // Opens the page to begin with; ends when it is there, or has failed.
  engine::Task<> Initialize();
  void UpdateMarks();
  engine::Ref<NavigationBarButton> GetButton(ENavigationBarPageType type) const;  // none when there is none

  void OnEnable() override;
  void OnDisable() override;

 private:
  void Click(ENavigationBarPageType type) { TryOpenPage(type, true).Forget(); }
  engine::Task<> TryOpenPage(ENavigationBarPageType type, bool changeContext);
  engine::Task<> OpenPage(ENavigationBarPageType type, bool changeContext);
  void Select(ENavigationBarPageType type);

  bool CanGoOnAlongRoad() const;
  void OnTrainRoadChanged(const TrainRoadChanged&) { UpdateMarks(); }
  void OnEquipmentChanged(const EquipmentAttentionChanged&) { UpdateMarks(); }
  void OnCurrencyChanged(const CurrencyChanged&);
  void OnShopRequirementChanged(const std::string&, const RequirementValidity&) { UpdateShopMark(); }
  void UpdateShopMark();

  std::vector<engine::Ref<NavigationBarButton>> _buttons;
  CachedService<UIService> _uiService;
  CachedService<InputBlockerService> _inputBlockerService;
  CachedService<StagesService> _stagesService;
  CachedService<TrainRoadService> _trainRoadService;
  CachedService<EquipmentService> _equipmentService;
  CachedService<GameplayService> _gameplayService;
  CachedService<CurrencyService> _currencyService;
  CachedService<GameContextService> _gameContextService;
  CachedService<RequirementsService> _requirementService;
  std::optional<ENavigationBarPageType> _currentPage;  // that the bar opened last
  DefaultEventSubscriptions _subscriptions;
  std::vector<engine::Subscription> _shopChanges;  // while there is a shop
};

}  // namespace vantor
