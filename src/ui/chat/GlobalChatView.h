// The whole public chat: the messages of a channel, a line to write, and the channel's name, which can be changed. Only
// messages that are seen have lines. The panel beside the town opens it and hands it what is new.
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
  static GlobalChatView* Instance();  // the open one; may be none

  void Init();  // shows what the panel has kept
  void OnNewMessages(const Messages& a_messages);
  bool AddChatMessage(const Ref<Chat::Message>& a_msg);  // false for one that is there already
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

  // Set in the tree.
  Ref<ScreenRect> m_listAttachObj;
  Ref<TextInput> m_channelInputField;  // may be none
  Ref<LocalizationText> m_notValidChannelTooltipLT;
  Ref<LocalizationText> m_confirmChannelChange;
  Ref<ChatMessageEntry> m_chatMessageViewPrefab;

  std::unordered_map<const Chat::Message*, Ref<ChatCullNodeData>> m_entries;
};

}  // namespace qorv
