#include "client/combat/TintCurveBehaviour.h"

#include "client/buildings/BuildingRenderBehavior.h"
#include "client/combat/TintCurveManager.h"
#include "driver/TestClock.h"
#include "engine/content/Content.h"
#include "engine/scene/SceneObject.h"
#include "engine/view/MeshDrawn.h"

namespace qorv {
namespace {

// Uses the shipped tint curves. "Stun" has a higher priority than "Shielded"; both are active until they are stopped.
struct TintCurveTest : testing::Test {
  TestClock clock;
  TintCurveBehaviour* tint = nullptr;
  MeshDrawn* coat = nullptr;

  TintCurveTest() {
    Content::SetFolder("content");
    SceneObject::Clone(*Content::Load<SceneObject>("Looks/Tints"));
    SceneObject* model = SceneObject::Clone(*Content::Load<SceneObject>("Looks/Units/Brawler"));
    tint = model->Get<TintCurveBehaviour>();
    coat = model->FindChild("Model")->FindChild("Coat")->Get<MeshDrawn>();
  }
  void Seconds(double a_seconds) { clock.Frames(static_cast<int>(a_seconds * 8)); }
  float Amount() const { return coat->GetOverrides().GetNumber("_tintAmount"); }
  Color Shown() const { return coat->GetOverrides().GetColor("_tintColor"); }
  Color ColorOf(const char* a_name) const { return TintCurveManager::Get().GetCurve(a_name)->GetTintColor(); }
};

}  // namespace

TEST_F(TintCurveTest, ResumesCurveAfterOneWithHigherPriority) {
  tint->SetActiveCurve("Shielded", -1);
  Seconds(0.5);
  EXPECT_EQ(Shown(), ColorOf("Shielded"));
  tint->SetActiveCurve("Stun", -1);
  Seconds(3);
  EXPECT_EQ(Shown(), ColorOf("Stun"));
  EXPECT_GT(Amount(), 0);
  tint->StopTintCurveByName("Stun");
  EXPECT_EQ(Shown(), ColorOf("Shielded"));
  EXPECT_EQ(tint->DeltaTime(), 0);
  tint->StopTintCurveByName("Shielded");
  EXPECT_TRUE(coat->GetOverrides().Empty());
}

TEST_F(TintCurveTest, SuspendsOnlyCurvesWithoutDuration) {
  tint->SetActiveCurve("Stun", -1);
  tint->SetActiveCurve("HealthUp", 1);
  tint->SetActiveCurve("Shielded", -1);
  EXPECT_FALSE(tint->IsTintCurvePlayingOrSuspended("HealthUp"));
  EXPECT_TRUE(tint->IsTintCurvePlayingOrSuspended("Shielded"));
  EXPECT_EQ(Shown(), ColorOf("Stun"));
  tint->StopTintCurveByName("Shielded");  // currently suspended
  EXPECT_EQ(Shown(), ColorOf("Stun"));
  tint->StopTintCurveByName("Stun");
  EXPECT_TRUE(coat->GetOverrides().Empty());
}

TEST_F(TintCurveTest, StopsCurveThatWasRequestedTwice) {
  tint->SetActiveCurve("SetBonus", -1);
  tint->SetActiveCurve("Stun", 0.25f);  // suspends it
  tint->SetActiveCurve("SetBonus", -1);
  Seconds(1);
  EXPECT_EQ(Shown(), ColorOf("SetBonus"));
  tint->StopTintCurveByName("SetBonus");
  EXPECT_TRUE(coat->GetOverrides().Empty());
}

TEST_F(TintCurveTest, ExtendsContinuousCurvesAndRestartsOthers) {
  tint->SetActiveCurve("SetBonus", 1);  // a continuous curve
  Seconds(0.75);
  tint->SetActiveCurve("SetBonus", 1);
  Seconds(0.75);
  EXPECT_TRUE(tint->IsTintCurvePlayingOrSuspended("SetBonus"));
  Seconds(0.625);
  EXPECT_FALSE(tint->IsTintCurvePlayingOrSuspended("SetBonus"));

  tint->SetActiveCurve("HealthUp", 1);
  Seconds(0.5);
  tint->SetActiveCurve("HealthUp", 1);
  EXPECT_EQ(tint->DeltaTime(), 0);
  tint->SetActiveCurve("Nobody knows it", 1);
  EXPECT_EQ(Shown(), ColorOf("HealthUp"));
}

TEST_F(TintCurveTest, LimitsFlashesOfBuildings) {
  SceneObject* house = SceneObject::Clone(*Content::Load<SceneObject>("Looks/Building"));
  auto* view = house->Get<BuildingRenderBehavior>();
  int flashes = 0;
  for (int blow = 0; blow < 16; ++blow) {
    view->StartTintCurve("Hit", 0.2f);
    if (view->TintCurve()->IsTintCurvePlayingOrSuspended("Hit") && view->TintCurve()->DeltaTime() == 0) ++flashes;
    clock.Frames(1);
  }
  EXPECT_EQ(flashes, 4);  // in two seconds
}

}  // namespace qorv
