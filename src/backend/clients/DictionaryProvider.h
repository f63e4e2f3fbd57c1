#pragma once

#include <deque>

#include "backend/clients/RequestEntries.h"

namespace vantor {

// Keeps emptied entries for the next request, so that building one allocates nothing.
class DictionaryProvider {
 public:
  explicit DictionaryProvider(size_t defaultCapacity) : _defaultCapacity(defaultCapacity) {}
  RequestEntries GetDictionary();
  void ReturnDictionary(RequestEntries dictionary);

 private:
  size_t _defaultCapacity;
  std::deque<RequestEntries> _idle;
};

}  // namespace vantor
