#include "simulation/world/events/RewardProgressBarInstance.h"

#include <gmock/gmock.h>

#include "net/QVServiceClient.h"
#include "simulation/economy/rewards/MissionProgressResults.h"
#include "simulation/economy/rules/GameStateRequirements.h"
#include "simulation/economy/rules/RequirementList.h"
#include "simulation/world/events/RewardProgressBarTemplate.h"
#include "tests/simulation/economy/TestEconomy.h"

namespace qorv {
namespace {

using testing::ElementsAre;
using enum RewardProgressBarInstance::BreakpointState;

// The bar has one activity, which gives 10 points for every 5 energy, at most twice. The breakpoints are at 20, 30 and
// 100 points.
struct RewardProgressBarTest : testing::Test, AnalyticsPort {
  RewardProgressBarTest() {
    const auto activity = New<RewardProgressBarTemplate::Activity>();
    activity->m_debugName = "Energy";
    activity->m_goal = 5;
    activity->m_progressAmt = 10;
    activity->m_results = New<ServerShared::ResultList>();
    const auto result = New<ResIncrementProgressByEnergySpent>();
    const auto limit = New<ReqRewardActivityCompleteLimit>();
    limit->Limit = 2;
    result->m_ResultRequirements->AddRequirement(limit);
    activity->m_results->AddResult(result);

    bar->m_templateID = 7;
    bar->m_version = 1;
    bar->m_activities = {activity};
    for (const int32_t value : {100, 20, 30}) {
      bar->m_breakpoints.push_back(New<RewardProgressBarTemplate::RewardBreakpoint>());
      bar->m_breakpoints.back()->m_value = value;
      bar->m_breakpoints.back()->m_rewardIDs = {value};
    }
    manager->Manifest = New<RewardProgressBarManager::RewardProgressBarManifest>();
    manager->Manifest->Templates = {bar};
    manager->Manifest->OnPostLoad();
  }
  void EventThresholdReached(int32_t a_eventID, int32_t a_barID, int32_t a_number) override {
    reached.emplace_back(a_eventID, a_barID, a_number);
  }
  std::vector<RewardProgressBarInstance::BreakpointState> States(const RewardProgressBarInstance& a_bar) {
    return {a_bar.GetBreakpointState(0), a_bar.GetBreakpointState(1), a_bar.GetBreakpointState(2)};
  }

  Ref<RewardProgressBarManager> manager = New<RewardProgressBarManager>();
  Ref<RewardProgressBarTemplate> bar = New<RewardProgressBarTemplate>();
  std::vector<std::tuple<int32_t, int32_t, int32_t>> reached;
  const AnalyticsPort::Installation analyticsPort{*this};
};

}  // namespace

TEST_F(RewardProgressBarTest, ActivitiesGivePointsUpToLimit) {
  const auto instance = New<RewardProgressBarInstance>(7, 0);
  ServerShared::EventParticipant event;
  const auto energy = New<MissionCombatEnergyData>();
  energy->Amount = 12;
  event.AddData(energy);
  RewardProgressBarInstance::CompletedBreakpoints completed;
  instance->ProcessEvent(event, FixedValue(1.5f), &completed, 3);
  EXPECT_EQ(instance->Progress(), 30);
  EXPECT_THAT(States(*instance), ElementsAre(Complete, Complete, NotComplete));
  EXPECT_THAT(reached, ElementsAre(std::tuple(3, 7, 1), std::tuple(3, 7, 2)));
  EXPECT_THAT(completed[7], ElementsAre(0, 1));
  EXPECT_EQ(instance->LookupActivityByName("Energy")->m_progress, 0);
  instance->ProcessEvent(event, FixedValue(1.5f), &completed, 3);
  EXPECT_EQ(instance->Progress(), 30);

  int asked = 0;
  instance->SetBreakpointCollected(2, [&] { ++asked; });
  instance->SetBreakpointCollected(0, [&] { ++asked; });
  EXPECT_THAT(States(*instance), ElementsAre(Collected, Complete, NotComplete));
  EXPECT_EQ(asked, 2);
  EXPECT_TRUE(instance->HasCollectedAnyRewards());
  EXPECT_FALSE(instance->HasCollectedAllRewards());
}

TEST_F(RewardProgressBarTest, SavedBarFollowsTemplate) {
  const auto read = [](const std::string& a_text) {
    return QVServiceClient::ServiceResponse(0, a_text).Get<Ref<RewardProgressBarInstance>>();
  };
  const auto old = read(R"({"TID":7,"PRG":50,"ACT":[{"ID":99,"PRG":4}],"BRK":[2,2,2],"VER":0})");
  EXPECT_THAT(States(*old), ElementsAre(Complete, Complete, NotComplete));
  EXPECT_EQ(old->Version(), 1);
  EXPECT_FALSE(old->LookupActivityByID(99));
  EXPECT_TRUE(old->LookupActivityByName("Energy"));

  const auto lowered = read(R"({"m_rewardProgressBarTID":7,"m_progress":10,"m_breakpointStates":[1,2],"m_version":1})");
  EXPECT_THAT(States(*lowered), ElementsAre(NotComplete, Collected, NotComplete));
  EXPECT_EQ(lowered->BreakpointCount(), 3);
}

TEST_F(RewardProgressBarTest, AppliesTrackedProgressToCopy) {
  const auto tracker = New<RewardProgressTracker>();
  const auto instance = New<RewardProgressBarInstance>(7, 0);
  const Ref<RewardProgressBarInstance> other = instance->Clone();
  instance->SetRewardProgressTracker(tracker);
  instance->LookupActivityByName("Energy")->SetProgress(4);
  instance->LookupActivityByName("Energy")->SetProgress(25);
  tracker->TrackActivityChange({99, 1});
  tracker->ApplyActivityChanges(*other, nullptr, 1);
  EXPECT_EQ(other->Progress(), 20);
  EXPECT_EQ(other->GetBreakpointState(0), Complete);
  EXPECT_TRUE(tracker->HasChanges());
}

TEST_F(RewardProgressBarTest, CountsLargeProgressAtOnce) {
  bar->m_activities[0]->m_goal = 1;
  bar->m_activities[0]->m_results = nullptr;
  const auto instance = New<RewardProgressBarInstance>(7, 0);
  instance->LookupActivityByName("Energy")->SetProgress(2'000'000'000);
  ServerShared::EventParticipant event;
  instance->ProcessEvent(event, FixedValue::ONE, nullptr, -1);
  EXPECT_EQ(instance->GetActivityCompletionCount("Energy"), 2'000'000'000);
  EXPECT_EQ(instance->Progress(), INT32_MAX);
}

// Otherwise the goal would be reached again and again.
TEST_F(RewardProgressBarTest, NeverCompletesActivityWithoutGoal) {
  bar->m_activities[0]->m_goal = 0;
  const auto instance = New<RewardProgressBarInstance>(7, 0);
  ServerShared::EventParticipant event;
  instance->ProcessEvent(event, FixedValue::ONE, nullptr, -1);
  EXPECT_EQ(instance->Progress(), 0);
}

}  // namespace qorv
