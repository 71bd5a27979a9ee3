/*
 * Plays short battles with towers and checks when they activate, fire, hit and fall. The tests
 * configure the kinds and record the towers first, then load the town, start combat and place
 * units relative to the tower. Notes takes the place of the tower views, so shots and activations
 * arrive there and are stored with its own tick counter. That counter moves with Ticks and returns
 * to 0 in Start, so a battle advanced in another way would give wrong tick numbers.
 */
#include <gtest/gtest.h>

#include "simulation/effects/CombatEffectParticipant.h"
#include "simulation/effects/results/CombatResultRecords.h"
#include "simulation/ports/TowerViewPort.h"
#include "simulation/units/BuildingDataTowerSupport.h"
#include "simulation/units/TowerControl.h"
#include "tests/simulation/units/TestBattle.h"

namespace qorv {

using Side = TargetableInstance::BattleSide;

namespace {

// Records the ticks in which towers become active and fire.
struct Notes : Object, TowerView, TowerViewPort {
  int32_t tick = 0;
  std::vector<int32_t> shots;
  std::vector<int32_t> guns;
  std::vector<int32_t> activations;
  std::vector<TargetableInstance*> destroyers;

  const Installation installed{*this};
  void Fire(int32_t a_gun) override {
    shots.push_back(tick);
    guns.push_back(a_gun);
  }
  void NoteDestroyer(CombatEffectParticipant& a_participant) {
    destroyers.push_back(a_participant.GetDataByType<CombatResultTargetData>()->m_source.Get());
  }
  void Activate() override { activations.push_back(tick); }
  // Both lookups return this same object, so the notes of several towers would end up in the same
  // lists.
  InterfaceRef<TowerView> FindView(BuildingInstance& /*a_building*/) override { return this; }
  InterfaceRef<TowerView> AddView(BuildingView& /*a_building*/, bool /*a_turns*/) override { return this; }
};

struct TowerTest : testing::Test {
  static constexpr int32_t c_tower = 50;
  // Declared before battle, so that the notes are created first and still exist while the battle
  // is destroyed.
  Ref<Notes> notes = New<Notes>();
  TestBattle battle;
  TowerDataTemplate& kind = battle.AddTowerKind(c_tower);

  TowerTest() { battle.AddUnitKind(1).TargetCategories = {}; }

  Ref<BuildingInstance> Tower() { return battle.BuildingAt({0, 0}); }
  // Spawns an attacker that stands still. The position is relative to the tower.
  Ref<UnitInstance> Attacker(int32_t a_x, int32_t a_z) {
    Ref<UnitInstance> unit = battle.Spawn(1, Side::Attacker, Tower()->Position() + FixedVector3(a_x, 0, a_z));
    unit->IsLogicStopped = true;
    return unit;
  }
  void Ticks(int32_t a_count) {
    for (int32_t i = 0; i < a_count; ++i) {
      // Counted before the battle moves, so the first tick after Start is noted as 1.
      ++notes->tick;
      battle.Tick();
    }
  }
  void Start() {
    notes->tick = 0;
    battle.StartCombat();
  }
};

}  // namespace

TEST_F(TowerTest, TurnsFiresAndCoolsDown) {
  kind.m_maxRotSpeed = 90;
  battle.RecordTower(c_tower, {0, 0});
  battle.Load();
  Start();
  const Ref<UnitInstance> attacker = Attacker(50, 0);
  // The attacker is hit in ticks 33 and 66 and loses 10 each time, from 120 to 100. The test ends
  // in tick 93, before a third shot at the same spacing would come in tick 99.
  Ticks(32);
  EXPECT_EQ(attacker->HP, 120);
  Ticks(1);
  EXPECT_EQ(attacker->HP, 110);
  Ticks(60);
  EXPECT_EQ(notes->shots, (std::vector<int32_t>{33, 66}));
  EXPECT_EQ(attacker->HP, 100);
}

// Crystal sets react to attacks on the unit that wears them.
TEST_F(TowerTest, EachShotCountsAsAttackOnItsTarget) {
  battle.RecordTower(c_tower, {0, 0});
  battle.Load();
  Start();
  const Ref<UnitInstance> attacker = Attacker(50, 0);
  std::vector<TargetableInstance*> attacked;
  const EventToken token = battle.game->Combat->OnInstanceAttack.Add(nullptr, [&](CombatEffectParticipant& a_event) {
    attacked.push_back(CombatResultTargetData::GetTargetFromParticipant(a_event));
  });
  Ticks(70);
  // The handler writes to a local vector, so it must not outlive this test body.
  battle.game->Combat->OnInstanceAttack.Remove(token);
  // Without this check, the comparison could pass with two empty lists.
  ASSERT_GT(notes->shots.size(), 1U);
  EXPECT_EQ(attacked, std::vector<TargetableInstance*>(notes->shots.size(), attacker.Get()));
}

TEST_F(TowerTest, ProjectileTakesTimeToHit) {
  kind.m_maxRotSpeed = 90;
  kind.AttackEffectData = {TestBattle::Damage(
      10, SerializedCombatEffectInfo::CreateSerializedProjectileInfo(
              0, 0, 0, PositionSelectTime::Start, CombatResultTargetSelector::Primary, FixedValue(30)))};
  battle.RecordTower(c_tower, {0, 0});
  battle.Load();
  Start();
  const Ref<UnitInstance> attacker = Attacker(100, 0);
  // At the same turn speed, TurnsFiresAndCoolsDown sees its damage in tick 33. Here the projectile
  // has to cover a distance of 100, and the damage appears in tick 132.
  Ticks(131);
  EXPECT_EQ(attacker->HP, 120);
  Ticks(1);
  EXPECT_EQ(attacker->HP, 110);
}

TEST_F(TowerTest, ActivatesAfterDelayInEachBattle) {
  kind.m_towerActivateMethod = New<TowerActivateMethod>();
  kind.m_towerActivateMethod->m_activateType = TowerActivateType::TimeDelay;
  kind.m_towerActivateMethod->m_frameDelay = 60;
  battle.RecordTower(c_tower, {0, 0});
  battle.Load();
  Start();
  Ticks(30);
  // The 10 paused ticks do not count towards the delay of 60, so the first activation is noted in
  // tick 70. The second battle starts the delay anew and has no pause, which gives 60.
  Tower()->TowerControl->SetPaused(true);
  Ticks(10);
  Tower()->TowerControl->SetPaused(false);
  Ticks(60);
  battle.EndCombat();
  Start();
  Ticks(100);
  EXPECT_EQ(notes->activations, (std::vector<int32_t>{70, 60}));
}

TEST_F(TowerTest, ActivatesWhenAttackerComesClose) {
  kind.m_towerActivateMethod = New<TowerActivateMethod>();
  kind.m_towerActivateMethod->m_activateType = TowerActivateType::ProximityDelay;
  kind.m_towerActivateMethod->m_activationRadius = FixedValue(30);
  kind.m_towerActivateMethod->m_targetTypes = EMovementType::Ground;
  battle.RecordTower(c_tower, {0, 0});
  battle.Load();
  Start();
  const Ref<UnitInstance> attacker = Attacker(50, 0);
  Ticks(20);
  EXPECT_TRUE(notes->activations.empty());
  // Moves the attacker from 50 to 20, inside the radius of 30. The tower activates in the very
  // next tick, 21, and not again in the four ticks after it.
  attacker->SetPosition(Tower()->Position() + FixedVector3(20, 0, 0));
  Ticks(5);
  EXPECT_EQ(notes->activations, std::vector<int32_t>{21});
}

TEST_F(TowerTest, EachGunHasItsOwnTarget) {
  kind.m_numTargets = 2;
  battle.RecordTower(c_tower, {0, 0});
  battle.Load();
  Start();
  const Ref<UnitInstance> far = Attacker(60, 0);
  const Ref<UnitInstance> near = Attacker(0, 40);
  const Ref<UnitInstance> farthest = Attacker(80, 0);
  Ticks(10);
  // The two guns take the attackers at distances 40 and 60, while the one at 80 keeps its 120 HP.
  // Which gun hits which attacker is left open.
  EXPECT_EQ(notes->guns, (std::vector<int32_t>{0, 1}));
  EXPECT_EQ(near->HP, 110);
  EXPECT_EQ(far->HP, 110);
  EXPECT_EQ(farthest->HP, 120);
}

TEST_F(TowerTest, IgnoresCloseFlyingAndDefendingUnits) {
  kind.m_minRange = FixedValue(20);
  battle.AddUnitKind(2).MovementType = EMovementType::Air;
  battle.RecordTower(c_tower, {0, 0});
  battle.Load();
  Start();
  // This unit is closer than the minimum range of 20, the next one flies and the last one is a
  // defender. Other tests hit ground attackers at 50 and 60, so distance does not explain why
  // those two are spared.
  Attacker(10, 0);
  battle.Spawn(2, Side::Attacker, Tower()->Position() + FixedVector3(50, 0, 0));
  battle.Spawn(1, Side::Defender, Tower()->Position() + FixedVector3(60, 0, 0));
  Ticks(40);
  EXPECT_TRUE(notes->shots.empty());
}

TEST_F(TowerTest, FiresWithoutTargets) {
  kind.m_numTargets = 0;
  battle.RecordTower(c_tower, {0, 0});
  battle.Load();
  Start();
  Ticks(70);
  // With 0 targets the tower needs no unit to shoot at. It fires in tick 2 and then every 31
  // ticks.
  EXPECT_EQ(notes->shots, (std::vector<int32_t>{2, 33, 64}));
}

// An artillery without stored targets links all buildings of their type.
TEST_F(TowerTest, DestroysTargetsTogetherWithArtillery) {
  constexpr int32_t c_artillery = 51;
  TowerDataTemplate& artillery = battle.AddTowerKind(c_artillery, "ArtilleryDefenseTower");
  artillery.SupportBuildingTemplateID = TestTown::House2;
  artillery.m_numCopies = 2;
  const std::vector<IntVector2> tiles = {{4, 0}, {0, 4}, {-4, 0}};
  for (const IntVector2 tile : tiles) battle.Record(TestTown::House2, tile);
  const auto record = battle.RecordTower<BuildingDataArtilleryDefenseTower>(c_artillery, {0, 0});
  battle.Load();
  // All three houses are linked although m_numCopies is 2.
  EXPECT_EQ(record->LinkedBuildingIDs().size(), 3u);

  Start();
  const Ref<UnitInstance> attacker = Attacker(60, 60);
  for (const IntVector2 tile : tiles) {
    EXPECT_TRUE(battle.BuildingAt(tile)->IsInvulnerable);
  }
  battle.game->Combat->OnBuildingDestroyed.Add(notes.Get(), &Notes::NoteDestroyer);
  // Damage to the artillery alone brings down the linked houses, which are invulnerable
  // themselves. The attacker is credited four times, for three houses and the artillery.
  Tower()->ApplyDamage(attacker.Get(), 1000, nullptr);
  for (const IntVector2 tile : tiles) EXPECT_EQ(battle.BuildingAt(tile)->HP, 0);
  EXPECT_EQ(notes->destroyers, std::vector<TargetableInstance*>(4, attacker.Get()));
}

TEST_F(TowerTest, DestroysTeleportAndDestinationTogether) {
  constexpr int32_t c_teleport = 51, c_destination = 60, c_id = 70;
  battle.AddKind(c_destination, 2, "Destination").Function = "TowerSupportTeleportDestination";
  battle.AddTowerKind(c_teleport, "TeleportTower").SupportBuildingTemplateID = c_destination;
  for (const int32_t y : {0, 8}) {
    // The towers get the IDs 70 and 78, and the destination in the same row stores that number as
    // its link to the tower.
    battle.RecordTower<BuildingDataTeleportTower>(c_teleport, {0, y})->m_buildingId = c_id + y;
    const auto destination = New<BuildingDataTowerSupportTeleportDestination>();
    destination->m_templateId = c_destination;
    destination->SetGridPos({8, y});
    destination->SupportedTowerID = c_id + y;
    battle.Grid().Buildings.push_back(destination);
  }
  battle.Load();
  Start();
  const Ref<UnitInstance> attacker = Attacker(60, 60);
  for (const int32_t y : {0, 8}) {
    const Ref<BuildingInstance> tower = battle.BuildingAt({0, y});
    const Ref<BuildingInstance> destination = battle.BuildingAt({8, y});
    // The protection stops damage, but Destroy works on either building. Row 0 destroys the tower
    // and row 8 the destination, so both directions of the link are tested.
    destination->ApplyDamage(attacker.Get(), 1000000, nullptr);
    EXPECT_TRUE(destination->IsAlive());  // while the tower protects it
    (y == 0 ? tower : destination)->Destroy(true, attacker.Get());
    EXPECT_FALSE(tower->IsAlive() || destination->IsAlive());
  }
}

}  // namespace qorv
