#pragma once

#include <vector>

#include "engine/scene/SceneObject.h"

namespace vantor {

// Copies of a template under a container, by their places.
class ScrollList : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);

  int Count() const { return static_cast<int>(_elements.size()); }
  engine::Ref<engine::SceneObject> AddElement() { return AddElementAt(Count()); }
  engine::Ref<engine::SceneObject> AddElementAt(int index);
  // Destroys the object, also when it isn't in the list.
  void RemoveElement(const engine::Ref<engine::SceneObject>& element);
  void RemoveElementAt(int index) { RemoveElement(GetElementAt(index)); }
  // None, after a word to the log, outside the list.
  engine::Ref<engine::SceneObject> GetElementAt(int index) const;
  void Clear();

  // The same with a component of the element.
  template <class T>
  engine::Ref<T> AddElement() {
    return AddElement()->template Get<T>();
  }
  template <class T>
  engine::Ref<T> AddElementAt(int index) {
    return AddElementAt(index)->template Get<T>();
  }
  template <class T>
  engine::Ref<T> GetElementAt(int index) const {
    const auto element = GetElementAt(index);
    return element ? element->template Get<T>() : engine::Ref<T>();
  }

  void OnWake() override;

 private:
  engine::Ref<engine::SceneObject> _replicationPrefab, _container;
  std::vector<engine::Ref<engine::SceneObject>> _elements;
};

}  // namespace vantor
