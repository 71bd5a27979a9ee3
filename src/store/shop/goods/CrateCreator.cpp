/*
 * Turns the purchase of a crate into a server request and describes the crate for display. There
 * are two routes: opening at once, where the reply carries loot rewards, and storing, where it
 * carries safes for the player's purchase storage. For each route a request is built from a
 * message, a reader for the reply and the functions that apply the goods, and StoreGrant receives
 * it. Both messages get their common fields from Fill, and the display methods look up the safe
 * template by m_crateID.
 */
#include "store/shop/goods/CrateCreator.h"

#include "foundation/ids/HashAlgorithms.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "services/friends/QorvUserManager.h"
#include "simulation/economy/missions/TellMissions.h"
#include "simulation/economy/safes/SafeManager.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/player/PlayerRecords.h"
#include "store/catalog/Catalog.h"
#include "store/shop/QorvStoreManager.h"
#include "store/shop/goods/GrantToPlayer.h"
#include "store/shop/goods/StoreMessages.h"

namespace qorv {

QORV_DESCRIBE(CrateCreator) {
  type.Implements<IItemDisplayProvider>();
  QORV_FIELDS(m_crateID, m_pvpBandID);
}

CrateCreator::CrateCreator() : QorvStoreCreator(PurchaseType::Consumable) {}
// The product SKU becomes the object's name, which Fill later sends as ItemID; the bundle SKU is
// kept separately.
CrateCreator::CrateCreator(std::string a_bundleSKU, std::string a_productSKU, int32_t a_crateID, int32_t a_pvpBandID,
                           bool a_openImmediate, bool a_freeInDMOffers)
    : CrateCreator() {
  SetName(std::move(a_productSKU));
  m_bundleSKU = std::move(a_bundleSKU);
  m_crateID = a_crateID;
  m_pvpBandID = a_pvpBandID;
  m_openImmediate = a_openImmediate;
  m_freeInDMOffers = a_freeInDMOffers;
}

// Gives an existing creator new data but leaves its name, and so the product SKU, as it was.
void CrateCreator::SetNewData(std::string a_bundleSKU, int32_t a_crateID, int32_t a_pvpBandID, bool a_openImmediate,
                              bool a_freeInDMOffers) {
  m_bundleSKU = std::move(a_bundleSKU);
  m_crateID = a_crateID;
  m_pvpBandID = a_pvpBandID;
  m_openImmediate = a_openImmediate;
  m_freeInDMOffers = a_freeInDMOffers;
  GenerateTID();
}

// The id depends on the SKU alone, so the same SKU gives the same id each time. As a 32-bit hash
// it is not guaranteed to be unique.
uint32_t CrateCreator::CreateTID(const std::string& a_sku) {
  return HashAlgorithms::DJBHash(a_sku);
}

// --- Creating the goods ---

void CrateCreator::Fill(PurchaseCrateMessage& a_message) const {
  // Expects the name and crate fields to be set already, by the constructor or by SetNewData.
  a_message.HandleID = QorvUserManager::LocalPlayerHandleID();
  a_message.ItemID = Name();
  a_message.BundleSKU = m_bundleSKU;
  a_message.CrateID = m_crateID;
  a_message.CurrentPvPBandID = m_pvpBandID;
}

StoreGrant::Request CrateCreator::OpenRequest() const {
  const auto message = New<PurchaseCrateMessage>();
  Fill(*message);
  // Captures the crate id by value, so the reader needs neither this creator nor its current
  // m_crateID when the reply arrives.
  const auto read = [crate = m_crateID](const StoreGrant::Reply& a_reply) -> std::optional<StoreGrant::Loot> {
    const auto response = a_reply.Get<Ref<PurchaseCrateResponse>>();
    // No value means that the reply holds no usable goods, as opposed to a Loot with something to
    // apply.
    if (!response || !response->LootRewards) return std::nullopt;
    // Packs the granting into a function instead of doing it while the reply is read. Missions are
    // told after the rewards are granted, so they meet a player who already has them.
    const auto apply = [rewards = response->LootRewards](const Ref<PurchaseInfo>& a_info) {
      GrantToPlayer::Rewards(*rewards, a_info);
      TellMissions({TownOfPlayer()}, ToldTo::Missions);
    };
    return StoreGrant::Loot{response->LootRewards, crate, apply, [crate] { GrantToPlayer::TellEventsOfSafe(crate); }};
  };
  return {"QorvStoreAPI/RqCrCr", "QorvStoreAPI/RqCrCrG", message, read};
}

// An SKU that the catalog doesn't know gives an empty time, and the request is still built.
static std::string ExpireTimeOf(const std::string& a_sku) {
  const Item* item = Catalog::Get().GetItem(a_sku);
  return item ? item->expireTime : "";
}

// a_sku serves only to find the expiry time; the message's BundleSKU comes from m_bundleSKU
// through Fill.
StoreGrant::Request CrateCreator::StoreRequest(const std::string& a_sku) const {
  const auto message = New<PurchaseStorageCrateMessage>();
  Fill(*message);
  message->BundleExpireTime = ExpireTimeOf(a_sku);
  // Read when the request is built, so the title must be set before that. A repeated request takes
  // the title of that later moment.
  message->BundleName = QorvStoreManager::Get().ActiveProcessItemTitle;
  const auto read = [](const StoreGrant::Reply& a_reply) -> std::optional<StoreGrant::Loot> {
    const auto response = a_reply.Get<Ref<PurchaseStorageCrateResponse>>();
    if (!response || !response->Safes) return std::nullopt;
    // Copies the list into the function, which therefore doesn't depend on the response object.
    // Applying it needs a current player, because the safes go into that player's PurchaseStorage.
    const auto apply = [safes = *response->Safes](const Ref<PurchaseInfo>&) {
      for (const Ref<StorageSafe>& safe : safes) PlayerData::Current()->Info->PurchaseStorage->AddItem(safe);
      TellMissions({TownOfPlayer()}, ToldTo::Missions);
    };
    // A stored crate has not been opened: there are no rewards to pass on, -1 stands in place of
    // the crate id, and no function for safe events is given.
    return StoreGrant::Loot{nullptr, -1, apply};
  };
  return {"QorvStoreAPI/RqCrStCr", "QorvStoreAPI/RqCrStCrG", message, read, true};
}

Ref<Object> CrateCreator::CreateProductImmediate(const StoreCreateParams& a_params) {
  StoreGrant::RequestGoods(*this, a_params, OpenRequest());
  // Null because the goods come with the server's reply, not from this call. The delayed variant
  // returns null for the same reason.
  return nullptr;
}
Ref<Object> CrateCreator::CreateProductDelayed(const StoreCreateParams& a_params) {
  StoreGrant::RequestGoods(*this, a_params, StoreRequest(a_params.StoreSKU));
  return nullptr;
}
// Here m_openImmediate picks the route, whereas the two create methods each have theirs fixed.
// With the flag set the crate is requested for opening; without it, for storage under the SKU of
// the owed product.
void CrateCreator::RequestAgain(const OwedProduct& a_product, const Ref<LootBundle>& a_bundle) {
  StoreGrant::RequestAgain(*this, a_product, a_bundle, m_openImmediate ? OpenRequest() : StoreRequest(a_product.sku));
}

// --- Display data ---

QorvStoreCreator::ValidateStatus CrateCreator::Validate() const {
  // A crate id without a safe template is an error whatever else is set; with a template, the base
  // class decides.
  return SafeManager::Find(m_crateID) ? QorvStoreCreator::Validate() : ValidateStatus::Error;
}

// An unknown crate has no display data at all, while a known one without a display name is still
// shown, with an empty name.
std::optional<ItemDisplayData> CrateCreator::GetItemDisplayData() const {
  const SafeTemplate* safe = SafeManager::Find(m_crateID);
  if (!safe) return std::nullopt;
  return ItemDisplayData{safe->GetIcon(), safe->DisplayName ? safe->DisplayName->Text() : "",
                         ItemDisplayData::Category::SAFE, m_pvpBandID};
}
// Falls back to COMMON for an unknown crate, so callers get a usable rarity without checking
// first.
Enums::RARITY CrateCreator::DisplayRarity() const {
  const SafeTemplate* safe = SafeManager::Find(m_crateID);
  return safe ? safe->Rarity : Enums::RARITY::COMMON;
}
// The record carries the name, the crate id and the band id. The bundle SKU and the two flags are
// not passed on.
Ref<SVCCreator> CrateCreator::CreateSVCCreator() const {
  const auto record = Named<SVCCrateCreator>(Name());
  record->m_crateID = m_crateID;
  record->m_pvpBandID = m_pvpBandID;
  return record;
}

}  // namespace qorv
