#include "tutorial/conditions/ProgressRequirements.h"

#include <algorithm>

#include "analytics/notices/QorvPushNotificationManager.h"
#include "client/input/IQorvUIFocus.h"
#include "client/input/InputManager.h"
#include "client/world/WorldMapClientManager.h"
#include "engine/storage/Preferences.h"
#include "foundation/types/Describe.h"
#include "net/TimeUtility.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/combat/powers/CombatPower.h"
#include "simulation/economy/crystals/CrystalAttributeData.h"
#include "simulation/economy/crystals/CrystalInstance.h"
#include "simulation/economy/crystals/CrystalInventory.h"
#include "simulation/economy/crystals/CrystalSlotData.h"
#include "simulation/economy/missions/ChallengeData.h"
#include "simulation/economy/progression/Experience.h"
#include "simulation/economy/safes/Locksmith.h"
#include "simulation/game/Current.h"
#include "simulation/game/SystemStatus.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/DefenseTowerUnitData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/player/TownArmyList.h"
#include "simulation/ports/BuildingViewPort.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownDataManager.h"
#include "simulation/town/TownDataTemplate.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/town/buildings/BuildingTemplate.h"
#include "simulation/units/UnitInstance.h"
#include "simulation/units/UnitManager.h"
#include "simulation/world/MapPOIData.h"
#include "simulation/world/PlayerMapData.h"
#include "simulation/world/RegionData.h"
#include "simulation/world/WorldMapInstance.h"
#include "simulation/world/events/QorvEventData.h"
#include "tutorial/TutorialManager.h"
#include "tutorial/TutorialTargets.h"
#include "ui/army/ArsenalUI.h"
#include "ui/base/Screens.h"
#include "ui/events/ProgressNotificationManager.h"
#include "ui/flow/FightScreens.h"
#include "ui/hud/TownHUDUI.h"

namespace qorv {

using Participant = ServerShared::EventParticipant;

QORV_DESCRIBE(PlayerAtResourceAmountReq) {
  QORV_FIELDS(m_resourceType, m_value);
}
QORV_DESCRIBE(LocksmithEmptyReq) {}
QORV_DESCRIBE(LocksmithFullReq) {}
QORV_DESCRIBE(LocksmithHasSafeReq) {
  QORV_FIELDS(m_safeID);
}
QORV_DESCRIBE(PlayerHasUnitReq) {
  QORV_FIELDS(m_unitID);
}
QORV_DESCRIBE(UnitEquippedReq) {
  QORV_FIELDS(m_unitID);
}
QORV_DESCRIBE(TroopsHaveActionsReq) {}
QORV_DESCRIBE(TowersHaveActionsReq) {}
QORV_DESCRIBE(HasCrystalsReq) {}
QORV_DESCRIBE(PlayerHasCrystalOfTypeReq) {
  QORV_FIELDS(m_slotNum, m_rarity, m_modCat, m_modType);
}
QORV_DESCRIBE(PlayerHasEquippedCrystalReq) {}
QORV_DESCRIBE(UnitHasCrystalReq) {
  QORV_FIELDS(m_unitID, m_minLevel, m_slot);
}
QORV_DESCRIBE(PlayerNameSetReq) {}
QORV_DESCRIBE(PlayerCanLevelReq) {}
QORV_DESCRIBE(PlayerAtMaxTowerEnergyReq) {}
QORV_DESCRIBE(TowerSlotFilledReq) {
  QORV_FIELDS(m_slotID);
}
QORV_DESCRIBE(TowerSlotsFilledReq) {}
QORV_DESCRIBE(TowersBuiltReq) {
  QORV_FIELDS(m_count);
}
QORV_DESCRIBE(TowerLacksSlotReq) {}
QORV_DESCRIBE(TowerUnbuiltReq) {}
QORV_DESCRIBE(TutorialCompleteReq) {
  QORV_FIELDS(m_tutorialID);
}
QORV_DESCRIBE(NothingTaughtReq) {
  QORV_FIELDS(m_seconds, m_goesOnAfter, m_window);
}
QORV_DESCRIBE(OptionalTutorialEnabledReq) {
  QORV_FIELDS(m_id);
}
QORV_DESCRIBE(MoveModeTutorialCompleteReq) {}
QORV_DESCRIBE(QuestCompletedReq) {
  QORV_FIELDS(m_questID);
}
QORV_DESCRIBE(PlayerHasCompletedQuestsReq) {}
QORV_DESCRIBE(PlayerAttemptedPOIReq) {
  QORV_FIELDS(m_poiID);
}
QORV_DESCRIBE(PlayerCanAccessEventsReq) {}
QORV_DESCRIBE(EventRunsReq) {
  QORV_FIELDS(m_eventID);
}
QORV_DESCRIBE(PNRegistrationHandledReq) {}
QORV_DESCRIBE(PlayerEnteredPOIReq) {
  QORV_FIELDS(m_poiID);
}
QORV_DESCRIBE(PlayerAtGooValueReq) {
  QORV_FIELDS(m_value);
}
QORV_DESCRIBE(UnitHasTargetReq) {
  QORV_FIELDS(m_unitID);
}
QORV_DESCRIBE(UnitPowerReadyReq) {
  QORV_FIELDS(m_unitID);
}
QORV_DESCRIBE(BuildingStandsReq) {
  QORV_FIELDS(m_buildingID);
}
QORV_DESCRIBE(ReqLocalPlayerLevel) {
  type.Namespace("QorvSim.Client");
  type.Add("m_requiredLevel", &Self::m_requiredLevel).InJson();
}
QORV_DESCRIBE(ReqLocalPOICompleted) {
  type.Namespace("QorvSim.Client");
  type.Add("m_poiID", &Self::m_poiID).InJson();
}

// Returns null before the player's data has been loaded.
static const ChallengeData* Progress() {
  const PlayerData* player = PlayerData::Current();
  return player ? player->Challenges.Get() : nullptr;
}

// --- Possessions ---

bool PlayerAtResourceAmountReq::TestRequirement(Participant&) {
  return Current::Info() && Current::Info()->GetResourceBalance(m_resourceType) >= m_value;
}
bool LocksmithEmptyReq::TestRequirement(Participant&) {
  return Current::Info() && Current::Info()->Locksmith && Current::Info()->Locksmith->SafeCount() < 1;
}
bool LocksmithFullReq::TestRequirement(Participant&) {
  return Current::Info() && Current::Info()->Locksmith && Current::Info()->Locksmith->IsFull();
}
bool LocksmithHasSafeReq::TestRequirement(Participant&) {
  const Locksmith* locksmith = Current::Info() ? Current::Info()->Locksmith.Get() : nullptr;
  for (int32_t slot = 0; locksmith && slot < locksmith->MaxCapacity(); ++slot) {
    const SafeData* safe = locksmith->GetSafe(slot);
    if (safe && safe->TemplateID == m_safeID) return true;
  }
  return false;
}
bool PlayerHasUnitReq::TestRequirement(Participant&) {
  const TownInstance* town = Current::PlayerTown();
  return town && town->Data->GetCitizenDataByID(m_unitID);
}
bool UnitEquippedReq::TestRequirement(Participant&) {
  return Current::Info() && Current::Info()->Army && Current::Info()->Army->IsAlreadyInArmy(m_unitID);
}
bool TroopsHaveActionsReq::TestRequirement(Participant&) {
  return Current::PlayerTown() && ArsenalUI::HasTroopActions();
}
bool TowersHaveActionsReq::TestRequirement(Participant&) {
  return Current::PlayerTown() && ArsenalUI::HasTowerActions();
}

// --- Crystals ---

bool HasCrystalsReq::TestRequirement(Participant&) {
  return Current::Info() && Current::Info()->CrystalInventory && Current::Info()->CrystalInventory->CrystalCount() > 0;
}
bool PlayerHasCrystalOfTypeReq::TestRequirement(Participant&) {
  const CrystalInventory* crystals = Current::Info() ? Current::Info()->CrystalInventory.Get() : nullptr;
  for (int32_t i = 0; crystals && i < crystals->CrystalCount(); ++i) {
    const CrystalInstance* crystal = crystals->GetCrystalAtIndex(i);
    const CrystalAttributeData* kind = crystal ? crystal->AttributeData.Get() : nullptr;
    if (kind && kind->Slot == m_slotNum && kind->Rarity == m_rarity &&
        TutorialTargets::Changes(*crystal, m_modCat, m_modType)) {
      return true;
    }
  }
  return false;
}
bool PlayerHasEquippedCrystalReq::TestRequirement(Participant&) {
  const TownInstance* town = Current::PlayerTown();
  return town && town->UnitHasCrystal(-1, 0);
}
bool UnitHasCrystalReq::TestRequirement(Participant&) {
  const TownInstance* town = Current::PlayerTown();
  if (!town) return false;
  if (m_unitID < 1) return town->UnitHasCrystal(-1, m_minLevel);
  const CitizenData* unit = town->Data->GetCitizenDataByID(m_unitID);
  const CrystalSlotData* slots = unit ? unit->CrystalSlotData.Get() : nullptr;
  return slots && std::ranges::any_of(slots->CrystalSlots(), [this](const Ref<CrystalInstance>& a_crystal) {
           return a_crystal && a_crystal->Level >= m_minLevel &&
                  (m_slot == -1 || (a_crystal->AttributeData && a_crystal->AttributeData->Slot == m_slot));
         });
}

// --- Town ---

bool PlayerNameSetReq::TestRequirement(Participant&) {
  const TownInstance* town = Current::PlayerTown();
  return town && !town->DisplayName().empty();
}
bool PlayerCanLevelReq::TestRequirement(Participant&) {
  const TownInstance* town = Current::PlayerTown();
  return town && town->Data->XP->CanLevel();
}
bool PlayerAtMaxTowerEnergyReq::TestRequirement(Participant&) {
  const TownInstance* town = Current::PlayerTown();
  if (!town) return false;
  const TownDataTemplate* level = TownDataManager::Get().FindTownData(town->Data->XP->Level());
  return level && town->TowerPts() >= level->m_totalTowerPts;
}
bool TowerSlotFilledReq::TestRequirement(Participant&) {
  const TownInstance* town = Current::PlayerTown();
  return town && town->GetDefenseTowerBySlotIndex(m_slotID) > 0;
}
bool TowerSlotsFilledReq::TestRequirement(Participant&) {
  const TownInstance* town = Current::PlayerTown();
  return town && !town->HasEmptyTowerSlots();
}
bool TowersBuiltReq::TestRequirement(Participant&) {
  const TownInstance* town = Current::PlayerTown();
  return town && std::ranges::count_if(town->Buildings(), [](const Ref<BuildingInstance>& a_building) {
                   return a_building->Template()->IsDefenseBuilding() && !a_building->View().IsBeingMoved();
                 }) >= m_count;
}
bool TowerLacksSlotReq::TestRequirement(Participant&) {
  const TownInstance* town = Current::PlayerTown();
  return town && town->HasEmptyTowerSlots() &&
         std::ranges::any_of(town->Data->AllDefenseTowers, [&](const Ref<DefenseTowerUnitData>& a_tower) {
           return town->GetTowerSlot(a_tower->TowerDataTemplateID) < 0;
         });
}
bool TowerUnbuiltReq::TestRequirement(Participant&) {
  return TutorialTargets::UnbuiltTowerSlot() >= 0;
}

// --- Progress ---

bool TutorialCompleteReq::TestRequirement(Participant&) {
  return TutorialManager::HasInstance() && TutorialManager::Instance()->IsTutorialComplete(m_tutorialID);
}
// Returns true if a window other than a_window is open. The maps do not count as windows.
static bool IsCoveredByAnother(const std::string& a_window) {
  const InputManager* input = InputManager::Instance();
  const Ref<Object> top = input ? input->UIWithFocus().Holder() : nullptr;
  const auto* screen = dynamic_cast<const Component*>(top.Get());
  if (!screen || As<WorldMapClientManager>(top)) return false;
  const SceneObject* own = TutorialTargets::Find(a_window);
  return !own || !(screen->Owner().IsInside(own) || own->IsInside(&screen->Owner()));
}
bool NothingTaughtReq::TestRequirement(Participant&) {
  constexpr float c_breath = 5;
  const TutorialManager* tutorials = TutorialManager::Instance();
  const ProgressNotificationManager* notices = ProgressNotificationManager::Instance();
  // A notification that is covered by a window does not prevent the tutorial of that window.
  const bool isReading = notices && (notices->IsShowing() || notices->IsNextDue()) && !notices->IsCovered();
  if (!tutorials || isReading || IsCoveredByAnother(m_window)) return false;
  const bool goesOn = m_goesOnAfter != 0 && tutorials->LastTutorialID() == m_goesOnAfter;
  return tutorials->SecondsSinceLastTutorial() >= (goesOn ? std::min(c_breath, m_seconds) : m_seconds);
}
bool OptionalTutorialEnabledReq::TestRequirement(Participant&) {
  const PlayerData* player = PlayerData::Current();
  return player && player->SystemStatus && std::ranges::count(player->SystemStatus->m_activeOptionalTutorialIDs, m_id);
}
bool MoveModeTutorialCompleteReq::TestRequirement(Participant&) {
  return Progress() && Progress()->MoveModeTutorialComplete();
}
bool QuestCompletedReq::TestRequirement(Participant&) {
  return Progress() && Progress()->HasCompletedQuest(m_questID);
}
bool PlayerHasCompletedQuestsReq::TestRequirement(Participant&) {
  return Progress() && !Progress()->m_completedQuests.empty();
}
bool PlayerAttemptedPOIReq::TestRequirement(Participant&) {
  const PlayerInstance* player = Current::Player();
  const MapPOIData* point = player && player->Map ? player->Map->GetPOI(m_poiID) : nullptr;
  return point && point->HighestRewardCollected() >= 0;
}
bool PlayerCanAccessEventsReq::TestRequirement(Participant&) {
  return Screens::TownHUD() && Screens::TownHUD()->ReadyForEvents();
}
bool EventRunsReq::TestRequirement(Participant&) {
  const PlayerData* player = PlayerData::Current();
  const QorvEventInstance* event = player ? player->QorvEventData->FindActiveEventWithID(m_eventID) : nullptr;
  return event && event->GMTActiveStartTime && event->GMTActiveStartTime->AsDateTime() <= TimeUtility::Server();
}
bool PNRegistrationHandledReq::TestRequirement(Participant&) {
  return QorvPushNotificationManager::HasInstance() &&
         (QorvPushNotificationManager::Instance()->ClientPNStarted() ||
          Preferences::Has(QorvPushNotificationManager::PN_DECLINED_PLAYER_PREFS));
}

// --- Fights ---

bool PlayerEnteredPOIReq::TestRequirement(Participant&) {
  const CombatManager* combat = Current::Combat();
  return combat && combat->CurrentStage == CombatManager::Stage::PreCombat &&
         combat->LastCombatLocationPOITemplateID() == m_poiID;
}
bool PlayerAtGooValueReq::TestRequirement(Participant&) {
  return Screens::Fight() && Screens::Fight()->GetCurrentDeployEnergy() >= m_value;
}
bool UnitHasTargetReq::TestRequirement(Participant&) {
  const TownInstance* town = Current::Town();
  const auto hasTarget = [this](const Ref<UnitInstance>& a_unit) {
    return a_unit->TemplateID() == m_unitID && a_unit->CurrentTarget().Instance;
  };
  return town &&
         (std::ranges::any_of(town->Attackers(), hasTarget) || std::ranges::any_of(town->Defenders(), hasTarget));
}

bool UnitPowerReadyReq::TestRequirement(Participant&) {
  const Ref<UnitTemplate> unit = UnitManager::Get().FindUnit(m_unitID);
  const CombatManager* combat = Current::Combat();
  const CombatPower* power = unit && combat ? combat->FindCombatPower(unit->ActivePowerTID) : nullptr;
  return power && power->HasSources() && power->IsReady();
}
bool BuildingStandsReq::TestRequirement(Participant&) {
  const TownInstance* town = Current::Town();
  const BuildingInstance* building = town ? town->GetBuildingById(m_buildingID) : nullptr;
  return building && building->IsAlive();
}

// --- Requirements of the older rule engine ---

bool ReqLocalPlayerLevel::TestRequirement(EventParticipant&) {
  const TownInstance* town = Current::PlayerTown();
  return town && town->Data->XP->Level() >= m_requiredLevel;
}
bool ReqLocalPOICompleted::TestRequirement(EventParticipant&) {
  const PlayerData* player = PlayerData::Current();
  const MapPOIData* point = player && player->MapData ? player->MapData->LookupPOIByID(m_poiID) : nullptr;
  return point && point->IsCompleted();
}

}  // namespace qorv
