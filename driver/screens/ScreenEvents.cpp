#include "driver/screens/ScreenEvents.h"

#include <array>

#include "foundation/json/Json.h"
#include "net/TimeUtility.h"
#include "services/friends/LocalPlayerHandle.h"
#include "services/friends/QorvUserManager.h"
#include "services/login/LocalClientUser.h"
#include "services/login/LoginClient.h"
#include "services/scores/Leaderboard.h"
#include "services/scores/ScoreData.h"
#include "simulation/game/SystemStatus.h"
#include "simulation/player/PlayerData.h"
#include "simulation/world/events/QorvEventData.h"
#include "simulation/world/events/QorvEventLifetimeController.h"
#include "simulation/world/events/QorvEventManager.h"
#include "simulation/world/events/RewardProgressBarTemplate.h"
#include "simulation/world/events/WorldEvent.h"
#include "simulation/world/events/WorldEventClient.h"

namespace qorv {

Ref<QorvEventInstance> ScreenEvents::Start(PlayerData& a_player, int32_t a_templateID, float a_hours) {
  const Ref<QorvEventTemplate> content = QorvEventManager::Get().GetEventTemplate(a_templateID);
  if (!content) return nullptr;
  const DateTime now = TimeUtility::Server();
  const DateTime end = now + TimeSpan::FromHours(a_hours);
  const auto event =
      New<QorvEventInstance>(*content, now - TimeSpan::FromDays(1), end, end + TimeSpan::FromDays(1), "");
  if (!a_player.SystemStatus) a_player.SystemStatus = New<SystemStatus>();
  a_player.SystemStatus->m_eventsEnabled = true;
  if (!a_player.QorvEventData) a_player.QorvEventData = New<QorvEventData>();
  a_player.QorvEventData->AddNewEvent(event, *New<QorvEventUpdateData>(Ref(&a_player), now));
  return event;
}

void ScreenEvents::StartAll(PlayerData& a_player, float a_hours) {
  for (const Ref<QorvEventTemplate>& content : QorvEventManager::Get().Manifest->m_eventTemplates) {
    const Ref<QorvEventInstance> event = Start(a_player, content->m_templateID, a_hours);
    if (event->IsLeaderboardEvent()) FillLeaderboard(*event, 13, 5);
  }
  FillBars(a_player, 0.5f);
  for (const Ref<QorvEventMarketComponentInstance>& market :
       a_player.QorvEventData->m_activeMarketContainer.m_componentInstances) {
    market->CurrencyBalance = 30;
    if (!market->m_purchaseRecords.empty()) market->m_purchaseRecords[0]->m_purchaseCount = 1000;
  }
}

static void Fill(Ref<RewardProgressBarInstance>& a_bar, float a_share) {
  const RewardProgressBarTemplate* content = a_bar ? a_bar->Template() : nullptr;
  if (!content) return;
  const auto progress = static_cast<int32_t>(static_cast<float>(content->GetMaximumProgress()) * a_share);
  RewardProgressBarInstance::States states(content->m_breakpoints.size());
  for (int32_t index = 0; index < content->GetRewardBreakpointIndexForProgress(progress); ++index) {
    states[index] = index == 0 ? RewardProgressBarInstance::BreakpointState::Collected
                               : RewardProgressBarInstance::BreakpointState::Complete;
  }
  a_bar = New<RewardProgressBarInstance>(content->m_templateID, progress, std::move(states));
}
void ScreenEvents::FillBars(PlayerData& a_player, float a_share) {
  QorvEventData& events = *a_player.QorvEventData;
  const auto fill = [&](const auto& a_container) {
    for (const auto& part : a_container.m_componentInstances) Fill(part->m_progressBarInstance, a_share);
  };
  fill(events.m_activeThermometerContainer);
  fill(events.m_activeMarketContainer);
  fill(events.m_activeLeaderboardContainer);
}

// --- Leaderboards ---

static std::string PlayerID() {
  LocalClientUser& user = LoginClient::Get().LocalUser();
  if (!user.playerHandle()) {
    user.ReplacePlayerHandle(LocalPlayerHandle::CreateFromJSON(
        Json::Object({{"playerId", "player"}, {"playerHandle", "Neu-Schöneberg"}, {"cid", "1"}})));
  }
  return QorvUserManager::LocalPlayerHandleID();
}

void ScreenEvents::FillLeaderboard(QorvEventInstance& a_event, int32_t a_names, int32_t a_place) {
  constexpr std::array c_names = {"Oakham", "Grandma Jo", "Uppingham", "Old Tom", "Melton Mowbray", "The Twins"};
  const std::string player = PlayerID();
  Json ranks = Json::Array();
  for (int32_t place = 1; place <= a_names; ++place) {
    const bool isPlayer = place == a_place;
    ranks.Add(Json::Object({{"playerId", isPlayer ? player : "other" + std::to_string(place)},
                            {"playerHandle", isPlayer ? "Neu-Schöneberg" : c_names[place % c_names.size()]},
                            {"score", 14 * (a_names - place)},
                            {"rank", place}}));
  }
  a_event.m_sourceWorldEvent = a_event.Template()->DebugName;
  const auto window = New<WorldEvent::EventWindow>();
  window->GMTEndTime = a_event.GMTActiveEndTime->AsDateTime();
  window->Leaderboard = LeaderboardPort::Get().CreateLeaderboard(a_event.m_sourceWorldEvent, ranks);
  ScoreData::LoadUsers(As<Leaderboard>(window->Leaderboard)->scores(), nullptr);
  const auto source = New<WorldEvent>();
  source->EventName = a_event.m_sourceWorldEvent;
  source->ActiveWindows = {window};
  WorldEventClient::Get().UpdateLeaderboards({source});
}

}  // namespace qorv
