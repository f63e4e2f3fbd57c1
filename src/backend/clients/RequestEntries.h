#pragma once

#include <initializer_list>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace vantor {

// What a request carries in its body, its address or its headers: texts by names, in the order in which they came.
// Names that differ only in letter case are the same.
class RequestEntries {
 public:
  using Entry = std::pair<std::string, std::string>;

  RequestEntries() = default;
  RequestEntries(std::initializer_list<Entry> entries);

  void Add(std::string name, std::string value);  // throws DuplicateKeyError when the name is taken
  std::string& operator[](std::string_view name);
  const std::string* Find(std::string_view name) const;  // none when there is none
  void EraseEmpty();                                     // those without a value

  bool empty() const noexcept { return _entries.empty(); }
  size_t size() const noexcept { return _entries.size(); }
  size_t capacity() const noexcept { return _entries.capacity(); }
  void reserve(size_t count) { _entries.reserve(count); }
  void clear() noexcept { _entries.clear(); }
  auto begin() const noexcept { return _entries.begin(); }
  auto end() const noexcept { return _entries.end(); }

 private:
  std::vector<Entry> _entries;  // so few that a search is the fastest
};

}  // namespace vantor
