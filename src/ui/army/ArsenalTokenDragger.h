// Drags cards in the arsenal: from the library to a slot, from one slot to another, or from a slot to a card of the
// library. Only a downward drag picks up a card of the library; other drags scroll the library. A very short drag
// counts as a tap. This component belongs to the same object as the ArsenalTokenEntry or ArsenalSelectedUnitEntry that
// it moves.
#pragma once

#include "engine/routines/Routine.h"
#include "engine/screen/PointerEvents.h"
#include "ui/army/TokenGlide.h"

namespace qorv {

class ArsenalSelectedUnitEntry;
class ArsenalTokenEntry;
class ArsenalUI;
class Button;
class SpecificSoundGroup;

class ArsenalTokenDragger final : public Component, public DragBeginHandler, public DragHandler, public DragEndHandler {
  QORV_TYPE(ArsenalTokenDragger, Component)
 public:
  // Set by a tutorial step. If true, the button of a card stays disabled after the card was dragged.
  static inline bool m_blockButtonReactivate = false;

  ArsenalTokenDragger();
  ~ArsenalTokenDragger() override;

  // The layer that holds the picture during a drag. If it is null, dragging is disabled.
  void SetOverlayTransform(SceneObject* a_overlay) { m_overlayTransform = a_overlay; }
  bool IsDragging() const { return m_isDragging; }
  ArsenalTokenEntry* GetArsenalTokenEntry() const;  // null if this component belongs to an ArsenalSelectedUnitEntry

  void OnDragBegin(PointerData& a_data) override;
  void OnDrag(PointerData& a_data) override;
  void OnDragEnd(PointerData& a_data) override;

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  bool CanPickUp(const PointerData& a_data) const;
  void PickUp();
  Routine GrowCR();
  void Drop(Vector2 a_pixel);
  void DropFromLibrary(ArsenalTokenEntry& a_card, ArsenalSelectedUnitEntry& a_seat);
  void EndDrag();
  void GlideBack();
  Button* TapButton() const;

  static inline bool s_draggingUnit = false;  // true while any card is being dragged

  // Set by the .tree file.
  bool m_canDragAnyDirection = false;
  Ref<SceneObject> m_viewRectTransform;
  float m_moveTime = 0.2f;
  float m_scaleTime = 0.1f;
  float m_scaleTarget = 1.5f;
  Ref<SpecificSoundGroup> m_beginDragSound;
  Ref<SpecificSoundGroup> m_endDragSound;

  Ref<SceneObject> m_overlayTransform;
  Ref<SceneObject> m_originalParent;  // parent of the picture before the drag
  Ref<ArsenalUI> m_arsenalUI;
  bool m_isDragging = false;
  TokenGlide m_glide;
};

}  // namespace qorv
