// Records of the player's data that belong to features around the simulation: the guild, the shop and
// offers. The simulation keeps them for these.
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

// How many tokens the player gave to others of the guild, by their weight.
class PlayerTokenGiftingData : public Object {
  QORV_TYPE(PlayerTokenGiftingData, Object)
 public:
  PlayerTokenGiftingData() = default;
  explicit PlayerTokenGiftingData(QSJsonReader& a_reader);
  int32_t GivenToday() const;

  int32_t m_totalTokensGifted = 0;
  int32_t m_totalTokensGiftedToday = 0;
  std::optional<QorvTime> m_nextTokenGiftingResetTime = QorvTime();
  std::optional<QorvTime> m_nextTotalTokensGiftedResetTime = QorvTime();
  std::optional<GUID> m_currentTokenRequest;  // his own
};

// Something that was bought and waits to be collected.
class StorageItem : public Object {
  QORV_TYPE(StorageItem, Object)
 public:
  // The type tag must come first; an object without one is none.
  static Ref<StorageItem> Read(QSJsonReader& a_reader);

  std::string m_bundleName;  // of the offer that brought it
  int32_t m_itemID = 0;
  std::string m_transactionRef;
  std::string m_productSku;
  bool m_isNew = false;  // the player has not seen it yet

 protected:
  StorageItem() = default;
};

class StorageSafe : public StorageItem {
  QORV_TYPE(StorageSafe, StorageItem)
 public:
  StorageSafe() = default;

  int32_t m_safeID = 0;
  int32_t m_bandID = 0;  // whose amounts the loot has
};

class StorageCrystalPack : public StorageItem {
  QORV_TYPE(StorageCrystalPack, StorageItem)
 public:
  StorageCrystalPack() = default;

  std::vector<int32_t> m_genIDs;
  std::vector<int32_t> m_rarityCount;
};

// What was bought and waits for the mailbox.
class PurchaseStorageData : public Object {
  QORV_TYPE(PurchaseStorageData, Object)
 public:
  PurchaseStorageData() = default;
  explicit PurchaseStorageData(QSJsonReader& a_reader);
  void LoadStorageToMailbox();  // all of it; the server is told that it was seen
  void AddNewItemsToMailbox();  // what an offer's screen has shown; the server is told

  void AddItem(Ref<StorageItem> a_item);  // into the mailbox, too, unless an offer's screen is to show it first
  StorageSafe& AddSafeItem(int32_t a_safeID, int32_t a_bandID, std::string a_bundleName, std::string a_transactionRef,
                           std::string a_productSku);
  StorageCrystalPack& AddCrystalPackItem(std::vector<int32_t> a_genIDs, std::vector<int32_t> a_counts,
                                         std::string a_bundleName, std::string a_transactionRef,
                                         std::string a_productSku);
  void RemoveItem(int32_t a_itemID);  // all of that id
  bool InStorage(int32_t a_itemID) const;
  std::vector<Ref<StorageItem>> GetNewItems() const;

  std::vector<Ref<StorageItem>> m_storedItems;  // the oldest first

 private:
  void AddNew(Ref<StorageItem> a_item, std::string a_bundleName, std::string a_transactionRef,
              std::string a_productSku);

  int32_t m_nextItemID = 0;  // the last one that was given here
};

class OfferPurchaseRecord : public Object {
  QORV_TYPE(OfferPurchaseRecord, Object)
 public:
  OfferPurchaseRecord() = default;
  OfferPurchaseRecord(std::string a_sku, std::string a_expireTime)
      : m_sku(std::move(a_sku)), m_expireTime(std::move(a_expireTime)) {}
  explicit OfferPurchaseRecord(QSJsonReader& a_reader);
  double TimeRemaining() const;  // of the offer, in seconds
  std::string m_sku;
  std::string m_expireTime;  // in milliseconds since 1970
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
