#pragma once

#include <functional>

#include "core/services/Service.h"
#include "core/values/OrderedMap.h"

namespace engine {
class TypeBuilder;
}

namespace vantor {

// Puts values that other services know into links: "https://shop/?user={{USER_ID}}". They register them after this
// service has started, which begins without any.
class LinkFormatterService : public engine::Shared, public IService {
 public:
  using ValueGetter = std::function<std::string()>;

  static void Describe(engine::TypeBuilder& type);
  engine::Task<ServiceInitializationResponse> AsyncInit() override;
  void ResetService() override { _templateValuesMap.clear(); }

  // In place of the getter that the key may have. Throws ArgumentError when one of the two is missing.
  void AddTemplatedValue(std::string key, ValueGetter valueGetter);
  // What has no value stays as it is. Throws ArgumentError for an empty link.
  std::string FormatLink(std::string link) const;

 private:
  OrderedMap<std::string, ValueGetter> _templateValuesMap;
};

}  // namespace vantor
