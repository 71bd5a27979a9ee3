/*
 * Checks how the event and booster managers cope with repeated or unknown IDs in their content.
 * Each test puts its templates into the content first and constructs a manager afterwards, because
 * the manager has to start with them. The newly constructed manager is then the one that
 * Instance() returns.
 */
#include <gmock/gmock.h>

#include "tests/simulation/world/TestEvents.h"

namespace qorv {

using testing::ElementsAre;

TEST(EventContentTest, FirstOfDuplicatesIsUsed) {
  TestEvents events;
  const auto second = New<QorvEventTemplate>();
  second->m_templateID = TestEvents::c_event;
  second->m_boosterID = 3;
  events.content->m_eventTemplates = {events.kind, second};
  const auto controller = New<MissionEventLifetimeControllerTemplate>();
  controller->TemplateID = 8;
  events.content->m_missionEventLifetimeControllers.m_lifetimeControllerTempates = {controller};
  const auto manager = New<QorvEventManager>();
  EXPECT_EQ(QorvEventManager::Instance(), manager.Get());
  EXPECT_EQ(manager->GetEventTemplate(TestEvents::c_event), events.kind.Get());
  // A lookup by ID stops at the first template, but a search by booster returns both, since the
  // duplicate stays in the list.
  EXPECT_THAT(manager->FindAllEventsForBoosterID(3), ElementsAre(events.kind, second));
  for (const int32_t id : {0, -5, 6}) EXPECT_FALSE(manager->IsValidEventTemplateID(id)) << id;

  using enum TestEvents::ControllerType;
  EXPECT_EQ(manager->GetLifetimeControllerTemplate(MISSIONEVENT, 8), controller.Get());
  EXPECT_FALSE(manager->GetLifetimeControllerTemplate(WORLDEVENT, 8));
  EXPECT_FALSE(manager->GetLifetimeControllerTemplate(NONE, 8));
  EXPECT_EQ(events.kind->GetComponentsByType(TestEvents::ComponentType::Thermometer).size(), 2u);
}

// The game continues without boosters.
TEST(EventContentTest, DuplicateBoosterRemovesAllBoosters) {
  TestEvents events;
  const auto offered = New<QorvEventBoosterManifestContainer>();
  offered->EventBoosters = {New<QorvEventBooster>(), New<QorvEventBooster>()};
  Content::Add("Twice", QorvEventBoosterManager::EVENT_BOOSTER_MANIFEST_TID, offered);
  events.boosters = New<QorvEventBoosterManager>();
  EXPECT_EQ(QorvEventBoosterManager::Instance(), events.boosters.Get());
  EXPECT_FALSE(events.boosters->GetBooster(0));
  // The event is boosted, but its booster cannot be found. The 5 points earned therefore stay 5
  // instead of being multiplied.
  events.Begin(TimeSpan::FromHours(1), TimeSpan::FromHours(2)).BoostEvent();
  events.SpendEnergy();
  EXPECT_EQ(events.Market().CurrencyBalance, 5);
}

}  // namespace qorv
