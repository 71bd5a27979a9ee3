#include "tutorial/staging/TownActions.h"

#include "client/start/QorvSimClient.h"
#include "client/world/RegionMap.h"
#include "client/world/WorldMapClientManager.h"
#include "foundation/types/Describe.h"
#include "net/ServerActionManager.h"
#include "net/server_actions/MapActions.h"
#include "services/login/LoginIDs.h"
#include "simulation/economy/missions/MissionEvents.h"
#include "simulation/economy/rules/GameEventParticipant.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/town/TownData.h"
#include "simulation/units/UnitTemplate.h"
#include "store/offers/News.h"
#include "tutorial/TutorialTargets.h"
#include "ui/flow/FlowServices.h"

namespace qorv {

QORV_DESCRIBE(StallRegionMeteorsAction) {}
QORV_DESCRIBE(SetForcedPvPLocationAction) {
  QORV_FIELDS(m_location);
}
QORV_DESCRIBE(SetDailyNewsViewedAction) {}
QORV_DESCRIBE(RegisterEventUnitAcquiredAction) {
  QORV_FIELDS(m_rarity);
}

StallRegionMeteorsAction::StallRegionMeteorsAction() = default;
StallRegionMeteorsAction::~StallRegionMeteorsAction() = default;

bool StallRegionMeteorsAction::CanStart() {
  return TutorialTargets::OpenRegionMap();
}
void StallRegionMeteorsAction::Start() {
  m_regionMap = TutorialTargets::OpenRegionMap();
  if (m_regionMap) m_regionMap->StallMeteors = true;
}
void StallRegionMeteorsAction::CleanUp() {
  if (m_regionMap) m_regionMap->StallMeteors = false;
  m_regionMap = nullptr;
}

bool SetForcedPvPLocationAction::CanStart() {
  return WorldMapClientManager::HasInstance();
}
void SetForcedPvPLocationAction::Start() {
  if (WorldMapClientManager* map = WorldMapClientManager::Instance()) map->SetForcedPvPLocation(m_location);
}
void SetForcedPvPLocationAction::CleanUp() {
  if (WorldMapClientManager* map = WorldMapClientManager::Instance()) map->SetForcedPvPLocation("");
}

bool SetDailyNewsViewedAction::CanStart() {
  return !LoginIDs::CID().empty();
}
void SetDailyNewsViewedAction::Start() {
  News::SaveViewed(LoginIDs::CID());
}

void RegisterEventUnitAcquiredAction::Start() {
  const PlayerData* player = PlayerData::Current();
  QorvSimClient* client = QorvSimClient::Instance();
  if (!player || !client) return;
  constexpr int32_t c_lastTutorial = 1000;
  const auto units = player->Town->AllCitizens;
  for (const Ref<CitizenData>& unit : units) {
    if (!unit->Template() || unit->Template()->Rarity != m_rarity) continue;
    const auto action = New<SendTutorialUnitAcquiredAction>();
    action->m_unitID = unit->TemplateID();
    ServerActionManager::SendAction(action);

    const auto event = New<GameEventParticipant>(FlowServices::Game());
    event->AddData(New<MissionTutorialCompleteData>(c_lastTutorial));
    event->AddData(New<MissionUnitAcquiredData>(unit->TemplateID()));
    client->HandleQorvEventMissionEvent(*event);
  }
}

}  // namespace qorv
