// The console commands for close friends.
#include <gmock/gmock.h>

#include "services/friends/QorvUserManager.h"
#include "tests/server/ConsoleJourney.h"
#include "tests/support/LogLines.h"

namespace qorv {

using CloseFriendCommandsTest = ConsoleJourney;

TEST_F(CloseFriendCommandsTest, InvitesByNameAndShowsState) {
  const LogLines lines(LogLevel::Status);
  size_t before = 0;
  // Runs the command and returns the new lines of the log.
  const auto say = [&](const std::string& a_line) {
    Run(a_line);
    TestGameServer::Pass(5);
    const std::string all = lines.Text();
    return all.substr(std::exchange(before, all.size()));
  };
  using testing::HasSubstr;
  EXPECT_THAT(say("InviteCloseFriend Nobody 0 false"), HasSubstr("[ERRO] CSR: Found no player by the name Nobody"));
  const std::string invited = say("InviteCloseFriend Rival 1 false");
  EXPECT_THAT(invited, HasSubstr("Successfully sent invite to: "));
  const std::string data = say("DisplayCloseFriendsData");
  EXPECT_THAT(data, HasSubstr("Global ProgressBar: TID:"));
  EXPECT_THAT(data, HasSubstr("Completed FriendSlots: NONE"));
  EXPECT_THAT(data, HasSubstr("STATE: Pending"));
  EXPECT_THAT(data, HasSubstr("<====== END   SLOT ======>"));
  const size_t at = invited.find("inviteID: ") + 10;
  const std::string id = invited.substr(at, invited.find('\n', at) - at);
  EXPECT_THAT(say("CancelCloseFriendInvite abc"), HasSubstr("abc is not a valid GUID"));
  EXPECT_THAT(say("CancelCloseFriendInvite " + id), HasSubstr("Successfully cancelled invite ID: " + id));
  EXPECT_THAT(say("DisplayCloseFriendsData"), testing::Not(HasSubstr("STATE: Pending")));

  for (const char* call : {"AdvanceSlotProgressBar", "CollectReward", "CollectPooledCurrencyFromSlot"}) {
    server.Disturb({.call = call, .what = Fault::Refuse, .code = 12, .text = "BadParameters"});
  }
  EXPECT_THAT(say("AdvanceCloseFriendSlotProgressBar 2 50"), HasSubstr("failed to advance progress bar for slot2"));
  EXPECT_THAT(say("CollectCloseFriendReward 1 0"), HasSubstr("Failed to collect rewards for 1 0"));
  EXPECT_THAT(say("CollectCurrencyFromCloseFriendPool 1"), HasSubstr("failed to collect currency from slot: 1"));
}

}  // namespace qorv
