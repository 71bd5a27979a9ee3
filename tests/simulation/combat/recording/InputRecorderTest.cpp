#include "simulation/combat/recording/InputRecorder.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include <functional>
#include <map>
#include <optional>

#include "simulation/combat/powers/CombatPowerManager.h"
#include "simulation/combat/powers/CombatPowerTemplate.h"
#include "simulation/combat/powers/CooldownInfo.h"
#include "simulation/combat/recording/BuildingDestroyedRecord.h"
#include "simulation/combat/recording/DeployCitizenRecord.h"
#include "simulation/economy/rules/ResultList.h"
#include "simulation/effects/summons/CombatResultSummonCreature.h"
#include "simulation/effects/summons/SpawnResults.h"
#include "simulation/effects/summons/TimedUnitSummons.h"
#include "simulation/effects/targets/CombatTargetSelectRequirements.h"
#include "simulation/effects/targets/TargetSelectCombatResultData.h"
#include "simulation/ports/TownViewPort.h"
#include "simulation/world/POIData.h"
#include "tests/simulation/combat/TestFight.h"

namespace qorv {

using enum Location::LOCATIONTYPE;

namespace {

struct InputRecorderTest : testing::Test {
  TestFight fight;
  InputRecorder& input = *fight.game->Input;

  // The player's actions by the tick before which they are executed.
  using Script = std::map<int32_t, std::function<void()>>;

  // Runs a fight and its replay, and compares the state after each tick.
  void ExpectTheSameReplay(const std::string& a_town, const Script& a_script, int32_t a_ticks,
                           Location::LOCATIONTYPE a_type = OWNTOWN, POIData* a_point = nullptr) {
    fight.game->Random->ResetSequence(4711);
    fight.location.Type = a_type;
    fight.Combat().SetLocation(fight.location);
    fight.Ticks(200);  // defenders wander about while the player is scouting
    fight.Start();
    std::vector<std::string> live;
    for (int32_t tick = 0; tick < a_ticks; ++tick) {
      if (const auto action = a_script.find(tick); action != a_script.end()) action->second();
      fight.Tick();
      live.push_back(fight.State());
    }
    const bool isWon = fight.Combat().IsVictory();
    fight.Combat().ShutdownCombat(false);

    fight.game->Random->ResetSequence(42);
    // The stored town of a point of interest has no gates, so the town is created again. Its defenders come from the
    // recording.
    struct ReplayView : TownViewPort {
      const Installation installed{*this};
      bool PlacesPOIUnits() const override { return false; }
    };
    std::optional<ReplayView> view;
    if (a_point) view.emplace();
    fight.Replay(fight.Received(a_town), a_point ? POIData::MakeTownData(a_point, fight.game.Get(), true) : nullptr);
    EXPECT_NE(fight.Town().Data, fight.data);
    for (size_t i = 0; i < live.size(); ++i) {
      fight.Tick();
      ASSERT_EQ(fight.State(), live[i]) << "in tick " << i;
    }
    EXPECT_EQ(fight.Combat().IsVictory(), isWon);
    EXPECT_FALSE(fight.Combat().BuildingDestructionOutOfSync);
    fight.Tick();  // the end of the recording
    EXPECT_EQ(fight.Combat().CurrentStage, CombatManager::Stage::PostCombat);
    fight.Combat().ShutdownCombat(true);
    EXPECT_EQ(fight.game->Random->Seed, 42);
  }
};

}  // namespace

TEST_F(InputRecorderTest, ReplayMatchesEveryTick) {
  fight.AddTowerKind(50).m_healthAtLevel = {60};
  fight.RecordTower(50, {4, 4});
  fight.Walls({{3, 7}, {4, 7}, {5, 7}, {6, 7}});
  fight.AddUnitKind(2).LevelData[0]->Health = 40;
  fight.Load();
  const std::string town = fight.TownText();
  fight.Visit(town);
  for (int32_t i = 0; i < 5; ++i) {
    const Ref<UnitInstance> guard =
        TownInstance::CreateCombatant(*fight.game, 2, TestFight::Side::Defender, 1, false, true, true);
    guard->AddToWorld(FixedVector3(30 * i - 60, 0, 60));
    guard->SetRotation(512 * i);
    fight.town->AddCombatant(guard, false, nullptr);
  }

  Script script;
  script[3] = [&] {
    fight.Deploy({40, 0, 120});
    fight.Deploy({50, 0, 120});
  };
  script[4] = [&] {
    const auto& attackers = fight.Town().Attackers();
    ASSERT_EQ(attackers.size(), 2u);
    EXPECT_EQ(attackers[0]->InstanceID(), 256);
    EXPECT_EQ(attackers[1]->InstanceID(), 257);
  };
  for (int32_t i = 0; i < 18; ++i) {
    script[10 + 20 * i] = [this, i] { fight.Deploy({-120 + 12 * i, 0, 130}); };
  }
  ExpectTheSameReplay(town, script, 1200);
  EXPECT_GT(input.Recording()->m_destroyRecords.size(), 1u);
}

// A recording does not contain the scouting phase, so nothing that happens in it may affect the fight.
TEST_F(InputRecorderTest, ScoutingDoesNotAffectFight) {
  fight.AddUnitKind(2).LevelData[0]->Health = 40;
  fight.AddUnitKind(3);
  fight.Load();
  const std::string town = fight.TownText();
  fight.Visit(town);
  const Ref<UnitInstance> guard = fight.Spawn(2, TestFight::Side::Defender, {0, 0, 60});
  for (const Ref<TargetableInstance>& summoner :
       {Ref<TargetableInstance>(guard), Ref<TargetableInstance>(fight.Star(0))}) {
    summoner->StatusEffects()->Add(
        New<PeriodicUnitSummon>(summoner, 3, 1, 2, 30, 0, UnitSummonEffect::EffectList(), false));
  }
  Script script;
  script[0] = [&] {
    ASSERT_EQ(fight.Town().Defenders().size(), 1u);
    EXPECT_EQ(fight.Town().Defenders()[0]->TemplateID(), 2);
  };
  script[10] = [&] { fight.Deploy({0, 0, 100}); };
  ExpectTheSameReplay(town, script, 300);
}

// The replay must draw the same random numbers for the effects.
TEST_F(InputRecorderTest, ReplaysRandomlyPlacedEffects) {
  const auto cone = New<TargetSelectCombatResultData>();
  cone->m_selectType = CombatTargetSelectType::Cone;
  cone->m_targetType = Enums::EffectTargetFilter::Enemies;
  cone->m_coneAngle = 30;
  cone->m_coneHeight = FixedValue(40);
  cone->m_damage = TestBattle::Damage(3)->GetResults(1)->BaseResults()->m_damage;
  using Info = SerializedCombatEffectInfo;
  for (const auto& shape :
       {Info::CreateSerializedInstantInfo(0, 0, 0, PositionSelectTime::Start, CombatResultTargetSelector::Primary),
        Info::CreateSerializedUnitGroupPlacementInfo(0, 0, 0, 2, FixedValue(22)),
        Info::CreateSerializedRandomTileInfo(0, 0, 0, FixedValue(33))}) {
    const auto info = New<SerializedCombatResultEffectInfo>(shape);
    info->OnPostLoad();
    fight.soldier.AttackEffectData.push_back(New<CombatEffectLevelData>(
        std::vector<Ref<CombatEffectLevelResults>>{New<CombatEffectLevelResults>(cone, nullptr)}, info));
  }
  fight.Load();
  const std::string town = fight.TownText();
  fight.Visit(town);
  Script script;
  for (int32_t i = 0; i < 6; ++i) {
    script[10 + 20 * i] = [this, i] { fight.Deploy({-30 + 12 * i, 0, 60}); };
  }
  ExpectTheSameReplay(town, script, 600);
  EXPECT_FALSE(input.Recording()->m_destroyRecords.empty());
}

// Otherwise the verification would report a fair fight as manipulated.
TEST_F(InputRecorderTest, ReplaysDestructionOfAddedBuildings) {
  const auto block = New<CombatResultData>();
  block->m_effectResults = New<ServerShared::ResultList>();
  block->m_effectResults->AddResult(New<ResAddBuildings>(TestTown::House1, TestTown::House1, 3, 1, 1));
  const auto info = New<SerializedCombatResultEffectInfo>();
  info->OnPostLoad();
  fight.soldier.ActivateEffectData = {New<CombatEffectLevelData>(
      std::vector<Ref<CombatEffectLevelResults>>{New<CombatEffectLevelResults>(nullptr, block)}, info)};
  fight.Load();
  const std::string town = fight.TownText();
  fight.Visit(town);
  fight.Combat().AddTempBuilding(fight.Place(TestTown::House1, {10, 10}));  // while the player is scouting
  Script script;
  for (int32_t i = 0; i < 6; ++i) {
    script[10 + 20 * i] = [this, i] { fight.Deploy({-30 + 12 * i, 0, 60}); };
  }
  ExpectTheSameReplay(town, script, 600);
  EXPECT_FALSE(input.Recording()->m_destroyRecords.empty());
}

// The walls get other ids when the town is deserialized, which must not count as a difference. The town has no gate,
// because a layout with stored roads keeps none.
TEST_F(InputRecorderTest, ReplaysFightAtPointOfInterest) {
  fight.AddUnitKind(2).LevelData[0]->Health = 40;
  fight.Load();
  const auto poi = New<POIData>();
  POIGrid& layout = *poi->LayoutData->Grid;
  for (const int32_t x : {-6, 6}) {
    layout.AddObject(New<POIBuilding>(TestTown::House3, IntVector2{3, 3}, 1, x + 10, true), x, 1);
  }
  for (int32_t x = -3; x <= 3; ++x) {
    const auto wall = New<POIWall>();
    wall->Tier = 1;
    layout.AddObject(wall, x, -4);
  }
  for (const int32_t y : {-6, -5, -3, -2}) layout.AddObject(New<POIRoad>(), 0, y);
  const auto monsters = New<POIMonsterGroup>();
  monsters->TemplateID = 2;
  monsters->SetCount(4);
  monsters->SetWander(true);
  layout.AddObject(monsters, 0, 0);
  layout.PreSave();
  layout.PostLoad();
  const Ref<TownData> town = POIData::MakeTownData(poi.Get(), fight.game.Get(), true);
  const std::string text = SerializerBridge::ToJson(town);
  fight.data = town;
  TownInstance::LoadNewTown(*fight.game, town);
  fight.town = fight.game->CurrentTown;

  int32_t fallenWalls = 0;
  Script script;
  for (int32_t i = 0; i < 8; ++i) {
    script[10 + 20 * i] = [this, i] { fight.Deploy({12 * i - 40, 0, 100}); };
  }
  script[1499] = [&] {
    for (const auto& wall : fight.Town().Walls()) fallenWalls += wall->HP == 0;
  };
  ExpectTheSameReplay(text, script, 1500, SUPPLYRUN, poi.Get());
  EXPECT_GT(fallenWalls, 0);
}

// The power damages a cone. Each carrier also summons one unit nearby and one on a random tile.
TEST_F(InputRecorderTest, ReplaysRandomEffectsOfPower) {
  const auto effect = [](Ref<SerializedCombatEffectInfo> a_shape, Ref<CombatEffectLevelResults> a_results) {
    const auto info = New<SerializedCombatResultEffectInfo>(std::move(a_shape));
    info->OnPostLoad();
    return New<CombatEffectLevelData>(std::vector<Ref<CombatEffectLevelResults>>{std::move(a_results)}, info);
  };
  const auto summons = [&](Ref<SerializedCombatEffectInfo> a_shape) {
    const auto result = New<CombatResultData>();
    result->m_summonCreature = New<CombatResultSummonCreature>(
        std::vector<int32_t>{2}, 1, 1, New<ValueProvider>(ValueProvider::ValueType::NotScalable, 1, 0, 0),
        FixedValue(3), true, false);
    return effect(std::move(a_shape), New<CombatEffectLevelResults>(nullptr, result));
  };
  const auto cone = New<TargetSelectCombatResultData>();
  cone->m_selectType = CombatTargetSelectType::Cone;
  cone->m_targetType = Enums::EffectTargetFilter::EnemyBuildings;
  cone->m_targetRequirements = New<CombatTargetSelectRequirements>();
  cone->m_coneAngle = 60;
  cone->m_coneHeight = FixedValue(80);
  cone->m_damage = TestFight::Damage(30)->GetResults(1)->BaseResults()->m_damage;

  const auto power = New<CombatPowerTemplate>();
  power->m_templateID = 7;
  power->m_targetCap = -1;
  power->m_powerType = CombatPowerTemplate::CombatPowerTargetType::Targeted;
  power->m_powerCooldownInfo = {New<CooldownInfo>()};
  power->m_effectLevelData = {
      effect(SerializedCombatEffectInfo::CreateSerializedInstantInfo(0, 0, 0, PositionSelectTime::Start,
                                                                     CombatResultTargetSelector::Primary),
             New<CombatEffectLevelResults>(cone, nullptr)),
      summons(SerializedCombatEffectInfo::CreateSerializedUnitGroupPlacementInfo(0, 0, 0, 1, FixedValue(33))),
      summons(SerializedCombatEffectInfo::CreateSerializedRandomTileInfo(0, 0, 0, FixedValue(44)))};
  const auto powers = New<CombatPowerManager>();
  powers->Manifest = New<CombatPowerManifest>();
  powers->Manifest->CombatPowerTemplates = {power};
  fight.soldier.ActivePowerTID = power->m_templateID;
  fight.AddUnitKind(2);
  fight.Load();
  const std::string town = fight.TownText();
  fight.Visit(town);

  Script script;
  for (int32_t i = 0; i < 3; ++i) {
    script[5 * i] = [this, i] { fight.Deploy({20 * i - 20, 0, 60}); };
  }
  size_t most = 0;
  int32_t hits = 0;
  for (const int32_t tick : {30, 40}) {
    script[tick] = [&] { fight.Combat().Powers().ActivatePower(7, {0, 0, 50}); };
    script[tick + 1] = [&] { hits += fight.Star(1)->HP <= fight.Star(1)->MaxHP() - 90; };
    script[tick + 10] = [&] { most = std::max(most, fight.Town().Attackers().size()); };
  }
  ExpectTheSameReplay(town, script, 500);
  EXPECT_EQ(hits, 2);    // both uses hit with all three carriers
  EXPECT_EQ(most, 15u);  // three carriers, and two summoned units per carrier and use
}

TEST_F(InputRecorderTest, ExecutesInputsOfATickInReplayOrder) {
  struct Noted : InputRecord {
    Noted(std::string& a_log, GameInstance* a_game) : InputRecord(a_game), log(a_log) {}
    bool ExecuteWhenRecorded() const override { return true; }
    void Playback() override { log += "other "; }
    std::string& log;
  };
  fight.Load();
  fight.Start(OWNTOWN);
  std::string log;
  fight.Combat().OnUnitDeployed.Add(nullptr, [&](UnitInstance*) { log += "unit "; });
  input.Record(New<Noted>(log, fight.game.Get()));
  fight.Deploy({50, 0, 50});
  input.Record(New<Noted>(log, fight.game.Get()));
  EXPECT_EQ(log, "");
  fight.Tick();
  EXPECT_EQ(log, "unit other other ");
}

TEST_F(InputRecorderTest, SerializesRecordingsForServer) {
  fight.Load();
  fight.Start(PVPTOWNS);
  fight.Tick();
  fight.Deploy({1, 0, -1});
  fight.Tick();
  fight.DestroyStar(0);
  input.StopRecording();
  const Json recording = Json::Parse(SerializerBridge::ToJson(Ref<BattleRecording>(input.Recording())))["Obj"];
  EXPECT_EQ(recording["m_deployRecords"][0], Json::Parse(R"({"F":1,"P":"4000,0,ffffc000","I":0,"ID":256})"));
  EXPECT_EQ(recording["m_destroyRecords"].ToText(), fmt::format("[\"2,{:x},0\"]", fight.stars[0]->m_buildingId));
  EXPECT_TRUE(recording["m_initialTownStateJSON"].IsNull());
  EXPECT_EQ(recording["m_army"][0]["TID"], Json(1));
  EXPECT_EQ(recording["m_pvp"], Json(true));
  EXPECT_EQ(*recording["$type"].AsText(), "QorvSim.Common.InputRecorder+BattleRecording, QVClient");
}

TEST_F(InputRecorderTest, SkipsUnknownUnits) {
  constexpr int32_t c_unknown = 99;
  fight.Load();
  fight.location.TownArmyOverride = New<TownArmyList>(TownArmyList::Seats{c_unknown, TestFight::c_soldier});
  fight.squad.insert(fight.squad.begin(), New<CitizenData>(c_unknown, 1));
  fight.data->AllCitizens = fight.squad;
  fight.Start(OWNTOWN);
  for (const int32_t unit : {c_unknown, TestFight::c_soldier}) {
    DeployCitizenRecord(fight.game.Get(), {50, 0, 50}, unit).Playback();
  }
  ASSERT_EQ(fight.Town().Attackers().size(), 1u);
  EXPECT_EQ(fight.Town().Attackers()[0]->TemplateID(), TestFight::c_soldier);
}

// The console's switches stay on after the fight in which they were changed.
TEST_F(InputRecorderTest, MarksLaterFightsInfluencedByConsole) {
  fight.Load();
  const auto isMarked = [&] {
    fight.Start(OWNTOWN);
    fight.Combat().ShutdownCombat(true);
    return input.Recording()->m_adj;
  };
  EXPECT_FALSE(isMarked());
  fight.energyAlwaysFull = true;
  EXPECT_TRUE(isMarked());
  fight.energyAlwaysFull = false;
  fight.Combat().SetUpdateCombatTimer(false);
  EXPECT_TRUE(isMarked());
}

TEST_F(InputRecorderTest, ReadsDamagedRecordsPartially) {
  for (const auto& [text, frame, building, unit] :
       {std::tuple{"1f,a,2", 31, 10, 2}, {"x,a,2", 0, 10, 2}, {"5", 5, 0, 0}, {"", 0, 0, 0}}) {
    SCOPED_TRACE(text);
    const auto record = FromJson<Ref<BuildingDestroyedRecord>>(Json(text));
    EXPECT_EQ(record->m_frameNumber, frame);
    EXPECT_EQ(record->m_building->InstanceID(), building);
    EXPECT_EQ(record->m_unit->InstanceID(), unit);
  }
  fight.Load();
  const auto stranger = New<DeployCitizenRecord>(fight.game.Get(), FixedVector3::ZERO, 99);
  EXPECT_EQ(stranger->m_armyIndex, -1);
  EXPECT_NO_THROW(stranger->Playback());
  input.SetRecording(New<BattleRecording>());
  EXPECT_THROW(input.PreparePlayback(nullptr, nullptr), std::exception);
}

// Its owner would otherwise save a town without gates.
TEST_F(InputRecorderTest, KeepsRoadsOfTownOnDisplay) {
  fight.Load();
  const Ref<TownData> town = fight.game->CurrentTown->Data;
  town->Grid->m_autoRouteRoads = true;
  input.SetRecording(New<BattleRecording>());
  input.Recording()->m_army.emplace();
  input.PreparePlayback(nullptr, town);
  EXPECT_TRUE(town->Grid->m_autoRouteRoads);
}

TEST_F(InputRecorderTest, RejectsFileNamesWithPaths) {
  input.SetRecording(New<BattleRecording>());
  input.Recording()->m_rndSeed = 5;
  for (const char* name : {"", "a/b", "..", "../x", "a\\b"}) EXPECT_FALSE(input.SaveRecording(name)) << name;
  ASSERT_TRUE(input.SaveRecording("first fight"));
  input.Recording()->m_rndSeed = 6;
  for (const char* name : {"../Recordings/first fight", "second fight"}) EXPECT_FALSE(input.LoadRecording(name));
  EXPECT_EQ(input.Recording()->m_rndSeed, 6);
  ASSERT_TRUE(input.LoadRecording("first fight"));
  EXPECT_EQ(input.Recording()->m_rndSeed, 5);
}

}  // namespace qorv
