// The public chat: the messages of the active channel, an input field, and a field for changing the channel. Opened by
// ChatHUDView, which also passes in new messages.
#pragma once

#include <string>
#include <unordered_map>

#include "ui/chat/ChatScreen.h"

namespace qorv {

class LocalizationText;
class ScreenRect;

class GlobalChatView final : public ChatScreen {
  QORV_TYPE(GlobalChatView, ChatScreen)
 public:
  class ChatCullNodeData final : public MessageRow {
    QORV_TYPE(ChatCullNodeData, MessageRow)
   public:
    using MessageRow::MessageRow;

   protected:
    void GetPoolInstance() override;
  };

  GlobalChatView();
  ~GlobalChatView() override;
  static GlobalChatView* Instance();  // null if the screen is not open

  void Init();  // shows the messages that ChatHUDView has stored
  void OnNewMessages(const Messages& a_messages);
  bool AddChatMessage(const Ref<Chat::Message>& a_msg);  // returns false if the message is already listed
  void ClearMessages();
  void ShowMessages();

  // --- Controls ---
  void OnChangeChannelClicked();
  void OnChangeChannelEditEnd() { OnChangeChannelClicked(); }
  void OnCloseButtonClicked() { BaseClose(true); }
  void Close() { BaseClose(true); }
  void OnRevealComplete();

  void OnCreated() override;
  void OnStarted() override;
  void OnDestroyed() override;

 private:
  std::string Channel() const override { return QorvChat::ActiveChannel(); }
  void OnChangeChannelConfirmed(const std::string& a_channel);
  void OnChangeChannelFailed(const std::string& a_channel);

  // Set by the .tree file.
  Ref<ScreenRect> m_listAttachObj;
  Ref<TextInput> m_channelInputField;  // may be null
  Ref<LocalizationText> m_notValidChannelTooltipLT;
  Ref<LocalizationText> m_confirmChannelChange;
  Ref<ChatMessageEntry> m_chatMessageViewPrefab;

  std::unordered_map<const Chat::Message*, Ref<ChatCullNodeData>> m_entries;
};

}  // namespace qorv
