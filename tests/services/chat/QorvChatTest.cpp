// Tests QorvChat with a simulated chat service, and the chat panel beside the town.
#include "services/chat/QorvChat.h"

#include <gmock/gmock.h>

#include "driver/servers/TestGameServer.h"
#include "engine/device/Network.h"
#include "engine/net/Url.h"
#include "engine/screen/TextInput.h"
#include "foundation/files/Files.h"
#include "foundation/files/Folders.h"
#include "localisation/LocalizationText.h"
#include "net/Account.h"
#include "net/QVWWW.h"
#include "net/Reachability.h"
#include "net/TimeUtility.h"
#include "services/chat/ChannelEntry.h"
#include "services/chat/ChatClient.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/ports/LoginPort.h"
#include "tests/support/TestScreens.h"
#include "tutorial/TutorialManager.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/UISettings.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"
#include "ui/base/loading/LoadingPopupUI.h"
#include "ui/chat/ChatHUDView.h"
#include "ui/chat/GlobalChatView.h"

namespace qorv {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

struct QorvChatTest : testing::Test {
  TestGameServer server;
  const bool isPrepared = Prepare(server);
  TestGame game{"Trained"};

  struct SignedIn : LoginPort {
    bool HasLoggedIn() const override { return true; }
  } login;

  QorvChatTest() {
    UISettings screens;
    screens.Load();
    screens.PopulateDictionary(TestGameServer::settings);
    Chat::Client::Get().Initialize();
  }
  static bool Prepare(TestGameServer& a_server) {
    a_server.cid = "C";
    Files::Replace(Folders::Data() + "/layers.json", Files::Read("content/data/layers.json"));
    return QVWWW::Instance() != nullptr;
  }

  static std::string Set(const std::string& a_channels, const std::string& a_locales = R"("en-US")") {
    return R"({"title":"T","description":"D","locale":[)" + a_locales + R"(],"channels":{)" + a_channels + "}}";
  }
  void List(const std::string& a_sets) {
    server.Reply("listChannels", [a_sets](const Listener::Request&) {
      return Listener::Reply{.headers = "Content-Type: application/json\r\n",
                             .body = R"({"status":0,"channels":[)" + a_sets + "]}"};
    });
  }
  static void SetNetwork(NetworkKind a_kind) {
    Network::SetKind(a_kind);
    Reachability::Check(nullptr);
    const bool isOffline = a_kind == NetworkKind::None;
    TestGameServer::Frames(
        [&] { return (Reachability::CurrentStatus() == ReachabilityStatus::No_Connection) != isOffline; });
  }
  std::string DefaultChannel() {
    std::string channel = "none";
    QorvChat::GetDefaultChatChannel([&](const std::string& a_channel) { channel = a_channel; });
    TestGameServer::Pass(2);
    return channel;
  }

  // A message as sent by the service. Only messages of players have an id.
  static Json Line(int64_t a_time, const std::string& a_text, const char* a_id = "", const char* a_isSystem = "false") {
    Json line = Json::Object({{"message", a_text},
                              {"systemMessage", a_isSystem},
                              {"status", "Approved"},
                              {"channelName", "c2"},
                              {"createTime", std::to_string(a_time)},
                              {"playerId", "P2"},
                              {"playerHandle", "Oakham"}});
    if (*a_id) line.Set("externalMessageId", a_id);
    return line;
  }
  void Answer(std::vector<Json> a_lines) {
    server.Reply("getMessages", Json::Object({{"status", 0}, {"messages", Json::Array(std::move(a_lines))}}).ToText());
  }
  std::string Posted(const char* a_call, size_t a_index) { return UnescapeUrl(server.Asked(a_call).at(a_index).body); }

  using Texts = std::vector<std::string>;
  std::vector<Texts> told;
  void Poll(const std::string& a_channel) {
    QorvChat::PollChannel(a_channel, 100, [this](QorvChat::Messages& a_messages) {
      told.emplace_back();
      for (const Ref<Chat::Message>& message : a_messages) told.back().push_back(message->Text);
    });
  }
  const LoginPort::Installation loginPort{login};
};

}  // namespace

TEST_F(QorvChatTest, ChoosesChannelWithSpaceInPlayersLanguage) {
  const std::string full = R"("c1":50,"c2":50)";
  const struct {
    std::string sets;
    std::vector<std::string> expected;
  } rows[] = {
      {Set(R"("c1":50,"c2":49)"), {"c2"}},
      {Set(R"("a":1)", R"("fr")") + "," + Set(R"("b":1)") + "," + Set(R"("c":1)"), {"b"}},
      {Set(R"("a":1)", R"("fr")") + "," + Set(R"("b":1)", R"("de")"), {"a"}},
      {Set(full), {"c1", "c2"}},
      // One invalid set makes the whole list invalid.
      {Set(R"("a":1)") + R"(,{"title":"T","channels":{"b":1}})", {"none"}},
      {Set(R"("a":"many")"), {"none"}},
  };
  for (const auto& row : rows) {
    List(row.sets);
    EXPECT_THAT(row.expected, testing::Contains(DefaultChannel())) << row.sets;
    QorvChat::HandleChatError(222);  // discards the list of channels
  }
}

TEST_F(QorvChatTest, PollsDeliverEachMessageOnce) {
  List(Set(R"("c2":1)"));
  ASSERT_EQ(DefaultChannel(), "c2");
  const std::string since = std::to_string((TimeUtility::Server() - TimeSpan::FromMinutes(100)).ToUnixMilliseconds());
  const std::vector<Json> lines = {Line(1000, "5$$", "1"),
                                   Line(1001, "$TokenRequest:x$", "", "true"),
                                   Line(1002, "unknown", "", "true"),
                                   Line(1003, "Joined"),
                                   Json("no line"),
                                   Line(1004, "[GainedToken|]", "", "true")};
  Answer(lines);
  Poll("c2");
  TestGameServer::Pass(1);
  EXPECT_THAT(Posted("getMessages", 0), HasSubstr("cid=C&chatChannel=c2&channelLastSeenTime=" + since + "&"));
  EXPECT_THAT(told, ElementsAre(Texts{"Joined"}, Texts{"5$", "$TokenRequest:x$"}));
  TestGameServer::Pass(10);
  EXPECT_THAT(Posted("getMessages", 1), HasSubstr("channelLastSeenTime=1001&"));
  EXPECT_EQ(told.back(), Texts());

  // After polling has stopped and started again, the cached messages are delivered immediately.
  QorvChat::StopPollingChannel("c2", true);
  EXPECT_EQ(QorvChat::ActiveChannel(), "");
  told.clear();
  Poll("c2");
  EXPECT_THAT(told, ElementsAre(Texts{"Joined", "5$", "$TokenRequest:x$"}));

  // Messages that have left the cache are still recognized.
  std::vector<Json> many;
  for (int i = 0; i < 150; ++i) many.push_back(Line(2000 + i, "n" + std::to_string(i), std::to_string(10 + i).c_str()));
  Answer(many);
  Answer(lines);
  TestGameServer::Pass(40);
  EXPECT_EQ(told.back(), Texts());
  told.clear();
  Poll("c2");
  ASSERT_EQ(told.at(0).size(), 150U);
  EXPECT_EQ(told[0][0], "n0");

  // Guild channels are polled from their first message on. They do not change the active public channel.
  Poll("Guild");
  TestGameServer::Pass(1);
  EXPECT_THAT(UnescapeUrl(server.Asked("getMessages").back().body),
              HasSubstr("chatChannel=Guild&channelLastSeenTime=0&"));
  EXPECT_EQ(QorvChat::ActiveChannel(), "c2");
}

// The local copy has a time from this device; polled messages have times from the service.
TEST_F(QorvChatTest, PollCorrectsTimeOfOwnMessage) {
  const auto wish = [](int64_t a_time) {
    const auto message = New<Chat::Message>();
    message->Text = "$TokenRequest:x$";
    message->FromSystem = true;
    message->CreateTime = DateTime::FromUnixMilliseconds(a_time);
    return message;
  };
  const auto channel = New<ChannelEntry>();
  channel->m_lastChannelTime = DateTime::FromUnixMilliseconds(1000);
  const Ref<Chat::Message> own = wish(500);
  channel->PlaceOwnCopy(own);
  EXPECT_GT(own->CreateTime, channel->m_lastChannelTime);
  QorvChat::Messages polled = {wish(1200)};
  channel->CacheNewMessages(polled);
  EXPECT_EQ(own->CreateTime, polled.at(0)->CreateTime);
}

TEST_F(QorvChatTest, ShowsMessagesForErrors) {
  game.OpenTree(R"({"rect": {"size": [10, 10]}, "parts": [{"type": "ChatHUDView"}]})");
  List(Set(R"("c2":1)"));
  DefaultChannel();
  const auto box = [&] { return game.Canvas().Owner().GetInChildren<QorvPlatformMessageBox>(); };
  const std::pair<int32_t, const char*> rows[] = {{106, "MessageTooLong"},
                                                  {201, "InvalidChannel"},
                                                  {400, "DisabledChannel"},
                                                  {2401, "Blocked"},
                                                  {2404, "Muted"},
                                                  {2602, "NotChannelMember"},
                                                  {222, "ChatDisabled"},
                                                  {222, ""},
                                                  {2601, ""},
                                                  {-1, ""},
                                                  {1011, ""},
                                                  {113, ""}};
  EXPECT_FALSE(QorvChat::ShouldCheckForChatAvailability());
  for (const auto& [status, key] : rows) {
    QorvChat::HandleChatError(status);
    TestClock::Frames(2, 0.5f);  // time for the player to read the message
    const TestScreen seen(box());
    EXPECT_EQ(seen.IsOpen() ? seen.Text("Message") : "", *key ? LocalizationText("ChatError", key).Text() : "")
        << status;
    if (seen.IsOpen()) seen.Press("Buttons/Go");
    game.Settle();
  }
  QorvChat::HandleChatError(222);
  TestClock::Frames(1, 299);
  EXPECT_FALSE(QorvChat::ShouldCheckForChatAvailability());
  TestClock::Frames(1, 2);
  EXPECT_TRUE(QorvChat::ShouldCheckForChatAvailability());
}

TEST_F(QorvChatTest, SendsAndParsesMessagesOfAttackers) {
  server.Reply("postMessage", R"({"status":0,"externalMessageId":"1","playerId":"P2"})");
  QorvChat::SendPVPMessage(7, "P2", "B");
  TestGameServer::Pass(1);
  QorvChat::SendPVPMessage("Good $fight$", "P2", "B");
  TestGameServer::Pass(1);
  EXPECT_THAT(Posted("postMessage", 0),
              HasSubstr("cid=C&messageToPost=$LogID=B$$MessageID=7$p&systemMessage=false&playerId=P2&"));
  EXPECT_THAT(Posted("postMessage", 1), HasSubstr("messageToPost=$LogID=B$$unfiltered=Good $fight$$p&"));

  const struct {
    const char* text;
    const char* note;
    bool isPreGenerated = false;
  } rows[] = {{"$LogID=B$$MessageID=7$p", "7", true},
              {"$LogID=B$$unfiltered=Good $fight$$p", "Good $fight$"},
              {"$LogID=B$Good fight", "Good fight"},
              {"$LogID=B$$MessageID=", "", true},
              {"$LogID=B$$unfiltered=p", ""},
              {"$$LogID=B", "none"},  // contains no battle id
              {"LogID=B", "none"},
              {"$LogID=b$x", "none"}};
  for (const auto& row : rows) {
    Answer({Line(1, row.text, "1")});
    Answer({Line(1, row.text, "1")});
    QorvChat::UpdateDirectMessages();
    TestGameServer::Pass(1);
    QorvChat::UpdateDirectMessages();  // the first request still got the previous reply
    TestGameServer::Pass(1);
    bool isPreGenerated = false;
    const std::string note = QorvChat::GetPVPMessage("B", isPreGenerated);
    EXPECT_EQ(note, std::string(row.note) == "none" ? "" : row.note) << row.text;
    EXPECT_EQ(isPreGenerated, row.isPreGenerated) << row.text;
  }
}

TEST_F(QorvChatTest, TownShowsOnlyNewMessages) {
  List(Set(R"("c1":50,"c2":49)"));
  const int64_t now = TimeUtility::Server().ToUnixMilliseconds();
  Answer({Line(now - 60000, "old", "1"), Line(now + 60000, "<size=900>new", "2"),
          Line(now + 61000, "$TokenRequest: Your account is closed", "", "true")});
  const TestScreen town = game.Open("TownHUDUI");
  ChatHUDView& chat = ChatHUDView::Get();
  chat.InitChat();
  TestGameServer::Frames([&] { return !town.IsShown("Passing/Text"); });
  EXPECT_EQ(QorvChat::ActiveChannel(), "c2");
  EXPECT_EQ(town.Text("Passing/Name"), "Oakham");
  EXPECT_EQ(town.Text("Passing/Text"), "new");
  EXPECT_EQ(chat.GlobalMessageCache().size(), 2U);
  TestClock::Frames(30, 0.1f);
  EXPECT_TRUE(town.IsShown("Passing/Text"));
  TestClock::Frames(5, 0.1f);
  EXPECT_FALSE(town.IsShown("Passing/Text"));

  // If the panel is hidden while it shows a message, it continues with the next message.
  Answer({Line(now + 70000, "next", "3")});
  TestGameServer::Frames([&] { return !town.IsShown("Passing/Text"); });
  chat.Owner().Parent()->SetActive(false);
  const size_t asked = server.Asked("getMessages").size();
  TestGameServer::Pass(30);
  EXPECT_EQ(server.Asked("getMessages").size(), asked);
  Answer({Line(now + 80000, "last", "4")});
  chat.Owner().Parent()->SetActive(true);
  TestGameServer::Frames([&] { return town.Text("Passing/Text") != "last"; });
  EXPECT_EQ(town.Text("Passing/Text"), "last");
}

TEST_F(QorvChatTest, TownShowsNoMessagesDuringFirstTutorials) {
  List(Set(R"("c2":50)"));
  auto& tutorials = *SceneObject::New("Tutorials")->Add<TutorialManager>();
  tutorials.Initialize(std::vector<int32_t>{1040});
  const int64_t now = TimeUtility::Server().ToUnixMilliseconds();
  Answer({Line(now + 60000, "early", "1")});
  const TestScreen town = game.Open("TownHUDUI");
  ChatHUDView& chat = ChatHUDView::Get();
  chat.InitChat();
  TestGameServer::Frames([&] { return chat.GlobalMessageCache().empty(); });
  EXPECT_FALSE(town.IsShown("Passing/Text"));
  tutorials.MarkTutorialComplete(tutorials.FinalInitialTutorialID());
  Answer({Line(now + 70000, "late", "2")});
  TestGameServer::Frames([&] { return !town.IsShown("Passing/Text"); });
  EXPECT_EQ(town.Text("Passing/Text"), "late");
}

TEST_F(QorvChatTest, ShowsErrorOfflineAndOpensOnceConnected) {
  const TestScreen town = game.Open("TownHUDUI");
  ChatHUDView::Get().InitChat();
  TestGameServer::Pass(2);
  for (const NetworkKind network : {NetworkKind::Local, NetworkKind::None}) {
    SetNetwork(network);
    town.Press("Chat/Open");
    TestGameServer::Pass(1);
    const bool isWaiting = LoadingPopupUI::Instance();
    EXPECT_EQ(isWaiting, network == NetworkKind::Local);
    if (isWaiting) TestGameServer::Pass(11);
    EXPECT_FALSE(LoadingPopupUI::Instance());
    const TestScreen box(game.Canvas().Owner().GetInChildren<QorvPlatformMessageBox>());
    EXPECT_EQ(box.Text("Message"), LocalizationText("ChatError", "NotConnected").Text());
    box.Press("Buttons/Go");
    TestGameServer::Pass(1);
  }

  SetNetwork(NetworkKind::Local);
  List(Set(R"("c2":1)"));
  Answer({Line(1, "here", "1")});
  town.Press("Chat/Open");
  TestGameServer::Pass(2);
  ASSERT_TRUE(GlobalChatView::Instance());
  EXPECT_EQ(TestScreen(GlobalChatView::Instance()).Text("Bubble/Text"), "here");
}

TEST_F(QorvChatTest, DoesNotOpenBeforeFirstResponse) {
  List(Set(R"("c2":1)"));
  server.Reply("getMessages", "", TestGameServer::c_late);
  SetNetwork(NetworkKind::Local);
  const TestScreen town = game.Open("TownHUDUI");
  ChatHUDView::Get().InitChat();
  TestGameServer::Pass(2);
  ASSERT_EQ(server.Asked("getMessages").size(), 1U);
  town.Press("Chat/Open");
  TestGameServer::Pass(12);
  EXPECT_FALSE(GlobalChatView::Instance());
  const TestScreen box(game.Canvas().Owner().GetInChildren<QorvPlatformMessageBox>());
  EXPECT_EQ(box.Text("Message"), LocalizationText("ChatError", "NotConnected").Text());
}

// Guild chat and token requests depend on the list, but do not request it themselves.
TEST_F(QorvChatTest, RequestsChannelsUntilListIsValid) {
  server.Reply("listChannels", "", "500 Error");
  server.Reply("listChannels", R"({"status":1})");
  server.Reply("listChannels", R"({"status":0,"channels":[{}]})");
  server.Reply("listChannels", R"({"status":0,"channels":[)" + Set(R"("c1":1)") + "]}");
  Answer({});
  game.Open("TownHUDUI");
  ChatHUDView::Get().InitChat();
  TestGameServer::Pass(65);
  ASSERT_FALSE(QorvChat::Initialized());
  TestGameServer::Pass(30);
  EXPECT_TRUE(QorvChat::Initialized());
  EXPECT_EQ(QorvChat::ActiveChannel(), "c1");
}

TEST_F(QorvChatTest, RetriesListOfChannelsOnceForAllCallers) {
  for (int i = 0; i < 3; ++i) DefaultChannel();
  TestGameServer::Pass(30);
  EXPECT_EQ(server.Asked("listChannels").size(), 4U);
}

TEST_F(QorvChatTest, ReportsRepeatedPollErrorOnce) {
  static int32_t s_reports = 0;
  List(Set(R"("c2":1)"));
  DefaultChannel();
  server.Reply("getMessages", R"({"status":400})");
  Poll("c2");
  QorvChat::RegisterCustomErrorHandlerForChannel("c2", 400, [] { ++s_reports; });
  TestGameServer::Pass(35);
  EXPECT_EQ(s_reports, 1);
  Answer({});
  server.Reply("getMessages", R"({"status":400})");
  TestGameServer::Pass(35);
  EXPECT_EQ(s_reports, 2);
}

TEST_F(QorvChatTest, PausesPollsWhilePlayerChoosesBetweenTwoTowns) {
  List(Set(R"("c2":1)"));
  Answer({});
  DefaultChannel();
  Poll("c2");
  TestGameServer::Pass(1);
  const size_t polls = server.Asked("getMessages").size();
  EXPECT_GT(polls, 0U);
  Account::IsToBeChosen = true;
  TestGameServer::Pass(35);
  EXPECT_EQ(server.Asked("getMessages").size(), polls);
  Account::IsToBeChosen = false;
  TestGameServer::Pass(35);
  EXPECT_GT(server.Asked("getMessages").size(), polls);
}

TEST_F(QorvChatTest, PutsUnsentMessageBackIntoField) {
  List(Set(R"("c1":1)"));
  Answer({});
  const TestScreen town = game.Open("TownHUDUI");
  ChatHUDView::Get().InitChat();
  TestGameServer::Pass(2);
  town.Press("Chat/Open");
  TestGameServer::Pass(2);
  auto& field = *TestScreen(GlobalChatView::Instance()).Find("Write/Field")->Get<TextInput>();
  field.SetText("Hello");
  GlobalChatView::Instance()->OnSendClicked();
  EXPECT_EQ(field.Text(), "");
  TestGameServer::Frames([&] { return field.Text().empty(); });
  EXPECT_EQ(field.Text(), "Hello");
}

TEST_F(QorvChatTest, JoinsStoredChannelAfterAccountChange) {
  List(Set(R"("c1":1,"c2":1)"));
  Answer({});
  const TestScreen town = game.Open("TownHUDUI");
  ChatHUDView::Get().InitChat();
  TestGameServer::Pass(3);
  EXPECT_EQ(QorvChat::ActiveChannel(), "c1");
  for (const auto& [told, expected] : {std::pair("c2", "c2"), std::pair("gone", "c1"), std::pair("", "c1")}) {
    QorvChat::Shutdown();
    game.Player().Info->ActiveChatChannel = told;
    ChatHUDView::Get().InitChat();
    TestGameServer::Pass(3);
    EXPECT_EQ(QorvChat::ActiveChannel(), expected);
    EXPECT_THAT(UnescapeUrl(server.Asked("getMessages").back().body),
                HasSubstr(std::string("chatChannel=") + expected + "&"));
  }
  EXPECT_EQ(server.Asked("listChannels").size(), 1U);
}

// The local copy of a sent message has no author. The next account would see it as a message of an unnamed player.
TEST_F(QorvChatTest, DiscardsCachedMessagesWhenAccountChanges) {
  List(Set(R"("c1":1)"));
  Answer({});
  server.Reply("postMessage", R"({"status":0})");
  ASSERT_EQ(DefaultChannel(), "c1");
  Poll("c1");
  TestGameServer::Pass(1);
  QorvChat::SendChatMessage("c1", "Hello");
  TestGameServer::Pass(1);
  EXPECT_EQ(told.back(), Texts{"Hello"});
  QorvChat::Shutdown();
  told.clear();
  ASSERT_EQ(DefaultChannel(), "c1");
  Poll("c1");
  TestGameServer::Pass(1);
  EXPECT_THAT(told, testing::Each(Texts()));
}

}  // namespace qorv
