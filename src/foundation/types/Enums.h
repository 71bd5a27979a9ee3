// The enumerations that many parts of the game share. Their values are stored and exchanged with the server, so they
// must not change, including gaps, -1 for NONE, and combined members. The value 0 is often a real member such as
// STARTER or MILITARY, not NONE.
#pragma once

#include <cstdint>

#include "foundation/Object.h"

namespace qorv {

// Serves as a scope for the enumerations and has no data of its own. In a list without explicit
// numbers, a member inserted in the middle shifts the values of those after it.
struct Enums {
  QORV_STRUCT(Enums)

  enum class RTYPE : int32_t { GOLD, FOOD, TP, DUST, NONE };
  enum class DIALOGTYPE : int32_t { HAPPY, ANGRY, GENERIC };
  // Counting goes on from the -1 of NONE, so STARTER is 0 and LEGENDARY is 4. EnumTable::Values
  // still lists NONE last, since it sorts -1 as a huge unsigned number.
  enum class RARITY : int32_t { NONE = -1, STARTER, COMMON, RARE, EPIC, LEGENDARY };
  enum class ENVITYPE : int32_t { FOREST, SWAMP, DESERT, ALPINE, FALL, UNKNOWN };
  // FODDER is 2, so the first four members are single bits. NONE follows ENEMYUNITS and is 9, so a
  // test for zero or for a negative number does not detect it.
  enum class DAMAGEMODCAT : int32_t { WALL = 1, FODDER, DEFENSE = 4, ENEMYUNITS = 8, NONE };
  enum class TARGETINGCATEGORY : int32_t { BUILDING, OBJECTIVE, DEFENSE, AIRDEFENSE, NONE };
  // BUILDING combines TOWER, FODDER and STAR (1 + 2 + 4) and leaves out WALL, which ALL adds (7 +
  // 8). GetFlags for BUILDING yields TOWER, FODDER, STAR and BUILDING itself.
  enum class BuildingType : int32_t { None, TOWER, FODDER, STAR = 4, WALL = 8, BUILDING = 7, ALL = 15 };
  enum class FACTION : int32_t { GENERIC = -1, MILITARY, ALIEN, SCRAPPER, TECH, MUTANT };
  // The steps of 5 leave numbers free between the members.
  enum class SORTINGORDER : int32_t { IN_WORLD, IN_WORLD_UI = 5, STANDARD_UI = 10, TOP_UI = 15, TUTORIAL = 20 };
  // Counts from GOLD at 0 to NONE at 19, so here NONE is the largest value.
  enum class LOOTSORTORDER : int32_t {
    GOLD,
    TP,
    EVENT_CURRENCY,
    STARTER_ARTIFACT,
    COMMON_ARTIFACT,
    RARE_ARTIFACT,
    EPIC_ARTIFACT,
    LEGENDARY_ARTIFACT,
    COMMON_OVERRIDE,
    RARE_OVERRIDE,
    EPIC_OVERRIDE,
    LEGENDARY_OVERRIDE,
    COMMON,
    RARE,
    EPIC,
    LEGENDARY,
    BOOSTER_RARE,
    BOOSTER_EPIC,
    BOOSTER_LEGENDARY,
    NONE,
  };
  enum class SURVIVALREWARDBAND : int32_t { BRONZE, SILVER, GOLD, PLATINUM, DIAMOND, NONE };
  enum class TagType : int32_t { None = -1, New, Discount, BestValue, Sale, MostPopular };
  // Health is 0 and PowerDeploymentRadius is 48. A new member has to go at the end to keep these
  // numbers.
  enum class StatBlockType : int32_t {
    None = -1,
    Health,
    Damage,
    AOEDamage,
    DPS,
    Targets,
    NumTargets,
    Range,
    RateOfFire,
    Speed,
    Summons,
    SummonRate,
    SummonNum,
    Power,
    Slow,
    Duration,
    TowerDmgMod,
    Radius,
    Stun,
    ShieldHP,
    ShieldRefresh,
    AddAOE,
    StructureNum,
    PowerCooldown,
    PowerStunDuration,
    PowerDamage,
    PowerRadius,
    PowerMaxZirur,
    PowerHealAmount,
    PowerDuration,
    PowerSpawnScale,
    PowerMaxScale,
    PowerHealthScale,
    PowerDamageScale,
    PowerStunScale,
    MinionHealth,
    MinionDamage,
    MinionAOEDamage,
    MinionDPS,
    MinionTargets,
    MinionRange,
    MinionRateOfFire,
    MinionSpeed,
    MinionRadius,
    MinionDamageBoost,
    DamageBoost,
    DamageRadius,
    DamageJumpRange,
    MinionCost,
    PowerDeploymentRadius,
  };
  enum class StatBlockSource : int32_t { Unit, Power, Minion, Minion2 };
  // ANY is 3, the bits of DEFENSE (1) and GUARD (2) together. No member has the value 0, so a
  // zeroed variable is not NONE, and GetDescription returns "0" for it.
  enum class TowerSlotType : int32_t { NONE = -1, DEFENSE = 1, GUARD, ANY };
  enum class RARITYCHANCE : int32_t { GUARANTEED, EXCELLENT, GREAT, GOOD, FAIR, SMALL, SLIGHT, TINY };
  enum class CloseFriendSlotState : int32_t { Empty, Pending, Filled, Completed, Suspended };
  enum class CombatEffectTarget : int32_t { None, Primary, Source };
  enum class CombatResultPriority : int32_t { None, NonCritical, Teleport, Highest };
  enum class Position : int32_t { Left, Center, Right };
  enum class ActivitySource : int32_t { None, PVP, Safe, DefenseReward, Arsenal, Social };
  enum class UnitStates : int32_t { None, Speaking, Celebrating, Dead, Upgrading };
  // The single bits are 1, 2, 4 and 8, and the later members combine them: Enemies is 10,
  // EnemyUnits plus EnemyBuildings (2 + 8), and Allies is 5 (1 + 4). GetFlags leaves out None,
  // which is 0.
  enum class EffectTargetFilter : int32_t {
    None,
    FriendlyUnits,
    EnemyUnits,
    FriendlyBuildings = 4,
    EnemyBuildings = 8,
    AllUnits = 3,
    AllBuildings = 12,
    Enemies = 10,
    Allies = 5,
    All = 15,
  };
  enum class CrystalModifierCategory : int32_t { NONE = -1, CombatPower, Instance, Spawn };
  enum class CrystalModifierType : int32_t { NONE = -1, AreaRange, Cooldown, Damage, Health, AttackRange, MoveSpeed };
  enum class CrystalModifierOperator : int32_t { Percent, Flat };
  enum class CrystalPropertyValueType : int32_t { Int, FixedValue };
  enum class CrystalSetEffectCategory : int32_t {
    None,
    Activate,
    OnDeath,
    OnTargetDeath,
    OnTargetDeathBuilding,
    OnAttack,
    OnAttacked,
    OnSpawnCreature,
    OnPowerUsed,
  };
};

// Each enumeration above has a line here and a row in Enums.cpp; a new one needs both.
QORV_ENUM(Enums::RTYPE)
QORV_ENUM(Enums::DIALOGTYPE)
QORV_ENUM(Enums::RARITY)
QORV_ENUM(Enums::ENVITYPE)
QORV_ENUM(Enums::DAMAGEMODCAT)
QORV_ENUM(Enums::TARGETINGCATEGORY)
QORV_ENUM(Enums::BuildingType)
QORV_ENUM(Enums::FACTION)
QORV_ENUM(Enums::SORTINGORDER)
QORV_ENUM(Enums::LOOTSORTORDER)
QORV_ENUM(Enums::SURVIVALREWARDBAND)
QORV_ENUM(Enums::TagType)
QORV_ENUM(Enums::StatBlockType)
QORV_ENUM(Enums::StatBlockSource)
QORV_ENUM(Enums::TowerSlotType)
QORV_ENUM(Enums::RARITYCHANCE)
QORV_ENUM(Enums::CloseFriendSlotState)
QORV_ENUM(Enums::CombatEffectTarget)
QORV_ENUM(Enums::CombatResultPriority)
QORV_ENUM(Enums::Position)
QORV_ENUM(Enums::ActivitySource)
QORV_ENUM(Enums::UnitStates)
QORV_ENUM(Enums::EffectTargetFilter)
QORV_ENUM(Enums::CrystalModifierCategory)
QORV_ENUM(Enums::CrystalModifierType)
QORV_ENUM(Enums::CrystalModifierOperator)
QORV_ENUM(Enums::CrystalPropertyValueType)
QORV_ENUM(Enums::CrystalSetEffectCategory)

}  // namespace qorv
