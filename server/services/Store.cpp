// The goods of purchases: the client requests them one by one and reports the purchase afterwards.
#include <algorithm>

#include "server/CrystalMaker.h"
#include "server/Loot.h"
#include "server/PlayerGame.h"
#include "server/Shop.h"
#include "simulation/economy/crystals/CrystalAttributeData.h"
#include "simulation/economy/crystals/CrystalAttributeManager.h"
#include "simulation/economy/crystals/CrystalInventory.h"
#include "simulation/economy/currency/QorvCurrencyManager.h"
#include "simulation/economy/missions/TellMissions.h"
#include "simulation/economy/rewards/LootRewards.h"
#include "simulation/economy/rewards/LootTableRewards.h"
#include "simulation/economy/rules/GameEventParticipant.h"
#include "simulation/economy/safes/CrateData.h"
#include "simulation/economy/safes/SafeManager.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/town/buildings/BuildingManager.h"
#include "simulation/units/UnitManager.h"
#include "simulation/units/UnitTemplate.h"
#include "simulation/world/events/QorvEventBoosterManager.h"
#include "simulation/world/events/QorvEventData.h"

namespace qorv {
namespace {

using RTYPE = Enums::RTYPE;

// Gifts must come from a mail or a friend, all other goods from the catalog.
void ChargeOrder(ServerCall& a_call, const Json& a_order, const std::string& a_product, bool a_isGift) {
  const bool isCreatedOneByOne =
      a_order.Find("CrateID") || a_order.Find("GeneratorIDs");  // created one by one, so the limit is lower
  const int32_t c_max = isCreatedOneByOne ? 100 : 100000;
  const int32_t quantity = Number(a_order, "Quantity");
  const std::string mail = a_isGift ? TextIn(a_order, "MailKey") : "";
  if (quantity < 1 || (quantity > c_max && mail.empty()))  // letters were checked when they were sent
    throw Refusal("BadParameters", "The quantity must be between 1 and " + std::to_string(c_max) + ".");
  if (!a_isGift) {
    Shop::Sell(a_call, TextIn(a_order, "SKU"), a_product, quantity, TextIn(a_order, "TransactionRef"),
               a_order["Price"].AsInt());
  } else if (!mail.empty()) {
    if (quantity > a_call.server.CountAttached(a_call.Caller(), mail, a_product)) {
      throw Refusal("InvalidPurchase", "The mail does not contain these goods.");
    }
  } else if (!a_call.server.ChangePendingGifts(a_call.Caller(), a_product, -quantity)) {
    throw Refusal("InvalidPurchase", "There is no collected gift with these goods.");
  }
}

// The goods of a purchase are created once. Repeated requests return the same ones.
template <bool IsGift, Json (*Make)(ServerCall&, const Json&)>
Json Create(ServerCall& a_call) {
  const Json order = a_call.ReadJson("a_msg");
  const std::string item = TextIn(order, "ItemID");
  const std::string product = item.empty() ? TextIn(order, "ResourceID") : item;
  const std::string mail = IsGift ? TextIn(order, "MailKey") : "";
  const std::string reference =
      mail.empty() ? TextIn(order, "TransactionRef") : "mail " + mail;  // so that each mail delivers its goods once
  return a_call.RunOnce("goods", reference.empty() ? "" : reference + "/" + product, [&] {
    ChargeOrder(a_call, order, product, IsGift);
    return Make(a_call, order);
  });
}

// --- Safes ---

const SafeTemplate& SafeOf(const Json& a_order) {
  const SafeTemplate* safe = SafeManager::Find(Number(a_order, "CrateID"));
  if (!safe) throw Refusal("LootRollFail", "Unknown safe " + std::to_string(Number(a_order, "CrateID")) + ".");
  return *safe;
}

// Returns the rank band that determines the amounts: that of the product or, if it has none, the player's, for which
// the shop shows the contents.
int32_t BandOf(ServerCall& a_call, const Json& a_order) {
  const int32_t ofProduct = Number(a_order, "CurrentPvPBandID");
  return ofProduct > 0 ? ofProduct : a_call.Caller().Band();
}

Json OpenSafe(ServerCall& a_call, const Json& a_order) {
  const SafeTemplate& safe = SafeOf(a_order);
  PlayerGame game(a_call.server, a_call.Caller());
  const CrateData crate(safe, BandOf(a_call, a_order));
  const Ref<LootTableRewards> rewards = Loot::Roll(game, safe, *crate.AmountsTemplate(), Number(a_order, "Quantity"));
  const Json response = Json::Object({{"LootRewards", PlayerGame::ToRecord(rewards)}});
  Loot::Grant(game, *rewards);
  CrateData::TellOpened(&safe, MissionLootData::LootType::SAFE, CrateStorageLocation::None, ToldTo::LiveEvents);
  game.Store();
  return response;
}

// --- Goods stored in the mailbox ---

// Goods of offers are marked, because the client shows them before they go to the mailbox.
Json StoredItem(ServerCall& a_call, const Json& a_order, int32_t a_id) {
  const std::string sku = TextIn(a_order, "SKU");
  const std::string reference = TextIn(a_order, "TransactionRef");
  const Json item = sku.empty() ? Json() : Shop::GetItem(a_call.server, a_call.Caller(), sku, reference);
  const bool isOffer = item["offer"].AsBool().value_or(false);
  const std::string name = TextIn(a_order, "BundleName");  // empty if the purchase was resumed at the start
  return Json::Object({{"m_bundleName", name.empty() ? item["title"].AsText().value_or("") : name},
                       {"m_itemID", a_id},
                       {"m_transactionRef", reference},
                       {"m_productSku", TextIn(a_order, "ItemID")},
                       {"m_isNew", isOffer}});
}

// Returns the stored items in the format of the response.
Json StoreItems(ServerCall& a_call, const Json& a_order, const char* a_type, const std::vector<JsonMember>& a_members) {
  Json& storage = a_call.Caller().At("Info", "m_purchaseStorage", "m_storedItems");
  int32_t id = 0;
  for (const Json& item : storage.Items()) id = std::max(id, Number(item, "m_itemID"));
  Json items = Json::Array();
  for (int32_t i = 0; i < Number(a_order, "Quantity"); ++i) {
    Json item = StoredItem(a_call, a_order, ++id);
    for (const JsonMember& member : a_members) item.Set(member.name, member.value);
    Json stored = Json::Object({{"$type", std::string("QorvSim.Common.") + a_type + ", QVClient"}});
    for (const JsonMember& member : item.Members()) stored.Set(member.name, member.value);
    storage.Add(std::move(stored));
    items.Add(std::move(item));
  }
  return items;
}

Json StoreSafe(ServerCall& a_call, const Json& a_order) {
  const std::vector<JsonMember> members = {{"m_safeID", SafeOf(a_order).TemplateID},
                                           {"m_bandID", BandOf(a_call, a_order)}};
  return Json::Object({{"Safes", StoreItems(a_call, a_order, "StorageSafe", members)}});
}

// --- Crystals ---

const ClientGeneratorInformation& GeneratorOf(const Json& a_id) {
  const auto* generator = CrystalAttributeManager::Get().GetClientGenerator(a_id.AsInt().value_or(0));
  if (!generator) throw Refusal("CrystalFail", "Unknown crystal generator " + a_id.ToText() + ".");
  return *generator;
}

Json MakeCrystals(ServerCall& a_call, const Json& a_generators, int32_t a_times) {
  PlayerGame game(a_call.server, a_call.Caller());
  GameEventParticipant event(game.Game());
  Json crystals = Json::Array();
  for (int32_t i = 0; i < a_times; ++i) {
    for (const Json& id : a_generators.Items()) {
      const Ref<CrystalAttributeData> crystal = CrystalMaker::Make(GeneratorOf(id).GeneratorID, event);
      if (!crystal) throw Refusal("CrystalFail", "Generator " + id.ToText() + " has created no crystal.");
      crystals.Add(PlayerGame::ToRecord(crystal));
      game.Data().Info->CrystalInventory->AddNewCrystal(crystal);
    }
  }
  game.Store();
  return crystals;
}

Json OpenCrystals(ServerCall& a_call, const Json& a_order) {
  return Json::Object(
      {{"GeneratedCrystalData", MakeCrystals(a_call, a_order["GeneratorIDs"], Number(a_order, "Quantity"))}});
}

// Returns the number of crystals per rarity, or an empty array if it depends on chance.
Json CountRarities(const Json& a_generators) {
  std::vector<int32_t> counts(5);
  for (const Json& id : a_generators.Items()) {
    const std::vector<Enums::RARITY>& rarities = GeneratorOf(id).PossibleRarity;
    if (rarities.size() != 1 || rarities[0] < Enums::RARITY::STARTER) return Json::Array();
    ++counts.at(static_cast<size_t>(rarities[0]));
  }
  return Json::Array({counts.begin(), counts.end()});
}

Json StoreCrystals(ServerCall& a_call, const Json& a_order) {
  const Json& generators = a_order["GeneratorIDs"];
  const std::vector<JsonMember> members = {{"m_genIDs", generators}, {"m_rarityCount", CountRarities(generators)}};
  return Json::Object({{"CrystalPacks", StoreItems(a_call, a_order, "StorageCrystalPack", members)}});
}

Json CollectCrystals(ServerCall& a_call) {
  const int32_t id = Number(a_call.ReadJson("a_message")["CrystalPack"], "m_itemID");
  const Json pack = a_call.Caller().TakeStoredItem(id);
  if (pack.IsNull() || !pack.Find("m_genIDs"))
    throw Refusal("InvalidPurchase", "The mailbox does not contain this crystal pack.");
  return Json::Object({{"AttributeData", MakeCrystals(a_call, pack["m_genIDs"], 1)}});
}

// Used by the developer console.
Json GenerateCrystals(ServerCall& a_call) {
  const Json message = a_call.ReadJson("a_generateMessage");
  const int32_t count = std::clamp(Number(message, "Count"), 0, 100);
  return Json::Object({{"AttributeData", MakeCrystals(a_call, Json::Array({message["GeneratorID"]}), count)}});
}

// Creates one crystal of each rarity that the client supports.
Json GenerateFactionCrystals(ServerCall& a_call) {
  constexpr const char* c_names[] = {"MILITARY", "ALIEN", "SCRAPPER", "TECH", "MUTANT"};
  const std::string asked = a_call.Text("a_faction");
  PlayerGame game(a_call.server, a_call.Caller());
  GameEventParticipant event(game.Game());
  Json crystals = Json::Array();
  for (int32_t faction = 0; faction < static_cast<int32_t>(std::size(c_names)); ++faction) {
    if (asked != c_names[faction] && asked != std::to_string(faction)) continue;
    for (const Enums::RARITY rarity : {Enums::RARITY::RARE, Enums::RARITY::EPIC, Enums::RARITY::LEGENDARY}) {
      const Ref<CrystalAttributeData> crystal = CrystalMaker::Make(Enums::FACTION(faction), rarity, event);
      if (!crystal) continue;
      crystals.Add(PlayerGame::ToRecord(crystal));
      game.Data().Info->CrystalInventory->AddNewCrystal(crystal);
    }
  }
  if (crystals.Items().empty()) throw Refusal("CrystalFail", "No crystals can be created for faction " + asked + ".");
  game.Store();
  return Json::Object({{"GeneratedCrystalData", crystals}});
}

// --- Resources and tokens ---

Json AddCurrency(ServerCall& a_call, const Json& a_order) {
  const RTYPE type = QorvCurrencyConverter::GetResourceTypeForCurrencyName(TextIn(a_order, "ItemID"));
  if (type == RTYPE::NONE) throw Refusal("InvalidPurchase", "Unknown currency " + TextIn(a_order, "ItemID") + ".");
  PlayerGame game(a_call.server, a_call.Caller());
  game.Data().Info->IncrementResource(type, Number(a_order, "Quantity"));
  game.Store();
  return Json::Object({{"CurrencyType", int32_t(type)}, {"Amount", Number(a_order, "Quantity")}});
}

// Deducts refunded goods once, as far as the player still has them. Goods that were not created are not deducted.
Json DeductRefund(ServerCall& a_call) {
  const Json order = a_call.ReadJson("a_msg");
  const auto type = RTYPE(Number(order, "CurrencyType"));
  const std::string goods = TextIn(order, "TransactionRef") + "/" + TextIn(order, "ItemID");
  int32_t amount = 0;
  a_call.RunOnce(Shop::c_deducted, goods, [&] {
    if (!a_call.IsDone("goods", goods)) return Json(0);
    PlayerGame game(a_call.server, a_call.Caller());
    amount = std::clamp(Number(order, "Quantity"), 0, game.Data().Info->GetResourceBalance(type));
    game.Pay(type, amount);
    game.Store();
    return Json(amount);
  });
  Shop::CompleteRefund(a_call, TextIn(order, "TransactionRef"));
  return Json::Object({{"CurrencyType", int32_t(type)}, {"Amount", amount}});
}

Json AddTokens(ServerCall& a_call, const Json& a_order) {
  const std::string resource = TextIn(a_order, "ResourceID");
  PlayerGame game(a_call.server, a_call.Caller());
  Loot::GrantTokens(game, resource, Number(a_order, "Quantity"));
  game.Store();
  return Json::Object({{"ResourceID", resource}, {"Amount", Number(a_order, "Quantity")}});
}

// Sends a bought booster that no event can use now by mail, so that the player can collect it later. Returns false if
// a refusal reverts the whole purchase instead, because it contains nothing else and costs no real money.
bool MailBooster(ServerCall& a_call, const Json& a_order) {
  const std::string sku = TextIn(a_order, "SKU");
  if (sku.empty()) return false;  // a gift, which stays in its letter
  const Json item = Shop::GetItem(a_call.server, a_call.Caller(), sku, TextIn(a_order, "TransactionRef"));
  if (!Shop::IsRealMoney(item) && item["products"].Items().size() == 1) return false;
  const Json gift = Json::Object({{TextIn(a_order, "ItemID"), 1}});
  const Json action = Json::Object({{"consumed", Json::Object({{"Gift", false}})}, {"Gift", gift}});
  a_call.server.SendMail(Json::Object({{"subject", item["title"]},
                                       {"body", "You have bought this. Collect it when an event needs it."},
                                       {"action", action}}),
                         a_call.Caller().handle);
  return true;
}

Json AddBooster(ServerCall& a_call, const Json& a_order) {
  for (const Ref<QorvEventBooster>& booster : QorvEventBoosterManager::Get().GetAllQorvEventBoosterTemplates()) {
    if (booster->m_productSKU != TextIn(a_order, "ItemID")) continue;
    PlayerGame game(a_call.server, a_call.Caller());
    if (!game.Data().QorvEventData->UnlockBoosterForEvent(*booster) && !MailBooster(a_call, a_order)) {
      throw Refusal("InvalidPurchase", "No active event can use the booster.");  // this also reverts the payment
    }
    game.Store();
    return Json::Object({{"BoosterID", booster->m_boosterID}});
  }
  throw Refusal("InvalidPurchase", "Unknown booster " + TextIn(a_order, "ItemID") + ".");
}

// The same call creates boosters that were bought and those from a mail, which have no SKU.
Json CreateBooster(ServerCall& a_call) {
  const bool isGift = TextIn(a_call.ReadJson("a_msg"), "SKU").empty();
  return isGift ? Create<true, &AddBooster>(a_call) : Create<false, &AddBooster>(a_call);
}

// --- Payment ---

Json ReportPurchase(ServerCall& a_call) {
  const Json report = a_call.ReadJson("a_msg");
  const Json item = Shop::GetItem(a_call.server, a_call.Caller(), TextIn(report, "SKU"));
  if (Shop::IsRealMoney(item)) return "";
  const int32_t price = Number(item, "sale");
  const RTYPE type = Shop::CurrencyOf(item);
  if (Number(report, "Amount") != price || RTYPE(Number(report, "CurrencyType")) != type) {
    throw Refusal("CostMessageError", "The price is " + std::to_string(price) + " " + Value(type).ToText() + ".");
  }
  Shop::CompletePurchase(a_call, TextIn(report, "SKU"));
  return "";
}

}  // namespace

void AddStoreCalls(GameServer::Calls& a_game) {
  const std::pair<const char*, GameServer::Call> calls[] = {
      {"RepPS", &ReportPurchase},
      {"RqCRC", &Create<false, &AddCurrency>},
      {"RqCRCG", &Create<true, &AddCurrency>},
      {"RqCT", &Create<false, &AddTokens>},
      {"RqCTG", &Create<true, &AddTokens>},
      {"RqCrCr", &Create<false, &OpenSafe>},
      {"RqCrCrG", &Create<true, &OpenSafe>},
      {"RqCrCrPa", &Create<false, &OpenCrystals>},
      {"RqCrCrPaG", &Create<true, &OpenCrystals>},
      {"RqCrEvBo", &CreateBooster},
      {"RqCrStCr", &Create<false, &StoreSafe>},
      {"RqCrStCrG", &Create<true, &StoreSafe>},
      {"RqCrStCrPa", &Create<false, &StoreCrystals>},
      {"RqCrStCrPaG", &Create<true, &StoreCrystals>},
      {"RqRFC", &DeductRefund},
  };
  for (const auto& [name, call] : calls) a_game["QorvStoreAPI/" + std::string(name)] = call;
  a_game["CrystalAPI/GenerateCrystal"] = &GenerateCrystals;
  a_game["CrystalAPI/GenerateFactionCrystals"] = &GenerateFactionCrystals;
  a_game["CrystalAPI/GenerateStorageCrystalPack"] = &CollectCrystals;
}

}  // namespace qorv
