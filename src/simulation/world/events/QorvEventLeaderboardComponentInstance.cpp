/*
 * Keeps the player's leaderboard score in a live event and claims the reward for it. Mission
 * events go into the progress bar, whose progress is the score, and a rise is reported to the
 * WorldEventClient under the event's identifier. The active status moves forward one step at a
 * time, with one server action for each step. Both ways of collecting meet in Collect, which turns
 * away a repeated claim and leaves the rest to RequestRewards.
 */
#include "simulation/world/events/QorvEventLeaderboardComponentInstance.h"

#include <fmt/format.h>

#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "net/ServerActionManager.h"
#include "net/server_actions/MapActions.h"
#include "serialization/json/QSJsonReader.h"
#include "serialization/json/RecordMarks.h"
#include "simulation/ports/LeaderboardPort.h"
#include "simulation/world/events/QorvEventData.h"
#include "simulation/world/events/QorvEventManager.h"
#include "simulation/world/events/WorldEventClient.h"

namespace qorv {

QORV_DESCRIBE_ENUM(QorvEventLeaderboardComponentInstance::ActiveStatus) {
  type.In<QorvEventLeaderboardComponentInstance>();
  QORV_MEMBERS(QorvEventLeaderboardComponentInstance::ActiveStatus, Joined, Active, Ended);
}
QORV_DESCRIBE(QorvEventLeaderboardComponentInstance) {
  type.Add("m_progressBarInstance", &Self::m_progressBarInstance).With(New<MayBeNone>());
  QORV_FIELDS(m_activeStatus, m_collectedRewards);
}
QORV_DESCRIBE(LeaderboardInstanceData) {
  QORV_FIELDS(ComponentID);
}
QORV_DESCRIBE(QorvEventWorldEventTaskUploadMessage) {
  QORV_FIELDS(LeaderboardInstanceDatas);
}

LogSubSystem& QorvEventLeaderboardComponentInstance::SubSys =
    LogSubSystem::Create("QorvEvent:QorvEventLeaderboardComponentInstance", LogLevel::All);

QorvEventLeaderboardComponentInstance::QorvEventLeaderboardComponentInstance() = default;
QorvEventLeaderboardComponentInstance::~QorvEventLeaderboardComponentInstance() = default;

QorvEventLeaderboardComponentInstance::QorvEventLeaderboardComponentInstance(
    QorvEventLeaderboardComponentTemplate& a_template)
    : m_template(&a_template) {
  // The ID is a member of the base class, so it cannot be set in the initializer list above.
  m_componentId = a_template.m_templateID;
}
QorvEventLeaderboardComponentInstance::QorvEventLeaderboardComponentInstance(QSJsonReader& a_reader) {
  a_reader.ReadRecord(*this);
}

// A component made from an ID or a record has no template yet, so the first call looks it up by
// m_componentId. A null result is not kept, and the next call tries again.
QorvEventLeaderboardComponentTemplate* QorvEventLeaderboardComponentInstance::Template() const {
  if (!m_template) {
    m_template = QorvEventManager::Get().GetLeaderboardComponentTemplate(m_componentId);
  }
  return m_template.Get();
}

void QorvEventLeaderboardComponentInstance::ProcessEvent(ServerShared::EventParticipant& a_participant) {
  if (!m_progressBarInstance) return;
  // The score is compared before and after because not every mission event advances the bar. A
  // change from 40 to 55 is reported, while 40 to 40 is not.
  const int32_t before = Score();
  m_progressBarInstance->ProcessEvent(a_participant, FixedValue::ONE, nullptr, EventTemplateID());
  if (Score() > before) OnScoreUpdated();
}
void QorvEventLeaderboardComponentInstance::OnScoreUpdated() {
  WorldEventClient* client = WorldEventClient::Instance();
  if (!client || !m_instanceIdentifier) return;
  // The entry copies the identifier and adds the component's ID. It says which score has changed
  // but does not contain the score.
  client->ReportNewTaskProgress(New<LeaderboardInstanceData>(*m_instanceIdentifier, m_componentId));
}

void QorvEventLeaderboardComponentInstance::IncrementActiveStatus() {
  // Ended is the last step: further calls neither change the status nor send an action. The action
  // below is given no status value, only the component to advance.
  if (m_activeStatus >= ActiveStatus::Ended) return;
  m_activeStatus = ActiveStatus(int32_t(m_activeStatus) + 1);
  const auto action = New<QorvEventIncrementLeaderboardActiveStatusAction>();
  action->m_instanceIdentifier = m_instanceIdentifier;
  action->m_componentId = m_componentId;
  ServerActionManager::SendAction(action);
}

Ref<EventLeaderboard> QorvEventLeaderboardComponentInstance::GetLeaderboard() const {
  const QorvEventInstance* event = FindEvent();
  // Only an event that came from a world event has a leaderboard. The board is then chosen by that
  // world event and the end of the active window.
  if (!event || event->SourceWorldEvent().empty() || !WorldEventClient::Instance()) return nullptr;
  return WorldEventClient::Instance()->GetLeaderboard(event->SourceWorldEvent(),
                                                      m_instanceIdentifier->GMTActiveEndTime->AsDateTime());
}

// --- Rewards ---

bool QorvEventLeaderboardComponentInstance::CanCollectRewards() const {
  if (m_collectedRewards) return false;
  const QorvEventInstance* event = FindEvent();
  // The score must exceed the minimum: with 100 required points, 100 is not enough and 101 is.
  // Without a progress bar the score is 0, so even a minimum of 0 is not met.
  return event && event->IsEventInGracePeriod() && Template() && Score() > Template()->m_minRequiredPoints;
}

void QorvEventLeaderboardComponentInstance::CollectReward(RewardsCallback a_callback) {
  Collect("RequestCollectLeaderboardReward", std::move(a_callback));
}
void QorvEventLeaderboardComponentInstance::CSRCollectReward(RewardsCallback a_callback) {
  Collect("CSRRequestCollectLeaderboardReward", std::move(a_callback));
}
// Checks only whether the reward was already collected, not the grace period or the score. A
// repeated claim calls back at once with null, and the callback itself may be empty.
void QorvEventLeaderboardComponentInstance::Collect(const std::string& a_call, RewardsCallback a_callback) {
  if (m_collectedRewards) {
    if (a_callback) a_callback(nullptr);
    return;
  }
  RequestRewards(
      a_call, nullptr,
      fmt::format("Collecting rewards from Leaderboard EventTemplateID:{} RewardBarID:{}", EventTemplateID(),
                  m_progressBarInstance ? m_progressBarInstance->TemplateID() : 0),
      [self = Ref<Self>(this)] {
        // The captured reference keeps this component alive until the function has run. By then
        // the player's event data may have been replaced, so the flag is set on the component that
        // Newest finds, which need not be this one.
        Newest(*self, &QorvEventData::m_activeLeaderboardContainer).m_collectedRewards = true;
      },
      std::move(a_callback));
}

}  // namespace qorv
