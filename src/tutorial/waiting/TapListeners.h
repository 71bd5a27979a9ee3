// Steps that wait until the player taps or drags something. They only listen to controls that exist when the step
// starts.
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

// Waits for a tap on one of the buttons on or below the named objects. Starts when all of them exist.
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

  std::vector<std::string> m_objectNames;  // empty names are ignored

  std::vector<Ref<Button>> m_buttons;
  bool m_buttonHit = false;
};

// Waits for a tap on any control of a screen.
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

  std::string m_panelType;  // the class name of the screen; empty: any screen

  std::vector<Ref<PointerTrigger>> m_eventTriggers;
  std::vector<Ref<Button>> m_buttons;
  std::vector<Ref<Toggle>> m_toggles;
  Ref<PointerEntry> m_eventTriggerEntry;  // shared by all triggers
  Ref<Component> m_uiParent;
  bool m_uiHit = false;
};

// Waits until one of the named cards in the town editor is dragged. Starts when there is a card for each name.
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

// Waits for a tap on the card of a unit or tower in the library of the arsenal.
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
