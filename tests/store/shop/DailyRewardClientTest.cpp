#include "store/shop/DailyRewardClient.h"

#include <gmock/gmock.h>

#include "tests/store/TestStore.h"

namespace qorv {
namespace {

struct DailyRewardClientTest : TestStore {
  DailyRewardClient& client = DailyRewardClient::Get();
  DailyRewardClientTest() { client.Initialize(); }

  Ref<DailyRewardClient::RewardResults> Claim() {
    bool isAnswered = false;
    Ref<DailyRewardClient::RewardResults> rewards;
    client.GetDailyRewards(
        [&](bool a_success, const Ref<DailyRewardClient::RewardResults>& a_results) {
          isAnswered = true;
          EXPECT_EQ(a_success, a_results != nullptr);
          rewards = a_results;
        },
        true, 2, false);
    server.Frames([&] { return !isAnswered; });
    return rewards;
  }
};

}  // namespace

TEST_F(DailyRewardClientTest, ReturnsChosenRewards) {
  server.Reply("getDailyRewards", R"({"status": 0, "rewardKey": "K", "activeDay": 3, "totalNumberOfDays": 7, "chosen": [
      {"items": [{"templateId": "QV-QS-BASIC-1", "quantity": 50}, {"quantity": 1}]},
      {"items": [{"templateId": "Unheard", "quantity": 2}]}]})");
  server.Reply("getDailyRewards", R"({"status": 5})");
  server.Reply("getDailyRewards", "Sorry");
  const auto rewards = Claim();
  ASSERT_TRUE(rewards);
  EXPECT_THAT(server.Asked("getDailyRewards").at(0).body,
              testing::StartsWith("cid=C1&allowDuplicateItems=true&consumableRewardItems=2&mailboxDelivery=false&"));
  ASSERT_EQ(rewards->chosenRewards.size(), 2U);
  EXPECT_EQ(rewards->chosenRewards[0]->Quantity, 50);
  EXPECT_TRUE(rewards->chosenRewards[0]->Creator);
  EXPECT_FALSE(rewards->chosenRewards[1]->Creator);
  EXPECT_TRUE(rewards->notChosenRewards.empty());
  EXPECT_EQ(rewards->rewardKey, "K");
  EXPECT_EQ(rewards->activeDay, 3);
  EXPECT_FALSE(Claim());
  EXPECT_FALSE(Claim());
}

TEST_F(DailyRewardClientTest, ReadsScheduleByDay) {
  server.Reply("getDailyRewardSchedule",
               R"({"status": 0, "hasReward": true, "activeDay": 2, "millisecondsToNext": 5000000000,
      "ladder": {"2": {"availableRewards": [{"templateId": "QV-QS-BASIC-2", "quantity": 5}], "issuedRewards": []}}})");
  Ref<DailyRewardClient::Schedule> schedule;
  client.GetDailyRewardSchedule([&](bool, const Ref<DailyRewardClient::Schedule>& a_result) { schedule = a_result; });
  server.Frames([&] { return !schedule; });
  EXPECT_EQ(schedule->millisecondsToNext, 5'000'000'000);
  ASSERT_EQ(schedule->ladder.at(2)->availableRewards.size(), 1U);
  EXPECT_EQ(schedule->ladder[2]->availableRewards[0]->Quantity, 5);
  EXPECT_TRUE(schedule->ladder[2]->availableRewards[0]->Creator);
}

TEST_F(DailyRewardClientTest, InitializeCancelsPendingRequests) {
  server.Reply("hasDailyReward", R"({"status": 0, "result": 1, "activeDay": 4, "totalNumberOfDays": 7})");
  std::string answers;
  const auto ask = [&](const char* a_name) {
    client.HasDailyReward([&answers, a_name](bool a_success, bool a_hasReward, int32_t a_day, int32_t) {
      EXPECT_TRUE(a_success && a_hasReward);
      answers += a_name + std::to_string(a_day);
    });
  };
  ask("first ");
  client.Initialize();
  ask("second ");
  server.Frames([&] { return answers.empty(); });
  server.Pass(1);
  EXPECT_EQ(answers, "second 4");
}

}  // namespace qorv
