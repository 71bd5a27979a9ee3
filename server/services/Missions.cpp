// Daily missions, achievements, quests and tutorials.
#include <algorithm>

#include "net/server_actions/PlayerActions.h"
#include "serialization/json/SerializerBridge.h"
#include "server/DailyMissions.h"
#include "server/GameServer.h"
#include "server/Loot.h"
#include "server/PlayerGame.h"
#include "server/ServerActions.h"
#include "simulation/economy/missions/ChallengeData.h"
#include "simulation/economy/missions/MissionEvents.h"
#include "simulation/economy/missions/MissionManager.h"
#include "simulation/economy/missions/PlayerMissionData.h"
#include "simulation/economy/missions/TellMissions.h"
#include "simulation/economy/rewards/LootRewards.h"
#include "simulation/economy/rewards/LootTableRewards.h"
#include "simulation/economy/rules/GameEventParticipant.h"
#include "simulation/economy/rules/ResultList.h"
#include "simulation/economy/rules/ServerSharedTutorialResultAttribute.h"
#include "simulation/economy/safes/CrateData.h"
#include "simulation/economy/safes/SafeManager.h"
#include "simulation/game/SyncedExpirationDate.h"
#include "simulation/player/PlayerData.h"

namespace qorv {

// Returns true if the player has completed the mission that the crate requires beside the duels, but has not collected
// the crate.
static bool IsCrateWaiting(const ChallengeData& a_challenges, const MissionGroupInstance& a_group) {
  MissionInstance* second = a_group.GetSubMission(a_challenges.GetCrateMissionIndex(a_group));
  return !a_group.CollectedReward() && second && second->IsComplete();
}

Json DailyMissions::Renew(GameServer& a_server, Player& a_player) {
  const Json& groups = a_player.record["Challenges"]["m_playerMissionData"]["m_dailyMissionGroups"];
  const auto isOver = [&](const Json& a_group) {
    return a_group["EXP"].AsNumber().value_or(0) <= a_server.Milliseconds();
  };
  if (std::ranges::none_of(groups.Items(), isOver)) return {};
  PlayerGame game(a_server, a_player);
  const auto response = New<DailyMissionGroupSyncResponse>();
  bool hasRenewed = false;
  const ChallengeData& challenges = *game.Data().Challenges;
  for (const Ref<MissionGroupInstance>& group : challenges.m_playerMissionData->GetDailyMissionGroups()) {
    const MissionInstance* first = group->GetSubMission(0);
    const MissionGroupTemplate* kind = MissionManager::Get().GetMissionGroupTemplate(group->TemplateID());
    if (kind && first && first->CollectedReward() && group->IsExpired() && !IsCrateWaiting(challenges, *group)) {
      group->Reset(*kind, New<SyncedExpirationDate>(a_server.DayEnd()), false);
      hasRenewed = true;
    }
    const auto data = New<DailyMissionGroupData>();
    data->MissionTemplateID = group->TemplateID();
    data->ResetTime = New<SyncedExpirationDate>(group->ExpirationTime());
    data->Progress = group->Progress();
    data->IsComplete = group->IsComplete();
    response->DailyMissionData.push_back(data);
  }
  if (!hasRenewed) return {};
  game.Store();
  return PlayerGame::ToRecord(response);
}

namespace {

Ref<CompletedMissionResponseData> StateOf(MissionInstance& a_mission) {
  auto state = New<CompletedMissionResponseData>();
  state->TemplateID = a_mission.TemplateID();
  state->Progress = a_mission.Progress();
  state->IsComplete = a_mission.IsComplete();
  return state;
}

// An expired group stays until its reward is collected.
Json SyncDailyMissions(ServerCall& a_call) {
  DailyMissions::Renew(a_call.server, a_call.Caller());
  PlayerGame game(a_call.server, a_call.Caller());
  PlayerMissionData& missions = *game.Data().Challenges->m_playerMissionData;
  const auto response = New<DailyMissionGroupSyncResponse>();
  for (const Ref<MissionGroupTemplate>& kind : MissionManager::Get().GetAllMissionGroupTemplates()) {
    if (!MissionManager::IsDailyTemplate(kind.Get())) continue;
    const auto data = New<DailyMissionGroupData>();
    data->MissionTemplateID = kind->TemplateID();
    data->ResetTime = New<SyncedExpirationDate>(a_call.server.Now().Date() + TimeSpan::FromDays(1));
    for (const Ref<MissionGroupInstance>& group : missions.GetDailyMissionGroups()) {
      const bool isOver = group->IsExpired() && group->CollectedReward();
      if (group->TemplateID() != kind->TemplateID() || isOver) continue;
      data->ResetTime = New<SyncedExpirationDate>(group->ExpirationTime());
      data->Progress = group->Progress();
      data->IsComplete = group->IsComplete();
      for (const Ref<MissionInstance>& mission : group->SubMissions())
        data->SubMissionData.push_back(StateOf(*mission));
    }
    response->DailyMissionData.push_back(data);
  }
  missions.ProcessDailyMissionResponseData(response.Get());
  game.Store();
  return PlayerGame::ToRecord(response);
}

MissionInstance* FindMission(PlayerGame& a_game, int32_t a_id) {
  for (const Ref<MissionGroupInstance>& group :
       a_game.Data().Challenges->m_playerMissionData->GetDailyMissionGroups()) {
    if (group->TemplateID() == a_id) return group.Get();
    for (const Ref<MissionInstance>& mission : group->SubMissions()) {
      if (mission->TemplateID() == a_id) return mission.Get();
    }
  }
  return PlayerMissionData::GetNonDailyMissionInstance(a_id);
}

// Many events that missions count happen only in the client, so its progress is accepted.
Json VerifyMissions(ServerCall& a_call) {
  PlayerGame game(a_call.server, a_call.Caller());
  const auto response = New<CompletedMissionsResponse>();
  const Json message = a_call.ReadJson("a_missionData");
  for (const Json& id : message["MissionData"].Items()) {
    MissionInstance* mission = FindMission(game, id.AsInt().value_or(0));
    if (!mission) continue;
    mission->SetProgress(mission->Goal());
    response->MissionGroupsData.push_back(StateOf(*mission));
  }
  game.Store();
  return PlayerGame::ToRecord(response);
}

// Returns the contents of a crate as single rewards, because the client shows them one by one.
Ref<LootTableRewards> RewardsOf(PlayerGame& a_game, const MissionTemplate& a_mission) {
  auto rewards = New<LootTableRewards>();
  switch (a_mission.RewardType()) {
    case MissionRewardType::None:
      break;
    case MissionRewardType::Crate: {
      const Ref<CrateReward> crate = Loot::Crate(a_game, a_mission.Reward());
      LootAmountsTemplate* amounts = crate ? crate->Crate()->AmountsTemplate() : nullptr;
      if (amounts) return Loot::Roll(a_game, *SafeManager::Find(a_mission.Reward()), *amounts);
      break;
    }
    case MissionRewardType::XP:
      rewards->Rewards.push_back(New<XPReward>(a_mission.Reward()));
      break;
    default:
      rewards->Rewards.push_back(New<ResourceReward>(a_mission.RewardRType(), a_mission.Reward()));
  }
  return rewards;
}

Json Collect(GameServer& a_server, Player& a_player, int32_t a_id) {
  PlayerGame game(a_server, a_player);
  MissionInstance* mission = FindMission(game, a_id);
  if (!mission || mission->CollectedReward()) throw Refusal("BadParameters", "There is no reward to collect.");
  mission->SetProgress(mission->Goal());
  mission->IsComplete();
  const Ref<LootTableRewards> rewards = RewardsOf(game, *mission->Template());
  const Json result = PlayerGame::ToRecord(rewards);
  mission->GrantResponseRewards(*rewards);
  game.Store();
  return result;
}

Json CollectMissionGroup(ServerCall& a_call) {
  return Collect(a_call.server, a_call.Caller(), a_call.Int("a_missionTemplateID"));
}
Json CollectSubMission(const ActionCall& a_call) {
  return Collect(a_call.server, a_call.player, a_call.Int("m_missionTemplateID"));
}

void CountMeteors(const ActionCall& a_call, PlayerGame&) {
  const auto meteors = New<MissionCollectMeteorsData>();
  meteors->Amount = static_cast<int32_t>(a_call.action["MeteorsCollected"].Items().size());
  TellMissions({meteors}, ToldTo::Missions);
}
void CountGift(const ActionCall&, PlayerGame&) {
  TellMissions({New<MissionCardDonatedData>()}, ToldTo::Both);
}

Json MarkTutorialComplete(const ActionCall& a_call) {
  Json& done = a_call.player.At("Challenges", "m_completedTutorials");
  const int32_t id = a_call.Int("m_id");
  const auto isSame = [&](const Json& a_item) { return a_item.AsInt() == id; };
  if (std::ranges::none_of(done.Items(), isSame)) done.Add(id);
  return {};
}

// Runs only results that tutorials may share with the server, because a client could send any other result.
void RunTutorialResults(const ActionCall& a_call, PlayerGame& a_game) {
  const std::string text = Json::Object({{"Obj", a_call.action}}).ToText();
  const auto action = SerializerBridge::FromJson(text).GetObject<SyncTutorialResults>();
  if (!action || !action->m_results) return;
  const auto shared = New<ServerShared::ResultList>();
  for (int32_t i = 0; i < action->m_results->GetResultCount(); ++i) {
    ServerShared::Result* result = action->m_results->GetResult(i);
    if (result && result->Type().FindMark<ServerSharedTutorialResultAttribute>()) shared->AddResult(result);
  }
  GameEventParticipant event(a_game.Game());
  shared->RunResults(event);
}

void AdvanceDailyRegion(const ActionCall&, PlayerGame& a_game) {
  a_game.Data().Challenges->AdvanceCurrentDailyRegionIndex();
}

template <const char* Member>
Json MarkDone(const ActionCall& a_call) {
  a_call.player.At("Challenges").Set(Member, true);
  return {};
}
constexpr char c_moveMode[] = "m_moveModeTutorialComplete";
constexpr char c_crystals[] = "m_crystalAccessGranted";
constexpr char c_converted[] = "m_convertedDailyMissions";

}  // namespace

void AddMissionCalls(GameServer::Calls& a_game) {
  a_game["MissionsAPI/RequestCollectMissionGroup"] = &CollectMissionGroup;
  a_game["MissionsAPI/RequestSyncDailyMissionGroup"] = &SyncDailyMissions;
  a_game["MissionsAPI/RequestVerifyCompletedMissionProgress"] = &VerifyMissions;
}

void AddMissionChanges(ServerActions::Changes& a_changes) {
  a_changes["AdvanceDailyMissionRegionAction"] = &ServerActions::InGame<&AdvanceDailyRegion>;
  a_changes["CardDonateAction"] = &ServerActions::InGame<&CountGift>;
  a_changes["CollectMeteorsAction"] = &ServerActions::InGame<&CountMeteors>;
  a_changes["CollectSubMissionAction"] = &CollectSubMission;
  a_changes["ConvertDailyMissionsAction"] = &MarkDone<c_converted>;
  a_changes["CrystalsAccessedAction"] = &MarkDone<c_crystals>;
  a_changes["MarkTutorialCompleteAction"] = &MarkTutorialComplete;
  a_changes["MoveModeTutorialCompleteAction"] = &MarkDone<c_moveMode>;
  a_changes["SyncTutorialResults"] = &ServerActions::InGame<&RunTutorialResults>;
}

}  // namespace qorv
