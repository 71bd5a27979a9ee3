// The mailbox: lists the player's messages, which can be opened, collected, answered and deleted. The row of a
// collected message is removed after its rewards were displayed.
#pragma once

#include <cstdint>
#include <set>
#include <string>
#include <vector>

#include "engine/routines/Routine.h"
#include "services/mailbox/MailFactory.h"
#include "simulation/economy/safes/SafeManager.h"
#include "ui/base/QorvBaseUI.h"
#include "ui/hud/BarHold.h"

namespace qorv {

class FadeGroup;
class LocalizationText;
class LogSubSystem;
class LootTableRewards;
class MailboxMessageView;
class OpenMeteorUI;
class ResourceShowerSettings;
class RowList;
class Visual;

class MailboxPanel final : public QorvBaseUI {
  QORV_TYPE(MailboxPanel, QorvBaseUI)
 public:
  using Entry = MailFactory::MessageData;
  static LogSubSystem& SubSys;

  MailboxPanel();
  ~MailboxPanel() override;
  static MailboxPanel* Instance();  // null if the mailbox is not open
  static bool HasActions();         // true if there are unseen messages

  // Open the messages of the given player: only friend requests, or all messages.
  void OpenFriendRequest(const std::string& a_playerHandleID);
  void OpenGuildRequest(const std::string& a_playerHandleID);

  const Ref<LocalizationText>& ExternalMessageRewardInviterTitle() const { return m_externalMessageRewardInviterTitle; }
  const Ref<LocalizationText>& ExternalMessageRewardInviterBody() const { return m_externalMessageRewardInviterBody; }
  const Ref<LocalizationText>& ExternalMessageRewardReceiverTitle() const {
    return m_externalMessageRewardReceiverTitle;
  }
  const Ref<LocalizationText>& ExternalMessageRewardReceiverBody() const { return m_externalMessageRewardReceiverBody; }
  const Ref<LocalizationText>& CloseFriendLootBenefitSubject() const { return m_cfLootBenefitSubject; }

  void GuildTabClicked();
  void OnFriendsPanelButton();
  void CloseButtonClicked();
  void OnOpenSafeShown(bool a_shown);

  void OnCreated() override;
  void OnStarted() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnDestroyed() override;

 private:
  // Where a message's rewards appear, and how they are displayed.
  struct Source {
    Vector3 gold, dust, tp;
    Ref<ResourceShowerSettings> shower;
    SafePrefabType reveal = SafePrefabType::NONE;
    bool isMeteor = false;  // true: OpenMeteorUI, false: SafeOpenUI
  };

  // --- List ---
  void SetupPanel();
  void OnRowCreated(SceneObject* a_row);
  void ShowWhyEmpty();
  void ShowRows();
  void FinishCollecting(const std::string& a_key);  // call when the rewards were displayed or will not arrive
  void HideMessageAndDestroy(const std::string& a_key);
  Routine UpdateCR();
  void UpdateUI();
  void FollowMailbox();
  void OnMailRetrieved();
  void RefreshDetails();

  // --- Single messages ---
  void OnRowClicked(MailboxMessageView& a_row);
  void OnOpenButtonClicked(MailboxMessageView& a_row);
  void OnCollectButtonClicked(MailboxMessageView& a_row);
  void OnNotCollected(const std::string& a_key);
  void DeleteMessage(const Ref<Entry>& a_entry);

  // --- Rewards ---
  // Returns true if the row must remain until the rewards were displayed.
  bool PrepareLoot(MailboxMessageView& a_row, const Ref<Entry>& a_entry);
  // Waits until earlier rewards have been seen.
  Routine DisplayLoot(Ref<LootTableRewards> a_rewards, std::string a_key, Source a_source);
  void ShowShowers(const LootTableRewards& a_rewards, const Source& a_source);
  void ShowReveal(const Ref<LootTableRewards>& a_rewards, SafePrefabType a_type);
  void ClosedCrateRewardsCallback();
  void DropMeteorUI();

  // Set by the .tree file.
  Ref<FadeGroup> m_baseCanvasGroup;
  Ref<RowList> m_list;
  Ref<Visual> m_noRows;  // shown in place of the rows if there are none
  Ref<SceneObject> m_noUnreadMessagesPrompt;
  Ref<SceneObject> m_pickPrompt;  // visible if there are messages
  Ref<SceneObject> m_GuildTabGO;
  Ref<SceneObject> m_friendsNotif;
  Ref<MailboxMessageView> m_messageDetails;
  Ref<LocalizationText> m_expiredMessageText;
  Ref<LocalizationText> m_externalMessageRewardInviterTitle;
  Ref<LocalizationText> m_externalMessageRewardInviterBody;
  Ref<LocalizationText> m_externalMessageRewardReceiverTitle;
  Ref<LocalizationText> m_externalMessageRewardReceiverBody;
  Ref<LocalizationText> m_cfLootBenefitSubject;
  int32_t m_expiredDisplaySeconds = 0;  // how long expired messages remain in the list
  float m_refreshTime = 1;

  std::vector<Ref<Entry>> m_mailboxMessages;  // the listed messages
  bool m_hasUnknownSenders = false;           // true until all senders are known
  std::set<std::string> m_collected;          // keys of messages whose rewards are not displayed yet
  BarHold m_heldBars;                         // holds back gains in the resource bars while m_collected is not empty
  Ref<OpenMeteorUI> m_openMeteorUI;
};

}  // namespace qorv
