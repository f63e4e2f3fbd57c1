#include "backend/clients/DictionaryProvider.h"

namespace vantor {

RequestEntries DictionaryProvider::GetDictionary() {
  if (_idle.empty()) {
    RequestEntries dictionary;
    dictionary.reserve(_defaultCapacity);
    return dictionary;
  }
  RequestEntries dictionary = std::move(_idle.front());
  _idle.pop_front();
  return dictionary;
}

void DictionaryProvider::ReturnDictionary(RequestEntries dictionary) {
  // Callers also hand in entries of their own, which would heap up.
  if (dictionary.capacity() == 0 || _idle.size() >= _defaultCapacity) return;
  dictionary.clear();
  _idle.push_back(std::move(dictionary));
}

}  // namespace vantor
