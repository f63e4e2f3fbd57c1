/*
 * Builds sleeping object trees from JSON in two passes. Build makes or copies the objects, Change
 * and AddComponents set names, ids and components and queue the fields in _pending; when all trees
 * stand, ReadPending reads the queue, and Context resolves the references in it. Wrong data is
 * told with its file and line and reading goes on, while an exception destroys the roots made so
 * far. _roots and _ids are kept after a call and Read returns the first root, so one reader is
 * meant for one call.
 */
#include "engine/content/TemplateReader.h"

#include <algorithm>

#include "engine/content/Content.h"
#include "engine/scene/Scene.h"
#include "engine/types/ValueTypes.h"

namespace engine {

class TemplateReader::Context : public ReadContext {
 public:
  explicit Context(const TemplateReader& reader) : _reader(reader) {}
  bool IsStrict() const override { return true; }
  void Problem(const JsonValue& at, const std::string& message) override { _reader.Problem(at, message); }

  Ptr<Shared> Resolve(const JsonValue& reference, const TypeInfo& wanted) override {
    const auto text = reference.Text();
    if (text && text->starts_with('#')) return Local(reference, *text, wanted);
    return Content::Current().FindReferred(reference, wanted, _reader._file);
  }

 private:
  // Splits the reference at the colon: "#lamp/Bulb:Game.Lamp" looks for the object "lamp/Bulb" and
  // in it for a Game.Lamp. Without a colon the field's own class is looked for.
  Shared* Local(const JsonValue& reference, std::string_view text, const TypeInfo& wanted) {
    const size_t colon = text.find(':');
    SceneObject* object = _reader.FindObject(text.substr(1, colon == std::string_view::npos ? colon : colon - 1));
    if (object == nullptr) {
      Problem(reference, "There is no object " + std::string(text) + " in this tree.");
      return nullptr;
    }
    const TypeInfo* type = &wanted;
    if (colon != std::string_view::npos) type = TypeRegistry::Current().Find(text.substr(colon + 1));
    Shared* found = type != nullptr ? FindIn(*object, *type) : nullptr;
    // A class named after the colon may exist in the object and still not fit the field, so the
    // find is checked against `wanted` too.
    if (found == nullptr || wanted.From(found) == nullptr) {
      Problem(reference, std::string(text) + " has no " + wanted.FullName() + ".");
      return nullptr;
    }
    return found;
  }

  const TemplateReader& _reader;
};

void TemplateReader::Problem(const JsonValue& at, const std::string& message) const {
  Content::Current().Tell(_file, at.Line(), message);
}

// Takes the reference without its "#". "title/Text" starts at the id "title" and follows the path
// "Text"; "/Text" has an empty id and starts at the root, and an empty reference is the root
// itself. With several trees that is the first one's root.
SceneObject* TemplateReader::FindObject(std::string_view reference) const {
  const size_t slash = std::min(reference.find('/'), reference.size());
  SceneObject* object = _roots.front();
  if (slash > 0) {
    const auto named = _ids.find(reference.substr(0, slash));
    object = named != _ids.end() ? named->second : nullptr;
  }
  if (object == nullptr || slash == reference.size()) return object;
  Transform* below = object->Transform().Find(reference.substr(slash + 1));
  return below != nullptr ? &below->Owner() : nullptr;
}

// The object itself goes before its components, and of several fitting components the first is
// taken.
Shared* TemplateReader::FindIn(SceneObject& object, const TypeInfo& wanted) {
  if (wanted.From(&object) != nullptr) return &object;
  const auto& components = object.Components();
  const auto found = std::find_if(components.begin(), components.end(),
                                  [&](Component* component) { return wanted.From(component) != nullptr; });
  return found != components.end() ? *found : nullptr;
}

SceneObject* TemplateReader::Read(const JsonValue& object) {
  ReadTrees([&] { Build(object, nullptr); });
  return _roots.front();
}

// All trees are built before a field is read, so a field in the first may refer to an object in
// the last.
std::vector<SceneObject*> TemplateReader::ReadAll(const JsonValue& objects) {
  ReadTrees([&] {
    for (const JsonValue object : objects) Build(object, nullptr);
  });
  return _roots;
}

void TemplateReader::ReadTrees(const std::function<void()>& build) {
  try {
    build();
    ReadPending();
  } catch (...) {  // a component's constructor's, for example
    for (SceneObject* root : _roots) DestroyNow(Ref(root));
    throw;
  }
}

void TemplateReader::Build(const JsonValue& node, SceneObject* parent) {
  static constexpr std::string_view kMembers[] = {"name",      "id",   "active",     "tag",   "layer",   "template",
                                                  "transform", "rect", "components", "parts", "children"};
  for (const JsonValue member : node) {
    if (std::find(std::begin(kMembers), std::end(kMembers), member.Key()) == std::end(kMembers)) {
      Problem(member, "An object has no member " + std::string(member.Key()) + ".");
    }
  }
  Ref<SceneObject> object;
  if (const auto original = node["template"].Text()) {
    const auto asset = Content::Current().Load<Template>(*original);
    // Root() dereferences _root unasked, so it is checked here first.
    if (asset && asset->_root) {
      object = SceneObject::CopyAsleep(asset->Root());
    } else {
      Problem(node["template"], "There is no template " + std::string(*original) + ".");
    }
  }
  // An object whose template can't be had is made plain, so that its ids and children are still
  // there for others to refer to.
  if (!object) object = SceneObject::CreateAsleep("Object", node["rect"].Exists());
  if (parent != nullptr) object->Transform().SetParent(&parent->Transform(), false);
  // Noted before anything is changed in it, so that ReadTrees can destroy the tree when a later
  // step throws.
  if (parent == nullptr) _roots.push_back(object.Get());
  Change(*object, node);
  // Parts come before the node's own children are added, so their paths aren't searched among
  // those.
  for (const JsonValue part : node["parts"]) {
    Transform* place = object->Transform().Find(part.Key());
    if (place == nullptr) {
      Problem(part, "The template has no part " + std::string(part.Key()) + ".");
      continue;
    }
    Change(place->Owner(), part);
    for (const JsonValue child : part["children"]) Build(child, &place->Owner());
  }
  for (const JsonValue child : node["children"]) Build(child, object.Get());
}

// Members that the node lacks are left alone, so a copy keeps what its template says.
void TemplateReader::Change(SceneObject& object, const JsonValue& node) {
  if (const auto name = node["name"].Text()) object.SetName(std::string(*name));
  // emplace doesn't overwrite: the first object with an id keeps it.
  if (const auto id = node["id"].Text(); id && !_ids.emplace(*id, &object).second) {
    Problem(node["id"], "Another object has the id " + std::string(*id) + ".");
  }
  if (const auto active = node["active"].Bool()) object.SetActive(*active);
  if (const auto tag = node["tag"].Text()) object.SetTag(std::string(*tag));
  if (const JsonValue layer = node["layer"]; layer.Exists()) {
    const int number = Content::Current().LayerOf(layer);
    if (number < 0) Problem(layer, "There is no such layer.");
    object.SetLayer(std::max(0, number));
  }
  if (node["rect"].Exists() && !object.RectTransform()) Problem(node["rect"], "This object is no interface element.");
  // Both members are fields of the one Transform. "rect" is queued second and wins where both set
  // the same field.
  for (const char* name : {"transform", "rect"}) {
    if (const JsonValue pose = node[name]; pose.Exists()) _pending.push_back({&object.Transform(), pose});
  }
  AddComponents(object, node["components"]);
}

void TemplateReader::AddComponents(SceneObject& object, const JsonValue& list) {
  // The components of a copied template are changed in their order; more of a class are added.
  std::vector<Component*> own = object.Components();
  for (const JsonValue fields : list) {
    const std::string name = fields["type"].TextOr("");
    const TypeInfo* type = TypeRegistry::Current().Find(name);
    if (type == nullptr || !type->Is(TypeInfoOf<Component>()) || !type->CanCreate()) {
      Problem(fields["type"].Exists() ? fields["type"] : fields, "There is no component " + name + ".");
      continue;
    }
    const auto present = std::find_if(own.begin(), own.end(), [&](Component* component) {
      return component != nullptr && &component->Type() == type;
    });
    Component* component = nullptr;
    if (present != own.end()) {
      // Blanked so that it is used once: with one Lamp in the template and two listed, the first
      // changes it and the second adds another.
      component = std::exchange(*present, nullptr);
    } else {
      // A companion of an earlier component may be here already.
      const auto& all = object.Components();
      // Here all of this class that the object had at the start are used and stand in _pending.
      // One that isn't in there was brought along by an earlier Add, so it gets these fields
      // instead of a second one being made.
      const auto companion = std::find_if(all.begin(), all.end(), [&](Component* other) {
        return &other->Type() == type && std::none_of(_pending.begin(), _pending.end(), [&](const Pending& pending) {
          return pending.component == other;
        });
      });
      component = companion != all.end() ? *companion : &object.Add(*type);
    }
    _pending.push_back({component, fields});
  }
}

// Fields come last, when everything that they can refer to is there.
void TemplateReader::ReadPending() {
  Context context(*this);
  // Takes the queue out of the member before reading, so the loop doesn't run over a list that
  // others can change. The order of queuing is kept.
  for (const Pending& pending : std::exchange(_pending, {})) {
    const TypeInfo& type = pending.component->Type();
    ReadFields(type, type.From(pending.component), pending.fields, context);
  }
}

}  // namespace engine
