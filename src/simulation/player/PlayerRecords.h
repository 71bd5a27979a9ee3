// Parts of the player's record that belong to features outside the simulation: guild, shop and offers.
#pragma once

#include <algorithm>
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "foundation/Ref.h"
#include "foundation/ids/GUID.h"
#include "foundation/json/QorvTime.h"

namespace qorv {

class QSJsonReader;

// How many tokens the player has donated to guild members, weighted by rarity.
class PlayerTokenGiftingData : public Object {
  QORV_TYPE(PlayerTokenGiftingData, Object)
 public:
  PlayerTokenGiftingData() = default;
  explicit PlayerTokenGiftingData(QSJsonReader& a_reader);
  int32_t TokensGiftedToday() const;

  int32_t m_totalTokensGifted = 0;
  int32_t m_totalTokensGiftedToday = 0;
  std::optional<QorvTime> m_nextTokenGiftingResetTime = QorvTime();
  std::optional<QorvTime> m_nextTotalTokensGiftedResetTime = QorvTime();
  std::optional<GUID> m_currentTokenRequest;  // the player's own request
};

// A purchased item that the player has not collected yet.
class StorageItem : public Object {
  QORV_TYPE(StorageItem, Object)
 public:
  // The "$type" tag must be the first member. Returns null if there is none.
  static Ref<StorageItem> Read(QSJsonReader& a_reader);

  std::string m_bundleName;  // name of the purchased offer
  int32_t m_itemID = 0;
  std::string m_transactionRef;
  std::string m_productSku;
  bool m_isNew = false;  // not yet shown to the player

 protected:
  StorageItem() = default;
};

class StorageSafe : public StorageItem {
  QORV_TYPE(StorageSafe, StorageItem)
 public:
  StorageSafe() = default;

  int32_t m_safeID = 0;
  int32_t m_bandID = 0;  // PvP band that determines the amounts of the loot
};

class StorageCrystalPack : public StorageItem {
  QORV_TYPE(StorageCrystalPack, StorageItem)
 public:
  StorageCrystalPack() = default;

  std::vector<int32_t> m_genIDs;
  std::vector<int32_t> m_rarityCount;
};

// Purchased items that have not been collected yet. The mailbox shows them.
class PurchaseStorageData : public Object {
  QORV_TYPE(PurchaseStorageData, Object)
 public:
  PurchaseStorageData() = default;
  explicit PurchaseStorageData(QSJsonReader& a_reader);
  void LoadStorageToMailbox();  // adds all items and notifies the server
  void AddNewItemsToMailbox();  // adds the items that are still new, and notifies the server

  // Also adds the item to the mailbox, unless it is new and the offer screen shows it first.
  void AddItem(Ref<StorageItem> a_item);
  StorageSafe& AddSafeItem(int32_t a_safeID, int32_t a_bandID, std::string a_bundleName, std::string a_transactionRef,
                           std::string a_productSku);
  StorageCrystalPack& AddCrystalPackItem(std::vector<int32_t> a_genIDs, std::vector<int32_t> a_counts,
                                         std::string a_bundleName, std::string a_transactionRef,
                                         std::string a_productSku);
  void RemoveItem(int32_t a_itemID);  // removes all items with this id
  bool InStorage(int32_t a_itemID) const;
  std::vector<Ref<StorageItem>> GetNewItems() const;

  std::vector<Ref<StorageItem>> m_storedItems;  // oldest first

 private:
  void AddNew(Ref<StorageItem> a_item, std::string a_bundleName, std::string a_transactionRef,
              std::string a_productSku);

  int32_t m_nextItemID = 0;  // last id assigned by this client
};

class OfferPurchaseRecord : public Object {
  QORV_TYPE(OfferPurchaseRecord, Object)
 public:
  OfferPurchaseRecord() = default;
  OfferPurchaseRecord(std::string a_sku, std::string a_expireTime)
      : m_sku(std::move(a_sku)), m_expireTime(std::move(a_expireTime)) {}
  explicit OfferPurchaseRecord(QSJsonReader& a_reader);
  double TimeRemaining() const;  // seconds until the offer ends
  std::string m_sku;
  std::string m_expireTime;  // milliseconds since 1970
};

class OfferPurchaseData : public Object {
  QORV_TYPE(OfferPurchaseData, Object)
 public:
  OfferPurchaseData() = default;
  explicit OfferPurchaseData(QSJsonReader& a_reader);
  bool HasPurchased(const std::string& a_sku, const std::string& a_expireTime) const {
    return std::ranges::any_of(m_purchaseRecord, [&](const Ref<OfferPurchaseRecord>& a_record) {
      return a_record->m_sku == a_sku && a_record->m_expireTime == a_expireTime;
    });
  }
  void RegisterPurchase(std::string a_sku, std::string a_expireTime) {
    m_purchaseRecord.push_back(New<OfferPurchaseRecord>(std::move(a_sku), std::move(a_expireTime)));
  }
  std::vector<Ref<OfferPurchaseRecord>> m_purchaseRecord;
};

}  // namespace qorv
