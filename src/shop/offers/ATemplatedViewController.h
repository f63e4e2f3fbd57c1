#pragma once

#include "engine/base/Shared.h"
#include "engine/types/Records.h"

namespace vantor {

// How something is drawn that the settings document names, whatever it is.
struct TemplatedViewDto {
  static void Describe(engine::TypeBuilder& type);
  virtual ~TemplatedViewDto() = default;

  std::string id;
  std::string type;           // which controller reads the rest of the record
  std::string prefabAddress;  // of the template that draws it
};
using TemplatedView = std::shared_ptr<const TemplatedViewDto>;

// One type of views. The service makes one of each class that its room lists.
class ITemplatedViewController : public engine::Shared {
 public:
  static void Describe(engine::TypeBuilder& type);
  virtual std::string Type() const = 0;
  virtual TemplatedView ReadView(std::string json) const = 0;
  virtual const engine::TypeInfo& RecordType() const = 0;
  virtual bool IsOwnRecord(const TemplatedViewDto& view) const = 0;
};

// A type of views with records of the class T, which derives from TemplatedViewDto.
template <class T>
class ATemplatedViewController : public ITemplatedViewController {
 public:
  TemplatedView ReadView(std::string json) const override {
    return std::make_shared<const T>(engine::FromJson<T>(std::move(json)));
  }
  const engine::TypeInfo& RecordType() const override { return engine::TypeInfoOf<T>(); }
  bool IsOwnRecord(const TemplatedViewDto& view) const override { return dynamic_cast<const T*>(&view) != nullptr; }
};

}  // namespace vantor
