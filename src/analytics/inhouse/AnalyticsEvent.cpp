/*
 * Completes what is published about events and players with facts on the program, the device and
 * the moment. Each record has two lists, parameters and attributes, which start with what the
 * caller gave and are then filled up by the same helpers. Entries added with KEEP_EXISTING are
 * defaults that give way to a value already in the list. TemporaryIdentity supplies such defaults
 * for the user and the session.
 */
#include "analytics/inhouse/AnalyticsEvent.h"

#include "analytics/inhouse/Keys.h"
#include "backend/clients/ApplicationIdStatic.h"
#include "core/values/PackageVersions.h"
#include "engine/base/App.h"
#include "engine/base/Clock.h"
#include "engine/base/Uuid.h"
#include "engine/system/Device.h"
#include "engine/types/Describe.h"
#include "framework/analytics/AnalyticsObject.h"
#include "framework/analytics/AnalyticsService.h"
#include "framework/analytics/IsZelkorUserStatic.h"
#include "framework/storage/DataCacheLocal.h"
#include "framework/time/ADateService.h"

namespace vantor {

using enum MODE;

namespace {

constexpr const char* kPlatform = "android";

void AddDate(ParametersList& list, std::string_view key) {
  // A date that is already there stays, so an event that brings its own isn't dated anew by being
  // turned into a record.
  if (!ContainsParameter(list, key)) AddParameter(list, key, AnalyticsDateNow());
}

void AddApplication(ParametersList& list) {
  AddParameter(list, Keys::APP_VERSION, ApplicationIdStatic::Version(), KEEP_EXISTING);
  AddParameter(list, Keys::APP_BUILD, ApplicationIdStatic::BuildNumber(), KEEP_EXISTING);
}

void AddMaker(ParametersList& list) {
  AddParameter(list, Keys::IS_ZELKORER, IsZelkorUserStatic::IsZelkorUser());
  AddParameter(list, Keys::BREVKIT_VERSION, BrevkitCoreVersion::Version);
}

}  // namespace

// Takes the time from the app's clock in UTC, so the player's time zone doesn't matter.
std::string AnalyticsDateNow() { return DateTextForAnalytics(engine::App::Current().Clock().UtcNow()); }

// One object for each App, made at the first call. This is why all events that fall back on it
// share the same temporary session.
const TemporaryIdentity& TemporaryIdentity::Current() { return engine::App::Current().Static<TemporaryIdentity>(); }
// The static read needs no DataCacheLocal object, so this works before that service exists. The
// session id is new each time the object is made and its prefix tells it from others.
TemporaryIdentity::TemporaryIdentity()
    : defaultUserId(DataCacheLocal::GetStringFromFileStatic("AnalyticsUserId", engine::Device::Current().UniqueId())),
      temporarySessionId("temporary_" + engine::NewUuid()) {}

// Both lists are members of AnalyticsRecord, which has no description of its own, so they are
// described here.
void AnalyticsEvent::Describe(engine::TypeBuilder& type) {
  type.Class<AnalyticsEvent>("Zelkor.Zelalytics.Models.AnalyticsEvent")
      .Field("_parameters", &AnalyticsEvent::_parameters)
      .OldName("_attributes")
      .Field("_attributes", &AnalyticsEvent::_attributes);
}

// The event is const and stays as it is: its lists only give the first entries of the record's own
// lists, to which the rest is added.
AnalyticsEvent::AnalyticsEvent(const UserEvent& event) : AnalyticsRecord{event.Parameters(), event.Attributes()} {
  const TemporaryIdentity& identity = TemporaryIdentity::Current();
  AddParameter(_parameters, Keys::EVENT_NAME, event.Key());
  AddParameter(_parameters, Keys::EVENT_VALUE, event.EventValue());
  // From here on, a user or session that the event already names is kept. The temporary ones, with
  // session number 0, fill in where it names none.
  AddParameter(_parameters, Keys::USER_ID, identity.defaultUserId, KEEP_EXISTING);
  AddParameter(_parameters, Keys::APP_SLUG, ApplicationIdStatic::AppSlug(), KEEP_EXISTING);
  AddParameter(_parameters, Keys::SESSION_ID, identity.temporarySessionId, KEEP_EXISTING);
  AddParameter(_parameters, Keys::SESSION_NUMBER, 0, KEEP_EXISTING);
  AddApplication(_parameters);
  AddParameter(_parameters, Keys::SYSTEM_SESSION_ID, AnalyticsService::SystemSessionId(), KEEP_EXISTING);
  AddParameter(_parameters, Keys::PLATFORM, kPlatform);
  AddParameter(_parameters, Keys::INTERNET_STATUS, engine::Device::Current().reachability());
  AddDate(_parameters, Keys::DATE);

  // The attributes get a smaller set, without user or session. They are filled separately, so a
  // value that the event has in its parameters alone doesn't carry over.
  AddParameter(_attributes, Keys::EVENT_NAME, event.Key());
  AddParameter(_attributes, Keys::APP_SLUG, ApplicationIdStatic::AppSlug(), KEEP_EXISTING);
  AddApplication(_attributes);
  AddParameter(_attributes, Keys::PLATFORM, kPlatform);
  AddMaker(_attributes);
  // The same id goes into both lists, which lets the two halves of a record be matched.
  AddParameter(_attributes, Keys::ID, event.Id());
  AddDate(_attributes, Keys::DATE);

  AddParameter(_parameters, Keys::ID, event.Id());
}

// Both lists are taken by value and moved on, so a caller that needs its lists afterwards must
// pass copies.
AnalyticsUserProperties::AnalyticsUserProperties(ParametersList userProps, ParametersList userPropsAttributes)
    : AnalyticsRecord{std::move(userProps), std::move(userPropsAttributes)} {
  engine::Device& device = engine::Device::Current();
  AddParameter(_parameters, Keys::PLATFORM, kPlatform);
  AddParameter(_parameters, Keys::DEVICE_MODEL, device.model);
  AddParameter(_parameters, Keys::DEVICE_MEMORY_MB, device.memory);
  AddParameter(_parameters, Keys::OS_VERSION, device.operatingSystem);
  // Players build this program themselves, and no store knows of it.
  AddParameter(_parameters, Keys::INSTALL_MODE, "Unknown");
  AddParameter(_parameters, Keys::INSTALLER_NAME, "unknown");
  AddParameter(_parameters, Keys::CURRENT_VERSION, ApplicationIdStatic::Version());
  // The default is the device's id itself, not the stored one that TemporaryIdentity prefers for
  // events.
  AddParameter(_parameters, Keys::USER_ID, device.UniqueId(), KEEP_EXISTING);
  AddParameter(_parameters, Keys::APP_SLUG, ApplicationIdStatic::AppSlug(), KEEP_EXISTING);
  // Without an install date from the caller, the present moment is entered, here and in the
  // attributes below.
  AddDate(_parameters, Keys::INSTALL_DATE);

  AddParameter(_attributes, Keys::APP_SLUG, ApplicationIdStatic::AppSlug(), KEEP_EXISTING);
  AddApplication(_attributes);
  AddParameter(_attributes, Keys::PLATFORM, kPlatform);
  AddMaker(_attributes);
  AddDate(_attributes, Keys::INSTALL_DATE);
}

}  // namespace vantor
