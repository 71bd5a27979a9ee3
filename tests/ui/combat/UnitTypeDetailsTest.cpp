#include "ui/combat/UnitTypeDetails.h"

#include <gtest/gtest.h>

#include "simulation/economy/crystals/CrystalAttributeData.h"
#include "simulation/economy/crystals/CrystalInstance.h"
#include "simulation/economy/crystals/CrystalInventory.h"
#include "simulation/economy/crystals/CrystalSetManager.h"
#include "simulation/economy/crystals/CrystalSlotData.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/town/TownData.h"
#include "tests/support/TestScreens.h"
#include "ui/combat/RecommendationTemplates.h"

namespace qorv {
namespace {

struct UnitTypeDetailsTest : testing::Test {
  TestGame game{"Trained"};
  TestScreen panel = game.Open("UnitTypeDetails");
  CitizenData& unit = *game.Player().Town->GetCitizenDataByID(1);

  // Equips one crystal per slot, each of the given set.
  void Wear(const std::vector<int32_t>& a_sets) {
    int32_t slot = 0;
    CrystalInventory spare;
    unit.CrystalSlotData = New<CrystalSlotData>(Enums::FACTION::MILITARY);
    for (const int32_t set : a_sets) {
      const auto attributes = New<CrystalAttributeData>();
      attributes->SetIndex = set;
      attributes->Slot = ++slot;
      attributes->Faction = Enums::FACTION::MILITARY;
      spare.AddExistingCrystal(New<CrystalInstance>(attributes));
      unit.CrystalSlotData->EquipCrystal(0, spare);
    }
    panel.Get<UnitTypeDetails>()->Show();
    panel.Get<UnitTypeDetails>()->SetCrystalSetDetails(&unit);
    TestClock::Frames(1);
  }
};

}  // namespace

TEST_F(UnitTypeDetailsTest, ShowsARowForEachActiveSet) {
  const CrystalSetTemplate& first = *CrystalSetManager::Find(1);
  const std::vector<int32_t> tiers = first.GetSetPieceRequirements();
  Wear({});
  EXPECT_FALSE(panel.IsShown("Sets"));
  Wear({1, 2, 1});
  EXPECT_EQ(panel.Text("Set1/Text"), first.GetDisplayText(tiers[0]));
  EXPECT_FALSE(panel.IsShown("Set2"));
  Wear({9, 9, 1, 1});  // set 9 does not exist
  EXPECT_EQ(panel.Text("Set1/Text"), first.GetDisplayText(tiers[0])) << "three bring more";
  EXPECT_FALSE(panel.IsShown("Set2"));
  auto& sets = CrystalSetManager::Get().Manifest->SetDataMap;
  sets[2] = sets[1];
  Wear({1, 1, 1});
  EXPECT_EQ(panel.Text("Set1/Text"), first.GetDisplayText(tiers[1]));
  Wear({1, 1, 1, 2, 2});
  EXPECT_TRUE(panel.IsShown("Set2"));
}

TEST(RecommendationSettingsTest, TiesGoToTheBetterCategory) {
  RecommendationSettingsTemplate settings;
  settings.m_scoreThresholds = {90, 60, 30};
  EXPECT_EQ(settings.GetCategory(90), RecommendationScoreCategory::Best);
  EXPECT_EQ(settings.GetCategory(89), RecommendationScoreCategory::Good);
  EXPECT_EQ(settings.GetCategory(30), RecommendationScoreCategory::Bad);
  EXPECT_EQ(settings.GetCategory(29), RecommendationScoreCategory::Worst);
}

}  // namespace qorv
