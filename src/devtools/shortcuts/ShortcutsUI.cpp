/*
 * Builds the panel of shortcuts and runs the one that is clicked. Showing the panel makes
 * ShortcutsUI listen for context changes and build a category view for each category of the
 * current context; every category view then makes a slot for each of its shortcuts. A click on a
 * slot goes straight to the shortcut in the asset, not back through the panel. A change of context
 * throws all category views away and builds new ones.
 */
#include "devtools/shortcuts/ShortcutsUI.h"

#include "core/objects/GameObjectExtensions.h"
#include "engine/base/LogConsole.h"
#include "engine/interface/Label.h"
#include "engine/types/Describe.h"

namespace vantor {

void ShortcutsHud::Describe(engine::TypeBuilder& type) {
  type.Class<ShortcutsHud>("_Game.Core.Shortcuts.UI.ShortcutsHud").Base<AUIView>();
}

// --- one shortcut ---

void ShortcutSlotView::Describe(engine::TypeBuilder& type) {
  type.Class<ShortcutSlotView>("_Game.Core.Shortcuts.UI.ShortcutSlotView")
      .Base<Component>()
      .Field("_nameText", &ShortcutSlotView::_nameText)
      .Option("Required")
      .Field("_icon", &ShortcutSlotView::_icon)
      .Option("Required")
      .Operation("OnButtonClicked", &ShortcutSlotView::OnButtonClicked);
}

// Has to run before the first click, which uses _data unchecked. Only the address is kept, so the
// shortcut must outlive the slot.
void ShortcutSlotView::Initialize(const ShortcutData& shortcut, engine::Color color) {
  _data = &shortcut;
  _nameText->SetText(shortcut._name);
  _icon->SetColor(color);
}

void ShortcutSlotView::OnButtonClicked() {
  // A shortcut with only an action has no valid parameter and skips this step. The slot itself is
  // the place from which targets are sought. The entities are changed before the action is raised,
  // so the action meets the new values.
  if (_data->_parameter.IsValid()) _data->ModifyParameter(*this);
  _data->_customAction.Raise();
  engine::LogInfo("Shortcut '" + _data->_name + "' clicked");
}

// --- one category ---

void ShortcutsCategoryView::Describe(engine::TypeBuilder& type) {
  type.Class<ShortcutsCategoryView>("_Game.Core.Shortcuts.UI.ShortcutsCategoryView")
      .Base<Component>()
      .Field("_name", &ShortcutsCategoryView::_name)
      .Option("Required")
      .Field("_shortcutSlotPrefab", &ShortcutsCategoryView::_shortcutSlotPrefab)
      .Option("Required")
      .Field("_shortcutsContainer", &ShortcutsCategoryView::_shortcutsContainer)
      .Option("Required");
}

void ShortcutsCategoryView::Initialize(const ShortcutCategoryData& category) {
  _name->SetText(category._name);
  _name->SetColor(category._color);
  for (const ShortcutData& shortcut : category._data) {
    const auto slot = engine::SceneObject::Instantiate(*_shortcutSlotPrefab, _shortcutsContainer.Get());
    // Names the scene object after its shortcut, which tells the copies of the prefab apart in the
    // scene.
    slot->SetName(shortcut._name);
    slot->Initialize(shortcut, category._color);
  }
}

// --- all of them ---

void ShortcutsUI::Describe(engine::TypeBuilder& type) {
  type.Class<ShortcutsUI>("_Game.Core.Shortcuts.UI.ShortcutsUI")
      .Base<Component>()
      .Field("_showButton", &ShortcutsUI::_showButton)
      .Option("Required")
      .Field("_statsContainer", &ShortcutsUI::_statsContainer)
      .Option("Required")
      .Field("_shortcuts", &ShortcutsUI::_shortcuts)
      .Option("Required")
      .Field("_categoryView", &ShortcutsUI::_categoryView)
      .Option("Required")
      .Field("_shortcutsContainer", &ShortcutsUI::_shortcutsContainer)
      .Option("Required")
      .Operation("Show", &ShortcutsUI::Show)
      .Operation("Hide", &ShortcutsUI::Hide);
}

// The button and the panel are never active together: each takes the opposite state of the other.
void ShortcutsUI::ChangeVisibility(bool visible) {
  _showButton->SetActive(!visible);
  _statsContainer->SetActive(visible);
  const GameContextService::Listener listener(this, &ShortcutsUI::UpdateShortcuts);
  // Unregistering comes first in both directions, so a second Show in a row doesn't leave the
  // listener registered twice. The listener is built anew each time and is matched by its object
  // and method.
  _gameContextService->UnregisterFromContextChange(listener);
  if (!visible) return;
  _gameContextService->RegisterToContextChange(listener);
  // Registering only tells of later changes; the context that already holds has to be drawn by
  // hand.
  UpdateShortcuts(_gameContextService->GetContext());
}

void ShortcutsUI::OnDestroy() {
  // The service may be gone by now, so it is only tried for. If it is there, it must not keep a
  // listener that points to this object.
  if (const auto& contexts = _gameContextService.TryCache()) {
    contexts->UnregisterFromContextChange(GameContextService::Listener(this, &ShortcutsUI::UpdateShortcuts));
  }
}

void ShortcutsUI::UpdateShortcuts(EGameContext context) {
  // Clears the container first, or the categories of the former context would stay beside the new
  // ones.
  for (const auto& category : GetChildren(_shortcutsContainer->Owner())) engine::Destroy(category);
  for (const ShortcutCategoryData* category : _shortcuts->GetCategoriesByContext(context)) {
    engine::SceneObject::Instantiate(*_categoryView, _shortcutsContainer.Get())->Initialize(*category);
  }
}

}  // namespace vantor
