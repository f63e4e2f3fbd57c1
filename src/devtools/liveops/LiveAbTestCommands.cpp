/*
 * Logs the player's A/B test picks and lets developers move to other groups through a panel.
 * SelectAbGroup instantiates the panel, whose OnWake makes an item for each pick and has it fill a
 * dropdown with the groups of its test. The panel's Submit lets each item force its group, then
 * closes the panel and restarts the game.
 */
#include "devtools/liveops/LiveAbTestCommands.h"

#include <algorithm>

#include "core/services/GetService.h"
#include "engine/base/LogConsole.h"
#include "engine/interface/Dropdown.h"
#include "engine/interface/Label.h"
#include "engine/types/Describe.h"
#include "framework/scenes/ScenesCommands.h"
#include "inventory/requirements/AbTestingService.h"

namespace vantor {

// --- LiveAbTestCommands ---

void LiveAbTestCommands::Describe(engine::TypeBuilder& type) {
  type.Class<LiveAbTestCommands>("Zelkor.Scheduler.LiveAbTestCommands")
      .Base<Component>()
      .Option("ExposeClass")
      .Field("_selector", &LiveAbTestCommands::_selector)
      .Option("Required")
      .Operation("LogConfigs", &LiveAbTestCommands::LogConfigs)
      .Option("ExposeMethod")
      .Operation("SelectAbGroup", &LiveAbTestCommands::SelectAbGroup)
      .Option("ExposeMethod")
      .Option("AutoCloseEditor");
}

void LiveAbTestCommands::LogConfigs() {
  const auto service = GetService<AbTestingService>();
  if (!service) return;
  std::string text = "Ab Tests config : \n";
  for (const AbTestingPick& pick : service->AbTestingPicks()) {
    text += "\"" + pick.abTestId + "\" : \"" + pick.abGroupId + "\"\n";
  }
  engine::LogInfo(text);
}

void LiveAbTestCommands::SelectAbGroup() {
  // The service is checked here because the panel's OnWake and its items use it without a check.
  if (GetService<AbTestingService>()) engine::SceneObject::Instantiate(*_selector);
}

// --- LiveAbTestSelectorItem ---

void LiveAbTestSelectorItem::Describe(engine::TypeBuilder& type) {
  type.Class<LiveAbTestSelectorItem>("Zelkor.Scheduler.LiveAbTestSelectorItem")
      .Base<Component>()
      .Field("_testId", &LiveAbTestSelectorItem::_testId)
      .Option("Required")
      .Field("_groups", &LiveAbTestSelectorItem::_groups)
      .Option("Required");
}

void LiveAbTestSelectorItem::Initialize(const AbTestingPick& pick) {
  std::vector<std::string> groups;
  for (const AbTestingAbTestDto& group : GetService<AbTestingService>()->Settings()) {
    if (group.abTestId == pick.abTestId) groups.push_back(group.abGroupId);
  }
  // Returning here leaves _abTestId empty, by which Submit knows that the item has nothing to
  // change.
  if (groups.empty()) {
    return engine::LogError("Couldn't find Ab Test with id " + pick.abTestId + " in the AbTestingService settings.");
  }
  _abTestId = pick.abTestId;
  _abGroupId = pick.abGroupId;
  _testId->SetText(_abTestId);
  const auto chosen = std::ranges::find(groups, _abGroupId);
  // With groups A and B and a pick of B this is 1. A picked group that the settings don't list
  // gives -1, which Submit takes for no choice.
  const int index = chosen != groups.end() ? static_cast<int>(chosen - groups.begin()) : -1;
  _groups->SetOptions(groups);
  _groups->SetValue(index);
}

void LiveAbTestSelectorItem::Submit() const {
  if (_abTestId.empty() || _groups->Value() < 0) return;
  const std::string& chosen = _groups->Options()[static_cast<size_t>(_groups->Value())].text;
  // Compared with the group that Initialize was given, so a dropdown left as it was forces
  // nothing.
  if (chosen != _abGroupId) GetService<AbTestingService>()->ForceAbGroupId(_abTestId, chosen);
}

// --- LiveAbTestSelector ---

void LiveAbTestSelector::Describe(engine::TypeBuilder& type) {
  type.Class<LiveAbTestSelector>("Zelkor.Scheduler.LiveAbTestSelector")
      .Base<Component>()
      .Field("_container", &LiveAbTestSelector::_container)
      .Option("Required")
      .Field("_itemTemplate", &LiveAbTestSelector::_itemTemplate)
      .Option("Required")
      .Operation("Close", &LiveAbTestSelector::Close)
      .Operation("Submit", &LiveAbTestSelector::Submit);
}

void LiveAbTestSelector::OnWake() {
  for (const AbTestingPick& pick : GetService<AbTestingService>()->AbTestingPicks()) {
    // The items are made under _container because Submit gathers them from its children.
    engine::SceneObject::Instantiate(*_itemTemplate, _container.Get())->Initialize(pick);
  }
}

void LiveAbTestSelector::Close() { engine::Destroy(engine::Ref(&Owner())); }

// The groups are forced before the restart, so that the new game begins with them.
void LiveAbTestSelector::Submit() {
  for (const auto& item : _container->Owner().GetAllInChildren<LiveAbTestSelectorItem>()) item->Submit();
  Close();
  ScenesCommands::RestartGame();
}

}  // namespace vantor
