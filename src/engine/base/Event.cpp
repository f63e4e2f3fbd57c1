#include "engine/base/Event.h"

#include <algorithm>
#include <mutex>

namespace engine {

// Holds the listeners. Made when the first one comes, and outlives the event while a Subscription refers to it.
struct AnyEvent::Core {
  std::atomic<int> owners{1};
  std::mutex mutex;
  std::shared_ptr<List> list;

  static void Drop(Core* core) {
    if (core->owners.fetch_sub(1, std::memory_order_acq_rel) == 1) delete core;
  }

  // What leaves the list is freed after the lock: a listener's destructor may come back here.
  void Add(AnyDelegate listener) {
    List expired;
    const std::lock_guard lock(mutex);
    List& own = Own();
    if (own.size() == own.capacity()) {
      const auto gone =
          std::stable_partition(own.begin(), own.end(), [](const auto& other) { return !other.IsExpired(); });
      expired.assign(std::move_iterator(gone), std::move_iterator(own.end()));
      own.erase(gone, own.end());
    }
    own.push_back(std::move(listener));
  }
  template <class F>
  void RemoveLast(F&& matches) {
    AnyDelegate removed;
    const std::lock_guard lock(mutex);
    if (!list) return;
    const auto last = std::find_if(list->rbegin(), list->rend(), matches);
    if (last == list->rend()) return;
    const auto place = list->rend() - last - 1;
    List& own = Own();
    removed = std::move(own[static_cast<size_t>(place)]);
    own.erase(own.begin() + place);
  }

 private:
  // The list, for a change. A raise under way keeps the one that it began with.
  List& Own() {
    if (!list) {
      list = std::make_shared<List>();
    } else if (list.use_count() > 1) {
      list = std::make_shared<List>(*list);
    } else {
      std::atomic_thread_fence(std::memory_order_acquire);  // what the last raise read, it has read
    }
    return *list;
  }
};

AnyEvent::AnyEvent(AnyEvent&& other) noexcept : _core(other._core.exchange(nullptr, std::memory_order_acq_rel)) {}

AnyEvent::~AnyEvent() {
  if (Core* core = _core.load(std::memory_order_acquire)) Core::Drop(core);
}

AnyEvent::Core& AnyEvent::Made() {
  Core* core = _core.load(std::memory_order_acquire);
  if (core != nullptr) return *core;
  auto* created = new Core;
  if (_core.compare_exchange_strong(core, created, std::memory_order_acq_rel)) return *created;
  delete created;  // another thread was first
  return *core;
}

void AnyEvent::AddListener(AnyDelegate listener) { Made().Add(std::move(listener)); }
void AnyEvent::RemoveListener(const AnyDelegate& listener) {
  Made().RemoveLast([&](const AnyDelegate& other) { return other == listener; });
}

Subscription AnyEvent::SubscribeListener(AnyDelegate listener) {
  const auto ended = std::make_shared<std::atomic<bool>>(false);
  listener._ended = ended;
  Core& core = Made();
  core.Add(std::move(listener));
  core.owners.fetch_add(1, std::memory_order_relaxed);
  return Subscription([held = std::shared_ptr<Core>(&core, &Core::Drop), ended] {
    ended->store(true, std::memory_order_release);  // a raise under way has a list of its own
    held->RemoveLast([&](const AnyDelegate& other) { return other._ended == ended; });
  });
}

void AnyEvent::Clear() {
  std::shared_ptr<List> dropped;
  Core& core = Made();
  const std::lock_guard lock(core.mutex);
  dropped.swap(core.list);
}

size_t AnyEvent::Count() const {
  const Round round(*this);
  return static_cast<size_t>(
      std::count_if(round.begin(), round.end(), [](const auto& each) { return !each.IsExpired(); }));
}

AnyEvent::Round::Round(const AnyEvent& event) {
  Core* core = event._core.load(std::memory_order_acquire);
  if (core == nullptr) return;
  {
    const std::lock_guard lock(core->mutex);
    _list = core->list;
  }
  if (!_list) return;
  Ptr<const Shared>* pins = _few.data();
  if (_list->size() > _few.size()) {
    _many.resize(_list->size());
    pins = _many.data();
  }
  for (const AnyDelegate& listener : *_list) *pins++ = listener.Pin();
}

AnyEvent::Round::~Round() = default;

}  // namespace engine
