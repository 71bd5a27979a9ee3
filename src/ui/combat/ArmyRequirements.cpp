#include "ui/combat/ArmyRequirements.h"

#include <algorithm>
#include <vector>

#include "simulation/economy/crystals/CrystalAttributeData.h"
#include "simulation/economy/crystals/CrystalInstance.h"
#include "simulation/economy/crystals/CrystalSlotData.h"
#include "simulation/game/Current.h"
#include "simulation/game/GameInstance.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/player/TownArmyList.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"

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
QORV_DESCRIBE(ReqArmyLacksUnit) {
  type.Namespace("QorvSim.Client");
  QORV_FIELDS(m_unitID);
}
QORV_DESCRIBE(ReqArmyCanLevelUnit) {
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

// The units of the army.
static std::vector<const CitizenData*> Fighters(const EventParticipant& a_participant) {
  std::vector<const CitizenData*> fighters;
  const auto* data = a_participant.GetDataByType<CombatHintsArmyListData>();
  const GameInstance* game = Current::Game();
  if (!data || !data->CombatArmyList || !game || !game->PlayerTown) return fighters;
  for (int32_t seat = 0; seat < data->CombatArmyList->NumSeats(); ++seat) {
    const int32_t id = data->CombatArmyList->GetOccupant(seat);
    const CitizenData* citizen = id > 0 ? game->PlayerTown->Data->GetCitizenDataByID(id) : nullptr;
    if (citizen) fighters.push_back(citizen);
  }
  return fighters;
}

bool ArmyCrystalRequirement::TestRequirement(EventParticipant& a_participant) {
  for (const CitizenData* citizen : Fighters(a_participant)) {
    const CrystalSlotData* slots = citizen->CrystalSlotData.Get();
    for (int32_t slot = 0; slots && slot < slots->SlotCount(); ++slot) {
      if (TestCrystalInstance(slots->GetCrystalInSlot(slot))) return true;
    }
  }
  return false;
}

bool ReqArmyLacksUnit::TestRequirement(EventParticipant& a_participant) {
  const GameInstance* game = Current::Game();
  return game && game->PlayerTown && game->PlayerTown->Data->GetCitizenDataByID(m_unitID) &&
         std::ranges::count(Fighters(a_participant), m_unitID, &CitizenData::TemplateID) == 0;
}
bool ReqArmyCanLevelUnit::TestRequirement(EventParticipant& a_participant) {
  const PlayerInstance* player = Current::Player();
  return player && std::ranges::any_of(Fighters(a_participant), [&](const CitizenData* a_citizen) {
           return a_citizen->GetRewardTokensToLevelUp() >= 0 && a_citizen->HasTokensToLevelUp() &&
                  player->GoldBalance() >= a_citizen->GetCurrencyCostToLevelUp();
         });
}

bool ReqArmyCanLevelCrystals::TestCrystalInstance(const CrystalInstance* a_crystal) const {
  return a_crystal && !a_crystal->IsMaxLevel();
}
bool ReqArmyHasArtifactBelowRarity::TestCrystalInstance(const CrystalInstance* a_crystal) const {
  return a_crystal && a_crystal->AttributeData && a_crystal->AttributeData->Rarity <= m_rarity;
}

}  // namespace qorv
