// The home screen of a new player.

#include <fmt/format.h>

#include <random>

#include "client/start/QorvSimClient.h"
#include "client/town/TownClientManager.h"
#include "client/world/WorldMap.h"
#include "client/world/WorldMapClientManager.h"
#include "client/world/WorldMap_RegionObject.h"
#include "driver/game/HomeState.h"
#include "engine/animation/Animator.h"
#include "engine/frame/MainThread.h"
#include "engine/screen/Button.h"
#include "engine/screen/Effects.h"
#include "engine/screen/ScreenRect.h"
#include "foundation/Errors.h"
#include "foundation/logging/Guarded.h"
#include "localisation/LocalizationText.h"
#include "net/Outbox.h"
#include "net/ServerActionManager.h"
#include "net/TimeUtility.h"
#include "net/server_actions/TownActions.h"
#include "platform/instances/ApplicationSettings.h"
#include "services/friends/QorvUserManager.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/economy/progression/Experience.h"
#include "simulation/game/Current.h"
#include "simulation/game/RandomManager.h"
#include "simulation/player/DefenseTowerUnitData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/player/TownArmyList.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/world/PvPData.h"
#include "store/shop/purchases/RMTPurchasePrompt.h"
#include "tests/server/Journey.h"
#include "ui/army/ArsenalAlertUI.h"
#include "ui/army/ArsenalUI.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/Screens.h"
#include "ui/base/boxes/ConfirmUI.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"
#include "ui/base/loading/LoadingPopupUI.h"
#include "ui/base/loading/LoadingScreen.h"
#include "ui/hud/ResourceBarPanel.h"
#include "ui/hud/ResourceHUD.h"
#include "ui/hud/TownHUDUI.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"
#include "ui/missions/NewspaperUI.h"
#include "ui/safes/SafeOpenUI.h"
#include "ui/shop/QorvShopUI.h"

namespace qorv {
namespace {

// Fails with an exception when it is sent for the first time.
struct FailingRequest : VTSRequest {
  FailingRequest()
      : VTSRequest("PlayerSummary/GetPlayerSummaryInfo", {}, nullptr, {.callNormalCallbackOnFailure = true}) {}
  Routine Process() override {
    if (!std::exchange(hasFailed, true)) throw MissingObject("This fails on purpose.");
    co_await Through(VTSRequest::Process());
  }
  bool hasFailed = false;
};

struct HomeJourneyTest : Journey {
  static TestScreen Buttons() { return TestScreen(TownHUDUI::Instance()); }
  // Returns the name of the topmost screen, or an empty string if only the town is visible.
  static std::string TopScreen() {
    const SceneObject& screens = MainUICanvas::Instance()->OffsetTransform()->Owner();
    for (int i = screens.ChildCount(); i-- > 0;) {
      if (screens.Child(i)->Active()) return screens.Child(i)->Name();
    }
    return "";
  }
  // Returns how often the server has sent the player's data.
  size_t CountLoads() const { return server.Log("done PlayerDataStore/LoadPlayerData").size(); }
  void SuspendDevice(int32_t a_seconds) {
    clock.Pass(a_seconds);  // without a frame, and without a pause
    server.Forward(a_seconds);
    TestGameServer::Pass(3);
  }
  static void Fail() { throw MissingObject("This fails on purpose."); }
  // Plays while a listener of the event fails.
  template <class... Args>
  static void PlayWithFailing(Event<Args...>& a_event, const std::function<void()>& a_play) {
    const EventToken listener = a_event.Add(nullptr, [](Args...) { Fail(); });
    a_play();
    TestGameServer::Pass(10);
    a_event.Remove(listener);
  }
  static WorldMapClientManager& Map() { return *WorldMapClientManager::Instance(); }
  static void WaitForScreen() {
    TestGameServer::Frames([] { return !LoadingScreen::IsHidden(); });
    TestGameServer::Pass(3);
  }
};

}  // namespace

TEST_F(HomeJourneyTest, ReloadsPlayerAfterSuspensionOfDevice) {
  const size_t before = CountLoads();
  SuspendDevice(200);
  EXPECT_EQ(CountLoads(), before);
  const auto name = New<CommitTownNameAction>();
  name->m_name = "Waits";
  ServerActionManager::SendAction(name);
  SuspendDevice(3600);
  Wait([&] { return CountLoads() == before; });
  EXPECT_EQ(CountLoads(), before + 1);
  EXPECT_EQ(PlayerData::Current()->Town->TownName, "Waits");
}

TEST_F(HomeJourneyTest, ReloadsPlayerAfterSuspensionOnMap) {
  const size_t before = CountLoads();
  Buttons().Press("Attack");
  Wait([] { return !Map().MapIsOpen(); });
  SuspendDevice(3600);
  EXPECT_EQ(CountLoads(), before + 1);
}

TEST_F(HomeJourneyTest, DoesNotTreatTimeOnMapAsSuspension) {
  const size_t before = CountLoads();
  Buttons().Press("Attack");
  Wait([] { return !Map().MapIsOpen(); });
  for (int i = 0; i < 4; ++i) TestGameServer::Step(100);
  Buttons().Press("Buttons/Home");
  Wait([] { return Map().MapIsOpen(); });
  EXPECT_EQ(CountLoads(), before);
}

TEST_F(HomeJourneyTest, DoesNotTreatSlowFramesAsSuspension) {
  const size_t before = CountLoads();
  TownClientManager::Get().m_suspendTimeoutSeconds = 0;  // as by a console command
  TestGameServer::Step(1);
  TestGameServer::Pass(2);
  EXPECT_EQ(CountLoads(), before);
  SuspendDevice(20);
  EXPECT_EQ(CountLoads(), before + 1);
}

TEST_F(HomeJourneyTest, OpensScreenOfEachButton) {
  const TestScreen home(&MainUICanvas::Instance()->Owner());
  const std::pair<const char*, const char*> buttons[] = {
      {"Menu/Arsenal", "ArsenalUI"},   {"Menu/Shop", "QorvShopUI"},          {"Missions", "MissionsUI"},
      {"Defence", "DefenseRewardsUI"}, {"Side/Newspaper", "NewspaperUI"},    {"Side/Meteors", "MeteorResetPopup"},
      {"Side/Options", "OptionsView"}, {"Trophies", "RankRewardsDetailsUI"}, {"Town/Star", "RankRewardsDetailsUI"}};
  for (const auto& [button, screen] : buttons) {
    EXPECT_EQ(TopScreen(), "") << "before " << screen;
    home.Press(button);
    TestGameServer::Pass(2);
    EXPECT_EQ(TopScreen(), std::string(screen) + "(Clone)");
    SeenScreen::PressBack();
    TestGameServer::Pass(2);
  }
  EXPECT_EQ(TopScreen(), "");
}

TEST_F(HomeJourneyTest, AvailableCountersAppearWithoutAnimation) {
  TestScreen(&MainUICanvas::Instance()->Owner()).Press("Menu/Shop");
  for (int i = 0; i < 20; ++i) {
    TestGameServer::Pass(0.1f);
    for (const Enums::RTYPE type : {Enums::RTYPE::DUST, Enums::RTYPE::TP}) {
      const auto* look = ResourceHUD::Get().GetResourceBar(type)->OverlayCanvasGroup()->Get<Animator>();
      EXPECT_FALSE(look->State().Is("Reveal"));
    }
  }
}

TEST_F(HomeJourneyTest, OpensTownLevelAfterUnitDetails) {
  const TestScreen home(&MainUICanvas::Instance()->Owner());
  for (const char* button : {"Menu/Arsenal", "Seats/Row/ArsenalSelectedUnitEntry(Clone)/Home"}) {
    home.Press(button);
    TestGameServer::Pass(2);
  }
  for (int screen = 0; screen < 2; ++screen) {
    SeenScreen::PressBack();
    TestGameServer::Pass(2);
  }
  home.Press("Town/Star");
  TestGameServer::Pass(2);
  EXPECT_EQ(TopScreen(), "RankRewardsDetailsUI(Clone)");
}

TEST_F(HomeJourneyTest, ShowsNameplateOnMapAfterShopAndReload) {
  const TestScreen home(&MainUICanvas::Instance()->Owner());
  home.Press("Battle/Lifted/Attack");
  Wait([] { return !Map().MapIsOpen(); });
  for (const char* button : {"Menu/Arsenal", "Seats/Row/ArsenalSelectedUnitEntry(Clone)/Home"}) {
    home.Press(button);
    TestGameServer::Pass(2);
  }
  EXPECT_TRUE(home.IsShown("Town/Star"));
  home.Press("SpeechBubbles/Lifted/Plate/Add");  // the gold
  TestGameServer::Pass(2);
  EXPECT_EQ(TopScreen(), "QorvShopUI(Clone)");
  EXPECT_FALSE(home.IsShown("Town/Star"));
  SeenScreen::PressBack();
  TestGameServer::Pass(2);
  EXPECT_EQ(TopScreen(), "UnitDetailsUI(Clone)");
  EXPECT_TRUE(home.IsShown("Town/Star"));

  QorvSimClient::Get().ReloadPlayerData(false, false, false);
  Wait([] { return Map().MapIsOpen(); });
  EXPECT_EQ(TopScreen(), "");
  EXPECT_TRUE(home.IsShown("Town/Star"));
}

TEST_F(HomeJourneyTest, StaysUsableAfterRandomTaps) {
  std::vector<Ref<Button>> buttons;
  for (const Component* hud : {static_cast<Component*>(TownHUDUI::Instance()),
                               static_cast<Component*>(WorldRegionTownNameHUDUI::Instance())}) {
    for (Button* button : hud->Owner().GetAllInChildren<Button>(true)) buttons.emplace_back(button);
  }
  std::mt19937 chance(5);
  for (int tap = 0; tap < 200; ++tap) {
    const Ref<Button>& button = buttons[chance() % buttons.size()];
    const bool isPressed = SeenScreen(&button->Owner()).Press("").empty();
    if (!isPressed && chance() % 8 == 0) SeenScreen::PressBack();  // closes the screen that covers the button
    for (uint32_t frame = chance() % 6; frame > 0; --frame) TestGameServer::Step(0.05f);
  }
  WaitForScreen();
  for (int i = 0; i < 8 && !(Buttons().IsShown("Menu/Arsenal") && TopScreen().empty()); ++i) {
    SeenScreen::PressBack();
    WaitForScreen();
  }
  if (Map().WorldMapState() == WORLDMAP_STATE::OPEN_REGION) Buttons().Press("Buttons/Map"), WaitForScreen();
  if (Map().MapIsOpen()) Buttons().Press("Buttons/Home"), WaitForScreen();
  EXPECT_FALSE(Map().MapIsOpen());

  const PlayerData& player = *Current::Player()->Data;
  for (const Enums::RTYPE type : {Enums::RTYPE::GOLD, Enums::RTYPE::TP}) {
    ResourceBarPanel& bar = *ResourceHUD::Get().GetResourceBar(type);
    const int32_t balance = player.Info->GetResourceBalance(type);
    EXPECT_EQ(bar.CurrentTextValue(), balance);
    bar.UpdateDisplay(balance + 1, false);  // has no effect on a locked counter
    EXPECT_EQ(bar.CurrentTextValue(), balance + 1);
  }
}

// The visit is simulated: only the controls around the town matter here.
TEST_F(HomeJourneyTest, ShowsVisitedTownAndReturnsToGuild) {
  WorldRegionTownNameHUDUI& bar = WorldRegionTownNameHUDUI::Get();
  const TestScreen top(&bar);
  const auto visit = [&] {
    TownClientManager::Get().SetTownMode(TownMode::GuildMate);
    bar.SetupTownNameplateForFriend(3, 7, 1200);
    TownHUDUI::Get().TurnOnHomeButton(true);
  };
  visit();
  EXPECT_EQ(top.Text("Trophies/Amount"), "4,200");
  EXPECT_EQ(top.Text("Star/Level"), "7");
  EXPECT_FALSE(top.IsShown("Experience"));
  EXPECT_FALSE(top.Find("Trophies")->Get<Button>()->Interactive());
  for (const bool isResync : {false, true}) {
    isResync ? bar.ResetUIAfterResync() : bar.HomeButtonClicked();
    WaitForScreen();
    EXPECT_EQ(TownClientManager::Get().TownMode(), TownMode::Home);
    EXPECT_TRUE(top.Find("Trophies")->Get<Button>()->Interactive());
    EXPECT_TRUE(top.IsShown("Experience"));
    EXPECT_EQ(top.Text("Star/Level"), "1");
    EXPECT_FALSE(Buttons().IsShown("Buttons/Home"));
    visit();
  }
}

TEST_F(HomeJourneyTest, ClosesScreenByBackKeyAfterReload) {
  const TestScreen home(&MainUICanvas::Instance()->Owner());
  home.Press("Side/Options");
  TestGameServer::Pass(2);
  QorvSimClient::Get().ReloadPlayerData(false, false, false);
  TestGameServer::Pass(2);
  WaitForScreen();
  EXPECT_EQ(TopScreen(), "OptionsView(Clone)");
  SeenScreen::PressBack();
  TestGameServer::Pass(2);
  EXPECT_EQ(TopScreen(), "");
}

TEST_F(HomeJourneyTest, HidesCountersBehindShopAfterReload) {
  const TestScreen home(&MainUICanvas::Instance()->Owner());
  home.Press("Menu/Shop");
  TestGameServer::Pass(2);
  EXPECT_FALSE(home.IsShown("Rating/Trophies"));
  QorvSimClient::Get().ReloadPlayerData(false, false, false);
  TestGameServer::Pass(2);
  WaitForScreen();
  EXPECT_EQ(TopScreen(), "QorvShopUI(Clone)");
  EXPECT_FALSE(home.IsShown("Rating/Trophies"));
  EXPECT_FALSE(home.IsShown("Town/Name"));
  SeenScreen::PressBack();
  TestGameServer::Pass(2);
  EXPECT_TRUE(home.IsShown("Rating/Trophies"));
  EXPECT_TRUE(home.IsShown("Town/Name"));
}

TEST_F(HomeJourneyTest, SkipsCelebrationOfRefusedLevel) {
  const TestScreen home(&MainUICanvas::Instance()->Owner());
  for (const float seconds : {1.0f, 5.0f}) {  // during the animation and after it
    Experience& experience = *Game().PlayerTown->Data->XP;
    experience.AddTownXpPoints(Experience::RequiredPoints(2) - experience.Points(), 0);
    TestGameServer::Pass(2);
    home.Press("Town/LevelUp");
    TestGameServer::Pass(seconds);
    home.Press("QorvPlatformMessageBox(Clone)/Go");
    TestGameServer::Pass(2);
    WaitForScreen();
    EXPECT_EQ(TopScreen(), "");
    EXPECT_EQ(home.Text("Town/Star/Level"), "1");
  }
}

TEST_F(HomeJourneyTest, MarksNewUnitAfterReload) {
  constexpr int32_t c_caller = 2;
  QorvSimClient::Get().ReloadPlayerData(false, false, false);
  TestGameServer::Pass(2);
  const AlertUI& mark = *TownHUDUI::Get().Owner().GetInChildren<ArsenalAlertUI>(true);
  TownHUDUI::Get().ForceArsenalNotifactionActive(false);
  Game().PlayerTown->ModifyCitizenRewardTokens(c_caller, 1, nullptr, false);
  EXPECT_TRUE(mark.IsEnabled());
}

// --- Errors ---

TEST_F(HomeJourneyTest, ReturnsFromMapAfterErrorInBadge) {
  Buttons().Press("Attack");
  TestGameServer::Frames([] { return !Map().MapIsOpen(); });
  WaitForScreen();
  // The badge of the arsenal reads the towers if there are no units.
  TownData& town = *Game().PlayerTown->Data;
  const auto units = std::exchange(town.AllCitizens, {});
  town.AllDefenseTowers.emplace_back();
  TestScreen(&MainUICanvas::Instance()->Owner()).Press("Home");
  TestGameServer::Pass(8);
  town.AllDefenseTowers.pop_back();
  town.AllCitizens = units;
  EXPECT_TRUE(LoadingScreen::IsHidden());
  EXPECT_FALSE(Map().MapIsOpen());
}

TEST_F(HomeJourneyTest, EndsLoadingAfterErrorInListener) {
  TownClientManager& town = TownClientManager::Get();
  const EventToken listener =
      town.OnPlayerReloadedEvent.Add(nullptr, [] { throw MissingObject("The listener fails on purpose."); });
  QorvSimClient::Get().ReloadPlayerData(false, true, false);
  TestGameServer::Pass(8);
  town.OnPlayerReloadedEvent.Remove(listener);
  EXPECT_FALSE(town.IsLoadingTown());
  EXPECT_TRUE(LoadingScreen::IsHidden());
}

// Its buttons would do nothing, because the arsenal is closed, too.
TEST_F(HomeJourneyTest, ClosesConfirmationWhenPlayerIsReloaded) {
  const Ref<ConfirmUI> confirmation = ConfirmUI::CreateConfirmUICurrencyNormal(
      nullptr, ConfirmUI::ConfirmType::Cleanse, Enums::RTYPE::TP, 2, nullptr, nullptr, "");
  ASSERT_TRUE(confirmation);
  QorvSimClient::Get().ReloadPlayerData(false, true, false);
  TestGameServer::Pass(8);
  EXPECT_FALSE(confirmation && confirmation->Owner().Shown());
}

TEST_F(HomeJourneyTest, ClosesPurchasePromptWhenPlayerIsReloaded) {
  bool isRejected = false;
  const Ref<RMTPurchasePrompt> prompt =
      RMTPurchasePrompt::QueryToPurchaseResources(1, Enums::RTYPE::TP, RMTPurchasePrompt::QueryType::NEED_RESOURCES,
                                                  nullptr, "", {{Enums::RTYPE::GOLD, 9}}, [&] { isRejected = true; });
  ASSERT_TRUE(prompt);
  QorvSimClient::Get().ReloadPlayerData(false, true, false);
  TestGameServer::Pass(8);
  EXPECT_FALSE(prompt);
  EXPECT_TRUE(isRejected);
}

TEST_F(HomeJourneyTest, AllowsTapsAfterErrorDuringLevelUp) {
  Experience& experience = *Game().PlayerTown->Data->XP;
  experience.AddTownXpPoints(Experience::RequiredPoints(2) - experience.Points(), 0);
  TestGameServer::Pass(2);
  const Event<Experience&, const Experience::ChangedEventArgs&> listeners = experience.Changed;
  experience.Changed.Clear();
  experience.Changed.Add(nullptr, [](Experience&, const Experience::ChangedEventArgs&) {
    throw MissingObject("The listener fails on purpose.");
  });
  const TestScreen home(&MainUICanvas::Instance()->Owner());
  home.Press("Town/LevelUp");
  experience.Changed = listeners;
  TestGameServer::Pass(2);
  home.Press("Menu/Arsenal");  // fails if taps are blocked
  TestGameServer::Pass(2);
  EXPECT_TRUE(Seen<ArsenalUI>().IsOpen());
}

TEST_F(HomeJourneyTest, ReturnsHomeIfErrorLeavesPlayerWaiting) {
  const std::pair<const char*, std::function<void()>> cases[] = {
      {"spinner",
       [] {
         LoadingPopupUI::ShowLoadingPopup();
         MainThread::Post(&Fail);
       }},
      {"request that cannot be sent",
       [] {
         LoadingPopupUI::ShowLoadingPopup();
         ServerActionManager::Get().EnqueueVTSRequest(New<FailingRequest>());
       }},
      {"preview of a safe",
       [] {
         SafeOpenUI::OpenSafePreview(SafePrefabType::IRON);
         MainThread::Post(&Fail);
       }},
      {"way home from the map",
       [] {
         Buttons().Press("Attack");
         Wait([] { return !Map().MapIsOpen(); });
         const Ref<RandomManager> random = std::exchange(Game().Random, nullptr);
         TestScreen(&MainUICanvas::Instance()->Owner()).Press("Home");
         TestGameServer::Pass(5);
         Game().Random = random;
       }},
      {"way to a fight",
       [] {
         const Vector2 point = OpenFirstPoint();
         TestGameServer::Pass(5);
         SeenScreen::PressBack();
         Wait([] { return !Map().MapIsOpen(); });
         PlayWithFailing(LoadingScreen::OnOpening, [&] { TapPixel(point); });
       }},
      {"answer to a lost connection",
       [] {
         OpenFirstPoint();
         TestGameServer::Pass(5);
         BeginFight();
         PlayWithFailing(Game().Combat->OnCombatStarted, [] {
           ServerActionManager::Get().Disconnected(ServerActionManager::ConnectionProblem::CommsError, "");
           TestGameServer::Pass(1);
           Seen<QorvPlatformMessageBox>().Press("Buttons/Go");
         });
       }},
      {"end of a fight",
       [] {
         OpenFirstPoint();
         TestGameServer::Pass(5);
         BeginFight();
         PlayWithFailing(CombatManager::OnCombatComplete, [] { Fight(); });
       }},
  };
  for (const auto& [name, play] : cases) {
    SCOPED_TRACE(name);
    play();
    TestGameServer::Pass(1);
    EXPECT_NE(HomeState::Blocker(), "");
    TestGameServer::Pass(30);
    EXPECT_EQ(HomeState::Blocker(), "");
    EXPECT_FALSE(Screens::IsLoadingTownOrMap());
  }
  ExpectSameOn(server);
}

TEST_F(HomeJourneyTest, KeepsWaitingForSlowServerAfterError) {
  constexpr const char* c_call = "PlayerSummary/GetPlayerSummaryInfo";
  const Ref<PlayerData> player = PlayerData::Current();
  server.Disturb({.call = c_call, .what = Fault::Ignore});
  TestGameServer::SetSilent(c_call, true);
  const auto isAnswered = std::make_shared<bool>(false);
  ServerActionManager::SendVTSRequest(
      c_call, {}, [isAnswered, sign = LoadingPopupUI::ShowWhileHeld()](const auto*) { *isAnswered = true; });
  MainThread::Post(&Fail);
  TestGameServer::Pass(35);
  EXPECT_FALSE(*isAnswered);
  EXPECT_TRUE(LoadingScreen::IsHidden());
  EXPECT_EQ(PlayerData::Current(), player);
  TestGameServer::SetSilent(c_call, false);
}

TEST_F(HomeJourneyTest, ReturnsHomeIfMapCannotBeOpened) {
  const auto press = [] { Buttons().Press("Attack"); };
  const auto tapRegion = [&] {
    press();
    Wait([] { return Map().WorldMapState() != WORLDMAP_STATE::OPEN_WORLD; });
    Tap(Map().WorldMapObject()->GetRegion(1)->Owner().Position());
  };
  const std::pair<Ref<SceneObject>&, std::function<void()>> cases[] = {
      {TownClientManager::WorldMapTileContainer, press}, {TownClientManager::WorldMapRegionContainer, tapRegion}};
  for (const auto& [needed, open] : cases) {
    open();
    const Ref<SceneObject> kept = std::exchange(needed, nullptr);
    TestGameServer::FramesWithoutWaiting([errors = ReportedErrors()] { return ReportedErrors() == errors; });
    needed = kept;
    TestGameServer::Pass(5);
    EXPECT_EQ(HomeState::Blocker(), "");
    EXPECT_FALSE(Screens::IsLoadingTownOrMap());  // a later fight would not end
    EXPECT_TRUE(TownClientManager::Get().Running());
    EXPECT_TRUE(TownClientManager::BuildingContainer->Shown());
  }
  OpenFirstPoint();
  TestGameServer::Pass(5);
  PlayWithFailing(Map().MapOpenedEvent, &SeenScreen::PressBack);
  EXPECT_EQ(HomeState::Blocker(), "");
  EXPECT_FALSE(Screens::IsLoadingTownOrMap());
  WinFirstFight();
}

TEST_F(HomeJourneyTest, StaysOnMapIfItCannotBeUpdatedAfterVisit) {
  OpenFirstPoint();
  Wait([] { return Game().Combat->CurrentStage != CombatManager::Stage::PreCombat; });
  SeenScreen::PressBack();
  const Ref<SceneObject> kept = std::exchange(TownClientManager::WorldMapTileContainer, nullptr);
  TestGameServer::FramesWithoutWaiting([errors = ReportedErrors()] { return ReportedErrors() == errors; });
  TownClientManager::WorldMapTileContainer = kept;
  TestGameServer::Pass(5);
  EXPECT_TRUE(LoadingScreen::IsHidden());
  EXPECT_FALSE(Screens::IsLoadingTownOrMap());
  EXPECT_EQ(Map().WorldMapState(), WORLDMAP_STATE::OPEN_REGION);
}

TEST_F(HomeJourneyTest, ReturnsHomeIfFightCannotBeConcluded) {
  OpenFirstPoint();
  TestGameServer::Pass(5);
  BeginFight();
  PlayWithFailing(Game().Combat->OnCombatStarted, [] {
    Fight();
    TestGameServer::Pass(30);
  });
  EXPECT_EQ(HomeState::Blocker(), "");
}

// Timeouts grow with a bad connection, so loading the player can take longer than the patience with a waiting player.
TEST_F(HomeJourneyTest, LoadsPlayerOnceIfServerIsSlow) {
  constexpr const char* c_load = "LoadPlayerData";
  constexpr const char* c_fight = "PlayerSummary/GetPlayerSummaryInfo";  // any request can be kept like a fight
  ApplicationSettings::Get().SetValue("QVWWW.Timeout", "100");
  const auto reload = [] { QorvSimClient::Get().ReloadPlayerData(false, true, true); };
  const auto reconnect = [] {
    ServerActionManager::Get().Disconnected(ServerActionManager::ConnectionProblem::CommsError, "");
    TestGameServer::Pass(1);
    Seen<QorvPlatformMessageBox>().Press("Buttons/Go");
  };
  const auto reloadAfterFight = [=] {
    const auto fight = New<VTSRequest>(c_fight, QVServiceClient::Form(), nullptr, VTSRequest::Options());
    Outbox::Keep(fight);
    fight->Drop();
    reload();
  };
  const std::pair<const char*, std::function<void()>> cases[] = {
      {c_load, reload}, {c_load, reconnect}, {c_fight, reloadAfterFight}};
  for (const auto& [slow, load] : cases) {
    const size_t before = server.CountRequests(c_load);
    server.Disturb({.call = slow, .what = Fault::Hold});
    TestGameServer::SetSilent(slow, true);
    load();
    MainThread::Post(&Fail);
    TestGameServer::Pass(60);
    server.Release(slow);
    TestGameServer::SetSilent(slow, false);
    TestGameServer::Pass(10);
    EXPECT_EQ(server.CountRequests(c_load), before + 1);
    const TestScreen result = Seen<QorvPlatformMessageBox>();  // of the fight
    if (result.IsOpen()) result.Press("Buttons/Go");
    TestGameServer::Pass(1);
    EXPECT_EQ(HomeState::Blocker(), "");
  }
}

TEST_F(HomeJourneyTest, DoesNotInterruptLoadingAfterEarlierError) {
  const size_t before = CountLoads();
  MainThread::Post(&Fail);
  TestGameServer::Pass(1);
  LoadingScreen::Show();
  TestGameServer::Pass(60);
  LoadingScreen::Hide();
  EXPECT_EQ(CountLoads(), before);
}

TEST_F(HomeJourneyTest, DoesNotReloadWhileMessageWaitsForAnswer) {
  const size_t before = CountLoads();
  const std::shared_ptr<void> spinner = LoadingPopupUI::ShowWhileHeld();
  const TestScreen box(QorvPlatformMessageBox::QorvOK(New<LocalizationText>("Server", "ServerErrorTitle")));
  MainThread::Post(&Fail);
  TestGameServer::Pass(60);
  EXPECT_EQ(CountLoads(), before);
  box.Press("Buttons/Go");
}

TEST_F(HomeJourneyTest, ClosesScreenAfterErrorInListener) {
  Buttons().Press("Menu/Shop");
  TestGameServer::Pass(2);
  PlayWithFailing(QorvShopUI::OnStoreClose, [] { TestScreen(QorvShopUI::Instance()).Press("Close"); });
  EXPECT_EQ(TopScreen(), "");
}

// After a lost connection, a late response still changes the old player, whose record is no longer used.
TEST_F(HomeJourneyTest, IgnoresChangesToReplacedPlayer) {
  constexpr const char* c_load = "LoadPlayerData";
  server.Disturb({.call = c_load, .what = Fault::Hold});
  TestGameServer::SetSilent(c_load, true);
  QorvSimClient::Get().ReconnectingPlayer = true;
  ServerActionManager::ForceRestart();
  TestGameServer::Pass(1);
  ASSERT_TRUE(Game().Player->Army()->SwapSlottedOccupant(0, 1));
  server.Release(c_load);
  TestGameServer::SetSilent(c_load, false);
  TestGameServer::Pass(5);
  ASSERT_FALSE(QorvSimClient::Get().ReconnectingPlayer);
  ExpectSameOn(server);
}

TEST_F(HomeJourneyTest, ShowsNewspaperOncePerDay) {
  QorvSimClient& client = QorvSimClient::Get();
  client.Game()->Player->Data->Info->SetNewspaperLastSeen(TimeUtility::Server() - TimeSpan::FromDays(1));
  ServerActionManager::PushActionsToVTSImmediately();
  TestGameServer::Pass(2);
  for (const char* screen : {"NewspaperUI(Clone)", ""}) {
    client.ReloadPlayerData(false, false, false);
    TestGameServer::Pass(2);
    WaitForScreen();
    EXPECT_EQ(TopScreen(), screen);
    if (*screen) SeenScreen::PressBack();
    TestGameServer::Pass(2);
  }
}

// The device was suspended overnight, which reloads the player.
TEST_F(HomeJourneyTest, ShowsNewspaperAfterShopIsClosed) {
  Buttons().Press("Menu/Shop");
  TestGameServer::Pass(2);
  SuspendDevice(24 * 3600);
  WaitForScreen();
  EXPECT_EQ(TopScreen(), "QorvShopUI(Clone)");
  EXPECT_FALSE(Seen<NewspaperUI>().IsOpen());
  SeenScreen::PressBack();
  TestGameServer::Pass(2);
  EXPECT_TRUE(Seen<NewspaperUI>().IsOpen());
}

TEST_F(HomeJourneyTest, NewspaperShowsChangesSincePreviousOne) {
  const std::string handle = QorvUserManager::LocalPlayerHandleID();
  const auto read = [] {
    TestScreen(TownHUDUI::Instance()).Press("Side/Newspaper");
    TestGameServer::Pass(2);
    std::string change = Seen<NewspaperUI>().Text("Standing/Line/RatingChange/Value");
    SeenScreen::PressBack();
    TestGameServer::Pass(2);
    return change;
  };
  EXPECT_EQ(read(), "+0");
  ExpectSameOn(server);
  const int32_t before = PvPData::Current()->DisplayELO();
  server.Attack(handle);
  TestGameServer::Frames([] { return !Game().PlayerTown->HasUnviewedBattleRecord(); });
  const int32_t now = PvPData::Current()->DisplayELO();
  ASSERT_NE(now, before);
  EXPECT_EQ(read(), fmt::format("{:+}", now - before));
  EXPECT_EQ(read(), "+0");
  ExpectSameOn(server);
  EXPECT_EQ(server.Record(handle)["PvP"]["m_previousTotalELO"].AsInt(), now);
}

}  // namespace qorv
