#include "ui/flow/FullScreenUI.h"

#include "client/camera/QorvSimCamera.h"
#include "client/input/InputManager.h"
#include "client/ports/TownScreensPort.h"
#include "client/town/TownClientManager.h"
#include "client/world/WorldMap.h"
#include "client/world/WorldMapClientManager.h"
#include "engine/routines/Routine.h"
#include "engine/scene/SceneObject.h"
#include "foundation/types/Describe.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/Screens.h"
#include "ui/base/UIUtils.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"

namespace qorv {

QORV_DESCRIBE(FullScreenUI) {
  QORV_FIELDS(m_hideDelay_Secs, m_manageInTownButtons);
}

// --- Opening and closing a view ---

void FullScreenUI::OnEnabled() {
  if (sm_fullScreensOpen++ == 0) sm_inTownButtonsHaveBeenHidden = false;
  m_shuttingDown = false;
  if (m_hideDelay_Secs >= 0) Start(HideBackgroundCR());
}

void FullScreenUI::ShutDown() {
  if (std::exchange(m_shuttingDown, true)) return;
  if (--sm_fullScreensOpen < 1) RestoreBackground();
}
void FullScreenUI::RestoreBackground() const {
  SetBackgroundVisible(true, Screens::TownHUD() && sm_inTownButtonsHaveBeenHidden);
}

static bool IsBackgroundCovered(const MainUICanvas& a_canvas) {
  const WorldRegionTownNameHUDUI* bar = Screens::TopBar();
  return (bar && bar->IsCovered()) || (a_canvas.VignietteTrans() && !a_canvas.VignietteTrans()->Active());
}

Routine FullScreenUI::HideBackgroundCR() {
  co_await RealSeconds(m_hideDelay_Secs);
  if (!m_shuttingDown) {
    if (Screens::TownHUD() && (m_manageInTownButtons || TownScreensPort::Get().AreButtonsShown()))
      sm_inTownButtonsHaveBeenHidden = true;
    SetBackgroundVisible(false, m_manageInTownButtons);
  }
  co_await NextFrame();
  const MainUICanvas* canvas = MainUICanvas::Instance();
  if (canvas && m_shuttingDown && IsBackgroundCovered(*canvas)) RestoreBackground();
  m_hidingComplete = true;
}

// --- Visibility of the background ---

static void SetWorldVisible(WORLDMAP_STATE a_map, bool a_visible) {
  TownClientManager* town = TownClientManager::Instance();
  WorldMap* world = WorldMap::Instance();
  if (a_map == WORLDMAP_STATE::CLOSED) {
    if (town) town->SetTownVisible(a_visible);
  } else if (a_map == WORLDMAP_STATE::OPEN_WORLD && world) {
    world->AlwaysShowNameplates(!a_visible);
    if (town) town->SetWorldMapVisible(a_visible);
  } else if (town) {
    town->SetRegionMapVisible(a_visible);
  }
}

// Visited towns show these buttons as well, for returning home.
static bool HasTownButtons(const TownClientManager& a_town) {
  const TownMode mode = a_town.TownMode();
  return mode == TownMode::Home || mode == TownMode::Friend || mode == TownMode::GuildMate;
}

void FullScreenUI::SetBackgroundVisible(bool a_visible, bool a_manageInTownButtons) {
  // The skybox is only disabled here; cinematics and the end of a fight enable it again.
  if (QorvSimCamera* camera = QorvSimCamera::Instance(); camera && !a_visible) camera->EnableSkybox(false);

  const WorldMapClientManager* map = WorldMapClientManager::Instance();
  const WORLDMAP_STATE state = map ? map->WorldMapState() : WORLDMAP_STATE::CLOSED;
  SetWorldVisible(state, a_visible);
  if (WorldRegionTownNameHUDUI* bar = Screens::TopBar()) bar->SetIsCovered(!a_visible);

  const TownClientManager* town = TownClientManager::Instance();
  const InputManager* input = InputManager::Instance();
  const bool isInTown = a_manageInTownButtons && town && HasTownButtons(*town);
  const bool isOnMap = state != WORLDMAP_STATE::CLOSED && !(input && input->InMoveMode);
  if (isInTown || isOnMap) TownScreensPort::Get().ShowButtons(a_visible);
  if (const MainUICanvas* canvas = MainUICanvas::Instance()) UIUtils::SetActive(canvas->VignietteTrans(), a_visible);
}

Routine FullScreenUI::HideBackground(float a_delay) {
  co_await RealSeconds(a_delay);
  SetBackgroundVisible(false, true);
}

}  // namespace qorv
