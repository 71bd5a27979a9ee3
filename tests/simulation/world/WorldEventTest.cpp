#include "simulation/world/events/WorldEvent.h"
#include "tests/simulation/world/TestEvents.h"

#include <gmock/gmock.h>

#include "simulation/world/events/WorldEventLifetimeControllerTemplate.h"
#include "tests/simulation/world/TestWorldEvents.h"

namespace qorv {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using StartRequirment = WorldEventLifetimeControllerTemplate::EventStartRequirment;

// The controller starts live event 5 during the world events "Race" and "Hunt", and live event 6 during "Feast".
struct WorldEventTest : testing::Test, TestWorldEvents {
  Ref<WorldEventLifetimeControllerTemplate> controller = New<WorldEventLifetimeControllerTemplate>();

  WorldEventTest() {
    controller->TemplateID = 1;
    for (const int32_t id : {5, 6}) {
      controller->m_qorvEventIDList.m_entries.push_back(New<QorvEventSelector>());
      controller->m_qorvEventIDList.m_entries.back()->m_data = id;
    }
    controller->m_worldEventMap.resize(2);
    for (const auto& [index, name] : {std::pair(0, "Race"), {0, "Hunt"}, {1, "Feast"}}) {
      auto& entries = controller->m_worldEventMap[static_cast<size_t>(index)].m_entries;
      entries.push_back(New<WorldEventSelector>());
      entries.back()->m_data = name;
    }
  }

  bool IsRequired(const Ref<QorvEventUpdateData>& a_update) const {
    ServerShared::EventParticipant participant;
    participant.AddData(a_update);
    return controller->IsNewInstanceRequired(participant);
  }
  template <class T>
  bool Holds(const Ref<T>& a_entry, const Ref<QorvEventUpdateData>& a_update) const {
    return a_entry->ShouldSelect(*a_update, *controller);
  }
};

}  // namespace

TEST_F(WorldEventTest, StopsReadingAtInvalidEntry) {
  const std::string good = Event("Race", Window(0, 1), 0, "aborted");
  ASSERT_EQ(Read(good + "," + good).size(), 2u);
  EXPECT_EQ(Read(good)[0]->Status, WorldEvent::EventStatus::ABORTED);
  for (const std::string broken :
       {R"({"name":"x","eventStatus":"AVAILABLE"})", R"({"name":"x","activeWindows":[]})", "5", "null",
        R"({"eventStatus":"CLOSED","activeWindows":[]})", R"({"eventStatus":"AVAILABLE","activeWindows":[7]})",
        R"({"eventStatus":"AVAILABLE","activeWindows":[{"endTime":"soon"}]})",
        R"({"eventStatus":"AVAILABLE","activeWindows":[{"endTime":9e18}]})",
        R"({"eventStatus":"AVAILABLE","activeWindows":[{"leaderboard":3}]})",
        R"({"eventStatus":"AVAILABLE","activeWindows":[],"nextWindowOpens":5000000000})"}) {
    EXPECT_EQ(Read(good + "," + broken + "," + good).size(), 1u) << broken;
  }
  for (const std::string reply : {"", "nonsense", "[]", "{}", R"({"status":3,"events":[]})"}) {
    EXPECT_THAT(WorldEvent::ParseListEvents(reply), IsEmpty()) << reply;
  }
}

TEST_F(WorldEventTest, FindsCurrentOrNextWindow) {
  const Ref<WorldEvent> race = Read(Event("Race", Window(5, 6) + "," + Window(0, 2)))[0];
  const DateTime now = Now();
  const auto found = [&](double a_hours) {
    const auto* window = race->GetActiveOrNextEventWindow(now + Hours(a_hours));
    return window ? (window->GMTStartTime - now).TotalHours() : -1;
  };
  EXPECT_THAT((std::vector{found(-1), found(2), found(3), found(3.1), found(7), found(7.1)}),
              ElementsAre(0, 0, 0, 5, 5, -1));
  EXPECT_EQ(race->GetEventWindowWithEndTime(now + Hours(6)), race->ActiveWindows[1]);
  EXPECT_EQ(race->GetEventWindowWithEndTime(now + Hours(5)), nullptr);
}

TEST_F(WorldEventTest, RequestsScoresOncePerWindow) {
  const std::string events = Event("Race", Window(0, 1, "A") + "," + Window(2, 3)) + "," +
                             Event("Hunt", Window(0, 1, "B") + "," + Window(2, 3, "C"));
  EXPECT_TRUE(Read(events)[0]->ActiveWindows[0]->LeaderboardLoaded());
  EXPECT_THAT(loaded, ElementsAre("A", "B", "C"));
  Read(events);
  EXPECT_EQ(loaded.size(), 6u);
}

// --- Rules ---

TEST_F(WorldEventTest, BandRuleHoldsOnlyForItsBands) {
  const auto entry = controller->m_qorvEventIDList.m_entries[0];
  entry->m_rule = EventSelectionRule::PvPRankRange;
  const auto update = Update("");
  const auto holds = [&](int32_t a_min, int32_t a_max) {
    entry->m_minRank = a_min;
    entry->m_maxRank = a_max;
    std::vector<int32_t> bands;
    for (int32_t band = 0; band <= 10; ++band) {
      player->PvP->SetCurrentBandID(band);
      if (Holds(entry, update)) bands.push_back(band);
    }
    return bands;
  };
  EXPECT_THAT(holds(3, 3), ElementsAre(3));
  EXPECT_THAT(holds(8, 99), ElementsAre(8, 9, 10));
  EXPECT_THAT(holds(4, 3), IsEmpty());
  player->PvP = nullptr;
  entry->m_minRank = 0;
  EXPECT_FALSE(Holds(entry, update));
  entry->m_rule = EventSelectionRule(99);
  EXPECT_FALSE(Holds(entry, update));
}

TEST_F(WorldEventTest, DayRuleUsesUtc) {
  const auto event = controller->m_qorvEventIDList.m_entries[0];
  const auto carrier = controller->m_worldEventMap[0].m_entries[0];
  event->m_rule = carrier->m_rule = EventSelectionRule::DayOfWeek;
  event->m_dayOfWeek = carrier->m_dayOfWeek = DayOfWeek::Monday;
  clock.SetZone(Hours(-8));
  clock.SetUtc({2020, 1, 6, 23, 30, 0, DateTimeKind::Utc});  // a Monday
  SetServerTime();
  EXPECT_TRUE(Holds(event, Update("")));
  EXPECT_FALSE(Holds(carrier, Update("")));
  EXPECT_TRUE(Holds(carrier, Update(Event("Race", Window(-23, 1)))));
  EXPECT_FALSE(Holds(carrier, Update(Event("Race", Window(-24, 1)))));  // the window has been open since Sunday
  clock.SetUtc({2020, 1, 7, 0, 1, 0, DateTimeKind::Utc});
  SetServerTime();
  EXPECT_FALSE(Holds(event, Update("")));
  EXPECT_FALSE(Holds(carrier, Update(Event("Race", Window(-1, 1)))));
}

TEST_F(WorldEventTest, ActiveRuleChecksWindowsAtCurrentTime) {
  const auto event = controller->m_qorvEventIDList.m_entries[0];
  const auto carrier = controller->m_worldEventMap[0].m_entries[1];
  event->m_rule = carrier->m_rule = EventSelectionRule::IsWorldEventActive;
  const auto update = Update(Event("Hunt", Window(-1, 1)) + "," + Event("Race", Window(2, 3)));
  EXPECT_TRUE(Holds(event, update));
  EXPECT_TRUE(Holds(carrier, update));
  EXPECT_FALSE(Holds(event, Update(Event("Feast", Window(-1, 1)))));
  Wait(Hours(1) + TimeSpan::FromSeconds(1));  // the grace period and the time of the update do not count
  EXPECT_FALSE(Holds(event, update));
  EXPECT_FALSE(Holds(carrier, update));
  Wait(Hours(1));
  EXPECT_TRUE(Holds(event, update));
  controller->m_worldEventMap.clear();
  EXPECT_FALSE(Holds(event, update));
}

// --- What a controller chooses ---

TEST_F(WorldEventTest, FirstMatchingRuleChooses) {
  const std::string all =
      Event("Race", Window(0, 1)) + "," + Event("Hunt", Window(0, 1)) + "," + Event("Feast", Window(0, 1));
  const auto chosen = [&](const std::string& a_events) {
    const auto update = Update(a_events);
    const WorldEvent* event = controller->GetWorldEvent(*update);
    return event ? event->EventName : "";
  };
  EXPECT_EQ(chosen(all), "Race");
  EXPECT_EQ(chosen(Event("Hunt", "")), "");
  controller->m_qorvEventIDList.m_entries[0]->m_rule = EventSelectionRule::PvPRankRange;
  controller->m_qorvEventIDList.m_entries[0]->m_minRank = 9;
  EXPECT_EQ(chosen(all), "Feast");
  Begin(Hours(1), Hours(2));  // a running live event keeps its world event, whatever the rules say
  EXPECT_EQ(chosen(Event("Hunt", "") + "," + all), "Race");
  EXPECT_EQ(chosen(Event("Hunt", "")), "Hunt");
  EXPECT_EQ(chosen(Event("Feast", "")), "Feast");
  controller->m_qorvEventIDList.m_entries.clear();
  EXPECT_EQ(chosen(all), "");
}

TEST_F(WorldEventTest, StartsInstanceOnlyInActiveWindow) {
  EXPECT_TRUE(IsRequired(Update(Event("Race", Window(0, 1)))));
  EXPECT_FALSE(IsRequired(Update(Event("Race", Window(0, 1), 0, "ABORTED"))));
  EXPECT_FALSE(IsRequired(Update(Event("Race", Window(1, 2)))));
  const auto inGrace = Update(Event("Race", Window(-2, -0.5)));
  EXPECT_FALSE(IsRequired(inGrace));
  EXPECT_TRUE(controller->MeetsStartRequirement(*inGrace));

  player->QorvEventData->m_completedExclusiveControllers[1] = QorvTime(Now());
  EXPECT_TRUE(IsRequired(Update(Event("Race", Window(0, 1)))));
  controller->m_exclusive = true;
  EXPECT_FALSE(IsRequired(Update(Event("Race", Window(0, 1)))));
  controller->m_exclusive = false;
  Begin(Hours(1), Hours(2));
  EXPECT_FALSE(IsRequired(Update(Event("Race", Window(0, 1)))));
}

TEST_F(WorldEventTest, StartsInstanceOnlyIfPlayerMeetsRequirement) {
  const auto update = Update(Event("Race", Window(0, 1)));
  QorvEventData& record = *player->QorvEventData;
  const auto isRequired = [&](StartRequirment a_requirement) {
    controller->m_startRequirement = a_requirement;
    return IsRequired(update);
  };
  controller->m_requiredCompletedTutorialID = 70;
  EXPECT_FALSE(isRequired(StartRequirment::CompleteTutorial));
  player->Challenges->m_completedTutorials.push_back(70);
  EXPECT_TRUE(isRequired(StartRequirment::CompleteTutorial));

  controller->m_exclusiveWorldEventControllerCompletionRequirement = 8;
  EXPECT_FALSE(isRequired(StartRequirment::CompleteWorldEvent));
  record.m_completedExclusiveControllers[8] = QorvTime(Now());
  EXPECT_TRUE(isRequired(StartRequirment::CompleteWorldEvent));
  record.m_completedExclusiveControllers[8] = QorvTime(Now() + TimeSpan::FromSeconds(0.001));
  EXPECT_FALSE(isRequired(StartRequirment::CompleteWorldEvent));

  EXPECT_TRUE(isRequired(StartRequirment::CompleteMissionEvent));
  controller->m_trackedMissionEventRequirement = {3, 4};
  EXPECT_FALSE(isRequired(StartRequirment::CompleteMissionEvent));
  record.m_completedTrackedMissionEvents = {9, 4};
  EXPECT_TRUE(isRequired(StartRequirment::CompleteMissionEvent));
}

}  // namespace qorv
