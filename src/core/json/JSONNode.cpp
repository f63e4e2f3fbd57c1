#include "core/json/JSONNode.h"

#include <algorithm>
#include <charconv>
#include <cmath>

#include "core/json/JSONCell.h"
#include "core/values/StringExtensions.h"
#include "engine/base/LogConsole.h"
#include "engine/base/NumberText.h"
#include "engine/types/ValueTypes.h"

namespace vantor {

void AppendNumber(std::string& to, double value) {
  constexpr double kExact = 9007199254740992.0;  // 2^53
  if (std::abs(value) <= kExact && value == std::trunc(value)) {
    char digits[24];
    to.append(digits, std::to_chars(digits, digits + sizeof digits, static_cast<int64_t>(value)).ptr);
  } else {
    to += engine::NumberText(value);
  }
}

std::optional<double> ParseNumber(std::string_view text) noexcept { return engine::ParseDouble(Trimmed(text)); }

// --- cells ---

JSONCell* JSONNode::NewBool(bool value) { return new JSONCell(JSONNODE_TYPE::Boolean, value); }
JSONCell* JSONNode::NewNumber(double value) { return new NumberCell(value); }
JSONNode::JSONNode(std::string text) : _cell(new TextCell(std::move(text))) {}
JSONNull::JSONNull() : JSONNode(new JSONCell(JSONNODE_TYPE::NullValue)) {}
JSONArray::JSONArray() : JSONNode(new ArrayCell()) {}
JSONObject::JSONObject() : JSONNode(new ObjectCell()) {}

template <class... T>
static JSONNode FromOneOf(const engine::Value& value) {
  JSONNode node;
  ((value.As<T>() != nullptr ? void(node = *value.As<T>()) : void()), ...);
  return node;
}
JSONNode JSONNode::FromObject(const engine::Value& value) {
  return FromOneOf<int, int64_t, float, double, bool, std::string>(value);
}

void JSONNode::Retain(JSONCell* cell) noexcept { cell->owners.fetch_add(1, std::memory_order_relaxed); }
void JSONNode::Release(JSONCell* cell) noexcept {
  if (JSONCell::Forgo(cell)) JSONCell::Free(cell);
}

// Cells that go with their holder wait in a list, so that a deep tree needs no deep stack.
void JSONCell::Free(JSONCell* cell) noexcept {
  HolderCell* waiting = nullptr;
  const auto free = [&waiting](JSONCell* cell) {
    switch (cell->tag) {
      case JSONNODE_TYPE::String:
        delete static_cast<TextCell*>(cell);
        break;
      case JSONNODE_TYPE::Number:
        delete static_cast<NumberCell*>(cell);
        break;
      case JSONNODE_TYPE::Array:
      case JSONNODE_TYPE::Object:
      case JSONNODE_TYPE::None:
        static_cast<HolderCell*>(cell)->next = waiting;
        waiting = static_cast<HolderCell*>(cell);
        break;
      default:
        delete cell;
    }
  };
  const auto drop = [&free](JSONNode& node) {
    JSONCell* held = Detach(node);
    if (held != nullptr && Forgo(held)) free(held);
  };
  free(cell);
  while (waiting != nullptr) {
    HolderCell* holder = std::exchange(waiting, waiting->next);
    if (holder->tag == JSONNODE_TYPE::Array) {
      auto* array = static_cast<ArrayCell*>(holder);
      for (JSONNode& item : array->items) drop(item);
      delete array;
    } else if (holder->tag == JSONNODE_TYPE::Object) {
      auto* object = static_cast<ObjectCell*>(holder);
      for (JSONMember& member : object->members) drop(member.value);
      delete object;
    } else {
      auto* placeholder = static_cast<PlaceholderCell*>(holder);
      drop(placeholder->parent);
      delete placeholder;
    }
  }
}

int ObjectCell::Find(std::string_view key) const {
  constexpr size_t kSmall = 12;
  if (members.size() <= kSmall) {
    for (size_t i = 0; i < members.size(); ++i) {
      if (members[i].key == key) return static_cast<int>(i);
    }
    return -1;
  }
  if (_places.empty()) {
    size_t size = 64;
    while (size < members.size() * 4) size *= 2;
    _places.resize(size);
    for (size_t i = 0; i < members.size(); ++i) Enter(i);
  }
  for (size_t place = Hash(key);; ++place) {
    const uint32_t found = _places[place & (_places.size() - 1)];
    if (found == 0) return -1;
    if (members[found - 1].key == key) return static_cast<int>(found - 1);
  }
}

void ObjectCell::Enter(size_t index) const noexcept {
  size_t place = Hash(members[index].key);
  while (_places[place & (_places.size() - 1)] != 0) ++place;
  _places[place & (_places.size() - 1)] = static_cast<uint32_t>(index + 1);
}

void ObjectCell::Set(std::string_view key, JSONNode value) {
  if (const int index = Find(key); index >= 0) {
    members[static_cast<size_t>(index)].value = std::move(value);
    return;
  }
  if (members.empty()) members.reserve(4);
  members.push_back({std::string(key), std::move(value)});
  if (members.size() * 2 > _places.size()) {
    _places.clear();  // too full: made anew by the next search
  } else {
    Enter(members.size() - 1);
  }
}

JSONNode ObjectCell::Erase(size_t index) {
  JSONNode removed = std::move(members[index].value);
  members.erase(members.begin() + static_cast<std::ptrdiff_t>(index));
  _places.clear();
  return removed;
}

// The parent may be missing as well: then it comes into being around the node.
void PlaceholderCell::Fill(JSONNode node) {
  JSONNode to = std::exchange(parent, {});
  bool hasKey = flag;
  std::string name = key;
  while (auto* missing = JSONCell::As<PlaceholderCell>(to)) {
    const JSONNode made = hasKey ? JSONNode(JSONObject()) : JSONNode(JSONArray());
    made.Add(name, std::move(node));
    node = made;
    hasKey = missing->flag;
    name = missing->key;
    to = JSONNode(std::exchange(missing->parent, {}));
  }
  to.Add(name, std::move(node));
}

// --- values ---

JSONNODE_TYPE JSONNode::Tag() const noexcept { return _cell != nullptr ? _cell->tag : JSONNODE_TYPE::None; }

std::string JSONNode::Value() const {
  switch (Tag()) {
    case JSONNODE_TYPE::String:
      return static_cast<TextCell*>(_cell)->value;
    case JSONNODE_TYPE::Number: {
      std::string text;
      AppendNumber(text, static_cast<NumberCell*>(_cell)->value);
      return text;
    }
    case JSONNODE_TYPE::None:
      return {};
    default:
      return ToString();
  }
}

void JSONNode::SetValue(std::string_view text) const {
  if (auto* string = JSONCell::As<TextCell>(*this)) {
    string->value = text;
  } else if (auto* number = JSONCell::As<NumberCell>(*this)) {
    if (const auto value = ParseNumber(text)) {
      number->value = *value;
    } else {
      engine::LogError("[JSONNumber] Failed to set Value to " + std::string(text) + ", can't be parsed as double!");
    }
  } else if (IsBoolean()) {
    if (EqualsIgnoringCase(text, "true")) _cell->flag = true;
    if (EqualsIgnoringCase(text, "false")) _cell->flag = false;
  }
}

double JSONNode::AsDouble() const {
  if (const auto* number = JSONCell::As<NumberCell>(*this)) return number->value;
  if (const auto* string = JSONCell::As<TextCell>(*this)) return ParseNumber(string->value).value_or(0);
  if (auto* placeholder = JSONCell::As<PlaceholderCell>(*this)) placeholder->Fill(0);
  return 0;
}

int64_t JSONNode::AsLong() const {
  constexpr double kBeyond = 9223372036854775808.0;  // 2^63
  const double value = AsDouble();
  if (std::isnan(value)) return 0;
  if (value >= kBeyond) return std::numeric_limits<int64_t>::max();
  return value <= -kBeyond ? std::numeric_limits<int64_t>::min() : static_cast<int64_t>(value);
}

int JSONNode::AsInt() const { return static_cast<int>(AsLong()); }

bool JSONNode::AsBool() const {
  switch (Tag()) {
    case JSONNODE_TYPE::Boolean:
      return _cell->flag;
    case JSONNODE_TYPE::String: {
      const std::string& text = static_cast<TextCell*>(_cell)->value;
      return !text.empty() && !EqualsIgnoringCase(text, "false");
    }
    case JSONNODE_TYPE::None:
      if (auto* placeholder = JSONCell::As<PlaceholderCell>(*this)) placeholder->Fill(false);
      return false;
    case JSONNODE_TYPE::NullValue:
      return false;
    default:
      return true;  // their texts are never empty
  }
}

JSONArray JSONNode::AsArray() const {
  if (IsArray()) return JSONArray(*this);
  auto* placeholder = JSONCell::As<PlaceholderCell>(*this);
  if (placeholder == nullptr) return JSONArray(JSONNode());
  JSONArray made;
  placeholder->Fill(made);
  return made;
}

JSONObject JSONNode::AsObject() const {
  if (IsObject()) return JSONObject(*this);
  auto* placeholder = JSONCell::As<PlaceholderCell>(*this);
  if (placeholder == nullptr) return JSONObject(JSONNode());
  JSONObject made;
  placeholder->Fill(made);
  return made;
}

void JSONNode::SetAsDouble(double value) const {
  if (auto* number = JSONCell::As<NumberCell>(*this)) {
    number->value = value;
  } else if (auto* placeholder = JSONCell::As<PlaceholderCell>(*this)) {
    placeholder->Fill(value);
  } else if (auto* string = JSONCell::As<TextCell>(*this)) {
    string->value.clear();
    AppendNumber(string->value, value);
  }
}

void JSONNode::SetAsBool(bool value) const {
  if (auto* placeholder = JSONCell::As<PlaceholderCell>(*this)) {
    placeholder->Fill(value);
  } else {
    SetValue(value ? "true" : "false");
  }
}

// --- items ---

JSONItem JSONNode::operator[](int index) const {
  const auto position = static_cast<size_t>(index);  // a negative one is beyond every end
  if (const auto* array = JSONCell::As<ArrayCell>(*this)) {
    if (position < array->items.size()) return {array->items[position], _cell, index};
  } else if (const auto* object = JSONCell::As<ObjectCell>(*this)) {
    if (position < object->members.size()) return {object->members[position].value, _cell, index};
    return JSONItem(nullptr);
  } else if (JSONCell::As<PlaceholderCell>(*this) == nullptr) {
    return JSONItem(nullptr);
  }
  return JSONItem(new PlaceholderCell(*this));
}

JSONItem JSONNode::operator[](std::string_view key) const {
  if (const auto* object = JSONCell::As<ObjectCell>(*this)) {
    const int index = object->Find(key);
    if (index >= 0) return {object->members[static_cast<size_t>(index)].value, _cell, index};
  } else if (IsArray()) {
    return JSONItem(new PlaceholderCell(*this));
  } else if (JSONCell::As<PlaceholderCell>(*this) == nullptr) {
    return JSONItem(nullptr);
  }
  return JSONItem(new PlaceholderCell(*this, key));
}

void JSONItem::Write(JSONNode value) const {
  if (value == nullptr) return;
  const auto position = static_cast<size_t>(_index);
  if (_container == nullptr) {
    if (auto* placeholder = JSONCell::As<PlaceholderCell>(*this)) placeholder->Fill(std::move(value));
  } else if (_container->tag == JSONNODE_TYPE::Array) {
    static_cast<ArrayCell*>(_container)->items[position] = std::move(value);
  } else {
    static_cast<ObjectCell*>(_container)->members[position].value = std::move(value);
  }
}

int JSONNode::Count() const noexcept {
  if (const auto* array = JSONCell::As<ArrayCell>(*this)) return static_cast<int>(array->items.size());
  if (const auto* object = JSONCell::As<ObjectCell>(*this)) return static_cast<int>(object->members.size());
  return 0;
}

std::vector<JSONNode> JSONNode::Children() const {
  if (const auto* array = JSONCell::As<ArrayCell>(*this)) return array->items;
  std::vector<JSONNode> values;
  if (const auto* object = JSONCell::As<ObjectCell>(*this)) {
    values.reserve(object->members.size());
    for (const JSONMember& member : object->members) values.push_back(member.value);
  }
  return values;
}

void JSONNode::Add(std::string_view key, JSONNode node) const {
  if (auto* array = JSONCell::As<ArrayCell>(*this)) {
    if (node == nullptr) return;
    if (array->items.empty()) array->items.reserve(4);
    array->items.push_back(std::move(node));
  } else if (auto* object = JSONCell::As<ObjectCell>(*this)) {
    if (node != nullptr && !key.empty() && node != "") object->Set(key, std::move(node));
  } else if (auto* placeholder = JSONCell::As<PlaceholderCell>(*this)) {
    const JSONObject made;
    made.Add(key, std::move(node));
    placeholder->Fill(made);
  }
}

void JSONNode::Add(JSONNode node) const {
  if (auto* placeholder = JSONCell::As<PlaceholderCell>(*this)) {
    placeholder->Fill(JSONArray{std::move(node)});
  } else {
    Add({}, std::move(node));
  }
}

const JSONNode& JSONNode::Accumulate(std::string_view key, JSONNode node) const {
  Add(key, std::move(node));
  return *this;
}

const JSONNode& JSONNode::SafeAccumulate(std::string_view key, JSONNode node) const {
  return node != nullptr ? Accumulate(key, std::move(node)) : *this;
}

JSONNode JSONNode::Remove(std::string_view key) const {
  auto* object = JSONCell::As<ObjectCell>(*this);
  const int index = object != nullptr ? object->Find(key) : -1;
  return index >= 0 ? object->Erase(static_cast<size_t>(index)) : JSONNode();
}

JSONNode JSONNode::Remove(int index) const {
  const auto position = static_cast<size_t>(index);
  if (position >= static_cast<size_t>(Count())) return {};
  if (auto* object = JSONCell::As<ObjectCell>(*this)) return object->Erase(position);
  auto& items = JSONCell::As<ArrayCell>(*this)->items;
  JSONNode removed = std::move(items[position]);
  items.erase(items.begin() + index);
  return removed;
}

JSONNode JSONNode::RemoveNode(const JSONNode& node) const {
  if (auto* object = JSONCell::As<ObjectCell>(*this)) {
    const auto found = std::ranges::find(object->members, node, &JSONMember::value);
    if (found == object->members.end()) return {};
    object->Erase(static_cast<size_t>(found - object->members.begin()));
  } else if (auto* array = JSONCell::As<ArrayCell>(*this)) {
    const auto found = std::ranges::find(array->items, node);
    if (found != array->items.end()) array->items.erase(found);
  }
  return node;
}

// --- comparison ---

bool JSONNode::IsNothing() const noexcept { return Tag() == JSONNODE_TYPE::None || Tag() == JSONNODE_TYPE::NullValue; }

bool JSONNode::Equals(const JSONNode& other) const noexcept {
  if (_cell == other._cell) return true;
  if (IsNothing() || other.IsNothing()) return IsNothing() && other.IsNothing();
  if (const auto* number = JSONCell::As<NumberCell>(other)) return EqualsNumber(number->value);
  if (const auto* string = JSONCell::As<TextCell>(other)) return EqualsText(string->value);
  return false;
}

bool JSONNode::EqualsBool(bool value) const noexcept { return IsBoolean() && _cell->flag == value; }
bool JSONNode::EqualsNumber(double value) const noexcept {
  const auto* number = JSONCell::As<NumberCell>(*this);
  return number != nullptr && number->value == value;
}
bool JSONNode::EqualsText(std::string_view value) const noexcept {
  const auto* string = JSONCell::As<TextCell>(*this);
  return string != nullptr && string->value == value;
}

size_t JSONNode::HashCode() const noexcept {
  switch (Tag()) {
    case JSONNODE_TYPE::Number:
      return std::hash<double>()(static_cast<NumberCell*>(_cell)->value);
    case JSONNODE_TYPE::String:
      return std::hash<std::string>()(static_cast<TextCell*>(_cell)->value);
    case JSONNODE_TYPE::Boolean:
      return std::hash<bool>()(_cell->flag);
    case JSONNODE_TYPE::None:
    case JSONNODE_TYPE::NullValue:
      return 0;
    default:
      return std::hash<JSONCell*>()(_cell);
  }
}

// --- copies ---

namespace {

JSONNode Copied(const JSONNode& node, int depth) {
  CheckDepth(depth);
  if (const auto* array = JSONCell::As<ArrayCell>(node)) {
    const JSONArray copy;
    for (const JSONNode& item : array->items) copy.Add(Copied(item, depth + 1));
    return copy;
  }
  if (const auto* object = JSONCell::As<ObjectCell>(node)) {
    const JSONObject copy;
    for (const JSONMember& member : object->members) copy.Add(member.key, Copied(member.value, depth + 1));
    return copy;
  }
  if (const auto* number = JSONCell::As<NumberCell>(node)) return number->value;
  if (const auto* string = JSONCell::As<TextCell>(node)) return string->value;
  return node.IsBoolean() ? JSONNode(node.AsBool()) : JSONNode();
}

}  // namespace

JSONNode JSONNode::Clone() const { return Copied(*this, 0); }

// --- arrays and objects ---

JSONArray::JSONArray(std::initializer_list<JSONNode> elements) : JSONArray() {
  JSONCell::As<ArrayCell>(*this)->items.reserve(elements.size());
  for (const JSONNode& element : elements) Add(element);
}

bool JSONArray::Contains(const JSONNode& node) const noexcept {
  const auto* array = JSONCell::As<ArrayCell>(*this);
  return array != nullptr && std::ranges::find(array->items, node) != array->items.end();
}

JSONNode JSONArray::At(int index) const { return JSONCell::As<ArrayCell>(*this)->items[static_cast<size_t>(index)]; }

JSONObject::JSONObject(std::initializer_list<JSONMember> members) : JSONObject() {
  JSONCell::As<ObjectCell>(*this)->members.reserve(members.size());
  for (const JSONMember& member : members) Add(member.key, member.value);
}

void JSONObject::AddStringified(std::string_view key, const JSONNode& node) const {
  if (node != nullptr) Add(key, node.Stringified());
}

bool JSONObject::Has(std::string_view key) const {
  const auto* object = JSONCell::As<ObjectCell>(*this);
  return object != nullptr && object->Find(key) >= 0;
}

bool JSONObject::GetBool(std::string_view key, bool other) const { return Has(key) ? (*this)[key].To<bool>() : other; }

std::vector<std::string> JSONObject::Keys() const {
  std::vector<std::string> keys;
  for (const auto& [key, value] : *this) keys.push_back(key);
  return keys;
}

JSONMember JSONObject::At(int index) const {
  return JSONCell::As<ObjectCell>(*this)->members[static_cast<size_t>(index)];
}

bool JSONNode::Inline() const noexcept { return (IsArray() || IsObject()) && _cell->flag; }
void JSONNode::SetInline(bool value) const noexcept {
  if (IsArray() || IsObject()) _cell->flag = value;
}

}  // namespace vantor
