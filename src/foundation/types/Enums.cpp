/*
 * Registers the member names of the shared enumerations, so that EnumTable can parse, list and
 * print them at run time. Each row of QORV_SHARED_ENUM expands to one description, placed inside
 * the type Enums. The rows hold names only; the numbers are those of the declarations in Enums.h.
 * A member added there also needs its name in the row here, or lookups by name or value will not
 * find it.
 */
#include "foundation/types/Enums.h"

#include "foundation/types/Describe.h"

namespace qorv {

// Enums has no fields to describe. Its own description is there for the enumerations below, which
// name it as the type they belong to.
QORV_DESCRIBE_STRUCT(Enums) {}

// Takes the bare name and qualifies it itself: the row for RARITY describes Enums::RARITY. The
// variadic part passes on however many names a row has, from the two of CrystalModifierOperator to
// the long list of StatBlockType.
#define QORV_SHARED_ENUM(Name, ...)         \
  QORV_DESCRIBE_ENUM(Enums::Name) {         \
    type.In<Enums>();                       \
    QORV_MEMBERS(Enums::Name, __VA_ARGS__); \
  }

// The order within a row need not be the order of the values. BuildingType names WALL (8) before
// BUILDING (7), yet EnumTable::Values sorts them and gives 0, 1, 2, 4, 7, 8, 15.
QORV_SHARED_ENUM(RTYPE, GOLD, FOOD, TP, DUST, NONE)
QORV_SHARED_ENUM(DIALOGTYPE, HAPPY, ANGRY, GENERIC)
QORV_SHARED_ENUM(RARITY, NONE, STARTER, COMMON, RARE, EPIC, LEGENDARY)
QORV_SHARED_ENUM(ENVITYPE, FOREST, SWAMP, DESERT, ALPINE, FALL, UNKNOWN)
QORV_SHARED_ENUM(DAMAGEMODCAT, WALL, FODDER, DEFENSE, ENEMYUNITS, NONE)
QORV_SHARED_ENUM(TARGETINGCATEGORY, BUILDING, OBJECTIVE, DEFENSE, AIRDEFENSE, NONE)
QORV_SHARED_ENUM(BuildingType, None, TOWER, FODDER, STAR, WALL, BUILDING, ALL)
QORV_SHARED_ENUM(FACTION, GENERIC, MILITARY, ALIEN, SCRAPPER, TECH, MUTANT)
QORV_SHARED_ENUM(SORTINGORDER, IN_WORLD, IN_WORLD_UI, STANDARD_UI, TOP_UI, TUTORIAL)
QORV_SHARED_ENUM(LOOTSORTORDER, GOLD, TP, EVENT_CURRENCY, STARTER_ARTIFACT, COMMON_ARTIFACT, RARE_ARTIFACT,
                 EPIC_ARTIFACT, LEGENDARY_ARTIFACT, COMMON_OVERRIDE, RARE_OVERRIDE, EPIC_OVERRIDE, LEGENDARY_OVERRIDE,
                 COMMON, RARE, EPIC, LEGENDARY, BOOSTER_RARE, BOOSTER_EPIC, BOOSTER_LEGENDARY, NONE)
QORV_SHARED_ENUM(SURVIVALREWARDBAND, BRONZE, SILVER, GOLD, PLATINUM, DIAMOND, NONE)
QORV_SHARED_ENUM(TagType, None, New, Discount, BestValue, Sale, MostPopular)
QORV_SHARED_ENUM(StatBlockType, None, Health, Damage, AOEDamage, DPS, Targets, NumTargets, Range, RateOfFire, Speed,
                 Summons, SummonRate, SummonNum, Power, Slow, Duration, TowerDmgMod, Radius, Stun, ShieldHP,
                 ShieldRefresh, AddAOE, StructureNum, PowerCooldown, PowerStunDuration, PowerDamage, PowerRadius,
                 PowerMaxZirur, PowerHealAmount, PowerDuration, PowerSpawnScale, PowerMaxScale, PowerHealthScale,
                 PowerDamageScale, PowerStunScale, MinionHealth, MinionDamage, MinionAOEDamage, MinionDPS,
                 MinionTargets, MinionRange, MinionRateOfFire, MinionSpeed, MinionRadius, MinionDamageBoost,
                 DamageBoost, DamageRadius, DamageJumpRange, MinionCost, PowerDeploymentRadius)
QORV_SHARED_ENUM(StatBlockSource, Unit, Power, Minion, Minion2)
QORV_SHARED_ENUM(TowerSlotType, NONE, DEFENSE, GUARD, ANY)
QORV_SHARED_ENUM(RARITYCHANCE, GUARANTEED, EXCELLENT, GREAT, GOOD, FAIR, SMALL, SLIGHT, TINY)
QORV_SHARED_ENUM(CloseFriendSlotState, Empty, Pending, Filled, Completed, Suspended)
QORV_SHARED_ENUM(CombatEffectTarget, None, Primary, Source)
QORV_SHARED_ENUM(CombatResultPriority, None, NonCritical, Teleport, Highest)
QORV_SHARED_ENUM(Position, Left, Center, Right)
QORV_SHARED_ENUM(ActivitySource, None, PVP, Safe, DefenseReward, Arsenal, Social)
QORV_SHARED_ENUM(UnitStates, None, Speaking, Celebrating, Dead, Upgrading)
QORV_SHARED_ENUM(EffectTargetFilter, None, FriendlyUnits, EnemyUnits, FriendlyBuildings, EnemyBuildings, AllUnits,
                 AllBuildings, Enemies, Allies, All)
QORV_SHARED_ENUM(CrystalModifierCategory, NONE, CombatPower, Instance, Spawn)
QORV_SHARED_ENUM(CrystalModifierType, NONE, AreaRange, Cooldown, Damage, Health, AttackRange, MoveSpeed)
QORV_SHARED_ENUM(CrystalModifierOperator, Percent, Flat)
QORV_SHARED_ENUM(CrystalPropertyValueType, Int, FixedValue)
QORV_SHARED_ENUM(CrystalSetEffectCategory, None, Activate, OnDeath, OnTargetDeath, OnTargetDeathBuilding, OnAttack,
                 OnAttacked, OnSpawnCreature, OnPowerUsed)

}  // namespace qorv
