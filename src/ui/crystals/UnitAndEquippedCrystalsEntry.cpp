/*
 * Draws the bar of one unit from an EquipBarData and connects its slots with
 * CrystalInventoryUnitPanel. RefreshView() stores both, takes slot views from the panel's pool if
 * the bar has none, and then fills in crystals, rating and portrait; Clear() returns the views to
 * the pool. The slot selected in this bar lives in the data, while the highlighted column and the
 * selected or dragged crystal are asked of the panel each time. Taps travel from slot to bar to
 * panel. RefreshView() must come first, as many functions use m_parent without a check.
 */
#include "ui/crystals/UnitAndEquippedCrystalsEntry.h"

#include <algorithm>

#include "engine/animation/Animator.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/Picture.h"
#include "engine/screen/Visual.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"
#include "localisation/LocSettings.h"
#include "localisation/LocalizationText.h"
#include "simulation/economy/crystals/CrystalAttributeData.h"
#include "simulation/economy/crystals/CrystalInstance.h"
#include "simulation/economy/crystals/CrystalPropertyModifier.h"
#include "simulation/economy/crystals/CrystalSlotData.h"
#include "simulation/player/CitizenData.h"
#include "simulation/units/UnitTemplate.h"
#include "ui/army/StatBlockData.h"
#include "ui/army/TokenSettings.h"
#include "ui/army/UnitDetailsUI.h"
#include "ui/base/GameSettings.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/Screens.h"
#include "ui/base/UIManager.h"
#include "ui/base/UIUtils.h"
#include "ui/base/icons/SpriteDisplayData.h"
#include "ui/crystals/CrystalInventoryUI.h"
#include "ui/crystals/CrystalInventoryUnitPanel.h"
#include "ui/crystals/CrystalServices.h"
#include "ui/crystals/EquippedCrystalEntry.h"
#include "ui/flow/InspectionScreens.h"

namespace qorv {

QORV_DESCRIBE(UnitAndEquippedCrystalsEntry) {
  QORV_FIELDS(m_unitImage, m_unitIconImage, m_levelPanelImage, m_levelPanelText, m_portraitDarkenObject,
              m_unitSelectedBorderObject, m_equipCrystalUIParent, m_sortIconAnimator, m_sortIcon, m_sortIconGlow,
              m_slotOrder, m_efficiencyFill);
  QORV_METHODS(ShowUnitDetails, UnselectBar);
}

QORV_DESCRIBE(UnitAndEquippedCrystalsEntry::EquipBarData) {
  type.In<UnitAndEquippedCrystalsEntry>();
}

Event<> UnitAndEquippedCrystalsEntry::OnCitizenDetailsOpened;

UnitAndEquippedCrystalsEntry::EquipBarData::EquipBarData(Ref<CitizenData> a_citizenData, int32_t a_slotSelected)
    : m_citizenData(std::move(a_citizenData)), m_slotSelected(a_slotSelected) {}
UnitAndEquippedCrystalsEntry::EquipBarData::~EquipBarData() = default;

UnitAndEquippedCrystalsEntry::UnitAndEquippedCrystalsEntry() = default;
UnitAndEquippedCrystalsEntry::~UnitAndEquippedCrystalsEntry() = default;

void UnitAndEquippedCrystalsEntry::OnCreated() {
  // The event belongs to the class, not to one panel object, so the bar can subscribe before it is
  // given a panel.
  CrystalInventoryUnitPanel::OnEquipSlotSelected.Add(this, &UnitAndEquippedCrystalsEntry::OnEquipSlotSelected);
}
// The slot numbers are not needed, because each slot asks the bar for the current selection.
void UnitAndEquippedCrystalsEntry::OnEquipSlotSelected(int32_t /*a_previous*/, int32_t /*a_slot*/) {
  if (!m_data) return;
  for (const Ref<EquippedCrystalEntry>& slot : m_equippedCrystals) slot->UpdateSelect();
}

// --- Unit and crystals ---

CitizenData* UnitAndEquippedCrystalsEntry::Citizen() const {
  return m_data ? m_data->m_citizenData.Get() : nullptr;
}

// A null a_data just detaches the bar from its unit and leaves the views as they are; Clear() is
// what releases them.
void UnitAndEquippedCrystalsEntry::RefreshView(Ref<EquipBarData> a_data, CrystalInventoryUnitPanel* a_parent) {
  // Must run before m_data is replaced, since it compares the old unit with the new one. For
  // another unit, -1 makes the rating appear at once instead of gliding over from the previous
  // unit's value. For the same unit the value is kept, so a change is animated.
  if (!a_data || !m_data || a_data->m_citizenData->TemplateID() != m_data->m_citizenData->TemplateID()) {
    m_currentEfficiencyPercent = -1;
  }
  m_data = std::move(a_data);
  m_parent = a_parent;
  if (!m_data) return;
  if (m_equippedCrystals.empty()) {
    MakeSlots();
  } else {
    // ShowCrystals() visits just the crystals that exist, so a slot that is now empty would keep
    // its old picture without this.
    for (const Ref<EquippedCrystalEntry>& slot : m_equippedCrystals) slot->ClearCrystal();
  }
  ShowCrystals();
  // Filled slots have already asked for this, but a unit without crystals fills none.
  UpdateEfficiencyBar();
  ShowUnit();
  SetPortraitHighlighted();
  UIUtils::SetActive(m_unitSelectedBorderObject, m_data->m_barSelected);
}

// Needs m_data and m_parent, because Init() makes each slot read the selection through this bar.
// The numbers come from m_slotOrder: if it began with 3, the first view would be slot 3. Position
// and slot number can therefore differ.
void UnitAndEquippedCrystalsEntry::MakeSlots() {
  const CrystalInventoryUI* screen = CrystalInventoryUI::Instance();
  for (const int32_t number : m_slotOrder) {
    SceneObject* object = m_parent->CrystalCardPool()->Get();
    auto* slot = object ? object->Get<EquippedCrystalEntry>() : nullptr;
    if (!slot) continue;
    object->SetParent(m_equipCrystalUIParent.Get(), Keep::Local);
    object->SetActive(true);
    m_equippedCrystals.push_back(slot);
    slot->Init(number, this);
    if (screen) slot->SetupDragger(&screen->Owner());
  }
}

void UnitAndEquippedCrystalsEntry::ShowCrystals() {
  const CitizenData& unit = *m_data->m_citizenData;
  if (!unit.CrystalSlotData) return;
  for (const Ref<CrystalInstance>& crystal : unit.CrystalSlotData->CrystalSlots()) {
    if (!crystal || !crystal->AttributeData) continue;
    // Being displayed on a bar is enough for a crystal to lose its mark as new, even if no view
    // has its slot number.
    crystal->SetIsNew(false);
    if (EquippedCrystalEntry* slot = GetCrystalSlot(crystal->AttributeData->Slot)) slot->Refresh(crystal.Get());
  }
}

void UnitAndEquippedCrystalsEntry::ShowUnit() {
  const CitizenData& unit = *m_data->m_citizenData;
  if (const UnitTemplate* kind = unit.Template()) {
    const TokenSettings& tokens = GameSettings::Tokens();
    SpriteDisplayData::UpdateImage(m_unitImage, kind->GetIcon());
    SpriteDisplayData::UpdateImage(m_unitIconImage, tokens.GetIconForFaction(kind->Faction, true));
    CrystalServices::Tint(m_levelPanelImage, tokens.GetRarityColorTint(kind->Rarity));
  }
  // The level comes from the unit itself, so it is displayed even without a template.
  LocSettings::Current().SetAsNumberText(m_levelPanelText, unit.Level(), false);
}

void UnitAndEquippedCrystalsEntry::Clear() {
  for (const Ref<EquippedCrystalEntry>& slot : m_equippedCrystals) {
    if (!slot) continue;
    // The view must forget this bar before it returns to the pool, where another bar can pick it
    // up.
    slot->Clear();
    m_parent->CrystalCardPool()->Release(&slot->Owner());
  }
  m_equippedCrystals.clear();
  // With no data left, the next RefreshView() treats its unit as a new one and displays the rating
  // without animation.
  m_data = nullptr;
  UIUtils::SetActive(m_unitSelectedBorderObject, false);
}

// Searches by slot number, not by position. A number without a view gives null, so
// SlotUISelected() returns null when the selection is -1.
EquippedCrystalEntry* UnitAndEquippedCrystalsEntry::GetCrystalSlot(int32_t a_slotId) const {
  const auto found = std::ranges::find_if(
      m_equippedCrystals, [&](const Ref<EquippedCrystalEntry>& a_slot) { return a_slot->Slot() == a_slotId; });
  return found == m_equippedCrystals.end() ? nullptr : found->Get();
}
EquippedCrystalEntry* UnitAndEquippedCrystalsEntry::SlotUISelected() const {
  return GetCrystalSlot(EquipSlotSelected());
}

// --- Rating ---

// The first rating of a unit is displayed immediately; changes are animated.
void UnitAndEquippedCrystalsEntry::UpdateEfficiencyBar() {
  if (!m_data) return;
  // An animation that is still running aims at the previous rating and would overwrite the new
  // one.
  m_efficiencyCR.Stop();
  // Zero is a valid rating that has been displayed; a negative value means there is nothing to
  // animate from.
  if (m_currentEfficiencyPercent >= 0 && Owner().Shown()) {
    m_efficiencyCR = Start(AnimateEfficiencyCR(0.5f));
  } else {
    SetEfficiencyBarValue(CrystalServices::GetEfficiency(*m_data->m_citizenData));
  }
}
void UnitAndEquippedCrystalsEntry::SetEfficiencyBarValue(float a_value) {
  // Replaces the initial -1, so the next change for this unit is animated.
  m_currentEfficiencyPercent = a_value;
  CrystalServices::ShowEfficiency(m_efficiencyFill, a_value);
}
// The target is read once at the start, so a later change of crystals needs another
// UpdateEfficiencyBar(). The motion is eased: after 0.25 of 0.5 seconds, SmoothStep() gets 0.5 as
// its fraction.
Routine UnitAndEquippedCrystalsEntry::AnimateEfficiencyCR(float a_seconds) {
  const float start = m_efficiencyFill ? m_efficiencyFill->FillAmount() : 0;
  const float end = CrystalServices::GetEfficiency(*m_data->m_citizenData);
  for (float elapsed = 0; elapsed < a_seconds; elapsed += Clock::Step()) {
    SetEfficiencyBarValue(SmoothStep(start, end, elapsed / a_seconds));
    co_await NextFrame();
  }
  // The fraction stays below 1 inside the loop, so the exact end value is set here.
  SetEfficiencyBarValue(end);
}

// --- Highlighting ---

void UnitAndEquippedCrystalsEntry::UpdateHighlight() {
  for (const Ref<EquippedCrystalEntry>& slot : m_equippedCrystals) slot->UpdateSelect();
  SetPortraitHighlighted();
  // The bar may have no data here, in which case the border is hidden.
  UIUtils::SetActive(m_unitSelectedBorderObject, m_data && m_data->m_barSelected);
}
void UnitAndEquippedCrystalsEntry::UpdateDragView() {
  for (const Ref<EquippedCrystalEntry>& slot : m_equippedCrystals) slot->UpdateDragView();
  SetPortraitHighlighted();
}
void UnitAndEquippedCrystalsEntry::DraggedCrystalOverUnit() {
  // The panel drops its drag highlight first, so the marks set on this bar's slots come last and
  // remain.
  m_parent->UnselectDragHighlight();
  for (const Ref<EquippedCrystalEntry>& slot : m_equippedCrystals) slot->DraggedCrystalOverSlot();
}
void UnitAndEquippedCrystalsEntry::ClearDragSelected() {
  for (const Ref<EquippedCrystalEntry>& slot : m_equippedCrystals) slot->ClearDragSelected();
}

// With the smart filter, displays the icon of the value that the selected crystal would improve.
void UnitAndEquippedCrystalsEntry::SetPortraitHighlighted() {
  // Hidden up front, so that neither the early return nor a crystal without a matching value
  // leaves an old icon behind.
  UIUtils::SetActive(m_sortIcon, false);
  const UnitTemplate* unit = Citizen() ? Citizen()->Template() : nullptr;
  // Without the smart filter the crystal counts as null, so the portrait is not darkened either.
  // The slots still darken for another faction, as they make their own check.
  const CrystalInstance* crystal = m_parent && m_parent->IsSmartFilter() ? InventorySelectedCrystal() : nullptr;
  const bool isOfOtherFaction = crystal && unit && crystal->AttributeData->Faction != Enums::FACTION::GENERIC &&
                                crystal->AttributeData->Faction != unit->Faction;
  UIUtils::SetActive(m_portraitDarkenObject, isOfOtherFaction);
  if (!crystal || !unit || isOfOtherFaction) return;
  const Enums::StatBlockType stat = StatThatGrows(*crystal);
  if (stat != Enums::StatBlockType::None) ShowSortIcon(stat);
}

// Needs a unit with a template, which the caller has checked. The category decides first:
// CombatPower gives Power and Spawn gives Summons. In other categories just the AreaRange type
// gives a value, Radius; the rest give None, and no icon is displayed.
Enums::StatBlockType UnitAndEquippedCrystalsEntry::StatThatGrows(const CrystalInstance& a_crystal) const {
  if (!Citizen()->Template()->CanUseCrystalPrimaryModifier(a_crystal)) return Enums::StatBlockType::None;
  const Ref<CrystalPropertyModifier> modifier = a_crystal.GetPrimaryPropertyModifier();
  if (modifier->Category() == Enums::CrystalModifierCategory::CombatPower) return Enums::StatBlockType::Power;
  if (modifier->Category() == Enums::CrystalModifierCategory::Spawn) return Enums::StatBlockType::Summons;
  return modifier->ModifierType() == Enums::CrystalModifierType::AreaRange ? Enums::StatBlockType::Radius
                                                                           : Enums::StatBlockType::None;
}
void UnitAndEquippedCrystalsEntry::ShowSortIcon(Enums::StatBlockType a_stat) {
  UIUtils::SetActive(m_sortIcon, true);
  const StatInfo* info = GameSettings::Stats().GetStatInfo(a_stat);
  if (!info) return;
  SpriteDisplayData::UpdateImage(m_sortIcon, info->GetIcon());
  SpriteDisplayData::UpdateImage(m_sortIconGlow, info->GetIcon());
}
void UnitAndEquippedCrystalsEntry::PulseSortIcon() {
  // The icon is hidden when there is no value to improve, and then there is nothing to pulse.
  if (m_sortIcon && m_sortIcon->Owner().Active()) UIUtils::SetTrigger(m_sortIconAnimator, "pulseSortIcon");
}

// --- Selection ---

void UnitAndEquippedCrystalsEntry::SlotSelected(EquippedCrystalEntry* a_entry) {
  // Stored before the panel is told, so slots that are refreshed in response already read the new
  // selection.
  m_data->m_slotSelected = a_entry->Slot();
  m_parent->SlotSelected(a_entry, Citizen());
}
// Needs m_data, so a caller that may have lost it, such as ShowUnitDetails(), checks first.
void UnitAndEquippedCrystalsEntry::UnselectSlot() {
  m_data->m_slotSelected = CrystalInventoryUnitPanel::INVALID_SLOT;
  m_parent->UnselectSlot();
}
void UnitAndEquippedCrystalsEntry::UnselectBar() {
  // The flag is left to the panel; this just avoids asking it to unselect a bar that is not
  // selected.
  if (m_data && m_data->m_barSelected) m_parent->UnselectBar();
}

// Can be called on a bar without data, while the functions below need the panel.
int32_t UnitAndEquippedCrystalsEntry::EquipSlotSelected() const {
  return m_data ? m_data->m_slotSelected : CrystalInventoryUnitPanel::INVALID_SLOT;
}
int32_t UnitAndEquippedCrystalsEntry::EquipSlotHighlighted() const {
  return m_parent->ColumnHighlighted();
}
int32_t UnitAndEquippedCrystalsEntry::UnequippedSlotSelected() const {
  return m_parent->UnequippedSlotSelected();
}
CrystalInstance* UnitAndEquippedCrystalsEntry::InventorySelectedCrystal() const {
  return m_parent->InventorySelectedCrystal();
}
CrystalInstance* UnitAndEquippedCrystalsEntry::InventoryDraggingCrystal() const {
  return m_parent->InventoryDraggingCrystal();
}

void UnitAndEquippedCrystalsEntry::ShowUnitDetails() {
  // Holds the unit for the whole function, since closing a screen could clear this bar and its
  // data. The check of m_data at the end covers the same case.
  const Ref<CitizenData> unit{Citizen()};
  InspectionScreens* inspection = Screens::Inspection();
  if (!unit || !inspection) return;
  UIManager::Get().CloseUI(GameSettings::Screens().CrystalInspectionTID());
  if (UnitDetailsUI* details = inspection->InspectCitizen(unit.Get(), true)) {
    // del_windowClosed holds one function, so the previous one is kept and called first; plain
    // assignment would lose it.
    const auto onClosed = [self = Ref<UnitAndEquippedCrystalsEntry>(this), others = details->del_windowClosed] {
      if (others) others();
      if (self) self->OnDetailsViewClosed();
    };
    details->del_windowClosed = onClosed;
  }
  OnCitizenDetailsOpened.Raise();
  if (m_data) UnselectSlot();
}
// The unit's crystals may have changed in the details window, so the bar is redrawn from the same
// data. As the unit is the same, a new rating is animated if the bar is visible. A bar that was
// cleared in the meantime is left alone.
void UnitAndEquippedCrystalsEntry::OnDetailsViewClosed() {
  if (m_data) RefreshView(m_data, m_parent);
}

}  // namespace qorv
