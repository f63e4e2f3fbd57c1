#pragma once

#include <string>

#include "engine/base/Shared.h"

namespace engine {

class TypeBuilder;
class TypeInfo;

// Something that fields refer to and that has an identity: scene objects, components and data assets.
class Object : public Shared {
 public:
  static void Describe(TypeBuilder& type);

  Object();
  // Unique in this run of the program; never 0.
  int InstanceId() const noexcept { return _instanceId; }
  virtual const std::string& Name() const noexcept { return _name; }
  virtual void SetName(std::string name) { _name = std::move(name); }
  // Text that names this object in data: the id of an asset, empty for others.
  virtual std::string ReferenceText() const { return {}; }
  // Its class in the table of types.
  const TypeInfo& Type() const;

 private:
  friend class TypeInfo;
  const TypeInfo* _type = nullptr;  // set by the factory, else looked up once
  int _instanceId;
  std::string _name;
};

}  // namespace engine
