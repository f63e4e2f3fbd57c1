#pragma once

#include <functional>
#include <string>

#include "engine/base/Math.h"
#include "engine/types/Enum.h"

namespace engine {

ENGINE_ENUM(NetworkReachability, NotReachable, ReachableViaCarrierDataNetwork, ReachableViaLocalAreaNetwork);
ENGINE_ENUM(ScreenOrientation, Portrait = 1, PortraitUpsideDown, LandscapeLeft, LandscapeRight);

struct Screen {
  int width = 1080, height = 1920;  // pixels
  float dpi = 400;
  Rect safeArea{0, 0, 1080, 1920};  // where neither a notch nor a rounded corner is
  ScreenOrientation orientation = ScreenOrientation::Portrait;

  Vector2 Size() const noexcept { return {static_cast<float>(width), static_cast<float>(height)}; }
  // Turns it to the longer side, and makes all of it safe.
  void SetSize(int width, int height) noexcept;
  // By the diagonal: phones have up to 6.5 inches.
  bool IsTablet() const noexcept;
  friend bool operator==(const Screen&, const Screen&) = default;
};

// The phone that the program runs on. It tells what this machine is; whatever is set here holds instead.
class Device {
 public:
  static Device& Current();
  Device();

  std::string platform = "Android";
  std::string model;
  std::string operatingSystem;
  std::string culture;  // the user's language and country, such as "de-DE"
  int memory = 0;       // MB
  int cores = 1;
  Screen screen;
  std::function<NetworkReachability()> reachability;  // asks each time

  // Made when it is first asked for, and kept in the data folder. A seed that is there by then always makes the same
  // one.
  uint64_t idSeed = 0;
  const std::string& UniqueId();
  void SetUniqueId(std::string id) { _uniqueId = std::move(id); }

 private:
  std::string _uniqueId;
};

}  // namespace engine
