/*
 * Describes classes at run time and finds those descriptions again. A TypeInfo is filled while it
 * is constructed, when the class's description runs on a TypeBuilder. It holds only its own
 * members; look-ups, walks over fields and hooks go on into the bases, shifting the object pointer
 * by each base's offset. The registry keeps the types of one application in the order they were
 * added, plus two sorted lists for finding them by name or by C++ type.
 */
#include "engine/types/Type.h"

#include <algorithm>

#include "engine/base/App.h"
#include "engine/types/Describe.h"
#include "engine/types/Object.h"

namespace engine {

// --- Value, Options ---

Value Value::Parse(const ValueType& type, std::string_view text) {
  // The text is read into a new value, which is dropped if reading fails, so the caller never sees
  // a half-read one.
  auto data = type.New();
  return type.FromText(data.get(), text) ? Value(type, std::move(data)) : Value();
}

std::string Value::ToText() const { return _type != nullptr ? _type->ToText(_data.get()) : std::string(); }

void Options::Set(std::string name, Value value) { _options.emplace_back(std::move(name), std::move(value)); }

// The pointer holds until the next Set, which may move the entries.
const Value* Options::Find(std::string_view name) const {
  for (const auto& [key, value] : _options) {
    if (key == name) return &value;
  }
  return nullptr;
}

Value OperationInfo::Invoke(void* object, std::span<const Value> arguments) const {
  if (arguments.size() != parameters.size()) {
    throw ArgumentError(name + " takes " + std::to_string(parameters.size()) + " arguments.");
  }
  for (size_t i = 0; i < parameters.size(); ++i) {
    // TypeOf gives one ValueType for each C++ type, so comparing addresses is enough. Nothing is
    // converted: an int isn't taken for a float, and an empty Value, whose type is null, is
    // refused too.
    if (arguments[i].Type() != parameters[i].type) {
      throw ArgumentError(name + " takes a value of type " + parameters[i].type->Name() + " here.", parameters[i].name);
    }
  }
  return call(object, arguments);
}

// --- TypeInfo ---

TypeInfo::TypeInfo(const Seed& seed)
    : _fullName(seed.name),
      _id(*seed.id),
      _isAbstract(seed.isAbstract),
      _create(seed.create),
      _createRecord(seed.createRecord),
      _fromShared(seed.fromShared),
      _hooks(seed.hooks) {
  if (seed.describe == nullptr) return;
  TypeBuilder builder(*this);
  seed.describe(builder);
}

std::string_view TypeInfo::ShortName() const noexcept {
  // Takes the last dot before a '<', so dots in template arguments don't count:
  // "Game.Box<Game.Lamp>" gives "Box<Game.Lamp>". Without a dot, rfind answers npos, and adding 1
  // wraps it to 0, which gives the whole name.
  return std::string_view(_fullName).substr(_fullName.rfind('.', _fullName.find('<')) + 1);
}

Ptr<Shared> TypeInfo::Create() const {
  if (_create == nullptr) throw InvalidOperationError(_fullName + " can't be made by name.");
  Ptr<Shared> object = _create();
  // The exact class is known here, which spares Object::Type() the search in the registry.
  if (auto* named = dynamic_cast<Object*>(object.Get())) named->_type = this;
  return object;
}

std::shared_ptr<void> TypeInfo::CreateRecord() const {
  if (_createRecord == nullptr) throw InvalidOperationError(_fullName + " can't be made by name.");
  return _createRecord();
}

bool TypeInfo::Is(const TypeInfo& base) const noexcept {
  if (this == &base) return true;
  return std::any_of(_bases.begin(), _bases.end(), [&](const TypeInfo* own) { return own->Is(base); });
}

void* TypeInfo::Upcast(void* object, const TypeInfo& base) const noexcept {
  if (this == &base) return object;
  for (size_t i = 0; i < _bases.size(); ++i) {
    // Each offset counts from the class that lists the base, so they add up along the way: a base
    // at 16 with its own base at 8 leads to 24. Null means not found, so the object itself must
    // not be null.
    if (void* found = _bases[i]->Upcast(static_cast<char*>(object) + _baseOffsets[i], base)) return found;
  }
  return nullptr;
}

void TypeInfo::ForEachField(void* object, const std::function<void(const FieldInfo&, void*)>& function) const {
  for (size_t i = 0; i < _bases.size(); ++i) {
    // Null stays null, so fields can be listed without an object; shifted, it would look like an
    // address.
    _bases[i]->ForEachField(object != nullptr ? static_cast<char*>(object) + _baseOffsets[i] : nullptr, function);
  }
  for (const FieldInfo& field : _fields) function(field, object);
}

// Own members come first and so hide those of the same name in a base. Bases follow in declared
// order, each searched to its root before the next.
template <class Member>
const Member* TypeInfo::FindMember(std::vector<Member> TypeInfo::* list, std::string_view name, void*& object) const {
  for (const Member& member : this->*list) {
    if (member.name == name) return &member;
  }
  for (size_t i = 0; i < _bases.size(); ++i) {
    // The shifted pointer is kept in a copy, so `object` changes only when the member is found.
    void* base = object != nullptr ? static_cast<char*>(object) + _baseOffsets[i] : nullptr;
    if (const Member* member = _bases[i]->FindMember(list, name, base)) {
      object = base;
      return member;
    }
  }
  return nullptr;
}

const FieldInfo* TypeInfo::FindField(std::string_view name, void*& object) const {
  return FindMember(&TypeInfo::_fields, name, object);
}
const PropertyInfo* TypeInfo::FindProperty(std::string_view name, void*& object) const {
  return FindMember(&TypeInfo::_properties, name, object);
}
const OperationInfo* TypeInfo::FindOperation(std::string_view name, void*& object) const {
  return FindMember(&TypeInfo::_operations, name, object);
}

std::vector<const TypeInfo*> TypeInfo::Companions() const {
  std::vector<const TypeInfo*> all;
  for (const TypeInfo* base : _bases) {
    for (const TypeInfo* companion : base->Companions()) all.push_back(companion);
  }
  // The list holds functions, so a companion's description is first asked for here and not while
  // this class is being described.
  for (const auto companion : _companions) all.push_back(&companion());
  return all;
}

void TypeInfo::BeforeWrite(void* object) const {
  // Bases go first, so a class's own hooks run after those of its bases. The object must not be
  // null, since it is shifted unchecked.
  for (size_t i = 0; i < _bases.size(); ++i) _bases[i]->BeforeWrite(static_cast<char*>(object) + _baseOffsets[i]);
  for (const auto& hook : _beforeWrite) hook(object);
}

void TypeInfo::AfterRead(void* object) const {
  for (size_t i = 0; i < _bases.size(); ++i) _bases[i]->AfterRead(static_cast<char*>(object) + _baseOffsets[i]);
  for (const auto& hook : _afterRead) hook(object);
}

// --- TypeBuilder ---

void TypeBuilder::Begin(const std::type_info& id, std::string fullName) {
  // Otherwise members of the base would be described as members of the class itself.
  if (_info._id != id) throw InvalidOperationError(_info._fullName + " has no description of its own.");
  // An empty name keeps the one from the seed.
  if (!fullName.empty()) _info._fullName = std::move(fullName);
}

void TypeBuilder::AddBase(const TypeInfo& base, std::ptrdiff_t offset) {
  // Both lists must grow together: the loops above use one index for the base and its offset.
  _info._bases.push_back(&base);
  _info._baseOffsets.push_back(offset);
  // 0 counts as not set. With bases of order 0, 5 and 9 the class gets 5, while being single
  // passes on from any base.
  if (_info._order == 0) _info._order = base._order;
  _info._single = _info._single || base._single;
}

Options& TypeBuilder::AddField(std::string name, const ValueType& type, std::ptrdiff_t offset, void* address) {
  // The reference holds only until the next field is added, as the vector may then move. The same
  // goes for the operation returned below.
  return _info._fields.emplace_back(FieldInfo{std::move(name), {}, &type, offset, address, {}}).options;
}

OperationInfo& TypeBuilder::AddOperation(std::string name, std::vector<std::string> parameters) {
  OperationInfo& operation = _info._operations.emplace_back();
  operation.name = std::move(name);
  // Only the names are known here; the types must be set through the returned operation before
  // Invoke can accept arguments.
  for (std::string& parameter : parameters) operation.parameters.push_back({std::move(parameter), nullptr});
  return operation;
}

// --- TypeRegistry ---

TypeRegistry& TypeRegistry::Current() { return App::Current().Static<TypeRegistry>(); }

namespace {

constexpr auto kByKey = [](const auto& entry, const auto& key) { return entry.first < key; };

template <class List, class Key>
auto* FindIn(const List& list, const Key& key) {
  // lower_bound answers the first entry not below the key, which may belong to another key, so the
  // key is compared again.
  const auto place = std::lower_bound(list.begin(), list.end(), key, kByKey);
  return place != list.end() && place->first == key ? place->second : nullptr;
}

}  // namespace

void TypeRegistry::Add(const TypeInfo& type) {
  const std::string_view name = type.FullName();
  const auto byName = std::lower_bound(_byName.begin(), _byName.end(), name, kByKey);
  if (byName != _byName.end() && byName->first == name) {
    // Adding the same type twice changes nothing. Another type of that name throws before any of
    // the three lists is touched.
    if (byName->second == &type) return;
    throw DuplicateKeyError(name);
  }
  // The key is a view into the type's own name, so the type must outlive the registry's use of it.
  // Inserting at the place found keeps the list sorted.
  _byName.emplace(byName, name, &type);
  _byId.emplace(std::lower_bound(_byId.begin(), _byId.end(), type.Id(), kByKey), type.Id(), &type);
  _types.push_back(&type);
}

const TypeInfo* TypeRegistry::Find(std::string_view fullName) const { return FindIn(_byName, fullName); }
const TypeInfo* TypeRegistry::Find(std::type_index id) const { return FindIn(_byId, id); }

const TypeInfo* TypeRegistry::TypeOfObject(const Shared& object) const {
  if (const TypeInfo* type = Find(std::type_index(typeid(object)))) return type;
  const TypeInfo* nearest = nullptr;
  for (const TypeInfo* type : _types) {
    // A candidate replaces the nearest only if it derives from it, so the search moves towards the
    // object's own class: from Cargo on to Livestock, in whichever order they were added. Among
    // unrelated classes that fit, the first one added stays.
    if ((nearest == nullptr || type->Is(*nearest)) && type->From(const_cast<Shared*>(&object)) != nullptr)
      nearest = type;
  }
  return nearest;
}

// --- Object ---

void Object::Describe(TypeBuilder& type) { type.Class<Object>(); }

Object::Object() {
  // A type of its own gives this counter its own place among the application's statics.
  struct Ids {
    int last = 0;
  };
  App* app = App::Active();
  _instanceId = app != nullptr ? ++app->Static<Ids>().last : 1;
}

const TypeInfo& Object::Type() const {
  if (_type == nullptr) {
    const TypeInfo* type = TypeRegistry::Current().TypeOfObject(*this);
    // The answer is kept, so a class added later doesn't change it. Asked from a base's
    // constructor, typeid still sees that base, and its type would be kept as well.
    const_cast<Object*>(this)->_type = type != nullptr ? type : &TypeInfoOf<Object>();
  }
  return *_type;
}

}  // namespace engine
