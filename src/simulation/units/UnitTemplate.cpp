/*
 * Registers the members of UnitTemplate with the type description and derives from them the values
 * that combat needs: target flags, turning speeds, health, damage and the effects to preload. The
 * turning speeds form a chain from MoveSpeed to an angle per second, then per tick, then per tick
 * while standing. These results, the target flags and the loaded effect lists are kept after the
 * first query, so the fields they depend on must be set before that and stay unchanged afterwards.
 */
#include "simulation/units/UnitTemplate.h"

#include <algorithm>

#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "serialization/ETLAttributes.h"
#include "simulation/combat/recording/InputRecorder.h"
#include "simulation/effects/CombatEffectLevelData.h"
#include "simulation/effects/CombatEffectsHelper.h"
#include "simulation/effects/presentation/DelayedEffectManager.h"
#include "simulation/effects/timing/CombatResultEffectInfo.h"
#include "simulation/town/grid/TileSize.h"
#include "simulation/units/navigation/NodePassageRules.h"

namespace qorv {

// DisplayNameKey is registered as a method because its value is derived from m_displayName on
// demand. The cached turning speeds and target flags are left out, as they can be calculated again
// from MoveSpeed and TargetCategories.
QORV_DESCRIBE(UnitTemplate) {
  type.Namespace("QorvSim.Common");
  type.With(New<ETLObjectAttribute>("unittemplate"));
  type.Add("UnitTemplateID", &Self::UnitTemplateID).With(New<ETLDataAttribute>());
  type.Add("DebugName", &Self::DebugName).With(New<ETLDataAttribute>());
  type.Method("DisplayNameKey", &Self::DisplayNameKey).With(New<ETLDataAttribute>());
  QORV_FIELDS(IsCitizen, m_tokenResourceID, m_displayName, m_numUnitText, MovementSpeedText, AttackRangeText,
              AttackTintCurveName, AttackTintCurveDuration, ShortBioText, ActivePowerNameText,
              ActivePowerDescriptionText, ClassIconName, TargetText, DamageInfoText, LevelData, AttackEffectData,
              ActivateEffectData, DeathEffectData, CombatPrefabID);
  type.Add("Rarity", &Self::Rarity).With(New<ETLDataAttribute>());
  type.Add("Faction", &Self::Faction).With(New<ETLDataAttribute>());
  QORV_FIELDS(MoveSpeed, TownMoveSpeed, MovementType, TargetTypes, AttackCooldownTime, MinAttackRange, MaxAttackRange,
              NumAttackTargets, DeploymentCost, TargetCategories, PathTolerance, SightRange, AttackOverWalls,
              RateOfFireCentiSeconds, IsLarge, IsSuicidal, TownPrefabID, TargetsFriendsOnly, CombatSpawnDuration,
              LootLevel, m_spriteTID, InspectionSpriteTID, ActivePowerSpriteTID, DMPortraitTID, m_secondaryUnitID,
              PostCombatCelebrateDuration, ActivePowerTID);
}
// Only the effect IDs are described; the lists loaded from them are runtime state.
QORV_DESCRIBE(UnitTemplate::UnitLevelData) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(SpawnEffectsID, DeathEffectsID, JumpEffectsID, Health);
}
// A category added to the enum in the header must be added here too, or the description will not
// know it.
QORV_DESCRIBE_ENUM(UnitTemplate::TargetCategory) {
  type.In<UnitTemplate>();
  QORV_MEMBERS(UnitTemplate::TargetCategory, None, Any, AnyFriendly, BuildingsAndWalls, BuildingsAndWallsInProximity,
               StarBuilding, StarBuildingInProximity, FodderBuilding, FodderBuildingInProximity, NonFodderBuilding,
               NonFodderBuildingInProximity, TowerBuilding, TowerBuildingInProximity, AirTowerBuilding, AnyBuilding,
               AnyBuildingInProximity, WallBuilding, WallBuildingInProximity, EnemyUnit, EnemyUnitInProximity,
               FriendlyUnit, FriendlyUnitInProximity);
}

LogSubSystem& UnitTemplate::SubSys = LogSubSystem::Create("UnitTemplate", LogLevel::All, LogLevel::Status);

UnitTemplate::UnitTemplate() = default;
UnitTemplate::~UnitTemplate() = default;
UnitTemplate::UnitLevelData::UnitLevelData() = default;
UnitTemplate::UnitLevelData::~UnitLevelData() = default;

// Loads the list once and then returns the same one, whatever ID is passed later. An ID below 1
// returns the list still empty and leaves the flag unset, so a valid ID assigned afterwards is
// still loaded.
const UnitTemplate::UnitLevelData::Effects& UnitTemplate::UnitLevelData::EffectList::Get(int32_t a_id) {
  if (!cached && a_id >= 1) {
    DelayedEffectManager::Find(a_id, effects);
    CombatEffectsHelper::PreloadEffect(effects);
    cached = true;
  }
  return effects;
}
// The returned lists are ignored; the calls matter because each getter loads and preloads its list
// on first use.
void UnitTemplate::UnitLevelData::PreloadEffects() {
  SpawnEffects();
  DeathEffects();
  JumpEffects();
}

// --- Targets ---

UnitTemplate::TargetCategory UnitTemplate::FirstTargetCategory() const {
  // The check must come first, since front() on an empty vector is undefined.
  return TargetCategories.empty() ? TargetCategory::None : TargetCategories.front();
}

// The order of preference plays no part here: a match in any position counts. An empty list gives
// false.
static bool HasAnyOf(const std::vector<UnitTemplate::TargetCategory>& a_categories,
                     std::initializer_list<UnitTemplate::TargetCategory> a_asked) {
  return std::find_first_of(a_categories.begin(), a_categories.end(), a_asked.begin(), a_asked.end()) !=
         a_categories.end();
}
bool UnitTemplate::TargetsFriendlies() const {
  // The optional tells "not asked yet" from a cached false, so a negative answer is not searched
  // for again. {EnemyUnit, FriendlyUnit} gives true, while {Any} gives false. TargetsFriendsOnly
  // has no influence.
  if (!m_targetsFriendlies) {
    m_targetsFriendlies = HasAnyOf(TargetCategories, {TargetCategory::AnyFriendly, TargetCategory::FriendlyUnit,
                                                      TargetCategory::FriendlyUnitInProximity});
  }
  return *m_targetsFriendlies;
}
bool UnitTemplate::TargetsWalls() const {
  if (!m_targetsWalls) {
    // AnyBuilding does not count as targeting walls; only the four categories that name walls do.
    m_targetsWalls =
        HasAnyOf(TargetCategories, {TargetCategory::BuildingsAndWalls, TargetCategory::BuildingsAndWallsInProximity,
                                    TargetCategory::WallBuilding, TargetCategory::WallBuildingInProximity});
  }
  return *m_targetsWalls;
}

NodePassageRules UnitTemplate::BaseNodePassageRules() const {
  return {false, 0, !IsLarge};
}

// --- Turning speed: a quarter turn per tile walked ---

FixedValue UnitTemplate::MaxTurnSpeed() const {
  // At two tiles per second this gives two quarter turns, so half a circle per second. Zero marks
  // the value as not calculated; a unit with MoveSpeed zero just repeats the multiplication and
  // gets zero again.
  if (m_maxTurnSpeed == FixedValue::ZERO) m_maxTurnSpeed = FixedMath::QUARTER_CIRCLE * MoveSpeed * INV_TILE_SIZE;
  return m_maxTurnSpeed;
}
FixedValue UnitTemplate::MaxTurnPerFrame() const {
  if (m_maxTurnPerFrame == FixedValue::ZERO) m_maxTurnPerFrame = MaxTurnSpeed() * InputRecorder::COMBAT_FRAME_TIME;
  return m_maxTurnPerFrame;
}
FixedValue UnitTemplate::MaxStationaryTurnPerFrame() const {
  // Four times the moving rate: a standing unit can turn a full circle in the time it would need
  // to walk one tile.
  if (m_maxStationaryTurnPerFrame == FixedValue::ZERO) m_maxStationaryTurnPerFrame = MaxTurnPerFrame() * FixedValue(4);
  return m_maxStationaryTurnPerFrame;
}
FixedValue UnitTemplate::InverseMovingTurnAngleRange() const {
  // One divided by the span between MinMovingTurnAngle and MAX_MOVING_TURN_ANGLE, which lets
  // callers scale an angle in that span by multiplying. It requires the turn per tick to stay
  // below a quarter circle, meaning less than one tile walked per tick.
  return FixedValue::ONE / (MAX_MOVING_TURN_ANGLE - MaxTurnPerFrame());
}

// --- Health and damage ---

int32_t UnitTemplate::GetMaxHealth(int32_t a_level) const {
  // Without this return, the upper bound below would be -1 and std::clamp would get an invalid
  // range.
  if (LevelData.empty()) return 0;
  const int64_t last = static_cast<int64_t>(LevelData.size()) - 1;
  // Level 1 is index 0. With ten entries, level 0 gives the first and level 15 the tenth. The
  // subtraction is done in 64 bits so that the lowest int32_t cannot overflow.
  return LevelData[static_cast<size_t>(std::clamp<int64_t>(int64_t{a_level} - 1, 0, last))]->Health;
}

int32_t UnitTemplate::GetBaseAttackDamage(int32_t a_level) const {
  if (a_level <= 0) return -1;
  // The first effect with a damage of zero or more wins, and later ones are not added. Values of
  // -1, 0 and 30 return 0.
  for (const Ref<CombatEffectLevelData>& effect : AttackEffectData) {
    const Ref<CombatEffectLevelResults> results = effect->GetResults(a_level);
    const int32_t damage = results ? results->GetBaseDamage() : -1;
    if (damage >= 0) return damage;
  }
  return -1;
}

int32_t UnitTemplate::GetExpectedAttackDamage(int32_t a_level, TargetableInstance* a_target,
                                              TargetableInstance* a_source) const {
  if (a_level < 1 || AttackEffectData.empty()) return -1;
  int32_t sum = 0;
  for (const Ref<CombatEffectLevelData>& effect : AttackEffectData) {
    if (const Ref<CombatEffectLevelResults> results = effect->GetResults(a_level)) {
      // Negative results count as zero so that they cannot reduce the sum: 30, -1 and 12 give 42.
      // If no effect has results for the level, the sum stays 0, not -1.
      sum += std::max(0, results->GetExpectedDamage(a_target, a_source));
    }
  }
  return sum;
}

// --- Preloading ---

void UnitTemplate::GatherPreloadStats(ICombatPreloader& a_preloader) {
  CombatEffectLevelData::GatherAttackPreloadStats(AttackEffectData, AttackCooldownTime, MaxAttackRange, a_preloader,
                                                  *this);
  for (const auto* effects : {&ActivateEffectData, &DeathEffectData}) {
    for (const Ref<CombatEffectLevelData>& effect : *effects) effect->GatherPreloadStats(a_preloader, *this, -1);
  }
  if (LevelData.empty()) return;
  // Only the effects of level 1 are gathered here. Calling the getters also loads the lists if
  // that has not happened yet.
  UnitLevelData& first = *LevelData.front();
  for (const auto* effects : {&first.SpawnEffects(), &first.DeathEffects(), &first.JumpEffects()}) {
    CombatEffectsHelper::GatherPreloadStats(*effects, a_preloader, this, -1);
  }
}

}  // namespace qorv
