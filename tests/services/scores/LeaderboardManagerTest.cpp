#include "services/scores/LeaderboardManager.h"

#include <fmt/format.h>
#include <gmock/gmock.h>

#include "driver/servers/TestGameServer.h"
#include "engine/net/Url.h"
#include "foundation/files/Files.h"
#include "foundation/text/String_Extension.h"
#include "net/QVWWW.h"
#include "services/friends/PlayerHandle.h"
#include "services/login/LoginClient.h"
#include "services/scores/FeaturedLeaderboard.h"
#include "services/scores/LeaderboardBackupFile.h"
#include "services/scores/ScoreData.h"

namespace qorv {
namespace {

using testing::ElementsAre;

struct LeaderboardManagerTest : testing::Test {
  LeaderboardManagerTest() {
    server.cid = "C";
    QVWWW::Instance();
    LoginClient::Get().LocalUser();  // creates the active ClientSocial
  }

  // Returns the form of the last request with that name, without the token.
  std::string Asked(const std::string& a_call) {
    const auto asked = server.Asked(a_call);
    if (asked.empty()) return "nothing";
    std::string fields;
    for (const std::string_view field : String_Extension::Split(std::string_view(asked.back().body), "&")) {
      if (!field.starts_with("token")) fields += (fields.empty() ? "" : "&") + UnescapeUrl(std::string(field));
    }
    return fields;
  }
  template <class Args>
  bool Load(const Args& a_args, const Ref<Leaderboard>& a_board = New<Leaderboard>()) {
    std::optional<bool> isLoaded;
    a_board->LoadScores(a_args, {a_board, [&](bool a_isLoaded) { isLoaded = a_isLoaded; }, nullptr});
    TestGameServer::Frames([&] { return !isLoaded; });
    EXPECT_FALSE(a_board->loading);
    return isLoaded.value_or(false);
  }
  static std::string Score(const std::string& a_player, int64_t a_score, int32_t a_rank) {
    return fmt::format(R"({{"playerId":"{0}","playerHandle":"{0} town","score":{1},"rank":{2},"timestamp":"1500"}})",
                       a_player, a_score, a_rank);
  }

  TestGameServer server;
};

}  // namespace

TEST_F(LeaderboardManagerTest, LoadsPageWithUsers) {
  server.Reply("getLeaderboardList", R"({"status":0,"result":{"Board":{"Eternal":{"page":[)" + Score("a", 1250, 1) +
                                         "," + Score("b", 7, 2) + "," + Score("a", 3, 9) +
                                         R"(,{"playerId":"c","score":"many"}]}}}})");
  Leaderboard::LoadListScoresArgs args;
  args.m_ids = "Board";
  args.m_contextPadding = 2;
  const auto board = New<Leaderboard>();
  EXPECT_TRUE(Load(args, board));
  EXPECT_EQ(Asked("getLeaderboardList"), "cid=C&type=SCORE&leaderboards=Board&contextPadding=2");
  ASSERT_EQ(board->scores().size(), 2U);  // one score per player, without invalid records
  EXPECT_EQ(board->scores()[0]->value, 1250);
  EXPECT_EQ(board->scores()[0]->user()->userName(), "a town");
  EXPECT_EQ(board->scores()[0]->leaderboardID, "Board");

  const auto again = New<Leaderboard>();
  EXPECT_TRUE(Load(args, again));
  EXPECT_EQ(again->scores()[0]->user(), board->scores()[0]->user());  // both scores share the user object

  args.m_contextPadding = 5;
  args.m_isGuildRequest = true;
  args.m_primaryGuildId = "G";
  args.m_scope = TimeSlice::Week;
  EXPECT_TRUE(Load(args));
  EXPECT_EQ(Asked("getLeaderboardList"),
            "cid=C&type=SCORE&objectId=G&objectType=GUILD&leaderboards=Board&timeSlices=This Week");
}

// The leaderboards of all live events are requested at the same time.
TEST_F(LeaderboardManagerTest, IsLoadingUntilUsersAreLoaded) {
  server.Reply("getLeaderboardList",
               R"({"status":0,"result":{"Board":{"Eternal":{"page":[)" + Score("a", 1250, 1) + "]}}}}");
  Leaderboard::LoadListScoresArgs args;
  args.m_ids = "Board";
  std::vector<Ref<Leaderboard>> boards;
  for (int i = 0; i < 3; ++i) {
    boards.push_back(New<Leaderboard>());
    boards.back()->LoadScores(args, {boards.back(), nullptr, nullptr});
    EXPECT_TRUE(boards.back()->loading);
  }
  for (const Ref<Leaderboard>& board : boards) {
    TestGameServer::FramesWithoutWaiting([&] { return board->loading; });
    ASSERT_EQ(board->scores().size(), 1U);
    ASSERT_TRUE(board->scores()[0]->user());
    EXPECT_EQ(board->scores()[0]->user()->userName(), "a town");
  }
}

TEST_F(LeaderboardManagerTest, SendsFieldsOfEachServiceType) {
  server.Reply("getRanking", R"({"result":{"One":{"Eternal":[)" + Score("a", 5, 1) + R"(]},"Two":{"Eternal":[)" +
                                 Score("b", 6, 1) + "]}}}");
  Leaderboard::LoadUserScoresArgs ranking;
  ranking.m_ids = "One,Two";
  ranking.m_includeQVFriends = true;
  ranking.m_includeAuthenticatorFriends = {AuthenProvider::AP_GOOGLE_PLAY, AuthenProvider::AP_STEAM};
  ranking.m_includedPlayers = {"a", "b"};
  const auto board = New<Leaderboard>();
  EXPECT_TRUE(Load(ranking, board));  // a response without a status is a success
  EXPECT_EQ(board->scores().size(), 2U);
  EXPECT_EQ(Asked("getRanking"),
            "cid=C&type=SCORE&includeQVFriends=true&includeRecommendedAuthenticators=GOOGLE,STEAM&"
            "leaderboards=One,Two&includePlayerIds=a,b");

  server.Reply("getHighestScores", R"({"status":0,"ranks":[]})");
  Leaderboard::LoadHighScoresArgs highest;
  highest.m_categories = "SR";
  EXPECT_TRUE(Load(highest));
  EXPECT_EQ(Asked("getHighestScores"), "cid=C&type=SCORE&category=SR&maxResults=10&minValue=0");

  server.Reply("getRandomPlayers", R"({"status":3,"ranks":[]})");
  Leaderboard::LoadRandomScoresArgs random;
  random.m_ids = "One";
  random.m_excludeIDs = {"a"};
  EXPECT_FALSE(Load(random));
  EXPECT_EQ(Asked("getRandomPlayers"), "cid=C&type=SCORE&leaderboard=One&maxResults=1&minValue=0&excludePlayerIds=a");
}

TEST_F(LeaderboardManagerTest, DoesNotSendInvalidRequests) {
  Leaderboard::LoadUserScoresArgs ranking;
  EXPECT_THROW(Load(ranking), std::invalid_argument);
  ranking.m_ids = "One," + std::string(51, 'x');
  EXPECT_FALSE(Load(ranking));
  Leaderboard::LoadListScoresArgs page;
  page.m_ids = "One,Two";
  EXPECT_FALSE(Load(page));
  std::optional<bool> isTaken;
  LeaderboardManager::Get().ReportScore(1, std::string(51, 'x'), [&](bool a_isTaken) { isTaken = a_isTaken; });
  TestGameServer::Frames([&] { return !isTaken; });
  EXPECT_EQ(isTaken, false);
  EXPECT_TRUE(server.Asked("getRanking").empty() && server.Asked("getLeaderboardList").empty());
  EXPECT_TRUE(server.Asked("submitScore").empty());
}

TEST_F(LeaderboardManagerTest, SubmitsStoredScoresAtNextStart) {
  server.Reply("submitScore", R"({"status":0})");
  Files::Replace(LeaderboardBackupFile::BackupFilePath(), "b|120|1500|0\nb|120|1500\nb|x|1500|0\n");
  LeaderboardManager::Instance();
  TestGameServer::Frames([this] { return server.Asked("submitScore").empty(); });
  EXPECT_EQ(Asked("submitScore"), "cid=C&leaderboard=b&timestamp=1500&score=120");
  TestGameServer::Pass(2);
  EXPECT_EQ(server.Asked("submitScore").size(), 1U);
  EXPECT_FALSE(Files::Exists(LeaderboardBackupFile::BackupFilePath()));

  const auto score = ScoreData::FromString("b|120|1500|7");
  EXPECT_EQ(score->ToString(), "b|120|1500|7");
  Files::Replace(LeaderboardBackupFile::BackupFilePath(), std::string(LeaderboardBackupFile::MAX_FILE_SIZE - 6, ' '));
  EXPECT_FALSE(LeaderboardBackupFile::Save({score}));
}

TEST_F(LeaderboardManagerTest, FeaturedLeaderboardContainsEachRankOnce) {
  server.Reply("getFeaturedLeaderboard", R"({"result":{"note":1,"Best":{"This Week":{"leaderboard":[)" +
                                             Score("a", 9, 1) + "," + Score("b", 8, 2) + "," + Score("c", 7, 3) +
                                             R"(],"playerScoreWithContext":[)" + Score("c", 7, 3) + "," +
                                             Score("d", 6, 4) + "," + Score("e", 5, 5) + "]}}}}");
  int32_t told = 0;
  const auto board = New<FeaturedLeaderboard>([&](bool a_isLoaded, FeaturedLeaderboard&) { told += a_isLoaded; },
                                              Leaderboard::RequestType::XP, 1, true);
  int32_t waiting = 2;
  board->LoadScores([&](bool) { --waiting; });
  board->LoadScores([&](bool) { --waiting; });
  TestGameServer::Frames([&] { return told == 0; });
  EXPECT_EQ(waiting, 0);
  EXPECT_EQ(told, 1);
  EXPECT_EQ(Asked("getFeaturedLeaderboard"), "cid=C&type=XP&contextPadding=1&useMostRecentScore=true");
  EXPECT_EQ(board->id, "Best");
  EXPECT_EQ(board->timeSlice, TimeSlice::Week);
  std::vector<int32_t> ranks;
  for (const Ref<ScoreData>& score : board->scores()) ranks.push_back(score->rank());
  EXPECT_THAT(ranks, ElementsAre(1, 2, 3, 4, 5));
  EXPECT_EQ(board->localUserScore()->rank(), 4);
}

}  // namespace qorv
