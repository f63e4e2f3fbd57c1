#pragma once

#include <concepts>
#include <map>
#include <optional>

#include "engine/base/Math.h"
#include "engine/types/Type.h"

// The kinds of values that fields can have. A room adds a kind by specialising ValueTypeFor, mostly on one of the bases
// here; the algorithms are compiled once in ValueTypes.cpp.
namespace engine {

// --- plain values ---

template <class T>
class PlainType : public ValueType {
 public:
  void Copy(void* to, const void* from, const CopyContext&) const override {
    *static_cast<T*>(to) = *static_cast<const T*>(from);
  }
  std::shared_ptr<void> New() const override { return std::make_shared<T>(); }
};

// Implemented for these types in ValueTypes.cpp.
template <class T>
concept PlainValue =
    std::same_as<T, bool> || std::integral<T> || std::floating_point<T> || std::same_as<T, std::string> ||
    std::same_as<T, Vector2> || std::same_as<T, Vector3> || std::same_as<T, Vector4> || std::same_as<T, Quaternion> ||
    std::same_as<T, Color> || std::same_as<T, Rect> || std::same_as<T, Matrix4>;

template <PlainValue T>
struct ValueTypeFor<T> : PlainType<T> {
  std::string Name() const override;
  bool Read(void* value, const JsonValue& from, ReadContext& context) const override;
  void Write(const void* value, JsonWriter& to) const override;
  std::string ToText(const void* value) const override;
  bool FromText(void* value, std::string_view text) const override;
};

class EnumType : public ValueType {
 public:
  EnumType(const EnumInfo& info, size_t size, bool isSigned) : _info(info), _size(size), _isSigned(isSigned) {}
  std::string Name() const override { return _info.Name(); }
  const EnumInfo* Enum() const override { return &_info; }
  // Written as numbers; read as numbers or names.
  bool Read(void* value, const JsonValue& from, ReadContext& context) const override;
  void Write(const void* value, JsonWriter& to) const override;
  void Copy(void* to, const void* from, const CopyContext&) const override;
  std::string ToText(const void* value) const override;
  bool FromText(void* value, std::string_view text) const override;

 private:
  int64_t Get(const void* value) const;
  bool Set(void* value, int64_t number) const;  // false when it doesn't fit
  const EnumInfo& _info;
  size_t _size;
  bool _isSigned;
};
template <DescribedEnum E>
struct ValueTypeFor<E> : EnumType {
  ValueTypeFor() : EnumType(EnumOf<E>(), sizeof(E), std::is_signed_v<std::underlying_type_t<E>>) {}
  std::shared_ptr<void> New() const override { return std::make_shared<E>(); }
};

// --- lists and optional values ---

class ListType : public ValueType {
 public:
  std::string Name() const override { return "list of " + Element()->Name(); }
  // Replaces the list. An element of a wrong kind gets its type's default.
  bool Read(void* value, const JsonValue& from, ReadContext& context) const override;
  void Write(const void* value, JsonWriter& to) const override;
  void Copy(void* to, const void* from, const CopyContext& context) const override;

  virtual size_t Size(const void* list) const = 0;
  virtual void Resize(void* list, size_t size) const = 0;
  virtual void* At(void* list, size_t index) const = 0;
};
template <class T>
struct ValueTypeFor<std::vector<T>> : ListType {
  static_assert(!std::same_as<T, bool>, "A list of truth values has no addressable elements; use uint8_t.");
  const ValueType* Element() const override { return &TypeOf<T>(); }
  size_t Size(const void* list) const override { return static_cast<const std::vector<T>*>(list)->size(); }
  void Resize(void* list, size_t size) const override { static_cast<std::vector<T>*>(list)->resize(size); }
  void* At(void* list, size_t index) const override { return &(*static_cast<std::vector<T>*>(list))[index]; }
  std::shared_ptr<void> New() const override { return std::make_shared<std::vector<T>>(); }
};

class OptionalType : public ValueType {
 public:
  std::string Name() const override { return "optional " + Element()->Name(); }
  // null makes it absent.
  bool Read(void* value, const JsonValue& from, ReadContext& context) const override;
  void Write(const void* value, JsonWriter& to) const override;
  void Copy(void* to, const void* from, const CopyContext& context) const override;

  virtual void* Present(void* optional) const = 0;  // none when absent
  virtual void* Make(void* optional) const = 0;     // with the default, when absent
  virtual void Clear(void* optional) const = 0;
};
template <class T>
struct ValueTypeFor<std::optional<T>> : OptionalType {
  using Optional = std::optional<T>;
  const ValueType* Element() const override { return &TypeOf<T>(); }
  void* Present(void* optional) const override {
    auto& value = *static_cast<Optional*>(optional);
    return value ? &*value : nullptr;
  }
  void* Make(void* optional) const override {
    auto& value = *static_cast<Optional*>(optional);
    if (!value) value.emplace();
    return &*value;
  }
  void Clear(void* optional) const override { static_cast<Optional*>(optional)->reset(); }
  std::shared_ptr<void> New() const override { return std::make_shared<Optional>(); }
};

// Maps are {"keys": [...], "values": [...]}.
template <class M>
struct MapType : ValueType {
  using Keys = std::vector<typename M::key_type>;
  using Values = std::vector<typename M::mapped_type>;
  std::string Name() const override {
    return "map of " + TypeOf<typename M::key_type>().Name() + " to " + TypeOf<typename M::mapped_type>().Name();
  }
  bool Read(void* value, const JsonValue& from, ReadContext& context) const override {
    Keys keys;
    Values values;
    if (!ReadPairs(TypeOf<Keys>(), &keys, TypeOf<Values>(), &values, from, context)) return false;
    auto& map = *static_cast<M*>(value);
    map.clear();
    for (size_t i = 0; i < std::min(keys.size(), values.size()); ++i) map[keys[i]] = std::move(values[i]);
    return true;
  }
  void Write(const void* value, JsonWriter& to) const override {
    Keys keys;
    Values values;
    for (const auto& [key, mapped] : *static_cast<const M*>(value)) {
      keys.push_back(key);
      values.push_back(mapped);
    }
    WritePairs(TypeOf<Keys>(), &keys, TypeOf<Values>(), &values, to);
  }
  void Copy(void* to, const void* from, const CopyContext& context) const override {
    auto& map = *static_cast<M*>(to);
    map.clear();
    for (const auto& [key, mapped] : *static_cast<const M*>(from)) {
      TypeOf<typename M::mapped_type>().Copy(&map[key], &mapped, context);
    }
  }
  std::shared_ptr<void> New() const override { return std::make_shared<M>(); }
};
bool ReadPairs(const ValueType& keys, void* keyList, const ValueType& values, void* valueList, const JsonValue& from,
               ReadContext& context);
void WritePairs(const ValueType& keys, const void* keyList, const ValueType& values, const void* valueList,
                JsonWriter& to);
template <class K, class V>
struct ValueTypeFor<std::map<K, V>> : MapType<std::map<K, V>> {};

// --- records ---

// Reads members into the fields of a described record or object, those that are there.
void ReadFields(const TypeInfo& type, void* object, const JsonValue& from, ReadContext& context);
void WriteFields(const TypeInfo& type, const void* object, JsonWriter& to);
void CopyFields(const TypeInfo& type, void* to, const void* from, const CopyContext& context);

template <class T>
concept DescribedClass = std::is_class_v<T> && requires(TypeBuilder& builder) { T::Describe(builder); };

// A record that is part of its owner.
class RecordType : public ValueType {
 public:
  std::string Name() const override { return Record()->FullName(); }
  bool Read(void* value, const JsonValue& from, ReadContext& context) const override;
  void Write(const void* value, JsonWriter& to) const override;
  void Copy(void* to, const void* from, const CopyContext& context) const override;
};
template <DescribedClass T>
struct ValueTypeFor<T> : RecordType {
  const TypeInfo* Record() const override { return &TypeInfoOf<T>(); }
  std::shared_ptr<void> New() const override { return std::make_shared<T>(); }
};

// Objects with an identity of their own, which fields refer to and don't contain: see Object.h.
class Object;

// A plain object that its owner holds by Ptr: a record that can be absent, shared and of a derived class. Then the
// member "type" names its class; reading over a present one without that member keeps the class.
class OwnedType : public ValueType {
 public:
  std::string Name() const override { return Record()->FullName(); }
  bool Read(void* value, const JsonValue& from, ReadContext& context) const override;
  void Write(const void* value, JsonWriter& to) const override;
  void Copy(void* to, const void* from, const CopyContext& context) const override;

  virtual Shared* Get(const void* pointer) const = 0;
  virtual void Set(void* pointer, Shared* object) const = 0;
};

// A reference to an object: what it names is found by the context.
class ReferenceType : public ValueType {
 public:
  std::string Name() const override { return Reference()->FullName(); }
  bool Read(void* value, const JsonValue& from, ReadContext& context) const override;
  void Write(const void* value, JsonWriter& to) const override;
  void Copy(void* to, const void* from, const CopyContext& context) const override;

  virtual Shared* Get(const void* pointer) const = 0;
  virtual void Set(void* pointer, Shared* object) const = 0;  // none when it is of another class
};

template <class P, class T, class Kind>
struct PointerTypeFor : Kind {
  Shared* Get(const void* pointer) const override {
    return const_cast<Shared*>(SharedOf(static_cast<const P*>(pointer)->Get()));
  }
  void Set(void* pointer, Shared* object) const override { *static_cast<P*>(pointer) = P(dynamic_cast<T*>(object)); }
  std::shared_ptr<void> New() const override { return std::make_shared<P>(); }
};
template <class T>
struct ValueTypeFor<Ref<T>> : PointerTypeFor<Ref<T>, T, ReferenceType> {
  const TypeInfo* Reference() const override { return &TypeInfoOf<T>(); }
};
template <class T>
  requires std::is_base_of_v<Object, T>
struct ValueTypeFor<Ptr<T>> : PointerTypeFor<Ptr<T>, T, ReferenceType> {
  const TypeInfo* Reference() const override { return &TypeInfoOf<T>(); }
};
template <class T>
  requires(!std::is_base_of_v<Object, T>)
struct ValueTypeFor<Ptr<T>> : PointerTypeFor<Ptr<T>, T, OwnedType> {
  const TypeInfo* Record() const override { return &TypeInfoOf<T>(); }
};

}  // namespace engine
