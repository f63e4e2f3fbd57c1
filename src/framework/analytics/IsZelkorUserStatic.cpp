/*
 * Keeps a yes or no in the preferences as 1 or 0; a number above zero counts as yes.
 */
#include "framework/analytics/IsZelkorUserStatic.h"

#include "engine/system/Preferences.h"

namespace vantor {

bool IsZelkorUserStatic::IsZelkorUser() { return engine::Preferences::Current().GetInt(PLAYER_PREF_KEY) > 0; }
void IsZelkorUserStatic::SetIsZelkorUser(bool isZelkorUser) {
  engine::Preferences::Current().SetInt(PLAYER_PREF_KEY, isZelkorUser ? 1 : 0);
}

}  // namespace vantor
