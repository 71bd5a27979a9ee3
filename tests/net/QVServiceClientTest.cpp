#include "net/QVServiceClient.h"

#include <gmock/gmock.h>

#include "driver/servers/TestGameServer.h"
#include "engine/net/Url.h"
#include "net/ClientConfig.h"
#include "net/QVWWW.h"

namespace qorv {
namespace {

using testing::ElementsAre;

constexpr const char* c_five = R"({"status":0,"statusMessage":"","result":"5"})";
constexpr const char* c_tokenRequired = R"({"status":25,"statusMessage":"token"})";

std::vector<std::string> Targets(TestGameServer& a_server) {
  std::vector<std::string> targets;
  for (const auto& request : a_server.Asked()) targets.push_back(request.target + " " + request.body);
  return targets;
}

TEST(QVServiceClient, PostsArgumentsAndReadsTheResult) {
  TestGameServer server;
  server.Reply("GetServerTime", c_five);
  server.Reply("Roll", R"({"status":0,"statusMessage":"","result":true})");
  const auto time = QVServiceClient::Request("DefaultAPI/GetServerTime", {});
  ASSERT_TRUE(time);
  const auto roll =
      QVServiceClient::Request("Loot/Roll", {{"a", 5}, {"b", nullptr}, {"c", std::vector<int32_t>{1, 2}}});
  server.Frames([&] { return !time->isDone || !roll->isDone; });
  ASSERT_TRUE(time->Response);
  EXPECT_EQ(time->Response->StatusCode, 0);
  EXPECT_EQ(time->Get<int32_t>(), 5);
  EXPECT_TRUE(roll->Get<bool>());
  EXPECT_EQ(server.Asked("GetServerTime")[0].target, "/Game/DefaultAPI/GetServerTime");
  EXPECT_EQ(server.Asked("GetServerTime")[0].body, "AppID=A&AppVersion=1.2");
  EXPECT_EQ(server.Asked("Roll")[0].body, "a=5&c=%5B1%2C2%5D&AppID=A&AppVersion=1.2");
}

TEST(QVServiceClient, SendsTheTokenWhenTheServerAsksForIt) {
  TestGameServer server;
  server.cid = "C";
  server.Reply("Buy", c_tokenRequired);
  server.Reply("Buy", R"({"status":0,"statusMessage":"","result":"5","token":"next"})");
  const auto buy = QVServiceClient::Request("Store/Buy", {});
  server.Frames([&] { return !buy->isDone; });
  EXPECT_EQ(buy->Get<int32_t>(), 5);
  const auto second = QVWWW::RequestContentsWithTransaction(
      Url::Parse(ClientConfig::Get().Get("ServiceURL"))->Text() + "Buy", "C", std::nullopt);
  server.Frames([&] { return !second->isDone(); });
  const std::string ids = "ContactID=C&ProfileID=PC&AppID=A&AppVersion=1.2";
  EXPECT_THAT(Targets(server),
              ElementsAre("/Game/Store/Buy " + ids, "/mobile/rest/external/AuthService/getToken?cid=C ",
                          "/Game/Store/Buy " + ids + "&token=token1", "/Buy?token=next "));
}

TEST(QVServiceClient, ReturnsNullIfTheServerNeverAcceptsTheToken) {
  TestGameServer server;
  server.cid = "C";
  server.Reply("Buy", c_tokenRequired);
  bool isDone = false, hasReply = true;
  EXPECT_TRUE(QVServiceClient::Request("Store/Buy", {}, [&](const auto* a_response) {
    isDone = true;
    hasReply = a_response != nullptr;
  }));
  server.Frames([&] { return !isDone; });
  EXPECT_FALSE(hasReply);
  EXPECT_EQ(server.Asked("Buy").size(), 2u);
  EXPECT_FALSE(QVServiceClient::Request("", {}, [](const auto*) {}));
}

TEST(QVServiceClient, ReadsEncryptedConfiguration) {
  TestGameServer server(true);
  EXPECT_EQ(QVServiceClient::GetServiceBaseURL(false), ClientConfig::Get().Get("ServiceURL") + "Game");
  EXPECT_TRUE(QVServiceClient::GetServiceBaseURL(true).ends_with("/internal/Game"));
}

}  // namespace
}  // namespace qorv
