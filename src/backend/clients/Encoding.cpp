/*
 * Turns request entries into text for forms, queries and plain pairs, and masks token values in a
 * text. The three encoders share Joined and Append and differ only in their Code table and in
 * whether names are encoded.
 */
#include "backend/clients/Encoding.h"

#include <strings.h>

#include <algorithm>

#include "backend/clients/RequestEntries.h"

namespace vantor {

namespace {

struct Code {
  std::string_view marks;  // that stay as they are
  std::string_view blank;
  const char* digits;
};
constexpr Code kForm{"*-._", "+", "0123456789ABCDEF"};
constexpr Code kQuery{"()*-._~", "+", "0123456789abcdef"};
constexpr Code kPairs{"()*-._~", "%20", "0123456789abcdef"};

bool IsLetterOrDigit(char c) { return (c >= '0' && c <= '9') || (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z'); }

void Append(std::string& to, std::string_view text, const Code& code) {
  for (const char c : text) {
    if (IsLetterOrDigit(c) || code.marks.find(c) != code.marks.npos) {
      to += c;
    } else if (c == ' ') {
      to += code.blank;
    } else {
      // A plain char may be signed, and a negative one would index outside the digits. Byte 0xC3
      // becomes %C3 in a form and %c3 in the others.
      const auto byte = static_cast<unsigned char>(c);
      ((to += '%') += code.digits[byte >> 4]) += code.digits[byte & 15];
    }
  }
}

std::string Joined(const RequestEntries& entries, const Code& code, bool areNamesEncoded) {
  std::string text;
  for (const auto& [name, value] : entries) {
    // Every entry adds at least its equals sign, so the text is empty only before the first.
    if (!text.empty()) text += '&';
    if (areNamesEncoded) {
      Append(text, name, code);
    } else {
      text += name;
    }
    text += '=';
    Append(text, value, code);
  }
  return text;
}

}  // namespace

std::string FormEncoded(const RequestEntries& entries) { return Joined(entries, kForm, true); }
std::string QueryEncoded(const RequestEntries& entries) { return Joined(entries, kQuery, false); }
std::string PairsEncoded(const RequestEntries& entries) { return Joined(entries, kPairs, true); }

// Copies the text but puts three stars for what follows a name containing token, in any case:
// accessToken=a1b2&x=1 becomes accessToken=***&x=1.
std::string WithoutTokens(std::string_view text) {
  constexpr std::string_view kName = "token", kBetween = " \t\r\n\"'\\:=";
  std::string result;
  size_t at = 0;
  while (at < text.size()) {
    // The length is bounded because a view needn't end in a null; the second check turns down a
    // mere beginning such as tok at the end.
    if (strncasecmp(text.data() + at, kName.data(), std::min(kName.size(), text.size() - at)) != 0 ||
        text.size() - at < kName.size()) {
      result += text[at++];
      continue;
    }
    size_t end = at + kName.size();
    while (end < text.size() && (IsLetterOrDigit(text[end]) || text[end] == '_')) ++end;
    const size_t value = std::min(text.find_first_not_of(kBetween, end), text.size());
    result += text.substr(at, value - at);
    at = value;
    // Without a colon or equals sign it is plain prose, as in "token expired", and stays.
    if (text.substr(end, value - end).find_first_of(":=") == text.npos) continue;
    at = std::min(text.find_first_of("\"'\\,&}<> \t\r\n", value), text.size());
    if (at > value) result += "***";
  }
  return result;
}

}  // namespace vantor
