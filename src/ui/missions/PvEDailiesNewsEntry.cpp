#include "ui/missions/PvEDailiesNewsEntry.h"

#include <algorithm>

#include "engine/scene/SceneObject.h"
#include "engine/screen/Label.h"
#include "foundation/types/Describe.h"
#include "localisation/LocSettings.h"
#include "localisation/LocalizationText.h"
#include "simulation/economy/missions/ChallengeData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/world/LimitedTimePOIData.h"
#include "simulation/world/MapPOITemplate.h"
#include "ui/base/Screens.h"
#include "ui/base/UIUtils.h"
#include "ui/hud/TownHUDUI.h"
#include "ui/missions/DailyTownDetails.h"
#include "ui/missions/NewspaperUI.h"

namespace qorv {

QORV_DESCRIBE(PvEDailiesNewsEntry) {
  QORV_FIELDS(m_activeDailies, m_allClearTransform, m_timeTransform, m_timeLeftTxt, m_meteorTownsEntry,
              m_noMeteorsEntry);
}

static constexpr int32_t c_dailyController = 1;

PvEDailiesNewsEntry::PvEDailiesNewsEntry() = default;
PvEDailiesNewsEntry::~PvEDailiesNewsEntry() = default;

static bool HasMeteors() {
  const PlayerData* player = PlayerData::Current();
  return player && player->Challenges->CrystalAccessGranted();
}

void PvEDailiesNewsEntry::OnEnabled() {
  m_updateCR.Stop();
  if (HasMeteors()) m_updateCR = Start(UpdateCR());
}

bool PvEDailiesNewsEntry::Init() {
  UIUtils::SetActive(m_meteorTownsEntry, HasMeteors());
  UIUtils::SetActive(m_noMeteorsEntry, !HasMeteors());
  OnEnabled();
  return true;
}

void PvEDailiesNewsEntry::ShowPoints() {
  const std::vector<Ref<MapPOITemplate>> points = NewspaperUI::GetActivePeriodicPOIs();
  const size_t shown = std::min(points.size(), m_activeDailies.size());
  for (size_t i = 0; i < m_activeDailies.size(); ++i) {
    UIUtils::SetActive(m_activeDailies[i], i < shown);
    if (i < shown && m_activeDailies[i]) m_activeDailies[i]->Init(*points[i]);
  }
  UIUtils::SetActive(m_allClearTransform, shown == 0);
  UIUtils::SetActive(m_timeTransform, shown + 1 < m_activeDailies.size());
}

// Returns the time until all points are replaced, or else until the next group of points is.
static TimeSpan TimeLeft(const PeriodicPOIControllerTimerData& a_timers) {
  if (a_timers.m_replenishTimeRemaining > TimeSpan()) return a_timers.m_replenishTimeRemaining;
  TimeSpan next;
  for (const auto& [group, time] : a_timers.m_refreshTimeRemaining) {
    if (next == TimeSpan() || time < next) next = time;
  }
  return next;
}

Routine PvEDailiesNewsEntry::UpdateCR() {
  while (true) {
    ShowPoints();  // the server may report new ones while the newspaper is open
    const PlayerData* player = PlayerData::Current();
    const auto timers =
        player ? player->Challenges->m_limitedTimePOIData->GetTimerDataForController(c_dailyController) : nullptr;
    if (timers) LocSettings::Current().FormatWithTime(m_timeLeftTxt, std::max(TimeLeft(*timers), TimeSpan()));
    co_await RealSeconds(1);
  }
}

void PvEDailiesNewsEntry::OnClicked() {
  if (TownHUDUI* town = Screens::TownHUD()) town->ShowWorldMap();
  if (ClosePanel) ClosePanel("PVE");
}

}  // namespace qorv
