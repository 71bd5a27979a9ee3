// What the screens of a chat share: the messages of a channel in one long list, in which only those that are seen have
// a line, the way down to the newest, and a line to write.
#pragma once

#include <cstdint>
#include <string>

#include "engine/routines/Routine.h"
#include "services/chat/QorvChat.h"
#include "ui/base/QorvBaseUI.h"
#include "ui/widgets/CullToRect.h"

namespace qorv {

class Button;
class ChatMessageEntry;
class FadeGroup;
class GuildInfo;
class IAuthUser;
class PlayerProfileDetailsUI;
class TextInput;
class Visual;

class ChatScreen : public QorvBaseUI {
  QORV_TYPE(ChatScreen, QorvBaseUI)
 public:
  using Messages = QorvChat::Messages;

  // A message, with its line while it is seen. Derived rows fill the line.
  class MessageRow : public PoolCullNodeData {
    QORV_TYPE(MessageRow, PoolCullNodeData)
   public:
    MessageRow(Ref<CullGameObjectPool> a_pool, Ref<Chat::Message> a_message);
    ~MessageRow() override;
    bool Contains(const Object* a_object) const override;

    Ref<Chat::Message> m_message;
    Ref<ChatMessageEntry> Entry;

   protected:
    void GetPoolInstance() override;
    void ReleasePoolInstance() override;
  };
  // By time, then by text.
  static int CompareMessages(const Chat::Message& a_left, const Chat::Message& a_right);

  ~ChatScreen() override;

  void ScrollToBottom();
  void UpdateSendInteractble();
  void OnShowUserDetails(IAuthUser& a_user);  // the profile of somebody who wrote

  // --- Controls ---
  void OnSendClicked();
  void OnComposeComplete();
  void OnScroll(Vector2 a_delta);

  // Subclasses that have these hooks too call these.
  void OnFrame() override;
  void OnDestroyed() override;

 protected:
  ChatScreen();
  virtual std::string Channel() const = 0;              // in which the player writes
  virtual GuildInfo* Guild() const { return nullptr; }  // of those who write
  virtual void OnTownVisit() { BaseClose(true); }       // the player leaves for the town of somebody who wrote
  PlayerProfileDetailsUI* OpenPlayerDetails();          // over this screen; may be none

  void ClosePlayerDetails();

  // The new row takes its height from the template of the lines.
  void AddRow(const Ref<MessageRow>& a_row);
  void SortRows();
  // Leads down to them, or counts them while the player reads above.
  void TellOfNewMessages(int32_t a_count);
  bool IsReadingAbove() const;

  // Set in the tree. Each may be missing.
  Ref<Button> m_ComposeMessageButton;
  Ref<SceneObject> m_loadingChatMessagesPrompt;
  Ref<SceneObject> m_noChatMessagesFoundPrompt;
  Ref<TextInput> m_composeMessageInputField;
  Ref<ScrollView> m_chatMessagesScrollRect;
  Ref<FadeGroup> m_chatMessagesCanvasGroup;
  float m_scrollTime = 0.5f;
  Ref<SceneObject> m_jumpToBottomGO;  // there while the player reads above
  Ref<SceneObject> m_jumpToBottomJumpBG;
  Ref<SceneObject> m_jumpToBottomCountBG;
  Ref<Visual> m_jumpToBottomCountText;
  Ref<CullToRect> m_entryList;

  int32_t m_numNewChatMessages = 0;
  Messages m_chatMessages;
  Ref<CullGameObjectPool> m_chatEntryPool;
  RoutineHandle m_scrollCR;

 private:
  bool SendWritten();
  void ShowJumpCount(bool a_isCount);
  Routine ScrollToBottomCR(float a_seconds);
  void ForgetPlayerDetails();

  Ref<PlayerProfileDetailsUI> m_playerInfoDetails;
};

}  // namespace qorv
