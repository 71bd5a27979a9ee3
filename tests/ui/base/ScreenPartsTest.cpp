// Tests of widgets and helpers shared by screens: scrolling, icons and the model camera.
#include <fmt/format.h>
#include <gmock/gmock.h>

#include <array>

#include "assets/AssetCacher.h"
#include "client/combat/UnitOffsetSettings.h"
#include "driver/screens/TouchFaults.h"
#include "engine/animation/Animator.h"
#include "engine/content/Build.h"
#include "engine/content/Content.h"
#include "engine/screen/Display.h"
#include "engine/screen/Picture.h"
#include "engine/screen/PointerEvents.h"
#include "engine/screen/ScreenRect.h"
#include "engine/screen/ScrollView.h"
#include "engine/screen/SizeHint.h"
#include "engine/screen/Visual.h"
#include "engine/view/Camera.h"
#include "foundation/types/Describe.h"
#include "simulation/ports/BuildingViewPort.h"
#include "simulation/town/buildings/BuildingManager.h"
#include "simulation/units/TowerDataTemplate.h"
#include "simulation/units/UnitManager.h"
#include "simulation/units/UnitTemplate.h"
#include "tests/support/TestScreens.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/UIRenderTextureCamera.h"
#include "ui/base/UIUtils.h"
#include "ui/base/icons/ImageSwapper.h"
#include "ui/base/icons/SpriteDisplayData.h"
#include "ui/base/icons/UITokenModel.h"
#include "ui/base/layout/ScrollRectUtils.h"

namespace qorv {
namespace {

struct ScreenPartsTest : testing::Test {
  TestGame game;
};

// Fingertips often miss small buttons by a few units.
TEST_F(ScreenPartsTest, SmallButtonsReactBesideTheirEdges) {
  struct Case {
    const char* tree;
    const char* button;
    int width;
    int height;
  };
  constexpr Case c_cases[] = {
      {R"({"use": "@Stock/IconButton"})", "", 64, 64},
      {R"({"use": "@Stock/PageTab"})", "Other", 100, 64},
      {R"({"use": "@Stock/AmountBar"})", "Add", 64, 50},
      {R"({"use": "@UI/Combat/BattleSquadEntry", "set": {"#Card/Info.active": true}})", "Card/Info", 50, 58}};
  for (const Case& each : c_cases) {
    const TestScreen screen = game.OpenTree(each.tree);
    const SceneObject* button = screen.Find(each.button);
    const std::array<Vector3, 4> corners = button->Rect()->Corners();
    const auto reach = [&](Vector2 a_direction) {
      int count = 0;
      for (int i = -50; i < 50; ++i) {
        std::vector<Visual*> hits;
        Pointers::HitAll(((corners[0] + corners[2]) * 0.5f).XY() + a_direction * static_cast<float>(i), hits);
        if (!hits.empty() && hits[0]->Owner().IsInside(button)) ++count;
      }
      return count;
    };
    EXPECT_GE(reach({1, 0}), each.width) << each.tree;
    EXPECT_GE(reach({0, 1}), each.height) << each.tree;
    DestroyNow(screen.Top());
  }
}

// EveryScreenTest searches all screens for these faults.
TEST_F(ScreenPartsTest, FindsButtonsThatReactTooCloseToOthers) {
  struct Case {
    int gap;
    const char* icon;
    const char* fault;
  };
  constexpr Case c_cases[] = {{6, "Gear", "reacts to touches on"},
                              {8, "Gear", ""},
                              {24, "Bin", "reacts to touches less than 2 mm beside"},
                              {26, "Bin", ""},
                              {24, "Gold", "reacts to touches less than 2 mm beside"}};
  for (const Case& each : c_cases) {
    const TestScreen row = game.OpenTree(fmt::format(
        R"({{"name": "Row", "parts": [{{"type": "RowLayout", "spacing": {}}}], "children": [
            {{"use": "@Stock/IconButton", "name": "First"}},
            {{"use": "@Stock/IconButton", "name": "Second", "set": {{"#Icon/Picture.sprite": "@Icons/{}"}}}}]}})",
        each.gap, each.icon));
    TestClock::Frames(2);
    const std::vector<CoveredContent> found = FindTouchFaults();
    const std::string fault = found.empty() ? "" : found[0].fault;
    EXPECT_EQ(fault.empty(), std::string_view(each.fault).empty()) << each.gap << " beside " << each.icon;
    EXPECT_THAT(fault, testing::HasSubstr(each.fault));
    DestroyNow(row.Top());
  }
}

TEST_F(ScreenPartsTest, ScrollsListToItem) {
  const TestScreen list = game.OpenTree(R"({"use": "@Stock/List", "rect": {"size": [300, 205]}})");
  ScrollView* scroll = list.Get<ScrollView>();
  std::vector<SceneObject*> rows;
  for (int i = 0; i < 10; ++i) {
    rows.push_back(SceneObject::New("Row", &scroll->Content()->Owner()));
    rows.back()->Add<SizeHint>()->SetPreferredHeight(80);
  }
  game.Settle();
  const auto topOf = [&](const SceneObject* a_row) {
    return scroll->Owner().PointToLocal(a_row->Rect()->Corners()[1]).y;
  };
  const float top = scroll->Owner().PointToLocal(scroll->View().Corners()[1]).y;
  ScrollRectUtils::ScrollRectToTopCenterItem(scroll, rows[4]->Rect(), 20, 0);
  TestClock::Frames(1);
  EXPECT_NEAR(topOf(rows[4]), top - 20, 0.1f);
  ScrollRectUtils::ScrollRectToTopCenterItem(scroll, rows[9]->Rect(), 20, 0);  // limited by the end of the list
  EXPECT_NEAR(scroll->Position().y, 0, 0.001f);

  ScrollRectUtils::ScrollRectToTopCenterItem(scroll, rows[0]->Rect(), 0, 0.5f);
  TestClock::Frames(2);
  EXPECT_GT(scroll->Position().y, 0.1f);
  EXPECT_LT(scroll->Position().y, 0.9f);
  TestClock::Frames(4);
  EXPECT_NEAR(topOf(rows[0]), top, 0.1f);
  EXPECT_EQ(ScrollRectUtils::EaseInCubic(1, {1, 0, 0}, {8, 0, 0}, 2), Vector3(2, 0, 0));

  // Has no effect while all rows fit into the view, also not after a rotation.
  scroll->Place().SetSizeDelta({300, 1000});
  TestClock::Frames(2);
  ScrollRectUtils::ScrollRectToTopCenterItem(scroll, rows[0]->Rect(), 20, 0);
  Display::SetSize(640, 1136);
  scroll->Place().SetSizeDelta({300, 205});
  TestClock::Frames(9);
  EXPECT_EQ(scroll->Position().y, 1);
}

TEST_F(ScreenPartsTest, SetActiveChangesOwnFlagOnly) {
  SceneObject* parent = SceneObject::New("Parent");
  SceneObject* child = SceneObject::New("Child", parent);
  parent->SetActive(false);
  UIUtils::SetActive(child, false);
  EXPECT_FALSE(child->Active());
  UIUtils::SetActive(Ref<SceneObject>(), true);
  UIUtils::SetTrigger(nullptr, "Any");
  Animator* animator = parent->Add<Animator>();
  UIUtils::SetBool(animator, "Any", true);
  EXPECT_FALSE(UIUtils::GetBool(animator, "Any"));
}

TEST(IconsTest, AreFoundByTemplateId) {
  TestClock clock;
  const Ref<SpriteDisplayData> data = DataAsset::Create<SpriteDisplayData>();
  const Ref<Sprite> sprite = Sprite::Make(Texture::Make(64, 32));
  SpriteDisplayData::StaticType().FindField("m_uiSprite")->Set(data.Get(), Value(sprite));
  Content::Add("Test/Gold", 99, data);
  EXPECT_EQ(SpriteHelpers::CreateSprite(sprite->Picture())->Part().width, 64);
  Picture* picture = SceneObject::New("Picture")->Add<Picture>();
  SpriteDisplayData::UpdateImage(picture, 99);
  EXPECT_EQ(picture->GetSprite(), sprite);
  SpriteDisplayData::UpdateImage(picture, 0);
  EXPECT_EQ(picture->GetSprite(), sprite);
  SpriteDisplayData::UpdateImage(picture, 98);
  EXPECT_FALSE(picture->GetSprite());
  int calls = 0;
  SpriteDisplayData::GetIconAsync(99, [&](SpriteDisplayData* a_data) { calls += a_data == data.Get(); });
  EXPECT_EQ(calls, 1);  // already cached
  SpriteDisplayData::GetIconAsync(0, [&](SpriteDisplayData* a_data) { calls += !a_data; });
  EXPECT_EQ(calls, 2);

  ImageSwapper* swapper = picture->Owner().Add<ImageSwapper>();
  swapper->targetImage = picture;
  swapper->images = {nullptr, nullptr, sprite};
  swapper->SetCurrentIndex(7);
  EXPECT_EQ(swapper->currentIndex(), 2);
  EXPECT_EQ(picture->GetSprite(), sprite);
  swapper->SetCurrentIndex(-5);
  EXPECT_FALSE(picture->Enabled());
}

}  // namespace

// Stands in for the town's view of a building.
class TestBuildingView final : public Component, public BuildingView {
  QORV_TYPE(TestBuildingView, Component)
 public:
  SceneObject* Object() const override { return &Owner(); }
};
QORV_DESCRIBE(TestBuildingView) {}

namespace {

struct ModelCameraTest : testing::Test, BuildingViewPort {
  const Installation installed{*this};
  InterfaceRef<BuildingView> AcquireView(int32_t /*a_prefabID*/) override {
    SceneObject* view = SceneObject::New("Tower");
    Offset(*view);
    return view->Add<TestBuildingView>();
  }
  void ReleaseView(BuildingView& /*a_view*/, int32_t /*a_prefabID*/) override {}

  static void Offset(SceneObject& a_model) {
    auto* offsets = a_model.Add<UnitOffsetSettings>();
    offsets->m_newUnitOffset = {1, 0, 0};
    offsets->m_inspectionUnitPositionOffset = {2, 0, 0};
  }
  // Returns the name of the model at an attach point and its x offset.
  std::string At(const char* a_name) const {
    const SceneObject* point = models.Owner().FindChild(a_name);
    if (!point->Active() || point->ChildCount() == 0) return "";
    return point->Child(0)->Name() + std::to_string(static_cast<int>(point->Child(0)->LocalPosition().x));
  }
  bool IsActive(const char* a_name) const { return models.Owner().FindChild(a_name)->Active(); }
  // Adds a template to the asset cache.
  static void Cache(const char* a_name, int a_tid) {
    const Ref<SceneObject> model = Build(a_name).Id(a_tid);
    Offset(*model);
    AssetCacher::Get().AddToCache(model.Get(), FlushMethod::NeverFlush);
  }

  TestGame game{"Trained"};
  UIRenderTextureCamera& models =
      *SceneObject::Clone(*Content::Load<SceneObject>("Game/UIRenderTextureCamera"))->Get<UIRenderTextureCamera>();
  Camera& camera = *models.Get<Camera>();
};

TEST_F(ModelCameraTest, RendersOnlyWhileViewIsSetUp) {
  EXPECT_EQ(UIRenderTextureCamera::Instance(), &models);
  EXPECT_FALSE(camera.Enabled());
  EXPECT_FALSE(models.SetupUnitView(static_cast<const UnitTemplate*>(nullptr), false, false, false));
  EXPECT_TRUE(camera.Enabled());
  models.CleanUp();
  EXPECT_FALSE(camera.Enabled());
}

TEST_F(ModelCameraTest, RestoresKeptViewAfterCleanUp) {
  int shown = 0;
  const auto setUp = [&] {
    ++shown;
    models.SetupUnitView(static_cast<const UnitTemplate*>(nullptr), false, false, false);
  };
  models.SetPersistentView(setUp);
  EXPECT_EQ(shown, 1);
  models.ShowArtifact(true, false, Enums::RARITY::COMMON, {});
  models.SetPersistentView(setUp);
  EXPECT_EQ(shown, 1);
  models.CleanUp();
  EXPECT_EQ(shown, 2);
  models.SetPersistentView(nullptr);
  EXPECT_FALSE(camera.Enabled());
  models.ShowArtifact(true, false, Enums::RARITY::COMMON, {});
  models.SetPersistentView(nullptr);  // the screen below closes; the artifact stays visible
  EXPECT_TRUE(camera.Enabled());
}

TEST_F(ModelCameraTest, ShowsTowerWithSecondaryUnit) {
  Cache("InTown", 81);
  Cache("InBattle", 82);
  const Ref<UnitTemplate> unit = UnitManager::Get().FindUnit("Brawler");
  unit->TownPrefabID = 81;
  unit->CombatPrefabID = 82;
  const Ref<TowerDataTemplate> tower = BuildingManager::Get().GetTowers().front();
  tower->m_secondaryUnitType = TowerDataTemplate::SecondaryUnitType::UNIT;
  tower->m_secondaryUnitID = unit->UnitTemplateID;
  EXPECT_TRUE(models.SetupUnitView(tower.Get(), true, false));
  EXPECT_EQ(At("Model"), "Tower1");
  EXPECT_EQ(At("Second"), "InTown(Clone)2");
  EXPECT_TRUE(models.SetupUnitView(unit.Get(), false, false, false));
  EXPECT_NE(At("Model"), "Tower1");
  EXPECT_EQ(At("Second"), "");
}

TEST_F(ModelCameraTest, ShowingMascotCancelsDelayedHiding) {
  Cache("Mascot", 88);
  UIRenderTextureCamera::StaticType().FindField("m_DidiTID")->Set(&models, Value(88));
  models.ShowDidi(true, 0, false, false);
  EXPECT_TRUE(models.DidiLoaded() && camera.Enabled() && IsActive("Mascot"));
  EXPECT_TRUE(camera.Target());  // not rendered to the display
  models.ShowDidi(false, 2, false, false);
  EXPECT_FALSE(camera.Enabled());
  models.ShowDidi(true, 0, false, false);
  TestClock::Frames(20);
  EXPECT_TRUE(IsActive("Mascot"));  // the second call cancelled the delayed hiding
}

TEST_F(ModelCameraTest, RendersArtifactIntoTexture) {
  models.ShowArtifact(true, false, Enums::RARITY::COMMON, {});
  EXPECT_TRUE(camera.Enabled() && camera.Target());
}

}  // namespace
}  // namespace qorv
