// Shows a message of the mailbox, either as a row of the list or opened, with its gifts and buttons. The owner sets the
// callbacks of the buttons.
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
class ImageSwapper;
class LocalizationText;
class LocalizedText;
class Picture;
class ResourceShowerSettings;
class ScrollView;

// One gift: icon and quantity.
class MailboxSocialGiftView final : public Component {
  QORV_TYPE(MailboxSocialGiftView, Component)
 public:
  MailboxSocialGiftView();
  ~MailboxSocialGiftView() override;
  void Init(const SocialGift& a_gift);
  static IItemDisplayProvider* GetDisplayProvider(const std::string& a_sku);  // null if the item is unknown

 private:
  Ref<Picture> m_icon;
  Ref<LocalizedText> m_quantity;
};

class MailboxMessageView final : public Component {
  QORV_TYPE(MailboxMessageView, Component)
 public:
  using Entry = MailFactory::MessageData;
  using Action = std::function<void(MailboxMessageView&)>;

  // The kind of a message's gifts, and the world positions from which collected resources fly to their bars.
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
  // For rows: highlights the message that is displayed beside the list.
  void SetPicked(bool a_isPicked);
  GiftInfo Gifts() const;
  ResourceShowerSettings* ShowerSettings() const;

  Action del_OpenButtonClicked;
  Action del_CollectButtonClicked;
  Action OnDeleteClicked;
  // Called with the friend request after its sender was blocked. The view may show another message by then.
  std::function<void(const Ref<Entry>&)> del_OnBlockClicked;

  // Called by the buttons.
  void OnOpenButtonClicked();
  void OnCollectButtonClicked();
  void OnDeleteButton();
  void OnBlockButtonClicked();

 private:
  IAuthUser* SenderOf(const Entry& a_entry) const;  // null if unknown
  std::string SenderName() const;
  std::string Subject() const;
  std::string Body() const;
  void ShowIcon();
  void ShowGifts();
  void ShowButtons();
  void OnBlockConfirmed();

  // Set by the .tree file.
  Ref<ImageSwapper> m_background;  // picture 1 highlights the row; null outside of the list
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
  Ref<SceneObject> m_giftIcon;  // the gift and bin icons are hidden if the buttons accept and decline a request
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
