// The inbox: the list of the player's mail, which is collected, deleted and answered here. What it brings is shown, and
// then its row goes.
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

class MailboxPanel final : public QorvBaseUI {
  QORV_TYPE(MailboxPanel, QorvBaseUI)
 public:
  using Entry = MailFactory::MessageData;
  static LogSubSystem& SubSys;

  MailboxPanel();
  ~MailboxPanel() override;
  static MailboxPanel* Instance();  // none while it is not open
  static bool HasActions();         // mail that was not seen yet

  // Press "open" on what came from that player: requests to be his friend; all.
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
  // Where the goods of an entry come from, and how they are shown.
  struct Source {
    Vector3 gold, dust, tp;
    Ref<ResourceShowerSettings> shower;
    SafePrefabType reveal = SafePrefabType::NONE;
    bool isMeteor = false;  // on the screen of meteors
  };

  // --- The list ---
  void SetupPanel();
  void RowMade(SceneObject* a_row);
  void ShowRows();
  void LetGo(const std::string& a_key);  // its goods were shown, or do not come
  void HideMessageAndDestroy(const std::string& a_key);
  Routine UpdateCR();
  void UpdateUI();
  void FollowMailbox();
  void OnMailRetrieved();

  // --- One of them ---
  void OnRowClicked(MailboxMessageView& a_row);
  void OnOpenButtonClicked(MailboxMessageView& a_row);
  void OnCollectButtonClicked(MailboxMessageView& a_row);
  void OnNotCollected(const std::string& a_key);
  void OnDeleteButton(MailboxMessageView& a_row);

  // --- Its goods ---
  // Whether the row stays until they were shown.
  bool PrepareLoot(MailboxMessageView& a_row, const Ref<Entry>& a_entry);
  void DisplayLoot(const Ref<LootTableRewards>& a_rewards, const std::string& a_key, Source a_source);
  void ShowShowers(const LootTableRewards& a_rewards, const Source& a_source);
  void ShowReveal(const Ref<LootTableRewards>& a_rewards, SafePrefabType a_type);
  void ClosedCrateRewardsCallback();
  Routine WaitForResourceShowerToClose(std::string a_key);
  void DropMeteorUI();

  // Set in the tree.
  Ref<FadeGroup> m_baseCanvasGroup;
  Ref<RowList> m_list;
  Ref<SceneObject> m_noUnreadMessagesPrompt;
  Ref<SceneObject> m_pickPrompt;  // while there are letters
  Ref<SceneObject> m_GuildTabGO;
  Ref<SceneObject> m_friendsNotif;
  Ref<MailboxMessageView> m_messageDetails;
  Ref<LocalizationText> m_expiredMessageText;
  Ref<LocalizationText> m_externalMessageRewardInviterTitle;
  Ref<LocalizationText> m_externalMessageRewardInviterBody;
  Ref<LocalizationText> m_externalMessageRewardReceiverTitle;
  Ref<LocalizationText> m_externalMessageRewardReceiverBody;
  Ref<LocalizationText> m_cfLootBenefitSubject;
  int32_t m_expiredDisplaySeconds = 0;  // so long an expired row stays
  float m_refreshTime = 1;

  std::vector<Ref<Entry>> m_mailboxMessages;  // the rows
  bool m_awaitsSenders = false;               // not all of them are known yet
  std::set<std::string> m_collected;          // their rows stay until the goods were shown
  BarHold m_heldBars;                         // as long as there are any
  Ref<OpenMeteorUI> m_openMeteorUI;
};

}  // namespace qorv
