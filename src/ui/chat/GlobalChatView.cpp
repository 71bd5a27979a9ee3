#include "ui/chat/GlobalChatView.h"

#include <algorithm>

#include "client/start/LoadTimer.h"
#include "engine/content/ContentCheck.h"
#include "engine/screen/Button.h"
#include "engine/screen/Effects.h"
#include "engine/screen/ScrollView.h"
#include "engine/screen/TextInput.h"
#include "engine/screen/Visual.h"
#include "engine/screen/text/MarkUp.h"
#include "foundation/text/Letters.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"
#include "localisation/LocSettings.h"
#include "localisation/LocalizationText.h"
#include "localisation/MadlibBlock.h"
#include "net/PersistManager.h"
#include "net/PlayerSummaryData.h"
#include "services/friends/PlayerHandle.h"
#include "ui/base/GameSettings.h"
#include "ui/base/HUDFloatyTxt.h"
#include "ui/base/QorvPlatformMessageBox.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/UIManager.h"
#include "ui/base/UIUtils.h"
#include "ui/chat/ChatHUDView.h"
#include "ui/chat/ChatMessageEntry.h"
#include "ui/friends/PlayerProfileDetailsUI.h"
#include "ui/widgets/QorvInputField.h"

namespace qorv {

QORV_DESCRIBE(GlobalChatView) {
  QORV_FIELDS(m_ComposeMessageButton, m_listAttachObj, m_loadingChatMessagesPrompt, m_noChatMessagesFoundPrompt,
              m_channelInputField, m_composeMessageInputField, m_chatMessagesScrollRect, m_chatMessagesCanvasGroup,
              m_scrollTime, m_jumpToBottomGO, m_jumpToBottomJumpBG, m_jumpToBottomCountBG, m_jumpToBottomCountText,
              m_notValidChannelTooltipLT, m_confirmChannelChange, m_chatMessageViewPrefab, m_entryList);
  QORV_METHODS(OnSendClicked, OnComposeComplete, OnChangeChannelClicked, OnChangeChannelEditEnd, OnCloseButtonClicked,
               Close, ScrollToBottom);
  type.Method("OnRevealComplete", &Self::OnRevealComplete).With(New<AwaitedCall>());
}
QORV_DESCRIBE(GlobalChatView::ChatCullNodeData) {}

static GlobalChatView* sm_instance = nullptr;

GlobalChatView::GlobalChatView() = default;
GlobalChatView::~GlobalChatView() = default;

GlobalChatView* GlobalChatView::Instance() {
  return sm_instance;
}

void GlobalChatView::OnCreated() {
  sm_instance = this;
  SceneObject* line = m_chatMessageViewPrefab ? &m_chatMessageViewPrefab->Owner() : nullptr;
  m_chatEntryPool = New<CullGameObjectPool>(line, &Owner());
}

void GlobalChatView::OnDestroyed() {
  if (sm_instance == this) sm_instance = nullptr;
  if (m_chatEntryPool) m_chatEntryPool->Clear();
  m_entries.clear();
}

void GlobalChatView::OnStarted() {
  if (m_chatMessagesCanvasGroup) m_chatMessagesCanvasGroup->SetOpacity(0);
  if (m_composeMessageInputField) m_composeMessageInputField->AddValidator(InputFieldValidator::Get());
  if (m_chatMessagesScrollRect) m_chatMessagesScrollRect->onMoved.Add(this, &GlobalChatView::OnScroll);
  Init();
}

void GlobalChatView::OnFrame() {
  UpdateSendInteractble();
}

void GlobalChatView::OnRevealComplete() {
  LoadTimer::EndTimingLoadingEvent(LoadEvent::OpenGlobalChat);
}

// --- Messages ---

void GlobalChatView::Init() {
  UIUtils::SetActive(m_loadingChatMessagesPrompt, true);
  UIUtils::SetActive(m_noChatMessagesFoundPrompt, false);
  if (m_chatMessagesCanvasGroup) m_chatMessagesCanvasGroup->SetOpacity(0);
  UIUtils::SetInteractive(m_ComposeMessageButton, false);
  if (m_channelInputField) m_channelInputField->SetText(QorvChat::ActiveChannel());
  ClearMessages();
  OnNewMessages(ChatHUDView::HasInstance() ? ChatHUDView::Instance()->GlobalMessageCache() : Messages());
}

void GlobalChatView::ClearMessages() {
  m_numNewChatMessages = 0;
  m_chatMessages.clear();
  m_entries.clear();
  if (m_entryList) m_entryList->Clear();
}

void GlobalChatView::OnNewMessages(const Messages& a_messages) {
  if (Owner().Shown() && !a_messages.empty()) {
    const bool isReadingAbove = m_jumpToBottomGO && m_jumpToBottomGO->Active();
    ShowJumpCount(isReadingAbove);
    m_numNewChatMessages = isReadingAbove ? m_numNewChatMessages + static_cast<int32_t>(a_messages.size()) : 0;
    if (isReadingAbove) {
      UIUtils::SetMadlibArgs(m_jumpToBottomCountText, LocSettings::GENERIC_NUMBER_MADLIB, Value(m_numNewChatMessages),
                             true);
    }
    // Those before them have their rows.
    m_chatMessages.insert(m_chatMessages.end(), a_messages.begin(), a_messages.end());
    for (const Ref<Chat::Message>& message : a_messages) {
      if (!message->IsTell()) AddChatMessage(message);
    }
    if (m_entryList) {
      m_entryList->SortNodes([](CullNodeData* a_left, CullNodeData* a_right) {
        return ChatComparer::Compare(static_cast<ChatCullNodeData&>(*a_left), static_cast<ChatCullNodeData&>(*a_right));
      });
    }
    if (!isReadingAbove) ScrollToBottom();
  }
  ShowMessages();
}

bool GlobalChatView::AddChatMessage(const Ref<Chat::Message>& a_msg) {
  if (!m_entryList || m_entries.contains(a_msg.Get())) return false;
  // The new row takes its height from the template.
  if (m_chatMessageViewPrefab) m_chatMessageViewPrefab->UpdateLayoutBasedOnMessage(a_msg.Get());
  const auto node = New<ChatCullNodeData>(m_chatEntryPool, a_msg);
  m_entries.emplace(a_msg.Get(), node);
  m_entryList->AddCullNode(node);
  return true;
}

void GlobalChatView::ShowMessages() {
  UIUtils::SetActive(m_loadingChatMessagesPrompt, false);
  UIUtils::SetActive(m_noChatMessagesFoundPrompt, m_chatMessages.empty());
  if (m_chatMessagesCanvasGroup) m_chatMessagesCanvasGroup->SetOpacity(1);
  UpdateSendInteractble();
}

int GlobalChatView::ChatComparer::Compare(const ChatCullNodeData& a_lhs, const ChatCullNodeData& a_rhs) {
  const Chat::Message& left = *a_lhs.m_message;
  const Chat::Message& right = *a_rhs.m_message;
  if (left.CreateTime != right.CreateTime) return left.CreateTime < right.CreateTime ? -1 : 1;
  if (const int order = ToLower(left.Text).compare(ToLower(right.Text))) return order;
  return left.Text.compare(right.Text);
}

// --- Writing ---

void GlobalChatView::UpdateSendInteractble() {
  const bool isWritten = m_composeMessageInputField && !m_composeMessageInputField->Text().empty();
  UIUtils::SetInteractive(m_ComposeMessageButton, isWritten && QorvChat::CanSendChatMessage(QorvChat::ActiveChannel()));
}

bool GlobalChatView::SendWritten() {
  if (!m_composeMessageInputField) return false;
  const std::string text = m_composeMessageInputField->Text();
  m_composeMessageInputField->SetText("");
  if (text.empty()) return false;
  QorvChat::SendChatMessage(QorvChat::ActiveChannel(), text);
  return true;
}

void GlobalChatView::OnSendClicked() {
  SendWritten();
}

void GlobalChatView::OnComposeComplete() {
  if (!Input::Key(KeyCode::Return).wentDown && !Input::Key(KeyCode::KeypadEnter).wentDown) return;
  if (SendWritten()) m_composeMessageInputField->Focus();
}

// --- Another channel ---

// A name that the player typed, for a text that shows it.
static Ref<MadlibBlock> Named(const char* a_argument, const std::string& a_channel) {
  const auto block = New<MadlibBlock>();
  block->AddArg(a_argument, WithoutTags(a_channel));
  return block;
}

void GlobalChatView::OnChangeChannelClicked() {
  const std::string typed = m_channelInputField ? m_channelInputField->Text() : "";
  if (typed.empty() || typed == QorvChat::ActiveChannel()) return;
  const auto yes = [self = Ref(this), typed] {
    if (self) self->OnChangeChannelConfirmed(typed);
  };
  const auto no = [self = Ref(this)] {
    if (self) self->m_channelInputField->SetText(QorvChat::ActiveChannel());
  };
  QorvPlatformMessageBox::QorvYesNo(nullptr, m_confirmChannelChange, yes, no, nullptr, Named("NUM", typed));
}

void GlobalChatView::OnChangeChannelConfirmed(const std::string& a_channel) {
  if (!ChatHUDView::HasInstance()) return;
  const auto onSuccess = [self = Ref(this)] {
    if (self) self->Init();
  };
  const auto onFail = [self = Ref(this), a_channel] {
    if (self) self->OnChangeChannelFailed(a_channel);
  };
  ChatHUDView::Instance()->OpenGlobalChannel(a_channel, onSuccess, onFail);
}

void GlobalChatView::OnChangeChannelFailed(const std::string& a_channel) {
  m_channelInputField->SetText(QorvChat::ActiveChannel());
  HUDFloatyTxt::EmitFloatyTextFromObject(m_notValidChannelTooltipLT, &m_channelInputField->Owner(), {}, 2,
                                         HUDFloatyTxt::MsgType::GENERIC_LIMITER, Named("ID", a_channel));
}

// --- Scrolling ---

void GlobalChatView::ScrollToBottom() {
  if (!m_scrollCR.Running()) m_scrollCR = Start(ScrollToBottomCR());
}

Routine GlobalChatView::ScrollToBottomCR() {
  co_await NextFrame();
  if (!m_chatMessagesScrollRect) co_return;
  const float start = m_chatMessagesScrollRect->Position().y;
  for (float time = 0; time < m_scrollTime;) {
    co_await NextFrame();
    time += Clock::Step();
    const float share = std::clamp(time / m_scrollTime, 0.0f, 1.0f);
    m_chatMessagesScrollRect->SetPositionY(start * (1 - share * share * (3 - 2 * share)));
  }
  m_chatMessagesScrollRect->SetPositionY(0);
}

void GlobalChatView::ShowJumpCount(bool a_isCount) {
  UIUtils::SetActive(m_jumpToBottomCountBG, a_isCount);
  UIUtils::SetActive(m_jumpToBottomJumpBG, !a_isCount);
}

void GlobalChatView::OnScroll(Vector2 /*a_delta*/) {
  if (!m_jumpToBottomGO || !m_chatMessagesScrollRect->Content()) return;
  const bool isAbove = m_chatMessagesScrollRect->Position().y > 0.01f;
  if (isAbove == m_jumpToBottomGO->Active()) return;
  if (m_chatMessagesScrollRect->Content()->Height() <= m_chatMessagesScrollRect->View().Height()) return;
  // A list that is on its way down to a new message is followed.
  if (isAbove && m_scrollCR.Running()) return;
  m_jumpToBottomGO->SetActive(isAbove);
  if (isAbove) {
    m_jumpToBottomGO->SetLocalScale({0, 0, 0});  // its clip makes it grow
    ShowJumpCount(false);
  } else {
    m_numNewChatMessages = 0;
  }
}

// --- Who wrote ---

void GlobalChatView::OnShowUserDetails(IAuthUser& a_handle) {
  PlayerHandle* handle = a_handle.playerHandle();
  if (!handle) return;
  if (!m_playerInfoDetails) {
    UIManager* screens = UIManager::Instance();
    const int32_t profile = GameSettings::Screens().PlayerProfileDetailsTID();
    m_playerInfoDetails = screens ? screens->OpenUI<PlayerProfileDetailsUI>(profile) : nullptr;
    if (!m_playerInfoDetails) return;
    m_playerInfoDetails->Owner().MoveLast();
    m_playerInfoDetails->del_OnTownVisited.Add(this, &GlobalChatView::OnCloseButtonClicked);
  }
  const InterfaceRef<IAuthUser> user(Ref<Object>(dynamic_cast<Object*>(&a_handle)), &a_handle);
  PersistManager::Instance()->GetPlayerSummaryInfo(
      handle->id(), [profile = m_playerInfoDetails, user](const Ref<PlayerSummaryData>& a_summary) {
        if (!profile || !user) return;
        profile->UpdateView(*user, a_summary.Get(), nullptr);
        profile->Owner().SetActive(true);
      });
}

// --- Rows ---

GlobalChatView::ChatCullNodeData::ChatCullNodeData(Ref<CullGameObjectPool> a_pool, Ref<Chat::Message> a_message)
    : PoolCullNodeData(std::move(a_pool)), m_message(std::move(a_message)) {}
GlobalChatView::ChatCullNodeData::~ChatCullNodeData() = default;

bool GlobalChatView::ChatCullNodeData::Contains(const Object* a_object) const {
  return a_object && a_object == m_message.Get();
}

void GlobalChatView::ChatCullNodeData::SetData(Ref<Chat::Message> a_message) {
  m_message = std::move(a_message);
  if (m_instance && Entry) Entry->UpdateView(m_message, false, false);
}

void GlobalChatView::ChatCullNodeData::GetPoolInstance() {
  PoolCullNodeData::GetPoolInstance();
  Entry = m_instance ? m_instance->Get<ChatMessageEntry>() : nullptr;
  if (!Entry) return;
  Entry->del_ShowUserDetails.Add(GlobalChatView::Instance(), &GlobalChatView::OnShowUserDetails);
  Entry->UpdateView(m_message, false, false);
}

void GlobalChatView::ChatCullNodeData::ReleasePoolInstance() {
  if (Entry) Entry->Clear();
  Entry = nullptr;
  PoolCullNodeData::ReleasePoolInstance();
}

}  // namespace qorv
