#pragma once

#include <span>

#include "devtools/inspector/ExposeAttributes.h"
#include "engine/types/Object.h"
#include "engine/types/Type.h"

namespace vantor {

// A member that developers see, apart from the objects that have it. Rows, favourites and commands share it.
class ParentExposedRepresentation : public engine::Shared {
 public:
  using Values = std::vector<engine::Value>;

  const engine::TypeInfo& type;  // the exposed class; a base may have the member
  const bool isStatic;

  virtual const std::string& Name() const = 0;
  virtual const ParentExposeAttribute& exposeAttribute() const = 0;
  virtual const ParentEditableExposeAttribute* editableExposeAttribute() const { return nullptr; }
  // Under which it is listed and completed.
  std::string GroupName() const;
  std::string GetFavoriteKey() const { return "favorite-" + type.FullName() + "." + Name(); }

  // The object is none for static members. Set changes the value to the first one given, or calls the command with all.
  virtual void Set(engine::Object* instance, const Values& parameters) const = 0;
  virtual Values Get(engine::Object* instance) const = 0;
  bool IsSecret() const { return editableExposeAttribute() != nullptr && editableExposeAttribute()->Secret; }
  // As it stands in a command line, with its present values: Name(value,value). That of a secret is its name alone.
  std::string GetCommandKey(engine::Object* instance) const;

 protected:
  ParentExposedRepresentation(const engine::TypeInfo& exposed, const engine::TypeInfo& owner, bool isStaticMember)
      : type(exposed), isStatic(isStaticMember), _owner(owner) {}
  void* OwnerIn(engine::Object* instance) const { return isStatic ? nullptr : _owner.From(instance); }

 private:
  const engine::TypeInfo& _owner;  // the class that describes the member
};

class ExposedValueRepresentation : public ParentExposedRepresentation {
 public:
  virtual const engine::ValueType& ValueType() const = 0;
  virtual bool CanWrite() const = 0;
  const ParentExposeAttribute& exposeAttribute() const override { return _attribute; }
  const ParentEditableExposeAttribute* editableExposeAttribute() const override { return &_attribute; }

 protected:
  ExposedValueRepresentation(const engine::TypeInfo& exposed, const engine::TypeInfo& owner, bool isStaticMember,
                             ParentEditableExposeAttribute attribute)
      : ParentExposedRepresentation(exposed, owner, isStaticMember), _attribute(std::move(attribute)) {}

 private:
  const ParentEditableExposeAttribute _attribute;
};

class ExposedFieldRepresentation : public ExposedValueRepresentation {
 public:
  ExposedFieldRepresentation(const engine::TypeInfo& exposed, const engine::TypeInfo& owner,
                             const engine::FieldInfo& member);
  const engine::FieldInfo& field;

  const std::string& Name() const override { return field.name; }
  const engine::ValueType& ValueType() const override { return *field.type; }
  bool CanWrite() const override { return true; }
  void Set(engine::Object* instance, const Values& parameters) const override;
  Values Get(engine::Object* instance) const override;
};

class ExposedPropertyRepresentation : public ExposedValueRepresentation {
 public:
  ExposedPropertyRepresentation(const engine::TypeInfo& exposed, const engine::TypeInfo& owner,
                                const engine::PropertyInfo& member);
  const engine::PropertyInfo& property;

  const std::string& Name() const override { return property.name; }
  const engine::ValueType& ValueType() const override { return *property.type; }
  bool CanWrite() const override { return static_cast<bool>(property.set); }
  void Set(engine::Object* instance, const Values& parameters) const override;  // throws when it can only be read
  Values Get(engine::Object* instance) const override;
};

class ExposedMethodRepresentation : public ParentExposedRepresentation {
 public:
  ExposedMethodRepresentation(const engine::TypeInfo& exposed, const engine::TypeInfo& owner,
                              const engine::OperationInfo& member, const engine::Options& marked);
  const engine::OperationInfo& method;

  const std::string& Name() const override { return method.name; }
  const ParentExposeAttribute& exposeAttribute() const override { return _attribute; }
  void Set(engine::Object* instance, const Values& parameters) const override;
  // What a command line begins with: zeros, False and empty texts.
  Values Get(engine::Object*) const override { return _parameters; }

 private:
  const ParentExposeAttribute _attribute;
  Values _parameters;
};

// As people write values: words as they are, truth values as True and False in any letters.
std::string TextOf(const engine::Value& value);
// Throws FormatError for a text that is no such value.
engine::Value ValueFrom(const engine::ValueType& type, std::string_view text);

}  // namespace vantor
