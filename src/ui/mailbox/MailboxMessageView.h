// Shows an entry of the mailbox: as a row of the list, or opened, with what is enclosed and the buttons for it. Whoever
// shows it says what the buttons do.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "engine/scene/Component.h"
#include "foundation/math/Vectors.h"
#include "foundation/types/Enums.h"
#include "services/mailbox/MailFactory.h"
#include "simulation/economy/safes/SafeManager.h"

namespace qorv {

class IAuthUser;
class IItemDisplayProvider;
class LocalizationText;
class LocalizedText;
class Picture;
class ResourceShowerSettings;
class ScrollView;

// One gift: what it is, and how much of it.
class MailboxSocialGiftView final : public Component {
  QORV_TYPE(MailboxSocialGiftView, Component)
 public:
  MailboxSocialGiftView();
  ~MailboxSocialGiftView() override;
  void Init(const SocialGift& a_gift);
  static IItemDisplayProvider* GetDisplayProvider(const std::string& a_sku);  // may be none

 private:
  Ref<Picture> m_icon;
  Ref<LocalizedText> m_quantity;
};

class MailboxMessageView final : public Component {
  QORV_TYPE(MailboxMessageView, Component)
 public:
  using Entry = MailFactory::MessageData;
  using Action = std::function<void(MailboxMessageView&)>;

  // What the gifts of an entry are, and from where they fly to their bars.
  struct GiftInfo {
    bool onlyResources = true;
    int32_t crateID = -1;
    SafePrefabType crystalType = SafePrefabType::NONE;
    Vector3 gold, dust, tp;
  };

  MailboxMessageView();
  ~MailboxMessageView() override;

  void UpdateView(const Ref<Entry>& a_entry);
  void RefreshExpirationTime();
  const Ref<Entry>& Shown() const { return m_message; }
  GiftInfo Gifts() const;
  ResourceShowerSettings* ShowerSettings() const;

  Action del_OpenButtonClicked;
  Action del_CollectButtonClicked;
  Action OnDeleteClicked;
  Action del_OnBlockClicked;  // the sender is blocked by then

  // Called by the buttons.
  void OnOpenButtonClicked();
  void OnCollectButtonClicked();
  void OnDeleteButton();
  void OnBlockButtonClicked();

 private:
  IAuthUser* SenderOf(const Entry& a_entry) const;  // may be none
  std::string SenderName() const;
  std::string Subject() const;
  std::string Body() const;
  void ShowIcon();
  void ShowGifts();
  void ShowButtons();
  void OnBlockConfirmed();

  // Set in the tree.
  Ref<SceneObject> m_UnreadIcon;
  Ref<Picture> m_Icon;
  Ref<LocalizedText> m_SenderName;
  Ref<LocalizedText> m_Subject;
  Ref<LocalizedText> m_MessageBody;
  Ref<SceneObject> m_MessageBodyGO;
  Ref<ScrollView> m_bodyScroll;
  Ref<SceneObject> m_ExpiresOnGO;
  Ref<LocalizedText> m_ExpiresOnValueText;
  Ref<LocalizedText> m_openBtnText;
  Ref<SceneObject> m_GiftsGO;
  std::vector<Ref<MailboxSocialGiftView>> m_GiftsViews;
  Ref<SceneObject> m_CollectButton;
  Ref<SceneObject> m_giftIcon;  // on the buttons, which also accept and decline requests
  Ref<SceneObject> m_binIcon;
  Ref<ResourceShowerSettings> m_resourceShowerSettings;
  Ref<SceneObject> m_blockButton;
  Ref<SceneObject> m_deleteObject;
  Ref<LocalizedText> m_deleteText;
  Ref<LocalizedText> m_collectText;
  Ref<LocalizationText> m_exipredMessageText;
  Ref<LocalizationText> m_ConfirmBlockPlayer;
  Ref<LocalizationText> m_BlockSuccessfulMsg;
  Ref<LocalizationText> m_BlockErrorMsg;

  Ref<Entry> m_message;
};

}  // namespace qorv
