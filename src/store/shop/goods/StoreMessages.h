// Requests and responses of the game server's store API. The names of classes and fields are defined by the server. A
// std::optional without a value is sent as null.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "foundation/Ref.h"
#include "foundation/types/Enums.h"

namespace qorv {

class LootTableRewards;
class StorageCrystalPack;
class StorageSafe;

// --- Requests ---

class PurchaseMessage : public Object {
  QORV_TYPE(PurchaseMessage, Object)
 public:
  std::optional<std::string> TransactionRef;
  std::optional<std::string> HandleID;
};

class CatalogPurchaseMessage : public PurchaseMessage {
  QORV_TYPE(CatalogPurchaseMessage, PurchaseMessage)
 public:
  int32_t Quantity = 0;
  std::optional<std::string> SKU;
  std::optional<std::string> ItemID;
  std::optional<std::string> MailKey;
  std::optional<int32_t> Price;  // of the whole item, as displayed; only for game currencies
};

class PurchaseCrateMessage : public CatalogPurchaseMessage {
  QORV_TYPE(PurchaseCrateMessage, CatalogPurchaseMessage)
 public:
  std::optional<std::string> BundleSKU;
  std::optional<std::string> BundleExpireTime;
  int32_t CrateID = 0;
  int32_t CurrentPvPBandID = 0;
};

class PurchaseStorageCrateMessage final : public PurchaseCrateMessage {
  QORV_TYPE(PurchaseStorageCrateMessage, PurchaseCrateMessage)
 public:
  std::optional<std::string> BundleName;
};

class PurchaseCrystalPackMessage : public CatalogPurchaseMessage {
  QORV_TYPE(PurchaseCrystalPackMessage, CatalogPurchaseMessage)
 public:
  std::vector<int32_t> GeneratorIDs;
};

class PurchaseStorageCrystalPackMessage final : public PurchaseCrystalPackMessage {
  QORV_TYPE(PurchaseStorageCrystalPackMessage, PurchaseCrystalPackMessage)
 public:
  std::optional<std::string> BundleName;
};

class PurchaseCurrencyMessage final : public CatalogPurchaseMessage {
  QORV_TYPE(PurchaseCurrencyMessage, CatalogPurchaseMessage)
 public:
  Enums::RTYPE CurrencyType = Enums::RTYPE::GOLD;
};

class PurchaseTokenMessage final : public CatalogPurchaseMessage {
  QORV_TYPE(PurchaseTokenMessage, CatalogPurchaseMessage)
 public:
  std::optional<std::string> ResourceID;
};

class PurchasePvpTokenMessage final : public CatalogPurchaseMessage {
  QORV_TYPE(PurchasePvpTokenMessage, CatalogPurchaseMessage)
 public:
  std::optional<std::string> ResourceID;
  int32_t SlotIndex = 0;
  int32_t PurchaseCost = 0;
  int32_t StartCount = 0;
};

class PurchaseEventBoosterMessage final : public CatalogPurchaseMessage {
  QORV_TYPE(PurchaseEventBoosterMessage, CatalogPurchaseMessage)
};

class PurchaseDustStoreMeteorMessage final : public PurchaseMessage {
  QORV_TYPE(PurchaseDustStoreMeteorMessage, PurchaseMessage)
 public:
  int32_t MeteorSlotIndex = 0;
  int32_t MeteorSlotOptionIndex = 0;
  int32_t SafeID = 0;  // as displayed
  Enums::RTYPE ResourceType = Enums::RTYPE::GOLD;
  int32_t PurchaseCost = 0;
};

class PurchaseDustStoreCrystalMessage final : public PurchaseMessage {
  QORV_TYPE(PurchaseDustStoreCrystalMessage, PurchaseMessage)
 public:
  int32_t CrystalSlotIndex = 0;
  int32_t CrystalSlotOptionIndex = 0;
  Enums::RTYPE ResourceType = Enums::RTYPE::GOLD;
  int32_t PurchaseCost = 0;
};

class PurchaseCostMessage final : public Object {
  QORV_TYPE(PurchaseCostMessage, Object)
 public:
  Enums::RTYPE CurrencyType = Enums::RTYPE::GOLD;
  int32_t Amount = 0;
  std::string SKU;
  bool IsOffer = false;
  std::string RelID;
  std::string ExpireTime;
};

class GenerateStorageCrystalPackMessage final : public Object {
  QORV_TYPE(GenerateStorageCrystalPackMessage, Object)
 public:
  GenerateStorageCrystalPackMessage();
  ~GenerateStorageCrystalPackMessage() override;
  Ref<StorageCrystalPack> CrystalPack;
};

// --- Responses. PurchaseCrystalPackResponse is defined with the crystals ---

class PurchaseCrateResponse final : public Object {
  QORV_TYPE(PurchaseCrateResponse, Object)
 public:
  PurchaseCrateResponse();
  ~PurchaseCrateResponse() override;
  Ref<LootTableRewards> LootRewards;
};

class PurchaseStorageCrateResponse final : public Object {
  QORV_TYPE(PurchaseStorageCrateResponse, Object)
 public:
  PurchaseStorageCrateResponse();
  ~PurchaseStorageCrateResponse() override;
  std::optional<std::vector<Ref<StorageSafe>>> Safes;
};

class PurchaseStorageCrystalPackResponse final : public Object {
  QORV_TYPE(PurchaseStorageCrystalPackResponse, Object)
 public:
  PurchaseStorageCrystalPackResponse();
  ~PurchaseStorageCrystalPackResponse() override;
  std::optional<std::vector<Ref<StorageCrystalPack>>> CrystalPacks;
};

class PurchaseCurrencyResponse final : public Object {
  QORV_TYPE(PurchaseCurrencyResponse, Object)
 public:
  Enums::RTYPE CurrencyType = Enums::RTYPE::GOLD;
  int32_t Amount = 0;
};

class PurchaseTokenResponse final : public Object {
  QORV_TYPE(PurchaseTokenResponse, Object)
 public:
  std::string ResourceID;
  int32_t Amount = 0;
};

class PurchasePvpTokenResponse final : public Object {
  QORV_TYPE(PurchasePvpTokenResponse, Object)
 public:
  bool IsSyncMessage = false;  // the server's data is different, so nothing was sold
  std::string ResourceID;
  int32_t SlotIndex = 0;
  int32_t Gold = 0;
  int32_t TokenCount = 0;
};

class PurchaseEventBoosterResponse final : public Object {
  QORV_TYPE(PurchaseEventBoosterResponse, Object)
 public:
  int32_t BoosterID = 0;
};

class PurchaseDustStoreMeteorResponse final : public Object {
  QORV_TYPE(PurchaseDustStoreMeteorResponse, Object)
 public:
  PurchaseDustStoreMeteorResponse();
  ~PurchaseDustStoreMeteorResponse() override;
  int32_t MeteorSlotIndex = 0;
  Ref<LootTableRewards> LootRewards;
};

class PurchaseDustStoreCrystalResponse final : public Object {
  QORV_TYPE(PurchaseDustStoreCrystalResponse, Object)
 public:
  PurchaseDustStoreCrystalResponse();
  ~PurchaseDustStoreCrystalResponse() override;
  int32_t CrystalSlotIndex = 0;
  Ref<LootTableRewards> LootRewards;
};

}  // namespace qorv
