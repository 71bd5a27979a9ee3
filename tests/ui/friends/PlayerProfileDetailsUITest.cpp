// Tests the guild buttons of PlayerProfileDetailsUI.
#include "ui/friends/PlayerProfileDetailsUI.h"

#include "client/start/QorvSimClient.h"
#include "services/guild/QorvGuildManager.h"
#include "simulation/economy/currency/ResourceCollection.h"
#include "simulation/guild/GuildConfig.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "store/shop/purchases/RMTPurchasePrompt.h"
#include "tests/ui/guild/TestGuildScreens.h"
#include "ui/base/MainUICanvas.h"

namespace qorv {
namespace {

using enum GuildMemberRole;

struct PlayerProfileDetailsUITest : TestGuildScreens {
  PlayerProfileDetailsUITest() {
    member->PlayerID = member->PlayerHandle = "Otto";
    member->Role = OFFICER;
    member->PvPRank = 3;
    member->PvPELO = 1200;
    guild->GuildID = guild->Name = "Oaks";
  }
  TestScreen Open(GuildMemberRole a_viewer) {
    const TestScreen profile = game.Open("PlayerProfileDetailsUI");
    auto& view = *profile.Get<PlayerProfileDetailsUI>();
    view.UpdateView(member.Get(), false, -1, guild.Get(), a_viewer);
    view.OnMemberRoleChanged.Add(nullptr, [this](GuildMemberInfo*) { told += "role "; });
    view.del_OnMasterRoleReleased.Add(nullptr, [this] { told += "master "; });
    view.del_OnMemberRemoved.Add(nullptr, [this](const std::string&) { told += "removed "; });
    game.Settle();
    return profile;
  }
  static std::string Buttons(const TestScreen& a_profile) {
    std::string shown;
    for (const char* name : {"Block", "Revoke", "Promote", "Demote", "Replace", "Approve"}) {
      if (a_profile.IsShown(std::string("Foot/") + name)) shown += std::string(name) + " ";
    }
    return shown;
  }

  const Ref<QorvGuildMemberInfo> member = New<QorvGuildMemberInfo>();
  const Ref<QorvGuildInfo> guild = New<QorvGuildInfo>();
  std::string told;
};

}  // namespace

TEST_F(PlayerProfileDetailsUITest, PromotesOfficerToGuildMaster) {
  Answer("SetGuildMemberRole", Reply(""));
  const TestScreen profile = Open(MASTER);
  EXPECT_EQ(profile.Text("Standing/Score"), "4,200");
  EXPECT_EQ(profile.Text("Guild/Words/Role"), "Officer");
  EXPECT_EQ(Buttons(profile), "Block Revoke Promote Demote ");
  profile.Press("Foot/Promote");
  game.Settle();
  EXPECT_EQ(Calls("SetGuildMemberRole"), 0U);
  Box().Press("Buttons/Go");
  Wait([this] { return told.empty(); });
  EXPECT_EQ(told, "master ");
  EXPECT_EQ(Calls("SetGuildMemberRole"), 1U);
  EXPECT_EQ(profile.Text("Guild/Words/Role"), "Master");
  EXPECT_EQ(Buttons(profile), "Block ");
}

TEST_F(PlayerProfileDetailsUITest, HidesGuildButtonsAfterRemovingMember) {
  Answer("RemoveMember", Reply(""));
  const TestScreen profile = Open(MASTER);
  profile.Press("Foot/Revoke");
  Wait([this] { return told.empty(); });
  EXPECT_EQ(told, "removed ");
  EXPECT_EQ(Buttons(profile), "Block ");
}

TEST_F(PlayerProfileDetailsUITest, BecomesMasterAfterReplacingMaster) {
  SetGuild(Guild("Oaks", 2), {Member("me", 0, 3, 1200), Member("Otto", 2, 3, 1200)});
  Answer("UsurpGuildMaster", Reply(""));
  member->Role = MASTER;  // last activity: 1970
  const TestScreen profile = Open(MEMBER);
  const size_t looks = Calls("UpdatePlayerGuildState");
  profile.Press("Foot/Replace");
  game.Settle();
  Box().Press("Buttons/Go");
  Wait([this] { return told.empty(); });
  EXPECT_EQ(Calls("UsurpGuildMaster"), 1U);
  EXPECT_EQ(Calls("UpdatePlayerGuildState"), looks + 1);
  EXPECT_EQ(profile.Text("Guild/Words/Role"), "Member");
  EXPECT_EQ(Buttons(profile), "Block Revoke Promote ");
}

// TP replace the missing gold. The server rejects such a payment if it contains 0 TP.
TEST_F(PlayerProfileDetailsUITest, ChargesOneTPForFewMissingGold) {
  const auto settings = New<GuildSettings>();
  settings->m_usurpGuildMasterResourceCost = New<ResourceData>(Enums::RTYPE::GOLD, 100);
  game.Client().GuildConfig = New<GuildConfig>(settings);
  SetGuild(Guild("Oaks", 2), {Member("me", 0, 3, 1200), Member("Otto", 2, 3, 1200)});
  PlayerInfoData& info = *game.Player().Info;
  info.IncrementResource(Enums::RTYPE::GOLD, 95 - info.GetResourceBalance(Enums::RTYPE::GOLD));
  member->Role = MASTER;
  Open(MEMBER).Press("Foot/Replace");
  game.Settle();
  Box().Press("Buttons/Go");
  game.Settle();
  const TestScreen prompt(game.Canvas().Owner().GetInChildren<RMTPurchasePrompt>());
  ASSERT_TRUE(prompt.IsOpen());
  EXPECT_EQ(prompt.Text("Missing1"), "5");
  EXPECT_EQ(prompt.Text("Go/Caption"), "1");
}

TEST_F(PlayerProfileDetailsUITest, ReenablesButtonsAfterRefusedDemotion) {
  Answer("SetGuildMemberRole", Reply("", 1));
  const TestScreen profile = Open(MASTER);
  profile.Press("Foot/Demote");
  Wait([this] { return !Box().IsOpen(); });
  Box().Press("Buttons/Go");
  game.Settle();
  EXPECT_EQ(told, "");
  EXPECT_EQ(profile.Text("Guild/Words/Role"), "Officer");
  profile.Press("Foot/Demote");
}

TEST_F(PlayerProfileDetailsUITest, OfficersManageOnlyPlainMembers) {
  EXPECT_EQ(Buttons(Open(OFFICER)), "Block ");
  member->Role = MEMBER;
  EXPECT_EQ(Buttons(Open(OFFICER)), "Block Revoke Promote ");
  EXPECT_EQ(Buttons(Open(MEMBER)), "Block ");
}

}  // namespace qorv
