#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "core/values/OrderedMap.h"
#include "engine/types/Enum.h"

namespace engine {
class TypeBuilder;
}

namespace vantor {

ENGINE_ENUM(TrackingOverride, DEFAULT, FORCE_TRACK, FORCE_NOT_TRACK);

struct ResourceCategoryDto {
  static void Describe(engine::TypeBuilder& type);
  std::string ToString() const;

  std::string id;
  bool trackingEnabled = false;  // whether analytics hears of its resources
  std::string trackingLabel;
  bool isConsumable = false;  // meant to be spent, so that it isn't filled up again
};

struct ResourceDto {
  static void Describe(engine::TypeBuilder& type);
  TrackingOverride OverrideTracking() const { return _overrideTracking; }
  std::string ToString() const;

  std::string resourceId;
  std::string categoryId;
  std::string overrideTracking;  // as text, in place of what the category says
  int initialQuantity = 0;
  std::string viewId;

 private:
  void ReadTracking();
  TrackingOverride _overrideTracking = TrackingOverride::DEFAULT;
};

// What the settings document says of resources.
class ResourcesCatalogueDto {
 public:
  static void Describe(engine::TypeBuilder& type);

  const std::vector<ResourceDto>& Resources() const { return resources; }
  const std::vector<ResourceCategoryDto>& ResourceCategories() const { return resourceCategories; }
  // None when there is none. Of several with one id the last one counts.
  const ResourceDto* FindResource(std::string_view resourceId) const;
  const ResourceCategoryDto* FindCategory(std::string_view categoryId) const;

  // Of a resource without a record it is what stands before its first dot, or else "default".
  std::string GetCategoryId(std::string_view resourceId) const;
  const ResourceCategoryDto* TryGetResourceCategory(std::string_view resourceId) const {
    return FindCategory(GetCategoryId(resourceId));
  }
  std::string ToString() const;

 private:
  void BuildMaps();

  std::vector<ResourceCategoryDto> resourceCategories;
  std::vector<ResourceDto> resources;
  OrderedMap<std::string, size_t> _categoryPlaces, _resourcePlaces;
};

}  // namespace vantor
