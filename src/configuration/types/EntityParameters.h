/*
 * Declares the game's own parameters as constants, each of which enters itself into a shared list
 * through BuiltIn before it can be found by name. Find searches that list, so it knows them all
 * only once static initialization is over. Parameters made elsewhere from a name stay out of it,
 * even though they get an index too.
 */
#pragma once

#include "configuration/types/EntityParameter.h"

namespace vantor {

// The parameters that the game itself reads and writes.
class EntityParameters {
 public:
  // None when the game has no parameter of exactly this name.
  static const EntityParameter* Find(std::string_view name);

 private:
  // Private, so that the list grows only through the constants below. Growth can move its
  // elements, which would break pointers that Find gave out. A name entered twice would be found
  // as its first entry, with that entry's flag.
  static EntityParameter BuiltIn(std::string_view name, bool permanent);

 public:
  // The text is what data and Find use, while the member's name serves only the code, so both have
  // to be kept alike by hand. Renaming the text makes stored data with the old name miss this
  // parameter.
  inline static const EntityParameter CURRENT_HEALTH = BuiltIn("CURRENT_HEALTH", true);
  inline static const EntityParameter MAX_HEALTH = BuiltIn("MAX_HEALTH", true);
  inline static const EntityParameter DAMAGE = BuiltIn("DAMAGE", true);
  inline static const EntityParameter IS_ON_RAILS = BuiltIn("IS_ON_RAILS", true);
  inline static const EntityParameter CURRENT_POSITION = BuiltIn("CURRENT_POSITION", true);
  inline static const EntityParameter CURRENT_SPEED = BuiltIn("CURRENT_SPEED", true);
  // With indexes counted from 0 and no name entered earlier, this seventh constant gets 6.
  // Inserting a line above shifts it, so an index must not be kept beyond a run.
  inline static const EntityParameter MAX_SPEED = BuiltIn("MAX_SPEED", true);
  inline static const EntityParameter ACCELERATION = BuiltIn("ACCELERATION", true);
  inline static const EntityParameter SPEED_DAMPING = BuiltIn("SPEED_DAMPING", true);
  inline static const EntityParameter RELOAD_TIME = BuiltIn("RELOAD_TIME", true);
  // From here to AMMO the flag is false. It isn't part of the index or of equality, so a parameter
  // built from a bare name has it false as well; Find returns the entry with the flag declared
  // here.
  inline static const EntityParameter MAX_RELOAD_TIME = BuiltIn("MAX_RELOAD_TIME", false);
  inline static const EntityParameter FIRE_RATE = BuiltIn("FIRE_RATE", false);
  inline static const EntityParameter RANGE = BuiltIn("RANGE", false);
  inline static const EntityParameter BURST_LENGTH = BuiltIn("BURST_LENGTH", false);
  inline static const EntityParameter SHOOT_INDEX = BuiltIn("SHOOT_INDEX", false);
  inline static const EntityParameter BURST_FIRE_RATE = BuiltIn("BURST_FIRE_RATE", false);
  inline static const EntityParameter MIN_RANGE = BuiltIn("MIN_RANGE", false);
  inline static const EntityParameter PROJECTILES_PER_SHOT = BuiltIn("PROJECTILES_PER_SHOT", false);
  inline static const EntityParameter MAGAZINE_SIZE = BuiltIn("MAGAZINE_SIZE", false);
  inline static const EntityParameter AMMO = BuiltIn("AMMO", false);
  inline static const EntityParameter COOLDOWN = BuiltIn("COOLDOWN", true);
  inline static const EntityParameter MAX_COOLDOWN = BuiltIn("MAX_COOLDOWN", true);
  inline static const EntityParameter AMOUNT = BuiltIn("AMOUNT", true);
  inline static const EntityParameter MAX_AMOUNT = BuiltIn("MAX_AMOUNT", true);
  inline static const EntityParameter AMOUNT_PER_SECOND = BuiltIn("AMOUNT_PER_SECOND", true);
  inline static const EntityParameter HEALING = BuiltIn("HEALING", true);
  inline static const EntityParameter STUNNED = BuiltIn("STUNNED", true);
  // Not permanent, unlike its neighbours.
  inline static const EntityParameter ATTACK = BuiltIn("ATTACK", false);
  inline static const EntityParameter INDESTRUCTIBLE = BuiltIn("INDESTRUCTIBLE", true);
  inline static const EntityParameter BASE_RANDOM_WEIGHT = BuiltIn("BASE_RANDOM_WEIGHT", true);
  inline static const EntityParameter CURRENT_RANDOM_WEIGHT = BuiltIn("CURRENT_RANDOM_WEIGHT", true);
  inline static const EntityParameter DAMAGE_MULTIPLIER = BuiltIn("DAMAGE_MULTIPLIER", true);
  inline static const EntityParameter REWARD_CHANCE = BuiltIn("REWARD_CHANCE", true);
  inline static const EntityParameter REWARD_PERCENTAGE = BuiltIn("REWARD_PERCENTAGE", true);
  inline static const EntityParameter PUSHING_RESISTANCE = BuiltIn("PUSHING_RESISTANCE", true);
  inline static const EntityParameter PUSHING_RESISTANCE_HIT_FRACTION =
      BuiltIn("PUSHING_RESISTANCE_HIT_FRACTION", true);
  inline static const EntityParameter PUSHING_RESISTANCE_RAM_FRACTION =
      BuiltIn("PUSHING_RESISTANCE_RAM_FRACTION", true);
  inline static const EntityParameter PUSHING_FORCE = BuiltIn("PUSHING_FORCE", true);
};

}  // namespace vantor
