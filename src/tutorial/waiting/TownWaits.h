// Steps that wait for something outside of fights, for example until the player has placed a building or opened a
// region. EquipArtifactToUnitAction equips a crystal itself.
#pragma once

#include <vector>

#include "foundation/types/Enums.h"
#include "tutorial/StatefulAction.h"

namespace qorv {

class CitizenData;
class CrystalInstance;
class POINode;

// Waits until the building that is being moved is placed, or the move is cancelled.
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

// Waits until the player opens the region. If another region is opened after that, the step waits again.
class RegionMapEnteredAction : public StatefulAction {
  QORV_TYPE(RegionMapEnteredAction, StatefulAction)
 public:
  bool CanStart() override;
  void Start() override;
  ActionResult CheckResult(GameInstance*) override { return m_regionMapEntered ? Succeeded : InProgress; }
  void CleanUp() override;

 private:
  void OnMapOpened();

  int32_t m_regionID = -1;  // -1: any region

  bool m_regionMapEntered = false;
};

// Waits until no point of interest in the open region shows its unlock animation.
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

// Equips the unit with the first matching crystal in the inventory. Fails if that is refused. Stays in progress while
// the player is asked to confirm the price, and after he has declined.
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
  uint32_t m_run = 0;  // incremented by CleanUp, to ignore the response to an earlier request
};

}  // namespace qorv
