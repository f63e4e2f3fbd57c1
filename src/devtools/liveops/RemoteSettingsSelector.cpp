/*
 * Fills three dropdowns from the segmentation file and stores the developer's pick in
 * ForcedConfig, after which the game restarts. The main dropdown decides whether the second one
 * lists baselines or ab tests, and the third shows the groups of the chosen test. Control runs
 * downwards: a change in the main list refills the second, which refills or hides the third. The
 * choice itself isn't kept here; Submit reads it back from the dropdowns by index.
 */
#include "devtools/liveops/RemoteSettingsSelector.h"

#include "configuration/remote/ForcedConfig.h"
#include "configuration/remote/RemoteSettingsService.h"
#include "configuration/remote/SegmentationFile.h"
#include "devtools/liveops/RemoteSettingsCommands.h"
#include "engine/interface/Button.h"
#include "engine/interface/Dropdown.h"
#include "engine/interface/Label.h"
#include "engine/types/Describe.h"
#include "framework/scenes/ScenesCommands.h"

namespace vantor {

namespace {

constexpr engine::Color kRed{1, 0, 0, 1}, kYellow{1, 0.92156863f, 0.015686275f, 1};

template <class T>
const std::vector<T>& AllOf(const std::optional<std::vector<T>>& list) {
  // Static, because the caller gets a reference that has to outlive this call. An absent list thus
  // reads like an empty one.
  static const std::vector<T> kNone;
  return list ? *list : kNone;
}

template <class T, class Name>
std::vector<std::string> NamesOf(const std::vector<T>& all, const Name& name) {
  std::vector<std::string> names;
  for (const T& one : all) names.push_back(std::invoke(name, one));
  return names;
}

// None when there is nothing to choose from.
template <class T>
const T* Chosen(const engine::Dropdown& dropdown, const std::vector<T>& all) {
  // A negative value becomes a huge index through the cast, so the one comparison below rejects
  // both ends, and also index 0 of an empty list.
  const auto index = static_cast<size_t>(dropdown.Value());
  return index < all.size() ? &all[index] : nullptr;
}

}  // namespace

void RemoteSettingsSelector::Describe(engine::TypeBuilder& type) {
  type.Class<RemoteSettingsSelector>("Zelkor.RemoteSettingsNS.RemoteSettingsSelector")
      .Base<Component>()
      .Field("_tooltip", &RemoteSettingsSelector::_tooltip)
      .Option("Required")
      .Field("_MainSelectDropdown", &RemoteSettingsSelector::_MainSelectDropdown)
      .Option("Required")
      .Field("_settingsDropdown", &RemoteSettingsSelector::_settingsDropdown)
      .Option("Required")
      .Field("_abTestGroups", &RemoteSettingsSelector::_abTestGroups)
      .Option("Required")
      .Field("_stopForcing", &RemoteSettingsSelector::_stopForcing)
      .Option("Required")
      .Operation("Submit", &RemoteSettingsSelector::Submit)
      .Operation("StopForcing", &RemoteSettingsSelector::StopForcing)
      .Operation("Close", &RemoteSettingsSelector::Close);
}

const SegmentationFile& RemoteSettingsSelector::File() const {
  // Stands in while the service isn't there, so callers can read the lists without asking for it
  // first.
  static const SegmentationFile kNone;
  return _remoteSettings ? _remoteSettings->SegmentationFile() : kNone;
}

void RemoteSettingsSelector::OnWake() {
  ShowForced();
  if (!File().baselines && !File().abTests) {
    Say("This device has no segmentation file. Run the game with a server to get one.", kRed);
  }
  // The first fill is done by hand, as the listeners are added only afterwards. The argument
  // doesn't matter: both refresh methods read the dropdowns themselves.
  RefreshOptions(0);
  _MainSelectDropdown->onValueChanged.Add(this, &RemoteSettingsSelector::RefreshOptions);
  _settingsDropdown->onValueChanged.Add(this, &RemoteSettingsSelector::RefreshAbTestOptions);
}

void RemoteSettingsSelector::ShowForced() {
  const auto baseline = ForcedConfig::Baseline();
  const auto group = ForcedConfig::AbGroup();
  // Either kind of forcing can be stopped. If both were set, the text would name the baseline
  // only.
  _stopForcing->SetInteractable(baseline || group);
  Say(baseline ? "Currently forcing baseline " + *baseline + "."
      : group  ? "Currently forcing ab group " + group->abTestId + " / " + group->abGroupId + "."
               : "Currently not forcing anything.");
}

void RemoteSettingsSelector::Say(const std::string& text, engine::Color color) {
  _tooltip->SetText(text);
  _tooltip->SetColor(color);
}

// --- what there is to choose from ---

bool RemoteSettingsSelector::IsAboutBaselines() const { return _MainSelectDropdown->Value() == 0; }

void RemoteSettingsSelector::RefreshOptions(int) {
  const auto& baselines = AllOf(File().baselines);
  const auto& tests = AllOf(File().abTests);
  // The options keep the order of the file's lists. Chosen relies on that when it takes the
  // dropdown's value as an index into the same list.
  _settingsDropdown->SetOptions(IsAboutBaselines() ? NamesOf(baselines, &RemoteSettingsCommands::NameOf)
                                                   : NamesOf(tests, &AbTest::name));
  if (!IsAboutBaselines() && tests.empty()) Say("There are no Ab Tests in your game.", kYellow);
  _settingsDropdown->SetValue(0);
  // Called directly, so that the groups match the new list without depending on an event from the
  // line above.
  RefreshAbTestOptions(0);
}

void RemoteSettingsSelector::RefreshAbTestOptions(int) {
  const auto& tests = AllOf(File().abTests);
  const AbTest* test = IsAboutBaselines() ? nullptr : Chosen(*_settingsDropdown, tests);
  // Hides the whole object of the group list for baselines, and also when there is no test to
  // choose.
  _abTestGroups->Owner().SetActive(test != nullptr);
  if (test == nullptr) return;
  _abTestGroups->SetOptions(NamesOf(test->groups, &AbGroup::name));
  _abTestGroups->SetValue(0);
}

// --- the choice ---

void RemoteSettingsSelector::Submit() {
  if (IsAboutBaselines()) {
    const auto& baselines = AllOf(File().baselines);
    const Baseline* baseline = Chosen(*_settingsDropdown, baselines);
    // With nothing to choose, Submit changes nothing: the screen stays open and the game goes on.
    if (baseline == nullptr) return;
    ForcedConfig::ForceBaseline(baseline->baselineId);
  } else {
    const auto& tests = AllOf(File().abTests);
    const AbTest* test = Chosen(*_settingsDropdown, tests);
    // The test has to be found first, since its groups are what the third dropdown's index points
    // into.
    const AbGroup* group = test != nullptr ? Chosen(*_abTestGroups, test->groups) : nullptr;
    if (group == nullptr) return;
    ForcedConfig::ForceAbGroup(test->abTestId, group->groupId);
  }
  Restart();
}

void RemoteSettingsSelector::StopForcing() {
  ForcedConfig::ClearForced();
  Restart();
}

// Submit and StopForcing come here only once ForcedConfig has been changed, so the restart finds
// the new state.
void RemoteSettingsSelector::Restart() {
  Close();
  ScenesCommands::RestartGame();
}

void RemoteSettingsSelector::Close() { engine::Destroy(engine::Ref(&Owner())); }

}  // namespace vantor
