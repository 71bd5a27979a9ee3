// Tests of the labels over units and buildings during a fight.
#include "engine/content/Content.h"
#include "engine/scene/Scenes.h"
#include "engine/screen/Display.h"
#include "engine/screen/Picture.h"
#include "engine/screen/ScreenRect.h"
#include "engine/view/Camera.h"
#include "simulation/player/CitizenData.h"
#include "tests/ui/combat/TestCombatHud.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/UIManager.h"
#include "ui/combat/CombatTimerUI.h"
#include "ui/combat/InWorld_BuildingNameplate.h"
#include "ui/combat/InWorld_CombatDragInfo.h"
#include "ui/combat/InWorld_Healthbar.h"
#include "ui/hud/ResourceBarPanel.h"
#include "ui/hud/ResourceHUD.h"

namespace qorv {
namespace {

struct InWorldTest : testing::Test {
  TestCombatHud test;
  Ref<SceneObject> unit = SceneObject::New("Unit");

  InWorld_Healthbar& OpenBar(HealthBarType a_type) {
    auto* bar = UIManager::Get().OpenUI<InWorld_Healthbar>(test.client->UISettings()->HealthbarTID());
    bar->ShowHealthBar(unit.Get(), a_type, 3, Enums::RARITY::COMMON);
    test.Frames(10);
    return *bar;
  }
  static float Fill(const InWorld_Healthbar& a_bar) {
    return TestScreen(&a_bar).Find("Bar/Fill")->Get<Picture>()->FillAmount();
  }
  // Opens the nameplate of a building at the unit's position.
  const InWorld_BuildingNameplate& OpenNameplate() {
    SceneObject::New("Camera")->Add<Camera>()->main = true;
    auto* plate = UIManager::Get().OpenUI<InWorld_BuildingNameplate>(test.client->UISettings()->BuildingNameplateTID());
    plate->followTransform = unit;
    return *plate;
  }
  // Moves the building, and returns where its nameplate is displayed.
  Rect Place(const InWorld_BuildingNameplate& a_plate, Vector3 a_at) {
    unit->SetPosition(a_at);
    test.Frames(2);
    const auto corners = a_plate.Owner().Rect()->Corners();
    return Rect::FromCorners(corners[0].XY(), corners[2].XY());
  }
  static constexpr Vector3 c_top{0, 5.7f, 10};  // just below the upper edge of the display
};

}  // namespace

TEST_F(InWorldTest, ShowsStarBuildingHealthAfterFirstDamage) {
  InWorld_Healthbar& bar = OpenBar(HealthBarType::StarBuilding);
  const TestScreen seen(&bar);
  EXPECT_TRUE(seen.IsShown("Star"));
  EXPECT_FALSE(seen.IsShown("Bar"));
  bar.SetFill(0.4f, 40);
  EXPECT_EQ(seen.Text("Bar/Number"), "40");
  for (int frame = 0; frame < 35; ++frame) {
    test.Frames(1);
    EXPECT_GE(Fill(bar), 0.4f);  // never below the final value
  }
  EXPECT_EQ(Fill(bar), 0.4f);
  test.Frames(1);
}

TEST_F(InWorldTest, ClosesTheHealthBarWithItsUnit) {
  const Ref<InWorld_Healthbar> bar = &OpenBar(HealthBarType::EnemyUnit);
  bar->SetFillDirect(0, 0);
  EXPECT_TRUE(bar->Running());
  DestroyNow(unit);
  test.Frames(20);
  EXPECT_FALSE(bar && bar->Running());
}

TEST_F(InWorldTest, KeepsNameplateInSightWhileScouting) {
  const InWorld_BuildingNameplate& plate = OpenNameplate();
  const auto place = [&](Vector3 a_at) { return Place(plate, a_at); };
  EXPECT_GT(place(c_top).Max().y, Display::Height()) << "at home, it stays at its building";

  test.Scout(Location::LOCATIONTYPE::SUPPLYRUN);
  EXPECT_LT(place(c_top).Max().y, test.seen.Find("Top/Clock")->Rect()->Corners()[0].y);
  EXPECT_GT(place({-10, 0, 10}).x, 0);
  EXPECT_LT(place({10, 0, 10}).Max().x, Display::Width());
  EXPECT_NEAR(place({1, 0, 10}).Center().x, Display::Width() * 0.55f, 5);

  test.Scout(Location::LOCATIONTYPE::PVPTOWNS);
  const TestScreen countdown(test.hud->TimerUI().Get());
  EXPECT_LT(place(c_top).Max().y, countdown.Find("Clock")->Rect()->Corners()[0].y);
}

TEST_F(InWorldTest, KeepsNameplateBelowResourceBarsAtHome) {
  const Ref<SceneObject> tree = Content::Load<SceneObject>("UI/Hud/ResourceHUD");
  SceneObject::Clone(*tree, &MainUICanvas::Instance()->Owner());
  test.Frames(1);
  const SceneObject& gold = ResourceHUD::Get().GetResourceBar(Enums::RTYPE::GOLD)->Owner();
  const InWorld_BuildingNameplate& plate = OpenNameplate();
  EXPECT_LT(Place(plate, c_top).Max().y, gold.Rect()->Corners()[0].y);
  EXPECT_GT(Place(plate, {0, 12, 10}).y, Display::Height()) << "it leaves the display with its building";
}

TEST_F(InWorldTest, KeepsNameplateFromSidesOfDisplayAtHome) {
  const InWorld_BuildingNameplate& plate = OpenNameplate();
  EXPECT_GT(Place(plate, {-10, 0, 10}).x, 0);
  EXPECT_LT(Place(plate, {10, 0, 10}).Max().x, Display::Width());
  EXPECT_LT(Place(plate, {-20, 0, 10}).Max().x, 0) << "it leaves the display with its building";
}

TEST_F(InWorldTest, LabelsOnlyTheLastDeployedUnit) {
  const auto open = [&] {
    auto* info = UIManager::Get().OpenUI<InWorld_CombatDragInfo>(test.client->UISettings()->CombatDragInfoTID());
    info->Init(test.fight.squad[0].Get(), Vector3{10, 0, 10}, true, true);
    return Ref(info);
  };
  const Ref<InWorld_CombatDragInfo> first = open();
  test.Frames(1);
  EXPECT_EQ(TestScreen(first.Get()).Text("Cost/Number"), "2");
  const Ref<InWorld_CombatDragInfo> second = open();
  test.Frames(1);
  EXPECT_FALSE(first);
  ASSERT_TRUE(second);
  test.Frames(90);
  EXPECT_FALSE(second);
}

TEST_F(InWorldTest, ReturnsEnergyLabelsToTheirPool) {
  test.flow->EmitEnergyGain(3, {20, 0, 10});
  const InWorld_GooGain* gain = nullptr;
  for (const SceneObject* root : Scenes::Roots()) {
    if (const auto* found = root->Get<InWorld_GooGain>()) gain = found;
  }
  ASSERT_TRUE(gain);
  test.Frames(15);
  EXPECT_EQ(TestScreen(gain).Text("Number"), "+3");
  test.Frames(15);
  EXPECT_FALSE(gain->Owner().Shown());
}

TEST_F(InWorldTest, ShowsStarTextsAgainInTheNextFight) {
  test.Scout(Location::LOCATIONTYPE::SUPPLYRUN);
  for (int fight = 0; fight < 2; ++fight) {
    test.hud->ShowStarText(0);
    test.Frames(15);
    EXPECT_EQ(test.seen.Text("StarTexts/Text"), "First star!");
    test.Frames(60);
    EXPECT_FALSE(test.seen.IsShown("StarTexts/Text"));
    test.hud->Owner().SetActive(false);
    test.hud->Owner().SetActive(true);
  }
}

}  // namespace qorv
