#include <gmock/gmock.h>

#include "driver/servers/TestGameServer.h"
#include "engine/animation/Animator.h"
#include "engine/net/Url.h"
#include "engine/screen/Picture.h"
#include "engine/screen/text/MarkUp.h"
#include "engine/view/Sprite.h"
#include "foundation/files/Files.h"
#include "foundation/files/Folders.h"
#include "localisation/LocalizationText.h"
#include "net/QVWWW.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/combat/reports/BattleResultData.h"
#include "simulation/combat/reports/PvPTarget.h"
#include "simulation/game/GameInstance.h"
#include "simulation/player/PlayerData.h"
#include "simulation/ports/ScreensPort.h"
#include "simulation/world/PvPData.h"
#include "simulation/world/PvPRankManager.h"
#include "tests/support/TestScreens.h"
#include "tests/ui/hud/TestHomeScreen.h"
#include "ui/base/MainUICanvas.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"
#include "ui/ranks/PVPMessageUI.h"
#include "ui/ranks/RankIconPanel.h"
#include "ui/ranks/RankIncreasedUI.h"
#include "ui/ranks/RankLeaderboardUI.h"

namespace qorv {

TEST(RankLeaderboardTest, ShowsLeaderboardOfOwnRank) {
  TestGameServer server;
  server.cid = "C";
  Files::Replace(Folders::Data() + "/layers.json", Files::Read("content/data/layers.json"));
  QVWWW::Instance();
  TestGame game("Trained");
  game.Player().PvP->SetCurrentBandID(7);
  server.Reply(
      "getLeaderboardList",
      R"({"status":0,"result":{"BandELOBoard07":{"Eternal":{"page":[{"playerId":"a","playerHandle":"<b>Oakham</b>",)"
      R"("score":1250,"rank":1}]}},"GlobalELO":{"Eternal":{}}}})");
  const TestScreen board = game.Open("RankLeaderboardUI");
  TestGameServer::Frames([&] { return board.Text("Body/Rank/Name").empty(); });
  EXPECT_THAT(UnescapeUrl(server.Asked("getLeaderboardList")[0].body),
              testing::StartsWith("cid=C&type=SCORE&leaderboards=BandELOBoard07&contextPadding=2&token="));
  EXPECT_EQ(board.Text("Body/Rank/Name"), EscapeTags("<b>Oakham</b>"));
  EXPECT_EQ(board.Text("Body/Rank/Score"), "8,250");
  EXPECT_FALSE(board.IsShown("Loading"));

  board.Press("Tabs/World");
  EXPECT_FALSE(board.IsShown("Body/Rank/View"));
  EXPECT_TRUE(board.IsShown("Body/World/View"));
}

// Each tab has its own message, and loads again when it is selected.
TEST(RankLeaderboardTest, ShowsErrorPerTabAndRetries) {
  TestGameServer server;
  server.cid = "C";
  Files::Replace(Folders::Data() + "/layers.json", Files::Read("content/data/layers.json"));
  QVWWW::Instance();
  TestGame game("Trained");
  game.Player().PvP->SetCurrentBandID(7);
  server.Reply("getLeaderboardList", R"({"status":5})");
  const TestScreen board = game.Open("RankLeaderboardUI");
  const SceneObject& nobody = *board.Find("Body/Nobody");
  const std::string failed = LocalizationText("Screens", "ScoresNotLoaded").Text();
  TestGameServer::Frames([&] { return board.Text("Body/Nobody") != failed; });
  EXPECT_TRUE(nobody.Shown());
  EXPECT_FALSE(board.IsShown("Loading"));

  server.Reply("getLeaderboardList", R"({"status":0,"result":{"GlobalELO":{"Eternal":{"page":[{"playerId":"a",)"
                                     R"("playerHandle":"Oakham","score":1250,"rank":1}]}}}})");
  board.Press("Tabs/World");
  EXPECT_TRUE(board.IsShown("Loading"));
  board.Press("Tabs/Rank");  // before the rows of the global tab exist
  board.Press("Tabs/World");
  TestGameServer::Frames([&] { return board.Text("Body/World/Name").empty(); });
  EXPECT_EQ(board.Text("Body/World/Name"), "Oakham");
  EXPECT_FALSE(board.IsShown("Loading"));
  EXPECT_FALSE(nobody.Shown());
  board.Press("Tabs/Rank");
  TestGameServer::Frames([&] { return board.IsShown("Loading"); });
  EXPECT_TRUE(nobody.Shown());
  EXPECT_EQ(board.Text("Body/Nobody"), LocalizationText("Screens", "NoScores").Text());
}

namespace {

struct BoardsTest : TestHomeScreen {};

struct Sent final : ScreensPort {
  const Installation installed{*this};
  void SendPVPMessage(int32_t a_id, const std::string& a_to, const std::string&) override {
    messages.push_back(std::to_string(a_id) + " to " + a_to);
  }
  void SendPVPMessage(const std::string& a_text, const std::string& a_to, const std::string&) override {
    messages.push_back(a_text + " to " + a_to);
  }
  std::vector<std::string> messages;
};

struct PVPMessageTest : testing::Test {
  // Opens the screen after a duel with another player.
  TestScreen Open(bool a_hasWon) {
    const auto target = New<PvPTarget>();
    target->m_id = "them";
    target->m_player = true;
    game.Game().Combat->DefendingPlayer = target;
    const TestScreen screen = game.Open("PVPMessageUI");
    screen.Get<PVPMessageUI>()->Init(a_hasWon, "Oakham");
    game.Settle();
    return screen;
  }

  TestGame game{"Trained"};
  const Sent sent;
};

}  // namespace

TEST_F(BoardsTest, ReopensAfterClosing) {
  for (int i = 0; i < 2; ++i) {
    bar().OpenLeaderboards();
    const TestScreen boards(game.Canvas().Owner().GetInChildren<RankLeaderboardUI>());
    ASSERT_TRUE(boards.IsOpen());
    game.Settle();
    TestGame::PressBack();
    game.Settle();
    EXPECT_FALSE(boards.IsOpen());
  }
}

TEST_F(PVPMessageTest, OffersEachMessageOnceAndSendsOwnText) {
  const TestScreen screen = Open(true);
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

TEST_F(PVPMessageTest, BackKeySendsMessage) {
  const TestScreen screen = Open(false);
  screen.Type("Field", "Next time!");
  TestGame::PressBack();  // only ends the text input
  TestGame::PressBack();
  game.Settle();
  EXPECT_FALSE(screen.IsOpen());
  EXPECT_THAT(sent.messages, testing::ElementsAre("Next time! to them"));
}

// The opponent does not see empty messages.
TEST_F(PVPMessageTest, CloseButtonSendsEmptyMessage) {
  const TestScreen screen = Open(true);
  screen.Press("Window/Close");
  game.Settle();
  EXPECT_FALSE(screen.IsOpen());
  EXPECT_THAT(sent.messages, testing::ElementsAre(" to them"));
}

// The last victory point leads to the next rank.
TEST(RankIconTest, ShowsNewRankDuringPromotionAnimation) {
  constexpr auto c_band = Enums::SURVIVALREWARDBAND::SILVER;
  TestGame game("Trained");
  const TestScreen icon = game.Open("RankIconLarge");
  auto* panel = icon.Get<RankIconPanel>();
  panel->Init(4, c_band, PvPRankManager::Get().GetPvPBand(4)->VictoryPointsNeeded);
  game.Settle();
  const auto picture = [&] { return icon.Find("Icon")->Get<Picture>()->GetSprite(); };
  const Ref<Sprite> before = picture();
  const auto next = New<PvPData>();
  next->SetCurrentBandID(5);
  panel->AnimateInVictoryPoint(next, c_band);
  const auto* animator = icon.Get<Animator>();
  TestClock::Frames(9, 0.05f);
  EXPECT_FALSE(animator->State().Is("Rise"));
  TestClock::Frames(4, 0.05f);
  EXPECT_TRUE(animator->State().Is("Rise"));
  EXPECT_EQ(icon.Text("Icon/Level"), "4");
  EXPECT_EQ(picture(), before);
  game.Settle();
  EXPECT_EQ(icon.Text("Icon/Level"), "5");
  EXPECT_NE(picture(), before);
}

// The animation leads from the old rank to the new one, and then closes the screen.
TEST(RankIncreasedTest, CelebratesPromotion) {
  TestGame game("Trained");
  game.Player().PvP->SetCurrentBandID(2);
  game.Player().PvP->VictoryPoints = 3;
  RankIncreasedUI::OpenRankIncrease();
  const TestScreen screen(game.Canvas().Owner().GetInChildren<RankIncreasedUI>(true));
  ASSERT_TRUE(screen.IsOpen());
  game.Settle();
  EXPECT_TRUE(screen.IsShown("Rank2"));
  EXPECT_FALSE(screen.IsShown("Rank2/Title"));  // the idle view shows only the icon and the points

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
