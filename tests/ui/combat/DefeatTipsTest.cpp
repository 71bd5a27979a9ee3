#include <gmock/gmock.h>

#include "simulation/economy/rules/ClientRules.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/player/TownArmyList.h"
#include "simulation/town/TownData.h"
#include "tests/support/TestScreens.h"
#include "ui/army/ArsenalUI.h"
#include "ui/base/MainUICanvas.h"
#include "ui/combat/ArmyRequirements.h"
#include "ui/combat/CombatHintsManager.h"
#include "ui/combat/DefeatTipsView.h"

namespace qorv {
namespace {

using Destination = CombatHintMessageTemplate::ButtonDestination;

struct Holds final : Requirement {
  explicit Holds(bool a_holds) : holds(a_holds) {}
  bool TestRequirement(EventParticipant&) override { return holds; }
  Ref<Requirement> Clone() const override { return New<Holds>(holds); }
  bool holds;
};

Ref<RequirementList> If(bool a_holds) {
  const auto list = New<RequirementList>();
  list->AddRequirement(New<Holds>(a_holds));
  return list;
}

Ref<CombatHintsCategory> Step(bool a_isReached, std::vector<int32_t> a_messages) {
  const auto step = New<CombatHintsCategory>();
  step->m_requirements = If(a_isReached);
  const auto other = New<CombatHintsTemplate>();
  other->m_requirements = If(false);
  const auto fitting = New<CombatHintsTemplate>();
  fitting->m_messageTemplateIDs = std::move(a_messages);
  step->m_combatHintsList = {other, fitting};
  return step;
}

Ref<CombatHintMessageTemplate> Message(int32_t a_id, Destination a_leadsTo) {
  const auto message = New<CombatHintMessageTemplate>();
  message->m_templateID = a_id;
  message->m_buttonDestination = a_leadsTo;
  return message;
}

struct DefeatTipsTest : testing::Test {
  TestGame game{"Trained"};
  DefeatTipsTest() {
    CombatHintsManager::CombatHintsManifest& hints = *CoreManager::Ensure<CombatHintsManager>().Manifest;
    hints.CombatHintsCategories = {Step(true, {1}), Step(true, {7, 99, 8}), Step(false, {1}), Step(true, {1})};
    hints.CombatHintsMessageTemplates = {Message(1, Destination::None), Message(7, Destination::Tips),
                                         Message(8, Destination::TroopArsenal)};
  }
};

TEST_F(DefeatTipsTest, ShowsHintsOfTheLastReachedCategory) {
  const TestScreen tips = game.Open("DefeatTipsView");
  game.Settle();
  EXPECT_TRUE(tips.IsShown("First"));
  EXPECT_TRUE(tips.IsShown("Second"));
  tips.Press("First/Go");
  game.Settle();
  EXPECT_FALSE(tips.Top());
  EXPECT_TRUE(TestScreen(&game.Canvas()).IsShown("Pages/Tips"));
}

TEST_F(DefeatTipsTest, HintButtonOpensTheArsenal) {
  const TestScreen tips = game.Open("DefeatTipsView");
  game.Settle();
  tips.Press("Second/Go");
  game.Settle();
  EXPECT_FALSE(tips.Top());
  EXPECT_TRUE(TestScreen(&game.Canvas()).Get<ArsenalUI>());
}

TEST_F(DefeatTipsTest, RequirementsDependOnTheArmy) {
  constexpr int32_t c_brawler = 1, c_marksman = 3;  // the player owns both
  const Ref<TownArmyList> army = game.Player().Info->Army;
  EventParticipant defeat;
  defeat.AddData(New<CombatHintsArmyListData>(army));
  ReqArmyLacksUnit lacks;
  lacks.m_unitID = c_brawler;
  ReqArmyCanLevelUnit canLevel;
  EXPECT_FALSE(lacks.TestRequirement(defeat));
  EXPECT_FALSE(canLevel.TestRequirement(defeat));
  army->EmptySeat(army->FindOccupant(c_brawler));
  EXPECT_TRUE(lacks.TestRequirement(defeat));
  lacks.m_unitID = 12;
  EXPECT_FALSE(lacks.TestRequirement(defeat)) << "nobody can take him along";
  game.Player().Town->GetCitizenDataByID(c_marksman)->SetTokenCount(1000);
  EXPECT_TRUE(canLevel.TestRequirement(defeat));
  PlayerInfoData& info = *game.Player().Info;
  const int32_t price = game.Player().Town->GetCitizenDataByID(c_marksman)->GetCurrencyCostToLevelUp();
  info.DecrementResource(Enums::RTYPE::GOLD, info.GetResourceBalance(Enums::RTYPE::GOLD) - price);
  EXPECT_TRUE(canLevel.TestRequirement(defeat));
  info.DecrementResource(Enums::RTYPE::GOLD, 1);
  EXPECT_FALSE(canLevel.TestRequirement(defeat)) << "the gold is missing";
}

TEST_F(DefeatTipsTest, ClosesWithoutHints) {
  CombatHintsManager::Get().Manifest->CombatHintsCategories = {Step(false, {1})};
  const TestScreen tips = game.Open("DefeatTipsView");
  TestClock::Frames(1);
  EXPECT_FALSE(tips.Top());
}

}  // namespace
}  // namespace qorv
