// A line of a chat: a message of the player or of others, a system message, the guild's bulletin, or a token request.
// CullToRect takes lines from a pool while they are visible, and they are filled again for each message:
//
//   m_template->UpdateLayoutBasedOnMessage(message);   // before the row is added
//   entry->UpdateView(message, false, false);          // when the row becomes visible
//   entry->Clear();                                    // when the row is hidden
//
// Token requests are displayed in two steps. UpdateView shows a loading animation and raises OnTokenRequestUpdated as
// soon as the request is known, possibly before UpdateView returns. The owner of the list must then call
// UpdateTokenRequestView. If the guild's data does not contain the request or its author, OnDeleteMessage is raised
// instead, so the row may be removed while it is being attached.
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
  Pending,  // the guild data does not contain the request (yet)
  Active,
  Expired,
  Invalid  // not a token request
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

  // --- Events for the owner of the list. Clear() removes the listeners ---
  Event<QorvGuildMemberInfo&> del_ShowDetails;
  Event<IAuthUser&> del_ShowUserDetails;
  Event<ChatMessageEntry&, int32_t> del_OnDonateClicked;  // argument: number of tokens

  // a_isFakeRequest: a placeholder for the player's own request until the server has confirmed it.
  void UpdateView(Ref<Chat::Message> a_data, bool a_isBulletin, bool a_isFakeRequest);
  void Init(bool a_isBulletin);
  void RefreshMessage(bool a_isBulletin);
  void UpdateLayoutBasedOnMessage(const Chat::Message* a_msg);
  void Clear();

  // --- Token requests ---
  static TokenRequestState GetTokenRequestState(const Chat::Message& a_msg);
  void ShowDonateDefaultView();
  void UpdateTokenRequestView(Ref<qorv::TokenRequest> a_tokenReq, Ref<QorvGuildMemberInfo> a_member);
  void RequestTokenDonateUpdate(qorv::TokenRequest& a_tokenRequest, QorvGuildMemberInfo& a_member);
  void UpdateTokenRequest(Ref<TokenRequestData> a_data);  // call after a donation, with the data from the server
  void SetDonateButtonInteractable(bool a_interactable);
  Vector3 DonationEmitPoint() const;  // world position
  // Returns true if the limits per day and per request allow a_count more tokens. a_others is the weighted number of
  // tokens in unconfirmed donations to other requests.
  static bool CanDonateToken(const TokenRequestData& a_data, int32_t a_count, int32_t a_others = 0);

  // The pointers may be null.
  qorv::TokenRequest* TokenRequest() const;
  QorvGuildMemberInfo* MemberInfo() const;
  Chat::Message* ChatMessage() const { return m_chatMessage.Get(); }
  bool IsFakeTokenRequest() const { return m_isFakeTokenRequest; }

  // --- Controls ---
  void OnDonateClicked();
  void OnMemberInfoButtonClicked();

  void OnCreated() override;

 private:
  void OnGuildUpdated();
  bool IsOwnMessage() const;
  void ShowSender(const std::string& a_name, bool a_isOwn);
  void ShowFace(bool a_isOwn);
  Color GetColorForMessage() const;
  void ShowDonateControls();
  int32_t TokensNeeded(const TokenRequestData& a_data) const;
  void ShowPortrait(const TokenRequestData& a_data);

  // Set by the .tree file.
  Ref<Label> m_messageBodyText;
  Ref<Label> m_notificationMessageBodyText;
  Ref<Label> m_messageSenderNameText;
  Ref<Picture> m_notificationBGImage;  // not used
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
  Ref<LayoutGroup> m_bubbleRow;         // right-aligned for the player's own messages
  Ref<Label> m_donationSenderNameText;  // inside the token request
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
  Ref<Sprite> m_noPortrait;  // default for players without an avatar
};

}  // namespace qorv
