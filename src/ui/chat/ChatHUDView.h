// The public chat beside the town: it starts the chat once the player is there, keeps the latest messages, lets each
// new one pass by for some seconds, and opens the whole chat. The errors of the chat have their texts here.
#pragma once

#include <functional>
#include <string>

#include "engine/routines/Routine.h"
#include "foundation/time/DateTime.h"
#include "platform/instances/Singleton.h"
#include "services/chat/QorvChat.h"

namespace qorv {

class Animator;
class GlobalChatView;
class Label;
class LocalizationText;

class ChatHUDView final : public MonoSingleton<ChatHUDView> {
  QORV_TYPE(ChatHUDView, MonoSingleton<ChatHUDView>)
 public:
  using Messages = QorvChat::Messages;

  ChatHUDView();
  ~ChatHUDView() override;

  // Starts the chat, or starts it again after it was off.
  void InitChat();
  // Nothing happens for the channel that is open. a_onSuccess runs when the messages of another one are there.
  void OpenGlobalChannel(const std::string& a_channel, std::function<void()> a_onSuccess,
                         std::function<void()> a_onFail);
  static bool IsChannelValid(const std::string& a_channel);                        // a public one
  const Messages& GlobalMessageCache() const { return m_globalChatMessageCache; }  // the oldest first
  static int32_t CacheSize();

  void PlaceLine();  // anew when a map opens or closes

  void OnOpenGlobalChat();       // its controls
  void Animator_HideComplete();  // the line has passed
  void OnChannelPolled(Messages& a_messages);
  void OnChatServiceDisabled();

  bool DestroyGameObjectOnQuit() const override { return true; }
  void OnCreated() override;
  void OnStarted() override;
  void OnEnabled() override;
  void OnDisabled() override;

  // Set in the tree. Ask whether there is a panel before you read them.
  Ref<LocalizationText> Chat_SystemMessageSenderName;
  Ref<LocalizationText> ChatError_Blocked;
  Ref<LocalizationText> ChatError_ChatUnavailable;
  Ref<LocalizationText> ChatError_DisabledChannel;
  Ref<LocalizationText> ChatError_InvalidChannel;
  Ref<LocalizationText> ChatError_MessageTooLong;
  Ref<LocalizationText> ChatError_Muted;
  Ref<LocalizationText> ChatError_NotChannelMember;
  Ref<LocalizationText> ChatError_NotConnected;
  Ref<LocalizationText> ChatError_ChatDisabled;

 private:
  static constexpr float m_showMsgMaxSecs = 3;
  static constexpr float m_showMsgMinSecs = 1;
  static constexpr float m_showMsgAnimationTime = 0.15f;

  void ProcessMainHUDQueue();
  std::string SenderOf(const Chat::Message& a_message) const;
  Routine DelayedHide(float a_seconds);
  Routine OnOpenGlobalChatCR();

  // Set in the tree.
  Ref<Animator> m_messageAnimator;
  Ref<Label> m_messageSenderText;
  Ref<Label> m_messageBodyText;
  int32_t m_GlobalChatTID = 0;

  Messages m_globalChatMessageCache;
  Messages m_mainHUDQueue;  // those that have yet to pass by
  bool m_showingMessage = false;
  Ref<GlobalChatView> m_globalChatView;  // while it is open
  bool m_initComplete = false;
  bool m_newChannel = false;  // waits for its first messages
  std::function<void()> m_newChannelCallback;
  bool m_receivedFirstUpdate = false;
  DateTime m_pollStartTime;
  RoutineHandle m_hiding;
  RoutineHandle m_opening;
};

// On the line that passes by: tells the panel that it has passed.
class IncomingChatView final : public Component {
  QORV_TYPE(IncomingChatView, Component)
 public:
  IncomingChatView();
  ~IncomingChatView() override;

  void Animator_HideComplete();

 private:
  Ref<ChatHUDView> m_mainChatView;  // set in the tree
};

}  // namespace qorv
