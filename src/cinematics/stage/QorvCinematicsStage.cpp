/*
 * Runs a cinematic from setup to clean-up and shows its speech bubbles. Initialize finds the main
 * camera, the object above it and the canvas node; after that, OnFrame advances the field of view
 * and the dialog queue, whose front entry is the one on screen. An intro is cleaned up as soon as
 * it completes, while an outro first waits in a coroutine for the combat summary. Both endings and
 * OnDestroyed go through ReleaseAll, which takes the actors and dialogs out of their members
 * first, so a repeated call finds none left.
 */
#include "cinematics/stage/QorvCinematicsStage.h"

#include <utility>

#include "assets/AssetCacher.h"
#include "client/camera/QorvSimCamera.h"
#include "client/sound/SoundGroup.h"
#include "client/start/QorvSimClient.h"
#include "engine/routines/Routine.h"
#include "engine/screen/ScreenRect.h"
#include "engine/screen/UprightScale.h"
#include "engine/view/Camera.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/game/Current.h"
#include "simulation/ports/CombatHudPort.h"
#include "simulation/units/UnitInstance.h"
#include "ui/base/GameSettings.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/QorvUISettings.h"
#include "ui/combat/CinematicDialogWindow.h"

namespace qorv {

using enum DialogPosition;

QORV_DESCRIBE_ENUM(DialogPosition) {
  QORV_MEMBERS(DialogPosition, TopLeft, TopCenter, TopRight, MiddleLeft, MiddleCenter, MiddleRight, BottomLeft,
               BottomCenter, BottomRight);
}
QORV_DESCRIBE_ENUM(DialogTextOrientation) {
  QORV_MEMBERS(DialogTextOrientation, Right, Left, Top, Right_TailTop, Left_TailTop, Top_TailLeft);
}
QORV_DESCRIBE(CinematicDialogEntry) {}
QORV_DESCRIBE(QorvCinematicsStage) {}

CinematicDialogEntry::CinematicDialogEntry() = default;
CinematicDialogEntry::~CinematicDialogEntry() = default;

// An entry that is not shown yet (0) or has no time limit (-1) fails the first test, so it cannot
// complete by the clock alone.
bool CinematicDialogEntry::Completed() const {
  return m_endTime > 0 && m_endTime < Clock::Game();
}

QorvCinematicsStage::QorvCinematicsStage() = default;
QorvCinematicsStage::~QorvCinematicsStage() = default;

// --- Lifecycle ---

void QorvCinematicsStage::Initialize() {
  m_mainCamera = Camera::Main();
  // The container, not the camera itself, carries QorvSimCamera and is what TakeCamera hands out
  // to be moved. If it is null, TakeCamera returns null and ReturnCamera leaves the view alone.
  m_cameraContainer = m_mainCamera ? m_mainCamera->Owner().Parent() : nullptr;
  const MainUICanvas* canvas = MainUICanvas::Instance();
  m_canvasTransform = canvas && canvas->OffsetTransform() ? &canvas->OffsetTransform()->Owner() : nullptr;
  CinematicsStage::Initialize();
}

bool QorvCinematicsStage::IsClientReady() const {
  return QorvSimClient::HasInstance() && QorvSimClient::Get().GameInitialized;
}
void QorvCinematicsStage::InitClient() {
  if (QorvSimClient::Instance() && !Current::Game()) QorvSimClient::Instance()->StartGameInitialization();
}

void QorvCinematicsStage::OnFrame() {
  CinematicsStage::OnFrame();
  StepFOV();
  StepDialogs();
}

void QorvCinematicsStage::PlayOutro() {
  // Must be set before Play, since OnCinematicComplete reads it to choose the ending.
  m_isOutro = true;
  Play();
}

void QorvCinematicsStage::OnCinematicComplete() {
  if (m_isOutro) {
    Start(WaitForSummaryCR());
  } else {
    CinematicCompleteCleanUp();
  }
}

// There may be no summary, for example if the player has left the fight.
Routine QorvCinematicsStage::WaitForSummaryCR() {
  // The wait ends as soon as one part fails: the summary has appeared, the combat is gone or it
  // has left PostCombat. Combat is looked up again on each check because it can vanish meanwhile.
  const auto isExpected = [] {
    const CombatManager* combat = Current::Combat();
    return CombatHudPort::IsInstalled() && !CombatHudPort::Get().IsSummaryActive() && combat &&
           combat->CurrentStage == CombatManager::Stage::PostCombat;
  };
  co_await While(isExpected);
  // The stage may be destroyed before the panel has faded, so the callback holds a Ref and tests
  // it.
  CombatHudPort::Get().WaitForCombatSummaryPanelFade([self = Ref(this)] {
    if (self) self->CinematicCompleteCleanUp();
  });
}

void QorvCinematicsStage::CinematicCompleteCleanUp() {
  UnregisterCinematicPlayHandlers();
  ReleaseAll();
  if (DestroyOnComplete) Destroy(&Owner());
}

void QorvCinematicsStage::ReleaseAll() {
  // The exchange empties the member before the first actor is removed, so code that calls back
  // into the stage cannot change the map during the loop. DespawnActor leaves null entries, hence
  // the test.
  for (const auto& [name, actor] : std::exchange(m_activeActors, {})) {
    if (actor) actor->RemoveFromWorld();
  }
  for (const Ref<CinematicDialogEntry>& dialog : std::exchange(m_dialogQueue, {})) {
    if (dialog->m_window) Destroy(&dialog->m_window->Owner());
  }
  DespawnActiveCameraShot();
  ReturnCamera();
}

void QorvCinematicsStage::OnDestroyed() {
  CinematicsStage::OnDestroyed();
  ReleaseAll();
}

// --- Dialogs ---

bool QorvCinematicsStage::IsRight(DialogPosition a_position) {
  return a_position == TopRight || a_position == MiddleRight || a_position == BottomRight;
}
bool QorvCinematicsStage::IsRight(DialogTextOrientation a_orientation) {
  return a_orientation == DialogTextOrientation::Right || a_orientation == DialogTextOrientation::Right_TailTop;
}

Ref<CinematicDialogEntry> QorvCinematicsStage::EnqueueDialog(Ref<CinematicDialogEntry> a_dialog) {
  if (a_dialog->m_dialogText.empty()) return nullptr;
  m_dialogQueue.push_back(a_dialog);
  return a_dialog;
}

// Only moves the end time into the past; the next StepDialogs destroys the window. At game time 50
// the end becomes 49. A dialog without a window is left alone, so it cannot be skipped before it
// is shown.
void QorvCinematicsStage::DismissActiveDialog() {
  if (!m_dialogQueue.empty() && m_dialogQueue.front()->m_window) m_dialogQueue.front()->m_endTime = Clock::Game() - 1;
}
bool QorvCinematicsStage::IsActiveDialog(const CinematicDialogWindow* a_dialog) const {
  return a_dialog && !m_dialogQueue.empty() && m_dialogQueue.front()->m_window == a_dialog;
}

// Removes at most one entry per call and shows the next in the same call. An entry whose window
// could not be created goes in the following frame.
void QorvCinematicsStage::StepDialogs() {
  if (!m_dialogQueue.empty() && m_dialogQueue.front()->Completed()) {
    // The reference points into the queue entry, so the window must be destroyed before the erase.
    if (const Ref<CinematicDialogWindow>& window = m_dialogQueue.front()->m_window) Destroy(&window->Owner());
    m_dialogQueue.erase(m_dialogQueue.begin());
  }
  if (m_dialogQueue.empty()) return;
  if (m_dialogQueue.front()->m_window) {
    PlaceDialog(*m_dialogQueue.front());
  } else {
    ShowDialog(*m_dialogQueue.front());
  }
}

// Relies on the order of the enum. a_side and a_bottom count inwards from the edge, but a_top is
// added to the upper edge, so a negative value moves the bubble into the screen. With a_half {960,
// 540}, a_side 100, a_top -50 and a_bottom 80, TopRight gives {860, 490} and BottomLeft {-860,
// -460}.
Vector2 QorvCinematicsStage::PlaceOfDialog(DialogPosition a_position, Vector2 a_half, float a_side, float a_top,
                                           float a_bottom) {
  const bool isCentre = a_position == TopCenter || a_position == MiddleCenter || a_position == BottomCenter;
  const float x = isCentre ? 0 : IsRight(a_position) ? a_half.x - a_side : a_side - a_half.x;
  const float y = IsTop(a_position) ? a_half.y + a_top : a_position >= BottomLeft ? a_bottom - a_half.y : 0;
  return {x, y};
}

void QorvCinematicsStage::ShowDialog(CinematicDialogEntry& a_dialog) {
  auto* window =
      AssetCacher::Get().InstantiateComponent<CinematicDialogWindow>(CINEMATIC_DIALOG_TID, m_canvasTransform.Get());
  if (!window) {  // without a window, the player could not continue
    a_dialog.m_endTime = Clock::Game() - 1;
    return;
  }
  a_dialog.m_window = window;
  // Must be zeroed together with the window's position: PlaceDialog adds only the difference to
  // m_dialogAt, so a value left from the previous dialog would shift this one.
  m_dialogAt = {};
  if (ScreenRect* rect = window->Owner().Rect()) rect->SetAt({});
  PlaceDialog(a_dialog);
  window->Init(*this, a_dialog);
  // The time counts from showing, not from queueing.
  a_dialog.m_endTime = a_dialog.m_duration > 0 ? Clock::Game() + a_dialog.m_duration : -1;
}

// Called in every frame, since the display may be rotated while the dialog is open. Keeps the distance by which the
// window has moved itself.
void QorvCinematicsStage::PlaceDialog(const CinematicDialogEntry& a_dialog) {
  const QorvUISettings& settings = GameSettings::Screens();
  const ScreenRect* screen = m_canvasTransform ? m_canvasTransform->Rect() : nullptr;
  ScreenRect* rect = a_dialog.m_window->Owner().Rect();
  if (!screen || !rect) return;
  const float scale = UprightScale::Of(a_dialog.m_window->Owner());
  const Vector2 at =
      PlaceOfDialog(a_dialog.m_position, screen->Size() * 0.5f, settings.CinematicDialogSideOffset() * scale,
                    settings.CinematicDialogTopOffset() * scale, settings.CinematicDialogBottomOffset() * scale);
  // If the place changes from {-860, 490} to {-500, 900} and the window has moved itself to {-860,
  // 500}, it lands at {-500, 910}.
  rect->SetAt(rect->At() + (at - std::exchange(m_dialogAt, at)));
}

}  // namespace qorv
