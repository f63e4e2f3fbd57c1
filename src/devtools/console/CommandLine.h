#pragma once

#include "devtools/console/AutoCompleter.h"
#include "devtools/console/CommandHistory.h"
#include "engine/input/Input.h"
#include "engine/scene/SceneObject.h"

namespace engine {
class Button;
class ScrollView;
class TextField;
}  // namespace engine

namespace vantor {

class CellGroup;
class InGameEditorCell;
class InGameEditorUI;

// The line at the foot of the editor that runs any exposed member by its name, and the key that opens the editor.
class CommandLine : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);

  bool TryAutoComplete();
  void TryLaunchCommand();
  void ClearInput();
  void UpdateToPreviousCommand();
  void UpdateToNextCommand();
  void ClearCommandsHistory() { _commandHistory.ClearCommandsHistory(); }
  // Replaces those that stand between the parentheses. False without parentheses; throws FormatError for a text that is
  // no such value.
  static bool TryParseParameters(const std::string& commandString, ParentExposedRepresentation::Values& parameters);

  void OnWake() override;
  void OnLateFrame() override;

 private:
  void ReadKeys();
  static bool IsWriting(const engine::TextField* besides);
  void SetupCommands();
  void OnInputFieldChanged(std::string text);
  void Hide();
  void CollapseTreeCells();
  engine::Task<> ExpandTreeCells();
  void Expand(InGameEditorCell& row);
  engine::Task<> ScrollToCellGroup(engine::Ref<InGameEditorCell> row);

  engine::Ref<engine::TextField> _inputField;
  engine::Ref<engine::ScrollView> _editorScrollRect;
  engine::Ref<engine::Button> _autoCompleteButton, _historyUpButton, _historyDownButton, _validatedButton, clearButton;

  engine::Ref<InGameEditorUI> _canvas;
  AutoCompleter _autoCompleter;
  CommandHistory _commandHistory{30};
  std::string _currentCommandString;        // as it was typed
  std::string _autoCompletedCommandString;  // as it is seen
  bool _inputCommandLock = false;           // what the field tells now wasn't typed
  std::vector<engine::Ref<InGameEditorCell>> _expanded;
  engine::Task<> _expanding;
  engine::Key _openConsoleKeyCode = engine::Key::None;
  engine::Key _pressed = engine::Key::None;  // in this frame, and meant for the line
};

}  // namespace vantor
