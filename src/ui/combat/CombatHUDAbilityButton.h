// The button of a unit's power in the army bar. It displays how many units provide the power, and when it is ready
// again. A tap selects the power for the next tap on the battlefield, or uses it immediately; a drag aims it.
#pragma once

#include <vector>

#include "engine/screen/PointerEvents.h"
#include "foundation/events/Event.h"

namespace qorv {

class Animator;
class BattleSquadEntry;
class Button;
class CombatPower;
class Picture;
class Shape;

class CombatHUDAbilityButton final : public Component,
                                     public DragBeginHandler,
                                     public DragHandler,
                                     public DragEndHandler {
  QORV_TYPE(CombatHUDAbilityButton, Component)
 public:
  static Event<int32_t> del_isBeingDragged;  // template id of the power
  static Event<bool, int32_t> del_selected;  // true if selected; template id of the power

  CombatHUDAbilityButton();
  ~CombatHUDAbilityButton() override;

  void Initialize(int32_t a_powerTID, int32_t a_spriteTID);
  const Ref<CombatPower>& ActivePower() const { return m_activePower; }  // null if the fight does not define this power
  const Ref<qorv::BattleSquadEntry>& BattleSquadEntry() const { return m_battleSquadEntry; }
  void SetBattleSquadEntry(Ref<qorv::BattleSquadEntry> a_entry);
  bool IsDragged() const { return m_isBeingDragged; }
  void SetIsDragged(bool a_isDragged) { m_isBeingDragged = a_isDragged; }

  void AbilitySelected();
  void AbilityDeselected();
  void AbilityActivated();
  void ReselectLastCitizen();
  void UpdateCooldown();
  void UpdateNumSources();
  void SetCooldownPercent(float a_progress);
  bool IsGrayscale() const { return m_isGray; }
  void SetGrayscale(bool a_isGray);
  void Destroy();  // destroys the target indicators

  // Selects the power. If a_tryActivateInstant is true, a power without a target is used immediately. Called when the
  // button is tapped, and when a drag begins or ends on the HUD.
  void OnSelected(bool a_tryActivateInstant);

  void OnCreated() override;
  void OnFrame() override;
  void OnDisabled() override;
  void OnDragBegin(PointerData& a_data) override;
  void OnDrag(PointerData& a_data) override;
  void OnDragEnd(PointerData& a_data) override;

 private:
  bool NotifyIfUnusable() const;
  void MoveTargetIndicators();
  void EndDrag();

  Ref<Picture> m_background;
  Ref<Picture> m_portrait;
  Ref<Picture> m_cooldownImage;
  Ref<SceneObject> m_selectedImage_Ready;
  Ref<SceneObject> m_selectedImage_NotReady;
  Ref<Animator> m_animator;
  Ref<Animator> m_buttonReadyAnimator;
  Ref<SceneObject> m_selectedFXGO;
  Ref<SceneObject> m_pendingFXGO;
  Ref<Button> m_button;
  std::vector<Ref<SceneObject>> m_numSourcesPips;  // one per unit that can increase the power
  std::vector<Ref<SceneObject>> m_numSourcesFill;

  Ref<CombatPower> m_activePower;
  Ref<qorv::BattleSquadEntry> m_battleSquadEntry;
  bool m_isDraggable = false;
  bool m_isBeingDragged = false;
  int32_t m_scalingMax = 0;
  std::vector<Ref<Shape>> m_targetIndicators;
  bool m_selected = false;
  bool m_isGray = false;
};

}  // namespace qorv
