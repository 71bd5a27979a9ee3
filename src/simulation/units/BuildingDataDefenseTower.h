// The data of a placed defence tower, and its variants. They differ in their linked buildings: how these are found when
// a town is loaded, created when a tower is placed, protected in battle, and destroyed together with the tower.
#pragma once

#include <optional>
#include <vector>

#include "foundation/math/FixedVectors.h"
#include "simulation/effects/status/PropertyModifier.h"
#include "simulation/town/buildings/BuildingData.h"

namespace qorv {

class BuildingDataDefenseTower;
class BuildingDataTowerSupport;
class DefenseTowerUnitData;
class LogSubSystem;
class TargetableInstance;
class TowerDataTemplate;

// Implemented by towers (ILinkedDefenseTowersData) and their support buildings (ILinkedSupportBuildingData), which find
// each other by their ids when a town is loaded.
class ILinkedDefenseTowersData {
 public:
  virtual ~ILinkedDefenseTowersData() = default;
  virtual int32_t LinkedBuildingID() const = 0;
  virtual void LinkData(BuildingDataTowerSupport& a_support) = 0;
};
class ILinkedSupportBuildingData {
 public:
  virtual ~ILinkedSupportBuildingData() = default;
  virtual int32_t LinkedBuildingID() const = 0;
  virtual void LinkData(BuildingDataDefenseTower& a_tower) = 0;
};

class BuildingDataDefenseTower : public BuildingData, public IBuildingDataLevelProvider {
  QORV_TYPE(BuildingDataDefenseTower, BuildingData)
 public:
  using Buildings = std::vector<Ref<BuildingInstance>>;

  static LogSubSystem& SubSys;

  BuildingDataDefenseTower();
  BuildingDataDefenseTower(Ref<BuildingTemplate> a_template, TownData* a_townData);
  ~BuildingDataDefenseTower() override;

  // Reads one object of the grid's list of towers. Its type tag determines the variant. Returns null for an empty
  // object.
  static Ref<BuildingDataDefenseTower> ReadTower(QSJsonReader& a_reader);

  Ref<DefenseTowerUnitData> TowerData;  // the player's data for this type of tower; may be null

  TowerDataTemplate* DataTemplate() const;
  Ref<BuildingTemplate> LoadTemplate() const override;
  void Init();
  int32_t Level() const;
  int32_t GetLevel() const override { return Level(); }
  int32_t GetHealthForLevel(int32_t a_level) const override;
  InterfaceRef<BuildingView> Instantiate() const override;

  int32_t GetBaseAttackCooldownInTicks() const;
  int32_t GetModifiedAttackCooldownInTicks() const;  // never 0
  void AddAttackCooldownPercentModifier(const PropertyModifierDelegate<FixedValue>& a_modifier);
  void RemoveAttackCooldownPercentModifier(const PropertyModifierDelegate<FixedValue>& a_modifier);
  void ResetAllProperties() { m_attackCooldownModifier->ResetProperty(); }

  void OnEndCombat(BuildingInstance& a_building) override;

  // --- Linked buildings ---
  virtual bool HasTargetTowers() const { return false; }
  virtual std::vector<int32_t> SupportAndTargetBuildingIDs() const { return {}; }
  // Returns the buildings to place for a new tower, starting with the tower itself. Returns nullopt if the town or a
  // template is missing.
  virtual std::optional<Buildings> CreateAndLinkSupportBuildingInstances(BuildingInstance& a_mainBuilding);
  virtual std::vector<int32_t> LinkedBuildingIDs() const { return {}; }
  virtual int32_t ExpectedLinkedCount() const;
  virtual int32_t LinkedBuildingTemplateID() const { return -1; }

 protected:
  // Finds a building of the current town by its id. Returns null if it does not exist.
  BuildingInstance* Find(int32_t a_buildingID) const;
  TownData* CurrentTown() const;  // may be null
  int32_t SupportTemplateID() const;

 private:
  Ref<ScalableIntPropertyModifier> m_attackCooldownModifier;
};

// The common base class of towers that protect a list of linked buildings in battle.
class BuildingDataLinkedDefenseTower : public BuildingDataDefenseTower {
  QORV_TYPE(BuildingDataLinkedDefenseTower, BuildingDataDefenseTower)
 public:
  using BuildingDataDefenseTower::BuildingDataDefenseTower;

  void SetLinks(std::vector<int32_t> a_buildingIDs) { Links() = std::move(a_buildingIDs); }
  std::vector<int32_t> SupportAndTargetBuildingIDs() const override { return Links(); }
  void PostConstructInit(GameInstance* a_game) override;
  void OnStartCombat(BuildingInstance& a_building) override;
  void OnEndCombat(BuildingInstance& a_building) override;
  void OnDestruction(BuildingInstance& a_building, TargetableInstance* a_destroyer) override;

 protected:
  virtual std::vector<int32_t>& Links() = 0;
  const std::vector<int32_t>& Links() const { return const_cast<BuildingDataLinkedDefenseTower*>(this)->Links(); }
  virtual void OnProtected(BuildingInstance& /*a_linked*/) {}
  std::optional<Buildings> CreateLinkedBuildings(BuildingInstance& a_mainBuilding);
};

class BuildingDataArtilleryDefenseTower : public BuildingDataLinkedDefenseTower {
  QORV_TYPE(BuildingDataArtilleryDefenseTower, BuildingDataLinkedDefenseTower)
 public:
  using BuildingDataLinkedDefenseTower::BuildingDataLinkedDefenseTower;

  // The positions of the target buildings, which are only set during a battle. The range of the tower is measured from
  // them.
  const std::vector<FixedVector3>& TargetPositions() const { return m_targetPositions; }

  void PostConstructInit(GameInstance* a_game) override;
  void OnEndCombat(BuildingInstance& a_building) override;
  bool HasTargetTowers() const override { return true; }
  std::optional<Buildings> CreateAndLinkSupportBuildingInstances(BuildingInstance& a_mainBuilding) override;
  std::vector<int32_t> LinkedBuildingIDs() const override { return m_targetBuildingIDs; }
  int32_t LinkedBuildingTemplateID() const override { return SupportTemplateID(); }

 protected:
  std::vector<int32_t>& Links() override { return m_targetBuildingIDs; }
  void OnProtected(BuildingInstance& a_linked) override;

 private:
  std::vector<int32_t> m_targetBuildingIDs;
  std::vector<FixedVector3> m_targetPositions;
};

class BuildingDataSatelliteTower : public BuildingDataLinkedDefenseTower {
  QORV_TYPE(BuildingDataSatelliteTower, BuildingDataLinkedDefenseTower)
 public:
  using BuildingDataLinkedDefenseTower::BuildingDataLinkedDefenseTower;

  const Buildings& GetSatelliteTowers();

  bool HasTargetTowers() const override { return true; }
  std::optional<Buildings> CreateAndLinkSupportBuildingInstances(BuildingInstance& a_mainBuilding) override;
  std::vector<int32_t> LinkedBuildingIDs() const override { return m_satelliteTowerIDs; }
  int32_t LinkedBuildingTemplateID() const override { return SupportTemplateID(); }

 protected:
  std::vector<int32_t>& Links() override { return m_satelliteTowerIDs; }
  void OnProtected(BuildingInstance& a_linked) override;

 private:
  std::vector<int32_t> m_satelliteTowerIDs;
  Buildings SatelliteTowers;
};

class BuildingDataShieldGenerator : public BuildingDataLinkedDefenseTower {
  QORV_TYPE(BuildingDataShieldGenerator, BuildingDataLinkedDefenseTower)
 public:
  using BuildingDataLinkedDefenseTower::BuildingDataLinkedDefenseTower;

 protected:
  std::vector<int32_t>& Links() override { return m_targetBuildingIDs; }

 private:
  std::vector<int32_t> m_targetBuildingIDs;
};

// A tower that consists of several copies.
class BuildingDataMultiDefenseTower : public BuildingDataDefenseTower {
  QORV_TYPE(BuildingDataMultiDefenseTower, BuildingDataDefenseTower)
 public:
  using BuildingDataDefenseTower::BuildingDataDefenseTower;

  void PostConstructInit(GameInstance* a_game) override;
  // Returns true if a_allTargets contains another copy, so that all copies of a tower count as one target.
  bool IsCopy(const std::vector<Ref<TargetableInstance>>& a_allTargets) const override;
  std::optional<Buildings> CreateAndLinkSupportBuildingInstances(BuildingInstance& a_mainBuilding) override;
  std::vector<int32_t> LinkedBuildingIDs() const override { return m_copyIds; }
  int32_t LinkedBuildingTemplateID() const override { return m_templateId; }

  std::vector<int32_t> m_copyIds;  // building ids of the other copies
};

// A tower with one support building.
class BuildingDataPairedDefenseTower : public BuildingDataDefenseTower, public ILinkedDefenseTowersData {
  QORV_TYPE(BuildingDataPairedDefenseTower, BuildingDataDefenseTower)
 public:
  using BuildingDataDefenseTower::BuildingDataDefenseTower;

  int32_t SupportBuildingID = 0;  // 0: not known yet

  int32_t LinkedBuildingID() const override { return SupportBuildingID; }
  void LinkData(BuildingDataTowerSupport& a_support) override;

  TargetableInstance::TargetingFlags DefaultIgnoreTargetingFlags() const override {
    return TargetableInstance::TargetingFlags::All;
  }
  void PostConstructInit(GameInstance* a_game) override;
  std::vector<int32_t> SupportAndTargetBuildingIDs() const override { return {SupportBuildingID}; }
  std::optional<Buildings> CreateAndLinkSupportBuildingInstances(BuildingInstance& a_mainBuilding) override;
  std::vector<int32_t> LinkedBuildingIDs() const override { return {SupportBuildingID}; }
  int32_t ExpectedLinkedCount() const override { return 1; }
  int32_t LinkedBuildingTemplateID() const override { return SupportTemplateID(); }
};

// Teleports units to its support building. If one of the two is destroyed, so is the other.
class BuildingDataTeleportTower : public BuildingDataPairedDefenseTower {
  QORV_TYPE(BuildingDataTeleportTower, BuildingDataPairedDefenseTower)
 public:
  using BuildingDataPairedDefenseTower::BuildingDataPairedDefenseTower;
  void OnStartCombat(BuildingInstance& a_building) override;
  void OnEndCombat(BuildingInstance& a_building) override;
  void OnDestruction(BuildingInstance& a_building, TargetableInstance* a_destroyer) override;
};

}  // namespace qorv
