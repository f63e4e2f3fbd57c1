/*
 * Compares the screen with a copy at each PostedWork stage and raises Changed on a difference. The
 * copy starts as the present screen, so the first size raises nothing.
 */
#include "engine/interface/ScreenWatch.h"

#include "engine/base/App.h"

namespace engine {

ScreenWatch& ScreenWatch::Current() { return App::Current().Static<ScreenWatch>(); }

ScreenWatch::ScreenWatch() : _last(Device::Current().screen) {
  App::Current().On(Stage::PostedWork, [this] {
    const Screen& now = Device::Current().screen;
    if (now == _last) return;
    _last = now;
    Changed.Raise(_last);
  });
}

}  // namespace engine
