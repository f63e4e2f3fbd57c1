#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/Semaphore.h"
#include "engine/scene/SceneObject.h"

// Lists of some tens of entries, in which each has a view of its own:
//
//   _list->Initialize({.models = _offers, .container = _row, .defaultPrefab = _card}).Forget();
//
// A later call keeps the views of the models that stay, by their ids.
namespace vantor {

// What a list shows. Where an id begins with another one of the same list, looking for it may find that one.
class IListItemModel : public engine::Shared {
 public:
  virtual const std::string& Id() const = 0;
};

// A view of a list, whatever it shows. One with a list of its own asks that too when somebody looks for an id.
class AListItemView : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);

  // Lets go of what it shows. It also comes before each new model.
  virtual void Dispose() {}
  bool IsShowing(const IListItemModel& model) const;  // or another one with its id
  // Also for ids that only begin with the model's.
  virtual bool IsMatching(std::string_view id) const;
  virtual engine::Ref<engine::RectTransform> GetRectTransform(std::string_view id) { return RectTransform(); }

 protected:
  virtual const IListItemModel* ShownModel() const = 0;
};

template <class TModel, class TPayload = bool>
class ListItemView : public AListItemView {
 public:
  // What it shows, and what the list gave to all of its views.
  const engine::Ptr<TModel>& Model() const { return _model; }
  const TPayload& Payload() const { return _payload; }

  virtual engine::Task<> Initialize(engine::Ptr<TModel> model, TPayload payload) {
    _payload = std::move(payload);
    return Initialize(std::move(model));
  }
  // Comes first in that of derived classes.
  virtual engine::Task<> Initialize(engine::Ptr<TModel> model) {
    Dispose();
    _model = std::move(model);
    return engine::Task<>::From();
  }

 protected:
  const IListItemModel* ShownModel() const override { return _model.Get(); }

 private:
  engine::Ptr<TModel> _model;
  TPayload _payload{};
};

// What a list needs for one build: models, a container for all or for each, and at least one way to a template. A
// template from `prefabGetter` comes before one by address, which is that of the model, of its view id, or the default
// one. The default template is for those for whom there is no other.
template <class TModel, class TView, class TPayload = bool>
struct ListViewParams {
  std::vector<engine::Ptr<TModel>> models;
  TPayload payload{};
  std::function<engine::Ref<engine::RectTransform>(const TModel&, int index)> containerGetter;
  engine::Ref<engine::RectTransform> container;
  std::function<engine::Task<engine::Ref<TView>>(engine::Ptr<TModel>, engine::Ref<engine::SceneObject> container)>
      prefabGetter;
  std::function<std::string(const TModel&)> prefabAddressGetter, viewIdGetter;
  std::string defaultPrefabAddress;
  engine::Ref<TView> defaultPrefab;
};

// A service that knows the templates of views which servers name by an id. Without one there are none.
class ITemplatedViews {
 public:
  // Empty when there is no such view.
  virtual std::string PrefabAddressOf(const std::string& viewId) const = 0;

 protected:
  ~ITemplatedViews() = default;
};

// What all lists have in common.
class AListViewController : public engine::Shared {
 public:
  // Views let go of what they show, and stay where they are.
  void Dispose();
  bool HasMatch(std::string_view id) const;
  // Of the view for the id, or of one within it.
  engine::Ref<engine::RectTransform> GetRectTransform(std::string_view id) const;

 protected:
  using View = engine::Ref<AListItemView>;
  // What a build needs, by the places of the models. What wasn't given is empty.
  struct Build {
    std::vector<engine::Ptr<IListItemModel>> models;
    std::function<engine::Ref<engine::RectTransform>(int index)> container;
    std::function<engine::Task<View>(int index, engine::Ref<engine::SceneObject> container)> prefab;
    std::function<std::string(int index)> address, viewId;
    std::string defaultAddress;
    View defaultPrefab;
    bool (*isView)(const AListItemView& view);
    std::function<engine::Task<>(AListItemView& view, int index)> initialize;
  };
  // Throws an ArgumentError when there is no container, or no way to a template.
  engine::Task<> Run(Build build);
  const std::vector<View>& AllViews() const { return _views; }

 private:
  using SharedBuild = std::shared_ptr<const Build>;
  engine::Task<> RunAlone(SharedBuild build);
  engine::Task<View> InitializeItem(SharedBuild build, int index, engine::Ref<engine::RectTransform> container,
                                    View view);
  static engine::Task<View> FindPrefab(SharedBuild build, int index, engine::Ref<engine::SceneObject> container);
  View FindView(std::string_view id) const;

  std::vector<View> _views;
  engine::Ptr<engine::AsyncSemaphore> _gate;
};

// Keeps the views of a list in step with its models.
template <class TModel, class TView, class TPayload = bool>
class ListViewController : public AListViewController {
 public:
  using Params = ListViewParams<TModel, TView, TPayload>;

  // Ends when every view shows its model. Builds run one after another.
  engine::Task<> Initialize(Params given) {
    const auto params = std::make_shared<const Params>(std::move(given));
    Build build{.models = {params->models.begin(), params->models.end()},
                .defaultAddress = params->defaultPrefabAddress,
                .defaultPrefab = params->defaultPrefab,
                .isView = [](const AListItemView& view) { return dynamic_cast<const TView*>(&view) != nullptr; }};
    if (params->containerGetter) {
      build.container = [params](int i) { return params->containerGetter(*params->models[i], i); };
    } else if (params->container) {
      build.container = [params](int) { return params->container; };
    }
    if (params->prefabGetter) {
      build.prefab = [params](int i, auto container) {
        return AsView(params->prefabGetter(params->models[i], std::move(container)));
      };
    }
    if (params->prefabAddressGetter) {
      build.address = [params](int i) { return params->prefabAddressGetter(*params->models[i]); };
    }
    if (params->viewIdGetter) build.viewId = [params](int i) { return params->viewIdGetter(*params->models[i]); };
    build.initialize = [params](AListItemView& view, int i) {
      return static_cast<ListItemView<TModel, TPayload>&>(view).Initialize(params->models[i], params->payload);
    };
    return Run(std::move(build));
  }
  // In the order in which they were made.
  std::vector<engine::Ref<TView>> Views() const {
    std::vector<engine::Ref<TView>> views;
    for (const auto& view : AllViews()) views.push_back(engine::As<TView>(view));
    return views;
  }

 private:
  static engine::Task<View> AsView(engine::Task<engine::Ref<TView>> prefab) { co_return co_await std::move(prefab); }
};

}  // namespace vantor
