// A player with live event 5, whose market has a bar of its own, a thermometer, a leaderboard and a booster. A mission
// event of 1 energy fills every bar by 5.
//
//   TestEvents events;
//   QorvEventInstance& event = events.Begin(TimeSpan::FromHours(1), TimeSpan::FromHours(2));
//   events.SpendEnergy();
#pragma once

#include "simulation/economy/TestEconomy.h"
#include "simulation/economy/missions/RewardProgressBarTemplate.h"
#include "simulation/economy/rewards/MissionProgressResults.h"
#include "simulation/world/events/QorvEventBoosterManager.h"
#include "simulation/world/events/QorvEventData.h"
#include "simulation/world/events/QorvEventLifetimeController.h"
#include "simulation/world/events/QorvEventManager.h"

namespace qorv {

class TestEvents : public TestEconomy {
 public:
  static constexpr int32_t c_event = 5, c_market = 50, c_thermometer = 51, c_leaderboard = 52, c_score = 53;
  using ComponentType = QorvEventComponentData::ComponentType;
  using ControllerType = QorvEventLifetimeControllerData::LifetimeControllerType;

  Ref<QorvEventManifestContainer> content = New<QorvEventManifestContainer>();
  Ref<QorvEventTemplate> kind = New<QorvEventTemplate>();
  Ref<QorvEventMarketComponentTemplate> market = New<QorvEventMarketComponentTemplate>();
  Ref<QorvEventLeaderboardComponentTemplate> leaderboard = New<QorvEventLeaderboardComponentTemplate>();
  Ref<QorvEventManager> manager;
  Ref<QorvEventBoosterManager> boosters;
  Ref<RewardProgressBarManager> bars = New<RewardProgressBarManager>();

  TestEvents() {
    kind->m_templateID = c_event;
    kind->m_boosterID = 3;
    kind->m_lifetimeControllerData = New<QorvEventLifetimeControllerData>();
    for (const auto& [id, type] : {std::pair(c_market, ComponentType::Market),
                                   {c_thermometer, ComponentType::Thermometer},
                                   {c_leaderboard, ComponentType::Leaderboard},
                                   {99, ComponentType::Thermometer}}) {  // which has no bar
      kind->m_components.push_back(New<QorvEventComponentData>());
      kind->m_components.back()->m_componentID = id;
      kind->m_components.back()->m_componentType = type;
    }
    market->m_templateID = c_market;
    leaderboard->m_templateID = c_leaderboard;
    leaderboard->m_rewardProgressBarID = c_score;
    content->m_eventTemplates = {kind};
    content->m_marketComponentTemplates.m_componentTemplates = {market};
    content->m_leaderboardComponentTemplates.m_componentTemplates = {leaderboard};
    Content::Add("Events", QorvEventManager::QORV_EVENT_MANIFEST_TID, content);
    manager = New<QorvEventManager>();

    const auto offered = New<QorvEventBoosterManifestContainer>();
    offered->EventBoosters = {New<QorvEventBooster>()};
    offered->EventBoosters[0]->m_boosterID = 3;
    offered->EventBoosters[0]->m_multiplier = FixedValue(1.5f);
    Content::Add("Boosters", QorvEventBoosterManager::EVENT_BOOSTER_MANIFEST_TID, offered);
    boosters = New<QorvEventBoosterManager>();

    bars->Manifest = New<RewardProgressBarManager::RewardProgressBarManifest>();
    for (const int32_t id : {c_market, c_thermometer, c_score}) AddBar(id);
    bars->Manifest->OnPostLoad();
    player->QorvEventData = New<QorvEventData>();
  }

  DateTime Now() const { return TimeUtility::Server(); }
  QorvEventInstance& Begin(TimeSpan a_active, TimeSpan a_untilGraceEnd) {
    const auto event = New<QorvEventInstance>(*kind, Now(), Now() + a_active, Now() + a_untilGraceEnd, "");
    const auto update = New<QorvEventUpdateData>(player, Now());
    player->QorvEventData->AddNewEvent(event, *update);
    return *event;
  }
  // Tells whether the server has to be asked.
  bool SpendEnergy() {
    ServerShared::EventParticipant event;
    const auto energy = New<MissionCombatEnergyData>();
    energy->Amount = 1;
    event.AddData(energy);
    const auto update = New<QorvEventUpdateData>(player, Now());
    player->QorvEventData->HandleMissionEvent(*update, event);
    return update->RequiresSync;
  }
  // The server's copy takes the place of the record.
  void Sync() {
    const std::string copy = QVServiceClient::ToJson(Value(player->QorvEventData));
    player->QorvEventData = QVServiceClient::ServiceResponse(0, copy).Get<Ref<QorvEventData>>();
  }

  QorvEventMarketComponentInstance& Market() const {
    return *player->QorvEventData->m_activeMarketContainer.m_componentInstances.at(0);
  }
  QorvEventThermometerComponentInstance& Thermometer() const {
    return *player->QorvEventData->m_activeThermometerContainer.m_componentInstances.at(0);
  }
  QorvEventLeaderboardComponentInstance& Leaderboard() const {
    return *player->QorvEventData->m_activeLeaderboardContainer.m_componentInstances.at(0);
  }

  // --- As the analytics ---
  void EventCurrencyGained(int32_t a_marketID, int32_t a_amount, int32_t a_eventID, int32_t a_balance) override {
    analytics.push_back(fmt::format("market {} of {}: {} gives {}", a_marketID, a_eventID, a_amount, a_balance));
  }
  void MarketItemPurchased(int32_t a_itemID, int32_t a_balanceBefore) override {
    analytics.push_back(fmt::format("item {} with {}", a_itemID, a_balanceBefore));
  }
  void ThermometerCollectReward(int32_t a_barID, int32_t a_index, int32_t a_progress, int32_t a_eventID) override {
    analytics.push_back(fmt::format("bar {} of {}: {} at {}", a_barID, a_eventID, a_index, a_progress));
  }

 private:
  void AddBar(int32_t a_id) {
    const auto activity = New<RewardProgressBarTemplate::Activity>();
    activity->m_debugName = "Energy";
    activity->m_goal = 1;
    activity->m_progressAmt = 5;
    activity->m_results = New<ServerShared::ResultList>();
    activity->m_results->AddResult(New<ResIncrementProgressByEnergySpent>());
    const auto bar = New<RewardProgressBarTemplate>();
    bar->m_templateID = a_id;
    bar->m_activities = {activity};
    bar->m_breakpoints = {New<RewardProgressBarTemplate::RewardBreakpoint>()};
    bar->m_breakpoints[0]->m_value = 1000;
    bars->Manifest->Templates.push_back(bar);
  }
};

}  // namespace qorv
