#include "tutorial/conditions/ClientRequirements.h"

#include <algorithm>

#include "client/camera/QorvSimCamera.h"
#include "client/combat/CitizenRenderBehavior.h"
#include "client/town/TownClientManager.h"
#include "client/world/RegionInstance.h"
#include "client/world/WorldMapClientManager.h"
#include "engine/screen/Button.h"
#include "engine/screen/Input.h"
#include "foundation/types/Describe.h"
#include "simulation/economy/progression/Experience.h"
#include "simulation/game/Current.h"
#include "simulation/game/SystemStatus.h"
#include "simulation/player/DefenseTowerUnitData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownDataManager.h"
#include "simulation/town/TownDataTemplate.h"
#include "simulation/town/TownInstance.h"
#include "simulation/units/CitizenInstance.h"
#include "simulation/world/RegionData.h"
#include "ui/analytics/RateTheGame.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/Screens.h"
#include "ui/flow/BuildingPanels.h"
#include "ui/hud/TownHUDUI.h"
#include "ui/hud/TownNameAndLevel.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"
#include "ui/missions/DailyArtifactsPanel.h"
#include "ui/missions/QuestPrompt.h"
#include "ui/ranks/RankRewardsDetailsUI.h"
#include "ui/town/TownEditEntry.h"
#include "ui/town/TownEditHUDUI.h"

namespace qorv {

using Participant = ServerShared::EventParticipant;

QORV_DESCRIBE(CameraNotZoomingReq) {}
QORV_DESCRIBE(CanAccessQuestsReq) {}
QORV_DESCRIBE(CanDeployTowerInSlot) {
  QORV_FIELDS(m_slotID);
}
QORV_DESCRIBE(CanLevelTowerReq) {
  QORV_FIELDS(m_towerID);
}
QORV_DESCRIBE(CloseFriendsEnabledReq) {}
QORV_DESCRIBE(LevelUpSeqActiveReq) {}
QORV_DESCRIBE(LevelUpSummaryOpenReq) {}
QORV_DESCRIBE(NoTouchReq) {}
QORV_DESCRIBE(QuestPromptActiveReq) {}
QORV_DESCRIBE(RankInfoViewOpenReq) {}
QORV_DESCRIBE(RateTheGameActiveReq) {}
QORV_DESCRIBE(RegionHasAccessiblePeriodicPOIReq) {
  QORV_FIELDS(m_isNotComplete, m_periodicPOIControllerID);
}
QORV_DESCRIBE(SlotIndicatorActiveReq) {}

bool CameraNotZoomingReq::TestRequirement(Participant&) {
  const QorvSimCamera* camera = QorvSimCamera::Instance();
  return camera && camera->Mode() != CamMode::NormalGuided;
}

bool NoTouchReq::TestRequirement(Participant&) {
  return !Input::Held();
}

// --- Available actions ---

bool CanAccessQuestsReq::TestRequirement(Participant&) {
  const PlayerData* player = PlayerData::Current();
  if (!player) return false;
  const TownDataTemplate* town = TownDataManager::Get().FindTownData(player->Town->XP->Level());
  return town && town->m_maxQuestsDisplayed > 0;
}

bool CanDeployTowerInSlot::TestRequirement(Participant&) {
  if (m_slotID < 0 || !Screens::Buildings()) return false;
  const TownEditHUDUI* editor = Screens::Buildings()->TownEditHUD();
  if (!editor || editor->CurrentTab() != TownEditHUDUI::ActiveTab::TOWERS) return false;
  const TownEditEntry* card = editor->GetTowerInSlot(m_slotID);
  return card && card->CanBuild();
}

bool CanLevelTowerReq::TestRequirement(Participant&) {
  const GameInstance* game = Current::Game();
  const TownInstance* town = game ? game->CurrentTown.Get() : nullptr;
  return town && std::ranges::any_of(town->Data->AllDefenseTowers, [&](const Ref<DefenseTowerUnitData>& a_tower) {
           return a_tower->TowerDataTemplateID == m_towerID &&
                  a_tower->UpgradeTokens >= a_tower->GetRewardTokensToLevelUp(*town);
         });
}

bool CloseFriendsEnabledReq::TestRequirement(Participant&) {
  const PlayerData* player = PlayerData::Current();
  return player && player->SystemStatus && player->SystemStatus->m_closeFriendsEnabled;
}

bool RegionHasAccessiblePeriodicPOIReq::TestRequirement(Participant&) {
  const WorldMapClientManager* map = WorldMapClientManager::Instance();
  const RegionInstance* region = map ? map->CurrentRegion() : nullptr;
  return region && region->Data() &&
         region->Data()->HasAccessiblePeriodicPOI(m_periodicPOIControllerID, m_isNotComplete);
}

// --- Open screens ---

static const TownNameAndLevel* Nameplate() {
  return WorldRegionTownNameHUDUI::HasInstance() ? WorldRegionTownNameHUDUI::Instance()->TownNameplate().Get()
                                                 : nullptr;
}
bool LevelUpSeqActiveReq::TestRequirement(Participant&) {
  return Nameplate() && Nameplate()->TownLevelUpShowing();
}
bool LevelUpSummaryOpenReq::TestRequirement(Participant&) {
  return Nameplate() && Nameplate()->LevelupSummary();
}

bool QuestPromptActiveReq::TestRequirement(Participant&) {
  const TownClientManager* towns = TownClientManager::Instance();
  const WorldMapClientManager* map = WorldMapClientManager::Instance();
  if (!towns || !map || towns->TownMode() != TownMode::Home || map->WorldMapState() != WORLDMAP_STATE::CLOSED) {
    return false;
  }
  const GameInstance* game = Current::Game();
  if (!game || !game->PlayerTown) return false;
  return std::ranges::any_of(game->PlayerTown->ActiveCitizens(), [](const Ref<CitizenInstance>& a_citizen) {
    const auto* view = dynamic_cast<CitizenRenderBehavior*>(UnitRenderBehavior::Of(a_citizen.Get()));
    return view && view->QuestPrompt();
  });
}

template <class Screen>
static bool HasOnCanvas() {
  const MainUICanvas* canvas = MainUICanvas::Instance();
  return canvas && canvas->Owner().GetInChildren<Screen>();
}
bool RankInfoViewOpenReq::TestRequirement(Participant&) {
  return HasOnCanvas<RankRewardsDetailsUI>();
}
bool RateTheGameActiveReq::TestRequirement(Participant&) {
  return HasOnCanvas<RateTheGame>();
}

bool SlotIndicatorActiveReq::TestRequirement(Participant&) {
  const Ref<Button> button = TownHUDUI::HasInstance() ? TownHUDUI::Instance()->MeteorButton() : nullptr;
  return button && button->Owner().GetInChildren<DailyArtifactsPanel>();
}

}  // namespace qorv
