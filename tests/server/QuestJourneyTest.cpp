// A citizen's quest on the real content, by fingers alone: offered, fought, rewarded.
#include <gtest/gtest.h>

#include "assets/AssetFactory.h"
#include "client/camera/QorvSimCamera.h"
#include "client/combat/CitizenRenderBehavior.h"
#include "client/start/QorvSimClient.h"
#include "engine/content/Content.h"
#include "engine/device/Network.h"
#include "engine/scene/Scenes.h"
#include "engine/screen/Input.h"
#include "engine/screen/ScreenRect.h"
#include "engine/view/Camera.h"
#include "foundation/files/Files.h"
#include "foundation/files/Folders.h"
#include "net/ServerActionManager.h"
#include "net/server_actions/CSRActions.h"
#include "server/LocalServer.h"
#include "services/friends/QorvUserManager.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/economy/missions/ChallengeData.h"
#include "simulation/economy/missions/MissionInstance.h"
#include "simulation/economy/missions/PlayerMissionData.h"
#include "simulation/economy/safes/CrateData.h"
#include "simulation/economy/safes/Locksmith.h"
#include "simulation/game/GameInstance.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/town/GridData.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/units/CitizenInstance.h"
#include "simulation/units/UnitTemplate.h"
#include "support/TestGameServer.h"
#include "support/TestScreens.h"
#include "ui/base/LoadingScreen.h"
#include "ui/base/MainUICanvas.h"
#include "ui/combat/BattleSquadEntry.h"
#include "ui/combat/BattleSquadPanel.h"
#include "ui/combat/CombatHUDUI.h"
#include "ui/hud/TownHUDUI.h"
#include "ui/missions/MissionsUI.h"
#include "ui/missions/QuestPanel.h"
#include "ui/missions/QuestPrompt.h"

namespace qorv {
namespace {

struct QuestJourneyTest : testing::Test {
  const DateTime now = Clock::Utc();  // as the server has it
  TestClock clock;
  LocalServer server;

  QuestJourneyTest() {
    clock.SetUtc(now);
    Network::SetKind(NetworkKind::Local);
    Files::Replace(Folders::Data() + "/layers.json", Files::Read("content/data/layers.json"));
    Content::SetFolder("content");
    AssetFactory::Instance();
    Scenes::Load("MainMenu");
    TestGameServer::Frames([] { return !QorvSimClient::HasInstance() || !QorvSimClient::Game()->Player; });
    TestGameServer::Pass(5);
    for (const Ref<CitizenData>& unit : Game().PlayerTown->Data->AllCitizens) {
      constexpr int32_t c_enoughToWin = 8;
      const auto action = New<CSRSetUnitLevelAction>();
      action->m_templateID = unit->TemplateID();
      action->m_level = c_enoughToWin;
      ServerActionManager::SendAction(action);
      unit->SetLevel(c_enoughToWin, Game());
    }
  }

  static GameInstance& Game() { return *QorvSimClient::Game(); }
  template <class Test>
  static void Wait(Test a_waits) {
    TestGameServer::Frames(a_waits);
    TestGameServer::Frames([] { return !LoadingScreen::IsHidden(); });
    TestGameServer::Pass(4);  // the camera arrives
  }
  static Vector2 Pixel(Vector3 a_place) { return QorvSimCamera::MainCamera()->WorldToPixel(a_place).XY(); }
  static void Tap(Vector2 a_pixel) {
    Input::FingerDown(1, a_pixel);
    TestGameServer::Step(0.05f);
    Input::FingerUp(1, a_pixel);
    TestGameServer::Step(0.05f);
    TestGameServer::Step(0.05f);
  }
  // The finger takes the ground with it until that place is seen beside the controls.
  static void BringIntoView(Vector3 a_place) {
    constexpr Vector2 c_middle{568, 320};
    for (int i = 0; i < 10 && (Pixel(a_place) - c_middle).Magnitude() > 200; ++i) {
      const Vector2 way = c_middle - Pixel(a_place);
      const Vector2 step = way * std::min(1.0f, 150 / way.Magnitude());
      Input::FingerDown(1, c_middle);
      for (int part = 1; part <= 5; ++part) {
        TestGameServer::Step(1.0f / 30);
        Input::FingerMove(1, c_middle + step * (static_cast<float>(part) / 5));
      }
      TestGameServer::Step(0.2f);
      Input::FingerUp(1, c_middle + step);
      TestGameServer::Step(0.2f);
    }
  }
  static QuestPrompt* Prompt() {
    for (const Ref<CitizenInstance>& citizen : Game().PlayerTown->ActiveCitizens()) {
      const auto* view = dynamic_cast<CitizenRenderBehavior*>(citizen->CitizenRenderBehavior());
      if (view && view->IsShowingQuestPrompt()) return view->QuestPrompt();
    }
    return nullptr;
  }
};

}  // namespace

TEST_F(QuestJourneyTest, AQuestIsWonAndWhatItFillsIsCollectedOnce) {
  const QuestPrompt* prompt = Prompt();
  ASSERT_TRUE(prompt);
  Tap(Pixel(prompt->Owner().Position()) + Vector2(0, 20));
  TestGameServer::Pass(1);
  const TestScreen panel(MainUICanvas::Instance()->Owner().GetInChildren<QuestPanel>());
  panel.Press("Window/Continue");
  const CombatManager& combat = *Game().Combat;
  Wait([&] { return !combat.LastPOI(); });
  Wait([&] { return combat.CurrentStage != CombatManager::Stage::PreCombat; });

  CombatHUDUI* hud = MainUICanvas::Instance()->Owner().GetInChildren<CombatHUDUI>();
  ASSERT_TRUE(hud);
  const TestScreen fight(hud);
  fight.Press("Scouting/Attack");
  Wait([&] { return combat.CurrentStage != CombatManager::Stage::CombatUnderWay; });
  const Vector3 place = GridData::GridToWorldCoordinatesCentered(14, 3).ToVector();
  BringIntoView(place);
  int sent = 0;
  for (int frame = 0; combat.InCombat() && frame < 9000; ++frame) {
    const auto& units = hud->GetBattleSquadPanel()->Entries();
    const Ref<BattleSquadEntry> next = units[static_cast<size_t>(sent) % units.size()];
    if (hud->CanDeductEnergy(next->GetCitizenData()->Template()->DeploymentCost)) {
      if (hud->GetBattleSquadPanel()->Selected() != next) TestScreen(next.Get()).Press("Card");
      const FixedValue before = combat.Goo;
      Tap(Pixel(place));
      sent += combat.Goo < before ? 1 : 0;
    }
    TestGameServer::Step(1.0f / 30);
  }
  EXPECT_GT(sent, 2);
  EXPECT_GT(combat.StarsAwarded, 0);
  TestGameServer::Pass(10);
  Tap({568, 40});  // beside what is shown
  Wait([&] { return combat.CurrentStage != CombatManager::Stage::OutOfCombat; });
  EXPECT_EQ(Game().PlayerTown, Game().CurrentTown);
  EXPECT_TRUE(Game().Player->Data->Info->Locksmith->GetSafe(0));
  const Json record = server.Record(QorvUserManager::LocalPlayerHandleID());
  EXPECT_EQ(record["Challenges"]["m_completedQuests"].Items().size(), 1u);

  // The victory was an achievement, too.
  const int32_t gold = Game().Player->GoldBalance();
  Vector2 collect;
  for (int times = 0; times < 2; ++times) {
    TestScreen(TownHUDUI::Instance()).Press("Missions");
    TestGameServer::Pass(1);
    const TestScreen missions(MainUICanvas::Instance()->Owner().GetInChildren<MissionsUI>());
    missions.Press("Tabs/Achievements/Other");
    TestGameServer::Pass(1);
    if (times == 0) {
      const auto corners = missions.Find("Right/Collect")->Rect()->Corners();
      collect = ((corners[0] + corners[2]) * 0.5f).XY();
    }
    for (int i = 0; i < 10; ++i) Tap(collect);
    TestGameServer::Pass(5);
    missions.Press("Window/Close");
    TestGameServer::Pass(1);
  }
  EXPECT_EQ(Game().Player->GoldBalance(), gold + 100);
  EXPECT_EQ(server.Log("refused"), std::vector<std::string>());
}

}  // namespace qorv
