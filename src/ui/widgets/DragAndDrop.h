// Things that a finger takes from one place of a screen to another: a card into a seat, a crystal into a slot.
//
// The card has a Draggable. While it is dragged it lies above everything else of its screen, and its place stays free.
// Then it goes home in any case: what a drop changes are the records, and the screen shows them anew.
//
// The seat has a component that is a DropHandler:
//
//   class ArmySeat final : public Component, public DropHandler {
//     bool TakesDrop(const Draggable& a_card) const override { return a_card.Get<UnitCard>() && !m_isLocked; }
//     void OnDrop(Draggable& a_card) override { m_screen->Seat(a_card.Get<UnitCard>()->Token(), m_index); }
//     void OnDragOver(Draggable* a_card) override { m_glow->SetActive(a_card); }
#pragma once

#include "engine/content/BoundEvent.h"
#include "engine/routines/Routine.h"
#include "engine/screen/PointerEvents.h"
#include "engine/screen/ScreenRect.h"

namespace qorv {

class Draggable;
class ScrollView;

struct DropHandler {
  virtual bool TakesDrop(const Draggable& /*a_card*/) const { return true; }
  virtual void OnDrop(Draggable& a_card) = 0;
  // It would be dropped here now; none: no longer.
  virtual void OnDragOver(Draggable* /*a_card*/) {}
};

// In a list the drags that scroll it are the list's own, unless the finger rested on the card first.
class Draggable final : public Component,
                        public DragReadyHandler,
                        public DragBeginHandler,
                        public DragHandler,
                        public DragEndHandler {
  QORV_TYPE(Draggable, Component)
 public:
  Draggable();
  ~Draggable() override;

  BoundEvent<> onTaken;
  // After it came to lie at its place again. True: somebody took the drop.
  BoundEvent<bool> onHome;

  bool IsDragged() const { return m_isHeld; }
  // Lets go of it, as if the system had taken the finger away.
  void GoHome();

  void OnDisabled() override;
  void OnDragReady(PointerData& a_data) override;
  void OnDragBegin(PointerData& a_data) override;
  void OnDrag(PointerData& a_data) override;
  void OnDragEnd(PointerData& a_data) override;

 private:
  ScrollView* ListThatScrolls(Vector2 a_way) const;
  void Take(const PointerData& a_data);
  void MoveTo(Vector2 a_pixel);
  void LookBelow(Vector2 a_pixel);
  DropHandler* Below() const;
  Routine WatchPlaceCR();
  Routine GlideCR();
  void Settle(bool a_isDropped);

  bool m_isHeld = false;
  int m_finger = 0;
  double m_pressedAt = 0;
  Ref<SceneObject> m_hand;   // holds it above the others
  Ref<SceneObject> m_place;  // keeps its place free
  Vector2 m_grip;            // from the finger to its middle
  Ref<Component> m_below;    // where it would be dropped

  // How its rectangle was held at home.
  Vector2 m_anchorMin;
  Vector2 m_anchorMax;
  Vector2 m_at;
  Vector2 m_sizeDelta;
};

}  // namespace qorv
