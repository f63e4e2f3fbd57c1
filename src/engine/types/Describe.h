#pragma once

#include <array>
#include <cstring>

#include "engine/base/Task.h"
#include "engine/types/Records.h"
#include "engine/types/Type.h"
#include "engine/types/ValueTypes.h"

// The words in which classes describe themselves. Included by the sources that have a Describe function, not by
// headers.
namespace engine {

template <class T>
class ClassBuilder;

class TypeBuilder {
 public:
  explicit TypeBuilder(TypeInfo& info) : _info(info) {}

  // First of all: which class this is, and the name that data uses when it isn't the C++ one.
  template <class T>
  ClassBuilder<T> Class(std::string fullName = {}) {
    Begin(typeid(T), std::move(fullName));
    return ClassBuilder<T>(*this);
  }

 private:
  template <class T>
  friend class ClassBuilder;
  void Begin(const std::type_info& id, std::string fullName);
  void AddBase(const TypeInfo& base, std::ptrdiff_t offset);
  Options& AddField(std::string name, const ValueType& type, std::ptrdiff_t offset, void* address);
  OperationInfo& AddOperation(std::string name, std::vector<std::string> parameters);

  TypeInfo& _info;
};

template <class R>
constexpr bool kIsTask = std::is_base_of_v<TaskBase, R>;

// One sentence about a class. Option and the like speak of the member named last, or of the class before any member.
template <class T>
class ClassBuilder {
 public:
  explicit ClassBuilder(TypeBuilder& builder) : _builder(builder), _info(builder._info), _options(&_info._options) {}

  // A base class or an interface. Fields of bases are read and written before the own ones.
  template <class B>
  ClassBuilder& Base() {
    auto* object = reinterpret_cast<T*>(uintptr_t{1} << 20);  // only to see by how much the cast moves it
    _builder.AddBase(TypeInfoOf<B>(),
                     reinterpret_cast<char*>(static_cast<B*>(object)) - reinterpret_cast<char*>(object));
    return *this;
  }

  // --- fields, properties ---

  template <class M, class C>
  ClassBuilder& Field(std::string name, M C::* member) {
    M T::* own = member;
    std::ptrdiff_t offset;
    static_assert(sizeof own == sizeof offset);
    std::memcpy(&offset, &own, sizeof offset);
    _options = &_builder.AddField(std::move(name), TypeOf<M>(), offset, nullptr);
    return *this;
  }
  template <class M>
  ClassBuilder& Static(std::string name, M* variable) {
    _options = &_builder.AddField(std::move(name), TypeOf<M>(), 0, variable);
    return *this;
  }
  // The name that the field had in older data.
  ClassBuilder& OldName(std::string name) {
    _info._fields.back().oldName = std::move(name);
    return *this;
  }

  template <class Get>
  ClassBuilder& Property(std::string name, Get get) {
    using M = std::remove_cvref_t<std::invoke_result_t<Get, T&>>;
    PropertyInfo& property = _info._properties.emplace_back();
    property.name = std::move(name);
    property.type = &TypeOf<M>();
    property.get = [get](void* object) { return Value::Of<M>(std::invoke(get, *static_cast<T*>(object))); };
    _options = &property.options;
    return *this;
  }
  template <class Get, class Set>
  ClassBuilder& Property(std::string name, Get get, Set set) {
    using M = std::remove_cvref_t<std::invoke_result_t<Get, T&>>;
    Property(std::move(name), get);
    _info._properties.back().set = [set](void* object, const Value& value) {
      if (const M* typed = value.As<M>()) std::invoke(set, *static_cast<T*>(object), *typed);
    };
    return *this;
  }

  // --- operations ---

  template <class R, class C, class... A>
  ClassBuilder& Operation(std::string name, R (C::*method)(A...), std::vector<std::string> parameters = {}) {
    return Add<R, A...>(std::move(name), std::move(parameters), false, [method](void* object, A... arguments) -> R {
      return (static_cast<T*>(object)->*method)(std::forward<A>(arguments)...);
    });
  }
  template <class R, class C, class... A>
  ClassBuilder& Operation(std::string name, R (C::*method)(A...) const, std::vector<std::string> parameters = {}) {
    return Add<R, A...>(std::move(name), std::move(parameters), false, [method](void* object, A... arguments) -> R {
      return (static_cast<const T*>(object)->*method)(std::forward<A>(arguments)...);
    });
  }
  template <class R, class... A>
  ClassBuilder& Operation(std::string name, R (*function)(A...), std::vector<std::string> parameters = {}) {
    return Add<R, A...>(std::move(name), std::move(parameters), true,
                        [function](void*, A... arguments) -> R { return function(std::forward<A>(arguments)...); });
  }

  // --- remarks ---

  template <class V = bool>
  ClassBuilder& Option(std::string name, V value = true) {
    if constexpr (std::is_convertible_v<V, const char*>) {
      _options->Set(std::move(name), Value::Of<std::string>(value));
    } else {
      _options->Set(std::move(name), Value::Of<V>(std::move(value)));
    }
    return *this;
  }
  // Called before the object is written, and after it was read.
  ClassBuilder& BeforeWrite(void (T::*hook)()) {
    _info._beforeWrite.push_back([hook](void* object) { (static_cast<T*>(object)->*hook)(); });
    return *this;
  }
  ClassBuilder& AfterRead(void (T::*hook)()) {
    _info._afterRead.push_back([hook](void* object) { (static_cast<T*>(object)->*hook)(); });
    return *this;
  }

  // --- components ---

  // Hooks run by this number, the lowest first; 0 unless told.
  ClassBuilder& Order(int order) {
    _info._order = order;
    return *this;
  }
  // An object has at most one of them.
  ClassBuilder& Single() {
    _info._single = true;
    return *this;
  }
  // Added to the same object beforehand when it is missing.
  template <class C>
  ClassBuilder& Requires() {
    _info._companions.push_back(&TypeInfoOf<C>);
    return *this;
  }

 private:
  template <class R, class... A, class F>
  ClassBuilder& Add(std::string name, std::vector<std::string> parameters, bool isStatic, F function) {
    OperationInfo& operation = _builder.AddOperation(std::move(name), std::move(parameters));
    operation.isStatic = isStatic;
    operation.parameters.resize(sizeof...(A));
    size_t next = 0;
    ((operation.parameters[next++].type = &TypeOf<std::remove_cvref_t<A>>()), ...);
    if constexpr (!std::is_void_v<R> && !kIsTask<R>) operation.result = &TypeOf<std::remove_cvref_t<R>>();
    operation.call = [function](void* object, std::span<const Value> arguments) {
      return Call<R, A...>(function, object, arguments, std::index_sequence_for<A...>());
    };
    _options = &operation.options;
    return *this;
  }
  template <class R, class... A, class F, size_t... I>
  static Value Call(const F& function, void* object, std::span<const Value> arguments, std::index_sequence<I...>) {
    if constexpr (std::is_void_v<R>) {
      function(object, *arguments[I].template As<std::remove_cvref_t<A>>()...);
      return {};
    } else if constexpr (kIsTask<R>) {
      function(object, *arguments[I].template As<std::remove_cvref_t<A>>()...).Forget();
      return {};
    } else {
      return Value::Of<std::remove_cvref_t<R>>(
          function(object, *arguments[I].template As<std::remove_cvref_t<A>>()...));
    }
  }

  TypeBuilder& _builder;
  TypeInfo& _info;
  Options* _options;
};

template <class T>
void ValueRecord<T>::Describe(TypeBuilder& type) {
  type.Class<ValueRecord>().Field("value", &ValueRecord::value);
}

}  // namespace engine
