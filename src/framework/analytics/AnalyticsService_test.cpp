/*
 * Runs the analytics centre inside a test application and checks what reaches a provider, in which
 * order and how often. Program writes the service settings, sets the services up as the game does,
 * and holds the centre and a Recorder that plays the provider. A test sends events, moves the
 * focus or restarts the services, then calls Take, which hands out the recorded keys and empties
 * the list. The folder belongs to the fixture, so a second Program in the same test finds what the
 * first one stored. A sudden end is played by copying the data folder in the middle of a run.
 */
#include "framework/analytics/AnalyticsService.h"

#include <gtest/gtest.h>

#include <fstream>

#include "core/services/GetService.h"
#include "engine/base/Testing.h"
#include "engine/base/Waits.h"
#include "engine/content/Content.h"
#include "engine/scene/Scene.h"
#include "engine/system/Application.h"
#include "engine/system/Files.h"
#include "engine/system/Journal.h"
#include "engine/system/Testing.h"
#include "engine/types/Describe.h"
#include "framework/analytics/AnalyticsObject.h"
#include "framework/analytics/StartupReporter.h"
#include "framework/startup/ServicesInitializer.h"
#include "framework/storage/DataCacheLocal.h"
#include "framework/storage/KilledProcess.h"
#include "framework/time/SessionEvents.h"

namespace vantor {
namespace {

using engine::Ptr;
using Names = std::vector<std::string>;

// Writes down what it is given, from the moment when it is made.
class Recorder : public engine::Shared, public IService {
 public:
  static void Describe(engine::TypeBuilder& type) { type.Class<Recorder>("Test.Recorder"); }
  Recorder() {
    // The subscriptions are made here and not in AsyncInit, because the centre sends stored events
    // during its own start, and a later subscriber would miss them.
    AnalyticsService& centre = *ServicesManager::Instance().GetService<AnalyticsService>(true);
    centre.OnEvent.Add(this, &Recorder::Take<UserEvent>);
    centre.OnIapRevenue.Add(this, &Recorder::Take<IapRevenueEvent>);
    centre.OnAdRevenue.Add(this, &Recorder::Take<AdRevenueEvent>);
    centre.OnConversionEvent.Add(this, &Recorder::Take<ConversionEvent>);
    centre.OnEarlyEvent.Add([this](const Ptr<UserEvent>& event) { early.push_back(event); });
    centre.OnUserProperty.Add([this](const Ptr<UserProperties>& all) { properties.push_back(all->ToString()); });
  }
  engine::Task<ServiceInitializationResponse> AsyncInit() override {
    // The delay holds the start-up open, so that a test can look at early copies while not all
    // services have started.
    co_await engine::Delay(1);
    co_return ServiceInitializationResponse::Success;
  }
  void ResetService() override {}

  template <class T>
  void Take(const Ptr<T>& event) {
    events.push_back(event);
    if (event->Key() == "damaged") throw engine::FormatError("an event that nobody can read");
  }
  // Of what came since the last call.
  Names Take() {
    Names names;
    // The exchange leaves an empty list behind, so an event that a test still needs must be
    // fetched from events before Take. The lists early and properties are not touched.
    for (const auto& event : std::exchange(events, {})) names.push_back(event->Key());
    return names;
  }

  std::vector<Ptr<UserEvent>> events, early;
  Names properties;
};

// One run of the program, whose services start as in the game.
class Program {
 public:
  explicit Program(const std::filesystem::path& folder) {
    engine::TypeRegistry::Current().Add<Recorder>();
    engine::Application::Current().SetDataFolder(folder / "data");
    std::filesystem::create_directories(folder / "ZelkorServices/Core");
    std::ofstream(folder / "ZelkorServices/Core/ServicesManager.asset.json") << R"({
        "type": "Zelkor.ServicesManagerNS.ServicesInitializerSettings",
        "registeredServices": ["Zelkor.DataCacheLocalNS.DataCacheLocal", "Zelkor.Analytics.AnalyticsService",
                               "Test.Recorder"]})";
    engine::Content::Current().Mount(folder);
    StartupAnalytics::SetReporter(engine::New<StartupReporter>());
    engine::SceneObject::Create("Services")->Add<ServicesInitializer>();
    centre = ServicesManager::Instance().GetService<AnalyticsService>(true);
    recorder = ServicesManager::Instance().GetService<Recorder>(true);
    test.app.FocusChanged.Add(&SessionEvents::TriggerFocusChanged);
  }
  void FinishStart() { test.Await(ServicesInitializer::Instance()->InitializeServices()); }

  engine::TestApp test;
  engine::Ref<AnalyticsService> centre;
  engine::Ref<Recorder> recorder;
};

class AnalyticsServiceTest : public testing::Test {
 protected:
  const engine::TestFolder folder;
};

// The first match counts, and "-" stands for a key that is not there, so that a test can also
// expect its absence.
std::string ParameterOf(const AnalyticsObject& item, std::string_view key) {
  for (const auto& parameter : item.Parameters()) {
    if (parameter.key == key) return parameter.value;
  }
  return "-";
}

TEST_F(AnalyticsServiceTest, EventsOfTheStartUpLeaveEarlyAndOnceMore) {
  Program run(folder);
  run.centre->AddEventContextSetter("Map",
                                    [](AnalyticsObject& item) { AddParameter(item.Parameters(), "Place", "hills"); });
  run.centre->SendEvent("Open Shop", 2.5f, {{"tab", 1}});
  // After these frames the centre has started but the recorder has not. The early copy is
  // therefore out, while the event itself still waits and Take gives nothing.
  run.test.Frames();
  const auto early = run.recorder->early.back();
  EXPECT_EQ(early->Key(), "open_shop");
  EXPECT_EQ(ParameterOf(*early, "is_early_event"), "true");
  EXPECT_EQ(ParameterOf(*early, "is_zelkorer"), "false");
  EXPECT_EQ(run.centre->EarlyUserEvents(), run.recorder->early);
  EXPECT_EQ(run.recorder->Take(), Names());

  run.FinishStart();
  const auto event = run.recorder->events.at(3);
  EXPECT_EQ(run.recorder->Take(),
            (Names{"single_service_initialization_complete", "session_start", "single_service_initialization_complete",
                   "open_shop", "single_service_initialization_complete", "all_services_initialization_complete"}));
  EXPECT_EQ(event->Id(), early->Id());
  EXPECT_EQ(event->EventValue(), 2.5f);
  EXPECT_EQ(ParameterOf(*event, "id"), early->Id());
  EXPECT_EQ(ParameterOf(*event, "place"), "hills");
  // The mark goes on the clone alone, so the event that leaves later does not carry it, though
  // both share one id.
  EXPECT_EQ(ParameterOf(*event, "is_early_event"), "-");
  EXPECT_EQ(ParameterOf(*event, "is_fresh_install"), "True");

  // Once all services have started, Send skips the early copy, so a later session_start must leave
  // this count as it was.
  const size_t count = run.recorder->early.size();
  SessionEvents::TriggerSessionRestart("background_timeout");
  EXPECT_EQ(ParameterOf(*run.recorder->events.back(), "session_start_reason"), "background_timeout");
  EXPECT_EQ(run.recorder->Take(), Names{"session_start"});
  EXPECT_EQ(run.recorder->early.size(), count);
}

TEST_F(AnalyticsServiceTest, WhatASuddenEndLeftGoesAtTheNextStart) {
  {
    Program run(folder);
    run.FinishStart();
    run.test.app.SetFocus(false);
    run.centre->SendEvent("damaged");
    run.centre->SendIapEvent({.productId = "gems", .unitPrice = 0.99, .quantity = 2}, {{"place", "shop"}});
    GetService<DataCacheLocal>()->Save();
    CopyAsKilled(folder / "data", folder / "killed now");
  }
  // The files of the first run are replaced only after that run has ended, so nothing that its
  // orderly end wrote can help the second one.
  std::filesystem::remove_all(folder / "data");
  std::filesystem::rename(folder / "killed now", folder / "data");
  Program run(folder);
  // Stored events leave while the centre starts, before FinishStart is called. The one named
  // damaged makes the recorder throw, yet the purchase behind it still arrives as the third.
  const auto purchase = engine::As<IapRevenueEvent>(run.recorder->events.at(2));
  EXPECT_EQ(run.recorder->Take(), (Names{"lose_focus", "damaged", "succeed_purchase"}));
  EXPECT_EQ(purchase->productId, "gems");
  // A unit price of 0.99 times a quantity of 2 gives 1.98.
  EXPECT_DOUBLE_EQ(purchase->Price(), 1.98);
  EXPECT_EQ(ParameterOf(*purchase, "place"), "shop");
  EXPECT_EQ(ParameterOf(*purchase, "id"), purchase->Id());
  EXPECT_TRUE(run.test.Logged("an event that nobody can read", engine::LogKind::Exception));
  run.FinishStart();
  EXPECT_EQ(run.recorder->Take().at(1), "session_start");
  const auto store = GetService<DataCacheLocal>();
  EXPECT_EQ(store->GetStringFromFile("AnalyticsCenter.PendingIapEvents"), R"({"value":[]})");
}

TEST_F(AnalyticsServiceTest, WhatAProviderStoresIsNeverStoredTwice) {
  Program run(folder);
  run.FinishStart();
  const auto store = GetService<DataCacheLocal>();
  run.test.app.SetFocus(false);
  run.centre->SendEvent("handed over");
  store->Save();
  // This provider saves its own record while the centre still lists the event as pending, since
  // the erase comes after the raise. The copy of the folder is taken at just that moment.
  run.centre->OnEvent.Add([&](const Ptr<UserEvent>& event) {
    if (event->Key() != "handed_over") return;
    store->SetStringInFile("Provider.Event", event->Id());
    store->Save();
    engine::Journal::Current().Settle();
    CopyAsKilled(folder / "data", folder / "killed now");
  });
  run.test.app.SetFocus(true);
  const auto killed = folder / "killed now/DataCacheLocal";
  const std::string pending = engine::ReadText(killed / "AnalyticsCenter.PendingUserEvents").value();
  // The two truth values must differ: the event is either still pending or already with the
  // provider. Equal values would mean that it is lost or stored twice.
  EXPECT_NE(pending.find("handed_over") != pending.npos, std::filesystem::exists(killed / "Provider.Event"));
}

TEST_F(AnalyticsServiceTest, WithoutFocusNothingLeaves) {
  Program run(folder);
  run.FinishStart();
  run.recorder->Take();
  auto lock = run.centre->AddLock();
  run.centre->SendEvent("locks matter only after a loss of focus");
  EXPECT_EQ(run.recorder->Take().size(), 1u);
  run.centre->RemoveLock(lock);

  run.test.app.SetFocus(false);
  run.test.Frames();
  EXPECT_EQ(run.recorder->Take(), Names());
  run.test.app.SetFocus(true);
  EXPECT_EQ(run.recorder->Take(), (Names{"lose_focus", "gain_focus"}));

  run.test.app.SetFocus(false);
  lock = run.centre->AddLock();
  run.test.app.SetFocus(true);
  run.test.app.SetFocus(false);
  run.centre->RemoveLock(lock);
  // The first lose_focus waits for the focus, gets it, and then waits for the lock, while
  // gain_focus leaves at once. When the lock goes, the focus is off again, so the first lose_focus
  // waits on beside the second. Both leave when the focus returns, ahead of the new gain_focus.
  EXPECT_EQ(run.recorder->Take(), Names{"gain_focus"});
  run.test.app.SetFocus(true);
  EXPECT_EQ(run.recorder->Take(), (Names{"lose_focus", "lose_focus", "gain_focus"}));
}

TEST_F(AnalyticsServiceTest, ARestartSendsWhatWaitsOnce) {
  Program run(folder);
  run.FinishStart();
  run.test.app.SetFocus(false);
  run.centre->SendEvent("waits");
  run.recorder->Take();
  // The new start sends the stored event. The Send from before the reset must not send it again,
  // so after its wait it looks whether the event is still in the list.
  ServicesInitializer::Instance()->ResetAllServices();
  run.test.app.SetFocus(true);  // nobody hears it
  run.FinishStart();
  run.centre->SendEvent("goes on");
  Names names = run.recorder->Take();
  EXPECT_EQ(std::ranges::count(names, "waits"), 1);
  EXPECT_EQ(names.back(), "goes_on");
  const auto store = GetService<DataCacheLocal>();
  EXPECT_EQ(store->GetStringFromFile("AnalyticsCenter.PendingUserEvents"), R"({"value":[]})");
}

TEST_F(AnalyticsServiceTest, ARestartKnowsOnlyThePlayerWhoIsStored) {
  Program run(folder);
  run.FinishStart();
  run.centre->SetUserProperty("coins", 1);
  // The first pass finds coins in the store and then deletes the cache. The second must find none,
  // which shows that a restart carries nothing over in memory.
  for (const char* coins : {"1", "-"}) {
    ServicesInitializer::Instance()->ResetAllServices();
    run.FinishStart();
    EXPECT_EQ(ParameterOf(*run.centre->UserProperties(), "coins"), coins);
    GetService<DataCacheLocal>()->DeleteDataCache();
  }
}

TEST_F(AnalyticsServiceTest, SettersRunInOrderAndOneMayFail) {
  Program run(folder);
  run.FinishStart();
  std::string done;
  run.centre->AddEventContextSetter("a", [&](AnalyticsObject&) { done += "old"; });
  run.centre->AddEventContextSetter("b", [&](AnalyticsObject&) {
    done += "b";
    throw engine::InvalidOperationError("no place");
  });
  run.centre->AddEventContextSetter("c", [&](AnalyticsObject&) { done += "c"; });
  // Using key a again replaces its setter but keeps the first place, so "old" is never added and
  // done becomes "abc". The throw in b stops neither c nor the event.
  run.centre->AddEventContextSetter("a", [&](AnalyticsObject&) { done += "a"; });
  run.centre->SendEvent("Open Shop");
  EXPECT_EQ(done, "abc");
  EXPECT_EQ(run.recorder->Take().back(), "open_shop");
  EXPECT_TRUE(
      run.test.Logged("[AnalyticsService] Failed to apply context from setter b to event Open Shop. Error: no place"));
}

TEST_F(AnalyticsServiceTest, PropertiesLeaveTogether) {
  {
    Program run(folder);
    run.FinishStart();
    run.recorder->properties.clear();
    run.centre->SetUserProperty("Favourite Wagon", "tesla");
    // The name above has become favourite_wagon, so this call changes nothing and gives no second
    // notice.
    run.centre->SetUserProperty("favourite_wagon", "tesla");
    EXPECT_EQ(run.recorder->properties.size(), 1u);
    run.test.app.SetFocus(false);
    run.centre->SetUserProperty("coins", 1);
    run.centre->SetUserProperty("coins", 2);
    run.centre->SetUserProperty("cards", 3);
    EXPECT_EQ(run.recorder->properties.size(), 1u);
    run.test.app.SetFocus(true);
    // The three changes shared one waiting trigger, so the count goes from 1 to 2 and not to 4.
    EXPECT_EQ(run.recorder->properties.size(), 2u);
  }
  Program run(folder);
  run.FinishStart();
  EXPECT_EQ(run.recorder->properties,
            Names{"UserProperties with values : \"{occurence:1}, {favourite_wagon:tesla}, {coins:2}, {cards:3}\"."});
}

}  // namespace
}  // namespace vantor
