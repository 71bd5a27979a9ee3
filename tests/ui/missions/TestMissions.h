// Missions of a player without a server: the test says how they stand, and answers what was collected.
#pragma once

#include <string>
#include <vector>

#include "support/TestScreens.h"

namespace qorv {

class LootTableReward;
class LootTableRewards;
class PlayerMissionData;
class ServerAction;
class Value;

struct TestMissions {
  static constexpr const char* c_done = R"("FLG":1)";
  static constexpr const char* c_collected = R"("FLG":3)";

  // As the player's record has them: {"TID":1007,"FLG":1}, and the like.
  static PlayerMissionData& Set(TestGame& a_game, const std::string& a_achievements, const std::string& a_daily);
  static std::string Group(int a_id, const char* a_state, const std::vector<std::string>& a_missions);
  static std::string Mission(int a_id, const char* a_state) { return Group(a_id, a_state, {}); }

  static Ref<LootTableRewards> Rewards(const std::vector<Ref<LootTableReward>>& a_rewards);
  // Of those that still wait for the server.
  template <class Action>
  static std::vector<Ref<Action>> Sent() {
    std::vector<Ref<Action>> found;
    for (const Ref<ServerAction>& action : Waiting()) {
      if (Ref<Action> same = dynamic_cast<Action*>(action.Get())) found.push_back(same);
    }
    return found;
  }
  // To the collecting of a mission, or of a whole group. No rewards: it is refused.
  static void AnswerMission(size_t a_index, const Ref<LootTableRewards>& a_rewards);
  static void AnswerGroup(const Ref<LootTableRewards>& a_rewards);

  // What is sent waits for the test.
  static void HoldBackActions();
  // Calls that wait for their answer, the oldest first.
  static std::vector<std::string> Requests();
  static void Answer(const std::string& a_call, const Value& a_result, bool a_isDone = true);

 private:
  static const std::vector<Ref<ServerAction>>& Waiting();
};

}  // namespace qorv
