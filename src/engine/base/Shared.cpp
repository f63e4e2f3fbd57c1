#include "engine/base/Shared.h"

#include "engine/base/App.h"
#include "engine/base/FreeList.h"

namespace engine {

Shared::~Shared() {
  EndLife();
  if (Lifeline* line = _lifeline.load(std::memory_order_acquire)) ReleaseLifeline(line);
}

Lifeline* Shared::SharedLifeline() const {
  Lifeline* line = _lifeline.load(std::memory_order_acquire);
  if (line != nullptr) return line;
  auto* created = new (FreeList::Take(sizeof(Lifeline))) Lifeline;
  created->object = const_cast<Shared*>(this);
  created->alive = !_ended;
  if (_lifeline.compare_exchange_strong(line, created, std::memory_order_acq_rel)) return created;
  FreeList::Return(created, sizeof(Lifeline));  // another thread was first
  return line;
}

void Shared::EndLife() noexcept {
  _ended = true;
  if (Lifeline* line = _lifeline.load(std::memory_order_acquire)) line->alive.store(false, std::memory_order_release);
}

bool Shared::TryRetain() const noexcept {
  uint32_t owners = _owners.load(std::memory_order_relaxed);
  while (owners != 0 && !_owners.compare_exchange_weak(owners, owners + 1, std::memory_order_relaxed)) {
  }
  return owners != 0;
}

void Shared::Free() const noexcept {
  // Destructors belong to the main thread, like everything that they touch. It becomes the owner, for as long as the
  // posted work is there; an application that ends doesn't run it any more, but frees it.
  if (App* app = App::Active(); app != nullptr && !app->IsMainThread()) {
    Retain();
    app->Post([last = Ptr<const Shared>::Adopt(this)] {});
    return;
  }
  _owners.store(1u << 30, std::memory_order_relaxed);  // a Ptr made and dropped by the destructor frees nothing
  delete this;
}

void ReleaseLifeline(Lifeline* line) noexcept {
  if (line->count.fetch_sub(1, std::memory_order_acq_rel) == 1) FreeList::Return(line, sizeof(Lifeline));
}

}  // namespace engine
