/*
 * Checks how building records are read from and written to JSON and how building templates are
 * looked up. Read picks the class of a record by its type tag; the record then finds its templates
 * through the manager, so these tests create a TestTown first. PostConstructInit afterwards fills
 * in what the text left open.
 */
#include "simulation/town/buildings/BuildingData.h"

#include <gmock/gmock.h>

#include "serialization/json/QSJsonReader.h"
#include "serialization/json/SerializerBridge.h"
#include "simulation/units/BuildingDataTowerSupport.h"
#include "tests/simulation/town/TestTown.h"

namespace qorv {
namespace {

Ref<BuildingData> Read(const std::string& a_text) {
  QSJsonReader reader(a_text);
  return BuildingData::ReadBuilding(reader);
}

TEST(BuildingData, ReadsTheClassOfItsTypeTag) {
  TestTown town;
  // The inner POS belongs to an unknown object and must not replace the outer one. An AID of 0
  // makes the record use the appearance of its own template, here 2.
  const Ref<BuildingData> house = Read(R"({"TID":2,"POS":"3,4","AID":0,"Other":{"POS":"1,1"}})");
  EXPECT_EQ(house->m_templateId, 2);
  EXPECT_EQ(house->GridPos(), IntVector2(3, 4));
  EXPECT_EQ(house->m_buildingId, 0);
  EXPECT_EQ(house->AppearanceTemplate()->m_templateID, 2);
  EXPECT_FALSE(Read("{}"));
  // A position needs exactly two parts, otherwise it is (0, 0). A part that is no number becomes 0
  // and the other part is kept.
  EXPECT_EQ(Read(R"({"POS":"3,4,5"})")->GridPos(), IntVector2());
  EXPECT_EQ(Read(R"({"POS":"x,7"})")->GridPos(), IntVector2(0, 7));

  const auto generator = Read(R"({"$type":"QorvSim.Common.BuildingDataTowerSupportShieldGenerator, X","TID":1})");
  EXPECT_TRUE(As<BuildingDataTowerSupportShieldGenerator>(generator));
  const auto support = Read(R"({"$type":"QorvSim.Common.BuildingDataTowerSupport, X","TID":1})");
  // Compares the exact type, because a cast would also accept a derived class.
  EXPECT_EQ(&support->Type(), &BuildingDataTowerSupport::StaticType());
}

TEST(BuildingData, WritesTheFormatOfTheServer) {
  TestTown town;
  BuildingData record(town.manager->FindBuilding(TestTown::TownHall), nullptr);
  record.m_buildingId = 7;
  record.SetGridPos({-3, 4});
  const Json json = ToJson(record);
  EXPECT_EQ(json.ToText(), R"({"BID":7,"TID":5,"AID":5,"FLG":1,"POS":"-3,4"})");
  const auto again =
      FromJson<Ref<BuildingData>>(std::string(R"({"m_buildingId":8,"m_templateId":3,"m_MainPOI":true})"));
  EXPECT_EQ(again->m_buildingId, 8);
  EXPECT_EQ(again->m_templateId, 3);
  EXPECT_TRUE(again->StarBuilding());
}

TEST(BuildingData, TownHallsAreStarBuildings) {
  TestTown town;
  const Ref<BuildingData> record = Read(R"({"TID":5,"FLG":0})");
  record->PostConstructInit(town.game.Get());
  // The text says FLG 0, but the initialization marks a town hall as a star building anyway. It
  // also assigns an id, as the record came without one.
  EXPECT_TRUE(record->StarBuilding());
  EXPECT_EQ(record->StarValue(), 1);
  EXPECT_NE(record->m_buildingId, 0);
  EXPECT_EQ(record->AppearanceID(), 5);
  // An appearance that does not exist is ignored and the old one stays.
  record->SetAppearanceID(4444);
  EXPECT_EQ(record->AppearanceID(), 5);
}

TEST(BuildingManager, UsesFirstOfDuplicates) {
  BuildingManifest manifest;
  for (const char* name : {"first", "second"}) {
    const auto kind = New<BuildingTemplate>();
    kind->TemplateID = 7;
    kind->DebugName = name;
    kind->m_WallType = WallType::Tee;
    manifest.BuildingTemplates.push_back(kind);
  }
  EXPECT_THROW(manifest.OnPostLoad(), std::out_of_range);  // there is no node block
  manifest.NodeBlocks.push_back(New<NodeBlock>());
  // The failed OnPostLoad could not assign a node block, as there was none yet. The lookups must
  // therefore complete the loading, or m_nodes below would not be set.
  EXPECT_EQ(manifest.FindBuilding(7)->DebugName, "first");
  EXPECT_EQ(manifest.GetWallTemplate(WallType::Tee)->DebugName, "first");
  EXPECT_EQ(manifest.BuildingTemplates[1]->m_nodes, manifest.NodeBlocks[0]);
}

TEST(BuildingTemplate, RotatesNodesWithTheBuilding) {
  TestTown town;
  const Ref<BuildingInstance> house = town.Place(TestTown::House3, {0, 0});
  const BuildingTemplate::Node node = BuildingTemplate::CreateNode(FixedValue(5), FixedValue(0));
  // The node lies at +5 on x and looks back along -x, toward the middle of the building. One
  // quarter turn moves the offset (5, 0, 0) to (0, 0, -5).
  EXPECT_NEAR(node.m_fwd.x.ToFloat(), -1, 0.01f);
  EXPECT_EQ(node.GetPosition(*house) - house->Position(), FixedVector3(5, 0, 0));
  house->SetQuarterTurns(1);
  EXPECT_EQ(node.GetLocalPosition(*house), FixedVector3(0, 0, -5));
  EXPECT_THROW(BuildingTemplate::GetTypeFromFunction("Nothing"), std::runtime_error);
  EXPECT_EQ(&BuildingTemplate::GetTypeFromFunction("TowerSupport"), &BuildingDataTowerSupport::StaticType());
}

}  // namespace
}  // namespace qorv
