/*
 * Keeps the crystals in an ordered list whose indices identify them to callers and to the server.
 * Adding and selling change the list first and then inform analytics, missions and the server as
 * needed, all within the same call. Capacity is not stored: it is looked up from m_rank in the
 * table of CrystalInventoryDataManager, which loads its ranks from a manifest when it is
 * constructed. Going beyond capacity is reported but not prevented.
 */
#include "simulation/economy/crystals/CrystalInventory.h"

#include <algorithm>
#include <stdexcept>

#include "foundation/json/JsonMarks.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "net/ServerActionManager.h"
#include "net/server_actions/CrystalActions.h"
#include "serialization/json/QSJsonReader.h"
#include "simulation/economy/crystals/CrystalAttributeData.h"
#include "simulation/economy/crystals/CrystalInstance.h"
#include "simulation/economy/currency/PurchaseInfo.h"
#include "simulation/economy/missions/ChallengeData.h"
#include "simulation/economy/missions/MissionEvents.h"
#include "simulation/economy/missions/TellMissions.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/ports/AnalyticsPort.h"

namespace qorv {

QORV_DESCRIBE(CrystalInventory) {
  type.Namespace("QorvSim.Common");
  type.With(New<JsonOptIn>());
  type.Add("m_rank", &Self::m_rank).InJson();
  type.Add("m_crystals", &Self::m_crystals).InJson();
  type.Add("HasRevievedCrystal", &Self::HasRevievedCrystal).InJson();
  type.Add("m_totalCrystalsCollected", &Self::m_totalCrystalsCollected).InJson();
}
QORV_DESCRIBE(CrystalInventoryData) {
  QORV_FIELDS(TotalSlotCount, UpgradeCost);
}
QORV_DESCRIBE(CrystalInventoryDataManifestContainer) {
  QORV_FIELDS(m_inventoryData, InventoryFullMessage);
}
QORV_DESCRIBE(CrystalInventoryDataManager) {}
QORV_DESCRIBE(CrystalInventoryDataManager::CrystalInventoryDataManifest) {
  type.In<CrystalInventoryDataManager>();
  QORV_FIELDS(m_inventoryData, InventoryFullMessage);
}

CrystalInventory::~CrystalInventory() = default;

CrystalInventory::CrystalInventory(QSJsonReader& a_reader) {
  a_reader.ReadRecord(*this);
}

// --- Capacity ---

int32_t CrystalInventory::GetCurrentCapacity() const {
  return CoreManager::Ensure<CrystalInventoryDataManager>().GetTotalCapacity(m_rank);
}
bool CrystalInventory::GetCanUpgrade() const {
  return CoreManager::Ensure<CrystalInventoryDataManager>().CanUpgradeCapacity(m_rank);
}
int32_t CrystalInventory::GetCostToUpgrade() const {
  return CoreManager::Ensure<CrystalInventoryDataManager>().GetUpgradeCost(m_rank);
}

// Raises the rank locally and then tells the server, without waiting for an answer. Read
// GetCostToUpgrade before this call, because afterwards it gives the price stored for the new
// rank.
bool CrystalInventory::UpgradeInventoryCapacity() {
  if (!GetCanUpgrade()) return false;
  ++m_rank;
  ServerActionManager::SendAction(New<LevelCrystalInventory>());
  return true;
}

// Reports when the count exceeds the capacity, not when it reaches it. With a capacity of 50, the
// 50th crystal reports nothing and the 51st does. Call it after the crystal is in the list.
void CrystalInventory::ReportWhenFull() const {
  if (IsBeyondCapacity()) AnalyticsPort::Get().ArtifactInventoryFull(GetCurrentCapacity());
}

// --- Adding and selling ---

void CrystalInventory::AddNewCrystal(Ref<CrystalAttributeData> a_attributes) {
  const PlayerData* player = PlayerData::Current();
  // Without a current player the crystal is still added, but missions are not told.
  AddNewCrystal(std::move(a_attributes), player ? player->Challenges.Get() : nullptr);
}

// Creates the crystal at level 1 and marked as new. a_challenges merely decides whether missions
// hear about it.
void CrystalInventory::AddNewCrystal(Ref<CrystalAttributeData> a_attributes, ChallengeData* a_challenges) {
  // The attributes are copied as a reference, not moved, because the lines below still use them.
  m_crystals.push_back(New<CrystalInstance>(a_attributes));
  AnalyticsPort::Get().ArtifactAcquiredEvent(a_attributes->GenerateID());
  ReportWhenFull();
  IncrementTotalCollected(a_attributes->Rarity);
  HasRevievedCrystal = true;
  if (a_challenges) TellMissions({New<MissionCrystalGainedData>()}, ToldTo::Missions);
}

void CrystalInventory::IncrementTotalCollected(Enums::RARITY a_rarity) {
  constexpr size_t c_rarities = 5;
  // A list that is empty or shorter than five grows with zeros and keeps its counts. For example,
  // {4, 2} becomes {4, 2, 0, 0, 0}, and a rarity with value 2 then makes it {4, 2, 1, 0, 0}. A
  // rarity outside the list is not counted.
  if (m_totalCrystalsCollected.size() < c_rarities) m_totalCrystalsCollected.resize(c_rarities);
  const auto index = static_cast<int32_t>(a_rarity);
  if (index >= 0 && index < static_cast<int32_t>(m_totalCrystalsCollected.size())) {
    ++m_totalCrystalsCollected[static_cast<size_t>(index)];
  }
}

// For a crystal that was gained earlier: it changes neither the collected totals nor
// HasRevievedCrystal, and missions are not told.
void CrystalInventory::AddExistingCrystal(Ref<CrystalInstance> a_crystal) {
  m_crystals.push_back(std::move(a_crystal));
  ReportWhenFull();
}

bool CrystalInventory::SellCrystal(int32_t a_index, PlayerInfoData& a_player) {
  // Holds a reference for the whole sale. Removing the crystal from the list could otherwise
  // destroy it while its level and attributes are still needed below.
  const Ref<CrystalInstance> crystal{GetCrystalAtIndex(a_index)};
  if (!crystal) return false;
  const CrystalAttributeData& attributes = *crystal->AttributeData;
  // Throws if the rarity has no level data. At this point nothing has been changed, so the crystal
  // stays in the inventory and no dust is paid.
  const int32_t amount = crystal->GetCurrencySellValue();
  // Must run before the dust is added, so that the event carries the balance from before the sale.
  AnalyticsPort::Get().ArtifactRemovedEvent(attributes.GenerateID(), a_player.GetResourceBalance(Enums::RTYPE::DUST),
                                            crystal->Level);
  const auto info = PurchaseInfo::Booked(LedgerReason::Reward);
  info->gameDetails = "Selling Crystal:" + crystal->ToString();
  a_player.IncrementResource(Enums::RTYPE::DUST, amount, info.Get());

  RemoveCrystalAtIndex(a_index);
  // Raised after the payment and the removal, so listeners see the new balance and a list without
  // the crystal.
  CrystalSold.Raise();
  const auto action = New<SellCrystalInInventoryAction>();
  // This is the position before the removal. The crystal that followed the sold one now has the
  // same index here.
  action->m_crystalInventoryIndex = a_index;
  action->m_crystalInstanceLevel = crystal->Level;
  action->m_crystalSlot = attributes.Slot;
  action->m_crystalRarity = attributes.Rarity;
  ServerActionManager::SendAction(action);

  TellMissions({New<MissionCrystalSoldData>()}, ToldTo::Missions);
  return true;
}

// --- Search ---

CrystalInstance* CrystalInventory::GetCrystalAtIndex(int32_t a_index) const {
  // Accepts the -1 that GetIndexOfCrystal returns for an unknown crystal and answers null.
  return a_index >= 0 && a_index < CrystalCount() ? m_crystals[static_cast<size_t>(a_index)].Get() : nullptr;
}

// Later crystals move down by one, so indices kept from before the call no longer fit. An index
// out of range is ignored.
void CrystalInventory::RemoveCrystalAtIndex(int32_t a_index) {
  if (a_index >= 0 && a_index < CrystalCount()) m_crystals.erase(m_crystals.begin() + a_index);
}

int32_t CrystalInventory::GetIndexOfCrystal(const CrystalInstance* a_crystal) const {
  const auto found = std::ranges::find_if(m_crystals, [&](const auto& a_entry) { return a_entry.Get() == a_crystal; });
  return found == m_crystals.end() ? -1 : static_cast<int32_t>(found - m_crystals.begin());
}

// New means level 1 here. The IsNew flag is not consulted, so a crystal that has been levelled up
// is no longer found.
CrystalInstance* CrystalInventory::GetNewCrystalWithAttributeData(const CrystalAttributeData* a_attributes) const {
  const auto found = std::ranges::find_if(m_crystals, [&](const Ref<CrystalInstance>& a_crystal) {
    return a_crystal->Level == 1 && a_crystal->AttributeData.Get() == a_attributes;
  });
  return found == m_crystals.end() ? nullptr : found->Get();
}

// The result shares the crystals with the inventory, in the same order. Changing one of them
// changes the player's crystal.
CrystalInventory::Crystals CrystalInventory::FindAllCrystals(
    const std::function<bool(const CrystalInstance&)>& a_filter) const {
  Crystals result;
  std::ranges::copy_if(m_crystals, std::back_inserter(result),
                       [&](const auto& a_crystal) { return a_filter(*a_crystal); });
  return result;
}

// --- CrystalInventoryDataManager ---

CrystalInventoryDataManifestContainer::CrystalInventoryDataManifestContainer() = default;
CrystalInventoryDataManifestContainer::~CrystalInventoryDataManifestContainer() = default;
CrystalInventoryDataManager::CrystalInventoryDataManifest::CrystalInventoryDataManifest() = default;
CrystalInventoryDataManager::CrystalInventoryDataManifest::~CrystalInventoryDataManifest() = default;

// Fails without changing the manifest if the asset is of another type. The copied list shares its
// entries with the asset.
bool CrystalInventoryDataManager::CrystalInventoryDataManifest::InitFromAsset(TemplateObject* a_asset) {
  const auto* container = As<CrystalInventoryDataManifestContainer>(a_asset);
  if (!container) return false;
  m_inventoryData = container->m_inventoryData;
  InventoryFullMessage = container->InventoryFullMessage;
  return true;
}

CrystalInventoryDataManager::CrystalInventoryDataManager() {
  InitializeManager();
}
CrystalInventoryDataManager::~CrystalInventoryDataManager() = default;

void CrystalInventoryDataManager::InitializeManager() {
  Manifest = LoadManifestJSON<CrystalInventoryDataManifest>(CRYSTAL_INVENTORY_DATA_MANIFEST_TID);
  // Keeps Manifest non-null for the methods below. With this empty table CanUpgradeCapacity
  // returns false and DataOf throws.
  if (!Manifest) Manifest = New<CrystalInventoryDataManifest>();
}

const CrystalInventoryData& CrystalInventoryDataManager::DataOf(int32_t a_rank) const {
  const auto& ranks = Manifest->m_inventoryData;
  // With three ranks, rank 7 is limited to index 2. In an empty table size() - 1 wraps around to
  // the largest value, so the index stays unlimited and at() throws.
  return *ranks.at(std::min(static_cast<size_t>(a_rank), ranks.size() - 1));
}

bool CrystalInventoryDataManager::CanUpgradeCapacity(int32_t a_rank) const {
  // The next rank must have its own entry. With three entries, rank 1 can be upgraded because 2 <
  // 3, and rank 2 cannot because 3 < 3 is false.
  return a_rank + 1 < static_cast<int32_t>(Manifest->m_inventoryData.size());
}

}  // namespace qorv
