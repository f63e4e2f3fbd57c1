/*
 * Brings the in-game editor to life and decides what it shows. OnGameStartStatic waits for the
 * first loaded scene, then OnGameStart readies the canvas, sets up its button and leaves it
 * hidden. Show, Hide and Switch later work on that same canvas, which EditorCanvas finds or
 * creates on demand. Whether the log or the values are seen lives in displayConsoleByDefault and,
 * between runs, in the preferences.
 */
#include "devtools/inspector/InGameEditor.h"

#include "devtools/inspector/InGameEditorCell.h"
#include "devtools/inspector/InGameEditorUI.h"
#include "devtools/inspector/TypeSerialization.h"
#include "engine/base/LogConsole.h"
#include "engine/scene/Scene.h"
#include "engine/system/Preferences.h"
#include "engine/types/Describe.h"

namespace vantor {

namespace {

constexpr const char* kPath = "ZelkorServices/DebugTools/InGameEditor";
// Key of the stored choice, which Switch writes and Show reads; both must use the same one.
constexpr const char* kShowsLog = "displayConsoleByDefault";

}  // namespace

void PrefabsRefs::Describe(engine::TypeBuilder& type) {
  type.Class<PrefabsRefs>()
      .Field("cellPrefab", &PrefabsRefs::cellPrefab)
      .Field("genericCellPrefab", &PrefabsRefs::genericCellPrefab)
      .Field("groupCellPrefab", &PrefabsRefs::groupCellPrefab)
      .Field("instanceCellPrefab", &PrefabsRefs::instanceCellPrefab)
      .Field("methodCellPrefab", &PrefabsRefs::methodCellPrefab)
      .Field("methodParametersCellPrefab", &PrefabsRefs::methodParametersCellPrefab)
      .Field("unknownTypeSerialization", &PrefabsRefs::unknownTypeSerialization)
      .Field("enumSerialization", &PrefabsRefs::enumSerialization)
      .Field("typeSerializationsPrefabs", &PrefabsRefs::typeSerializationsPrefabs)
      .Field("editorUIPrefab", &PrefabsRefs::editorUIPrefab);
}

void OpenEditorButtonVariables::Describe(engine::TypeBuilder& type) {
  type.Class<OpenEditorButtonVariables>()
      .Field("enabled", &OpenEditorButtonVariables::enabled)
      .Field("position", &OpenEditorButtonVariables::position)
      .Field("isInvisible", &OpenEditorButtonVariables::isInvisible);
}

void ShowFPS::Describe(engine::TypeBuilder& type) { type.Class<ShowFPS>().Field("enabled", &ShowFPS::enabled); }
void ShowMemory::Describe(engine::TypeBuilder& type) {
  type.Class<ShowMemory>().Field("enabled", &ShowMemory::enabled);
}

void InGameEditor::Describe(engine::TypeBuilder& type) {
  type.Class<InGameEditor>("Zelkor.InGame.Editor.InGameEditor")
      .Base<DataAsset>()
      .Field("prefabsRefs", &InGameEditor::prefabsRefs)
      .Field("openEditorButtonVariables", &InGameEditor::openEditorButtonVariables)
      .Field("openInputChar", &InGameEditor::openInputChar)
      .Field("showFPSCounter", &InGameEditor::showFPSCounter)
      .Field("showMemory", &InGameEditor::showMemory)
      .Field("defaultSlackChannel", &InGameEditor::defaultSlackChannel)
      .Field("notificationSettings", &InGameEditor::notificationSettings)
      .Field("displayConsoleByDefault", &InGameEditor::displayConsoleByDefault);
}

const engine::Ptr<InGameEditor>& InGameEditor::Instance() {
  struct Search {
    bool isOver = false;
  };
  // The flag belongs to the current App, so each App looks for the asset once, found or not. It is
  // set before the load, so a call to Instance during the load doesn't start a second one.
  if (!std::exchange(engine::App::Current().Static<Search>().isOver, true)) {
    engine::Content& content = engine::Content::Current();
    if (content.Exists(kPath)) SetInstance(content.Load<InGameEditor>(kPath));
  }
  return ScriptableObjectSingleton::Instance();
}

void InGameEditor::OnGameStartStatic() {
  // Tests have the focus from the beginning. Their random fingers mustn't find the editor.
  if (engine::App::Current().HasFocus()) return;
  // The subscription is shared so that the handler can hold the very thing that keeps it
  // subscribed, which doesn't exist yet when the handler is written.
  auto begin = std::make_shared<engine::Subscription>();
  *begin = engine::SceneWorld::Current().Loaded.Subscribe([begin](const engine::Ptr<engine::Scene>&) {
    // Moved into a local, the subscription lasts until this call is done and then ends, so later
    // scenes don't start the editor again.
    const auto ends = std::move(*begin);
    Instance()->OnGameStart();
  });
}

void InGameEditor::OnGameStart() {
  const engine::Ref<InGameEditorUI> canvas = EditorCanvas();
  if (!canvas) return;
  // The canvas leaves its parent before it is kept, so that no object of a scene can take it along
  // when it goes.
  canvas->Transform().SetParent(nullptr, false);
  canvas->Owner().SetActive(true);
  engine::SceneWorld::Current().KeepForever(canvas->Owner());
  canvas->SetupButton(openEditorButtonVariables);
  // The start is a hidden editor; the content is made afterwards, and Show asks for it again.
  Hide();
  canvas->CreateUI();
}

engine::Ref<InGameEditorUI> InGameEditor::EditorCanvas() {
  // Three steps, cheapest first: the canvas already known, one present in the scenes, then a copy
  // of the template. Callers must be ready for none.
  if (!_editorCanvas) _editorCanvas = engine::SceneWorld::Current().FindFirst<InGameEditorUI>(true);
  if (!_editorCanvas && prefabsRefs.editorUIPrefab) {
    _editorCanvas = engine::SceneObject::Instantiate(*prefabsRefs.editorUIPrefab);
  }
  if (!_editorCanvas) {
    engine::LogWarning("Couldn't find the InGame Editor in the Scene and no prefab was defined for instantiation.");
  }
  return _editorCanvas;
}

// --- what is seen ---

void InGameEditor::Show() {
  const engine::Ref<InGameEditorUI> canvas = EditorCanvas();
  if (!canvas) return;
  canvas->SetShown(true);
  // The stored choice overrides the field. With nothing stored the default of 1 opens the log.
  displayConsoleByDefault = engine::Preferences::Current().GetInt(kShowsLog, 1) == 1;
  UpdatePlayerPrefsView();
  canvas->CreateUI();
  // Raised last, when listeners can find the view chosen and the content made.
  canvas->OnShown.Raise();
}

void InGameEditor::Hide() {
  const engine::Ref<InGameEditorUI> canvas = EditorCanvas();
  if (!canvas) return;
  // The reverse of Show: listeners hear of it while the canvas is still shown.
  canvas->OnHidden.Raise();
  canvas->SetShown(false);
  // The favourites outlast the editor on the screen, so their panel is brought up to date once the
  // rest is gone.
  canvas->Favorites().UpdateFavoriteView();
}

// Asks the known canvas directly, because EditorCanvas would create one just to answer.
bool InGameEditor::IsShown() { return _editorCanvas && _editorCanvas->IsShown(); }

void InGameEditor::Switch() {
  // From the values (false) to the log (true), 1 is stored, and the next Show reads it back.
  displayConsoleByDefault = !displayConsoleByDefault;
  UpdatePlayerPrefsView();
  engine::Preferences::Current().SetInt(kShowsLog, displayConsoleByDefault ? 1 : 0);
  // Only the change to the log is announced, and only if a canvas exists.
  if (_editorCanvas && displayConsoleByDefault) _editorCanvas->OnLogShown.Raise();
}

void InGameEditor::UpdatePlayerPrefsView() {
  if (const auto canvas = EditorCanvas()) canvas->ShowView(displayConsoleByDefault);
}

void InGameEditor::InvokeMethodPopup() {
  if (const auto canvas = EditorCanvas()) canvas->ConfirmInvocation();
}

}  // namespace vantor
