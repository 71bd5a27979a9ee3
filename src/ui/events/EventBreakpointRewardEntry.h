// One reward of a breakpoint or a rank: a safe, or a token that it holds. A tap shows what may be in it; there it is
// collected once it is reached.
#pragma once

#include <cstdint>

#include "engine/scene/Component.h"
#include "foundation/events/Event.h"
#include "simulation/economy/safes/SafeManager.h"
#include "simulation/world/events/RewardProgressBarInstance.h"

namespace qorv {

class EventBreakpointRewardEntry final : public Component {
  QORV_TYPE(EventBreakpointRewardEntry, Component)
 public:
  using BreakpointState = RewardProgressBarInstance::BreakpointState;

  EventBreakpointRewardEntry();
  ~EventBreakpointRewardEntry() override;

  Event<EventBreakpointRewardEntry*> del_OnCollectClicked;

  // The safe as a whole; it may be none.
  void UpdateView(BreakpointState a_state, Ref<qorv::SafeTemplate> a_safeTemplate);
  // One entry of the safe.
  void UpdateView(BreakpointState a_state, Ref<qorv::SafeTemplate> a_safeTemplate, bool a_isBlockTokens,
                  int32_t a_lootEntryIndex);
  void SetCollected();
  void ShowRewardDetails();
  void CollectSafeReward();
  qorv::SafeTemplate* SafeTemplate() const { return m_safeTemplate.Get(); }  // may be none

 private:
  Ref<qorv::SafeTemplate> m_safeTemplate;
};

}  // namespace qorv
