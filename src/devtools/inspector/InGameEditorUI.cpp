/*
 * Builds and shows the editor's canvas: a tree of rows for the exposed members of living objects,
 * next to a log view, an invocation popup and an open button. CreateUI destroys the old rows, has
 * CreateClassesCells fill a new tree, then folds it and refreshes the favourites. Classes and
 * members stay cached in the component once found, so a rebuild mainly asks anew for instances.
 * Clicks wired here go to InGameEditor. Parameter values sit in a store of the program, apart from
 * the component.
 */
#include "devtools/inspector/InGameEditorUI.h"

#include "core/objects/GameObjectExtensions.h"
#include "devtools/inspector/InGameEditor.h"
#include "devtools/inspector/InGameEditorCell.h"
#include "engine/base/Waits.h"
#include "engine/interface/Button.h"
#include "engine/interface/CanvasGroup.h"
#include "engine/types/Describe.h"

namespace vantor {

namespace {

constexpr double kInvocationShownFor = 2;  // seconds of real time

// Lives as long as the program.
struct RememberedParameters {
  // Find returns a pointer into this vector, so it holds only until the next push_back.
  std::vector<ExposedParameterRepresentation> all;
  // The value's type is part of the key: a parameter that keeps its names but changes its type
  // finds nothing, so a caller never gets a value of the wrong type.
  ExposedParameterRepresentation* Find(std::string_view method, std::string_view parameter,
                                       const engine::ValueType* type) {
    const auto found = std::ranges::find_if(all, [&](const ExposedParameterRepresentation& one) {
      return one.methodName == method && one.parameterName == parameter && one.parameterValue.Type() == type;
    });
    return found != all.end() ? &*found : nullptr;
  }
};
RememberedParameters& Remembered() { return engine::App::Current().Static<RememberedParameters>(); }

}  // namespace

// A routine that is stopped during the wait never reaches the last step, so whoever stops it has
// to hide the object or show it anew.
engine::Task<> ShowForAMoment(engine::Ref<engine::SceneObject> object, double seconds) {
  SetActiveIfNeeded(object, true);
  co_await engine::RealSeconds(seconds);
  SetActiveIfNeeded(object, false);
}

void OpenButtonRefs::Describe(engine::TypeBuilder& type) {
  type.Class<OpenButtonRefs>()
      .Field("openButtonRectTransform", &OpenButtonRefs::openButtonRectTransform)
      .Field("openButtonCanvasGroup", &OpenButtonRefs::openButtonCanvasGroup)
      .Field("squareSprite", &OpenButtonRefs::squareSprite)
      .Field("rectSprite", &OpenButtonRefs::rectSprite);
}

void InGameEditorUI::Describe(engine::TypeBuilder& type) {
  type.Class<InGameEditorUI>("Zelkor.InGame.Editor.InGameEditorUI")
      .Base<Component>()
      .Field("mainView", &InGameEditorUI::mainView)
      .Field("background", &InGameEditorUI::background)
      .Field("invokeMethodPopup", &InGameEditorUI::invokeMethodPopup)
      .Field("cellsHolder", &InGameEditorUI::cellsHolder)
      .Field("editor", &InGameEditorUI::editor)
      .Field("editorFooter", &InGameEditorUI::editorFooter)
      .Field("logContainer", &InGameEditorUI::logContainer)
      .Field("consoleElements", &InGameEditorUI::consoleElements)
      .Field("consoleFooter", &InGameEditorUI::consoleFooter)
      .Field("openTab", &InGameEditorUI::openTab)
      .Field("closeButton", &InGameEditorUI::closeButton)
      .Field("parametersButton", &InGameEditorUI::parametersButton)
      .Field("parametersImage", &InGameEditorUI::parametersImage)
      .Field("logsButton", &InGameEditorUI::logsButton)
      .Field("logsImage", &InGameEditorUI::logsImage)
      .Field("openButtonRefs", &InGameEditorUI::openButtonRefs)
      .Field("_favorites", &InGameEditorUI::_favorites)
      .Option("Required")
      .Operation("ToggleAllGroupsVisibility", &InGameEditorUI::ToggleAllGroupsVisibility)
      .Operation("ToggleAllInstancesVisibility", &InGameEditorUI::ToggleAllInstancesVisibility);
}

// Both view buttons can share Switch because ShowView leaves only the button of the hidden view
// interactable.
void InGameEditorUI::OnWake() {
  InGameEditor* instance = InGameEditor::Instance().Get();
  for (const auto& button : {openTab, openButtonRefs.openButtonRectTransform->Get<engine::Button>()}) {
    button->onClick.Add(instance, &InGameEditor::Show);
  }
  closeButton->onClick.Add(instance, &InGameEditor::Hide);
  for (const auto& button : {parametersButton, logsButton}) button->onClick.Add(instance, &InGameEditor::Switch);
}

// --- what is seen ---

void InGameEditorUI::SetShown(bool shown) {
  mainView->SetActive(shown);
  background->SetActive(shown);
  openTab->Owner().SetActive(!shown);
  // Takes the popup down at once instead of leaving that to the routine of ConfirmInvocation.
  if (!shown) SetInvocationPopup(false);
}
bool InGameEditorUI::IsShown() const { return mainView->IsActiveSelf(); }

// Each view's parts are switched together, and the button of the view on display is disabled, so
// it can't be clicked to switch away from itself.
void InGameEditorUI::ShowView(bool log) {
  for (const auto& part : {editor, editorFooter, parametersImage}) part->SetActive(!log);
  for (const auto& part : {logContainer, consoleElements, consoleFooter, logsImage}) part->SetActive(log);
  parametersButton->SetInteractable(log);
  logsButton->SetInteractable(!log);
}

// Leaves a routine begun by ConfirmInvocation running; that one still hides the popup when its
// time is up.
void InGameEditorUI::SetInvocationPopup(bool active) { SetActiveIfNeeded(invokeMethodPopup, active); }

void InGameEditorUI::ConfirmInvocation() {
  // Without this, a second command within two seconds would have its popup hidden early by the
  // first one's routine.
  StopRoutine(_invocation);
  _invocation = StartRoutine(ShowForAMoment, invokeMethodPopup, kInvocationShownFor);
}

void InGameEditorUI::SetupButton(const OpenEditorButtonVariables& variables) {
  const auto& button = openButtonRefs.openButtonRectTransform;
  if (!button) return;
  button->Owner().SetActive(variables.enabled);
  if (!variables.enabled) return;
  // Invisible differs from disabled: the object stays active and only its alpha drops to 0.
  openButtonRefs.openButtonCanvasGroup->SetAlpha(variables.isInvisible ? 0 : 1);

  // Places count from left to right in rows of three, the top row first. Place 1 gives 1 % 3 = 1,
  // so the corner is (0.5, 1), top centre, with the wide shape; place 2 gives (1, 1), top right,
  // with the square one. A number outside the enum leaves the layout as it was.
  const int place = static_cast<int>(variables.position);
  if (place < 0 || place > static_cast<int>(EditorButtonPosition::BottomRight)) return;
  const bool isCentre = place % 3 == 1;
  const engine::Vector2 corner{static_cast<float>(place % 3) / 2, place < 3 ? 1.f : 0.f};
  // With pivot and both anchors on the same point, the zero position below puts the button flush
  // against that corner or edge.
  button->SetPivot(corner);
  button->SetAnchors(corner, corner);
  button->SetSizeDelta(isCentre ? engine::Vector2{600, 162} : engine::Vector2{200, 200});
  button->SetAnchoredPosition({});
  openButtonRefs.rectSprite->SetActive(isCentre);
  openButtonRefs.squareSprite->SetActive(!isCentre);
}

// --- rows ---

const std::vector<const engine::TypeInfo*>& InGameEditorUI::GetExposedTypes() {
  // Empty also means "not looked yet", so a search that found nothing is repeated at the next
  // call.
  if (classes.empty()) classes = FindExposedClasses();
  return classes;
}

// A map keeps its entries in place when others are added, so the returned reference stays good
// while further types are looked up.
const ExposedMembers& InGameEditorUI::GetExposedMembers(const engine::TypeInfo& type) {
  const auto [known, isNew] = _members.try_emplace(&type);
  if (isNew) {
    for (const auto find : {FindExposedFields, FindExposedProperties, FindExposedMethods}) {
      std::ranges::move(find(type), std::back_inserter(known->second));
    }
  }
  return known->second;
}

// The order matters: old rows go before new ones share their holder, and listeners of OnCreated
// run before the rows are folded. The favourites are emptied first and updated last, when the new
// tree is complete.
void InGameEditorUI::CreateUI() {
  for (const auto& row : GetChildren(cellsHolder->Owner())) engine::DestroyNow(row);
  _favorites->Clear();
  CreateClassesCells();
  OnCreated.Raise();
  SetAllGroupsVisibility(false);
  SetAllInstancesVisibility(false);
  _favorites->UpdateFavoriteView();
}

// A static member gets one row without an instance, any other one row for each object. With one
// static and two other members on three living objects, CreateGenericCellFor is called 1 + 2 * 3 =
// 7 times.
void InGameEditorUI::CreateClassesCells() {
  tree = {};
  for (const engine::TypeInfo* type : GetExposedTypes()) {
    const auto instances = GetInstancesOfType(*type);
    // This skips the static members of the class as well.
    if (instances.empty()) continue;
    for (const auto& member : GetExposedMembers(*type)) {
      if (member->isStatic) {
        tree.CreateGenericCellFor(member, {}, *cellsHolder);
      } else {
        for (const auto& instance : instances) tree.CreateGenericCellFor(member, instance, *cellsHolder);
      }
    }
  }
  // The placeholder is a group with nothing below it, so there is nothing for an arrow to unfold.
  if (tree.groups.empty()) tree.GetOrCreateGroup("NOTHING TO DISPLAY", *cellsHolder).cell->HideArrow();
}

void InGameEditorUI::SetAllGroupsVisibility(bool visible) {
  for (const auto& group : tree.groups) group->cell->SetChildrenVisibility(visible);
}
// No common state is passed on: each group's cell toggles by itself, unlike in
// SetAllGroupsVisibility.
void InGameEditorUI::ToggleAllGroupsVisibility() {
  for (const auto& group : tree.groups) group->cell->ToggleChildrenVisibility();
}
void InGameEditorUI::SetAllInstancesVisibility(bool visible) {
  for (const auto& instance : tree.GetAllInstances()) instance->cell->SetChildrenVisibility(visible);
}
void InGameEditorUI::ToggleAllInstancesVisibility() {
  for (const auto& instance : tree.GetAllInstances()) instance->cell->ToggleChildrenVisibility();
}

// --- remembered parameters ---

engine::Value InGameEditorUI::GetPreviousValue(const std::string& method, const engine::ParameterInfo& parameter) {
  const auto* remembered = Remembered().Find(method, parameter.name, parameter.type);
  return remembered != nullptr ? remembered->parameterValue : engine::Value();
}

// Keeps one entry for a method, parameter and value type. Saving 5 and then 7 as the same int
// parameter leaves one entry with 7; a float under the same names gets an entry of its own.
void InGameEditorUI::SaveMethodParameters(ExposedParameterRepresentation parameter) {
  auto* remembered = Remembered().Find(parameter.methodName, parameter.parameterName, parameter.parameterValue.Type());
  if (remembered != nullptr) {
    remembered->parameterValue = std::move(parameter.parameterValue);
  } else {
    Remembered().all.push_back(std::move(parameter));
  }
}

}  // namespace vantor
