#include "ui/chat/GlobalChatView.h"

#include "client/start/LoadTimer.h"
#include "engine/content/ContentCheck.h"
#include "engine/screen/Button.h"
#include "engine/screen/Effects.h"
#include "engine/screen/ScrollView.h"
#include "engine/screen/TextInput.h"
#include "engine/screen/text/MarkUp.h"
#include "foundation/types/Describe.h"
#include "localisation/LocSettings.h"
#include "localisation/LocalizationText.h"
#include "localisation/MadlibBlock.h"
#include "services/friends/LocalPlayerHandle.h"
#include "services/login/LoginInterfaces.h"
#include "ui/base/UIUtils.h"
#include "ui/base/boxes/HUDFloatyTxt.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"
#include "ui/chat/BlockedLines.h"
#include "ui/chat/ChatHUDView.h"
#include "ui/chat/ChatMessageEntry.h"
#include "ui/widgets/QorvInputField.h"

namespace qorv {

QORV_DESCRIBE(GlobalChatView) {
  QORV_FIELDS(m_listAttachObj, m_channelInputField, m_notValidChannelTooltipLT, m_confirmChannelChange,
              m_chatMessageViewPrefab);
  QORV_METHODS(OnChangeChannelClicked, OnChangeChannelEditEnd, OnCloseButtonClicked, Close);
  type.Method("OnRevealComplete", &Self::OnRevealComplete).With(New<AwaitedCall>());
}
QORV_DESCRIBE(GlobalChatView::ChatCullNodeData) {
  type.In<GlobalChatView>();
}

static GlobalChatView* sm_instance = nullptr;

GlobalChatView::GlobalChatView() = default;
GlobalChatView::~GlobalChatView() = default;

GlobalChatView* GlobalChatView::Instance() {
  return sm_instance;
}

void GlobalChatView::OnCreated() {
  ChatScreen::OnCreated();
  sm_instance = this;
  LocalPlayerHandle::OnBlockListUpdated.Add(this, [this] { BlockedLines::Drop(m_chatMessages, m_entryList.Get()); });
  SceneObject* line = m_chatMessageViewPrefab ? &m_chatMessageViewPrefab->Owner() : nullptr;
  m_chatEntryPool = New<CullGameObjectPool>(line, &Owner());
}

void GlobalChatView::OnDestroyed() {
  if (sm_instance == this) sm_instance = nullptr;
  ChatScreen::OnDestroyed();
  m_entries.clear();
}

void GlobalChatView::OnStarted() {
  if (m_chatMessagesCanvasGroup) m_chatMessagesCanvasGroup->SetOpacity(0);
  if (m_composeMessageInputField) m_composeMessageInputField->AddValidator(InputFieldValidator::Get());
  if (m_chatMessagesScrollRect) m_chatMessagesScrollRect->onMoved.Add(this, &GlobalChatView::OnScroll);
  Init();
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
    // Earlier messages already have rows.
    m_chatMessages.insert(m_chatMessages.end(), a_messages.begin(), a_messages.end());
    for (const Ref<Chat::Message>& message : a_messages) {
      if (!message->IsTell()) AddChatMessage(message);
    }
    SortRows();
    OnMessagesAdded(static_cast<int32_t>(a_messages.size()));
  }
  ShowMessages();
}

bool GlobalChatView::AddChatMessage(const Ref<Chat::Message>& a_msg) {
  if (!m_entryList || m_entries.contains(a_msg.Get())) return false;
  const auto node = New<ChatCullNodeData>(m_chatEntryPool, a_msg);
  m_entries.emplace(a_msg.Get(), node);
  AddRow(node);
  return true;
}

void GlobalChatView::ShowMessages() {
  UIUtils::SetActive(m_loadingChatMessagesPrompt, false);
  UIUtils::SetActive(m_noChatMessagesFoundPrompt, m_chatMessages.empty());
  if (m_chatMessagesCanvasGroup) m_chatMessagesCanvasGroup->SetOpacity(1);
  UpdateSendInteractble();
}

// --- Changing the channel ---

// Returns an argument for texts that contain the name. Escapes markup, because the player has typed the name.
static Ref<MadlibBlock> Named(const char* a_argument, const std::string& a_channel) {
  const auto block = New<MadlibBlock>();
  block->AddArg(a_argument, EscapeTags(a_channel));
  return block;
}

void GlobalChatView::OnChangeChannelClicked() {
  const std::string typed = m_channelInputField ? m_channelInputField->Text() : "";
  if (typed.empty() && m_channelInputField) m_channelInputField->SetText(QorvChat::ActiveChannel());
  if (typed.empty() || typed == QorvChat::ActiveChannel()) return;
  const auto yes = [self = Ref(this), typed] {
    if (self) self->OnChangeChannelConfirmed(typed);
  };
  const auto no = [self = Ref(this)] {
    if (self) self->m_channelInputField->SetText(QorvChat::ActiveChannel());
  };
  QorvPlatformMessageBox* box =
      QorvPlatformMessageBox::QorvYesNo(nullptr, m_confirmChannelChange, yes, no, nullptr, Named("NUM", typed));
  if (box) box->SetCloseAnswer(no);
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

// --- ChatCullNodeData ---

void GlobalChatView::ChatCullNodeData::GetPoolInstance() {
  MessageRow::GetPoolInstance();
  if (!Entry) return;
  Entry->del_ShowUserDetails.Add(GlobalChatView::Instance(), &GlobalChatView::OnShowUserDetails);
  Entry->UpdateView(m_message, false, false);
}

}  // namespace qorv
