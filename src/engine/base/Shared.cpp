#include "engine/base/Shared.h"

#include "engine/base/App.h"

namespace engine {

Shared::~Shared() {
  EndLife();
  if (Lifeline* line = _lifeline.load(std::memory_order_acquire)) ReleaseLifeline(line);
}

Lifeline* Shared::SharedLifeline() const {
  Lifeline* line = _lifeline.load(std::memory_order_acquire);
  if (line != nullptr) return line;
  auto* created = new Lifeline;
  created->object = const_cast<Shared*>(this);
  created->alive = !_ended;
  if (_lifeline.compare_exchange_strong(line, created, std::memory_order_acq_rel)) return created;
  delete created;  // another thread was first
  return line;
}

void Shared::EndLife() noexcept {
  _ended = true;
  if (Lifeline* line = _lifeline.load(std::memory_order_acquire)) line->alive.store(false, std::memory_order_release);
}

void Shared::Free() const noexcept {
  _owners.store(1u << 30, std::memory_order_relaxed);  // a Ptr made and dropped by the destructor frees nothing
  // Destructors belong to the main thread, like everything that they touch.
  if (App* app = App::Active(); app != nullptr && !app->IsMainThread()) {
    app->Post([this] { delete this; });
  } else {
    delete this;
  }
}

void ReleaseLifeline(Lifeline* line) noexcept {
  if (line->count.fetch_sub(1, std::memory_order_acq_rel) == 1) delete line;
}

}  // namespace engine
