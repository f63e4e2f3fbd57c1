#pragma once

#include <concepts>
#include <cstdint>
#include <initializer_list>
#include <iterator>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

#include "engine/types/Enum.h"

namespace engine {
class Value;
}

namespace vantor {

class JSONArray;
class JSONItem;
class JSONObject;
struct JSONCell;

ENGINE_ENUM_AS(JSONNODE_TYPE, uint8_t, Array = 1, Object, String, Number, NullValue, Boolean, None, Binary);
ENGINE_ENUM(JSON_TEXTMODE, Compact, Indent);

template <class T>
concept JSONPlain = std::is_arithmetic_v<T> && !std::same_as<T, char>;

// A node of a JSON tree: a text, a number, a truth value, null, an array or an object.
//
//   JSONObject body{{"name", "Ann"}, {"scores", JSONArray{1, 2.5}}};
//   body["name"] = "Bob";
//   body["wagon"]["level"] = 3;  // makes what is missing
//   body["wagon"]["level"].AsInt();
//   if (JSONNode wagon = body["wagon"]; wagon != nullptr) Send(wagon.ToString());
//
// JSONNode is a handle. Copies are the same node, so a change through one is seen through all, and in every tree that
// has it; Clone makes a node of its own. One tree belongs to one thread at a time.
//
// Nothing here fails for what is missing or of another kind: such an item reads as a placeholder, which equals nullptr
// and answers 0, false and empty text. Reading it with AsInt, AsFloat, AsDouble, AsBool, AsArray or AsObject makes the
// item; To doesn't. Containers never take null, and objects take neither empty names nor new members with empty text.
class JSONNode {
 public:
  // Deeper trees are neither read nor written: that is an error.
  static constexpr int kMaxDepth = 1000;
  static constexpr size_t kMaxTextSize = 64u << 20;

  JSONNode() noexcept = default;
  JSONNode(std::nullptr_t) noexcept {}
  JSONNode(std::string text);
  JSONNode(std::string_view text) : JSONNode(std::string(text)) {}
  JSONNode(const char* text) : JSONNode(std::string(text)) {}
  template <JSONPlain T>
  JSONNode(T value) {
    if constexpr (std::same_as<T, bool>) {
      _cell = NewBool(value);
    } else {
      _cell = NewNumber(static_cast<double>(value));
    }
  }
  // What a boxed number, text or truth value holds; no node for anything else.
  static JSONNode FromObject(const engine::Value& value);
  static JSONNode FromObject(JSONNode node) { return node; }

  JSONNode(const JSONNode& other) noexcept : _cell(other._cell) {
    if (_cell != nullptr) Retain(_cell);
  }
  JSONNode(JSONNode&& other) noexcept : _cell(std::exchange(other._cell, nullptr)) {}
  ~JSONNode() {
    if (_cell != nullptr) Release(_cell);
  }
  JSONNode& operator=(JSONNode other) & noexcept {
    std::swap(_cell, other._cell);
    return *this;
  }

  // Reads lenient JSON: unquoted words are texts, brackets may be left open. No node when there is no array or object
  // in the text. Throws FormatError for a bracket too many, a quote without its partner and a broken escape.
  static JSONNode Parse(std::string_view text);
  // A deep copy.
  JSONNode Clone() const;

  JSONNODE_TYPE Tag() const noexcept;
  bool IsString() const noexcept { return Tag() == JSONNODE_TYPE::String; }
  bool IsNumber() const noexcept { return Tag() == JSONNODE_TYPE::Number; }
  bool IsBoolean() const noexcept { return Tag() == JSONNODE_TYPE::Boolean; }
  bool IsNull() const noexcept { return Tag() == JSONNODE_TYPE::NullValue; }
  bool IsArray() const noexcept { return Tag() == JSONNODE_TYPE::Array; }
  bool IsObject() const noexcept { return Tag() == JSONNODE_TYPE::Object; }
  bool IsBinary() const noexcept { return Tag() == JSONNODE_TYPE::Binary; }

  // --- the value ---

  // The text of a text, number or truth value; compact JSON of an array or object.
  std::string Value() const;
  // Keeps the kind: a text that a number or truth value can't be read from is ignored.
  void SetValue(std::string_view text) const;
  std::string Stringified() const { return Value(); }

  double AsDouble() const;
  int AsInt() const;
  int64_t AsLong() const;
  float AsFloat() const { return static_cast<float>(AsDouble()); }
  std::string AsString() const { return Value(); }
  bool AsBool() const;  // of a text that is neither true nor false: whether there is any
  JSONArray AsArray() const;
  JSONObject AsObject() const;
  void SetAsDouble(double value) const;
  void SetAsInt(int value) const { SetAsDouble(value); }
  void SetAsLong(int64_t value) const { SetAsDouble(static_cast<double>(value)); }
  void SetAsFloat(float value) const { SetAsDouble(value); }
  void SetAsString(std::string_view value) const { SetValue(value); }
  void SetAsBool(bool value) const;

  // The plain value; that of nothing is 0, false, empty text or an absent optional text.
  template <class T>
  T To() const {
    if (*this == nullptr) return T{};
    if constexpr (std::same_as<T, bool>) {
      return AsBool();
    } else if constexpr (std::floating_point<T>) {
      return static_cast<T>(AsDouble());
    } else if constexpr (std::integral<T>) {
      return static_cast<T>(AsLong());
    } else {
      return Value();
    }
  }

  // --- items ---

  // Items can be written: node["name"] = value. A position beyond the end of an array appends.
  JSONItem operator[](int index) const;
  JSONItem operator[](std::string_view key) const;
  int Count() const noexcept;
  // A list of its own, of the elements or the values.
  std::vector<JSONNode> Children() const;

  void Add(std::string_view key, JSONNode node) const;  // an array needs no key
  void Add(JSONNode node) const;
  const JSONNode& Accumulate(std::string_view key, JSONNode node) const;
  const JSONNode& SafeAccumulate(std::string_view key, JSONNode node) const;
  // The removed node; none when there is no such.
  JSONNode Remove(std::string_view key) const;
  JSONNode Remove(int index) const;
  template <std::derived_from<JSONNode> Node>
  JSONNode Remove(const Node& node) const {
    return RemoveNode(node);
  }

  // --- text ---

  std::string ToString() const;
  std::string ToString(int indentStep) const;
  void WriteToStringBuilder(std::string& to, int indent, int indentStep, JSON_TEXTMODE mode) const;
  // Without quotes around it. Control characters without a short escape stay as they are.
  static void Escape(std::string& to, std::string_view text);
  // Whether an array or object is written in one line even in an indented text.
  bool Inline() const noexcept;
  void SetInline(bool value) const noexcept;

  // Missing, null and no node are equal. Numbers and texts are compared by value, everything else by identity.
  friend bool operator==(const JSONNode& a, const JSONNode& b) noexcept { return a.Equals(b); }
  friend bool operator==(const JSONNode& a, std::nullptr_t) noexcept { return a.IsNothing(); }
  template <JSONPlain T>
  friend bool operator==(const JSONNode& a, T b) noexcept {
    if constexpr (std::same_as<T, bool>) {
      return a.EqualsBool(b);
    } else {
      return a.EqualsNumber(static_cast<double>(b));
    }
  }
  template <std::convertible_to<std::string_view> T>
  friend bool operator==(const JSONNode& a, const T& b) noexcept {
    return a.EqualsText(b);
  }
  size_t HashCode() const noexcept;

 protected:
  explicit JSONNode(JSONCell* cell) noexcept : _cell(cell) {}

 private:
  friend struct JSONCell;
  static JSONCell* NewBool(bool value);
  static JSONCell* NewNumber(double value);
  static void Retain(JSONCell* cell) noexcept;
  static void Release(JSONCell* cell) noexcept;
  bool IsNothing() const noexcept;
  bool Equals(const JSONNode& other) const noexcept;
  bool EqualsBool(bool value) const noexcept;
  bool EqualsNumber(double value) const noexcept;
  bool EqualsText(std::string_view value) const noexcept;
  JSONNode RemoveNode(const JSONNode& node) const;

  JSONCell* _cell = nullptr;
};

// An item of an array or object, as [] answers it: a node, and a place that can be written in the same expression. Keep
// it as a JSONNode.
class JSONItem : public JSONNode {
 public:
  JSONItem(const JSONItem&) = delete;
  void operator=(JSONNode value) && { Write(std::move(value)); }
  void operator=(const JSONItem& value) && { Write(value); }

 private:
  friend class JSONNode;
  explicit JSONItem(JSONCell* cell) noexcept : JSONNode(cell) {}
  JSONItem(const JSONNode& node, JSONCell* container, int index) noexcept
      : JSONNode(node), _container(container), _index(index) {}
  void Write(JSONNode value) const;

  JSONCell* _container = nullptr;  // none for a placeholder, which knows its place itself
  int _index = 0;
};

class JSONString : public JSONNode {
 public:
  JSONString(std::string text) : JSONNode(std::move(text)) {}
};
class JSONNumber : public JSONNode {
 public:
  JSONNumber(double value) : JSONNode(value) {}
};
class JSONBool : public JSONNode {
 public:
  JSONBool(bool value) : JSONNode(value) {}
};
class JSONNull : public JSONNode {
 public:
  JSONNull();
};

struct JSONMember {
  std::string key;
  JSONNode value;
};

// Walks by position, so that items may be added and removed meanwhile.
template <class Container>
class JSONIterator {
 public:
  explicit JSONIterator(const Container& container) : _container(container) {}
  auto operator*() const { return _container.At(_index); }
  JSONIterator& operator++() noexcept {
    ++_index;
    return *this;
  }
  bool operator==(std::default_sentinel_t) const noexcept { return _index >= _container.Count(); }

 private:
  Container _container;
  int _index = 0;
};

class JSONArray : public JSONNode {
 public:
  JSONArray();
  // Braces around nothing but a JSONArray are that array itself; to put it into another one, Add it.
  JSONArray(std::initializer_list<JSONNode> elements);

  bool Contains(const JSONNode& node) const noexcept;
  JSONIterator<JSONArray> begin() const { return JSONIterator(*this); }
  std::default_sentinel_t end() const noexcept { return {}; }

 private:
  friend class JSONNode;
  friend class JSONIterator<JSONArray>;
  explicit JSONArray(const JSONNode& node) noexcept : JSONNode(node) {}
  JSONNode At(int index) const;
};

// Members keep the order in which they were first added.
class JSONObject : public JSONNode {
 public:
  JSONObject();
  JSONObject(std::initializer_list<JSONMember> members);

  // Adds the JSON text of a node, as a text.
  void AddStringified(std::string_view key, const JSONNode& node) const;
  bool Has(std::string_view key) const;
  bool GetBool(std::string_view key, bool other) const;
  std::vector<std::string> Keys() const;
  // for (const auto& [key, value] : object)
  JSONIterator<JSONObject> begin() const { return JSONIterator(*this); }
  std::default_sentinel_t end() const noexcept { return {}; }

 private:
  friend class JSONNode;
  friend class JSONIterator<JSONObject>;
  explicit JSONObject(const JSONNode& node) noexcept : JSONNode(node) {}
  JSONMember At(int index) const;
};

struct JSON {
  static JSONNode Parse(std::string_view text) { return JSONNode::Parse(text); }
};

}  // namespace vantor

template <>
struct std::hash<vantor::JSONNode> {
  size_t operator()(const vantor::JSONNode& node) const noexcept { return node.HashCode(); }
};
