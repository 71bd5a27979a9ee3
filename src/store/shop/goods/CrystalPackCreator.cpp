/*
 * Builds the two server requests for a crystal pack, one answered with crystals and one answered
 * with packs for the purchase storage, and passes them to StoreGrant. Each request carries a
 * reader that checks the reply and returns the loot together with an apply callback. Only that
 * callback changes the player's data, so reading a reply has no effect by itself. The choice
 * between the requests depends on m_openImmediate, both for a first purchase and for a repeat.
 */
#include "store/shop/goods/CrystalPackCreator.h"

#include "foundation/ids/HashAlgorithms.h"
#include "foundation/types/Describe.h"
#include "services/friends/QorvUserManager.h"
#include "simulation/economy/crystals/CrystalRequests.h"
#include "simulation/game/GameDataContainer.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/player/PlayerRecords.h"
#include "store/shop/QorvStoreManager.h"
#include "store/shop/goods/StoreMessages.h"
#include "store/shop/goods/StoredPurchase.h"

namespace qorv {

QORV_DESCRIBE(CrystalPackCreator) {
  type.Implements<IItemPackDisplayProvider, IItemDisplayProvider>();
  QORV_FIELDS(m_generatorIDs);
}

CrystalPackCreator::CrystalPackCreator() : QorvStoreCreator(PurchaseType::Consumable) {}

// The id is computed before a_sku is moved into the name, because the string has no reliable
// content after the move.
void CrystalPackCreator::SetData(std::string a_sku, bool a_openImmediate, bool a_freeInDMOffers) {
  m_tid = static_cast<int32_t>(CreateTID(a_sku));
  SetName(std::move(a_sku));
  m_openImmediate = a_openImmediate;
  m_freeInDMOffers = a_freeInDMOffers;
}
uint32_t CrystalPackCreator::CreateTID(const std::string& a_sku) {
  return HashAlgorithms::DJBHash(a_sku);
}

// --- Creating the goods ---

void CrystalPackCreator::Fill(PurchaseCrystalPackMessage& a_message) const {
  // Both requests use this method, since the storage message is also accepted as a
  // PurchaseCrystalPackMessage. A field set here is therefore sent for immediate and stored packs
  // alike.
  a_message.HandleID = QorvUserManager::LocalPlayerHandleID();
  a_message.ItemID = Name();
  a_message.GeneratorIDs = m_generatorIDs;
}

StoreGrant::Request CrystalPackCreator::OpenRequest() const {
  const auto message = New<PurchaseCrystalPackMessage>();
  Fill(*message);
  const auto read = [](const StoreGrant::Reply& a_reply) -> std::optional<StoreGrant::Loot> {
    // The raw JSON is tested before decoding, so a reply without the array counts as unreadable
    // and not as a pack without crystals. An empty array passes this test.
    if (!a_reply.Json()["GeneratedCrystalData"].IsArray()) return std::nullopt;
    const auto response = a_reply.Get<Ref<PurchaseCrystalPackResponse>>();
    if (!response) return std::nullopt;
    // The crystals are captured by value because apply is returned to the caller and outlives the
    // local response.
    const auto apply = [crystals = response->GeneratedCrystalData](const Ref<PurchaseInfo>&) {
      StoredPurchase::AddCrystals(crystals);
    };
    return StoreGrant::Loot{StoredPurchase::AsRewards(response->GeneratedCrystalData), -1, apply};
  };
  return {"QorvStoreAPI/RqCrCrPa", "QorvStoreAPI/RqCrCrPaG", message, read};
}

StoreGrant::Request CrystalPackCreator::StoreRequest() const {
  const auto message = New<PurchaseStorageCrystalPackMessage>();
  Fill(*message);
  // This title is shared state of the store manager and is read while the request is built, so it
  // must already belong to the item being bought.
  message->BundleName = QorvStoreManager::Get().ActiveProcessItemTitle;
  const auto read = [](const StoreGrant::Reply& a_reply) -> std::optional<StoreGrant::Loot> {
    const auto response = a_reply.Get<Ref<PurchaseStorageCrystalPackResponse>>();
    // A missing list is rejected, but an empty one is accepted and adds nothing to the storage.
    if (!response || !response->CrystalPacks) return std::nullopt;
    const auto apply = [packs = *response->CrystalPacks](const Ref<PurchaseInfo>&) {
      for (const Ref<StorageCrystalPack>& pack : packs) PlayerData::Current()->Info->PurchaseStorage->AddItem(pack);
    };
    // There is no reward list, because the packs only move to the purchase storage here and their
    // crystals are not granted yet.
    return StoreGrant::Loot{nullptr, -1, apply};
  };
  return {"QorvStoreAPI/RqCrStCrPa", "QorvStoreAPI/RqCrStCrPaG", message, read, true};
}

// Returns null because the crystals arrive later with the server's reply, not as an object from
// this call.
Ref<Object> CrystalPackCreator::CreateProductImmediate(const StoreCreateParams& a_params) {
  StoreGrant::RequestGoods(*this, a_params, OpenRequest());
  return nullptr;
}
Ref<Object> CrystalPackCreator::CreateProductDelayed(const StoreCreateParams& a_params) {
  StoreGrant::RequestGoods(*this, a_params, StoreRequest());
  return nullptr;
}
// Uses the same flag as CreateProduct. If m_openImmediate changed after the purchase, the repeat
// would ask for the other kind of delivery.
void CrystalPackCreator::RequestAgain(const OwedProduct& a_product, const Ref<LootBundle>& a_bundle) {
  StoreGrant::RequestAgain(*this, a_product, a_bundle, m_openImmediate ? OpenRequest() : StoreRequest());
}

// --- Display data ---

std::optional<ItemDisplayData> CrystalPackCreator::GetItemDisplayData() const {
  // An empty pack or missing game data gives image 0, but never std::nullopt. The icon is the rare
  // one whatever the generators are.
  const GameDataContainer* data = m_generatorIDs.empty() ? nullptr : GameDataContainer::Instance();
  return ItemDisplayData{data ? data->GetMeteorRarityIcon(Enums::RARITY::RARE) : 0, "",
                         ItemDisplayData::Category::CRYSTAL};
}

Ref<SVCCreator> CrystalPackCreator::CreateSVCCreator() const {
  const auto record = Named<SVCCrystalCreator>(Name());
  record->m_generatorIDs = m_generatorIDs;
  return record;
}

}  // namespace qorv
