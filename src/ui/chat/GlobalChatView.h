// The whole public chat: the messages of a channel, a line to write, and the channel's name, which can be changed. Only
// messages that are seen have lines. The panel beside the town opens it and hands it what is new.
#pragma once

#include <string>
#include <unordered_map>

#include "engine/routines/Routine.h"
#include "services/chat/QorvChat.h"
#include "ui/base/QorvBaseUI.h"
#include "ui/widgets/CullToRect.h"

namespace qorv {

class Button;
class ChatMessageEntry;
class FadeGroup;
class LocalizationText;
class PlayerProfileDetailsUI;
class ScreenRect;
class TextInput;
class Visual;

class GlobalChatView final : public QorvBaseUI {
  QORV_TYPE(GlobalChatView, QorvBaseUI)
 public:
  using Messages = QorvChat::Messages;

  // A message, with its line while it is seen.
  class ChatCullNodeData final : public PoolCullNodeData {
    QORV_TYPE(ChatCullNodeData, PoolCullNodeData)
   public:
    ChatCullNodeData(Ref<CullGameObjectPool> a_pool, Ref<Chat::Message> a_message);
    ~ChatCullNodeData() override;
    void SetData(Ref<Chat::Message> a_message);
    bool Contains(const Object* a_object) const override;

    Ref<Chat::Message> m_message;
    Ref<ChatMessageEntry> Entry;

   protected:
    void GetPoolInstance() override;
    void ReleasePoolInstance() override;
  };
  // By time, then by text.
  struct ChatComparer {
    static int Compare(const ChatCullNodeData& a_lhs, const ChatCullNodeData& a_rhs);
  };

  GlobalChatView();
  ~GlobalChatView() override;
  static GlobalChatView* Instance();  // the open one; may be none

  void Init();  // shows what the panel has kept
  void OnNewMessages(const Messages& a_messages);
  bool AddChatMessage(const Ref<Chat::Message>& a_msg);  // false for one that is there already
  void ClearMessages();
  void ShowMessages();
  void ScrollToBottom();
  void UpdateSendInteractble();
  void OnShowUserDetails(IAuthUser& a_handle);

  // --- Controls ---
  void OnSendClicked();
  void OnComposeComplete();
  void OnChangeChannelClicked();
  void OnChangeChannelEditEnd() { OnChangeChannelClicked(); }
  void OnCloseButtonClicked() { BaseClose(true); }
  void Close() { BaseClose(true); }
  void OnScroll(Vector2 a_delta);
  void OnRevealComplete();

  void OnCreated() override;
  void OnStarted() override;
  void OnFrame() override;
  void OnDestroyed() override;

 private:
  bool SendWritten();
  void OnChangeChannelConfirmed(const std::string& a_channel);
  void OnChangeChannelFailed(const std::string& a_channel);
  void ShowJumpCount(bool a_isCount);
  Routine ScrollToBottomCR();

  // Set in the tree.
  Ref<Button> m_ComposeMessageButton;
  Ref<ScreenRect> m_listAttachObj;
  Ref<SceneObject> m_loadingChatMessagesPrompt;
  Ref<SceneObject> m_noChatMessagesFoundPrompt;  // may be none
  Ref<TextInput> m_channelInputField;            // may be none
  Ref<TextInput> m_composeMessageInputField;
  Ref<ScrollView> m_chatMessagesScrollRect;
  Ref<FadeGroup> m_chatMessagesCanvasGroup;
  float m_scrollTime = 0.5f;
  Ref<SceneObject> m_jumpToBottomGO;  // there while the player reads above
  Ref<SceneObject> m_jumpToBottomJumpBG;
  Ref<SceneObject> m_jumpToBottomCountBG;
  Ref<Visual> m_jumpToBottomCountText;
  Ref<LocalizationText> m_notValidChannelTooltipLT;
  Ref<LocalizationText> m_confirmChannelChange;
  Ref<ChatMessageEntry> m_chatMessageViewPrefab;
  Ref<CullToRect> m_entryList;

  Ref<PlayerProfileDetailsUI> m_playerInfoDetails;
  int32_t m_numNewChatMessages = 0;
  Messages m_chatMessages;
  std::unordered_map<const Chat::Message*, Ref<ChatCullNodeData>> m_entries;
  Ref<CullGameObjectPool> m_chatEntryPool;
  RoutineHandle m_scrollCR;
};

}  // namespace qorv
