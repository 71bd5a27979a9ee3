#include "ui/events/EventBreakpointRewardEntry.h"

#include "client/NotBuilt.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(EventBreakpointRewardEntry) {}

EventBreakpointRewardEntry::EventBreakpointRewardEntry() = default;
EventBreakpointRewardEntry::~EventBreakpointRewardEntry() = default;

void EventBreakpointRewardEntry::UpdateView(BreakpointState /*a_state*/, Ref<qorv::SafeTemplate> /*a_safeTemplate*/) {
  NotBuilt("EventBreakpointRewardEntry::UpdateView");
}
void EventBreakpointRewardEntry::UpdateView(BreakpointState /*a_state*/, Ref<qorv::SafeTemplate> /*a_safeTemplate*/,
                                            bool /*a_isBlockTokens*/, int32_t /*a_lootEntryIndex*/) {
  NotBuilt("EventBreakpointRewardEntry::UpdateView");
}
void EventBreakpointRewardEntry::SetCollected() {
  NotBuilt("EventBreakpointRewardEntry::SetCollected");
}
void EventBreakpointRewardEntry::ShowRewardDetails() {
  NotBuilt("EventBreakpointRewardEntry::ShowRewardDetails");
}
void EventBreakpointRewardEntry::CollectSafeReward() {
  NotBuilt("EventBreakpointRewardEntry::CollectSafeReward");
}

}  // namespace qorv
