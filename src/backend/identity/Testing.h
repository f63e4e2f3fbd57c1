#pragma once

#include "backend/clients/ApiClientSettings.h"
#include "backend/identity/ZelLoginSettings.h"
#include "backend/online/Testing.h"

namespace vantor {

// ConnectTo for a game whose players sign in.
inline void ConnectLoginTo(const engine::ScriptedServer& server) {
  ConnectTo(server);
  ApiClientSettings::Instance()->signingSalt = "$2a$04$abcdefghijklmnopqrstuu";
  ZelLoginSettings::Instance()->_offlineMode = false;
  ZelLoginSettings::Instance()->ProdUrl = server.Address();
}

}  // namespace vantor
