#include "engine/interface/Layout.h"

#include <algorithm>

#include "engine/base/App.h"
#include "engine/interface/Facet.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"

namespace engine {

namespace {

constexpr int kMostRounds = 10;  // in a frame, where layouts keep changing each other

// What is placed hears of it, and may destroy anything: all that is being arranged is kept meanwhile.
template <class T, class F>
void ForEachActive(const Transform& transform, F&& function) {
  if (!transform.IsAlive()) return;
  const Ptr<SceneObject> object(&transform.Owner());
  const auto& components = object->Components();
  for (size_t i = 0; i < components.size(); ++i) {
    if (!components[i]->IsActiveAndEnabled()) continue;
    const Ptr<Component> component(components[i]);
    if (T* found = FacetOf<T>(*component)) function(*found);
  }
}

// What fails is logged, and the rest of the layout goes on.
template <class T, class F>
void TryForEachActive(const Transform& transform, F&& function) {
  ForEachActive<T>(transform, [&](T& found) {
    try {
      function(found);
    } catch (...) {
      LogCallbackError();
    }
  });
}

template <class T>
bool HasActive(const Transform& transform) {
  bool found = false;
  ForEachActive<T>(transform, [&](T&) { found = true; });
  return found;
}

bool TakesPart(const Transform& transform) {
  return transform.IsAlive() && transform.Owner().IsActive() && !transform.Owner().IsDying();
}

}  // namespace

// The layouts that have to be arranged. Of a tree of them, only the way from its top to what changed is.
class LayoutQueue {
 public:
  static LayoutQueue& Current() { return App::Current().Static<LayoutQueue>(); }
  LayoutQueue() {
    App::Current().On(Stage::Layout, [this] { Run(); });
  }

  void Add(RectTransform& rect) {
    MakeStale(rect);
    Transform* top = &rect;
    while (top->Parent() != nullptr && MakeStale(*top->Parent())) top = top->Parent();
    // Rectangles that change because they are being arranged ask for nothing new.
    if (top == _arranged || (top == &rect && !HasActive<ILayoutController>(rect))) return;
    const Ref<RectTransform> added(dynamic_cast<RectTransform*>(top));
    if (!added) return;  // a layout on an object without a rectangle
    if (std::find(_waiting.begin(), _waiting.end(), added) == _waiting.end()) _waiting.push_back(added);
  }

  void RebuildTree(RectTransform& rect) {
    const Ref<RectTransform> top(&rect);
    Arrange(rect, true);
    for (int round = 0; round < kMostRounds && top; ++round) {
      const auto below = std::stable_partition(_waiting.begin(), _waiting.end(), [&](const Ref<RectTransform>& other) {
        return !other || !other->IsChildOf(*top);
      });
      const std::vector<Ref<RectTransform>> now(below, _waiting.end());
      if (now.empty()) return;
      _waiting.erase(below, _waiting.end());
      ArrangeAll(now);
    }
  }

 private:
  void Run() {
    for (int round = 0; round < kMostRounds && !_waiting.empty(); ++round) ArrangeAll(std::exchange(_waiting, {}));
  }
  void ArrangeAll(const std::vector<Ref<RectTransform>>& rects) {
    for (const Ref<RectTransform>& rect : rects) {
      if (rect && TakesPart(*rect)) Arrange(*rect, false);
    }
  }
  void Arrange(RectTransform& rect, bool all) {
    const Ptr<RectTransform> pin(&rect);
    std::erase(_waiting, Ref<RectTransform>(&rect));
    Transform* const outer = std::exchange(_arranged, &rect);
    for (const Axis axis : {Axis::Horizontal, Axis::Vertical}) {
      Calculate(rect, axis, all);
      Arrange(rect, axis, all);
    }
    _arranged = outer;
  }

  // Whether the object arranges its children.
  static bool MakeStale(const Transform& transform) {
    bool found = false;
    ForEachActive<ILayoutController>(transform, [&](ILayoutController& controller) {
      if (controller.ArrangesChildren()) found = controller._isStale = true;
    });
    return found;
  }
  static bool IsFresh(const Transform& transform) {
    bool arranges = false, stale = false;
    ForEachActive<ILayoutController>(transform, [&](ILayoutController& controller) {
      arranges |= controller.ArrangesChildren();
      stale |= controller.ArrangesChildren() && controller._isStale;
    });
    return arranges && !stale;
  }

  // Children first: what they want makes up what their parents want. Those that size themselves do it before they're
  // asked.
  static void Calculate(const Transform& transform, Axis axis, bool all) {
    if (!HasActive<ILayoutElement>(transform) && !HasActive<ILayoutController>(transform)) return;
    if (!all && IsFresh(transform)) return;
    for (size_t i = 0; i < transform.Children().size(); ++i) {
      const Ptr<Transform> child(transform.Children()[i]);
      if (TakesPart(*child)) Calculate(*child, axis, all);
    }
    TryForEachActive<ILayoutElement>(transform, [&](ILayoutElement& element) { element.CalculateLayout(axis); });
    TryForEachActive<ILayoutController>(transform, [&](ILayoutController& controller) {
      if (!controller.ArrangesChildren()) controller.Arrange(axis);
    });
  }

  // Parents first: the room that they have is what they can give.
  static void Arrange(const Transform& transform, Axis axis, bool all) {
    if (!HasActive<ILayoutController>(transform) || (!all && IsFresh(transform))) return;
    TryForEachActive<ILayoutController>(transform, [&](ILayoutController& controller) {
      if (controller.ArrangesChildren()) controller.Arrange(axis);
    });
    const std::vector<Ptr<Transform>> children(transform.Children().begin(), transform.Children().end());
    for (const Ptr<Transform>& child : children) {
      if (TakesPart(*child)) Arrange(*child, axis, all);
    }
    if (axis == Axis::Horizontal) return;
    // Now, since placing a child also tells its parent of a change.
    ForEachActive<ILayoutController>(transform, [](ILayoutController& controller) { controller._isStale = false; });
  }

  std::vector<Ref<RectTransform>> _waiting;
  Transform* _arranged = nullptr;
};

void LayoutSize::Describe(TypeBuilder& type) {
  type.Class<LayoutSize>()
      .Field("minimum", &LayoutSize::minimum)
      .Field("preferred", &LayoutSize::preferred)
      .Field("flexible", &LayoutSize::flexible);
}

LayoutSize LayoutSizeOf(const RectTransform& rect, Axis axis) {
  LayoutSize result;
  int priorities[3] = {INT32_MIN, INT32_MIN, INT32_MIN};
  ForEachActive<ILayoutElement>(rect, [&](ILayoutElement& element) {
    const LayoutSize size = element.GetLayoutSize(axis);
    const int priority = element.LayoutPriority();
    const auto take = [priority](float value, float& best, int& bestPriority) {
      if (value < 0 || priority < bestPriority) return;
      best = priority > bestPriority ? value : std::max(best, value);
      bestPriority = priority;
    };
    take(size.minimum, result.minimum, priorities[0]);
    take(size.preferred, result.preferred, priorities[1]);
    take(size.flexible, result.flexible, priorities[2]);
  });
  result.minimum = std::max(result.minimum, 0.0f);
  result.preferred = std::max(result.preferred, result.minimum);
  result.flexible = std::max(result.flexible, 0.0f);
  return result;
}

void MarkForLayout(const Component& component) {
  if (const auto rect = component.RectTransform()) LayoutQueue::Current().Add(*rect);
}
void RebuildLayout(RectTransform& rect) { LayoutQueue::Current().RebuildTree(rect); }

}  // namespace engine
