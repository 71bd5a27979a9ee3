#include "ui/combat/ArmyRequirements.h"

#include "simulation/economy/crystals/CrystalAttributeData.h"
#include "simulation/economy/crystals/CrystalInstance.h"
#include "simulation/economy/crystals/CrystalSlotData.h"
#include "simulation/game/GameInstance.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/TownArmyList.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "ui/flow/FlowServices.h"

namespace qorv {

QORV_DESCRIBE(CombatHintsArmyListData) {
  QORV_FIELDS(CombatArmyList);
}
QORV_DESCRIBE(ArmyCrystalRequirement) {
  type.Namespace("QorvSim.Client");
}
QORV_DESCRIBE(ReqArmyCanLevelCrystals) {
  type.Namespace("QorvSim.Client");
}
QORV_DESCRIBE(ReqArmyHasArtifactBelowRarity) {
  type.Namespace("QorvSim.Client");
  QORV_FIELDS(m_rarity);
}
QORV_DESCRIBE(ReqArmyHasEmptyCrystalSlot) {
  type.Namespace("QorvSim.Client");
}

CombatHintsArmyListData::CombatHintsArmyListData() = default;
CombatHintsArmyListData::CombatHintsArmyListData(Ref<TownArmyList> a_army) : CombatArmyList(std::move(a_army)) {}
CombatHintsArmyListData::~CombatHintsArmyListData() = default;
Ref<EventData> CombatHintsArmyListData::Clone() const {
  return New<CombatHintsArmyListData>(CombatArmyList);
}

bool ArmyCrystalRequirement::ValidateRequirement(EventParticipant& a_participant) {
  const auto* data = a_participant.GetDataByType<CombatHintsArmyListData>();
  return data && data->CombatArmyList && Requirement::ValidateRequirement(a_participant);
}

bool ArmyCrystalRequirement::TestRequirement(EventParticipant& a_participant) {
  const TownArmyList& army = *a_participant.GetDataByType<CombatHintsArmyListData>()->CombatArmyList;
  const GameInstance* game = FlowServices::Game();
  if (!game || !game->PlayerTown) return false;
  for (int32_t seat = 0; seat < army.NumSeats(); ++seat) {
    const int32_t id = army.GetOccupant(seat);
    const CitizenData* citizen = id > 0 ? game->PlayerTown->Data->GetCitizenDataByID(id) : nullptr;
    const CrystalSlotData* slots = citizen ? citizen->CrystalSlotData.Get() : nullptr;
    for (int32_t slot = 0; slots && slot < slots->SlotCount(); ++slot) {
      if (TestCrystalInstance(slots->GetCrystalInSlot(slot))) return true;
    }
  }
  return false;
}

bool ReqArmyCanLevelCrystals::TestCrystalInstance(const CrystalInstance* a_crystal) const {
  return a_crystal && !a_crystal->IsMaxLevel();
}
bool ReqArmyHasArtifactBelowRarity::TestCrystalInstance(const CrystalInstance* a_crystal) const {
  return a_crystal && a_crystal->AttributeData && a_crystal->AttributeData->Rarity <= m_rarity;
}

}  // namespace qorv
