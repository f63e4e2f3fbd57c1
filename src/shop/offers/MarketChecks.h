#pragma once

namespace vantor {

// What has to be true of the shop in a settings document that comes with the game, beyond its form.
void AddMarketChecks();

}  // namespace vantor
