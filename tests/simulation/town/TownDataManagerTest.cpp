#include "simulation/town/TownDataManager.h"

#include <gmock/gmock.h>

#include <array>

#include "simulation/economy/progression/Experience.h"
#include "tests/simulation/town/TestTownLevels.h"

namespace qorv {
namespace {

using testing::ElementsAre;

TEST(TownDataManager, ProvidesContentOfEachLevel) {
  constexpr std::array<int32_t, 3> c_slots = {2, 0, 1};
  const auto levels = TestTownLevels(3, [&](TownDataTemplate& a_level) {
    a_level.m_additionalDefenseSlots = c_slots[static_cast<size_t>(a_level.m_townHallLevel) - 1];
    if (a_level.m_townHallLevel == 2) return;
    a_level.m_buildingTemplateDatas.push_back(New<TownDataTemplate::BuildingTemplateData>(7, 1));
    a_level.m_buildingTemplateDatas.push_back(
        New<TownDataTemplate::BuildingTemplateData>(10 + a_level.m_townHallLevel, 1));
  });
  EXPECT_EQ(levels->MaxTowerSlots(), 3);
  EXPECT_EQ(levels->MaxTownLevel(), 3);
  for (const auto& [slot, level] : {std::pair{0, 1}, {1, 1}, {2, 3}, {3, -1}}) {
    EXPECT_EQ(levels->GetUnlockLevel(slot), level) << slot;
  }
  EXPECT_THAT(levels->GetAvailableFodder(0), ElementsAre());
  EXPECT_THAT(levels->GetAvailableFodder(2), ElementsAre(7, 11));
  EXPECT_THAT(levels->GetAvailableFodder(9), ElementsAre(7, 11, 13));
  EXPECT_EQ(levels->GetFodderUnlockLevel(13), 3);
  EXPECT_EQ(levels->GetFodderUnlockLevel(14), -1);
  EXPECT_FALSE(levels->FindTownData(4));
  EXPECT_EQ(Experience::RequiredPoints(3), 200);
}

TEST(TownDataManager, ReturnsDefaultsWithoutContent) {
  TownDataManager& levels = CoreManager::Ensure<TownDataManager>();
  EXPECT_EQ(TownDataManager::Instance(), &levels);
  EXPECT_FALSE(levels.FindTownData(1));
  EXPECT_EQ(levels.GetUnlockLevel(0), -1);
}

}  // namespace
}  // namespace qorv
