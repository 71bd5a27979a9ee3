// An entry of the army bar that can be dragged onto the battlefield. During the drag, a model of the unit follows the
// finger and shows where it can be deployed. Tutorials may disable CitizenDragIcon.
#pragma once

#include <optional>

#include "engine/screen/PointerEvents.h"
#include "ui/combat/BattleSquadEntry.h"

namespace qorv {

class CitizenGroundMarkerBehavior;
class DraggableBattleSquadEntry;
class InWorld_CombatDragInfo;
class TintCurveBehaviour;
class UnitOffsetSettings;

// Handles touches on the portrait.
class CitizenDragIcon final : public Component,
                              public PointerDownHandler,
                              public DragBeginHandler,
                              public DragHandler,
                              public DragEndHandler {
  QORV_TYPE(CitizenDragIcon, Component)
 public:
  int32_t GetCitTemplateID() const;  // -1 if none

  void OnPointerDown(PointerData& a_data) override;
  void OnDragBegin(PointerData& a_data) override;
  void OnDrag(PointerData& a_data) override;
  void OnDragEnd(PointerData& a_data) override;
  void OnDisabled() override;

 private:
  Ref<DraggableBattleSquadEntry> m_draggableBattleSquadEntry;
  bool m_dragging = false;
};

class DraggableBattleSquadEntry final : public BattleSquadEntry {
  QORV_TYPE(DraggableBattleSquadEntry, BattleSquadEntry)
 public:
  Event<> del_unitDropped;  // raised when the unit has been deployed

  DraggableBattleSquadEntry();
  ~DraggableBattleSquadEntry() override;

  void OnCitizenIconBeginDrag(PointerData& a_data);
  void OnCitizenIconDrag(PointerData& a_data);
  void OnCitizenIconEndDrag(PointerData& a_data);
  void DisplayCombatDragInfo();
  void DeploymentAreasUpdated();
  void CancelIconDrag();

  void Cleanup() override { CleanupDragState(); }
  void HandleCombatEnding() override { CancelIconDrag(); }
  void OnDestroyed() override;

 private:
  void ShowPreview(Vector2 a_pixel);
  void MakePreview();
  bool Drop(const PointerData& a_data);
  void CleanupDragState();

  bool m_isDraggable = false;
  std::optional<Vector2> m_lastDragPos;  // display pixels
  Ref<UnitOffsetSettings> m_citizenObject;
  Ref<TintCurveBehaviour> m_citizenTintCurveBehavior;
  Ref<SceneObject> m_citizenShadow;
  Ref<CitizenGroundMarkerBehavior> m_groundMarker;
  Ref<InWorld_CombatDragInfo> m_combatDragInfo;
  bool m_deployed = false;
};

}  // namespace qorv
