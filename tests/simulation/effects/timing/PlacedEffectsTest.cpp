/*
 * Plays effects that work out their own landing point, and reads that point back from the
 * participant. Start spawns the source at the origin, Land creates a participant with an aim, and
 * Play starts the effect and updates the effects once, which is enough for infos without delay or
 * duration. The results are empty unless a test fills them, since most tests care only about the
 * place and the count of random draws.
 */
#include "simulation/effects/CombatEffectsHelper.h"
#include "simulation/effects/summons/CombatUnitGroupPlacementData.h"
#include "simulation/effects/targets/TargetSelectCombatResultData.h"
#include "simulation/effects/timing/CombatNoTargetResultEffect.h"
#include "simulation/effects/timing/CombatResultEffectInfo.h"
#include "tests/simulation/effects/TestEffect.h"

namespace qorv {

namespace {

struct PlacedEffects : TestEffect {
  Ref<CombatEffectLevelResults> results = New<CombatEffectLevelResults>();
  Ref<UnitInstance> source;

  void Start() {
    TestEffect::Start();
    source = Spawn(Side::Attacker, {0, 0, 0});
  }
  void Play(CombatResultEffectInfo& a_info, CombatEffectParticipant& a_participant) {
    CombatEffectsHelper::PlayCombatResultEffect(a_participant, results, a_info, -1);
    battle.game->Combat->m_combatEffects->LogicUpdate();
  }
  // Plays the effect and returns the position at which it lands.
  FixedVector3 Land(CombatResultEffectInfo& a_info, FixedVector3 a_aim = {}) {
    const auto participant = Landing(a_aim, nullptr, source);
    Play(a_info, *participant);
    return participant->GetDataByType<TargetPositionData>()->Position();
  }
};

}  // namespace

TEST_F(PlacedEffects, DrawsFixedCountOfRandomNumbers) {
  Start();
  CombatRandomEffectInfo point(0, 0, 0, FixedValue(30));
  EXPECT_EQ(Draws([&] { Land(point); }), 4);
  CombatRandomTileEffectInfo tile(0, 0, 0, FixedValue(5));
  // The aim lies in the tile that starts at 4 * 11 = 44, and the effect lands on the corner of
  // that tile. The draw is made nevertheless.
  EXPECT_EQ(Draws([&] { EXPECT_EQ(Land(tile, {50, 0, 50}), FixedVector3(44, 0, 44)); }), 1);
}

TEST_F(PlacedEffects, SearchesNextRingWithoutFreeTile) {
  battle.Record(TestTown::House3, {4, 4});
  Start();
  CombatRandomTileEffectInfo tile(0, 0, 0, FixedValue(11));
  FixedVector3 place;
  // The house covers tiles 4 to 6 in both directions, so nothing near its middle is free. The
  // search ends at tile (3, 3), next to the corner of the house, and uses no random number.
  EXPECT_EQ(Draws([&] { place = Land(tile, TestTown::Center(5, 5)); }), 0);
  EXPECT_EQ(place, FixedVector3(33, 0, 33));
}

TEST_F(PlacedEffects, LandsInFrontOfOrBehindSource) {
  Start();
  source->SetRotation(0);  // faces along z
  const auto land = [&](SourceDirection a_direction) {
    CombatSourceDirectionEffectInfo info(0, 0, 0, a_direction, FixedValue(11));
    return Land(info);
  };
  EXPECT_EQ(land(SourceDirection::Forward), FixedVector3(0, 0, 11));
  EXPECT_EQ(land(SourceDirection::Behind), FixedVector3(0, 0, -11));
  // None adds no offset to the aim.
  EXPECT_EQ(land(SourceDirection::None), FixedVector3(0, 0, 0));
}

TEST_F(PlacedEffects, ClusterHitsOncePerPoint) {
  Start();
  const auto block = New<TargetSelectCombatResultData>();
  block->m_selectType = CombatTargetSelectType::Circle;
  block->m_targetType = Enums::EffectTargetFilter::EnemyUnits;
  block->m_radius = FixedValue(25);
  block->m_damage = Damage(10);
  results = New<CombatEffectLevelResults>(block, nullptr);
  const Ref<UnitInstance> between = Spawn(Side::Defender, {11, 0, 11});
  const Ref<UnitInstance> outside = Spawn(Side::Defender, {40, 0, 0});
  CombatClusterEffectInfo info(0, 0, 0, FixedValue(22), 4);
  Land(info);
  // The hits fit points 22 away from the aim along the axes. (11, 11) is about 15.6 from both (22,
  // 0) and (0, 22), so two circles of radius 25 cover it. (40, 0) is 18 from (22, 0) and out of
  // reach of the others.
  EXPECT_EQ(between->HP, 980);
  EXPECT_EQ(outside->HP, 990);
  // A cluster without points must not hit anything.
  info.m_clusterCount = 0;
  Land(info);
  EXPECT_EQ(between->HP, 980);
}

TEST_F(PlacedEffects, SourcesOfPowerShareTiles) {
  Start();
  // Shared by all participants below, so that each placement continues where the last one stopped.
  const auto shared = New<CombatUnitGroupPlacementData>();
  CombatUnitGroupPlacementResultEffectInfo info(0, 0, 0, 2, FixedValue(11));
  std::vector<FixedVector3> places;
  const auto place = [&] {
    const auto participant = Landing({50, 0, 50}, nullptr, source);
    participant->AddCombatEffectData(shared);
    Play(info, *participant);
    places.push_back(participant->GetDataByType<TargetPositionData>()->Position());
  };
  // The first placement draws for the whole group and fixes nine tiles in advance. The 17
  // placements after it only read them.
  EXPECT_GT(Draws(place), 2 * 8);
  EXPECT_EQ(shared->PlacementData().size(), 9u);
  EXPECT_EQ(Draws([&] {
              for (int i = 1; i < 18; ++i) place();
            }),
            0);
  // Two sources share a tile, so nine tiles take 18 placements, which are filled pair by pair.
  for (size_t i = 0; i < places.size(); i += 2) EXPECT_EQ(places[i], places[i + 1]);
  for (size_t i = 0; i < places.size(); ++i) {
    const bool isNear = (places[i] - FixedVector3(50, 0, 50)).Magnitude() <= FixedValue(11);
    // The first five pairs lie within the radius of 11; the other four had to go further out.
    EXPECT_EQ(isNear, i < 10) << i;
  }
  EXPECT_EQ(Draws(place), 1);  // all tiles are full
}

TEST_F(PlacedEffects, GroupLandsOnAimWithoutFreeTile) {
  battle.Walls({{4, 4}});
  // The ring closes the eight tiles around the walled middle, so the search has no free tile and
  // the aim is kept.
  battle.WallRing({3, 3}, {5, 5});
  Start();
  CombatUnitGroupPlacementResultEffectInfo info(0, 0, 0, 2, FixedValue(11));
  EXPECT_EQ(Land(info, TestTown::Center(4, 4)), TestTown::Center(4, 4));
}

}  // namespace qorv
