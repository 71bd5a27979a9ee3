#include "client/world/RegionCompletedUI.h"

#include "client/camera/QorvSimCamera.h"
#include "client/input/InputManager.h"
#include "client/world/WorldMap.h"
#include "client/world/WorldMapClientManager.h"
#include "client/world/WorldMap_RegionObject.h"
#include "engine/animation/Animator.h"
#include "engine/content/ContentCheck.h"
#include "engine/routines/Routine.h"
#include "foundation/types/Describe.h"
#include "platform/tasks/Runnable.h"
#include "simulation/world/RegionData.h"
#include "ui/base/UIUtils.h"
#include "ui/base/loading/LoadingScreen.h"

namespace qorv {

QORV_DESCRIBE(RegionCompletedUI) {
  QORV_FIELDS(m_animator);
  QORV_METHODS(OnGoClicked, OnStayClicked);
  type.Method("Close", &Self::Close).With(New<AwaitedCall>());
}

RegionCompletedUI::RegionCompletedUI() = default;
RegionCompletedUI::~RegionCompletedUI() = default;

void RegionCompletedUI::Init(Ref<RegionData> a_data) {
  if (InputManager* input = InputManager::Instance()) input->GiveFocus(this);
  m_goCallback = [this, a_data] {
    if (QorvSimCamera* camera = QorvSimCamera::Instance()) camera->ZoomOutFromCurrentLocation();
    Runnable::Run(InitCR(this, a_data), "RegionCompletedUI.InitCR");
  };
}

void RegionCompletedUI::CloseUI(bool /*a_force*/) {
  UIUtils::SetTrigger(m_animator, "Close");
}
void RegionCompletedUI::Close() {
  if (InputManager* input = InputManager::Instance()) input->UIClosed(this);
  Destroy(&Owner());
}
void RegionCompletedUI::OnGoClicked() {
  if (const auto go = std::exchange(m_goCallback, nullptr)) go();  // only the first click has an effect
}

Routine RegionCompletedUI::InitCR(Ref<RegionCompletedUI> a_self, Ref<RegionData> a_region) {
  LoadingScreen::Show();
  co_await Through(LoadingScreen::WaitUntilShownCR());
  WorldMapClientManager* map = WorldMapClientManager::Instance();
  if (!map) co_return;
  const RoutineHandle opening = map->OpenWorldMap(true);
  co_await Done(opening);
  if (QorvSimCamera* camera = QorvSimCamera::Instance()) camera->ZoomOutToCurrentLocation();
  const WorldMap* world = map->WorldMapObject();
  const Ref<WorldMap_RegionObject> island = world ? world->GetRegion(a_region->m_templateID) : nullptr;
  if (island) island->SetRegionLocked(true);
  LoadingScreen::Hide();
  if (!LoadingScreen::IsHidden()) co_await NextFrame();
  if (island) island->SetRegionLocked(false);
  if (a_self) a_self->Close();
}

}  // namespace qorv
