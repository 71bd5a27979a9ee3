#include "simulation/economy/rules/GameStateRequirements.h"

#include <algorithm>

#include "platform/timers/TimedCounter.h"
#include "simulation/economy/missions/MissionEvents.h"
#include "simulation/economy/rules/DescribeRule.h"
#include "simulation/economy/rules/GameEventParticipant.h"
#include "simulation/economy/rules/GuildActionData.h"
#include "simulation/effects/targets/TargetSelectionRecords.h"
#include "simulation/game/GameInstance.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/ports/ScreensPort.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingData.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/town/buildings/BuildingTemplate.h"
#include "simulation/town/grid/BuildingTileOccupant.h"
#include "simulation/town/grid/GridData.h"
#include "simulation/units/TowerDataTemplate.h"
#include "simulation/units/UnitInstance.h"
#include "simulation/world/MapPOIData.h"
#include "simulation/world/PlayerMapData.h"
#include "simulation/world/events/RewardProgressBarInstance.h"

namespace qorv {

QORV_DESCRIBE_VALUE(ReqPlayerLevel, PlayerLevel)
QORV_DESCRIBE_TWO(ReqUnitLevel, UnitLevel, UnitID)
QORV_DESCRIBE_VALUE(ReqUnitOwned, m_unitID)
QORV_DESCRIBE_VALUE(ReqBuildingOwned, BuildingIdentifier)
QORV_DESCRIBE_VALUE(ReqPOICompleted, POIID)
QORV_DESCRIBE_VALUE(ReqDMOfferSeen, OfferSku)
QORV_DESCRIBE_PLAIN(ReqFullScreenOpen)
QORV_DESCRIBE_VALUE(ReqWeeklyCounter, m_requiredWeek)
QORV_DESCRIBE_VALUE(ReqRewardActivityCompleteLimit, Limit)
QORV_DESCRIBE_VALUE(ReqTowerSlotType, m_slotType)
QORV_DESCRIBE_VALUE(ReqIsBuildingType, m_type)
QORV_DESCRIBE_PLAIN(ReqRessable)

// Returns null if the event does not contain the game.
static TownData* TownOf(ServerShared::EventParticipant& a_participant) {
  const auto* event = dynamic_cast<GameEventParticipant*>(&a_participant);
  const TownInstance* town = event && event->Game ? event->Game->PlayerTown.Get() : nullptr;
  return town ? town->Data.Get() : nullptr;
}

bool ReqPlayerLevel::TestRequirement(ServerShared::EventParticipant& a_participant) {
  if (!TownOf(a_participant)) return false;
  const int32_t level = dynamic_cast<GameEventParticipant&>(a_participant).Game->PlayerTown->TownLevel();
  if (level >= PlayerLevel) return true;
  // For guild actions, adds both levels to the error.
  auto* failure = a_participant.GetDataByType<GuildTransactionFailureData>();
  if (failure && a_participant.GetDataByType<GuildActionData>()) {
    failure->AddParam("expected_level", std::to_string(PlayerLevel));
    failure->AddParam("received_level", std::to_string(level));
  }
  return false;
}

bool ReqUnitLevel::TestRequirement(ServerShared::EventParticipant& a_participant) {
  const TownData* town = TownOf(a_participant);
  return town && std::ranges::any_of(town->AllCitizens, [&](const Ref<CitizenData>& a_citizen) {
           return (UnitID < 1 || a_citizen->TemplateID() == UnitID) && a_citizen->Level() >= UnitLevel;
         });
}

bool ReqUnitOwned::TestRequirement(ServerShared::EventParticipant& a_participant) {
  const TownData* town = TownOf(a_participant);
  return town && m_unitID > 0 && town->GetCitizenDataByID(m_unitID);
}

bool ReqBuildingOwned::TestRequirement(ServerShared::EventParticipant& a_participant) {
  const TownData* town = TownOf(a_participant);
  if (!town || !town->Grid) return false;
  return std::ranges::any_of(town->Grid->GetBuildings(true), [&](const Ref<BuildingTileOccupant>& a_building) {
    const BuildingTemplate* kind = a_building->BuildingInstance()->Template();
    return kind && kind->m_buildingIdentifier == BuildingIdentifier;
  });
}

bool ReqPOICompleted::TestRequirement(ServerShared::EventParticipant& a_participant) {
  const auto* event = dynamic_cast<GameEventParticipant*>(&a_participant);
  const PlayerInstance* player = event && event->Game ? event->Game->Player.Get() : nullptr;
  const PlayerMapData* map = player && player->Data ? player->Data->MapData.Get() : nullptr;
  const MapPOIData* poi = map ? map->LookupPOIByID(POIID) : nullptr;
  return poi && poi->IsCompleted();
}

bool ReqDMOfferSeen::TestRequirement(ServerShared::EventParticipant&) {
  return ScreensPort::Get().HasSeenOffer(OfferSku);
}
bool ReqFullScreenOpen::TestRequirement(ServerShared::EventParticipant&) {
  return ScreensPort::Get().IsFullScreenOpen();
}

bool ReqWeeklyCounter::TestRequirement(ServerShared::EventParticipant& a_participant) {
  const auto* data = a_participant.GetDataByType<TimedCounterEventData>();
  return data && data->m_counter && data->m_counter->CounterValue() == m_requiredWeek;
}

int32_t ReqRewardActivityCompleteLimit::GetNumericArgument(ServerShared::EventParticipant& a_participant,
                                                           bool& a_valid) const {
  const auto* data = a_participant.GetDataByType<MissionEventData>();
  const auto* activity = data ? dynamic_cast<RewardProgressBarInstance::ActivityInstance*>(data->Mission()) : nullptr;
  a_valid = activity != nullptr;
  return activity ? activity->m_completionCount : 0;
}
bool ReqRewardActivityCompleteLimit::TestRequirement(ServerShared::EventParticipant& a_participant) {
  bool isValid = false;
  const int32_t count = GetNumericArgument(a_participant, isValid);
  return isValid && CanContinue(count);
}

bool ReqTowerSlotType::TestRequirement(ServerShared::EventParticipant& a_participant) {
  if (m_slotType == Enums::TowerSlotType::ANY) return true;
  const auto* event = dynamic_cast<GameEventParticipant*>(&a_participant);
  const auto* data = event ? event->GetDataByType<TowerEventData>() : nullptr;
  return data && data->m_tower && (int32_t(data->m_tower->m_slotType) & int32_t(m_slotType)) != 0;
}

static BuildingInstance* TargetOf(ServerShared::EventParticipant& a_participant) {
  const auto* data = a_participant.GetDataByType<TargetEventData>();
  return data ? As<BuildingInstance>(data->Unit()) : nullptr;
}

bool ReqIsBuildingType::ValidateRequirement(ServerShared::EventParticipant& a_participant) {
  return TargetOf(a_participant) != nullptr;
}
bool ReqIsBuildingType::TestRequirement(ServerShared::EventParticipant& a_participant) {
  const BuildingInstance* building = TargetOf(a_participant);
  if (!building) return false;
  using enum Enums::BuildingType;
  if (m_type == ALL) return true;
  const auto asks = [&](Enums::BuildingType a_type) { return (int32_t(m_type) & int32_t(a_type)) != 0; };
  const bool isTower = building->Template()->IsDefenseBuilding();
  const bool isStar = building->Data->StarBuilding();
  const bool isWall = building->IsWall();
  return (asks(TOWER) && isTower) || (asks(STAR) && isStar) || (asks(WALL) && isWall) ||
         (asks(FODDER) && !isTower && !isStar && !isWall);
}

bool ReqRessable::EvaluateTarget(TargetableInstance& a_target) {
  if (const auto* unit = As<UnitInstance>(&a_target)) return unit->Ressable();
  return As<BuildingInstance>(&a_target) != nullptr;
}

}  // namespace qorv
