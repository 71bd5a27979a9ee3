// Tests the layout of chat lines and the conditions for donating tokens.
#include "ui/chat/ChatMessageEntry.h"

#include <gmock/gmock.h>

#include "engine/screen/Picture.h"
#include "engine/screen/SizeHint.h"
#include "engine/view/Sprite.h"
#include "engine/view/Texture.h"
#include "net/TimeUtility.h"
#include "services/friends/PlayerHandle.h"
#include "services/friends/QorvUserManager.h"
#include "services/guild/GuildInfo.h"
#include "simulation/guild/TokenGiftingManager.h"
#include "simulation/guild/TokenRequest.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/player/PlayerRecords.h"
#include "simulation/town/TownData.h"
#include "simulation/world/PvPData.h"
#include "simulation/world/PvPRankManager.h"
#include "tests/support/TestScreens.h"
#include "tests/ui/guild/TestGuildScreens.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/boxes/HUDFloatyTxt.h"

namespace qorv {
namespace {

struct ChatMessageEntryTest : testing::Test {
  TestGame game{"Trained"};
  const TestScreen line = game.Open("ChatMessageEntry");
  ChatMessageEntry& entry = *line.Get<ChatMessageEntry>();

  static Ref<Chat::Message> Said(const std::string& a_text, bool a_isSystem = false) {
    const auto message = New<Chat::Message>();
    message->Text = a_text;
    message->FromSystem = a_isSystem;
    message->ChannelName = "c";
    return message;
  }
  // Another player requests tokens of a unit that the local player owns.
  Ref<TokenRequest> Request(int32_t a_amount) {
    const auto request = New<TokenRequest>();
    request->m_data = New<CitizenTokenRequestData>(Unit(), a_amount, "P2");
    return request;
  }
  CitizenData& Unit() { return *game.Player().Town->AllCitizens.front(); }
  void Show(const Ref<TokenRequest>& a_request) {
    const auto member = New<QorvGuildMemberInfo>();
    member->PlayerID = "P2";
    member->PlayerHandle = "<b>Oak</b>ham";
    entry.UpdateView(Said("$TokenRequest:x$", true), false, true);
    EXPECT_TRUE(line.IsShown("Request/Loading"));
    entry.UpdateTokenRequestView(a_request, member);
    EXPECT_FALSE(line.IsShown("Request/Loading"));
  }
};

struct ChatFaceTest : TestGuildScreens {};

}  // namespace

TEST_F(ChatMessageEntryTest, SetsLayoutAndHeightByKindOfMessage) {
  const struct {
    Ref<Chat::Message> message;
    const char* seen;
    const char* text;
    float height;
  } rows[] = {{Said("<size=900>x"), "Bubble/Text", "x", 83},
              {Said("A was REMOVED", true), "Notice/Text", "<color=#FF7365>A was REMOVED</color>", 40},
              {Said("A is here", true), "Notice/Text", "<color=#FFFFFF>A is here</color>", 40}};
  for (const auto& row : rows) {
    entry.UpdateView(row.message, false, false);
    entry.UpdateLayoutBasedOnMessage(row.message.Get());
    EXPECT_EQ(line.Text(row.seen), row.text);
    EXPECT_EQ(entry.Get<SizeHint>()->PreferredHeight(), row.height);
    for (const char* other : {"Bubble/Text", "Notice/Text", "Bulletin/Text"}) {
      EXPECT_EQ(line.IsShown(other), std::string(other) == row.seen) << row.text;
    }
  }
  entry.UpdateView(Said("Bring stars", true), true, false);
  EXPECT_EQ(line.Text("Bulletin/Text"), "Bring stars");
  EXPECT_FALSE(line.IsShown("Notice"));
}

TEST_F(ChatMessageEntryTest, ShowsFirstReasonAgainstDonating) {
  const Ref<TokenRequest> request = Request(40);
  const auto reason = [&] {
    Show(request);
    for (const char* hint : {"Limit", "TooNew", "NoTokens"}) {
      if (line.IsShown(std::string("Donate/") + hint)) return hint;
    }
    return "";
  };
  Unit().SetTokenAmount(0, nullptr, false);
  EXPECT_STREQ(reason(), "NoTokens");
  Unit().SetTokenAmount(5000, nullptr, false);
  EXPECT_STREQ(reason(), "");
  EXPECT_EQ(line.Text("Request/Words/Name"), "Oakham");

  PlayerTokenGiftingData& given = game.Player().Info->SafeGetTokenGiftingData();
  const int32_t band = game.Player().PvP->CurrentBandID();
  const TokenGiftingManager& gifts = TokenGiftingManager::Get();
  const Enums::RARITY rarity = request->m_data->Rarity();
  const int32_t ofDay = PvPRankManager::Get().GetPvPBand(band)->DailyTokenDonationLimit;
  given.m_nextTokenGiftingResetTime = QorvTime(TimeUtility::Server() + TimeSpan::FromHours(1));
  given.m_totalTokensGiftedToday = ofDay - gifts.GetWeightedDailyLimit(rarity, 1);
  EXPECT_STREQ(reason(), "");  // exactly at the limit
  ++given.m_totalTokensGiftedToday;
  EXPECT_STREQ(reason(), "Limit");
  given.m_nextTokenGiftingResetTime = QorvTime(TimeUtility::Server() - TimeSpan::FromHours(1));
  EXPECT_STREQ(reason(), "");  // the limit was reset
  const int32_t most = gifts.GetDonationLimit(band, rarity);
  EXPECT_TRUE(ChatMessageEntry::CanDonateToken(*request->m_data, most));
  EXPECT_FALSE(ChatMessageEntry::CanDonateToken(*request->m_data, most + 1));
}

TEST_F(ChatMessageEntryTest, NamesLimitThatIsReached) {
  Unit().SetTokenAmount(5000, nullptr, false);
  const Ref<TokenRequest> request = Request(40);
  const auto reason = [&] {
    Show(request);
    TestClock::Frames(60, 0.1f);  // until an earlier text has disappeared
    line.Press("Donate/Limit");
    TestClock::Frames(1);
    return TestScreen(game.Canvas().Owner().GetInChildren<HUDFloatyTxt>()).Text("");
  };
  const int32_t band = game.Player().PvP->CurrentBandID();
  const auto gift = New<TokenDonation>();
  gift->m_playerID = QorvUserManager::LocalPlayerHandleID();
  gift->m_amount = TokenGiftingManager::Get().GetDonationLimit(band, request->m_data->Rarity());
  request->m_data->RecordDonation(gift);
  EXPECT_EQ(reason(), "That is all you can give here. Others may still need some.");

  PlayerTokenGiftingData& given = game.Player().Info->SafeGetTokenGiftingData();
  given.m_nextTokenGiftingResetTime = QorvTime(TimeUtility::Server() + TimeSpan::FromHours(1));
  given.m_totalTokensGiftedToday = PvPRankManager::Get().GetPvPBand(band)->DailyTokenDonationLimit;
  EXPECT_EQ(reason(), "You can't give more of these today. Tomorrow you can.");
}

TEST_F(ChatMessageEntryTest, AcceptsQuickTapsWhileRequestIsUpdated) {
  Unit().SetTokenAmount(5000, nullptr, false);
  const Ref<TokenRequest> request = Request(40);
  Show(request);
  int taps = 0;
  entry.del_OnDonateClicked.Add(nullptr, [&](ChatMessageEntry& a_entry, int32_t) {
    ++taps;
    a_entry.UpdateTokenRequestView(request, a_entry.MemberInfo());
  });
  for (int i = 0; i < 5; ++i) line.Press("Give/Donate");
  EXPECT_EQ(taps, 5);
}

// A new login discards the known users, but not the messages.
TEST_F(ChatFaceTest, ShowsAvatarOfUnknownAuthor) {
  server.Reply("fox.png", [](const Listener::Request&) {
    return Listener::Reply{.headers = "Content-Type: image/png\r\n", .body = Texture::Make(16, 16)->ToPng()};
  });
  const auto message = New<Chat::Message>();
  message->AuthorID = "P2";
  message->Author =
      PlayerHandle::CreateFromJSON(Json::Object({{"playerId", "P2"}, {"qvAvatarImageUrl", server.Address("fox.png")}}));
  const TestScreen line = game.Open("ChatMessageEntry");
  line.Get<ChatMessageEntry>()->UpdateView(message, false, false);
  TestGameServer::Pass(1);
  EXPECT_EQ(line.Find("Other/Face/Portrait")->Get<Picture>()->GetSprite()->Picture()->Width(), 16);
}

}  // namespace qorv
