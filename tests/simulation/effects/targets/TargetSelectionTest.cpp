/*
 * Runs one result block with a chosen target shape and checks which targets it reached, mostly by
 * list and order, sometimes by lost health. A test records its buildings and unit kinds first,
 * then calls Start, which also spawns the source, and places its units after that. Select stores
 * the shape in the shared block and runs it at an aim. Tests that need the participant afterwards,
 * or run the block on it twice, call Landing and RunResults themselves. ChainTest adds ticks,
 * because a delayed chain jumps while the battle goes on.
 */
#include "simulation/effects/targets/CombatTargetSelectRequirements.h"
#include "simulation/effects/targets/TargetSelectCombatResultData.h"
#include "simulation/town/grid/RoadTileOccupant.h"
#include "tests/simulation/effects/TestEffect.h"

namespace qorv {

using enum Enums::EffectTargetFilter;

namespace {

struct TargetSelection : TestEffect {
  Ref<TargetSelectCombatResultData> block = New<TargetSelectCombatResultData>();
  // Empty until Start spawns it, so Start has to come before Select.
  Ref<UnitInstance> source;

  TargetSelection() {
    block->m_targetType = EnemyUnits;
    block->m_damage = Damage(10);
  }
  void Start() {
    TestEffect::Start();
    // With the source at x = -100, a cone or line aimed at the origin runs along the x axis.
    source = Spawn(Side::Attacker, {-100, 0, 0});
  }
  // Replaces only the shape; radius, filter, limits and requirements stay as the test or an
  // earlier call left them. Without a_target the participant has an aim but no target.
  Targets Select(CombatTargetSelectType a_shape, FixedVector3 a_aim,
                 const Ref<TargetableInstance>& a_target = nullptr) {
    block->m_selectType = a_shape;
    block->RunResults(*Landing(a_aim, a_target, source));
    return Reached();
  }
};

}  // namespace

TEST_F(TargetSelection, CircleHitsUpToItsEdge) {
  Start();
  block->m_targetType = AllUnits;
  block->m_radius = FixedValue(22);
  // The modifier of 1.5 applies to enemy units alone: they lose 200 * 1.5 = 300 and drop from 1000
  // to 700, while the ally loses the plain 200 and keeps 800.
  block->m_damage = New<CombatResultApplyDamage>(DamageType::TypeDamage, Fixed(200), FixedValue(),
                                                 Enums::DAMAGEMODCAT::ENEMYUNITS, FixedValue(1.5f));
  const Ref<UnitInstance> middle = Spawn(Side::Defender, {0, 0, 0});
  const Ref<UnitInstance> edge = Spawn(Side::Defender, {22, 0, 0});
  // Lies just two raw steps beyond the radius, so even a tiny tolerance at the edge would show up
  // as a hit.
  const Ref<UnitInstance> outside = Spawn(Side::Defender, {FixedValue(22) + FixedValue::FromRaw(2), {}, {}});
  const Ref<UnitInstance> ally = Spawn(Side::Attacker, {0, 0, 10});
  Select(CombatTargetSelectType::Circle, {0, 0, 0});
  EXPECT_EQ(middle->HP, 700);
  EXPECT_EQ(edge->HP, 700);
  EXPECT_EQ(outside->HP, 1000);
  EXPECT_EQ(ally->HP, 800);
}

TEST_F(TargetSelection, IntervalSkipsTargetsThatWereHit) {
  Start();
  block->m_radius = FixedValue(40);
  const Ref<UnitInstance> inner = Spawn(Side::Defender, {10, 0, 0});
  const Ref<UnitInstance> known = Spawn(Side::Defender, {25, 0, 0});
  const Ref<UnitInstance> fresh = Spawn(Side::Defender, {30, 0, 0});
  block->m_selectType = CombatTargetSelectType::Circle;
  const auto participant = Landing({0, 0, 0}, nullptr, source);
  // The interval from 0.5 to 1 cuts the circle of radius 40 down to the ring from 20 to 40. The
  // unit at 10 is therefore left out, and those at 25 and 30 are in it.
  participant->AddCombatEffectData(New<TargetSelectIntervalData>(FixedValue::POINTFIVE, FixedValue::ONE));
  *reached->m_effectedTargets = {known};
  block->RunResults(*participant);
  // The single entry for known is the one put into the list before the run. A second hit would
  // list it twice.
  EXPECT_EQ(Reached(), (Targets{known.Get(), fresh.Get()}));
}

TEST_F(TargetSelection, AttackersAreEnemiesOfTower) {
  battle.AddTowerKind(50);
  battle.RecordTower(50, {0, 0});
  battle.Record(TestTown::House1, {2, 0});
  Start();
  const Ref<UnitInstance> defender = Spawn(Side::Defender, {50, 0, 0});
  const Ref<BuildingInstance> tower = battle.BuildingAt({0, 0});
  const Ref<BuildingInstance> house = battle.BuildingAt({2, 0});
  block->m_selectType = CombatTargetSelectType::Global;
  // -1 lifts the limit. Further down, 1 keeps just the first target found and 0 selects nothing.
  block->m_maxTargets = -1;
  // Takes the source as a parameter, because the filters are relative to the side of the source:
  // the same defender is a friend of the tower and an enemy of the attacker.
  const auto select = [&](const Ref<TargetableInstance>& a_source, Enums::EffectTargetFilter a_filter) {
    block->m_targetType = a_filter;
    block->RunResults(*Landing({0, 0, 0}, nullptr, a_source));
    return Reached();
  };
  EXPECT_EQ(select(tower, EnemyUnits), Targets{source.Get()});
  EXPECT_EQ(select(tower, FriendlyUnits), Targets{defender.Get()});
  // The tower counts among its own friendly buildings, so a source is not excluded from its
  // selection.
  EXPECT_EQ(select(tower, FriendlyBuildings), (Targets{tower.Get(), house.Get()}));
  EXPECT_EQ(select(source, FriendlyBuildings), Targets{});
  // Units are listed before buildings, which is why a limit of 1 leaves the defender.
  EXPECT_EQ(select(source, Enemies), (Targets{defender.Get(), tower.Get(), house.Get()}));
  block->m_maxTargets = 1;
  EXPECT_EQ(select(source, Enemies), Targets{defender.Get()});
  block->m_maxTargets = 0;
  EXPECT_EQ(select(source, Enemies), Targets{});
}

TEST_F(TargetSelection, ConeHitsOverlappingBuildings) {
  battle.Record(TestTown::House3, {-2, 1});  // covers (-22, 11) to (11, 44)
  Start();
  block->m_targetType = Enemies;
  block->m_coneHeight = FixedValue(100);
  // The angle counts to each side of the centre line. Seen from the source, ahead is atan(5 / 80),
  // about 3.6 degrees, off the line and is hit. The nearest corner of the house at (-22, 11) is
  // atan(11 / 78), about 8 degrees, off and is missed.
  block->m_coneAngle = 5;
  const Ref<UnitInstance> ahead = Spawn(Side::Defender, {-20, 0, 5});
  const Ref<UnitInstance> beside = Spawn(Side::Defender, {-20, 0, -30});
  const Ref<UnitInstance> behind = Spawn(Side::Defender, {-130, 0, 0});
  // Shares the position of the source, so it has no angle to the cone, yet it is hit. It comes
  // first in the result although ahead was spawned earlier.
  const Ref<UnitInstance> there = Spawn(Side::Defender, {-100, 0, 0});
  EXPECT_EQ(Select(CombatTargetSelectType::Cone, {0, 0, 0}), (Targets{there.Get(), ahead.Get()}));
  // An aim on the source itself gives no direction, so nothing is hit, not even the unit standing
  // there.
  EXPECT_EQ(Select(CombatTargetSelectType::Cone, {-100, 0, 0}), Targets{});
  // The centre line of the cone ends in the house, but the closest point of the house is outside of the cone.
  EXPECT_EQ(Select(CombatTargetSelectType::Cone, {0, 0, 30}).back(), battle.BuildingAt({-2, 1}).Get());
}

TEST_F(TargetSelection, LineHitsTargetsWithinWidthAndLength) {
  Start();
  // The width is split evenly around the line: z = 10 is still hit, z = 11 is not.
  block->m_lineWidth = FixedValue(20);
  block->m_distance = FixedValue(100);
  const Ref<UnitInstance> beside = Spawn(Side::Defender, {-50, 0, 10});
  // The length counts from the source, not up to the aim: the line ends at -100 + 100 = 0, so x =
  // 1 is out of reach although the aim is at 50.
  const Ref<UnitInstance> tooFar = Spawn(Side::Defender, {1, 0, 0});
  const Ref<UnitInstance> tooWide = Spawn(Side::Defender, {-50, 0, 11});
  const Ref<UnitInstance> behind = Spawn(Side::Defender, {-101, 0, 0});
  EXPECT_EQ(Select(CombatTargetSelectType::Line, {50, 0, 0}), Targets{beside.Get()});

  // A line does not follow its target. With a negative length, it is as long as the town is wide.
  block->m_distance = FixedValue::NEGONE;
  const auto participant = Landing({-90, 0, 0}, tooFar, source);
  // This step moves the target position to the end of the line and clears the target, so tooFar,
  // which was passed in above, is gone afterwards. The aim at -90 only gives the direction.
  block->ExecuteOnPreEffectResults(*participant);
  // The line starts at -100 and is 352 long, which is 32 tiles of 11, so it ends at 252.
  EXPECT_EQ(participant->GetDataByType<TargetPositionData>()->Position(), FixedVector3(252, 0, 0));
  EXPECT_FALSE(participant->GetDataByType<CombatResultTargetData>()->m_target);
}

TEST_F(TargetSelection, SelectsUnitsOnTile) {
  Start();
  const Ref<UnitInstance> on = Spawn(Side::Defender, {12, 0, 1});
  const Ref<UnitInstance> off = Spawn(Side::Defender, {10, 0, 1});
  // The aim lies in the tile from (11, 0) to (22, 11). The unit at x = 12 stands in the same tile;
  // the one at x = 10 is closer to the border than to the aim, but in the next tile.
  EXPECT_EQ(Select(CombatTargetSelectType::Tile, {21, 0, 10}), Targets{on.Get()});
}

TEST_F(TargetSelection, SelectsSummonsInOrder) {
  Start();
  EXPECT_EQ(Select(CombatTargetSelectType::SpawnedInstance, {0, 0, 0}), Targets{});
  const Ref<UnitInstance> second = Spawn(Side::Attacker, {10, 0, 0});
  const Ref<UnitInstance> first = Spawn(Side::Attacker, {20, 0, 0});
  source->AddSpawnedInstance(first);
  source->AddSpawnedInstance(second);
  // The order is that of AddSpawnedInstance, not that of spawning. The units are on the side of
  // the source, so the filter EnemyUnits set by the constructor does not apply to this shape.
  EXPECT_EQ(Select(CombatTargetSelectType::SpawnedInstance, {0, 0, 0}), (Targets{first.Get(), second.Get()}));
}

TEST_F(TargetSelection, RequirementsIgnoreFirstTargetOfChain) {
  battle.AddUnitKind(2);
  battle.Walls({{1, 0}});
  Start();
  block->m_targetType = Enemies;
  block->m_jumpRadius = FixedValue(20);
  block->m_maxTargets = 3;
  // Without a delay all jumps happen inside RunResults, so Select can return the whole chain
  // without a tick.
  block->m_jumpFrameDelay = 0;
  const Ref<UnitInstance> first = Spawn(Side::Defender, {5, 0, 0});
  const Ref<UnitInstance> other = Spawn(Side::Defender, {5, 0, 2}, 2);
  const Ref<UnitInstance> beyond = Spawn(Side::Defender, {5, 0, -18});
  const TargetableInstance* wall = battle.BuildingAt({1, 0}).Get();
  // The chain jumps to the near unit and the wall first. The limit of 3 is then used up, so beyond
  // is left out although it is just 18 away from the first target.
  EXPECT_EQ(Select(CombatTargetSelectType::Chain, {5, 0, 0}, first), (Targets{first.Get(), other.Get(), wall}));
  block->m_targetRequirements = New<CombatTargetSelectRequirements>(
      EMovementType::None, false, Enums::BuildingType::WALL, std::vector<int32_t>{}, false);
  // The first target is a unit and not a wall, but it was chosen by the caller and is hit anyway.
  // The requirements apply to the jumps, so other is now passed over.
  EXPECT_EQ(Select(CombatTargetSelectType::Chain, {5, 0, 0}, first), (Targets{first.Get(), wall}));
  EXPECT_EQ(Select(CombatTargetSelectType::Chain, {5, 0, 0}), Targets{});  // a chain requires a first target
}

namespace {

struct ChainTest : TargetSelection {
  Ref<UnitInstance> a, b, c;

  // Returns the hits in 12 ticks. b is destroyed after a_deathOfB ticks.
  std::vector<std::string> Hits(FixedVector3 a_placeOfC, int32_t a_deathOfB) {
    a = Spawn(Side::Defender, {0, 0, 0});
    b = Spawn(Side::Defender, {15, 0, 0});
    c = Spawn(Side::Defender, a_placeOfC);
    block->m_jumpRadius = FixedValue(20);
    block->m_maxTargets = 3;
    block->m_jumpFrameDelay = 5;
    // With a delay set, the call only starts the chain; its first hit comes in the next tick. The
    // returned list is therefore of no use here.
    Select(CombatTargetSelectType::Chain, {0, 0, 0}, a);
    std::vector<std::string> hits;
    for (int32_t update = 1; update <= 12; ++update) {
      // Emptied before each tick, so that Reached holds the hits of this tick alone.
      reached->m_effectedTargets->clear();
      battle.Tick();
      for (const TargetableInstance* hit : Reached()) {
        hits.push_back((hit == a.Get() ? "A" : hit == b.Get() ? "B" : "C") + std::to_string(update));
      }
      // Runs after the hits of the tick were recorded. Counting starts at 1, so -1 keeps b alive.
      if (update == a_deathOfB) b->Destroy(true, nullptr);
    }
    return hits;
  }
};

}  // namespace

TEST_F(ChainTest, JumpsEveryFewTicks) {
  Start();
  // c is 30 away from a, beyond the jump radius of 20, and can only be reached through b. With a
  // delay of 5 the hits fall in ticks 1, 1 + 5 = 6 and 6 + 5 = 11.
  EXPECT_EQ(Hits({30, 0, 0}, -1), (std::vector<std::string>{"A1", "B6", "C11"}));
}

TEST_F(ChainTest, SkipsDeadTargets) {
  Start();
  // b dies after tick 3, before the jump due in tick 6. c is 18 away from a, so the chain goes
  // there directly, without losing time.
  EXPECT_EQ(Hits({0, 0, 18}, 3), (std::vector<std::string>{"A1", "C6"}));
}

TEST_F(ChainTest, EndsWithBattle) {
  Start();
  // Also sets a, which the second chain below needs as its first target.
  EXPECT_EQ(Hits({30, 0, 0}, -1).size(), 3u);
  reached->m_effectedTargets->clear();
  Select(CombatTargetSelectType::Chain, {0, 0, 0}, a);
  // Combat ends before the first tick of the new chain, so not even its first target is hit.
  battle.EndCombat();
  battle.Tick();
  EXPECT_TRUE(Reached().empty());
}

TEST_F(TargetSelection, AimsAtFreeRoadTileInFront) {
  battle.data->Grid->m_autoRouteRoads = true;
  battle.data->Grid->CreateGrid(*battle.data);
  Start();
  source->SetPosition(FixedVector3(0, 0, 0));
  source->SetRotation(0);  // faces along z
  block->m_coneAngle = 30;
  block->m_coneHeight = FixedValue(23);
  block->m_selectType = CombatTargetSelectType::EmptyTileCone;
  // The aim at (77, 0, 77) must not survive the run: it is replaced by the tile found, or removed
  // if there is none. (-1, -1, -1) stands for a removed position.
  const auto aim = [&] {
    const auto participant = Landing({77, 0, 77}, nullptr, source);
    block->RunResults(*participant);
    const auto* found = participant->GetDataByType<TargetPositionData>();
    return found ? found->Position() : FixedVector3(-1, -1, -1);
  };
  EXPECT_EQ(Draws([&] { EXPECT_EQ(aim(), FixedVector3(0, 0, 11)); }), 1);
  // Stands in the tile from (0, 11) to (11, 22) and occupies it, so the aim moves on to the next
  // one at 22, still within the reach of 23.
  Spawn(Side::Defender, {5, 0, 15});
  EXPECT_EQ(aim(), FixedVector3(0, 0, 22));
  // If no tile is in reach, the results run without a target position and draw no random number.
  block->m_coneHeight = FixedValue(5);
  EXPECT_EQ(Draws([&] { EXPECT_EQ(aim(), FixedVector3(-1, -1, -1)); }), 0);
}

TEST_F(TargetSelection, SatellitesCoverSquareOfTiles) {
  battle.Record(TestTown::House1, {10, 10});
  battle.Record(TestTown::House3, {12, 12});
  battle.Record(TestTown::House1, {8, 8});
  Start();
  block->m_targetType = Enemies;
  block->m_selectType = CombatTargetSelectType::SatelliteRadiusGrid;
  // Two tiles to each side of the satellite at (10, 10) give the square from 8 to 12. Tile (12, 8)
  // is a corner of it, and (13, 10) is outside.
  block->m_tileRadius = 2;
  // The large house at (12, 12) has one corner in the square and is missed for that reason. The
  // satellite itself is not hit either.
  block->m_requiredCorners = 2;
  const Ref<UnitInstance> inside = Spawn(Side::Defender, TestTown::Center(12, 8));
  const Ref<UnitInstance> outside = Spawn(Side::Defender, TestTown::Center(13, 10));
  const auto participant = Landing({0, 0, 0}, nullptr, source);
  block->RunResults(*participant);
  EXPECT_EQ(Reached(), Targets{});  // there are no satellites
  participant->AddCombatEffectData(
      New<SatelliteTargetData>(std::vector<Ref<TargetableInstance>>{battle.BuildingAt({10, 10})}));
  block->RunResults(*participant);
  EXPECT_EQ(Reached(), (Targets{inside.Get(), battle.BuildingAt({8, 8}).Get()}));
}

TEST_F(TargetSelection, SingleEvaluationKeepsFirstTargets) {
  Start();
  block->m_radius = FixedValue(22);
  block->m_singleEvaluation = true;
  block->m_selectType = CombatTargetSelectType::Circle;
  const Ref<UnitInstance> first = Spawn(Side::Defender, {0, 0, 0});
  const auto participant = Landing({0, 0, 0}, nullptr, source);
  block->RunResults(*participant);
  first->SetPosition(FixedVector3(100, 0, 0));
  Spawn(Side::Defender, {0, 0, 0});
  // The first target has left the circle and another unit stands in it, but the second run on the
  // same participant hits the first target again and does not search anew.
  block->RunResults(*participant);
  EXPECT_EQ(Reached(), (Targets{first.Get(), first.Get()}));
}

TEST_F(TargetSelection, SelectsNothingWithoutRequiredData) {
  Start();
  // Would be hit by a shape that took a missing position for the origin.
  Spawn(Side::Defender, {0, 0, 0});
  using enum CombatTargetSelectType;
  for (const CombatTargetSelectType shape : {Circle, Cone, Line, Tile, Global, Chain, SatelliteRadiusGrid}) {
    block->m_selectType = shape;
    const auto participant = battle.game->Combat->CreateNewCombatEffectParticipant(nullptr, source.Get());
    block->RunResults(*participant);
    EXPECT_FALSE(participant->GetDataByType<TargetSelectionData>()) << static_cast<int>(shape);
    // Has neither source nor target; the run just has to get through without a crash.
    block->RunResults(*battle.game->Combat->CreateNewCombatEffectParticipant());
  }
}

TEST_F(TargetSelection, FiltersByBuildingType) {
  battle.AddTowerKind(50).m_targetingCategory = Enums::TARGETINGCATEGORY::DEFENSE;
  battle.RecordTower(50, {0, 0});
  battle.Record(TestTown::House1, {2, 0});
  battle.Record(TestTown::House1, {4, 0})->SetStarBuilding(true);
  battle.Walls({{6, 0}});
  Start();
  // The filter Enemies would accept this unit. If the requirements let it through, the cast to a
  // building reference below would throw std::bad_cast.
  Spawn(Side::Defender, {0, 0, 50});
  block->m_targetType = Enemies;
  block->m_maxTargets = -1;
  const auto tiles = [&](Enums::BuildingType a_types) {
    block->m_targetRequirements =
        New<CombatTargetSelectRequirements>(EMovementType::None, false, a_types, std::vector<int32_t>{}, false);
    std::vector<int32_t> found;
    for (const TargetableInstance* target : Select(CombatTargetSelectType::Global, {0, 0, 0})) {
      found.push_back(dynamic_cast<const BuildingInstance&>(*target).Tile->GridPos.X);
    }
    return found;
  };
  using enum Enums::BuildingType;
  EXPECT_EQ(tiles(TOWER), std::vector<int32_t>{0});
  // The star building is an ordinary house apart from its mark, yet it no longer counts as FODDER.
  EXPECT_EQ(tiles(FODDER), std::vector<int32_t>{2});
  EXPECT_EQ(tiles(STAR), std::vector<int32_t>{4});
  EXPECT_EQ(tiles(WALL), std::vector<int32_t>{6});
  // BUILDING does not include walls; ALL does, but still no units.
  EXPECT_EQ(tiles(BUILDING), (std::vector<int32_t>{0, 2, 4}));
  EXPECT_EQ(tiles(ALL), (std::vector<int32_t>{0, 2, 4, 6}));
}

}  // namespace qorv
