#pragma once

#include <map>

#include "devtools/inspector/NotificationSettings.h"
#include "engine/types/Enum.h"
#include "framework/startup/ScriptableObjectSingleton.h"

namespace vantor {

class InGameEditorCell;
class InGameEditorUI;
class TypeSerialization;

// The templates of rows and of the widgets in them.
struct PrefabsRefs {
  static void Describe(engine::TypeBuilder& type);

  engine::Ref<InGameEditorCell> cellPrefab;  // any row, for its height
  engine::Ref<InGameEditorCell> genericCellPrefab, groupCellPrefab, instanceCellPrefab;
  engine::Ref<InGameEditorCell> methodCellPrefab, methodParametersCellPrefab;
  engine::Ref<TypeSerialization> unknownTypeSerialization, enumSerialization;
  std::map<std::string, engine::Ref<TypeSerialization>> typeSerializationsPrefabs;  // by the type's name
  engine::Ref<InGameEditorUI> editorUIPrefab;
};

ENGINE_ENUM(EditorButtonPosition, TopLeft, TopCenter, TopRight, BottomLeft, BottomCenter, BottomRight);

// A button over the game that opens the editor; it may be there unseen.
struct OpenEditorButtonVariables {
  static void Describe(engine::TypeBuilder& type);
  bool enabled = true;
  EditorButtonPosition position = EditorButtonPosition::TopCenter;
  bool isInvisible = true;
};

struct ShowFPS {
  static void Describe(engine::TypeBuilder& type);
  bool enabled = true;
};
struct ShowMemory {
  static void Describe(engine::TypeBuilder& type);
  bool enabled = false;
};

// The editor over the running game: its settings, and the one that is open or can be. It begins by itself with the
// first scene of a program that was launched; tests call OnGameStart where they want it.
class InGameEditor : public ScriptableObjectSingleton<InGameEditor> {
 public:
  static void Describe(engine::TypeBuilder& type);
  static const engine::Ptr<InGameEditor>& Instance();
  static void OnGameStartStatic();
  void OnGameStart();

  // The canvas: the one in the scenes, or else a new one. None, after a word to the log, without a template.
  engine::Ref<InGameEditorUI> EditorCanvas();

  void Show();
  void Hide();
  bool IsShown();
  // Between the values and the log. The next start remembers it.
  void Switch();
  void UpdatePlayerPrefsView();

  // Confirms that a command ran, for a moment.
  void InvokeMethodPopup();

  const std::string& DefaultSlackChannel() const noexcept { return defaultSlackChannel; }

  PrefabsRefs prefabsRefs;
  OpenEditorButtonVariables openEditorButtonVariables;
  int openInputChar = 178;  // the superscript two
  ShowFPS showFPSCounter;
  ShowMemory showMemory;
  std::string defaultSlackChannel = "#share-logs";
  NotificationSettings notificationSettings;
  bool displayConsoleByDefault = false;   // whether the log is seen, and not the values
  bool closeAfterInvokingMethod = false;  // until the program ends

 private:
  engine::Ref<InGameEditorUI> _editorCanvas;
};

}  // namespace vantor
