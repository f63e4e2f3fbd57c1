#pragma once

#include <functional>
#include <string>

#include "engine/base/App.h"
#include "engine/base/Task.h"

namespace vantor {

// The platform's game service, where players have accounts of their own. There is none behind it here, so signing in
// fails; tests put one in its place.
struct SocialPlatform {
  struct Player {
    std::string id, userName;
    bool isAuthenticated = false;
  };
  struct Answer {
    bool isSuccess = false;
    std::string info;
  };
  static SocialPlatform& Current() { return engine::App::Current().Static<SocialPlatform>(); }

  Player localUser;
  // Signs the player of this device in; he may be asked, so it takes as long as he does.
  std::function<engine::Task<Answer>()> authenticate = [] {
    return engine::Task<Answer>::From({false, "There is no game service on this device."});
  };
};

}  // namespace vantor
