#include "ui/town/MoveModeUpdatesView.h"

#include "client/input/InputManager.h"
#include "engine/screen/Effects.h"
#include "foundation/types/Describe.h"
#include "simulation/economy/progression/Experience.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/town/TownData.h"
#include "ui/base/Screens.h"
#include "ui/hud/MoveToTargetController.h"
#include "ui/hud/TownHUDUI.h"
#include "ui/town/LevelGains.h"

namespace qorv {

QORV_DESCRIBE(MoveModeUpdatesView) {}

static void SetOpacity(const SceneObject& a_view, float a_opacity) {
  if (auto* tiles = a_view.Get<FadeGroup>()) tiles->SetOpacity(a_opacity);
}

void MoveModeUpdatesView::OnEnabled() {
  SetOpacity(Owner(), 1);
  const InputManager* input = InputManager::Instance();
  m_heldAtStart = input ? input->SelectedObject() : nullptr;  // the editor picks up a selected building when it opens
  NumTowerPointsGained = NumBuildingPointsGained = NumSlotsGained = 0;
  const PlayerData* player = PlayerData::Current();
  const int32_t level = player ? player->Town->XP->Level() : 0;
  const int32_t seen = player ? player->Info->LastMoveModeLevelSeen() : 0;
  if (level <= seen) {
    Owner().SetActive(false);
    return;
  }
  const LevelGains gains = LevelGains::Between(seen, level);
  if (ShowTile(m_towersRewardGO, m_towersRewardText, gains.towerSlots)) NumSlotsGained = 1;
  ShowTile(m_wallsRewardGO, m_wallsRewardText, gains.wallPieces);
  ShowTile(m_obstaclesRewardGO, m_obstaclesRewardText, gains.buildings);
  ShowTile(m_obstacleHealthRewardGO, m_obstacleHealthRewardText, gains.buildingHealth);
  ShowTile(m_towerZonesRewardGO, m_towerZonesRewardText, gains.towerZones);
  if (ShowTile(m_towerPointsRewardGO, m_towerPointsRewardText, gains.towerPoints))
    NumTowerPointsGained = gains.towerPoints;
  if (ShowTile(m_contructionPointsRewardGO, m_contructionPointsRewardText, gains.constructionPoints))
    NumBuildingPointsGained = gains.constructionPoints;

  player->Info->SetLastMoveModeLevelSeen(level);
  if (TownHUDUI* town = Screens::TownHUD()) town->ShowMoveModeNotification();
}

// When a building is picked up, the tiles only become transparent: their animations must continue, because they also
// update the editor's cards and bars.
void MoveModeUpdatesView::OnFrame() {
  const InputManager* input = InputManager::Instance();
  if (!input || !input->IsMovingBuilding()) {
    m_heldAtStart = nullptr;
  } else if (!m_heldAtStart || input->SelectedObject() != m_heldAtStart) {
    SetOpacity(Owner(), 0);
  }
}

void MoveModeUpdatesView::SetUnlockedSlotTransform(SceneObject* a_trans) {
  auto* flight = m_towersRewardGO ? m_towersRewardGO->Get<MoveToTargetController>() : nullptr;
  if (flight) flight->SetTarget(a_trans);
}

void MoveModeUpdatesView::OnAllRevealed() {
  Start(HideCR());
}

// Starts half a second after the last tile has appeared. The tiles fade out after 2.9 seconds.
Routine MoveModeUpdatesView::HideCR() {
  co_await Seconds(2.9f);
  Owner().SetActive(false);
}

}  // namespace qorv
