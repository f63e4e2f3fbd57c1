#include "devtools/console/CommandHistory.h"

#include "core/values/StringExtensions.h"
#include "devtools/console/InputCommandHelper.h"
#include "engine/base/LogConsole.h"
#include "engine/system/Preferences.h"

namespace vantor {

namespace {

constexpr const char* kKey = "ingame_editor_commands_history";

}  // namespace

void CommandHistory::AddCommand(std::string command) {
  _commandsList.push_back(std::move(command));
  if (_commandsList.size() > _bufferSize) _commandsList.erase(_commandsList.begin());
  _previousBufferIndex = LastIndex();
  _lastCommandType = CommandType::NONE;
  SaveCommands();
}

std::string CommandHistory::GetPreviousCommand() {
  if (_commandsList.empty()) return {};
  int index = _previousBufferIndex - (_lastCommandType == CommandType::NEXT ? 1 : 0);
  if (index < 0) index = LastIndex();
  _previousBufferIndex = index - 1;
  _lastCommandType = CommandType::PREV;
  return _commandsList[static_cast<size_t>(index)];
}

std::string CommandHistory::GetNextCommand() {
  const int index = _previousBufferIndex + 1 + (_lastCommandType == CommandType::PREV ? 1 : 0);
  if (index > LastIndex() || _commandsList.empty()) {
    _previousBufferIndex = LastIndex();
    _lastCommandType = CommandType::NONE;
    return {};
  }
  _previousBufferIndex = index;
  _lastCommandType = CommandType::NEXT;
  return _commandsList[static_cast<size_t>(index)];
}

void CommandHistory::LoadCommands() {
  _commandsList = Split(engine::Preferences::Current().GetString(kKey), '|');
  _previousBufferIndex = LastIndex();
}

void CommandHistory::SaveCommands() const {
  const std::string text = Joined(_commandsList, "|");
  engine::Preferences::Current().SetString(kKey, text);
  engine::LogInfo("historic of commands : " + text);
}

void CommandHistory::ClearCommandsHistory() {
  _commandsList.clear();
  _previousBufferIndex = 0;
  SaveCommands();
}

}  // namespace vantor
