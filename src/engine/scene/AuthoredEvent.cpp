/*
 * Runs, reads, writes and copies lists of calls that are set up as data: a target, the name of an
 * operation and perhaps one argument. FindOperation serves both reading and running, so a name is
 * checked when it is loaded and looked up again at each run. Problems in the data go to the read
 * context, and exceptions from a call go to the log.
 */
#include "engine/scene/AuthoredEvent.h"

#include "engine/base/LogConsole.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Json.h"

namespace engine {

const OperationInfo* FindOperation(Ref<Object>& target, std::string_view name, void*& owner) {
  // The target itself comes first, then the components of a scene object in their order, and the
  // first match wins. On a match in a component, target is changed to that component, so that it
  // and owner belong together. When null is answered, owner means nothing.
  owner = target->Type().From(target.Get());
  if (const OperationInfo* found = target->Type().FindOperation(name, owner)) return found;
  const auto* object = dynamic_cast<const SceneObject*>(target.Get());
  if (object == nullptr) return nullptr;
  for (Component* component : object->Components()) {
    owner = component->Type().From(component);
    if (const OperationInfo* found = component->Type().FindOperation(name, owner)) {
      target = Ref<Object>(component);
      return found;
    }
  }
  return nullptr;
}

void AuthoredCalls::RunAuthored(std::span<const Value> told) const {
  const std::vector<Call> calls = _calls;  // what is called may end the owner of this list
  for (const Call& call : calls) {
    // A copy, because FindOperation may change it to a component.
    Ref<Object> target = call.target;
    if (!target) continue;
    try {
      void* owner = nullptr;
      const OperationInfo* operation = FindOperation(target, call.operation, owner);
      if (operation == nullptr) {
        throw ArgumentError(target->Type().FullName() + " has no operation " + call.operation + ".", "operation");
      }
      // Keeps the target alive until Invoke returns, even if the operation ends it.
      const Ptr<Object> pin = target.Lock();
      // An authored argument replaces everything told. What is left over is cut off: of three told
      // values, an operation with one parameter gets the first, and one without parameters gets
      // none.
      const std::span<const Value> arguments = call.argument.IsEmpty() ? told : std::span(&call.argument, 1);
      operation->Invoke(owner, arguments.first(std::min(arguments.size(), operation->parameters.size())));
    } catch (...) {
      // Caught for each call, so the rest still run. The pin is gone by now, so the target may be
      // too.
      LogException(std::current_exception(), target ? target->InstanceId() : 0);
    }
  }
}

bool AuthoredCallsType::Read(void* value, const JsonValue& from, ReadContext& context) const {
  // Checked before the list is cleared, so a wrong kind of value leaves the old calls as they
  // were.
  if (!from.IsArray() && !from.IsObject()) {
    context.Problem(from, "This is no " + Name() + ".");
    return false;
  }
  std::vector<AuthoredCalls::Call>& calls = In(value)._calls;
  calls.clear();
  // Each early return leaves out only this entry; the others are still read, and Read still
  // answers true.
  const auto read = [&](const JsonValue& entry) {
    AuthoredCalls::Call call;
    call.operation = entry["operation"].TextOr("");
    TypeOf<Ref<Object>>().Read(&call.target, entry["target"], context);
    if (!call.target) return;
    void* owner = nullptr;
    // May turn the target from a scene object into its component, which is then what is kept and
    // later written.
    const OperationInfo* operation = FindOperation(call.target, call.operation, owner);
    if (operation == nullptr) {
      return context.Problem(entry, call.target->Type().FullName() + " has no operation " + call.operation + ".");
    }
    if (const JsonValue argument = entry["argument"]; argument.Exists()) {
      if (operation->parameters.size() != 1) {
        return context.Problem(argument, call.operation + " doesn't take one argument.");
      }
      const ValueType& type = *operation->parameters[0].type;
      // Made in the parameter's own type first, since that type's Read fills existing data.
      call.argument = Value(type, type.New());
      if (!type.Read(call.argument.Data(), argument, context)) return;
    }
    calls.push_back(std::move(call));
  };
  // A single call may stand without an array around it; Write gives it one.
  if (from.IsObject()) {
    read(from);
  } else {
    for (const JsonValue entry : from) read(entry);
  }
  return true;
}

void AuthoredCallsType::Write(const void* value, JsonWriter& to) const {
  to.BeginArray();
  for (const AuthoredCalls::Call& call : In(const_cast<void*>(value))._calls) {
    to.BeginObject();
    to.Key("target");
    TypeOf<Ref<Object>>().Write(&call.target, to);
    to.Key("operation");
    to.Text(call.operation);
    if (!call.argument.IsEmpty()) {
      to.Key("argument");
      call.argument.Type()->Write(call.argument.Data(), to);
    }
    to.EndObject();
  }
  to.EndArray();
}

void AuthoredCallsType::Copy(void* to, const void* from, const CopyContext& context) const {
  // Works on a copy of the list and assigns it at the end, so the source stays unchanged.
  std::vector<AuthoredCalls::Call> calls = In(const_cast<void*>(from))._calls;
  for (AuthoredCalls::Call& call : calls) {
    const Ref<Object> target = call.target;
    TypeOf<Ref<Object>>().Copy(&call.target, &target, context);
    if (call.argument.IsEmpty()) continue;
    const ValueType& type = *call.argument.Type();
    // A new value is filled through the type's Copy, so that the context also reaches what is
    // inside the argument.
    const Value copy(type, type.New());
    type.Copy(copy.Data(), call.argument.Data(), context);
    call.argument = copy;
  }
  In(to)._calls = std::move(calls);
}

}  // namespace engine
