#include <gtest/gtest.h>

#include "engine/screen/Label.h"
#include "localisation/QVLocale.h"
#include "net/ServerActionManager.h"
#include "net/TimeUtility.h"
#include "net/server_actions/RewardActions.h"
#include "simulation/economy/rewards/LootAmounts.h"
#include "simulation/economy/rewards/LootRewards.h"
#include "simulation/economy/safes/Locksmith.h"
#include "simulation/economy/safes/SafeManager.h"
#include "simulation/game/SyncedTimer.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "tests/support/TestScreens.h"
#include "tests/ui/missions/TestMissions.h"
#include "ui/base/UIManager.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"
#include "ui/hud/ResourceBarPanel.h"
#include "ui/hud/ResourceHUD.h"
#include "ui/safes/LocksmithPanel.h"
#include "ui/safes/SafeSlot.h"

namespace qorv {
namespace {

using SlotStatus = Locksmith::SlotStatus;
constexpr int32_t c_silver = 12;
constexpr int32_t c_meteor = 31;

struct LocksmithTest : testing::Test {
  TestGame game{"Trained"};
  PlayerInfoData& info = *game.Player().Info;
  Ref<Locksmith> locksmith = New<Locksmith>(3);
  TestScreen screen{static_cast<SceneObject*>(nullptr)};

  LocksmithTest() {
    info.Locksmith = locksmith;
    for (int i = 0; i < 2; ++i) {
      const auto safe = New<SafeData>(*SafeManager::Find(c_silver), 1);
      safe->AmountsTemplate()->m_unlockTime = 10000;
      safe->AmountsTemplate()->m_unlockCost = 100;
      locksmith->AddSafe(safe);
    }
    screen = game.Open("LocksmithPanel");
    TestClock::Frames(1);
  }
  LocksmithPanel& Panel() const { return *screen.Get<LocksmithPanel>(); }
  SlotStatus Seen(int32_t a_slot) const { return Panel().GetSafeSlot(a_slot)->State(); }
  void SetGems(int32_t a_amount) const {
    info.IncrementResource(Enums::RTYPE::TP, a_amount - info.GetResourceBalance(Enums::RTYPE::TP), nullptr);
  }
  // The server time does not advance in tests, so the timer starts in the past instead.
  void SetPassed(int32_t a_slot, double a_seconds) const {
    const auto start = TimeUtility::Server() - TimeSpan::FromSeconds(a_seconds);
    locksmith->GetSafe(a_slot)->UnlockTimer = New<SyncedTimer>(start, TimeSpan::FromSeconds(10000));
  }
  void Pass(int32_t a_slot, double a_seconds) const {
    SetPassed(a_slot, a_seconds);
    TestClock::Frames(1, 61);  // a text in minutes is refreshed once per minute
  }
};

TEST_F(LocksmithTest, UnlocksEarlyForPriceOfRemainingTime) {
  EXPECT_EQ(Seen(2), SlotStatus::Empty);
  EXPECT_EQ(Seen(3), SlotStatus::Empty);  // the locksmith has three slots only
  screen.Press("Slots/1/Slot/Locked/Face");
  screen.Press("Info/Window/Foot/Start");
  EXPECT_EQ(locksmith->GetSlotStatus(0), SlotStatus::Unlocking);
  EXPECT_EQ(Seen(0), SlotStatus::Unlocking);
  game.Settle();

  const SafeSlot& slot = *Panel().GetSafeSlot(0);
  Pass(0, 4230);
  screen.Press("Slots/1/Slot/Unlocking/Face");
  EXPECT_EQ(slot.CurrentUnlockEarlyCost(), 58);
  EXPECT_EQ(screen.Text("Info/Window/Foot/Now/Caption"), "58");

  SetGems(57);
  screen.Press("Info/Window/Foot/Now");
  EXPECT_EQ(locksmith->GetSlotStatus(0), SlotStatus::Unlocking);
  EXPECT_EQ(info.GetResourceBalance(Enums::RTYPE::TP), 57);

  SetGems(58);
  Panel().GetSafeSlot(0)->UnlockingButtonClicked(true);
  EXPECT_EQ(info.GetResourceBalance(Enums::RTYPE::TP), 0);
  EXPECT_EQ(locksmith->GetSlotStatus(0), SlotStatus::Unlocked);
  EXPECT_EQ(Seen(0), SlotStatus::Unlocked);
}

TEST_F(LocksmithTest, KeepsSafeLockedWithoutGemsForOpening) {
  SetGems(99);
  screen.Press("Slots/1/Slot/Locked/Face");
  screen.Press("Info/Window/Foot/Now");
  EXPECT_EQ(locksmith->GetSlotStatus(0), SlotStatus::Locked);
  game.Settle();
  screen.Press("Info/Window/Foot/Start");
  EXPECT_EQ(locksmith->GetSlotStatus(0), SlotStatus::Unlocking);
}

TEST_F(LocksmithTest, TapOnAnotherSafeSelectsIt) {
  screen.Press("Slots/1/Slot/Locked/Face");
  game.Settle();
  screen.Press("Slots/2/Slot/Locked/Face");
  game.Settle();
  EXPECT_TRUE(Panel().GetSafeSlot(1)->IsSelected());
  EXPECT_TRUE(screen.IsShown("Info/Window"));
}

TEST_F(LocksmithTest, ShowsSafeThatWasTappedLast) {
  screen.Press("Slots/1/Slot/Locked/Face");
  game.Settle();
  screen.Press("Slots/2/Slot/Locked/Face");
  screen.Press("Slots/1/Slot/Locked/Face");
  game.Settle();
  screen.Press("Info/Window/Foot/Start");
  EXPECT_EQ(locksmith->GetSlotStatus(0), SlotStatus::Unlocking);
  EXPECT_EQ(locksmith->GetSlotStatus(1), SlotStatus::Locked);
}

TEST_F(LocksmithTest, TapWhileInfoPanelIsClosingOpensIt) {
  screen.Press("Slots/1/Slot/Locked/Face");
  game.Settle();
  screen.Press("Info/Window/Foot/Start");
  TestClock::Frames(1);
  screen.Press("Slots/2/Slot/Locked/Face");
  game.Settle();
  EXPECT_TRUE(screen.IsShown("Info/Window"));
}

TEST_F(LocksmithTest, ShowsNewSafeAfterInterruptedAnimation) {
  SafeSlot& slot = *Panel().GetSafeSlot(2);
  slot.SetupSlot(2, New<SafeData>(*SafeManager::Find(c_silver), 1), SlotStatus::Locked, false, false);
  TestClock::Frames(1);
  EXPECT_FALSE(screen.IsShown("Slots/3/Slot/Locked/Face"));  // the animation has not started yet
  const auto leave = [&] {
    slot.Owner().SetActive(false);
    TestClock::Frames(1);
    slot.Owner().SetActive(true);
  };
  leave();
  const SceneObject& safe = *screen.Find("Slots/3/Slot/Locked/Face/Safe");
  const float place = safe.LocalPosition().y;
  TestClock::Frames(5, 0.02f);
  EXPECT_GT(safe.LocalPosition().y, place);  // still falling
  leave();
  game.Settle();
  EXPECT_TRUE(screen.IsShown("Slots/3/Slot/Locked/Face"));
  EXPECT_EQ(safe.LocalPosition().y, place);
}

// Happens when the player data is reloaded or another player signs in.
TEST_F(LocksmithTest, UpdatesTimeWhenSlotGetsAnotherSafe) {
  const std::string before = screen.Text("Slots/1/Slot/Locked/Face/Time");
  constexpr int32_t c_diamond = 14;
  const auto safe = New<SafeData>(*SafeManager::Find(c_diamond), 1);
  Panel().GetSafeSlot(0)->SetupSlot(0, safe, SlotStatus::Locked, false, false);
  EXPECT_NE(screen.Text("Slots/1/Slot/Locked/Face/Time"), before);
}

TEST_F(LocksmithTest, UpdatesTimesWhenLanguageChanges) {
  locksmith->GetSafe(1)->AmountsTemplate()->m_unlockTime = 0;
  Panel().GetSafeSlot(1)->SetupSlot(1, locksmith->GetSafe(1), SlotStatus::Locked, false, true);
  for (const char* path : {"Slots/1/Slot/Locked/Face/Time", "Slots/2/Slot/Locked/Face/Time"}) {
    const std::string text = screen.Text(path);
    screen.Find(path)->Get<Label>()->SetText("text of another language");
    QVLocale::OnTextsChanged.Raise();
    EXPECT_EQ(screen.Text(path), text);
  }
}

TEST_F(LocksmithTest, OffersToFinishFirstSafeBeforeUnlockingSecond) {
  SetGems(100);
  Panel().SafeButtonClicked(0);
  EXPECT_EQ(Seen(0), SlotStatus::Unlocking);
  Panel().DisabledSafeButtonClicked(0);  // ignored for the safe that is being unlocked
  Panel().GetSafeSlot(1)->StartButtonClicked();
  TestClock::Frames(10);
  const TestScreen box(UIManager::Get().GetUI<QorvPlatformMessageBox>());
  ASSERT_TRUE(box.Top());
  box.Press("Go");
  EXPECT_EQ(locksmith->GetSlotStatus(0), SlotStatus::Unlocked);
  EXPECT_EQ(Seen(0), SlotStatus::Unlocked);
  EXPECT_EQ(Seen(1), SlotStatus::Locked);
}

TEST_F(LocksmithTest, OffersToFinishFirstSafeBeforeOpeningSecondForGems) {
  SetGems(200);
  Panel().SafeButtonClicked(0);
  screen.Press("Slots/2/Slot/Locked/Face");
  game.Settle();
  screen.Press("Info/Window/Foot/Now");
  game.Settle();
  const TestScreen box(UIManager::Get().GetUI<QorvPlatformMessageBox>());
  ASSERT_TRUE(box.Top());
  EXPECT_EQ(Seen(1), SlotStatus::Locked);
  EXPECT_EQ(info.GetResourceBalance(Enums::RTYPE::TP), 200);
  box.Press("Go");
  EXPECT_EQ(Seen(0), SlotStatus::Unlocked);
  EXPECT_EQ(info.GetResourceBalance(Enums::RTYPE::TP), 100);
}

TEST_F(LocksmithTest, OpensInstantSafeWhileAnotherIsUnlocking) {
  Panel().SafeButtonClicked(0);
  LootAmountsTemplate& instant = *locksmith->GetSafe(1)->AmountsTemplate();
  instant.m_unlockTime = instant.m_unlockCost = 0;
  screen.Press("Slots/2/Slot/Locked/Face");
  game.Settle();
  EXPECT_EQ(screen.Text("Info/Window/Foot/Now/Caption"), "0");
  EXPECT_FALSE(locksmith->IsOpeningSafe());
  screen.Press("Info/Window/Foot/Now");
  EXPECT_TRUE(locksmith->IsOpeningSafe());
  EXPECT_EQ(Seen(0), SlotStatus::Unlocking);
}

TEST_F(LocksmithTest, HidesStartButtonOfInstantSafeWhileAnotherIsUnlocking) {
  Panel().SafeButtonClicked(0);
  locksmith->GetSafe(1)->AmountsTemplate()->m_unlockTime = 0;
  screen.Press("Slots/2/Slot/Locked/Face");
  game.Settle();
  EXPECT_TRUE(screen.IsShown("Info/Window/Foot/Now"));
  EXPECT_FALSE(screen.IsShown("Info/Window/Foot/Start")) << "it offers to pay for the other safe";
  Pass(0, 10000);
  EXPECT_TRUE(screen.IsShown("Info/Window/Foot/Start"));
}

TEST_F(LocksmithTest, RaisesUnlockingFinishedOnce) {
  int told = 0;
  const auto count = [&](int32_t) { ++told; };
  Panel().GetSafeSlot(0)->OnUnlockingFinished.Add(&Panel(), count);
  Panel().SafeButtonClicked(0);
  Pass(0, 10000);
  EXPECT_EQ(Seen(0), SlotStatus::Unlocked);
  EXPECT_EQ(told, 1);
  EXPECT_EQ(Seen(1), SlotStatus::Locked);
}

TEST_F(LocksmithTest, ShowsSafeThatFinishedDuringSuspension) {
  Panel().SafeButtonClicked(0);
  SetPassed(0, 10000);
  game.clock.Pass(60);  // without a frame, and without a pause
  TestClock::Frames(1);
  EXPECT_EQ(Seen(0), SlotStatus::Unlocked);
}

struct OpeningTest : LocksmithTest {
  TestScreen bars = game.Open("ResourceHUD");

  OpeningTest() {
    TestMissions::HoldBackActions();
    locksmith->AddSafe(New<SafeData>(*SafeManager::Find(c_meteor), 1));
    for (const int32_t slot : {0, 1, 2}) Pass(slot, 10000);
    Panel().Refresh(false);
  }
  ~OpeningTest() override { DestroyNow(bars.Top()); }
  static size_t Rolls() { return TestMissions::Sent<SafeLootRoll>().size(); }
  static void Answer(const Ref<LootTableReward>& a_reward) {
    const Ref<SafeLootRoll> roll = TestMissions::Sent<SafeLootRoll>().back();
    roll->OnActionProcessed(*roll, Value(TestMissions::Rewards({a_reward})));
  }
  bool IsNewGoldSeen() const {
    info.IncrementResource(Enums::RTYPE::GOLD, 77, nullptr);
    ResourceHUD& seen = ResourceHUD::Get();
    seen.UpdateSAFEIndicators(false, false);
    return seen.GetResourceBar(Enums::RTYPE::GOLD)->CurrentTextValue() == info.GetResourceBalance(Enums::RTYPE::GOLD);
  }
};

TEST_F(OpeningTest, LateResponseClearsOwnSlotAndAllowsNextOpening) {
  Panel().SafeButtonClicked(0);
  Panel().ResyncResetLocksmith();
  Panel().SafeButtonClicked(1);  // ignored while the first request is pending
  EXPECT_EQ(Rolls(), 1);
  Answer(New<ResourceReward>(Enums::RTYPE::GOLD, 5));
  TestClock::Frames(30, 0.1f);
  EXPECT_EQ(Seen(0), SlotStatus::Empty);
  EXPECT_EQ(Seen(1), SlotStatus::Unlocked);
  Panel().SafeButtonClicked(1);
  EXPECT_EQ(Rolls(), 2);
}

TEST_F(OpeningTest, ReleasesResourceBarsAfterEveryOpening) {
  Panel().SafeButtonClicked(0);
  Answer(New<CitizenTokenReward>(1, 3));
  Panel().ResyncResetLocksmith();
  EXPECT_TRUE(IsNewGoldSeen());

  Panel().SafeButtonClicked(2);
  Answer(New<CrystalAttributeDataReward>());  // of a meteor
  TestClock::Frames(30, 0.1f);
  EXPECT_TRUE(IsNewGoldSeen());
}

}  // namespace
}  // namespace qorv
