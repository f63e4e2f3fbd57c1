/*
 * Starts the service again and again against a scripted server and looks at what ends up on disk
 * and in the mounted content. The fixture packs a small project into a real tar archive and writes
 * the catalogue that fits it. Each Program is one run, and programs built on the same folder
 * behave like successive starts on one device. Publish comes before Start wherever the server is
 * meant to answer, and the tests then read the states of the mandatory group and its one label.
 */
#include "assets/bundles/AddressableAssetsCDNService.h"

#include <gtest/gtest.h>
#include <openssl/sha.h>

#include <cstdlib>

#include "backend/online/OnlineCheckerService.h"
#include "backend/online/Testing.h"
#include "core/async/MainThreadExecutor.h"
#include "engine/content/Content.h"
#include "engine/content/ContentScenes.h"
#include "engine/scene/Scene.h"
#include "engine/system/Application.h"
#include "engine/system/Files.h"
#include "engine/system/Testing.h"
#include "framework/analytics/AnalyticsService.h"
#include "framework/storage/DataCacheLocal.h"

namespace vantor {
namespace {

using engine::Content;
using engine::ScriptedServer;
using std::filesystem::path;

// Gives two lower-case digits for each byte, so 63 becomes "3f" (63 / 16 = 3, 63 % 16 = 15). The
// store refuses upper-case digits in a catalogue.
std::string HashOf(const std::string& bytes) {
  unsigned char hash[SHA256_DIGEST_LENGTH];
  SHA256(reinterpret_cast<const unsigned char*>(bytes.data()), bytes.size(), hash);
  std::string text;
  for (const unsigned char byte : hash) text += {"0123456789abcdef"[byte / 16], "0123456789abcdef"[byte % 16]};
  return text;
}

struct BundlesTest : testing::Test {
  BundlesTest() {
    engine::WriteFile(folder / "winter/maps/Winter.scene.json", R"({"objects": [{"name": "Snow"}]})");
    engine::WriteFile(folder / "winter/Snowman.template.json", R"({"name": "Snowman"})");
    // The address "Frosty" leads to the template, so whether it exists tells the tests whether the
    // bundle is mounted.
    engine::WriteFile(folder / "winter/project.json",
                      R"({"scenes": ["maps/Winter"], "addresses": {"Frosty": "Snowman"}})");
  }

  // The options go to the shell as they are, which is why quoted tar expressions work. Every call
  // overwrites the same bundle.tar, hence the bytes are returned and not the file.
  std::string Archive(const std::string& options) {
    const std::string file = folder / "bundle.tar";
    EXPECT_EQ(
        std::system(("tar --format=ustar -cf " + file + " -C " + folder.path.string() + "/winter " + options).c_str()),
        0);
    return *engine::ReadBytes(file);
  }
  // Size and hash are taken from the archive passed in, so a server that answers with other bytes
  // contradicts the catalogue.
  static std::string CatalogueOf(const std::string& archive) {
    return R"({"bundles": [{"name": "winter.bundle", "size": )" + std::to_string(archive.size()) + R"(, "hash": ")" +
           HashOf(archive) + R"(", "labels": ["winter"], "addresses": ["Frosty"]}]})";
  }

  const engine::TestFolder folder;
};

// One run of a program that needs the winter.
struct Program {
  // The data folder lies in the fixture's folder and outlives the program; the next Program finds
  // there what this one downloaded.
  explicit Program(const path& folder) {
    engine::Application::Current().SetDataFolder(folder / "data");
    Content::Current().Mount(Content::ProjectFolder());
    engine::SceneWorld::Current().SetSource(engine::New<engine::ContentScenes>());
    ConnectTo(server);
    AddressableAssetsCDNConfig::Instance()->_catalogueUrl = server.Address("cdn/catalogue.json");
    AddressableAssetsCDNConfig::Instance()->_mandatoryLabelsToPreload = {"winter"};
  }
  void Publish(const std::string& catalogue, ScriptedServer::Answer bundle) {
    server.On("catalogue.json", {.body = catalogue});
    // Written as sha256sum does it, with the file name behind the digits. The store cuts off all
    // after the first 64 characters.
    server.On("catalogue.json.sha256", {.body = HashOf(catalogue) + "  catalogue.json\n"});
    server.On("winter.bundle", std::move(bundle));
  }
  void Start() {
    Serve<MainThreadExecutor>(test);
    Serve<DataCacheLocal>(test);
    Serve<AnalyticsService>(test);
    Serve<PingProxyService>(test);
    checker = Serve<OnlineCheckerService>(test);
    service = Serve<AddressableAssetsCDNService>(test);
    // Tests with a stopped server or a bad bundle pass here too: a failed download must not fail
    // the initialization.
    EXPECT_EQ(ServicesManager::Instance().GetServiceStatus<AddressableAssetsCDNService>(), ServiceStatus::SUCCESS);
  }
  const BundleGroupDownloadItem& Mandatory() const { return *service->DownloadItems().at(0); }
  const BundleDownloadItem& Winter() const { return *Mandatory().BundleDownloadItems().at(0); }

  // Declared first and so destroyed last, after the server and the references to the services.
  engine::TestApp test;
  ScriptedServer server;
  engine::Ref<OnlineCheckerService> checker;
  engine::Ref<AddressableAssetsCDNService> service;
};

// Three starts on one folder: the first downloads, the second lives on what is stored, and the
// third has lost it to ClearCache until the server is back.
TEST_F(BundlesTest, ContentArrivesOnceAndStays) {
  const std::string archive = Archive("."), catalogue = CatalogueOf(archive);
  {
    Program run(folder);
    run.Publish(catalogue, {.body = archive});
    run.Start();
    EXPECT_EQ(run.Mandatory().State(), DownloadState::COMPLETED);
    EXPECT_EQ(run.Winter().DownloadedBytes(), static_cast<int64_t>(archive.size()));
    EXPECT_EQ(Content::Current().Load<engine::Template>("Frosty")->Root().Name(), "Snowman");
    engine::SceneWorld::Current().Load("Winter");
    run.test.Frames(3);
    EXPECT_EQ(engine::SceneWorld::Current().Active()->Name(), "Winter");
  }
  // The name is no hash of the catalogue, so the store's constructor has to delete the folder.
  const path half = folder / "data/Bundles/0123.half";  // of a program that was killed
  engine::WriteFile(half / "Snowman.template.json", "");
  {
    Program run(folder);
    run.server.Stop();
    run.Start();
    EXPECT_EQ(run.Winter().State(), DownloadState::COMPLETED);
    // The folder of the bundle exists, so nothing is left to download, and the item completes
    // although the server is gone.
    EXPECT_EQ(run.Winter().TotalBytes(), 0);
    EXPECT_TRUE(Content::Current().Exists("Frosty"));
    EXPECT_FALSE(std::filesystem::exists(half));
    run.service->ClearCache({engine::AssetReference("Frosty")});
  }
  Program run(folder);
  run.server.Stop();
  run.Start();
  // The group only needs known labels and an end to the work. That its single item failed shows in
  // the item alone.
  EXPECT_EQ(run.Mandatory().State(), DownloadState::COMPLETED);
  EXPECT_EQ(run.Winter().State(), DownloadState::FAILED);
  EXPECT_FALSE(Content::Current().Exists("Frosty"));

  run.server.Start();
  run.Publish(catalogue, {.body = archive});
  // An item with bytes to load fails at once when it is told that the device is offline, so the
  // checker has to notice the server first.
  run.test.Await(run.checker->AsyncOnlineCheck());
  run.test.Await(run.service->DownloadBundles("later", {"winter"}));
  EXPECT_TRUE(Content::Current().Exists("Frosty"));
}

TEST_F(BundlesTest, ACatalogueHasToFitItsHash) {
  Program run(folder);
  run.Publish(CatalogueOf("new"), {});
  // Replaces the catalogue but leaves the hash of the other one in place. Both texts are equally
  // long and differ only in the hash of their bundle.
  run.server.On("catalogue.json", {.body = CatalogueOf("old")});
  run.Start();
  EXPECT_EQ(run.Mandatory().State(), DownloadState::FAILED);  // nothing is known of a winter
  EXPECT_TRUE(run.test.Logged("The catalogue isn't the one of its hash."));
}

TEST_F(BundlesTest, ADamagedCatalogueIsReplaced) {
  // This can't be parsed. The store logs that, goes on without bundles and takes the published
  // catalogue instead.
  engine::WriteFile(folder / "data/Bundles/catalogue.json", "{");
  const std::string archive = Archive(".");
  Program run(folder);
  run.Publish(CatalogueOf(archive), {.body = archive});
  run.Start();
  EXPECT_EQ(run.Winter().State(), DownloadState::COMPLETED);
}

TEST_F(BundlesTest, ACancelledDownloadIsOver) {
  const std::string archive = Archive(".");
  Program run(folder);
  run.Publish(CatalogueOf(archive), {.body = archive});
  run.Start();
  const engine::CancellationTokenSource source;
  // Cancelled before the call, and the winter is on the device already, so the exception has to
  // come through without a transfer to interrupt.
  source.Cancel();
  EXPECT_THROW(run.test.Await(run.service->DownloadBundles("again", {"winter"}, source.Token())),
               engine::CancelledError);
  EXPECT_FALSE(run.service->IsBundleDownloadInProgress());
}

TEST_F(BundlesTest, WhatIsntTheRightBundleIsLeftOut) {
  const std::string good = Archive(".");
  // The link is made after the good archive was packed, since "." would have taken it in.
  std::filesystem::create_symlink("/etc", folder / "winter/link");
  const std::string link = Archive("link");
  // From the unpacking folder, data/Bundles/<name>, the two steps up lead to data, where the loop
  // looks for the file.
  const std::string outside = Archive("--transform='s,^,../../,' -P Snowman.template.json");
  const struct {
    std::string archive;
    ScriptedServer::Answer answer;
  } cases[] = {{good, {.body = good.substr(0, 512)}},
               {good, {.body = std::string(good.size(), 'a')}},
               {good, {.body = good, .fault = ScriptedServer::Fault::Cut}},
               {good, {.status = 404}},
               {link, {.body = link}},
               {outside, {.body = outside}}};
  for (const auto& [archive, answer] : cases) {
    Program run(folder);
    run.Publish(CatalogueOf(archive), answer);
    run.Start();
    EXPECT_EQ(run.Winter().State(), DownloadState::FAILED);
    EXPECT_FALSE(Content::Current().Exists("Frosty"));
    EXPECT_FALSE(std::filesystem::exists(folder / "data/Snowman.template.json"));
  }
}

TEST_F(BundlesTest, AServerThatStopsSendingHoldsNobody) {
  Program run(folder);
  run.Publish(CatalogueOf(Archive(".")), {});
  run.server.On("winter.bundle", [&](const ScriptedServer::Request&) {
    // Moves the clock by the whole patience from within the answer, so the test needn't wait ten
    // real seconds.
    static_cast<engine::SteppedClock&>(run.test.app.Clock()).Advance(BundleStore::kPatience);
    return ScriptedServer::Answer{.fault = ScriptedServer::Fault::Silence};
  });
  run.Start();
  EXPECT_EQ(run.Winter().State(), DownloadState::FAILED);
  EXPECT_TRUE(run.test.Logged("The server stopped sending"));
}

TEST(ByteToStringTest, TakesTheGreatestUnit) {
  // 1e16 divided four times by 1024 is about 9094.95. It stays in TB, the last unit, although it
  // is above 1024.
  const std::pair<double, const char*> cases[] = {
      {0, "0 B"}, {512, "512 B"}, {1536, "1.5 KB"}, {1048576, "1 MB"}, {1e16, "9094.95 TB"}};
  for (const auto& [bytes, text] : cases) EXPECT_EQ(ByteToString(bytes), text);
}

}  // namespace
}  // namespace vantor
