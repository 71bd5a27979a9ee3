// The public chat in the town HUD. Connects to the chat after the player is loaded, stores the latest messages,
// displays each new one for a few seconds, and opens GlobalChatView. Also contains the texts of the chat errors.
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

  // Connects to the chat, also after it was disabled.
  void InitChat();
  // Does nothing if the channel is already open. a_onSuccess is called after the first poll of the new channel, but not
  // if no channel was open before. a_onFail is called if a_channel is not a public channel.
  void OpenGlobalChannel(const std::string& a_channel, std::function<void()> a_onSuccess,
                         std::function<void()> a_onFail);
  static bool IsChannelValid(const std::string& a_channel);                        // true for public channels
  const Messages& GlobalMessageCache() const { return m_globalChatMessageCache; }  // oldest first
  static int32_t CacheSize();

  void OnOpenGlobalChat();       // called by the button
  void Animator_HideComplete();  // called when the message animation has ended
  void OnChannelPolled(Messages& a_messages);
  void OnChatServiceDisabled();

  bool DestroyGameObjectOnQuit() const override { return true; }
  void OnCreated() override;
  void OnStarted() override;
  void OnEnabled() override;
  void OnFrame() override { PlaceLine(); }
  void OnDisabled() override;

  // Set by the .tree file. Check HasInstance() before reading them.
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
  void PlaceLine();
  std::string SenderOf(const Chat::Message& a_message) const;
  Routine DelayedHide(float a_seconds);
  Routine OnOpenGlobalChatCR();

  // Set by the .tree file.
  Ref<Animator> m_messageAnimator;
  Ref<Label> m_messageSenderText;
  Ref<Label> m_messageBodyText;
  int32_t m_GlobalChatTID = 0;

  Messages m_globalChatMessageCache;
  Messages m_mainHUDQueue;  // messages that are still to be displayed
  bool m_showingMessage = false;
  Ref<GlobalChatView> m_globalChatView;  // null if it is not open
  bool m_initComplete = false;
  bool m_newChannel = false;  // true until the first poll of a new channel
  std::function<void()> m_newChannelCallback;
  bool m_receivedFirstUpdate = false;
  DateTime m_pollStartTime;
  RoutineHandle m_hiding;
  RoutineHandle m_opening;
};

// Forwards the end of the message animation to ChatHUDView. Belongs on the animated object.
class IncomingChatView final : public Component {
  QORV_TYPE(IncomingChatView, Component)
 public:
  IncomingChatView();
  ~IncomingChatView() override;

  void Animator_HideComplete();

 private:
  Ref<ChatHUDView> m_mainChatView;  // set by the .tree file
};

}  // namespace qorv
