#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <typeindex>
#include <vector>

#include "engine/base/Shared.h"
#include "engine/types/Enum.h"

// The table of types: what this program knows about its own classes at run time. Each class that data names describes
// itself once, beside its code:
//
//   class Lamp : public Component {                       void Lamp::Describe(TypeBuilder& type) {
//    public:                                                 type.Class<Lamp>("Game.Lamp").Base<Component>()
//     static void Describe(TypeBuilder& type);                   .Field("brightness", &Lamp::brightness)
//     float brightness = 1;                                      .Operation("Toggle", &Lamp::Toggle);
//   };                                                     }   // includes engine/types/Describe.h
//
// and is listed where its room registers its types.
namespace engine {

class EnumInfo;
class JsonValue;
class JsonWriter;
template <class T>
class ClassBuilder;
class TypeBuilder;
class TypeInfo;

// Where records are read from data: finds what references name, and hears of mistakes.
class ReadContext {
 public:
  virtual ~ReadContext() = default;
  // The object that a reference names; none when there is none, after a word to Problem.
  virtual Ptr<Shared> Resolve(const JsonValue& reference, const TypeInfo& wanted) { return {}; }
  virtual void Problem(const JsonValue& at, const std::string& message) {}
  // Whether a member that no field has is a mistake.
  virtual bool IsStrict() const { return false; }
};

// Where object trees are copied: what stands for the object in the copy. By default itself.
class CopyContext {
 public:
  virtual ~CopyContext() = default;
  virtual Shared* Counterpart(Shared* object) const { return object; }
};

// How values of one C++ type are read, written and copied. There is one for each type, see TypeOf.
class ValueType {
 public:
  virtual ~ValueType() = default;
  virtual std::string Name() const = 0;

  // Reads over the present value. A value of a wrong kind leaves it as it was, is reported and answers false.
  virtual bool Read(void* value, const JsonValue& from, ReadContext& context) const = 0;
  virtual void Write(const void* value, JsonWriter& to) const = 0;
  virtual void Copy(void* to, const void* from, const CopyContext& context) const = 0;
  // Text for people and command lines: plain for plain values, JSON for the others.
  virtual std::string ToText(const void* value) const;
  virtual bool FromText(void* value, std::string_view text) const;

  virtual std::shared_ptr<void> New() const = 0;

  // What it is made of, where that applies.
  virtual const EnumInfo* Enum() const { return nullptr; }
  virtual const TypeInfo* Record() const { return nullptr; }     // a nested record
  virtual const TypeInfo* Reference() const { return nullptr; }  // a reference to an object of this class
  virtual const ValueType* Element() const { return nullptr; }   // of a list or an optional value
};

// The ValueType of T. Rooms add kinds by specialising ValueTypeFor, see ValueTypes.h.
template <class T>
struct ValueTypeFor;
template <class T>
const ValueType& TypeOf() {
  static const ValueTypeFor<T> type;
  return type;
}

// A value of any described type.
class Value {
 public:
  Value() = default;
  Value(const ValueType& type, std::shared_ptr<void> data) : _type(&type), _data(std::move(data)) {}
  template <class T>
  static Value Of(T value) {
    return {TypeOf<T>(), std::make_shared<T>(std::move(value))};
  }
  // None when the text doesn't stand for such a value.
  static Value Parse(const ValueType& type, std::string_view text);

  bool IsEmpty() const noexcept { return _type == nullptr; }
  const ValueType* Type() const noexcept { return _type; }
  template <class T>
  const T* As() const {
    return _type == &TypeOf<T>() ? static_cast<const T*>(_data.get()) : nullptr;
  }
  void* Data() const noexcept { return _data.get(); }
  std::string ToText() const;

 private:
  const ValueType* _type = nullptr;
  std::shared_ptr<void> _data;
};

// Named remarks on a class or a member, for whoever looks for them.
class Options {
 public:
  void Set(std::string name, Value value);
  const Value* Find(std::string_view name) const;
  bool Has(std::string_view name) const { return Find(name) != nullptr; }
  template <class T>
  T Get(std::string_view name, T other) const {
    const Value* value = Find(name);
    const T* found = value != nullptr ? value->As<T>() : nullptr;
    return found != nullptr ? *found : other;
  }

 private:
  std::vector<std::pair<std::string, Value>> _options;
};

struct FieldInfo {
  std::string name;
  std::string oldName;  // read when the new one is missing
  const ValueType* type = nullptr;
  std::ptrdiff_t offset = 0;
  void* address = nullptr;  // of a static field
  Options options;

  bool IsStatic() const noexcept { return address != nullptr; }
  void* In(void* object) const noexcept { return address != nullptr ? address : static_cast<char*>(object) + offset; }
  const void* In(const void* object) const noexcept { return In(const_cast<void*>(object)); }
};

struct PropertyInfo {
  std::string name;
  const ValueType* type = nullptr;
  bool isStatic = false;
  std::function<Value(void* object)> get;
  std::function<void(void* object, const Value& value)> set;  // none when it can only be read
  Options options;
};

struct ParameterInfo {
  std::string name;
  const ValueType* type = nullptr;
};

struct OperationInfo {
  std::string name;
  std::vector<ParameterInfo> parameters;
  const ValueType* result = nullptr;  // none for nothing
  bool isStatic = false;
  // Throws ArgumentError when the number or a type of the arguments is wrong.
  Value Invoke(void* object, std::span<const Value> arguments) const;
  std::function<Value(void* object, std::span<const Value> arguments)> call;
  Options options;
};

class TypeInfo {
 public:
  struct Seed {
    std::string name;
    const std::type_info* id;
    bool isAbstract;
    void (*describe)(TypeBuilder&);
    Ptr<Shared> (*create)();  // none for plain records and where a constructor without arguments is missing
    std::shared_ptr<void> (*createRecord)();
    void* (*fromShared)(Shared*);
    uint32_t hooks;
  };
  explicit TypeInfo(const Seed& seed);
  TypeInfo(const TypeInfo&) = delete;
  TypeInfo& operator=(const TypeInfo&) = delete;

  // The name that stored data and texts use, such as "Game.Lamp", and its last word.
  const std::string& FullName() const noexcept { return _fullName; }
  std::string_view ShortName() const noexcept;
  std::type_index Id() const noexcept { return _id; }

  bool IsAbstract() const noexcept { return _isAbstract; }
  bool CanCreate() const noexcept { return _create != nullptr; }
  // A new instance of a class that derives from Shared. Throws what the constructor throws.
  Ptr<Shared> Create() const;
  std::shared_ptr<void> CreateRecord() const;

  const std::vector<const TypeInfo*>& Bases() const noexcept { return _bases; }
  bool Is(const TypeInfo& base) const noexcept;  // the same, a base or an interface of it
  // The object as this class; none when it isn't one.
  void* From(Shared* object) const { return _fromShared != nullptr ? _fromShared(object) : nullptr; }
  // A pointer to an object of this class as one to a base.
  void* Upcast(void* object, const TypeInfo& base) const noexcept;

  // Own members in declared order. Fields of bases come from the bases.
  const std::vector<FieldInfo>& Fields() const noexcept { return _fields; }
  const std::vector<PropertyInfo>& Properties() const noexcept { return _properties; }
  const std::vector<OperationInfo>& Operations() const noexcept { return _operations; }
  // Calls the function with each field, those of bases first, and the object, if any, as the class that has the field.
  void ForEachField(void* object, const std::function<void(const FieldInfo&, void* owner)>& function) const;
  // Finds a member of the class or a base; `object` becomes the object as the class that has it.
  const FieldInfo* FindField(std::string_view name, void*& object) const;
  const PropertyInfo* FindProperty(std::string_view name, void*& object) const;
  const OperationInfo* FindOperation(std::string_view name, void*& object) const;
  const Options& ClassOptions() const noexcept { return _options; }

  // For components: which hooks the class has, when it runs among others, what comes with it.
  uint32_t Hooks() const noexcept { return _hooks; }
  int Order() const noexcept { return _order; }
  bool IsSingle() const noexcept { return _single; }
  std::vector<const TypeInfo*> Companions() const;

  void BeforeWrite(void* object) const;
  void AfterRead(void* object) const;

 private:
  friend class TypeBuilder;
  template <class T>
  friend class ClassBuilder;
  template <class Member>
  const Member* FindMember(std::vector<Member> TypeInfo::* list, std::string_view name, void*& object) const;

  std::string _fullName;
  std::type_index _id;
  bool _isAbstract;
  Ptr<Shared> (*_create)();
  std::shared_ptr<void> (*_createRecord)();
  void* (*_fromShared)(Shared*);
  uint32_t _hooks;
  int _order = 0;
  bool _single = false;
  std::vector<const TypeInfo*> _bases;
  std::vector<std::ptrdiff_t> _baseOffsets;
  std::vector<const TypeInfo& (*)()> _companions;
  std::vector<FieldInfo> _fields;
  std::vector<PropertyInfo> _properties;
  std::vector<OperationInfo> _operations;
  std::vector<std::function<void(void*)>> _beforeWrite, _afterRead;
  Options _options;
};

// The description of T, made at first use. A class without one has its C++ name and no members.
template <class T>
const TypeInfo& TypeInfoOf() {
  static const TypeInfo info([] {
    TypeInfo::Seed seed{TypeNameOf<T>(), &typeid(T), std::is_abstract_v<T>, nullptr, nullptr, nullptr, nullptr, 0};
    if constexpr (requires(TypeBuilder& builder) { T::Describe(builder); }) seed.describe = &T::Describe;
    if constexpr (std::is_base_of_v<Shared, T>) {
      if constexpr (std::is_default_constructible_v<T>) seed.create = [] { return Ptr<Shared>(New<T>()); };
    } else if constexpr (std::is_default_constructible_v<T>) {
      seed.createRecord = []() -> std::shared_ptr<void> { return std::make_shared<T>(); };
    }
    if constexpr (std::is_polymorphic_v<T>) {
      seed.fromShared = [](Shared* object) -> void* { return dynamic_cast<T*>(object); };
    }
    if constexpr (requires { T::template HooksOf<T>(); }) seed.hooks = T::template HooksOf<T>();
    return seed;
  }());
  return info;
}

// The types that data can name, in the order in which the rooms listed them. One for each application.
class TypeRegistry {
 public:
  static TypeRegistry& Current();

  template <class... T>
  void Add() {
    (Add(TypeInfoOf<T>()), ...);
  }
  void Add(const TypeInfo& type);
  // By full name.
  const TypeInfo* Find(std::string_view fullName) const;
  const TypeInfo* Find(std::type_index id) const;
  // The class of an object: the registered one, or the nearest that describes it.
  const TypeInfo* TypeOfObject(const Shared& object) const;
  const std::vector<const TypeInfo*>& All() const noexcept { return _types; }

 private:
  std::vector<const TypeInfo*> _types;
  std::vector<std::pair<std::string_view, const TypeInfo*>> _byName;  // sorted
  std::vector<std::pair<std::type_index, const TypeInfo*>> _byId;     // sorted
};

}  // namespace engine
