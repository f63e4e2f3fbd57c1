/*
 * Reads a material's named values from JSON, writes them back and sets them on the material. The
 * form of a value decides what it is: a number, a list, a text with # for a colour, or else a
 * reference to a texture. Only Apply(), which runs after reading, compares the names with the
 * shader.
 */
#include "engine/picture/AuthoredMaterial.h"

#include "engine/picture/Texture.h"
#include "engine/types/Describe.h"
#include "engine/types/Json.h"

namespace engine {

bool ValueTypeFor<MaterialValues>::Read(void* value, const JsonValue& from, ReadContext& context) const {
  if (!from.IsObject()) {
    context.Problem(from, "Material values are an object.");
    return false;
  }
  auto& entries = static_cast<MaterialValues*>(value)->entries;
  for (const JsonValue member : from) {
    MaterialValues::Entry& entry = entries.emplace_back();
    entry.name = member.Key();
    if (const auto number = member.Double()) {
      entry.numbers.x = static_cast<float>(*number);
    } else if (member.IsArray()) {
      float* const parts[] = {&entry.numbers.x, &entry.numbers.y, &entry.numbers.z, &entry.numbers.w};
      // A shorter list leaves the other parts as they were, further members are ignored, and what
      // isn't a number counts as 0.
      for (size_t i = 0; i < 4 && i < member.Size(); ++i) {
        *parts[i] = static_cast<float>(member[i].Double().value_or(0));
      }
    } else if (member.TextOr("").starts_with('#')) {
      Color color;
      if (!TypeOf<Color>().Read(&color, member, context)) continue;
      entry.numbers = {color.r, color.g, color.b, color.a};
    } else {
      entry.texture = As<Texture>(context.Resolve(member, TypeInfoOf<Texture>()));
    }
  }
  return true;
}

void ValueTypeFor<MaterialValues>::Write(const void* value, JsonWriter& to) const {
  to.BeginObject();
  for (const MaterialValues::Entry& entry : static_cast<const MaterialValues*>(value)->entries) {
    to.Key(entry.name);
    // A texture goes before numbers. The authored form isn't kept: single numbers and colours are
    // also written as a Vector4.
    if (entry.texture) {
      to.Text(entry.texture->ReferenceText());
    } else {
      TypeOf<Vector4>().Write(&entry.numbers, to);
    }
  }
  to.EndObject();
}

void AuthoredMaterial::Describe(TypeBuilder& type) {
  type.Class<AuthoredMaterial>()
      .Base<Material>()
      .Field("shader", &AuthoredMaterial::_shaderName)
      .Field("order", &AuthoredMaterial::_order)
      .Field("values", &AuthoredMaterial::_values)
      .AfterRead(&AuthoredMaterial::Apply);
}

void AuthoredMaterial::Apply() {
  // The shader comes first, since Has() below is to answer for the new one.
  SetShader(_shaderName);
  SetOrder(_order);
  for (const MaterialValues::Entry& entry : _values.entries) {
    const ValueName name{std::string_view(entry.name)};
    // Values before the unknown one have been set by then.
    if (!Has(name)) throw FormatError("The shader " + _shaderName + " has no value " + entry.name + ".");
    if (entry.texture) {
      SetTexture(name, entry.texture);
    } else {
      SetVector(name, entry.numbers);
    }
  }
}

}  // namespace engine
