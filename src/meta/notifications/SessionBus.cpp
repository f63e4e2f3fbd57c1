/*
 * Talks to the desktop's notification service over a D-Bus connection of its own, without waiting
 * for replies. Notify returns the serial of its call, and the reply that Read gives later carries
 * the same number as its question, along with the id that the desktop chose. That id is what
 * CloseNotification takes and what a touch reports. Read also writes what is still queued for
 * sending, so it has to be called regularly.
 */
#include "meta/notifications/SessionBus.h"

#include <dbus/dbus.h>

#include "engine/base/Error.h"
#include "engine/base/Utf8.h"

namespace vantor {

namespace {

constexpr const char* kService = "org.freedesktop.Notifications";
constexpr const char* kPath = "/org/freedesktop/Notifications";
constexpr const char* kAction = "default";  // that of a touch on the notification itself

// An error that frees itself.
struct BusError : DBusError {
  BusError() { dbus_error_init(this); }
  // A copy would hold the same strings, and both destructors would free them.
  BusError(const BusError&) = delete;
  BusError& operator=(const BusError&) = delete;
  ~BusError() { dbus_error_free(this); }
};

// Texts may have marks such as <b>, so what looks like one is written in another way.
std::string WithoutMarks(const std::string& text) {
  std::string plain;
  for (const char c : text) {
    // The ampersand is replaced too, so that a text that already contains "&lt;" appears as typed.
    // "a<b & c" becomes "a&lt;b &amp; c".
    if (c == '&') {
      plain += "&amp;";
    } else if (c == '<') {
      plain += "&lt;";
    } else {
      plain += c;
    }
  }
  return plain;
}

// The library ends the program for a text that isn't UTF-8, and texts come from servers, too.
void Append(DBusMessageIter& to, const std::string& text) {
  std::string valid;
  // NextCharacter moves the position on, which is why the loop has no step of its own.
  for (size_t at = 0; at < text.size();) engine::AppendCharacter(valid, engine::NextCharacter(text, at));
  const char* characters = valid.c_str();
  // The library takes the address of the pointer and copies the characters, so the local string
  // may go afterwards.
  dbus_message_iter_append_basic(&to, DBUS_TYPE_STRING, &characters);
}

// Actions are a flat list of pairs, a key and then its label, so these two texts make one action.
void AppendActions(DBusMessageIter& to) {
  DBusMessageIter list;
  dbus_message_iter_open_container(&to, DBUS_TYPE_ARRAY, "s", &list);
  Append(list, kAction);
  Append(list, "");  // what a button would say
  dbus_message_iter_close_container(&to, &list);
}

// Hints are a dictionary from texts to variants, with the signature a{sv}. The containers must be
// closed from the inside out, and the urgency has to be a byte.
void AppendHints(DBusMessageIter& to, bool isUrgent) {
  DBusMessageIter list, entry, value;
  const unsigned char urgency = isUrgent ? 1 : 0;  // 2 would stay until it is touched
  dbus_message_iter_open_container(&to, DBUS_TYPE_ARRAY, "{sv}", &list);
  dbus_message_iter_open_container(&list, DBUS_TYPE_DICT_ENTRY, nullptr, &entry);
  Append(entry, "urgency");
  dbus_message_iter_open_container(&entry, DBUS_TYPE_VARIANT, "y", &value);
  dbus_message_iter_append_basic(&value, DBUS_TYPE_BYTE, &urgency);
  dbus_message_iter_close_container(&entry, &value);
  dbus_message_iter_close_container(&list, &entry);
  dbus_message_iter_close_container(&to, &list);
}

}  // namespace

// A private connection must be closed before its last reference is given up.
void SessionBus::Free::operator()(DBusConnection* connection) const {
  dbus_connection_close(connection);
  dbus_connection_unref(connection);
}
void SessionBus::Free::operator()(DBusMessage* message) const { dbus_message_unref(message); }

SessionBus::SessionBus() {
  BusError error;
  // A private connection can be closed here without cutting off other users of the shared one in
  // this process.
  _connection.reset(dbus_bus_get_private(DBUS_BUS_SESSION, &error));
  if (!_connection) throw engine::NotSupportedError(error.message);
  // By default the library ends the program when the bus goes. Without that, IsConnected can
  // report it.
  dbus_connection_set_exit_on_disconnect(_connection.get(), false);
  // Signals arrive only after such a rule is added. With no error to fill, the call doesn't wait
  // for the bus to confirm it.
  dbus_bus_add_match(_connection.get(),
                     "type='signal',sender='org.freedesktop.Notifications',interface='org.freedesktop.Notifications',"
                     "member='ActionInvoked'",
                     nullptr);
}

bool SessionBus::IsConnected() const { return dbus_connection_get_is_connected(_connection.get()); }

SessionBus::Message SessionBus::NewCall(const char* method) {
  // The service's name is also that of its interface, so it is passed twice.
  return Message(dbus_message_new_method_call(kService, kPath, kService, method));
}

uint32_t SessionBus::Notify(const Notification& notification) {
  const Message call = NewCall("Notify");
  // Zero replaces nothing, so each call makes a new notification.
  const uint32_t replaced = 0;
  const int32_t timeout = -1;  // as the desktop likes
  DBusMessageIter to;
  dbus_message_iter_init_append(call.get(), &to);
  // The order and types of the arguments from here on are fixed by the service: sender, replaced
  // id, icon, title, text, actions, hints, timeout.
  Append(to, notification.sender);
  dbus_message_iter_append_basic(&to, DBUS_TYPE_UINT32, &replaced);
  Append(to, notification.icon);
  Append(to, notification.title);
  Append(to, WithoutMarks(notification.text));
  AppendActions(to);
  AppendHints(to, notification.isUrgent);
  dbus_message_iter_append_basic(&to, DBUS_TYPE_INT32, &timeout);
  uint32_t question = 0;
  dbus_connection_send(_connection.get(), call.get(), &question);
  return question;
}

void SessionBus::CloseNotification(uint32_t id) {
  const Message call = NewCall("CloseNotification");
  dbus_message_append_args(call.get(), DBUS_TYPE_UINT32, &id, DBUS_TYPE_INVALID);
  // Otherwise an error about an id that is already gone would come out of Read as a failure.
  dbus_message_set_no_reply(call.get(), true);
  dbus_connection_send(_connection.get(), call.get(), nullptr);
}

// The timeout of 0 keeps this from blocking. Messages that mean nothing here are dropped, and the
// first that does is returned while later ones stay queued, so callers repeat this until it gives
// nothing.
std::optional<SessionBus::Answer> SessionBus::Read() {
  dbus_connection_read_write(_connection.get(), 0);
  while (const Message message{dbus_connection_pop_message(_connection.get())}) {
    if (auto answer = Understand(*message)) return answer;
  }
  return std::nullopt;
}

std::optional<SessionBus::Answer> SessionBus::Understand(DBusMessage& message) {
  Answer answer{.kind = Answer::Shown, .question = dbus_message_get_reply_serial(&message)};
  if (dbus_message_get_type(&message) == DBUS_MESSAGE_TYPE_ERROR) {
    BusError error;
    dbus_set_error_from_message(&error, &message);
    answer.kind = Answer::Failed;
    answer.error = error.message;
    return answer;
  }
  const char* action = nullptr;
  // The action isn't compared, since only one is offered. The match rule doesn't filter by id, so
  // the id needn't belong to a notification from here.
  if (dbus_message_is_signal(&message, kService, "ActionInvoked") &&
      dbus_message_get_args(&message, nullptr, DBUS_TYPE_UINT32, &answer.id, DBUS_TYPE_STRING, &action,
                            DBUS_TYPE_INVALID)) {
    answer.kind = Answer::Touched;
    return answer;
  }
  const bool isReply = dbus_message_get_type(&message) == DBUS_MESSAGE_TYPE_METHOD_RETURN;
  // Only a return that starts with a number is an answer to Notify, and the number is the id.
  if (isReply && dbus_message_get_args(&message, nullptr, DBUS_TYPE_UINT32, &answer.id, DBUS_TYPE_INVALID)) {
    return answer;
  }
  return std::nullopt;
}

}  // namespace vantor
