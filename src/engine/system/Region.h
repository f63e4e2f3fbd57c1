#pragma once

#include <string>

namespace engine {

// Where the phone is used, as its owner has set it. Whatever is set here holds instead.
struct Region {
  static Region& Current();
  Region();

  std::string currency;     // the code of its money, such as "EUR"; empty when nothing is set
  char decimalPoint = '.';  // of numbers for people
};

}  // namespace engine
