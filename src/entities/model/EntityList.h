#pragma once

#include <algorithm>
#include <iterator>
#include <vector>

namespace vantor {

// Objects in the order in which they came. They may come and go while somebody walks over the list: he meets none that
// has gone, and none that came after he had begun.
template <class T>
class EntityList {
 public:
  class Walk {
   public:
    explicit Walk(const EntityList& list) : _list(list), _end(list._items.size()) {
      ++_list._walks;
      Skip();
    }
    Walk(const Walk&) = delete;
    Walk& operator=(const Walk&) = delete;
    ~Walk() {
      if (--_list._walks == 0) _list.Close();
    }
    T& operator*() const { return *_list._items[_at]; }
    Walk& operator++() {
      ++_at;
      Skip();
      return *this;
    }
    bool operator==(std::default_sentinel_t) const noexcept { return _at == _end; }

   private:
    void Skip() {
      while (_at < _end && _list._items[_at] == nullptr) ++_at;
    }
    const EntityList& _list;
    size_t _at = 0, _end;
  };

  EntityList() = default;
  EntityList(const EntityList&) = delete;
  EntityList& operator=(const EntityList&) = delete;

  Walk begin() const { return Walk(*this); }
  std::default_sentinel_t end() const { return {}; }
  // For those who do much with each: its memory is on the way before its turn comes, first its own, then what `fetch`
  // asks for.
  template <class Fetcher, class F>
  void ForEach(Fetcher&& fetch, F&& function) const {
    const Walk walk(*this);
    for (size_t i = 0, end = _items.size(); i < end; ++i) {
      Fetch(i + kAhead);
      if (T* next = At(i + 1)) fetch(*next);
      if (T* item = _items[i]) function(*item);
    }
  }
  // The same, the last one first.
  template <class Fetcher, class F>
  void ForEachFromLast(Fetcher&& fetch, F&& function) const {
    const Walk walk(*this);
    for (size_t i = _items.size(); i-- > 0;) {
      Fetch(i - kAhead);
      if (T* next = At(i - 1)) fetch(*next);
      if (T* item = _items[i]) function(*item);
    }
  }

  void Add(T& item) { _items.push_back(&item); }
  void Remove(T& item) {
    const auto place = std::find(_items.rbegin(), _items.rend(), &item);
    if (place == _items.rend()) return;
    *place = nullptr;
    _hasHoles = true;
    if (_walks == 0) Close();
  }

 private:
  static constexpr size_t kAhead = 3;
  T* At(size_t at) const { return at < _items.size() ? _items[at] : nullptr; }
  // The beginning of it, where what each frame reads lies.
  void Fetch(size_t at) const {
    const char* item = reinterpret_cast<const char*>(At(at));
    for (size_t line = 0; item != nullptr && line < 7; ++line) __builtin_prefetch(item + line * 64);
  }
  void Close() const {
    if (std::exchange(_hasHoles, false)) std::erase(_items, nullptr);
  }
  mutable std::vector<T*> _items;
  mutable int _walks = 0;
  mutable bool _hasHoles = false;
};

}  // namespace vantor
