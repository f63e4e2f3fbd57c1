#pragma once

#include <string>
#include <vector>

namespace vantor {

// The last commands, which the next start remembers.
class CommandHistory {
 public:
  explicit CommandHistory(size_t bufferSize) : _bufferSize(bufferSize) {}

  void AddCommand(std::string command);
  // Older and newer ones, from where the last call was. Before the oldest comes the newest again; after the newest
  // comes an empty text.
  std::string GetPreviousCommand();
  std::string GetNextCommand();

  void LoadCommands();
  void SaveCommands() const;
  void ClearCommandsHistory();

 private:
  enum class CommandType { NONE, PREV, NEXT };
  int LastIndex() const { return std::max(0, static_cast<int>(_commandsList.size()) - 1); }

  std::vector<std::string> _commandsList;  // the oldest first
  size_t _bufferSize;
  int _previousBufferIndex = 0;
  CommandType _lastCommandType = CommandType::NONE;
};

}  // namespace vantor
