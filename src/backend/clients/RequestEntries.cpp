/*
 * Keeps a short list of names and values in order of arrival, with names unique in any letter
 * case. The constructor, Add and operator[] all go through Find, a linear search.
 */
#include "backend/clients/RequestEntries.h"

#include <strings.h>

#include <algorithm>

#include "engine/base/Error.h"

namespace vantor {

RequestEntries::RequestEntries(std::initializer_list<Entry> entries) {
  reserve(entries.size());
  for (const auto& [name, value] : entries) Add(name, value);
}

const std::string* RequestEntries::Find(std::string_view name) const {
  const auto found = std::ranges::find_if(_entries, [&](const Entry& entry) {
    // Sizes must match first, or "id" would also find "identity".
    return entry.first.size() == name.size() && strncasecmp(entry.first.data(), name.data(), name.size()) == 0;
  });
  return found != _entries.end() ? &found->second : nullptr;
}

void RequestEntries::Add(std::string name, std::string value) {
  if (Find(name) != nullptr) throw engine::DuplicateKeyError(name);
  _entries.emplace_back(std::move(name), std::move(value));
}

std::string& RequestEntries::operator[](std::string_view name) {
  if (const std::string* found = Find(name)) return const_cast<std::string&>(*found);
  // The reference holds only until the next entry is added, as the vector may move.
  return _entries.emplace_back(name, "").second;
}

void RequestEntries::EraseEmpty() {
  std::erase_if(_entries, [](const Entry& entry) { return entry.second.empty(); });
}

}  // namespace vantor
