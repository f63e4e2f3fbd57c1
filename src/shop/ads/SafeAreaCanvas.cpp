/*
 * Watches the device's screen and fits the safe area of canvases to it. Canvases enter a shared
 * list in OnWake and leave it in OnDestroy. The first OnFrame after a change updates the listed
 * canvases and raises at most one of the two events.
 */
#include "shop/ads/SafeAreaCanvas.h"

#include <algorithm>

#include "engine/base/App.h"
#include "engine/interface/Canvas.h"
#include "engine/system/Device.h"
#include "engine/types/Describe.h"

namespace vantor {

using namespace engine;

struct SafeAreaCanvas::Helpers {
  ScreenWatch watch;
  std::vector<SafeAreaCanvas*> canvases;  // in the order in which they woke
  Screen last = Device::Current().screen;
};

SafeAreaCanvas::Helpers& SafeAreaCanvas::All() { return App::Current().Static<Helpers>(); }
SafeAreaCanvas::ScreenWatch& SafeAreaCanvas::Watch() { return All().watch; }

void SafeAreaCanvas::Describe(TypeBuilder& type) {
  type.Class<SafeAreaCanvas>("Zelkor.Ads.SafeAreaCanvas").Base<Component>().Requires<Canvas>();
}

void SafeAreaCanvas::OnWake() {
  All().canvases.push_back(this);
  // A canvas without this child stays in the list and still watches the screen.
  if (const auto* child = Transform().Find("SafeArea")) safeAreaTransform = child->RectTransform();
}

void SafeAreaCanvas::OnDestroy() { std::erase(All().canvases, this); }

// The first one in a frame sees what has changed.
void SafeAreaCanvas::OnFrame() {
  Helpers& all = All();
  const Screen screen = Device::Current().screen;
  // The new screen is stored at once, so the other canvases of this frame find no difference and
  // raise nothing again.
  const Screen last = std::exchange(all.last, screen);
  if (screen.safeArea != last.safeArea) {
    for (SafeAreaCanvas* canvas : all.canvases) canvas->ApplySafeArea();
  }
  if (screen.orientation != last.orientation) {
    all.watch.isLandscape = screen.orientation == ScreenOrientation::LandscapeLeft ||
                            screen.orientation == ScreenOrientation::LandscapeRight;
    all.watch.onOrientationChange.Raise();
  } else if (screen.width != last.width || screen.height != last.height) {
    all.watch.isLandscape = screen.width > screen.height;
    all.watch.onResolutionChange.Raise();
  }
}

void SafeAreaCanvas::ApplySafeArea() {
  if (!safeAreaTransform) return;
  const Screen& screen = Device::Current().screen;
  const Vector2 size = screen.Size();
  const Rect& safe = screen.safeArea;
  // Anchors are fractions of the screen. On 1000 by 2000 with a safe area from y 100 to 1900, they
  // run from 0.05 to 0.95 in height.
  safeAreaTransform->SetAnchors({safe.x / size.x, safe.y / size.y}, {safe.MaxX() / size.x, safe.MaxY() / size.y});
}

Vector2 SafeAreaCanvas::GetCanvasSize() {
  const auto& canvases = All().canvases;
  return !canvases.empty() ? canvases.front()->RectTransform()->Size() : Vector2();
}

Vector2 SafeAreaCanvas::GetSafeAreaSize() {
  const auto& canvases = All().canvases;
  // Canvases without a safe area are passed over. If none has one, the size of the first canvas is
  // the answer.
  const auto found = std::ranges::find_if(canvases, [](const auto* one) { return bool(one->safeAreaTransform); });
  return found != canvases.end() ? (*found)->safeAreaTransform->Size() : GetCanvasSize();
}

}  // namespace vantor
