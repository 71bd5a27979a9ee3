#include "ui/guild/GuildCreateEditUI.h"

#include "client/start/QorvSimClient.h"
#include "services/guild/QorvGuildManager.h"
#include "simulation/guild/GuildConfig.h"
#include "tests/ui/guild/TestGuildScreens.h"
#include "ui/base/MainUICanvas.h"
#include "ui/guild/GuildChatView.h"
#include "ui/guild/GuildSearchUI.h"

namespace qorv {

using testing::HasSubstr;

struct GuildCreateEditUITest : TestGuildScreens {};

TEST_F(GuildCreateEditUITest, WarnsMasterBeforeLeaving) {
  const auto question = [&](int32_t a_members, GuildMemberRole a_role) {
    SetGuild(Guild("Oaks", a_members), {Member("me", static_cast<int32_t>(a_role), 3, 1200)});
    const TestScreen page = game.Open("GuildCreateEditUI");
    game.Settle();
    page.Press("Look/Leave");
    game.Settle();
    const std::string text = Box().Text("Message");
    game.PressBack();
    game.Settle();
    page.Press("Window/Close");
    game.Settle();
    return text;
  };
  EXPECT_THAT(question(2, GuildMemberRole::MASTER),
              AllOf(HasSubstr("else will lead it"), HasSubstr("that week's safe")));
  EXPECT_THAT(question(2, GuildMemberRole::OFFICER),
              AllOf(Not(HasSubstr("else will lead it")), HasSubstr("that week's safe")));
  EXPECT_THAT(question(1, GuildMemberRole::MASTER), HasSubstr("the guild is gone"));
}

TEST_F(GuildCreateEditUITest, OpensGuildThatAcceptsPlayerMeanwhile) {
  const auto settings = New<GuildSettings>();
  settings->m_createGuildMinPlayerLevel = 1;
  game.Client().GuildConfig = New<GuildConfig>(settings);
  game.Open("TownHUDUI");
  const TestScreen search = game.Open("GuildSearchUI");
  game.Settle();
  search.Press("Search/Create");
  game.Settle();
  const TestScreen page(search.Get<GuildCreateEditUI>());
  ASSERT_TRUE(page.IsOpen());
  SetGuild(Guild("Oaks", 2), {Member("me", 0, 3, 1200)});
  game.Settle();
  EXPECT_FALSE(page.IsOpen());
  EXPECT_FALSE(search.IsOpen());
  EXPECT_TRUE(game.Canvas().Owner().GetInChildren<GuildChatView>());
}

}  // namespace qorv
