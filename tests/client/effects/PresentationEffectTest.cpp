#include "client/effects/EffectViews.h"
#include "client/effects/QorvEffect.h"
#include "client/effects/TravellingEffects.h"
#include "driver/TestClock.h"
#include "engine/animation/Animator.h"
#include "engine/content/TemplateObject.h"
#include "engine/view/LineDrawn.h"
#include "foundation/types/TypeInfo.h"
#include "platform/pools/GameObjectPool.h"
#include "simulation/effects/CombatEffectParticipant.h"
#include "simulation/effects/CombatEffectsHelper.h"
#include "simulation/effects/presentation/CombatPresentationData.h"
#include "simulation/effects/presentation/DelayedEffectManager.h"
#include "simulation/effects/results/CombatResultRecords.h"
#include "simulation/effects/status/Stunned.h"
#include "simulation/effects/targets/TargetSelectCombatResultData.h"
#include "simulation/effects/targets/TargetSelectionRecords.h"
#include "simulation/effects/timing/CombatResultEffectInfo.h"
#include "tests/simulation/effects/TestEffect.h"
#include "tests/simulation/units/TestBattle.h"

namespace qorv {
namespace {

using Kind = PresentationEffectInfo::EffectType;

constexpr int32_t c_shot = 801;
constexpr int32_t c_landing = 802;
constexpr int32_t c_hit = 803;
constexpr int32_t c_beam = 804;  // has a LineDrawn
constexpr int32_t c_dome = 805;  // has a fade-out animation of 0.25 s

struct PresentationEffectTest : testing::Test {
  TestClock clock;
  TestBattle battle;
  EffectViews views;
  Ref<GameEventParticipant> participant = New<GameEventParticipant>();
  Ref<PresentationEffectInfo> info = New<PresentationEffectInfo>("Test", 0, 0);
  Ref<CombatEffect> effect;

  PresentationEffectTest() {
    GameObjectPool::OnLoadAsset = [](int32_t a_tid) { return MakeEffect(a_tid); };
    battle.AddUnitKind(1);
    battle.Load();
    battle.StartCombat();
    participant->Game = battle.game.Get();
  }
  ~PresentationEffectTest() override {
    effect = nullptr;
    GameObjectPool::ClearAll();
    GameObjectPool::OnLoadAsset = nullptr;
  }

  static Ref<SceneObject> MakeEffect(int32_t a_tid) {
    const Ref<SceneObject> made = SceneObject::NewTemplate(std::to_string(a_tid));
    TemplateID::StaticType().FindField("m_tid")->Set(made->Add<TemplateID>(), Value(tid(a_tid)));
    auto* root = made->Add<QorvEffect>();
    if (a_tid == c_beam) {
      const std::vector<Ref<LineDrawn>> lines{made->Add<LineDrawn>()};
      QorvEffect::StaticType().FindField("m_lineRenderers")->Set(root, Value(lines));
    }
    if (a_tid == c_dome) {
      auto* animator = made->Add<Animator>();
      animator->SetGraph(AnimatorGraph::FromText(R"({"parameters": {"Death": "trigger"}, "states": [{"name": "Stay"},
          {"name": "Go"}], "transitions": [{"to": "Go", "when": "Death", "fade": 0.25}]})"));
      const std::vector<Ref<Animator>> animators{animator};
      QorvEffect::StaticType().FindField("m_animators")->Set(root, Value(animators));
    }
    return made;
  }

  void Play(Kind a_kind) {
    info->m_type = a_kind;
    effect = info->CreateInstance(*participant);
  }
  // Updates the effect like its container does. Returns false when the effect can be destroyed.
  bool Tick() {
    effect->Update();
    return !effect->CanBeDestroyed();
  }
  void Ticks(int a_count) {
    for (int i = 0; i < a_count; ++i) Tick();
  }
  static int Active(int32_t a_tid) {
    const GameObjectPool* pool = GameObjectPool::GetPool(a_tid);
    return pool ? pool->CountActive() : 0;
  }
  static SceneObject* Shown(int32_t a_tid) {
    for (const Ref<SceneObject>& copy : GameObjectPool::GetPool(a_tid)->Instances()) {
      if (copy->Active()) return copy.Get();
    }
    return nullptr;
  }
  Ref<UnitInstance> Spawn(FixedVector3 a_place) { return battle.Spawn(1, TestBattle::Side::Defender, a_place); }
  void From(FixedVector3 a_origin, FixedVector3 a_aim) {
    participant->AddData(New<OriginPositionData>(a_origin));
    participant->AddData(New<TargetPositionData>(a_aim));
  }
  // Creates a description that shows an effect on each target. Returns the id of its collection.
  int32_t ShowHits() {
    constexpr int32_t c_collection = 1;
    info = New<PresentationEffectInfo>("Hits", c_collection, 0);
    info->m_type = Kind::ImpactPoint;
    info->m_pointInfo.m_frameDuration = 1000;
    info->m_impactPointInfo.m_targetImpactPrefabID = c_hit;
    descriptions->Manifest = New<DelayedEffectManager::DelayedEffectManifest>();
    descriptions->Manifest->PresentationEffects = {info};
    return c_collection;
  }
  // Returns the source of the effect.
  Ref<UnitInstance> Launch(CombatResultEffectInfo& a_info, const Ref<CombatEffectLevelResults>& a_results,
                           const Ref<UnitInstance>& a_target) {
    const Ref<UnitInstance> source = battle.Spawn(1, TestBattle::Side::Attacker, {0, 0, 0});
    source->IsLogicStopped = a_target->IsLogicStopped = true;
    CombatEffectsHelper::PlayCombatResultEffect(
        *battle.game->Combat->CreateNewCombatEffectParticipant(a_target.Get(), source.Get()), a_results, a_info, -1);
    return source;
  }
  const Ref<DelayedEffectManager> descriptions = New<DelayedEffectManager>();
  const EffectViewPort::Installation effectViewPort{views};
};

}  // namespace

TEST_F(PresentationEffectTest, ProjectileFliesInArcAndShowsImpact) {
  From({0, 0, 0}, {100, 0, 0});
  participant->AddData(New<PositionSelectTimeData>(PositionSelectTime::Start));
  participant->AddData(New<CombatEffectTimeData>(30));
  info->m_pointInfo.m_effectPrefabID = c_shot;
  info->m_projectileInfo.m_impactLocationPrefabID = c_landing;
  info->m_projectileInfo.m_lobHeightPercent = 0.5f;
  Play(Kind::Projectile);
  Ticks(15);
  const SceneObject* shot = Shown(c_shot);
  EXPECT_EQ(shot->Position(), Vector3(50, 50, 0));
  Ticks(15);
  EXPECT_NEAR(Distance(shot->Position(), {100, 0, 0}), 0, 0.001f);
  EXPECT_EQ(Active(c_landing), 0);
  Tick();
  EXPECT_EQ(Active(c_shot), 0);
  ASSERT_EQ(Active(c_landing), 1);
  EXPECT_EQ(Shown(c_landing)->Position(), Vector3(100, 0, 0));
  clock.Frames(3);  // frames of 1/8 s; the effect lasts 0.5 s
  EXPECT_EQ(Active(c_landing), 1);
  clock.Frames(1);
  EXPECT_EQ(Active(c_landing), 0);
}

TEST_F(PresentationEffectTest, ProjectileWithoutDistanceArrivesImmediately) {
  From({5, 0, 0}, {5, 0, 0});
  participant->AddData(New<PositionSelectTimeData>(PositionSelectTime::Start));
  participant->AddData(New<CombatEffectTimeData>(0));
  info->m_pointInfo.m_effectPrefabID = c_shot;
  info->m_projectileInfo.m_impactLocationPrefabID = c_landing;
  Play(Kind::Projectile);
  Tick();
  EXPECT_EQ(Active(c_shot), 0);
  EXPECT_EQ(Shown(c_landing)->Position(), Vector3(5, 0, 0));
}

TEST_F(PresentationEffectTest, ChainJumpsFromTargetToTarget) {
  const auto hit = New<CombatEffectTargetData>();
  for (int i = 1; i <= 4; ++i) hit->m_effectedTargets->push_back(Spawn({10 * i, 0, 0}));
  From({0, 0, 0}, {10, 0, 0});
  participant->AddData(hit);
  info->m_pointInfo.m_effectPrefabID = c_beam;
  info->m_impactPointInfo.m_targetImpactPrefabID = c_hit;
  info->m_chainInfo.m_minimumJumpTick = 3;
  Play(Kind::Chain);
  Ticks(2);
  for (const int count : {1, 2, 3, 4}) {
    Tick();
    EXPECT_EQ(Active(c_hit), count);
    const auto* line = Shown(c_beam)->Get<LineDrawn>();
    ASSERT_EQ(line->Count(), count + 1);
    EXPECT_EQ(line->Point(count), Vector3(10.0f * static_cast<float>(count), 0, 0));
    Ticks(2);
  }
}

TEST_F(PresentationEffectTest, ShowsImpactOnLaterTargets) {
  const auto hit = New<CombatEffectTargetData>();
  From({0, 0, 0}, {10, 0, 0});
  participant->AddData(hit);
  info->m_pointInfo.m_frameDuration = 10;
  info->m_impactPointInfo.m_targetImpactPrefabID = c_hit;
  Play(Kind::ImpactPoint);
  Tick();
  for (const int count : {1, 2, 3}) {
    hit->m_effectedTargets->push_back(count == 2 ? nullptr : Spawn({count, 0, 0}));
    Tick();
    EXPECT_EQ(Active(c_hit), count == 1 ? 1 : count - 1);
  }
  Ticks(8);
  // Ends after 12 ticks: 10 plus the time for late hits.
  EXPECT_EQ(effect->State(), CombatEffect::CombatEffectState::Active);
  Tick();
  EXPECT_EQ(effect->State(), CombatEffect::CombatEffectState::Finished);
  EXPECT_FALSE(effect->CanBeDestroyed());  // two objects are still in use
  clock.Frames(5);
  EXPECT_TRUE(effect->CanBeDestroyed());
}

TEST_F(PresentationEffectTest, ClusterShowsHitsOfEachPoint) {
  const auto cluster = New<CombatClusterEffectInfo>(0, 0, ShowHits(), FixedValue(22), 4);
  const auto circle = New<TargetSelectCombatResultData>();
  circle->m_selectType = CombatTargetSelectType::Circle;
  circle->m_targetType = Enums::EffectTargetFilter::EnemyUnits;
  circle->m_radius = FixedValue(5);
  circle->m_damage = TestEffect::Damage(10);
  Launch(*cluster, New<CombatEffectLevelResults>(circle, nullptr), Spawn({22, 0, 0}));
  battle.Ticks(5);
  EXPECT_EQ(Active(c_hit), 1);
}

TEST_F(PresentationEffectTest, AuraRestartsAfterStun) {
  const auto aura = New<CombatPeriodicEffectInfo>(0, -1, ShowHits(), 10, CombatResultTargetSelector::Primary);
  const auto hit = New<CombatResultData>();
  hit->m_damage = TestEffect::Damage(10);
  const Ref<UnitInstance> source = Launch(*aura, New<CombatEffectLevelResults>(nullptr, hit), Spawn({5, 0, 0}));
  battle.Ticks(35);
  EXPECT_EQ(Active(c_hit), 3);
  source->StatusEffects()->Add(New<Stunned>(source, 5));
  battle.Ticks(3);
  EXPECT_EQ(Active(c_hit), 0);
  battle.Ticks(12);
  EXPECT_EQ(Active(c_hit), 1);
}

TEST_F(PresentationEffectTest, AttachedEffectFadesOutWhenUnitDies) {
  const Ref<UnitInstance> unit = Spawn({10, 0, 0});
  participant->AddData(New<CombatResultTargetData>(unit, nullptr));
  info->m_pointInfo.m_effectPrefabID = c_dome;
  info->m_pointInfo.m_attachTo = PresentationEffectInfo::Target::Victim;
  info->m_pointInfo.m_destroyOnOwnerDeath = true;
  Play(Kind::Point);
  Tick();
  clock.Frames(40);
  Ticks(300);
  EXPECT_EQ(Active(c_dome), 1);
  unit->Destroy(true, nullptr);
  EXPECT_TRUE(effect->CanBeDestroyed());
  clock.Frames(1);
  EXPECT_EQ(Active(c_dome), 1);  // the fade-out animation is visible
  clock.Frames(5);
  EXPECT_EQ(Active(c_dome), 0);
  EXPECT_FALSE(unit->OnInstanceDied.Has());
}

TEST_F(PresentationEffectTest, ReusedObjectIgnoresDurationOfPreviousEffect) {
  const Ref<UnitInstance> unit = Spawn({10, 0, 0});
  participant->AddData(New<CombatResultTargetData>(unit, nullptr));
  info->m_pointInfo.m_effectPrefabID = c_dome;
  info->m_pointInfo.m_attachTo = PresentationEffectInfo::Target::Victim;
  info->m_pointInfo.m_frameDuration = 30;
  Play(Kind::Point);
  Tick();
  clock.Frames(10);
  ASSERT_EQ(Active(c_dome), 0);
  info->m_pointInfo.m_destroyOnOwnerDeath = true;
  Play(Kind::Point);
  Tick();
  clock.Frames(40);
  EXPECT_EQ(Active(c_dome), 1);
}

TEST_F(PresentationEffectTest, DoesNotStartWithoutOrigin) {
  info->m_pointInfo.m_effectPrefabID = c_shot;
  Play(Kind::Point);
  EXPECT_FALSE(Tick());
  EXPECT_EQ(Active(c_shot), 0);
  EXPECT_TRUE(CombatEffectsHelper::PlayPresentationEffects(nullptr, nullptr, {info}).empty());
}

}  // namespace qorv
