#include "tests/ui/missions/TestMissions.h"

#include <gtest/gtest.h>

#include "net/ServerActionManager.h"
#include "net/server_actions/RewardActions.h"
#include "serialization/json/QSJsonReader.h"
#include "serialization/json/SerializerBridge.h"
#include "simulation/economy/missions/ChallengeData.h"
#include "simulation/economy/missions/PlayerMissionData.h"
#include "simulation/economy/rewards/LootTableRewards.h"
#include "simulation/player/PlayerData.h"

namespace qorv {

std::string TestMissions::Group(int a_id, const char* a_state, const std::vector<std::string>& a_missions) {
  std::string text = "{\"TID\":" + std::to_string(a_id) + ",\"EXP\":4102444800000.0";
  if (*a_state) text += std::string(",") + a_state;
  text += ",\"SUB\":[";
  for (const std::string& mission : a_missions) text += (text.back() == '[' ? "" : ",") + mission;
  return text + "]}";
}

void TestMissions::Set(TestGame& a_game, const std::string& a_achievements, const std::string& a_daily) {
  QSJsonReader reader("{\"m_missionGroups\":[" + a_achievements + "],\"m_dailyMissionGroups\":[" + a_daily + "]}");
  a_game.Player().Challenges->m_playerMissionData = New<PlayerMissionData>(reader);
  HoldBackActions();
}

Ref<LootTableRewards> TestMissions::Rewards(const std::vector<Ref<LootTableReward>>& a_rewards) {
  const auto rewards = New<LootTableRewards>();
  rewards->Rewards = a_rewards;
  return rewards;
}

const std::vector<Ref<ServerAction>>& TestMissions::Waiting() {
  return ServerActionManager::Get().WaitingActions();
}

void TestMissions::AnswerMission(size_t a_index, const Ref<LootTableRewards>& a_rewards) {
  const std::vector<Ref<CollectSubMissionAction>> sent = Sent<CollectSubMissionAction>();
  ASSERT_LT(a_index, sent.size());
  sent[a_index]->OnActionProcessed(*sent[a_index], Value(a_rewards));
}

void TestMissions::AnswerGroup(const Ref<LootTableRewards>& a_rewards) {
  Answer("MissionsAPI/RequestCollectMissionGroup", Value(a_rewards), a_rewards != nullptr);
}

void TestMissions::HoldBackActions() {
  ServerActionManager::Get().m_debugBlockBatchSend = true;
}

std::vector<std::string> TestMissions::Requests() {
  std::vector<std::string> calls;
  for (const Ref<VTSRequest>& request : ServerActionManager::Get().WaitingRequests()) {
    if (!request->IsDone() && !request->Canceled) calls.push_back(request->URL());
  }
  return calls;
}

void TestMissions::Answer(const std::string& a_call, const Value& a_result, bool a_isDone) {
  for (const Ref<VTSRequest>& waiting : ServerActionManager::Get().WaitingRequests()) {
    const Ref<VTSRequest> request = waiting;
    if (request->URL() != a_call || request->IsDone() || request->Canceled) continue;
    const std::string record = Json::Parse(SerializerBridge::ToJson(a_result))["Obj"].ToText();
    const QVServiceClient::ServiceResponse answer(a_isDone ? 0 : 1, record);
    request->OnSuccess(&answer);
    return;
  }
  ADD_FAILURE() << "Nobody has asked for " << a_call;
}

}  // namespace qorv
