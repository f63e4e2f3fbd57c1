#pragma once

#include "devtools/inspector/ExposedMembers.h"

namespace vantor {

// The members of a class that one group lists, and the objects that have them.
struct InputCommand {
  std::string GroupName;
  ExposedMembers ExposedRepresentations;
  std::vector<engine::Ref<engine::Object>> Instances;
};

// Finds what a command line "Group:Instance:Member(arguments)" means from parts of these words. Asked again with the
// same text it goes on to the next that fits, at the last part that was typed.
class AutoCompleter {
 public:
  void InitCommands(std::vector<InputCommand> inputCommands);

  // Makes the text whole as far as it's clear. False when no group fits.
  bool TryAutoComplete(std::string& text);
  // Forgets the choices whose words are gone.
  void ClearCommands(std::string_view text);

  // A group, an object that still lives and a member are chosen, and they are those that the text names.
  bool HasPendingCommand(std::string_view text) const;
  // None when nothing is chosen.
  const InputCommand* PrevInputCommand() const {
    return _prevInputCommand ? &_inputCommands[*_prevInputCommand] : nullptr;
  }
  const engine::Ref<engine::Object>& PrevInstance() const noexcept { return _prevInstance; }
  // The pending command as it may be logged and stored: a secret is left out.
  std::string WithoutSecret(const std::string& text) const;
  // Of the pending command: what it begins with, and the call.
  ParentExposedRepresentation::Values GetCommandParameters() const;
  void LaunchCommand(const ParentExposedRepresentation::Values& parameters) const;

 private:
  void ChooseGroup(std::optional<size_t> index);
  void ChooseInstance(engine::Ref<engine::Object> instance);
  // Each makes its part of the text whole. An instance stays when it is whole and a member is typed.
  bool TryFindInputCommand(std::string_view typed, std::string_view instance, std::string_view member);
  bool TryFindInstance(std::string& typed, bool isWhole);
  void TryFindCommandRepresentation(std::string& typed);

  std::vector<InputCommand> _inputCommands;
  // What is chosen. Each index is after which the search for the next one goes on; none begins with the first.
  std::optional<size_t> _prevInputCommand;
  engine::Ref<engine::Object> _prevInstance;
  engine::Ptr<ParentExposedRepresentation> _prevCommandRepresentation;
  std::optional<size_t> _prevInputCommandIndex, _prevInstanceIndex, _prevCommandRepresentationIndex;
};

}  // namespace vantor
