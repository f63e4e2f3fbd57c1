#pragma once

#include <map>

#include "devtools/inspector/ExposedRepresentation.h"

namespace engine {
class RectTransform;
}

namespace vantor {

class InGameEditorCell;

// The rows of an object in a group, or those of the static members there.
class CellGroupInstance : public engine::Shared {
 public:
  engine::Ref<InGameEditorCell> cell;
  engine::Ref<engine::Object> instance;
  bool isStatic = false;
  std::map<const ParentExposedRepresentation*, engine::Ref<InGameEditorCell>> representations;

  // A row for a member, under a parent. None, after a word to the log, for a command whose default arguments don't fit.
  static engine::Ref<InGameEditorCell> CreateGenericCellFor(
      const engine::Ptr<ParentExposedRepresentation>& representation, const engine::Ref<engine::Object>& instance,
      engine::RectTransform& parent, bool favorite);
  // "Game.Fight.Hit(float, text)"
  static std::string CreateMethodFullName(const ExposedMethodRepresentation& method);

 private:
  static engine::Ref<InGameEditorCell> CreateMethodCellFor(const ExposedMethodRepresentation& method,
                                                           engine::RectTransform& parent);
  static engine::Ref<InGameEditorCell> GetCellForType(const engine::ValueType& type, engine::RectTransform& parent);
};

class CellGroup : public engine::Shared {
 public:
  std::string name;
  engine::Ref<InGameEditorCell> cell;
  std::vector<engine::Ptr<CellGroupInstance>> groupInstances;

  // None stands for the static members.
  CellGroupInstance* GetInstanceCellFor(engine::Object* instance) const;
  CellGroupInstance& GetOrCreateInstanceCell(engine::Object* instance);
};

// The rows of the inspector: groups, in them objects, in those members.
class CellTree {
 public:
  std::vector<engine::Ptr<CellGroup>> groups;

  CellGroup* GetGroup(std::string_view name) const;
  CellGroup& GetOrCreateGroup(const std::string& name, engine::RectTransform& holder);
  // Those of static members aren't among them.
  std::vector<engine::Ptr<CellGroupInstance>> GetAllInstances() const;
  // In any group when the name is empty.
  CellGroupInstance* GetInstance(engine::Object* instance, std::string_view groupName) const;
  // Of a member; none when it isn't listed.
  engine::Ref<InGameEditorCell> GetRow(const ParentExposedRepresentation& representation,
                                       engine::Object* instance) const;
  void CreateGenericCellFor(const engine::Ptr<ParentExposedRepresentation>& representation,
                            const engine::Ref<engine::Object>& instance, engine::RectTransform& holder);
};

}  // namespace vantor
