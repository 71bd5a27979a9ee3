// Screens about the fights against other players.
#include <gmock/gmock.h>

#include "engine/net/Url.h"
#include "net/QVWWW.h"
#include "simulation/combat/BattleResultData.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/combat/PvPTarget.h"
#include "simulation/game/GameInstance.h"
#include "simulation/player/PlayerData.h"
#include "simulation/ports/ScreensPort.h"
#include "simulation/world/PvPData.h"
#include "support/TestGameServer.h"
#include "support/TestScreens.h"
#include "ui/base/MainUICanvas.h"
#include "ui/ranks/PVPMessageUI.h"
#include "ui/ranks/RankIncreasedUI.h"

namespace qorv {

TEST(RankLeaderboardTest, ShowsTheBoardOfTheOwnRankWithItsRating) {
  TestGameServer server;
  server.cid = "C";
  Files::Replace(Folders::Data() + "/layers.json", Files::Read("content/data/layers.json"));
  QVWWW::Instance();
  TestGame game("New");
  game.Player().PvP->SetCurrentBandID(7);
  server.Reply("getLeaderboardList",
               R"({"status":0,"result":{"BandELOBoard07":{"Eternal":{"page":[{"playerId":"a","playerHandle":"Oakham",)"
               R"("score":1250,"rank":1}]}},"GlobalELO":{"Eternal":{}}}})");
  const TestScreen board = game.Open("RankLeaderboardUI");
  TestGameServer::Frames([&] { return board.Text("Body/Rank/Name").empty(); });
  EXPECT_EQ(UnescapeUrl(server.Asked("getLeaderboardList")[0].body).find("BandELOBoard08"), std::string::npos);
  EXPECT_EQ(board.Text("Body/Rank/Name"), "Oakham");
  EXPECT_EQ(board.Text("Body/Rank/Score"), "8,250");
  EXPECT_FALSE(board.IsShown("Loading"));

  board.Press("Tabs/World");
  EXPECT_FALSE(board.IsShown("Body/Rank/View"));
  EXPECT_TRUE(board.IsShown("Body/World/View"));
}

namespace {

struct Sent final : ScreensPort {
  Sent() { Install(this); }
  ~Sent() override { Install(nullptr); }
  void SendPVPMessage(int32_t a_id, const std::string& a_to, const std::string&) override {
    messages.push_back(std::to_string(a_id) + " to " + a_to);
  }
  void SendPVPMessage(const std::string& a_text, const std::string& a_to, const std::string&) override {
    messages.push_back(a_text + " to " + a_to);
  }
  std::vector<std::string> messages;
};

}  // namespace

TEST(PVPMessageTest, EachLineIsOfferedOnceAndThePlayersOwnWordsGoOut) {
  TestGame game("New");
  const Sent sent;
  const auto target = New<PvPTarget>();
  target->m_id = "them";
  target->m_player = true;
  game.Game().Combat->DefendingPlayer = target;
  TestScreen screen = game.Open("PVPMessageUI");
  screen.Get<PVPMessageUI>()->Init(true, "Oakham");
  game.Settle();
  std::set<std::string> lines{screen.Text("Field")};
  for (int i = 0; i < 3; ++i) {
    screen.Press("Another");
    lines.insert(screen.Text("Field"));
  }
  EXPECT_EQ(lines.size(), 4U);
  screen.Press("Another");
  EXPECT_TRUE(lines.contains(screen.Text("Field")));

  screen.Type("Field", "!");
  screen.Press("Send");
  game.Settle();
  EXPECT_FALSE(screen.IsOpen());
  ASSERT_EQ(sent.messages.size(), 1U);
  EXPECT_THAT(sent.messages[0], testing::EndsWith("! to them"));
}

// From the points of the old rank to the view of the new one, and away.
TEST(RankIncreasedTest, APromotionIsCelebrated) {
  TestGame game("New");
  game.Player().PvP->SetCurrentBandID(2);
  game.Player().PvP->VictoryPoints = 3;
  RankIncreasedUI::OpenRankIncrease();
  const TestScreen screen(game.Canvas().Owner().GetInChildren<RankIncreasedUI>(true));
  ASSERT_TRUE(screen.IsOpen());
  game.Settle();
  EXPECT_TRUE(screen.IsShown("Rank2"));
  EXPECT_FALSE(screen.IsShown("Rank2/Title"));  // at rest only icon and points

  BattleResultPvP won;
  won.m_newRankData = New<PvPData>();
  won.m_newRankData->SetCurrentBandID(3);
  won.m_bandChanged = true;
  won.m_attackerVPChange = 1;
  screen.Get<RankIncreasedUI>()->SetupAnimatedRankChange(game.Player().PvP, won);
  TestClock::Frames(1);
  EXPECT_TRUE(screen.IsShown("Rank2"));
  TestGameServer::Pass(1.5f);
  EXPECT_TRUE(screen.IsShown("Rank3"));
  EXPECT_FALSE(screen.IsShown("Rank2"));
  EXPECT_TRUE(screen.IsShown("Shine"));
  TestGameServer::Pass(3);
  EXPECT_FALSE(screen.IsOpen());
}

}  // namespace qorv
