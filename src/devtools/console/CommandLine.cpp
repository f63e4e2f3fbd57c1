#include "devtools/console/CommandLine.h"

#include <algorithm>

#include "devtools/console/InputCommandHelper.h"
#include "devtools/inspector/InGameEditor.h"
#include "devtools/inspector/InGameEditorCell.h"
#include "devtools/inspector/InGameEditorUI.h"
#include "engine/base/LogConsole.h"
#include "engine/base/Waits.h"
#include "engine/interface/Button.h"
#include "engine/interface/ScrollView.h"
#include "engine/interface/TextField.h"
#include "engine/scene/Scene.h"
#include "engine/types/Describe.h"

namespace vantor {

void CommandLine::Describe(engine::TypeBuilder& type) {
  type.Class<CommandLine>("Zelkor.InGame.Editor.CommandLine")
      .Base<Component>()
      .Option("ExposeClass")
      .Field("_inputField", &CommandLine::_inputField)
      .Option("Required")
      .Field("_editorScrollRect", &CommandLine::_editorScrollRect)
      .Option("Required")
      .Field("_autoCompleteButton", &CommandLine::_autoCompleteButton)
      .Field("_historyUpButton", &CommandLine::_historyUpButton)
      .Field("_historyDownButton", &CommandLine::_historyDownButton)
      .Field("_validatedButton", &CommandLine::_validatedButton)
      .Field("clearButton", &CommandLine::clearButton)
      .Operation("ClearCommandsHistory", &CommandLine::ClearCommandsHistory)
      .Option("ExposeMethod", "InGameEditorUI");
}

void CommandLine::OnWake() {
  _canvas = GetInParents<InGameEditorUI>();
  _canvas->OnCreated.Add(this, &CommandLine::SetupCommands);
  _canvas->OnHidden.Add(this, &CommandLine::Hide);
  _openConsoleKeyCode = KeyOf(InGameEditor::Instance()->openInputChar);
  engine::Input::Current().Updated.Add(this, &CommandLine::ReadKeys);
  _inputField->onValueChanged.Add(this, &CommandLine::OnInputFieldChanged);
  const auto bind = [this](const engine::Ref<engine::Button>& button, void (CommandLine::*action)()) {
    if (button) button->onClick.Add(this, action);
  };
  if (_autoCompleteButton) _autoCompleteButton->onClick.Add(this, [this] { TryAutoComplete(); });
  bind(_historyUpButton, &CommandLine::UpdateToPreviousCommand);
  bind(_historyDownButton, &CommandLine::UpdateToNextCommand);
  bind(_validatedButton, &CommandLine::TryLaunchCommand);
  bind(clearButton, &CommandLine::ClearInput);
}

// --- keys ---

bool CommandLine::IsWriting(const engine::TextField* besides) {
  return std::ranges::any_of(engine::SceneWorld::Current().FindAll<engine::TextField>(),
                             [besides](const auto& field) { return field->IsFocused() && field.Get() != besides; });
}

// Before any field has seen them: a key that somebody writes with means nothing here.
void CommandLine::ReadKeys() {
  const engine::Input& input = engine::Input::Current();
  if (input.WasPressed(_openConsoleKeyCode) && !IsWriting(nullptr)) {
    InGameEditor& editor = *InGameEditor::Instance();
    editor.IsShown() ? editor.Hide() : editor.Show();
  }
  if (!_inputField->Owner().IsActive()) return;
  using engine::Key;
  for (const Key key : {Key::Tab, Key::Enter, Key::NumpadEnter, Key::UpArrow, Key::DownArrow}) {
    if (input.WasPressed(key) && !IsWriting(_inputField.Get())) _pressed = key;
  }
}

// The field has what was typed in this frame.
void CommandLine::OnLateFrame() {
  using engine::Key;
  switch (std::exchange(_pressed, Key::None)) {
    case Key::Tab:
      TryAutoComplete();
      break;
    case Key::Enter:
    case Key::NumpadEnter:
      TryLaunchCommand();
      break;
    case Key::UpArrow:
      UpdateToPreviousCommand();
      break;
    case Key::DownArrow:
      UpdateToNextCommand();
      break;
    default:
      break;
  }
}

// --- commands ---

void CommandLine::SetupCommands() {
  std::vector<InputCommand> commands;
  for (const engine::TypeInfo* type : _canvas->GetExposedTypes()) {
    const auto instances = GetInstancesOfType(*type);
    const size_t first = commands.size();
    for (const auto& member : _canvas->GetExposedMembers(*type)) {
      const auto group = std::find_if(commands.begin() + static_cast<std::ptrdiff_t>(first), commands.end(),
                                      [&](const InputCommand& one) { return one.GroupName == member->GroupName(); });
      if (group != commands.end()) {
        group->ExposedRepresentations.push_back(member);
      } else {
        commands.push_back({member->GroupName(), {member}, instances});
      }
    }
  }
  _autoCompleter.InitCommands(std::move(commands));
  _commandHistory.LoadCommands();
}

// --- the line ---

void CommandLine::OnInputFieldChanged(std::string text) {
  if (_inputCommandLock) return;
  _currentCommandString = _autoCompletedCommandString = text;
  _autoCompleter.ClearCommands(text);
  if (text.empty()) CollapseTreeCells();
}

bool CommandLine::TryAutoComplete() {
  _autoCompletedCommandString = _currentCommandString;
  if (!_autoCompleter.TryAutoComplete(_autoCompletedCommandString)) return false;
  // What follows the type may be a secret.
  engine::LogInfo("found type for " + _currentCommandString.substr(0, _currentCommandString.find(':')));
  // What was typed stays the basis of the next completion.
  _inputCommandLock = true;
  _inputField->SetText(_autoCompletedCommandString);
  _inputCommandLock = false;
  StopRoutine(_expanding);
  _expanding = StartRoutine(&CommandLine::ExpandTreeCells);
  return true;
}

void CommandLine::TryLaunchCommand() {
  const bool isKnown = _autoCompleter.HasPendingCommand(_autoCompletedCommandString);
  const std::string command = isKnown ? _autoCompletedCommandString : _currentCommandString;
  if (!isKnown && (!TryAutoComplete() || !_autoCompleter.HasPendingCommand(_autoCompletedCommandString))) return;
  auto parameters = _autoCompleter.GetCommandParameters();
  TryParseParameters(command, parameters);
  _commandHistory.AddCommand(_autoCompleter.WithoutSecret(command));
  _autoCompleter.LaunchCommand(parameters);
  ClearInput();
  InGameEditor::Instance()->InvokeMethodPopup();
}

bool CommandLine::TryParseParameters(const std::string& commandString,
                                     ParentExposedRepresentation::Values& parameters) {
  const size_t begin = commandString.rfind('('), end = commandString.rfind(')');
  if (begin == std::string::npos || end == std::string::npos) return false;
  if (end < begin) throw engine::FormatError("The parentheses close before they open.");
  const std::vector<std::string> pieces =
      Split(std::string_view(commandString).substr(begin + 1, end - begin - 1), ',');
  for (size_t i = 0; i < std::min(pieces.size(), parameters.size()); ++i) {
    std::string piece = pieces[i];
    std::erase(piece, '"');
    parameters[i] = ValueFrom(*parameters[i].Type(), piece);
  }
  return true;
}

void CommandLine::ClearInput() { _inputField->SetText(""); }

void CommandLine::UpdateToPreviousCommand() { _inputField->SetText(_commandHistory.GetPreviousCommand()); }
void CommandLine::UpdateToNextCommand() { _inputField->SetText(_commandHistory.GetNextCommand()); }

void CommandLine::Hide() {
  _expanded.clear();
  ClearInput();
}

// --- the rows that it speaks of ---

void CommandLine::CollapseTreeCells() {
  for (const auto& row : std::exchange(_expanded, {})) {
    if (row) row->SetChildrenVisibility(false);
  }
}

void CommandLine::Expand(InGameEditorCell& row) {
  row.SetChildrenVisibility(true);
  _expanded.emplace_back(&row);
}

engine::Task<> CommandLine::ExpandTreeCells() {
  CollapseTreeCells();
  const InputCommand* command = _autoCompleter.PrevInputCommand();
  CellGroup* group = command != nullptr ? _canvas->Tree().GetGroup(command->GroupName) : nullptr;
  if (group == nullptr) co_return;
  Expand(*group->cell);
  if (engine::Object* chosen = _autoCompleter.PrevInstance().Get()) {
    for (engine::Object* shown : {chosen, static_cast<engine::Object*>(nullptr)}) {
      if (const CellGroupInstance* instance = group->GetInstanceCellFor(shown)) Expand(*instance->cell);
    }
  }
  co_await StartRoutine(&CommandLine::ScrollToCellGroup, group->cell);
}

// Once the rows have their places.
engine::Task<> CommandLine::ScrollToCellGroup(engine::Ref<InGameEditorCell> row) {
  co_await engine::NextFrame();
  if (!row) co_return;
  engine::RectTransform& content = *_editorScrollRect->Content();
  const float way = content.Size().y - _editorScrollRect->Viewport().Size().y;
  const float place = std::min(-row->RectTransform()->OffsetMax().y, std::max(0.f, way));
  content.SetAnchoredPosition({content.AnchoredPosition().x, place});
}

}  // namespace vantor
