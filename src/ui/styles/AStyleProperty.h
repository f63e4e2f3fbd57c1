#pragma once

#include <span>

#include "engine/scene/Component.h"

namespace vantor {

// A value, or a few that belong together, that a style writes into a component of one part: a colour, a font size.
// Kinds derive from StyleProperty below.
class AStyleProperty : public engine::Shared {
 public:
  static void Describe(engine::TypeBuilder& type);

  // Nothing happens to none, and to a component that it doesn't know.
  virtual void Apply(engine::Component* component) const = 0;
  virtual engine::Ptr<AStyleProperty> Clone() const = 0;

  virtual const engine::TypeInfo& Kind() const = 0;
  virtual std::span<const engine::TypeInfo* const> SupportedComponents() const = 0;
};

template <class TProperty, std::derived_from<engine::Component>... TComponents>
class StyleProperty : public AStyleProperty {
 public:
  engine::Ptr<AStyleProperty> Clone() const override {
    return engine::New<TProperty>(static_cast<const TProperty&>(*this));
  }
  const engine::TypeInfo& Kind() const override { return engine::TypeInfoOf<TProperty>(); }
  std::span<const engine::TypeInfo* const> SupportedComponents() const override {
    static const engine::TypeInfo* const kinds[] = {&engine::TypeInfoOf<TComponents>()...};
    return kinds;
  }
};

}  // namespace vantor
