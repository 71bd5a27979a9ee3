// A reward of a breakpoint or rank: a safe, or tokens that the safe contains. Before the reward is reached, tapping it
// shows the possible contents. Afterwards, taps go through to the object behind it, which collects the reward.
#pragma once

#include <cstdint>

#include "engine/scene/Component.h"
#include "foundation/events/Event.h"
#include "simulation/economy/safes/SafeManager.h"
#include "simulation/world/events/RewardProgressBarInstance.h"

namespace qorv {

class Animator;
class Button;
class DMDisplayEntry;
class LocalizedText;
class QVImage;
class TokenRewardEntry;

class EventBreakpointRewardEntry final : public Component {
  QORV_TYPE(EventBreakpointRewardEntry, Component)
 public:
  using BreakpointState = RewardProgressBarInstance::BreakpointState;

  EventBreakpointRewardEntry();
  ~EventBreakpointRewardEntry() override;

  Event<EventBreakpointRewardEntry*> del_OnCollectClicked;

  // Shows the safe, or the first tokens of a specific unit or tower that it contains; null: no reward.
  void UpdateView(BreakpointState a_state, Ref<qorv::SafeTemplate> a_safeTemplate);
  // Shows only one loot entry of the safe, which must be a block of tokens (see RewardToken::IsBlock).
  void UpdateView(BreakpointState a_state, Ref<qorv::SafeTemplate> a_safeTemplate, bool a_isBlockTokens,
                  int32_t a_lootEntryIndex);
  void SetCollected();
  void ShowRewardDetails();
  void CollectSafeReward();
  qorv::SafeTemplate* SafeTemplate() const { return m_safeTemplate.Get(); }  // may be null

  void OnEnabled() override;

 private:
  void ShowSafe();
  bool ShowToken(const qorv::SafeTemplate::LootEntry& a_entry);
  void ShowTokenTexts(bool a_show);
  void ShowFixedAmount();
  void SetAnimatorState();

  // Set by the .tree file.
  Ref<Animator> m_animator;
  Ref<LocalizedText> m_nameText;
  Ref<LocalizedText> m_countText;  // may be null
  Ref<QVImage> m_rewardIcon;
  bool m_useSmallPortraits = true;
  int32_t m_tokenRewardEntryTID = 0;
  Ref<SceneObject> m_tokenRewardEntryParent;
  int32_t m_blockTokenRewardEntryTID = 0;
  Ref<SceneObject> m_blockTokenEntryParent;
  Ref<Button> m_detailsButton;
  Ref<QVImage> m_clickBlocker;  // while enabled, taps do not reach the objects behind it

  Ref<qorv::SafeTemplate> m_safeTemplate;
  BreakpointState m_state = BreakpointState::NotComplete;
  // At most one of these is not null.
  Ref<TokenRewardEntry> m_specificTokenEntry;
  Ref<DMDisplayEntry> m_blockTokenEntry;
};

}  // namespace qorv
