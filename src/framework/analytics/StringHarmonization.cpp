/*
 * Replaces spaces one by one, so two in a row give two underscores, then lowers the case.
 */
#include "framework/analytics/StringHarmonization.h"

#include <algorithm>

#include "core/values/StringExtensions.h"

namespace vantor {

std::string ToLowerSnakeCase(std::string text) {
  std::ranges::replace(text, ' ', '_');
  return LowerCased(std::move(text));
}

}  // namespace vantor
