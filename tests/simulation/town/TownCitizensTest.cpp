#include <gmock/gmock.h>

#include "simulation/economy/currency/PurchaseInfo.h"
#include "simulation/ports/UnitViewPort.h"
#include "simulation/units/UnitInstancePool.h"
#include "tests/simulation/economy/TestEconomy.h"
#include "tests/simulation/town/TestTownLevels.h"

namespace qorv {
namespace {

using testing::ElementsAre;
using testing::UnorderedElementsAre;

// Only supports quest prompts.
class QuestView : public Object, public CitizenView {
 public:
  bool IsShowingQuestPrompt() const override { return isShowing; }
  void ShowNewQuestPrompt() override { isShowing = true; }
  void HideQuestPrompt() override { isShowing = false; }
  bool isShowing = false;
};

struct TownCitizensTest : testing::Test, TestEconomy, UnitViewPort {
  Ref<TownDataManager> townLevels =
      TestTownLevels(1, [](TownDataTemplate& a_level) { a_level.m_maxQuestsDisplayed = 3; });

  TownCitizensTest() {
    data->AllCitizens.clear();
    data->Grid->m_autoRouteRoads = true;
    for (const int32_t id : {2, 3, 4, 5}) AddUnitKind(id);
    for (const auto& unit : units->Manifest->UnitTemplates) {
      unit->IsCitizen = true;
      unit->TownPrefabID = 1;
    }
  }
  ~TownCitizensTest() override { town->RemoveActiveCitizens(); }
  InterfaceRef<UnitView> AcquireView(int32_t) override { return New<QuestView>(); }
  void ReleaseView(UnitView&) override {}

  Ref<CitizenData> Own(int32_t a_id, int32_t a_level, int32_t a_quest = 0) {
    const auto& citizen = data->AllCitizens.emplace_back(New<CitizenData>(a_id, a_level));
    citizen->CurrentQuestID = a_quest;
    return citizen;
  }
  std::vector<int32_t> Active(bool a_withPrompt = false) const {
    std::vector<int32_t> ids;
    for (const auto& citizen : town->ActiveCitizens()) {
      if (!a_withPrompt || citizen->CitizenRenderBehavior()->IsShowingQuestPrompt())
        ids.push_back(citizen->TemplateID());
    }
    return ids;
  }
  const UnitViewPort::Installation unitViewPort{*this};
};

TEST_F(TownCitizensTest, FirstTokensAddCitizen) {
  Load();
  PurchaseInfo info(LedgerReason::Reward);
  std::vector<int32_t> gained;
  town->OnGainedNewCitizen.Add(nullptr, [&](UnitTemplate& a_unit) { gained.push_back(a_unit.UnitTemplateID); });
  EXPECT_FALSE(town->ModifyCitizenRewardTokens(c_unit, 0, &info, true));
  EXPECT_FALSE(town->PlayerHasCitizen(c_unit));
  EXPECT_FALSE(town->ModifyCitizenRewardTokens(0, 5, &info, true));

  EXPECT_TRUE(town->ModifyCitizenRewardTokens(c_unit, 5, &info, true));
  ASSERT_TRUE(town->PlayerHasCitizen(c_unit));
  EXPECT_EQ(data->GetCitizenDataByID(c_unit)->RewardTokens(), 5);
  EXPECT_THAT(player->Info->Army->m_occupantIDs, ElementsAre(c_unit, c_soldier));
  ASSERT_TRUE(town->GetActiveCitizenByID(c_unit));
  EXPECT_TRUE(town->GetActiveCitizenByID(c_unit)->AddedToWorld);
  EXPECT_FALSE(town->ModifyCitizenRewardTokens(c_unit, 5, &info, true));
  EXPECT_EQ(data->GetCitizenDataByID(c_unit)->RewardTokens(), 10);
  EXPECT_THAT(gained, ElementsAre(c_unit));
  EXPECT_THAT(Booked(), ElementsAre("QV-QS-RESOURCE-1 5 Reward", "QV-QS-RESOURCE-1 5 Reward"));
}

TEST_F(TownCitizensTest, UnknownUnitsKeepTheirTokens) {
  constexpr int32_t c_unknown = 99;
  player->Info->Army = New<TownArmyList>(1);
  EXPECT_TRUE(town->ModifyCitizenRewardTokens(c_unknown, 5, nullptr, true));
  EXPECT_FALSE(player->Info->Army->IsAlreadyInArmy(c_unknown));
  EXPECT_FALSE(town->ModifyCitizenRewardTokens(c_unknown, 5, nullptr, true));
  EXPECT_EQ(data->GetCitizenDataByID(c_unknown)->RewardTokens(), 10);
  EXPECT_TRUE(town->ActiveCitizens().empty());
}

TEST_F(TownCitizensTest, ActivatesArmyThenQuestsThenHighestLevels) {
  Own(2, 1);
  Own(3, 9);
  Own(4, 8, 30);
  Own(5, 2, 31);
  Own(c_soldier, 1);
  Own(999, 50);  // unknown to this version
  Load();
  data->MaxActiveCitizens = 4;
  town->RefreshActiveCitizens(true);
  EXPECT_THAT(Active(), ElementsAre(c_soldier, 5, 4, 3));
  EXPECT_THAT(Active(true), UnorderedElementsAre(4, 5));
}

TEST_F(TownCitizensTest, LeavingTownRemovesItsCitizens) {
  Own(2, 1);
  Load();
  game->PlayerTown = town;
  for (int times = 0; times < 2; ++times) {  // the second time another town is already shown
    town->RefreshActiveCitizens(true);
    game->Logic->UpdateFixed();
    ASSERT_FALSE(town->ActiveCitizens().empty());
    const auto other = New<TownData>(32, 32, false);
    other->Grid = New<GridData>();
    other->Grid->CreateGrid(*other);
    TownInstance::LoadNewTown(*game, other);
    UnitInstancePool::ResetAndClearPool();
    game->Logic->UpdateFixed();
    EXPECT_TRUE(town->ActiveCitizens().empty());
  }
  town->RefreshActiveCitizens(true);  // as if the player left for the world map
  game->Logic->UpdateFixed();
  game->CurrentTown->RemoveAllUnits();
  UnitInstancePool::ResetAndClearPool();
  game->Logic->UpdateFixed();
  EXPECT_TRUE(town->ActiveCitizens().empty());
  game->CurrentTown = town;
}

TEST_F(TownCitizensTest, NewCitizenReplacesAnotherOne) {
  Own(2, 1, 30);
  Own(3, 9, 31);
  Load();
  data->MaxActiveCitizens = 2;
  town->RefreshActiveCitizens(true);
  ASSERT_EQ(Active(true).size(), 2u);  // no citizen could be removed at random
  town->InsertNewActiveCitizen(*Own(4, 1));
  EXPECT_THAT(Active(), ElementsAre(2, 4));
}

}  // namespace
}  // namespace qorv
