// The account service: signs players in, gives tokens, and tells who they are.
#include "battle/PlayerRecord.h"
#include "server/EventCalendar.h"
#include "server/GameServer.h"

namespace qorv {

static Json Ping(ServerCall&) {
  return Json::Object();
}

static Json LoginV2(ServerCall& a_call) {
  GameServer& server = a_call.server;
  const std::string device = a_call.Text("deviceId");
  if (device.empty()) throw Refusal(1033, "The device has no id.");
  Player* player = nullptr;
  for (Player* candidate : server.Players()) {
    if (candidate->device == device) player = candidate;
  }
  const bool isFirst = !player || a_call.Text("reset") == "true";
  if (isFirst) {
    if (player) player->device.clear(), player->isChanged = true;
    const GameServer::Options& settings = server.Settings();
    player = &server.AddPlayer(device, ReadPlayerRecord(settings.content, settings.players.at(0)), "");
    player->name = "Player " + player->cid;
    server.SendMail(server.Welcome(), player->handle);
  }
  Json reply = server.Identity(*player);
  reply.Set("result", "active");
  reply.Set("cid", player->cid);
  reply.Set("profileId", "P" + player->cid);
  reply.Set("supportId", "S" + player->cid);
  reply.Set("firstLogin", isFirst ? "true" : "false");
  reply.Set("token", server.NewToken(player->cid));
  return reply;
}

static Json GetToken(ServerCall& a_call) {
  return Json::Object({{"result", a_call.server.NewToken(a_call.Caller().cid)}});
}

static Json GetTime(ServerCall& a_call) {
  return Json::Object({{"result", std::to_string(static_cast<int64_t>(a_call.server.Milliseconds()))}});
}

static Json GetAvatarImageList(ServerCall&) {
  return Json::Object({{"result", Json::Array()}});
}

static Json GetMyAvatarInfo(ServerCall& a_call) {
  return a_call.server.Identity(a_call.Caller());
}

static Json GetAvatarInfo(ServerCall& a_call) {
  const std::string ids = "," + a_call.Text("playerId") + ",";
  const std::string names = "," + a_call.Text("playerHandle") + ",";
  Json handles = Json::Array();
  const auto add = [&](const Player& a_player) {
    const bool isAskedFor = ids.find("," + a_player.handle + ",") != std::string::npos ||
                            names.find("," + a_player.name + ",") != std::string::npos;
    if (isAskedFor) handles.Add(a_call.server.Identity(a_player));
  };
  for (const Player* player : a_call.server.Players()) add(*player);
  for (const Player& raider : EventCalendar(a_call.server).Raiders()) add(raider);
  return Json::Object({{"result", handles}});
}

// The name is that of the town, too.
static Json SetAvatarInfo(ServerCall& a_call) {
  const std::string name = a_call.Text("playerHandle");
  if (a_call.Has("playerHandle") && name.empty()) throw Refusal(1007, "A name needs letters.");
  for (const Player* other : a_call.server.Players()) {
    if (other != &a_call.Caller() && other->name == name) throw Refusal(208, "The name is taken.");
  }
  if (!name.empty()) a_call.Caller().name = name;
  return a_call.server.Identity(a_call.Caller());
}

// Nobody has another account than that of the device.
static Json ListAuthenticators(ServerCall&) {
  return Json::Object({{"authenticators", Json::Object()}});
}

void AddAccountCalls(GameServer::Calls& a_platform) {
  a_platform["AuthService/ping"] = &Ping;
  a_platform["AuthService/loginV2"] = &LoginV2;
  a_platform["AuthService/getToken"] = &GetToken;
  a_platform["AuthService/getTime"] = &GetTime;
  a_platform["AuthService/getAvatarImageList"] = &GetAvatarImageList;
  a_platform["AuthService/getAvatarInfo"] = &GetAvatarInfo;
  a_platform["AuthService/getMyAvatarInfo"] = &GetMyAvatarInfo;
  a_platform["AuthService/listConnectedAuthenticators"] = &ListAuthenticators;
  a_platform["AuthService/setAvatarInfo"] = &SetAvatarInfo;
  a_platform["AuthService/setAvatarInfoV2"] = &SetAvatarInfo;
}

}  // namespace qorv
