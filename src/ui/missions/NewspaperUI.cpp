#include "ui/missions/NewspaperUI.h"

#include <algorithm>

#include "analytics/events/QorvAnalytics.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/Label.h"
#include "foundation/math/Chance.h"
#include "foundation/types/Describe.h"
#include "foundation/types/Value.h"
#include "localisation/LocalizationText.h"
#include "net/TimeUtility.h"
#include "services/guild/QorvGuildManager.h"
#include "simulation/combat/reports/BattleRecordPvP.h"
#include "simulation/economy/missions/ChallengeData.h"
#include "simulation/game/Current.h"
#include "simulation/game/GameInstance.h"
#include "simulation/guild/GuildSafe.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/town/TownInstance.h"
#include "simulation/world/LimitedTimePOIData.h"
#include "simulation/world/MapPOIData.h"
#include "simulation/world/MapPOITemplate.h"
#include "simulation/world/PvPData.h"
#include "simulation/world/WorldMapInstance.h"
#include "simulation/world/WorldMapManager.h"
#include "simulation/world/events/QorvEventData.h"
#include "store/catalog/Catalog.h"
#include "store/catalog/Item.h"
#include "store/offers/DMOfferManager.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/UIUtils.h"
#include "ui/events/LiveEvents.h"
#include "ui/missions/NewspaperEntry.h"

namespace qorv {

QORV_DESCRIBE(NewspaperUI) {
  QORV_FIELDS(m_rotatingEntries, m_defaultRotatingEntry, m_alwaysOnEntries, m_tipText, m_rotateDelaySeconds,
              m_tipRotateDelaySeconds, m_tipsLT);
  QORV_METHODS(ClosePanel);
}

NewspaperUI::NewspaperUI() = default;
NewspaperUI::~NewspaperUI() = default;

// --- Entries ---

void NewspaperUI::OnCreated() {
  QorvGuildManager::OnGuildSafeUpdated.AddWhileRunning(this, &NewspaperUI::OnGuildSafeUpdated);
  QorvGuildManager::LeaveGuildEvent.AddWhileRunning(this, &NewspaperUI::OnGuildLost);
  QorvGuildManager::RemovedFromGuildEvent.AddWhileRunning(this, &NewspaperUI::OnGuildLost);
}
void NewspaperUI::OnEnabled() {
  QorvBaseUI::OnEnabled();
  Init();
}

void NewspaperUI::Init() {
  SetupRotatingEntries();
  for (const Ref<NewspaperEntry>& entry : m_alwaysOnEntries) {
    if (!entry) continue;
    SetCallbacks(*entry);
    entry->Init();
  }
  if (m_tipsLT.empty()) return;
  m_currentTipIDX = Chance::Integer(0, static_cast<int32_t>(m_tipsLT.size()));
  Start(RotateTipsCR());
}

// Called every minute, even if the safe is the same. Keeps the displayed entry, unless others have news now.
void NewspaperUI::OnGuildSafeUpdated() {
  std::vector<Ref<NewspaperEntry>> active;
  std::ranges::copy_if(m_rotatingEntries, std::back_inserter(active),
                       [](const Ref<NewspaperEntry>& a_entry) { return a_entry && a_entry->Init(); });
  if (active != m_activeRotatingEntries) SetupRotatingEntries();
}

// PlayerInGuild() still returns true during RemovedFromGuildEvent, so FollowGuildCR waits one frame.
void NewspaperUI::OnGuildLost() {
  Start(FollowGuildCR());
}
Routine NewspaperUI::FollowGuildCR() {
  co_await NextFrame();
  SetupRotatingEntries();
}

void NewspaperUI::SetCallbacks(NewspaperEntry& a_entry) {
  a_entry.ClosePanel = [this](const std::string& a_source) { ClosePanel(a_source); };
  a_entry.RefreshPanel = [this](NewspaperEntry* a_refreshed) { RefreshPanel(a_refreshed); };
}

void NewspaperUI::SetupRotatingEntries() {
  m_rotateCR.Stop();
  m_activeRotatingEntries.clear();
  for (const Ref<NewspaperEntry>& entry : m_rotatingEntries) {
    if (!entry) continue;
    if (entry->Init()) {
      m_activeRotatingEntries.push_back(entry);
      SetCallbacks(*entry);
    }
    entry->Owner().SetActive(false);
  }
  const bool hasNews = !m_activeRotatingEntries.empty();
  UIUtils::SetActive(m_defaultRotatingEntry, !hasNews);
  if (!hasNews) {
    if (m_defaultRotatingEntry) SetCallbacks(*m_defaultRotatingEntry);
    return;
  }
  m_rotateIDX = 0;
  m_activeRotatingEntries.front()->Owner().SetActive(true);
  if (m_activeRotatingEntries.size() > 1) m_rotateCR = Start(RotateEntriesCR());
}

Routine NewspaperUI::RotateEntriesCR() {
  while (true) {
    co_await RealSeconds(m_rotateDelaySeconds);
    UIUtils::SetActive(m_activeRotatingEntries[static_cast<size_t>(m_rotateIDX)], false);
    m_rotateIDX = (m_rotateIDX + 1) % static_cast<int32_t>(m_activeRotatingEntries.size());
    UIUtils::SetActive(m_activeRotatingEntries[static_cast<size_t>(m_rotateIDX)], true);
  }
}
Routine NewspaperUI::RotateTipsCR() {
  while (true) {
    UIUtils::SetText(m_tipText, m_tipsLT[static_cast<size_t>(m_currentTipIDX)]);
    m_currentTipIDX = (m_currentTipIDX + 1) % static_cast<int32_t>(m_tipsLT.size());
    co_await RealSeconds(m_tipRotateDelaySeconds);
  }
}

void NewspaperUI::RefreshPanel(NewspaperEntry* a_entry) {
  if (!a_entry || a_entry->Init()) return;
  if (std::ranges::count(m_activeRotatingEntries, Ref(a_entry)) == 0) return;
  a_entry->ClosePanel = nullptr;
  a_entry->RefreshPanel = nullptr;
  SetupRotatingEntries();
}

void NewspaperUI::ClosePanel(const std::string& a_closedSource) {
  if (IsClosing()) return;
  QorvAnalytics::NewspaperUIClosed(!m_openedFromButton, a_closedSource);
  StopAll();
  QorvBaseUI::CloseUI(false);
}
void NewspaperUI::CloseUI(bool /*a_force*/) {
  ClosePanel("Close");
}

void NewspaperUI::CloseOpen() {
  if (!MainUICanvas::HasInstance()) return;
  for (NewspaperUI* open : MainUICanvas::Instance()->Owner().GetAllInChildren<NewspaperUI>(true)) {
    Destroy(&open->Owner());
  }
}

void NewspaperUI::ShowChange(const Ref<Label>& a_label, const Value& a_change) {
  UIUtils::SetMadlibArgs(a_label, "NUM", a_change, true);
  if (a_label) a_label->SetColor(Color(a_change.To<float>() < 0 ? ScoreDecreaseColor : ScoreIncreaseColor));
}

// --- News ---

BattleRecordPvP* NewspaperUI::GetLatestDefenseReport() {
  const GameInstance* game = Current::Game();
  if (!game || !game->PlayerTown) return nullptr;
  const auto timeOf = [](const Ref<BattleRecordPvP>& a_record) {
    return a_record->m_attackTime ? a_record->m_attackTime->AsDateTime() : DateTime();
  };
  // The first one if several have the same time.
  const auto latest = std::ranges::max_element(game->PlayerTown->PendingResults, {}, timeOf);
  return latest == game->PlayerTown->PendingResults.end() ? nullptr : latest->Get();
}

// Excludes expired events, even on the day on which they expired.
template <class Test>
static NewspaperUI::Events FindEvents(const Test& a_test) {
  NewspaperUI::Events found;
  const PlayerData* player = PlayerData::Current();
  if (!player || !player->QorvEventData || !LiveEvents::AreEnabled()) return found;
  std::ranges::copy_if(player->QorvEventData->m_events, std::back_inserter(found),
                       [&, now = TimeUtility::Server()](const Ref<QorvEventInstance>& a_event) {
                         return a_event && !a_event->IsExpired(now) && a_test(*a_event);
                       });
  return found;
}
static bool IsToday(const std::optional<QorvTime>& a_time) {
  if (!a_time) return false;
  const DateTime day = a_time->AsDateTime().Date();
  const DateTime today = TimeUtility::Server().Date();
  return day - today <= TimeSpan::FromDays(1) && day.DayOfYear() == today.DayOfYear();
}

NewspaperUI::Events NewspaperUI::GetCompletedEvents() {
  return FindEvents([](const QorvEventInstance& a_event) { return a_event.IsEventInGracePeriod(); });
}
NewspaperUI::Events NewspaperUI::GetEventsStartingToday() {
  return FindEvents([](const QorvEventInstance& a_event) { return IsToday(a_event.GMTActiveStartTime); });
}
NewspaperUI::Events NewspaperUI::GetEventsEndingToday() {
  return FindEvents([](const QorvEventInstance& a_event) { return IsToday(a_event.GMTActiveEndTime); });
}
NewspaperUI::Events NewspaperUI::GetActiveEvents() {
  const DateTime now = TimeUtility::Server();
  return FindEvents(
      [&](const QorvEventInstance& a_event) { return a_event.GetEventState(now) == QorvEventState::Active; });
}
NewspaperUI::Events NewspaperUI::GetPreviewEvents() {
  const DateTime now = TimeUtility::Server();
  return FindEvents(
      [&](const QorvEventInstance& a_event) { return a_event.GetEventState(now) == QorvEventState::Inactive; });
}

std::vector<std::pair<Ref<QorvEventThermometerComponentInstance>, int32_t>> NewspaperUI::GetUncollectedRewards() {
  using enum RewardProgressBarInstance::BreakpointState;
  std::vector<std::pair<Ref<QorvEventThermometerComponentInstance>, int32_t>> rewards;
  const PlayerData* player = PlayerData::Current();
  if (!player || !player->QorvEventData) return rewards;
  for (const auto& bar : player->QorvEventData->m_activeThermometerContainer.m_componentInstances) {
    for (int32_t i = 0; bar && i < bar->BreakpointCount() && bar->GetBreakpointState(i) != NotComplete; ++i) {
      if (bar->GetBreakpointState(i) == Complete) rewards.emplace_back(bar, i);
    }
  }
  return rewards;
}

int32_t NewspaperUI::GetTotalELOChange() {
  return PvPData::Current() ? PvPData::Current()->TotalELOChange() : 0;
}
int32_t NewspaperUI::GetAttackELOChange() {
  return PvPData::Current() ? PvPData::Current()->AttackELOChange() : 0;
}
int32_t NewspaperUI::GetDefenseELOChange() {
  return PvPData::Current() ? PvPData::Current()->DefenseELOChange() : 0;
}
float NewspaperUI::GetTotalStarAvgChange() {
  return PvPData::Current() ? PvPData::Current()->NetTotalStarAvg() : 0;
}
float NewspaperUI::GetAttackStarAvgChange() {
  return PvPData::Current() ? PvPData::Current()->NetAttackStarAvg() : 0;
}
float NewspaperUI::GetDefenseStarAvgChange() {
  return PvPData::Current() ? PvPData::Current()->NetDefenseStarAvg() : 0;
}

bool NewspaperUI::PlayerInGuild() {
  const GuildManager* guilds = GuildManager::Instance();
  return guilds && guilds->LocalPlayerIsGuildMember();
}
GuildSafePackage* NewspaperUI::GetGuildSafe() {
  const QorvGuildManager* guilds = PlayerInGuild() ? QorvGuildManager::Instance() : nullptr;
  return guilds ? guilds->GuildSafeInfo() : nullptr;
}
bool NewspaperUI::HasDMOffers() {
  return DMOfferManager::HasInstance() && DMOfferManager::Instance()->HasOffers();
}
std::vector<Ref<Item>> NewspaperUI::GetActiveDMs() {
  return Catalog::Get().GetAllItems("Featured");
}

std::vector<Ref<MapPOITemplate>> NewspaperUI::GetActivePeriodicPOIs() {
  constexpr int32_t c_dailyController = 1;
  std::vector<Ref<MapPOITemplate>> points;
  const PlayerInstance* player = Current::Player();
  const PlayerData* data = PlayerData::Current();
  const auto* controller = WorldMapManager::Get().GetPeriodicPOIController(c_dailyController);
  const auto* active =
      data ? data->Challenges->m_limitedTimePOIData->GetActivePOIsForController(c_dailyController) : nullptr;
  if (!controller || !active || !player || !player->Map) return points;
  for (const auto& [id, state] : *active) {
    const MapPOIData* point = player->Map->GetPOI(id);
    if (point && point->Template() && state && state->IsActive(*controller) && point->MeetsUnlockRequirements()) {
      points.emplace_back(point->Template());
    }
  }
  return points;
}

}  // namespace qorv
