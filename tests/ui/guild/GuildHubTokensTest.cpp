// Tests who can request and donate tokens.
#include "net/ServerActionManager.h"
#include "net/TimeUtility.h"
#include "net/server_actions/PlayerActions.h"
#include "services/guild/QorvGuildManager.h"
#include "simulation/guild/GuildConfig.h"
#include "simulation/guild/PlayerGuildData.h"
#include "simulation/guild/TokenGiftingManager.h"
#include "simulation/guild/TokenRequest.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/player/PlayerRecords.h"
#include "simulation/town/TownData.h"
#include "tests/ui/guild/TestGuildScreens.h"
#include "ui/army/UnitDetailsUI.h"
#include "ui/base/MainUICanvas.h"
#include "ui/chat/ChatMessageEntry.h"
#include "ui/guild/GuildChatView.h"
#include "ui/guild/TokenRequestPickerUI.h"

namespace qorv {
namespace {

struct GuildHubTokensTest : TestGuildScreens {
  static constexpr int32_t c_brawler = 1;

  // Adds a request of a_player and gives the local player some of the requested tokens.
  void SetRequest(const std::string& a_player, TimeSpan a_left) {
    const Json data = Json::Object({{"$type", "QorvSim.Common.CitizenTokenRequestData, QVClient"},
                                    {"m_playerID", a_player},
                                    {"m_templateID", c_brawler},
                                    {"m_amount", 10}});
    const Json request = Json::Object({{"$type", "QorvSim.Common.TokenRequest, QVClient"},
                                       {"m_data", data},
                                       {"m_id", Json::Object({{"m_ID", "3b1cc3b1-8e1a-4f5e-9d5c-0a4a6d1f9a01"}})}});
    Json guild = Guild("Oaks", 2);
    guild.Set("activeTokenRequests", Json::Array({Json::Object({{"Obj", request}}).ToText()}));
    SetGuild(guild, {Member("me", 0, 3, 1200), Member("Y", 2, 3, 1200)});
    Request().m_expireTime = QorvTime(TimeUtility::Server() + a_left);
    game.Player().Town->GetCitizenDataByID(c_brawler)->ModifyTokenAmount(5, nullptr, false);
  }
  static TokenRequest& Request() { return *Guilds().LocalGuildInfo()->ActiveTokenRequests().at(0); }
};

}  // namespace

TEST_F(GuildHubTokensTest, WeightsTokensForDailyDonationLimit) {
  SetRequest("Y", TimeSpan::FromHours(7));
  PlayerTokenGiftingData& gifts = game.Player().Info->SafeGetTokenGiftingData();
  gifts.m_totalTokensGiftedToday = 6;  // the daily limit is 10
  gifts.m_nextTokenGiftingResetTime = QorvTime(TimeUtility::Server() + TimeSpan::FromHours(1));
  TokenGiftingRewardTemplate& reward = *TokenGiftingManager::Get().GetGiftingReward(Request().m_data->Rarity());
  const TestScreen line = game.Open("ChatMessageEntry");
  for (const int32_t weight : {4, 5}) {
    SCOPED_TRACE(weight);
    reward.m_weight = weight;
    line.Get<ChatMessageEntry>()->UpdateTokenRequestView(&Request(), Guilds().PlayerGuildMembers()->at(1));
    EXPECT_EQ(line.IsShown("Request/Give/Donate/Limit"), weight == 5);
    EXPECT_EQ(GuildChatView::CanDonateTokens(), weight == 4);
  }
  gifts.m_nextTokenGiftingResetTime = QorvTime(TimeUtility::Server() - TimeSpan::FromSeconds(1));
  EXPECT_TRUE(GuildChatView::CanDonateTokens());
}

TEST_F(GuildHubTokensTest, NotifiesOnlyOfNewRequestsOfOtherMembers) {
  SetRequest("Y", TimeSpan::FromHours(7));
  const TimeSpan duration = Guilds().GetGuildConfig().TokenRequestDuration();
  const DateTime asked = Request().m_expireTime.AsDateTime() - duration;
  EXPECT_TRUE(GuildChatView::CanDonateTokens());
  GuildChatView::LastOpenTime = asked;
  EXPECT_TRUE(GuildChatView::CanDonateTokens());
  GuildChatView::LastOpenTime = asked + TimeSpan::FromSeconds(1);
  EXPECT_FALSE(GuildChatView::CanDonateTokens());
  GuildChatView::LastOpenTime = DateTime();
  EXPECT_TRUE(GuildChatView::CanRequestTokens());
  SetRequest("me", TimeSpan::FromHours(7));
  EXPECT_FALSE(GuildChatView::CanDonateTokens());
  EXPECT_FALSE(GuildChatView::CanRequestTokens());
  Request().m_expireTime = QorvTime(TimeUtility::Server());
  EXPECT_TRUE(GuildChatView::CanRequestTokens());
}

TEST_F(GuildHubTokensTest, DelaysTokenActionsAfterChangingGuild) {
  SetRequest("Y", TimeSpan::FromHours(7));
  PlayerGuildData& own = *Guilds().PlayerGuildData();
  const TimeSpan delay = Guilds().GetGuildConfig().TokenActionDelay();
  struct Case {
    bool wasInGuild;
    TimeSpan since;
    bool may;
  };
  for (const Case& each : {Case{true, delay - TimeSpan::FromMinutes(1), false}, Case{true, delay, true},
                           Case{false, TimeSpan::FromMinutes(1), true}}) {
    own.JoinedGuild = each.wasInGuild;
    own.SetGuildJoinTime(TimeUtility::Server() - each.since);
    EXPECT_EQ(GuildChatView::CanRequestTokens(), each.may);
    EXPECT_EQ(GuildChatView::CanDonateTokens(), each.may);
  }
}

TEST_F(GuildHubTokensTest, LimitsDonationsReportedToAchievement) {
  SetGuild(Guild("Oaks", 1), {Member("me", 0, 3, 1200, 2'000'000'000)});
  game.Open("GuildChatView");
  int32_t reported = 0;
  for (const Ref<ServerAction>& action : ServerActionManager::Get().WaitingActions()) {
    if (As<CardDonateAction>(action)) ++reported;
  }
  EXPECT_EQ(reported, 10'000);
}

// The picker leads to the details of units, where the player can use tokens for a level-up.
TEST_F(GuildHubTokensTest, UpdatesOwnTokensWhenPickerIsClosed) {
  SetRequest("Y", TimeSpan::FromHours(7));
  const TestScreen hub = game.Open("GuildChatView");
  const auto message = New<Chat::Message>();
  message->FromSystem = true;
  message->ChannelName = "c";
  message->Text = QorvGuildManager::TOKEN_REQUEST_MESSAGE_PREFIX + Request().m_id.ToString();
  hub.Get<GuildChatView>()->OnGuildChannelPolled({message});
  game.Settle();
  CitizenData& brawler = *game.Player().Town->GetCitizenDataByID(c_brawler);
  const auto expected = [&] {
    return std::to_string(brawler.RewardTokens()) + " / " + std::to_string(brawler.GetRewardTokensToLevelUp());
  };
  EXPECT_EQ(hub.Text("Give/Own/Number"), expected());
  hub.Get<GuildChatView>()->OnRequestTokensButtonClicked();
  game.Settle();
  brawler.ModifyTokenAmount(-3, nullptr, false);
  TestScreen(game.Canvas().Owner().GetInChildren<TokenRequestPickerUI>()).Press("Window/Close");
  game.Settle();
  EXPECT_EQ(hub.Text("Give/Own/Number"), expected());
}

// The tokens are removed from the player when the server has confirmed the donation.
TEST_F(GuildHubTokensTest, AllowsNoLevelUpWithTokensThatAreBeingDonated) {
  SetRequest("Y", TimeSpan::FromHours(7));
  CitizenData& brawler = *game.Player().Town->GetCitizenDataByID(c_brawler);
  brawler.SetTokenCount(brawler.GetRewardTokensToLevelUp());
  const int32_t level = brawler.Level();
  const TestScreen details = game.Open("UnitDetailsUI");
  details.Get<UnitDetailsUI>()->DisplayCitizen(&brawler, false);
  game.Settle();
  Guilds().DonateTokens(Request().m_id, 1, nullptr, nullptr);
  details.Press("Upgrade/Button");
  EXPECT_EQ(brawler.Level(), level);
  brawler.ModifyTokenAmount(1, nullptr, false);
  details.Press("Upgrade/Button");
  EXPECT_EQ(brawler.Level(), level + 1);
}

TEST_F(GuildHubTokensTest, OffersVacantMasterRoleOncePerScreen) {
  SetGuild(Guild("Oaks", 1), {Member("me", 0, 3, 1200)});
  for (int i = 0; i < 2; ++i) {
    const TestScreen hub = game.Open("GuildChatView");
    EXPECT_EQ(Box().Text("Buttons/Stop"), "No, thanks");
    TestClock::Frames(2, 0.5f);  // the player reads the message
    Box().Press("Buttons/Stop");
    game.Settle();
    QorvGuildManager::OnPlayerGuildMembersUpdated.Raise();
    game.Settle();
    EXPECT_FALSE(Box().IsOpen());
    DestroyNow(hub.Top());
  }
}

}  // namespace qorv
