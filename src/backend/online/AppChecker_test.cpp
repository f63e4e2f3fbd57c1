/*
 * Checks which links reach the application when AppChecker opens them, and how apps are found by
 * their packages. The tests read the links that the application records, and replace the plugin
 * and the list of apps where they need known answers.
 */
#include "backend/online/AppChecker.h"

#include <gtest/gtest.h>

#include "backend/online/LinkFormatterService.h"
#include "backend/platform/Plugins.h"
#include "core/services/Testing.h"
#include "engine/content/Content.h"
#include "engine/system/Application.h"

namespace vantor {
namespace {

struct AppCheckerTest : testing::Test {
  // The mounted project content is where Instance finds the list of apps.
  AppCheckerTest() { engine::Content::Current().Mount(engine::Content::ProjectFolder()); }
  static std::string Opened() {
    const auto& links = engine::Application::Current().OpenedLinks();
    return links.empty() ? "" : links.back();
  }
  engine::TestApp test;
};

TEST_F(AppCheckerTest, LinksGetTheValuesThatServicesKnow) {
  const std::string link = "https://shop/?user={{USER_ID}}&device={{DEVICE_ID}}&lower={{user_id}}&{{USER_ID}}";
  AppChecker::OpenURL(link);
  // No formatter is served yet, so the link passes unchanged.
  EXPECT_EQ(Opened(), link);

  const auto formatter = Serve<LinkFormatterService>(test);
  formatter->AddTemplatedValue("USER_ID", [] { return "old"; });
  formatter->AddTemplatedValue("LATER", [] { return "{{USER_ID}}"; });
  // The second value for USER_ID replaces "old" but keeps its place before LATER. So {{USER_ID}}
  // turns into {{LATER}} and that into {{USER_ID}}, which isn't replaced again. DEVICE_ID has no
  // value and user_id differs in case, so both stay.
  formatter->AddTemplatedValue("USER_ID", [] { return "{{LATER}}"; });
  AppChecker::OpenURL(link);
  EXPECT_EQ(Opened(), "https://shop/?user={{USER_ID}}&device={{DEVICE_ID}}&lower={{user_id}}&{{USER_ID}}");

  EXPECT_THROW(formatter->AddTemplatedValue("", [] { return ""; }), engine::ArgumentError);
  EXPECT_THROW(formatter->AddTemplatedValue("KEY", nullptr), engine::ArgumentError);
  EXPECT_THROW(formatter->FormatLink(""), engine::ArgumentError);
}

TEST_F(AppCheckerTest, KnowsOtherAppsByTheirPackages) {
  Plugins::Current().Set("vantor.plugins.AppChecker", "IsApplicationInstalled", [](const std::string& package) {
    return PluginReply{package == AppCheckerLister::Instance()->GetUrlFromAppName(AppName::FACEBOOK) ? "true"
                                                                                                     : "false"};
  });
  EXPECT_TRUE(AppChecker::IsInstalled(AppName::FACEBOOK));
  EXPECT_FALSE(AppChecker::IsInstalled(AppName::MESSENGER));

  // This writes to the asset that the next calls read through Instance. MESSENGER is no longer
  // listed after it.
  AppCheckerLister::Instance()->elements = {{.appName = "Facebook", .androidBundleId = "some.app"}};
  AppChecker::OpenAppInMobileStore(AppName::FACEBOOK);
  EXPECT_EQ(Opened(), "market://details?id=some.app");
  AppChecker::OpenAppInMobileStore(AppName::MESSENGER);
  EXPECT_TRUE(test.Logged("Could not find any element for app: MESSENGER", engine::LogKind::Error));
  // One link in all: the app that wasn't found added none.
  EXPECT_EQ(engine::Application::Current().OpenedLinks().size(), 1u);
}

}  // namespace
}  // namespace vantor
