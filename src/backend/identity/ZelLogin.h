#pragma once

#include <set>
#include <string>
#include <vector>

#include "core/services/Service.h"
#include "engine/scene/Component.h"

namespace vantor {

class AnalyticsObject;
class AnalyticsService;
class DataCacheLocal;
class DeviceIdService;
class IZelLoginProvider;
class OnlineCheckerService;
class ZelLoginAPIClient;
class ZelLoginSettings;
struct SocialUser;
struct ZelAuthResponse;

// Who the player is towards the servers, as it is stored.
struct ZelUser {
  static void Describe(engine::TypeBuilder& type);

  std::string authToken, authId;
  std::vector<std::string> savedAliases;  // accounts elsewhere that are linked to this one
};

// Gives the player an identity. A new installation signs in once, by the device; from then on the stored token is his
// pass to the servers, and a start sends nothing. A token that the servers refuse is renewed. Accounts that he has
// elsewhere are linked, and can bring back an older identity.
class ZelLogin : public engine::Shared,
                 public IService,
                 public IServiceWithDependencies,
                 public IServiceTimeoutOverride,
                 public IUserInteractiveService,
                 public IInitSensitiveService {
 public:
  static constexpr const char *AUTH_USER = "ZelkorAuthUser", *AUTH_TOKEN = "ZelkorAuthToken";
  static void Describe(engine::TypeBuilder& type);
  ZelLogin();
  ~ZelLogin() override;

  const std::string& GetAuthID() const { return _user->authId; }
  const std::string& GetAuthToken() const { return _user->authToken; }
  bool IsAuthenticated() const { return !_user->authToken.empty() && !_user->authId.empty(); }
  // Asks the servers only without a stored token.
  engine::Task<ZelAuthResponse> Auth();
  // Links an account that the player has elsewhere; false when that failed.
  engine::Task<bool> Alias(std::string socialPlatformUserId);
  void SaveUser();
  void ClearUser();

  // --- accounts elsewhere, by the provider's name ---

  engine::Task<bool> LoginThirdParty(std::string providerName);
  bool IsLoggedThirdParty(std::string_view thirdPartyName) const;
  std::string GetSocialIdThirdParty(std::string_view thirdPartyName) const;  // empty when there is none
  const SocialUser* GetThirdPartyUser(std::string_view providerName) const;  // none when there is none

  // An account elsewhere belonged to a player whom the servers knew.
  bool IsUserReinstall() const noexcept { return _isUserReinstall; }
  void SetIsUserReinstall(bool isReinstall) noexcept { _isUserReinstall = isReinstall; }
  engine::Event<void(const std::string& authId)> OnAuthIDChangedAfterAlias;

  // --- for the start-up ---

  std::vector<const engine::TypeInfo*> GetDependencyClasses() const override;
  int InitTimeoutDelay() const override { return -1; }
  engine::Task<ServiceInitializationResponse> AsyncInit() override;
  void ResetService() override;

 private:
  void InitZelUser();
  // Whether it is another one. The alias is the account elsewhere that has brought it, if any.
  bool SetIdentity(const ZelAuthResponse& response, const std::string& alias = {});
  engine::Task<bool> RenewToken(std::string refusedToken);
  engine::Task<bool> SignInAnew();
  engine::Task<> InitializeAndAuthorizeProviders();
  engine::Task<bool> SilentAuthAsync();
  engine::Task<> TryAutoLoginThirdParty();
  engine::Task<> AutoAlias();
  IZelLoginProvider* FindProvider(std::string_view name) const;
  void SetEventContext(AnalyticsObject& item);

  engine::Ptr<ZelLoginSettings> _settings;
  engine::Ref<AnalyticsService> _analytics;
  engine::Ref<DataCacheLocal> _dataCacheLocal;
  engine::Ref<DeviceIdService> _deviceIdService;
  engine::Ref<OnlineCheckerService> _onlineChecker;
  engine::Ptr<ZelLoginAPIClient> _apiClient;
  std::vector<std::string> _initIssues;
  std::vector<engine::Ptr<IZelLoginProvider>> _providers;
  std::shared_ptr<ZelUser> _user = std::make_shared<ZelUser>();
  engine::Ref<engine::SceneObject> _commands;
  bool _isUserReinstall = false;
  engine::Task<bool> _renewal;
  std::set<std::string> _earlierTokens;  // of the same player
};

// Commands of the developer tools.
class ZelLoginCommands : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnStart() override;
  void LogZelLoginAuthId();
  void LogZelLoginNativeId();
};

}  // namespace vantor
