#pragma once

#include <deque>

#include "backend/clients/RequestEntries.h"

namespace vantor {

// Keeps emptied entries for the next requests, so that building one needs no new list.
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
