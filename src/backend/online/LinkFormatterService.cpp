/*
 * Fills placeholders in links with values that registered getters supply at the moment of
 * formatting, so a link carries the current value rather than the one at registration.
 */
#include "backend/online/LinkFormatterService.h"

#include "engine/types/Describe.h"

namespace vantor {

void LinkFormatterService::Describe(engine::TypeBuilder& type) {
  type.Class<LinkFormatterService>("Zelkor.LinkFormatter.LinkFormatterService").Base<IService>();
}

engine::Task<ServiceInitializationResponse> LinkFormatterService::AsyncInit() {
  _templateValuesMap.clear();
  co_return ServiceInitializationResponse::Success;
}

void LinkFormatterService::AddTemplatedValue(std::string key, ValueGetter valueGetter) {
  if (key.empty() || !valueGetter) throw engine::ArgumentError("Key and formatter cannot be null or empty.");
  _templateValuesMap[key] = std::move(valueGetter);
}

std::string LinkFormatterService::FormatLink(std::string link) const {
  if (link.empty()) throw engine::ArgumentError("Link cannot be null or empty.");
  for (const auto& [key, valueGetter] : _templateValuesMap) {
    const std::string placeholder = "{{" + key + "}}", value = valueGetter();
    // The search goes on behind the inserted value, so a value that holds its own placeholder
    // can't loop forever. A key later in the map still replaces a placeholder that an earlier
    // value brought in.
    for (size_t place = 0; (place = link.find(placeholder, place)) != link.npos; place += value.size()) {
      link.replace(place, placeholder.size(), value);
    }
  }
  return link;
}

}  // namespace vantor
