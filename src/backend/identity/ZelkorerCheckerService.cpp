#include "backend/identity/ZelkorerCheckerService.h"

#include <algorithm>
#include <array>
#include <ranges>

#include "backend/identity/DeviceIdService.h"
#include "backend/identity/ZelLogin.h"
#include "backend/identity/ZelLoginProvider.h"
#include "core/services/Implementers.h"
#include "core/values/StringExtensions.h"
#include "engine/base/LogConsole.h"
#include "engine/content/Content.h"
#include "engine/types/Describe.h"
#include "framework/analytics/AnalyticsObject.h"
#include "framework/analytics/AnalyticsService.h"
#include "framework/analytics/IsZelkorUserStatic.h"
#include "framework/startup/DeveloperTools.h"

namespace vantor {

namespace {

constexpr const char* kAccounts = "ZelkorerGameAccounts";
constexpr const char* IS_ZELKORER = "is_zelkorer";

struct Ids {
  std::string advertising, device, auth, googlePlay;
};

Ids FindIds() {
  const ServicesManager& services = ServicesManager::Instance();
  auto* advertising = FindImplementer<IAdvertisingId>();
  const auto login = services.GetService<ZelLogin>();
  return {advertising != nullptr ? advertising->GetIdfa() : "",
          services.GetService<DeviceIdService>()->DeviceIdentifier(), login->GetAuthID(),
          login->GetSocialIdThirdParty(ZelLoginProviderIds::GOOGLE_PLAY)};
}

bool IsListed(const Ids& ids) {
  const engine::Content& content = engine::Content::Current();
  if (!content.Exists(kAccounts)) return false;
  const auto accounts = engine::Content::Current().Load<engine::TextAsset>(kAccounts);
  return std::ranges::any_of(std::views::split(accounts->text, ';'), [&](auto part) {
    const std::string_view account = Trimmed(std::string_view(part.begin(), part.end()));  // the text may have lines
    return !account.empty() &&
           (account == ids.advertising || account == ids.device || account == ids.auth || account == ids.googlePlay);
  });
}

}  // namespace

void ZelkorerCheckerService::Describe(engine::TypeBuilder& type) {
  type.Class<ZelkorerCheckerService>("Zelkor.IsZelkorer.ZelkorerCheckerService").Base<IService>();
}

std::vector<const engine::TypeInfo*> ZelkorerCheckerService::GetDependencyClasses() const {
  auto types = ServiceTypes<AnalyticsService, DeviceIdService, ZelLogin>();
  std::ranges::copy(ImplementerTypes<IAdvertisingId>(), std::back_inserter(types));
  return types;
}

engine::Task<ServiceInitializationResponse> ZelkorerCheckerService::AsyncInit() {
  engine::Ref<AnalyticsService> analytics;
  BindService(analytics);
  IsZelkorUserStatic::SetIsZelkorUser(IsListed(FindIds()));
  analytics->SetUserProperty(IS_ZELKORER, IsZelkorUserStatic::IsZelkorUser());
  analytics->AddEventContextSetter("ZelkorerCheckerService", {this, &ZelkorerCheckerService::SetEventContext});
  if (kDeveloperTools) {
    _commands = engine::SceneObject::Create("ZelkorChecker ConsoleCommands");
    _commands->Add<ZelkorerConsoleCommands>();
  }
  co_return ServiceInitializationResponse::Success;
}

void ZelkorerCheckerService::ResetService() {
  if (const auto commands = std::exchange(_commands, {})) Destroy(commands);
}

void ZelkorerCheckerService::SetEventContext(AnalyticsObject& item) {
  AddParameter(item.Parameters(), IS_ZELKORER, IsZelkorUserStatic::IsZelkorUser());
}

void IsZelkorerToggle::Describe(engine::TypeBuilder& type) {
  type.Class<IsZelkorerToggle>("Zelkor.IsZelkorer.IsZelkorerToggle").Base<engine::Component>();
}
void IsZelkorerToggle::OnWake() { Owner().SetActive(IsZelkorUserStatic::IsZelkorUser()); }

void ZelkorerConsoleCommands::Describe(engine::TypeBuilder& type) {
  type.Class<ZelkorerConsoleCommands>("Zelkor.IsZelkorer.ConsoleCommands")
      .Base<engine::Component>()
      .Option("ExposeClass")
      .Operation("LogIds", &ZelkorerConsoleCommands::LogIds)
      .Option("ExposeMethod");
}
void ZelkorerConsoleCommands::LogIds() {
  const Ids ids = FindIds();
  engine::LogInfo("[IsZelkorUser] Identities:\n[IsZelkorUser] IDFA: " + ids.advertising +
                  "\n[IsZelkorUser] DeviceId: " + ids.device + "\n[IsZelkorUser] AuthId: " + ids.auth +
                  "\n[IsZelkorUser] GooglePlay: " + ids.googlePlay);
}

}  // namespace vantor
