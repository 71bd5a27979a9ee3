#include "tests/server/EventJourney.h"

#include "net/Account.h"
#include "net/ServerActionManager.h"
#include "net/TimeUtility.h"
#include "services/friends/QorvUserManager.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInstance.h"
#include "ui/base/loading/LoadingPopupUI.h"
#include "ui/events/ActiveEventsUI.h"
#include "ui/hud/TownHUDUI.h"

namespace qorv {

static std::vector<Journey::Edit> WithAccess(std::vector<Journey::Edit> a_edits) {
  a_edits.push_back(Journey::StrongArmy());
  a_edits.push_back({"Trained", "\"m_hasAccess\": false", "\"m_hasAccess\": true"});
  return a_edits;
}
EventJourney::EventJourney(std::vector<Edit> a_edits)
    : Journey({.content = ContentWith(WithAccess(std::move(a_edits)))}) {}

void EventJourney::StartEvents(std::initializer_list<const char*> a_events) const {
  for (const char* event : a_events) server.StartEvent(event, c_hour, c_hour);
  Sync();  // an earlier sync may have been pending
  Sync();
}
void EventJourney::Sync() {
  const Ref<QorvEventData> before(&Events());
  Game().Player->RequestMissionEventSync();
  TestGameServer::Frames([&] { return &Events() == before; });
}
void EventJourney::WaitUntilIdle() {
  TestGameServer::Pass(0.5f);
  TestGameServer::Frames([] { return !ServerActionManager::Get().WaitingRequests().empty(); });
  TestGameServer::Pass(4);
}
void EventJourney::AdvanceServer(int32_t a_seconds) const {
  const DateTime end = TimeUtility::Server() + TimeSpan::FromSeconds(a_seconds);
  server.Forward(a_seconds);
  TestGameServer::Frames([&] { return TimeUtility::Server() < end; });
}

QorvEventData& EventJourney::Events() {
  return *Game().Player->Data->QorvEventData;
}
int32_t EventJourney::Gold() {
  return Game().Player->GoldBalance();
}
int32_t EventJourney::GoldOnServer() const {
  const Json record = server.Record(QorvUserManager::LocalPlayerHandleID());
  return record["Info"]["ResourceAmount"]["m_resources"]["GOLD"].AsInt().value_or(0);
}

TestScreen EventJourney::OpenEvents() {
  TestScreen(TownHUDUI::Instance()).Press("Buttons/Events");
  WaitUntilIdle();
  return Seen<ActiveEventsUI>();
}

void EventJourney::PressWithoutRequest(const TestScreen& a_screen, const std::string& a_button) {
  Account::IsLeaving = true;
  a_screen.Press(a_button);
  TestGameServer::Pass(4);
  Account::IsLeaving = false;
  EXPECT_FALSE(LoadingPopupUI::Instance());
}

}  // namespace qorv
