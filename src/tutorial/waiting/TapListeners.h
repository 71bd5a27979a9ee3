// Steps that wait until the player has touched what a popup shows him. Only what is there when the step starts counts,
// and only what happens from then on.
#pragma once

#include <string>
#include <vector>

#include "tutorial/StatefulAction.h"
#include "tutorial/blocking/LockUnitViewsAction.h"

namespace qorv {

class ArsenalTokenEntry;
class Button;
class Component;
class PointerData;
class PointerEntry;
class PointerTrigger;
class Toggle;
class TownEditEntry;

// One of the buttons on or below the objects of these names. It starts when all are there.
class ButtonListenAction : public StatefulAction {
  QORV_TYPE(ButtonListenAction, StatefulAction)
 public:
  ButtonListenAction();
  ~ButtonListenAction() override;

  bool CanStart() override;
  void Start() override;
  ActionResult CheckResult(GameInstance*) override { return m_buttonHit ? Succeeded : InProgress; }
  void CleanUp() override;

 private:
  void AddButton(Button* a_button);
  void OnButtonClicked() { m_buttonHit = true; }

  std::vector<std::string> m_objectNames;  // empty ones do not count

  std::vector<Ref<Button>> m_buttons;
  bool m_buttonHit = false;
};

// Anything that takes taps on a screen.
class ListenForAnyUITapAction : public StatefulAction {
  QORV_TYPE(ListenForAnyUITapAction, StatefulAction)
 public:
  ListenForAnyUITapAction();
  ~ListenForAnyUITapAction() override;

  bool CanStart() override;
  void Start() override;
  ActionResult CheckResult(GameInstance*) override { return m_uiHit ? Succeeded : InProgress; }
  void CleanUp() override;

 private:
  void OnUIClicked() { m_uiHit = true; }
  void OnToggleClicked(bool) { m_uiHit = true; }
  void OnPointerDown(PointerData*) { m_uiHit = true; }

  std::string m_panelType;  // the screen's class; empty: all that is shown

  std::vector<Ref<PointerTrigger>> m_eventTriggers;
  std::vector<Ref<Button>> m_buttons;
  std::vector<Ref<Toggle>> m_toggles;
  Ref<PointerEntry> m_eventTriggerEntry;  // the same in all triggers
  Ref<Component> m_uiParent;
  bool m_uiHit = false;
};

// One of the cards of the town's editor is dragged. It starts when each name has a card.
class ListenForBldgCardDragAction : public StatefulAction {
  QORV_TYPE(ListenForBldgCardDragAction, StatefulAction)
 public:
  ListenForBldgCardDragAction();
  ~ListenForBldgCardDragAction() override;

  bool CanStart() override;
  void Start() override;
  ActionResult CheckResult(GameInstance*) override { return m_cardDragged ? Succeeded : InProgress; }
  void CleanUp() override;

 private:
  void AddCard(TownEditEntry* a_card);
  void CardDragged(TownEditEntry*) { m_cardDragged = true; }

  std::vector<std::string> m_cardNames;

  std::vector<Ref<TownEditEntry>> m_foundCards;
  std::vector<Ref<TownEditEntry>> m_cards;
  bool m_cardDragged = false;
};

// A unit or tower in the arsenal's library.
class ListenForUnitManagementTapAction : public StatefulAction {
  QORV_TYPE(ListenForUnitManagementTapAction, StatefulAction)
 public:
  ListenForUnitManagementTapAction();
  ~ListenForUnitManagementTapAction() override;

  bool CanStart() override;
  void Start() override;
  ActionResult CheckResult(GameInstance*) override { return m_unitTapped ? Succeeded : InProgress; }
  void CleanUp() override;

 private:
  void UnitTapped(ArsenalTokenEntry*) { m_unitTapped = true; }

  int32_t m_unitID = 0;
  LockUnitViewsAction::UnitType m_unitType = LockUnitViewsAction::UnitType::Citizen;

  Ref<ArsenalTokenEntry> m_unit;
  bool m_unitTapped = false;
};

}  // namespace qorv
