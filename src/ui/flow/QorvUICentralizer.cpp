#include "ui/flow/QorvUICentralizer.h"

#include "client/NotBuilt.h"
#include "engine/routines/Routine.h"
#include "engine/view/Material.h"
#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(QorvUICentralizer) {
  type.Namespace("QorvSim.Client.UI");
  type.Add("m_grayMaterial", &Self::m_grayMaterial);
  type.Add("m_recommendedMaterial", &Self::m_recommendedMaterial);
  type.Add("m_TownButtonsParentGO", &Self::m_TownButtonsParentGO);
  type.Add("m_csrButton", &Self::m_csrButton);
  type.Add("m_notificationParent", &Self::m_notificationParent);
}

LogSubSystem& QorvUICentralizer::SubSys = LogSubSystem::Create("QorvUICentralizer", LogLevel::All);
Event<int32_t> QorvUICentralizer::OnPowerActivated;
Event<> QorvUICentralizer::OnWonLostDisplaysClosed;
Event<> QorvUICentralizer::OnStartupBegin;
Event<> QorvUICentralizer::OnStartupComplete;
Event<> QorvUICentralizer::del_ReceivedTokenRequestUpdate;

QorvUICentralizer::QorvUICentralizer() = default;
QorvUICentralizer::~QorvUICentralizer() = default;

Material* QorvUICentralizer::GrayMaterial() const {
  return m_grayMaterial.Get();
}
Material* QorvUICentralizer::RecommendedMaterial() const {
  return m_recommendedMaterial.Get();
}

CombatHUDUI* QorvUICentralizer::CombatHUD() const {
  NotBuilt("QorvUICentralizer::CombatHUD");
}
CinematicHUDUI* QorvUICentralizer::CinematicHUD() const {
  NotBuilt("QorvUICentralizer::CinematicHUD");
}
CombatSummaryUI* QorvUICentralizer::CombatSummary() const {
  NotBuilt("QorvUICentralizer::CombatSummary");
}
TownEditHUDUI* QorvUICentralizer::TownEditHUD() {
  NotBuilt("QorvUICentralizer::TownEditHUD");
}
BuildingMoveUI* QorvUICentralizer::MoveConfirmPanel() const {
  NotBuilt("QorvUICentralizer::MoveConfirmPanel");
}
OpenMeteorUI* QorvUICentralizer::OpenMeteor() const {
  NotBuilt("QorvUICentralizer::OpenMeteor");
}
UnitDetailsUI* QorvUICentralizer::UnitDetails() const {
  NotBuilt("QorvUICentralizer::UnitDetails");
}
ResourceHUD* QorvUICentralizer::ResourceBars() const {
  NotBuilt("QorvUICentralizer::ResourceBars");
}

bool QorvUICentralizer::HUDActive() const {
  NotBuilt("QorvUICentralizer::HUDActive");
}
bool QorvUICentralizer::IsScouting() const {
  NotBuilt("QorvUICentralizer::IsScouting");
}
TownArmyList* QorvUICentralizer::ArmyList() {
  NotBuilt("QorvUICentralizer::ArmyList");
}
CombatHUDAbilityButton* QorvUICentralizer::SelectedPowerElement() const {
  NotBuilt("QorvUICentralizer::SelectedPowerElement");
}
bool QorvUICentralizer::DisplayUnitCounts() const {
  NotBuilt("QorvUICentralizer::DisplayUnitCounts");
}
void QorvUICentralizer::SetDisplayUnitCounts(bool /*a_display*/) {
  NotBuilt("QorvUICentralizer::SetDisplayUnitCounts");
}
void QorvUICentralizer::SetShowingNextLevelStat(bool /*a_showing*/) {
  NotBuilt("QorvUICentralizer::SetShowingNextLevelStat");
}

void QorvUICentralizer::OnStageStepComplete(UpdateStep /*a_updateStep*/, int32_t /*a_progress*/, int32_t /*a_steps*/) {
  NotBuilt("QorvUICentralizer::OnStageStepComplete");
}
void QorvUICentralizer::InternalStageStepComplete(UpdateStep /*a_updateStep*/, int32_t /*a_progress*/,
                                                  int32_t /*a_steps*/) {
  NotBuilt("QorvUICentralizer::InternalStageStepComplete");
}
void QorvUICentralizer::OnLoadingStatusUpdate() {
  NotBuilt("QorvUICentralizer::OnLoadingStatusUpdate");
}
void QorvUICentralizer::Clear(bool /*a_showTransition*/) {
  NotBuilt("QorvUICentralizer::Clear");
}
void QorvUICentralizer::HideTitleScreen() {
  NotBuilt("QorvUICentralizer::HideTitleScreen");
}
void QorvUICentralizer::Hide() {
  NotBuilt("QorvUICentralizer::Hide");
}
RoutineHandle QorvUICentralizer::HideLoadingScreenAfterTownLoads() {
  NotBuilt("QorvUICentralizer::HideLoadingScreenAfterTownLoads");
}
void QorvUICentralizer::ShowHUD() {
  NotBuilt("QorvUICentralizer::ShowHUD");
}
void QorvUICentralizer::ResetUI() {
  NotBuilt("QorvUICentralizer::ResetUI");
}
void QorvUICentralizer::OnDeviceBanned() {
  NotBuilt("QorvUICentralizer::OnDeviceBanned");
}

}  // namespace qorv
