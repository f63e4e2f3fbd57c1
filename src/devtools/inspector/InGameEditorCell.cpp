/*
 * Runs one row of the editor, which can be a group, an object, a member or a parameter of a
 * command. A Setup method fixes which: groups set _isGroup, members have a representation,
 * parameters have a non-empty parameterValue, and the other methods tell them apart by these. A
 * widget, where there is one, must come through AddWidget before the setup; it shows what Value
 * returns, and SetValue takes changes back to the object or the parameter. InvokeMethod collects
 * the values of the child rows as arguments, and favourites are kept in the local store and the
 * FavoriteView.
 */
#include "devtools/inspector/InGameEditorCell.h"

#include "core/objects/GameObjectExtensions.h"
#include "core/services/GetService.h"
#include "core/types/TypeReflection.h"
#include "core/values/ColorExtensions.h"
#include "devtools/inspector/InGameEditor.h"
#include "devtools/inspector/InGameEditorUI.h"
#include "devtools/inspector/TypeSerialization.h"
#include "engine/base/LogConsole.h"
#include "engine/interface/Button.h"
#include "engine/interface/Label.h"
#include "engine/types/Describe.h"
#include "framework/storage/DataCacheLocal.h"

namespace vantor {

void InGameEditorCellRefs::Describe(engine::TypeBuilder& type) {
  type.Class<InGameEditorCellRefs>()
      .Field("groupColor", &InGameEditorCellRefs::groupColor)
      .Field("instanceColor", &InGameEditorCellRefs::instanceColor)
      .Field("evenColor", &InGameEditorCellRefs::evenColor)
      .Field("oddColor", &InGameEditorCellRefs::oddColor)
      .Field("indentSize", &InGameEditorCellRefs::indentSize)
      .Field("cellSubContentHolder", &InGameEditorCellRefs::cellSubContentHolder)
      .Field("indentedContent", &InGameEditorCellRefs::indentedContent)
      .Field("text", &InGameEditorCellRefs::text)
      .Field("button", &InGameEditorCellRefs::button)
      .Field("bgRawImage", &InGameEditorCellRefs::bgRawImage)
      .Field("arrowImage", &InGameEditorCellRefs::arrowImage)
      .Field("favButton", &InGameEditorCellRefs::favButton)
      .Field("favSelectedImg", &InGameEditorCellRefs::favSelectedImg)
      .Field("favNotSelectedImg", &InGameEditorCellRefs::favNotSelectedImg)
      .Field("methodInvokeButton", &InGameEditorCellRefs::methodInvokeButton)
      .Field("serializationHolder", &InGameEditorCellRefs::serializationHolder)
      .Field("parameters", &InGameEditorCellRefs::parameters);
}

void InGameEditorCell::Describe(engine::TypeBuilder& type) {
  type.Class<InGameEditorCell>("Zelkor.InGame.Editor.InGameEditorCell")
      .Base<Component>()
      .Field("refs", &InGameEditorCell::refs);
}

void InGameEditorCell::OnWake() {
  // The buttons are wired before the kind of row is known, so the handlers themselves must cope
  // with rows they don't suit.
  refs.button->onClick.Add(this, &InGameEditorCell::ToggleChildrenVisibility);
  refs.favButton->onClick.Add(this, &InGameEditorCell::ToggleFavorite);
  refs.methodInvokeButton->onClick.Add(this, &InGameEditorCell::InvokeMethod);
}

void InGameEditorCell::OnEnable() {
  refs.bgRawImage->SetColor(RowColor());
  // Rows of groups, objects and parameters stop here, as does a member's row that is enabled
  // before its setup. Member rows refresh each time they come back into view.
  if (!representation) return;
  UpdateVisualValue();
  UpdateFavoriteUI();
}

void InGameEditorCell::OnDisable() {
  // Only member rows look for the canvas, and they take down its invocation popup when they go.
  const auto canvas = representation ? GetInParents<InGameEditorUI>() : engine::Ref<InGameEditorUI>();
  if (canvas) canvas->SetInvocationPopup(false);
}

engine::Color InGameEditorCell::RowColor() const {
  if (_isGroup) return refs.groupColor;
  // With neither a member nor a parameter this is a heading, and having an object or not decides
  // the colour.
  if (!representation && parameterValue.IsEmpty()) return instance ? refs.instanceColor : refs.groupColor;
  const auto& rows = Transform().Parent()->Children();
  // The place is counted among the siblings from 0, so the first row is even and the second odd.
  // The row must have its parent by now.
  const auto place = std::ranges::find(rows, &Transform()) - rows.begin();
  return place % 2 == 1 ? refs.oddColor : refs.evenColor;
}

// --- what the row is ---

void InGameEditorCell::Entitle(const std::string& name, const std::string& label) {
  Owner().SetName(name);
  refs.text->SetText(label);
}

void InGameEditorCell::SetupIndent(int indentLevel) {
  engine::RectTransform& content = *refs.indentedContent;
  // Only the left edge moves. With an indentSize of 20, the content of a member (level 2) begins
  // at 40 and that of a parameter (level 3) at 60.
  content.SetOffsetMin({refs.indentSize * static_cast<float>(indentLevel), content.OffsetMin().y});
}

void InGameEditorCell::SetupGroup(const std::string& groupName) {
  _isGroup = true;
  Entitle(groupName, groupName);
  refs.text->SetColor(GetUniqueColor(groupName, 0.6f, 1));
  SetupIndent(0);
  refs.bgRawImage->SetColor(RowColor());
}

void InGameEditorCell::SetupInstance(const std::string& groupName, engine::Object* object) {
  instance = engine::Ref(object);
  const std::string name = GetInstanceName(object);
  Entitle(name, name);
  // The colour comes from the group's name and not the object's, so the objects look like the
  // group they belong to.
  refs.text->SetColor(GetUniqueColor(groupName, 0.6f, 1));
  SetupIndent(1);
  refs.bgRawImage->SetColor(RowColor());
  // Objects start folded, so their members come into view when the row is opened.
  SetChildrenVisibility(false);
}

void InGameEditorCell::SetupMember(engine::Ptr<ParentExposedRepresentation> member, engine::Ref<engine::Object> object,
                                   bool favorite) {
  representation = std::move(member);
  instance = std::move(object);
  isInFavoriteView = favorite;
  const std::string& name = representation->Name();
  // Favourites stand away from their object's heading, so the label names it: "[Urn] steam", or
  // "[Static] Forget()" for a static command.
  const std::string where = favorite ? "[" + (instance ? instance->Name() : "Static") + "] " : "";
  const bool isValue = representation->editableExposeAttribute() != nullptr;
  Entitle(name, where + name + (isValue ? "" : "()"));
  SetupIndent(2);
  if (typeSerialization) {
    // Whether it is read-only is told before the widget's own setup, and updates start once both
    // are done.
    typeSerialization->SetReadOnly(Attribute().ReadOnly);
    typeSerialization->Setup();
    typeSerialization->StartUpdates();
  }
  // Called by hand, because an earlier enabling found no representation and returned before
  // showing a value.
  OnEnable();
  // A remembered or forced favourite gets its second row here. Rows that are favourites themselves
  // are left out, or each would ask for another.
  if (!favorite && IsFavorite()) SetFavorite();
}

void InGameEditorCell::SetupParameter(const std::string& name, std::string method, engine::Value value) {
  parentMethodName = std::move(method);
  // Must not be empty: a filled parameterValue is what marks the row as a parameter, and ValueType
  // reads the type from it.
  parameterValue = std::move(value);
  Entitle(name, name);
  SetupIndent(3);
  // A parameter has no representation to build a favourite key from, so the button goes.
  refs.favButton->Owner().SetActive(false);
  typeSerialization->Setup();
  refs.bgRawImage->SetColor(RowColor());
  UpdateVisualValue();
}

void InGameEditorCell::AddWidget(const TypeSerialization& original) {
  typeSerialization = engine::SceneObject::Instantiate(original, refs.serializationHolder.Get());
  // The widget learns its row at once, before any Setup runs on it.
  typeSerialization->Bind(*this);
}

// --- its value ---

engine::Value InGameEditorCell::Value() const {
  // A parameter holds its value itself; a member's is read from the object afresh at each call.
  if (!parameterValue.IsEmpty()) return parameterValue;
  if (!HasTarget()) return {};
  try {
    // Fields and properties give a list of exactly one value, so the first is the whole of it.
    return representation->Get(instance.Get()).front();
  } catch (const engine::Error& error) {  // as before its service has started; the other rows come all the same
    engine::LogException(error);
    return {};
  }
}

const engine::ValueType& InGameEditorCell::ValueType() const {
  const auto* member = dynamic_cast<const ExposedValueRepresentation*>(representation.Get());
  // Needs a member with a value or a filled parameter; a row that is neither has no type to give.
  return member != nullptr ? member->ValueType() : *parameterValue.Type();
}

void InGameEditorCell::SetValue(engine::Value value) {
  if (!parameterValue.IsEmpty()) {
    parameterValue = value;
    // Saved under the names of the command and of the row, which SetupParameter made the
    // parameter's name.
    InGameEditorUI::SaveMethodParameters({parentMethodName, Owner().Name(), std::move(value)});
    return;
  }
  const auto* member = dynamic_cast<const ExposedValueRepresentation*>(representation.Get());
  // A property without a setter is passed over quietly, where its Set would throw.
  if (HasTarget() && member->CanWrite()) member->Set(instance.Get(), {std::move(value)});
}

const ParentEditableExposeAttribute& InGameEditorCell::Attribute() const {
  // One shared set of defaults serves the rows without their own, such as parameters, so the
  // returned reference stays valid.
  static const ParentEditableExposeAttribute kDefaults;
  const auto* own = representation ? representation->editableExposeAttribute() : nullptr;
  return own != nullptr ? *own : kDefaults;
}

void InGameEditorCell::UpdateVisualValue() {
  // Without a widget the value isn't read at all, which spares commands and headings the work.
  const engine::Value value = typeSerialization ? Value() : engine::Value();
  if (!value.IsEmpty()) typeSerialization->Display(value);
}

// --- what is below ---

void InGameEditorCell::SetChildrenVisibility(bool visible) {
  SubContentHolder().Owner().SetActive(visible);
  // The arrow is turned by -90 degrees while the rows below are seen and stands at 0 when they are
  // folded.
  refs.arrowImage->SetLocalRotation(engine::Quaternion::FromEuler({0, 0, visible ? -90.f : 0.f}));
}
void InGameEditorCell::ToggleChildrenVisibility() { SetChildrenVisibility(!SubContentHolder().Owner().IsActiveSelf()); }
void InGameEditorCell::HideArrow() { refs.arrowImage->Owner().SetActive(false); }

// --- favourites ---

std::string InGameEditorCell::GetFavoriteCacheKey() const {
  // The key is what the store remembers, so changing its form loses the marks already made. A
  // static field gives "favorite-Depot.Boiler.built_static". Components are told apart by their
  // path and class, so two with the same path and class share a mark.
  std::string place;
  if (representation->isStatic) {
    place = "static";
  } else if (const auto component = engine::As<engine::Component>(instance)) {
    place = GetHierarchyName(component->Owner()) + "." + GetSimpleName(component->Type());
  } else if (const auto asset = engine::As<engine::DataAsset>(instance)) {
    place = GetSimpleName(asset->Type()) + "." + asset->Name() + "." + asset->Id();
  }
  return representation->GetFavoriteKey() + "_" + place;
}

bool InGameEditorCell::IsFavorite() const {
  // Comes before the services are asked, so a forced favourite counts even while they are still
  // starting.
  if (representation->exposeAttribute().ForceFavorite) return true;
  if (!ServicesManager::Instance().IsInitialized()) return false;
  const auto store = TryGetService<DataCacheLocal>();
  return store && store->GetBool(GetFavoriteCacheKey());
}

engine::Ref<DataCacheLocal> InGameEditorCell::StoreOfFavorites(const char* purpose) {
  if (ServicesManager::Instance().IsInitialized()) return TryGetService<DataCacheLocal>();
  engine::LogInfo(std::string("ServicesManager not initialized yet, can't ") + purpose + " favorites");
  return {};
}

void InGameEditorCell::SetFavorite() {
  const auto store = StoreOfFavorites("set");
  if (!store) return;
  // Stored first, then listed, and the icon last, because UpdateFavoriteUI reads the store again.
  // For a favourite restored by SetupMember this writes the same mark once more.
  store->SetBool(GetFavoriteCacheKey(), true);
  InGameEditor::Instance()->EditorCanvas()->Favorites().AddFavorite(representation, instance);
  UpdateFavoriteUI();
}

void InGameEditorCell::UnsetFavorite() {
  const auto store = StoreOfFavorites("unset");
  if (!store) return;
  store->SetBool(GetFavoriteCacheKey(), false);
  const engine::Ptr<InGameEditorCell> pin(this);  // it may be the one that goes
  InGameEditorUI& canvas = *InGameEditor::Instance()->EditorCanvas();
  // A forced favourite keeps its row although the stored mark is cleared.
  if (!representation->exposeAttribute().ForceFavorite) {
    canvas.Favorites().RemoveFavorite(*representation, instance.Get());
  }
  // The click may have come from the second row in the favourites, so the icon to refresh is the
  // one in the tree.
  if (const auto row = canvas.Tree().GetRow(*representation, instance.Get())) row->UpdateFavoriteUI();
}

void InGameEditorCell::ToggleFavorite() { IsFavorite() ? UnsetFavorite() : SetFavorite(); }

void InGameEditorCell::UpdateFavoriteUI() {
  const bool isFavorite = IsFavorite();
  refs.favSelectedImg->SetActive(isFavorite);
  refs.favNotSelectedImg->SetActive(!isFavorite);
}

// --- commands ---

void InGameEditorCell::InvokeMethod() {
  if (!HasTarget()) return;
  const auto command = representation;  // the call may end this row
  ParentExposedRepresentation::Values arguments;
  // The order of the child rows is the order of the arguments, so it must match that of the
  // command's parameters.
  for (const auto& child : childrenCells) arguments.push_back(child->Value());
  command->Set(instance.Get(), arguments);
  InGameEditor& editor = *InGameEditor::Instance();
  // Either the setting or the command's own mark closes the editor. Otherwise it stays open, and
  // the popup confirms that the call was made.
  const bool closes = editor.closeAfterInvokingMethod || command->exposeAttribute().AutoCloseEditor;
  closes ? editor.Hide() : editor.InvokeMethodPopup();
}

}  // namespace vantor
