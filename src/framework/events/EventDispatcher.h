#pragma once

#include <typeinfo>

#include "core/log/CustomLogger.h"
#include "engine/base/Event.h"
#include "engine/base/FreeList.h"

namespace vantor {

// A table of listeners by event class. An event is a plain object of its own class, and reaches exactly the listeners
// of that class, in the order in which they registered. One that throws is logged and the others run. What is added or
// removed while events are on their way takes effect when the outermost raise ends, in the order in which it was asked
// for. For the main thread.
class EventDispatcher : public engine::Shared {
 public:
  template <class T>
  using Listener = engine::Delegate<void(const T&)>;

  explicit EventDispatcher(engine::Ptr<ACustomLogger> logger = {});
  ~EventDispatcher() override;

  template <class T>
  void AddListener(Listener<T> listener) {
    Change(typeid(T), &MakeList<T>, engine::New<Request<T>>(std::move(listener), true));
  }
  // AddListener(this, &Shop::OnCurrencyChanged)
  template <class U, class C, class T>
  void AddListener(U* object, void (C::*method)(const T&)) {
    AddListener<T>(Listener<T>(object, method));
  }
  // Every registration of an equal listener.
  template <class T>
  void RemoveListener(Listener<T> listener) {
    Change(typeid(T), &MakeList<T>, engine::New<Request<T>>(std::move(listener), false));
  }
  template <class U, class C, class T>
  void RemoveListener(U* object, void (C::*method)(const T&)) {
    RemoveListener<T>(Listener<T>(object, method));
  }

  template <class T>
  void Raise(const T& event) {
    if constexpr (std::is_polymorphic_v<T>) {
      RaiseObject(typeid(event), dynamic_cast<const void*>(&event));
    } else {
      RaiseObject(typeid(T), &event);
    }
  }
  template <class T>
  void Raise() {
    Raise(T());
  }

  // Drops all listeners. Raises under way still call theirs.
  void Clear();
  void Dispose() { Clear(); }

 private:
  class List : public engine::Shared {
   public:
    virtual size_t Size() const = 0;
    virtual void Call(size_t index, const void* event) const = 0;
    virtual void DropExpired() = 0;
  };
  template <class T>
  class ListOf : public List {
   public:
    size_t Size() const override { return listeners.size(); }
    void Call(size_t index, const void* event) const override { listeners[index](*static_cast<const T*>(event)); }
    void DropExpired() override {
      std::erase_if(listeners, [](const Listener<T>& listener) { return listener.IsExpired(); });
    }
    std::vector<Listener<T>> listeners;
  };
  template <class T>
  static engine::Ptr<List> MakeList() {
    return engine::New<ListOf<T>>();
  }

  // An addition or a removal, that may have to wait. It keeps the listener's object, who is called until it takes
  // effect.
  class ChangeRequest : public engine::Shared {
   public:
    explicit ChangeRequest(bool adds) : adds(adds) {}
    static void* operator new(size_t size) { return engine::FreeList::Take(size); }
    static void operator delete(void* memory, size_t size) noexcept { engine::FreeList::Return(memory, size); }
    virtual void Apply(List& list) const = 0;
    const bool adds;
  };
  template <class T>
  class Request : public ChangeRequest {
   public:
    Request(Listener<T> listener, bool adds)
        : ChangeRequest(adds), _listener(std::move(listener)), _pin(_listener.Pin()) {}
    void Apply(List& list) const override {
      auto& listeners = static_cast<ListOf<T>&>(list).listeners;
      adds ? listeners.push_back(_listener) : static_cast<void>(std::erase(listeners, _listener));
    }

   private:
    Listener<T> _listener;
    engine::Ptr<const engine::Shared> _pin;
  };

  struct Entry {
    const std::type_info* type;
    engine::Ptr<List> list;
  };
  struct Pending {
    const std::type_info* type;
    engine::Ptr<List> (*make)();
    engine::Ptr<ChangeRequest> request;
  };

  void Change(const std::type_info& type, engine::Ptr<List> (*make)(), engine::Ptr<ChangeRequest> request);
  void Apply(const Pending& change);
  void RaiseObject(const std::type_info& type, const void* event);
  List* Find(const std::type_info& type) const;

  std::vector<Entry> _listeners;  // sorted by type
  std::vector<Pending> _pending;
  int _processingEvents = 0;
  engine::Ptr<ACustomLogger> _logger;
};

}  // namespace vantor
