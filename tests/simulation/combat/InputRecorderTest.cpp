#include "simulation/combat/InputRecorder.h"

#include <gtest/gtest.h>

#include "simulation/combat/BuildingDestroyedRecord.h"
#include "simulation/combat/TestFight.h"

namespace qorv {

using enum Location::LOCATIONTYPE;

namespace {

struct InputRecorderTest : testing::Test {
  TestFight fight;
  InputRecorder& input = *fight.game->Input;
};

}  // namespace

TEST_F(InputRecorderTest, AReplayIsTheSameOnEveryTick) {
  fight.AddTowerKind(50).m_healthAtLevel = {60};
  fight.RecordTower(50, {4, 4});
  fight.Walls({{3, 7}, {4, 7}, {5, 7}, {6, 7}});
  UnitTemplate& guard = fight.AddUnitKind(2);
  guard.LevelData[0]->Health = 40;
  fight.Load();
  const std::string town = fight.TownText();
  fight.Visit(town);
  fight.Spawn(2, TestFight::Side::Defender, {30, 0, 60})->SetRotation(512);
  fight.Spawn(2, TestFight::Side::Defender, {-40, 0, 40});
  fight.game->Random->ResetSequence(4711);
  fight.Start(OWNTOWN);
  std::vector<std::string> live = fight.States(3);
  fight.Deploy({40, 0, 120});
  fight.Deploy({50, 0, 120});
  const auto more = [&](int32_t a_ticks) {
    for (std::string& state : fight.States(a_ticks)) live.push_back(std::move(state));
  };
  more(1);
  const auto& attackers = fight.Town().Attackers();
  ASSERT_EQ(attackers.size(), 2u);
  EXPECT_EQ(attackers[0]->InstanceID(), 256);
  EXPECT_EQ(attackers[1]->InstanceID(), 257);
  more(300);
  fight.Deploy({-60, 0, 100});
  more(900);
  fight.Combat().BailOutOfCombat = true;
  more(1);
  fight.Combat().ShutdownCombat(false);
  ASSERT_GT(fight.game->Input->Recording()->m_destroyRecords.size(), 1u);

  fight.game->Random->ResetSequence(42);
  fight.Replay(fight.Received(town));
  EXPECT_NE(fight.Town().Data, fight.data);
  for (size_t i = 0; i < live.size(); ++i) {
    fight.Tick();
    ASSERT_EQ(fight.State(), live[i]) << "in tick " << i;
  }
  EXPECT_FALSE(fight.Combat().BuildingDestructionOutOfSync);
  EXPECT_EQ(fight.Combat().CurrentStage, CombatManager::Stage::CombatUnderWay);
  fight.Tick();  // the end of the recording
  EXPECT_EQ(fight.Combat().CurrentStage, CombatManager::Stage::PostCombat);
  fight.Combat().ShutdownCombat(true);
  EXPECT_EQ(fight.game->Random->Seed, 42);
}

TEST_F(InputRecorderTest, InputsOfOneTickRunAsInAReplay) {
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

TEST_F(InputRecorderTest, RecordingsAreWrittenAsTheServerReadsThem) {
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

TEST_F(InputRecorderTest, DamagedRecordsAreReadAsFarAsTheyGo) {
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

TEST_F(InputRecorderTest, FilesTakePlainNamesOnly) {
  input.SetRecording(New<BattleRecording>());
  input.Recording()->m_rndSeed = 5;
  for (const char* name : {"", "a/b", "..", "../x", "a\\b"}) EXPECT_FALSE(input.SaveRecording(name)) << name;
  ASSERT_TRUE(input.SaveRecording("first fight"));
  EXPECT_FALSE(input.LoadRecording("../Recordings/first fight"));
  EXPECT_EQ(input.Recording(), nullptr);
  ASSERT_TRUE(input.LoadRecording("first fight"));
  EXPECT_EQ(input.Recording()->m_rndSeed, 5);
}

}  // namespace qorv
