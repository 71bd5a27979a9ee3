// Drags a crystal out of the grid onto a unit. A finger that moves left takes the crystal, any other way it scrolls the
// list. What is dragged lies on the screen itself until the drop was answered.
#pragma once

#include <vector>

#include "engine/screen/PointerEvents.h"
#include "foundation/events/Event.h"

namespace qorv {

class Button;
class CrystalEntry;
class CrystalInstance;
class ScrollView;
class UnitAndEquippedCrystalsEntry;
class Visual;

class CrystalDragger : public Component,
                       public DragReadyHandler,
                       public DragBeginHandler,
                       public DragHandler,
                       public DragEndHandler {
  QORV_TYPE(CrystalDragger, Component)
 public:
  static constexpr float MIN_VERT_ANGLE = -90;  // degrees
  static constexpr float MAX_VERT_ANGLE = 90;
  static constexpr const char* EQUIP_TAG = "CrystalEquipSlot";  // of bars of units

  static Event<CrystalInstance*> OnStartCrystalDrag;  // of both kinds
  // Often told twice: the first time counts.
  static Event<CrystalInstance*, bool> OnEndCrystalDrag;

  CrystalDragger();
  ~CrystalDragger() override;

  void Init(CrystalEntry* a_crystalUI, SceneObject* a_transform);
  // None: nothing can be dragged.
  void SetOverlayTransform(SceneObject* a_transform) { m_overlayTransform = a_transform; }
  void OnCrystalEquipped(bool a_success);
  void FinishMove();
  virtual void FinishDrag(bool a_success);

  void OnEnabled() override;
  void OnDragReady(PointerData& a_data) override;
  void OnDragBegin(PointerData& a_data) override;
  void OnDrag(PointerData& a_data) override;
  void OnDragEnd(PointerData& a_data) override;

 protected:
  virtual bool Takes(float a_angle) const;
  virtual void MovedOver(const std::vector<Visual*>& a_below);
  virtual void Drop(const std::vector<Visual*>& a_below);

  static const Visual* FindTagged(const std::vector<Visual*>& a_below, const char* a_tag);
  CrystalInstance* Crystal() const;

  Ref<CrystalEntry> m_crystalEntry;

 private:
  void Take();
  void LeaveToList(PointerData& a_data);
  Button* TapTarget() const;
  void RequestEquip(UnitAndEquippedCrystalsEntry& a_bar);

  // Set in the tree.
  Ref<SceneObject> m_draggedCrystalTransform;
  float m_scaleTarget = 1;

  bool m_dragging = false;
  bool m_allowDrag = true;
  Ref<SceneObject> m_overlayTransform;
  Ref<SceneObject> m_originalParent;
  Ref<ScrollView> m_parentScrollRect;
  Vector2 m_touchDownPosition;
  std::vector<Visual*> m_raycastResults;
  Ref<UnitAndEquippedCrystalsEntry> m_currentEntry;
};

// Drags a crystal off its unit, to the right.
class CrystalUnequipDragger final : public CrystalDragger {
  QORV_TYPE(CrystalUnequipDragger, CrystalDragger)
 public:
  static constexpr float ALLOWED_VERT_ANGLE = 115;
  static constexpr const char* UNEQUIP_TAG = "CrystalUnequipArea";

  static Event<CrystalInstance*, bool> OnEndUnequipCrystalDrag;

  void FinishDrag(bool a_success) override;
  void OnDragEnd(PointerData& a_data) override;

 protected:
  bool Takes(float a_angle) const override;
  void MovedOver(const std::vector<Visual*>& a_below) override;
  void Drop(const std::vector<Visual*>& a_below) override;
};

}  // namespace qorv
