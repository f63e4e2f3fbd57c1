#pragma once

#include <atomic>
#include <concepts>
#include <cstddef>
#include <cstdint>
#include <functional>
#include <string>
#include <type_traits>
#include <utility>

#include "engine/base/Error.h"

// Lifetimes. Everything that is referred to, listens to events or has tasks of its own derives from Shared.
//
//   Ptr<T>  shares ownership: it keeps the memory. Of an engine object it keeps the plain data after the object was
//           destroyed, and IsAlive tells whether it lives.
//   Ref<T>  owns nothing: it reads as none from the moment when the object was destroyed or freed, for ever.
//
// Both throw NullReferenceError when an absent one is used with -> or *.
namespace engine {

class Shared;

// The small block that references share with their object. It outlives the object while a reference is left.
struct Lifeline {
  std::atomic<uint32_t> count{1};
  std::atomic<bool> alive{true};
  Shared* object = nullptr;
};

class Shared {
 public:
  Shared() noexcept = default;
  Shared(const Shared&) noexcept {}
  Shared& operator=(const Shared&) noexcept { return *this; }

  // False from the moment when references to it read as none.
  bool IsAlive() const noexcept { return !_ended; }
  // By which the log tells where an error came from; empty for what has no name.
  virtual std::string LogName() const { return {}; }

  // The machinery of Ptr and Ref.
  void Retain() const noexcept { _owners.fetch_add(1, std::memory_order_relaxed); }
  void Release() const noexcept {
    if (_owners.fetch_sub(1, std::memory_order_acq_rel) == 1) Free();
  }
  // False when the last owner has left, so that the object is on its way out.
  bool TryRetain() const noexcept;
  uint32_t OwnerCount() const noexcept { return _owners.load(std::memory_order_acquire); }
  Lifeline* SharedLifeline() const;

 protected:
  virtual ~Shared();
  // Makes every reference read as none; the memory stays while somebody owns it.
  void EndLife() noexcept;

 private:
  void Free() const noexcept;  // on the main thread, from whichever thread the last owner left

  mutable std::atomic<uint32_t> _owners{1};  // the creator's; New hands it to the first Ptr
  bool _ended = false;
  mutable std::atomic<Lifeline*> _lifeline{nullptr};
};

void ReleaseLifeline(Lifeline* line) noexcept;

// The Shared of an object that may be known by an interface. One that isn't Shared throws NullReferenceError.
template <class T>
const Shared* SharedOf(const T* object) {
  if constexpr (std::is_base_of_v<Shared, T>) {
    return object;
  } else {
    const auto* shared = dynamic_cast<const Shared*>(object);
    if (shared == nullptr && object != nullptr) ThrowNullReference(__PRETTY_FUNCTION__);
    return shared;
  }
}

template <class T>
class Ref;

template <class T>
class Ptr {
 public:
  using element_type = T;

  Ptr() noexcept = default;
  Ptr(std::nullptr_t) noexcept {}
  Ptr(T* object) : _object(object), _shared(SharedOf(object)) {
    if (_shared != nullptr) _shared->Retain();
  }
  Ptr(const Ptr& other) noexcept : _object(other._object), _shared(other._shared) {
    if (_shared != nullptr) _shared->Retain();
  }
  Ptr(Ptr&& other) noexcept
      : _object(std::exchange(other._object, nullptr)), _shared(std::exchange(other._shared, nullptr)) {}
  template <class U>
    requires std::convertible_to<U*, T*>
  Ptr(const Ptr<U>& other) noexcept : _object(other._object), _shared(other._shared) {
    if (_shared != nullptr) _shared->Retain();
  }
  template <class U>
    requires std::convertible_to<U*, T*>
  Ptr(Ptr<U>&& other) noexcept
      : _object(std::exchange(other._object, nullptr)), _shared(std::exchange(other._shared, nullptr)) {}
  ~Ptr() {
    if (_shared != nullptr) _shared->Release();
  }
  Ptr& operator=(Ptr other) noexcept {
    std::swap(_object, other._object);
    std::swap(_shared, other._shared);
    return *this;
  }

  // Takes over the creator's share of a new object.
  static Ptr Adopt(T* object) noexcept {
    Ptr result;
    result._object = object;
    result._shared = SharedOf(object);
    return result;
  }

  T* Get() const noexcept { return _object; }
  T* operator->() const {
    if (_object == nullptr) ThrowNullReference(__PRETTY_FUNCTION__);
    return _object;
  }
  T& operator*() const { return *operator->(); }
  explicit operator bool() const noexcept { return _object != nullptr; }
  bool IsAlive() const noexcept { return _object != nullptr && _shared->IsAlive(); }

  friend bool operator==(const Ptr& a, const Ptr& b) noexcept { return a._object == b._object; }
  friend bool operator==(const Ptr& a, const T* b) noexcept { return a._object == b; }
  friend bool operator==(const Ptr& a, std::nullptr_t) noexcept { return a._object == nullptr; }
  friend auto operator<=>(const Ptr& a, const Ptr& b) noexcept { return a._object <=> b._object; }

 private:
  template <class U>
  friend class Ptr;
  template <class U>
  friend class Ref;

  T* _object = nullptr;
  const Shared* _shared = nullptr;
};

template <class T>
class Ref {
 public:
  using element_type = T;

  Ref() noexcept = default;
  Ref(std::nullptr_t) noexcept {}
  Ref(T* object) : _object(object) {
    if (object != nullptr) _line = Taken(SharedOf(object)->SharedLifeline());
  }
  Ref(const Ref& other) noexcept : _object(other._object), _line(Taken(other._line)) {}
  Ref(Ref&& other) noexcept
      : _object(std::exchange(other._object, nullptr)), _line(std::exchange(other._line, nullptr)) {}
  template <class U>
    requires std::convertible_to<U*, T*>
  Ref(const Ref<U>& other) noexcept : _object(other._object), _line(Taken(other._line)) {}
  template <class U>
    requires std::convertible_to<U*, T*>
  Ref(const Ptr<U>& other) : _object(other._object) {
    if (other._shared != nullptr) _line = Taken(other._shared->SharedLifeline());
  }
  ~Ref() {
    if (_line != nullptr) ReleaseLifeline(_line);
  }
  Ref& operator=(Ref other) noexcept {
    std::swap(_object, other._object);
    std::swap(_line, other._line);
    return *this;
  }

  T* Get() const noexcept {
    return _line != nullptr && _line->alive.load(std::memory_order_acquire) ? _object : nullptr;
  }
  T* operator->() const {
    T* object = Get();
    if (object == nullptr) ThrowNullReference(__PRETTY_FUNCTION__);
    return object;
  }
  T& operator*() const { return *operator->(); }
  explicit operator bool() const noexcept { return Get() != nullptr; }
  // Keeps the memory from now on; absent when the object is gone.
  Ptr<T> Lock() const noexcept {
    Ptr<T> result;
    if (T* object = Get(); object != nullptr && _line->object->TryRetain()) {
      result._object = object;
      result._shared = _line->object;
    }
    return result;
  }

  friend bool operator==(const Ref& a, const Ref& b) noexcept { return a.Get() == b.Get(); }
  friend bool operator==(const Ref& a, const T* b) noexcept { return a.Get() == b; }
  friend bool operator==(const Ref& a, std::nullptr_t) noexcept { return a.Get() == nullptr; }

 private:
  template <class U>
  friend class Ref;

  static Lifeline* Taken(Lifeline* line) noexcept {
    if (line != nullptr) line->count.fetch_add(1, std::memory_order_relaxed);
    return line;
  }

  T* _object = nullptr;
  Lifeline* _line = nullptr;
};

template <class T, class... Args>
  requires std::is_base_of_v<Shared, T>
Ptr<T> New(Args&&... args) {
  return Ptr<T>::Adopt(new T(std::forward<Args>(args)...));
}

// The object as a T, or none when it isn't one.
template <class T, class U>
Ptr<T> As(const Ptr<U>& object) {
  return Ptr<T>(dynamic_cast<T*>(object.Get()));
}
template <class T, class U>
Ref<T> As(const Ref<U>& object) {
  return Ref<T>(dynamic_cast<T*>(object.Get()));
}

}  // namespace engine

template <class T>
struct std::hash<engine::Ptr<T>> {
  size_t operator()(const engine::Ptr<T>& value) const noexcept { return std::hash<T*>()(value.Get()); }
};
