/*
 * Builds the events and user properties that go to the analytics providers, and describes their
 * fields for storage. The shared constructor copies the caller's context, makes an id and counts
 * the name in the preferences; the user event then adds what belongs to the session. Revenue and
 * conversion events build on that and pass their amount, or 1, as the event value. Normalize comes
 * later, once further parameters have been added, and changes the names in place. The constructors
 * need a current App, for its clock and the preferences.
 */
#include "framework/analytics/AnalyticsObject.h"

#include "engine/base/App.h"
#include "engine/base/Format.h"
#include "engine/base/Uuid.h"
#include "engine/system/Preferences.h"
#include "engine/types/Describe.h"
#include "framework/analytics/AnalyticsService.h"
#include "framework/analytics/EventParametersKeys.h"
#include "framework/analytics/StringHarmonization.h"

namespace vantor {

using engine::Format;
using Keys = EventParametersKeys;

// --- what all have ---

void AnalyticsObject::Describe(engine::TypeBuilder& type) {
  type.Class<AnalyticsObject>("Zelkor.Analytics.AnalyticsObject")
      .Field("_key", &AnalyticsObject::_key)
      .Field("_parameters", &AnalyticsObject::_parameters)
      .Field("_attributes", &AnalyticsObject::_attributes)
      .Field("_id", &AnalyticsObject::_id)
      .Field("_realTimeSinceStartup", &AnalyticsObject::_realTimeSinceStartup)
      .Field("_hasBeenNormalized", &AnalyticsObject::_hasBeenNormalized);
}

AnalyticsObject::AnalyticsObject(std::string eventName, const AnalyticsContext& context)
    : _key(std::move(eventName)),
      _parameters(context.Attributes()),
      _realTimeSinceStartup(static_cast<float>(engine::App::Current().Clock().RealTime())) {
  const std::string uuid = engine::NewUuid();
  const size_t hash = std::hash<float>()(_realTimeSinceStartup) ^ std::hash<std::string>()(uuid);
  // The mask keeps the lowest 31 bits, so the number in front of the uuid is between 0 and
  // 2147483647.
  _id = std::to_string(hash & 0x7FFFFFFF) + "_" + uuid;

  engine::Preferences& preferences = engine::Preferences::Current();
  // The name is counted as the caller wrote it, before Normalize, so "Level End" and "level_end"
  // have separate counters.
  const std::string counter = "event_occurence_" + _key;
  const int occurrence = preferences.GetInt(counter) + 1;
  // Stored at once, so the next object of this name gets the following number: the first has 1,
  // the second 2.
  preferences.SetInt(counter, occurrence);
  // Replaces a parameter of the same name that came with the context.
  AddParameter(_parameters, Keys::EVENT_OCC, occurrence);
}

void AnalyticsObject::Normalize(bool addEventId) {
  for (AnalyticsAttribute& parameter : _parameters) {
    // Only the names change. Two that differ just in case, such as Score and score, end up alike
    // and both stay in the list.
    parameter.key = ToLowerSnakeCase(std::move(parameter.key));
  }
  _key = ToLowerSnakeCase(std::move(_key));
  // Comes after the renaming, so it is compared with the final names and replaces a parameter that
  // already has this one. A second call finds the same text and changes nothing.
  if (addEventId) AddParameter(_parameters, Keys::ID, _id);
  _hasBeenNormalized = true;
}

std::string AnalyticsObject::GetParametersString() const {
  std::string text;
  for (const AnalyticsAttribute& parameter : _parameters) {
    // Gives "{level:3}, {place:shop}" for two parameters and an empty text for none.
    text += (text.empty() ? "{" : ", {") + parameter.key + ":" + parameter.value + "}";
  }
  return text;
}

// The kind and the details come from the derived class; the rest is the same for all events.
std::string AnalyticsObject::TextWith(std::string_view kind, std::string_view details) const {
  return Format("{0} with eventName \"{1}\", {2}, real time since startup \"{3}\" and parameters [{4}].", kind, _key,
                details, _realTimeSinceStartup, GetParametersString());
}

// --- user events ---

void UserEvent::Describe(engine::TypeBuilder& type) {
  type.Class<UserEvent>("Zelkor.Analytics.UserEvent")
      .Base<AnalyticsObject>()
      .Field("_eventValue", &UserEvent::_eventValue);
}

UserEvent::UserEvent(std::string eventName, float eventValue, const AnalyticsContext& context)
    : AnalyticsObject(std::move(eventName), context), _eventValue(eventValue) {
  // These two follow the context's parameters and the occurrence, and replace entries of the same
  // names from the context.
  AddParameter(Parameters(), Keys::SYSTEM_SESSION_ID, AnalyticsService::SystemSessionId());
  AddParameter(Parameters(), Keys::IS_FRESH_INSTALL, AnalyticsService::IsFreshInstall());
}

engine::Ptr<UserEvent> UserEvent::Clone() const {
  // The copy constructor takes over id, time and parameters and does not count the name again. The
  // result is a plain UserEvent even for a derived event, so a purchase's own fields are not in
  // it, though its price remains as the event value.
  auto clone = engine::New<UserEvent>(*this);
  clone->Attributes().clear();
  return clone;
}

std::string UserEvent::ToString() const { return TextWith("UserEvent", Format("value \"{0}\"", _eventValue)); }

// --- revenue ---

void IapRevenue::Describe(engine::TypeBuilder& type) {
  type.Class<IapRevenue>("Zelkor.Analytics.IapRevenue")
      .Field("_transactionId", &IapRevenue::transactionId)
      .Field("_orderId", &IapRevenue::orderId)
      .Field("_funnelId", &IapRevenue::funnelId)
      .Field("_productId", &IapRevenue::productId)
      .Field("_source", &IapRevenue::source)
      .Field("_unitPrice", &IapRevenue::unitPrice)
      .Field("_quantity", &IapRevenue::quantity)
      .Field("_currency", &IapRevenue::currency)
      .Field("_s2sAdjustRevenue", &IapRevenue::s2sAdjustRevenue)
      .Field("_revenueMultiplierAdjustFirebase", &IapRevenue::revenueMultiplierAdjustFirebase)
      .Field("_revenue", &IapRevenue::revenue)
      .Field("_iapLtv", &IapRevenue::iapLtv);
}

void IapRevenueEvent::Describe(engine::TypeBuilder& type) {
  type.Class<IapRevenueEvent>("Zelkor.Analytics.IapRevenueEvent").Base<UserEvent>().Base<IapRevenue>();
}

// The UserEvent base is built first, so the price is read before the purchase is moved into the
// second base. Two pieces at 0.99 give an event value of 1.98.
IapRevenueEvent::IapRevenueEvent(IapRevenue purchase, const AnalyticsContext& context)
    : UserEvent("succeed purchase", static_cast<float>(purchase.Price()), context), IapRevenue(std::move(purchase)) {}

std::string IapRevenueEvent::ToString() const {
  return TextWith("IapRevenueEvent", Format("revenue \"{0}\", currency \"{1}\"", Price(), currency));
}

void AdRevenue::Describe(engine::TypeBuilder& type) {
  type.Class<AdRevenue>("Zelkor.Analytics.AdRevenue")
      .Field("_mediationName", &AdRevenue::mediationName)
      .Field("_revenue", &AdRevenue::revenue)
      .Field("_currency", &AdRevenue::currency)
      .Field("_networkName", &AdRevenue::networkName)
      .Field("_adUnitIdentifier", &AdRevenue::adUnitIdentifier)
      .Field("_placement", &AdRevenue::placement);
}

void AdRevenueEvent::Describe(engine::TypeBuilder& type) {
  type.Class<AdRevenueEvent>("Zelkor.Analytics.AdRevenueEvent").Base<UserEvent>().Base<AdRevenue>();
}

// The amount is narrowed to float for the event value; the AdRevenue part keeps it as a double.
AdRevenueEvent::AdRevenueEvent(std::string eventName, AdRevenue ad, const AnalyticsContext& context)
    : UserEvent(std::move(eventName), static_cast<float>(ad.revenue), context), AdRevenue(std::move(ad)) {}

std::string AdRevenueEvent::ToString() const {
  return TextWith("AdRevenueEvent", Format("revenue \"{0}\", currency \"{1}\"", revenue, currency));
}

// --- conversions and properties ---

void ConversionEvent::Describe(engine::TypeBuilder& type) {
  type.Class<ConversionEvent>("Zelkor.Analytics.ConversionEvent")
      .Base<UserEvent>()
      .Field("_adjustEventToken", &ConversionEvent::_adjustEventToken)
      .Field("_eventName", &ConversionEvent::_eventName);
}

// Every conversion has the same key and the value 1. The name given here is kept apart from Key()
// and is not added to the parameters.
ConversionEvent::ConversionEvent(std::string adjustEventToken, std::string eventName, const AnalyticsContext& context)
    : UserEvent("sent_conversion_event", 1, context),
      _adjustEventToken(std::move(adjustEventToken)),
      _eventName(std::move(eventName)) {}

std::string ConversionEvent::ToString() const {
  return TextWith("ConversionEvent", Format("adjustEventToken \"{0}\"", _adjustEventToken));
}

void UserProperties::Describe(engine::TypeBuilder& type) {
  type.Class<UserProperties>("Zelkor.Analytics.UserProperties").Base<AnalyticsObject>();
}

std::string UserProperties::ToString() const {
  return "UserProperties with values : \"" + GetParametersString() + "\".";
}

}  // namespace vantor
