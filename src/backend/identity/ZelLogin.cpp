/*
 * Signs the player in and keeps the record of who that is. A start loads the stored user, or
 * begins one under the device's id, then gets a token from the servers, logs in with the providers
 * and links their accounts to the player as aliases. Problems on the way are gathered in
 * _initIssues and returned with the result. Later, PlayerSession asks RenewToken for a new token
 * when one is refused. Changes of identity after the first sign-in go through SetIdentity, which
 * tells listeners when the player is another one.
 */
#include "backend/identity/ZelLogin.h"

#include <algorithm>

#include "backend/clients/PlayerSession.h"
#include "backend/identity/DeviceIdService.h"
#include "backend/identity/ZelLoginAPIClient.h"
#include "backend/identity/ZelLoginProvider.h"
#include "backend/identity/ZelLoginSettings.h"
#include "backend/online/OnlineCheckerService.h"
#include "core/log/ZelLog.h"
#include "core/services/GetService.h"
#include "core/services/ServicesManager.h"
#include "core/values/StringExtensions.h"
#include "engine/base/App.h"
#include "engine/base/Format.h"
#include "engine/base/LogConsole.h"
#include "engine/base/Waits.h"
#include "engine/scene/Scene.h"
#include "engine/types/Describe.h"
#include "framework/analytics/AnalyticsObject.h"
#include "framework/analytics/AnalyticsService.h"
#include "framework/startup/DeveloperTools.h"
#include "framework/storage/DataCacheLocal.h"

namespace vantor {

using engine::Task;

namespace {

constexpr const char* kEmitter = "ZelLogin";
constexpr const char* ANALYTICS_ATTRIBUTE_AUTH_ID = "zellogin_auth_id";
// Where earlier versions kept the player.
constexpr const char *AUTH_ID = "ZelkorAuthID", *SAVED_ALIASES = "AuthAliases";

// True when the task ends first. On a timeout the task is not cancelled but runs on, so callers
// must expect its effects later.
Task<bool> EndsWithin(engine::TaskBase task, int seconds) {
  const engine::CancellationTokenSource timeout;
  const size_t first = co_await engine::WhenAny({task, engine::Delay(seconds, timeout.Token())});
  // Ends the delay, which would otherwise keep running after the task is done.
  timeout.Cancel();
  co_return first == 0;
}

// Counts the time in which the player could answer.
Task<> TimeoutTask(int secondsTimeout) {
  // Ten seconds are 100 ticks of a tenth; a tick without focus is not counted, so a minute in the
  // background uses up nothing.
  for (int tenths = 0; tenths < secondsTimeout * 10;) {
    co_await engine::Delay(0.1);
    if (engine::App::Current().HasFocus()) ++tenths;
  }
}

}  // namespace

void ZelUser::Describe(engine::TypeBuilder& type) {
  type.Class<ZelUser>()
      .Field("authToken", &ZelUser::authToken)
      .Field("authId", &ZelUser::authId)
      .Field("savedAliases", &ZelUser::savedAliases);
}

void ZelLogin::Describe(engine::TypeBuilder& type) {
  type.Class<ZelLogin>("Zelkor.Kesh.ZelkorLogin.ZelLogin").Base<IService>();
}

ZelLogin::ZelLogin() : _settings(ZelLoginSettings::Instance()) {
  // Without settings there are no providers, and AsyncInit reports the failure.
  if (!_settings) return;
  if (_settings->Providers.empty()) {
    ZelLog::Error(kEmitter, "There are no providers in the list of registered providers.");
  }
  for (const std::string& name : _settings->Providers) {
    const engine::TypeInfo* type = engine::TypeRegistry::Current().Find(name);
    if (type == nullptr || !type->CanCreate()) {
      ZelLog::Error(kEmitter, "Type missing in providers " + name);
    } else if (auto provider = engine::As<IZelLoginProvider>(type->Create())) {
      _providers.push_back(std::move(provider));
    }
  }
}

ZelLogin::~ZelLogin() = default;

// --- start and reset ---

std::vector<const engine::TypeInfo*> ZelLogin::GetDependencyClasses() const {
  auto types = ServiceTypes<AnalyticsService, DataCacheLocal, DeviceIdService, OnlineCheckerService>();
  // The providers are initialised inside this service's own start and bind their services there,
  // so those count as dependencies too. A type can appear twice, such as AnalyticsService.
  for (const auto& provider : _providers) {
    const auto others = provider->GetDependencies();
    types.insert(types.end(), others.begin(), others.end());
  }
  return types;
}

Task<ServiceInitializationResponse> ZelLogin::AsyncInit() {
  BindService(_analytics);
  BindService(_dataCacheLocal);
  BindService(_deviceIdService);
  BindService(_onlineChecker);
  if (!_settings) co_return {ServiceStatus::FAILURE, "There are no settings"};
  _apiClient = engine::New<ZelLoginAPIClient>(_analytics, _dataCacheLocal);
  PlayerSession::SetRenewal([self = engine::Ref(this)](std::string refusedToken) {
    // Answers false once the reference no longer leads to a service.
    return self ? self->RenewToken(std::move(refusedToken)) : Task<bool>::From(false);
  });
  _initIssues.clear();
  if (kDeveloperTools) {
    _commands = engine::SceneObject::Create("ZelLoginCommands");
    _commands->Add<ZelLoginCommands>();
  }
  // Must come before the providers' step, whose sign-in sends the user's id.
  InitZelUser();
  co_await InitializeAndAuthorizeProviders();
  _analytics->AddEventContextSetter(kEmitter, {this, &ZelLogin::SetEventContext});
  // A token or offline mode is enough, so a start can succeed with issues listed, for instance
  // when a stored token exists but there is no connection.
  const bool isReady = IsAuthenticated() || _settings->_offlineMode;
  co_return {isReady ? ServiceStatus::SUCCESS : ServiceStatus::FAILURE, Joined(_initIssues, ";")};
}

void ZelLogin::ResetService() {
  if (const auto commands = std::exchange(_commands, {})) Destroy(commands);
}

// Takes the first that applies: the keys of earlier versions, the present record, or a blank user.
// Whichever it is, an empty id is then replaced by the device's.
void ZelLogin::InitZelUser() {
  _user = std::make_shared<ZelUser>();
  if (_dataCacheLocal->HasDataKey(AUTH_ID)) {
    _user->authId = _dataCacheLocal->GetString(AUTH_ID);
    _user->authToken = _dataCacheLocal->GetString(AUTH_TOKEN);
    if (const auto aliases = _dataCacheLocal->GetObject<std::vector<std::string>>(SAVED_ALIASES)) {
      _user->savedAliases = *aliases;
    }
    // The new record is on the disk before the old ones go, and the id goes first: while it is there, all is read anew.
    SaveUser();
    _dataCacheLocal->Save();
    // AUTH_TOKEN is not deleted, since SaveUser has just written the token under that same key.
    _dataCacheLocal->DeleteKey(AUTH_ID);
    _dataCacheLocal->DeleteKey(SAVED_ALIASES);
  } else if (const auto stored = _dataCacheLocal->GetObject<ZelUser>(AUTH_USER)) {
    _user = stored;
    _dataCacheLocal->SetString(AUTH_TOKEN, _user->authToken);  // the clients' copy, which can get lost by itself
  }
  if (!_user->authId.empty()) return;
  _user->authId = _deviceIdService->DeviceIdentifier();
  SaveUser();
}

// Keeps the record, the separate copy of the token and the user property in step. Writing to the
// disk by Save is left to the caller.
void ZelLogin::SaveUser() {
  _dataCacheLocal->SetObject(AUTH_USER, _user);
  _dataCacheLocal->SetString(AUTH_TOKEN, _user->authToken);
  _analytics->SetUserProperty(ANALYTICS_ATTRIBUTE_AUTH_ID, _user->authId);
}

// Leaves a blank user without an id; InitZelUser gives it one again at the next start.
void ZelLogin::ClearUser() {
  _user = std::make_shared<ZelUser>();
  _dataCacheLocal->DeleteKey(AUTH_USER);
  _dataCacheLocal->DeleteKey(AUTH_TOKEN);
  _dataCacheLocal->Save();
}

Task<> ZelLogin::InitializeAndAuthorizeProviders() {
  // Done in offline mode as well, because a provider can be asked to log in later and needs its
  // services by then.
  for (const auto& provider : _providers) co_await provider->Initialize();
  if (_settings->_offlineMode) co_return;
  if (!co_await _onlineChecker->IsOnline()) {
    _initIssues.push_back("Client is offline. The service will fail if no auth token found cached.");
    co_return;
  }
  // Without a signed-in player there is nobody to link accounts to, so the rest is skipped. The
  // third-party logins go before AutoAlias, which looks only at providers that are logged in.
  if (!co_await SilentAuthAsync()) co_return;
  co_await TryAutoLoginThirdParty();
  co_await AutoAlias();
}

// --- signing in ---

Task<bool> ZelLogin::SilentAuthAsync() {
  const Task<ZelAuthResponse> auth = Auth();
  // One that comes too late still stores its token, for the next start.
  if (!co_await EndsWithin(auth, _settings->_authTimeoutSeconds)) {
    _initIssues.push_back("SILENT_AUTH_TIMED_OUT");
    co_return false;
  }
  const ZelAuthResponse& response = auth.Result();
  if (!response.success) _initIssues.push_back(response.error.empty() ? "Failed Silent Auth" : response.error);
  co_return response.success;
}

Task<ZelAuthResponse> ZelLogin::Auth() {
  ZelAuthResponse response;
  // A stored token answers without a request to the servers.
  if (IsAuthenticated()) {
    response.success = true;
    response.userId = _user->authId;
    response.token = _user->authToken;
    co_return response;
  }
  response = co_await _apiClient->Auth(_user->authId);
  // The call to itself takes the branch above, so the token already stored is returned and this
  // response does not overwrite it.
  if (IsAuthenticated()) co_return co_await Auth();  // a later call was faster
  if (response.success) {
    _user->authToken = response.token;
    _user->authId = response.userId;
    SaveUser();
  } else {
    ZelLog::Error(kEmitter, "Auth - Authentication failed, _authID:" + _user->authId + ". Response: " + response.error);
  }
  co_return response;
}

Task<> ZelLogin::TryAutoLoginThirdParty() {
  // One allowance for all providers together: of 10 seconds, a first login that takes 7 leaves 3
  // to the next.
  const Task<> timeout = TimeoutTask(_settings->_authTimeoutSeconds);
  OnUserInteractionStart.Raise();
  for (const auto& provider : _providers) {
    if (!provider->ShouldAutoLogin()) continue;
    // Inside the loop, so a provider that throws becomes an issue, the others still get their turn
    // and the end of the interaction is raised.
    try {
      const Task<LoginProviderResult> login = provider->Login();
      if (co_await engine::WhenAny(timeout, login) == 0) {
        _initIssues.push_back(provider->Name() + "_TIMED_OUT");
      } else {
        login.Result();  // throws what went wrong
      }
    } catch (...) {
      _initIssues.push_back(engine::MessageOf(std::current_exception()));
    }
  }
  OnUserInteractionEnd.Raise();
}

// Takes over the token and user id of a response and returns true if the player is now another
// one. A new token for the same id keeps the aliases, remembers the old token and returns false.
bool ZelLogin::SetIdentity(const ZelAuthResponse& response, const std::string& alias) {
  _earlierTokens.insert(std::exchange(_user->authToken, response.token));
  const std::string old = std::exchange(_user->authId, response.userId);
  if (old != _user->authId) _user->savedAliases.clear();  // they would not bring the player before back
  // Comes after the clearing, so the alias that led to the new player stays in the list.
  if (!alias.empty()) _user->savedAliases.push_back(alias);
  SaveUser();
  if (old == _user->authId) return false;
  // Tokens of the player before must not count as renewed ones; RenewToken would otherwise have
  // their requests repeated as the new player.
  _earlierTokens.clear();
  // Raised after SaveUser, so listeners find the new identity already stored.
  OnAuthIDChangedAfterAlias.Raise(_user->authId);
  return true;
}

// True tells the caller to repeat its request with the current token. A refused token that is no
// longer current needs no new sign-in: it gives true if it was an earlier one of this player,
// false if it is unknown.
Task<bool> ZelLogin::RenewToken(std::string refusedToken) {
  if (refusedToken != _user->authToken) {  // it was renewed meanwhile, or another player has signed in
    return Task<bool>::From(_earlierTokens.contains(refusedToken) && IsAuthenticated());
  }
  // Requests refused at the same time share one renewal: three refusals of the same token lead to
  // a single sign-in, and all three get its result.
  if (!_renewal || _renewal.IsCompleted()) _renewal = SignInAnew();
  return _renewal;
}

Task<bool> ZelLogin::SignInAnew() {
  // Copied, because the user's id can change during the wait and the comparison below needs the
  // one that was sent.
  const std::string player = _user->authId;
  const ZelAuthResponse response = co_await _apiClient->Auth(player);
  if (player != _user->authId) co_return false;  // another one has signed in meanwhile
  if (!response.success) {
    ZelLog::Error(kEmitter, "The servers refuse the player's token, and give no other: " + response.error);
    co_return false;
  }
  // Turned round on purpose: if the servers answer with another player, the identity is taken over
  // but the old player's request must not be repeated.
  co_return !SetIdentity(response);
}

// --- accounts elsewhere ---

Task<> ZelLogin::AutoAlias() {
  for (const auto& provider : _providers) {
    if (provider->IsLoggedIn()) co_await Alias(provider->User()->id);
  }
}

Task<bool> ZelLogin::Alias(std::string socialPlatformUserId) {
  // Already linked, so no request is made. SetIdentity empties this list when the player changes,
  // and accounts are then linked anew.
  if (std::ranges::find(_user->savedAliases, socialPlatformUserId) != _user->savedAliases.end()) co_return true;
  try {
    const Task<ZelAuthResponse> alias = _apiClient->Alias(socialPlatformUserId);
    // An answer that comes after the timeout is not passed to SetIdentity, so the alias is not
    // saved and a later call tries again.
    if (!co_await EndsWithin(alias, _settings->_authTimeoutSeconds)) {
      _initIssues.push_back("ALIASING_TIMED_OUT");
      co_return false;
    }
    const ZelAuthResponse& response = alias.Result();
    if (!response.success) {
      _initIssues.push_back("FAILED_SAVING_ALIAS");
      ZelLog::Error(kEmitter,
                    engine::Format("Alias - Alias failed, _authID:{0}. Response: {1}", _user->authId, response.error));
      co_return false;
    }
    if (response.userExists) _isUserReinstall = true;
    // Linking can change the player, when the response carries another user id. That still counts
    // as success and is only noted as an issue.
    if (SetIdentity(response, socialPlatformUserId)) _initIssues.push_back("ALIAS_CHANGED_AUTH_ID");
    co_return true;
  } catch (...) {
    _initIssues.push_back(engine::MessageOf(std::current_exception()));
    co_return false;
  }
}

IZelLoginProvider* ZelLogin::FindProvider(std::string_view name) const {
  const auto found = std::ranges::find_if(_providers, [&](const auto& provider) { return provider->Name() == name; });
  return found != _providers.end() ? found->Get() : nullptr;
}

Task<bool> ZelLogin::LoginThirdParty(std::string providerName) {
  IZelLoginProvider* provider = FindProvider(providerName);
  if (provider == nullptr) {
    ZelLog::Error(kEmitter, "Missing provider " + providerName);
    co_return false;
  }
  const LoginProviderResult result = co_await provider->Login();
  // Returns without linking; only a fresh success goes on to Alias.
  if (result == LoginProviderResult::AlreadyLoggedIn) co_return true;
  const SocialUser* user = provider->User();
  // The order matters: the user is looked at only after a success, and Alias is sent only when
  // there is a user to read the id from.
  co_return result == LoginProviderResult::Success&& user != nullptr&& co_await Alias(user->id);
}

bool ZelLogin::IsLoggedThirdParty(std::string_view thirdPartyName) const {
  const IZelLoginProvider* provider = FindProvider(thirdPartyName);
  return provider != nullptr && provider->IsLoggedIn();
}

std::string ZelLogin::GetSocialIdThirdParty(std::string_view thirdPartyName) const {
  const IZelLoginProvider* provider = FindProvider(thirdPartyName);
  const SocialUser* user = provider != nullptr ? provider->User() : nullptr;
  // Empty both for an unknown provider and for one without a user; neither is logged.
  return user != nullptr ? user->id : std::string();
}

const SocialUser* ZelLogin::GetThirdPartyUser(std::string_view providerName) const {
  const IZelLoginProvider* provider = FindProvider(providerName);
  if (provider == nullptr) ZelLog::Error(kEmitter, "Missing provider " + std::string(providerName));
  return provider != nullptr ? provider->User() : nullptr;
}

void ZelLogin::SetEventContext(AnalyticsObject& item) {
  // The id is empty after ClearUser, and events then go without the parameter.
  if (!_user->authId.empty()) AddParameter(item.Parameters(), ANALYTICS_ATTRIBUTE_AUTH_ID, _user->authId);
}

// --- commands ---

void ZelLoginCommands::Describe(engine::TypeBuilder& type) {
  type.Class<ZelLoginCommands>("Zelkor.Kesh.ZelkorLogin.ZelLoginCommands")
      .Base<engine::Component>()
      .Option("ExposeClass")
      .Operation("LogZelLoginAuthId", &ZelLoginCommands::LogZelLoginAuthId)
      .Option("ExposeMethod")
      .Operation("LogZelLoginNativeId", &ZelLoginCommands::LogZelLoginNativeId)
      .Option("ExposeMethod");
}

// Keeps the object across scene changes; ZelLogin's ResetService destroys it.
void ZelLoginCommands::OnStart() { engine::SceneWorld::Current().KeepForever(Owner()); }
void ZelLoginCommands::LogZelLoginAuthId() { engine::LogInfo(GetService<ZelLogin>()->GetAuthID()); }
void ZelLoginCommands::LogZelLoginNativeId() {
  engine::LogInfo(GetService<ZelLogin>()->GetSocialIdThirdParty(ZelLoginProviderIds::NATIVE_LOGIN));
}

}  // namespace vantor
