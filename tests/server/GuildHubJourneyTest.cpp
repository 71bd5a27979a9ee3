// Members of a guild talk, and ask for tokens and give them, by fingers.
#include <gmock/gmock.h>

#include "server/GuildJourney.h"
#include "simulation/guild/TokenRequest.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/town/TownData.h"
#include "ui/chat/ChatMessageEntry.h"
#include "ui/guild/GuildChatView.h"
#include "ui/guild/GuildSearchUI.h"
#include "ui/guild/TokenActionsUI.h"
#include "ui/guild/TokenRequestPickerUI.h"
#include "ui/hud/TownHUDUI.h"

namespace qorv {
namespace {

using Texts = std::vector<std::string>;

struct GuildHubJourneyTest : GuildJourney {
  GuildHubJourneyTest() : GuildJourney("500", SmallArmy()) {}

  static TestScreen Town() { return TestScreen(TownHUDUI::Instance()); }
  static TestScreen Hub() { return Seen<GuildChatView>(); }
  // The lines in view, from above.
  static Texts Lines() {
    Texts lines;
    for (ChatMessageEntry* entry : Hub().Top()->GetAllInChildren<ChatMessageEntry>(false)) {
      const TestScreen line(entry);
      for (const char* text : {"Bubble/Text", "Notice/Text", "Bulletin/Text", "Request/Words/Done/Caption"}) {
        if (line.IsShown(text)) lines.push_back(line.Text(text));
      }
      if (line.IsShown("Request/Loading")) lines.push_back("...");
    }
    return lines;
  }
  static Texts After(Texts a_before, const Texts& a_new) {
    a_before.insert(a_before.end(), a_new.begin(), a_new.end());
    return a_before;
  }
  static void PassPolls(int a_count) { TestGameServer::Pass(10.5f * static_cast<float>(a_count)); }
  static void Join() {
    Town().Press("Buttons/Friends");
    TestGameServer::Frames([] { return !Seen<GuildSearchUI>().IsOpen(); });
    TestGameServer::Frames([] { return !Seen<GuildSearchUI>().Get<GuildSearchUI>()->LoadingComplete(); });
    TestGameServer::Pass(1);
    Seen<GuildSearchUI>().Press("Guilds/Join");
    TestGameServer::Frames([] { return !GuildChatView::Instance(); });
    TestGameServer::Pass(2);
  }
};

}  // namespace

TEST_F(GuildHubJourneyTest, WhoJoinsReadsWritesAndAsksForTokens) {
  Join();
  const Texts before = Lines();
  ASSERT_EQ(before.size(), 3U);
  EXPECT_EQ(before[0], "Who watches the north gate tonight?");
  EXPECT_EQ(before[2], "Bring your own hammer.");
  Hub().Type("Write/Field", "Me!");
  Hub().Press("Write/Send");
  PassPolls(2);
  EXPECT_EQ(Lines(), After(before, {"Me!"}));

  Hub().Press("Tokens/Ask");
  TestGameServer::Pass(2);
  Seen<TokenRequestPickerUI>().Press("List/ArsenalTokenEntry(Clone)");
  TestGameServer::Pass(1);
  Seen<TokenActionsUI>().Press("Buttons/Ask");
  TestGameServer::Pass(0.5f);
  EXPECT_FALSE(Seen<TokenRequestPickerUI>().IsOpen());
  EXPECT_THAT(Lines(), testing::Contains("..."));
  PassPolls(2);
  EXPECT_EQ(Lines(), After(before, {"Me!", "0/10"}));
  EXPECT_TRUE(Hub().IsShown("Tokens/Asked"));
  EXPECT_EQ(Hub().Text("Tokens/Timer/Time"), "7h 59m");
  EXPECT_FALSE(GuildChatView::CanRequestTokens());
}

}  // namespace qorv
