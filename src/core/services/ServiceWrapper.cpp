/*
 * Runs attempts to initialise a service under a time limit and hands the outcome to those who
 * wait. InitializeService marks the attempt as begun, Attempt races the service's AsyncInit
 * against TimeoutTask, and the response goes into the stats and then into the completion source.
 * That source ties the steps together: waiters can take its task before an attempt begins, and an
 * attempt overtaken by a reset is recognised because _init no longer holds its source.
 */
#include "core/services/ServiceWrapper.h"

#include "engine/base/App.h"
#include "engine/base/Clock.h"
#include "engine/base/Format.h"
#include "engine/base/Waits.h"
#include "engine/types/Describe.h"

namespace vantor {

using engine::Task;

namespace {

float RealTime() { return static_cast<float>(engine::App::Current().Clock().RealTime()); }

}  // namespace

const ServiceInitializationResponse ServiceInitializationResponse::NotStarted{ServiceStatus::NOT_STARTED, {}};
const ServiceInitializationResponse ServiceInitializationResponse::Success{ServiceStatus::SUCCESS, {}};
const ServiceInitializationResponse ServiceInitializationResponse::Failure{ServiceStatus::FAILURE, {}};
const ServiceInitializationResponse ServiceInitializationResponse::Timeout{ServiceStatus::FAILURE, "Timeout"};
const ServiceInitializationResponse ServiceInitializationResponse::SuccessTimeout{ServiceStatus::SUCCESS, "Timeout"};

void ServiceInitStats::Describe(engine::TypeBuilder& type) {
  type.Class<ServiceInitStats>("Zelkor.ServicesManagerNS.ServiceInitStats")
      .Field("name", &ServiceInitStats::name)
      .Field("startTime", &ServiceInitStats::startTime)
      .Field("endTime", &ServiceInitStats::endTime)
      .Field("isInteractive", &ServiceInitStats::isInteractive)
      .Field("interactionStartTime", &ServiceInitStats::interactionStartTime)
      .Field("interactionEndTime", &ServiceInitStats::interactionEndTime)
      .Field("status", &ServiceInitStats::status);
}

std::string_view ServiceWrapper::Name() const { return _type.ShortName(); }

Task<ServiceInitializationResponse> ServiceWrapper::GetInitTaskCompletionSource() {
  if (!_init) _init.emplace();
  return _init->GetTask();
}

Task<ServiceInitializationResponse> ServiceWrapper::InitializeService(int timeoutSeconds) {
  // A later caller shares the outcome, and its own time limit is ignored. Once the attempt has
  // ended, the same response is answered until ResetService.
  if (_stats.status != ServiceStatus::NOT_STARTED) co_return co_await GetInitTaskCompletionSource();
  if (_init && _init->IsCompleted()) _init.reset();  // it was given up before
  // Those who came early wait for this source already. It is this attempt's alone: a reset meanwhile gives the next
  // attempt another one.
  GetInitTaskCompletionSource().Forget();
  // A copy, because ResetService may drop _init while the attempt runs, and those who wait for
  // this one must still get an answer.
  const InitSource source = *_init;

  _stats.name = Name();
  _stats.status = ServiceStatus::IN_PROGRESS;
  _stats.startTime = RealTime();
  auto response = co_await Attempt(timeoutSeconds, source);
  // After a reset the stats belong to the fresh state or to the next attempt, so an overtaken one
  // writes nothing there.
  if (IsUnderWay(source)) {
    _stats.response = response;
    _stats.status = response.status;
    _stats.endTime = RealTime();
    // Closes an interaction that is still open, as after a time-out; without an end time its
    // duration would read as 0.
    EndInteraction();
  }
  // Comes after the stats, so that those who wake up find the final status. GiveUp may have set a
  // result already, hence Try.
  source.TrySetResult(response);
  co_return response;
}

Task<ServiceInitializationResponse> ServiceWrapper::Attempt(int timeoutSeconds, InitSource source) {
  engine::Subscription start, end;
  // Subscribed before AsyncInit is called, so that an interaction that begins right away is
  // noticed.
  if (auto* interactive = Interactive()) {
    _stats.isInteractive = true;
    start = interactive->OnUserInteractionStart.Subscribe(this, &ServiceWrapper::BeginInteraction);
    end = interactive->OnUserInteractionEnd.Subscribe(this, &ServiceWrapper::EndInteraction);
  }
  try {
    const auto init = _instance->AsyncInit();
    if (auto* own = dynamic_cast<IServiceTimeoutOverride*>(_instance.Get())) timeoutSeconds = own->InitTimeoutDelay();
    // The answer 1 means that the time-out ended first. With a limit of 0 TimeoutTask ends without
    // a single step, so only an initialisation that is finished at once succeeds.
    if (timeoutSeconds >= 0 && co_await engine::WhenAny(init, TimeoutTask(timeoutSeconds * 1000, init)) == 1) {
      engine::LogError(
          engine::Format("[ServicesManager] Service error: Init timed out for service of type {0} after ${1} seconds.",
                         _type.FullName(), timeoutSeconds));
      co_return ServiceInitializationResponse::Timeout;
    }
    co_return co_await init;
  } catch (...) {
    const auto error = std::current_exception();
    // A cancellation after a reset is expected and stays out of the log. Other errors are logged
    // and become a failure, so callers get a response instead of an exception.
    if (engine::IsCancellation(error) && !IsUnderWay(source)) co_return ServiceInitializationResponse::Failure;
    engine::LogError(engine::Format("[ServicesManager] Service had an uncaught error: {0} - {1}", _type.FullName(),
                                    engine::MessageOf(error)));
    engine::LogException(error);
    co_return {ServiceStatus::FAILURE, engine::MessageOf(error) + "\n" + engine::StackTraceOf(error)};
  }
}

// Ends after so much time that counts, or soon after the other task has ended.
Task<> ServiceWrapper::TimeoutTask(int millisecondsTimeout, engine::TaskBase until) {
  // Counts in steps of 100 ms: a limit of 1 second takes 10 steps that end with focus and without
  // the player being asked.
  for (int elapsed = 0; elapsed < millisecondsTimeout && !until.IsCompleted();) {
    co_await engine::RealSeconds(DelayStepForTimeoutTaskMs / 1000.0);
    if (engine::App::Current().HasFocus() && !_isUserInteractionNow) elapsed += DelayStepForTimeoutTaskMs;
  }
}

void ServiceWrapper::BeginInteraction() {
  if (_stats.interactionStartTime >= 0) return;
  _stats.interactionStartTime = RealTime();
  _isUserInteractionNow = true;
}

void ServiceWrapper::EndInteraction() {
  if (_stats.interactionStartTime < 0 || _stats.interactionEndTime >= 0) return;
  _stats.interactionEndTime = RealTime();
  _isUserInteractionNow = false;
}

void ServiceWrapper::GiveUp() {
  GetInitTaskCompletionSource().Forget();
  // The status stays NOT_STARTED, so a later InitializeService drops this completed source and
  // makes a real attempt.
  _init->TrySetResult(ServiceInitializationResponse::Failure);
}

void ServiceWrapper::ResetService() {
  // Early callers still wait for the next attempt.
  if (_stats.status != ServiceStatus::NOT_STARTED || (_init && _init->IsCompleted())) _init.reset();
  _stats = {};
  _isUserInteractionNow = false;
  _instance->ResetService();
}

}  // namespace vantor
