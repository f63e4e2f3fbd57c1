/*
 * Walks an authored asset or object tree by its described fields and asks the rules that fit each
 * value it meets. Run takes an object: first the rules for its type, then its fields. RunValue
 * unwraps what a field holds and goes back to Run when it finds an object or record inside. The
 * place grows along the way and stands in front of the message, which goes straight to tell.
 */
#include "engine/content/ContentChecks.h"

#include "engine/base/App.h"
#include "engine/content/DataAsset.h"
#include "engine/scene/Transform.h"
#include "engine/types/ValueTypes.h"

namespace engine {

ContentChecks& ContentChecks::Current() { return App::Current().Static<ContentChecks>(); }

void ContentChecks::Run(DataAsset& asset, const Tell& tell) const {
  // A template's content is its tree, so the components are checked instead of the asset's own
  // fields.
  if (auto* tree = dynamic_cast<Template*>(&asset)) return Run(tree->Root(), tell);
  Run(asset.Type(), asset.Type().From(&asset), asset.Type().FullName(), tell);
}

void ContentChecks::Run(SceneObject& tree, const Tell& tell) const {
  tree.ForEachInTree([&](SceneObject& object) {
    for (Component* component : object.Components()) {
      const TypeInfo& type = component->Type();
      Run(type, type.From(component), object.Name() + ": " + type.FullName(), tell);
    }
  });
}

void ContentChecks::Run(const TypeInfo& type, void* object, const std::string& place, const Tell& tell) const {
  for (const Check& check : _checks) {
    if (!type.Is(*check.type)) continue;
    // Add casts this pointer straight to its T, so an object of a derived class has to become a
    // pointer to that base first. An exception from a rule isn't caught here and ends the walk.
    check.run(type.Upcast(object, *check.type), [&](const std::string& message) { tell(place + ": " + message); });
  }
  type.ForEachField(object, [&](const FieldInfo& field, void* owner) {
    if (field.IsStatic()) return;
    const std::string name = place + (place.empty() ? "" : ".") + field.name;
    const auto* reference = dynamic_cast<const ReferenceType*>(field.type);
    if (reference != nullptr && field.options.Has("Required") && reference->Get(field.In(owner)) == nullptr) {
      tell(name + " is needed.");
    }
    RunValue(*field.type, field.In(owner), field, name, tell);
  });
}

// The field is passed on unchanged into lists and optionals, so its options count for the texts in
// them too.
void ContentChecks::RunValue(const ValueType& type, void* value, const FieldInfo& field, const std::string& place,
                             const Tell& tell) const {
  if (&type == &TypeOf<std::string>()) {
    for (const TextCheck& check : _textChecks) {
      if (!field.options.Has(check.option)) continue;
      check.run(*static_cast<std::string*>(value), [&](const std::string& message) { tell(place + ": " + message); });
    }
  } else if (const auto* list = dynamic_cast<const ListType*>(&type)) {
    for (size_t i = 0; i < list->Size(value); ++i) {
      RunValue(*list->Element(), list->At(value, i), field, place + "[" + std::to_string(i) + "]", tell);
    }
  } else if (const auto* optional = dynamic_cast<const OptionalType*>(&type)) {
    if (void* present = optional->Present(value)) RunValue(*optional->Element(), present, field, place, tell);
  } else if (const auto* owned = dynamic_cast<const OwnedType*>(&type)) {
    Shared* object = owned->Get(value);
    if (object == nullptr) return;
    // The object may be of a class derived from the declared one; the declared record serves only
    // when the registry doesn't know it.
    const TypeInfo* known = TypeRegistry::Current().TypeOfObject(*object);
    const TypeInfo& own = known != nullptr ? *known : *owned->Record();
    Run(own, own.From(object), place, tell);
  } else if (const auto* reference = dynamic_cast<const ReferenceType*>(&type)) {
    // An asset that is written in place; others are visited by themselves.
    auto* asset = dynamic_cast<DataAsset*>(reference->Get(value));
    // Stopping at assets with an id also ends rings: an asset whose field names itself would
    // otherwise be walked forever.
    if (asset != nullptr && asset->Id().empty()) Run(asset->Type(), asset->Type().From(asset), place, tell);
  } else if (type.Record() != nullptr) {
    Run(*type.Record(), value, place, tell);
  }
}

}  // namespace engine
