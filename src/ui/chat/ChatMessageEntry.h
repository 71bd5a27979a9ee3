// One line of a chat: what others say, what the player says, what has happened, the bulletin of the guild, or tokens
// for which a member asks. Lists lend it to those messages that are seen (CullToRect) and draw it anew for each.
//
//   m_template->UpdateLayoutBasedOnMessage(message);   // before its row is added
//   entry->UpdateView(message, false, false);          // when the row comes into sight
//   entry->Clear();                                    // when it has left
//
// A request for tokens is drawn in two steps. UpdateView shows that it loads, and raises OnTokenRequestUpdated once the
// request is known, maybe within the call; whoever owns the list answers with UpdateTokenRequestView. A request that is
// over raises OnDeleteMessage instead: its row may then go while it is still being attached.
#pragma once

#include <cstdint>
#include <string>

#include "engine/scene/Component.h"
#include "foundation/events/Event.h"
#include "foundation/math/Vectors.h"
#include "services/chat/ChatRecords.h"

namespace qorv {

class Button;
class IAuthUser;
class Label;
class LayoutGroup;
class LocalizationText;
class LogSubSystem;
class Picture;
class QorvGuildMemberInfo;
class SizeHint;
class Sprite;
class TokenRequest;
class TokenRequestData;
class TokenView;

enum class TokenRequestState : int32_t {
  Pending,  // not, or not yet, among those of the guild
  Active,
  Expired,
  Invalid  // the message asks for no tokens
};
QORV_ENUM(TokenRequestState)

class ChatMessageEntry final : public Component {
  QORV_TYPE(ChatMessageEntry, Component)
 public:
  static LogSubSystem& SubSys;
  static Event<ChatMessageEntry&, qorv::TokenRequest&, QorvGuildMemberInfo&> OnTokenRequestUpdated;
  static Event<ChatMessageEntry&> OnDeleteMessage;

  ChatMessageEntry();
  ~ChatMessageEntry() override;

  // --- What the owner of the list does; each goes with Clear ---
  Event<QorvGuildMemberInfo&> del_ShowDetails;
  Event<IAuthUser&> del_ShowUserDetails;
  Event<ChatMessageEntry&, int32_t> del_OnDonateClicked;  // so many tokens

  // a_isFakeRequest: stands for a request of the player that is on its way.
  void UpdateView(Ref<Chat::Message> a_data, bool a_isBulletin, bool a_isFakeRequest);
  void Init(bool a_isBulletin);
  void RefreshMessage(bool a_isBulletin);
  void UpdateLayoutBasedOnMessage(const Chat::Message* a_msg);
  void Clear();

  // --- Requests for tokens ---
  static TokenRequestState GetTokenRequestState(const Chat::Message& a_msg);
  void ShowDonateDefaultView();
  void UpdateTokenRequestView(Ref<qorv::TokenRequest> a_tokenReq, Ref<QorvGuildMemberInfo> a_member);
  void RequestTokenDonateUpdate(qorv::TokenRequest& a_tokenRequest, QorvGuildMemberInfo& a_member);
  void UpdateTokenRequest(Ref<TokenRequestData> a_data);  // after a gift
  void SetDonateButtonInteractable(bool a_interactable);
  Vector3 DonationEmitPoint() const;  // in the world
  // Whether the limits of the day and of the request leave room for so many more.
  // a_others: what is under way to others, as it counts for the day's limit.
  static bool CanDonateToken(const TokenRequestData& a_data, int32_t a_count, int32_t a_others = 0);

  // Each may be none.
  qorv::TokenRequest* TokenRequest() const;
  QorvGuildMemberInfo* MemberInfo() const;
  Chat::Message* ChatMessage() const { return m_chatMessage.Get(); }
  bool IsFakeTokenRequest() const { return m_isFakeTokenRequest; }

  // --- Controls ---
  void OnDonateClicked();
  void OnMemberInfoButtonClicked();

  void OnCreated() override;
  void OnDestroyed() override;

 private:
  void OnGuildUpdated();
  bool IsOwnMessage() const;
  void ShowSender(const std::string& a_name, bool a_isOwn);
  void ShowFace(bool a_isOwn);
  Color GetColorForMessage() const;
  void ShowDonateControls();
  int32_t TokensNeeded(const TokenRequestData& a_data) const;
  void ShowPortrait(const TokenRequestData& a_data);

  // Set in the tree.
  Ref<Label> m_messageBodyText;
  Ref<Label> m_notificationMessageBodyText;
  Ref<Label> m_messageSenderNameText;
  Ref<Picture> m_notificationBGImage;
  Ref<SizeHint> m_layoutElement;
  Ref<SceneObject> m_otherPlayerObject;
  Ref<SceneObject> m_localPlayerObject;
  Ref<SceneObject> m_notificationObject;
  Ref<SceneObject> m_bulletinObject;
  Ref<Label> m_bulletinText;
  Ref<SceneObject> m_localPlayerDonationBGGO;
  Ref<SceneObject> m_otherPlayerDonationBGGO;
  Ref<SceneObject> m_donationInfoGO;
  Ref<Picture> m_donationUnitTokenPortrait;
  Ref<Picture> m_donationUnitTokenRarityBG;
  Ref<Picture> m_donationProgressBarFill;
  Ref<Label> m_donationProgressText;
  Ref<Label> m_donationYouHaveTokenText;
  Ref<Button> m_donationMemberInfoButton;
  Ref<Button> m_donatationGiveTokensButton;
  Ref<SceneObject> m_donatationNoTokensTooltipEmitter;
  Ref<SceneObject> m_donationTooNewTooltipEmitter;
  Ref<SceneObject> m_donationDailyLimitEmitter;
  Ref<SceneObject> m_donatationGiveTokensGO;
  Ref<SceneObject> m_donationRequestFulfilledImage;
  Ref<Label> m_tokenActionWaitTimeText;
  Ref<SceneObject> m_loadingObject;
  Ref<TokenView> m_tokenView;
  Ref<LocalizationText> YouLT;
  Ref<LocalizationText> RequestingTokensLT;
  Ref<LayoutGroup> m_bubbleRow;         // the player's own words stand at its right
  Ref<Label> m_donationSenderNameText;  // within the request
  Ref<Label> m_donationBodyText;
  Ref<Picture> m_otherPlayerFace;
  Ref<Picture> m_localPlayerFace;
  Ref<Picture> m_otherPlayerPortrait;
  Ref<Picture> m_localPlayerPortrait;

  bool m_isTokenRequest = false;
  bool m_isFakeTokenRequest = false;
  Ref<qorv::TokenRequest> m_tokenRequest;
  Ref<QorvGuildMemberInfo> m_memberInfo;
  Ref<Chat::Message> m_chatMessage;
  Ref<Sprite> m_noPortrait;  // stands for a player without a picture
};

}  // namespace qorv
