/*
 * Keeps one listener list per event class in a table sorted by type address, and walks a list when
 * its event is raised. Change applies a request at once when no event is on its way; otherwise the
 * request waits in _pending until the outermost RaiseObject has left its loop. The walk goes by
 * index and relies on this, since its list must not change meanwhile.
 */
#include "framework/events/EventDispatcher.h"

#include <algorithm>

namespace vantor {

EventDispatcher::EventDispatcher(engine::Ptr<ACustomLogger> logger)
    : _logger(logger ? std::move(logger) : engine::Ptr<ACustomLogger>(engine::New<EngineLogger>())) {}

EventDispatcher::~EventDispatcher() = default;

namespace {

// Each class has one type_info in the program, so its address is the key.
constexpr auto kBefore = [](const auto& entry, const std::type_info* type) { return entry.type < type; };

}  // namespace

EventDispatcher::List* EventDispatcher::Find(const std::type_info& type) const {
  const auto place = std::lower_bound(_listeners.begin(), _listeners.end(), &type, kBefore);
  return place != _listeners.end() && place->type == &type ? place->list.Get() : nullptr;
}

void EventDispatcher::Apply(const Pending& change) {
  List* list = Find(*change.type);
  if (list == nullptr) {
    // Only an addition creates a list; a removal for a class without one has nothing to take out.
    if (!change.request->adds) return;
    const auto place = std::lower_bound(_listeners.begin(), _listeners.end(), change.type, kBefore);
    list = _listeners.insert(place, {change.type, change.make()})->list.Get();
  }
  list->DropExpired();
  change.request->Apply(*list);
}

void EventDispatcher::Change(const std::type_info& type, engine::Ptr<List> (*make)(),
                             engine::Ptr<ChangeRequest> request) {
  Pending change{&type, make, std::move(request)};
  if (_processingEvents == 0) return Apply(change);
  _pending.push_back(std::move(change));
}

void EventDispatcher::RaiseObject(const std::type_info& type, const void* event) {
  // Owning the list lets the loop finish even when a listener calls Clear, which takes it out of
  // the table.
  const engine::Ptr<List> list(Find(type));
  if (!list) return;
  const engine::Ptr<EventDispatcher> self(this);  // a listener may drop the last owner
  ++_processingEvents;
  for (size_t i = 0; i < list->Size(); ++i) {
    try {
      list->Call(i, event);
    } catch (...) {
      engine::LogCallbackError();
    }
  }
  // A Clear during the raise has already set the count to 0, and counting down from there would
  // give -1.
  _processingEvents = std::max(0, _processingEvents - 1);
  if (_processingEvents > 0 || _pending.empty()) return;
  std::vector<Pending> changes = std::exchange(_pending, {});
  for (const Pending& change : changes) Apply(change);
  changes.clear();
  if (_pending.empty()) _pending.swap(changes);  // only to keep its memory
}

void EventDispatcher::Clear() {
  // The contents are destroyed at the end of the scope, when the members are already empty, so a
  // destructor that calls back finds no old listeners.
  const auto listeners = std::exchange(_listeners, {});
  const auto pending = std::exchange(_pending, {});
  _processingEvents = 0;
}

}  // namespace vantor
