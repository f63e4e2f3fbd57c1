/*
 * Builds a single message about the start of the program and publishes it directly through the
 * PubSubClient. Send makes the body once and starts a separate sender for each topic; each sender
 * calls Publish, whose result tells it whether another try makes sense. The senders are kept in
 * _senders, and their callbacks point back to this object, so it has to live as long as they run.
 */
#include "analytics/inhouse/DummyEvent.h"

#include "analytics/inhouse/Keys.h"
#include "analytics/inhouse/PubSubClient.h"
#include "analytics/inhouse/ZelalyticsController.h"
#include "backend/clients/ApplicationIdStatic.h"
#include "backend/clock/OnlineDateService.h"
#include "core/log/ZelLog.h"
#include "core/services/GetService.h"
#include "engine/base/Uuid.h"
#include "engine/system/Device.h"
#include "framework/analytics/AnalyticsService.h"
#include "framework/analytics/IsZelkorUserStatic.h"

namespace vantor {

std::string DummyEvent::Body() {
  // These go out twice: as the attributes of the message and, through the copy below, as the
  // beginning of its data. Id and date are therefore the same in both.
  const AnalyticsContext attributes{{Keys::EVENT_NAME, "temporary_user_id_attribution"},
                                    {Keys::APP_SLUG, ApplicationIdStatic::AppSlug()},
                                    {Keys::APP_VERSION, ApplicationIdStatic::Version()},
                                    {Keys::APP_BUILD, ApplicationIdStatic::BuildNumber()},
                                    {Keys::PLATFORM, "android"},
                                    {Keys::DATE, AnalyticsDateNow()},
                                    {Keys::ID, engine::NewUuid()},
                                    {Keys::IS_ZELKORER, IsZelkorUserStatic::IsZelkorUser()}};
  // The same temporary ids that other events of this run fall back on, so this message can be
  // linked with them.
  const TemporaryIdentity& identity = TemporaryIdentity::Current();
  AnalyticsContext data = attributes;
  data.Add({{Keys::SYSTEM_SESSION_ID, AnalyticsService::SystemSessionId()},
            {Keys::USER_ID, identity.defaultUserId},
            {Keys::IS_FRESH_INSTALL, AnalyticsService::IsFreshInstall()},
            {Keys::SESSION_ID, identity.temporarySessionId},
            {Keys::SYSTEM_DEVICE_ID, engine::Device::Current().UniqueId()},
            {Keys::SESSION_NUMBER, 0}});
  return ZelalyticsController::BodyOf({ZelalyticsController::MessageOf(attributes.Attributes(), data.Attributes())});
}

void DummyEvent::Send() {
  std::vector<const char*> topics = {"user_events"};
  if (IsZelkorUserStatic::IsZelkorUser()) topics.push_back("user_events_zelkorers");
  // Made once, before the senders: repeated tries and both topics carry the same id and date, and
  // the date tells of the start, not of the arrival.
  const std::string body = Body();
  for (const char* topic : topics) {
    // Holds its own copy of the body, as it is called anew for each try, long after Send has
    // returned.
    const auto publish = [this, body, topic](auto&&...) { return Publish(body, topic); };
    // One sender for each topic, so a topic that fails is tried again without repeating the one
    // that got through.
    _senders.push_back(engine::New<ExponentialBackOffAsync>(publish, 3000, 3000, 1.0f, 10'000));
    _senders.back()->Start().Forget();
  }
}

// The strings are taken by value because the coroutine still needs them after it has been
// suspended.
engine::Task<AsyncResult> DummyEvent::Publish(std::string body, std::string topic) {
  try {
    // A wrong clock may be why the server refused a token.
    if (const auto clock = TryGetService<OnlineDateService>()) co_await clock->UpdateRealTime();
    // A token that can't be had now may come later, so this counts as a failure worth another try.
    if (!co_await _pubSubClient->WaitForToken()) co_return AsyncResult::FAILED_RETRYABLE;
    const PUB_SUB_RESPONSE response = co_await _pubSubClient->PushMessage(std::move(body), std::move(topic));
    if (response == PUB_SUB_RESPONSE::SUCCESS) co_return AsyncResult::SUCCEEDED;
    // The one response that ends the tries without success. Any other failure falls through to the
    // last line.
    if (response == PUB_SUB_RESPONSE::LOCAL_FATAL_FAILURE) co_return AsyncResult::FAILED_DEFINITE;
  } catch (const engine::Error&) {
    // Logged and then treated like a passing failure, so an error on the way doesn't stop the
    // sender.
    ZelLog::Exception("ZelalyticsProvider", std::current_exception());
  }
  co_return AsyncResult::FAILED_RETRYABLE;
}

}  // namespace vantor
