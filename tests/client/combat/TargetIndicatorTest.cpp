#include "client/combat/TargetIndicatorManager.h"

#include "client/combat/TargetBang.h"
#include "client/effects/AutoReturnToPool.h"
#include "driver/TestClock.h"
#include "engine/content/Content.h"
#include "engine/content/TemplateObject.h"
#include "engine/screen/ScreenRect.h"
#include "foundation/types/TypeInfo.h"
#include "platform/pools/GameObjectPool.h"
#include "simulation/player/CitizenData.h"
#include "simulation/ports/ClientPort.h"
#include "simulation/ports/UnitViewPort.h"
#include "simulation/units/CitizenInstance.h"
#include "tests/simulation/units/TestBattle.h"
#include "ui/base/MainUICanvas.h"

namespace qorv {
namespace {

// A view that only has a position.
class PlainView final : public Component, public CitizenView {
  QORV_TYPE(PlainView, Component)
 public:
  SceneObject* Object() const override { return &Owner(); }
};
QORV_DESCRIBE(PlainView) {}

struct TargetIndicatorTest : testing::Test, ClientPort, UnitViewPort {
  static constexpr int32_t c_marker = 900;
  static constexpr int32_t c_soldier = 1;

  TestClock clock;
  TestBattle battle;
  TargetIndicatorManager* manager = nullptr;
  Ref<UnitInstance> near;
  Ref<UnitInstance> far;

  TargetIndicatorTest() {
    GameObjectPool::OnLoadAsset = [](int32_t a_tid) { return MakeMarker(a_tid); };
    Content::SetFolder("content");
    SceneObject::Clone(*Content::Load<SceneObject>("UI/Base/MainUICanvas"));
    SceneObject* object = SceneObject::New("Indicators");
    object->SetActive(false);
    manager = object->Add<TargetIndicatorManager>();
    TargetIndicatorManager::StaticType().FindField("m_targetBangTID")->Set(manager, Value(c_marker));
    object->SetActive(true);

    battle.AddUnitKind(c_soldier).IsCitizen = true;
    battle.Load();
    battle.StartCombat();
    near = battle.Spawn(c_soldier, TestBattle::Side::Defender, {30, 0, 0});
    far = battle.Spawn(c_soldier, TestBattle::Side::Defender, {-60, 0, 0});
  }
  ~TargetIndicatorTest() override {
    GameObjectPool::ClearAll();
    GameObjectPool::OnLoadAsset = nullptr;
  }
  GameInstance* Game() const override { return battle.game.Get(); }
  InterfaceRef<UnitView> AcquireView(int32_t) override { return SceneObject::New("Unit")->Add<PlainView>(); }
  void ReleaseView(UnitView& a_view) override { Destroy(a_view.Object()); }

  static Ref<SceneObject> MakeMarker(int32_t a_tid) {
    Ref<SceneObject> marker = SceneObject::NewTemplate("TargetBang");
    TemplateID::StaticType().FindField("m_tid")->Set(marker->Add<TemplateID>(), Value(tid(a_tid)));
    marker->MakeRect();
    auto* bang = marker->Add<TargetBang>();
    const Ref<AutoReturnToPool> returning = marker->Add<AutoReturnToPool>();
    returning->SetReturnAfterTime(0.5f);
    TargetBang::StaticType().FindField("m_returnToPool")->Set(bang, Value(returning));
    return marker;
  }

  static TargetBang* Marker() {
    return MainUICanvas::Instance()->OffsetTransform()->Owner().GetInChildren<TargetBang>();
  }
  static SceneObject* Marked() { return Marker() ? Marker()->targetTransform.Get() : nullptr; }
  void Drag(FixedVector3 a_position) {
    manager->NewDraggingInstance(CitizenData(c_soldier, 1));
    manager->NewDraggingPosition(a_position);
  }
  const ClientPort::Installation clientPort{*this};
  const UnitViewPort::Installation unitViewPort{*this};
};

}  // namespace

TEST_F(TargetIndicatorTest, MarksTargetOfDraggedUnit) {
  Drag({20, 0, 0});
  EXPECT_EQ(Marked(), near->ViewTransform());
  manager->NewDraggingPosition({-50, 0, 0});
  EXPECT_EQ(Marked(), far->ViewTransform());
  manager->DraggedOutOfDeploymentZone();
  EXPECT_EQ(Marker(), nullptr);
  clock.Frames(4);
  EXPECT_EQ(Marker(), nullptr);
}

TEST_F(TargetIndicatorTest, MarksNextTargetWhenCurrentOneDies) {
  Drag({20, 0, 0});
  near->Destroy(true, nullptr);
  EXPECT_EQ(Marked(), far->ViewTransform());
}

TEST_F(TargetIndicatorTest, MarkerClosesSoonAfterDeployment) {
  Drag({20, 0, 0});
  manager->DraggingInstancePlaced(true);
  EXPECT_EQ(battle.town->Attackers().size(), 0u);  // the preview unit was removed
  clock.Frames(6);
  ASSERT_TRUE(manager->TargetIndicatorActive());
  manager->PersistTargetBang(true);
  clock.Frames(20);
  ASSERT_TRUE(manager->TargetIndicatorActive());
  manager->PersistTargetBang(false);
  clock.Frames(8);
  EXPECT_EQ(Marker(), nullptr);
  EXPECT_FALSE(manager->TargetIndicatorActive());

  Drag({20, 0, 0});
  manager->DraggingInstancePlaced(false);
  EXPECT_EQ(Marker(), nullptr);
}

TEST_F(TargetIndicatorTest, KeepsMarkerIfDeployedUnitHasSameTarget) {
  Drag({20, 0, 0});
  manager->DraggingInstancePlaced(true);
  const Ref<TargetBang> marker = Marker();
  clock.Frames(4);
  const auto unit = New<CitizenInstance>(New<CitizenData>(c_soldier, 1), *battle.game, -1, false);
  manager->NewUnitPlaced(*unit);
  unit->OnFoundTargetCB.Raise({near, {}});
  clock.Frames(6);
  EXPECT_EQ(Marker(), marker.Get());
  manager->NewUnitPlaced(*unit);
  unit->OnFoundTargetCB.Raise({far, {}});
  EXPECT_EQ(Marked(), far->ViewTransform());
  manager->HandleCombatConcluded();
  EXPECT_EQ(Marker(), nullptr);
}

}  // namespace qorv
