#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

class JsonDocument;

struct JsonLimits {
  int depth = 128;
  size_t size = 256u << 20;  // bytes of text
  bool comments = false;     // allows // and /* */ comments and a comma after the last element, for authored files
};

enum class JsonKind : uint8_t { Null, False, True, Number, Text, Array, Object };

// A place in a parsed document. It is a small handle: copy it, and keep the document. An absent one (a member that
// isn't there) answers Null and has no members.
class JsonValue {
 public:
  JsonValue() = default;

  bool Exists() const noexcept { return _document != nullptr; }
  JsonKind Kind() const noexcept;
  bool IsNull() const noexcept { return Kind() == JsonKind::Null; }
  bool IsObject() const noexcept { return Kind() == JsonKind::Object; }
  bool IsArray() const noexcept { return Kind() == JsonKind::Array; }
  bool IsText() const noexcept { return Kind() == JsonKind::Text; }
  bool IsNumber() const noexcept { return Kind() == JsonKind::Number; }
  bool IsBool() const noexcept { return Kind() == JsonKind::True || Kind() == JsonKind::False; }

  // Each answers none when the value is of another kind, and for whole numbers also when it isn't one or doesn't fit.
  std::optional<bool> Bool() const noexcept;
  std::optional<double> Double() const noexcept;
  std::optional<int64_t> Int() const noexcept;
  std::optional<uint64_t> UInt() const noexcept;
  std::optional<std::string_view> Text() const noexcept;
  std::string TextOr(std::string_view other) const { return std::string(Text().value_or(other)); }

  size_t Size() const noexcept;                                // elements or members
  JsonValue operator[](std::string_view name) const noexcept;  // the first member of that name
  JsonValue operator[](size_t index) const noexcept;
  int Line() const noexcept;  // counted from 1; 0 for an absent value

  // Elements of an array, values of an object in the order of the text; Key() of such a value is its name.
  class Iterator {
   public:
    JsonValue operator*() const noexcept;
    Iterator& operator++() noexcept;
    bool operator==(const Iterator& other) const noexcept { return _index == other._index; }

   private:
    friend class JsonValue;
    Iterator(const JsonDocument* document, uint32_t index, bool keys) noexcept
        : _document(document), _index(index), _keys(keys) {}
    const JsonDocument* _document;
    uint32_t _index;
    bool _keys;
  };
  Iterator begin() const noexcept;
  Iterator end() const noexcept;
  std::string_view Key() const noexcept;  // of a member that came from iterating or from a look-up

 private:
  friend class JsonDocument;
  JsonValue(const JsonDocument* document, uint32_t index, uint32_t key) noexcept
      : _document(document), _index(index), _key(key) {}

  const JsonDocument* _document = nullptr;
  uint32_t _index = 0;
  uint32_t _key = 0;  // index of the key's node, 0 for none
};

// A parsed text. Values point into it.
class JsonDocument {
 public:
  // Throws FormatError with line and column.
  explicit JsonDocument(std::string text, const JsonLimits& limits = {});
  JsonDocument(const JsonDocument&) = delete;
  JsonDocument& operator=(const JsonDocument&) = delete;
  JsonValue Root() const noexcept { return {this, 1, 0}; }

 private:
  friend class JsonValue;
  friend class JsonParser;
  struct Node {
    JsonKind kind;
    uint32_t line;
    uint32_t next;   // the node after this one and all that it contains
    uint32_t count;  // elements, members, or bytes of text
    size_t offset;   // of text, in _text: strings are decoded in place
  };
  std::string _text;
  std::vector<Node> _nodes;
};

// Writes compact JSON, or indented for people.
class JsonWriter {
 public:
  explicit JsonWriter(bool indented = false) : _indented(indented) {}

  void BeginObject() { Open('{'); }
  void EndObject() { Close('}'); }
  void BeginArray() { Open('['); }
  void EndArray() { Close(']'); }
  void Key(std::string_view name);
  void Text(std::string_view text);
  void Bool(bool value);
  void Int(int64_t value);
  void UInt(uint64_t value);
  void Double(double value);  // what JSON has no word for is written as null
  void Float(float value);
  void Null();
  void Raw(std::string_view json);

  const std::string& Result() const noexcept { return _text; }
  std::string TakeResult() { return std::move(_text); }

 private:
  void Open(char bracket);
  void Close(char bracket);
  void BeforeValue();
  void NewLine();

  std::string _text;
  bool _indented;
  bool _first = true;  // nothing stands yet in the open bracket
  bool _afterKey = false;
  int _depth = 0;
};

// With quotes; control characters, quotes and backslashes escaped, everything else as it is.
void AppendJsonText(std::string& to, std::string_view text);

}  // namespace engine
