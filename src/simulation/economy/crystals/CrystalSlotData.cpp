/*
 * Moves crystals between the slots of a citizen and a CrystalInventory. EquipCrystal puts a
 * crystal into the slot that its attribute data names and hands back the one it replaces;
 * RemoveCrystal does the reverse. Both act at once without asking the server, so a caller that
 * needs its consent must get it first. Each successful equip ends in ReportFullSet, which looks at
 * all slots again.
 */
#include "simulation/economy/crystals/CrystalSlotData.h"

#include <algorithm>

#include "foundation/json/JsonMarks.h"
#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "net/ServerActionManager.h"
#include "net/server_actions/CrystalActions.h"
#include "serialization/json/QSJsonReader.h"
#include "serialization/json/RecordMarks.h"
#include "simulation/economy/crystals/CrystalAttributeData.h"
#include "simulation/economy/crystals/CrystalInstance.h"
#include "simulation/economy/crystals/CrystalInventory.h"
#include "simulation/economy/crystals/CrystalModificationContainer.h"
#include "simulation/economy/missions/MissionEvents.h"
#include "simulation/economy/missions/TellMissions.h"
#include "simulation/ports/AnalyticsPort.h"
#include "simulation/units/UnitManager.h"
#include "simulation/units/UnitTemplate.h"

namespace qorv {

// JSON sees the slots through SlotList and SetSlotList as a list of free length, while the array
// keeps its fixed size. OwnerTemplateID is not described here, so it has to be set separately
// after reading.
QORV_DESCRIBE(CrystalSlotData) {
  type.Namespace("QorvSim.Common");
  type.With(New<JsonOptIn>());
  type.Add("SlotFaction", &Self::SlotFaction).JsonName("FAC").AlsoRead("SlotFaction");
  type.Property("m_crystalSlots", &Self::SlotList, &Self::SetSlotList)
      .JsonName("CRY")
      .AlsoRead("m_crystalSlots")
      .With(New<MayBeNone>());
}

LogSubSystem& CrystalSlotData::SubSys = LogSubSystem::Create("CrystalSlotData");

CrystalSlotData::CrystalSlotData() = default;
CrystalSlotData::CrystalSlotData(Enums::FACTION a_faction) : SlotFaction(a_faction) {}
CrystalSlotData::~CrystalSlotData() = default;

CrystalSlotData::CrystalSlotData(QSJsonReader& a_reader) {
  a_reader.ReadRecord(*this);
}

std::vector<Ref<CrystalInstance>> CrystalSlotData::SlotList() const {
  return {m_crystalSlots.begin(), m_crystalSlots.end()};
}

void CrystalSlotData::SetSlotList(std::vector<Ref<CrystalInstance>> a_slots) {
  // Fills a short list with null and cuts a long one: 3 entries leave the slots 3 and 4 empty, and
  // of 7 entries the last 2 are dropped.
  a_slots.resize(m_crystalSlots.size());
  std::ranges::copy(a_slots, m_crystalSlots.begin());
}

CrystalInstance* CrystalSlotData::GetCrystalInSlot(int32_t a_slotIndex) const {
  return a_slotIndex >= 0 && a_slotIndex < c_slotCount ? m_crystalSlots[static_cast<size_t>(a_slotIndex)].Get()
                                                       : nullptr;
}

bool CrystalSlotData::PassesFactionRequirement(Enums::FACTION a_faction) const {
  return a_faction == Enums::FACTION::GENERIC || a_faction == SlotFaction;
}

bool CrystalSlotData::IsValid(const CrystalInstance* a_crystal) const {
  // Slot counts from 1 to 5, unlike the slot indexes of this class, which start at 0. Null is
  // invalid too, so ReportFullSet needs no separate test for an empty slot.
  if (!a_crystal || a_crystal->AttributeData->Slot < 1 || a_crystal->AttributeData->Slot > c_slotCount) return false;
  return PassesFactionRequirement(a_crystal->AttributeData->Faction);
}

std::optional<std::string> CrystalSlotData::GetOwnerResourceID() const {
  const Ref<UnitTemplate> owner = UnitManager::Get().FindUnit(OwnerTemplateID);
  if (!owner || !owner->IsResourceObject()) return std::nullopt;
  return owner->TokenResourceID();
}

bool CrystalSlotData::EquipCrystal(int32_t a_inventoryIndex, CrystalInventory& a_inventory) {
  const Ref<CrystalInstance> crystal{a_inventory.GetCrystalAtIndex(a_inventoryIndex)};
  if (!IsValid(crystal.Get())) return false;
  // The new crystal leaves before the replaced one comes in, so a_inventoryIndex still refers to
  // the crystal checked above and a swap needs no extra place.
  a_inventory.RemoveCrystalAtIndex(a_inventoryIndex);
  Ref<CrystalInstance>& slot = m_crystalSlots[static_cast<size_t>(crystal->AttributeData->SlotIndex())];
  // Must be read before the slot is overwritten. 0 stands for a slot that was empty.
  const int32_t oldID = slot ? slot->AttributeData->GenerateID() : 0;
  if (slot) a_inventory.AddExistingCrystal(slot);
  AnalyticsPort::Get().ArtifactSlot(OwnerTemplateID, crystal->AttributeData->GenerateID(), oldID);
  slot = crystal;
  ReportFullSet();
  return true;
}

// If all five slots are full, reports the lowest rarity of their crystals.
void CrystalSlotData::ReportFullSet() const {
  // Relies on the order of RARITY: four LEGENDARY crystals and one STARTER give STARTER, which is
  // still reported.
  Enums::RARITY lowest = Enums::RARITY::LEGENDARY;
  for (const Ref<CrystalInstance>& crystal : m_crystalSlots) {
    if (!IsValid(crystal.Get())) return;
    lowest = std::min(lowest, crystal->AttributeData->Rarity);
  }
  if (lowest < Enums::RARITY::STARTER) return;
  TellMissions({New<MissionCrystalRarityEquipData>(lowest)}, ToldTo::Missions);
  const auto action = New<EquipRarityAction>();
  action->m_equippedRarity = lowest;
  ServerActionManager::SendAction(action);
}

bool CrystalSlotData::RemoveCrystal(int32_t a_slotIndex, CrystalInventory& a_inventory) {
  const Ref<CrystalInstance> crystal{GetCrystalInSlot(a_slotIndex)};
  // The null check also covers an index out of range. Without room in the inventory the crystal
  // stays in its slot.
  if (!crystal || !a_inventory.IsCrystalSlotAvalible()) return false;
  a_inventory.AddExistingCrystal(crystal);
  m_crystalSlots[static_cast<size_t>(a_slotIndex)] = nullptr;
  return true;
}

Ref<CrystalModificationContainer> CrystalSlotData::GetModificationContainer(int32_t a_ownerTemplateId,
                                                                            CrystalInstance* a_levelUpCrystal) const {
  return New<CrystalModificationContainer>(m_crystalSlots, a_ownerTemplateId, a_levelUpCrystal);
}

}  // namespace qorv
