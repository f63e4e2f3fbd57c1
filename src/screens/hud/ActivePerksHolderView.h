/*
 * Declares a perk's view and the row that holds these views, rebuilt as a whole rather than
 * changed one by one.
 */
#pragma once

#include "core/services/ServicesManager.h"
#include "engine/scene/Component.h"
#include "loadout/items/ELoadoutMask.h"

namespace engine {
class CanvasGroup;
class FeedbackPlayer;
class Image;
class Label;
class LayoutElement;
}  // namespace engine

namespace vantor {

class LoadoutService;
class UpgradeService;
struct PerkConfigDTO;

// A perk with its level, as stars.
class PerkView : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void Init(const PerkConfigDTO& perkConfig, int level);
  void ChangeVisibility(bool visible);

 private:
  // Takes the address by value: the coroutine goes on after Init has returned and must not depend
  // on the caller's string.
  engine::Task<> LoadIcon(std::string address);

  engine::Ref<engine::Image> _icon;
  engine::Ref<engine::Label> _hint;  // what it does
  engine::Ref<engine::LayoutElement> _layoutElement;
  engine::Ref<engine::CanvasGroup> _canvasGroup;
  // May be missing. Otherwise it plays whenever the view is made visible, which is after its icon
  // has loaded.
  engine::Ref<engine::FeedbackPlayer> _appearanceFeedback;
  // Their order counts, as they are lit from the first on.
  std::vector<engine::Ref<engine::SceneObject>> _stars;
};

// All perks that the player has.
class ActivePerksHolderView : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnEnable() override;
  // The first filling; later ones come from OnLoadoutChanged.
  void OnStart() override { RecreatePerks(); }
  void OnDisable() override;

 private:
  void OnLoadoutChanged(ELoadoutMask mask);
  void RecreatePerks();

  engine::Ref<engine::Transform> _perksParent;
  engine::Ref<engine::CanvasGroup> _perksCanvasGroup;
  engine::Ref<PerkView> _prefab;
  CachedService<LoadoutService> _loadoutService;
  CachedService<UpgradeService> _upgradeService;
};

}  // namespace vantor
