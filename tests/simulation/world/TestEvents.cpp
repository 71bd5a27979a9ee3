#include "tests/simulation/world/TestEvents.h"

namespace qorv {

TestEvents::TestEvents()
    : content(New<QorvEventManifestContainer>()),
      kind(New<QorvEventTemplate>()),
      market(New<QorvEventMarketComponentTemplate>()),
      leaderboard(New<QorvEventLeaderboardComponentTemplate>()),
      bars(New<RewardProgressBarManager>()) {
  kind->m_templateID = c_event;
  kind->m_boosterID = 3;
  kind->m_lifetimeControllerData = New<QorvEventLifetimeControllerData>();
  for (const auto& [id, type] : {std::pair(c_market, ComponentType::Market),
                                 {c_thermometer, ComponentType::Thermometer},
                                 {c_leaderboard, ComponentType::Leaderboard},
                                 {99, ComponentType::Thermometer}}) {  // there is no bar with this id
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

QorvEventInstance& TestEvents::Begin(TimeSpan a_active, TimeSpan a_untilGraceEnd) {
  const auto event = New<QorvEventInstance>(*kind, Now(), Now() + a_active, Now() + a_untilGraceEnd, "");
  const auto update = New<QorvEventUpdateData>(player, Now());
  player->QorvEventData->AddNewEvent(event, *update);
  return *event;
}

void TestEvents::GiveAccess() {
  player->QorvEventData->m_hasAccess = true;
  player->Challenges->m_completedTutorials = {1000};
}

bool TestEvents::SpendEnergy() {
  ServerShared::EventParticipant event;
  const auto energy = New<MissionCombatEnergyData>();
  energy->Amount = 1;
  event.AddData(energy);
  const auto update = New<QorvEventUpdateData>(player, Now());
  player->QorvEventData->HandleMissionEvent(*update, event);
  return update->RequiresSync;
}

void TestEvents::Sync() {
  const std::string copy = QVServiceClient::ToJson(Value(player->QorvEventData));
  player->QorvEventData = QVServiceClient::ServiceResponse(0, copy).Get<Ref<QorvEventData>>();
}

QorvEventMarketComponentInstance& TestEvents::Market() const {
  return *player->QorvEventData->m_activeMarketContainer.m_componentInstances.at(0);
}

QorvEventThermometerComponentInstance& TestEvents::Thermometer() const {
  return *player->QorvEventData->m_activeThermometerContainer.m_componentInstances.at(0);
}

QorvEventLeaderboardComponentInstance& TestEvents::Leaderboard() const {
  return *player->QorvEventData->m_activeLeaderboardContainer.m_componentInstances.at(0);
}

void TestEvents::EventCurrencyGained(int32_t a_marketID, int32_t a_amount, int32_t a_eventID, int32_t a_balance) {
  analytics.push_back(fmt::format("market {} of {}: {} gives {}", a_marketID, a_eventID, a_amount, a_balance));
}

void TestEvents::MarketItemPurchased(int32_t a_itemID, int32_t a_balanceBefore) {
  analytics.push_back(fmt::format("item {} with {}", a_itemID, a_balanceBefore));
}

void TestEvents::ThermometerCollectReward(int32_t a_barID, int32_t a_index, int32_t a_progress, int32_t a_eventID) {
  analytics.push_back(fmt::format("bar {} of {}: {} at {}", a_barID, a_eventID, a_index, a_progress));
}

void TestEvents::AddBar(int32_t a_id) {
  const auto activity = New<RewardProgressBarTemplate::Activity>();
  activity->m_debugName = "Energy";
  activity->m_goal = 1;
  activity->m_progressAmt = 5;
  activity->m_results = New<ServerShared::ResultList>();
  activity->m_results->AddResult(New<ResIncrementProgressByEnergySpent>());
  if (a_id == c_thermometer) activity->m_results->AddResult(New<Listener>(heardByEvents));
  const auto bar = New<RewardProgressBarTemplate>();
  bar->m_templateID = a_id;
  bar->m_activities = {activity};
  bar->m_breakpoints = {New<RewardProgressBarTemplate::RewardBreakpoint>()};
  bar->m_breakpoints[0]->m_value = 1000;
  bars->Manifest->Templates.push_back(bar);
}

}  // namespace qorv
