/*
 * Works out whether one occurrence of a live event is active, in its grace period or over, and
 * reports what the player does with it to the server. The validity checks all go through
 * GetEventState, which compares a given time with the two stored ends. The template is found by
 * its ID when first needed, while the player's leaderboards and thermometers are searched on each
 * call. Marking completion as seen and recycling a crystal both change local data first and then
 * send an action. Recycling also passes a mission event to the player's own event data, so that
 * progress does not wait for a reply.
 */
#include "simulation/world/events/QorvEventInstance.h"

#include <algorithm>

#include "foundation/types/Describe.h"
#include "net/ServerActionManager.h"
#include "net/TimeUtility.h"
#include "net/server_actions/MapActions.h"
#include "serialization/json/QSJsonReader.h"
#include "simulation/economy/crystals/CrystalAttributeData.h"
#include "simulation/economy/crystals/CrystalInstance.h"
#include "simulation/economy/crystals/CrystalInventory.h"
#include "simulation/economy/missions/MissionEvents.h"
#include "simulation/player/PlayerData.h"
#include "simulation/world/events/QorvEventData.h"
#include "simulation/world/events/QorvEventLifetimeController.h"
#include "simulation/world/events/QorvEventManager.h"

namespace qorv {

QORV_DESCRIBE_ENUM(QorvEventState) {
  QORV_MEMBERS(QorvEventState, Inactive, Active, GracePeriod);
}
QORV_DESCRIBE_ENUM(QorvEventInstance::StatusFlags) {
  type.In<QorvEventInstance>();
  QORV_MEMBERS(QorvEventInstance::StatusFlags, None, Boosted, CSROverride);
}
// m_template is not listed, so a record carries only the template's ID and Template() has to find
// the object after reading.
QORV_DESCRIBE(QorvEventInstance) {
  QORV_FIELDS(m_templateId, GMTActiveStartTime, GMTActiveEndTime, GMTGracePeriodEndTime, m_flags, m_sourceWorldEvent,
              m_seenCompletion);
}

QorvEventInstance::QorvEventInstance() = default;
QorvEventInstance::~QorvEventInstance() = default;

QorvEventInstance::QorvEventInstance(QSJsonReader& a_reader) {
  a_reader.ReadRecord(*this);
}

// Keeps the given template, so Template() needs no lookup here. The flags start as None and the
// completion as unseen.
QorvEventInstance::QorvEventInstance(QorvEventTemplate& a_template, const QorvTime& a_start, const QorvTime& a_end,
                                     const QorvTime& a_graceEnd, std::string a_sourceWorldEvent)
    : m_templateId(a_template.m_templateID),
      GMTActiveStartTime(a_start),
      GMTActiveEndTime(a_end),
      GMTGracePeriodEndTime(a_graceEnd),
      m_sourceWorldEvent(std::move(a_sourceWorldEvent)),
      m_template(&a_template) {}

// A failed lookup is not remembered: while the result is null, each call asks the manager again.
QorvEventTemplate* QorvEventInstance::Template() const {
  if (!m_template) m_template = QorvEventManager::FindEvent(m_templateId);
  return m_template.Get();
}
// The end time is part of the identity, so two runs of one template with different ends get
// identifiers that do not match.
Ref<QorvEventInstanceIdentifier> QorvEventInstance::Identifier() const {
  return New<QorvEventInstanceIdentifier>(m_templateId, GMTActiveEndTime);
}

// --- Time ---

QorvEventState QorvEventInstance::GetEventState(const DateTime& a_now) const {
  // The later limit is tested first, and both comparisons are strict. With an active end of 12:00
  // and a grace end of 14:00, 12:00 gives Active, 12:01 and 14:00 give GracePeriod, and 14:01
  // gives Inactive.
  if (!GMTActiveEndTime || !GMTGracePeriodEndTime) return QorvEventState::Inactive;
  if (a_now > GMTGracePeriodEndTime->AsDateTime()) return QorvEventState::Inactive;
  return a_now > GMTActiveEndTime->AsDateTime() ? QorvEventState::GracePeriod : QorvEventState::Active;
}
// Not the same as being Inactive: an instance that lacks an end is Inactive but does not count as
// expired.
bool QorvEventInstance::IsExpired(const DateTime& a_now) const {
  return GMTActiveEndTime && GMTGracePeriodEndTime && a_now > GMTGracePeriodEndTime->AsDateTime();
}
bool QorvEventInstance::IsEventStillValid() const {
  return GetEventState(TimeUtility::Server()) != QorvEventState::Inactive;
}
bool QorvEventInstance::IsEventStillValid(const QorvEventUpdateData& a_update) const {
  return GetEventState(a_update.UTCNow) != QorvEventState::Inactive;
}
bool QorvEventInstance::HasEventEnded() const {
  return !GMTActiveEndTime || TimeUtility::Server() >= GMTActiveEndTime->AsDateTime();
}
bool QorvEventInstance::IsEventInGracePeriod() const {
  // The clock is read once so that both tests see the same moment. Reading the grace end relies on
  // the state test before it, as GracePeriod is returned only when both ends are set.
  const DateTime now = TimeUtility::Server();
  return GetEventState(now) == QorvEventState::GracePeriod && now < GMTGracePeriodEndTime->AsDateTime();
}

// --- For the player ---

void QorvEventInstance::SeenEventCompleted() {
  // Sets the flag and tests its old value in one step, so later calls stop here. The flag is part
  // of the record, so an instance read with it set sends nothing either.
  if (std::exchange(m_seenCompletion, true)) return;
  const auto action = New<EventCompletedSeenAction>();
  action->m_eventInstanceID = m_templateId;
  action->m_eventActiveEndTime = GMTActiveEndTime.value_or(QorvTime());
  ServerActionManager::SendAction(action);
}

bool QorvEventInstance::IsLeaderboardEvent() const {
  const PlayerData* player = PlayerData::Current();
  return player && player->QorvEventData &&
         player->QorvEventData->m_activeLeaderboardContainer.FindInLast(m_templateId);
}
bool QorvEventInstance::IsTieredSpenderEvent() const {
  const PlayerData* player = PlayerData::Current();
  if (!player || !player->QorvEventData) return false;
  const auto* thermometer = player->QorvEventData->m_activeThermometerContainer.FindInLast(m_templateId);
  const RewardProgressBarTemplate* bar =
      thermometer && thermometer->m_progressBarInstance ? thermometer->m_progressBarInstance->Template() : nullptr;
  // Exactly one activity is required: a bar with two activities gives false, and so does a missing
  // thermometer, bar or template.
  return bar && bar->m_activities.size() == 1;
}

// Every refusal comes before the removal, so false means that the inventory was left as it was.
// After the removal the result is true in all cases.
bool QorvEventInstance::RecycleInventoryCrystal(int32_t a_crystalIndex, CrystalInventory* a_inventory) {
  const DateTime now = TimeUtility::Server();
  if (!Template() || !Template()->CanRecycle(QorvEventTemplate::EventRecycleFlags::Crystal)) return false;
  if (GetEventState(now) != QorvEventState::Active || !a_inventory) return false;
  // This reference keeps the crystal alive once the inventory has dropped it, since its level and
  // attributes are read afterwards.
  const Ref<CrystalInstance> crystal = a_inventory->GetCrystalAtIndex(a_crystalIndex);
  if (!crystal) return false;
  a_inventory->RemoveCrystalAtIndex(a_crystalIndex);

  const auto action = New<QorvEventRecycleInventoryCrystalAciton>();
  action->m_instanceIdentifier = Identifier();
  action->m_crystalInventoryIndex = a_crystalIndex;
  action->m_crystalInstanceLevel = crystal->Level;
  // Without attribute data the action is still sent, with its slot and rarity left at their
  // defaults.
  if (const CrystalAttributeData* attributes = crystal->AttributeData.Get()) {
    action->m_crystalSlot = attributes->Slot;
    action->m_crystalRarity = attributes->Rarity;
  }
  ServerActionManager::SendAction(action);

  const Ref<PlayerData> player = PlayerData::Current();
  // The crystal is gone and the server has been told, so this still counts as success. Only the
  // local progress is skipped.
  if (!player || !player->QorvEventData) return true;
  const auto recycled = New<MissionEventRecycleCrystalData>();
  recycled->AttributeData = crystal->AttributeData.Get();
  // Uses the time of the state check above, so the progress is judged at the moment at which the
  // event was found active.
  const auto update = New<QorvEventUpdateData>(player, now);
  update->MissionEventParticipant = New<ServerShared::EventParticipant>();
  update->MissionEventParticipant->AddData(recycled);
  player->QorvEventData->HandleMissionEventForSpecificInstance(*Identifier(), *update);
  return true;
}

}  // namespace qorv
