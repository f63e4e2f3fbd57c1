#pragma once

#include "backend/online/LocationClients.h"
#include "backend/online/PingProxyService.h"
#include "core/services/Testing.h"
#include "engine/network/testing/ScriptedServer.h"

namespace vantor {

// The settings of a game that has servers: a test's takes the place of all. The content has to be there.
inline void ConnectTo(const engine::ScriptedServer& server) {
  PingProxyConfig::Instance()->offlineMode = false;
  PingProxyConfig::Instance()->uriToPing = server.Address();
  LocationSettings::Instance()->ipAddressUrl = server.Address("ip");
  LocationSettings::Instance()->geoLocationUrl = server.Address("json.gp?ip=");
}

}  // namespace vantor
