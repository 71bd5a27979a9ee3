#include "ui/hud/HomeButtonAlert.h"

#include "foundation/types/Describe.h"
#include "simulation/economy/progression/Experience.h"
#include "simulation/player/PlayerData.h"
#include "simulation/town/TownData.h"
#include "ui/army/ArsenalUI.h"
#include "ui/base/UIUtils.h"

namespace qorv {

QORV_DESCRIBE(HomeButtonAlert) {
  QORV_FIELDS(m_alertAnchor);
}

void HomeButtonAlert::CheckAlertStatus(ArsenalUI* /*a_arsenalUI*/) {
  const PlayerData* player = PlayerData::Current();
  EnableAlert(player && player->Town->XP->CanLevel());
}
void HomeButtonAlert::EnableAlert(bool a_enable) {
  UIUtils::SetActive(m_alertAnchor, a_enable);
}

void HomeButtonAlert::OnCreated() {
  ArsenalUI::OnClosed.AddWhileRunning(this, &HomeButtonAlert::CheckAlertStatus);
}
void HomeButtonAlert::OnEnabled() {
  CheckAlertStatus(nullptr);
}

}  // namespace qorv
