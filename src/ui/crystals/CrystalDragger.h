// Drags a crystal out of the grid onto a unit. A finger that moves left takes the crystal, any other way it scrolls the
// list. What is dragged lies on the screen itself until the drop was answered. It sits on the part of the card that
// moves, below the card's button.
#pragma once

#include <vector>

#include "engine/screen/PointerEvents.h"
#include "foundation/events/Event.h"

namespace qorv {

class CrystalEntry;
class CrystalInstance;
class UnitAndEquippedCrystalsEntry;

class CrystalDragger : public Component, public DragBeginHandler, public DragHandler, public DragEndHandler {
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
  // Where it lies while it is dragged; none: it can't be dragged.
  void SetOverlayTransform(SceneObject* a_transform) { m_overlayTransform = a_transform; }
  void OnCrystalEquipped(bool a_success);
  void FinishMove();
  virtual void FinishDrag(bool a_success);

  void OnEnabled() override;
  void OnDisabled() override;
  void OnDragBegin(PointerData& a_data) override;
  void OnDrag(PointerData& a_data) override;
  void OnDragEnd(PointerData& a_data) override;

 protected:
  using Hits = std::vector<Visual*>;  // front to back
  // a_angle: 0 to the left, 90 down.
  virtual bool Takes(float a_angle) const;
  virtual void MovedOver(const Hits& a_below);
  virtual void Drop(const Hits& a_below);

  static float MinAngle();
  static const Visual* FindTagged(const Hits& a_below, const char* a_tag);
  CrystalInstance* Crystal() const;

  Ref<CrystalEntry> m_crystalEntry;

 private:
  void Take(const PointerData& a_data);
  void MoveBy(Vector2 a_pixels);
  void LeaveToList(PointerData& a_data) const;
  void RequestEquip(const UnitAndEquippedCrystalsEntry& a_bar);

  // Set in the tree.
  Ref<SceneObject> m_draggedCrystalTransform;
  float m_scaleTarget = 1;

  bool m_dragging = false;
  Ref<SceneObject> m_overlayTransform;
  Ref<SceneObject> m_originalParent;
  int32_t m_originalOrder = 0;
  Hits m_raycastResults;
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

 protected:
  bool Takes(float a_angle) const override;
  void MovedOver(const Hits& a_below) override;
  void Drop(const Hits& a_below) override;
};

}  // namespace qorv
