#pragma once

#include "core/values/KeyToIndexMapper.h"
#include "engine/types/ValueTypes.h"

namespace vantor {

// A name by which entities are chosen. Data has it as its text.
class EntityTag {
 public:
  EntityTag() = default;
  explicit EntityTag(std::string_view name);

  const std::string& Tag() const noexcept {
    static const std::string none;
    return _name != nullptr ? *_name : none;
  }
  int Index() const noexcept { return _index; }  // -1 without a name
  bool IsEmpty() const noexcept { return _index < 0; }
  // One bit. The game has room for 64 different tags.
  uint64_t Mask() const noexcept { return uint64_t{1} << (_index & 63); }
  std::string ToString() const;

  friend bool operator==(const EntityTag& a, const EntityTag& b) noexcept { return a._index == b._index; }

 private:
  const std::string* _name = nullptr;  // the mapper's, which lasts
  int _index = -1;
};

using EntityTagMapper = KeyToIndexMapper<EntityTag>;

// Tags in the order in which they came, each once. Data has it as a list of texts.
class EntityTagList {
 public:
  EntityTagList() = default;
  EntityTagList(std::initializer_list<EntityTag> tags) {
    for (const EntityTag& tag : tags) Add(tag);
  }

  bool IsEmpty() const noexcept { return _tags.empty(); }
  bool Contains(const EntityTag& tag) const noexcept { return (_mask & tag.Mask()) != 0; }
  bool Contains(const EntityTagList& tags) const noexcept { return (tags._mask & ~_mask) == 0; }
  void Add(const EntityTag& tag);
  void Add(const EntityTagList& tags) {
    for (const EntityTag& tag : tags) Add(tag);
  }
  void Remove(const EntityTag& tag);
  std::vector<EntityTag>::const_iterator begin() const noexcept { return _tags.begin(); }
  std::vector<EntityTag>::const_iterator end() const noexcept { return _tags.end(); }
  std::string ToString() const;

 private:
  std::vector<EntityTag> _tags;
  uint64_t _mask = 0;
};

// The tags that the code itself names.
struct EntityTags {
  inline static const EntityTag spawner_front{"spawner_front"}, spawner_back{"spawner_back"},
      spawner_air{"spawner_air"}, spawner_player{"spawner_player"}, spawner_sides{"spawner_sides"},
      spawner_air_front{"spawner_air_front"}, spawner_menu_escort{"spawner_menu_escort"}, player{"player"},
      spawner_ahead{"spawner_ahead"}, wagon{"wagon"}, wagon_target{"wagon_target"}, locomotive{"locomotive"},
      ability{"ability"}, weapon{"weapon"}, melee{"melee"}, bullet{"bullet"}, explosive{"explosive"},
      electric{"electric"}, frost{"frost"}, ranged{"ranged"}, ground{"ground"}, flying{"flying"},
      respawn_data{"respawn_data"}, target_override{"target_override"}, boss{"boss"},
      railway_obstacle{"railway_obstacle"}, miner_Target{"miner_Target"}, bridge{"bridge"}, horde{"horde"},
      fire{"fire"}, FRIENDLY{"FRIENDLY"}, HOSTILE{"HOSTILE"}, elemental{"elemental"}, spawneable{"spawneable"},
      vehicle{"vehicle"}, outpost{"outpost"};
};

}  // namespace vantor

template <>
struct engine::ValueTypeFor<vantor::EntityTag> : PlainType<vantor::EntityTag> {
  std::string Name() const override { return "tag"; }
  bool Read(void* value, const JsonValue& from, ReadContext& context) const override;
  void Write(const void* value, JsonWriter& to) const override;
};
template <>
struct engine::ValueTypeFor<vantor::EntityTagList> : PlainType<vantor::EntityTagList> {
  std::string Name() const override { return "tags"; }
  bool Read(void* value, const JsonValue& from, ReadContext& context) const override;
  void Write(const void* value, JsonWriter& to) const override;
};
