#include "ui/guild/GuildCreateEditUI.h"

#include "tests/ui/guild/TestGuildScreens.h"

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
              AllOf(HasSubstr("else will lead it"), HasSubstr("this week's safe")));
  EXPECT_THAT(question(2, GuildMemberRole::OFFICER),
              AllOf(Not(HasSubstr("else will lead it")), HasSubstr("this week's safe")));
  EXPECT_THAT(question(1, GuildMemberRole::MASTER), HasSubstr("the guild is gone"));
}

}  // namespace qorv
