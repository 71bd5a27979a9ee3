/*
 * Tests requirements against the state of the game, against data that an activity attaches to the
 * participant, and against the clock. The IsMet helpers ask ValidateRequirement first and
 * TestRequirement only if that succeeds. The level ranges and the reset hour are static, so the
 * fixture sets the ranges before it creates a level, and the clock test puts the hour back. The
 * last test passes activity data to the controller that decides about new live events.
 */
#include <gtest/gtest.h>

#include "serialization/json/SerializerBridge.h"
#include "simulation/economy/missions/MissionEventLifetimeControllerTemplate.h"
#include "simulation/economy/progression/Experience.h"
#include "simulation/economy/rules/ActivityRequirements.h"
#include "simulation/economy/rules/CalendarRequirements.h"
#include "simulation/economy/rules/GameEventParticipant.h"
#include "simulation/economy/rules/GameStateRequirements.h"
#include "simulation/economy/rules/GuildActionData.h"
#include "simulation/economy/rules/RequirementList.h"
#include "simulation/economy/safes/Locksmith.h"
#include "simulation/guild/GuildError.h"
#include "tests/simulation/economy/TestEconomy.h"

namespace qorv::ServerShared {
namespace {

using enum Enums::FACTION;
using LOCATIONTYPE = Location::LOCATIONTYPE;

// A requirement of the content that counts how often it is tested.
class AskedForUnit final : public ReqUnitOwned {
  QORV_REQUIREMENT(AskedForUnit, ReqUnitOwned)
  bool TestRequirement(EventParticipant& a_participant) override {
    ++s_asked;
    return ReqUnitOwned::TestRequirement(a_participant);
  }
  // Static because the list is read back from JSON, so the object tested is not the one the test
  // created.
  static inline int s_asked = 0;
};
QORV_DESCRIBE(AskedForUnit) {}

struct GameRequirementsTest : testing::Test {
  GameRequirementsTest() {
    Experience::SetDefaultRanges({0, 10, 20, 30, 40, 50, 60, 70, 80, 90, 100});
    economy.data->XP = New<Experience>(4);
  }
  static bool IsMet(Requirement&& a_requirement, EventParticipant& a_event) {
    return a_requirement.ValidateRequirement(a_event) && a_requirement.TestRequirement(a_event);
  }

  TestEconomy economy;
  GameEventParticipant event{economy.game.Get()};
};

}  // namespace

TEST_F(GameRequirementsTest, StoredListSkipsIrrelevantRequirements) {
  const auto list = New<RequirementList>();
  const auto level = New<ReqPlayerLevel>();
  level->PlayerLevel = 5;
  const auto unit = New<AskedForUnit>();
  unit->m_unitID = TestEconomy::c_unit;
  // The operator leads to the next entry, so the list reads (level AND unit) OR hall.
  unit->m_operator = Requirement::Operator::ROP_OR;
  const auto hall = New<ReqBuildingOwned>();
  hall->BuildingIdentifier = "TownHall";
  for (const Ref<Requirement>& requirement :
       {Ref<Requirement>(level), Ref<Requirement>(unit), Ref<Requirement>(hall)}) {
    list->AddRequirement(requirement);
  }
  const auto read = SerializerBridge::FromJson(SerializerBridge::ToJson(list)).GetObject<RequirementList>();

  economy.data->AllCitizens.push_back(New<CitizenData>(TestEconomy::c_unit, 1));
  // Level 4 fails, which makes the unit irrelevant, and there is no hall yet. With the hall the
  // list is met and the unit is still not asked for. At level 5 it is asked for once and decides.
  EXPECT_FALSE(read->TestRequirement(event));
  economy.Record(TestTown::TownHall, {5, 5});
  economy.Load();
  EXPECT_TRUE(read->TestRequirement(event));
  EXPECT_EQ(AskedForUnit::s_asked, 0);
  economy.data->XP = New<Experience>(5);
  EXPECT_TRUE(read->TestRequirement(event));
  EXPECT_EQ(AskedForUnit::s_asked, 1);
}

TEST_F(GameRequirementsTest, ReportsLevelsWhenGuildRefusesPlayer) {
  economy.data->XP = New<Experience>(7);
  event.AddData(New<GuildActionData>());
  const auto failure = New<GuildTransactionFailureData>();
  event.AddData(failure);
  ReqPlayerLevel level;
  level.PlayerLevel = 10;
  // During a guild action a failed test also notes the required and the actual level in the
  // failure data. The error key then names the level, although the reason set next is a general
  // one.
  EXPECT_FALSE(level.TestRequirement(event));
  failure->Reason = GuildTransactionFailureReason::FailedRequirementsCheck;
  EXPECT_EQ(failure->ConstructError()->GetErrorKey(), "FailedLevelRequirement");
  EXPECT_EQ(failure->m_params, (std::map<std::string, std::string>{{"expected_level", "10"}, {"received_level", "7"}}));
}

TEST_F(GameRequirementsTest, BattleCountsByUnitsIfThereIsFreeSlot) {
  for (const int32_t id : {11, 12, 13, 14}) economy.AddUnitKind(id).Faction = id == 14 ? TECH : ALIEN;
  economy.Info().Locksmith = New<Locksmith>(1);
  const auto battle = New<CombatActivityData>();
  // 11, 12 and 13 are ALIEN and 14 is TECH; 99 was not added as a unit kind and does not count. So
  // a requirement of three ALIEN units is met and one of four is not.
  battle->m_unitsUsed = {11, 12, 13, 14, 99};
  battle->m_starsEarned = 2;
  battle->m_location = LOCATIONTYPE::PVPTOWNS;
  event.AddData(battle);
  EXPECT_TRUE(IsMet(ReqUseFactionUnitsInPVP(ALIEN, 3), event));
  EXPECT_FALSE(IsMet(ReqUseFactionUnitsInPVP(ALIEN, 4), event));
  EXPECT_TRUE(IsMet(ReqUseUnitInPVP(14), event));
  EXPECT_FALSE(IsMet(ReqUseRandomFactionUnit(), event));

  // The safe fills the only slot, and the same battle no longer counts. A participant without a
  // game has no slots to look at, so there the battle counts again.
  economy.Info().Locksmith->AddSafe(New<SafeData>(economy.Safe(20, 60, 1), 1));
  EXPECT_FALSE(IsMet(ReqUseFactionUnitsInPVP(ALIEN, 3), event));
  EventParticipant withoutGame;
  withoutGame.AddData(battle);
  EXPECT_TRUE(IsMet(ReqUseFactionUnitsInPVP(ALIEN, 3), withoutGame));
  battle->m_location = LOCATIONTYPE::REPLAY;
  EXPECT_FALSE(IsMet(ReqUseFactionUnitsInPVP(ALIEN, 3), withoutGame));
}

TEST_F(GameRequirementsTest, DistinguishActivities) {
  const auto isMet = [](Requirement&& a_requirement, Ref<EventData> a_data) {
    // A new participant holds just the data under test, so nothing from an earlier call can
    // satisfy the requirement.
    EventParticipant only;
    only.AddData(std::move(a_data));
    return IsMet(std::move(a_requirement), only);
  };
  const auto request = [](bool a_isUnit, Enums::FACTION a_faction) {
    return New<RequestTokenFactionData>(a_isUnit, a_faction);
  };
  // A GENERIC request suits the ALIEN requirement, but a request for units does not count for
  // towers, nor one for TECH for ALIEN.
  EXPECT_TRUE(isMet(ReqRequestFactionTowerTokens(ALIEN), request(false, GENERIC)));
  EXPECT_FALSE(isMet(ReqRequestFactionTowerTokens(ALIEN), request(true, GENERIC)));
  EXPECT_FALSE(isMet(ReqRequestFactionUnitTokens(ALIEN), request(true, TECH)));

  const auto levels = [](int32_t a_old, int32_t a_new) {
    return New<MissionPlayerExperienceChangedData>(New<Experience>(a_old), New<Experience>(a_new));
  };
  // The level has to be reached by this change: 4 to 5 counts, 5 to 5 does not.
  EXPECT_TRUE(isMet(ReqTownLevelChanged(5), levels(4, 5)));
  EXPECT_FALSE(isMet(ReqTownLevelChanged(5), levels(5, 5)));
  EXPECT_FALSE(isMet(ReqUpgradeCrystal(), New<MissionCrystalLevelUpgradeData>(3, 3)));
  EXPECT_TRUE(isMet(ReqUpgradeCrystal(), New<MissionCrystalLevelUpgradeData>(3, 4)));
  EXPECT_TRUE(isMet(ReqRarityEquip(Enums::RARITY::RARE), New<MissionCrystalRarityEquipData>(Enums::RARITY::EPIC)));
  EXPECT_TRUE(isMet(ReqCombatNewStarsEarned(), New<MissionCombatEndedData>(2, -1, Location())));

  const auto purchase = New<MissionPurchasedItemData>();
  purchase->SKU = "gems";
  ReqPurchasedItems items;
  // An empty SKU list matches no purchase; otherwise one match in the list is enough.
  EXPECT_FALSE(isMet(ReqPurchasedItems(items), purchase));
  items.SKUs = {"gold", "gems"};
  EXPECT_TRUE(isMet(ReqPurchasedItems(items), purchase));
}

TEST_F(GameRequirementsTest, GameDayStartsAtResetHour) {
  // Tuesday, 02:00. The game day starts at 04:00.
  economy.clock.SetUtc(DateTime(2020, 1, 7, 2, 0, 0, DateTimeKind::Utc));
  economy.SetServerTime();
  TimeUtility::s_resetTimeHourOffset = 4;
  ReqDayOfWeek day;
  ReqServerUTCDayOfWeek gameDay;
  day.m_dayOfWeek = gameDay.m_dayOfWeek = 2;
  // 02:00 is before the reset at 04:00, so the calendar says Tuesday (2) while the game day is
  // still Monday (1).
  EXPECT_TRUE(day.TestRequirement(event));
  EXPECT_FALSE(gameDay.TestRequirement(event));
  gameDay.m_dayOfWeek = 1;
  EXPECT_TRUE(gameDay.TestRequirement(event));
  TimeUtility::s_resetTimeHourOffset = 0;

  ReqHourRange night;
  night.m_startHour = 22;
  night.m_endHour = 2;
  // The range from 22 to 2 wraps over midnight and leaves out its end hour, so 02:00 is outside.
  EXPECT_FALSE(night.TestRequirement(event));
  ReqHourRange always;
  // That many hours are more than 11,000 years, past the year 9999, and the range must still work.
  always.m_endHour = 100'000'000;
  EXPECT_TRUE(always.TestRequirement(event));
  ReqMonthDayRange never;
  never.m_startMonth = 2;
  // 30 February does not exist; the requirement is then not met and does not throw.
  never.m_startDay = 30;
  never.m_endMonth = 12;
  EXPECT_FALSE(never.TestRequirement(event));
}

TEST_F(GameRequirementsTest, MissionEventsStartLiveEvents) {
  MissionEventLifetimeControllerTemplate controller;
  EXPECT_FALSE(controller.IsNewInstanceRequired(event));
  const auto update = New<QorvEventUpdateData>(economy.player, DateTime());
  event.AddData(update);
  EXPECT_FALSE(controller.IsNewInstanceRequired(event));
  // Update data alone is not enough; it also needs a mission participant, and without requirements
  // that suffices. Requirements are tested against this participant, so the guild data below goes
  // there and not on the outer event.
  update->MissionEventParticipant = New<EventParticipant>();
  EXPECT_TRUE(controller.IsNewInstanceRequired(event));
  controller.m_requirements->AddRequirement(New<ReqJoinGuild>());
  EXPECT_FALSE(controller.IsNewInstanceRequired(event));
  update->MissionEventParticipant->AddData(New<MissionJoinGuildData>());
  EXPECT_TRUE(controller.IsNewInstanceRequired(event));
}

}  // namespace qorv::ServerShared
