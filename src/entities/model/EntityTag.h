/*
 * Names for choosing entities, made cheap to compare. A tag holds an index and a pointer to its
 * text, and a list holds its tags in order together with the union of their bits, so questions
 * about contents are answered by the mask without a search. EntityTags makes its constants during
 * static initialization and collects them for All(). The two ValueTypeFor types at the end let the
 * engine read and write tags and lists as JSON.
 */
#pragma once

#include "core/values/KeyToIndexMapper.h"
#include "engine/types/ValueTypes.h"

namespace vantor {

// A name by which entities are chosen. Data has it as its text.
class EntityTag {
 public:
  EntityTag() = default;
  // An empty name leaves the tag as the default constructor makes it, without asking the mapper.
  explicit EntityTag(std::string_view name);

  const std::string& Tag() const noexcept {
    // Gives nameless tags something to refer to, since the method returns a reference and must not
    // return one to a temporary.
    static const std::string none;
    return _name != nullptr ? *_name : none;
  }
  int Index() const noexcept { return _index; }  // -1 without a name
  bool IsEmpty() const noexcept { return _index < 0; }
  // One bit. The game has room for 64 different tags.
  uint64_t Mask() const noexcept { return uint64_t{1} << (_index & 63); }
  std::string ToString() const;

  // Equal indexes mean equal tags, and the text is not looked at. Two nameless tags are equal too,
  // both having -1.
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
    // Goes through Add so that repeated tags are dropped and the mask is right from the start.
    for (const EntityTag& tag : tags) Add(tag);
  }

  bool IsEmpty() const noexcept { return _tags.empty(); }
  bool Contains(const EntityTag& tag) const noexcept { return (_mask & tag.Mask()) != 0; }
  // True if no bit of the other list is missing here. With 0b0110 here, 0b0010 leaves nothing over
  // and is contained, while 0b1010 leaves 0b1000 and is not. An empty list is contained in every
  // list.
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
  // Holds no tag twice, as Add looks before it appends. Remove relies on this order staying as it
  // is for the tags that are left.
  std::vector<EntityTag> _tags;
  // The bits of all tags in _tags, joined by OR. Whatever changes _tags must change this too, or
  // Contains gives wrong answers.
  uint64_t _mask = 0;
};

// The tags that the code itself names.
class EntityTags {
 public:
  // Filled while static members are initialized, so another static initializer may see it before
  // it is complete.
  static const std::vector<EntityTag>& All();

 private:
  // Stands above the constants because an initializer inside the class finds only names declared
  // before it. It also puts the tag into All().
  static EntityTag BuiltIn(std::string_view name);

 public:
  // The constants are initialized from top to bottom, which is also their order in All(). Each
  // name with an index of its own needs one of the 64 bits of a mask.
  inline static const EntityTag spawner_front = BuiltIn("spawner_front");
  inline static const EntityTag spawner_back = BuiltIn("spawner_back");
  inline static const EntityTag spawner_air = BuiltIn("spawner_air");
  inline static const EntityTag spawner_player = BuiltIn("spawner_player");
  inline static const EntityTag spawner_sides = BuiltIn("spawner_sides");
  inline static const EntityTag spawner_air_front = BuiltIn("spawner_air_front");
  inline static const EntityTag spawner_menu_escort = BuiltIn("spawner_menu_escort");
  inline static const EntityTag player = BuiltIn("player");
  inline static const EntityTag spawner_ahead = BuiltIn("spawner_ahead");
  inline static const EntityTag wagon = BuiltIn("wagon");
  inline static const EntityTag wagon_target = BuiltIn("wagon_target");
  inline static const EntityTag locomotive = BuiltIn("locomotive");
  inline static const EntityTag ability = BuiltIn("ability");
  inline static const EntityTag weapon = BuiltIn("weapon");
  inline static const EntityTag melee = BuiltIn("melee");
  inline static const EntityTag bullet = BuiltIn("bullet");
  inline static const EntityTag explosive = BuiltIn("explosive");
  inline static const EntityTag electric = BuiltIn("electric");
  inline static const EntityTag frost = BuiltIn("frost");
  inline static const EntityTag ranged = BuiltIn("ranged");
  inline static const EntityTag ground = BuiltIn("ground");
  inline static const EntityTag flying = BuiltIn("flying");
  inline static const EntityTag respawn_data = BuiltIn("respawn_data");
  inline static const EntityTag target_override = BuiltIn("target_override");
  inline static const EntityTag boss = BuiltIn("boss");
  inline static const EntityTag railway_obstacle = BuiltIn("railway_obstacle");
  inline static const EntityTag miner_Target = BuiltIn("miner_Target");
  inline static const EntityTag bridge = BuiltIn("bridge");
  inline static const EntityTag horde = BuiltIn("horde");
  inline static const EntityTag fire = BuiltIn("fire");
  inline static const EntityTag FRIENDLY = BuiltIn("FRIENDLY");
  inline static const EntityTag HOSTILE = BuiltIn("HOSTILE");
  inline static const EntityTag elemental = BuiltIn("elemental");
  inline static const EntityTag spawneable = BuiltIn("spawneable");
  inline static const EntityTag vehicle = BuiltIn("vehicle");
  inline static const EntityTag outpost = BuiltIn("outpost");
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
