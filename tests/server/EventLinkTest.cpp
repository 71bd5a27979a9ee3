// Deep links that open a live event.
#include "simulation/economy/missions/MissionEvents.h"
#include "simulation/economy/rules/GameEventParticipant.h"
#include "tests/server/EventJourney.h"
#include "tutorial/results/NavigationResults.h"
#include "ui/events/ActiveEventDetailsPanel.h"
#include "ui/events/ActiveEventEntry.h"
#include "ui/events/ActiveEventsUI.h"

namespace qorv {
namespace {

struct EventLinkTest : EventJourney {
  // Runs the effect ResOpenEventUI, as content does. Returns true if the events screen opens.
  static bool Open(const std::string& a_id) {
    const auto event = New<GameEventParticipant>(&Game());
    event->AddData(New<IdData>(a_id));
    const auto link = New<ResOpenEventUI>();
    if (link->TestConditions(*event)) link->RunResult(*event);
    WaitUntilIdle();
    return IsOpen();
  }
  static bool IsOpen() { return MainUICanvas::Instance()->Owner().GetInChildren<ActiveEventsUI>(); }
};

}  // namespace

TEST_F(EventLinkTest, OpensEventUntilGracePeriodEnds) {
  constexpr int32_t c_meltdown = 5;
  constexpr int32_t c_loosening = 6;
  // These two events alternate, so one of them is not running today.
  const int32_t id = Events().FindActiveOrGraceEventWithID(c_meltdown) ? c_loosening : c_meltdown;
  const std::string link = std::to_string(id);
  EXPECT_FALSE(Open(link));
  server.StartEvent(id == c_meltdown ? "Meltdown" : "Loosening", c_hour, c_hour);
  Sync();
  AdvanceServer(c_hour);
  EXPECT_FALSE(Open(link + "x"));
  EXPECT_FALSE(Open(""));
  ASSERT_TRUE(Open(link));
  const auto* details = MainUICanvas::Instance()->Owner().GetInChildren<ActiveEventDetailsPanel>();
  ASSERT_TRUE(details && details->CurrentView());
  EXPECT_EQ(details->CurrentView()->EventInstance()->m_templateId, id);
  for (int i = 0; i < 3 && IsOpen(); ++i) {
    SeenScreen::PressBack();
    WaitUntilIdle();
  }

  AdvanceServer(c_hour);
  EXPECT_FALSE(Open(link));
}

}  // namespace qorv
