#pragma once

#include "core/services/Service.h"
#include "core/values/OrderedMap.h"
#include "shop/offers/ATemplatedViewController.h"
#include "ui/lists/ListView.h"

namespace vantor {

// Knows the views that the settings document describes, by their ids: sections, offers, prices, resources.
//
//   if (const auto view = _views->TryGetView<ResourceViewDto>(resource->viewId)) icon->SetSprite(view->spriteAddress);
class TemplatedViewsService : public engine::Shared,
                              public IService,
                              public IServiceWithDependencies,
                              public ITemplatedViews {
 public:
  static void Describe(engine::TypeBuilder& type);

  // None when there is no such view, after a word to the log, or when it is of another type.
  template <class T>
  std::shared_ptr<const T> TryGetView(std::string_view id) const {
    return std::dynamic_pointer_cast<const T>(FindView(id));
  }
  std::string PrefabAddressOf(const std::string& viewId) const override;
  // In place of the one with its id. Its type has to be known.
  template <class T>
  void InjectView(T view) {
    Inject(std::make_shared<const T>(std::move(view)), engine::TypeInfoOf<T>());
  }

  std::vector<const engine::TypeInfo*> GetDependencyClasses() const override;
  engine::Task<ServiceInitializationResponse> AsyncInit() override;
  void ResetService() override;

 private:
  void AddView(std::string json);
  TemplatedView FindView(std::string_view id) const;
  const ITemplatedViewController* FindController(const TemplatedViewDto& view) const;
  void Inject(const TemplatedView& view, const engine::TypeInfo& given);

  OrderedMap<std::string, TemplatedView> _viewsMap;
  OrderedMap<std::string, engine::Ptr<ITemplatedViewController>> _viewControllersMap;  // by type
};

}  // namespace vantor
