/*
 * Turns the answer of the platform's social service into a login result, a stored flag and a
 * SocialUser. Initialize has to come first, as it binds the services and creates the completion
 * source that Login waits on. Authenticate runs apart from Login and answers through that source,
 * which lets Reset release a waiting caller although the platform has not replied.
 */
#include "backend/identity/GameCenterLoginProvider.h"

#include "backend/platform/SocialPlatform.h"
#include "core/log/ZelLog.h"
#include "core/services/ServicesManager.h"
#include "engine/types/Describe.h"
#include "framework/analytics/AnalyticsService.h"
#include "framework/storage/DataCacheLocal.h"

namespace vantor {

namespace {

constexpr const char* kEmitter = "GameCenterLoginProvider";
// The player of a device whose game service is only simulated.
constexpr const char *kPlaceholderId = "1000", *kPlaceholderName = "Player";

// Why nobody is signed in; none when somebody is.
std::optional<std::string> FailureOf(const SocialPlatform::Answer& answer, const SocialPlatform::Player& player) {
  // A refused request comes first, because its info tells more than the player's fields do.
  if (!answer.isSuccess) return answer.info;
  if (player.id == "Unavailable Player Identification") return player.id;
  // Id and name must both match; a player "1000" with another name is let through.
  if (player.id == kPlaceholderId && player.userName == kPlaceholderName) return "Placeholder user of the engine";
  if (player.id.empty()) return "Empty User ID";
  if (player.id == "UnknownID") return "Unknown User ID";
  return std::nullopt;
}

}  // namespace

void GameCenterLoginProvider::Describe(engine::TypeBuilder& type) {
  type.Class<GameCenterLoginProvider>("Zelkor.Kesh.ZelkorLogin.GameCenterLoginProvider");
}

std::vector<const engine::TypeInfo*> GameCenterLoginProvider::GetDependencies() const {
  return ServiceTypes<AnalyticsService, DataCacheLocal>();
}

engine::Task<ServiceInitializationResponse> GameCenterLoginProvider::Initialize() {
  BindService(_analytics);
  BindService(_dataCacheLocal);
  _login.emplace();
  co_return ServiceInitializationResponse::Success;
}

engine::Task<LoginProviderResult> GameCenterLoginProvider::Login() {
  // A copy, so this call keeps its source when Reset empties the member. The value is missing
  // before Initialize, and value() then throws.
  const Source login = _login.value();
  Authenticate(login).Forget();
  co_return co_await login.GetTask();
}

engine::Task<> GameCenterLoginProvider::Authenticate(Source login) {
  const SocialPlatform::Answer answer = co_await SocialPlatform::Current().authenticate();
  const SocialPlatform::Player& player = SocialPlatform::Current().localUser;
  const std::optional<std::string> failure = FailureOf(answer, player);
  // The flag is true when there is no failure text; "Empty User ID", for one, stores false.
  _dataCacheLocal->SetBool(LOGGED_IN_THIRD_PARTY, !failure);
  if (failure) {
    ZelLog::Error(kEmitter, "SubLoginNative - Failed, info: " + *failure);
    _analytics->SendEvent("login_native_error", {{"reason", *failure}, {"item_id", player.id}});
  } else {
    _user = SocialUser{player.isAuthenticated, player.id, player.userName};
    _analytics->SetUserProperty("zellogin_native_login_id", player.id);
  }
  // Comes last, so that whoever waits on Login finds User() and the stored flag up to date.
  login.TrySetResult(failure ? LoginProviderResult::Failed : LoginProviderResult::Success);
}

void GameCenterLoginProvider::Reset() {
  _user.reset();
  // The member is emptied before the cancelling, so code that wakes up from it no longer finds the
  // old source.
  if (const auto login = std::exchange(_login, {})) login->TrySetCancelled();
}

}  // namespace vantor
