// Takes a token of the arsenal by a finger: from the library onto a seat, from a seat onto another one or back onto a
// card of the library. Only a drag that leads down picks up; all others scroll the library. Sits beside the card or the
// seat, below which the button and the picture lie.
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
  // A tutorial switched the buttons of the cards off: the end of a drag leaves them so.
  static inline bool m_blockButtonReactivate = false;

  ArsenalTokenDragger();
  ~ArsenalTokenDragger() override;

  // The layer that holds what is dragged; without one nothing is picked up here.
  void SetOverlayTransform(SceneObject* a_overlay) { m_overlayTransform = a_overlay; }
  bool IsDragging() const { return m_isDragging; }
  ArsenalTokenEntry* GetArsenalTokenEntry() const;  // the card beside it; none on a seat

  void OnDragBegin(PointerData& a_data) override;
  void OnDrag(PointerData& a_data) override;
  void OnDragEnd(PointerData& a_data) override;

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  bool PicksUp(const PointerData& a_data) const;
  void PickUp();
  Routine GrowCR();
  void Drop(Vector2 a_pixel);
  void DropFromLibrary(ArsenalTokenEntry& a_card, ArsenalSelectedUnitEntry& a_seat);
  void PutDown();
  void GlideBack();
  Button* TapButton() const;

  static inline bool s_draggingUnit = false;  // by whichever finger

  // Set in the tree.
  bool m_canDragAnyDirection = false;
  Ref<SceneObject> m_viewRectTransform;
  float m_moveTime = 0.2f;
  float m_scaleTime = 0.1f;
  float m_scaleTarget = 1.5f;
  Ref<SpecificSoundGroup> m_beginDragSound;
  Ref<SpecificSoundGroup> m_endDragSound;

  Ref<SceneObject> m_overlayTransform;
  Ref<SceneObject> m_originalParent;  // home of the picture
  Ref<ArsenalUI> m_arsenalUI;
  bool m_isDragging = false;
  TokenGlide m_glide;
};

}  // namespace qorv
