/*
 * Registers each view with its controller, and answers requests by a walk over the lists kept
 * here. A request is built up by chained copies; its group picks the list, while tag and id are
 * checked during the walk.
 */
#include "entities/model/EntityCatalog.h"

#include "entities/model/EntityView.h"

namespace vantor {

using Request = EntityControllerRequest;

Request Request::Group(EEntityGroup value) const {
  Request copy = *this;
  copy.group = value;
  return copy;
}

Request Request::Tag(const EntityTag& value) const {
  Request copy = *this;
  copy.tag = value;
  return copy;
}

Request Request::ConfigId(std::string value) const {
  Request copy = *this;
  copy.configId = std::move(value);
  return copy;
}

std::string Request::ToString() const {
  return "group: " + (group ? engine::EnumText(*group) : "any") + ", tag: " + tag.Tag() + ", id: " + configId;
}

size_t EntityControllers::Count() const {
  size_t count = 0;
  for ([[maybe_unused]] const EntityController& controller : *this) ++count;
  return count;
}

void EntityCatalog::Add(EntityView& view) {
  _views.Add(view);
  _controllers.Add(view.Controller());
  _controllersByGroup[view.Model().Group()].Add(view.Controller());
}

// Finds the list by the present group, so the model must still have the group that it had at Add.
void EntityCatalog::Remove(EntityView& view) {
  _views.Remove(view);
  _controllers.Remove(view.Controller());
  _controllersByGroup[view.Model().Group()].Remove(view.Controller());
}

// The answer refers to the catalog's own list and mustn't outlive the catalog.
EntityControllers EntityCatalog::GetControllers(Request request) const {
  const auto& list = request.group ? _controllersByGroup[*request.group] : _controllers;
  return {list, std::move(request)};
}

}  // namespace vantor
