/*
 * Reads, writes and copies values that are known only as a void pointer plus the ValueType that
 * describes them. Plain values and enumerations are handled directly, while lists, optional
 * values, maps and records pass their parts on to the ValueType of the element or field, so nested
 * data is handled by recursion. ReadFields, WriteFields and CopyFields walk the fields of a
 * TypeInfo for both embedded records and owned objects. One ReadContext goes down through a whole
 * read, taking problem reports and resolving references, and a CopyContext does the like for
 * references in copies. A read returns false on a mismatch, but lists and records carry on past a
 * part that failed.
 */
#include "engine/types/ValueTypes.h"

#include <charconv>
#include <cstring>
#include <limits>

#include "engine/base/NumberText.h"
#include "engine/types/Json.h"
#include "engine/types/Object.h"
#include "engine/types/Records.h"

namespace engine {

namespace {

// Returns false in every case, so that a Read can report and fail in one expression, as in
// "ReadPlain(...) || Wrong(...)".
bool Wrong(const ValueType& type, const JsonValue& from, ReadContext& context) {
  context.Problem(from, "This is no " + type.Name() + ".");
  return false;
}

}  // namespace

// --- text ---

std::string ValueType::ToText(const void* value) const {
  // The JSON form decides the result: a value that writes itself as a JSON string is parsed again
  // to drop the quotes and escapes, and other values keep their JSON text. The string is copied
  // out before the temporary document ends.
  JsonWriter writer;
  Write(value, writer);
  std::string text = writer.TakeResult();
  if (text.starts_with('"')) return std::string(*JsonDocument(std::move(text)).Root().Text());
  return text;
}

// Text that isn't JSON is taken as a text value, so that words need no quotes.
bool ValueType::FromText(void* value, std::string_view text) const {
  ReadContext context;
  try {
    // The temporary document lives until the end of the full expression, so it outlasts the Read.
    // For an int, 12 succeeds here. A colour given as #FF0000 is no JSON, so the FormatError leads
    // to the second attempt, which reads it as a quoted string.
    if (Read(value, JsonDocument(std::string(text)).Root(), context)) return true;
  } catch (const FormatError&) {
  }
  // Reached both when the text didn't parse and when it parsed but didn't suit the type.
  std::string quoted;
  AppendJsonText(quoted, text);
  return Read(value, JsonDocument(std::move(quoted)).Root(), context);
}

// --- plain values ---

namespace {

// Leaves the value untouched when it returns false. The test for bool must come first, because
// bool also satisfies std::unsigned_integral. The last branch serves std::string. The structs have
// overloads further down, which are no templates and so win over this one.
template <class T>
bool ReadPlain(T& value, const JsonValue& from) {
  if constexpr (std::same_as<T, bool>) {
    const auto read = from.Bool();
    if (read) value = *read;
    return read.has_value();
  } else if constexpr (std::unsigned_integral<T>) {
    const auto read = from.UInt();
    // The range is checked in the wide type before narrowing: 300 for an unsigned char is refused,
    // where the cast alone would give 44.
    if (!read || *read > std::numeric_limits<T>::max()) return false;
    value = static_cast<T>(*read);
    return true;
  } else if constexpr (std::integral<T>) {
    const auto read = from.Int();
    // Both ends count here: a signed char takes -128 to 127, so 128 and -129 are refused.
    if (!read || *read > std::numeric_limits<T>::max() || *read < std::numeric_limits<T>::min()) return false;
    value = static_cast<T>(*read);
    return true;
  } else if constexpr (std::floating_point<T>) {
    const auto read = from.Double();
    if (read) value = static_cast<T>(*read);
    return read.has_value();
  } else {
    const auto read = from.Text();
    if (read) value = *read;
    return read.has_value();
  }
}

// As in ReadPlain, bool has to be tested before the unsigned integers, or truth values would be
// written as numbers.
template <class T>
void WritePlain(T value, JsonWriter& to) {
  if constexpr (std::same_as<T, bool>) {
    to.Bool(value);
  } else if constexpr (std::unsigned_integral<T>) {
    to.UInt(value);
  } else if constexpr (std::integral<T>) {
    to.Int(value);
  } else if constexpr (std::same_as<T, float>) {
    to.Float(value);
  } else {
    to.Double(value);
  }
}

// Structs of floats are objects by member name; authored files may write a list of them.
template <size_t N>
bool ReadFloats(float* const (&members)[N], const char* const (&names)[N], const JsonValue& from) {
  // A list may be shorter than the struct but not longer. N comes from both arrays, so a different
  // number of names and members doesn't compile.
  if (!from.IsObject() && !(from.IsArray() && from.Size() <= N)) return false;
  for (size_t i = 0; i < N; ++i) {
    const JsonValue member = from.IsArray() ? from[i] : from[names[i]];
    // A member that is missing or no number keeps its value, and the read still succeeds. Reading
    // [1, 2] into a Vector3 sets x and y and leaves z as it was.
    if (const auto number = member.Double()) *members[i] = static_cast<float>(*number);
  }
  return true;
}

// Writes the object form only; the list form is just for reading.
template <size_t N>
void WriteFloats(const float (&members)[N], const char* const (&names)[N], JsonWriter& to) {
  to.BeginObject();
  for (size_t i = 0; i < N; ++i) {
    to.Key(names[i]);
    to.Float(members[i]);
  }
  to.EndObject();
}

// These names are the keys in the JSON, matched by position with the member lists passed to
// ReadFloats and WriteFloats. Changing a name makes data written before lose that member on
// reading, without a report.
constexpr const char* kXY[] = {"x", "y"};
constexpr const char* kXYZ[] = {"x", "y", "z"};
constexpr const char* kXYZW[] = {"x", "y", "z", "w"};
constexpr const char* kRGBA[] = {"r", "g", "b", "a"};
constexpr const char* kRect[] = {"x", "y", "width", "height"};

// By row and column, column after column.
constexpr const char* kMatrix[] = {"e00", "e10", "e20", "e30", "e01", "e11", "e21", "e31",
                                   "e02", "e12", "e22", "e32", "e03", "e13", "e23", "e33"};

// Treats the matrix as 16 floats in a row, in the order they lie in memory. The names in kMatrix
// follow that order, so the float at index 4 is e01: row 0, column 1. WritePlain for Matrix4
// relies on the same order.
bool ReadPlain(Matrix4& m, const JsonValue& from) {
  float* const e = &m.m[0][0];
  return ReadFloats({e, e + 1, e + 2, e + 3, e + 4, e + 5, e + 6, e + 7, e + 8, e + 9, e + 10, e + 11, e + 12, e + 13,
                     e + 14, e + 15},
                    kMatrix, from);
}
bool ReadPlain(Vector2& v, const JsonValue& from) { return ReadFloats({&v.x, &v.y}, kXY, from); }
bool ReadPlain(Vector3& v, const JsonValue& from) { return ReadFloats({&v.x, &v.y, &v.z}, kXYZ, from); }
bool ReadPlain(Vector4& v, const JsonValue& from) { return ReadFloats({&v.x, &v.y, &v.z, &v.w}, kXYZW, from); }
bool ReadPlain(Rect& r, const JsonValue& from) { return ReadFloats({&r.x, &r.y, &r.width, &r.height}, kRect, from); }
// A list of three numbers is taken as Euler angles in degrees.
bool ReadPlain(Quaternion& q, const JsonValue& from) {
  // Has to come before ReadFloats, which would also accept a list of three and take it for x, y
  // and z, leaving w unchanged. A list of four goes on to ReadFloats as the raw components.
  if (from.IsArray() && from.Size() == 3) {
    Vector3 angles;
    if (!ReadPlain(angles, from)) return false;
    q = Quaternion::FromEuler(angles);
    return true;
  }
  return ReadFloats({&q.x, &q.y, &q.z, &q.w}, kXYZW, from);
}
// Also "#RRGGBB" and "#RRGGBBAA".
bool ReadPlain(Color& c, const JsonValue& from) {
  const auto text = from.Text();
  // A value that is no text is read as an object or list of r, g, b and a, so [1, 0, 0] keeps the
  // alpha that was there.
  if (!text) return ReadFloats({&c.r, &c.g, &c.b, &c.a}, kRGBA, from);
  if (!text->starts_with('#') || (text->size() != 7 && text->size() != 9)) return false;
  uint32_t bits = 0;
  const auto [end, error] = std::from_chars(text->data() + 1, text->data() + text->size(), bits, 16);
  // The parse must reach the end of the text, as from_chars stops without an error at the first
  // character that is no hex digit: "#12345G" would otherwise pass as 0x12345.
  if (error != std::errc() || end != text->data() + text->size()) return false;
  // Six digits get a full alpha, so that both forms have red in the top byte. "#FF8000" becomes
  // 0xFF8000FF, which gives 1, 128/255 (about 0.5), 0 and 1.
  if (text->size() == 7) bits = bits << 8 | 0xFF;
  const auto part = [bits](int shift) { return static_cast<float>(bits >> shift & 0xFF) / 255; };
  c = {part(24), part(16), part(8), part(0)};
  return true;
}

void WritePlain(const std::string& value, JsonWriter& to) { to.Text(value); }
void WritePlain(Vector2 v, JsonWriter& to) { WriteFloats({v.x, v.y}, kXY, to); }
void WritePlain(Vector3 v, JsonWriter& to) { WriteFloats({v.x, v.y, v.z}, kXYZ, to); }
void WritePlain(Vector4 v, JsonWriter& to) { WriteFloats({v.x, v.y, v.z, v.w}, kXYZW, to); }
void WritePlain(Quaternion q, JsonWriter& to) { WriteFloats({q.x, q.y, q.z, q.w}, kXYZW, to); }
void WritePlain(Color c, JsonWriter& to) { WriteFloats({c.r, c.g, c.b, c.a}, kRGBA, to); }
void WritePlain(const Matrix4& m, JsonWriter& to) {
  float all[16];
  std::copy_n(&m.m[0][0], 16, all);
  WriteFloats(all, kMatrix, to);
}
void WritePlain(Rect r, JsonWriter& to) { WriteFloats({r.x, r.y, r.width, r.height}, kRect, to); }

// Integers are named by sign and size, so short is "int16" and the name of long depends on the
// platform. Distinct C++ types of the same size and sign share a name. A struct takes the part of
// its type name after the last dot; without a dot, rfind gives npos, and npos + 1 is 0, which
// keeps the whole name.
template <class T>
std::string PlainName() {
  if constexpr (std::same_as<T, std::string>) return "text";
  if constexpr (std::same_as<T, bool>) return "bool";
  if constexpr (std::same_as<T, float>) return "float";
  if constexpr (std::same_as<T, double>) return "double";
  if constexpr (std::integral<T>) return (std::signed_integral<T> ? "int" : "uint") + std::to_string(sizeof(T) * 8);
  std::string name = TypeNameOf<T>();
  return name.substr(name.rfind('.') + 1);
}

}  // namespace

template <PlainValue T>
std::string ValueTypeFor<T>::Name() const {
  return PlainName<T>();
}
template <PlainValue T>
bool ValueTypeFor<T>::Read(void* value, const JsonValue& from, ReadContext& context) const {
  return ReadPlain(*static_cast<T*>(value), from) || Wrong(*this, from, context);
}
template <PlainValue T>
void ValueTypeFor<T>::Write(const void* value, JsonWriter& to) const {
  WritePlain(*static_cast<const T*>(value), to);
}
// A text stands for itself, also one that looks like JSON.
template <PlainValue T>
std::string ValueTypeFor<T>::ToText(const void* value) const {
  if constexpr (std::same_as<T, std::string>) return *static_cast<const T*>(value);
  return ValueType::ToText(value);
}
template <PlainValue T>
bool ValueTypeFor<T>::FromText(void* value, std::string_view text) const {
  // For types other than text the function returns here, yet the lines below are still compiled
  // for them. That is why they cast to std::string and not to T.
  if constexpr (!std::same_as<T, std::string>) return ValueType::FromText(value, text);
  *static_cast<std::string*>(value) = text;
  return true;
}

// The members are defined in this source file only, so each plain type in use must be instantiated
// here. Both long and long long are listed because fixed-size aliases such as int64_t map to one
// or the other by platform. A type that PlainValue admits but this list lacks fails at link time.
template struct ValueTypeFor<bool>;
template struct ValueTypeFor<char>;
template struct ValueTypeFor<signed char>;
template struct ValueTypeFor<unsigned char>;
template struct ValueTypeFor<short>;
template struct ValueTypeFor<unsigned short>;
template struct ValueTypeFor<int>;
template struct ValueTypeFor<unsigned>;
template struct ValueTypeFor<long>;
template struct ValueTypeFor<unsigned long>;
template struct ValueTypeFor<long long>;
template struct ValueTypeFor<unsigned long long>;
template struct ValueTypeFor<float>;
template struct ValueTypeFor<double>;
template struct ValueTypeFor<std::string>;
template struct ValueTypeFor<Vector2>;
template struct ValueTypeFor<Vector3>;
template struct ValueTypeFor<Vector4>;
template struct ValueTypeFor<Quaternion>;
template struct ValueTypeFor<Color>;
template struct ValueTypeFor<Rect>;
template struct ValueTypeFor<Matrix4>;

// --- enumerations ---

int64_t EnumType::Get(const void* value) const {
  // Copies the enumeration's bytes into the low end of a zeroed 64-bit number. For a signed type
  // the shifts then move its top bit to bit 63 and back, which extends the sign: the single byte
  // 0xFF becomes 255, is shifted by 56 bits both ways and ends as -1. An unsigned one stays 255.
  int64_t number = 0;
  std::memcpy(&number, value, _size);  // little-endian
  const size_t unused = 8 * (sizeof number - _size);
  return _isSigned ? number << unused >> unused : number;
}

bool EnumType::Set(void* value, int64_t number) const {
  // Reads the low bytes of the number back as the enumeration would hold them; a difference means
  // that it doesn't fit. With one unsigned byte, 300 comes back as 44 and is refused, and with one
  // signed byte 200 comes back as -56. The value isn't touched then.
  if (Get(&number) != number) return false;
  std::memcpy(value, &number, _size);
  return true;
}

bool EnumType::Read(void* value, const JsonValue& from, ReadContext& context) const {
  const auto text = from.Text();
  const auto number = text ? _info.Parse(*text) : from.Int();
  // An unknown name, a value of another kind and a number that doesn't fit all end in the same
  // report.
  return (number && Set(value, *number)) || Wrong(*this, from, context);
}

void EnumType::Write(const void* value, JsonWriter& to) const { to.Int(Get(value)); }
void EnumType::Copy(void* to, const void* from, const CopyContext&) const { std::memcpy(to, from, _size); }
std::string EnumType::ToText(const void* value) const { return _info.ToText(Get(value)); }

// Replaces the base version, so the text goes straight to the EnumInfo without a try as JSON.
// Failure is told by the result alone, as there is no context to report to.
bool EnumType::FromText(void* value, std::string_view text) const {
  const auto number = _info.Parse(text, true);
  return number && Set(value, *number);
}

// --- lists and optional values ---

bool ListType::Read(void* value, const JsonValue& from, ReadContext& context) const {
  if (!from.IsArray()) return Wrong(*this, from, context);
  // Emptying the list first makes every element start from its default. Without it, reading [7,
  // "x"] over the integers [1, 2, 3] would leave the old 2 in second place instead of 0.
  Resize(value, 0);
  Resize(value, from.Size());
  size_t index = 0;
  // The results are ignored on purpose: a bad element keeps its default and its position, and the
  // list still counts as read.
  for (const JsonValue element : from) Element()->Read(At(value, index++), element, context);
  return true;
}

void ListType::Write(const void* value, JsonWriter& to) const {
  // At takes a mutable list, hence the cast; nothing is changed through it.
  void* list = const_cast<void*>(value);
  to.BeginArray();
  for (size_t i = 0; i < Size(list); ++i) Element()->Write(At(list, i), to);
  to.EndArray();
}

void ListType::Copy(void* to, const void* from, const CopyContext& context) const {
  void* list = const_cast<void*>(from);
  // Elements that the target already has are copied over and not rebuilt; only the difference in
  // size adds or removes any.
  Resize(to, Size(list));
  for (size_t i = 0; i < Size(list); ++i) Element()->Copy(At(to, i), At(list, i), context);
}

bool OptionalType::Read(void* value, const JsonValue& from, ReadContext& context) const {
  if (from.IsNull()) {
    Clear(value);
    return true;
  }
  // Must be asked before Make, which creates the value. If the read fails, a value made just for
  // it is removed again, while one that was there before stays present.
  const bool wasAbsent = Present(value) == nullptr;
  if (Element()->Read(Make(value), from, context)) return true;
  if (wasAbsent) Clear(value);
  return false;
}

void OptionalType::Write(const void* value, JsonWriter& to) const {
  const void* present = Present(const_cast<void*>(value));
  present != nullptr ? Element()->Write(present, to) : to.Null();
}

void OptionalType::Copy(void* to, const void* from, const CopyContext& context) const {
  const void* present = Present(const_cast<void*>(from));
  present != nullptr ? Element()->Copy(Make(to), present, context) : Clear(to);
}

// Fills two separate lists, and MapType::Read clears its map only after both have succeeded, so a
// failure here leaves the map as it was. It then pairs them by index up to the shorter length, and
// of equal keys the last one wins.
bool ReadPairs(const ValueType& keys, void* keyList, const ValueType& values, void* valueList, const JsonValue& from,
               ReadContext& context) {
  return keys.Read(keyList, from["keys"], context) && values.Read(valueList, from["values"], context);
}

void WritePairs(const ValueType& keys, const void* keyList, const ValueType& values, const void* valueList,
                JsonWriter& to) {
  to.BeginObject();
  to.Key("keys");
  keys.Write(keyList, to);
  to.Key("values");
  values.Write(valueList, to);
  to.EndObject();
}

// --- records ---

namespace {

// Compares each member with the current and old names of the fields. The object is null because
// only the names are needed. "type" is skipped, since OwnedType uses it for the class.
void TellUnknownMembers(const TypeInfo& type, const JsonValue& from, ReadContext& context) {
  for (const JsonValue member : from) {
    if (member.Key() == "type") continue;
    bool known = false;
    type.ForEachField(nullptr, [&](const FieldInfo& field, void*) {
      known = known || member.Key() == field.name || (!field.oldName.empty() && member.Key() == field.oldName);
    });
    if (!known) context.Problem(member, type.FullName() + " has no field " + std::string(member.Key()) + ".");
  }
}

}  // namespace

// The caller must have checked that the JSON value is an object. Fields without a member keep
// their values, which lets a read update a part of an object.
void ReadFields(const TypeInfo& type, void* object, const JsonValue& from, ReadContext& context) {
  if (context.IsStrict()) TellUnknownMembers(type, from, context);
  // Mostly the members come in the order of the fields, as they were written.
  auto next = from.begin();
  // Tries the member at the cursor first and moves on only when the name matches; otherwise it
  // looks the name up. With fields a, b, c and members a, c, the lookup for b finds nothing, the
  // cursor stays on c, and c matches directly. If the cursor stands on a member that matches no
  // field, the rest are found by lookup.
  const auto find = [&](const std::string& name) {
    if (next != from.end()) {
      if (const JsonValue member = *next; member.Key() == name) {
        ++next;
        return member;
      }
    }
    return from[name];
  };
  type.ForEachField(object, [&](const FieldInfo& field, void* owner) {
    if (field.IsStatic()) return;
    JsonValue member = find(field.name);
    // The old name counts only when the current one is absent, so the current one wins if both are
    // there.
    if (!member.Exists() && !field.oldName.empty()) member = from[field.oldName];
    // The result is ignored, so one bad field doesn't keep the others from being read.
    if (member.Exists()) field.type->Read(field.In(owner), member, context);
  });
  // Runs after all fields have been read, also when some of them failed.
  type.AfterRead(object);
}

// Writes the members only. The caller opens and closes the object, which lets OwnedType put "type"
// in front.
void WriteFields(const TypeInfo& type, const void* object, JsonWriter& to) {
  void* written = const_cast<void*>(object);
  // Comes before the first field is written, so that what it changes in the object gets into the
  // output. This hook is why the const is cast away.
  type.BeforeWrite(written);
  type.ForEachField(written, [&](const FieldInfo& field, void* owner) {
    if (field.IsStatic()) return;
    to.Key(field.name);
    field.type->Write(field.In(owner), to);
  });
}

// Both pointers must be to objects of exactly this type, as one walk over the target serves for
// both. BeforeWrite and AfterRead aren't called.
void CopyFields(const TypeInfo& type, void* to, const void* from, const CopyContext& context) {
  const char* source = static_cast<const char*>(from);
  type.ForEachField(to, [&](const FieldInfo& field, void* owner) {
    if (field.IsStatic()) return;
    void* target = field.In(owner);
    // The field's distance from the start of the target is applied to the source: a field 24 bytes
    // into one is 24 bytes into the other. It is measured from the whole object and not from the
    // owner that ForEachField passes.
    field.type->Copy(target, source + (static_cast<char*>(target) - static_cast<char*>(to)), context);
  });
}

bool RecordType::Read(void* value, const JsonValue& from, ReadContext& context) const {
  if (!from.IsObject()) return Wrong(*this, from, context);
  ReadFields(*Record(), value, from, context);
  return true;
}

void RecordType::Write(const void* value, JsonWriter& to) const {
  to.BeginObject();
  WriteFields(*Record(), value, to);
  to.EndObject();
}

void RecordType::Copy(void* to, const void* from, const CopyContext& context) const {
  CopyFields(*Record(), to, from, context);
}

namespace {

// The class of an owned object: mostly the declared one, which needs no registration.
const TypeInfo& ClassOf(const Shared& object, const TypeInfo& declared) {
  if (typeid(object) == declared.Id()) return declared;
  const TypeInfo* type = TypeRegistry::Current().TypeOfObject(object);
  // A class that isn't registered, or isn't derived from the declared one, is treated as the
  // declared class, so only the declared fields are handled.
  return type != nullptr && type->Is(declared) ? *type : declared;
}

}  // namespace

bool OwnedType::Read(void* value, const JsonValue& from, ReadContext& context) const {
  if (from.IsNull()) {
    Set(value, nullptr);
    return true;
  }
  if (!from.IsObject()) return Wrong(*this, from, context);
  Shared* object = Get(value);
  // Starts from the class of the present object, so JSON without "type" updates that object in
  // place, and others who share it see the change. With no object it starts from the declared
  // class.
  const TypeInfo* type = object != nullptr ? &ClassOf(*object, *Record()) : Record();
  if (const auto name = from["type"].Text()) {
    const TypeInfo* named = TypeRegistry::Current().Find(*name);
    // The named class must be derived from the declared one and be possible to create. If not, the
    // pointer keeps what it held.
    if (named == nullptr || !named->Is(*Record()) || !named->CanCreate()) {
      context.Problem(from["type"], std::string(*name) + " is no " + Name() + ".");
      return false;
    }
    // An object of another class can't be reused, so a new one is made below and its fields start
    // from their defaults.
    if (type != named) object = nullptr;
    type = named;
  }
  Ptr<Shared> made;
  if (object == nullptr) {
    if (!type->CanCreate()) return Wrong(*this, from, context);
    made = type->Create();
    object = made.Get();
  }
  ReadFields(*type, type->From(object), from, context);
  // A new object is put in place only after its fields are read; until then "made" keeps it alive.
  if (made) Set(value, object);
  return true;
}

void OwnedType::Write(const void* value, JsonWriter& to) const {
  Shared* object = Get(value);
  if (object == nullptr) return to.Null();
  const TypeInfo& type = ClassOf(*object, *Record());
  to.BeginObject();
  // Written only for a derived class; without it, reading into an empty pointer creates the
  // declared class.
  if (&type != Record()) {
    to.Key("type");
    to.Text(type.FullName());
  }
  WriteFields(type, type.From(object), to);
  to.EndObject();
}

void OwnedType::Copy(void* to, const void* from, const CopyContext& context) const {
  Shared* object = Get(from);
  if (object == nullptr) return Set(to, nullptr);
  const TypeInfo& type = ClassOf(*object, *Record());
  // Makes an object of the same class, so the copy shares nothing with the source through this
  // pointer. Two pointers to one object therefore get a copy each. The local Ptr holds the new
  // object until Set has stored it.
  const Ptr<Shared> copy = type.Create();
  CopyFields(type, type.From(copy.Get()), type.From(object), context);
  Set(to, copy.Get());
}

bool ReferenceType::Read(void* value, const JsonValue& from, ReadContext& context) const {
  // The fallback "-" isn't empty, so of the values other than null only a text that really is
  // empty clears the reference.
  if (from.IsNull() || from.TextOr("-").empty()) {
    Set(value, nullptr);
    return true;
  }
  const Ptr<Shared> object = context.Resolve(from, *Reference());
  // A reference that can't be resolved leaves the pointer as it was and makes the read fail.
  if (object) Set(value, object.Get());
  return object != nullptr;
}

void ReferenceType::Write(const void* value, JsonWriter& to) const {
  const auto* object = dynamic_cast<const Object*>(Get(value));
  const std::string text = object != nullptr ? object->ReferenceText() : std::string();
  // Null is written for an absent object, for one that is no Object and for one whose reference
  // text is empty.
  text.empty() ? to.Null() : to.Text(text);
}

void ReferenceType::Copy(void* to, const void* from, const CopyContext& context) const {
  Shared* object = Get(from);
  // Unlike OwnedType::Copy, this makes no new object; the context decides which one the copy
  // refers to.
  Set(to, object != nullptr ? context.Counterpart(object) : nullptr);
}

// --- records as JSON ---

std::string RecordToJson(const TypeInfo& type, const void* record, bool indented) {
  JsonWriter writer(indented);
  writer.BeginObject();
  WriteFields(type, record, writer);
  writer.EndObject();
  return writer.TakeResult();
}

// Updates the record in place: fields that the text doesn't mention keep their values. The check
// of the root is needed because ReadFields makes none, and it throws before the record is touched.
// Problems with single fields don't throw and go to the local context.
void RecordFromJson(const TypeInfo& type, void* record, std::string text) {
  const JsonDocument document(std::move(text));
  if (!document.Root().IsObject()) throw FormatError("The JSON text holds no object.");
  ReadContext context;
  ReadFields(type, record, document.Root(), context);
}

}  // namespace engine
