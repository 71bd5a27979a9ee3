// The data of support buildings, which belong to a defence tower and have the same level.
#pragma once

#include "simulation/units/BuildingDataDefenseTower.h"

namespace qorv {

class BuildingDataTowerSupport : public BuildingData,
                                 public IBuildingDataLevelProvider,
                                 public ILinkedSupportBuildingData {
  QORV_TYPE(BuildingDataTowerSupport, BuildingData)
 public:
  using BuildingData::BuildingData;
  ~BuildingDataTowerSupport() override;

  int32_t SupportedTowerID = 0;  // 0: not known yet

  int32_t LinkedBuildingID() const override { return SupportedTowerID; }
  void LinkData(BuildingDataDefenseTower& a_tower) override { m_linkedData = &a_tower; }
  BuildingDataDefenseTower* LinkedTower() const { return m_linkedData.Get(); }
  int32_t GetLevel() const override;  // -1 if it is not linked to a tower
  BuildingInstance* FindTower() const;

  int32_t GetMainBuildingID() const override { return SupportedTowerID; }
  TargetableInstance::TargetingFlags DefaultIgnoreTargetingFlags() const override {
    return TargetableInstance::TargetingFlags::All;
  }

 private:
  Ref<BuildingDataDefenseTower> m_linkedData;  // may have been removed from the town
};

class BuildingDataTowerSupportShieldGenerator : public BuildingDataTowerSupport {
  QORV_TYPE(BuildingDataTowerSupportShieldGenerator, BuildingDataTowerSupport)
 public:
  using BuildingDataTowerSupport::BuildingDataTowerSupport;

  TargetableInstance::TargetingFlags DefaultIgnoreTargetingFlags() const override {
    return TargetableInstance::TargetingFlags::None;
  }
  void ProtectTower(BuildingInstance& a_building);
  void OnStartCombat(BuildingInstance& a_building) override;
  void OnEndCombat(BuildingInstance& a_building) override;
  void OnStunStart(BuildingInstance& a_building) override;
  void OnDestruction(BuildingInstance& a_building, TargetableInstance* a_destroyer) override;
};

class BuildingDataTowerSupportSatellite : public BuildingDataTowerSupport {
  QORV_TYPE(BuildingDataTowerSupportSatellite, BuildingDataTowerSupport)
 public:
  using BuildingDataTowerSupport::BuildingDataTowerSupport;
};

class BuildingDataTowerSupportTeleportDestination : public BuildingDataTowerSupportSatellite {
  QORV_TYPE(BuildingDataTowerSupportTeleportDestination, BuildingDataTowerSupportSatellite)
 public:
  using BuildingDataTowerSupportSatellite::BuildingDataTowerSupportSatellite;
  void OnDestruction(BuildingInstance& a_building, TargetableInstance* a_destroyer) override;
};

}  // namespace qorv
