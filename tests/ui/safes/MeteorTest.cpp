#include <gtest/gtest.h>

#include "engine/animation/Animator.h"
#include "engine/content/Content.h"
#include "engine/scene/Scenes.h"
#include "localisation/LocalizationText.h"
#include "simulation/economy/crystals/CrystalAttributeData.h"
#include "simulation/economy/crystals/CrystalAttributeManager.h"
#include "simulation/economy/crystals/CrystalInstance.h"
#include "simulation/economy/crystals/CrystalInventory.h"
#include "simulation/economy/rewards/LootAmounts.h"
#include "simulation/economy/rewards/LootRewards.h"
#include "simulation/economy/safes/SafeManager.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "tests/support/TestScreens.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/QorvUISettings.h"
#include "ui/crystals/CrystalInspectionUI.h"
#include "ui/hud/ResourceShower.h"
#include "ui/safes/CrystalRewardEntry.h"
#include "ui/safes/LootRewardInfo.h"
#include "ui/safes/MeteorModelData.h"
#include "ui/safes/MeteorRankData.h"
#include "ui/safes/OpenMeteorUI.h"
#include "ui/safes/SafeContents.h"

namespace qorv {
namespace {

using State = CrystalRewardEntry::DisplayState;
constexpr int32_t c_screen = 7017005;
constexpr int32_t c_meteorOfAll = 31;

struct MeteorTest : testing::Test {
  TestGame game{"Trained"};
  OpenMeteorUI* screen = game.Canvas().LoadAndInstantiateTID<OpenMeteorUI>(c_screen);

  // Returns a meteor whose artifacts are already in the player's inventory.
  Ref<LootRewardInfo> Meteor(int a_artifacts) const {
    const auto& modifiers = CrystalAttributeManager::Get().Manifest->m_propertyModifierEntries;
    const auto rolled = New<LootTableRewards>();
    for (int i = 0; i < a_artifacts; ++i) {
      const auto attributes = New<CrystalAttributeData>();
      attributes->Slot = 1 + i % 5;
      attributes->Faction = Enums::FACTION::GENERIC;
      attributes->PrimaryModifierName = modifiers.front()->ModifierName;
      game.Player().Info->CrystalInventory->AddNewCrystal(attributes);
      rolled->Rewards.push_back(New<CrystalAttributeDataReward>(attributes, 1));
    }
    return New<LootRewardInfo>(rolled, SafeManager::Find(c_meteorOfAll));
  }
  std::vector<CrystalRewardEntry*> Cards() const { return screen->Owner().GetAllInChildren<CrystalRewardEntry>(); }
  bool IsDone() const { return TestScreen(screen).IsShown("Close"); }
};

TEST_F(MeteorTest, CanBeClosedAfterLastArtifactIsRevealed) {
  screen->Show({Meteor(2), Meteor(3), Meteor(5)}, nullptr);
  game.Settle();
  const TestScreen places(screen);
  for (const char* place : {"A", "B", "C", "D", "E"}) {
    EXPECT_EQ(places.IsShown(std::string("Places/") + place), *place <= 'C') << place;
  }
  const std::vector<CrystalRewardEntry*> cards = Cards();
  ASSERT_EQ(cards.size(), 10);
  for (CrystalRewardEntry* card : cards) {
    EXPECT_FALSE(IsDone());
    TestScreen(card).Press("");
  }
  game.Settle();
  EXPECT_TRUE(IsDone());

  TestScreen(cards[0]).Press("");
  auto* inspection = game.Canvas().Owner().GetInChildren<CrystalInspectionUI>();
  ASSERT_TRUE(inspection);
  EXPECT_EQ(inspection->CrystalInstance(), cards[0]->CrystalInstance());
  inspection->del_CrystalSold.Raise(inspection);
  EXPECT_FALSE(cards[0]->Owner().Active());
  game.Settle();
  TestScreen(inspection).Press("Panel/Close");  // fails if something covers the button
}

TEST_F(MeteorTest, SoldArtifactDoesNotFlyToArsenal) {
  game.Open("WorldRegionTownNameHUDUI");
  game.Open("TownHUDUI");
  screen->Show(Meteor(2), nullptr);
  game.Settle();
  CrystalRewardEntry* card = Cards().front();
  card->OnTap();
  card->OnTap();
  auto* inspection = game.Canvas().Owner().GetInChildren<CrystalInspectionUI>();
  ASSERT_TRUE(inspection);
  inspection->del_CrystalSold.Raise(inspection);
  DestroyNow(&screen->Owner());
  EXPECT_EQ(Scenes::All<ResourceShower>().size(), 1U);
}

TEST_F(MeteorTest, FirstTapRevealsCardAndLaterTapsShowDetails) {
  screen->Show(Meteor(1), nullptr);
  TestClock::Frames(20);
  CrystalRewardEntry& card = *Cards().front();
  int revealed = 0;
  int asked = 0;
  card.del_ArtifactRevealed.Add(&card, [&] { ++revealed; });
  card.del_ShowArtifactDetails.Clear();
  card.del_ShowArtifactDetails.Add(&card, [&](CrystalRewardEntry*) { ++asked; });
  for (const State state : {State::REVEALED, State::REVEALED_IDLE, State::REVEALED_IDLE}) {
    card.OnTap();
    EXPECT_EQ(card.State(), state);
  }
  EXPECT_EQ(revealed, 1);
  EXPECT_EQ(asked, 2);
  EXPECT_FALSE(TestScreen(&card).IsShown("Front/People"));  // generic crystals have no faction
}

TEST_F(MeteorTest, SecondOfTwoQuickTapsShowsNoDetails) {
  screen->Show(Meteor(1), nullptr);
  game.Settle();
  const TestScreen card(Cards().front());
  card.Press("");
  TestClock::Frames(3);
  EXPECT_NE(card.SeenScreen::Press(""), "");
  game.Settle();
  card.Press("");
  EXPECT_TRUE(game.Canvas().Owner().GetInChildren<CrystalInspectionUI>());
}

TEST_F(MeteorTest, FourMeteorsLeaveMiddleEmpty) {
  screen->Show({Meteor(1), Meteor(1), Meteor(6), Meteor(1)}, nullptr);
  TestClock::Frames(2);
  for (const char* place : {"A", "B", "C", "D", "E"}) {
    EXPECT_EQ(TestScreen(screen).IsShown(std::string("Places/") + place), *place != 'C') << place;
  }
  int closed = 0;
  screen->del_fadeOutPeak = [&] { ++closed; };
  screen->SetSkipClose(true);
  SeenScreen::PressBack();
  EXPECT_EQ(closed, 1);  // the caller hides the screen
  EXPECT_TRUE(screen->Owner().Shown());
}

TEST_F(MeteorTest, CanBeClosedWithoutArtifacts) {
  screen->Show(Meteor(0), nullptr);
  game.Settle();
  EXPECT_TRUE(IsDone());
  TestScreen(screen).Press("Close");
}

TEST_F(MeteorTest, ShowsTotalResourcesOfAllMeteors) {
  const Ref<LootRewardInfo> first = Meteor(1);
  const Ref<LootRewardInfo> second = Meteor(1);
  first->LootRewards()->Rewards.push_back(New<ResourceReward>(Enums::RTYPE::GOLD, 1200));
  second->LootRewards()->Rewards.push_back(New<ResourceReward>(Enums::RTYPE::GOLD, 34));
  screen->Show({first, second}, nullptr);
  game.Settle();
  const TestScreen gained(screen);
  EXPECT_EQ(gained.Text("Gained/Gold/Number"), "+1,234");
  EXPECT_FALSE(gained.IsShown("Gained/Dust"));
  EXPECT_FALSE(gained.IsShown("Gained/Gems"));
}

TEST_F(MeteorTest, InvalidArtifactDoesNotBlockOthers) {
  const Ref<LootRewardInfo> meteor = Meteor(2);
  const auto* broken = As<CrystalAttributeDataReward>(meteor->LootRewards()->Rewards.front().Get());
  broken->AttributeData()->Rarity = Enums::RARITY::NONE;
  screen->Show(meteor, nullptr);
  game.Settle();
  ASSERT_EQ(Cards().size(), 2);
  for (CrystalRewardEntry* card : Cards()) card->OnTap();
  game.Settle();
  EXPECT_TRUE(IsDone());
}

TEST_F(MeteorTest, FallsBackToFragmentsOfOtherTypes) {
  const Ref<MeteorModelData> models = Content::Load<MeteorModelData>("Settings/Meteors");
  const auto piece = [&](SafePrefabType a_kind) {
    return models->GetFragmentTID(Enums::RARITY::RARE, false, 2, a_kind);
  };
  EXPECT_NE(piece(SafePrefabType::METEOR_RARE), 0);
  EXPECT_EQ(piece(SafePrefabType::METEOR_ALIEN), piece(SafePrefabType::METEOR_RARE));
  EXPECT_EQ(models->GetFragmentTID(Enums::RARITY::RARE, false, 5, SafePrefabType::METEOR_RARE), 0);
}

TEST_F(MeteorTest, ArtifactCountsMatchRankData) {
  int meteors = 0;
  for (const Ref<SafeTemplate>& safe : SafeManager::Get().Manifest->SafeTemplates) {
    const LootAmountsTemplate* amounts = SafeContents::AmountsOf(*safe);
    if (!safe->IsMeteorSafe() || !amounts || amounts->m_crystals == 0) continue;
    const MeteorRankData::MeteorRarityInfo* promise = MeteorRankData::Instance()->GetInfoFromRarity(safe->Rarity);
    ASSERT_TRUE(promise) << safe->DebugName;
    EXPECT_LE(promise->m_minAmount, amounts->m_crystals) << safe->DebugName;
    EXPECT_GE(promise->m_maxAmount, amounts->m_crystals) << safe->DebugName;
    ++meteors;
  }
  EXPECT_GE(meteors, 3);
}

TEST(MeteorRanks, ReturnsChanceAsTextOrNull) {
  MeteorRankData::RarityChance chance;
  chance.m_rarityChance = Enums::RARITYCHANCE::FAIR;
  EXPECT_EQ(chance.GetLocalizedChance()->SectionKey(), "Rarity_Fair");
  chance.m_rarityChance = static_cast<Enums::RARITYCHANCE>(8);
  EXPECT_FALSE(chance.GetLocalizedChance());
}

}  // namespace
}  // namespace qorv
