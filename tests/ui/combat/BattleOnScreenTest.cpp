// Tests of whole battles with the real content, controlled by touches on the HUD and on the ground.
#include <gmock/gmock.h>

#include <utility>

#include "client/buildings/BuildingViews.h"
#include "client/camera/QorvSimCamera.h"
#include "client/combat/FloatTextWorldPopup.h"
#include "client/input/InputManager.h"
#include "client/sound/AudioManager.h"
#include "client/start/ClientConstants.h"
#include "client/town/TownClientManager.h"
#include "driver/game/TestFingers.h"
#include "engine/content/Content.h"
#include "engine/scene/Scenes.h"
#include "engine/screen/Input.h"
#include "engine/screen/Picture.h"
#include "engine/sound/SoundMixer.h"
#include "engine/view/Camera.h"
#include "engine/view/RayBox.h"
#include "foundation/types/TypeInfo.h"
#include "platform/tasks/Runnable.h"
#include "serialization/json/SerializerBridge.h"
#include "server/battle/TownDefinition.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/combat/GameLogicProcessManager.h"
#include "simulation/combat/deployment/DeploymentGrid.h"
#include "simulation/combat/deployment/DeploymentZone.h"
#include "simulation/combat/powers/CombatPower.h"
#include "simulation/combat/recording/BattleRecording.h"
#include "simulation/combat/recording/DeployCitizenRecord.h"
#include "simulation/combat/recording/InputRecorder.h"
#include "simulation/combat/recording/PowerActivatedRecord.h"
#include "simulation/combat/reports/BattleRecordPvP.h"
#include "simulation/game/GameInstance.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/player/TownArmyList.h"
#include "simulation/ports/TownViewPort.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingData.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/town/grid/GridData.h"
#include "simulation/units/UnitInstance.h"
#include "simulation/units/UnitManager.h"
#include "simulation/units/UnitTemplate.h"
#include "simulation/world/POIData.h"
#include "tests/support/TestScreens.h"
#include "ui/base/boxes/HUDFloatyTxt.h"
#include "ui/combat/BattleSquadEntry.h"
#include "ui/combat/BattleSquadPanel.h"
#include "ui/combat/CombatHUDAbilityButton.h"
#include "ui/combat/CombatHUDUI.h"
#include "ui/combat/DraggableBattleSquadEntry.h"
#include "ui/combat/InWorld_Healthbar.h"
#include "ui/flow/QorvUICentralizer.h"

namespace qorv {
namespace {

struct BattleOnScreenTest : testing::Test, TownViewPort, TestFingers {
  TestGame game{"Trained"};
  TownDefinition hamlet = TownDefinition::Load("content", "Hamlet");
  GameInstance& fight = game.Game();
  CombatManager& combat = *fight.Combat;
  QorvUICentralizer& flow = *SceneObject::New("Flow")->Add<QorvUICentralizer>();
  TestScreen seen = game.Open("CombatHUDUI");
  CombatHUDUI& hud = *seen.Get<CombatHUDUI>();
  Ref<SceneObject> eye = SceneObject::Clone(*Content::Load<SceneObject>("Game/GameCamera"));

  BattleOnScreenTest() {
    SceneObject* ground = SceneObject::New("Ground");
    ground->SetTag(std::string(ClientConstants::TAG_TOWN));
    ground->SetLayer(ClientConstants::LAYERMASK_TOWN);
    ground->SetPosition({0, -1, 0});
    ground->Add<RayBox>()->SetSize({2000, 2, 2000});
    QorvUICentralizer::StaticType().FindField("m_combatHUD")->Set(&flow, Value(Ref(&hud)));
  }
  TownMode Mode() const override { return TownMode::SupplyRun; }

  static void Frames(int a_count) { TestClock::Frames(a_count, 1.0f / 30); }

  Ref<TownData> MakeTown() { return POIData::MakeTownData(&hamlet.Layout(), &fight, true); }
  // Scouts the town as in a tutorial, which requires no server. Uses the player's army if a_army is null.
  void Scout(Ref<TownArmyList> a_army = nullptr) {
    TownInstance::LoadNewTown(fight, MakeTown());
    const POIData& layout = hamlet.Layout();
    Location place;
    place.Type = Location::LOCATIONTYPE::TUTORIAL;
    place.Name = hamlet.Name();
    place.Tier = layout.Level;
    place.GooRechargeTime = layout.EnergyRechargeTime();
    place.InitialGoo = layout.InitialEnergy();
    place.InitialCombatTime = layout.InitialCombatTime();
    place.MinVictoryStars = layout.MinStarsForVictory();
    place.TownArmyOverride = std::move(a_army);
    combat.SetLocation(place);
    flow.InitEnergyBar();
    flow.CombatSelected(place);
    Frames(30);
  }

  // The replay starts automatically.
  void WatchAgain() {
    const std::string record = SerializerBridge::ToJson(Ref<BattleRecording>(fight.Input->Recording()));
    for (const char* sequence : {"EndOfCombatSequence", "SharedEndOfCombatSequence", "DestroyBuildingsAsyncCR"}) {
      Runnable::Cancel(sequence);  // they would open the summary
    }
    combat.FinalCombatCleanup();
    flow.CleanupCombatHUD();
    flow.ShowTheCombatHUD(true);
    fight.Input->SetRecording(SerializerBridge::FromJson(record).GetObject<BattleRecording>());
    fight.Input->PreparePlayback(nullptr, MakeTown());
  }

  // Deploys the first unit at a_place. Returns the button of its power as soon as the power is ready.
  const CombatHUDAbilityButton& ReadyPower(const Vector3& a_place) {
    Scout();
    seen.Press("Scouting/Attack");
    Frames(150);
    combat.Goo = FixedValue(10);
    BringIntoView(a_place);
    const BattleSquadEntry& entry = *hud.GetBattleSquadPanel()->Entries()[0];
    TestScreen(&entry).Press("Card");
    Tap(a_place);
    const CombatPower& power = *entry.AbilityBtnScript()->ActivePower();
    for (int i = 0; i < 2000 && !(power.IsReady() && power.HasSources()); ++i) Frames(1);
    EXPECT_TRUE(power.IsReady() && power.HasSources());
    return *entry.AbilityBtnScript();
  }

  // Taps on the upper left corner of a control, and slips 20 pixels onto the battlefield.
  static void SlipOff(const SceneObject& a_control) {
    const Vector2 corner = a_control.Rect()->Corners()[1].XY();
    const Vector2 to = corner + Vector2(-8, 8);
    std::vector<Visual*> hits;
    Pointers::HitAll(to, hits);
    EXPECT_THAT(hits, testing::IsEmpty());
    Drag(corner + Vector2(6, -6), to);
    Frames(2);
  }

  int32_t StarsSeen() const {
    return seen.IsShown("First/Won") + seen.IsShown("Second/Won") + seen.IsShown("Third/Won");
  }
  // Reads a clock such as "1m 58s" or "9s".
  int32_t SecondsSeen() const {
    int32_t seconds = 0;
    int32_t number = 0;
    for (const char c : seen.Text("Clock/Time")) {
      if (c >= '0' && c <= '9') number = number * 10 + (c - '0');
      if (c == 'm') seconds += std::exchange(number, 0) * 60;
    }
    return seconds + number;
  }
  const TownViewPort::Installation townViewPort{*this};
};

}  // namespace

TEST_F(BattleOnScreenTest, ShowsEnergyStarsAndTimeOfTheFight) {
  // Strong enough to win.
  for (const Ref<CitizenData>& unit : game.Player().Town->AllCitizens) unit->SetLevel(8, fight);
  Scout();
  seen.Press("Scouting/Attack");
  Frames(150);  // until the energy bar has filled
  ASSERT_TRUE(combat.InCombat());
  const Vector3 place = GridData::GridToWorldCoordinatesCentered(14, 3).ToVector();  // behind the town
  BringIntoView(place);
  int32_t stars = 0;
  int quietFrames = 0;
  int sent = 0;
  for (int frame = 0; combat.InCombat() && frame < 9000; ++frame) {
    const Ref<BattleSquadEntry> next = hud.GetBattleSquadPanel()->Entries()[sent % 2];
    if (hud.CanDeductEnergy(next->GetCitizenData()->Template()->DeploymentCost)) {
      if (hud.GetBattleSquadPanel()->Selected() != next) TestScreen(next.Get()).Press("Card");
      const FixedValue before = combat.Goo;
      Tap(place);
      sent += combat.Goo < before ? 1 : 0;
    }
    Frames(1);
    quietFrames = combat.StarsAwarded == stars ? quietFrames + 1 : 0;
    stars = combat.StarsAwarded;
    if (quietFrames % 60 != 59 || !combat.InCombat()) continue;
    ASSERT_EQ(StarsSeen(), stars);
    ASSERT_EQ(seen.Text("Energy/Number"), std::to_string(combat.Goo.ToInt()));
    ASSERT_NEAR(SecondsSeen(), combat.LastCombatLocation().InitialCombatTime - combat.CombatTime() / 30, 1);
  }
  EXPECT_FALSE(combat.InCombat());
  EXPECT_GT(sent, 5);
  EXPECT_EQ(stars, 3);

  WatchAgain();
  Frames(5);
  EXPECT_GT(SecondsSeen(), 100);
  Frames(65);
  ASSERT_TRUE(combat.InCombat());
  seen.Press("Replay/Speed");
  seen.Press("Replay/Speed");  // without waiting in between
  EXPECT_EQ(fight.Logic->FrameRateMultiplier, 4);
  for (int frame = 0; combat.InCombat() && frame < 2000; ++frame) Frames(1);
  EXPECT_FALSE(combat.InCombat());
  EXPECT_EQ(combat.StarsAwarded, 3);
}

TEST_F(BattleOnScreenTest, DraggingACardDeploysItsUnit) {
  Scout();
  seen.Press("Scouting/Attack");
  Frames(150);
  const TestScreen card(hud.GetBattleSquadPanel()->Entries()[0].Get());
  const auto& units = fight.Input->Recording()->m_deployRecords;
  const auto middle = New<DeploymentZone>(IntVector2(-10, -10), IntVector2(10, 10), DeploymentType::Deployable, 10, 0);
  fight.CurrentTown->DeploymentGrid->AddDeploymentZone(middle.Get());
  SlipOff(*card.Find("Card"));
  EXPECT_TRUE(units.empty());

  const Vector3 place = GridData::GridToWorldCoordinatesCentered(14, 3).ToVector();
  BringIntoView(place);
  const Vector2 way = Pixel(place) - card.Find("Card")->Position().XY();
  card.Drag("Card", {0, 20});  // released over the cards
  Frames(2);
  EXPECT_TRUE(units.empty());
  card.Drag("Card", way);
  Frames(2);
  ASSERT_EQ(units.size(), 1u);
  EXPECT_NEAR(units[0]->m_position.x.ToFloat(), place.x, 11);
  EXPECT_NEAR(units[0]->m_position.z.ToFloat(), place.z, 11);
}

TEST_F(BattleOnScreenTest, GreysOutUnitsThatCostTooMuch) {
  game.Player().Info->Army = New<TownArmyList>(TownArmyList::Seats{1, 0, 3});
  UnitManager::Get().FindUnit(1)->DeploymentCost = 6;
  UnitManager::Get().FindUnit(3)->DeploymentCost = 9;
  Scout();
  seen.Press("Scouting/Attack");
  Frames(150);
  combat.Goo = FixedValue(8);
  hud.SetRemainingDeployEnergy(combat.Goo, true, true);
  const BattleSquadPanel& bar = *hud.GetBattleSquadPanel();
  ASSERT_EQ(bar.Entries().size(), 2u);
  EXPECT_FALSE(bar.Entries()[0]->IsGrayscale());
  EXPECT_TRUE(bar.Entries()[1]->IsGrayscale());

  const Vector3 place = GridData::GridToWorldCoordinatesCentered(14, 3).ToVector();
  BringIntoView(place);
  int dropped = 0;
  As<DraggableBattleSquadEntry>(bar.Entries()[0])->del_unitDropped.Add(nullptr, [&] { ++dropped; });
  for (const Ref<BattleSquadEntry>& entry : bar.Entries()) {
    const TestScreen card(entry.Get());
    card.Drag("Card", Pixel(place) - card.Find("Card")->Position().XY());
    Frames(15);
    EXPECT_EQ(fight.Input->Recording()->m_deployRecords.size(), 1u);
    EXPECT_EQ(dropped, 1);
    EXPECT_LT(combat.Goo, FixedValue(5));
    EXPECT_TRUE(bar.Entries()[0]->IsGrayscale() && bar.Entries()[1]->IsGrayscale());
    EXPECT_FALSE(flow.UnitBeingDragged());
  }
}

TEST_F(BattleOnScreenTest, ShowsDetailsOfOneUnitAtATime) {
  Scout();
  const TestScreen first(hud.GetBattleSquadPanel()->Entries()[0].Get());
  const TestScreen second(hud.GetBattleSquadPanel()->Entries()[1].Get());
  second.Press("Card/Info");
  EXPECT_TRUE(second.IsShown("Details"));
  first.Press("Card/Info");
  EXPECT_TRUE(first.IsShown("Details"));
  EXPECT_FALSE(second.IsShown("Details"));
}

TEST_F(BattleOnScreenTest, ExplainsLockedUnit) {
  Scout(New<TownArmyLockedList>(*game.Player().Info->Army, 3));
  TestScreen(hud.GetBattleSquadPanel()->Entries()[0].Get()).Press("Card/Lock");
  const TestScreen notice(Scenes::All<HUDFloatyTxt>().at(0));
  EXPECT_EQ(notice.Text("Text"), "Marksman has to take part in this fight");
}

TEST_F(BattleOnScreenTest, ShowsOneMessageAtATime) {
  Scout();
  seen.Press("Scouting/Attack");
  Frames(150);
  const TestScreen unit(hud.GetBattleSquadPanel()->Entries()[0].Get());
  const auto message = [] {
    const auto messages = Scenes::All<HUDFloatyTxt>();
    return messages.size() == 1 ? TestScreen(messages[0]).Text("Text") : std::to_string(messages.size()) + " messages";
  };
  combat.Goo = FixedValue(0);
  unit.Press("Card");
  EXPECT_FALSE(hud.PlayerRequestedAnArmyPlacement(FixedVector3(150, 0, 20)));
  EXPECT_EQ(message(), "Not enough energy");
  unit.Press("Power/CombatHUDAbilityButton");
  EXPECT_EQ(message(), "Nobody who can do that is in the fight.");
  EXPECT_FALSE(hud.PlayerRequestedAnArmyPlacement(FixedVector3(150, 0, 20)));
  EXPECT_EQ(message(), "Not enough energy");
}

TEST_F(BattleOnScreenTest, DisablingTheIconEndsItsDrag) {
  Scout();
  seen.Press("Scouting/Attack");
  Frames(150);
  const BattleSquadPanel& bar = *hud.GetBattleSquadPanel();
  const Vector2 first = TestScreen(bar.Entries()[0].Get()).Find("Card")->Position().XY();
  const Vector2 second = TestScreen(bar.Entries()[1].Get()).Find("Card")->Position().XY();
  Input::FingerDown(1, first);
  Frames(1);
  Input::FingerMove(1, first + Vector2(0, 200));
  Frames(2);
  ASSERT_TRUE(flow.UnitBeingDragged());
  Input::FingerDown(2, second);  // must not change the dragged unit
  Frames(1);
  Input::FingerUp(2, second);
  Frames(1);
  EXPECT_EQ(bar.SelectedIndex(), 0);

  bar.Entries()[0]->Owner().GetInChildren<CitizenDragIcon>()->SetEnabled(false);
  EXPECT_FALSE(flow.UnitBeingDragged());
  Input::FingerUp(1, first);
  Frames(1);
}

TEST_F(BattleOnScreenTest, UsesAPowerWhereItIsDropped) {
  const Vector3 place = GridData::GridToWorldCoordinatesCentered(14, 3).ToVector();
  const CombatHUDAbilityButton& power = ReadyPower(place);
  const BattleSquadPanel& bar = *hud.GetBattleSquadPanel();
  const auto& strikes = fight.Input->Recording()->m_otherInputRecords;
  const TestScreen button(&power);

  button.Drag("", {0, 15});  // released over the controls
  Frames(2);
  EXPECT_TRUE(strikes.empty());
  EXPECT_EQ(bar.SelectedIndex(), -1);
  SlipOff(power.Owner());
  EXPECT_TRUE(strikes.empty());
  EXPECT_EQ(flow.SelectedPowerElement(), &power) << "same effect as a tap";
  const Vector2 target = Pixel(place);
  button.Drag("", target - power.Owner().Position().XY());
  // The camera may have followed the finger.
  const Vector3 ground = InputManager::MousePositionToGroundPosition(target);
  ASSERT_EQ(strikes.size(), 1u);
  const FixedVector3 struck = As<PowerActivatedRecord>(strikes[0])->m_position;
  EXPECT_NEAR(struck.x.ToFloat(), ground.x, 11);
  EXPECT_NEAR(struck.z.ToFloat(), ground.z, 11);
  EXPECT_EQ(struck.y, FixedValue(0));
  EXPECT_EQ(bar.SelectedIndex(), 0);
}

TEST_F(BattleOnScreenTest, AnnouncesReadyPowersOnlyDuringTheFight) {
  AudioManager::Get();
  CombatPower& power = *ReadyPower(GridData::GridToWorldCoordinatesCentered(14, 3).ToVector()).ActivePower();
  TownClientManager* town = SceneObject::New("Town")->Add<TownClientManager>();
  town->SetEnabled(false);  // it would load the player's town
  const TownViewPort::Installation inFront(*this);
  const auto recharge = [&](const char* a_sound) {
    town->m_powerAvailableSound = a_sound;
    power.ReadyHandler()->ResetHandler();
    Frames(2);
    EXPECT_FALSE(power.IsReady());
    for (int i = 0; i < 2000 && !power.IsReady(); ++i) Frames(1);
    EXPECT_TRUE(power.IsReady());
  };
  recharge("Ready");
  EXPECT_THAT(SoundMixer::CallLog(), testing::Contains("play Ready"));
  combat.SetStage(CombatManager::Stage::PostCombat);
  recharge("Late");
  EXPECT_THAT(SoundMixer::CallLog(), testing::Not(testing::Contains("play Late")));
}

TEST_F(BattleOnScreenTest, PowersCannotBeSelectedAfterTheFight) {
  const TestScreen power(&ReadyPower(GridData::GridToWorldCoordinatesCentered(14, 3).ToVector()));
  combat.SetStage(CombatManager::Stage::PostCombat);
  power.Press("");
  EXPECT_FALSE(flow.SelectedPowerElement());
}

TEST_F(BattleOnScreenTest, HidingTheHUDRemovesTargetIndicators) {
  const Vector3 place = GridData::GridToWorldCoordinatesCentered(14, 3).ToVector();
  const Vector2 from = ReadyPower(place).Owner().Position().XY();
  TownClientManager* town = SceneObject::New("Town")->Add<TownClientManager>();
  town->SetEnabled(false);  // it would load the player's town
  town->m_powerArea = SceneObject::NewTemplate("PowerArea");
  const TownViewPort::Installation inFront(*this);
  Input::FingerDown(1, from);
  Frames(1);
  Input::FingerMove(1, Pixel(place));
  Frames(2);
  EXPECT_TRUE(Scenes::Find("PowerArea(Clone)"));
  hud.Owner().SetActive(false);
  Frames(1);
  EXPECT_FALSE(Scenes::Find("PowerArea(Clone)"));
  Input::FingerUp(1, from);
  Frames(1);
}

TEST_F(BattleOnScreenTest, ReplaysShowTheRecordedUnits) {
  Scout();
  BattleSquadPanel& bar = *hud.GetBattleSquadPanel();
  bar.SetCombatType(CombatMode::REPLAY);
  const auto record = New<BattleRecordPvP>();
  CombatHUDUI::PvPReplayRecord = record;
  record->m_citizenIDs = {1, 99, 2, 3};
  record->m_citizenLevels = {1, 1, 1, 1};
  bar.UpdateArmyList();
  Frames(1);
  ASSERT_EQ(bar.Entries().size(), 3u);
  EXPECT_TRUE(bar.Entries()[2]->IsGrayscale());
  const float cell = bar.Entries()[0]->Owner().Rect()->Width();
  EXPECT_EQ(bar.Entries()[0]->Owner().Parent()->Parent()->Rect()->Width(), 4 * cell);

  record->m_citizenIDs = {1, 3};
  bar.UpdateArmyList();
  Frames(1);
  EXPECT_EQ(bar.Entries().size(), 2u);
  CombatHUDUI::PvPReplayRecord = nullptr;
}

TEST_F(BattleOnScreenTest, ShowsHealthAndDamageOfUnits) {
  Scout();
  seen.Press("Scouting/Attack");
  Frames(150);
  const Vector3 place = GridData::GridToWorldCoordinatesCentered(14, 3).ToVector();
  BringIntoView(place);
  TestScreen(hud.GetBattleSquadPanel()->Entries()[0].Get()).Press("Card");
  Tap(place);
  Frames(3);
  ASSERT_FALSE(fight.CurrentTown->Attackers().empty());
  const Ref<UnitInstance> unit = fight.CurrentTown->Attackers().front();
  EXPECT_TRUE(Scenes::All<InWorld_Healthbar>().empty());
  unit->CommitFinalDamage(nullptr, unit->MaxHP() * 3 / 10, false);
  Frames(1);
  ASSERT_EQ(Scenes::All<InWorld_Healthbar>().size(), 1u);
  const TestScreen bar(Scenes::All<InWorld_Healthbar>().front());
  EXPECT_NEAR(bar.Find("Bar/Fill")->Get<Picture>()->FillAmount(), 0.7f, 0.01f);

  CombatManager::s_floatingTextEnabled = true;  // can be enabled by customer service
  unit->IsInvulnerable = false;                 // units are invulnerable until they have landed
  for (const int32_t damage : {11, 12, 13, 14}) unit->ApplyDamage(nullptr, damage, nullptr);
  Frames(5);
  const std::vector<FloatTextWorldPopup*> texts = Scenes::All<FloatTextWorldPopup>();
  ASSERT_EQ(texts.size(), 4u);
  EXPECT_EQ(TestScreen(texts[0]).Text("Text"), "11");
  const auto drift = [&](size_t a_text) {
    return texts[a_text]->Owner().Position().x - texts[0]->Owner().Position().x;
  };
  EXPECT_GT(drift(1), 1);  // the texts do not overlap
  EXPECT_LT(drift(2), -1);
  EXPECT_NEAR(drift(3), 0, 0.1f);
  Frames(15);
  EXPECT_TRUE(Scenes::All<FloatTextWorldPopup>().empty());

  unit->Destroy(false, nullptr);
  Frames(30);
  EXPECT_TRUE(Scenes::All<InWorld_Healthbar>().empty());
}

TEST(BattleOnScreen, ShowsTheHealthOfDamagedBuildings) {
  TestGame game("Trained");
  BuildingViews views;
  const BuildingViewPort::Installation installed(views);
  const Ref<BuildingInstance> house = New<BuildingInstance>(BuildingData::CreateBuilding(2, nullptr), &game.Game());
  house->InitializeBuildingObject({0, 0}, false, false);
  ASSERT_TRUE(house->RenderBehavior());
  EXPECT_TRUE(Scenes::All<InWorld_Healthbar>().empty());
  house->HP = house->MaxHP() / 2;
  house->View().OnDamageApplied();
  ASSERT_EQ(Scenes::All<InWorld_Healthbar>().size(), 1u);
  house->View().PrepareForRemove();
  game.Settle();
  EXPECT_TRUE(Scenes::All<InWorld_Healthbar>().empty());
}

}  // namespace qorv
