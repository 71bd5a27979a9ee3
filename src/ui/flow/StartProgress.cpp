#include "ui/flow/StartProgress.h"

#include <fmt/format.h>

#include <algorithm>

#include "client/camera/QorvSimCamera.h"
#include "client/start/QorvSimClient.h"
#include "client/start/UpdateStep.h"
#include "client/town/TownClientManager.h"
#include "engine/routines/Routine.h"
#include "engine/scene/Component.h"
#include "platform/tasks/Runnable.h"
#include "simulation/player/PlayerData.h"
#include "ui/base/Screens.h"
#include "ui/base/UIUtils.h"
#include "ui/base/loading/LoadingProgressUI.h"
#include "ui/base/loading/LoadingScreen.h"

namespace qorv {

Event<> StartProgress::OnStartupBegin;
Event<> StartProgress::OnStartupComplete;

void StartProgress::BeginStartup() {
  UIUtils::SetActive(m_loadingProgressUI, true);
  if (m_loadingProgressUI) {
    m_loadingProgressUI->ShowHintText();
    m_loadingProgressUI->SetVersionTextActive(false);
    m_loadingProgressUI->SetBarFill(m_percentComplete / 100);  // a step may have reported progress already
    m_loadingProgressUI->SetSoundBannerActive(true);
  }
  OnStartupBegin.Raise();
}

void StartProgress::OnStageStepComplete(UpdateStep a_updateStep, int32_t a_progress, int32_t a_steps) {
  if (StartProgress* start = Screens::Startup()) start->InternalStageStepComplete(a_updateStep, a_progress, a_steps);
}

void StartProgress::InternalStageStepComplete(UpdateStep a_updateStep, int32_t a_progress, int32_t a_steps) {
  constexpr float c_share = 100.0f / c_expectedStages;
  float& part = m_stageCompletion[a_updateStep];
  m_percentComplete -= part;
  part = a_steps > 0 ? static_cast<float>(std::min(a_progress, a_steps)) / static_cast<float>(a_steps) * c_share : 0;
  m_percentComplete += part;
  OnLoadingStatusUpdate();
}

void StartProgress::OnLoadingStatusUpdate() {
  if (!m_loadingProgressUI) return;
  m_loadingProgressUI->SetBarFill(m_percentComplete / 100);
  constexpr float c_rounding = 0.001f;  // the sum of all shares may be slightly below 100
  const float percent = std::min(m_percentComplete + c_rounding, 100.0f);
  m_loadingProgressUI->SetLoadingText(fmt::format("{}%", static_cast<int32_t>(percent)));
}

static Routine HideTitleScreenCR() {
  co_await Through(LoadingScreen::WaitUntilShownCR());
  if (StartProgress* start = Screens::Startup()) start->HideTitleScreen();
}

void StartProgress::Clear(bool a_showTransition) {
  StartProgress* start = Screens::Startup();
  if (!start) return;
  if (a_showTransition) {
    LoadingScreen::Show();
    Runnable::Run(HideTitleScreenCR(), "HideTitleScreen");
  } else {
    start->EndStartup();
    start->Hide();
  }
}

void StartProgress::HideTitleScreen() {
  EndStartup();
  LoadingScreen::Hide();
  Hide();
}

void StartProgress::EndStartup() {
  QorvSimClient::Get().ReadyToShow = true;
  m_stageCompletion.clear();
}

void StartProgress::Hide() {
  if (m_loadingProgressUI) m_loadingProgressUI->Hide();
  OnStartupComplete.Raise();
  if (QorvSimCamera* camera = QorvSimCamera::Instance()) camera->ZoomInToCurrentLocation();
}

RoutineHandle StartProgress::HideLoadingScreenAfterTownLoads() {
  return m_flow.Start(HideLoadingScreenAfterTownLoadsCR());
}

bool StartProgress::StayHomeIfReloaded(const Ref<PlayerData>& a_before) {
  if (PlayerData::Current() == a_before && !QorvSimClient::Get().ReconnectingPlayer) return false;
  if (StartProgress* start = Screens::Startup()) start->HideLoadingScreenAfterTownLoads();
  return true;
}

Routine StartProgress::HideLoadingScreenAfterTownLoadsCR() {
  co_await While([] { return TownClientManager::HasInstance() && TownClientManager::Instance()->IsLoadingTown(); });
  LoadingScreen::Hide();
  co_await While([] { return !LoadingScreen::IsHidden(); });
}

}  // namespace qorv
