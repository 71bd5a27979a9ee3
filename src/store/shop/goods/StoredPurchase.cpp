#include "store/shop/goods/StoredPurchase.h"

#include "analytics/events/QorvAnalytics.h"
#include "foundation/types/Describe.h"
#include "localisation/LocSettings.h"
#include "localisation/LocalizationText.h"
#include "localisation/MadlibBlock.h"
#include "net/ServerActionManager.h"
#include "simulation/economy/crystals/CrystalAttributeData.h"
#include "simulation/economy/crystals/CrystalInventory.h"
#include "simulation/economy/crystals/CrystalRequests.h"
#include "simulation/economy/rewards/LootRewards.h"
#include "simulation/economy/safes/CrateData.h"
#include "simulation/economy/safes/SafeManager.h"
#include "simulation/game/GameDataContainer.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/player/PlayerRecords.h"
#include "store/shop/goods/StoreMessages.h"

namespace qorv {

using enum Enums::RARITY;

// --- Crystals ---

void StoredPurchase::AddCrystals(const std::vector<Ref<CrystalAttributeData>>& a_crystals) {
  for (const Ref<CrystalAttributeData>& crystal : a_crystals) {
    PlayerData::Current()->Info->CrystalInventory->AddNewCrystal(crystal);
  }
}

Ref<LootTableRewards> StoredPurchase::AsRewards(const std::vector<Ref<CrystalAttributeData>>& a_crystals) {
  const auto rewards = New<LootTableRewards>();
  for (const Ref<CrystalAttributeData>& crystal : a_crystals) {
    rewards->AddReward(New<CrystalAttributeDataReward>(crystal, 1));
  }
  return rewards;
}

// --- Collecting ---

static void Note(const StorageItem& a_item, const char* a_event) {
  QorvAnalytics::StoreProductState(a_item.m_transactionRef, a_item.m_productSku, 1, a_event);
}
// Uses the current player data, which may have been reloaded in the meantime.
static void Remove(const StorageItem& a_item) {
  if (const PlayerData* player = PlayerData::Current()) player->Info->PurchaseStorage->RemoveItem(a_item.m_itemID);
}

static void Collect(const Ref<StorageSafe>& a_safe, StoredPurchase::RewardHandler a_rewardsRetrieved) {
  const SafeTemplate* safe = SafeManager::Find(a_safe->m_safeID);
  if (!safe) {
    Note(*a_safe, "Fail");
    if (a_rewardsRetrieved) a_rewardsRetrieved(nullptr);
    return;
  }
  const auto crate = New<CrateData>(*safe, a_safe->m_bandID);
  crate->TransactionRef = a_safe->m_transactionRef;
  crate->Sku = a_safe->m_productSku;
  Note(*a_safe, "Collect");
  const auto onRewards = [a_safe, a_rewardsRetrieved](LootTableRewards* a_rewards) {
    a_rewards ? Remove(*a_safe) : Note(*a_safe, "Fail");
    if (a_rewardsRetrieved) a_rewardsRetrieved(a_rewards);
  };
  crate->GetRewards(CrateData::StorageLocation::PurchaseStorage, a_safe->m_itemID, onRewards);
}

static void Collect(const Ref<StorageCrystalPack>& a_pack, const StoredPurchase::RewardHandler& a_rewardsRetrieved) {
  const auto message = New<GenerateStorageCrystalPackMessage>();
  message->CrystalPack = a_pack;
  Note(*a_pack, "Collect");
  const auto onFail = [a_pack, a_rewardsRetrieved] {
    Note(*a_pack, "Fail");
    if (a_rewardsRetrieved) a_rewardsRetrieved(nullptr);
  };
  const auto onReply = [a_pack, a_rewardsRetrieved, onFail](const ServerActionManager::Response* a_response) {
    if (a_response && a_response->StatusCode == QVServiceClient::ERROR) {  // collected on another device
      ServerActionManager::Get().Disconnected(ServerActionManager::ConnectionProblem::SyncError, "StoredPurchase");
    }
    const auto response = a_response ? a_response->Get<Ref<GeneratedCrystalResponse>>() : nullptr;
    if (!response || !PlayerData::Current()) return onFail();
    const Ref<LootTableRewards> rewards = StoredPurchase::AsRewards(response->AttributeData);
    StoredPurchase::AddCrystals(response->AttributeData);
    Remove(*a_pack);
    if (a_rewardsRetrieved) a_rewardsRetrieved(rewards.Get());
  };
  ServerActionManager::SendVTSRequest("CrystalAPI/GenerateStorageCrystalPack",
                                      {{"a_message", Value(Ref<Object>(message))}}, onReply,
                                      {.callNormalCallbackOnFailure = true});
}

void StoredPurchase::CollectItem(const Ref<StorageItem>& a_item, RewardHandler a_rewardsRetrieved) {
  if (const auto safe = As<StorageSafe>(a_item)) Collect(safe, std::move(a_rewardsRetrieved));
  if (const auto pack = As<StorageCrystalPack>(a_item)) Collect(pack, a_rewardsRetrieved);
}

// --- Display data ---

static int32_t CountOf(const StorageCrystalPack& a_pack, Enums::RARITY a_rarity) {
  const auto index = static_cast<size_t>(a_rarity);
  return index < a_pack.m_rarityCount.size() ? a_pack.m_rarityCount[index] : 0;
}
static bool HasCounts(const StorageCrystalPack& a_pack) {
  return a_pack.m_rarityCount.size() >= 4;
}

int32_t StoredPurchase::GetIcon(const StorageItem& a_item) {
  if (const auto* safe = dynamic_cast<const StorageSafe*>(&a_item)) {
    const SafeTemplate* found = SafeManager::Find(safe->m_safeID);
    return found ? found->GetIcon() : 0;
  }
  const auto* pack = dynamic_cast<const StorageCrystalPack*>(&a_item);
  const GameDataContainer* data = GameDataContainer::Instance();
  if (!pack || !data) return 0;
  Enums::RARITY rarity = HasCounts(*pack) ? COMMON : RARE;
  for (const Enums::RARITY rarer : {RARE, EPIC, LEGENDARY}) {
    if (HasCounts(*pack) && CountOf(*pack, rarer) > 0) rarity = rarer;
  }
  return data->GetMeteorRarityIcon(rarity);
}

static std::string CreateDescription(int32_t a_amount, Enums::RARITY a_rarity) {
  MadlibBlock madlibs;
  madlibs.AddArg("AMT", std::to_string(a_amount));
  madlibs.AddArg("RARITY", a_rarity == NONE ? "" : Value(a_rarity).ToText());
  madlibs.AddArg("PLURAL", a_amount == 1 ? "" : "s");
  LocalizationText* text = LocSettings::Current().StoreDelayedCrystalPackDsc();
  std::string description = text ? text->GetStringWithFormat(madlibs) : "";
  const size_t gap = description.find("  ");  // remove the double space that is left if there is no rarity
  return gap == std::string::npos ? description : description.erase(gap, 1);
}

std::string StoredPurchase::GetName(const StorageItem& a_item) {
  if (const auto* safe = dynamic_cast<const StorageSafe*>(&a_item)) {
    const SafeTemplate* found = SafeManager::Find(safe->m_safeID);
    return found && found->DisplayName ? found->DisplayName->Text() : "";
  }
  const auto* pack = dynamic_cast<const StorageCrystalPack*>(&a_item);
  if (!pack) return "";
  if (!HasCounts(*pack)) return CreateDescription(static_cast<int32_t>(pack->m_genIDs.size()), NONE);
  std::string name;
  LocalizationText* word = LocSettings::Current().AndTxt();
  for (size_t i = pack->m_rarityCount.size(); i-- > 0;) {
    if (pack->m_rarityCount[i] <= 0) continue;
    if (!name.empty()) name += " " + (word ? word->Text() : "") + " ";
    name += CreateDescription(pack->m_rarityCount[i], static_cast<Enums::RARITY>(i));
  }
  return name;
}

Enums::RARITY StoredPurchase::GetRarity(const StorageItem& a_item) {
  if (const auto* safe = dynamic_cast<const StorageSafe*>(&a_item)) {
    const SafeTemplate* found = SafeManager::Find(safe->m_safeID);
    return found ? found->Rarity : RARE;
  }
  const auto* pack = dynamic_cast<const StorageCrystalPack*>(&a_item);
  for (size_t i = pack ? pack->m_rarityCount.size() : 0; i-- > 0;) {
    if (pack->m_rarityCount[i] > 0) return static_cast<Enums::RARITY>(i);
  }
  return COMMON;
}

}  // namespace qorv
