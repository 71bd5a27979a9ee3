// The authored description of a type of defence tower: a building template with everything that the tower needs in
// battle, its linked buildings, and its role in the economy. Use BuildingManager to find it.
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

  // The template id of the linked buildings, for example the targets of an artillery tower or the satellites.
  int32_t SupportBuildingTemplateID = 0;
  int32_t m_numCopies = 0;  // number of linked buildings, or of copies of the tower

  // --- Combat ---
  std::vector<int32_t> m_healthAtLevel;  // by level, starting with level 1
  FixedValue m_cooldown;                 // seconds between shots
  FixedValue m_minRange;
  FixedValue m_maxRange;
  int32_t m_numTargets = 0;                        // 0: its shots find their own targets
  int32_t m_maxRotSpeed = 0;                       // degrees per second; 0: does not turn
  Ref<TowerActivateMethod> m_towerActivateMethod;  // null: active immediately
  EMovementType m_targetTypes = EMovementType::None;
  Effects ActivateEffectData;
  Effects AttackEffectData;
  Effects DeathEffectData;
  Effects ScoutingEffectData;

  // --- Presentation ---
  std::string AttackTintCurveName;  // curve that tints the targets that are hit
  int32_t m_activeEffectID = 0;
  int32_t m_persistantActiveFXID = 0;
  int32_t m_DeathAudioSoundBankID = 0;
  std::string m_DeathAudioGroupName;
  int32_t m_displayAttackRange = -1;  // -1: not displayed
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
  int32_t m_lootLevel = 0;  // PvP band in which it becomes a reward; negative: not shown in the arsenal
  SecondaryUnitType m_secondaryUnitType = SecondaryUnitType::NONE;
  int32_t m_secondaryUnitID = 0;

  TowerActivateMethod* ActivateMethod() const;
  // Loaded on first use.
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
