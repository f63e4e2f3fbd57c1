/*
 * Turns names into numbered tags and keeps lists of tags beside a bit mask. A tag takes its number
 * and a pointer to its text from EntityTagMapper, so comparing two tags needs the numbers alone.
 * The JSON types at the end go through the same constructor and the same Add as code does, so data
 * follows the same rules.
 */
#include "entities/model/EntityTag.h"

#include <algorithm>
#include <bitset>

#include "engine/base/Format.h"
#include "engine/types/Json.h"

namespace vantor {
namespace {

std::string Bits(uint64_t mask) { return "0b" + std::bitset<64>(mask).to_string(); }

// Made at the first call, because the static members of EntityTags fill it during static
// initialization, and not deleted, so that it can still be read while other statics are destroyed.
std::vector<EntityTag>& BuiltInTags() {
  static auto& tags = *new std::vector<EntityTag>;
  return tags;
}

}  // namespace

EntityTag::EntityTag(std::string_view name) {
  if (name.empty()) return;
  _index = EntityTagMapper::NameToIndex(name);
  _name = &EntityTagMapper::IndexToName(_index);
}

std::string EntityTag::ToString() const {
  return engine::Format("{0} (Index: {1}, {2})", Tag(), Index(), Bits(Mask()));
}

void EntityTagList::Add(const EntityTag& tag) {
  if (std::ranges::find(_tags, tag) != _tags.end()) return;
  _tags.push_back(tag);
  _mask |= tag.Mask();
}

void EntityTagList::Remove(const EntityTag& tag) {
  if (std::erase(_tags, tag) == 0) return;
  _mask = 0;
  // The mask is built anew instead of clearing one bit: indexes 1 and 65 share bit 1, and the tag
  // that is left must keep it.
  for (const EntityTag& left : _tags) _mask |= left.Mask();
}

std::string EntityTagList::ToString() const {
  std::string names;
  for (const EntityTag& tag : _tags) names += (names.empty() ? "" : ", ") + tag.Tag();
  return "[" + names + "]: " + Bits(_mask);
}

const std::vector<EntityTag>& EntityTags::All() { return BuiltInTags(); }
// Returns a copy of the new element, so the vector may grow later without harm to constants made
// earlier.
EntityTag EntityTags::BuiltIn(std::string_view name) { return BuiltInTags().emplace_back(name); }

}  // namespace vantor

namespace engine {

using vantor::EntityTag;
using vantor::EntityTagList;

bool ValueTypeFor<EntityTag>::Read(void* value, const JsonValue& from, ReadContext& context) const {
  std::string name;
  if (!TypeOf<std::string>().Read(&name, from, context)) return false;
  *static_cast<EntityTag*>(value) = EntityTag(name);
  return true;
}

void ValueTypeFor<EntityTag>::Write(const void* value, JsonWriter& to) const {
  TypeOf<std::string>().Write(&static_cast<const EntityTag*>(value)->Tag(), to);
}

bool ValueTypeFor<EntityTagList>::Read(void* value, const JsonValue& from, ReadContext& context) const {
  std::vector<EntityTag> tags;
  // The list is replaced after the whole array has been read, so a failure leaves the old one as
  // it was.
  if (!TypeOf<std::vector<EntityTag>>().Read(&tags, from, context)) return false;
  auto& list = *static_cast<EntityTagList*>(value);
  list = {};
  // Add drops repeated names and sets the mask: a, b, a becomes a, b.
  for (const EntityTag& tag : tags) list.Add(tag);
  return true;
}

void ValueTypeFor<EntityTagList>::Write(const void* value, JsonWriter& to) const {
  const auto& list = *static_cast<const EntityTagList*>(value);
  const std::vector<EntityTag> tags(list.begin(), list.end());
  TypeOf<std::vector<EntityTag>>().Write(&tags, to);
}

}  // namespace engine
