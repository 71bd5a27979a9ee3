// The part of QorvFriendManager for visiting the town of a friend or guild member. The HUD has shown a loading screen
// before the call; it must be hidden in all cases.
#include "client/camera/QorvSimCamera.h"
#include "client/input/InputManager.h"
#include "client/start/LoadTimer.h"
#include "client/start/QorvMatchmaker.h"
#include "client/town/TownClientManager.h"
#include "client/town/TownRenderer.h"
#include "client/world/WorldMapClientManager.h"
#include "foundation/logging/Guarded.h"
#include "localisation/LocalizationText.h"
#include "net/QVServiceClient.h"
#include "net/ports/MessageBoxPort.h"
#include "serialization/json/SerializerBridge.h"
#include "services/friends/QorvFriendManager.h"
#include "simulation/combat/reports/PvPTarget.h"
#include "simulation/economy/progression/Experience.h"
#include "simulation/player/PlayerData.h"
#include "simulation/town/TownData.h"
#include "ui/base/Screens.h"
#include "ui/base/loading/LoadingScreen.h"
#include "ui/flow/StartProgress.h"
#include "ui/hud/TownHUDUI.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"

namespace qorv {

void QorvFriendManager::GetFriendTown(IAuthUser* a_user, bool a_isGuildMate) {
  const PlayerHandle* handle = a_user ? a_user->playerHandle() : nullptr;
  if (QorvMatchmaker::LoadingPVPTown || !handle || !handle->isValidHandle()) return;
  QorvMatchmaker::LoadingPVPTown = true;
  const auto onAnswer = [self = Ref(this), a_isGuildMate, player = Ref<PlayerData>(PlayerData::Current())](
                            const QVServiceClient::ServiceResponse* a_response) {
    if (!self) return;
    // A completed reload has hidden the visit's loading screen. If one is shown now, it belongs to something else.
    if (PlayerData::Current() != player || StartProgress::StayHomeIfReloaded(player)) {
      QorvMatchmaker::LoadingPVPTown = false;
      return;
    }
    Ref<PvPTargetData> target;
    const bool isRead = Guarded(self.Get(), "reading the town to visit", [&] {
      const bool isAnswered = a_response && a_response->StatusCode == QVServiceClient::OK && a_response->Data;
      if (isAnswered) target = SerializerBridge::FromJson(*a_response->Data).GetObject<PvPTargetData>();
    });
    if (isRead && target && target->IsWhole()) {
      self->Start(self->ShowTownCR(target, a_isGuildMate));
    } else {
      self->TownVisitFail();
    }
  };
  const Ref<PvPTarget> target = New<PvPTarget>(handle->id());
  if (!QVServiceClient::Request("Matchmaker/GetSpecificPvPTarget", {{"a_target", Value(target)}}, onAnswer)) {
    TownVisitFail();
  }
}

Routine QorvFriendManager::ShowTownCR(Ref<PvPTargetData> a_target, bool a_isGuildMate) {
  if (Screens::IsMapOpen()) WorldMapClientManager::Instance()->CloseMap();
  TownClientManager& towns = TownClientManager::Get();
  const TownMode mode = a_isGuildMate ? TownMode::GuildMate : TownMode::Friend;
  if (!Guarded(this, "showing the town to visit", [&] { towns.PreviewTown(a_target->m_pvpTown); })) {
    TownVisitFail();
    co_return;
  }
  towns.SetTownMode(mode);
  co_await While([] { return TownClientManager::HasInstance() && TownClientManager::Instance()->IsLoadingTown(); });
  QorvMatchmaker::LoadingPVPTown = false;
  // The player's own town was loaded again meanwhile.
  if (!TownClientManager::HasInstance() || towns.TownMode() != mode) co_return;

  if (towns.Renderer()) towns.Renderer()->HideDeploymentZones(false);
  TownHUDUI* hud = Screens::TownHUD();
  WorldRegionTownNameHUDUI* bar = Screens::TopBar();
  if (hud && bar) {
    hud->SetTownButtonsActive(false);
    hud->ShowLocksmith(false);
    hud->TurnOnHomeButton(true);
    const PvPTarget& player = *a_target->m_targetInfo;
    bar->SetupTownNameplateForFriend(player.m_pvpBand, a_target->m_pvpTown->XP->Level(), player.m_elo);
    if (InputManager* input = InputManager::Instance()) input->CloseFocusStack();
  }
  if (QorvSimCamera* camera = QorvSimCamera::Instance()) camera->ZoomInToCurrentLocation();
  LoadTimer::EndTimingLoadingEvent(LoadEvent::LoadFriendTown);
  LoadingScreen::Hide();
}

void QorvFriendManager::TownVisitFail() {
  QorvMatchmaker::LoadingPVPTown = false;
  if (TownClientManager* towns = TownClientManager::Instance()) towns->ReturnHome();
  WorldRegionTownNameHUDUI* bar = Screens::TopBar();
  if (bar) bar->ResetUIAfterResync();
  if (TownHUDUI* hud = Screens::TownHUD()) {
    hud->ShowLocksmith(true);
    hud->SetTownButtonsActive(true);
  }
  if (bar) bar->UpdateHUDMapButtons();
  Start(ShowTownVisitFailMessageAfterTownLoads());
}
Routine QorvFriendManager::ShowTownVisitFailMessageAfterTownLoads() {
  if (!Screens::Startup()) co_return;
  co_await Done(Screens::Startup()->HideLoadingScreenAfterTownLoads());
  const TownClientManager* towns = TownClientManager::Instance();
  if (towns)
    MessageBoxPort::Get().QorvOK({.title = towns->m_townVisitFailTitle, .text = towns->m_townVisitFailMessage});
}

}  // namespace qorv
