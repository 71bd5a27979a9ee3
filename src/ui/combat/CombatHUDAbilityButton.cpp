#include "ui/combat/CombatHUDAbilityButton.h"

#include "client/effects/Shape.h"
#include "client/input/InputManager.h"
#include "client/sound/AudioManager.h"
#include "client/town/TownClientManager.h"
#include "engine/animation/Animator.h"
#include "engine/screen/Button.h"
#include "engine/screen/Input.h"
#include "engine/screen/Picture.h"
#include "engine/view/Material.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/combat/powers/CombatPower.h"
#include "simulation/combat/powers/CombatPowerContainer.h"
#include "simulation/combat/powers/CombatPowerTemplate.h"
#include "simulation/effects/targets/TargetSelectionRecords.h"
#include "simulation/game/Current.h"
#include "simulation/game/GameInstance.h"
#include "ui/base/Screens.h"
#include "ui/base/UIUtils.h"
#include "ui/base/icons/SpriteDisplayData.h"
#include "ui/combat/BattleSquadEntry.h"
#include "ui/combat/FightNotices.h"
#include "ui/flow/CommonLooks.h"
#include "ui/flow/FightScreens.h"
#include "ui/flow/PowerButtons.h"

namespace qorv {

QORV_DESCRIBE(CombatHUDAbilityButton) {
  QORV_FIELDS(m_background, m_portrait, m_cooldownImage, m_selectedImage_Ready, m_selectedImage_NotReady, m_animator,
              m_buttonReadyAnimator, m_selectedFXGO, m_pendingFXGO, m_button, m_numSourcesPips, m_numSourcesFill);
  QORV_METHODS(OnSelected);
}

Event<int32_t> CombatHUDAbilityButton::del_isBeingDragged;
Event<bool, int32_t> CombatHUDAbilityButton::del_selected;

static bool IsSomethingDragged() {
  return InputManager::HasInstance() && InputManager::Instance()->ExternalDraggedObject();
}
static FixedVector3 OnGround(Vector2 a_pixel) {
  const Vector3 place = InputManager::MousePositionToGroundPosition(a_pixel);
  return FixedVector3(Vector3(place.x, 0, place.z));
}

CombatHUDAbilityButton::CombatHUDAbilityButton() = default;
CombatHUDAbilityButton::~CombatHUDAbilityButton() = default;

void CombatHUDAbilityButton::SetBattleSquadEntry(Ref<qorv::BattleSquadEntry> a_entry) {
  m_battleSquadEntry = std::move(a_entry);
}

void CombatHUDAbilityButton::OnCreated() {
  UIUtils::SetActive(m_cooldownImage, false);
}

// Resets everything, because the button may come from a pool.
void CombatHUDAbilityButton::Initialize(int32_t a_powerTID, int32_t a_spriteTID) {
  Destroy();
  m_isDraggable = false;
  m_isBeingDragged = false;
  m_selected = false;
  SetGrayscale(false);
  UIUtils::SetActive(m_cooldownImage, false);
  UIUtils::SetActive(m_selectedFXGO, false);
  UIUtils::SetActive(m_pendingFXGO, false);
  CombatManager* combat = Current::Combat();
  m_activePower = combat ? combat->Powers().GetPower(a_powerTID) : nullptr;
  if (m_activePower) {
    SpriteDisplayData::UpdateImage(m_portrait, a_spriteTID);
    const int32_t most = m_activePower->ScalingMax();
    m_scalingMax = most > 1 ? most : 0;
    for (size_t i = 0; i < m_numSourcesPips.size(); ++i) {
      UIUtils::SetActive(m_numSourcesPips[i], static_cast<int32_t>(i) < m_scalingMax);
    }
    for (const Ref<SceneObject>& fill : m_numSourcesFill) UIUtils::SetActive(fill, false);
  }
  UIUtils::SetActive(m_selectedImage_Ready, false);
  UIUtils::SetActive(m_selectedImage_NotReady, false);
}

void CombatHUDAbilityButton::OnFrame() {
  UIUtils::SetInteractive(m_button, !IsSomethingDragged());
  if (!m_activePower) return;
  UpdateCooldown();
  UpdateNumSources();
  if (m_isDraggable && m_isBeingDragged && Input::Held()) MoveTargetIndicators();
}

// --- Display ---

void CombatHUDAbilityButton::UpdateCooldown() {
  if (!m_activePower) return;
  const bool isCooling = m_cooldownImage && m_cooldownImage->Owner().Active();
  if (!m_activePower->HasSources()) {
    UIUtils::SetActive(m_cooldownImage, false);
    SetGrayscale(true);
    SetCooldownPercent(0);
    if (!m_selected) return;
    UIUtils::SetActive(m_selectedFXGO, false);
    UIUtils::SetActive(m_pendingFXGO, false);
    if (PowerButtons* powers = Screens::Powers()) powers->DeselectPower();
    AbilityDeselected();
    return;
  }
  SetGrayscale(false);
  if (!m_activePower->IsReady()) {
    UIUtils::SetActive(m_cooldownImage, true);
    SetCooldownPercent(m_activePower->Progress().ToFloat());
  } else if (isCooling) {
    UIUtils::SetActive(m_cooldownImage, false);
    // Cooldowns continue after the fight.
    const CombatManager* combat = Current::Combat();
    const TownClientManager* town = TownClientManager::Instance();
    if (combat && combat->InCombat() && town && AudioManager::HasInstance()) {
      AudioManager::Instance()->Play(town->m_powerAvailableSound);
    }
  }
}

void CombatHUDAbilityButton::UpdateNumSources() {
  const size_t sources = m_activePower->AbilitySources().size();
  for (size_t i = 0; i < m_numSourcesFill.size() && static_cast<int32_t>(i) < m_scalingMax; ++i) {
    UIUtils::SetActive(m_numSourcesFill[i], i < sources);
  }
}

void CombatHUDAbilityButton::SetCooldownPercent(float a_progress) {
  if (m_cooldownImage) m_cooldownImage->SetFillAmount(1 - a_progress);
}

void CombatHUDAbilityButton::SetGrayscale(bool a_isGray) {
  if (a_isGray == m_isGray) return;
  m_isGray = a_isGray;
  const Ref<Material> material = a_isGray && Screens::Looks() ? Screens::Looks()->GrayMaterial() : nullptr;
  if (m_background) m_background->SetMaterial(material);
  if (m_portrait) m_portrait->SetMaterial(material);
  if (!a_isGray) UIUtils::SetTrigger(m_buttonReadyAnimator, "Ready");
}

// --- Selecting the power ---

bool CombatHUDAbilityButton::NotifyIfUnusable() const {
  using MsgType = HUDFloatyTxt::MsgType;
  if (!m_activePower->HasSources()) {
    FightNotices::Show(New<LocalizationText>("Combat", "AbilityRequiresUnits"), 2, MsgType::COMBAT_ABILITY_NEEDS_UNIT);
    return true;
  }
  if (!m_activePower->IsReady()) {
    FightNotices::Show(New<LocalizationText>("Combat", "AbilityOnCooldown"), 2, MsgType::COMBAT_ABILITY_ON_COOLDOWN);
    return true;
  }
  return false;
}

void CombatHUDAbilityButton::OnSelected(bool a_tryActivateInstant) {
  if (!m_activePower || !Screens::Powers() || IsSomethingDragged() || NotifyIfUnusable()) return;
  const CombatManager* combat = Current::Combat();
  if (!combat || !combat->InCombat()) return;  // after the fight, powers are ready until the army bar disappears
  Screens::Powers()->DeselectPower();
  Screens::Fight()->DeselectCitizen();
  if (m_activePower->Template->IsInstant() && a_tryActivateInstant) {
    if (Screens::Powers()->OnActivatedPower(*m_activePower, FixedVector3(), false)) UpdateCooldown();
    ReselectLastCitizen();
  } else {
    AbilitySelected();
    UIUtils::SetActive(m_pendingFXGO, true);
    Screens::Powers()->OnSelectedPower(this);
  }
  UIUtils::SetActive(m_selectedFXGO, false);  // restarts the animation
  UIUtils::SetActive(m_selectedFXGO, true);
}

void CombatHUDAbilityButton::AbilitySelected() {
  UIUtils::SetActive(m_selectedImage_Ready, !m_isGray);
  UIUtils::SetActive(m_selectedImage_NotReady, m_isGray);
  UIUtils::SetBool(m_animator, "Selected", true);
  UIUtils::SetBool(m_animator, "InitialSelection", true);
  m_selected = true;
  del_selected.Raise(true, m_activePower->Template->TemplateID());
}

void CombatHUDAbilityButton::AbilityDeselected() {
  const bool isFramed = (m_selectedImage_Ready && m_selectedImage_Ready->Active()) ||
                        (m_selectedImage_NotReady && m_selectedImage_NotReady->Active());
  if (isFramed) {
    UIUtils::SetActive(m_selectedImage_Ready, false);
    UIUtils::SetActive(m_selectedImage_NotReady, false);
    if (InputManager::HasInstance()) InputManager::Instance()->DeselectPower();
    if (m_activePower) del_selected.Raise(false, m_activePower->Template->TemplateID());
  }
  if (m_selected && m_battleSquadEntry) m_battleSquadEntry->SetRaised(false);
  UIUtils::SetActive(m_pendingFXGO, false);
  UIUtils::SetBool(m_animator, "Selected", false);
  UIUtils::SetBool(m_animator, "InitialSelection", true);
  m_selected = false;
}

void CombatHUDAbilityButton::AbilityActivated() {
  UpdateCooldown();
  ReselectLastCitizen();
}

void CombatHUDAbilityButton::ReselectLastCitizen() {
  AbilityDeselected();
  if (m_battleSquadEntry) m_battleSquadEntry->SetRaised(false);
  if (FightScreens* fight = Screens::Fight()) fight->ReselectLastCitizen();
  UIUtils::SetActive(m_pendingFXGO, false);
}

// --- Aiming the power ---

void CombatHUDAbilityButton::OnDragBegin(PointerData& /*a_data*/) {
  const CombatManager* combat = Current::Combat();
  m_isDraggable = combat && combat->InCombat() && m_activePower && m_activePower->HasSources() &&
                  !m_activePower->Template->IsInstant() && InputManager::HasInstance() && !IsSomethingDragged();
  if (!m_isDraggable) return;
  InputManager::Instance()->ShowingPower();
  m_isBeingDragged = true;
  m_targetIndicators = Shape::InitializeTargetIndicators(m_activePower);
  del_isBeingDragged.Raise(m_activePower->Template->TemplateID());
  OnSelected(false);
  if (m_targetIndicators.empty() || m_targetIndicators.front()->ShapeObjects().empty()) return;
  InputManager::Instance()->SetExternalDraggedObject(
      m_targetIndicators.front()->ShapeObjects().front().m_shapeObject.Get());
}

void CombatHUDAbilityButton::MoveTargetIndicators() {
  const FixedVector3 place = OnGround(Input::Pointer());
  for (size_t i = m_targetIndicators.size(); i-- > 0;) {
    Shape& shape = *m_targetIndicators[i];
    if (shape.HasUsers()) {
      InputManager::Get().SetExternalDraggedObject(shape.ShapeObjects().front().m_shapeObject.Get());
      shape.UpdatePosition(place.ToVector());
      m_activePower->PreviewPower(*Current::Combat(), New<TargetPositionData>(place));
    } else {
      m_targetIndicators.erase(m_targetIndicators.begin() + static_cast<ptrdiff_t>(i));
      InputManager::Get().StopDragging();
      UIUtils::SetActive(m_selectedFXGO, false);
      UIUtils::SetActive(m_pendingFXGO, false);
    }
  }
}

void CombatHUDAbilityButton::OnDrag(PointerData& a_data) {
  if (!m_isDraggable) return;
  const bool isOverHud = Pointers::Over(a_data.finger);
  for (const Ref<Shape>& shape : m_targetIndicators) {
    for (const UserShape& user : shape->ShapeObjects()) UIUtils::SetActive(user.m_shapeObject, !isOverHud);
  }
}

void CombatHUDAbilityButton::OnDragEnd(PointerData& a_data) {
  if (!m_isDraggable) return;
  if (!a_data.cancelled && !a_data.mayBeTap && !Pointers::Over(a_data.finger)) {
    if (PowerButtons* powers = Screens::Powers()) powers->OnActivatedPower(*m_activePower, OnGround(a_data.at), true);
  } else {
    OnSelected(true);
  }
  EndDrag();
}

// OnDragEnd is not called if the button is disabled during a drag.
void CombatHUDAbilityButton::OnDisabled() {
  if (m_isBeingDragged) EndDrag();
}

void CombatHUDAbilityButton::EndDrag() {
  m_isDraggable = false;
  m_isBeingDragged = false;
  if (InputManager::HasInstance()) InputManager::Instance()->SetExternalDraggedObject(nullptr);
  Destroy();
}

void CombatHUDAbilityButton::Destroy() {
  for (const Ref<Shape>& shape : m_targetIndicators) shape->Destroy();
  m_targetIndicators.clear();
}

}  // namespace qorv
