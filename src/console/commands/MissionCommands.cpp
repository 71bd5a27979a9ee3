/*
 * Implements console commands that change or print the state of periodic points of interest and of
 * missions. QORV_DESCRIBE ties command names to static methods, which reach the player's data
 * through ConsoleGame and the helpers Challenges() and Missions(). Some commands just send a
 * server action, others hand the work to a client object or to the mission data. Where the
 * server's answer matters, a callback copies the result into the local data once it arrives. The
 * log commands read local data and send nothing.
 */
#include "console/commands/MissionCommands.h"

#include "client/start/QorvSimClient.h"
#include "client/world/WorldMapClientManager.h"
#include "console/CSR.h"
#include "console/CSRCommands.h"
#include "console/commands/ConsoleGame.h"
#include "console/commands/DescribeCommand.h"
#include "foundation/text/Fill.h"
#include "net/ServerActionManager.h"
#include "net/server_actions/CSRActions.h"
#include "simulation/economy/missions/ChallengeData.h"
#include "simulation/economy/missions/PlayerMissionData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/world/LimitedTimePOIData.h"
#include "simulation/world/MapPOITemplate.h"
#include "simulation/world/PlayerMapData.h"
#include "simulation/world/WorldMapInstance.h"
#include "simulation/world/WorldMapManager.h"
#include "ui/missions/DailyMissionsPanel.h"

namespace qorv {

// The chained Parameter calls follow the order of the method's arguments, so a change to a
// signature has to be repeated here in the same order.
QORV_DESCRIBE(MissionCommands) {
  Command(type, "ForceResetAllPeriodicPOIControllers", &Self::ForceResetAllPeriodicPOIControllers);
  Command(type, "ResetPeriodicPOIControllerRefreshTimer", &Self::ResetPeriodicPOIControllerRefreshTimer)
      .Parameter("a_controllerID");
  Command(type, "ExpirePeriodicPOIControllerReplenishTimer", &Self::ExpirePeriodicPOIControllerReplenishTimer)
      .Parameter("a_controllerID");
  Command(type, "ForceResetPeriodicPOIController", &Self::ForceResetPeriodicPOIController,
          "ForceResetPeriodicPOIController <ControllerID>")
      .Parameter("a_controllerID");
  Command(type, "ForcePeriodicPOIActive", &Self::ForcePeriodicPOIActive, "ForcePeriodicPOIActive <a_poiID>")
      .Parameter("a_poiID");
  Command(type, "LogPeriodicPOIControllerTimers", &Self::LogPeriodicPOIControllerTimers).Parameter("a_controllerID");
  Command(type, "LogPOIsForPeriodicPOIControllerGroup", &Self::LogPOIsForPeriodicPOIControllerGroup)
      .Parameter("a_groupID");
  Command(type, "SetPeriodicPOIControllerReplenishTimeRemaining", &Self::SetPeriodicPOIControllerReplenishTimeRemaining)
      .Parameter("a_controllerID")
      .Parameter("a_timeRemainingInMinutes");
  Command(type, "SetPeriodicPOIControllerGroupRefreshTimeRemaining",
          &Self::SetPeriodicPOIControllerGroupRefreshTimeRemaining)
      .Parameter("a_groupID")
      .Parameter("a_timeRemainingInMinutes");
  Command(type, "ForceResetAllMissions", &Self::ForceResetAllMissions);
  Command(type, "ForceResetDailyMissions", &Self::ForceResetDailyMissions,
          "Resets all progress on current and future daily missions");
  Command(type, "ResetDailyMissionsTimer", &Self::ResetDailyMissionsTimer, "ResetDailyMissionsTimer");
  Command(type, "CompleteDailyMissions", &Self::CompleteDailyMissions);
}

// Looks the data up on each call instead of caching it, so callbacks that run later than their
// command work on the data that is current at that time.
static ChallengeData& Challenges() {
  return *ConsoleGame::Data().Challenges;
}
static PlayerMissionData& Missions() {
  return *Challenges().m_playerMissionData;
}

// --- Periodic points of interest ---

void MissionCommands::ForceResetAllPeriodicPOIControllers() {
  // The returned reference is dropped: the call just goes through the player's challenge data
  // before anything is sent. Other commands below open with the same step.
  Challenges();
  ConsoleGame::Send<CSRForceResetAllPeriodicPOIControllersAction>();
}
void MissionCommands::ResetPeriodicPOIControllerRefreshTimer(int32_t a_controllerID) {
  Challenges();
  const auto action = New<CSRResetPeriodicPOIRefreshTimerAction>();
  action->m_periodicPOIControllerID = a_controllerID;
  ConsoleGame::Send(action);
}
void MissionCommands::ExpirePeriodicPOIControllerReplenishTimer(int32_t a_controllerID) {
  Challenges();
  const auto action = New<CSRExpirePeriodicPOIReplenishTimerAction>();
  action->m_periodicPOIControllerID = a_controllerID;
  ConsoleGame::Send(action);
  // Asks for the queued actions to be sent now, so the expiry does not wait for a later push.
  ServerActionManager::PushActionsToVTSImmediately();
}
void MissionCommands::ForceResetPeriodicPOIController(int32_t a_controllerID) {
  Challenges();
  // Goes through QorvSimClient rather than building a CSR action here, which is why the reset has
  // the price noted in the header.
  QorvSimClient::Get().ForceResetPeriodicPOIController(a_controllerID);
}

// Asks the server first and repeats the change locally in the response callback, so a refused
// request leaves the client's data as it was. The callback captures a_poiID by value because it
// can run after this method has returned.
void MissionCommands::ForcePeriodicPOIActive(int32_t a_poiID) {
  Challenges();
  ServerActionManager::SendVTSRequest(
      "PlayerDataStore/ForcePeriodicPOIActive", {{"a_poiID", a_poiID}},
      [a_poiID](const ServerActionManager::Response* a_response) {
        const auto* controller = WorldMapManager::Get().GetPeriodicControllerForPOI(a_poiID);
        // Three things must hold before local data changes: a response arrived, its status is 0,
        // and the client knows a controller for this point.
        if (!a_response || a_response->StatusCode != 0 || !controller) return;
        // The limited-time data is changed before the player's map hears of the point, and the
        // open map is updated last so that it can pick up both changes.
        Challenges().m_limitedTimePOIData->ForcePOIActive(a_poiID, *controller, ConsoleGame::Data().MapData.Get());
        ConsoleGame::Player().Map->PeriodicPOIAdded(a_poiID, true);
        if (WorldMapClientManager* maps = WorldMapClientManager::Instance()) maps->UpdateOpenMap();
      });
}

// Prints one line for the replenish time, then one for each group's refresh time. A controller
// without timer data prints nothing.
void MissionCommands::LogPeriodicPOIControllerTimers(int32_t a_controllerID) {
  const auto timers = Challenges().m_limitedTimePOIData->GetTimerDataForController(a_controllerID);
  if (!timers) return;
  CSR::Status(Fill("Replenish Time Remaining: {0}", timers->m_replenishTimeRemaining));
  for (const auto& [group, time] : timers->m_refreshTimeRemaining) {
    CSR::Status(Fill("Group: {0} Refresh Time Remaining: {1}", group, time));
  }
}

// Prints nothing for an unknown group. IDs without a template are skipped, so there can be fewer
// lines than the group has IDs.
void MissionCommands::LogPOIsForPeriodicPOIControllerGroup(int32_t a_groupID) {
  const WorldMapManager& map = WorldMapManager::Get();
  const auto* points = map.GetPOIsForPeriodicPOIControllerGroup(a_groupID);
  if (!points) return;
  for (const int32_t id : *points) {
    if (const MapPOITemplate* point = map.GetPOITemplate(id)) CSR::Status(point->m_debugName);
  }
}

// Sends the action. The server responds with the current state of all timers.
static void SendTimers(const Ref<ServerAction>& a_action) {
  Challenges();
  // The handler is attached before the action is sent, so it is in place when the result arrives.
  // It swaps in the whole timer object, and a result of another type leaves the current one in
  // use.
  a_action->OnActionProcessed = [](ServerAction&, const Value& a_result) {
    if (auto* timers = a_result.GetObject<LimitedTimePOIData>()) Challenges().m_limitedTimePOIData = timers;
  };
  ConsoleGame::Send(a_action);
  ServerActionManager::PushActionsToVTSImmediately();
}
void MissionCommands::SetPeriodicPOIControllerReplenishTimeRemaining(int32_t a_controllerID,
                                                                     int32_t a_timeRemainingInMinutes) {
  const auto action = New<CSRSetPeriodicPOIControllerReplenishTimeRemaining>();
  action->m_controllerID = a_controllerID;
  // Whole minutes become a TimeSpan here, so an input of 90 is sent as one and a half hours.
  action->m_timeRemaining = TimeSpan::FromMinutes(a_timeRemainingInMinutes);
  SendTimers(action);
}
void MissionCommands::SetPeriodicPOIControllerGroupRefreshTimeRemaining(int32_t a_groupID,
                                                                        int32_t a_timeRemainingInMinutes) {
  const auto action = New<CSRSetPeriodicPOIControllerGroupRefreshTimeRemaining>();
  action->m_groupID = a_groupID;
  action->m_timeRemaining = TimeSpan::FromMinutes(a_timeRemainingInMinutes);
  SendTimers(action);
}

// --- Missions ---

void MissionCommands::ForceResetAllMissions() {
  Missions().CSR_ForceResetAllMissions();
}
void MissionCommands::ForceResetDailyMissions() {
  Missions().CSR_ResetDailyMissions();
}

// Second half of ResetDailyMissionsTimer. It pauses for a second after the timer reset, then drops
// the old groups before it requests the new ones.
static Routine WaitToRefreshDailyRewardsCR() {
  co_await Seconds(1);
  Missions().ClearDailyMissionGroups();
  Missions().RequestSyncDailyMissions();
}
void MissionCommands::ResetDailyMissionsTimer() {
  // Refuses while the panel still has actions, because the routine started below clears the daily
  // mission groups that those rewards belong to.
  if (DailyMissionsPanel::HasActions()) {
    return CSR::Error("Collect the rewards of completed missions first, or delete them with ForceResetDailyMissions");
  }
  // The timer is set to 0 before the routine starts. The routine continues after this method
  // returns, so the missions are refreshed a moment after the command ends.
  Missions().CSR_ResetDailyMissionsTimer(0);
  CSRCommands::Run(WaitToRefreshDailyRewardsCR());
}

// Completes the sub-missions for the daily region index that is valid now, then sends the action
// that completes the daily missions themselves.
void MissionCommands::CompleteDailyMissions() {
  Missions().CSR_ForceCompleteDailySubMissions(Challenges().GetValidDailyRegionIndex());
  ConsoleGame::Send<CSRCompleteDailyMissionsAction>();
}

}  // namespace qorv
