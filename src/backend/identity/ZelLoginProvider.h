#pragma once

#include <string>

#include "core/services/Service.h"

namespace vantor {

// The player's account with somebody else.
struct SocialUser {
  bool loggedIn = false;
  std::string id, userName;
};

ENGINE_ENUM(LoginProviderResult, AlreadyLoggedIn = -1, Failed, Success);

// The names by which callers ask for providers.
struct ZelLoginProviderIds {
  static constexpr const char *GOOGLE_PLAY = "GooglePlay", *GAME_CENTER = "GameCenter", *NATIVE_LOGIN = GOOGLE_PLAY;
};

// Signs the player in with an account that he has elsewhere. The settings of the login name the classes.
class IZelLoginProvider {
 public:
  virtual bool ShouldAutoLogin() const = 0;  // during the start
  virtual std::string Name() const = 0;
  virtual const SocialUser* User() const = 0;  // none while nobody is signed in
  virtual engine::Task<LoginProviderResult> Login() = 0;
  virtual engine::Task<ServiceInitializationResponse> Initialize() = 0;
  virtual std::vector<const engine::TypeInfo*> GetDependencies() const = 0;  // services that start before the login
  virtual bool IsLoggedIn() const = 0;
  virtual void LogOut() = 0;
  virtual void Reset() = 0;

 protected:
  ~IZelLoginProvider() = default;
};

}  // namespace vantor
