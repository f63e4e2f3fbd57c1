#pragma once

#include <map>

#include "engine/scene/SceneObject.h"
#include "engine/types/Json.h"
#include "engine/types/Type.h"

namespace engine {

// Reads object trees. An object is
//
//   {
//     "name": "Title", "id": "title", "active": true, "tag": "", "layer": "UI",
//     "rect": {"anchorMin": [0, 1], ...}        // makes it an interface element; others may have "transform": {...}
//     "components": [{"type": "Game.Lamp", "brightness": 2, "partner": "#title"}],
//     "children": [objects...]
//   }
//
// or a copy of another template, changed:
//
//   {"template": "ui/Button", "name": "Ok", "components": [...], "parts": {"Panel/Label": {"components": [...]}}}
//
// There a component that the copy already has is changed, field by field, and others are added; `parts` does the same
// for objects inside the copy, by their path of names.
//
// A reference to something in the same tree is "#id", "#id/Path/Of/Names" for an object below it, and "#id:Game.Lamp"
// for a component when the field's class alone doesn't say which. "#" alone is the root. All other references are
// assets, see Content.h; of a template they give its root or the root's component.
class TemplateReader {
 public:
  // `file` is for messages.
  explicit TemplateReader(std::string file) : _file(std::move(file)) {}

  // The tree, asleep.
  SceneObject* Read(const JsonValue& object);
  // Several trees that may refer to each other.
  std::vector<SceneObject*> ReadAll(const JsonValue& objects);

  // What a reference of that class means by an object: itself or its component; none when it has none.
  static Shared* FindIn(SceneObject& object, const TypeInfo& wanted);

 private:
  class Context;
  struct Pending {
    Component* component;
    JsonValue fields;
  };
  void ReadTrees(const std::function<void()>& build);
  void Build(const JsonValue& node, SceneObject* parent);
  void Change(SceneObject& object, const JsonValue& node);
  void AddComponents(SceneObject& object, const JsonValue& list);
  void ReadPending();
  void Problem(const JsonValue& at, const std::string& message) const;
  SceneObject* FindObject(std::string_view reference) const;

  std::string _file;
  std::vector<SceneObject*> _roots;
  std::map<std::string, SceneObject*, std::less<>> _ids;
  std::vector<Pending> _pending;
};

}  // namespace engine
