#include "ui/safes/MeteorResetPopup.h"

#include <algorithm>
#include <array>

#include "client/camera/QorvSimCamera.h"
#include "client/ports/TownScreensPort.h"
#include "client/start/QorvSimClient.h"
#include "client/world/Meteors.h"
#include "client/world/WorldMapClientManager.h"
#include "engine/routines/Routine.h"
#include "engine/screen/Label.h"
#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "localisation/LocSettings.h"
#include "localisation/LocalizationText.h"
#include "net/TimeUtility.h"
#include "platform/tasks/Runnable.h"
#include "simulation/economy/crystals/CrystalAttributeManager.h"
#include "simulation/economy/missions/ChallengeData.h"
#include "simulation/economy/rules/CalendarRequirements.h"
#include "simulation/economy/rules/RequirementList.h"
#include "simulation/game/Current.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/world/LimitedTimePOIData.h"
#include "simulation/world/PeriodicPOIControllerTemplate.h"
#include "simulation/world/PlayerMapData.h"
#include "simulation/world/WorldMapManager.h"
#include "store/shop/purchases/RMTPurchasePrompt.h"
#include "ui/base/Screens.h"
#include "ui/base/UIUtils.h"
#include "ui/base/loading/LoadingScreen.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"

namespace qorv {

QORV_DESCRIBE(MeteorDayPanel) {
  QORV_FIELDS(m_onPanel, m_offPanel, m_artifactsOn, m_artifactsOff);
}

QORV_DESCRIBE(ResetMeteorButton) {
  QORV_FIELDS(m_resetCostText);
  QORV_METHODS(ResetMeteorsButtonClicked);
}

QORV_DESCRIBE(MeteorResetPopup) {
  QORV_FIELDS(m_timeTilAutoRefreshText, m_resetButton, m_noneLeftText, m_othersFirstText, m_dayPanels);
  QORV_METHODS(CloseButtonClicked, OnInfoButtonClicked);
}

LogSubSystem& MeteorResetPopup::SubSys = LogSubSystem::Create("MeteorResetPopup", LogLevel::All);

constexpr int32_t c_meteors = 1;  // id of the controller that places meteors on the map
constexpr size_t c_daysOfWeek = 7;

// --- MeteorDayPanel ---

void MeteorDayPanel::Init(bool a_on, const std::set<int32_t>& a_availableCrystals) {
  UIUtils::SetActive(m_onPanel, a_on);
  UIUtils::SetActive(m_offPanel, !a_on);
  const std::vector<Ref<SceneObject>>& artifacts = a_on ? m_artifactsOn : m_artifactsOff;
  int32_t kind = 0;
  for (const Ref<SceneObject>& artifact : artifacts) {
    UIUtils::SetActive(artifact, a_availableCrystals.contains(++kind));
  }
}

// --- ResetMeteorButton ---

ResetMeteorButton::ResetMeteorButton() = default;
ResetMeteorButton::~ResetMeteorButton() = default;

static int32_t CostOf(const PeriodicPOIControllerTemplate& a_template) {
  const PlayerInstance* player = Current::Player();
  return player ? a_template.GetResetCostAmount(player) : 0;
}

void ResetMeteorButton::Init(Ref<PeriodicPOIControllerTemplate> a_template) {
  m_template = std::move(a_template);
  if (m_resetCostText && m_template) m_resetCostText->SetText(std::to_string(CostOf(*m_template)));
}

static void BeginMeteorReroll(const PeriodicPOIControllerTemplate& a_template) {
  QorvSimClient::Get().ForceResetPeriodicPOIController(a_template.m_templateID);
}
// Waits for the map, so that the player sees the meteors change. Not a routine of the button, which is destroyed with
// its popup before that.
static Routine RerollOnMapCR(Ref<PeriodicPOIControllerTemplate> a_template) {
  co_await While([] { return !LoadingScreen::IsHidden(); });
  BeginMeteorReroll(*a_template);
}

void ResetMeteorButton::ResetMeteorsButtonClicked() {
  if (!m_template) return;
  const auto reroll = [self = Ref(this), meteors = m_template](Enums::RTYPE, int32_t) {
    if (self) self->del_buttonClicked.Raise();
    const WorldMapClientManager* map = WorldMapClientManager::Instance();
    if (map && map->MapIsOpen() && map->WorldMapState() != WORLDMAP_STATE::OPEN_REGION) {
      // Meteors that are due cost nothing. The server charges for the reroll only if one is still missing after this.
      QorvSimClient::Get().UpdatePeriodicPOIState(nullptr);
      BeginMeteorReroll(*meteors);
      return;
    }
    Screens::DeselectObject();
    if (QorvSimCamera* camera = QorvSimCamera::Instance()) camera->ZoomOutFromCurrentLocation();
    // EnterMap shows the loading screen before it returns; RerollOnMapCR waits until it is hidden again.
    if (WorldRegionTownNameHUDUI* bar = Screens::TopBar()) bar->EnterMap();
    Runnable::Run(RerollOnMapCR(meteors), "BeginMeteorRerollCR");
  };
  RMTPurchasePrompt::QueryPurchaseNormal(m_template->m_forcedResetResourceType, CostOf(*m_template), "ResetMeteors",
                                         reroll, nullptr);
}

// --- MeteorResetPopup ---

MeteorResetPopup::MeteorResetPopup() = default;
MeteorResetPopup::~MeteorResetPopup() = default;

// Returns the time until new meteors appear: the replenish time if one is pending, otherwise the earliest refresh of a
// group.
static TimeSpan TimeToRefresh(const PeriodicPOIControllerTimerData& a_timer) {
  if (a_timer.m_replenishTimeRemaining != TimeSpan()) return a_timer.m_replenishTimeRemaining;
  TimeSpan shortest;
  for (const auto& [group, time] : a_timer.m_refreshTimeRemaining) {
    if (shortest == TimeSpan() || time < shortest) shortest = time;
  }
  return shortest;
}

// Shows the time until new meteors appear, and the button. While a reset would bring no new meteor, shows a text
// instead of the button, so that nobody buys gems for it. Also tells the player to fetch the meteors on the map first,
// because a reset replaces them.
void MeteorResetPopup::ShowMeteors() {
  PeriodicPOIControllerTemplate* meteors = WorldMapManager::Get().GetPeriodicPOIController(c_meteors);
  const PlayerData* player = PlayerData::Current();
  const LimitedTimePOIData* points = player ? player->Challenges->m_limitedTimePOIData.Get() : nullptr;
  const bool canReset = meteors && points && points->CanActivateNewPOI(*meteors, *player->MapData);
  const auto* fallen = points ? points->GetActivePOIsForController(c_meteors) : nullptr;
  UIUtils::SetActive(m_resetButton, canReset);
  UIUtils::SetActive(m_noneLeftText, !canReset);
  UIUtils::SetActive(m_othersFirstText, canReset && fallen && !fallen->empty());
  if (m_resetButton) m_resetButton->Init(meteors);

  const Ref<PeriodicPOIControllerTimerData> timer = points ? points->GetTimerDataForController(c_meteors) : nullptr;
  if (!m_timeTilAutoRefreshText) return;
  const TimeSpan time = timer ? TimeToRefresh(*timer) : TimeSpan();  // negative if the refresh is overdue
  m_timeTilAutoRefreshText->SetText(LocSettings::Current().GetTimeString(std::max(time, TimeSpan())));
}

// Waits for the response with the meteors that were due when the popup was opened.
Routine MeteorResetPopup::UpdateCR() {
  co_await While(&Meteors::AreDue);
  ShowMeteors();
}

void MeteorResetPopup::Init() {
  ShowMeteors();
  if (m_resetButton) m_resetButton->del_buttonClicked.Add(this, &MeteorResetPopup::CloseButtonClicked);
  UpdateDays();
  TownScreensPort::Get().EndMeteorReveal();
  if (Meteors::AreDue()) Start(UpdateCR());
}

void MeteorResetPopup::UpdateDays() {
  if (m_dayPanels.size() < c_daysOfWeek) return;
  std::array<std::set<int32_t>, c_daysOfWeek> kinds;  // kinds of crystals by day of the week
  for (const char* name : {DailyArtifactTableNameA, DailyArtifactTableNameB}) {
    const CrystalAttributeTableTemplateInt* table = CrystalAttributeManager::Get().GetSlotEntryFromTable(name);
    if (!table || !table->Options() || !table->Options()->m_options) continue;
    for (const Ref<RandomPairCrystalAttributeOptionInt>& pair : table->Options()->m_options->Options) {
      if (!pair || !pair->Option || !pair->Option->m_requirements) continue;
      for (const Value& requirement : pair->Option->m_requirements->GetRequirements()) {
        const Ref<ReqDayOfWeek> day = requirement.GetObject<ReqDayOfWeek>();
        if (day && day->m_dayOfWeek >= 0 && day->m_dayOfWeek < int32_t{c_daysOfWeek}) {
          kinds[static_cast<size_t>(day->m_dayOfWeek)].insert(pair->Option->m_value);
        }
      }
    }
  }
  const auto today = static_cast<size_t>(TimeUtility::ServerAdjusted().DayOfWeek());
  for (size_t day = 0; day < c_daysOfWeek; ++day) {
    if (m_dayPanels[day]) m_dayPanels[day]->Init(day == today, kinds[day]);
  }
}

void MeteorResetPopup::CloseButtonClicked() {
  BaseClose(true);
}

void MeteorResetPopup::FinishClose() {
  if (m_resetButton) m_resetButton->del_buttonClicked.Remove(this, &MeteorResetPopup::CloseButtonClicked);
  QorvBaseUI::FinishClose();
}

void MeteorResetPopup::OnInfoButtonClicked() {
  if (WorldRegionTownNameHUDUI* bar = Screens::TopBar()) bar->OpenMeteorRewards();
}

}  // namespace qorv
