#include "framework/analytics/StringHarmonization.h"

namespace vantor {

std::string ToLowerSnakeCase(std::string text) {
  for (char& c : text) {
    if (c == ' ') c = '_';
    if (c >= 'A' && c <= 'Z') c += 'a' - 'A';
  }
  return text;
}

}  // namespace vantor
