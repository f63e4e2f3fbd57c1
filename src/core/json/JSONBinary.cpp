#include "core/json/JSONBinary.h"

#include <bit>
#include <cstring>

#include "core/json/JSONCell.h"
#include "engine/base/Base64.h"
#include "engine/base/Error.h"
#include "engine/system/Files.h"

namespace vantor {

// A tag, then: the count and the items; the length and the bytes of a text; a double; a truth value. Keys are texts
// without a tag.
static_assert(std::endian::native == std::endian::little);

namespace {

template <class T>
void Put(std::string& to, T value) {
  to.append(reinterpret_cast<const char*>(&value), sizeof value);
}

// The length has seven bits in each byte, the lowest first; the eighth tells that more follow.
void PutText(std::string& to, std::string_view text) {
  size_t length = text.size();
  for (; length >= 0x80; length >>= 7) to += static_cast<char>(length | 0x80);
  to += static_cast<char>(length);
  to += text;
}

void Write(std::string& to, const JSONNode& node, int depth) {
  CheckDepth(depth);
  if (node.Tag() == JSONNODE_TYPE::None) return;
  Put(to, node.Tag());
  if (const auto* array = JSONCell::As<ArrayCell>(node)) {
    Put(to, static_cast<int32_t>(array->items.size()));
    for (const JSONNode& item : array->items) Write(to, item, depth + 1);
  } else if (const auto* object = JSONCell::As<ObjectCell>(node)) {
    Put(to, static_cast<int32_t>(object->members.size()));
    for (const JSONMember& member : object->members) {
      PutText(to, member.key);
      Write(to, member.value, depth + 1);
    }
  } else if (const auto* string = JSONCell::As<TextCell>(node)) {
    PutText(to, string->value);
  } else if (const auto* number = JSONCell::As<NumberCell>(node)) {
    Put(to, number->value);
  } else if (node.IsBoolean()) {
    Put(to, node.AsBool());
  }
}

class Reader {
 public:
  explicit Reader(std::string_view bytes) : _rest(bytes) {}

  JSONNode Node(int depth) {
    CheckDepth(depth);
    const auto tag = Get<JSONNODE_TYPE>();
    switch (tag) {
      case JSONNODE_TYPE::Array: {
        const JSONArray array;
        for (auto count = Get<int32_t>(); count > 0; --count) array.Add(Node(depth + 1));
        return array;
      }
      case JSONNODE_TYPE::Object: {
        const JSONObject object;
        for (auto count = Get<int32_t>(); count > 0; --count) {
          const std::string_view key = Text();
          object.Add(key, Node(depth + 1));
        }
        return object;
      }
      case JSONNODE_TYPE::String:
        return Text();
      case JSONNODE_TYPE::Number:
        return Get<double>();
      case JSONNODE_TYPE::NullValue:
        return nullptr;
      case JSONNODE_TYPE::Boolean:
        return Get<uint8_t>() != 0;
      default:
        throw engine::FormatError("Error deserializing JSON. Unknown tag: " + engine::EnumText(tag));
    }
  }

 private:
  std::string_view Take(size_t size) {
    if (size > _rest.size()) throw engine::FormatError("Error deserializing JSON. The data ends too early.");
    const std::string_view taken = _rest.substr(0, size);
    _rest.remove_prefix(size);
    return taken;
  }
  template <class T>
  T Get() {
    T value;
    std::memcpy(&value, Take(sizeof value).data(), sizeof value);
    return value;
  }
  std::string_view Text() {
    size_t length = 0;
    for (int shift = 0; shift < 35; shift += 7) {
      const auto byte = Get<uint8_t>();
      length |= static_cast<size_t>(byte & 0x7F) << shift;
      if (byte < 0x80) return Take(length);
    }
    throw engine::FormatError("Error deserializing JSON. A text has no length.");
  }

  std::string_view _rest;
};

}  // namespace

std::string Serialize(const JSONNode& node) {
  std::string bytes;
  Write(bytes, node, 0);
  return bytes;
}

JSONNode Deserialize(std::string_view bytes) { return Reader(bytes).Node(0); }

void SaveToFile(const JSONNode& node, const std::filesystem::path& file) { engine::WriteFile(file, Serialize(node)); }

JSONNode LoadFromFile(const std::filesystem::path& file) {
  const auto bytes = engine::ReadBytes(file);
  if (!bytes) throw engine::FileError("There is no file " + file.string());
  return Deserialize(*bytes);
}

std::string SaveToBase64(const JSONNode& node) { return engine::ToBase64(Serialize(node)); }

JSONNode LoadFromBase64(std::string_view text) {
  const auto bytes = engine::FromBase64(text);
  if (!bytes) throw engine::FormatError("Error deserializing JSON. The text is not base64.");
  return Deserialize(*bytes);
}

}  // namespace vantor
