/*
 * Draws one slot of a unit's bar and passes taps on it to that bar. Init() gives the slot its
 * number and bar, Refresh() fills it, and ClearCrystal() returns it to the empty look while
 * keeping both. Which slot, column and crystal are selected is not stored here: the highlighting
 * functions ask the bar and switch the darkening and selection objects to match. Clear() drops the
 * bar, after which taps and UpdateSelect() do nothing until the next Init().
 */
#include "ui/crystals/EquippedCrystalEntry.h"

#include "engine/scene/SceneObject.h"
#include "engine/screen/Picture.h"
#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "simulation/economy/crystals/CrystalAttributeData.h"
#include "simulation/economy/crystals/CrystalInstance.h"
#include "simulation/player/CitizenData.h"
#include "simulation/units/UnitTemplate.h"
#include "ui/base/GameSettings.h"
#include "ui/base/UIUtils.h"
#include "ui/crystals/CrystalDragger.h"
#include "ui/crystals/CrystalServices.h"
#include "ui/crystals/CrystalSettings.h"
#include "ui/crystals/UnitAndEquippedCrystalsEntry.h"

namespace qorv {

QORV_DESCRIBE(EquippedCrystalEntry) {
  QORV_FIELDS(m_backgroundImage, m_crystalViewTopParent, m_crystalViewBotParent, m_selectedObject, m_darkenObject,
              m_equipFXObject, m_crystalDragger);
  QORV_METHODS(OnSlotSelected);
}

LogSubSystem& EquippedCrystalEntry::SubSys = LogSubSystem::Create("EquippedCrystalEntry");

EquippedCrystalEntry::EquippedCrystalEntry() = default;
EquippedCrystalEntry::~EquippedCrystalEntry() = default;

void EquippedCrystalEntry::Init(int32_t a_slot, UnitAndEquippedCrystalsEntry* a_parent) {
  m_slot = a_slot;
  m_parent = a_parent;
  // Must come last, because it picks the background by m_slot and reads the selection from
  // m_parent.
  UpdateSlotView();
}
void EquippedCrystalEntry::SetupDragger(SceneObject* a_parent) {
  if (m_crystalDragger) m_crystalDragger->Init(this, a_parent);
}
CitizenData* EquippedCrystalEntry::Citizen() const {
  return m_parent ? m_parent->Citizen() : nullptr;
}

// --- Content ---

void EquippedCrystalEntry::UpdateSlotView() {
  if (m_backgroundImage) m_backgroundImage->SetSprite(GameSettings::Crystals().GetIconForCrystalBG(m_slot));
  ShowCrystal(false);
  UpdateSelect();
}
void EquippedCrystalEntry::ShowCrystal(bool a_show) {
  UIUtils::SetActive(m_crystalViewTopParent, a_show);
  UIUtils::SetActive(m_crystalViewBotParent, a_show);
}

void EquippedCrystalEntry::Refresh(CrystalInstance* a_crystal) {
  CrystalEntry::Refresh(a_crystal);
  ShowCrystal(true);
  // Runs for each slot that is filled, so filling a whole bar restarts its rating display several
  // times.
  if (m_parent) m_parent->UpdateEfficiencyBar();
}
void EquippedCrystalEntry::ClearCrystal() {
  CrystalEntry::Clear();
  UpdateSlotView();
}
void EquippedCrystalEntry::Clear() {
  CrystalEntry::Clear();
  m_parent = nullptr;
  UIUtils::SetActive(m_equipFXObject, false);
}

// --- Highlighting ---

CrystalInstance* EquippedCrystalEntry::HeldCrystal() const {
  return m_parent ? m_parent->InventorySelectedCrystal() : nullptr;
}
// With no crystal or no unit to compare, nothing is ruled out and the result is false. GENERIC
// crystals fit units of all factions.
bool EquippedCrystalEntry::DoesNotFit() const {
  const CrystalInstance* crystal = HeldCrystal();
  const UnitTemplate* unit = Citizen() ? Citizen()->Template() : nullptr;
  if (!crystal || !unit) return false;
  const Enums::FACTION faction = crystal->AttributeData->Faction;
  return faction != Enums::FACTION::GENERIC && faction != unit->Faction;
}

// For slot 2, a column of 2 or an ofGrid of 2 leaves it bright, and so does -1 for both, when
// nothing is selected. Column 3 with ofGrid -1 darkens it. A crystal of another faction darkens it
// in all these cases.
void EquippedCrystalEntry::UpdateSelect() {
  if (!m_parent) return;
  const int32_t column = m_parent->EquipSlotHighlighted();
  const int32_t ofGrid = m_parent->UnequippedSlotSelected();
  const bool isMeant = column == m_slot || ofGrid == m_slot || (column == -1 && ofGrid == -1);
  UIUtils::SetActive(m_darkenObject, !isMeant || DoesNotFit());
  UIUtils::SetActive(m_selectedObject, m_parent->EquipSlotSelected() == m_slot);
}
// During a drag the column no longer matters, just the slot number and faction of the crystal.
// UpdateSelect() brings the usual darkening back.
void EquippedCrystalEntry::UpdateDragView() {
  const CrystalInstance* crystal = HeldCrystal();
  UIUtils::SetActive(m_darkenObject, crystal && (DoesNotFit() || crystal->AttributeData->Slot != m_slot));
}
void EquippedCrystalEntry::DraggedCrystalOverSlot() {
  const CrystalInstance* crystal = HeldCrystal();
  UIUtils::SetActive(m_selectedObject, crystal && !DoesNotFit() && crystal->AttributeData->Slot == m_slot);
}
// Also hides the mark of a slot that is selected in the bar, until UpdateSelect() runs again.
void EquippedCrystalEntry::ClearDragSelected() {
  UIUtils::SetActive(m_selectedObject, false);
}

// A second tap on the selected slot removes the selection.
void EquippedCrystalEntry::OnSlotSelected() {
  if (!m_parent) return;
  if (m_parent->EquipSlotSelected() == m_slot) {
    m_parent->UnselectSlot();
  } else {
    m_parent->SlotSelected(this);
  }
}

// Disabling the object stops PlayEquipFXCR, which would otherwise hide the effect.
void EquippedCrystalEntry::OnDisabled() {
  UIUtils::SetActive(m_equipFXObject, false);
}
void EquippedCrystalEntry::PlayEquipFX() {
  Start(PlayEquipFXCR());
}
Routine EquippedCrystalEntry::PlayEquipFXCR() {
  UIUtils::SetActive(m_equipFXObject, true);
  co_await Seconds(1);
  UIUtils::SetActive(m_equipFXObject, false);
}

}  // namespace qorv
