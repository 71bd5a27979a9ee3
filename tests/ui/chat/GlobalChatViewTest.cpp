#include "ui/chat/GlobalChatView.h"

#include <gmock/gmock.h>

#include "engine/screen/Display.h"
#include "engine/screen/ScrollView.h"
#include "tests/support/TestScreens.h"
#include "ui/chat/ChatMessageEntry.h"

namespace qorv {
namespace {

struct GlobalChatViewTest : testing::Test {
  TestGame game{"Trained"};
  const TestScreen screen = game.Open("GlobalChatView");
  GlobalChatView& chat = *GlobalChatView::Instance();
  GlobalChatViewTest() { game.Settle(); }

  static Ref<Chat::Message> Said(int64_t a_time, const std::string& a_text, const char* a_channel = "c") {
    const auto message = New<Chat::Message>();
    message->Text = a_text;
    message->CreateTime = DateTime::FromUnixMilliseconds(a_time);
    message->ChannelName = a_channel;
    return message;
  }
  static GlobalChatView::Messages Many(int a_count, int64_t a_time) {
    GlobalChatView::Messages messages;
    for (int i = 0; i < a_count; ++i) messages.push_back(Said(a_time + i, "n" + std::to_string(i)));
    return messages;
  }
  std::vector<std::string> Lines() const {
    std::vector<std::string> lines;
    for (const ChatMessageEntry* entry : chat.Owner().GetAllInChildren<ChatMessageEntry>(false)) {
      lines.push_back(entry->ChatMessage()->Text);
    }
    return lines;
  }
};

}  // namespace

TEST_F(GlobalChatViewTest, SortsMessagesByTimeWithoutDuplicates) {
  EXPECT_TRUE(screen.IsShown("Messages/Nothing"));
  const Ref<Chat::Message> late = Said(3, "late");
  chat.OnNewMessages({late, Said(2, "b"), Said(2, "a"), Said(1, "to you alone", ""), Said(1, "z")});
  chat.OnNewMessages({late});
  TestClock::Frames(20);
  EXPECT_THAT(Lines(), testing::ElementsAre("z", "a", "b", "late"));
  EXPECT_FALSE(screen.IsShown("Messages/Nothing"));
  EXPECT_FALSE(screen.IsShown("Messages/Down"));  // all messages are visible
}

TEST_F(GlobalChatViewTest, CountsNewMessagesWhileScrolledUp) {
  chat.OnNewMessages(Many(60, 100));
  TestClock::Frames(20);
  EXPECT_EQ(Lines().back(), "n59");
  EXPECT_LT(Lines().size(), 12U);  // only visible messages have lines
  EXPECT_FALSE(screen.IsShown("Messages/Down"));

  screen.Drag("Column/Messages", {0, -200});
  game.Settle();
  EXPECT_TRUE(screen.IsShown("Down/Arrow"));
  for (const int count : {2, 1, 4}) chat.OnNewMessages(Many(count, 1000));
  TestClock::Frames(20);
  EXPECT_EQ(screen.Text("Down/New"), "7 new");
  EXPECT_NE(Lines().back(), "n3");
  screen.Press("Messages/Down");
  TestClock::Frames(20);
  EXPECT_EQ(Lines().back(), "n3");
  EXPECT_FALSE(screen.IsShown("Messages/Down"));
}

TEST_F(GlobalChatViewTest, StaysAtNewestMessageWhenDisplayRotates) {
  Display::SetSize(640, 1136);
  chat.OnNewMessages(Many(20, 100));
  TestClock::Frames(20);
  for (const bool isUpright : {false, true, false}) {
    isUpright ? Display::SetSize(640, 1136) : Display::SetSize(1136, 640);
    TestClock::Frames(20);
    EXPECT_EQ(Lines().back(), "n19");
    EXPECT_FALSE(screen.IsShown("Messages/Down"));
  }
  chat.OnNewMessages({Said(1000, "last")});
  TestClock::Frames(20);
  EXPECT_EQ(Lines().back(), "last");
}

TEST_F(GlobalChatViewTest, HidesJumpButtonWhenAllMessagesFit) {
  chat.OnNewMessages(Many(7, 100));
  TestClock::Frames(20);
  screen.Drag("Column/Messages", {0, -200});
  game.Settle();
  EXPECT_TRUE(screen.IsShown("Messages/Down"));
  Display::SetSize(640, 1136);
  TestClock::Frames(20);
  EXPECT_FALSE(screen.IsShown("Messages/Down"));
}

TEST_F(GlobalChatViewTest, EnlargesLinesOnUprightDisplay) {
  chat.OnNewMessages({Said(1, "written before the rotation")});
  const auto height = [&] {
    return chat.Owner().GetInChildren<ChatMessageEntry>()->Owner().Parent()->Rect()->Height();
  };
  for (const auto& [width, expected] : {std::pair(1136, 83), {640, 100}, {1136, 83}}) {
    Display::SetSize(width, 1776 - width);
    TestClock::Frames(20);
    EXPECT_EQ(height(), static_cast<float>(expected)) << width;
  }
}

}  // namespace qorv
