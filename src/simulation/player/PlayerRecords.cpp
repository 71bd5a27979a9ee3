#include "simulation/player/PlayerRecords.h"

#include <algorithm>
#include <iterator>

#include "foundation/text/Numbers.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"
#include "net/ServerActionManager.h"
#include "net/TimeUtility.h"
#include "net/server_actions/RewardActions.h"
#include "serialization/json/QSJsonReader.h"
#include "serialization/json/RecordMarks.h"
#include "simulation/ports/PlayerSetUpPort.h"

namespace qorv {

// Leaves the request empty if the id is invalid.
static void ReadTokenRequest(PlayerTokenGiftingData& a_data, QSJsonReader& a_reader) {
  a_data.m_currentTokenRequest.reset();
  a_reader.ProcessObject([&](QSJsonReader& a_reader, const std::string& a_name) {
    GUID id;
    if (a_name == "m_ID" && GUID::TryParse(a_reader.ValueAsString(), id)) a_data.m_currentTokenRequest = id;
  });
}

QORV_DESCRIBE(PlayerTokenGiftingData) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(m_totalTokensGifted, m_totalTokensGiftedToday, m_nextTokenGiftingResetTime,
              m_nextTotalTokensGiftedResetTime);
  type.Add("m_currentTokenRequest", &Self::m_currentTokenRequest).With(ReadBy<Self>(&ReadTokenRequest));
}
QORV_DESCRIBE(StorageItem) {
  QORV_FIELDS(m_bundleName, m_itemID, m_transactionRef, m_productSku, m_isNew);
  type.With(MadeBy(&Self::Read));
}
QORV_DESCRIBE(StorageSafe) {
  QORV_FIELDS(m_safeID, m_bandID);
}
QORV_DESCRIBE(StorageCrystalPack) {
  QORV_FIELDS(m_genIDs, m_rarityCount);
}
QORV_DESCRIBE(PurchaseStorageData) {
  QORV_FIELDS(m_storedItems);
}
QORV_DESCRIBE(OfferPurchaseRecord) {
  QORV_FIELDS(m_expireTime, m_sku);
}
QORV_DESCRIBE(OfferPurchaseData) {
  QORV_FIELDS(m_purchaseRecord);
}

int32_t PlayerTokenGiftingData::TokensGiftedToday() const {
  const bool isNewDay =
      m_nextTokenGiftingResetTime && TimeUtility::Server() > m_nextTokenGiftingResetTime->AsDateTime();
  return isNewDay ? 0 : m_totalTokensGiftedToday;
}

// --- PurchaseStorageData ---

PurchaseStorageData::PurchaseStorageData(QSJsonReader& a_reader) {
  a_reader.ReadRecord(*this);
}

void PurchaseStorageData::LoadStorageToMailbox() {
  for (const Ref<StorageItem>& item : m_storedItems) PlayerSetUpPort::Get().AddToMailbox(*item);
  ServerActionManager::SendAction(New<MarkStorageItemsViewedAction>());
}

void PurchaseStorageData::AddNewItemsToMailbox() {
  for (const Ref<StorageItem>& item : GetNewItems()) {
    item->m_isNew = false;
    PlayerSetUpPort::Get().AddToMailbox(*item);
  }
  ServerActionManager::SendAction(New<MarkStorageItemsViewedAction>());
}

void PurchaseStorageData::AddItem(Ref<StorageItem> a_item) {
  if (!a_item) return;
  m_storedItems.push_back(a_item);
  if (!a_item->m_isNew) PlayerSetUpPort::Get().AddToMailbox(*a_item);
}

void PurchaseStorageData::AddNew(Ref<StorageItem> a_item, std::string a_bundleName, std::string a_transactionRef,
                                 std::string a_productSku) {
  do ++m_nextItemID;
  while (InStorage(m_nextItemID) || (m_nextItemID == 0 && !m_storedItems.empty()));
  a_item->m_itemID = m_nextItemID;
  a_item->m_bundleName = std::move(a_bundleName);
  a_item->m_transactionRef = std::move(a_transactionRef);
  a_item->m_productSku = std::move(a_productSku);
  a_item->m_isNew = true;
  m_storedItems.push_back(std::move(a_item));
}

StorageSafe& PurchaseStorageData::AddSafeItem(int32_t a_safeID, int32_t a_bandID, std::string a_bundleName,
                                              std::string a_transactionRef, std::string a_productSku) {
  const auto safe = New<StorageSafe>();
  safe->m_safeID = a_safeID;
  safe->m_bandID = a_bandID;
  AddNew(safe, std::move(a_bundleName), std::move(a_transactionRef), std::move(a_productSku));
  return *safe;
}

StorageCrystalPack& PurchaseStorageData::AddCrystalPackItem(std::vector<int32_t> a_genIDs,
                                                            std::vector<int32_t> a_counts, std::string a_bundleName,
                                                            std::string a_transactionRef, std::string a_productSku) {
  const auto pack = New<StorageCrystalPack>();
  pack->m_genIDs = std::move(a_genIDs);
  pack->m_rarityCount = std::move(a_counts);
  AddNew(pack, std::move(a_bundleName), std::move(a_transactionRef), std::move(a_productSku));
  return *pack;
}

void PurchaseStorageData::RemoveItem(int32_t a_itemID) {
  std::erase_if(m_storedItems, [&](const Ref<StorageItem>& a_item) { return a_item->m_itemID == a_itemID; });
}
bool PurchaseStorageData::InStorage(int32_t a_itemID) const {
  return std::ranges::any_of(m_storedItems, [&](const auto& a_item) { return a_item->m_itemID == a_itemID; });
}
std::vector<Ref<StorageItem>> PurchaseStorageData::GetNewItems() const {
  std::vector<Ref<StorageItem>> items;
  std::ranges::copy_if(m_storedItems, std::back_inserter(items), [](const auto& a_item) { return a_item->m_isNew; });
  return items;
}

Ref<StorageItem> StorageItem::Read(QSJsonReader& a_reader) {
  Ref<StorageItem> item;
  a_reader.ProcessObject([&](QSJsonReader& a_reader, const std::string& a_name) {
    if (a_name == "$type") {
      const bool isPack = a_reader.ValueAsString().find("StorageCrystalPack") != std::string::npos;
      item = isPack ? Ref<StorageItem>(New<StorageCrystalPack>()) : New<StorageSafe>();
    } else if (item) {
      a_reader.ReadMember(*item, a_name);
    }
  });
  return item;
}

PlayerTokenGiftingData::PlayerTokenGiftingData(QSJsonReader& a_reader) {
  a_reader.ReadRecord(*this);
}

OfferPurchaseRecord::OfferPurchaseRecord(QSJsonReader& a_reader) {
  a_reader.ReadRecord(*this);
}

double OfferPurchaseRecord::TimeRemaining() const {
  double end = 0;
  if (!TryParse(m_expireTime, end)) return 0;
  return (end - static_cast<double>(Clock::Utc().ToUnixMilliseconds())) / 1000;
}

OfferPurchaseData::OfferPurchaseData(QSJsonReader& a_reader) {
  a_reader.ReadRecord(*this);
}

}  // namespace qorv
