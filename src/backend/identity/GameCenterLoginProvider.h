/*
 * A login provider that ZelLogin can call by itself at the start. Being logged in means here that
 * a user is held: a successful login fills it and Reset removes it.
 */
#pragma once

#include <optional>

#include "backend/identity/ZelLoginProvider.h"

namespace engine {
class TypeBuilder;
}

namespace vantor {

class AnalyticsService;
class DataCacheLocal;

// Signs the player in with the platform's game service.
class GameCenterLoginProvider : public engine::Shared, public IZelLoginProvider {
 public:
  static constexpr const char* LOGGED_IN_THIRD_PARTY = "LOGIN_GAME_CENTER";
  static void Describe(engine::TypeBuilder& type);

  bool ShouldAutoLogin() const override { return true; }
  std::string Name() const override { return ZelLoginProviderIds::GAME_CENTER; }
  // Points into this object, so it must not be kept past Reset.
  const SocialUser* User() const override { return _user ? &*_user : nullptr; }
  engine::Task<LoginProviderResult> Login() override;
  engine::Task<ServiceInitializationResponse> Initialize() override;
  std::vector<const engine::TypeInfo*> GetDependencies() const override;
  bool IsLoggedIn() const override { return _user.has_value(); }
  // Does nothing, so IsLoggedIn stays true after it.
  void LogOut() override {}
  void Reset() override;

 private:
  using Source = engine::TaskCompletionSource<LoginProviderResult>;
  // Takes the source by value and so answers the login it was started for, even if a new
  // Initialize has made another since.
  engine::Task<> Authenticate(Source login);

  engine::Ref<AnalyticsService> _analytics;
  engine::Ref<DataCacheLocal> _dataCacheLocal;
  std::optional<SocialUser> _user;
  std::optional<Source> _login;  // answers once for each initialisation
};

}  // namespace vantor
