// Drags a crystal from the grid onto a unit. A drag to the left picks up the crystal; other drags scroll the list.
// After a drop on a unit, the picture stays where it is until the server has responded. This component must be on a
// child of the cell's button, because the child moves with the finger.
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
  static constexpr const char* EQUIP_TAG = "CrystalEquipSlot";  // tag of the bars of units

  static Event<CrystalInstance*> OnStartCrystalDrag;  // also raised by CrystalUnequipDragger
  // May be raised twice for the same drag. Only the first time counts.
  static Event<CrystalInstance*, bool> OnEndCrystalDrag;

  CrystalDragger();
  ~CrystalDragger() override;

  void Init(CrystalEntry* a_crystalUI, SceneObject* a_transform);
  // The layer that holds the picture during a drag. If it is null, dragging is disabled.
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
  // Returns true if a drag in this direction picks up the crystal. a_angle is in degrees: 0 is left, 90 is down.
  virtual bool IsPickUpAngle(float a_angle) const;
  virtual void MovedOver(const Hits& a_below);
  virtual void Drop(const Hits& a_below);

  static float MinAngle();
  static const Visual* FindTagged(const Hits& a_below, const char* a_tag);
  CrystalInstance* Crystal() const;

  Ref<CrystalEntry> m_crystalEntry;

 private:
  void PickUp(const PointerData& a_data);
  void MoveBy(Vector2 a_pixels);
  void ForwardDragToList(PointerData& a_data) const;
  void RequestEquip(const UnitAndEquippedCrystalsEntry& a_bar);

  // Set by the .tree file.
  Ref<SceneObject> m_draggedCrystalTransform;
  float m_scaleTarget = 1;

  bool m_dragging = false;
  Ref<SceneObject> m_overlayTransform;
  Ref<SceneObject> m_originalParent;
  int32_t m_originalOrder = 0;
  Hits m_raycastResults;
  Ref<UnitAndEquippedCrystalsEntry> m_currentEntry;
};

// Drags a crystal to the right to remove it from its unit.
class CrystalUnequipDragger final : public CrystalDragger {
  QORV_TYPE(CrystalUnequipDragger, CrystalDragger)
 public:
  static constexpr float ALLOWED_VERT_ANGLE = 115;
  static constexpr const char* UNEQUIP_TAG = "CrystalUnequipArea";

  static Event<CrystalInstance*, bool> OnEndUnequipCrystalDrag;

  void FinishDrag(bool a_success) override;

 protected:
  bool IsPickUpAngle(float a_angle) const override;
  void MovedOver(const Hits& a_below) override;
  void Drop(const Hits& a_below) override;
};

}  // namespace qorv
