/*
 * Holds the throw and the log call that the header's templates reach through plain functions.
 */
#include "core/values/ListExtension.h"

#include "engine/base/LogConsole.h"

namespace vantor {

void ThrowOutOfRange() { throw engine::ArgumentOutOfRangeError("index"); }
void PrintText(std::string text) { engine::LogInfo(std::move(text)); }

}  // namespace vantor
