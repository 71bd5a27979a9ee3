// Tests how CloseFriendsUI displays its data and collects rewards.
#include "ui/friends/CloseFriendsUI.h"

#include <gmock/gmock.h>

#include "engine/screen/Effects.h"
#include "engine/screen/Picture.h"
#include "engine/screen/text/MarkUp.h"
#include "net/QVServiceClient.h"
#include "simulation/economy/currency/Ledger.h"
#include "simulation/economy/currency/QorvCurrencyManager.h"
#include "simulation/economy/rewards/LootRewards.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/world/events/RewardProgressBarInstance.h"
#include "simulation/world/events/RewardProgressBarTemplate.h"
#include "tests/simulation/combat/TestServer.h"
#include "tests/support/TestScreens.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"
#include "ui/friends/CloseFriendSlotView.h"
#include "ui/friends/CloseFriendsRewardProgressPanel.h"
#include "ui/hud/ResourceBarPanel.h"
#include "ui/hud/ResourceHUD.h"
#include "ui/hud/ResourceShower.h"

namespace qorv {
namespace {

using Bar = RewardProgressBarInstance;
using State = Enums::CloseFriendSlotState;
using enum Bar::BreakpointState;

// Builds the data of the close friends section by hand and opens the screen with it. The record
// has to be filled before Show, which passes it to Init.
struct CloseFriendsUITest : testing::Test {
  static constexpr int32_t c_bar = 9901;

  TestGame game{"Trained"};
  Ref<CloseFriendsDisplayData> record = New<CloseFriendsDisplayData>();

  // The reward of each breakpoint is a wooden safe.
  static Ref<Bar> MakeBar(int32_t a_progress, const std::vector<int32_t>& a_values, const Bar::States& a_states) {
    // The counter is static, so each bar gets a template id of its own, beginning with 9902, and a
    // later bar does not replace the template of an earlier one in the manifest.
    static int32_t id = c_bar;
    const auto kind = New<RewardProgressBarTemplate>();
    kind->m_templateID = ++id;
    for (const int32_t value : a_values) {
      kind->m_breakpoints.push_back(New<RewardProgressBarTemplate::RewardBreakpoint>());
      kind->m_breakpoints.back()->m_value = value;
      kind->m_breakpoints.back()->m_rewardIDs = {11};
    }
    (*RewardProgressBarManager::Get().Manifest->Dictionary)[id] = kind;
    // The instance is given only the id, so its template is entered in the manifest first. The
    // states belong to the breakpoints in the same order as a_values.
    return New<Bar>(id, a_progress, a_states);
  }
  // Adds an occupied slot to the record. The record shares ownership of it, so the returned
  // reference stays valid while the record holds the slot, even when m_slots grows.
  SlotDisplayData& Hold(int32_t a_index, State a_state) {
    const auto slot = New<SlotDisplayData>();
    slot->m_slotIndex = a_index;
    slot->m_state = a_state;
    // The name contains an open tag, so a view that does not escape names would treat it as
    // markup.
    slot->m_townName = "<b>Town" + std::to_string(a_index);
    record->m_slots.push_back(slot);
    return *slot;
  }
  TestScreen Show() {
    const TestScreen friends = game.Open("FriendsUI");
    game.Settle();
    auto* section = friends.Get<CloseFriendsUI>();
    // The content is activated before Init, and the game settles again afterwards, so tests see
    // the finished layout rather than a state in between.
    section->ContentGO()->SetActive(true);
    section->Init(record, true);
    game.Settle();
    return friends;
  }
};

TEST_F(CloseFriendsUITest, ShowsMedalsAndProgressToNextBreakpoint) {
  Hold(0, State::Filled).m_rewardProgressBar = MakeBar(25, {10, 20, 30}, {Collected, Complete, NotComplete});
  record->m_emptySlotIndices = {1, 2, 3};
  const TestScreen screen = Show();
  const TestScreen place(screen.Top()->GetInChildren<CloseFriendSlotView>());
  std::vector<float> medals;
  for (const auto* medal : place.Top()->GetAllInChildren<CloseFriendMedalEntry>()) {
    medals.push_back(medal->Owner().Get<FadeGroup>()->Opacity());
  }
  // A breakpoint that is reached has full opacity whether or not its reward was collected; the one
  // still ahead is dimmed.
  EXPECT_THAT(medals, testing::ElementsAre(1, 1, 0.3f));
  // The bar covers only the stretch between two breakpoints: 25 lies halfway from 20 to 30, so (25
  // - 20) / (30 - 20) = 0.5.
  EXPECT_EQ(place.Find("Next/Bar/Fill")->Get<Picture>()->FillAmount(), 0.5f);
  EXPECT_TRUE(place.IsShown("Collect"));
  EXPECT_EQ(place.Text("Filled/Name"), EscapeTags("<b>Town0"));
}

// Adds the HUD, because collected gold flies to its resource bar.
struct CloseFriendsRewardTest : CloseFriendsUITest {
  // The member currencies is declared further down but already exists here, since all members are
  // initialized before the constructor body runs.
  CloseFriendsRewardTest() {
    ServerActionManager::Get().m_debugBlockBatchSend = true;
    currencies->StartExchange();
    for (const char* screen : {"WorldRegionTownNameHUDUI", "TownHUDUI", "ResourceHUD"}) game.Open(screen);
    game.Settle();
  }
  // The ledger is reached through static functions and would outlast the test. It is stopped here
  // while currencies is still alive, because members are destroyed after the destructor body.
  ~CloseFriendsRewardTest() override { Ledger::Stop(); }

  Ref<QorvCurrencyManager> currencies = New<QorvCurrencyManager>();
};

TEST_F(CloseFriendsRewardTest, BooksCollectedGoldOnceAndAnimatesItToResourceBar) {
  constexpr const char* c_collect = "CloseFriendsAPI/CollectReward";
  Hold(2, State::Filled).m_rewardProgressBar = MakeBar(25, {10, 20, 30}, {Collected, Complete, NotComplete});
  record->m_emptySlotIndices = {0, 1, 3};
  const TestScreen screen = Show();
  // Views are ordered by slot index, so the empty slots 0 and 1 come first and the filled slot 2
  // is the third view.
  const TestScreen place(screen.Top()->GetAllInChildren<CloseFriendSlotView>()[2]);
  const PlayerInfoData& info = *game.Player().Info;
  const int32_t gold = info.GetResourceBalance(Enums::RTYPE::GOLD);
  const auto& bar = *ResourceHUD::Get().GetResourceBar(Enums::RTYPE::GOLD);
  // Balance and ledger size are taken beforehand, so the test checks differences and does not
  // depend on what the player starts with.
  const size_t booked = Ledger::PendingEntries().size();

  place.Press("Collect");
  const TestServer::Request request = TestServer::Find(c_collect);
  ASSERT_TRUE(request);
  std::string fields;
  for (const auto& [name, value] : request->Params()) {
    // These two fields identify the request and the client rather than the reward, so they are
    // left out of the comparison.
    if (name != "RequestID" && name != "ClientID") fields += name + "=" + value.ToText() + " ";
  }
  // Breakpoint 1 is the one that is Complete: 0 is already Collected, and 2 is not reached.
  EXPECT_EQ(fields, "a_slotIndex=2 a_breakpointIndex=1 a_handleID= ");  // nobody is signed in

  const auto rewards = New<LootTableRewards>();
  rewards->Rewards.push_back(New<ResourceReward>(Enums::RTYPE::GOLD, 50));
  const auto reply = New<CollectProgressBarRewardResponse>();
  reply->m_rewards = {rewards};
  reply->m_rewardIDs = {11};
  TestServer::Answer(c_collect, QVServiceClient::ToJson(Value(reply)));
  // The balance grows as soon as the reply arrives, without waiting for the animation.
  EXPECT_EQ(info.GetResourceBalance(Enums::RTYPE::GOLD), gold + 50);
  // The reward must be booked as one entry; a second one would mean that the same gold is recorded
  // twice.
  ASSERT_EQ(Ledger::PendingEntries().size(), booked + 1);
  EXPECT_EQ(Ledger::PendingEntries().back()->amount, 50);
  EXPECT_EQ(Ledger::PendingEntries().back()->gameDetails, "Collecting rewards from Breakpoint Index:1 SlotIndexD:2");
  const auto* shower = game.Canvas().Owner().GetInChildren<ResourceShower>();
  ASSERT_TRUE(shower);
  EXPECT_EQ(shower->Owner().Position(), place.Top()->Position());
  // The bar still shows the old amount while the gold is on its way, although the balance has
  // changed. It catches up only when the animation has settled.
  EXPECT_EQ(bar.CurrentTextValue(), gold);
  game.Settle();
  EXPECT_EQ(bar.CurrentTextValue(), gold + 50);
}

TEST_F(CloseFriendsRewardTest, EnablesButtonAfterFailedRequestWithoutReload) {
  constexpr const char* c_collect = "CloseFriendsAPI/CollectReward";
  Hold(0, State::Filled).m_rewardProgressBar = MakeBar(25, {10, 20, 30}, {Collected, Complete, NotComplete});
  record->m_emptySlotIndices = {1, 2, 3};
  const TestScreen screen = Show();
  const TestScreen place(screen.Top()->GetInChildren<CloseFriendSlotView>());
  place.Press("Collect");
  TestServer::Refuse(c_collect);
  const TestScreen box(game.Canvas().Owner().GetInChildren<QorvPlatformMessageBox>());
  // The refusal opens a message box, which is dismissed before the button can be used again.
  box.Press("Go");
  game.Settle();
  place.Press("Collect");
  // Answered requests are not counted, as the 0 in the next test shows, so this one comes from the
  // second press.
  EXPECT_EQ(TestServer::Count(c_collect), 1U);
}

// The panel must not send a second request even if reloading the data fails.
TEST_F(CloseFriendsRewardTest, RequestsSharedRewardOnlyOnce) {
  constexpr const char* c_collect = "CloseFriendsAPI/CollectReward";
  record->m_globalProgressBar = MakeBar(1, {1, 2, 3, 4}, {Complete, NotComplete, NotComplete, NotComplete});
  const TestScreen screen = Show();
  auto* panel = screen.Top()->GetInChildren<CloseFriendsRewardProgressPanel>();
  panel->CollectSafeReward();
  // The reply is a success without rewards, so only the panel's own memory of the request can stop
  // the second call.
  const auto reply = New<CollectProgressBarRewardResponse>();
  TestServer::Answer(c_collect, QVServiceClient::ToJson(Value(reply)));
  panel->CollectSafeReward();
  // The first request is answered and no longer counted. A repeated one would be waiting here and
  // make this 1.
  EXPECT_EQ(TestServer::Count(c_collect), 0U);
}

// The server accepts invitations for any empty slot.
TEST_F(CloseFriendsUITest, FillsRemainingPositionsWithEmptySlots) {
  Hold(2, State::Pending).m_inviteExpireTime = QorvTime(1e15);
  // The indices are out of order and one too many: with the pending slot there are five, but only
  // four positions.
  record->m_emptySlotIndices = {3, 0, 1, 4};
  const TestScreen screen = Show();
  std::string places;
  for (const auto* place : screen.Top()->GetAllInChildren<CloseFriendSlotView>()) {
    const TestScreen view(place);
    places +=
        std::to_string(place->slotIndex) + (view.IsShown("Free") ? "f" : "") + (view.IsShown("Pending") ? "p" : "");
  }
  // The views are sorted by slot index, the pending slot keeps its place between the free ones,
  // and index 4 is dropped.
  EXPECT_EQ(places, "0f1f2p3f");
}

// Checks that the shared bar moves on to its next four breakpoints only when the first four are
// collected. Text and progress count from the start of the visible group.
TEST_F(CloseFriendsUITest, SharedBarShowsFourRewardsAtATime) {
  struct Case {
    int32_t progress;
    Bar::States states;
    const char* text;
    int32_t first;
    bool canCollect;
  };
  // With progress 4, uncollected rewards keep the first group at 4/4. Once they are collected, the
  // second group begins at 4 - 4 = 0, hence 0/4. At progress 8 no group follows, so the last one
  // stays at 4/4 with nothing to collect.
  const Case cases[] = {
      {3, Bar::States(8, NotComplete), "3/4", 0, false},
      {4, {Complete, Complete, Complete, Complete, NotComplete, NotComplete, NotComplete, NotComplete}, "4/4", 0, true},
      {4,
       {Collected, Collected, Collected, Collected, NotComplete, NotComplete, NotComplete, NotComplete},
       "0/4",
       4,
       false},
      {8, Bar::States(8, Collected), "4/4", 4, false},
  };
  const TestScreen screen = game.Open("FriendsUI");
  game.Settle();
  auto* section = screen.Get<CloseFriendsUI>();
  section->ContentGO()->SetActive(true);
  // One section is initialized again for each case, so values left over from the previous case
  // would be noticed as well.
  for (const Case& one : cases) {
    record->m_globalProgressBar = MakeBar(one.progress, {1, 2, 3, 4, 5, 6, 7, 8}, one.states);
    section->Init(record, true);
    game.Settle();
    EXPECT_EQ(screen.Text("All/Progress"), one.text);
    EXPECT_EQ(screen.Top()->GetInChildren<CloseFriendsRewardProgressPanel>()->index, one.first);
    EXPECT_EQ(screen.IsShown("All/Collect"), one.canCollect) << one.text;
  }
  // Fewer than four breakpoints, and no progress bar.
  for (const size_t count : {2U, 0U}) {
    // A count of 0 stands for a record without a bar, which Init must accept by showing no panels.
    record->m_globalProgressBar = count ? MakeBar(0, {1, 2}, Bar::States(2, NotComplete)) : nullptr;
    section->Init(record, true);
    game.Settle();
    size_t shown = 0;
    for (const auto* panel : screen.Top()->GetAllInChildren<CloseFriendsRewardProgressPanel>()) {
      // The panels without a breakpoint remain in the scene but are hidden, so only visible ones
      // are added up.
      shown += panel->Owner().Shown();
    }
    EXPECT_EQ(shown, count);
  }
}

}  // namespace
}  // namespace qorv
