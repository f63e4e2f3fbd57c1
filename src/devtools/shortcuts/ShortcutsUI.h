/*
 * Declares the HUD and the three nested parts of the shortcut panel: the panel itself, a category
 * in it and a slot in the category. Each level instantiates the prefab of the next one and hands
 * it a reference to authored data through Initialize. Only the panel follows the game context; the
 * two lower levels are filled once and replaced when the context changes.
 */
#pragma once

#include "core/services/ServicesManager.h"
#include "devtools/shortcuts/Shortcuts.h"
#include "ui/views/Views.h"

namespace engine {
class Graphic;
class Label;
}  // namespace engine

namespace vantor {

struct ShortcutsHudConfig : AAssetConfig {
  std::string PrefabAddress() const override { return "ShortcutsHud"; }
  bool IsReusable() const override { return true; }
};
class ShortcutsHud : public ZelTweenAnimatedHUDView<ShortcutsHudConfig> {
 public:
  static void Describe(engine::TypeBuilder& type);
};

class ShortcutSlotView : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void Initialize(const ShortcutData& shortcut, engine::Color color);
  void OnButtonClicked();

 private:
  engine::Ref<engine::Label> _nameText;
  engine::Ref<engine::Graphic> _icon;
  // Null until Initialize has run.
  const ShortcutData* _data = nullptr;  // of the asset, which lasts longer
};

class ShortcutsCategoryView : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void Initialize(const ShortcutCategoryData& category);

 private:
  engine::Ref<engine::Label> _name;
  engine::Ref<ShortcutSlotView> _shortcutSlotPrefab;
  engine::Ref<engine::RectTransform> _shortcutsContainer;
};

// The shortcuts for the part of the game in which the player is. Folded up at first.
class ShortcutsUI : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void Show() { ChangeVisibility(true); }
  void Hide() { ChangeVisibility(false); }

  // Goes through the same path as a later Hide, so the button and the panel agree from the start
  // whatever the prefab had active.
  void OnWake() override { Hide(); }
  void OnDestroy() override;

 private:
  void ChangeVisibility(bool visible);
  void UpdateShortcuts(EGameContext context);

  engine::Ref<engine::SceneObject> _showButton, _statsContainer;
  // The source of all categories; slots keep pointers into it.
  engine::Ptr<Shortcuts> _shortcuts;
  engine::Ref<ShortcutsCategoryView> _categoryView;
  engine::Ref<engine::RectTransform> _shortcutsContainer;
  // Tells the context now and its changes later; the panel is registered with it only while shown.
  CachedService<GameContextService> _gameContextService;
};

}  // namespace vantor
