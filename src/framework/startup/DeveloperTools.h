#pragma once

namespace vantor {

// Whether this build has the developer tools; components that only serve them are made only then.
//
// Descriptions mark what the tools show. The option "ExposeClass" marks a class and all that derive from it,
// "ExposeField", "ExposeProperty" and "ExposeMethod" mark a member, also where a derived class describes it anew. The
// value of such a mark may be the group that lists the member, which is else its class: .Option("ExposeMethod",
// "Weather"). More options of members:
//
//   "AutoCloseEditor"     calling it closes the editor
//   "ForceFavorite"       it always stands among the favourites
//   "AutoUpdateRealTime"  its value is shown anew every so many seconds; "AutoUpdateFrames" counts in frames
//   "Args"                list of texts: the arguments that a command begins with, one for each parameter
//   "ReadOnly"            can be seen, not changed
//   "Secret"              a text that is shown as dots, and that command lines neither log nor store
//   "Min", "Max"          bounds of a number, with a slider between them: "Slider"
//   "Shifter"             buttons that add and take "ShifterValue", 1 unless told
//   "GetDropdownValues"   the operation of the class that returns the list of texts to choose from
#ifdef DEVELOPMENT
inline constexpr bool kDeveloperTools = true;
#else
inline constexpr bool kDeveloperTools = false;
#endif

}  // namespace vantor
