#include "ui/chat/ChatHUDView.h"

#include <algorithm>
#include <memory>

#include "assets/AssetCacher.h"
#include "client/start/LoadTimer.h"
#include "client/start/QorvSimClient.h"
#include "client/town/TownClientManager.h"
#include "engine/animation/Animator.h"
#include "engine/content/ContentCheck.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/Display.h"
#include "engine/screen/Label.h"
#include "engine/screen/ScreenRect.h"
#include "engine/screen/text/MarkUp.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "net/Reachability.h"
#include "net/TimeUtility.h"
#include "services/friends/LocalPlayerHandle.h"
#include "services/friends/QorvUserManager.h"
#include "tutorial/TutorialManager.h"
#include "ui/base/Screens.h"
#include "ui/base/UIManager.h"
#include "ui/base/UIUtils.h"
#include "ui/base/boxes/MessageBox.h"
#include "ui/base/loading/LoadingPopupUI.h"
#include "ui/chat/BlockedLines.h"
#include "ui/chat/GlobalChatView.h"

namespace qorv {

QORV_DESCRIBE(ChatHUDView) {
  QORV_FIELDS(m_messageAnimator, m_messageSenderText, m_messageBodyText, Chat_SystemMessageSenderName, m_GlobalChatTID,
              ChatError_Blocked, ChatError_ChatUnavailable, ChatError_DisabledChannel, ChatError_InvalidChannel,
              ChatError_MessageTooLong, ChatError_Muted, ChatError_NotChannelMember, ChatError_NotConnected,
              ChatError_ChatDisabled);
  QORV_METHODS(OnOpenGlobalChat);
}
QORV_DESCRIBE(IncomingChatView) {
  QORV_FIELDS(m_mainChatView);
  type.Method("Animator_HideComplete", &Self::Animator_HideComplete).With(New<AwaitedCall>());
}

static Ref<LocalizationText> Error(const char* a_key) {
  return New<LocalizationText>("ChatError", a_key);
}

ChatHUDView::ChatHUDView()
    : Chat_SystemMessageSenderName(New<LocalizationText>("Chat", "SystemMessageSenderName")),
      ChatError_Blocked(Error("Blocked")),
      ChatError_ChatUnavailable(Error("ChatUnavailable")),
      ChatError_DisabledChannel(Error("DisabledChannel")),
      ChatError_InvalidChannel(Error("InvalidChannel")),
      ChatError_MessageTooLong(Error("MessageTooLong")),
      ChatError_Muted(Error("Muted")),
      ChatError_NotChannelMember(Error("NotChannelMember")),
      ChatError_NotConnected(Error("NotConnected")),
      ChatError_ChatDisabled(Error("ChatDisabled")) {}
ChatHUDView::~ChatHUDView() = default;

int32_t ChatHUDView::CacheSize() {
  return QorvSimClient::Get().ChatChannelCacheSize();
}

void ChatHUDView::OnCreated() {
  MonoSingleton::OnCreated();
  QorvChat::OnChatServiceDisabled.AddWhileRunning(this, &ChatHUDView::OnChatServiceDisabled);
  LocalPlayerHandle::OnBlockListUpdated.Add(this, [this] {
    BlockedLines::Drop(m_globalChatMessageCache);
    BlockedLines::Drop(m_mainHUDQueue);
  });
  AssetCacher::Get().CacheAssetsAsync({m_GlobalChatTID});
}

void ChatHUDView::OnStarted() {
  TownClientManager* town = TownClientManager::Instance();
  if (!town) return;
  town->RegisterOnPlayerLoadedEvent([self = Ref(this)] {
    if (self) self->InitChat();
  });
  town->OnPlayerReloadedEvent.Add(this, &ChatHUDView::InitChat);
}

// Continues with the next message, because disabling the object has stopped the timer of the current one.
void ChatHUDView::OnEnabled() {
  if (m_initComplete && !QorvChat::ActiveChannel().empty()) QorvChat::ResumePollingChannel(QorvChat::ActiveChannel());
  m_showingMessage = false;
  ProcessMainHUDQueue();
}

void ChatHUDView::OnDisabled() {
  if (!QorvChat::ActiveChannel().empty()) QorvChat::StopPollingChannel(QorvChat::ActiveChannel(), false);
}

void ChatHUDView::OnChatServiceDisabled() {
  Owner().SetActive(false);
}

// --- Channels ---

void ChatHUDView::InitChat() {
  m_globalChatMessageCache.reserve(static_cast<size_t>(CacheSize()));
  QorvChat::GetDefaultChatChannel([self = Ref(this)](const std::string& a_default) {
    if (!self) return;
    self->Owner().SetActive(true);
    // The active channel may not exist any more.
    const std::string active = QorvChat::ActiveChannel();
    self->OpenGlobalChannel(IsChannelValid(active) ? active : a_default, nullptr, nullptr);
  });
}

void ChatHUDView::OpenGlobalChannel(const std::string& a_channel, std::function<void()> a_onSuccess,
                                    std::function<void()> a_onFail) {
  const std::string active = QorvChat::ActiveChannel();
  if (m_initComplete && a_channel == active && QorvChat::IsPolled(a_channel)) return;
  if (!IsChannelValid(a_channel)) {
    if (a_onFail) a_onFail();
    return;
  }
  if (m_initComplete) {
    m_newChannel = true;
    m_newChannelCallback = std::move(a_onSuccess);
    m_globalChatMessageCache.clear();
    QorvChat::StopPollingChannel(active, true);
  }
  m_pollStartTime = TimeUtility::Server();
  constexpr int32_t c_minutesOfHistory = 100;
  QorvChat::PollChannel(a_channel, c_minutesOfHistory, [self = Ref(this)](Messages& a_messages) {
    if (self) self->OnChannelPolled(a_messages);
  });
}

bool ChatHUDView::IsChannelValid(const std::string& a_channel) {
  return QorvChat::IsPublicChannel(a_channel);
}

void ChatHUDView::OnChannelPolled(Messages& a_messages) {
  m_receivedFirstUpdate = true;
  if (!a_messages.empty()) {
    std::ranges::stable_sort(a_messages, {}, [](const Ref<Chat::Message>& a_message) { return a_message->CreateTime; });
    Messages messages = a_messages;  // copied, because a_messages may be the channel's own list
    BlockedLines::Drop(messages);    // the channel still contains messages of blocked players
    // Removes token requests, which only exist in guild chats. In a public chat they are forged.
    std::erase_if(messages, [](const Ref<Chat::Message>& a_message) {
      return a_message->FromSystem && a_message->Text.starts_with(QorvChat::SEPARATOR);
    });
    m_globalChatMessageCache.insert(m_globalChatMessageCache.end(), messages.begin(), messages.end());
    const auto tooMany = std::ssize(m_globalChatMessageCache) - CacheSize();
    if (tooMany > 0)
      m_globalChatMessageCache.erase(m_globalChatMessageCache.begin(), m_globalChatMessageCache.begin() + tooMany);
    if (Owner().Shown() && !m_newChannel) {
      if (m_globalChatView) {
        m_globalChatView->OnNewMessages(messages);
      } else {
        std::ranges::copy_if(messages, std::back_inserter(m_mainHUDQueue), [this](const Ref<Chat::Message>& a_message) {
          return a_message->CreateTime > m_pollStartTime;
        });
        ProcessMainHUDQueue();
      }
    }
  }
  const std::function<void()> onChannel = m_newChannel ? std::exchange(m_newChannelCallback, nullptr) : nullptr;
  m_newChannel = false;
  m_initComplete = true;
  if (onChannel) onChannel();
}

// --- Message display ---

void ChatHUDView::ProcessMainHUDQueue() {
  // The button of the chat is hidden during the first tutorials.
  if (TutorialManager::HasInstance() && !TutorialManager::IsTrained()) m_mainHUDQueue.clear();
  if (m_mainHUDQueue.empty()) {
    m_showingMessage = false;
    m_hiding.Stop();
    UIUtils::SetActive(m_messageAnimator, false);
    return;
  }
  if (m_showingMessage) return;
  const Ref<Chat::Message> message = m_mainHUDQueue.front();
  m_mainHUDQueue.erase(m_mainHUDQueue.begin());
  if (!message->FromSystem && message->IsTell()) return ProcessMainHUDQueue();
  m_showingMessage = true;
  if (m_messageSenderText) m_messageSenderText->SetText(RemoveTags(SenderOf(*message)));
  if (m_messageBodyText) m_messageBodyText->SetText(RemoveTags(message->Text));
  UIUtils::SetActive(m_messageAnimator, true);
  UIUtils::SetBool(m_messageAnimator, "Show", true);
  const float waiting = static_cast<float>(m_mainHUDQueue.size());
  const float seconds =
      m_mainHUDQueue.empty() ? m_showMsgMaxSecs : std::clamp(10 / waiting, m_showMsgMinSecs, m_showMsgMaxSecs);
  m_hiding.Stop();
  m_hiding = Start(DelayedHide(seconds));
}

// On the world map, the position next to the button would cover locations and block taps on them. There, the message is
// shorter and placed between the top bars, or beside the missions in portrait mode. Called in every frame, because the
// map may open or the display may rotate.
void ChatHUDView::PlaceLine() {
  ScreenRect* line = m_messageAnimator ? m_messageAnimator->Owner().Rect() : nullptr;
  const ScreenRect* button = Owner().Rect();
  if (!line || !button || !button->Parent()) return;
  constexpr float c_fromTop = 255;  // includes the button's distance from the lower edge
  const Vector2 onMap = Display::IsUpright() ? Vector2(238, -58) : Vector2(306, button->Parent()->Height() - c_fromTop);
  const bool isOnMap = Screens::IsMapOpen();
  line->SetAt(isOnMap ? onMap : Vector2(60, 0));
  line->SetSize(Axis::Horizontal, isOnMap ? 296 : 380);
}

std::string ChatHUDView::SenderOf(const Chat::Message& a_message) const {
  if (a_message.FromSystem) {
    const auto* event = dynamic_cast<const QorvChat::GameEventMessage*>(&a_message);
    return event && event->Subject ? event->Subject->userName() : Chat_SystemMessageSenderName->Text();
  }
  if (a_message.Author) return a_message.Author->userName();
  const bool isOwn = !a_message.AuthorID.empty() && a_message.AuthorID == QorvUserManager::LocalPlayerHandleID();
  return isOwn ? LocalizationText("Chat", "You").Text() : std::string();
}

Routine ChatHUDView::DelayedHide(float a_seconds) {
  co_await Seconds(a_seconds + m_showMsgAnimationTime);
  UIUtils::SetBool(m_messageAnimator, "Show", false);
}

void ChatHUDView::Animator_HideComplete() {
  m_showingMessage = false;
  ProcessMainHUDQueue();
}

IncomingChatView::IncomingChatView() = default;
IncomingChatView::~IncomingChatView() = default;

void IncomingChatView::Animator_HideComplete() {
  if (m_mainChatView) m_mainChatView->Animator_HideComplete();
}

// --- Opening GlobalChatView ---

void ChatHUDView::OnOpenGlobalChat() {
  if (m_globalChatView || m_opening.Running()) return;
  LoadTimer::BeginTimingLoadEvent(LoadEvent::OpenGlobalChat);
  m_opening = Start(OnOpenGlobalChatCR());
}

// Calls InitChat again, because the request at the start may have failed without a connection.
Routine ChatHUDView::OnOpenGlobalChatCR() {
  constexpr float c_patience = 10;
  std::shared_ptr<void> sign;
  if (!m_receivedFirstUpdate) {
    sign = LoadingPopupUI::ShowWhileHeld();
    InitChat();
  }
  for (float waited = 0; !m_receivedFirstUpdate; waited += Clock::RealStep()) {
    if (waited > c_patience || Reachability::CurrentStatus() == ReachabilityStatus::No_Connection) {
      MessageBox::OK(ChatError_NotConnected);
      co_return;
    }
    co_await NextFrame();
  }
  m_mainHUDQueue.clear();
  if (UIManager* screens = UIManager::Instance()) m_globalChatView = screens->OpenUI<GlobalChatView>(m_GlobalChatTID);
}

}  // namespace qorv
