#include "session/identity/AnalyticsUserIdService.h"

#include <gtest/gtest.h>

#include "engine/system/Application.h"
#include "engine/system/Device.h"
#include "engine/system/Testing.h"
#include "session/identity/Testing.h"

namespace vantor {
namespace {

TEST(AnalyticsUserIdServiceTest, TheFirstChoiceStays) {
  const engine::TestFolder folder;
  // One start of the game on a device; answers the id.
  const auto start = [&](const char* device, const char* old) {
    engine::TestApp test;
    engine::Application::Current().SetDataFolder(folder);
    engine::Device::Current().SetUniqueId(device);
    const auto store = Serve<DataCacheLocal>(test);
    if (*old != '\0') store->SetStringInFile("ZelkorUserId", old);
    const auto service = ServeIdentity(test);
    EXPECT_EQ(Serve<LinkFormatterService>(test)->FormatLink("{{USER_ID}}"), service->UserId());
    store->Save();
    return service->UserId();
  };
  EXPECT_EQ(start("device-1", ""), "device-1");
  EXPECT_EQ(start("device-2", "older"), "device-1");
  std::filesystem::remove_all(folder);
  EXPECT_EQ(start("device-1", "older"), "older");
}

}  // namespace
}  // namespace vantor
