#pragma once

namespace vantor {

// Whether this build has the developer tools; components that only serve them are made only then. In a description the
// option "ExposeClass" shows a class to the tools, and "ExposeMethod" makes one of its operations a command.
#ifdef DEVELOPMENT
inline constexpr bool kDeveloperTools = true;
#else
inline constexpr bool kDeveloperTools = false;
#endif

}  // namespace vantor
