/*
 * Gets both events from one object of the current App, so that those who raise them and those who
 * listen meet at the same event.
 */
#include "framework/time/SessionEvents.h"

#include "engine/base/App.h"

namespace vantor {

namespace {

struct Events {
  engine::Event<void(bool)> focusChanged;
  engine::Event<void(const std::string&)> sessionRestart;
};

}  // namespace

engine::Event<void(bool)>& SessionEvents::OnFocusChanged() {
  return engine::App::Current().Static<Events>().focusChanged;
}
engine::Event<void(const std::string&)>& SessionEvents::OnSessionRestart() {
  return engine::App::Current().Static<Events>().sessionRestart;
}

}  // namespace vantor
