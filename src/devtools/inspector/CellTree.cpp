/*
 * Builds the inspector's rows from the editor's prefabs and finds them again. CreateGenericCellFor
 * of the tree gets or makes the group, then the entry of the object in it, and last the member's
 * row, which it files under the address of the representation. Lookups take the same path without
 * making anything. A null object stands for the static members throughout, and a row can be
 * missing where a command's default arguments were refused.
 */
#include "devtools/inspector/CellTree.h"

#include <algorithm>

#include "core/types/IntrospectionExtensions.h"
#include "core/values/StringExtensions.h"
#include "devtools/inspector/InGameEditor.h"
#include "devtools/inspector/InGameEditorCell.h"
#include "devtools/inspector/InGameEditorUI.h"
#include "devtools/inspector/TypeSerialization.h"
#include "engine/base/LogConsole.h"

namespace vantor {

namespace {

const PrefabsRefs& Templates() { return InGameEditor::Instance()->prefabsRefs; }

// Enums are decided first, so they share one widget whatever their names are. Other types are
// looked up by name, and those without an entry get the widget for unknown types.
const TypeSerialization& WidgetFor(const engine::ValueType& type) {
  const PrefabsRefs& templates = Templates();
  if (type.Enum() != nullptr) return *templates.enumSerialization;
  const auto own = templates.typeSerializationsPrefabs.find(type.Name());
  return own != templates.typeSerializationsPrefabs.end() ? *own->second : *templates.unknownTypeSerialization;
}

// What the last call had, what the command's description tells, or the default.
engine::Value FirstArgument(const ExposedMethodRepresentation& method, size_t index) {
  const engine::ParameterInfo& parameter = method.method.parameters[index];
  // The key must be the name that CreateMethodCellFor gives to SetupParameter, or earlier values
  // wouldn't be found.
  engine::Value previous = InGameEditorUI::GetPreviousValue(CellGroupInstance::CreateMethodFullName(method), parameter);
  if (!previous.IsEmpty()) return previous;
  // The index isn't checked against the arguments here: CreateMethodCellFor has already compared
  // their number with that of the parameters.
  const auto& arguments = method.exposeAttribute().Args;
  return arguments ? ValueFrom(*parameter.type, (*arguments)[index])
                   : engine::Value(*parameter.type, parameter.type->New());
}

}  // namespace

// --- CellGroupInstance ---

std::string CellGroupInstance::CreateMethodFullName(const ExposedMethodRepresentation& method) {
  // The parameter types are part of the name, so overloads such as Hit(float) and Hit(float, text)
  // keep their previous values apart.
  std::vector<std::string> types;
  for (const engine::ParameterInfo& parameter : method.method.parameters) types.push_back(parameter.type->Name());
  return method.type.FullName() + "." + method.Name() + "(" + Joined(types, ", ") + ")";
}

engine::Ref<InGameEditorCell> CellGroupInstance::GetCellForType(const engine::ValueType& type,
                                                                engine::RectTransform& parent) {
  const auto cell = engine::SceneObject::Instantiate(*Templates().genericCellPrefab, &parent);
  cell->AddWidget(WidgetFor(type));
  return cell;
}

engine::Ref<InGameEditorCell> CellGroupInstance::CreateMethodCellFor(const ExposedMethodRepresentation& method,
                                                                     engine::RectTransform& parent) {
  const auto& parameters = method.method.parameters;
  // Commands without parameters leave before the arguments are looked at, so any that are given
  // for them don't matter.
  if (parameters.empty()) return engine::SceneObject::Instantiate(*Templates().methodCellPrefab, &parent);
  const auto& arguments = method.exposeAttribute().Args;
  // Compared before anything is instantiated, so a refused command leaves no half-built cell under
  // the parent. One argument for two parameters ends here, and so do three.
  if (arguments && arguments->size() != parameters.size()) {
    engine::LogWarning("Method '" + method.Name() + "' has not enough args in [ExposeMethod(Args)]");
    return {};
  }
  const auto cell = engine::SceneObject::Instantiate(*Templates().methodParametersCellPrefab, &parent);
  for (size_t i = 0; i < parameters.size(); ++i) {
    const auto row = GetCellForType(*parameters[i].type, cell->ParametersHolder());
    row->SetupParameter(parameters[i].name, CreateMethodFullName(method), FirstArgument(method, i));
    // Rows are added in the order of the parameters, so the child at i belongs to parameter i.
    cell->childrenCells.push_back(row);
  }
  return cell;
}

engine::Ref<InGameEditorCell> CellGroupInstance::CreateGenericCellFor(
    const engine::Ptr<ParentExposedRepresentation>& representation, const engine::Ref<engine::Object>& instance,
    engine::RectTransform& parent, bool favorite) {
  // A representation has to be a value or a method. Whatever isn't a value is dereferenced as a
  // method below, so another kind would need a case of its own here.
  const auto* value = dynamic_cast<const ExposedValueRepresentation*>(representation.Get());
  const auto* method = dynamic_cast<const ExposedMethodRepresentation*>(representation.Get());
  const auto cell =
      value != nullptr ? GetCellForType(value->ValueType(), parent) : CreateMethodCellFor(*method, parent);
  // There is no cell when the command's arguments were refused, and the caller then gets the empty
  // reference.
  if (cell) cell->SetupMember(representation, instance, favorite);
  return cell;
}

// --- CellGroup ---

CellGroupInstance* CellGroup::GetInstanceCellFor(engine::Object* instance) const {
  // Static entries are known by their flag and not by an empty instance, so an entry that has lost
  // its object isn't taken for them.
  const auto found = std::ranges::find_if(groupInstances, [&](const auto& one) {
    return instance != nullptr ? one->instance.Get() == instance : one->isStatic;
  });
  return found != groupInstances.end() ? found->Get() : nullptr;
}

// The entries are held by pointer, so the reference returned stays good when the vector grows, as
// long as the entry is in it.
CellGroupInstance& CellGroup::GetOrCreateInstanceCell(engine::Object* instance) {
  if (CellGroupInstance* known = GetInstanceCellFor(instance)) return *known;
  const auto added = engine::New<CellGroupInstance>();
  added->cell = engine::SceneObject::Instantiate(*Templates().instanceCellPrefab, &cell->SubContentHolder());
  added->cell->SetupInstance(name, instance);
  added->instance = engine::Ref(instance);
  added->isStatic = instance == nullptr;
  groupInstances.push_back(added);
  return *added;
}

// --- CellTree ---

CellGroup* CellTree::GetGroup(std::string_view name) const {
  const auto found = std::ranges::find_if(groups, [&](const auto& group) { return group->name == name; });
  return found != groups.end() ? found->Get() : nullptr;
}

// The holder counts only when the group is new; a known group stays under the one it was made
// with.
CellGroup& CellTree::GetOrCreateGroup(const std::string& name, engine::RectTransform& holder) {
  if (CellGroup* known = GetGroup(name)) return *known;
  const auto added = engine::New<CellGroup>();
  added->name = name;
  added->cell = engine::SceneObject::Instantiate(*Templates().groupCellPrefab, &holder);
  added->cell->SetupGroup(name);
  groups.push_back(added);
  return *added;
}

// Gives a list of its own, in the order of the groups. An object with members in two groups is in
// it twice, once for each entry.
std::vector<engine::Ptr<CellGroupInstance>> CellTree::GetAllInstances() const {
  std::vector<engine::Ptr<CellGroupInstance>> all;
  for (const auto& group : groups) {
    std::ranges::copy_if(group->groupInstances, std::back_inserter(all),
                         [](const auto& instance) { return !instance->isStatic; });
  }
  return all;
}

// Without a group's name the first group that has the object wins, so the result then depends on
// the order in which groups were made.
CellGroupInstance* CellTree::GetInstance(engine::Object* instance, std::string_view groupName) const {
  for (const auto& group : groups) {
    if (!groupName.empty() && group->name != groupName) continue;
    if (CellGroupInstance* found = group->GetInstanceCellFor(instance)) return found;
  }
  return nullptr;
}

engine::Ref<InGameEditorCell> CellTree::GetRow(const ParentExposedRepresentation& representation,
                                               engine::Object* instance) const {
  const CellGroupInstance* entry = GetInstance(instance, representation.GroupName());
  if (entry == nullptr) return {};
  const auto row = entry->representations.find(&representation);
  // Even a member that is found may have an empty row, because refused commands are filed too.
  return row != entry->representations.end() ? row->second : engine::Ref<InGameEditorCell>();
}

// The group and the object's entry are made before the member's cell, so they're there even if the
// command is refused. The holder is for the group alone; the member goes below its object's cell.
void CellTree::CreateGenericCellFor(const engine::Ptr<ParentExposedRepresentation>& representation,
                                    const engine::Ref<engine::Object>& instance, engine::RectTransform& holder) {
  CellGroup& group = GetOrCreateGroup(representation->GroupName(), holder);
  CellGroupInstance& entry = group.GetOrCreateInstanceCell(instance.Get());
  entry.representations[representation.Get()] =
      CellGroupInstance::CreateGenericCellFor(representation, instance, entry.cell->SubContentHolder(), false);
}

}  // namespace vantor
