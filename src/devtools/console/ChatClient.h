#pragma once

#include <utility>
#include <vector>

#include "engine/base/Error.h"
#include "engine/base/Task.h"
#include "framework/startup/ScriptableObjectSingleton.h"

namespace vantor {

// How developers reach the chat of their team. Nothing of it ships with the game: who shares logs puts an asset with
// the name of this class at the top of the content.
class LogSharingSettings : public ScriptableObjectSingleton<LogSharingSettings> {
 public:
  static void Describe(engine::TypeBuilder& type);
  std::string apiAddress;  // of the chat service, without "/api"
  std::string botToken;    // is never logged
};

// A member or a channel.
struct ChatName {
  static void Describe(engine::TypeBuilder& type);
  std::string name, id;
};

struct ChatAnswer {
  static void Describe(engine::TypeBuilder& type);
  bool ok = false;
  std::string error;  // the service's code for it
  std::string ts;     // the id of a message, under which others can answer; so can this one
  std::vector<ChatName> members, channels;
};

// Why the chat service didn't do what it was asked for.
class ChatError : public engine::Error {
 public:
  explicit ChatError(const std::string& reason, std::string code = {}) : Error(reason), _code(std::move(code)) {}
  const std::string& Code() const { return _code; }  // the service's own, if it told one

 private:
  std::string _code;
};
// It said nothing at all.
class ChatSilence : public ChatError {
 public:
  explicit ChatSilence(const std::string& reason = "No response from request") : ChatError(reason) {}
};

struct ChatClient {
  using Fields = std::vector<std::pair<std::string, std::string>>;
  // Throws ChatError for everything but the service's consent.
  static engine::Task<ChatAnswer> Ask(std::string method, Fields fields);
};

}  // namespace vantor
