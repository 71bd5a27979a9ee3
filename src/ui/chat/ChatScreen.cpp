#include "ui/chat/ChatScreen.h"

#include <algorithm>
#include <utility>

#include "engine/screen/Button.h"
#include "engine/screen/Display.h"
#include "engine/screen/Effects.h"
#include "engine/screen/ScrollView.h"
#include "engine/screen/TextInput.h"
#include "engine/screen/Visual.h"
#include "foundation/text/CompareText.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"
#include "localisation/LocSettings.h"
#include "net/PersistManager.h"
#include "net/PlayerSummaryData.h"
#include "services/friends/PlayerHandle.h"
#include "ui/base/GameSettings.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/UIManager.h"
#include "ui/base/UIUtils.h"
#include "ui/chat/ChatMessageEntry.h"
#include "ui/friends/PlayerProfileDetailsUI.h"

namespace qorv {

QORV_DESCRIBE(ChatScreen) {
  QORV_FIELDS(m_ComposeMessageButton, m_loadingChatMessagesPrompt, m_noChatMessagesFoundPrompt,
              m_composeMessageInputField, m_chatMessagesScrollRect, m_chatMessagesCanvasGroup, m_scrollTime,
              m_jumpToBottomGO, m_jumpToBottomJumpBG, m_jumpToBottomCountBG, m_jumpToBottomCountText, m_entryList);
  QORV_METHODS(OnSendClicked, OnComposeComplete, ScrollToBottom);
}
QORV_DESCRIBE(ChatScreen::MessageRow) {}

ChatScreen::ChatScreen() = default;
ChatScreen::~ChatScreen() = default;

void ChatScreen::OnCreated() {
  Display::OnChanged.Add(this, &ChatScreen::FitRows);
}
void ChatScreen::OnFrame() {
  UpdateSendInteractble();
}
void ChatScreen::OnDestroyed() {
  ReleasePlayerDetails();
  if (m_chatEntryPool) m_chatEntryPool->Clear();
}

// --- Messages ---

int ChatScreen::CompareMessages(const Chat::Message& a_left, const Chat::Message& a_right) {
  if (a_left.CreateTime != a_right.CreateTime) return a_left.CreateTime < a_right.CreateTime ? -1 : 1;
  const auto texts = CompareText(a_left.Text, a_right.Text);
  return texts < 0 ? -1 : texts > 0 ? 1 : 0;
}

// Rows copy their height from the template.
void ChatScreen::FitTemplate(const MessageRow& a_row) {
  const SceneObject* line = m_chatEntryPool ? m_chatEntryPool->Template() : nullptr;
  if (auto* entry = line ? line->Get<ChatMessageEntry>() : nullptr) {
    entry->UpdateLayoutBasedOnMessage(a_row.m_message.Get());
  }
}
void ChatScreen::AddRow(const Ref<MessageRow>& a_row) {
  if (!m_entryList) return;
  FitTemplate(*a_row);
  m_entryList->AddCullNode(a_row);
}
void ChatScreen::FitRows() {
  if (!m_entryList) return;
  std::vector<Ref<MessageRow>> rows;
  m_entryList->GetCullNodes(rows);
  for (const Ref<MessageRow>& row : rows) {
    FitTemplate(*row);
    row->UpdateLayout();
  }
}
void ChatScreen::SortRows() {
  if (!m_entryList) return;
  m_entryList->SortNodes([](CullNodeData* a_left, CullNodeData* a_right) {
    return CompareMessages(*static_cast<MessageRow&>(*a_left).m_message, *static_cast<MessageRow&>(*a_right).m_message);
  });
}

ChatScreen::MessageRow::MessageRow(Ref<CullGameObjectPool> a_pool, Ref<Chat::Message> a_message)
    : PoolCullNodeData(std::move(a_pool)), m_message(std::move(a_message)) {}
ChatScreen::MessageRow::~MessageRow() = default;

bool ChatScreen::MessageRow::Contains(const Object* a_object) const {
  return a_object && a_object == m_message.Get();
}
void ChatScreen::MessageRow::GetPoolInstance() {
  PoolCullNodeData::GetPoolInstance();
  Entry = m_instance ? m_instance->Get<ChatMessageEntry>() : nullptr;
}
void ChatScreen::MessageRow::ReleasePoolInstance() {
  if (Entry) Entry->Clear();
  Entry = nullptr;
  PoolCullNodeData::ReleasePoolInstance();
}

// --- Scrolling to the newest message ---

bool ChatScreen::IsScrolledUp() const {
  return m_jumpToBottomGO && m_jumpToBottomGO->Active();
}

void ChatScreen::OnMessagesAdded(int32_t a_count) {
  const bool isScrolledUp = IsScrolledUp();
  ShowJumpCount(isScrolledUp);
  m_numNewChatMessages = isScrolledUp ? m_numNewChatMessages + a_count : 0;
  // The first messages are displayed without a scroll animation.
  const bool areAllNew = static_cast<size_t>(a_count) == m_chatMessages.size();
  if (areAllNew && !m_scrollCR.Running()) m_scrollCR = Start(ScrollToBottomCR(0));
  if (!isScrolledUp) return ScrollToBottom();
  UIUtils::SetMadlibArgs(m_jumpToBottomCountText, LocSettings::GENERIC_NUMBER_MADLIB, Value(m_numNewChatMessages),
                         true);
}

void ChatScreen::ScrollToBottom() {
  if (!m_scrollCR.Running()) m_scrollCR = Start(ScrollToBottomCR(m_scrollTime));
}
Routine ChatScreen::ScrollToBottomCR(float a_seconds) {
  co_await NextFrame();
  if (!m_chatMessagesScrollRect) co_return;
  const float start = m_chatMessagesScrollRect->Position().y;
  for (float time = 0; time < a_seconds;) {
    co_await NextFrame();
    time += Clock::Step();
    const float share = std::clamp(time / a_seconds, 0.0f, 1.0f);
    m_chatMessagesScrollRect->SetPositionY(start * (1 - share * share * (3 - 2 * share)));
  }
  m_chatMessagesScrollRect->SetPositionY(0);
}

void ChatScreen::ShowJumpCount(bool a_isCount) {
  UIUtils::SetActive(m_jumpToBottomCountBG, a_isCount);
  UIUtils::SetActive(m_jumpToBottomJumpBG, !a_isCount);
}

void ChatScreen::OnScroll(Vector2 /*a_delta*/) {
  if (!m_jumpToBottomGO || !m_chatMessagesScrollRect->Content()) return;
  const bool fits = m_chatMessagesScrollRect->Content()->Height() <= m_chatMessagesScrollRect->View().Height();
  const bool isAbove = !fits && m_chatMessagesScrollRect->Position().y > 0.01f;
  if (isAbove == m_jumpToBottomGO->Active()) return;
  // Don't show the button while the list scrolls to a new message.
  if (isAbove && m_scrollCR.Running()) return;
  m_jumpToBottomGO->SetActive(isAbove);
  if (isAbove) {
    m_jumpToBottomGO->SetLocalScale({0, 0, 0});  // the animation scales it up
    ShowJumpCount(false);
  } else {
    m_numNewChatMessages = 0;
  }
}

// --- Input field ---

void ChatScreen::UpdateSendInteractble() {
  const bool isWritten = m_composeMessageInputField && !m_composeMessageInputField->Text().empty();
  UIUtils::SetInteractive(m_ComposeMessageButton, isWritten && QorvChat::CanSendChatMessage(Channel()));
}

bool ChatScreen::SendInputText() {
  if (!m_composeMessageInputField) return false;
  if (!QorvChat::IsPolled(Channel())) return false;  // keep the text until the channel is connected
  const std::string text = m_composeMessageInputField->Text();
  m_composeMessageInputField->SetText("");
  if (text.empty()) return false;
  QorvChat::SendChatMessage(Channel(), text, [self = Ref(this), channel = Channel(), text] {
    if (!self || self->Channel() != channel || !self->m_composeMessageInputField->Text().empty()) return;
    self->m_composeMessageInputField->SetText(text);  // so that the player can send it again
  });
  ScrollToBottom();
  return true;
}
void ChatScreen::OnSendClicked() {
  SendInputText();
}
void ChatScreen::OnComposeComplete() {
  if (!Input::Key(KeyCode::Return).wentDown && !Input::Key(KeyCode::KeypadEnter).wentDown) return;
  if (SendInputText()) m_composeMessageInputField->Focus();
}

// --- Profile of an author ---

PlayerProfileDetailsUI* ChatScreen::OpenPlayerDetails() {
  if (m_playerInfoDetails && m_playerInfoDetails->Owner().Shown()) return m_playerInfoDetails.Get();
  ReleasePlayerDetails();
  if (!UIManager::HasInstance()) return nullptr;
  const int32_t screen = GameSettings::Screens().PlayerProfileDetailsTID();
  m_playerInfoDetails = UIManager::Instance()->OpenUI<PlayerProfileDetailsUI>(screen);
  if (!m_playerInfoDetails) return nullptr;
  m_playerInfoDetails->Owner().MoveLast();
  m_playerInfoDetails->del_OnTownVisited.Add(this, &ChatScreen::OnTownVisit);
  return m_playerInfoDetails.Get();
}
// Another screen may reopen the profile while it is still closing, so the listener must be removed.
void ChatScreen::ReleasePlayerDetails() {
  const Ref<PlayerProfileDetailsUI> profile = std::exchange(m_playerInfoDetails, nullptr);
  if (profile) profile->del_OnTownVisited.Remove(this, &ChatScreen::OnTownVisit);
}

void ChatScreen::ClosePlayerDetails() {
  const Ref<PlayerProfileDetailsUI> profile = m_playerInfoDetails;
  ReleasePlayerDetails();
  if (profile && profile->Owner().Shown() && UIManager::HasInstance()) UIManager::Instance()->CloseUI(profile.Get());
}

void ChatScreen::OnShowUserDetails(IAuthUser& a_user) {
  const PlayerHandle* handle = a_user.playerHandle();
  if (!handle) return;
  const InterfaceRef<IAuthUser> user(Ref<Object>(dynamic_cast<Object*>(&a_user)), &a_user);
  const auto show = [self = Ref(this), user](const Ref<PlayerSummaryData>& a_summary) {
    if (!self || !self->Owner().Shown() || !user || !a_summary) return;
    if (PlayerProfileDetailsUI* profile = self->OpenPlayerDetails()) {
      profile->UpdateView(*user, a_summary.Get(), self->Guild());
    }
  };
  PersistManager::Get().GetPlayerSummaryInfo(handle->id(), show);
}

}  // namespace qorv
