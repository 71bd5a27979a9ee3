// Tests numbers at the limits of their range in records and rewards.
#include <gtest/gtest.h>

#include <limits>

#include "serialization/json/QSJsonReader.h"
#include "serialization/json/SerializerBridge.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/DefenseTowerUnitData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/town/buildings/PlayerTownBuildingData.h"
#include "simulation/units/UnitManager.h"
#include "simulation/world/PvPData.h"

namespace qorv {
namespace {

constexpr int32_t c_most = std::numeric_limits<int32_t>::max();

TEST(Limits, CountsDoNotOverflow) {
  const auto units = New<UnitManager>();
  const auto citizen = New<CitizenData>(1, 1);
  citizen->SetTokenCount(c_most);
  citizen->ModifyTokenAmount(5, nullptr, false);
  EXPECT_EQ(citizen->RewardTokens(), c_most);

  DefenseTowerUnitData tower(1);
  tower.UpgradeTokens = c_most;
  tower.ModifyTokenAmount(5, nullptr, false);
  EXPECT_EQ(tower.UpgradeTokens, c_most);

  PlayerTownBuildingData building(1);
  building.SetLegacyMaxInstances(c_most);
  building.IncreaseMaxInstanceCount(1);
  EXPECT_EQ(building.MaxInstances(), c_most);

  EXPECT_EQ(PvPData::GetDisplayELO(1000, c_most), c_most);
}

TEST(Limits, ClampsLevelsOfDamagedRecords) {
  const auto units = New<UnitManager>();
  for (const auto& [text, level] :
       {std::pair{R"({"TID":1,"LVL":-2147483648})", 0}, {R"({"TID":1,"LVL":2147483647})", 1000000}}) {
    QSJsonReader reader{std::string(text)};
    EXPECT_EQ(New<CitizenData>(reader)->Level(), level);
    EXPECT_EQ(FromJson<Ref<CitizenData>>(std::string(text))->Level(), level);
  }
}

TEST(Limits, AddsResourcesWithoutExistingBalances) {
  QSJsonReader reader{std::string("{}")};
  const auto info = New<PlayerInfoData>(reader);
  info->IncrementResource(Enums::RTYPE::GOLD, 5);
  EXPECT_EQ(info->GetResourceBalance(Enums::RTYPE::GOLD), 5);
}

}  // namespace
}  // namespace qorv
