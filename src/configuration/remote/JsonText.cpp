/*
 * Lets a record keep a part of a JSON document as text. Read walks the parsed value and writes it
 * out anew, so spacing may differ from the source; Write puts the text back as it stands.
 */
#include "configuration/remote/JsonText.h"

#include "engine/types/Json.h"

namespace {

void Append(const engine::JsonValue& from, engine::JsonWriter& to) {
  switch (from.Kind()) {
    case engine::JsonKind::Null:
      return to.Null();
    case engine::JsonKind::False:
    case engine::JsonKind::True:
      return to.Bool(*from.Bool());
    case engine::JsonKind::Number:
      // Integers are tried first, since a double can't hold each one beyond 2^53: 9007199254740993
      // would become 9007199254740992.
      return from.Int() ? to.Int(*from.Int()) : to.Double(*from.Double());
    case engine::JsonKind::Text:
      return to.Text(*from.Text());
    case engine::JsonKind::Array:
      to.BeginArray();
      for (const engine::JsonValue& element : from) Append(element, to);
      return to.EndArray();
    case engine::JsonKind::Object:
      to.BeginObject();
      for (const engine::JsonValue& member : from) {
        to.Key(member.Key());
        Append(member, to);
      }
      return to.EndObject();
  }
}

}  // namespace

bool engine::ValueTypeFor<vantor::JsonText>::Read(void* value, const JsonValue& from, ReadContext&) const {
  JsonWriter text;
  Append(from, text);
  static_cast<vantor::JsonText*>(value)->text = text.TakeResult();
  return true;
}

void engine::ValueTypeFor<vantor::JsonText>::Write(const void* value, JsonWriter& to) const {
  // The text goes in unchecked, so whoever sets it must see that it is valid JSON.
  to.Raw(static_cast<const vantor::JsonText*>(value)->text);
}
