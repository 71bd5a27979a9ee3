// The part of QorvSimClient for missions, live events and periodic points of interest on the map.
#include <map>

#include "client/start/QorvSimClient.h"
#include "client/world/WorldMapClientManager.h"
#include "net/ServerActionManager.h"
#include "net/server_actions/MapActions.h"
#include "services/friends/QorvUserManager.h"
#include "simulation/economy/currency/QorvCurrencyManager.h"
#include "simulation/economy/missions/ChallengeData.h"
#include "simulation/economy/missions/PlayerMissionData.h"
#include "simulation/economy/missions/TellMissions.h"
#include "simulation/economy/progression/Experience.h"
#include "simulation/game/Current.h"
#include "simulation/game/GameInstance.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/town/TownData.h"
#include "simulation/world/LimitedTimePOIData.h"
#include "simulation/world/PeriodicPOIControllerTemplate.h"
#include "simulation/world/PlayerMapData.h"
#include "simulation/world/WorldMapInstance.h"
#include "simulation/world/WorldMapManager.h"
#include "ui/base/Screens.h"
#include "ui/base/loading/LoadingPopupUI.h"
#include "ui/hud/TownHUDUI.h"

namespace qorv {

static PlayerData* DataOf(GameInstance* a_game) {
  return a_game && a_game->Player ? a_game->Player->Data.Get() : nullptr;
}

void QorvSimClient::HandleMissionEvent(Ref<ServerShared::EventData> a_data, bool a_processQorvEvent,
                                       bool a_waitForPlayerLoad) {
  if (PlayerMissionData::Current()) {
    TellMissions({std::move(a_data)}, a_processQorvEvent ? ToldTo::Both : ToldTo::Missions);
  } else if (a_waitForPlayerLoad) {
    m_pendingMissionEvents.push_back(std::move(a_data));
  }
}

void QorvSimClient::HandleQorvEventMissionEvent(ServerShared::EventParticipant& a_participant) {
  if (Game() && Game()->Player) Game()->Player->HandleQorvEventMissionEvent(a_participant);
}

void QorvSimClient::ProcessPendingMissionEvents() {
  for (const auto& data : std::exchange(m_pendingMissionEvents, {})) HandleMissionEvent(data, false, false);
}

void QorvSimClient::UpdatePeriodicPOIState(std::function<void()> OnReceivedResponse) {
  const auto action = New<UpdatePeriodicPOIStateAction>();
  action->OnActionProcessed = [OnReceivedResponse = std::move(OnReceivedResponse)](ServerAction&,
                                                                                   const Value& a_result) {
    if (OnReceivedResponse) OnReceivedResponse();
    const auto* states = a_result.Get<LimitedTimePOIData::ControllerStates>();
    const PlayerData* player = DataOf(Game());
    WorldMapInstance* map = player ? Game()->Player->Map.Get() : nullptr;
    if (!states || states->empty() || !map || !player->Challenges->m_limitedTimePOIData) return;
    LimitedTimePOIData& points = *player->Challenges->m_limitedTimePOIData;
    // The player has already seen these points. Do not animate their arrival again. A point that was created again with
    // the same id has a later end.
    std::map<int32_t, DateTime> known;
    for (const auto& [controller, state] : points.PeriodicControllerState()) {
      for (const auto& [id, point] : state->ActivePOIs()) known.emplace(id, state->EndOf(id));
    }
    points.SetPeriodicPOIControllerState(*states);
    map->ClearPeriodicPOIs();
    for (const auto& [controller, state] : points.PeriodicControllerState()) {
      for (const auto& [id, point] : state->ActivePOIs()) {
        const auto before = known.find(id);
        const bool isKnown = before != known.end() && state->EndOf(id) - before->second < TimeSpan::FromMinutes(1);
        map->PeriodicPOIAdded(id, !isKnown);
      }
    }
    WorldMapClientManager* maps = WorldMapClientManager::Instance();
    if (maps && maps->MapIsOpen()) {
      if (!maps->LoadingMap) maps->UpdateOpenMap();  // a map that is still loading updates itself
    } else if (TownHUDUI* hud = Screens::TownHUD()) {
      hud->RefreshMapNotification(player->Town->XP->Level());
    }
  };
  ServerActionManager::SendAction(action);
  ServerActionManager::PushActionsToVTSImmediately();
}

// Called with the server's response. The player only pays if the server has sent new points.
static void HandleReroll(int32_t a_controllerID, const ServerActionManager::Response* a_response) {
  const PlayerData* player = DataOf(Current::Game());
  if (!a_response || a_response->StatusCode != 0 || !player) return;
  const auto* controller = WorldMapManager::Get().GetPeriodicPOIController(a_controllerID);
  const auto points = a_response->Get<std::vector<int32_t>>();
  if (!controller || points.empty() || !player->Challenges->m_limitedTimePOIData) return;
  player->Challenges->m_limitedTimePOIData->HandleForceResetPeriodicPOIControllerResponse(a_controllerID, points,
                                                                                          player->MapData.Get());
  const auto info = PurchaseInfo::Booked(LedgerReason::Purchase);
  info->itemType = QorvCurrencyManager::PeriodicPOIReroll();
  info->templateId = static_cast<uint32_t>(controller->m_templateID);
  info->transactionReferenceNumber = QorvCurrencyManager::GenerateTransactionID();
  info->gameDetails = "RerollPeriodicPOIs";
  player->Info->DecrementResource(controller->m_forcedResetResourceType,
                                  controller->GetResetCostAmount(Current::Player()), info.Get());
  if (WorldMapClientManager* maps = WorldMapClientManager::Instance()) maps->UpdateOpenMap();
}

void QorvSimClient::ForceResetPeriodicPOIController(int32_t a_controllerID) {
  const auto* controller = WorldMapManager::Get().GetPeriodicPOIController(a_controllerID);
  const int32_t price = controller && Current::Player() ? controller->GetResetCostAmount(Current::Player()) : 0;
  ServerActionManager::SendVTSRequest(
      "PlayerDataStore/ForceResetPeriodicPOIController",
      {{"ControllerID", Value(a_controllerID)},
       {"HandleID", Value(QorvUserManager::LocalPlayerHandleID())},
       {"Price", Value(price)}},
      // The popup prevents a second payment.
      [a_controllerID, popup = LoadingPopupUI::ShowWhileHeld()](const ServerActionManager::Response* a_response) {
        HandleReroll(a_controllerID, a_response);
      });
}

}  // namespace qorv
