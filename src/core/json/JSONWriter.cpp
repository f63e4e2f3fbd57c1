/*
 * Turns a JSON tree into text by walking it recursively and appending to one string of the caller.
 * Write chooses the form by the node's tag; arrays and objects call it again for their children,
 * one indent step wider and one level deeper. Both forms of ToString go through
 * WriteToStringBuilder, which starts the walk.
 */
#include <array>
#include <cmath>

#include "core/json/JSONCell.h"
#include "engine/base/Error.h"

namespace vantor {

// Bounds the recursion of the writer. Only arrays and objects call it, and the root counts as
// depth 1, so exactly kMaxDepth containers may stand in one another.
void CheckDepth(int depth) {
  if (depth > JSONNode::kMaxDepth) throw engine::InvalidOperationError("A JSON tree is nested too deeply.");
}

namespace {

// The letter after the backslash, or 0 for what is written as it is.
constexpr auto kEscapes = [] {
  // What isn't named below stays 0 and is copied unchanged, the bytes of longer UTF-8 characters
  // among them.
  std::array<char, 256> escapes{};
  escapes['\b'] = 'b';
  escapes['\t'] = 't';
  escapes['\n'] = 'n';
  escapes['\f'] = 'f';
  escapes['\r'] = 'r';
  escapes['"'] = '"';
  escapes['\\'] = '\\';
  return escapes;
}();

class JSONWriter {
 public:
  JSONWriter(std::string& to, int indentStep) : _to(to), _step(indentStep) {}

  void Write(const JSONNode& node, int indent, bool indented, int depth) {
    switch (node.Tag()) {
      case JSONNODE_TYPE::Array:
        return Array(*JSONCell::As<ArrayCell>(node), indent, indented, depth);
      case JSONNODE_TYPE::Object:
        return Object(*JSONCell::As<ObjectCell>(node), indent, indented, depth);
      case JSONNODE_TYPE::String:
        return Text(JSONCell::As<TextCell>(node)->value);
      case JSONNODE_TYPE::Number:
        return Number(JSONCell::As<NumberCell>(node)->value);
      case JSONNODE_TYPE::Boolean:
        _to += JSONCell::Of(node)->flag ? "true" : "false";
        return;
      default:
        _to += "null";
    }
  }

 private:
  void Array(const ArrayCell& array, int indent, bool indented, int depth) {
    CheckDepth(depth);
    // A container with the flag is written on one line, and so is all that it holds, because the
    // children get this narrowed value.
    indented = indented && !array.flag;
    _to += '[';
    bool first = true;
    for (const JSONNode& item : array.items) {
      if (!std::exchange(first, false)) _to += ',';
      if (indented) NewLine(indent + _step);
      Write(item, indent + _step, indented, depth + 1);
    }
    // An empty array gets this line break too, so its brackets stand on two lines.
    if (indented) NewLine(indent);
    _to += ']';
  }

  void Object(const ObjectCell& object, int indent, bool indented, int depth) {
    CheckDepth(depth);
    indented = indented && !object.flag;
    _to += '{';
    bool first = true;
    for (const JSONMember& member : object.members) {
      if (!std::exchange(first, false)) _to += ',';
      if (indented) NewLine(indent + _step);
      Text(member.key);
      _to += indented ? " : " : ":";
      Write(member.value, indent + _step, indented, depth + 1);
    }
    if (indented) NewLine(indent);
    _to += '}';
  }

  void Text(std::string_view text) {
    _to += '"';
    JSONNode::Escape(_to, text);
    _to += '"';
  }

  // JSON has no word for infinity and for what is no number.
  void Number(double value) {
    if (std::isfinite(value)) {
      AppendNumber(_to, value);
    } else {
      _to += "null";
    }
  }

  void NewLine(int indent) {
    _to += '\n';
    // The indent must not be negative: the cast would make a huge count of it.
    _to.append(static_cast<size_t>(indent), ' ');
  }

  std::string& _to;
  int _step;
};

}  // namespace

// Copies the stretches between escaped characters whole. For a"b the quote at 1 appends a, then
// the backslash and the quote; written becomes 2, and the last append adds b.
void JSONNode::Escape(std::string& to, std::string_view text) {
  size_t written = 0;
  for (size_t i = 0; i < text.size(); ++i) {
    const char escape = kEscapes[static_cast<unsigned char>(text[i])];
    if (escape == 0) continue;
    to.append(text, written, i - written);
    to += '\\';
    to += escape;
    written = i + 1;
  }
  to.append(text, written);
}

// Appends behind what the string already has. The indent counts from the second line on, as the
// caller has placed the first.
void JSONNode::WriteToStringBuilder(std::string& to, int indent, int indentStep, JSON_TEXTMODE mode) const {
  JSONWriter(to, indentStep).Write(*this, indent, mode == JSON_TEXTMODE::Indent, 1);
}

std::string JSONNode::ToString() const {
  std::string text;
  WriteToStringBuilder(text, 0, 0, JSON_TEXTMODE::Compact);
  return text;
}

std::string JSONNode::ToString(int indentStep) const {
  std::string text;
  WriteToStringBuilder(text, 0, indentStep, JSON_TEXTMODE::Indent);
  return text;
}

}  // namespace vantor
