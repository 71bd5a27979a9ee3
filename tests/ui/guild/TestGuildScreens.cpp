#include "tests/ui/guild/TestGuildScreens.h"

#include "client/start/QorvSimClient.h"
#include "engine/content/Content.h"
#include "foundation/files/Files.h"
#include "foundation/files/Folders.h"
#include "foundation/json/JsonRecords.h"
#include "net/QVWWW.h"
#include "net/ServerActionManager.h"
#include "services/guild/QorvGuildManager.h"
#include "simulation/guild/GuildConfig.h"
#include "simulation/guild/GuildSafe.h"
#include "simulation/guild/PlayerGuildData.h"
#include "simulation/player/PlayerData.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/boxes/MessageBox.h"

namespace qorv {

TestGuildScreens::TestGuildScreens() : game(Start()) {
  ServerActionManager::Get().m_debugBlockBatchSend = true;  // no server handles the actions in these tests
  game.Client().GuildConfig = New<GuildConfig>(Content::Load<GuildSettings>("Settings/Guilds"));
  Answer("GetPlayerSummaryInfo", Reply("[null,null]"));
  Answer("load", R"({"status":0,"result":[]})");
  for (const char* call : {"GetPlayerRequests", "GetGuildRequests", "GetGuildInvites"})
    Answer(call, std::vector<Json>());
}
TestGuildScreens::~TestGuildScreens() = default;

// Creates the services before the game.
TestGame& TestGuildScreens::Start() {
  server.cid = "C";
  Files::Replace(Folders::Data() + "/layers.json", Files::Read("content/data/layers.json"));
  Content::SetFolder("content");  // services load their settings from there
  TestGameServer::settings["ui.MessageBoxTID"] = "7009007";
  QVWWW::Instance();
  return made.emplace("Trained");
}

QorvGuildManager& TestGuildScreens::Guilds() {
  return *QorvGuildManager::Instance();
}

TestScreen TestGuildScreens::Box() const {
  return TestScreen(game.Canvas().Owner().GetInChildren<MessageBox>());
}

std::string TestGuildScreens::Reply(const std::string& a_result, int32_t a_status) {
  return Json::Object({{"status", a_status}, {"statusMessage", ""}, {"result", a_result}}).ToText();
}
void TestGuildScreens::Answer(const std::string& a_call, const std::string& a_body) {
  server.Reply(a_call, [a_body](const Listener::Request&) {
    return Listener::Reply{.headers = "Content-Type: application/json\r\n", .body = a_body};
  });
}

Json TestGuildScreens::Guild(const std::string& a_name, int32_t a_members, int32_t a_recruiting) {
  return Json::Object(
      {{"guildId", a_name}, {"name", a_name}, {"memberCount", a_members}, {"recruiting", a_recruiting}});
}
Json TestGuildScreens::Member(const std::string& a_name, int32_t a_role, int32_t a_rank, int32_t a_rating,
                              int32_t a_given) {
  return Json::Object({{"playerId", a_name},
                       {"playerHandle", a_name},
                       {"role", a_role},
                       {"pvpRank", a_rank},
                       {"pvpELO", a_rating},
                       {"tokenDonationCount", a_given}});
}

void TestGuildScreens::SetGuild(const Json& a_guild, const std::vector<Json>& a_members, const Ref<GuildSafe>& a_safe) {
  const std::string id = a_guild["guildId"].AsText().value_or("");
  if (!game.Player().ClientGuildData) game.Player().ClientGuildData = New<PlayerGuildData>();
  game.Player().ClientGuildData->CurrentGuildID = id;
  const Json safe = Json::Object({{"GuildSafe", a_safe ? ToJson(a_safe) : Json()}});
  const Json state = Json::Object({{"$type", "QorvSim.Common.UpdatePlayerGuidStateResponse, QVClient"},
                                   {"GuildInfo", id.empty() ? "" : a_guild.ToText()},
                                   {"GuildSafe", safe},
                                   {"PlayerGuildData", Json::Object({{"CurrentGuildID", id}})}});
  Answer("UpdatePlayerGuildState", Reply(Json::Object({{"Obj", state}}).ToText()));
  Answer("getMembers", Json::Object({{"status", 0}, {"members", Json::Array(a_members)}}).ToText());
  // Discards running updates, which may contain the old guild, and requests a single new one. If two were running, the
  // second would end during the test and undo its changes.
  Guilds().OnSafeOpened();
  bool isUpdated = false;
  const EventToken token = QorvGuildManager::OnGuildInfoRetrieved.Add(nullptr, [&] { isUpdated = true; });
  // The event is not raised without a guild.
  Wait([&] { return id.empty() ? Guilds().LocalGuildInfo() != nullptr : !isUpdated; });
  QorvGuildManager::OnGuildInfoRetrieved.Remove(token);
}

}  // namespace qorv
