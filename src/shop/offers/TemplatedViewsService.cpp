/*
 * Reads the view records of the settings document, keeps them by id and hands them out. AsyncInit
 * gathers the controllers by type and then passes the records to AddView, where the controller of
 * a record's type reads the whole of it. FindView, which serves both TryGetView and
 * PrefabAddressOf, asks for a controller again, so a view of an unknown type stays in the map but
 * isn't handed out. Inject puts in or replaces single views afterwards.
 */
#include "shop/offers/TemplatedViewsService.h"

#include "configuration/remote/IRemoteSettings.h"
#include "configuration/remote/JsonText.h"
#include "core/log/ZelLog.h"
#include "core/types/TypeReflection.h"
#include "core/values/ListExtension.h"
#include "engine/types/Describe.h"

namespace vantor {

namespace {

// How a record goes on depends on its type.
struct TemplatedViewsModuleDto {
  static void Describe(engine::TypeBuilder& type) {
    type.Class<TemplatedViewsModuleDto>("Zelkor.TemplatedViews.TemplatedViewsModuleDto")
        .Field("views", &TemplatedViewsModuleDto::views);
  }
  // Kept as text because a record is read twice: for its common fields here and in full by its
  // controller.
  std::vector<JsonText> views;
};

struct TemplatedViewsRemoteSettingsDto {
  static void Describe(engine::TypeBuilder& type) {
    type.Class<TemplatedViewsRemoteSettingsDto>("Zelkor.TemplatedViews.TemplatedViewsRemoteSettingsDto")
        .Field("view_templates", &TemplatedViewsRemoteSettingsDto::view_templates);
  }
  TemplatedViewsModuleDto view_templates;
};

}  // namespace

void TemplatedViewDto::Describe(engine::TypeBuilder& type) {
  type.Class<TemplatedViewDto>("Zelkor.TemplatedViews.TemplatedViewDto")
      .Field("id", &TemplatedViewDto::id)
      .Field("type", &TemplatedViewDto::type)
      .Field("prefabAddress", &TemplatedViewDto::prefabAddress)
      .Option("Asset");
}

void ITemplatedViewController::Describe(engine::TypeBuilder& type) {
  type.Class<ITemplatedViewController>("Zelkor.TemplatedViews.ITemplatedViewController");
}

void TemplatedViewsService::Describe(engine::TypeBuilder& type) {
  type.Class<TemplatedViewsService>("Zelkor.TemplatedViews.TemplatedViewsService")
      .Base<IService>()
      .Base<IServiceWithDependencies>();
}

std::vector<const engine::TypeInfo*> TemplatedViewsService::GetDependencyClasses() const {
  return IRemoteSettings::DependencyClasses();
}

engine::Task<ServiceInitializationResponse> TemplatedViewsService::AsyncInit() {
  // Without this a second start would meet the ids of the first, and AddView would refuse them as
  // duplicates.
  _viewsMap.clear();
  // Has to come before the records, since AddView looks up the controller that reads them.
  _viewControllersMap = ToDictionary(GetInstances<ITemplatedViewController>(), &ITemplatedViewController::Type);
  for (JsonText& record : IRemoteSettings::Get<TemplatedViewsRemoteSettingsDto>().view_templates.views) {
    // Inside the loop, so that a bad record costs only itself.
    try {
      AddView(std::move(record.text));
    } catch (const engine::Error& error) {
      ZelLog::Error("A templated view is left out: " + error.Message());
    }
  }
  co_return ServiceInitializationResponse::Success;
}

void TemplatedViewsService::AddView(std::string json) {
  TemplatedView view = std::make_shared<const TemplatedViewDto>(engine::FromJson<TemplatedViewDto>(json));
  if (view->id.empty()) throw engine::ArgumentError("It has no id.");
  const auto controller = _viewControllersMap.find(view->type);
  // A type without a controller leaves the view with its common fields only. The text can be moved
  // away, as nothing reads it after this.
  if (controller != _viewControllersMap.end()) view = controller->second->ReadView(std::move(json));
  // The first record with an id wins: try_emplace leaves it untouched when a second one comes.
  if (!_viewsMap.try_emplace(view->id, view).second) {
    throw engine::ArgumentError("There is another one with the id " + view->id + ".");
  }
}

void TemplatedViewsService::ResetService() {
  _viewsMap.clear();
  _viewControllersMap.clear();
}

TemplatedView TemplatedViewsService::FindView(std::string_view id) const {
  if (id.empty()) {
    ZelLog::Error("Provided null or empty view id");
    return nullptr;
  }
  const auto view = _viewsMap.find(id);
  if (view == _viewsMap.end()) {
    ZelLog::Error("Couldn't find view with id " + std::string(id));
    return nullptr;
  }
  // FindController has logged the unknown type by the time this gives null.
  return FindController(*view->second) != nullptr ? view->second : nullptr;
}

std::string TemplatedViewsService::PrefabAddressOf(const std::string& viewId) const {
  const TemplatedView view = FindView(viewId);
  return view ? view->prefabAddress : "";
}

const ITemplatedViewController* TemplatedViewsService::FindController(const TemplatedViewDto& view) const {
  const auto found = _viewControllersMap.find(view.type);
  if (found != _viewControllersMap.end()) return found->second.Get();
  ZelLog::Error("Couldn't find viewController with type " + view.type + " for view with id " + view.id);
  return nullptr;
}

void TemplatedViewsService::Inject(const TemplatedView& view, const engine::TypeInfo& given) {
  const ITemplatedViewController* controller = FindController(*view);
  if (controller == nullptr) return;
  // The type named in the record picks the controller, and the controller then judges the object
  // itself. A ResourceViewDto that calls itself MARKET_SECTION is refused, and the map stays as it
  // was.
  if (controller->IsOwnRecord(*view)) {
    _viewsMap.insert_or_assign(view->id, view);
    return;
  }
  ZelLog::Error("Invalid view type. Expected " + GetSimpleName(controller->RecordType()) + ", but got " +
                GetSimpleName(given));
}

}  // namespace vantor
