#pragma once

#include "entities/damage/Testing.h"

namespace vantor {

// Weapons that stand at the origin, look forward and aim at the nearest entity of the group ENEMY, and shots for them.
class TestWeapons : public TestFight {
 public:
  // A shot that takes its damage over from the weapon. Comes before UsePools, with that name.
  void PutShot(const std::string& name, const std::string& fields, const std::string& more = "") {
    Put(name + ".template.json",
        Authored(name, "DEFAULT",
                 R"({"type": "vantor.PoolableEntity"}, {"type": "engine.SphereCollider", "radius": 0.1, "touches": [0]},
                    {"type": "vantor.EntityProjectile")" +
                     fields + "}" + more,
                 R"(, "layer": 1)", R"(, "InheritedParameters": [{"_name": "DAMAGE"}])"));
  }
  static std::string Impacts(const std::string& behaviours) {
    return R"(, "_impactBehaviours": {"_impactBehaviours": [)" + behaviours + "]}";
  }

  EntityController& Weapon(const std::string& fields, const std::string& type = "EntityWeapon",
                           const std::string& components = "") {
    return Make("Weapon", "PLAYER", {},
                R"({"type": "vantor.)" + type + R"(", "_weaponBody": "#body", "_projectileSpawnPoints": ["#muzzle"],
                    "targetBehaviours":
                    {"_targetBehaviours": [)" +
                    StepsFrom("Group _groups=ENEMY, SortedDistance") + "]}" +
                    Default(fields, R"("_rotationSpeed": 3600)") +
                    Default(fields, R"("_projectileEntity": {"_prefab": "Shot"})") + fields + "}" + components,
                R"(, "children": [{"name": "Body", "id": "body", "children": [{"name": "Muzzle", "id": "muzzle"}]}])");
  }
  // Unless the fields have it.
  static std::string Default(const std::string& fields, const std::string& field) {
    return fields.find(field.substr(0, field.find(':'))) == std::string::npos ? ", " + field : "";
  }
  EntityController& Rat(engine::Vector3 place) {
    return Make("Rat", "ENEMY", place,
                R"({"type": "vantor.EntityHealth", "_health": 1000}, {"type": "engine.SphereCollider"})");
  }
};

}  // namespace vantor
