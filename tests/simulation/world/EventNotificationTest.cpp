#include <gmock/gmock.h>

#include "simulation/world/events/QorvEventNotificationContainer.h"
#include "tests/simulation/world/TestEvents.h"

namespace qorv {

TEST(EventNotificationTest, AnnouncesEachInstanceOnce) {
  TestEvents events;
  QorvEventNotificationContainer known;
  const auto sync = [&] { return known.OnSyncEventData(events.player->QorvEventData->m_events); };
  const auto countNew = [&] {
    QorvEventNotificationContainer::Identifiers found;
    known.GetNewEventIdentifiers(found);
    return found.size();
  };
  const Ref<QorvEventInstance> first = &events.Begin(TimeSpan::FromHours(1), TimeSpan::FromHours(9));
  EXPECT_TRUE(sync());
  EXPECT_FALSE(sync());
  EXPECT_EQ(countNew(), 1u);
  known.GetNotificationState(*first->Identifier())->NewNotificationShown = true;
  EXPECT_EQ(countNew(), 0u);

  // A second instance of the same event. The state of the first one stays while the server lists it.
  events.Wait(TimeSpan::FromHours(1));
  events.Begin(TimeSpan::FromHours(2), TimeSpan::FromHours(9));
  events.Begin(TimeSpan(), TimeSpan::FromHours(9));  // already over, so there is nothing to announce
  EXPECT_TRUE(sync());
  EXPECT_EQ(countNew(), 1u);
  EXPECT_EQ(known.QorvEventNotificationStates.size(), 2u);
  events.player->QorvEventData->m_events.clear();
  EXPECT_TRUE(sync());
  EXPECT_FALSE(known.GetNotificationState(*first->Identifier()));
  EXPECT_FALSE(sync());
}

}  // namespace qorv
