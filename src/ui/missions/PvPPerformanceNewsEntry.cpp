#include "ui/missions/PvPPerformanceNewsEntry.h"

#include "engine/screen/Label.h"
#include "foundation/types/Describe.h"
#include "foundation/types/Value.h"
#include "simulation/player/PlayerData.h"
#include "simulation/world/PvPData.h"
#include "ui/base/Screens.h"
#include "ui/base/UIUtils.h"
#include "ui/defense/StarAverage.h"
#include "ui/hud/TownHUDUI.h"
#include "ui/missions/NewspaperUI.h"

namespace qorv {

QORV_DESCRIBE(PvPPerformanceNewsEntry) {
  QORV_FIELDS(m_starAvgTxt, m_starDeltaTxt, m_eloTxt, m_eloDeltaTxt);
}

PvPPerformanceNewsEntry::PvPPerformanceNewsEntry() = default;
PvPPerformanceNewsEntry::~PvPPerformanceNewsEntry() = default;

bool PvPPerformanceNewsEntry::Init() {
  const PlayerData* player = PlayerData::Current();
  if (!player) return true;
  PvPData& pvp = *player->PvP;
  ShowStarAverage(m_starAvgTxt, pvp.TotalStarAvg());
  NewspaperUI::ShowChange(m_starDeltaTxt, ShownStarAverage(pvp.NetTotalStarAvg()));  // rounded like the average
  UIUtils::SetMadlibArgs(m_eloTxt, "NUM", pvp.DisplayELO(), true);
  NewspaperUI::ShowChange(m_eloDeltaTxt, pvp.TotalELOChange());
  return true;
}

void PvPPerformanceNewsEntry::OnClicked() {
  if (TownHUDUI* town = Screens::TownHUD()) town->OpenDefenseRewards();
  if (ClosePanel) ClosePanel("DefenseRewards");
}

}  // namespace qorv
