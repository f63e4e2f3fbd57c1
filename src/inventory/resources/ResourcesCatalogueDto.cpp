/*
 * Describes the resource catalogue of the settings to the type system and answers lookups by id.
 * The AfterRead hooks complete what the plain fields can't hold: ReadTracking turns the override
 * text of a resource into its enum value, and BuildMaps indexes both lists. FindResource and
 * FindCategory go through these indexes, so they find nothing until BuildMaps has run, and the
 * lists must not change afterwards without running it again.
 */
#include "inventory/resources/ResourcesCatalogueDto.h"

#include "core/log/ZelLog.h"
#include "engine/base/Format.h"
#include "engine/types/Describe.h"

namespace vantor {

namespace {

// Maps an id to its index in the list. Indexes, unlike pointers, stay right when the catalogue is
// copied or moved as a whole. Records with an empty id are left out. With the ids "a", "b", "a"
// the result is a=2, b=1, since a later duplicate overwrites the earlier place.
template <class T>
OrderedMap<std::string, size_t> PlacesOf(const std::vector<T>& records, std::string T::* id) {
  OrderedMap<std::string, size_t> places;
  for (size_t place = 0; place < records.size(); ++place) {
    if (const std::string& key = records[place].*id; !key.empty()) places.insert_or_assign(key, place);
  }
  return places;
}

// The pointer leads into the vector itself, so it is good only while that vector lives and isn't
// changed.
template <class T>
const T* Find(const std::vector<T>& records, const OrderedMap<std::string, size_t>& places, std::string_view id) {
  const auto found = places.find(id);
  return found != places.end() ? &records[found->second] : nullptr;
}

}  // namespace

void ResourceCategoryDto::Describe(engine::TypeBuilder& type) {
  type.Class<ResourceCategoryDto>("Zelkor.PlayerInventoryNS.ResourceCategoryDto")
      .Field("id", &ResourceCategoryDto::id)
      .Field("trackingEnabled", &ResourceCategoryDto::trackingEnabled)
      .Field("trackingLabel", &ResourceCategoryDto::trackingLabel)
      .Field("isConsumable", &ResourceCategoryDto::isConsumable);
}

std::string ResourceCategoryDto::ToString() const {
  return engine::Format("id: {0}, trackingEnabled: {1}, trackingLabel: {2}, isConsumable: {3}", id, trackingEnabled,
                        trackingLabel, isConsumable);
}

void ResourceDto::Describe(engine::TypeBuilder& type) {
  type.Class<ResourceDto>("Zelkor.PlayerInventoryNS.ResourceDto")
      .Field("resourceId", &ResourceDto::resourceId)
      .Field("categoryId", &ResourceDto::categoryId)
      .Field("overrideTracking", &ResourceDto::overrideTracking)
      .Field("initialQuantity", &ResourceDto::initialQuantity)
      .Field("viewId", &ResourceDto::viewId)
      .AfterRead(&ResourceDto::ReadTracking);
}

// Empty text leaves the value at DEFAULT. Unknown text is logged and leaves it there too, so a
// typo in the settings costs the override but not the resource.
void ResourceDto::ReadTracking() {
  if (overrideTracking.empty()) return;
  if (const auto parsed = engine::ParseEnum<TrackingOverride>(overrideTracking, true)) {
    _overrideTracking = *parsed;
  } else {
    ZelLog::Error("PlayerInventoryService",
                  "The resource " + resourceId + " has an unknown overrideTracking: " + overrideTracking);
  }
}

std::string ResourceDto::ToString() const {
  return engine::Format("resourceId: {0}, categoryId: {1}, overrideTracking: {2}, initialQuantity: {3}, viewId: {4}",
                        resourceId, categoryId, overrideTracking, initialQuantity, viewId);
}

void ResourcesCatalogueDto::Describe(engine::TypeBuilder& type) {
  type.Class<ResourcesCatalogueDto>("Zelkor.PlayerInventoryNS.ResourcesCatalogueDto")
      .Field("resourceCategories", &ResourcesCatalogueDto::resourceCategories)
      .Field("resources", &ResourcesCatalogueDto::resources)
      .AfterRead(&ResourcesCatalogueDto::BuildMaps);
}

// Needs both lists filled, because the places are counted from them as they are now.
void ResourcesCatalogueDto::BuildMaps() {
  _categoryPlaces = PlacesOf(resourceCategories, &ResourceCategoryDto::id);
  _resourcePlaces = PlacesOf(resources, &ResourceDto::resourceId);
}

const ResourceDto* ResourcesCatalogueDto::FindResource(std::string_view resourceId) const {
  return Find(resources, _resourcePlaces, resourceId);
}
const ResourceCategoryDto* ResourcesCatalogueDto::FindCategory(std::string_view categoryId) const {
  return Find(resourceCategories, _categoryPlaces, categoryId);
}

// A record wins even when its categoryId is empty. Without one, "currency.gems" gives "currency"
// and "gold" gives "default". The result needn't name a listed category, so TryGetResourceCategory
// can still return null.
std::string ResourcesCatalogueDto::GetCategoryId(std::string_view resourceId) const {
  if (const ResourceDto* resource = FindResource(resourceId)) return resource->categoryId;
  const size_t dot = resourceId.find('.');
  return dot != std::string_view::npos ? std::string(resourceId.substr(0, dot)) : "default";
}

std::string ResourcesCatalogueDto::ToString() const {
  std::string text = "Resource Categories:";
  for (const ResourceCategoryDto& category : resourceCategories) text += "\n" + category.ToString();
  text += "\n\nResources :";
  for (const ResourceDto& resource : resources) text += "\n" + resource.ToString();
  return text;
}

}  // namespace vantor
