#pragma once

#include <deque>
#include <mutex>
#include <string>
#include <string_view>
#include <unordered_map>

namespace vantor {

// Numbers names 0, 1, 2 and so on in the order in which they are first asked for, so that lists and bit masks can stand
// for maps by name. For any thread.
class KeyIndices {
 public:
  static constexpr int invalidIndex = -1;

  KeyIndices() = default;
  KeyIndices(const KeyIndices&) = delete;
  KeyIndices& operator=(const KeyIndices&) = delete;

  int Count() const;
  // invalidIndex, after a word to the log, for an empty name.
  int NameToIndex(std::string_view name);
  // Empty, after a word to the log, when no name has the index. The text stays where it is.
  const std::string& IndexToName(int index) const;

 private:
  mutable std::mutex _lock;
  std::deque<std::string> _names;
  std::unordered_map<std::string_view, int> _indices;
};

// The names of one kind of thing, which T tells. They outlive every App, so that anything may keep an index.
template <class T>
class KeyToIndexMapper {
 public:
  static constexpr int invalidIndex = KeyIndices::invalidIndex;

  static int Count() { return Indices().Count(); }
  static int NameToIndex(std::string_view name) { return Indices().NameToIndex(name); }
  static const std::string& IndexToName(int index) { return Indices().IndexToName(index); }

 private:
  static KeyIndices& Indices() {
    static auto& indices = *new KeyIndices;  // never destroyed: other statics use it until the very end
    return indices;
  }
};

}  // namespace vantor
