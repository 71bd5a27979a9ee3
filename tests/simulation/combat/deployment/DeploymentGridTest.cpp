#include "simulation/combat/deployment/DeploymentGrid.h"

#include <gmock/gmock.h>

#include "simulation/combat/deployment/ClosestStarBuildingDestroyed.h"
#include "simulation/combat/deployment/DeploymentZoneContainer.h"
#include "tests/simulation/combat/TestFight.h"

namespace qorv {
namespace {

using enum DeploymentType;
using testing::ElementsAre;
using testing::UnorderedElementsAre;

struct DeploymentGridTest : testing::Test, TestFight {
  DeploymentZoneContainer& zones = *data->DeploymentZones;

  DeploymentType TypeAt(int32_t a_x, int32_t a_y) const { return town->DeploymentGrid->GetDeploymentType(a_x, a_y); }
  static Ref<DeploymentZone> Everywhere(DeploymentType a_type = Deployable, int32_t a_priority = 0) {
    return New<DeploymentZone>(IntVector2(-40, -40), IntVector2(40, 40), a_type, a_priority, 1);
  }
};

TEST_F(DeploymentGridTest, BuildingsBlockDeploymentUntilDestroyed) {
  BuildingTemplate& house = *manager->FindBuilding(House2);
  house.Dimension = {3, 3};
  house.DeploymentDimesnion = {2, 2};
  house.DeploymentPriority = 1;
  zones.m_initialZones = {Everywhere()};
  Load();
  town->ResetDeploymentZones();
  const auto isClosed = [&] {
    std::vector<std::pair<int32_t, int32_t>> closed;
    for (const auto& [x, y] : {std::pair{-2, -2}, {4, 4}, {-3, 0}, {5, 5}, {0, 0}}) {
      if (TypeAt(x, y) == Invalid) closed.emplace_back(x, y);
    }
    return closed;
  };
  const auto whole = ElementsAre(std::pair(-2, -2), std::pair(4, 4), std::pair(0, 0));
  EXPECT_THAT(isClosed(), whole);
  EXPECT_EQ(TypeAt(15, 15), Deployable);
  EXPECT_EQ(TypeAt(16, 15), Invalid);  // outside of the grid

  Start(Location::LOCATIONTYPE::TUTORIAL);
  DestroyStar(1);
  EXPECT_THAT(isClosed(), ElementsAre());
  Combat().ShutdownCombat(true);
  EXPECT_THAT(isClosed(), whole);
}

TEST_F(DeploymentGridTest, FirstOfEqualZonesCounts) {
  Load();
  const auto first = Everywhere(Deployable, 1), second = Everywhere(Invalid, 1), above = Everywhere(Suppressible, 2);
  for (const auto& zone : {first, second, above}) town->AddActiveDeploymentZone(zone);
  EXPECT_EQ(TypeAt(0, 0), Suppressible);
  town->RemoveActiveDeploymentZone(above);
  EXPECT_EQ(TypeAt(0, 0), Deployable);
  town->RemoveActiveDeploymentZone(first);
  EXPECT_EQ(TypeAt(0, 0), Invalid);
}

TEST_F(DeploymentGridTest, ConvertsWorldPositionsToTiles) {
  const auto tile = [](int32_t a_raw) {
    return DeploymentGrid::WorldToTileCoordinates({FixedValue::FromRaw(a_raw), FixedValue(11)}).X;
  };
  EXPECT_EQ(tile(0), 0);
  EXPECT_EQ(tile(-10), 0);  // the fixed-point division rounds it to zero
  EXPECT_EQ(tile(-11), -1);
}

TEST_F(DeploymentGridTest, ZoneOpensWhenItsBuildingIsDestroyed) {
  const auto zone = New<BuildingIDDeploymentZone>();
  zone->m_rectangle = Rectangle(IntVector2(5, 5), IntVector2(6, 6));
  zones.m_activatableZones = {zone};
  zones.ConvertToSerializedDeploymentZones();
  Load();
  zone->m_buildinInstanceIDs = {Star(1)->InstanceID(), Star(2)->InstanceID()};
  for (int32_t fight = 0; fight < 2; ++fight) {
    Start(Location::LOCATIONTYPE::TUTORIAL);
    DestroyStar(0);
    EXPECT_EQ(TypeAt(5, 5), Invalid);
    DestroyStar(2);
    EXPECT_EQ(TypeAt(5, 5), Deployable);
    DestroyStar(1);
    town->RemoveActiveDeploymentZone(zone);
    EXPECT_EQ(TypeAt(5, 5), Invalid);  // it opens only once per battle
    Combat().ShutdownCombat(true);
  }
}

TEST(DeploymentZoneContainer, ReadsActivatableZonesFromServer) {
  const auto sent = New<DeploymentZoneContainer>();
  for (const int32_t id : {1, 4}) sent->m_initialZones.emplace_back(New<DeploymentZone>())->ID = id;
  const auto zone = New<BuildingIDDeploymentZone>();
  zone->ID = 2;
  zone->m_rectangle = Rectangle(IntVector2(1, 2), IntVector2(3, 4));
  zone->m_buildinInstanceIDs = {7};
  sent->m_activatableZones = {zone};
  const auto read = SerializerBridge::FromJson(SerializerBridge::ToJson(sent)).GetObject<DeploymentZoneContainer>();
  ASSERT_TRUE(read);
  ASSERT_EQ(read->m_serializedActivatableZones.size(), 1u);
  const auto* opened = As<BuildingIDDeploymentZone>(read->m_serializedActivatableZones[0].Get());
  ASSERT_TRUE(opened);
  EXPECT_EQ(opened->m_rectangle, zone->m_rectangle);
  EXPECT_THAT(opened->m_buildinInstanceIDs, ElementsAre(7));
  EXPECT_EQ(read->AllocID(), 3);
  EXPECT_EQ(DeploymentZoneContainer().AllocID(), 1);
}

// In the coordinates of AddZones, the three star buildings are at x = 1, 11 and 21.
struct StarZonesTest : DeploymentGridTest {
  std::vector<Ref<ClosestStarBuildingDestroyed>> ring;

  void AddZones(const std::vector<std::pair<int32_t, int32_t>>& a_zones) {  // index in the ring, x
    for (const auto& [number, x] : a_zones) {
      const IntVector2 tile(x - 10, 5);
      ring.push_back(New<ClosestStarBuildingDestroyed>(tile, tile, Deployable, 1, number + 1));
      ring.back()->m_linkedIndex = number;
      zones.m_activatableZones.push_back(ring.back());
    }
    zones.ConvertToSerializedDeploymentZones();
    Load();
    Start(Location::LOCATIONTYPE::TUTORIAL);
  }
  std::vector<int32_t> Open() const {
    std::vector<int32_t> open;
    for (const auto& zone : ring) {
      if (TypeAt(zone->m_rectangle.Left(), 5) == Deployable) open.push_back(zone->m_linkedIndex);
    }
    return open;
  }
};

TEST_F(StarZonesTest, EachStarBuildingOpensEqualShare) {
  AddZones({{4, 21}, {0, 1}, {1, 4}, {2, 11}, {3, 16}, {5, -2}});
  DestroyStar(0);
  EXPECT_THAT(Open(), UnorderedElementsAre(0, 1));  // if two zones are equally close, the next one in the ring opens
  DestroyStar(1);
  EXPECT_THAT(Open(), UnorderedElementsAre(0, 1, 2, 3));
  DestroyStar(2);
  EXPECT_THAT(Open(), UnorderedElementsAre(0, 1, 2, 3, 4, 5));
  EXPECT_FALSE(ring[0]->GetNextZoneWithOffset(1));  // the group has been cleared
}

TEST_F(StarZonesTest, OpensSingleZoneBetweenOpenOnes) {
  AddZones({{0, 1}, {1, 6}, {2, 11}, {3, 22}});
  DestroyStar(0);
  EXPECT_THAT(Open(), UnorderedElementsAre(0, 1));
  DestroyStar(1);
  EXPECT_THAT(Open(), UnorderedElementsAre(0, 1, 2, 3));
}

TEST_F(StarZonesTest, RingWithGapStaysClosed) {
  AddZones({{0, 1}, {1, 6}, {3, 11}});
  DestroyStar(0);
  EXPECT_THAT(Open(), ElementsAre());
}

}  // namespace
}  // namespace qorv
