// Steps that wait for what the player does outside of fights: he puts a building down, opens a region, puts a crystal
// on a unit.
#pragma once

#include <vector>

#include "foundation/types/Enums.h"
#include "tutorial/StatefulAction.h"

namespace qorv {

class CitizenData;
class CrystalInstance;
class POINode;

// Or the move is cancelled.
class PlaceBuildingAction : public StatefulAction {
  QORV_TYPE(PlaceBuildingAction, StatefulAction)
 public:
  bool CanStart() override;
  void Start() override;
  ActionResult CheckResult(GameInstance*) override { return m_buildingPlaced ? Succeeded : InProgress; }
  void CleanUp() override;

 private:
  void OnBuildingPlaced() { m_buildingPlaced = true; }

  bool m_buildingPlaced = false;
};

// Opening another region's map afterwards makes it wait again.
class RegionMapEnteredAction : public StatefulAction {
  QORV_TYPE(RegionMapEnteredAction, StatefulAction)
 public:
  bool CanStart() override;
  void Start() override;
  ActionResult CheckResult(GameInstance*) override { return m_regionMapEntered ? Succeeded : InProgress; }
  void CleanUp() override;

 private:
  void OnMapOpened();

  int32_t m_regionID = -1;  // -1: any

  bool m_regionMapEntered = false;
};

// Until no point of the open region is shown unlocking any more.
class WaitForRegionMapMarkersUnlockAction : public StatefulAction {
  QORV_TYPE(WaitForRegionMapMarkersUnlockAction, StatefulAction)
 public:
  WaitForRegionMapMarkersUnlockAction();
  ~WaitForRegionMapMarkersUnlockAction() override;

  bool CanStart() override;
  void Start() override;
  ActionResult CheckResult(GameInstance* a_game) override;
  void CleanUp() override;

 private:
  std::vector<Ref<POINode>> m_poiNodes;
};

// Puts the first such crystal of the inventory on the unit. It fails when that is refused; while the player is asked
// for the price, and after he has declined, it waits.
class EquipArtifactToUnitAction : public StatefulAction {
  QORV_TYPE(EquipArtifactToUnitAction, StatefulAction)
 public:
  EquipArtifactToUnitAction();
  ~EquipArtifactToUnitAction() override;

  bool CanStart() override;
  void Start() override;
  ActionResult CheckResult(GameInstance*) override { return m_result; }
  void CleanUp() override;

 private:
  int32_t m_slotNum = 0;
  Enums::RARITY m_rarity = Enums::RARITY::STARTER;
  Enums::CrystalModifierCategory m_modCat = {};
  Enums::CrystalModifierType m_modType = {};
  int32_t m_citID = 0;

  Ref<CrystalInstance> m_crystal;
  Ref<CitizenData> m_citData;
  ActionResult m_result = InProgress;
  uint32_t m_run = 0;  // an answer that comes after the clean-up is for an earlier one
};

}  // namespace qorv
