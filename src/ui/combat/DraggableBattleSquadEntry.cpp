#include "ui/combat/DraggableBattleSquadEntry.h"

#include "client/combat/CitizenGroundMarkerBehavior.h"
#include "client/combat/CreateCitizenObject.h"
#include "client/combat/TargetIndicatorManager.h"
#include "client/combat/TintCurveBehaviour.h"
#include "client/combat/UnitOffsetSettings.h"
#include "client/effects/UnitParticleBehavior.h"
#include "client/input/InputManager.h"
#include "client/town/TownClientManager.h"
#include "engine/animation/Animator.h"
#include "engine/screen/Visual.h"
#include "engine/view/Camera.h"
#include "engine/view/Particles.h"
#include "engine/view/Rays.h"
#include "foundation/types/Describe.h"
#include "platform/pools/GameObjectPool.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/game/Current.h"
#include "simulation/game/GameInstance.h"
#include "simulation/player/CitizenData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/units/UnitTemplate.h"
#include "ui/base/GameSettings.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/Screens.h"
#include "ui/base/UIManager.h"
#include "ui/combat/BattleSquadPanel.h"
#include "ui/combat/CombatHUDUI.h"
#include "ui/combat/InWorld_CombatDragInfo.h"
#include "ui/flow/FightScreens.h"

namespace qorv {

QORV_DESCRIBE(CitizenDragIcon) {
  QORV_FIELDS(m_draggableBattleSquadEntry);
}
QORV_DESCRIBE(DraggableBattleSquadEntry) {}

// Units can be dragged as soon as the attack has begun, but only be deployed during the fight.
static bool MayDrag() {
  const CombatHUDUI* hud = Screens::Fight() ? Screens::Fight()->CombatHUD() : nullptr;
  const CombatManager* combat = Current::Combat();
  if (!hud || !combat || combat->CurrentStage == CombatManager::Stage::PostCombat) return false;
  return combat->InCombat() || hud->Mode() == BattleHUD::HUDMode::DEPLOY_AND_COMBAT;
}

// --- CitizenDragIcon ---

int32_t CitizenDragIcon::GetCitTemplateID() const {
  const CitizenData* unit = m_draggableBattleSquadEntry ? m_draggableBattleSquadEntry->GetCitizenData().Get() : nullptr;
  return unit ? unit->TemplateID() : -1;
}

void CitizenDragIcon::OnPointerDown(PointerData& /*a_data*/) {
  if (m_draggableBattleSquadEntry) m_draggableBattleSquadEntry->ClickOnArmyElement();
}

void CitizenDragIcon::OnDragBegin(PointerData& a_data) {
  if (!m_draggableBattleSquadEntry || !MayDrag() || Screens::Fight()->UnitBeingDragged()) return;
  m_dragging = true;
  m_draggableBattleSquadEntry->OnCitizenIconBeginDrag(a_data);
  Screens::Fight()->SetUnitBeingDragged(true);
}

void CitizenDragIcon::OnDrag(PointerData& a_data) {
  if (m_dragging && m_draggableBattleSquadEntry) m_draggableBattleSquadEntry->OnCitizenIconDrag(a_data);
}

void CitizenDragIcon::OnDragEnd(PointerData& a_data) {
  if (!m_dragging) return;
  m_dragging = false;
  if (m_draggableBattleSquadEntry) m_draggableBattleSquadEntry->OnCitizenIconEndDrag(a_data);
  if (FightScreens* fight = Screens::Fight()) fight->SetUnitBeingDragged(false);
}

// OnDragEnd is not called if the icon is disabled during a drag.
void CitizenDragIcon::OnDisabled() {
  if (!m_dragging) return;
  m_dragging = false;
  if (m_draggableBattleSquadEntry) m_draggableBattleSquadEntry->CancelIconDrag();
  if (FightScreens* fight = Screens::Fight()) fight->SetUnitBeingDragged(false);
}

// --- DraggableBattleSquadEntry ---

DraggableBattleSquadEntry::DraggableBattleSquadEntry() = default;
DraggableBattleSquadEntry::~DraggableBattleSquadEntry() = default;

void DraggableBattleSquadEntry::OnDestroyed() {
  CleanupDragState();
  BattleSquadEntry::OnDestroyed();
}

void DraggableBattleSquadEntry::OnCitizenIconBeginDrag(PointerData& a_data) {
  m_isDraggable = MayDrag() && !m_citNameText;  // entries with a name are for other screens
  if (!m_isDraggable) return;
  ClickOnArmyElement();
  m_deployed = false;
  MakePreview();
  DisplayCombatDragInfo();
  if (m_citizenObject && InputManager::HasInstance()) {
    InputManager::Instance()->SetExternalDraggedObject(&m_citizenObject->Owner());
  }
  if (m_citizenData && TargetIndicatorManager::HasInstance()) {
    TargetIndicatorManager::Instance()->NewDraggingInstance(*m_citizenData);
  }
  m_lastDragPos = a_data.at;
  TownInstance::OnDeploymentZonesUpdated.Add(this, &DraggableBattleSquadEntry::DeploymentAreasUpdated);
}

static SceneObject* FindShadow(const SceneObject& a_model) {
  for (int i = 0; i < a_model.ChildCount(); ++i) {
    SceneObject* child = a_model.Child(i);
    if (child->Name() == "Unit_Shadow") return child;
    if (SceneObject* found = FindShadow(*child)) return found;
  }
  return nullptr;
}

void DraggableBattleSquadEntry::MakePreview() {
  if (!m_citizenData) return;
  m_citizenObject = CreateCitizenObject(*m_citizenData->Template(), nullptr, false, false, true);
  if (!m_citizenObject) return;
  SceneObject& model = m_citizenObject->Owner();
  model.SetActive(true);
  m_citizenObject->ShowRenderers(true);
  for (Particles* particles : model.GetAllInChildren<Particles>()) particles->Stop();
  for (UnitParticleBehavior* particles : model.GetAllInChildren<UnitParticleBehavior>()) particles->Stop();
  m_groundMarker = model.Add<CitizenGroundMarkerBehavior>();
  m_citizenTintCurveBehavior = model.GetInChildren<TintCurveBehaviour>();
  if (m_citizenTintCurveBehavior) m_citizenTintCurveBehavior->SetActiveCurve("Preview", -1);
  if (Animator* animator = m_citizenObject->ObjectAnimator()) {
    animator->Play("CombatIdle");
    animator->Set("CombatMode", true);
  }
  m_citizenShadow = FindShadow(model);
  if (m_citizenShadow) m_citizenShadow->SetActive(false);
}

void DraggableBattleSquadEntry::DisplayCombatDragInfo() {
  if (m_combatDragInfo || !m_citizenObject) return;
  m_combatDragInfo = UIManager::Get().OpenUI<InWorld_CombatDragInfo>(GameSettings::Screens().CombatDragInfoTID());
  if (!m_combatDragInfo) return;
  m_combatDragInfo->Owner().MoveFirst();
  SceneObject* above = m_citizenObject->ChatNode();
  m_combatDragInfo->Init(m_citizenData.Get(), above ? above : &m_citizenObject->Owner(), false, false);
}

// Sets a_ground to the place where a unit would be deployed: the valid position that is nearest to a_pixel. Returns
// false if there is none.
static bool FindPlace(Vector2 a_pixel, Vector3& a_ground) {
  a_ground = InputManager::MousePositionToGroundPosition(a_pixel);
  const Camera* camera = Camera::Main();
  if (!camera) return false;
  const RayHit hit = Rays::First(camera->PixelRay(a_pixel), InputManager::DEPLOYMENT_LAYERMASK);
  bool isSuppressed = false;
  return hit && InputManager::Get().IsValidDeploymentPosition(hit, a_ground, isSuppressed);
}

void DraggableBattleSquadEntry::ShowPreview(Vector2 a_pixel) {
  m_lastDragPos = a_pixel;
  Vector3 ground;
  const bool mayStand = FindPlace(a_pixel, ground);
  SceneObject& model = m_citizenObject->Owner();
  model.SetPosition(ground);
  model.LookAt({0, ground.y, 0});
  if (m_groundMarker) m_groundMarker->m_validPosition = mayStand;
  if (!TargetIndicatorManager::HasInstance()) return;
  if (mayStand) {
    TargetIndicatorManager::Instance()->NewDraggingPosition(FixedVector3(ground));
  } else {
    TargetIndicatorManager::Instance()->DraggedOutOfDeploymentZone();
  }
}

void DraggableBattleSquadEntry::OnCitizenIconDrag(PointerData& a_data) {
  const bool isInHand = InputManager::HasInstance() && InputManager::Instance()->ExternalDraggedObject();
  if (m_isDraggable && isInHand && m_citizenObject) ShowPreview(a_data.at);
}

// Called when the zones change, for example because a tower was destroyed. The preview must change even if the finger
// does not move.
void DraggableBattleSquadEntry::DeploymentAreasUpdated() {
  if (m_lastDragPos && m_citizenObject) ShowPreview(*m_lastDragPos);
}

void DraggableBattleSquadEntry::OnCitizenIconEndDrag(PointerData& a_data) {
  if (!m_isDraggable) return;
  m_isDraggable = false;
  const bool isInHand = InputManager::HasInstance() && InputManager::Instance()->ExternalDraggedObject();
  if (!isInHand) {  // the drag was cancelled in the meantime
    CleanupDragState();
    return;
  }
  m_deployed = !a_data.cancelled && Drop(a_data);
  CleanupDragState();
  BattleSquadPanel* bar = Screens::Fight() ? Screens::Fight()->ArmyBar() : nullptr;
  if (bar) bar->ResetArmyBackgroundInteractive();
}

bool DraggableBattleSquadEntry::Drop(const PointerData& a_data) {
  CombatHUDUI* hud = Screens::Fight() ? Screens::Fight()->CombatHUD() : nullptr;
  const CombatManager* combat = Current::Combat();
  if (!hud || !combat || !combat->InCombat() || a_data.mayBeTap || Pointers::Over(a_data.finger)) return false;
  std::vector<Visual*> below;
  Pointers::HitAll(a_data.at, below);
  if (!below.empty()) return false;

  Vector3 ground;
  if (FindPlace(a_data.at, ground) && hud->PlayerRequestedAnArmyPlacement(FixedVector3(ground))) {
    del_unitDropped.Raise();
    return true;
  }
  if (TownClientManager::HasInstance()) {
    TownClientManager::Instance()->DisplayTemporaryGroundMarker(FixedVector3(ground), false);
  }
  return false;
}

void DraggableBattleSquadEntry::CancelIconDrag() {
  if (InputManager::HasInstance()) {
    InputManager::Instance()->ResetDragging();
    InputManager::Instance()->ResetMouseDownPos();
  }
  CleanupDragState();
}

// Called at the end of every drag, successful or not.
void DraggableBattleSquadEntry::CleanupDragState() {
  if (m_lastDragPos && TargetIndicatorManager::HasInstance()) {
    TargetIndicatorManager::Instance()->DraggingInstancePlaced(m_deployed);
  }
  if (m_citizenTintCurveBehavior) m_citizenTintCurveBehavior->StopCurrentTintCurve();
  m_citizenTintCurveBehavior = nullptr;
  if (m_citizenShadow) m_citizenShadow->SetActive(true);  // restores the model before it returns to its pool
  m_citizenShadow = nullptr;
  if (m_groundMarker) DestroyNow(m_groundMarker);
  m_groundMarker = nullptr;
  if (m_citizenObject) {
    GameObjectPool::ReleaseToPool(m_citizenObject.Get());
    if (!m_deployed && TargetIndicatorManager::HasInstance()) {
      TargetIndicatorManager::Instance()->DraggedOutOfDeploymentZone();
    }
  }
  m_citizenObject = nullptr;
  m_lastDragPos.reset();
  TownInstance::OnDeploymentZonesUpdated.Remove(this, &DraggableBattleSquadEntry::DeploymentAreasUpdated);
  if (InputManager::HasInstance()) InputManager::Instance()->SetExternalDraggedObject(nullptr);
  if (m_combatDragInfo) m_combatDragInfo->CloseUI();
  m_combatDragInfo = nullptr;
}

}  // namespace qorv
