/*
 * Keeps copies of a template in a vector in the order of their indices, and places them among the
 * children of a container that may hold other objects, so an index in the list isn't a sibling
 * index.
 */
#include "ui/lists/ScrollList.h"

#include "core/log/ZelLog.h"
#include "engine/types/Describe.h"

namespace vantor {

using namespace engine;

void ScrollList::Describe(TypeBuilder& type) {
  type.Class<ScrollList>("Zelkor.UI.ScrollList")
      .Base<Component>()
      .Field("_replicationPrefab", &ScrollList::_replicationPrefab)
      .Field("_container", &ScrollList::_container);
}

// The template may lie in the container, where it would count as an element.
void ScrollList::OnWake() {
  _replicationPrefab->SetActive(false);
  _replicationPrefab->Transform().SetParent(Transform().Parent(), false);
}

// An index equal to Count() appends; beyond that it throws before anything is created.
Ref<SceneObject> ScrollList::AddElementAt(int index) {
  if (index < 0 || index > Count()) throw ArgumentOutOfRangeError("index");
  const Ref<SceneObject> element = SceneObject::Instantiate(*_replicationPrefab, &_container->Transform());
  // The container may hold others.
  if (index < Count()) element->Transform().SetSiblingIndex(_elements[index]->Transform().SiblingIndex());
  // The copy comes from a template that OnWake switched off.
  element->SetActive(true);
  _elements.insert(_elements.begin() + index, element);
  return element;
}

void ScrollList::RemoveElement(const Ref<SceneObject>& element) {
  // A copy, so that erasing can't change the reference that Destroy gets.
  const Ref<SceneObject> removed = element;
  std::erase(_elements, removed);
  Destroy(removed);
}

Ref<SceneObject> ScrollList::GetElementAt(int index) const {
  if (index >= 0 && index < Count()) return _elements[index];
  ZelLog::Error("Index out of bounds");
  return {};
}

void ScrollList::Clear() {
  for (const auto& element : _elements) Destroy(element);
  _elements.clear();
}

}  // namespace vantor
