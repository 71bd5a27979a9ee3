// Sets up missions of a player without a server, and answers the requests for their rewards.
#pragma once

#include <string>
#include <vector>

#include "tests/support/TestScreens.h"

namespace qorv {

class LootTableReward;
class LootTableRewards;
class ServerAction;
class Value;

struct TestMissions {
  static constexpr const char* c_done = R"("FLG":1)";
  static constexpr const char* c_collected = R"("FLG":3)";

  // Missions in the JSON format of the player data, such as {"TID":1007,"FLG":1}.
  static void Set(TestGame& a_game, const std::string& a_achievements, const std::string& a_daily);
  static std::string Group(int a_id, const char* a_state, const std::vector<std::string>& a_missions);
  static std::string Mission(int a_id, const char* a_state) { return Group(a_id, a_state, {}); }

  static Ref<LootTableRewards> Rewards(const std::vector<Ref<LootTableReward>>& a_rewards);
  // Returns the actions that are waiting to be sent.
  template <class Action>
  static std::vector<Ref<Action>> Sent() {
    std::vector<Ref<Action>> found;
    for (const Ref<ServerAction>& action : Waiting()) {
      if (Ref<Action> same = dynamic_cast<Action*>(action.Get())) found.push_back(same);
    }
    return found;
  }
  // Answer a request for the reward of a mission or a group. Null: the request fails.
  static void AnswerMission(size_t a_index, const Ref<LootTableRewards>& a_rewards);
  static void AnswerGroup(const Ref<LootTableRewards>& a_rewards);

  // Keeps actions from being sent, so that the test can answer them.
  static void HoldBackActions();
  // URLs of the pending requests, oldest first.
  static std::vector<std::string> Requests();
  static void Answer(const std::string& a_call, const Value& a_result, bool a_isDone = true);

 private:
  static const std::vector<Ref<ServerAction>>& Waiting();
};

}  // namespace qorv
