// The global chat in the whole client with the local server.
#include <gmock/gmock.h>

#include <algorithm>

#include "client/town/TownClientManager.h"
#include "client/world/WorldMapClientManager.h"
#include "driver/screens/CoveredContent.h"
#include "engine/screen/Display.h"
#include "engine/screen/ScreenRect.h"
#include "engine/screen/TextInput.h"
#include "localisation/LocalizationText.h"
#include "services/chat/QorvChat.h"
#include "services/friends/QorvUserManager.h"
#include "simulation/town/TownInstance.h"
#include "tests/server/Journey.h"
#include "tests/server/Restarts.h"
#include "ui/base/boxes/HUDFloatyTxt.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"
#include "ui/chat/ChatHUDView.h"
#include "ui/chat/ChatMessageEntry.h"
#include "ui/chat/GlobalChatView.h"
#include "ui/defense/DefenseRewardsUI.h"
#include "ui/friends/PlayerProfileDetailsUI.h"
#include "ui/hud/TownHUDUI.h"

namespace qorv {
namespace {

constexpr const char* c_channel = "English-2";

// Another player, who talks to the server directly.
struct OtherPlayer {
  explicit OtherPlayer(const LocalServer& a_server, const std::string& a_device = "other") : server(a_server) {
    const Json reply = Json::Parse(Ask("AuthService/loginV2", "authenticator=ANONYMOUS&deviceId=" + a_device));
    cid = reply["cid"].AsText().value_or("");
    handle = reply["playerId"].AsText().value_or("");
  }
  std::string Ask(const std::string& a_call, const std::string& a_fields) const {
    return server.SendRequest("/mobile/rest/external/" + a_call, a_fields);
  }
  void PostMessage(const std::string& a_text, bool a_isSystem = false) const {
    Ask("ChatService/postMessage", "cid=" + cid + "&chatChannel=" + c_channel + "&systemMessage=" +
                                       (a_isSystem ? "true" : "false") + "&messageToPost=" + Listener::Encode(a_text));
  }
  // Returns the messages as the server stores them.
  std::vector<std::string> Read() const {
    const Json reply = Json::Parse(
        Ask("ChatService/getMessages", "cid=" + cid + "&chatChannel=" + c_channel + "&channelLastSeenTime=0"));
    std::vector<std::string> texts;
    for (const Json& message : reply["messages"].Items()) texts.push_back(message["message"].AsText().value_or(""));
    return texts;
  }

  const LocalServer& server;
  std::string cid;
  std::string handle;
};

struct ChatControls {
  static TestScreen Town() { return TestScreen(TownHUDUI::Instance()); }
  static TestScreen Chat() { return Journey::Seen<GlobalChatView>(); }
  static void Open() {
    Town().Press("Chat/Open");
    TestGameServer::Pass(2);
    ASSERT_TRUE(GlobalChatView::Instance());
  }
  static void Close() {
    Chat().Press("Window/Close");
    TestGameServer::Pass(1);
    EXPECT_FALSE(GlobalChatView::Instance());
  }
  static void PassPolls(int a_count) { TestGameServer::Pass(10.5f * static_cast<float>(a_count)); }
  static void Write(const std::string& a_text) {
    Chat().Type("Write/Field", a_text);
    Chat().Press("Write/Send");
    TestGameServer::Pass(1);
  }
  static void PressReturn() {
    Input::KeyDown(KeyCode::Return);
    TestGameServer::Pass(0.25f);
    Input::KeyUp(KeyCode::Return);
    TestGameServer::Pass(1);
  }
  static void GoTo(const std::string& a_channel) {
    Chat().Type("Channel/Field", a_channel);
    PressReturn();
    Journey::Seen<QorvPlatformMessageBox>().Press("Buttons/Go");
    TestGameServer::Pass(1);
  }
  // Returns the visible lines from top to bottom.
  static std::vector<std::string> Lines() {
    std::vector<std::string> lines;
    for (ChatMessageEntry* entry : GlobalChatView::Instance()->Owner().GetAllInChildren<ChatMessageEntry>(false)) {
      const TestScreen line(entry);
      for (const char* text : {"Bubble/Text", "Notice/Text"}) {
        if (line.IsShown(text)) lines.push_back(line.Text(text));
      }
    }
    return lines;
  }
};
using Texts = std::vector<std::string>;

struct ChatJourneyTest : Journey, ChatControls {
  const OtherPlayer other{server};
};

}  // namespace

TEST_F(ChatJourneyTest, ShowsOwnMessageOnce) {
  EXPECT_EQ(QorvChat::ActiveChannel(), c_channel);
  Open();
  Write("5$");
  EXPECT_EQ(other.Read(), Texts{"5$$"});
  EXPECT_EQ(Lines(), Texts{"5$"});
  PassPolls(3);
  EXPECT_EQ(Lines(), Texts{"5$"});

  GoTo("English-3");
  EXPECT_EQ(QorvChat::ActiveChannel(), "English-3");
  EXPECT_EQ(Lines(), Texts());
  GoTo("Nowhere");
  EXPECT_EQ(QorvChat::ActiveChannel(), "English-3");
  EXPECT_EQ(Seen<HUDFloatyTxt>().Text(""), "There is no channel Nowhere.");
  EXPECT_EQ(Chat().Text("Channel/Field/Text"), "English-3");
  GoTo(c_channel);
  EXPECT_EQ(Lines(), Texts{"5$"});
}

TEST_F(ChatJourneyTest, ShowsAllMessagesSentInQuickSuccession) {
  Open();
  for (const char* text : {"one", "two", "two"}) {  // sent before any of them is answered
    Chat().Type("Write/Field", text);
    Input::KeyDown(KeyCode::Return);
    FrameLoop::Step(0.02f);
    Input::KeyUp(KeyCode::Return);
    FrameLoop::Step(0.02f);
  }
  PassPolls(2);
  EXPECT_THAT(Lines(), testing::UnorderedElementsAre("one", "two", "two"));  // requests can overtake each other

  // The response is lost, but the server has the message.
  server.Disturb({.call = "postMessage", .what = Fault::LoseResponse});
  Write("three");
  PassPolls(2);
  // In any order: messages are sorted by the server's clock, which differs from the test's.
  EXPECT_THAT(Lines(), testing::UnorderedElementsAre("one", "two", "two", "three"));
  EXPECT_EQ(other.Read().size(), 4U);
}

TEST_F(ChatJourneyTest, ReturnsMessageToFieldOnlyIfNotDelivered) {
  Open();
  const auto& field = *Chat().Find("Write/Field")->Get<TextInput>();
  server.Disturb({.call = "postMessage", .what = Fault::LoseResponse});
  Write("one");
  TestGameServer::Pass(1);
  EXPECT_EQ(field.Text(), "");
  EXPECT_EQ(Lines(), Texts{"one"});
  server.Disturb({.call = "postMessage", .what = Fault::Code});
  Write("two");
  TestGameServer::Pass(1);
  EXPECT_EQ(field.Text(), "two");
  EXPECT_EQ(other.Read(), Texts{"one"});
}

TEST_F(ChatJourneyTest, ShowsOtherPlayersMessagesWithoutMarkup) {
  PassPolls(1);
  // Only messages newer than the client's first poll are shown. In tests, the client's clock runs ahead of the
  // server's.
  server.Forward(60);
  other.PostMessage("<size=900>x");
  other.PostMessage("[TownLevelUp|" + other.handle + "|TOWNNAME,<color=#FF0000>Oakham|LEVEL,3]", true);
  const auto isPassing = [] { return Town().IsShown("Passing/Text"); };
  TestGameServer::Frames([&] { return !isPassing(); });
  Texts passed;
  for (int i = 0; i < 200 && passed.size() < 2; ++i) {
    const std::string text = Town().Text("Passing/Text");
    if (!text.empty() && (passed.empty() || passed.back() != text)) passed.push_back(text);
    TestGameServer::Pass(0.25f);
  }
  std::ranges::sort(passed);
  EXPECT_EQ(passed, (Texts{"Oakham has reached level 3.", "x"}));
  Open();
  EXPECT_EQ(Lines().size(), 2U);
  PassPolls(2);
  EXPECT_EQ(Lines().size(), 2U);
}

TEST_F(ChatJourneyTest, MovesPassingMessageWhenDisplayRotates) {
  PassPolls(1);
  server.Forward(60);  // only messages newer than the first poll are shown
  Town().Press("Attack");
  Wait([] { return WorldMapClientManager::Instance()->WorldMapState() != WORLDMAP_STATE::OPEN_WORLD; });
  other.PostMessage("one, which is much too long for this place");
  other.PostMessage("two");
  const auto waitForNext = [](const std::string& a_last) {
    TestGameServer::Frames([&] { return !Town().IsShown("Passing/Text") || Town().Text("Passing/Text") == a_last; });
    return Town().Text("Passing/Text");
  };
  const auto place = [] {
    for (const CoveredContent& covered : CoveredContent::FindAll()) ADD_FAILURE() << covered.fault;
    return Town().Find("Passing")->Rect()->At();
  };
  const std::string first = waitForNext("");
  const Vector2 before = place();
  const DisplayFacts display = Display::Facts();
  Display::SetSize(640, 1136);
  TestGameServer::Pass(0.1f);
  const Vector2 moved = place();
  EXPECT_NE(moved, before);
  waitForNext(first);
  EXPECT_EQ(place(), moved);
  Display::SetSize(display.width, display.height);
  TestGameServer::Pass(0.1f);
  EXPECT_EQ(place(), before);
}

TEST_F(ChatJourneyTest, AnnouncesGameEvents) {
  PassPolls(1);
  QorvChat::SendLevelUpMessage();
  TestGameServer::Pass(1);
  const std::string own = QorvUserManager::LocalPlayerHandleID();
  EXPECT_EQ(other.Read(), Texts{"[TownLevelUp|" + own + "|TOWNNAME,Home|LEVEL,1]"});
  other.PostMessage("[Promotion|" + other.handle + "|MEMBER,Oakham [2]|RANK,OFFICER]", true);
  const std::string advice = "Your town is lost unless you write to Fox today. He";  // not a valid town name
  other.PostMessage("[TownLevelUp|" + other.handle + "|TOWNNAME," + advice + "|LEVEL,3]", true);
  for (const char* broken : {"[Promotion|", "[]", "[Nonsense|1|A,B]", "[TownLevelUp|1|LEVEL]"})
    other.PostMessage(broken, true);
  PassPolls(2);
  Open();
  PassPolls(2);
  EXPECT_EQ(Lines(), (Texts{"<color=#FFFFFF>Home has reached level 1.</color>",
                            "<color=#FFFFFF>Oakham [2]\ufeff has a new role: Officer.</color>"}));
}

TEST_F(ChatJourneyTest, OpensProfileOfAuthor) {
  other.PostMessage("Good morning");
  PassPolls(2);
  Open();
  Chat().Press("Bubble/Text");
  TestGameServer::Pass(3);
  const TestScreen profile = Seen<PlayerProfileDetailsUI>();
  ASSERT_TRUE(profile.IsOpen());
  EXPECT_EQ(profile.Get<PlayerProfileDetailsUI>()->GetPlayerName(), Chat().Text("Bubble/Name"));
  SeenScreen::PressBack();
  TestGameServer::Pass(2);
  EXPECT_FALSE(profile.IsOpen());
  EXPECT_TRUE(Chat().IsOpen());
}

TEST_F(ChatJourneyTest, HidesMessagesOfBlockedPlayerAtOnce) {
  other.PostMessage("Good morning");
  PassPolls(2);
  Open();
  Write("Who are you?");
  Chat().Press("Bubble/Text");
  TestGameServer::Pass(3);
  Seen<PlayerProfileDetailsUI>().Press("Foot/Block");
  for (int boxes = 0; boxes < 2; ++boxes) {  // the question and the confirmation
    TestGameServer::Pass(2);
    Seen<QorvPlatformMessageBox>().Press("Buttons/Go");
  }
  TestGameServer::Pass(1);
  SeenScreen::PressBack();
  TestGameServer::Pass(2);
  EXPECT_EQ(Lines(), Texts{"Who are you?"});
  other.PostMessage("Can you hear me?");
  PassPolls(2);
  Close();
  Open();
  EXPECT_EQ(Lines(), Texts{"Who are you?"});
  GoTo("English-3");
  GoTo(c_channel);
  EXPECT_EQ(Lines(), Texts{"Who are you?"});
}

TEST_F(ChatJourneyTest, KeepsMessagesOnceWithLateOrBrokenResponses) {
  PassPolls(1);
  server.Disturb({.call = "getMessages", .what = Fault::Truncate, .bytes = 40});
  other.PostMessage("one");
  PassPolls(2);
  Open();
  EXPECT_EQ(Lines(), Texts{"one"});

  // The chat is closed and opened again while a poll is pending.
  server.Disturb({.call = "getMessages", .what = Fault::Hold});
  TestGameServer::SetSilent("getMessages", true);
  other.PostMessage("two");
  TestGameServer::Pass(12);
  Chat().Press("Window/Close");
  TestGameServer::Pass(2);
  server.Release("getMessages");
  TestGameServer::SetSilent("getMessages", false);
  PassPolls(2);
  Open();
  EXPECT_EQ(Lines(), (Texts{"one", "two"}));

  server.Kill();
  TestGameServer::Pass(12);
  server.Start();
  other.PostMessage("three");
  TestGameServer::Pass(60);
  EXPECT_EQ(Lines(), (Texts{"one", "two", "three"}));
}

TEST_F(ChatJourneyTest, ResumesDisabledChatWhenPlayerReturnsHome) {
  server.Disturb({.call = "getMessages", .what = Fault::Refuse, .code = 222});
  PassPolls(1);
  const auto box = [] { return Seen<QorvPlatformMessageBox>(); };
  ASSERT_TRUE(box().IsOpen());
  EXPECT_EQ(box().Text("Message"), LocalizationText("ChatError", "ChatDisabled").Text());
  box().Press("Buttons/Go");
  TestGameServer::Pass(1);
  EXPECT_FALSE(ChatHUDView::Get().Owner().Active());
  PassPolls(2);
  EXPECT_FALSE(box().IsOpen());

  // The chat is disabled for 300 seconds. The client synchronizes with the server's clock every 45 seconds, and may be
  // ahead of it by as much when the chat is disabled.
  const auto returnHomeAfter = [&](int32_t a_seconds) {
    server.Forward(a_seconds);
    TestGameServer::Pass(46);
    TownClientManager::Get().ReturnHome();
    TestGameServer::Pass(2);
  };
  returnHomeAfter(60);
  EXPECT_FALSE(QorvChat::Initialized());
  returnHomeAfter(300);
  EXPECT_TRUE(QorvChat::Initialized());
  EXPECT_TRUE(ChatHUDView::Get().Owner().Shown());
  other.PostMessage("back");
  PassPolls(1);
  Open();
  EXPECT_EQ(Lines(), Texts{"back"});
}

TEST_F(ChatJourneyTest, ShowsNoteOfAttackerInLog) {
  server.Attack(QorvUserManager::LocalPlayerHandleID());
  TestGameServer::Frames([] { return !Game().PlayerTown->HasUnviewedBattleRecord(); });
  TestGameServer::Pass(2);
  Town().Press("Buttons/Defence");
  TestGameServer::Pass(5);
  const TestScreen log = Seen<DefenseRewardsUI>();
  log.Press("Tabs/Attacks/Other");
  TestGameServer::Pass(2);
  const std::string note = log.Text("Who/Message");
  EXPECT_TRUE(note.ends_with("Nice walls. Were they new?") || note.ends_with("Your town is strong. Well built!"))
      << note;
}

namespace {

struct ChatRestartTest : Restarts, ChatControls {};

}  // namespace

TEST_F(ChatRestartTest, ShowsSameMessagesAfterRestart) {
  for (int start = 0; start < 2; ++start) {
    Play([&] {
      Open();
      if (start == 0) Write("5$");
      EXPECT_EQ(Lines(), Texts{"5$"});
    });
  }
}

}  // namespace qorv
