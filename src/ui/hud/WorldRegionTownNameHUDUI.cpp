#include "ui/hud/WorldRegionTownNameHUDUI.h"

#include <algorithm>

#include "engine/screen/Effects.h"
#include "simulation/economy/missions/MissionInstance.h"
#include "simulation/economy/missions/MissionTemplate.h"
#include "simulation/game/Current.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "ui/base/Screens.h"
#include "ui/base/UIUtils.h"
#include "ui/base/icons/ImageSwapper.h"
#include "ui/hud/ResourceHUD.h"

namespace qorv {

Event<bool> WorldRegionTownNameHUDUI::OnShowTownButtons;

Event<> WorldRegionTownNameHUDUI::del_SAFEChanged;

void WorldRegionTownNameHUDUI::SetHiddenForCombat(bool a_hidden) {
  m_hiddenForCombat = a_hidden;
  if (ResourceHUD* bars = Screens::Bars()) bars->ShowResourcePlusBtn(!a_hidden);
}

void WorldRegionTownNameHUDUI::SetForceEntireHUDHidden(bool a_hidden) {
  m_forceHudHidden = a_hidden;
  if (!m_canvasGroup) return;
  m_canvasGroup->SetInteractive(!a_hidden);
  m_canvasGroup->SetBlocksHits(!a_hidden);
  m_canvasGroup->SetOpacity(a_hidden ? 0 : 1);
}

void WorldRegionTownNameHUDUI::SetConnectivityStatus(Connectivity::ConnectionStrength a_status) {
  using Strength = Connectivity::ConnectionStrength;
  if (!m_ConnectivityStatusIcon) return;
  if (a_status == Strength::None) m_ConnectivityStatusIcon->SetCurrentIndex(1);
  if (a_status == Strength::Weak) m_ConnectivityStatusIcon->SetCurrentIndex(0);
  UIUtils::SetActive(m_ConnectivityStatusIcon, a_status != Strength::Strong);
}

bool WorldRegionTownNameHUDUI::NotificationSeen(int32_t a_id) const {
  const PlayerData* player = PlayerData::Current();
  return player && std::ranges::count(player->Info->ViewedAchievements, a_id) > 0;
}

void WorldRegionTownNameHUDUI::SetNotificationSeen(int32_t a_id) {
  if (const PlayerData* player = PlayerData::Current()) player->Info->AddViewedAchievement(a_id);
}

void WorldRegionTownNameHUDUI::OnMissionRewardCollected(MissionInstance* a_mission) {
  const PlayerData* player = PlayerData::Current();
  if (player && a_mission) player->Info->RemoveViewedAchievement(a_mission->Template()->TemplateID());
}

CheckedPointer<WorldRegionTownNameHUDUI> Screens::TopBar() {
  return WorldRegionTownNameHUDUI::HasInstance() ? WorldRegionTownNameHUDUI::Instance() : nullptr;
}

}  // namespace qorv
