// Tests QorvGuildManager with a simulated server.
#include <gmock/gmock.h>

#include <atomic>

#include "driver/servers/TestGameServer.h"
#include "engine/net/Url.h"
#include "localisation/LocalizationText.h"
#include "net/Account.h"
#include "net/QVServiceClient.h"
#include "net/QVWWW.h"
#include "net/server_actions/PlayerActions.h"
#include "serialization/json/SerializerBridge.h"
#include "services/chat/ChatRecords.h"
#include "services/guild/QorvGuildManager.h"
#include "services/guild/QueuedGuildRequest.h"
#include "simulation/economy/currency/ResourceCollection.h"
#include "simulation/economy/progression/Experience.h"
#include "simulation/guild/GuildConfig.h"
#include "simulation/guild/GuildSafe.h"
#include "simulation/guild/PlayerGuildData.h"
#include "simulation/guild/TokenGiftingManager.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/PlayerRecords.h"
#include "simulation/ports/LoginPort.h"
#include "tests/simulation/economy/TestEconomy.h"

namespace qorv {
namespace {

using testing::ElementsAre;

constexpr const char* c_update = "UpdatePlayerGuildState";
constexpr const char* c_request = "11111111-2222-3333-4444-555555555555";

struct GuildManagerTest : testing::Test {
  GuildManagerTest() {
    Content::Add("ReflectionFiles/BaseSingletons", 0, New<TextResource>("GuildManager"));
    Content::Add("ReflectionFiles/DerivedSingletons", 0, New<TextResource>("QorvGuildManager"));
    server.cid = "C";
    QVWWW::Instance();
    // Actions stay in the queue, where the tests check them.
    ServerActionManager::Get().m_debugBlockBatchSend = true;
    server.Reply("GetPlayerSummaryInfo", Reply("[null,null]"));
    server.Reply("load", R"({"status":0,"result":[]})");
    SetGuild("G1");
    economy.player->Town->XP = New<Experience>(1);
  }

  static std::string Reply(const std::string& a_result, int32_t a_status = 0, const std::string& a_message = "") {
    return Json::Object({{"status", a_status}, {"statusMessage", a_message}, {"result", a_result}}).ToText();
  }
  static std::string Refusal(GuildErrorCode a_code) {
    return Reply(SerializerBridge::ToJson(New<GuildError>(a_code)), 1);
  }
  // The server's response with the player's guild. a_done and a_refused contain donations by the id of the token
  // request.
  static std::string State(const std::string& a_guild, const Json& a_done = Json::Object(),
                           const Json& a_refused = Json::Object()) {
    const std::string record =
        Json::Object({{"guildId", a_guild},
                      {"memberChatChannel", "Guild"},
                      {"message", "Hello"},
                      {"recruiting", 2},
                      {"activeTokenRequests", Json::Array({"", "broken", SerializerBridge::ToJson(Asked())})}})
            .ToText();
    return Reply(
        Json::Object(
            {{"Obj",
              Json::Object({{"$type", "QorvSim.Common.UpdatePlayerGuidStateResponse, QVClient"},
                            {"GuildInfo", a_guild.empty() ? "" : record},
                            {"GuildSafe", Json::Object({{"GuildSafe", Json::Object({{"m_starsEarned", 12}})}})},
                            {"CompletedDonations", a_done},
                            {"DonationErrors", a_refused},
                            {"PlayerGuildData", Json::Object({{"CurrentGuildID", a_guild}, {"GuildSafe", Json()}})}})}})
            .ToText());
  }
  // A token request of another member. The player has already donated two tokens.
  static Ref<TokenRequest> Asked() {
    const auto request = New<TokenRequest>();
    request->m_data = New<CitizenTokenRequestData>(*New<CitizenData>(TestEconomy::c_unit, 1), 4, "you");
    request->m_id = GUID(c_request);
    request->m_expireTime = QorvTime(DateTime(2021, 1, 1, DateTimeKind::Utc));
    const auto gift = New<TokenDonation>();
    gift->m_playerID = "me";
    gift->m_amount = 2;
    request->m_data->RecordDonation(gift);
    return request;
  }

  void SetGuild(const std::string& a_guild) const {
    economy.player->ClientGuildData = New<PlayerGuildData>();
    economy.player->ClientGuildData->CurrentGuildID = a_guild;
  }
  // The result must exist during the donation.
  Ref<TokenGiftingManager> AllowDonations() const {
    const auto gifts = New<TokenGiftingManager>();
    gifts->TokenLimitManifest = New<TokenGiftingManager::TokenGiftingLimitManifest>();
    const auto limit = New<TokenGiftingLimitTemplate>();
    limit->m_tokenRarity = Enums::RARITY::RARE;
    limit->m_pvpBandID = economy.player->PvP->CurrentBandID();
    limit->m_maxDonateAmount = 5;
    gifts->TokenLimitManifest->TemplateList = {limit};
    return gifts;
  }
  // Gives the player nine tokens of the requested unit. The server confirms a donation of three of them with the next
  // update.
  Ref<CitizenData> PrepareDonation() {
    const auto own = New<CitizenData>(TestEconomy::c_unit, 1);
    own->SetTokenCount(9);
    economy.player->Town->AllCitizens = {own};
    server.Reply("getMembers", R"({"status":0,"members":[]})");
    server.Reply(c_update, State("G1"));
    Look();
    const Json given = Json::Object({{"m_request", Json::Parse(SerializerBridge::ToJson(Asked()))["Obj"]["m_data"]},
                                     {"m_tokensDonated", 3},
                                     {"m_resetTime", 0.0}});
    server.Reply(c_update, State("G1", Json::Object({{c_request, given}})));
    server.Reply(c_update, State("G1"));
    Look();  // receives the reply that was added before these two
    return own;
  }
  size_t Updates() { return server.Asked(c_update).size(); }
  Json LastUpdate() {
    const std::string body = UnescapeUrl(server.Asked(c_update).back().body);
    const size_t start = body.find("a_msg=") + 6;
    return Json::Parse(body.substr(start, body.find('&', start) - start));
  }
  static QorvGuildManager& Guilds() { return *QorvGuildManager::Instance(); }
  // Waits for an update of the guild.
  static void Look() {
    bool isThere = false;
    const EventToken token = QorvGuildManager::OnGuildInfoRetrieved.Add(nullptr, [&] { isThere = true; });
    Guilds().ForceGuildInfoUpdate();
    TestGameServer::Frames([&] { return !isThere; });
    QorvGuildManager::OnGuildInfoRetrieved.Remove(token);
  }

  TestEconomy economy;
  TestGameServer server;
};

}  // namespace

TEST_F(GuildManagerTest, UpdatesPlayersGuildEveryMinute) {
  server.Reply(c_update, State("G1"));
  server.Reply("getMembers", R"({"status":0,"members":[{"playerId":"you","townLevel":4},{"playerId":"me","role":1}]})");
  std::vector<std::string> told;
  const auto tell = [&](Event<>& a_event, const char* a_name) {
    a_event.Add(nullptr, [&told, a_name] { told.push_back(a_name); });
  };
  tell(QorvGuildManager::OnGuildInfoUpdated, "another");
  tell(QorvGuildManager::OnPlayerGuildMembersUpdated, "members");
  tell(GuildManager::OnGuildMembersUpdated, "list");
  tell(QorvGuildManager::OnGuildSafeUpdated, "safe");
  tell(QorvGuildManager::OnGuildInfoRetrieved, "all");
  Guilds();
  TestGameServer::Frames([&] { return told.size() < 4; });
  EXPECT_THAT(told, ElementsAre("members", "list", "safe", "all"));
  EXPECT_EQ(LastUpdate()["TokensOnly"].AsBool(), false);
  EXPECT_TRUE(LastUpdate()["DonateList"].IsNull());
  EXPECT_EQ(Guilds().LocalGuildInfo()->MotD, "Hello");
  EXPECT_EQ(Guilds().LocalGuildInfo()->ActiveTokenRequests().size(), 1U);
  EXPECT_EQ(Guilds().LocalGuildRole(), GuildMemberRole::OFFICER);
  EXPECT_EQ(Guilds().PlayerGuildMembers()->front()->TownLevel, 4);  // there is no newer summary
  EXPECT_EQ(GuildSafe::Current(), Guilds().GuildSafeInfo()->GuildSafe);
  EXPECT_EQ(economy.ActionCount<JoinedGuildAction>(), 1);
  EXPECT_TRUE(Guilds().UpdatedGuildRecently());

  TestGameServer::Pass(58);
  EXPECT_EQ(Updates(), 1U);
  TestGameServer::Pass(4);
  EXPECT_EQ(Updates(), 2U);
  Guilds().SetPaused(true);
  TestGameServer::Pass(70);
  EXPECT_EQ(Updates(), 2U);
  EXPECT_EQ(economy.ActionCount<JoinedGuildAction>(), 1);
}

// After a longer absence, the guild and its safe may have changed.
TEST_F(GuildManagerTest, UpdatesGuildWhenPlayerIsLoadedAgain) {
  server.Reply(c_update, State("G1"));
  Look();
  SetGuild("G1");
  TestGameServer::Pass(2);
  EXPECT_EQ(Updates(), 2U);
}

TEST_F(GuildManagerTest, RemovesDonatedTokensAfterServerConfirmation) {
  const Ref<TokenGiftingManager> gifts = AllowDonations();
  gifts->GiftingRewardManifest = New<TokenGiftingManager::TokenGiftingRewardManifest>();
  const auto reward = New<TokenGiftingRewardTemplate>();
  reward->m_rarity = Enums::RARITY::RARE;
  reward->m_weight = 2;
  reward->m_xpAmount = 5;
  reward->m_goldAmount = 10;
  gifts->GiftingRewardManifest->TemplateList = {reward};
  const Ref<CitizenData> own = PrepareDonation();

  const int32_t points = economy.player->Town->XP->Points();
  const int32_t gold = economy.Info().GetResourceBalance(Enums::RTYPE::GOLD);
  std::vector<int32_t> told;
  const auto donate = [&](int32_t a_amount) {
    const GUID id{c_request};
    Guilds().DonateTokens(
        id, a_amount, [&told, a_amount](TokenDonationResponse& a_gift) { told = {a_amount, a_gift.m_tokensDonated}; },
        nullptr);
  };
  donate(2);
  donate(3);
  EXPECT_EQ(own->RewardTokens(), 9);
  const size_t before = Updates();
  TestGameServer::Pass(1.5f);
  ASSERT_EQ(Updates(), before + 1);
  const Json update = LastUpdate();
  EXPECT_EQ(update["TokensOnly"].AsBool(), true);
  ASSERT_EQ(update["DonateList"].Items().size(), 1U);
  EXPECT_EQ(update["DonateList"][0]["m_amount"].AsInt(), 3);
  TestGameServer::Frames([&] { return told.empty(); });
  EXPECT_THAT(told, ElementsAre(2, 3));  // the first callback gets the total
  EXPECT_EQ(own->RewardTokens(), 6);
  EXPECT_EQ(economy.Info().TokenGiftingData->m_totalTokensGiftedToday, 6);
  EXPECT_EQ(economy.player->Town->XP->Points(), points + 15);
  EXPECT_EQ(economy.Info().GetResourceBalance(Enums::RTYPE::GOLD), gold + 30);
  EXPECT_EQ(economy.ActionCount<CardDonateAction>(), 3);

  donate(0);  // no donation is sent
  TestGameServer::Pass(3);
  EXPECT_TRUE(LastUpdate()["DonateList"].IsNull());
}

// Otherwise, the player could spend them while the members are being loaded.
TEST_F(GuildManagerTest, RemovesDonatedTokensBeforeMembersAreLoaded) {
  const Ref<TokenGiftingManager> gifts = AllowDonations();
  const Ref<CitizenData> own = PrepareDonation();
  int32_t left = 0;
  const EventToken token = GuildManager::OnGuildMembersUpdated.Add(nullptr, [&] { left = own->RewardTokens(); });
  Guilds().DonateTokens(GUID(c_request), 3, nullptr, nullptr);
  Look();
  GuildManager::OnGuildMembersUpdated.Remove(token);
  EXPECT_EQ(left, 6);
}

TEST_F(GuildManagerTest, RetriesDonationWithSameRequestId) {
  const Ref<TokenGiftingManager> gifts = AllowDonations();
  server.Reply("getMembers", "{}");  // the members cannot be loaded, but the update continues
  server.Reply(c_update, State("G1"));
  Look();
  const Json error = Json::Parse(SerializerBridge::ToJson(New<GuildError>(GuildErrorCode::QORV_TokenRequestExpired)));
  server.Reply(c_update, "", "500 Error");
  server.Reply(c_update, State("G1", Json(), Json::Object({{c_request, error["Obj"]}})));
  server.Reply(c_update, State("G1"));
  Look();
  int32_t refused = 0;
  Guilds().DonateTokens(GUID(c_request), 1, nullptr, [&](const Ref<LocalizationText>&) { ++refused; });
  const size_t before = Updates();
  TestGameServer::Frames([&] { return refused == 0; });
  ASSERT_EQ(Updates(), before + 2);
  const auto number = [&](size_t a_update) {
    const std::string body = server.Asked(c_update)[a_update].body;
    return body.substr(body.find("RequestID="), 46);
  };
  EXPECT_EQ(number(before), number(before + 1));
  EXPECT_EQ(refused, 1);
}

TEST_F(GuildManagerTest, LimitsDonatedTokensOfResponse) {
  const Ref<TokenGiftingManager> gifts = AllowDonations();
  server.Reply("getMembers", R"({"status":0,"members":[]})");
  server.Reply(c_update, State("G1"));
  Look();
  const Json given = Json::Object({{"m_request", Json::Parse(SerializerBridge::ToJson(Asked()))["Obj"]["m_data"]},
                                   {"m_tokensDonated", 2'000'000'000}});
  server.Reply(c_update, State("G1", Json::Object({{c_request, given}})));
  server.Reply(c_update, State("G1"));
  Look();
  int32_t donated = 0;
  Guilds().DonateTokens(
      GUID(c_request), 1, [&](TokenDonationResponse& a_gift) { donated = a_gift.m_tokensDonated; }, nullptr);
  TestGameServer::Frames([&] { return donated == 0; });
  EXPECT_EQ(donated, 1000);
  EXPECT_EQ(economy.ActionCount<CardDonateAction>(), 1000);
}

TEST_F(GuildManagerTest, NoticesWhenServiceIsDisabledAndEnabled) {
  SetGuild("");
  server.Reply("SearchGuilds", Refusal(GuildErrorCode::GuildServiceDisabled));
  std::vector<std::string> told;
  const auto search = [&] {
    const size_t before = told.size();
    Guilds().SearchGuilds(
        "Oak", [&](const GuildManager::Guilds& a_found) { told.push_back(std::to_string(a_found.size())); },
        [&](const Ref<LocalizationText>&) { told.push_back("error"); });
    TestGameServer::Frames([&] { return told.size() == before; });
  };
  EXPECT_TRUE(Guilds().GuildServiceEnabled());
  search();
  search();
  EXPECT_FALSE(Guilds().GuildServiceEnabled());
  EXPECT_THAT(told, ElementsAre("error", "error"));
  EXPECT_EQ(Updates(), 0U);  // no updates without a guild

  server.Reply(c_update, State(""));
  Guilds().ForceUpdatePlayerGuildState(false);
  TestGameServer::Frames([&] { return !Guilds().GuildServiceEnabled(); });
  EXPECT_EQ(economy.ActionCount<JoinedGuildAction>(), 0);
  EXPECT_EQ(Guilds().LocalGuildInfo(), nullptr);
}

// While the player chooses between two towns, the response could contain the guild of the other account.
TEST_F(GuildManagerTest, DoesNotUpdateWhilePlayerChoosesTown) {
  server.Reply(c_update, State("G1"));
  Look();
  Account::IsToBeChosen = true;
  TestGameServer::Pass(70);
  EXPECT_EQ(Updates(), 1U);
  Account::OnChanging.Raise();
  Account::IsToBeChosen = false;
  TestGameServer::Pass(1);
  EXPECT_EQ(Updates(), 2U);
}

TEST_F(GuildManagerTest, CallsBackForEveryQuery) {
  SetGuild("");
  server.Reply("SearchGuilds", Reply("[]"));
  server.Reply("SearchGuilds", Reply(R"([{"guildId":"1","recruiting":2},{"guildId":"2"},null])"));
  server.Reply("GetGuildRequests", Reply("[]"));
  server.Reply("GetGuildInvites", "", "500 Error");
  server.Reply("GetGuildForPlayer", Reply(""));
  server.Reply("GetAvailableBannerImages", Reply(R"([{"bannerImageKey":"Oak","bannerImageUrl":"there"}])"));
  std::vector<std::string> told;
  const GuildManager::Failed fail = [&](const Ref<LocalizationText>&) { told.push_back("error"); };
  const auto wait = [&](size_t a_answers) {
    TestGameServer::Frames([&] { return told.size() < a_answers; });
    return std::exchange(told, {});
  };
  const auto onGuilds = [&](const GuildManager::Guilds& a_found) {
    told.push_back(a_found.empty() ? "none" : a_found.back()->GuildID);
  };
  Guilds().SearchGuilds("Oak", onGuilds, fail);
  EXPECT_THAT(wait(1), ElementsAre("error"));
  Guilds().SearchGuilds("Oak", onGuilds, fail);
  EXPECT_THAT(wait(1), ElementsAre("2"));
  const auto onJoiners = [&](const GuildManager::PendingJoins& a_found) {
    told.push_back(std::to_string(a_found.size()) + " asking");
  };
  Guilds().GetGuildMembershipRequests("G1", onJoiners, fail);
  EXPECT_THAT(wait(1), ElementsAre("0 asking"));
  Guilds().GetGuildInvites("G1", onJoiners, fail);
  EXPECT_THAT(wait(1), ElementsAre("error"));
  const auto onGuild = [&](QorvGuildInfo* a_guild) { told.push_back(a_guild ? "guild" : "no guild"); };
  Guilds().GetOtherPlayersGuild("you", onGuild, fail);
  EXPECT_THAT(wait(1), ElementsAre("error"));
  Guilds().GetOtherPlayersGuild("you", onGuild, nullptr);
  EXPECT_THAT(wait(1), ElementsAre("no guild"));
  server.Reply("GetGuildByID", Reply("{}"));
  Guilds().GetGuildByID("G1", onGuild, fail);
  EXPECT_THAT(wait(1), ElementsAre("error"));

  const auto onBanners = [&](const GuildManager::BannerImages& a_banners) { told.push_back(a_banners.at(0).first); };
  Guilds().GetAvailableBannerImages(false, onBanners);
  Guilds().GetAvailableBannerImages(false, onBanners);
  EXPECT_THAT(wait(2), ElementsAre("Oak", "Oak"));
  server.Reply("GetAvailableBannerImages", "broken");
  Guilds().GetAvailableBannerImages(true, onBanners);
  EXPECT_THAT(wait(1), ElementsAre("Oak"));
  EXPECT_EQ(server.Asked("GetAvailableBannerImages").size(), 2U);
}

TEST_F(GuildManagerTest, PaysForNewGuildOnce) {
  SetGuild("");
  economy.Info().Resources->Set(Enums::RTYPE::GOLD, 700);
  server.Reply("CreateGuild", Refusal(GuildErrorCode::NameTaken));
  server.Reply("CreateGuild", "", "500 Error");
  server.Reply("CreateGuild", Reply("", 0, "G7"));
  server.Reply(c_update, State("G7"));
  server.Reply("getMembers", R"({"status":0,"members":[]})");
  std::vector<std::string> told;
  const auto found = [&](const std::string& a_name) {
    return New<CreateGuildQueuedRequest>(
        a_name, "We sing.", "", "", GuildRecruitmentStatus::OPEN, std::nullopt, [&] { told.push_back("founded"); },
        [&](const Ref<LocalizationText>&) { told.push_back("refused"); });
  };
  EXPECT_THROW(found(""), std::invalid_argument);
  ServerActionManager::Get().EnqueueVTSRequest(found("Oaks"));
  ServerActionManager::Get().EnqueueVTSRequest(found("Elms"));
  TestGameServer::Frames([&] { return told.size() < 2; });
  EXPECT_THAT(told, ElementsAre("refused", "founded"));
  EXPECT_EQ(server.Asked("CreateGuild").size(), 3U);
  const std::string body = UnescapeUrl(server.Asked("CreateGuild")[0].body);
  EXPECT_NE(body.find(R"("BannerImage":"DefaultBanner")"), std::string::npos) << body;
  EXPECT_NE(body.find(R"("MinLevel":null)"), std::string::npos) << body;
  EXPECT_EQ(economy.Info().GetResourceBalance(Enums::RTYPE::GOLD), 200);
  EXPECT_EQ(economy.player->ClientGuildData->CurrentGuildID, "G7");

  // The request is discarded because the account changes.
  ServerActionManager::AuthenticationPending = true;
  ServerActionManager::Get().EnqueueVTSRequest(found("Firs"));
  TestGameServer::Frames([&] { return told.size() < 3; });
  EXPECT_EQ(told.back(), "refused");
  ServerActionManager::AuthenticationPending = false;
}

TEST_F(GuildManagerTest, UpdatesGuildAfterRemovingMember) {
  server.Reply(c_update, State("G1"));
  server.Reply("getMembers", R"({"status":0,"members":[{"playerId":"you"},{"playerId":"me"}]})");
  server.Reply("RemoveMember", Reply(""));
  Look();
  Guilds().RemoveGuildMember("G1", "you", nullptr, nullptr, false, false);
  TestGameServer::Pass(2);
  EXPECT_EQ(Updates(), 2U);

  // The response to an earlier request still contains the member.
  server.Reply(c_update, State("G1"), TestGameServer::c_late);
  server.Reply(c_update, State("G1"));
  Look();  // receives the reply that was added before these two
  Guilds().ForceGuildInfoUpdate();
  TestGameServer::Pass(0.5f);
  Guilds().RemoveGuildMember("G1", "you", nullptr, nullptr, false, false);
  TestGameServer::Pass(0.5f);
  EXPECT_EQ(Updates(), 4U);
  QVServiceClient::Request("QorvGuildAPI/UpdatePlayerGuildState", {}, nullptr);  // releases that response
  TestGameServer::Pass(2);
  EXPECT_EQ(Updates(), 6U);
}

TEST_F(GuildManagerTest, IgnoresLateUpdatesAfterLeavingGuild) {
  server.Reply(c_update, State("G1"));
  server.Reply("getMembers", R"({"status":0,"members":[]})");
  server.Reply("LeaveGuild", Reply(""));
  Look();
  std::vector<std::string> told;
  QorvGuildManager::LeaveGuildEvent.Add(nullptr, [&] { told.push_back("left"); });
  QorvGuildManager::RemovedFromGuildEvent.Add(nullptr, [&] { told.push_back("removed"); });
  server.Reply(c_update, "", TestGameServer::c_late);
  Guilds().ForceGuildInfoUpdate();
  TestGameServer::Pass(0.5f);
  Guilds().LeaveGuild([&] { told.push_back("done"); }, nullptr);
  TestGameServer::Frames([&] { return told.size() < 2; });
  EXPECT_THAT(told, ElementsAre("left", "done"));
  EXPECT_EQ(Guilds().LocalGuildInfo(), nullptr);
  EXPECT_FALSE(GuildSafe::Current());
  EXPECT_EQ(economy.player->ClientGuildData->CurrentGuildID, "");
  EXPECT_TRUE(economy.player->ClientGuildData->JoinedGuild);

  // Another account signs in, which has its own guild.
  SetGuild("G2");
  TestGameServer::Pass(1);
  EXPECT_EQ(Guilds().PlayerGuildData()->CurrentGuildID, "G2");
}

TEST_F(GuildManagerTest, IgnoresLateMembersAfterRemoval) {
  std::atomic<bool> isSlow = false;
  server.Reply("getMembers", [&](const Listener::Request&) {
    isSlow.wait(true);
    return Listener::Reply{.body = R"({"status":0,"members":[]})"};
  });
  server.Reply(c_update, State("G1"));
  Look();
  EXPECT_TRUE(GuildSafe::Current());
  isSlow = true;
  server.Reply(c_update, State(""));  // for the second of the following updates
  Guilds().ForceGuildInfoUpdate();
  TestGameServer::FramesWithoutWaiting([&] { return server.Asked("getMembers").size() < 2; });

  bool isRemoved = false;
  QorvGuildManager::RemovedFromGuildEvent.Add(nullptr, [&] { isRemoved = true; });
  Guilds().OnRemovalReported();
  TestGameServer::FramesWithoutWaiting([&] { return !isRemoved; });
  isSlow = false;
  isSlow.notify_all();
  TestGameServer::Pass(1);
  EXPECT_FALSE(GuildSafe::Current());
}

// The server would run the command for the new account.
TEST_F(GuildManagerTest, DoesNotRetryCommandAfterAccountChange) {
  struct Login : LoginPort {
    std::string id = "A";
    std::string HandleID() const override { return id; }
  } login;
  const LoginPort::Installation installed(login);
  SetGuild("");
  server.Reply("LeaveGuild", "", "500 Error");
  int32_t failed = 0;
  Guilds().LeaveGuild(nullptr, [&](const Ref<LocalizationText>&) { ++failed; });
  TestGameServer::Frames([&] { return server.Asked("LeaveGuild").empty(); });
  login.id = "B";
  TestGameServer::Frames([&] { return failed == 0; });
  EXPECT_EQ(failed, 1);
  EXPECT_EQ(server.Asked("LeaveGuild").size(), 1U);
}

TEST_F(GuildManagerTest, KeepsMembershipIfGuildCannotBeParsed) {
  server.Reply(c_update, State("G1"));
  server.Reply("getMembers", R"({"status":0,"members":[]})");
  Look();
  int32_t removed = 0;
  int32_t failed = 0;
  QorvGuildManager::RemovedFromGuildEvent.Add(nullptr, [&] { ++removed; });
  QorvGuildManager::OnGuildInfoError.Add(nullptr, [&] { ++failed; });
  for (const char* guild : {R"({"guildId":"G1","memberCount":)", "{}"}) {
    const Json broken = Json::Object({{"$type", "QorvSim.Common.UpdatePlayerGuidStateResponse, QVClient"},
                                      {"GuildInfo", guild},
                                      {"PlayerGuildData", Json::Object({{"CurrentGuildID", "G1"}})}});
    server.Reply(c_update, Reply(Json::Object({{"Obj", broken}}).ToText()));
    for (int i = 0; i < 2; ++i) {  // the first update still gets the previous response
      failed = 0;
      Guilds().ForceGuildInfoUpdate();
      TestGameServer::Frames([&] { return failed + removed == 0; });
    }
    EXPECT_EQ(removed, 0) << guild;
    EXPECT_EQ(Guilds().LocalPlayerGuildID(), "G1") << guild;
  }
}

TEST_F(GuildManagerTest, ParsesTokenRequestFromChatMessage) {
  const auto line = New<Chat::Message>();
  line->Text = std::string("$TokenRequest:") + c_request + "$";
  EXPECT_TRUE(QorvGuildManager::IsTokenRequestMessage(*line));
  EXPECT_EQ(QorvGuildManager::GetTokenRequestIDFromMessage(*line), c_request);
  EXPECT_FALSE(QorvGuildManager::IsTokenRequestMessage(" $TokenRequest:1$"));
}

}  // namespace qorv
