/*
 * Describes the machine: model, system, language, memory and cores are read once when the Device
 * is made, while the network is looked at anew with each call of reachability. Sources that say
 * nothing lead to the next one or to a plain default. The id is made when first asked for and kept
 * in the data folder, so that later starts find it again.
 */
#include "engine/system/Device.h"

#include <fmt/format.h>
#include <ifaddrs.h>
#include <net/if.h>
#include <sys/utsname.h>
#include <unistd.h>

#include <algorithm>
#include <cctype>
#include <cmath>
#include <cstdlib>
#include <random>
#include <thread>

#include "engine/base/App.h"
#include "engine/base/Random.h"
#include "engine/system/Application.h"
#include "engine/system/Files.h"
#include "engine/system/Journal.h"

namespace engine {

namespace {

std::string FirstLine(const char* file) {
  std::string text;
  try {
    text = ReadText(file).value_or("");
  } catch (const FileError&) {  // not for this user to know
  }
  // Texts from the device tree end with a zero byte instead of a line break. The length of 2 is
  // needed because that byte would otherwise end the set of characters.
  text.resize(std::min(text.find_first_of(std::string_view("\n\0", 2)), text.size()));
  return text;
}

std::string ReadModel() {
  const std::string vendor = FirstLine("/sys/class/dmi/id/sys_vendor");
  std::string product = FirstLine("/sys/class/dmi/id/product_name");
  if (product.empty()) product = FirstLine("/proc/device-tree/model");
  if (product.empty()) return "Computer";
  // Puts the vendor in front unless the product already begins with it, so that it isn't named
  // twice.
  return vendor.empty() || product.starts_with(vendor) ? product : vendor + " " + product;
}

std::string ReadOperatingSystem() {
  const std::string text = ReadText("/etc/os-release").value_or("");
  constexpr std::string_view kName = "PRETTY_NAME=\"";
  if (const size_t begin = text.find(kName); begin != std::string::npos) {
    const size_t name = begin + kName.size();
    // For PRETTY_NAME="Some Linux 1" this is what stands between the quotes.
    return text.substr(name, text.find('"', name) - name);
  }
  utsname system{};
  return uname(&system) == 0 ? system.sysname : "";
}

// Whether an address other than the machine's own is in use. It sends nothing.
NetworkReachability ReadReachability() {
  ifaddrs* list = nullptr;
  if (getifaddrs(&list) != 0) return NetworkReachability::NotReachable;
  auto result = NetworkReachability::NotReachable;
  for (const ifaddrs* entry = list; entry != nullptr; entry = entry->ifa_next) {
    const bool isInternet =
        entry->ifa_addr != nullptr && (entry->ifa_addr->sa_family == AF_INET || entry->ifa_addr->sa_family == AF_INET6);
    constexpr unsigned kConnected = IFF_UP | IFF_RUNNING;
    // Compares three flags at once: up and running must be set, loopback must not. One such
    // address is enough, but it doesn't prove that anything beyond the local network answers.
    if (isInternet && (entry->ifa_flags & (kConnected | IFF_LOOPBACK)) == kConnected) {
      result = NetworkReachability::ReachableViaLocalAreaNetwork;
    }
  }
  freeifaddrs(list);
  return result;
}

constexpr size_t kLongestId = 128;  // anything longer is damaged

std::string MakeId(uint64_t seed) {
  std::random_device system;
  Random repeated(seed);
  std::string id;
  // Four numbers of 32 bits, each padded to 8 hex digits, always make 32 characters. Seed 0 takes
  // them from the system, any other seed gives the same row again.
  for (int i = 0; i < 4; ++i) id += fmt::format("{:08x}", seed != 0 ? static_cast<uint32_t>(repeated()) : system());
  return id;
}

// From what the user's session says, such as "de_DE.UTF-8". A session without a language speaks English.
std::string ReadCulture() {
  // The first variable with a language in it decides, in the order in which the system's own
  // programs ask them.
  for (const char* name : {"LC_ALL", "LC_MESSAGES", "LANG"}) {
    const char* value = std::getenv(name);
    std::string culture = value != nullptr ? value : "";
    // "de_DE.UTF-8" becomes "de_DE" here and "de-DE" below. Without either sign the search gives
    // npos, and the size wins.
    culture.resize(std::min(culture.size(), culture.find_first_of(".@")));
    if (culture.empty()) continue;
    std::ranges::replace(culture, '_', '-');
    if (culture != "C" && culture != "POSIX") return culture;
    // "C" is a choice too, so later variables aren't asked; "C.UTF-8" ends here as well.
    break;
  }
  return "en-US";
}

}  // namespace

void Screen::SetSize(int newWidth, int newHeight) noexcept {
  width = newWidth;
  height = newHeight;
  // Replaces a safe area set before, so a smaller one has to be set after the size.
  safeArea = {0, 0, static_cast<float>(width), static_cast<float>(height)};
  orientation = width > height ? ScreenOrientation::LandscapeLeft : ScreenOrientation::Portrait;
}

bool Screen::IsTablet() const noexcept {
  // Pixels divided by dots per inch give inches, so the limit is a diagonal of 6.5 inches.
  return std::hypot(static_cast<float>(width) / dpi, static_cast<float>(height) / dpi) > 6.5f;
}

Device& Device::Current() { return App::Current().Static<Device>(); }

// Memory is in MiB: 1048576 pages of 4096 bytes, shifted by 20 bits, give 4096. The product is
// made in 64 bits, as it doesn't fit into 32. The number of cores may be unknown and reported as
// 0, which counts as 1.
Device::Device()
    : model(ReadModel()),
      operatingSystem(ReadOperatingSystem()),
      culture(ReadCulture()),
      memory(static_cast<int>(static_cast<int64_t>(sysconf(_SC_PHYS_PAGES)) * sysconf(_SC_PAGESIZE) >> 20)),
      cores(std::max(1, static_cast<int>(std::thread::hardware_concurrency()))),
      reachability(&ReadReachability) {}

const std::string& Device::UniqueId() {
  if (_uniqueId.empty()) {
    // Asking for the data folder settles it, so SetDataFolder has to be called before the first id
    // is wanted.
    const std::filesystem::path file = Application::Current().DataFolder() / "device-id";
    _uniqueId = Journal::Current().Read(file).value_or("");
    if (_uniqueId.empty() || _uniqueId.size() > kLongestId) {
      // A stored id goes before the seed, which only counts when there is none or it is too long.
      _uniqueId = MakeId(idSeed);
      try {
        // If this fails, the id still holds until the program ends, but the next start won't find
        // it.
        Journal::Current().Write({{file, _uniqueId}});
      } catch (const FileError&) {
        LogCallbackError();  // the disk may be full, and the game can be played all the same
      }
    }
  }
  return _uniqueId;
}

}  // namespace engine
