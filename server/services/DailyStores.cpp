// The two stores with daily offers: tokens for gold, whose price rises with each purchase, and safes and crystals for
// dust.
#include <algorithm>

#include "serialization/json/SerializerBridge.h"
#include "server/CrystalMaker.h"
#include "server/GameServer.h"
#include "server/Loot.h"
#include "server/PlayerGame.h"
#include "simulation/economy/crystals/CrystalAttributeData.h"
#include "simulation/economy/crystals/CrystalInventory.h"
#include "simulation/economy/crystals/CrystalSlotAttributes.h"
#include "simulation/economy/missions/ChallengeData.h"
#include "simulation/economy/progression/LevelInfoManager.h"
#include "simulation/economy/rewards/LootAmounts.h"
#include "simulation/economy/rewards/LootRewards.h"
#include "simulation/economy/rewards/LootTableRewards.h"
#include "simulation/economy/rules/GameEventParticipant.h"
#include "simulation/economy/safes/CrateData.h"
#include "simulation/economy/safes/DustStoreData.h"
#include "simulation/economy/safes/DustStoreManager.h"
#include "simulation/economy/safes/PvpBandShopManager.h"
#include "simulation/economy/safes/SafeManager.h"
#include "simulation/game/GameInstance.h"
#include "simulation/game/RandomManager.h"
#include "simulation/game/SyncedExpirationDate.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingManager.h"
#include "simulation/units/TowerDataTemplate.h"
#include "simulation/units/UnitManager.h"
#include "simulation/units/UnitTemplate.h"
#include "simulation/world/PvPData.h"

namespace qorv {
namespace {

// Returns a random index according to the weights; empty if all are 0.
std::optional<size_t> ChooseWeighted(PlayerGame& a_game, const std::vector<int32_t>& a_weights) {
  int32_t all = 0;
  for (const int32_t weight : a_weights) all += weight;
  if (all < 1) return {};
  int32_t chosen = a_game.Game()->Random->NextInt(0, all);
  size_t index = 0;
  while (chosen >= a_weights[index]) chosen -= a_weights[index++];
  return index;
}

// --- Tokens ---

const PvpBandShopSettings& TokenPrices() {
  return *PvpBandShopManager::Get().Manifest->PvpBandShopSettings;
}

struct Token {
  std::string resource;
  Enums::RARITY rarity;
  bool isOwned;
  bool isNeeded;  // false if the player has all tokens for the last level
};

std::vector<Token> AllTokens(PlayerGame& a_game) {
  std::vector<Token> tokens;
  const TownData& town = *a_game.Data().Town;
  const LevelInfoManager& levels = LevelInfoManager::Get();
  for (const auto& [resource, unit] : UnitManager::Get().Manifest->ResourceIDMap) {
    const bool isOwned = town.GetCitizenDataByID(unit->UnitTemplateID) != nullptr;
    tokens.push_back({resource, unit->Rarity, isOwned, levels.NeedsTokens(town, *unit)});
  }
  for (const Ref<TowerDataTemplate>& tower : BuildingManager::Get().GetTowers()) {
    if (!tower->IsResourceObject()) continue;
    const bool isOwned = town.GetTowerDataByID(tower->TemplateID) != nullptr;
    tokens.push_back({tower->TokenResourceID(), tower->m_rarity, isOwned, levels.NeedsTokens(town, *tower)});
  }
  return tokens;
}

// More expensive slots contain rarer tokens. If there are none of that rarity, uses any others. Tokens that the player
// does not need are only offered if he needs none of the slot's rarity.
void FillTokenSlots(PlayerGame& a_game) {
  constexpr int32_t c_weight = 100;
  std::vector<Ref<TokenPurchaseData>>& slots = a_game.Data().PvP->m_tokenPurchaseInfo;
  slots.clear();
  std::vector<Token> tokens = AllTokens(a_game);
  const auto places = static_cast<int32_t>(TokenPrices().SlotProperties.size());
  for (int32_t place = 0; place < places && !tokens.empty(); ++place) {
    const auto fits = [place](const Token& a_token) {
      return std::clamp(int32_t(a_token.rarity) - int32_t(Enums::RARITY::COMMON), 0, 2) == place;
    };
    const bool isAny = std::ranges::none_of(tokens, fits);
    const auto choose = [&](bool a_isNeeded) {
      std::vector<int32_t> weights;
      for (const Token& token : tokens) {
        const int32_t weight = token.isOwned ? c_weight : TokenPrices().GetNewTokenModifiedWeight(place, c_weight);
        weights.push_back((isAny || fits(token)) && token.isNeeded == a_isNeeded ? weight : 0);
      }
      return ChooseWeighted(a_game, weights);
    };
    std::optional<size_t> chosen = choose(true);
    if (!chosen) chosen = choose(false);
    if (!chosen) continue;
    const auto slot = New<TokenPurchaseData>();
    slot->TokenResourceID = tokens[*chosen].resource;
    slots.push_back(slot);
    tokens.erase(tokens.begin() + static_cast<std::ptrdiff_t>(*chosen));
  }
}

template <bool IsForced>
Json GetTokenStore(ServerCall& a_call) {
  PlayerGame game(a_call.server, a_call.Caller());
  PvPData& standing = *game.Data().PvP;
  if (IsForced || !standing.DailyRecordResetTime || standing.DailyRecordResetTime->IsExpired()) {
    FillTokenSlots(game);
    standing.DailyRecordResetTime = New<SyncedExpirationDate>(a_call.server.DayEnd());
    game.Store();
  }
  const auto response = New<AvalibleTokensResponse>();
  response->TokenPurchaseInfo = standing.m_tokenPurchaseInfo;
  response->ServerResetTime = standing.DailyRecordResetTime;
  return PlayerGame::ToRecord(response);
}

// If the client does not know of the previous purchase yet, returns the current state without selling anything.
Json BuyTokens(ServerCall& a_call) {
  const Json order = a_call.ReadJson("a_purchaseMessage");
  const int32_t slot = Number(order, "SlotIndex");
  PlayerGame game(a_call.server, a_call.Caller());
  PvPData& standing = *game.Data().PvP;
  const bool isOpen = standing.DailyRecordResetTime && !standing.DailyRecordResetTime->IsExpired();
  const size_t slots = std::min(standing.m_tokenPurchaseInfo.size(), TokenPrices().SlotProperties.size());
  if (!isOpen || slot < 0 || slot >= static_cast<int32_t>(slots)) {
    throw Refusal("InvalidPurchase", "These tokens are no longer on sale.");
  }
  TokenPurchaseData& offer = *standing.m_tokenPurchaseInfo[static_cast<size_t>(slot)];
  if (order["ResourceID"].AsText() != offer.TokenResourceID) {
    throw Refusal("InvalidPurchase", "These tokens are no longer on sale.");
  }
  const auto respond = [&](bool a_isSync, int32_t a_gold, int32_t a_count) {
    return Json::Object({{"IsSyncMessage", a_isSync},
                         {"ResourceID", offer.TokenResourceID},
                         {"SlotIndex", slot},
                         {"Gold", a_gold},
                         {"TokenCount", a_count}});
  };
  const int32_t bought = offer.TokenPurchaseCount;
  const int32_t known = Number(order, "StartCount");
  if (known >= 0 && known < bought) {
    return respond(true, TokenPrices().GetCumulativeCost(slot, known + 1, bought - known), bought);
  }
  const int32_t count = Number(order, "Quantity");
  if (known != bought || count < 1 || count > TokenPrices().GetDailyLimit(slot) - bought) {
    throw Refusal("InvalidPurchase", "The quantity exceeds the daily limit.");
  }
  const int32_t gold = TokenPrices().GetCumulativeCost(slot, known + 1, count);
  if (Number(order, "PurchaseCost") != gold) {
    throw Refusal("CostMessageError", "The price is " + std::to_string(gold) + ".");
  }
  game.Pay(Enums::RTYPE::GOLD, gold);
  offer.TokenPurchaseCount += count;
  Loot::GrantTokens(game, offer.TokenResourceID, count);
  game.Store();
  return respond(false, gold, count);
}

// --- Dust ---

// Returns the category for the highest level up to the town's.
template <class Category>
const Category* CategoryFor(Category* (DustStoreManager::*a_find)(int32_t) const, int32_t& a_level) {
  for (; a_level > 0; --a_level) {
    if (const Category* category = (DustStoreManager::Get().*a_find)(a_level)) return category;
  }
  return nullptr;
}

template <class Slot>
int32_t DrawOption(PlayerGame& a_game, const Slot& a_slot) {
  std::vector<int32_t> weights;
  for (const auto& option : a_slot.m_slotOptions) weights.push_back(option->m_weight);
  const std::optional<size_t> chosen = ChooseWeighted(a_game, weights);
  return chosen ? static_cast<int32_t>(*chosen) : -1;
}

// Each attribute is a factor of the price, even if it is hidden.
class CrystalPrice {
 public:
  CrystalPrice(const DustStoreCrystalSlotOption& a_option)
      : m_option(a_option), m_table(DustStoreManager::Get().GetPriceTableTemplate(a_option.m_dustStorePriceTableID)) {}

  template <class T>
  void Multiply(const char* a_name, bool a_isShown, const T& a_value,
                FixedValue (DustStorePriceTableTemplate::*a_hidden)(std::string_view, Enums::RTYPE, FixedValue) const) {
    if (!m_table) return;
    const Enums::RTYPE type = m_option.m_resourceType;
    m_price = m_price * (a_isShown ? m_table->GetValueForExposedAtribute(a_name, a_value, type, FixedValue::ONE)
                                   : (m_table->*a_hidden)(a_name, type, FixedValue::ONE));
  }
  int32_t Total() const { return m_price.ToInt(); }

 private:
  const DustStoreCrystalSlotOption& m_option;
  const DustStorePriceTableTemplate* m_table;
  FixedValue m_price = FixedValue::ONE;
};

// Fills in the visible attributes of the crystal and its price.
void Describe(DustStoreCrystalSlotData& a_slot, const DustStoreCrystalSlotOption& a_option,
              const CrystalAttributeData& a_crystal) {
  using Shown = DustStoreCrystalSlotOption::ExposedProperties;
  using Table = DustStorePriceTableTemplate;
  a_slot.m_crystalSlotID = a_crystal.SlotIndex();
  if (a_option.IsPropertyExposed(Shown::Rarity)) {
    a_slot.m_rarityData = New<CrystalSlotRarityData>();
    a_slot.m_rarityData->m_rarity = a_crystal.Rarity;
  }
  if (a_option.IsPropertyExposed(Shown::Faction)) {
    a_slot.m_factionData = New<CrystalSlotFactionData>();
    a_slot.m_factionData->m_faction = a_crystal.Faction;
  }
  if (a_option.IsPropertyExposed(Shown::SetID)) {
    a_slot.m_setIDData = New<CrystalSlotSetIDData>();
    a_slot.m_setIDData->m_setID = a_crystal.SetIndex;
  }
  if (a_option.IsPropertyExposed(Shown::PrimaryMod)) {
    a_slot.m_primaryModNameData = New<CrystalSlotPrimaryModData>();
    a_slot.m_primaryModNameData->m_primaryModName = a_crystal.PrimaryModifierName;
  }
  CrystalPrice price(a_option);
  price.Multiply("Rarity", a_slot.m_rarityData != nullptr, a_crystal.Rarity, &Table::GetNotExposedRarityValue);
  price.Multiply("Faction", a_slot.m_factionData != nullptr, a_crystal.Faction, &Table::GetNotExposedFactionValue);
  price.Multiply("SetID", a_slot.m_setIDData != nullptr, a_crystal.SetIndex, &Table::GetNotExposedIntValue);
  price.Multiply("PrimaryMod", a_slot.m_primaryModNameData != nullptr, a_crystal.PrimaryModifierName,
                 &Table::GetNotExposedStringValue);
  a_slot.m_cost = price.Total();
}

// The crystals are created at the start of the day, because some of their attributes are visible. They are stored by
// player and slot.
std::string CrystalKey(const Player& a_player, int32_t a_place) {
  return a_player.handle + "/" + std::to_string(a_place);
}

Ref<DustStoreData> NewDustStore(ServerCall& a_call, PlayerGame& a_game) {
  const auto store = New<DustStoreData>();
  store->m_dailyResetTime = QorvTime(a_call.server.DayEnd());
  store->m_categoryTemplateLevel = a_game.Town().TownLevel();
  const auto* safes = CategoryFor(&DustStoreManager::GetMeteorCategoryTemplate, store->m_categoryTemplateLevel);
  const auto* crystals = CategoryFor(&DustStoreManager::GetCrystalCategoryTemplate, store->m_categoryTemplateLevel);
  for (int32_t place = 0; safes && place < safes->SlotCount(); ++place) {
    const auto slot = New<DustStoreMeteorSlotData>();
    slot->m_selectedOptionIndex = DrawOption(a_game, *safes->GetSlotTemplate(place));
    store->m_meteorSlotData.push_back(slot);
  }
  GameEventParticipant event(a_game.Game());
  for (int32_t place = 0; crystals && place < crystals->SlotCount(); ++place) {
    const auto slot = New<DustStoreCrystalSlotData>();
    slot->m_selectedOptionIndex = DrawOption(a_game, *crystals->GetSlotTemplate(place));
    store->m_crystalSlotData.push_back(slot);
    const auto* option = crystals->GetSlotTemplate(place)->GetSlotOption(slot->m_selectedOptionIndex);
    const Ref<CrystalAttributeData> crystal = option ? CrystalMaker::Make(option->m_generatorID, event) : nullptr;
    if (!crystal) continue;
    Describe(*slot, *option, *crystal);
    a_call.server.StoreValue("dust", CrystalKey(a_call.Caller(), place), Json(SerializerBridge::ToJson(crystal)));
  }
  return store;
}

void StoreDust(ServerCall& a_call, const Ref<DustStoreData>& a_store) {
  a_call.Caller().record.Set("DustStoreData", PlayerGame::ToRecord(a_store));
}

template <bool IsForced>
Json GetDustStore(ServerCall& a_call) {
  PlayerGame game(a_call.server, a_call.Caller());
  Ref<DustStoreData> store = game.Data().DustStoreData;
  if (IsForced || !store || store->IsExpired(a_call.server.Now()))
    StoreDust(a_call, store = NewDustStore(a_call, game));
  return PlayerGame::ToRecord(store);
}

Json ExpireDust(ServerCall& a_call) {
  const Json now = a_call.server.Milliseconds();
  a_call.Caller().At("DustStoreData").Set("m_dailyResetTime", now);
  return now;
}

// Common checks and changes of both kinds of purchases.
template <class Data, class Slot>
class DustSale {
 public:
  DustSale(ServerCall& a_call, PlayerGame& a_game, const Json& a_order, const char* a_index, const char* a_option,
           Data* (DustStoreData::*a_data)(int32_t) const, const Slot* a_slot)
      : store(a_game.Data().DustStoreData) {
    const int32_t index = Number(a_order, a_index);
    data = store && !store->IsExpired(a_call.server.Now()) ? (store.Get()->*a_data)(index) : nullptr;
    option = data && a_slot ? a_slot->GetSlotOption(data->m_selectedOptionIndex) : nullptr;
    if (!option || data->m_selectedOptionIndex != Number(a_order, a_option)) {
      throw Refusal("InvalidPurchase", "This is no longer on sale.");
    }
    if (a_slot->m_dailyPurchaseLimit >= 0 && data->m_purchaseCount >= a_slot->m_dailyPurchaseLimit) {
      throw Refusal("InvalidPurchase", "The daily limit is reached.");
    }
  }
  void Pay(PlayerGame& a_game, const Json& a_order, int32_t a_price) {
    if (Number(a_order, "PurchaseCost") != a_price ||
        Enums::RTYPE(Number(a_order, "ResourceType")) != option->m_resourceType) {
      throw Refusal("CostMessageError", "The price is " + std::to_string(a_price) + ".");
    }
    a_game.Pay(option->m_resourceType, a_price);
    ++data->m_purchaseCount;
  }

  Ref<DustStoreData> store;
  Data* data;
  decltype(std::declval<Slot>().GetSlotOption(0)) option;
};

int32_t LevelOf(PlayerGame& a_game) {
  const DustStoreData* store = a_game.Data().DustStoreData.Get();
  return store ? store->m_categoryTemplateLevel : 0;
}

Json BuyDustSafe(ServerCall& a_call) {
  const Json order = a_call.ReadJson("a_purchaseMessage");
  const int32_t place = Number(order, "MeteorSlotIndex");
  PlayerGame game(a_call.server, a_call.Caller());
  const auto* category = DustStoreManager::Get().GetMeteorCategoryTemplate(LevelOf(game));
  DustSale sale(a_call, game, order, "MeteorSlotIndex", "MeteorSlotOptionIndex", &DustStoreData::GetMeteorSlotData,
                category ? category->GetSlotTemplate(place) : nullptr);
  const SafeTemplate* safe = SafeManager::Find(sale.option->m_safeID);
  const auto* prices = DustStoreManager::Get().GetPriceTableTemplate(sale.option->m_dustStorePriceTableID);
  if (!safe || !prices) throw Refusal("LootRollFail", "Unknown safe or price table.");
  // The client's content may be older than the server's.
  if (order["SafeID"].AsInt().value_or(safe->TemplateID) != safe->TemplateID) {
    throw Refusal("InvalidPurchase", "This is no longer on sale.");
  }
  sale.Pay(game, order, DustStoreData::ComputeCostForMeteorSlot(*safe, sale.option->m_resourceType, *prices));
  const CrateData crate(*safe, game.Data().PvP->CurrentBandID());
  const Ref<LootTableRewards> rewards = Loot::Roll(game, *safe, *crate.AmountsTemplate());
  const Json loot = PlayerGame::ToRecord(rewards);
  Loot::Grant(game, *rewards);
  game.Store();
  StoreDust(a_call, sale.store);
  return Json::Object({{"MeteorSlotIndex", place}, {"LootRewards", loot}});
}

Json BuyDustCrystal(ServerCall& a_call) {
  const Json order = a_call.ReadJson("a_purchaseMessage");
  const int32_t place = Number(order, "CrystalSlotIndex");
  PlayerGame game(a_call.server, a_call.Caller());
  const auto* category = DustStoreManager::Get().GetCrystalCategoryTemplate(LevelOf(game));
  DustSale sale(a_call, game, order, "CrystalSlotIndex", "CrystalSlotOptionIndex", &DustStoreData::GetCrystalSlotData,
                category ? category->GetSlotTemplate(place) : nullptr);
  const auto made = a_call.server.LoadValue("dust", CrystalKey(a_call.Caller(), place)).AsText();
  if (!made) throw Refusal("CrystalFail", "The slot contains no crystal.");
  sale.Pay(game, order, sale.data->m_cost);
  const auto crystal = SerializerBridge::FromJson(*made).GetObject<CrystalAttributeData>();
  const auto rewards = New<LootTableRewards>();
  rewards->Rewards.push_back(New<CrystalAttributeDataReward>(Ref(crystal), 1));
  const Json loot = PlayerGame::ToRecord(rewards);
  Loot::Grant(game, *rewards);
  game.Store();
  StoreDust(a_call, sale.store);
  return Json::Object({{"CrystalSlotIndex", place}, {"LootRewards", loot}});
}

}  // namespace

void AddDailyStoreCalls(GameServer::Calls& a_game) {
  a_game["QorvStoreAPI/ForceDustStoreExpiration"] = &ExpireDust;
  a_game["QorvStoreAPI/ForceRerollDustStoreData"] = &GetDustStore<true>;
  a_game["QorvStoreAPI/ForceRerollTokenStoreData"] = &GetTokenStore<true>;
  a_game["QorvStoreAPI/RequestDailyDustStoreRefresh"] = &GetDustStore<false>;
  a_game["QorvStoreAPI/RequestPurchaseDustStoreCrystalSlotItem"] = &BuyDustCrystal;
  a_game["QorvStoreAPI/RequestPurchaseDustStoreMeteorSlotItem"] = &BuyDustSafe;
  a_game["QorvStoreAPI/RequestPurchasePvpStoreToken"] = &BuyTokens;
  a_game["QorvStoreAPI/RequestTokenStoreData"] = &GetTokenStore<false>;
}

}  // namespace qorv
