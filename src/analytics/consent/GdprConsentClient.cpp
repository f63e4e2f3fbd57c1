/*
 * Sends the player's consent to the address given in GdprConfig. SendData takes the request body
 * that the base class prepares, moves its arguments into it, adds the device's time and waits for
 * the response. It ends with true or with an exception, so a caller never gets false.
 */
#include "analytics/consent/GdprConsentClient.h"

#include "analytics/consent/GdprConfig.h"
#include "engine/base/App.h"
#include "engine/base/Clock.h"
#include "engine/base/Format.h"
#include "engine/types/Describe.h"

namespace vantor {

namespace {

// Has no fields: SendRequest takes a type for the reply, but SendData decides by the status alone.
struct GdprConsent {
  static void Describe(engine::TypeBuilder& type) { type.Class<GdprConsent>(); }
};

// The device's time with its difference from UTC: 2026-05-01T08:30:00.0000000+02:00.
std::string AnswerDate() {
  const engine::Clock& clock = engine::App::Current().Clock();
  // Asked for the present moment, since daylight saving time changes the offset.
  const auto offset = std::chrono::duration_cast<std::chrono::minutes>(clock.UtcOffset(clock.UtcNow())).count();
  const engine::LocalTime now = clock.LocalNow();
  const auto day = std::chrono::floor<std::chrono::days>(now);
  const std::chrono::year_month_day date(day);
  const std::chrono::hh_mm_ss time(now - day);
  // The sign is written apart from the digits. An offset of -210 minutes gives '-', 210 / 60 = 3
  // and 210 % 60 = 30, so "-03:30"; without abs both numbers would carry a minus of their own.
  return fmt::format("{:04}-{:02}-{:02}T{:02}:{:02}:{:02}.{:07}{}{:02}:{:02}", static_cast<int>(date.year()),
                     static_cast<unsigned>(date.month()), static_cast<unsigned>(date.day()), time.hours().count(),
                     time.minutes().count(), time.seconds().count(), time.subseconds().count(), offset < 0 ? '-' : '+',
                     std::abs(offset) / 60, std::abs(offset) % 60);
}

}  // namespace

std::string GdprConsentClient::BaseUrl() const { return GdprConfig::Instance()->consentApiUrl; }

engine::Task<bool> GdprConsentClient::SendData(std::string consentMap, std::string gdprProviderName,
                                               std::string noticeId, std::string noticeVersion, std::string language,
                                               std::string tcfString) {
  RequestEntries body = GetRequestBody();
  body.Add("user_consent", std::move(consentMap));
  body.Add("gdpr_provider", std::move(gdprProviderName));
  body.Add("notice_version", std::move(noticeVersion));
  body.Add("notice_id", std::move(noticeId));
  body.Add("answer_date", AnswerDate());
  body.Add("language", std::move(language));
  // Without a TCF string the entry is left out, not sent empty.
  if (!tcfString.empty()) body.Add("tcf_string", std::move(tcfString));
  const auto response = co_await SendRequest<GdprConsent>(AuthType::PLAYER, "consent/set", std::move(body));
  if (response.Status() == ResponseStatus::SUCCESS) co_return true;
  throw engine::InvalidOperationError(engine::Format("Failed to get data, response: {0}", response.ToString()));
}

}  // namespace vantor
