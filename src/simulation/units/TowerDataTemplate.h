// The authored description of one kind of defence tower: a building template with everything that the tower needs in
// battle, the buildings that come with it, and its place in the economy. BuildingManager finds it.
#pragma once

#include <string>
#include <vector>

#include "foundation/types/Enums.h"
#include "simulation/effects/presentation/ICombatPreloader.h"
#include "simulation/town/buildings/BuildingTemplate.h"
#include "simulation/units/ITokenResourceObject.h"

namespace qorv {

class BuildingDataMultiDefenseTower;
class BuildingDataTowerSupport;
class CombatDisplayDataContainer;
class CombatEffectLevelData;
class CombatEffectLevelResults;
class LocalizationText;
class LogSubSystem;
class PresentationEffectInfo;
class TowerActivateMethod;
class TownData;
class UnitTemplate;

class TowerDataTemplate : public BuildingTemplate, public ITokenResourceObject, public IPreloadedAssetOwner {
  QORV_TYPE(TowerDataTemplate, BuildingTemplate)
 public:
  enum class SecondaryUnitType : int32_t { NONE, UNIT, BUILDING, TOWER };
  using Effects = std::vector<Ref<CombatEffectLevelData>>;
  using PresentationEffects = std::vector<Ref<PresentationEffectInfo>>;

  static LogSubSystem& SubSys;

  TowerDataTemplate();
  ~TowerDataTemplate() override;

  // The kind of building that comes with the tower: an artillery's targets, satellites, what a generator protects.
  int32_t SupportBuildingTemplateID = 0;
  int32_t m_numCopies = 0;  // of those buildings, or of the tower itself

  // --- In battle ---
  std::vector<int32_t> m_healthAtLevel;  // of level 1 first
  FixedValue m_cooldown;                 // seconds between shots
  FixedValue m_minRange;
  FixedValue m_maxRange;
  int32_t m_numTargets = 0;                        // 0: its shots find their own targets
  int32_t m_maxRotSpeed = 0;                       // degrees per second; below 1 it does not turn
  Ref<TowerActivateMethod> m_towerActivateMethod;  // none: at once
  EMovementType m_targetTypes = EMovementType::None;
  Effects ActivateEffectData;
  Effects AttackEffectData;
  Effects DeathEffectData;
  Effects ScoutingEffectData;

  // --- What shows it ---
  std::string AttackTintCurveName;  // tints what the tower hits
  int32_t m_activeEffectID = 0;
  int32_t m_persistantActiveFXID = 0;
  int32_t m_DeathAudioSoundBankID = 0;
  std::string m_DeathAudioGroupName;
  int32_t m_displayAttackRange = -1;  // -1: none is shown
  int32_t m_structureCount = 0;
  Ref<LocalizationText> m_targetText;
  bool m_showRadiusText = false;
  int32_t DMPortraitTID = 0;
  bool PlayScoutingEffectInMoveMode = false;
  int32_t IdleUnitID = -1;

  // --- Economy ---
  bool m_isTokenResource = false;
  Enums::TowerSlotType m_slotType = Enums::TowerSlotType::NONE;
  Enums::RARITY m_rarity = Enums::RARITY::STARTER;
  Enums::FACTION m_faction = Enums::FACTION::MILITARY;
  int32_t m_lootLevel = 0;  // the PvP band in which it becomes a reward; below 0 it is not offered
  SecondaryUnitType m_secondaryUnitType = SecondaryUnitType::NONE;
  int32_t m_secondaryUnitID = 0;

  TowerActivateMethod* ActivateMethod() const;
  // Looked up at first use.
  const PresentationEffects& ActiveEffect() const;
  const PresentationEffects& PersistantActiveFX() const;

  PlacementType LinkedBuildingPlacementType() const override;
  int32_t LinkedBuildingPlacementCost() const override;
  bool WantsDefenseTowerCounts() const override { return true; }
  int32_t GetHealthForLevel(int32_t a_level) const override;
  int32_t GetDamageForLevel(int32_t a_level) const;
  int32_t GetDPSForLevel(int32_t a_level) const;
  int32_t GetMaxLevel() const;

  Ref<UnitTemplate> GetIdleUnit() const;
  Ref<UnitTemplate> GetSecondaryUnit() const;
  Ref<BuildingTemplate> GetSecondaryBuilding() const;
  Ref<BuildingDataTowerSupport> CreateSupportBuildingData(TownData* a_townData) const;
  Ref<BuildingDataMultiDefenseTower> CreateCopyTowerData(TownData* a_townData) const;

  Ref<CombatDisplayDataContainer> GetDisplayDataForLevel(int32_t a_level) const;
  static void ProcessDisplayInformation(CombatEffectLevelResults* a_results, CombatDisplayDataContainer& a_displayData);
  Ref<LocalizationText> GetTargetTypeDescription() const;
  int32_t GetDMTokenPortrait() const { return DMPortraitTID; }

  const std::string& TokenResourceID() const override { return m_tokenResourceID; }
  void SetTokenResourceID(std::string a_id) override { m_tokenResourceID = std::move(a_id); }
  std::string GetResourceName() const override;
  bool IsResourceObject() const override { return m_isTokenResource; }
  std::string ResourceTitle() const override;
  std::string ResourceDescription() const override;

  Kind OwnerType() const override { return Kind::Tower; }
  int32_t OwnerTemplateID() const override { return TemplateID; }
  void GatherPreloadStats(ICombatPreloader& a_preloader);

 private:
  struct EffectList {
    PresentationEffects effects;
    bool cached = false;
    const PresentationEffects& Get(int32_t a_id);
  };

  std::string m_tokenResourceID;
  mutable EffectList m_activeEffect;
  mutable EffectList m_persistantActiveFX;
};

QORV_ENUM(TowerDataTemplate::SecondaryUnitType)

}  // namespace qorv
