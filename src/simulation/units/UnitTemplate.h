// The authored description of a type of unit: the player's army units (citizens) and the creatures of battles. It
// defines the behaviour of units; screens display its texts, levels and tokens. Use UnitManager to find it.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "foundation/math/FixedMath.h"
#include "foundation/types/Enums.h"
#include "simulation/effects/presentation/ICombatPreloader.h"
#include "simulation/units/EMovementType.h"
#include "simulation/units/ITokenResourceObject.h"

namespace qorv {

class CombatDisplayDataContainer;
class CombatEffectLevelData;
class CrystalInstance;
class CrystalPropertyModifier;
class LocalizationText;
class LogSubSystem;
class PresentationEffectInfo;
class TargetableInstance;
struct NodePassageRules;

class UnitTemplate : public Object, public ITokenResourceObject, public IPreloadedAssetOwner {
  QORV_TYPE(UnitTemplate, Object)
 public:
  using EMovementType = qorv::EMovementType;

  // The types of targets that a unit can prefer. UnitInstance::Match defines their meaning.
  enum class TargetCategory : int32_t {
    None = -1,
    Any,
    AnyFriendly,
    BuildingsAndWalls,
    BuildingsAndWallsInProximity,
    StarBuilding,
    StarBuildingInProximity,
    FodderBuilding,
    FodderBuildingInProximity,
    NonFodderBuilding,
    NonFodderBuildingInProximity,
    TowerBuilding,
    TowerBuildingInProximity,
    AirTowerBuilding,
    AnyBuilding,
    AnyBuildingInProximity,
    WallBuilding,
    WallBuildingInProximity,
    EnemyUnit,
    EnemyUnitInProximity,
    FriendlyUnit,
    FriendlyUnitInProximity,
  };

  class UnitLevelData : public Object {
    QORV_TYPE(UnitLevelData, Object)
   public:
    using Effects = std::vector<Ref<PresentationEffectInfo>>;

    UnitLevelData();
    ~UnitLevelData() override;

    int32_t SpawnEffectsID = 0;
    int32_t DeathEffectsID = 0;
    int32_t JumpEffectsID = 0;
    int32_t Health = 0;

    // Loaded on first use.
    const Effects& SpawnEffects() { return m_spawnEffects.Get(SpawnEffectsID); }
    const Effects& DeathEffects() { return m_deathEffects.Get(DeathEffectsID); }
    const Effects& JumpEffects() { return m_jumpEffects.Get(JumpEffectsID); }
    void PreloadEffects();

   private:
    struct EffectList {
      Effects effects;
      bool cached = false;
      const Effects& Get(int32_t a_id);
    };
    EffectList m_spawnEffects;
    EffectList m_deathEffects;
    EffectList m_jumpEffects;
  };

  static constexpr FixedValue MAX_MOVING_TURN_ANGLE = FixedMath::QUARTER_CIRCLE;
  static LogSubSystem& SubSys;

  UnitTemplate();
  ~UnitTemplate() override;

  // --- Identity ---
  int32_t UnitTemplateID = 0;
  std::string DebugName;
  bool IsCitizen = false;
  Enums::RARITY Rarity = Enums::RARITY::STARTER;
  Enums::FACTION Faction = Enums::FACTION::MILITARY;
  int32_t LootLevel = 0;  // PvP band in which it becomes a reward; negative: not shown in the arsenal

  // --- Texts and pictures ---
  Ref<LocalizationText> m_displayName;
  Ref<LocalizationText> m_numUnitText;
  Ref<LocalizationText> MovementSpeedText;
  Ref<LocalizationText> AttackRangeText;
  Ref<LocalizationText> ShortBioText;
  Ref<LocalizationText> ActivePowerNameText;
  Ref<LocalizationText> ActivePowerDescriptionText;
  Ref<LocalizationText> TargetText;
  Ref<LocalizationText> DamageInfoText;
  std::string ClassIconName;  // also the key of the text that describes this type of unit
  int32_t m_spriteTID = 0;
  int32_t InspectionSpriteTID = 0;
  int32_t ActivePowerSpriteTID = 0;
  int32_t DMPortraitTID = 0;
  int32_t CombatPrefabID = 0;
  int32_t TownPrefabID = 0;
  std::string AttackTintCurveName;  // curve that tints the targets that are hit
  FixedValue AttackTintCurveDuration;
  int32_t PostCombatCelebrateDuration = 0;  // ticks

  // --- Levels and effects ---
  std::vector<Ref<UnitLevelData>> LevelData;  // by level, starting with level 1
  std::vector<Ref<CombatEffectLevelData>> AttackEffectData;
  std::vector<Ref<CombatEffectLevelData>> ActivateEffectData;
  std::vector<Ref<CombatEffectLevelData>> DeathEffectData;
  int32_t ActivePowerTID = 0;
  int32_t m_secondaryUnitID = 0;  // a unit that belongs to this one; 0: none

  // --- Movement ---
  FixedValue MoveSpeed;      // per second, in combat
  FixedValue TownMoveSpeed;  // per second, for citizens outside of combat
  EMovementType MovementType = EMovementType::None;
  bool IsLarge = false;             // needs wider paths
  int32_t CombatSpawnDuration = 0;  // ticks between spawning and the first action

  // --- Attack ---
  EMovementType TargetTypes = EMovementType::None;
  std::vector<TargetCategory> TargetCategories;  // in order of preference; None in the first place disables targeting
  bool TargetsFriendsOnly = false;
  FixedValue AttackCooldownTime;       // seconds
  int32_t RateOfFireCentiSeconds = 0;  // only displayed
  FixedValue MinAttackRange;           // not used
  FixedValue MaxAttackRange;
  FixedValue SightRange;
  FixedValue PathTolerance;
  bool AttackOverWalls = false;
  int32_t NumAttackTargets = 0;
  bool IsSuicidal = false;
  int32_t DeploymentCost = 0;  // energy

  // Returns None if the template has no categories, so that the unit has no targets.
  TargetCategory FirstTargetCategory() const;
  bool TargetsEnemies() const { return true; }
  bool TargetsFriendlies() const;
  bool TargetsWalls() const;
  NodePassageRules BaseNodePassageRules() const;

  // Angles per second and per tick, in the unit of FixedMath. Calculated from the speed on first use.
  FixedValue MaxTurnSpeed() const;
  FixedValue MaxTurnPerFrame() const;
  FixedValue MaxStationaryTurnPerFrame() const;
  FixedValue MinMovingTurnAngle() const { return MaxTurnPerFrame(); }
  FixedValue InverseMovingTurnAngleRange() const;

  int32_t GetMaxHealth(int32_t a_level) const;
  int32_t GetBaseAttackDamage(int32_t a_level) const;  // -1 if no attack deals damage
  // Returns -1 if there is no attack.
  int32_t GetExpectedAttackDamage(int32_t a_level, TargetableInstance* a_target, TargetableInstance* a_source) const;

  // --- Display data ---
  LocalizationText* DisplayName() const;
  std::string DisplayNameKey() const;
  LocalizationText* NumUnitText() const;
  Ref<LocalizationText> GetUnitTypeDescriptionString() const;
  int32_t GetInspectionIcon() const { return InspectionSpriteTID; }
  int32_t GetIcon() const { return m_spriteTID; }
  int32_t GetIconTID() const { return m_spriteTID; }
  int32_t GetActivePowerIcon() const { return ActivePowerSpriteTID; }
  int32_t GetDMTokenPortrait() const { return DMPortraitTID; }
  Ref<UnitTemplate> GetSecondaryUnit() const;

  Ref<CombatDisplayDataContainer> GetActivateDisplayData(int32_t a_level) const;
  Ref<CombatDisplayDataContainer> GetAttackDisplayData(int32_t a_level) const;
  Ref<CombatDisplayDataContainer> GetPassiveDisplayData(int32_t a_level) const;
  Ref<CombatDisplayDataContainer> GetCombatPowerDisplayData(int32_t a_level) const;  // null if there is no power

  // Return -1 if the unit has no rarity.
  int32_t GetRewardTokensToLevelUp(int32_t a_currentLevel) const;
  int32_t GetCurrencyCostToLevelUp(int32_t a_currentLevel) const;
  int32_t GetExperienceEarnedOnLevelUp(int32_t a_currentLevel) const;
  int32_t GetMaxLevel() const;

  bool CanUseCrystalPrimaryModifier(const CrystalInstance& a_crystal) const;
  bool CanUseCrystalSecondaryModifier(const CrystalInstance& a_crystal, int32_t a_index) const;
  bool CanUseCrystalModifier(const CrystalPropertyModifier* a_modifier) const;

  static bool IsShieldTemplate(int32_t a_templateID) { return a_templateID > 7000; }

  // --- Tokens; only used for citizens ---
  const std::string& TokenResourceID() const override { return m_tokenResourceID; }
  void SetTokenResourceID(std::string a_id) override { m_tokenResourceID = std::move(a_id); }
  std::string GetResourceName() const override;
  bool IsResourceObject() const override { return IsCitizen; }
  std::string ResourceTitle() const override;
  std::string ResourceDescription() const override;

  Kind OwnerType() const override { return Kind::Unit; }
  int32_t OwnerTemplateID() const override { return UnitTemplateID; }
  void GatherPreloadStats(ICombatPreloader& a_preloader);

 private:
  std::string m_tokenResourceID;
  mutable FixedValue m_maxTurnSpeed;
  mutable FixedValue m_maxTurnPerFrame;
  mutable FixedValue m_maxStationaryTurnPerFrame;
  mutable std::optional<bool> m_targetsFriendlies;
  mutable std::optional<bool> m_targetsWalls;
};

QORV_ENUM(UnitTemplate::TargetCategory)

}  // namespace qorv
