#include "tutorial/staging/AttentionCues.h"

#include <algorithm>

#include "client/buildings/BuildingRenderBehavior.h"
#include "client/combat/TintCurveBehaviour.h"
#include "client/sound/AudioManager.h"
#include "client/town/AreaDrawerPulseData.h"
#include "client/town/TownClientManager.h"
#include "client/town/TownRenderer.h"
#include "engine/screen/Input.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"
#include "simulation/game/Current.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/town/buildings/BuildingTemplate.h"
#include "simulation/town/grid/BuildingTileOccupant.h"
#include "simulation/town/grid/GridData.h"
#include "tutorial/TutorialManager.h"
#include "tutorial/TutorialTargets.h"
#include "ui/army/ArsenalSelectedUnitEntry.h"
#include "ui/army/ArsenalTokenEntry.h"
#include "ui/army/ArsenalUI.h"
#include "ui/base/Screens.h"
#include "ui/flow/BuildingPanels.h"
#include "ui/hud/TownHUDUI.h"
#include "ui/town/TownEditHUDUI.h"

namespace qorv {

QORV_DESCRIBE(HighlightBuildingsAction) {
  QORV_FIELDS(BuildingIdentifiers, m_tintCurveName);
}
QORV_DESCRIBE(HighlightDeploymentZoneAction) {
  QORV_FIELDS(m_tintColor, m_curveDuration, m_repeat);
}
QORV_DESCRIBE(HighlightUMVUnitAction) {
  QORV_FIELDS(m_unitID, m_isInUnitSlot);
}
QORV_DESCRIBE(PulseEditorAction) {}
QORV_DESCRIBE(PulseConstructionBarAction) {}
QORV_DESCRIBE(PulseTowerBarAction) {}
QORV_DESCRIBE(PulseTowerCardPipAction) {}
QORV_DESCRIBE(ArsenalButtonGlowAction) {}
QORV_DESCRIBE(BattleButtonGlowAction) {}
QORV_DESCRIBE(PlayAudioAction) {
  QORV_FIELDS(m_bankID, m_groupName);
}

// --- Town ---

HighlightBuildingsAction::HighlightBuildingsAction() = default;
HighlightBuildingsAction::~HighlightBuildingsAction() = default;

void HighlightBuildingsAction::Start() {
  const TownInstance* town = Current::Town();
  if (!town) return;
  for (const Ref<BuildingTileOccupant>& occupant : town->Data->Grid->GetBuildings(false)) {
    if (!occupant->Template() || !std::ranges::count(BuildingIdentifiers, occupant->Template()->TemplateID)) continue;
    BuildingRenderBehavior* view = BuildingRenderBehavior::Of(occupant->BuildingInstance());
    if (!view) continue;
    TintCurveBehaviour* tint = view->Owner().GetInChildren<TintCurveBehaviour>();
    if (tint && !m_tintCurveName.empty()) tint->SetActiveCurve(m_tintCurveName, -1);
    m_highlightedBuildings.emplace_back(view);
  }
}
void HighlightBuildingsAction::CleanUp() {
  for (const Ref<BuildingRenderBehavior>& view : std::exchange(m_highlightedBuildings, {})) {
    TintCurveBehaviour* tint = view ? view->Owner().GetInChildren<TintCurveBehaviour>() : nullptr;
    if (tint) tint->StopCurrentTintCurve();
  }
}

HighlightDeploymentZoneAction::HighlightDeploymentZoneAction() = default;
HighlightDeploymentZoneAction::~HighlightDeploymentZoneAction() = default;

static void PulseZones(const Ref<AreaDrawerPulseData>& a_pulse) {
  const TownClientManager* towns = TownClientManager::Instance();
  if (towns && towns->Renderer() && a_pulse) towns->Renderer()->PulseDeploymentZonesIfVisible(a_pulse);
}
void HighlightDeploymentZoneAction::Start() {
  const TownClientManager* towns = TownClientManager::Instance();
  if (!towns) return;
  m_pulseData = New<AreaDrawerPulseData>(towns->m_tutorialDZHighlightCurve, m_tintColor, 1, true);
  m_elapsedTime = 0;
  PulseZones(m_pulseData);
}
StatefulAction::ActionResult HighlightDeploymentZoneAction::CheckResult(GameInstance*) {
  m_elapsedTime += Clock::Step();
  if (m_repeat && m_elapsedTime >= m_curveDuration) {
    PulseZones(m_pulseData);
    m_elapsedTime = 0;
  }
  return Succeeded;
}

// --- Arsenal ---

HighlightUMVUnitAction::HighlightUMVUnitAction() = default;
HighlightUMVUnitAction::~HighlightUMVUnitAction() = default;

bool HighlightUMVUnitAction::CanStart() {
  return TutorialTargets::Arsenal();
}
void HighlightUMVUnitAction::Start() {
  const ArsenalUI* arsenal = TutorialTargets::Arsenal();
  Ref<ArsenalSelectedUnitEntry> seat = arsenal && m_isInUnitSlot ? arsenal->GetUnitSlotByID(m_unitID) : nullptr;
  if (seat && !seat->IsCitizen()) seat = nullptr;  // a tower with the same id
  const Ref<ArsenalTokenEntry> card = seat ? nullptr : TutorialTargets::InLibrary(m_unitID, false);
  if (seat == m_unitSlot && card == m_unitView) return;
  CleanUp();
  m_unitSlot = seat;
  m_unitView = card;
  if (seat) seat->ShowHighlight(true);
  if (card) card->HighlightCard(true);
}
// Updates the highlight, since the player may open another tab or move the unit. Dragging any unit hides the highlights
// of all slots.
StatefulAction::ActionResult HighlightUMVUnitAction::CheckResult(GameInstance*) {
  Start();
  if (m_unitSlot && !Input::Held()) m_unitSlot->ShowHighlight(true);
  return Succeeded;
}
void HighlightUMVUnitAction::CleanUp() {
  if (const auto seat = std::exchange(m_unitSlot, nullptr)) seat->ShowHighlight(false);
  if (const auto card = std::exchange(m_unitView, nullptr)) card->HighlightCard(false);
}

// --- Town editor ---

PulseEditorAction::PulseEditorAction() = default;
PulseEditorAction::~PulseEditorAction() = default;

bool PulseEditorAction::CanStart() {
  m_townEditHUD = Screens::Buildings() ? Screens::Buildings()->TownEditHUD() : nullptr;
  return m_townEditHUD != nullptr;
}
void PulseEditorAction::Start() {
  if (m_townEditHUD) Pulse(*m_townEditHUD, true);
}
void PulseEditorAction::CleanUp() {
  if (m_townEditHUD) Pulse(*m_townEditHUD, false);
}
void PulseConstructionBarAction::Pulse(TownEditHUDUI& a_editor, bool a_show) const {
  a_editor.SetTutorialPulse_ConstructionBar(a_show);
}
void PulseTowerBarAction::Pulse(TownEditHUDUI& a_editor, bool a_show) const {
  a_editor.SetTutorialPulse_TowerBar(a_show);
}
void PulseTowerCardPipAction::Pulse(TownEditHUDUI& a_editor, bool a_show) const {
  a_editor.SetTutorialPulse_TowerCardPips(a_show);
}

// --- Town buttons ---

bool ArsenalButtonGlowAction::CanStart() {
  return Screens::TownHUD();
}
void ArsenalButtonGlowAction::Start() {
  if (TownHUDUI* hud = Screens::TownHUD()) hud->SetArsenalButtonGlowActive(true);
}
void ArsenalButtonGlowAction::CleanUp() {
  if (TownHUDUI* hud = Screens::TownHUD()) hud->SetArsenalButtonGlowActive(false);
}
bool BattleButtonGlowAction::CanStart() {
  return Screens::TownHUD();
}
void BattleButtonGlowAction::Start() {
  if (TownHUDUI* hud = Screens::TownHUD()) hud->SetBattleButtonGlowActive(true);
}
void BattleButtonGlowAction::CleanUp() {
  if (TownHUDUI* hud = Screens::TownHUD()) hud->SetBattleButtonGlowActive(false);
}

// --- Sounds ---

bool PlayAudioAction::CanStart() {
  if (!AudioManager::HasInstance()) return false;
  AudioManager::Instance()->Preload(m_groupName, m_bankID);
  return true;
}
void PlayAudioAction::Start() {
  if (AudioManager::HasInstance()) AudioManager::Instance()->Play(m_groupName, m_bankID);
}
void PlayAudioAction::CleanUp() {
  const float fade = TutorialManager::HasInstance() ? TutorialManager::Instance()->AudioFadeTime() : 0;
  if (AudioManager::HasInstance()) AudioManager::Instance()->Stop(nullptr, m_groupName, fade);
}

}  // namespace qorv
