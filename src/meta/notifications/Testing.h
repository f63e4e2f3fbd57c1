/*
 * Plays the platform's part in tests: public fields decide how it answers, and what is sent is
 * kept in a list. Nothing fires by itself. Look compares the fire times with the app's clock
 * whenever a test takes what was shown or everything is cancelled. Ids are positions in the list
 * counted from 1, so they start again after a cancel.
 */
#pragma once

#include <fmt/format.h>

#include "engine/base/App.h"
#include "engine/base/Waits.h"
#include "meta/notifications/IPlatformNotifications.h"

namespace vantor {

// A phone whose player answers as the test wants.
class ScriptedNotifications : public IPlatformNotifications {
 public:
  int SdkVersion() const override { return sdkVersion; }
  bool HasPermission() const override { return isAllowed; }
  engine::Task<PermissionAnswer> RequestPermission() override {
    ++questions;
    if (!answer) throw engine::NotSupportedError("no dialog");
    if (secondsToAnswer > 0) co_await engine::Delay(secondsToAnswer);
    // The permission changes only after the wait, and any other answer than Granted takes it away.
    isAllowed = answer == PermissionAnswer::Granted;
    co_return *answer;
  }
  void RegisterChannel(const AndroidNotifChannel&) override {}
  int SendNotification(PlatformNotification notification) override {
    sent.push_back(std::move(notification));
    return static_cast<int>(sent.size());
  }
  void CancelAllNotifications() override {
    // What came due before the cancel was still shown, so it is noted before the list is emptied.
    Look();
    sent.clear();
  }

  // What came since the last call, by the device's local time: "25th 04:00 midDay; "
  std::string TakeShown() {
    Look();
    return std::exchange(_shown, {});
  }
  // The player touches one that came, or a message that a server pushed.
  void Touch(size_t id) {
    // An id of 0 or one past the end makes at throw.
    const PlatformNotification& touched = sent.at(id - 1);
    Open({.Identifier = std::to_string(id), .FireTime = touched.fireTime, .CallbackData = touched.intentData});
  }
  void TouchMessage(std::string extras) { OpenWithExtras(std::move(extras)); }

  int sdkVersion = 33;
  bool isAllowed = false;
  std::optional<PermissionAnswer> answer = PermissionAnswer::Granted;  // none: the question fails
  double secondsToAnswer = 0;
  int questions = 0;
  std::vector<PlatformNotification> sent;  // since the last cancel

 private:
  void Look() {
    const engine::Clock& clock = engine::App::Current().Clock();
    for (const PlatformNotification& notification : sent) {
      const engine::UtcTime time = notification.fireTime;
      // Each look covers the time after the last one up to now, so nothing is noted twice. What
      // came due while notifications weren't allowed is lost, because the last look moves on
      // regardless.
      if (!isAllowed || time <= _lastLook || time > clock.UtcNow()) continue;
      const engine::UtcTime local = time + clock.UtcOffset(time);
      const auto day = std::chrono::floor<std::chrono::days>(local);
      const std::chrono::hh_mm_ss hour(std::chrono::floor<std::chrono::minutes>(local - day));
      _shown += fmt::format("{}th {:02}:{:02} {}; ", static_cast<unsigned>(std::chrono::year_month_day(day).day()),
                            hour.hours().count(), hour.minutes().count(), notification.intentData);
    }
    _lastLook = clock.UtcNow();
  }

  engine::UtcTime _lastLook = engine::UtcTime::min();
  std::string _shown;
};

}  // namespace vantor
