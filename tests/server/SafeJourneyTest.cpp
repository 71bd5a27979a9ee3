// Each kind of safe, from its slot at the locksmith to the player's rewards.
#include "client/world/WorldMapClientManager.h"
#include "engine/animation/Animator.h"
#include "engine/scene/Scenes.h"
#include "engine/screen/Label.h"
#include "net/ServerActionManager.h"
#include "net/server_actions/CSRActions.h"
#include "services/friends/QorvUserManager.h"
#include "simulation/economy/crystals/CrystalInventory.h"
#include "simulation/economy/currency/ResourceCollection.h"
#include "simulation/economy/safes/Locksmith.h"
#include "simulation/economy/safes/SafeManager.h"
#include "simulation/game/Current.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/player/PlayerInstance.h"
#include "tests/server/Journey.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/Screens.h"
#include "ui/base/UIManager.h"
#include "ui/hud/TownHUDUI.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"
#include "ui/safes/CrystalRewardEntry.h"
#include "ui/safes/OpenMeteorUI.h"
#include "ui/safes/SafeOpenUI.h"

namespace qorv {
namespace {

constexpr int32_t c_meteor = 31;

struct SafeJourneyTest : Journey {
  static PlayerInfoData& Info() { return *Current::Player()->Data->Info; }
  static SafeOpenUI* Reveal() { return UIManager::Get().GetUI<SafeOpenUI>(); }
  static OpenMeteorUI* Meteor() { return MainUICanvas::Instance()->Owner().GetInChildren<OpenMeteorUI>(); }

  // Also sends the change to the server, as the console does.
  static void GiveGems(int32_t a_amount) {
    Info().Resources->Set(Enums::RTYPE::TP, a_amount);
    const auto action = New<CSRSyncResourcesAction>();
    action->m_quantities =
        New<ResourceCollection>(*Info().Resources);  // a copy, so that later changes do not affect the action
    ServerActionManager::SendAction(action);
  }
  static void GiveSafe(int32_t a_id) {
    const auto action = New<CSRAddSafeAction>();
    action->m_safeID = a_id;
    ServerActionManager::SendAction(action);
    Info().Locksmith->AddSafe(New<SafeData>(*SafeManager::Find(a_id), 1));
    TownHUDUI::Get().RefreshLocksmith();
  }
  static void TapThrough() {
    for (int taps = 0; taps < 100 && SafeOpenUI::IsOpen(); ++taps) {
      const bool isSummary = Reveal()->Get<Animator>()->State().Is("Summary");
      // Taps next to the cards, which are in the middle.
      isSummary ? Reveal()->Animator_OnClick() : TestScreen(Reveal()).Press("Shade");
      TestGameServer::Pass(1);
    }
  }
  static void TurnCards() {
    const Ref<OpenMeteorUI> screen = Meteor();
    TestGameServer::Pass(6);
    for (CrystalRewardEntry* card : screen->Owner().GetAllInChildren<CrystalRewardEntry>()) TestScreen(card).Press("");
    TestGameServer::Pass(4);
    TestScreen(screen.Get()).Press("Close");
  }
};

TEST_F(SafeJourneyTest, UnlocksAndOpensEachKind) {
  GiveGems(1000);
  const TestScreen home(TownHUDUI::Instance());
  for (const int32_t kind : {11, 12, 13, 14, c_meteor}) {
    SCOPED_TRACE(kind);
    GiveSafe(kind);
    TestGameServer::Pass(2);
    const int32_t gold = Info().GetResourceBalance(Enums::RTYPE::GOLD);
    const int32_t crystals = Info().CrystalInventory->CrystalCount();
    home.Press("Locksmith/Slots/1/Slot/Locked/Face");
    TestGameServer::Pass(0.5f);
    home.Press("Locksmith/Info/Window/Foot/Now");
    TestGameServer::Frames([&] { return Info().Locksmith->GetSafe(0) != nullptr; });
    ASSERT_FALSE(Info().Locksmith->GetSafe(0));
    EXPECT_GT(Info().GetResourceBalance(Enums::RTYPE::GOLD), gold);
    TestGameServer::Pass(3);
    if (kind == c_meteor) {
      ASSERT_TRUE(Meteor());
      TurnCards();
      EXPECT_GT(Info().CrystalInventory->CrystalCount(), crystals);
    } else {
      ASSERT_TRUE(SafeOpenUI::IsOpen());
      TapThrough();
    }
    TestGameServer::Pass(1);
    EXPECT_FALSE(SafeOpenUI::IsOpen());
    EXPECT_FALSE(Meteor());
    EXPECT_TRUE(home.IsShown("Locksmith/Slots/1/Slot/Empty"));
    ExpectSameOn(server);
  }
  EXPECT_TRUE(server.Log("refused").empty());
}

TEST_F(SafeJourneyTest, KeepsMapTitleAfterOpeningMeteor) {
  GiveSafe(c_meteor);
  const TestScreen home(TownHUDUI::Instance());
  const TestScreen bar(Screens::TopBar());
  home.Press("Attack");
  Wait([] { return WorldMapClientManager::Instance()->WorldMapState() != WORLDMAP_STATE::OPEN_WORLD; });
  ASSERT_FALSE(bar.IsShown("Town"));
  home.Press("Locksmith/Slots/1/Slot/Locked/Face");
  TestGameServer::Pass(0.5f);
  home.Press("Locksmith/Info/Window/Foot/Start");
  TestGameServer::Frames([] { return !Meteor(); });
  TurnCards();
  TestGameServer::Pass(1);
  ASSERT_FALSE(Meteor());
  EXPECT_FALSE(bar.IsShown("Town"));
}

// The computer may be suspended at any time, and the action would then reach the server hours late.
TEST_F(SafeJourneyTest, ReportsStartOfUnlockingImmediately) {
  GiveSafe(12);
  TestGameServer::Pass(35);  // the action is sent to the server
  const TestScreen home(TownHUDUI::Instance());
  home.Press("Locksmith/Slots/1/Slot/Locked/Face");
  TestGameServer::Pass(0.5f);
  home.Press("Locksmith/Info/Window/Foot/Start");
  TestGameServer::Pass(1);
  const Json player = server.Record(QorvUserManager::LocalPlayerHandleID());
  EXPECT_TRUE(player["Info"]["m_locksmith"]["m_safeSlots"][0]["UnlockTimer"].IsObject());
}

TEST_F(SafeJourneyTest, StaysUsableAfterRefusal) {
  GiveGems(1000);
  GiveSafe(12);
  TestGameServer::Pass(35);  // both actions are sent to the server
  const TestScreen home(TownHUDUI::Instance());
  home.Press("Locksmith/Slots/1/Slot/Locked/Face");
  TestGameServer::Pass(0.5f);
  server.Disturb({.call = "ProcessBatch", .what = Fault::Refuse, .code = 1, .text = "BadParameters"});
  home.Press("Locksmith/Info/Window/Foot/Now");
  bool isTold = false;
  TestGameServer::Frames([&] {
    for (const Label* text : Scenes::All<Label>()) {
      isTold = isTold || text->Text() == "It is stuck! Try again in a moment.";
    }
    return !isTold;
  });
  EXPECT_TRUE(isTold);
  TestGameServer::Pass(5);
  EXPECT_FALSE(Info().Locksmith->IsOpeningSafe());
  EXPECT_FALSE(SafeOpenUI::IsOpen());
  home.Press("Menu/Arsenal");
}

}  // namespace
}  // namespace qorv
