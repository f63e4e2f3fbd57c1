#pragma once

#include <memory>
#include <optional>
#include <string>

struct DBusConnection;
struct DBusMessage;

namespace vantor {

// The desktop's notifications, org.freedesktop.Notifications on the user's message bus. Nobody waits here: Read gives
// what has come from there.
class SessionBus {
 public:
  SessionBus();              // throws NotSupportedError when there is no bus
  bool IsConnected() const;  // until the bus goes

  struct Notification {
    std::string sender, title, text;
    std::string icon;  // its name, or nothing
    bool isUrgent = false;
  };
  // Answers the number of this question.
  uint32_t Notify(const Notification& notification);
  void CloseNotification(uint32_t id);

  struct Answer {
    enum { Shown, Failed, Touched } kind;
    uint32_t question = 0;  // not when one is touched
    uint32_t id = 0;        // the desktop's; not of a failure
    std::string error;
  };
  std::optional<Answer> Read();

 private:
  struct Free {
    void operator()(DBusConnection* connection) const;
    void operator()(DBusMessage* message) const;
  };
  using Message = std::unique_ptr<DBusMessage, Free>;
  static Message NewCall(const char* method);
  static std::optional<Answer> Understand(DBusMessage& message);

  std::unique_ptr<DBusConnection, Free> _connection;
};

}  // namespace vantor
