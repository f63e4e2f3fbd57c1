#pragma once

#include <optional>

#include "engine/base/Event.h"
#include "engine/motion/AnimationCurve.h"
#include "engine/motion/Tween.h"
#include "ui/lists/InstancePools.h"

namespace engine {
class ScrollView;
}

namespace vantor {

// An item of a VerticalPooledScroller, whatever it shows.
class AItemController : public engine::Shared {
 public:
  const engine::Ref<engine::Component>& Prefab() const { return _prefab; }
  engine::Vector2 Size() const { return _size; }
  engine::Vector2 Position() const { return _position; }  // of its view in the content
  int Index() const { return _index; }
  // While it is seen.
  const engine::Ref<engine::Component>& ShownView() const { return _view; }
  const engine::Task<>& InitializationTask() const { return _initializationTask; }

 protected:
  void SetPrefab(engine::Ref<engine::Component> prefab);
  void SetSize(engine::Vector2 size) { _size = size; }
  virtual engine::Task<> InitializeView(engine::Component& view) = 0;

 private:
  friend class AVerticalPooledScroller;
  engine::Ref<engine::Component> _prefab, _view;
  engine::Vector2 _size, _position;
  int _index = 0;
  engine::Task<> _initializationTask;
};

// Shows an item of a list, and then others.
template <class TItemModel>
class AItemView : public engine::Component {
 public:
  virtual engine::Task<> Initialize(TItemModel model, int index) = 0;
};

template <class TItemModel, class TItemView>
class ItemController : public AItemController {
 public:
  virtual void Initialize(TItemModel model, engine::Ref<TItemView> prefab) {
    _model = std::move(model);
    SetPrefab(std::move(prefab));
  }
  const TItemModel& Model() const { return _model; }
  engine::Ref<TItemView> View() const { return engine::As<TItemView>(ShownView()); }

 protected:
  engine::Task<> InitializeView(engine::Component& view) override {
    return static_cast<TItemView&>(view).Initialize(_model, Index());
  }

 private:
  TItemModel _model{};
};

// A column of items without gaps, on a scroll view. Only those that are seen have views.
class AVerticalPooledScroller : public engine::Component {
 public:
  static constexpr float ANIMATION_MAX_DURATION = 1.6f;  // seconds
  static constexpr float ANIMATION_MIN_SPEED = 2000;     // units a second

  static void Describe(engine::TypeBuilder& type);

  void RemoveItem(const engine::Ptr<AItemController>& item);
  void ClearData();
  // Lets views go whose template no item uses any more.
  void ClearUselessPools();
  int GetNbItems() const { return static_cast<int>(_itemControllers.size()); }

  // Scrolls until a point of the item meets a point of the view; both go from 0 at the start to 1. An index beyond the
  // list means the item at that end.
  engine::Task<> GoToItem(int index, bool animated, float itemScrollCoefficient = 0.5f,
                          float viewportScrollCoefficient = 0.5f, std::optional<engine::AnimationCurve> curve = {});
  void SetScrollLock(bool lockScroll);
  // Ends when all views that are seen have what they show. Forced, they get it anew.
  engine::Task<> UpdateView(bool forceRefresh = false);

  engine::Event<void()> OnScrolled;  // after each update of the views

  void OnWake() override;

 protected:
  void Add(engine::Ptr<AItemController> item, int itemsPerPool);
  engine::Task<> ShowData(int focusedIndex);
  engine::Ptr<AItemController> ItemAt(int index) const;

 private:
  engine::RectTransform& Content() const;
  float DistanceOf(const AItemController& item) const { return _reverse ? item._position.y : -item._position.y; }
  void SetLength(float length);
  engine::Ref<engine::Component> CreateView(const AItemController& item) const;
  void Show(AItemController& item, bool& isOrderBroken);
  void Hide(AItemController& item);

  engine::Ref<engine::ScrollView> _scrollRect;  // that of the same object unless data names another
  bool _reverse = false;                        // from the bottom up
  bool _reverseZIndex = false;                  // earlier items are drawn over later ones
  engine::AnimationCurve _defaultAnimationCurve = engine::AnimationCurve::EaseInOut();
  float _sizeMargin = 100;  // by which items outside the view count as seen

  InstancePools<engine::Component> _viewsPool;
  std::vector<engine::Ptr<AItemController>> _itemControllers;
  std::vector<engine::Ptr<AItemController>> _shownItems;
  float _size = 0;  // of all items together
  engine::Tween _scrolling;
};

template <class TItemModel, class TItemView, class TItemController = ItemController<TItemModel, TItemView>>
class VerticalPooledScroller : public AVerticalPooledScroller {
 public:
  // Ends when the views that are seen are there. An index of 0 or more puts that item into the middle.
  engine::Task<> SetData(const std::vector<TItemModel>& itemModels, const engine::Ref<TItemView>& prefab,
                         int focusedIndex = -1) {
    ClearData();
    for (const TItemModel& model : itemModels) AddItem(model, prefab);
    ClearUselessPools();
    return ShowData(focusedIndex);
  }
  // It is seen after the next update of the views.
  void AddItem(TItemModel itemModel, engine::Ref<TItemView> prefab, int itemsPerPool = 10) {
    const auto item = engine::New<TItemController>();
    item->Initialize(std::move(itemModel), std::move(prefab));
    Add(item, itemsPerPool);
  }
  // An index beyond the list means the item at that end; none when there are no items.
  engine::Ptr<TItemController> GetItem(int index) const { return engine::As<TItemController>(ItemAt(index)); }
};

}  // namespace vantor
