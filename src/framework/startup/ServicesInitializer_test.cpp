#include "framework/startup/ServicesInitializer.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "core/services/ServicesManagerEvents.h"
#include "core/values/ObjectExtension.h"
#include "engine/base/Testing.h"
#include "engine/base/Waits.h"
#include "engine/content/Content.h"
#include "engine/scene/Scene.h"
#include "engine/system/Device.h"
#include "engine/system/Testing.h"
#include "engine/types/Describe.h"
#include "framework/startup/ServicesInitializerDebug.h"
#include "framework/startup/ServicesInitializerSettings.h"
#include "framework/startup/StartupAnalytics.h"

namespace vantor {
namespace {

using engine::New;
using engine::Ptr;
using engine::Ref;
using engine::Task;
using engine::TypeInfo;
using enum ServicesLocatorStatus;
using Response = ServiceInitializationResponse;

// What the services of a test do, by the letter of their class.
struct Plan {
  double seconds = 0;  // that the initialisation takes; less than 0 until the service is reset
  Response response = Response::Success;
  std::vector<const TypeInfo*> dependencies;
  bool breaks = false;  // when it is made
};
struct Script {
  std::map<char, Plan> plans;
  std::string done;  // a letter at the begin of an initialisation, another at its end
  int running = 0, mostRunning = 0, talking = 0, mostTalking = 0;
};
Script& TheScript() { return engine::App::Current().Static<Script>(); }

template <char kLetter>
class Actor : public engine::Shared, public IService, public IServiceWithDependencies {
 public:
  static void Describe(engine::TypeBuilder& type) { type.Class<Actor>(std::string("Test.") + kLetter); }
  Actor() {
    if (TheScript().plans[kLetter].breaks) throw engine::InvalidOperationError("no actor");
  }
  std::vector<const TypeInfo*> GetDependencyClasses() const override { return TheScript().plans[kLetter].dependencies; }
  Task<Response> AsyncInit() override {
    Script& script = TheScript();
    script.done += kLetter;
    script.mostRunning = std::max(script.mostRunning, ++script.running);
    const Plan& plan = script.plans[kLetter];
    if (plan.seconds > 0) co_await engine::Delay(plan.seconds);
    if (plan.seconds < 0) co_await _reset.GetTask();
    --script.running;
    script.done += static_cast<char>(std::tolower(kLetter));
    co_return plan.response;
  }
  void ResetService() override {
    TheScript().done += '!';
    std::exchange(_reset, {}).SetResult();
  }

 private:
  engine::TaskCompletionSource<> _reset;
};

// Asks the player something for as long as it takes.
template <char kLetter>
class Asker : public Actor<kLetter>, public IUserInteractiveService {
 public:
  static void Describe(engine::TypeBuilder& type) { type.Class<Asker>(std::string("Test.") + kLetter); }
  Task<Response> AsyncInit() override {
    Script& script = TheScript();
    script.mostTalking = std::max(script.mostTalking, ++script.talking);
    OnUserInteractionStart.Raise();
    const Response response = co_await Actor<kLetter>::AsyncInit();
    OnUserInteractionEnd.Raise();
    --script.talking;
    co_return response;
  }
};

class Stagehand : public engine::Component, public IService, public IInitSensitiveService {
 public:
  static void Describe(engine::TypeBuilder& type) { type.Class<Stagehand>("Test.Stagehand").Base<engine::Component>(); }
  Task<Response> AsyncInit() override { co_return Response::Success; }
  void ResetService() override {}
};

class Provider : public Actor<'Z'> {
 public:
  static void Describe(engine::TypeBuilder& type) { type.Class<Provider>("Zelkor.Zelalytics.ZelalyticsProvider"); }
};

class Reporter : public IStartupReporter {
 public:
  void StartupBegins() override { sent.push_back("begin"); }
  Task<bool> WaitForCentre() override { co_return isThere; }
  bool SendEvent(std::string name, Parameters parameters) override {
    if (!isThere) return false;
    for (const auto& [key, value] : parameters) {
      name += " " + key + "=" + ToStringInvariantCulture(value).value_or("");
    }
    sent.push_back(name);
    return true;
  }
  bool isThere = true;
  std::vector<std::string> sent;
};

// An application whose content lists these services, each by its last word.
class Theatre {
 public:
  explicit Theatre(const std::vector<std::string>& services, const std::string& settings = "", int cores = 1) {
    engine::TypeRegistry::Current()
        .Add<Actor<'A'>, Actor<'B'>, Actor<'C'>, Actor<'D'>, Actor<'E'>, Actor<'F'>, Actor<'G'>, Actor<'H'>, Actor<'I'>,
             Asker<'X'>, Asker<'Y'>, Stagehand, Provider>();
    engine::Device::Current().cores = cores;
    engine::Device::Current().memory = 4096;
    std::string names;
    for (const auto& name : services) {
      names += (names.empty() ? "\"" : ", \"") + (name.find('.') == name.npos ? "Test." + name : name) + "\"";
    }
    Put("ZelkorServices/Core/ServicesManager",
        R"({"type": "Zelkor.ServicesManagerNS.ServicesInitializerSettings", "registeredServices": [)" + names + "]" +
            settings + "}");
    Put("ZelkorServices/DebugTools/ZelLogger",
        R"({"type": "Zelkor.Logging.ZelLoggerSettings", "productionOverrideLevel": -1})");
    engine::Content::Current().Mount(_folder);
  }

  // The initializer begins as it wakes.
  ServicesInitializer& Open() { return engine::SceneObject::Create("Services")->Add<ServicesInitializer>(); }
  ServicesLocatorStatus End() { return test.Await(ServicesInitializer::Instance()->InitializeServices()); }
  std::string TakeDone() { return std::exchange(TheScript().done, {}); }
  template <class T>
  ServiceStatus StatusOf() {
    return services.GetServiceStatus<T>();
  }

  engine::TestApp test;
  ServicesManager& services = ServicesManager::Instance();
  std::map<char, Plan>& plans = TheScript().plans;

 private:
  void Put(const std::string& id, const std::string& text) {
    std::filesystem::create_directories((_folder / id).parent_path());
    std::ofstream(_folder / (id + ".asset.json")) << text;
  }
  const engine::TestFolder _folder;
};

TEST(ServicesInitializerTest, ADozenServicesStartInOrder) {
  struct Case {
    int cores, memory;
    std::string settings, done;
  };
  // In parallel only those wait that have to.
  const std::string ordered = "IiZzDdAaBCcHhXxYy", parallel = "IiZzDdABCcHhXxYya";
  for (const Case& c : {Case{7, 4096, "", ordered},
                        {8, 4095, "", ordered},
                        {8, 4096, "", parallel},
                        {8, 4096, R"(, "forceSequentialInitialization": true)", ordered}}) {
    SCOPED_TRACE(std::to_string(c.cores) + " cores, " + std::to_string(c.memory) + " MB" + c.settings);
    Theatre theatre({"A", "B", "C", "D", "E", "F", "G", "H", "I", "A", "Nobody", "X", "Y", "Stagehand",
                     "Zelkor.Zelalytics.ZelalyticsProvider"},
                    c.settings, c.cores);
    engine::Device::Current().memory = c.memory;
    theatre.plans['A'] = {0.1, Response::Success, ServiceTypes<Actor<'D'>>()};
    theatre.plans['B'].seconds = 30;  // too long
    theatre.plans['C'].response = {ServiceStatus::FAILURE, "no luck"};
    theatre.plans['E'].dependencies = ServiceTypes<Actor<'A'>, Actor<'C'>>();  // one of them fails
    theatre.plans['F'].dependencies = ServiceTypes<Actor<'J'>>();              // it isn't listed
    theatre.plans['G'].breaks = true;
    theatre.plans['Z'].dependencies = ServiceTypes<Actor<'I'>>();
    theatre.Open();
    EXPECT_EQ(theatre.services.Status(), INITIALIZING);
    EXPECT_EQ(theatre.services.Services().size(), 12u);
    const auto early = theatre.services.WaitForService<Actor<'E'>>();
    EXPECT_EQ(theatre.End(), INITIALIZED);
    EXPECT_EQ(theatre.TakeDone(), c.done);
    EXPECT_FLOAT_EQ(theatre.services.InitProgress(), 1);
    EXPECT_EQ(theatre.StatusOf<Actor<'A'>>(), ServiceStatus::SUCCESS);
    EXPECT_EQ(theatre.StatusOf<Actor<'B'>>(), ServiceStatus::FAILURE);
    EXPECT_EQ(theatre.StatusOf<Actor<'E'>>(), ServiceStatus::NOT_STARTED);
    EXPECT_EQ(early.Result(), ServiceStatus::FAILURE);
    EXPECT_EQ(theatre.services.WaitForService<Actor<'F'>>().Result(), ServiceStatus::FAILURE);
    for (const char* text :
         {"There is no service Test.Nobody.", "Test.A is listed twice.",
          "Test.G could not be created. InvalidOperationError: no actor", "Init timed out for service of type Test.B",
          "Failed to Init service of type Test.C. no luck",
          "Test.C failed initializing so we are failing the initialization of Test.E too because it depends on it...",
          "in the services map and it's a dependency of Test.F..."}) {
      EXPECT_TRUE(theatre.test.Logged(text, engine::LogKind::Error)) << text;
    }
    const std::string report = ServicesInitializer::GetInitializationError();
    EXPECT_TRUE(
        report.starts_with("\nFailed services : \nTest.B : Timeout\nTest.C : no luck\n\nSlow services : \nTest."))
        << report;
    EXPECT_TRUE(report.ends_with("\nPending services : \nTest.E\nTest.F\n")) << report;
  }
}

class Audience : public engine::Shared {
 public:
  void Applaud() { heard += "+"; }
  void Boo() { heard += "-"; }
  std::string heard;
};

TEST(ServicesInitializerTest, ItAnswersHowTheStartEnded) {
  for (const bool strict : {false, true}) {
    Theatre theatre({"A", "B"}, strict ? R"(, "failIfOneServiceFails": true)" : "");
    auto audience = New<Audience>();
    ServicesManagerEvents::OnServicesInitialized().Add(audience.Get(), &Audience::Applaud);
    ServicesManagerEvents::OnServicesInitializationFailed().Add(audience.Get(), &Audience::Boo);
    theatre.plans['A'] = {0.1, Response::Failure};
    const auto joined = theatre.Open().InitializeServices();
    const ServicesLocatorStatus expected = strict ? FAILED : INITIALIZED;
    EXPECT_EQ(theatre.End(), expected);
    EXPECT_EQ(joined.Result(), expected);
    EXPECT_EQ(theatre.services.Status(), expected);
    EXPECT_EQ(theatre.End(), expected);
    EXPECT_EQ(theatre.TakeDone(), "AaBb");
    EXPECT_EQ(audience->heard, strict ? "-" : "+");
  }
}

TEST(ServicesInitializerTest, ItFailsWithoutServices) {
  Theatre theatre({}, R"(, "instantiateServicesOnAwake": false)");
  ServicesInitializer& initializer = theatre.Open();
  EXPECT_EQ(theatre.End(), FAILED);
  EXPECT_EQ(theatre.services.Status(), NOT_STARTED);
  EXPECT_TRUE(theatre.test.Logged("please call InstantiateServices method first!"));
  initializer.InstantiateServices();
  EXPECT_TRUE(theatre.test.Logged("There are no services in the list of registered services."));
  initializer.ResetAllServices();
  EXPECT_EQ(theatre.End(), FAILED);
  EXPECT_EQ(theatre.services.Status(), INSTANTIATING);
}

TEST(ServicesInitializerTest, ACircleOfDependenciesStartsNothing) {
  Theatre theatre({"A", "B", "C"});
  const auto reporter = New<Reporter>();
  StartupAnalytics::SetReporter(reporter);
  theatre.plans['B'].dependencies = ServiceTypes<Actor<'C'>>();
  theatre.plans['C'].dependencies = ServiceTypes<Actor<'B'>>();
  theatre.Open();
  EXPECT_EQ(theatre.End(), FAILED);
  EXPECT_EQ(theatre.TakeDone(), "");
  EXPECT_EQ(theatre.services.WaitForService<Actor<'A'>>().Result(), ServiceStatus::FAILURE);
  EXPECT_EQ(reporter->sent.back(),
            "all_services_initialization_complete duration=0 duration_net=0 status=failure details=Failed appending "
            "dependencies: Found a cycling dependency in the services: Test.B -> Test.C -> Test.B retry_count=0");
}

TEST(ServicesInitializerTest, ParallelStartsAreLimited) {
  Theatre theatre({"X", "Y", "A", "B", "C", "D", "E", "F", "G", "H", "I"}, "", 8);
  for (const char letter : std::string("XYABCDEFGHI")) theatre.plans[letter].seconds = 0.5;
  theatre.Open();
  EXPECT_EQ(theatre.End(), INITIALIZED);
  EXPECT_EQ(TheScript().mostRunning, 8);
  EXPECT_EQ(TheScript().mostTalking, 1);
  EXPECT_NEAR(ServicesInitializer::Instance()->Stats().Duration(), 1, 0.1);
}

TEST(ServicesInitializerTest, AResetStartsAgainWhatItSays) {
  Theatre theatre({"A", "B", "C"});
  theatre.plans['B'] = {0.1, Response::Failure};
  theatre.plans['C'].dependencies = ServiceTypes<Actor<'B'>>();
  ServicesInitializer& initializer = theatre.Open();
  theatre.End();
  theatre.TakeDone();
  initializer.ResetServices({}, RESET_MODE::ALSO_FAILED, true);
  EXPECT_EQ(theatre.services.Status(), INSTANTIATED);
  theatre.plans['B'].response = Response::Success;
  const auto c = theatre.services.WaitForService<Actor<'C'>>();  // which waited for B in vain
  EXPECT_EQ(theatre.End(), INITIALIZED);
  EXPECT_EQ(c.Result(), ServiceStatus::SUCCESS);
  EXPECT_EQ(theatre.TakeDone(), "!!BbCc");
  initializer.ResetServices({theatre.services.GetService<Actor<'C'>>()}, RESET_MODE::ONLY_LIST, false);
  EXPECT_EQ(theatre.End(), INITIALIZED);
  EXPECT_EQ(theatre.TakeDone(), "!Cc");
  EXPECT_EQ(initializer.Stats().RetryCount(), 2);

  // In the middle of a start: the one under way is given up, and the next one runs whole.
  initializer.ResetAllServices();
  const auto overtaken = initializer.InitializeServices();
  theatre.TakeDone();
  initializer.ResetAllServices();
  EXPECT_EQ(theatre.End(), INITIALIZED);
  EXPECT_EQ(overtaken.Result(), FAILED);
  EXPECT_EQ(theatre.services.Status(), INITIALIZED);
  EXPECT_EQ(theatre.TakeDone(), "!!!AaBbbCc");  // of B, the first attempt ends in the second
}

TEST(ServicesInitializerTest, NobodyHearsOfAStartThatAResetEnds) {
  for (const int cores : {1, 8}) {
    Theatre theatre({"A", "B", "C"}, R"(, "activateAllTrackers": true)", cores);
    const auto reporter = New<Reporter>();
    StartupAnalytics::SetReporter(reporter);
    for (const char letter : std::string("BC")) theatre.plans[letter].seconds = -1;
    ServicesInitializer& initializer = theatre.Open();
    const size_t count = reporter->sent.size();
    // Who waits for it hears when the next one can begin.
    ServicesLocatorStatus status = NOT_STARTED;
    initializer.InitializeServices().OnDone([&] { status = theatre.services.Status(); });
    initializer.ResetAllServices();
    EXPECT_EQ(status, INSTANTIATED);
    EXPECT_EQ(theatre.services.InitProgress(), 0);
    EXPECT_EQ(reporter->sent.size(), count + 1) << reporter->sent.back();  // of the reset
    EXPECT_TRUE(theatre.test.log.empty());
  }
}

TEST(ServicesInitializerTest, AnalyticsHearsOfTheStart) {
  Theatre theatre({"A", "B", "C", "X", "Stagehand"});
  const auto reporter = New<Reporter>();
  StartupAnalytics::SetReporter(reporter);
  theatre.plans['A'].seconds = 0.06;  // not worth a word
  theatre.plans['B'].seconds = 0.5;
  theatre.plans['C'].response = {ServiceStatus::FAILURE, "no luck"};
  theatre.plans['X'] = {20, {ServiceStatus::SUCCESS, "asked"}};
  ServicesInitializer& initializer = theatre.Open();
  theatre.End();
  const std::string one = "single_service_initialization_complete item_id=Test.";
  ASSERT_EQ(reporter->sent.size(), 6u);
  const std::string last = reporter->sent.back();
  reporter->sent.pop_back();
  EXPECT_EQ(reporter->sent, (std::vector<std::string>{
                                "begin",
                                one + "B status=success duration=0.56 service_duration=0.5 user_int_duration= "
                                      "is_sensitive_service=False details= index=1 retry_count=0",
                                one + "C status=failure duration=0.56 service_duration=0 user_int_duration= "
                                      "is_sensitive_service=False details=no luck index=2 retry_count=0",
                                one + "X status=success duration=20.56 service_duration=20 user_int_duration=20 "
                                      "is_sensitive_service=False details=asked index=3 retry_count=0",
                                one + "Stagehand status=success duration=20.56 service_duration=0 user_int_duration= "
                                      "is_sensitive_service=True details= index=4 retry_count=0",
                            }));
  EXPECT_TRUE(last.starts_with("all_services_initialization_complete duration=20.56 duration_net=0.5")) << last;
  EXPECT_TRUE(last.ends_with(" status=success details=Success: fallback to ordered retry_count=0")) << last;

  initializer.ResetServices({}, RESET_MODE::ALSO_FAILED, true);
  EXPECT_EQ(reporter->sent.back(), "services manager reset");
  theatre.End();  // the player's time of the first start is none of the second's
  EXPECT_EQ(reporter->sent.back(),
            "all_services_initialization_complete duration=0 duration_net=0 status=success details=Success: fallback "
            "to ordered retry_count=1");

  const size_t count = reporter->sent.size();
  reporter->isThere = false;
  initializer.ResetAllServices();
  EXPECT_TRUE(theatre.test.Logged("We cannot access the Analytics Service during services reset..."));
  theatre.End();
  EXPECT_TRUE(theatre.test.Logged("Initialization succeeded but we cannot access the Analytics Center..."));
  EXPECT_EQ(reporter->sent.size(), count);
}

TEST(ServicesInitializerTest, TheFirstOneStaysWithItsComponents) {
  Theatre theatre({"Stagehand", "A"});
  ServicesInitializer& initializer = theatre.Open();
  theatre.End();
  const auto stagehand = theatre.services.GetService<Stagehand>();
  EXPECT_EQ(stagehand->Transform().Parent(), &initializer.Transform());
  const auto second = engine::SceneObject::Create("Services again");
  second->Add<ServicesInitializer>();
  theatre.test.Frames();
  EXPECT_FALSE(second);
  engine::SceneWorld& world = engine::SceneWorld::Current();
  world.SetActive(world.Make("next"));
  theatre.test.Await(world.Unload(""));
  EXPECT_EQ(ServicesInitializer::Instance(), &initializer);
  EXPECT_TRUE(stagehand);

  world.FindFirst<ServicesInitializerDebug>()->LogInitTimelineJson();
  EXPECT_TRUE(theatre.test.Logged(R"("entries":[{"name":"Stagehand","startTime":)"));
}

TEST(ServicesInitializerTest, AComponentThatIsThereIsTaken) {
  Theatre theatre({"Stagehand"});
  Stagehand& stagehand = engine::SceneObject::Create("backstage")->Add<Stagehand>();
  theatre.Open();
  theatre.End();
  EXPECT_EQ(theatre.services.GetService<Stagehand>(), &stagehand);
}

}  // namespace
}  // namespace vantor
