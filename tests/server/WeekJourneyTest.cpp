// A simulated week with fights, raids, an attack on the town, a meteor and live events. Afterwards the town must be
// fully usable, and no notification may have covered the title of a window.
#include <algorithm>
#include <set>

#include "client/input/InputManager.h"
#include "client/world/WorldMapClientManager.h"
#include "engine/content/TreePath.h"
#include "engine/screen/Button.h"
#include "engine/screen/Canvas.h"
#include "engine/screen/Label.h"
#include "engine/screen/ScreenRect.h"
#include "services/friends/QorvUserManager.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/town/TownInstance.h"
#include "simulation/world/events/QorvEventMapComponentInstance.h"
#include "store/shop/QorvStoreManager.h"
#include "store/shop/purchases/QorvDustStoreMeteorSlotPurchaseProcess.h"
#include "store/shop/shelves/QorvDustStoreMeteorSlotItem.h"
#include "store/shop/shelves/QorvStoreCategory.h"
#include "tests/server/EventJourney.h"
#include "ui/combat/CombatHUDUI.h"
#include "ui/events/ProgressNotificationUI.h"
#include "ui/hud/TownHUDUI.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"
#include "ui/safes/CrystalRewardEntry.h"
#include "ui/safes/OpenMeteorUI.h"

namespace qorv {
namespace {

struct WeekJourneyTest : EventJourney {
  static constexpr int32_t c_day = 24 * c_hour;
  const CombatManager& combat = *Game().Combat;
  const TestScreen screens{&MainUICanvas::Instance()->Owner()};

  WeekJourneyTest()
      : EventJourney({{"Rival", "\"picture\": \"Rival\"", "\"picture\": \"Hamlet\""},
                      {"Trained", "\"DUST\": 5", "\"DUST\": 900"}}) {}

  static bool Overlap(const ScreenRect& a_first, const ScreenRect& a_second) {
    const auto first = a_first.Corners(), second = a_second.Corners();
    return first[0].x < second[2].x && second[0].x < first[2].x && first[0].y < second[2].y && second[0].y < first[2].y;
  }
  // Returns true if `a_one` is drawn later than `a_other`.
  static bool IsAbove(const SceneObject& a_one, const SceneObject& a_other) {
    const SceneObject* one = &a_one;
    while (one->Parent() && !a_other.IsInside(one->Parent())) one = one->Parent();
    const SceneObject* other = &a_other;
    while (other->Parent() && other->Parent() != one->Parent()) other = other->Parent();
    return one->Order() > other->Order();
  }
  static void ExpectVisibleTitles() {
    const SceneObject& canvas = MainUICanvas::Instance()->Owner();
    for (const ProgressNotificationUI* notice : canvas.GetAllInChildren<ProgressNotificationUI>()) {
      for (const Label* title : canvas.GetAllInChildren<Label>()) {
        if (title->Owner().Name() != "Title" || title->Owner().IsInside(&notice->Owner())) continue;
        EXPECT_FALSE(IsAbove(notice->Owner(), title->Owner()) &&
                     Overlap(*notice->Owner().Rect(), *title->Owner().Rect()))
            << title->Text();
      }
    }
  }
  static void PassTime(int a_seconds) {
    for (int i = 0; i < 2 * a_seconds; ++i) {
      TestGameServer::Pass(0.5f);
      ExpectVisibleTitles();
    }
  }

  static bool IsHome() {
    return Game().Combat->CurrentStage == CombatManager::Stage::OutOfCombat && !InputManager::Get().UIWithFocus() &&
           !WorldMapClientManager::Instance()->MapIsOpen() && Game().CurrentTown == Game().PlayerTown;
  }
  // Closes all open screens, mostly with the back key.
  static void GoHome() {
    for (int tries = 0; tries < 12 && !IsHome(); ++tries) {
      tries % 3 == 2 ? TapPixel({568, 40}) : SeenScreen::PressBack();
      Wait([] { return false; });
    }
    EXPECT_TRUE(IsHome());
    PassTime(2);
  }
  // Returns all visible objects, to detect whether a screen has opened or closed.
  static std::set<const SceneObject*> VisibleObjects() {
    std::set<const SceneObject*> objects;
    for (const Visual* part : MainUICanvas::Instance()->Owner().GetAllInChildren<Visual>())
      objects.insert(&part->Owner());
    return objects;
  }
  // Returns the names of the town's buttons that are not covered by anything.
  static std::set<std::string> Buttons() {
    std::set<std::string> names;
    std::vector<Visual*> hits;
    for (const Button* button : TownHUDUI::Get().Owner().Parent()->GetAllInChildren<Button>()) {
      if (!button->Usable()) continue;
      const auto corners = button->Owner().Rect()->Corners();
      Pointers::HitAll(((corners[0] + corners[2]) * 0.5f).XY(), hits);
      if (!hits.empty() && hits[0]->Owner().IsInside(&button->Owner())) names.insert(TreePath::Of(button->Owner()));
    }
    return names;
  }
  void PressAllButtons() const {
    const std::set<std::string> names = Buttons();
    EXPECT_GT(names.size(), 12u);
    for (const std::string& name : names) {
      SCOPED_TRACE(name);
      ASSERT_TRUE(Buttons().contains(name));
      const auto before = VisibleObjects();
      screens.Press(name.substr(1));
      for (int i = 0; i < 20 && VisibleObjects() == before; ++i) TestGameServer::Pass(0.25f);
      EXPECT_NE(VisibleObjects(), before) << "does nothing";
      Wait([] { return false; });
      GoHome();
    }
  }
  void GiveUp() const {
    BeginFight();
    Seen<CombatHUDUI>().Press("Battle/End");
    TestGameServer::Pass(2);
    screens.Press("QorvPlatformMessageBox(Clone)/Go");
  }
  void LoseEventFight() const {
    Game().Combat->AttackEventPOI(Events().m_activeMapContainer.m_componentInstances[0], 101, false);
    GiveUp();
    PassTime(8);
    GoHome();
  }
  void FightDuel(bool a_wins) const {
    WorldRegionTownNameHUDUI::Get().PvPButtonClicked();
    TestGameServer::Pass(2);
    screens.Press("ConfirmPvPBrochureUI(Clone)/Window/Go");
    if (a_wins) {
      BeginFight();
      Fight();
      EXPECT_GE(combat.StarsAwarded, 2);
    } else {
      GiveUp();
    }
    TestGameServer::Pass(12);
    if (screens.IsShown("PVPMessageUI(Clone)/Window/Foot/Send")) screens.Press("PVPMessageUI(Clone)/Window/Foot/Send");
    PassTime(6);
    for (int taps = 0; combat.CurrentStage != CombatManager::Stage::OutOfCombat && taps < 30; ++taps) {
      TapPixel({568, 130});
      PassTime(1);
    }
    GoHome();
  }
  // Buys a meteor in the shop and opens it.
  static void OpenMeteor() {
    QorvStoreManager& store = QorvStoreManager::Get();
    const auto shelves = store.GetAllCategories();
    const auto meteors =
        std::ranges::find_if(shelves, [](const auto& a_shelf) { return a_shelf->name() == "DustMeteor"; });
    ASSERT_NE(meteors, shelves.end());
    TestGameServer::Frames([&] { return (*meteors)->RequiresRefresh() || (*meteors)->IsRefreshing(); });
    std::vector<Ref<QorvStoreItem>> items;
    (*meteors)->GetStoreItems(items);
    ASSERT_FALSE(items.empty());
    store.ProcessQueue().EnqueueProcess(New<QorvDustStoreMeteorSlotPurchaseProcess>(
        As<QorvDustStoreMeteorSlotItem>(items[0]), nullptr, nullptr, nullptr, nullptr));
    const auto screen = [] { return MainUICanvas::Instance()->Owner().GetInChildren<OpenMeteorUI>(); };
    TestGameServer::Frames([&] { return !screen(); });
    ASSERT_TRUE(screen());
    PassTime(6);
    for (CrystalRewardEntry* card : screen()->Owner().GetAllInChildren<CrystalRewardEntry>())
      TestScreen(card).Press("");
    PassTime(4);
    TestScreen(screen()).Press("Close");
    PassTime(3);
  }
};

}  // namespace

TEST_F(WeekJourneyTest, StaysUsableAfterRaidsAttackAndMeteor) {
  AdvanceServer(3 * c_day);
  OpenMeteor();
  FightDuel(true);
  server.Attack(QorvUserManager::LocalPlayerHandleID());
  TestGameServer::Frames([] { return !Game().PlayerTown->HasUnviewedBattleRecord(); });
  FightDuel(false);
  EXPECT_TRUE(TestScreen(TownHUDUI::Instance()).IsShown("Attack"));
}

TEST_F(WeekJourneyTest, RespondsToEveryButton) {
  PressAllButtons();
  AdvanceServer(3 * c_day);
  server.Attack(QorvUserManager::LocalPlayerHandleID());
  StartEvents({"Harvest", "Squatters"});
  PassTime(8);
  PressAllButtons();
}

TEST_F(WeekJourneyTest, StaysUsableAfterLostFightsOfRepeatedEvent) {
  for (int times = 0; times < 2; ++times) {
    StartEvents({"Harvest", "Squatters"});
    for (int lost = 0; lost < 3; ++lost) LoseEventFight();
    AdvanceServer(3 * c_day);
  }
  EXPECT_TRUE(TestScreen(TownHUDUI::Instance()).IsShown("Attack"));
}

}  // namespace qorv
