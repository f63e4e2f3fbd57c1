#pragma once

#include "engine/picture/Material.h"
#include "engine/types/ValueTypes.h"

namespace engine {

// Values by name, as materials are authored: numbers, lists of up to four, colours as "#rrggbb", or ids of textures.
struct MaterialValues {
  struct Entry {
    std::string name;
    Vector4 numbers;
    Ptr<Texture> texture;
  };
  std::vector<Entry> entries;
};

template <>
struct ValueTypeFor<MaterialValues> : PlainType<MaterialValues> {
  std::string Name() const override { return "material values"; }
  bool Read(void* value, const JsonValue& from, ReadContext& context) const override;
  void Write(const void* value, JsonWriter& to) const override;
};

// A material that is described in content/ as Name.material.json:
// {"shader": "Lit", "values": {"_BaseColor": "#ffcc00", "_MainTex": "ground/Sand"}}.
class AuthoredMaterial : public Material {
 public:
  static void Describe(TypeBuilder& type);
  AuthoredMaterial() : Material("Lit") {}

 private:
  void Apply();
  std::string _shaderName = "Lit";
  int _order = 0;
  MaterialValues _values;
};

}  // namespace engine
