#pragma once

#include <functional>
#include <string>

#include "engine/base/Task.h"

namespace vantor {

// The token with which the player talks to the servers. Readable before any service has started; the login stores it.
struct PlayerSession {
  static constexpr const char* PLAYER_TOKEN = "ZelkorAuthToken";
  static std::string GetToken();  // empty when there is none
  static void SetToken(std::string token);
  static void LogOut();
  static bool IsLoggedIn() { return !GetToken().empty(); }

  // The login says how a token that the servers refuse is renewed. False when the player has none that is his.
  using Renewal = std::function<engine::Task<bool>(std::string refusedToken)>;
  static void SetRenewal(Renewal renewal);
  static engine::Task<bool> Renew(std::string refusedToken);
};

// The same for a member of the team who works with administration tools.
struct ZelkorAdminSession {
  static constexpr const char* MEMBER_TOKEN = "ZelkorAdmin.MemberToken";
  static std::string GetToken();
  static void SetToken(std::string token);
  static void LogOut();
  static bool IsLoggedIn() { return !GetToken().empty(); }
};

}  // namespace vantor
