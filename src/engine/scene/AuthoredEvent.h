#pragma once

#include <array>
#include <span>

#include "engine/base/Event.h"
#include "engine/types/Object.h"
#include "engine/types/ValueTypes.h"

namespace engine {

// The operation of that name, and in `owner` the object as the class that has it; none when there is none. A scene
// object's components are asked after it, and `target` becomes the one that answers.
const OperationInfo* FindOperation(Ref<Object>& target, std::string_view name, void*& owner);

// Operations that authored data calls when something happens, by the names under which their classes describe them.
class AuthoredCalls {
 public:
  struct Call {
    Ref<Object> target;
    std::string operation;
    Value argument;  // without one, the operation gets as much of what the event tells as it takes
  };

  // Whether data named something to call. Listeners that code added don't count.
  bool HasAuthored() const noexcept { return !_calls.empty(); }
  const std::vector<Call>& Authored() const noexcept { return _calls; }

 protected:
  void RunAuthored(std::span<const Value> told) const;

 private:
  friend class AuthoredCallsType;
  std::vector<Call> _calls;
};

// An event that authored data can listen to. In data it is a list of calls, or one call:
//
//   "onClick": [{"target": "#popup", "operation": "Close"},
//               {"target": "#pages:Game.Pages", "operation": "Open", "argument": "help"}]
//
// A target is an object or a component; of an object, its components are asked too. The authored calls come before the
// listeners that code added. Those belong to this event alone: a copy has only what was authored.
template <class... Args>
class AuthoredEvent : public Event<void(Args...)>, public AuthoredCalls {
 public:
  AuthoredEvent() = default;
  AuthoredEvent(const AuthoredEvent& other) : Event<void(Args...)>(), AuthoredCalls(other) {}
  AuthoredEvent(AuthoredEvent&& other) noexcept = default;
  AuthoredEvent& operator=(const AuthoredEvent& other) {
    AuthoredCalls::operator=(other);
    return *this;
  }

  void Raise(Args... args) const {
    if (HasAuthored()) RunAuthored(std::array<Value, sizeof...(Args)>{Value::Of<std::remove_cvref_t<Args>>(args)...});
    Event<void(Args...)>::Raise(args...);
  }
};

class AuthoredCallsType : public ValueType {
 public:
  std::string Name() const override { return "list of calls"; }
  bool Read(void* value, const JsonValue& from, ReadContext& context) const override;
  void Write(const void* value, JsonWriter& to) const override;
  void Copy(void* to, const void* from, const CopyContext& context) const override;

  virtual AuthoredCalls& In(void* event) const = 0;
};
template <class... Args>
struct ValueTypeFor<AuthoredEvent<Args...>> : AuthoredCallsType {
  AuthoredCalls& In(void* event) const override { return *static_cast<AuthoredEvent<Args...>*>(event); }
  std::shared_ptr<void> New() const override { return std::make_shared<AuthoredEvent<Args...>>(); }
};

}  // namespace engine
