#pragma once

namespace vantor {

// Whether the player is one of the maker's own people, who are told apart. Readable at any time: until it is found out
// anew in this run, the answer is that of the run before.
struct IsZelkorUserStatic {
  static constexpr const char* PLAYER_PREF_KEY = "IS_ZELKOR_USER";
  static bool IsZelkorUser();
  static void SetIsZelkorUser(bool isZelkorUser);
};

}  // namespace vantor
