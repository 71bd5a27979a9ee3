#include "server/Gifts.h"

#include <algorithm>

#include "foundation/files/Cipher.h"
#include "serialization/json/SerializerBridge.h"
#include "server/Guild.h"
#include "server/PlayerGame.h"
#include "simulation/economy/progression/Experience.h"
#include "simulation/guild/GuildConfig.h"
#include "simulation/guild/TokenGiftingManager.h"
#include "simulation/guild/TokenRequest.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/town/TownData.h"
#include "simulation/world/PvPRankManager.h"

namespace qorv {
namespace {

using enum GuildErrorCode;

// Clients expect times as floating-point numbers.
Json ToClientTime(int64_t a_milliseconds) {
  return static_cast<double>(a_milliseconds);
}

bool IsForTower(const Json& a_request) {
  return a_request["$type"].AsText().value_or("").find("Tower") != std::string::npos;
}

// Returns the player's own unit or tower that the request is for, or null.
const Json* TargetOf(const Player& a_player, const Json& a_request) {
  const int32_t id = Number(a_request, "m_templateID");
  return IsForTower(a_request) ? a_player.Tower(id) : a_player.Citizen(id);
}

// Does nothing if the player does not have the unit or tower.
void AddTokens(Player& a_player, const Json& a_request, int32_t a_amount) {
  Json& list = a_player.At("Town", IsForTower(a_request) ? "AllDefenseTowers" : "AllCitizens");
  Json* target = Player::Find(list, Number(a_request, "m_templateID"));
  if (target) target->Set("TOK", Number(*target, "TOK") + a_amount);
}

// Members for the server only: the tokens added to the requester's record, the time of the last of these donations, and
// the tokens that his client has loaded with the record. They differ if a response was lost.
constexpr char c_credited[] = "credited";
constexpr char c_seen[] = "seen";
constexpr char c_loaded[] = "loaded";
constexpr char c_given[] = "given";  // total number of tokens given
constexpr int64_t c_dismissed = 0;   // guild id of dismissed requests

bool IsExpired(GameServer& a_server, const DatabaseRow& a_row) {
  return static_cast<double>(a_row.Integer("ends")) < a_server.Milliseconds();
}

// Returns the requests of the guild. Deletes expired ones, unless the requester's client may not have processed their
// donations yet.
std::vector<DatabaseRow> RequestsOf(GameServer& a_server, int64_t a_guild) {
  auto rows = a_server.State().Query("select * from gifts where guild = ? order by ends", a_guild);
  std::erase_if(rows, [&](const DatabaseRow& a_row) {
    if (!IsExpired(a_server, a_row)) return false;
    const Json request = Json::Parse(a_row.Text("record"));
    const Player* asker = a_server.FindByHandle(a_row.Text("handle"));
    const bool isKnown = Number(request, c_loaded) == Number(request, "m_amountReceived");
    if (asker && asker->IsHuman() && !isKnown) return false;
    a_server.State().Execute("delete from gifts where id = ?", a_row.Text("id"));
    return true;
  });
  return rows;
}

// Converts the request to the model's type.
Ref<TokenRequestData> Read(const Json& a_request) {
  Ref<TokenRequestData> request{
      SerializerBridge::FromJson(Json::Object({{"Obj", a_request}}).ToText()).GetObject<TokenRequestData>()};
  if (!request) throw Refusal("BadParameters", "The token request is malformed.");
  return request;
}

// After joining from another guild, a player must wait some hours.
bool IsReady(const GameServer& a_server, const Player& a_player) {
  const Json& own = a_player.GuildData();
  const double since = a_server.Milliseconds() - own["m_guildJoinTime"].AsNumber().value_or(0);
  return own["JoinedGuild"].AsBool() != true || since >= Guild::Rules().TokenActionDelay().TotalMilliseconds();
}

// --- Requests ---

Json MakeTokenRequest(ServerCall& a_call) {
  const Player& asker = a_call.Caller();
  const int64_t guild = a_call.server.GuildOf(asker);
  if (guild == 0) Guild::Refuse(CallerNotInAnyGuild, "The player has no guild.");
  if (!IsReady(a_call.server, asker)) {
    Guild::Refuse(QORV_NotReadyForTokenActions, "The player has joined the guild too recently.");
  }
  for (const DatabaseRow& row : RequestsOf(a_call.server, guild)) {
    if (row.Text("handle") == asker.handle && !IsExpired(a_call.server, row)) {
      Guild::Refuse(QORV_PriorTokenRequest, "The player already has an open request.");
    }
  }
  Json request = a_call.ReadJson("a_tokenRequest")["m_data"];
  if (!TargetOf(asker, request))
    Guild::Refuse(QORV_TokenRequestTargetNotUnlocked, "The player does not have this unit or tower.");
  const Ref<TokenRequestData> data = Read(request);
  const int32_t limit = TokenGiftingManager::Get().GetRequestLimit(asker.Band(), data->Rarity());
  if (limit == 0) Guild::Refuse(QORV_TokenRequestInvalidRarity, "Tokens of this rarity cannot be requested.");
  if (data->Amount() < 1 || data->Amount() > limit)
    Guild::Refuse(QORV_TokenRequestTooLarge, "The amount must be between 1 and " + std::to_string(limit) + ".");
  // Copies only these members, because a client could send the server's own ones as well.
  request = Json::Object({{"$type", request["$type"]},
                          {"m_playerID", asker.handle},
                          {"m_templateID", data->TemplateID()},
                          {"m_amount", data->Amount()},
                          {"m_amountReceived", 0},
                          {"m_donationRecord", Json::Array()}});

  const std::string id = Cipher::NewGuid();
  const double ends = a_call.server.Milliseconds() + Guild::Rules().TokenRequestDuration().TotalMilliseconds();
  a_call.server.State().Execute("insert into gifts values (?, ?, ?, ?, ?)", id, guild, asker.handle,
                                static_cast<int64_t>(ends), request.ToText());
  a_call.statusMessage = id;
  return "";
}

Json DismissTokenRequest(ServerCall& a_call) {
  Gifts::Dismiss(a_call.server, a_call.Caller());
  return "";
}

// --- Donations ---

Json ForClient(Json a_request) {
  for (const char* own : {c_credited, c_seen, c_loaded}) a_request.Remove(own);
  return a_request;
}

constexpr char c_today[] = "m_totalTokensGiftedToday";
constexpr char c_dayEnd[] = "m_nextTokenGiftingResetTime";

// Returns 0 if a new day has begun.
int32_t GivenToday(const GameServer& a_server, const Player& a_donor) {
  const Json& given = a_donor.record["Info"]["TokenGiftingData"];
  return given[c_dayEnd].AsNumber().value_or(0) < a_server.Milliseconds() ? 0 : Number(given, c_today);
}

int32_t DailyLimit(const Player& a_donor) {
  const PvPRankManager* ranks = PvPRankManager::Instance();
  const PvPBandTemplate* band = ranks ? ranks->GetPvPBand(a_donor.Band()) : nullptr;
  return band ? band->DailyTokenDonationLimit : 0;
}

// Returns the error that prevents the donation, or nothing.
std::optional<GuildErrorCode> FindDonationError(ServerCall& a_call, const Json& a_request, int32_t a_amount) {
  const Player& donor = a_call.Caller();
  const int32_t missing = Number(a_request, "m_amount") - Number(a_request, "m_amountReceived");
  const Json* own = TargetOf(donor, a_request);
  const int32_t today = GivenToday(a_call.server, donor);
  if (!IsReady(a_call.server, donor)) return QORV_NotReadyForTokenActions;
  if (missing < 1) return QORV_TokenRequestCompleted;
  if (a_amount < 1 || a_amount > missing || a_request["m_playerID"].AsText() == donor.handle) {
    return QORV_TokenDonationTooLarge;
  }
  if (!own || Number(*own, "TOK") < a_amount) return QORV_TokenDonationMoreThanOwned;
  const Ref<TokenRequestData> request = Read(a_request);
  const TokenGiftingManager& limits = TokenGiftingManager::Get();
  if (request->GetAmountDonatedByPlayer(donor.handle) + a_amount >
      limits.GetDonationLimit(donor.Band(), request->Rarity())) {
    return QORV_TokenDonationTooLarge;
  }
  if (today + limits.GetWeightedDailyLimit(request->Rarity(), a_amount) > DailyLimit(donor)) {
    return QORV_TokenDonationExceededDailyLimit;
  }
  return {};
}

// Adds the donor's reward, as his client does when it receives the response.
void Reward(GameServer& a_server, Player& a_donor, Enums::RARITY a_rarity, int32_t a_amount) {
  constexpr int32_t c_experienceOfGifts = 2;
  const TokenGiftingRewardTemplate* reward = TokenGiftingManager::Get().GetGiftingReward(a_rarity);
  if (!reward || !a_donor.IsHuman()) return;
  PlayerGame game(a_server, a_donor);
  game.Data().Town->XP->AddTownXpPoints(a_amount * reward->m_xpAmount, c_experienceOfGifts);
  game.Data().Info->IncrementResource(Enums::RTYPE::GOLD, a_amount * reward->m_goldAmount);
  game.Store();
}

Json DonateOne(ServerCall& a_call, const std::string& a_id, Json& a_request, int32_t a_amount) {
  Player& donor = a_call.Caller();
  AddTokens(donor, a_request, -a_amount);
  const Enums::RARITY rarity = Read(a_request)->Rarity();
  Reward(a_call.server, donor, rarity, a_amount);
  Json& given = donor.At("Info", "TokenGiftingData");
  given.Set(c_given, Gifts::CountDonated(donor) + a_amount);
  const int32_t weight = TokenGiftingManager::Get().GetWeightedDailyLimit(rarity, a_amount);
  given.Set("m_totalTokensGifted", Number(given, "m_totalTokensGifted") + weight);
  given.Set(c_today, GivenToday(a_call.server, donor) + weight);
  given.Set(c_dayEnd, ToClientTime(a_call.server.DayEnd().ToUnixMilliseconds()));
  a_request.Set("m_amountReceived", Number(a_request, "m_amountReceived") + a_amount);
  Player::Member(a_request, "m_donationRecord")
      .Add(Json::Object({{"m_playerID", donor.handle},
                         {"m_requestID", Json::Object({{"m_ID", a_id}})},
                         {"m_amount", a_amount},
                         {"m_donationTime", a_call.server.Milliseconds()}}));
  a_call.server.State().Execute("update gifts set record = ? where id = ?", a_request.ToText(), a_id);
  return Json::Object(
      {{"m_request", ForClient(a_request)}, {"m_tokensDonated", a_amount}, {"m_resetTime", given[c_dayEnd]}});
}

}  // namespace

int32_t Gifts::CountDonated(const Player& a_player) {
  const Json& gifts = a_player.record["Info"]["TokenGiftingData"];
  return Number(gifts, gifts.Find(c_given) ? c_given : "m_totalTokensGifted");
}

static void Store(GameServer& a_server, const DatabaseRow& a_row, const Json& a_request) {
  a_server.State().Execute("update gifts set record = ? where id = ?", a_request.ToText(), a_row.Text("id"));
}

static bool CreditOne(Player& a_asker, Json& a_request) {
  const int32_t received = Number(a_request, "m_amountReceived");
  const auto gifts = a_request["m_donationRecord"].Items();
  if (received == Number(a_request, c_credited) || gifts.empty()) return false;
  AddTokens(a_asker, a_request, received - Number(a_request, c_credited));
  a_asker.isChanged = true;
  // The last gift is not always the latest one: neighbours may have given theirs earlier than a player.
  double seen = 0;
  for (const Json& gift : gifts) seen = std::max(seen, gift["m_donationTime"].AsNumber().value_or(0));
  a_request.Set(c_credited, received);
  a_request.Set(c_seen, seen);
  return true;
}

void Gifts::Credit(GameServer& a_server, Player& a_asker) {
  for (const DatabaseRow& row :
       a_server.State().Query("select * from gifts where handle = ? and guild != ?", a_asker.handle, c_dismissed)) {
    Json request = Json::Parse(row.Text("record"));
    if (CreditOne(a_asker, request)) Store(a_server, row, request);
  }
}

void Gifts::CreditDismissed(GameServer& a_server, Player& a_asker) {
  for (const DatabaseRow& row :
       a_server.State().Query("select * from gifts where handle = ? and guild = ?", a_asker.handle, c_dismissed)) {
    Json request = Json::Parse(row.Text("record"));
    CreditOne(a_asker, request);
    a_server.State().Execute("delete from gifts where id = ?", row.Text("id"));
  }
}

void Gifts::MarkIncluded(GameServer& a_server, const Player& a_asker, Json& a_info) {
  const auto rows = a_server.State().Query("select * from gifts where handle = ?", a_asker.handle);
  if (rows.empty()) return;
  double access = a_info["m_lastAccessTime"].AsNumber().value_or(0);
  double firstNew = 0;
  for (const DatabaseRow& row : rows) {
    Json request = Json::Parse(row.Text("record"));
    const double seen = request[c_seen].AsNumber().value_or(0);
    access = std::max(access, seen);
    for (const Json& gift : request["m_donationRecord"].Items()) {
      const double time = gift["m_donationTime"].AsNumber().value_or(0);
      if (time > seen && (firstNew == 0 || time < firstNew)) firstNew = time;
    }
    request.Set(c_loaded, Number(request, c_credited));
    Store(a_server, row, request);
  }
  a_info.Set("m_lastAccessTime", firstNew > 0 ? std::min(access, firstNew - 1) : access);
}

void Gifts::Dismiss(GameServer& a_server, Player& a_asker) {
  a_server.State().Execute("update gifts set guild = ? where handle = ?", c_dismissed, a_asker.handle);
  if (!a_asker.IsHuman()) CreditDismissed(a_server, a_asker);  // no client will load his record
}

Json Gifts::Error(GuildErrorCode a_code) {
  return Json::Object(
      {{"$type", "Core.Common.GuildError, QVClient"}, {"ErrorCode", int32_t(a_code)}, {"m_params", Json::Object()}});
}

Json Gifts::Requests(GameServer& a_server, int64_t a_guild, const Player& a_viewer) {
  Json texts = Json::Array();
  for (const DatabaseRow& row : RequestsOf(a_server, a_guild)) {
    if (IsExpired(a_server, row) && row.Text("handle") != a_viewer.handle) continue;
    const Json request = Json::Object({{"$type", "QorvSim.Common.TokenRequest, QVClient"},
                                       {"m_data", ForClient(Json::Parse(row.Text("record")))},
                                       {"m_expireTime", ToClientTime(row.Integer("ends"))},
                                       {"m_id", Json::Object({{"m_ID", row.Text("id")}})}});
    texts.Add(Json::Object({{"Obj", request}}).ToText());
  }
  return texts;
}

Gifts::Outcome Gifts::Donate(ServerCall& a_call, int64_t a_guild, const Json& a_list) {
  Outcome outcome;
  std::vector<DatabaseRow> open = RequestsOf(a_call.server, a_guild);
  std::erase_if(open, [&](const DatabaseRow& a_row) { return IsExpired(a_call.server, a_row); });
  Player& donor = a_call.Caller();
  const Json day = donor.record["Info"]["TokenGiftingData"][c_dayEnd];
  for (const Json& gift : a_list.Items()) {
    const std::string id = gift["m_requestID"]["m_ID"].AsText().value_or("");
    if (outcome.done.Find(id)) continue;  // clients list each request only once
    const auto row = std::ranges::find_if(open, [&](const DatabaseRow& a_row) { return a_row.Text("id") == id; });
    if (row == open.end()) {
      outcome.refused.Set(id, Error(QORV_TokenRequestExpired));
      continue;
    }
    Json request = Json::Parse(row->Text("record"));
    const int32_t amount = Number(gift, "m_amount");
    const std::optional<GuildErrorCode> error = FindDonationError(a_call, request, amount);
    error ? outcome.refused.Set(id, Error(*error)) : outcome.done.Set(id, DonateOne(a_call, id, request, amount));
  }
  // The client does not count the donations that begin a new day.
  if (donor.record["Info"]["TokenGiftingData"][c_dayEnd] != day) donor.At("Info", "TokenGiftingData").Set(c_today, 0);
  return outcome;
}

void AddGiftCalls(GameServer::Calls& a_game) {
  a_game["QorvGuildAPI/DismissTokenRequest"] = &DismissTokenRequest;
  a_game["QorvGuildAPI/MakeTokenRequest"] = &MakeTokenRequest;
}

}  // namespace qorv
