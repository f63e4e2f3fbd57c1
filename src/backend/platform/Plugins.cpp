/*
 * Keeps a table of plug-in methods under "class.method" and runs them inside the program. Call
 * hands back the text at once, while Ask runs the method, leaves delivery of its reply to a
 * detached coroutine and returns a task that waits for it up to a limit.
 */
#include "backend/platform/Plugins.h"

#include <thread>

#include "backend/platform/ProcessUsage.h"
#include "engine/base/NumberText.h"
#include "engine/base/Waits.h"

namespace vantor {

namespace {

engine::Task<> CallBack(PluginReply reply, engine::TaskCompletionSource<PluginReply> caller) {
  // The caller's task is then never completed, and WaitFor ends it with a timeout.
  if (reply.isSilent) co_return;
  if (reply.delay > 0) co_await engine::Delay(reply.delay);
  // Completes the task from another thread, as a real callback would. The join keeps both
  // references valid until that is done.
  std::thread([&] { caller.TrySetResult(reply); }).join();
}

engine::Task<PluginReply> WaitFor(engine::Task<PluginReply> answer, std::string name) {
  const engine::CancellationTokenSource patience;
  co_await engine::WhenAny(answer, engine::Delay(Plugins::kPatience, patience.Token()));
  // Ends the delay that is still running when the answer came first.
  patience.Cancel();
  if (!answer.IsCompleted()) throw engine::TimeoutError("The plug-in didn't answer: " + name);
  co_return answer.Result();
}

}  // namespace

Plugins::Plugins() {
  const auto answers = [](const char* text) { return [text](const std::string&) { return PluginReply{text}; }; };
  Set("vantor.plugins.AppSetGetter", "getAppSetId", answers("NATIVE_ERROR"));
  Set("vantor.plugins.StoreLocation", "GetStoreLocation", answers("UNKNOWN"));
  Set("vantor.plugins.AppChecker", "IsApplicationInstalled", answers("false"));
  Set("com.zelkor.privacyservice.PrivacyNative", "getUserConsent", answers("0"));
  Set("com.zelkor.idfanative.IdfaRetriever", "getGaid", answers(""));
  constexpr const char* kPerformance = "com.zelkor.performancechecker.PerformanceUsageBridge";
  // The lambda owns its measure, which starts here, so the first call covers the time since
  // construction.
  Set(kPerformance, "getCPUPercentage", [usage = ProcessUsage()](const std::string&) mutable {
    return PluginReply{engine::NumberText(usage.TakeCpuPercentage())};
  });
  Set(kPerformance, "getConsumedRAM",
      [](const std::string&) { return PluginReply{engine::NumberText(ProcessUsage::ResidentMegabytes())}; });
}

void Plugins::Set(const std::string& className, const std::string& method, Method answer) {
  _methods[className + "." + method] = std::move(answer);
}

// Gives a reference, since a copy of the CPU method would not carry its last measure on to the
// next call.
const Plugins::Method& Plugins::Find(const std::string& className, const std::string& method) const {
  const auto found = _methods.find(className + "." + method);
  if (found == _methods.end()) throw PluginError("There is no plug-in method " + className + "." + method);
  return found->second;
}

std::string Plugins::Call(const std::string& className, const std::string& method, const std::string& argument) {
  return Find(className, method)(argument).text;
}

engine::Task<PluginReply> Plugins::Ask(const std::string& className, const std::string& method,
                                       const std::string& argument) {
  const engine::TaskCompletionSource<PluginReply> answer;
  // The method runs before any task exists, so a missing or throwing one throws out of Ask itself.
  CallBack(Find(className, method)(argument), answer).Forget();
  return WaitFor(answer.GetTask(), className + "." + method);
}

}  // namespace vantor
