#include "framework/analytics/StringHarmonization.h"

std::string Zelkor::Analytics::StringHarmonization::ToLowerSnakeCase(std::string text) {
  for (char& c : text) {
    if (c == ' ') c = '_';
    if (c >= 'A' && c <= 'Z') c += 'a' - 'A';
  }
  return text;
}
