// Tests the requests about close friends, and how their responses are handled.
#include "services/friends/CloseFriendsManager.h"

#include <algorithm>

#include "foundation/ids/GUID.h"
#include "services/friends/CloseFriendsBenefitManager.h"
#include "services/friends/CloseFriendsDisplayData.h"
#include "simulation/economy/rewards/RewardResults.h"
#include "simulation/economy/rules/ResultList.h"
#include "tests/services/friends/SignedIn.h"

namespace qorv {
namespace {

constexpr const char* c_invitation = "0f8fad5b-d9cb-469f-a165-70867728950e";

struct CloseFriendsManagerTest : SignedIn {
  CloseFriendsManagerTest() {
    LocalPlayerHandle::RelationshipPollingPause(true);
    SignIn();
  }
  void Answer(const char* a_call, const std::string& a_result, int32_t a_status = 0, const char* a_message = "") {
    server.Reply(a_call,
                 Json::Object({{"status", a_status}, {"statusMessage", a_message}, {"result", a_result}}).ToText());
  }
  std::function<void()> Done() {
    return [this] { told += "done "; };
  }
  CloseFriendsManager::Error Error() {
    return [this](const std::string& a_error) { told += a_error + " "; };
  }
  std::string Told() {
    TestGameServer::Pass(1);
    return std::exchange(told, "");
  }
  std::string Form(const char* a_call) {
    const std::string form = Forms(a_call).back();
    return form.substr(0, std::min(form.find("&RequestID"), form.find("&ContactID")));
  }

  CloseFriendsManager& friends = CloseFriendsManager::Get();
  std::string told;
};

TEST_F(CloseFriendsManagerTest, SendsFieldsInFixedOrder) {
  for (const char* call : {"AcceptCloseFriendInvite", "CancelCloseFriendInvite", "ConfirmCloseFriendInvite",
                           "RemoveCloseFriend", "AdvanceSlotProgressBar", "NotifyNormalFriendRequest"}) {
    Answer(call, "");
  }
  server.Reply("getAvatarInfo", R"({"status":0,"result":[]})");
  friends.AcceptCloseFriendInvite("baron", "7", Done());
  friends.CancelCloseFriendInvite("7", Done());
  friends.ConfirmCloseFriendInvite("rival", "7", Done());
  friends.RemoveCloseFriend("rival", Done());
  friends.AdvanceSlotProgressBar(2, 50, Done());
  friends.NotifyReceiverOfFriendRequest("rival");
  EXPECT_EQ(Told(), "done done done done done ");
  EXPECT_EQ(Form("AcceptCloseFriendInvite"), "a_handleID=me&a_inviteSourceID=baron&a_inviteID=7");
  EXPECT_EQ(Form("CancelCloseFriendInvite"), "a_inviteID=7");
  EXPECT_EQ(Form("ConfirmCloseFriendInvite"), "a_inviteTargetID=rival&a_inviteID=7");
  EXPECT_EQ(Form("RemoveCloseFriend"), "a_handleID=me&a_friendID=rival");
  EXPECT_EQ(Form("AdvanceSlotProgressBar"), "a_slotIndex=2&a_amount=50");
  EXPECT_EQ(Form("NotifyNormalFriendRequest"), "a_requesterId=me&a_receiverId=rival");
}

TEST_F(CloseFriendsManagerTest, InvitationWithoutTargetReturnsId) {
  const auto invite = [this] {
    friends.InviteCloseFriend(
        "", 2, true, [this](const GUID& a_id) { told += a_id.ID(); }, [this] { told += "refused"; });
    return Told();
  };
  Answer("InviteCloseFriend", std::string(R"({"m_ID":")") + c_invitation + "\"}");
  Answer("InviteCloseFriend", "");  // succeeds, but returns no id
  Answer("InviteCloseFriend", "CloseFriendSlotsFull", 1);
  EXPECT_EQ(invite(), c_invitation);
  EXPECT_EQ(Form("InviteCloseFriend"), "a_inviteTargetID=&a_slotIndex=2&a_isNewUser=True");
  EXPECT_EQ(invite(), "refused");
  EXPECT_EQ(invite(), "refused");
}

TEST_F(CloseFriendsManagerTest, ReportsErrorsUnlessServiceIsDisabled) {
  Answer("RemoveCloseFriend", "BadParameters", 1, "No such friend.");
  Answer("RemoveCloseFriend", "CloseFriendsDisabled", 1, "Off.");
  server.Reply("RemoveCloseFriend", "nothing useful");
  friends.RemoveCloseFriend("rival", Done(), Error());
  EXPECT_EQ(Told(), "No such friend. ");
  friends.RemoveCloseFriend("rival", Done(), Error());  // shows a message box instead
  EXPECT_EQ(Told(), "");
  friends.RemoveCloseFriend("rival", Done(), Error());
  EXPECT_EQ(Told(), "");
  Answer("GetCloseFriendsData", "CloseFriendsDisabled", 1);
  friends.GetCloseFriendsData(nullptr, Error());
  EXPECT_EQ(Told(), "Failed to load close friends data ");
}

// One of the friends no longer exists.
TEST_F(CloseFriendsManagerTest, DeliversDataOnceWithoutUnknownUsers) {
  server.Reply("getAvatarInfo", R"({"status":0,"result":[)" + Record("A") + "]}");
  Answer("GetCloseFriendsData",
         R"({"m_slots":[{"m_handleID":"A","m_state":2,"m_slotIndex":0,"m_currencyPool":{"GOLD":5}},)"
         R"({"m_handleID":"","m_state":1,"m_slotIndex":1},{"m_handleID":"gone","m_state":2,"m_slotIndex":3}],)"
         R"("m_emptySlotIndices":[2],"m_benefits":{"1":{"m_completionCount":2}},)"
         R"("m_suspendedCloseFriends":[{"m_handleID":"B","m_medalCount":3}]})");
  Ref<CloseFriendsDisplayData> record;
  int times = 0;
  friends.GetCloseFriendsData([&](const auto& a_record) { record = a_record, ++times; });
  TestGameServer::Pass(5);
  EXPECT_EQ(times, 0);
  TestGameServer::Pass(30);
  ASSERT_EQ(times, 1);
  ASSERT_EQ(record->m_slots.size(), 3U);
  EXPECT_EQ(record->m_slots[0]->m_user->userName(), "Name of A");
  EXPECT_EQ(record->m_slots[0]->m_currencyPool.at(Enums::RTYPE::GOLD), 5);
  EXPECT_EQ(record->m_slots[1]->m_state, Enums::CloseFriendSlotState::Pending);
  EXPECT_FALSE(record->m_slots[2]->m_user);
  EXPECT_EQ(record->m_benefits.at(1)->m_completionCount, 2);
  EXPECT_EQ(record->m_suspendedCloseFriends[0]->ToString(), "[B|3]");

  Answer("GetCloseFriendsDataForPlayer", R"({"m_slots":null})");
  friends.GetCloseFriendsDataForPlayer("A", [&](const auto&) { ++times; });
  TestGameServer::Pass(1);
  EXPECT_EQ(times, 2);
}

TEST(CloseFriendsBenefits, UsesFirstTemplateWithSameId) {
  CloseFriendsBenefitManager::CloseFriendsBenefitManifest manifest;
  for (const int32_t limit : {3, -1}) {
    const auto benefit = New<CloseFriendsBenefitTemplate>();
    benefit->m_templateID = 1;
    benefit->m_limit = limit;
    benefit->m_chainLifetime = {90};
    benefit->m_results = {New<ServerShared::ResultList>()};
    benefit->m_results[0]->AddResult(New<ResCFGrantLootBundle>());
    manifest.Templates.push_back(benefit);
  }
  manifest.OnPostLoad();
  const CloseFriendsBenefitTemplate& first = *manifest.Dictionary->at(1);
  EXPECT_TRUE(first.CanContinue(2));
  EXPECT_FALSE(first.CanContinue(3));
  EXPECT_TRUE(manifest.Templates[1]->CanContinue(1000));
  EXPECT_EQ(first.GetChainLifetime(0).TotalMinutes(), 90);
  EXPECT_TRUE(first.IsLootBenefit(0));
  EXPECT_FALSE(first.IsDMBenefit(0));
}

}  // namespace
}  // namespace qorv
