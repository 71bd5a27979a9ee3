// The account service: sign-in, access tokens and public player data. An account is linked to devices and to accounts
// of other networks. Credentials of these networks are not verified.
#include <fmt/format.h>

#include <algorithm>

#include "foundation/files/Files.h"
#include "foundation/text/Letters.h"
#include "foundation/text/Numbers.h"
#include "server/EventCalendar.h"
#include "server/GameServer.h"
#include "server/Guild.h"
#include "server/Letters.h"
#include "server/Neighbours.h"
#include "server/battle/PlayerRecord.h"

namespace qorv {
namespace {

// Indexed by the numbers that clients use.
constexpr const char* c_providers[] = {"ANONYMOUS", "FELDERWYN",    "GOOGLE", "APPLE_GAME_CENTER",
                                       "FACEBOOK",  "UNSUBSCRIBED", "STEAM"};

int32_t NumberOf(const std::string& a_provider) {
  const auto* found = std::ranges::find(c_providers, a_provider);
  return found == std::end(c_providers) ? 0 : static_cast<int32_t>(found - std::begin(c_providers));
}

struct Portrait {
  const char* key;
  const char* file;
};
constexpr Portrait c_portraits[] = {
    {"Qorv_Portrait_01", "Faces/Face01"}, {"Qorv_Portrait_02", "Faces/Face02"}, {"Qorv_Portrait_03", "Faces/Face03"},
    {"Qorv_Portrait_04", "Faces/Face04"}, {"Qorv_Portrait_05", "Faces/Face05"}, {"Qorv_Portrait_06", "Faces/Face06"},
    {"Qorv_Portrait_07", "Faces/Face07"}, {"Qorv_Portrait_08", "Faces/Face08"}, {"Qorv_Portrait_09", "Faces/Face09"},
    {"Qorv_Portrait_10", "Faces/Face10"}, {"Qorv_Portrait_11", "Faces/Face11"}, {"Qorv_Portrait_12", "Faces/Face12"},
    {"Qorv_Portrait_13", "Faces/Face13"}, {"Qorv_Portrait_14", "Faces/Face14"}, {"Qorv_Portrait_15", "Faces/Face15"},
    {"Qorv_Portrait_16", "Faces/Face16"}, {"Qorv_Portrait_17", "Faces/Face17"}, {"Qorv_Portrait_18", "Faces/Face18"},
    {"Qorv_Portrait_19", "Faces/Face19"}, {"Qorv_Portrait_20", "Faces/Face20"}, {"Qorv_Portrait_21", "Faces/Face21"},
    {"Qorv_Portrait_22", "Faces/Face22"}, {"Qorv_Portrait_23", "Faces/Face23"}, {"Qorv_Portrait_24", "Faces/Face24"}};

// Clients do not offer the default banner, so it is listed a second time under another key.
constexpr char c_firstBanner[] = "Banner_00";
constexpr Portrait c_banners[] = {{Guild::c_defaultBanner, "Banners/Banner01"},
                                  {c_firstBanner, "Banners/Banner01"},
                                  {"Banner_01", "Banners/Banner02"},
                                  {"Banner_02", "Banners/Banner03"},
                                  {"Banner_03", "Banners/Banner04"},
                                  {"Banner_04", "Banners/Banner05"},
                                  {"Banner_05", "Banners/Banner06"},
                                  {"Banner_06", "Banners/Banner07"},
                                  {"Banner_07", "Banners/Banner08"},
                                  {"Banner_08", "Banners/Banner09"},
                                  {"Banner_09", "Banners/Banner10"},
                                  {"Banner_10", "Banners/Banner11"},
                                  {"Banner_11", "Banners/Banner12"},
                                  {"Banner_12", "Banners/Banner13"},
                                  {"Banner_13", "Banners/Banner14"},
                                  {"Banner_14", "Banners/Banner15"},
                                  {"Banner_15", "Banners/Banner16"},
                                  {"Banner_16", "Banners/Banner17"},
                                  {"Banner_17", "Banners/Banner18"},
                                  {"Banner_18", "Banners/Banner19"},
                                  {"Banner_19", "Banners/Banner20"}};

Json Ping(ServerCall&) {
  return Json::Object();
}

// --- Sign-in ---

Json IdsOf(GameServer& a_server, const Player& a_player) {
  Json reply = a_server.Identity(a_player);
  reply.Set("cid", a_player.cid);
  reply.Set("profileId", "P" + a_player.cid);
  reply.Set("supportId", "S" + a_player.cid);
  return reply;
}

// Returns the account id in the other network. The secret after the '|' must not be stored.
std::string AccountIn(const ServerCall& a_call) {
  constexpr size_t c_maxLength = 200;  // bytes; part of the public data of the player
  const std::string credentials = a_call.Text("authenticatorCredentials");
  const std::string token = credentials.empty() ? "" : Json::Parse(credentials)["accountId"].AsText().value_or("");
  const std::string id = token.substr(0, token.find('|'));
  if (id.empty() || id == "0" || id.size() > c_maxLength) {
    throw Refusal(1033, "The credentials contain no valid account id.");
  }
  return id;
}

std::string Provider(const ServerCall& a_call) {
  const std::string provider = a_call.Text("authenticator");
  if (NumberOf(provider) == 0) throw Refusal(1033, "Unknown authenticator " + provider + ".");
  return provider;
}

Player* OwnerOf(GameServer& a_server, const std::string& a_provider, const std::string& a_account) {
  const auto rows =
      a_server.State().Query("select cid from linked_accounts where provider = ? and id = ?", a_provider, a_account);
  return rows.empty() ? nullptr : a_server.FindPlayer(rows[0].Text("cid"));
}

Player* OwnerOf(GameServer& a_server, const std::string& a_device) {
  const auto rows = a_server.State().Query("select cid from devices where device = ?", a_device);
  return rows.empty() ? nullptr : a_server.FindPlayer(rows[0].Text("cid"));
}

void Link(GameServer& a_server, const Player& a_player, const std::string& a_device) {
  a_server.State().Execute("insert or replace into devices values (?, ?)", a_device, a_player.cid);
}

void Link(GameServer& a_server, const Player& a_player, const std::string& a_provider, const std::string& a_account) {
  a_server.State().Execute("insert or replace into linked_accounts values (?, ?, ?)", a_provider, a_account,
                           a_player.cid);
}

Player& NewPlayer(GameServer& a_server, const std::string& a_device) {
  const GameServer::Options& settings = a_server.Settings();
  Player& player = a_server.AddPlayer(a_device, ReadPlayerRecord(settings.content, settings.players.at(0)), "");
  player.name = "Player " + player.cid;
  return player;
}

// Signing in with an account of another network loads its player on any device, and does not change the device's own
// player.
Json LoginV2(ServerCall& a_call) {
  GameServer& server = a_call.server;
  const std::string device = a_call.Text("deviceId");
  if (device.empty()) throw Refusal(1033, "The device id is missing.");
  const bool isLinked = NumberOf(a_call.Text("authenticator")) > 0;
  Player* own = OwnerOf(server, device);
  Player* player = isLinked ? OwnerOf(server, Provider(a_call), AccountIn(a_call)) : own;
  const bool isUnknown = isLinked && !player;
  if (isUnknown) {
    // If the account was unlinked on another device, this one keeps its own player. The id of another player is no
    // proof of access. Clients then try their other accounts, and finally repeat the request without the id.
    player = server.FindPlayer(a_call.Text("cid"));
    if (player && player != own) throw Refusal(1027, "The account is not linked to this player.");
  }
  const bool isFirst = !player || a_call.Text("reset") == "true";
  if (isFirst) player = &NewPlayer(server, device);
  if (isUnknown) Link(server, *player, Provider(a_call), AccountIn(a_call));
  if (!isLinked || (isFirst && !own)) Link(server, *player, device);
  server.State().Execute("insert or replace into logins (device, cid) values (?, ?)", device, player->cid);
  server.RestoreGifts(*player);
  Json reply = IdsOf(server, *player);
  reply.Set("result", "active");
  reply.Set("firstLogin", isFirst ? "true" : "false");
  reply.Set("dailyNewsUpdateTime", GameServer::c_newsTime);
  reply.Set("token", server.NewToken(player->cid));
  return reply;
}

Json GetToken(ServerCall& a_call) {
  return Json::Object({{"result", a_call.server.NewToken(a_call.Caller().cid)}});
}

Json GetTime(ServerCall& a_call) {
  return Json::Object({{"result", std::to_string(static_cast<int64_t>(a_call.server.Milliseconds()))}});
}

// --- Accounts of other networks ---

Json Connect(ServerCall& a_call, bool a_isNew) {
  const Player& player = a_call.Caller();
  const std::string provider = Provider(a_call);
  const std::string account = AccountIn(a_call);
  const Player* owner = OwnerOf(a_call.server, provider, account);
  if (owner && owner != &player) throw Refusal(1023, "The account belongs to another player.");
  Database& state = a_call.server.State();
  const bool hasOne =
      !state.Query("select 1 as there from linked_accounts where provider = ? and cid = ?", provider, player.cid)
           .empty();
  if (a_isNew && hasOne && !owner) throw Refusal(1033, "The player is linked to another account of " + provider + ".");
  if (!a_isNew) state.Execute("delete from linked_accounts where provider = ? and cid = ?", provider, player.cid);
  Link(a_call.server, player, provider, account);
  return IdsOf(a_call.server, player);
}
Json AddAuthenticator(ServerCall& a_call) {
  return Connect(a_call, true);
}
Json ReplaceAuthenticator(ServerCall& a_call) {
  return Connect(a_call, false);
}

Json RemoveAuthenticator(ServerCall& a_call) {
  a_call.server.State().Execute("delete from linked_accounts where provider = ? and cid = ?", Provider(a_call),
                                a_call.Caller().cid);
  return Json::Object();
}

Json ListAuthenticators(ServerCall& a_call) {
  Json accounts = Json::Object();
  for (const DatabaseRow& row :
       a_call.server.State().Query("select provider, id from linked_accounts where cid = ?", a_call.Caller().cid)) {
    accounts.Set(std::to_string(NumberOf(row.Text("provider"))), row.Text("id"));
  }
  return Json::Object({{"authenticators", accounts}});
}

// --- Linking a second device ---

constexpr int32_t c_linkSeconds = 300;

Json PrepareLink(ServerCall& a_call) {
  constexpr std::string_view c_signs = "ABCDEFGHJKLMNPQRSTUVWXYZ23456789";  // without characters that look alike
  std::string code;
  for (int32_t i = std::clamp(a_call.Int("codeLength"), 8, 32); i > 0; --i) {
    code += c_signs[a_call.server.Random() % c_signs.size()];
  }
  const Json link =
      Json::Object({{"cid", a_call.Caller().cid}, {"ends", a_call.server.Milliseconds() + 1000 * c_linkSeconds}});
  a_call.server.StoreValue("link", code, link);
  return Json::Object({{"code", code}, {"expireTime", c_linkSeconds}});
}

// Returns the device that has sent the call. For an older client, returns the one that has signed in last among the
// devices that use the caller's town.
std::string DeviceOf(const ServerCall& a_call) {
  if (!a_call.device.empty()) return a_call.device;
  const auto logins = a_call.server.State().Query("select device from logins where cid = ? order by rowid desc limit 1",
                                                  a_call.Caller().cid);
  return logins.empty() ? "" : logins[0].Text("device");
}

// Links the device that has sent the call to the player of the code. The caller's accounts of other networks are moved
// to that player, too, unless another device still uses the caller's town. Each code can be used once.
Json CreateLink(ServerCall& a_call) {
  Database& state = a_call.server.State();
  const std::string caller = a_call.Caller().cid;
  const std::string device = DeviceOf(a_call);
  const std::string code = ToUpper(Trim(a_call.Text("code")));  // as mobile keyboards may change it
  Json link = a_call.server.LoadValue("link", code);
  const Player* player = a_call.server.FindPlayer(link["cid"].AsText().value_or(""));
  // After a lost response, the client repeats the call with its old account.
  const bool isRepeated = link["usedBy"].AsText() == caller && OwnerOf(a_call.server, device) == player;
  if (player && isRepeated) return IdsOf(a_call.server, *player);
  if (!player || device.empty() || link["usedBy"].AsText() ||
      link["ends"].AsNumber().value_or(0) < a_call.server.Milliseconds()) {
    throw Refusal(1, "The code is not valid.");
  }
  link.Set("usedBy", caller);
  a_call.server.StoreValue("link", code, link);
  Link(a_call.server, *player, device);
  const auto others = state.Query(
      "select device from devices where cid = ?1 and device <> ?2 "
      "union select device from logins where cid = ?1 and device <> ?2",
      caller, device);
  if (others.empty()) state.Execute("update linked_accounts set cid = ? where cid = ?", player->cid, caller);
  return IdsOf(a_call.server, *player);
}

// --- Names and pictures ---

Json GetAvatarImageList(ServerCall& a_call) {
  Json pictures = Json::Array();
  for (const Portrait& portrait : c_portraits) {
    pictures.Add(Json::Object(
        {{"avatarImageKey", portrait.key}, {"qvAvatarImageUrl", a_call.server.Address("/portraits/") + portrait.key}}));
  }
  return Json::Object({{"result", pictures}});
}

Json GetMyAvatarInfo(ServerCall& a_call) {
  return a_call.server.Identity(a_call.Caller());
}

Json GetAvatarInfo(ServerCall& a_call) {
  const auto isListed = [&](const char* a_field, const std::string& a_text) {
    return ("," + a_call.Text(a_field) + ",").find("," + a_text + ",") != std::string::npos;
  };
  const std::string names = "," + ToLower(a_call.Text("playerHandle")) + ",";  // names are compared without case
  Json handles = Json::Array();
  const auto add = [&](const Player& a_player) {
    bool isAskedFor =
        isListed("playerId", a_player.handle) || names.find("," + ToLower(a_player.name) + ",") != std::string::npos;
    if (a_call.Has("accountId")) {
      for (const DatabaseRow& row :
           a_call.server.State().Query("select id from linked_accounts where provider = ? and cid = ?",
                                       a_call.Text("authenticator"), a_player.cid)) {
        isAskedFor = isAskedFor || isListed("accountId", row.Text("id"));
      }
    }
    if (isAskedFor) handles.Add(a_call.server.Identity(a_player));
  };
  for (const Player* player : a_call.server.Players()) add(*player);
  for (const std::vector<Player>& simulated :
       {EventCalendar(a_call.server).SimulatedParticipants(), Letters(a_call.server).Senders()}) {
    for (const Player& player : simulated) {
      if (!a_call.server.FindByHandle(player.handle)) add(player);
    }
  }
  return Json::Object({{"result", handles}});
}

// Rejects characters that would break messages containing the name, such as angle brackets. Those in c_single may not
// appear twice in a row.
constexpr int32_t c_invalid = 1007;
void CheckCharacters(const std::string& a_name) {
  constexpr std::string_view c_single = " \t[]_\"'`";
  constexpr size_t c_maxLength = 200;  // bytes; clients allow less
  if (a_name.empty()) throw Refusal(c_invalid, "The name is empty.");
  if (a_name.size() > c_maxLength) throw Refusal(c_invalid, "The name is too long.");
  Json places = Json::Array();
  for (size_t i = 0; i < a_name.size(); ++i) {
    const bool isDouble = i > 0 && a_name[i] == a_name[i - 1] && c_single.find(a_name[i]) != std::string_view::npos;
    if (isDouble || a_name[i] == '<' || a_name[i] == '>') places.Add(static_cast<int32_t>(i));
  }
  if (places.Items().empty()) return;
  throw Refusal(c_invalid, "The name contains invalid characters.",
                Json::Object({{"reason", "SPECIAL_CHARACTER"}, {"badIndexes", places.ToText()}}));
}

// Rejects rude words, but only whole words, so that "Bassano" is allowed. The response contains their positions.
void CheckProfanity(const GameServer& a_server, const std::string& a_name) {
  const Json rude = Json::Parse(Files::Read(a_server.Settings().content + "/server/RudeWords.json"));
  const auto isLetter = [](char a_character) {
    return (a_character >= 'a' && a_character <= 'z') || (a_character & 0x80) != 0;
  };
  const std::string name = ToLower(a_name);
  for (auto begin = name.begin(), end = begin; begin != name.end(); begin = end) {
    begin = std::find_if(begin, name.end(), isLetter);
    end = std::find_if_not(begin, name.end(), isLetter);
    const std::string word(begin, end);
    if (std::ranges::none_of(rude.Items(), [&](const Json& a_rude) { return a_rude.AsText() == word; })) continue;
    const std::string place = fmt::format("[{}-{}]", begin - name.begin(), end - name.begin() - 1);
    throw Refusal(c_invalid, "The name contains profanity.",
                  Json::Object({{"reason", "PROFANITY"}, {"badIndexes", place}}));
  }
}

// `a_key` is one of the game's portraits or the provider of a linked account.
void ChooseAvatar(ServerCall& a_call, const std::string& a_key) {
  constexpr int32_t c_banned = 213;
  const bool isPortrait = std::ranges::any_of(c_portraits, [&](const Portrait& a_one) { return a_key == a_one.key; });
  const bool isLinked =
      !a_call.server.State()
           .Query("select 1 as there from linked_accounts where provider = ? and cid = ?", a_key, a_call.Caller().cid)
           .empty();
  if (!isPortrait && !isLinked) throw Refusal(c_banned, "Unknown picture " + a_key + ".");
  a_call.server.State().Execute("insert or replace into avatars values (?, ?)", a_call.Caller().cid, a_key);
}

Json SetAvatarInfo(ServerCall& a_call) {
  if (a_call.Has("playerHandle")) a_call.server.Rename(a_call.Caller(), a_call.Text("playerHandle"));
  for (const char* field : {"avatarImageKey", "authenticatorAvatarToEnable"}) {
    if (a_call.Has(field)) ChooseAvatar(a_call, a_call.Text(field));
  }
  return a_call.server.Identity(a_call.Caller());
}

}  // namespace

void GameServer::Rename(Player& a_player, const std::string& a_name) {
  constexpr int32_t c_taken = 208;
  const std::string name(Trim(a_name));
  CheckCharacters(name);
  CheckProfanity(*this, name);
  for (const Player* other : Players()) {
    const bool isSame = ToLower(other->name) == ToLower(name);
    if (isSame && other != &a_player) throw Refusal(c_taken, "The name is taken.");
  }
  a_player.name = name;
}

// The player's name is also the name of his town. Before he has chosen one, it is derived from his account.
Json GameServer::Identity(const Player& a_player) {
  const bool isHuman = a_player.IsHuman();
  Json accounts = Json::Array();
  std::string avatar;
  if (isHuman) {
    const auto chosen = m_state.Query("select avatar from avatars where cid = ?", a_player.cid);
    if (!chosen.empty()) avatar = chosen[0].Text("avatar");
    for (const DatabaseRow& row :
         m_state.Query("select provider, id from linked_accounts where cid = ?", a_player.cid)) {
      accounts.Add(Json::Object({{"authenticator", std::to_string(NumberOf(row.Text("provider")))},
                                 {"accountId", row.Text("id")},
                                 {"avatarImageUrl", ""},
                                 {"avatarImageStatus", row.Text("provider") == avatar ? "1" : "0"}}));
    }
    if (NumberOf(avatar) > 0) avatar.clear();  // uses the picture of a linked account
  } else if (const std::optional<int32_t> face = Neighbours::Portrait(a_player)) {
    avatar = fmt::format("Qorv_Portrait_{:02}", *face);
  } else {
    avatar = c_portraits[std::hash<std::string>()(a_player.name) % std::size(c_portraits)].key;
  }
  return Json::Object({{"playerId", a_player.handle},
                       {"playerHandle", a_player.name},
                       {"lastActivityTime", std::to_string(static_cast<int64_t>(LastSeen(a_player)))},
                       {"wasAutoGenerated", isHuman && a_player.name == "Player " + a_player.cid ? "true" : "false"},
                       {"renamesRemaining", 1},
                       {"qvAvatarImageUrl", avatar.empty() ? "" : Address("/portraits/") + avatar},
                       {"authenticators", accounts}});
}

std::string GameServer::ProviderNumber(const std::string& a_provider) {
  return std::to_string(NumberOf(a_provider));
}

Json GameServer::Banners() const {
  Json banners = Json::Array();
  for (const Portrait& banner : c_banners) {
    banners.Add(Json::Object({{"bannerImageKey", banner.key}, {"bannerImageUrl", Banner(banner.key)}}));
  }
  return banners;
}
std::string GameServer::Banner(const std::string& a_key) const {
  const bool isKnown = std::ranges::any_of(c_banners, [&](const Portrait& a_one) { return a_key == a_one.key; });
  if (!isKnown) return "";
  return Address("/portraits/") + (a_key == Guild::c_defaultBanner ? c_firstBanner : a_key);
}

Listener::Reply GameServer::Picture(const std::string& a_name) const {
  for (const std::span<const Portrait> pictures : {std::span<const Portrait>(c_portraits), {c_banners}}) {
    for (const Portrait& picture : pictures) {
      if (a_name != picture.key) continue;
      return {.headers = "Content-Type: image/png\r\n",
              .body = Files::Read(m_options.content + "/resources/" + picture.file + ".png")};
    }
  }
  return {.status = "404 Not Found"};
}

void AddAccountCalls(GameServer::Calls& a_platform) {
  const std::pair<const char*, GameServer::Call> calls[] = {
      {"addAuthenticator", &AddAuthenticator},
      {"createAccountLink", &CreateLink},
      {"getAvatarImageList", &GetAvatarImageList},
      {"getAvatarInfo", &GetAvatarInfo},
      {"getMyAvatarInfo", &GetMyAvatarInfo},
      {"getTime", &GetTime},
      {"getToken", &GetToken},
      {"listConnectedAuthenticators", &ListAuthenticators},
      {"loginV2", &LoginV2},
      {"ping", &Ping},
      {"prepareAccountLink", &PrepareLink},
      {"registerPushToken", &Ping},
      {"removeAuthenticator", &RemoveAuthenticator},
      {"replaceAuthenticator", &ReplaceAuthenticator},
      {"setAvatarInfo", &SetAvatarInfo},
      {"setAvatarInfoV2", &SetAvatarInfo},
  };
  for (const auto& [name, call] : calls) a_platform["AuthService/" + std::string(name)] = call;
}

}  // namespace qorv
