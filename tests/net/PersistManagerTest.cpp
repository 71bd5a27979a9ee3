#include "net/PersistManager.h"

#include <fmt/format.h>
#include <gmock/gmock.h>

#include "driver/servers/TestGameServer.h"
#include "engine/net/Url.h"
#include "net/QVWWW.h"
#include "net/ServerActionManager.h"

namespace qorv {

TEST(PersistManager, LoadsSummariesFromCacheServiceOrGameServer) {
  TestGameServer server;
  server.cid = "C";
  QVWWW::Instance();
  PersistManager& manager = PersistManager::Get();
  manager.StartPersistence(false, nullptr);
  std::string records;
  for (const char* field : {"ELO", "PvPRank", "TownLevel", "Wins", "VP", "RewardBand"}) {
    records += fmt::format(R"({}{{"contextId":"SERVER-a_s-VTS","objectId":"{}","data":{{"Obj":3}}}})",
                           records.empty() ? "" : ",", field);
  }
  server.Reply("load", R"({"result":[)" + records + "]}");
  server.Reply("load", R"({"result":[)" + records + "]}");
  server.Reply("load", "{}");
  server.Reply("GetPlayerSummaryInfo", R"({"status":0,"statusMessage":"","result":"[null]"})");
  Ref<PlayerSummaryData> first;
  manager.GetPlayerSummaryInfo("a-", [&](Ref<PlayerSummaryData> a_summary) { first = a_summary; });
  server.Frames([&] { return !first; });
  EXPECT_EQ(first->TownLevel, 3);

  PersistManager::Summaries all;
  manager.GetPlayerSummaryInfo({"a-", "b", "nobody"}, [&](PersistManager::Summaries a_all) { all = a_all; });
  server.Frames([&] { return all.empty(); });
  ASSERT_EQ(all.size(), 3u);
  EXPECT_EQ(all[0], first);
  EXPECT_EQ(all[1]->TownLevel, 3);
  EXPECT_EQ(all[2], nullptr);
  EXPECT_EQ(server.Asked("load").size(), 3u);
  ASSERT_EQ(server.Asked("GetPlayerSummaryInfo").size(), 1u);
  const std::string asked = UnescapeUrl(server.Asked("GetPlayerSummaryInfo")[0].body);
  EXPECT_NE(asked.find(R"(["nobody"])"), std::string::npos) << asked;

  bool isAnswered = false;
  manager.GetPlayerSummaryInfo(std::vector<std::string>(), [&](const auto& a_all) { isAnswered = a_all.empty(); });
  EXPECT_TRUE(isAnswered);
}

TEST(PersistManager, ServerContextIDsHaveThreeParts) {
  EXPECT_EQ(PersistManager::GetServerContextID(PersistManager::SummaryDataID("a-b", "")), "SERVER-a_bs-VTS");
  EXPECT_EQ(PersistManager::GetServerContextID({}), "0-0-VTS");
  EXPECT_EQ(PersistManager::DecodeServerContextID("SERVER-abc-VTS"), "abc");
  EXPECT_FALSE(PersistManager::DecodeServerContextID("SERVER-0-VTS"));
  EXPECT_FALSE(PersistManager::DecodeServerContextID("a-b-c-d"));
}

}  // namespace qorv
