/*
 * Turns taps and drags on existing controls into flags that the tutorial can poll. CanStart checks
 * that the controls are there, Start clears the flag and subscribes to their events, a handler
 * sets the flag, and CheckResult reports success once it is set. CleanUp must follow, since it
 * removes the subscriptions and clears the flag for the next use. The controls are held as Refs
 * that can turn empty while a step runs, so CleanUp tests them before it unsubscribes.
 */
#include "tutorial/waiting/TapListeners.h"

#include <algorithm>

#include "engine/screen/Button.h"
#include "engine/screen/PointerTrigger.h"
#include "engine/screen/Toggle.h"
#include "foundation/types/Describe.h"
#include "foundation/types/Types.h"
#include "platform/scene/GameObject_Extension.h"
#include "tutorial/TutorialTargets.h"
#include "tutorial/blocking/NamedParts.h"
#include "ui/army/ArsenalTokenEntry.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/Screens.h"
#include "ui/flow/BuildingPanels.h"
#include "ui/town/TownEditEntry.h"
#include "ui/town/TownEditHUDUI.h"

namespace qorv {

QORV_DESCRIBE(ButtonListenAction) {
  QORV_FIELDS(m_objectNames);
}
QORV_DESCRIBE(ListenForAnyUITapAction) {
  QORV_FIELDS(m_panelType);
}
QORV_DESCRIBE(ListenForBldgCardDragAction) {
  QORV_FIELDS(m_cardNames);
}
QORV_DESCRIBE(ListenForUnitManagementTapAction) {
  QORV_FIELDS(m_unitID, m_unitType);
}

// Converts the raw pointers of a search into Refs, so that CleanUp can tell which controls still
// exist.
template <class T>
static std::vector<Ref<T>> RefsOf(const std::vector<T*>& a_objects) {
  return std::vector<Ref<T>>(a_objects.begin(), a_objects.end());
}

// --- ButtonListenAction ---

ButtonListenAction::ButtonListenAction() = default;
ButtonListenAction::~ButtonListenAction() = default;

bool ButtonListenAction::CanStart() {
  return AreAllThere<Button>(m_objectNames);
}
void ButtonListenAction::Start() {
  m_buttonHit = false;
  // Searches by name again, as CanStart merely tests for presence and stores nothing.
  for (Button* button : FindAllNamed<Button>(m_objectNames)) AddButton(button);
}
void ButtonListenAction::AddButton(Button* a_button) {
  // A button can be found twice, for example if one named object lies below another. Keeping it
  // once means one subscription, which matches the single Remove in CleanUp.
  if (std::ranges::find(m_buttons, a_button) != m_buttons.end()) return;
  m_buttons.push_back(a_button);
  a_button->onClick.Add(this, &ButtonListenAction::OnButtonClicked);
}
void ButtonListenAction::CleanUp() {
  // The exchange empties m_buttons before the loop, so a second CleanUp finds nothing to remove.
  for (const Ref<Button>& button : std::exchange(m_buttons, {})) {
    if (button) button->onClick.Remove(this, &ButtonListenAction::OnButtonClicked);
  }
  m_buttonHit = false;
}

// --- ListenForAnyUITapAction ---

ListenForAnyUITapAction::ListenForAnyUITapAction() = default;
ListenForAnyUITapAction::~ListenForAnyUITapAction() = default;

// Searches depth first and returns the first match, testing an object before its children. A
// hidden object ends the search in its whole branch, so a panel that exists but is not shown is
// not found.
static Component* FindShown(const SceneObject& a_object, const TypeInfo& a_type) {
  if (!a_object.Shown()) return nullptr;
  if (Component* found = a_object.Get(a_type)) return found;
  for (int i = 0; i < a_object.ChildCount(); ++i) {
    if (Component* found = FindShown(*a_object.Child(i), a_type)) return found;
  }
  return nullptr;
}
bool ListenForAnyUITapAction::CanStart() {
  MainUICanvas* canvas = MainUICanvas::Instance();
  // Without a panel type the canvas itself becomes the parent, so controls of any screen count.
  // Without a canvas the result is false.
  if (m_panelType.empty() || !canvas) {
    m_uiParent = canvas;
    return canvas;
  }
  const TypeInfo* type = Types::Find(m_panelType);
  // The name must belong to a known type derived from Component, because FindShown asks scene
  // objects for a component of that type. Otherwise the step does not start.
  if (!type || !type->Is(Component::StaticType())) return false;
  m_uiParent = FindShown(canvas->Owner(), *type);
  return m_uiParent != nullptr;
}
void ListenForAnyUITapAction::Start() {
  m_uiHit = false;
  if (!m_uiParent) return;
  const SceneObject& parent = m_uiParent->Owner();
  // These lists are a snapshot. Controls created below the parent later are not listened to, and
  // CleanUp relies on the same lists to unsubscribe.
  m_buttons = RefsOf(parent.GetAllInChildren<Button>());
  m_toggles = RefsOf(parent.GetAllInChildren<Toggle>());
  m_eventTriggers = RefsOf(parent.GetAllInChildren<PointerTrigger>());

  for (const Ref<Button>& button : m_buttons) button->onClick.Add(this, &ListenForAnyUITapAction::OnUIClicked);
  for (const Ref<Toggle>& toggle : m_toggles) toggle->onChanged.Add(this, &ListenForAnyUITapAction::OnToggleClicked);
  // Triggers hold lists of entries instead of one event, so a single entry is created and added to
  // the triggers found. It reacts to the press itself, while buttons report through onClick.
  m_eventTriggerEntry = New<PointerEntry>(PointerEvent::PointerDown);
  m_eventTriggerEntry->onEvent.Add(this, &ListenForAnyUITapAction::OnPointerDown);
  for (const Ref<PointerTrigger>& trigger : m_eventTriggers) trigger->entries.push_back(m_eventTriggerEntry);
}
void ListenForAnyUITapAction::CleanUp() {
  for (const Ref<Button>& button : std::exchange(m_buttons, {})) {
    if (button) button->onClick.Remove(this, &ListenForAnyUITapAction::OnUIClicked);
  }
  for (const Ref<Toggle>& toggle : std::exchange(m_toggles, {})) {
    if (toggle) toggle->onChanged.Remove(this, &ListenForAnyUITapAction::OnToggleClicked);
  }
  for (const Ref<PointerTrigger>& trigger : std::exchange(m_eventTriggers, {})) {
    // Erasing compares with m_eventTriggerEntry, so this has to happen before the member is set to
    // null below. Other entries of the trigger stay in place.
    if (trigger) std::erase(trigger->entries, m_eventTriggerEntry);
  }
  // Break the reference cycle between the entry and this step.
  if (m_eventTriggerEntry) m_eventTriggerEntry->onEvent.Clear();
  m_eventTriggerEntry = nullptr;
  m_uiParent = nullptr;
  m_uiHit = false;
}

// --- ListenForBldgCardDragAction ---

ListenForBldgCardDragAction::ListenForBldgCardDragAction() = default;
ListenForBldgCardDragAction::~ListenForBldgCardDragAction() = default;

// Gathers the matching cards in m_foundCards and leaves subscribing to Start. The town editor has
// to be running, and a single name without a card makes the whole call fail.
bool ListenForBldgCardDragAction::CanStart() {
  const TownEditHUDUI* editor = Screens::Buildings() ? Screens::Buildings()->TownEditHUD() : nullptr;
  if (!editor || !editor->Running()) return false;
  m_foundCards.clear();
  for (const std::string& name : m_cardNames) {
    // The size before the search shows whether this name added anything. If the first name yields
    // 2 cards and the second none, the size stays 2, the list is cleared and the step does not
    // start.
    const size_t before = m_foundCards.size();
    // Unlike in other steps, the content contains the names of instances, with "(Clone)".
    std::ranges::copy_if(editor->Cards(), std::back_inserter(m_foundCards), [&name](const Ref<TownEditEntry>& a_card) {
      // The name "Farm(Clone)" fits a card called "Farm(Clone)" or "Farm", whereas the name "Farm"
      // fits just "Farm".
      return a_card && (a_card->Name() == name || a_card->Name() + "(Clone)" == name);
    });
    if (m_foundCards.size() > before) continue;
    m_foundCards.clear();
    return false;
  }
  return true;
}
void ListenForBldgCardDragAction::Start() {
  m_cardDragged = false;
  // Moves the cards out of m_foundCards; from here on m_cards lists those with a subscription. A
  // card may have been destroyed since CanStart, hence the test.
  for (const Ref<TownEditEntry>& card : std::exchange(m_foundCards, {})) {
    if (card) AddCard(card.Get());
  }
}
void ListenForBldgCardDragAction::AddCard(TownEditEntry* a_card) {
  // Two names can match the same card, such as "Farm" and "Farm(Clone)" for a card called "Farm".
  // It is subscribed once.
  if (std::ranges::find(m_cards, a_card) != m_cards.end()) return;
  m_cards.push_back(a_card);
  a_card->del_cardDragged.Add(this, &ListenForBldgCardDragAction::CardDragged);
}
void ListenForBldgCardDragAction::CleanUp() {
  for (const Ref<TownEditEntry>& card : std::exchange(m_cards, {})) {
    if (card) card->del_cardDragged.Remove(this, &ListenForBldgCardDragAction::CardDragged);
  }
  m_cardDragged = false;
}

// --- ListenForUnitManagementTapAction ---

ListenForUnitManagementTapAction::ListenForUnitManagementTapAction() = default;
ListenForUnitManagementTapAction::~ListenForUnitManagementTapAction() = default;

bool ListenForUnitManagementTapAction::CanStart() {
  // The flag selects between towers and units, so m_unitID is looked up among towers only if
  // m_unitType is Tower.
  m_unit = TutorialTargets::InLibrary(m_unitID, m_unitType == LockUnitViewsAction::UnitType::Tower);
  return m_unit != nullptr;
}
void ListenForUnitManagementTapAction::Start() {
  m_unitTapped = false;
  if (m_unit) m_unit->del_elementClicked.Add(this, &ListenForUnitManagementTapAction::UnitTapped);
}
void ListenForUnitManagementTapAction::CleanUp() {
  m_unitTapped = false;
  // Unsubscribes while m_unit still points to the card; after the reset below there would be
  // nothing to remove the handler from.
  if (m_unit) m_unit->del_elementClicked.Remove(this, &ListenForUnitManagementTapAction::UnitTapped);
  m_unit = nullptr;
}

}  // namespace qorv
