/*
 * Declares the popup for one item of gear and the config that carries that item to it. Open takes
 * the item, and while the popup is up its code reaches the item through Item(), which goes back to
 * the config, so the view keeps no second copy. Redrawing is split by part of the screen, so an
 * event can refresh just what it touches: a change of currency updates the upgrade buttons and
 * nothing else. Events are heard until Deactivate clears the subscriptions.
 */
#pragma once

#include "framework/events/EventSubscriptions.h"
#include "ui/popups/GameAnimatedPopupView.h"

namespace engine {
class FeedbackPlayer;
class Label;
}  // namespace engine

namespace vantor {

class AddressableImage;
class CurrencyPlate;
class CurrencyPriceView;
class EquipmentItem;
class EquipmentItemCard;
class EquipmentLoadoutLinesView;
class EquipmentParametersView;
class EquipmentParameterView;
class GameButton;
class Stylizer;
class ToasterHolderView;
struct CurrencyChanged;
struct ItemChanged;
struct ItemEquipped;

struct EquipmentPopupConfig : AAssetConfig {
  // Takes over the caller's reference by move, so the config shares ownership of the item for as
  // long as it lives. Pass a real item: Item() in the view dereferences it without a check.
  explicit EquipmentPopupConfig(engine::Ref<EquipmentItem> item) : Item(std::move(item)) {}
  std::string PrefabAddress() const override { return "EquipmentPopupView"; }
  bool IsReusable() const override { return true; }

  engine::Ref<EquipmentItem> Item;
};

// All about an item of gear. Here it is put on, taken off and upgraded.
class EquipmentPopupView : public GameAnimatedPopupView<EquipmentPopupConfig> {
 public:
  static void Describe(engine::TypeBuilder& type);
  static void Open(const engine::Ref<EquipmentItem>& item);

 protected:
  engine::Task<bool> Activate() override;
  // Dropping the subscriptions here keeps a closed popup from redrawing when gear or currency
  // changes later. As the config is reusable, whatever Activate subscribes has to be released
  // before the next opening.
  void Deactivate() override { _eventSubscriptions.Clear(); }

 private:
  void InitVisual();
  void UpdateLevelVisual();
  void UpdateParameters(bool highlight);
  void UpdateEquipButtonVisual();
  void UpdateUpgradeButtonsVisual();

  void OnItemEquipped(const ItemEquipped& event);
  void OnItemChanged(const ItemChanged& event);
  void OnCurrencyChanged(const CurrencyChanged&) { UpdateUpgradeButtonsVisual(); }
  void OnEquipButtonClick();
  void OnUpgradeButtonClick();
  engine::Task<> LetChooseSlot();

  // Valid only while a config is set and holds an item; there is no null check on either.
  EquipmentItem& Item() const { return *config->Item; }

  engine::Ref<Stylizer> _stylizer;
  engine::Ref<engine::Label> _equipmentNameText, _rarityNameText, _levelText, _categoryText, _descriptionText;
  engine::Ref<EquipmentItemCard> _equipmentCard;
  engine::Ref<CurrencyPlate> _materialPlate;

  engine::Ref<GameButton> _eqiupUnequipButton;
  std::string _equipButtonString, _unequipButtonString;
  engine::Ref<ToasterHolderView> _lockedToast;
  engine::Ref<CurrencyPriceView> _upgradePriceView;
  engine::Ref<GameButton> _upgradeButton;
  engine::Ref<engine::Label> _maxLevelDescription;
  std::string _maxLevelString, _maxLevelOfBestString;
  std::vector<engine::Ref<engine::FeedbackPlayer>> _upgradeFeedbacks;  // of the first upgrade, and of those that follow

  engine::Ref<engine::SceneObject> _trainParametersTitle, _escortParametersTitle;
  engine::Ref<EquipmentParametersView> _parameters;
  engine::Ref<EquipmentParameterView> _customParameterView;
  float _parametersHighlightDuration = 0.15f;
  engine::Ref<EquipmentLoadoutLinesView> _loadoutLines;

  size_t _upgrades = 0;  // since it was opened
  DefaultEventSubscriptions _eventSubscriptions;
};

}  // namespace vantor
