/*
 * Completes a typed command line in three steps: group, then instance, then member. Each step
 * searches a list round from its last hit, so asking again with the same text moves on. The
 * choices hang together: a new group drops the instance, and a new instance drops the member. Once
 * all three are chosen, HasPendingCommand checks them against the text, and only then may the
 * parameters be read or the command launched.
 */
#include "devtools/console/AutoCompleter.h"

#include "devtools/console/InputCommandHelper.h"

namespace vantor {

namespace {

// Without a bracket, find gives npos and substr keeps the whole command.
std::string WithoutParameters(std::string_view command) { return std::string(command.substr(0, command.find('('))); }

// Goes on from what is chosen to the next entry that fits what was typed, round the list. `last` is the place of the
// last one while others follow. When no other fits, the choice stays; false when it doesn't fit either.
template <class Entry, class Fits, class IsChosen, class Choose>
bool Advance(const std::vector<Entry>& entries, std::optional<size_t>& last, const Fits& fits, const IsChosen& isChosen,
             const Choose& choose) {
  // The chosen entry is left out, so a repeated search moves on instead of finding the same one
  // again.
  const auto find = [&](size_t begin) {
    return std::find_if(entries.begin() + static_cast<std::ptrdiff_t>(begin), entries.end(),
                        [&](const Entry& entry) { return fits(entry) && !isChosen(entry); });
  };
  auto next = find(last ? *last + 1 : 0);
  // Nothing fits behind the last hit, so the search starts again from the front.
  if (next == entries.end()) next = find(0);
  if (next == entries.end()) return std::ranges::any_of(entries, fits);
  const auto place = static_cast<size_t>(next - entries.begin());
  // When nothing behind this place fits, the next search begins at the front, even if it is for
  // another text. For "r" in arm, Raise, Rest the places kept are 0, 1 and then none.
  last = std::any_of(next + 1, entries.end(), fits) ? std::optional(place) : std::nullopt;
  choose(place);
  return true;
}

std::string NameOf(const engine::Ref<engine::Object>& instance) { return instance ? instance->Name() : std::string(); }

bool HasMember(const InputCommand& group, std::string_view instance, std::string_view member) {
  const auto isInstance = [&](const auto& one) { return ContainsString(NameOf(one), instance); };
  const auto isMember = [&, name = WithoutParameters(member)](const auto& one) {
    return ContainsString(one->Name(), name);
  };
  // An empty word sets no condition here. In the searches by name it fits nothing, which is why
  // "si" with two objects stops at "Sidings:".
  return (instance.empty() || std::ranges::any_of(group.Instances, isInstance)) &&
         (member.empty() || std::ranges::any_of(group.ExposedRepresentations, isMember));
}

}  // namespace

void AutoCompleter::InitCommands(std::vector<InputCommand> inputCommands) {
  // The choices go before the list does, because _prevInputCommand and _prevInputCommandIndex are
  // places in the old one.
  ChooseGroup({});
  _prevInputCommandIndex.reset();
  _inputCommands = std::move(inputCommands);
}

// Leaves _prevInputCommandIndex alone: Advance has just set it when this is called from a search,
// and clearing it would make every search start at the first group.
void AutoCompleter::ChooseGroup(std::optional<size_t> index) {
  _prevInputCommand = index;
  _prevInstanceIndex.reset();
  ChooseInstance({});
}
void AutoCompleter::ChooseInstance(engine::Ref<engine::Object> instance) {
  _prevInstance = std::move(instance);
  _prevCommandRepresentation = {};
  _prevCommandRepresentationIndex.reset();
}

void AutoCompleter::ClearCommands(std::string_view text) {
  const std::vector<std::string> parts = Split(text, ':');
  // Needs at least one part from Split, also for an empty text.
  if (parts[0].empty()) ChooseGroup({});
  if (parts.size() > 1 && parts[1].empty()) ChooseInstance({});
  if (parts.size() > 2 && parts[2].empty()) _prevCommandRepresentation = {};
  // Done whatever the text is, so the next search for a member starts at the first one.
  _prevCommandRepresentationIndex.reset();
}

bool AutoCompleter::HasPendingCommand(std::string_view text) const {
  if (!_prevInputCommand || !_prevInstance || !_prevCommandRepresentation) return false;
  // Arguments don't count: "Signals:North:Raise(45)" is compared as "Signals:North:Raise", so they
  // may be edited after the completion.
  return WithoutParameters(text) == PrevInputCommand()->GroupName + ":" + GetInstanceName(_prevInstance.Get()) + ":" +
                                        _prevCommandRepresentation->Name();
}

// This and the next two use the chosen member without a check, so HasPendingCommand has to be true
// first.
std::string AutoCompleter::WithoutSecret(const std::string& text) const {
  return _prevCommandRepresentation->IsSecret() ? WithoutParameters(text) : text;
}
ParentExposedRepresentation::Values AutoCompleter::GetCommandParameters() const {
  return _prevCommandRepresentation->Get(_prevInstance.Get());
}
void AutoCompleter::LaunchCommand(const ParentExposedRepresentation::Values& parameters) const {
  const auto command = _prevCommandRepresentation;  // the call may begin the list anew
  command->Set(_prevInstance.Get(), parameters);
}

// --- search ---

bool AutoCompleter::TryAutoComplete(std::string& text) {
  std::vector<std::string> parts = Split(text, ':');
  // Has to be worked out before the resize below, which makes three parts of any shorter text.
  // Only a name in its exact case with a colon behind it counts as whole; "si" doesn't, so it
  // moves on to the next group.
  const bool isGroupWhole = parts.size() > 1 && _prevInputCommand && parts[0] == PrevInputCommand()->GroupName;
  parts.resize(std::max<size_t>(parts.size(), 3));
  // Several classes may share a group: one that has all that was typed comes before others.
  const bool isThere = isGroupWhole && HasMember(*PrevInputCommand(), parts[1], parts[2]);
  const bool isFound = isThere || TryFindInputCommand(parts[0], parts[1], parts[2]);
  // When no group has everything that was typed, a whole group stays chosen, and otherwise the
  // first word alone decides.
  if (!isFound && !isGroupWhole && !TryFindInputCommand(parts[0], {}, {})) return false;
  const bool hasInstance = TryFindInstance(parts[1], !parts[2].empty());
  if (hasInstance) TryFindCommandRepresentation(parts[2]);
  text = PrevInputCommand()->GroupName + ":" + parts[1];
  // Without an instance the text ends as "Group:", with no part for a member.
  if (!parts[1].empty()) text += ":" + parts[2];
  return true;
}

bool AutoCompleter::TryFindInputCommand(std::string_view typed, std::string_view instance, std::string_view member) {
  return Advance(
      _inputCommands, _prevInputCommandIndex,
      [&](const InputCommand& one) { return ContainsString(one.GroupName, typed) && HasMember(one, instance, member); },
      [this](const InputCommand& one) { return &one == PrevInputCommand(); },
      [this](size_t place) { ChooseGroup(place); });
}

bool AutoCompleter::TryFindInstance(std::string& typed, bool isWhole) {
  const auto& instances = PrevInputCommand()->Instances;
  // An instance typed in full stays only when a member follows. Without one, the same name is a
  // request for the next object that fits.
  const bool stays = _prevInstance && (typed.empty() || (isWhole && typed == NameOf(_prevInstance)));
  // A sole object is taken whatever was typed for it: "Signals:South" becomes "Signals:North:"
  // when North is all the group has.
  if (!stays && instances.size() == 1) {
    if (!_prevInstance) ChooseInstance(instances[0]);
  } else if (!stays &&
             !Advance(
                 instances, _prevInstanceIndex, [&](const auto& one) { return ContainsString(NameOf(one), typed); },
                 [this](const auto& one) { return one.Get() == _prevInstance.Get(); },
                 [&](size_t place) { ChooseInstance(instances[place]); })) {
    return false;
  }
  typed = NameOf(_prevInstance);
  // False when the chosen object no longer lives; its name is then empty as well.
  return static_cast<bool>(_prevInstance);
}

void AutoCompleter::TryFindCommandRepresentation(std::string& typed) {
  const auto& members = PrevInputCommand()->ExposedRepresentations;
  const bool isFound = Advance(
      members, _prevCommandRepresentationIndex,
      [name = WithoutParameters(typed)](const auto& one) { return ContainsString(one->Name(), name); },
      [this](const auto& one) { return one == _prevCommandRepresentation; },
      [&](size_t place) { _prevCommandRepresentation = members[place]; });
  // The key brings the arguments with it, as in "Raise(0)". WithoutParameters takes them off again
  // when the completed text is searched for once more.
  if (isFound) typed = _prevCommandRepresentation->GetCommandKey(_prevInstance.Get());
}

}  // namespace vantor
