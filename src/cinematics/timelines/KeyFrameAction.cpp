#include "cinematics/timelines/KeyFrameAction.h"

#include "cinematics/timelines/ActionTimeline.h"
#include "cinematics/timelines/ActionTimelineExecutionContext.h"
#include "foundation/types/Describe.h"
#include "foundation/types/ObjectFields.h"
#include "simulation/economy/rules/EventParticipant.h"

namespace qorv {

QORV_DESCRIBE(KeyFrameAction) {}
QORV_DESCRIBE_ENUM(KeyFrameAction::ActionStatus) {
  type.In<KeyFrameAction>();
  QORV_MEMBERS(KeyFrameAction::ActionStatus, UNSTARTED, INCOMPLETE, COMPLETE);
}
QORV_DESCRIBE(KeyFrameActionBank) {}
QORV_DESCRIBE(ActionTimelineData) {}
QORV_DESCRIBE(EventParticipantCommandData) {}
QORV_DESCRIBE(CinematicsAnimationData) {}

Ref<KeyFrameAction> KeyFrameAction::ShallowClone() const {
  struct Same final : ObjectFields::Follower {
    Object* Follow(Object* a_object) override { return a_object; }
  } same;
  const Ref<KeyFrameAction> copy = Cast<KeyFrameAction>(Type().Create());
  ObjectFields::Of(*this).Copy(*this, *copy, same);
  return copy;
}

std::string KeyFrameAction::KeyFrameName() const {
  return m_parent ? m_parent->GetName() : std::string();
}
std::string KeyFrameAction::ActionName() const {
  return m_parent && m_parent->Parent() ? m_parent->Parent()->GetName() : std::string();
}

KeyFrameAction::ActionStatus KeyFrameActionBank::Run(ActionTimelineExecutionContext& a_context) {
  const Ref<KeyFrameAction> action = GetAction(*EventParticipantUtil::GetOrCreateParticipant(a_context));
  return action ? action->Run(a_context) : COMPLETE;
}

EventParticipantCommandData::EventParticipantCommandData(Ref<ServerShared::EventParticipant> a_participant)
    : Participant(std::move(a_participant)) {}
EventParticipantCommandData::~EventParticipantCommandData() = default;

}  // namespace qorv
