#include "store/shop/goods/StoreMessages.h"

#include "foundation/types/Describe.h"
#include "simulation/economy/rewards/LootTableRewards.h"
#include "simulation/player/PlayerRecords.h"

namespace qorv {

QORV_DESCRIBE(PurchaseMessage) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(TransactionRef, HandleID);
}
QORV_DESCRIBE(CatalogPurchaseMessage) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(Quantity, SKU, ItemID, MailKey, Price);
}
QORV_DESCRIBE(PurchaseCrateMessage) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(BundleSKU, BundleExpireTime, CrateID, CurrentPvPBandID);
}
QORV_DESCRIBE(PurchaseStorageCrateMessage) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(BundleName);
}
QORV_DESCRIBE(PurchaseCrystalPackMessage) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(GeneratorIDs);
}
QORV_DESCRIBE(PurchaseStorageCrystalPackMessage) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(BundleName);
}
QORV_DESCRIBE(PurchaseCurrencyMessage) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(CurrencyType);
}
QORV_DESCRIBE(PurchaseTokenMessage) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(ResourceID);
}
QORV_DESCRIBE(PurchasePvpTokenMessage) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(ResourceID, SlotIndex, PurchaseCost, StartCount);
}
QORV_DESCRIBE(PurchaseEventBoosterMessage) {
  type.Namespace("QorvSim.Common");
}
QORV_DESCRIBE(PurchaseDustStoreMeteorMessage) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(MeteorSlotIndex, MeteorSlotOptionIndex, SafeID, ResourceType, PurchaseCost);
}
QORV_DESCRIBE(PurchaseDustStoreCrystalMessage) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(CrystalSlotIndex, CrystalSlotOptionIndex, ResourceType, PurchaseCost);
}
QORV_DESCRIBE(PurchaseCostMessage) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(CurrencyType, Amount, SKU, IsOffer, RelID, ExpireTime);
}
QORV_DESCRIBE(GenerateStorageCrystalPackMessage) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(CrystalPack);
}

QORV_DESCRIBE(PurchaseCrateResponse) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(LootRewards);
}
QORV_DESCRIBE(PurchaseStorageCrateResponse) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(Safes);
}
QORV_DESCRIBE(PurchaseStorageCrystalPackResponse) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(CrystalPacks);
}
QORV_DESCRIBE(PurchaseCurrencyResponse) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(CurrencyType, Amount);
}
QORV_DESCRIBE(PurchaseTokenResponse) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(ResourceID, Amount);
}
QORV_DESCRIBE(PurchasePvpTokenResponse) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(IsSyncMessage, ResourceID, SlotIndex, Gold, TokenCount);
}
QORV_DESCRIBE(PurchaseEventBoosterResponse) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(BoosterID);
}
QORV_DESCRIBE(PurchaseDustStoreMeteorResponse) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(MeteorSlotIndex, LootRewards);
}
QORV_DESCRIBE(PurchaseDustStoreCrystalResponse) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(CrystalSlotIndex, LootRewards);
}

#define QORV_MADE_HERE(Name) \
  Name::Name() = default;    \
  Name::~Name() = default;
QORV_EACH(QORV_MADE_HERE, GenerateStorageCrystalPackMessage, PurchaseCrateResponse, PurchaseStorageCrateResponse,
          PurchaseStorageCrystalPackResponse, PurchaseDustStoreMeteorResponse, PurchaseDustStoreCrystalResponse)

}  // namespace qorv
