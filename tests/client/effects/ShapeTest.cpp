#include "client/effects/Shape.h"

#include "assets/AssetCacher.h"
#include "client/effects/MeshComponents.h"
#include "client/town/TownClientManager.h"
#include "driver/TestClock.h"
#include "engine/content/Build.h"
#include "engine/view/MeshDrawn.h"
#include "simulation/combat/powers/CombatPowerTemplate.h"
#include "simulation/ports/ClientPort.h"
#include "tests/simulation/units/TestBattle.h"

namespace qorv {
namespace {

using AttachRule = CombatPower::AttachRule;

struct ShapeTest : testing::Test, ClientPort {
  TestClock clock;
  TestBattle battle;
  Ref<CombatPowerTemplate> type = New<CombatPowerTemplate>();
  std::vector<Ref<UnitInstance>> users;

  ShapeTest() {
    battle.AddUnitKind(1);
    battle.Load();
    battle.StartCombat();
    for (int32_t i = 0; i < 3; ++i) users.push_back(battle.Spawn(1, TestBattle::Side::Attacker, {20 * i, 0, 0}));
    SceneObject::New("Town")->Add<TownClientManager>()->m_powerArea = SceneObject::NewTemplate("PowerArea");
  }
  GameInstance* Game() const override { return battle.game.Get(); }

  Ref<CombatPower> Power(int32_t a_cap) {
    type->m_targetCap = a_cap;
    const auto power = New<CombatPower>(type, 1);
    for (const Ref<UnitInstance>& user : users) power->AddSourceToAbility(*user);
    return power;
  }
  const ClientPort::Installation clientPort{*this};
};

}  // namespace

TEST_F(ShapeTest, CreatesCircleForEachUser) {
  CircleShape shape(Power(-1), AttachRule::CenterOnUser, 33);
  ASSERT_EQ(shape.CreateShape().size(), 3u);
  shape.UpdatePosition({20, 0, 50});
  const UserShape& second = shape.ShapeObjects()[1];
  EXPECT_EQ(second.m_shapeObject->LocalScale(), Vector3::One * 6);
  EXPECT_EQ(second.m_shapeObject->Position(), Vector3(20, 0, 0));
  EXPECT_NEAR(second.m_shapeObject->Angles().y, 0, 0.01f);

  users[1]->HP = 0;
  EXPECT_TRUE(shape.HasUsers());
  EXPECT_EQ(shape.ShapeObjects().size(), 2u);
  for (const Ref<UnitInstance>& user : users) user->HP = 0;
  EXPECT_FALSE(shape.HasUsers());
}

TEST_F(ShapeTest, DisconnectedCircleIsShared) {
  const Ref<CombatPower> power = Power(3);
  CircleShape shape(power, AttachRule::Disconnected, 11);
  ASSERT_EQ(shape.CreateShape().size(), 1u);
  shape.UpdatePosition({7, 0, 8});
  EXPECT_EQ(shape.ShapeObjects()[0].m_shapeObject->Position(), Vector3(7, 0, 8));
  users[0]->HP = 0;
  EXPECT_TRUE(shape.HasUsers());
  const Ref<SceneObject> outline = shape.ShapeObjects()[0].m_shapeObject;
  power->ClearSources();
  EXPECT_FALSE(shape.HasUsers());
  clock.Frames(1);
  EXPECT_FALSE(outline);
}

// The fixed-point number that is read from content is not exactly -1.
TEST_F(ShapeTest, RectangleWithoutLengthCrossesTown) {
  const Ref<SceneObject> strip = Build("PowerStrip").Id(RectangleShape::DEPLOYMENT_CENTER_TID);
  AssetCacher::Get().AddToCache(strip.Get(), FlushMethod::NeverFlush);
  RectangleShape shape(Power(0), AttachRule::Disconnected, 22, FixedValue(-1.0f).ToFloat());
  ASSERT_EQ(shape.CreateShape().size(), 1u);
  const float tiles = static_cast<float>(battle.game->CurrentTown->Data->Columns());
  EXPECT_EQ(shape.ShapeObjects()[0].m_shapeObject->LocalScale(), Vector3(2, tiles, 1));
}

TEST_F(ShapeTest, ExtendBoundsRestoresBoxWhenDisabled) {
  const auto mesh = New<Mesh>();
  mesh->SetBox({{0, 1, 0}, {2, 2, 2}});
  SceneObject* object = SceneObject::New("Tree");
  object->SetActive(false);
  object->Add<MeshHolder>()->SetShared(mesh);
  auto* extended = object->Add<ExtendBounds>();
  ExtendBounds::StaticType().FindField("m_boundsOffset")->Set(extended, Value(Vector3(1, 0, -2)));
  for (int i = 0; i < 2; ++i) {
    object->SetActive(true);
    const Bounds box = object->Get<MeshHolder>()->Own()->Box();
    EXPECT_EQ(box.center, Vector3(1, 1, -2));
    EXPECT_EQ(box.extents, Vector3(3, 1, 5));
    object->SetActive(false);
    EXPECT_EQ(object->Get<MeshHolder>()->Own()->Box().extents, Vector3(1, 1, 1));
  }
}

}  // namespace qorv
