// The entries with which effects describe themselves to the detail screens (CombatDisplayDataContainer.h). Each entry
// describes one aspect. They are not used in battles.
#pragma once

#include <algorithm>
#include <string>
#include <utility>
#include <vector>

#include "foundation/math/FixedValue.h"
#include "foundation/types/Enums.h"
#include "simulation/effects/presentation/CombatDisplayDataContainer.h"

namespace qorv {

class CombatTargetSelectRequirements;
class CooldownInfo;
// The fixed underlying type gives the enum a known size, so CDType below can be stored by value
// although the enumerators are not visible here.
enum class CooldownType : int32_t;

// --- Damage ---

class DamageDisplayData : public UIDisplayData {
 public:
  explicit DamageDisplayData(int32_t a_damage) : Damage(a_damage) {}

  int32_t Damage;
};

class DamageTypeMultiplierDisplayData : public UIDisplayData {
 public:
  // The fixed-point modifier is turned into a float once, here. The stored number is meant for
  // showing and should not flow back into simulation arithmetic, which works with FixedValue.
  DamageTypeMultiplierDisplayData(Enums::DAMAGEMODCAT a_category, FixedValue a_modifier)
      : ModifierCategory(a_category), Modifier(a_modifier.ToFloat()) {}
  std::string ModCatName() const;  // localised

  Enums::DAMAGEMODCAT ModifierCategory;
  float Modifier;
};

class PercentBaseDamageDisplayData : public UIDisplayData {
 public:
  explicit PercentBaseDamageDisplayData(FixedValue a_percent) : BaseDamagePercent(a_percent.ToFloat()) {}

  float BaseDamagePercent;
};

class DoTDisplayData : public UIDisplayData {
 public:
  DoTDisplayData(int32_t a_damage, int32_t a_tickDuration, int32_t a_totalDuration)
      : Damage(a_damage), TickDuration(a_tickDuration), TotalDuration(a_totalDuration) {}
  // Whole hits within the total duration, with the remainder dropped: 100 ticks at one hit per 30
  // give 3. The inner max prevents a division by zero, and the outer one reports at least one hit,
  // so 10 ticks at 30 give 1 instead of 0. With Damage 20, three hits add up to 60.
  int32_t NumTicks() const { return std::max(TotalDuration / std::max(TickDuration, 1), 1); }

  int32_t Damage;        // per hit
  int32_t TickDuration;  // ticks between hits
  int32_t TotalDuration;
};

class TowerDamageModifierDisplayData : public UIDisplayData {
 public:
  explicit TowerDamageModifierDisplayData(int32_t a_percentDamage) : PercentDamage(a_percentDamage) {}

  int32_t PercentDamage;
};

// A flat amount, while the next class holds a percentage. They are unrelated types, so a lookup
// for one does not return the other.
class WeaponDamageModifierDisplayData : public UIDisplayData {
 public:
  explicit WeaponDamageModifierDisplayData(int32_t a_extraWeaponDamage) : ExtraWeaponDamage(a_extraWeaponDamage) {}

  int32_t ExtraWeaponDamage;
};

class WeaponDamagePercentModifierDisplayData : public UIDisplayData {
 public:
  explicit WeaponDamagePercentModifierDisplayData(FixedValue a_percentDamage) : PercentDamage(a_percentDamage) {}

  FixedValue PercentDamage;
};

// Adds no data; the type itself says that the bonus stacks. A lookup for the base class can also
// return this entry, so a screen that words the two differently has to ask for this type first.
class StackingWeaponDamagePercentModifierDisplayData : public WeaponDamagePercentModifierDisplayData {
 public:
  using WeaponDamagePercentModifierDisplayData::WeaponDamagePercentModifierDisplayData;
};

class PeriodicModifyDamageDisplayData : public UIDisplayData {
 public:
  // Values are stored as given. Nothing ensures that the minimum is below the maximum or that
  // Stages is above zero, so check before dividing by Stages.
  PeriodicModifyDamageDisplayData(int32_t a_minDamage, int32_t a_maxDamage, int32_t a_stages)
      : MinDamage(a_minDamage), MaxDamage(a_maxDamage), Stages(a_stages) {}

  int32_t MinDamage;
  int32_t MaxDamage;
  int32_t Stages;
};

// --- Slows, stuns and other conditions ---

class SlowAttackDisplayData : public UIDisplayData {
 public:
  explicit SlowAttackDisplayData(float a_slowAmmount) : SlowAmmount(a_slowAmmount) {}

  float SlowAmmount;
};

// Has the same field as SlowAttackDisplayData but no common base beyond UIDisplayData, so a lookup
// by type keeps slowed attacks and slowed movement apart.
class SlowMovespeedDisplayData : public UIDisplayData {
 public:
  explicit SlowMovespeedDisplayData(float a_slowAmmount) : SlowAmmount(a_slowAmmount) {}

  float SlowAmmount;
};

class StunnedDisplayData : public UIDisplayData {
 public:
  explicit StunnedDisplayData(float a_duration) : Duration(a_duration) {}

  float Duration;
};

// This entry and the next carry no values. Their presence in the container is the whole message,
// so a screen only tests whether the lookup returns null.
class TauntDisplayData : public UIDisplayData {};

class SuppressDeploymentZoneData : public UIDisplayData {};

// --- Hit points and shields ---

class HPModifierDisplayData : public UIDisplayData {
 public:
  explicit HPModifierDisplayData(int32_t a_extraHP) : ExtraHP(a_extraHP) {}

  int32_t ExtraHP;
};

// The percentage stays a FixedValue and can have a fraction, unlike the whole number in
// HealthPercentModifierDisplayData.
class HPPercentModifierDisplayData : public UIDisplayData {
 public:
  explicit HPPercentModifierDisplayData(FixedValue a_extraPercentHP) : ExtraPercentHP(a_extraPercentHP) {}

  FixedValue ExtraPercentHP;
};

class HealthPercentModifierDisplayData : public UIDisplayData {
 public:
  explicit HealthPercentModifierDisplayData(int32_t a_percentHealth) : PercentHealth(a_percentHealth) {}

  int32_t PercentHealth;
};

class HPPercentShieldDisplayData : public UIDisplayData {
 public:
  explicit HPPercentShieldDisplayData(FixedValue a_percentHP) : PercentHP(a_percentHP) {}

  FixedValue PercentHP;
};

// Not derived from HPPercentShieldDisplayData, so code that wants to show both kinds of shield
// needs two lookups.
class ShieldDisplayData : public UIDisplayData {
 public:
  ShieldDisplayData(float a_shieldHealthPercent, int32_t a_shieldRefresh)
      : ShieldHealthPercent(a_shieldHealthPercent), ShieldRefresh(a_shieldRefresh) {}

  float ShieldHealthPercent;
  int32_t ShieldRefresh;
};

// --- Ranges, areas and targets ---

class AreaRadiusModifierDisplayData : public UIDisplayData {
 public:
  // Describes a change to a radius, not an area. It stays outside the AreaDisplayData family, so a
  // search for areas passes over it.
  explicit AreaRadiusModifierDisplayData(float a_areaRadiusAmmount) : AreaRadiusAmmount(a_areaRadiusAmmount) {}

  float AreaRadiusAmmount;
};

class MaxRangeModifierDisplayData : public UIDisplayData {
 public:
  explicit MaxRangeModifierDisplayData(FixedValue a_extraRange) : ExtraRange(a_extraRange) {}

  FixedValue ExtraRange;
};

// Base of the entries that describe where targets are chosen. A lookup for this type returns
// whichever area was added first, so when an effect has several, ask for the exact type or go
// through All().
class AreaDisplayData : public UIDisplayData {
 public:
  explicit AreaDisplayData(Ref<CombatTargetSelectRequirements> a_requirements);
  ~AreaDisplayData() override;

  Ref<CombatTargetSelectRequirements> Requirements;
};

// Also the base for cones, chains and lines, which keep their own main measure in Radius. Code
// that finds an AoEDisplayData must rule out those types before showing Radius as the radius of a
// circle.
class AoEDisplayData : public AreaDisplayData {
 public:
  AoEDisplayData(float a_radius, Enums::EffectTargetFilter a_targets,
                 Ref<CombatTargetSelectRequirements> a_requirements)
      : AreaDisplayData(std::move(a_requirements)), Radius(a_radius), TargetType(a_targets) {}

  FixedValue Radius;
  Enums::EffectTargetFilter TargetType;
};

class ConeAngleDisplayData : public AoEDisplayData {
 public:
  // The height of the cone goes into Radius. An angle of 60 with a height of 5 is stored as
  // ConeAngle 60 and Radius 5.
  ConeAngleDisplayData(int32_t a_coneAngle, FixedValue a_height, Enums::EffectTargetFilter a_targets,
                       Ref<CombatTargetSelectRequirements> a_requirements)
      : AoEDisplayData(a_height.ToFloat(), a_targets, std::move(a_requirements)), ConeAngle(a_coneAngle) {}

  int32_t ConeAngle;
};

class ChainDisplayData : public AoEDisplayData {
 public:
  // The distance of a single jump goes into Radius, not the reach of the whole chain. With 3 jumps
  // of 4, Radius is 4 and MaxJumps is 3.
  ChainDisplayData(int32_t a_maxJumps, FixedValue a_jumpDistance, Enums::EffectTargetFilter a_targets,
                   Ref<CombatTargetSelectRequirements> a_requirements)
      : AoEDisplayData(a_jumpDistance.ToFloat(), a_targets, std::move(a_requirements)), MaxJumps(a_maxJumps) {}

  int32_t MaxJumps;
};

class LineWidthDisplayData : public AoEDisplayData {
 public:
  // Radius receives the width and Distance the length, so width 2 and length 10 give Radius 2 and
  // Distance 10. Both parameters have the same type, so the compiler does not notice if they are
  // swapped.
  LineWidthDisplayData(FixedValue a_lineWidth, FixedValue a_distance, Enums::EffectTargetFilter a_targets,
                       Ref<CombatTargetSelectRequirements> a_requirements)
      : AoEDisplayData(a_lineWidth.ToFloat(), a_targets, std::move(a_requirements)), Distance(a_distance.ToFloat()) {}

  float Distance;
};

// Derives from AreaDisplayData directly because it has no radius. A lookup for AoEDisplayData
// misses it, while one for AreaDisplayData finds it.
class GlobalAreaDisplayData : public AreaDisplayData {
 public:
  GlobalAreaDisplayData(int32_t a_maxTargets, Ref<CombatTargetSelectRequirements> a_requirements)
      : AreaDisplayData(std::move(a_requirements)), MaxTargets(a_maxTargets) {}

  int32_t MaxTargets;
};

// A radius in whole tiles, outside the area family: it has no target requirements and must be
// looked up by its own type.
class TileRadiusDisplayData : public UIDisplayData {
 public:
  explicit TileRadiusDisplayData(int32_t a_tileRadius) : TileRadius(a_tileRadius) {}

  int32_t TileRadius;
};

class ToggleDeploymentZoneDisplayData : public UIDisplayData {
 public:
  ToggleDeploymentZoneDisplayData(int32_t a_width, int32_t a_height) : Width(a_width), Height(a_height) {}

  int32_t Width;
  int32_t Height;
};

// --- Summons ---

class SummonDisplayData : public UIDisplayData {
 public:
  SummonDisplayData(int32_t a_unitTemplateID, int32_t a_unitLevel, float a_summonDelay, int32_t a_maxUnits)
      : UnitTemplateID(a_unitTemplateID), UnitLevel(a_unitLevel), SummonDelay(a_summonDelay), MaxUnits(a_maxUnits) {}

  int32_t UnitTemplateID;
  int32_t UnitLevel;
  float SummonDelay;  // ticks
  int32_t MaxUnits;
};

class SummonDeathDisplayData : public SummonDisplayData {
 public:
  // The third argument is the number of deaths, where the base class expects the delay. The base
  // receives a delay of 0, so 5 deaths and 2 units give SummonDelay 0, NumDeaths 5 and MaxUnits 2.
  // A lookup for SummonDisplayData also finds this entry, and its zero delay then says nothing
  // about the deaths needed.
  SummonDeathDisplayData(int32_t a_unitTemplateID, int32_t a_unitLevel, int32_t a_numDeaths, int32_t a_maxUnits)
      : SummonDisplayData(a_unitTemplateID, a_unitLevel, 0, a_maxUnits), NumDeaths(a_numDeaths) {}

  int32_t NumDeaths;
};

// Names several unit templates instead of one and is not a SummonDisplayData, so a search for
// ordinary summons does not return it. The list may be empty, so test it before reading the first
// ID.
class SummonScalableDisplayData : public UIDisplayData {
 public:
  SummonScalableDisplayData(std::vector<int32_t> a_unitTemplateIDs, int32_t a_scale, int32_t a_unitLevel,
                            int32_t a_numToSpawn)
      : UnitTemplateIDs(std::move(a_unitTemplateIDs)),
        Scale(a_scale),
        UnitLevel(a_unitLevel),
        NumToSpawn(a_numToSpawn) {}

  std::vector<int32_t> UnitTemplateIDs;
  int32_t Scale;
  int32_t UnitLevel;
  int32_t NumToSpawn;
};

class SummonBuildingDisplayData : public UIDisplayData {
 public:
  SummonBuildingDisplayData(int32_t a_towerTemplateID, int32_t a_unitLevel)
      : TowerTemplateID(a_towerTemplateID), UnitLevel(a_unitLevel) {}

  int32_t TowerTemplateID;
  int32_t UnitLevel;
};

// Unlike SummonBuildingDisplayData, this entry names no template; it gives only health, amount and
// level.
class SpawnBuildingDisplayData : public UIDisplayData {
 public:
  SpawnBuildingDisplayData(int32_t a_percentHealth, int32_t a_amount, int32_t a_level)
      : PercentHealth(a_percentHealth), Amount(a_amount), Level(a_level) {}

  int32_t PercentHealth;
  int32_t Amount;
  int32_t Level;
};

class ActiveAbilityIDModifierDisplayData : public UIDisplayData {
 public:
  explicit ActiveAbilityIDModifierDisplayData(int32_t a_activeAbilityTemplateID)
      : ActiveAbilityTemplateID(a_activeAbilityTemplateID) {}

  int32_t ActiveAbilityTemplateID;
};

// --- ScalableDisplayData: values that grow with the number of carriers of a power ---

class ScalableDisplayData : public UIDisplayData {
 public:
  // Only stores the three numbers. The scaled value is not computed or capped here, so the code
  // that reads the entry has to do both.
  ScalableDisplayData(int32_t a_baseValue, int32_t a_scaleValue, int32_t a_capValue)
      : BaseValue(a_baseValue), ScaleValue(a_scaleValue), CapValue(a_capValue) {}

  int32_t BaseValue;
  int32_t ScaleValue;
  int32_t CapValue;
};

// This class and the three after it differ only in type, which tells a screen what the numbers
// measure. When an effect adds both damage and stun, a lookup for ScalableDisplayData returns just
// the first, so ask for the exact type.
class ScalablePowerDisplayData : public ScalableDisplayData {
 public:
  using ScalableDisplayData::ScalableDisplayData;
};

class ScalableDamageDisplayData : public ScalableDisplayData {
 public:
  using ScalableDisplayData::ScalableDisplayData;
};

class ScalableStunDisplayData : public ScalableDisplayData {
 public:
  using ScalableDisplayData::ScalableDisplayData;
};

class ScalableDurationDisplayData : public ScalableDisplayData {
 public:
  using ScalableDisplayData::ScalableDisplayData;
};

// --- Times ---

class ToggleTimeDisplayData : public UIDisplayData {
 public:
  explicit ToggleTimeDisplayData(float a_duration) : Duration(a_duration) {}

  float Duration;  // seconds
};

// Counts in ticks, whereas ToggleTimeDisplayData counts in seconds. At the 30 ticks per second
// used for cooldowns, an interval of 45 is 1.5 seconds.
class PeriodicDisplayData : public UIDisplayData {
 public:
  explicit PeriodicDisplayData(float a_interval) : Interval(a_interval) {}

  float Interval;  // ticks
};

class CooldownDisplayData : public UIDisplayData {
 public:
  explicit CooldownDisplayData(const CooldownInfo& a_info);
  bool IsTimeCooldown() const;

  float Cooldown;  // seconds, or number of units
  // Meaningful only if IsTimeCooldown() is true. For a cost of 5 units it would hold 150, which is
  // not a time.
  FixedValue CooldownAsTicks;
  CooldownType CDType;
};

// For powers that are ready when enough units of certain types are alive.
class MinionCostDisplayData : public CooldownDisplayData {
 public:
  explicit MinionCostDisplayData(const CooldownInfo& a_info);

  // The entry's own copy of the unit types that count, while the inherited Cooldown holds how many
  // are needed. A lookup for CooldownDisplayData finds this entry too, so check the type before
  // printing seconds.
  std::vector<int32_t> Units;
};

}  // namespace qorv
