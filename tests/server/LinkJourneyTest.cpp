// Deep links and notifications of the device open their screen as soon as the player can see it.
#include "analytics/notices/PNMessageTemplate.h"
#include "analytics/notices/QVClientPN.h"
#include "client/world/WorldMapClientManager.h"
#include "engine/animation/Animator.h"
#include "engine/device/NativeStandIns.h"
#include "net/ServerActionManager.h"
#include "net/server_actions/CSRActions.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/combat/GameLogicProcessManager.h"
#include "simulation/economy/safes/Locksmith.h"
#include "simulation/economy/safes/SafeManager.h"
#include "simulation/game/Current.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/player/PlayerInstance.h"
#include "tests/server/Journey.h"
#include "tests/support/NewProcess.h"
#include "ui/army/ArsenalUI.h"
#include "ui/base/UIManager.h"
#include "ui/combat/CombatHUDUI.h"
#include "ui/defense/DefenseRewardsUI.h"
#include "ui/hud/TownHUDUI.h"
#include "ui/mailbox/MailboxPanel.h"
#include "ui/safes/SafeOpenUI.h"

namespace qorv {
namespace {

constexpr auto c_safeReady = static_cast<int32_t>(NotificationType::SafeReady);

// Looks the player up anew on each call, so the result belongs to the data loaded at that moment.
// Do not keep the reference across a reload.
const Locksmith& Slots() {
  return *Current::Player()->Data->Info->Locksmith;
}

// Starts to unlock a safe through the town's buttons. It takes several hours.
void UnlockASafe() {
  // The action tells the server about the safe, and AddSafe() below puts the same one into the
  // client's own data. Both are needed, or the two sides would disagree about the slot. Safe 12
  // must exist in the content, as the result of Find() is used unchecked.
  const auto action = New<CSRAddSafeAction>();
  action->m_safeID = 12;
  ServerActionManager::SendAction(action);
  Current::Player()->Data->Info->Locksmith->AddSafe(New<SafeData>(*SafeManager::Find(12), 1));
  // The safe was added behind the back of the town screen, so its slots are refreshed before one
  // is pressed.
  TownHUDUI::Get().RefreshLocksmith();
  TestGameServer::Pass(2);
  const TestScreen home(TownHUDUI::Instance());
  home.Press("Locksmith/Slots/1/Slot/Locked/Face");
  TestGameServer::Pass(0.5f);
  home.Press("Locksmith/Info/Window/Foot/Start");
  TestGameServer::Pass(31);
}

using LinkJourneyTest = Journey;

}  // namespace

// Plays two runs of the game against one server: the first starts the unlocking in a process of
// its own, the second starts a day later from the notification. It uses TEST without the fixture
// because the server has to outlast the first client.
TEST(ReminderTest, OpensReadySafeFromNotification) {
  // Taken once, so that both clients reckon from the same moment: the first runs at this time, the
  // second 24 hours after it.
  const DateTime now = Clock::Utc();
  LocalServer server({.players = {"Trained"}});
  // The device would deliver the scheduled notification; the test passes its link on.
  std::string link;
  InNewProcess([&] {
    TestClock clock;
    clock.SetUtc(now);
    Journey::StartClient();
    UnlockASafe();
    FrameLoop::SetFocus(false);
    // The notices are read after the game has lost focus. If none has this id, the link stays
    // empty and the check below fails.
    for (const auto& notice : NotificationStandIn::Instance().Notices()) {
      if (notice.id == c_safeReady) link = notice.data;
    }
    EXPECT_EQ(link, "safe");
  });
  // Moves the server on by the same 24 hours that the second client's clock gets below; otherwise
  // they would differ on whether the safe is ready.
  server.Forward(24 * 3600);

  TestClock clock;
  clock.SetUtc(now + TimeSpan::FromHours(24));
  // Holds back the player's data, so that the notification is opened while there is no town to
  // show the safe in. The screen must stay closed until Release().
  server.Disturb({.call = "LoadPlayerData", .what = Fault::Hold});
  TestGameServer::SetSilent("LoadPlayerData", true);
  Journey::LoadGame();
  QVClientPN::Get().CreateLocalNotification("Safe", "Ready", 60, c_safeReady, "safe");
  NotificationStandIn::Instance().Open(c_safeReady);
  TestGameServer::Pass(20);
  EXPECT_FALSE(SafeOpenUI::IsOpen());
  server.Release("LoadPlayerData");
  TestGameServer::SetSilent("LoadPlayerData", false);
  Journey::WaitForTown();
  // The condition says how long to go on, not when to stop: frames run while the safe is still
  // closed.
  TestGameServer::Frames([] { return !SafeOpenUI::IsOpen(); });
  EXPECT_TRUE(SafeOpenUI::IsOpen());
  EXPECT_FALSE(Slots().GetSafe(0));
  const Ref<SafeOpenUI> safe = UIManager::Get().GetUI<SafeOpenUI>();
  // Taps through the safe until it closes. The limit of 100 turns a screen that never closes into
  // a failed check instead of an endless loop.
  for (int taps = 0; SafeOpenUI::IsOpen() && taps < 100; ++taps) {
    // The summary is left through the animator's click handler, while the earlier steps react to
    // the shade.
    const bool isSummary = safe->Get<Animator>()->State().Is("Summary");
    isSummary ? safe->Animator_OnClick() : TestScreen(safe.Get()).Press("Shade");
    TestGameServer::Pass(1);
  }
  // Leaves time for a second opening to show itself before the check.
  TestGameServer::Pass(10);
  EXPECT_FALSE(SafeOpenUI::IsOpen()) << "the link was opened twice";
}

TEST_F(LinkJourneyTest, OpensScreenOfNotificationAfterFight) {
  const CombatManager& combat = *Game().Combat;
  const auto openMap = [] { QVClientPN::Get().HandleNotification(R"({"additionalData": "meteors"})"); };
  const auto map = [] { return WorldMapClientManager::Instance()->WorldMapState(); };
  OpenFirstPoint();
  // Wait() goes on while its condition holds, so this line stops once the stage is PreCombat.
  Wait([&] { return combat.CurrentStage != CombatManager::Stage::PreCombat; });
  openMap();
  TestGameServer::Pass(5);
  // The link has had time to act, yet the map stays closed during the fight. It opens only after
  // the player leaves through the button below.
  EXPECT_EQ(map(), WORLDMAP_STATE::CLOSED);
  Seen<CombatHUDUI>().Press("Scouting/Leave/Back");
  Wait([&] { return map() != WORLDMAP_STATE::OPEN_WORLD; });
  EXPECT_EQ(map(), WORLDMAP_STATE::OPEN_WORLD);
}

TEST_F(LinkJourneyTest, OpensScreenOfNotificationAfterAbsence) {
  // Counted beforehand, because starting the game has already loaded the player. The check at the
  // end allows exactly one more load.
  const size_t loads = server.CountRequests("LoadPlayerData");
  Game().Logic->SimulatePauseTime(3600);  // the player's data is reloaded, which closes all screens
  QVClientPN::Get().HandleNotification(R"({"additionalData": "defense"})");
  Wait([] { return !UIManager::Get().IsOpen<DefenseRewardsUI>(); });
  // The extra time would reveal a second load, or a reload that closes the screen again after it
  // was opened.
  TestGameServer::Pass(5);
  EXPECT_EQ(server.CountRequests("LoadPlayerData"), loads + 1);
  EXPECT_TRUE(UIManager::Get().IsOpen<DefenseRewardsUI>());
}

// The arsenal would cover it.
TEST_F(LinkJourneyTest, ClosesOpenScreensBeforeOpeningScreenOfNotification) {
  ArsenalUI::OpenArsenalUI(true);
  TestGameServer::Pass(3);
  // Without an open arsenal the later check that it is gone would prove nothing, so the test stops
  // here.
  ASSERT_TRUE(ArsenalUI::Instance());
  QVClientPN::Get().HandleNotification(R"({"additionalData": "defense"})");
  TestGameServer::Pass(3);
  EXPECT_FALSE(ArsenalUI::Instance());
  EXPECT_TRUE(UIManager::Get().IsOpen<DefenseRewardsUI>());
}

// "scheme://friendrequest/17" opens the letter of that player.
TEST_F(LinkJourneyTest, OpensFriendRequestInMailbox) {
  QorvSimClient& client = QorvSimClient::Get();
  // None of these may open the mailbox: a link without a player, one with other capitals, a bare
  // scheme, an empty text and a link without a scheme.
  for (const char* link :
       {"game://friendrequest", "game://FriendRequest/writer-2", "game://", "", "friendrequest/writer-2"}) {
    client.ProcessDeepLinkURL(link);
    TestGameServer::Pass(1);
    EXPECT_FALSE(MailboxPanel::Instance()) << link;
  }
  // Uses the same player as two of the links above, so only the form of the link makes the
  // difference.
  client.ProcessDeepLinkURL("game://friendrequest/writer-2");
  TestGameServer::Pass(2);
  EXPECT_TRUE(MailboxPanel::Instance());
}

}  // namespace qorv
