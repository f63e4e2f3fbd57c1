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
  dictionary.clear();
  _idle.push_back(std::move(dictionary));
}

}  // namespace vantor
