// Base class of chat screens: a list of messages that creates lines only for the visible ones, a button that jumps to
// the newest message, and an input field.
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

  // A message in the list. While it is visible, it has an Entry, which derived classes fill.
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
  // Compares by time, then by text.
  static int CompareMessages(const Chat::Message& a_left, const Chat::Message& a_right);

  ~ChatScreen() override;

  void ScrollToBottom();
  void UpdateSendInteractble();
  void OnShowUserDetails(IAuthUser& a_user);  // opens the profile of an author

  // --- Controls ---
  void OnSendClicked();
  void OnComposeComplete();
  void OnScroll(Vector2 a_delta);

  // Derived classes that override these must call them.
  void OnCreated() override;
  void OnFrame() override;
  void OnDestroyed() override;

 protected:
  ChatScreen();
  virtual std::string Channel() const = 0;              // the channel to which messages are sent
  virtual GuildInfo* Guild() const { return nullptr; }  // the guild of the authors; null for public chats
  virtual void OnTownVisit() { BaseClose(true); }       // called when the player visits an author's town
  PlayerProfileDetailsUI* OpenPlayerDetails();          // null if the screen could not be opened

  void ClosePlayerDetails();

  // Adds a row whose height depends on the kind of message and on the orientation of the display.
  void AddRow(const Ref<MessageRow>& a_row);
  void SortRows();
  // Scrolls to the new messages or, if the player has scrolled up, shows their number.
  void OnMessagesAdded(int32_t a_count);
  bool IsScrolledUp() const;

  // Set by the .tree file. Each may be null.
  Ref<Button> m_ComposeMessageButton;
  Ref<SceneObject> m_loadingChatMessagesPrompt;
  Ref<SceneObject> m_noChatMessagesFoundPrompt;
  Ref<TextInput> m_composeMessageInputField;
  Ref<ScrollView> m_chatMessagesScrollRect;
  Ref<FadeGroup> m_chatMessagesCanvasGroup;
  float m_scrollTime = 0.5f;
  Ref<SceneObject> m_jumpToBottomGO;  // visible while the player has scrolled up
  Ref<SceneObject> m_jumpToBottomJumpBG;
  Ref<SceneObject> m_jumpToBottomCountBG;
  Ref<Visual> m_jumpToBottomCountText;
  Ref<CullToRect> m_entryList;

  int32_t m_numNewChatMessages = 0;
  Messages m_chatMessages;
  Ref<CullGameObjectPool> m_chatEntryPool;
  RoutineHandle m_scrollCR;

 private:
  void FitTemplate(const MessageRow& a_row);
  void FitRows();
  bool SendInputText();
  void ShowJumpCount(bool a_isCount);
  Routine ScrollToBottomCR(float a_seconds);
  void ReleasePlayerDetails();

  Ref<PlayerProfileDetailsUI> m_playerInfoDetails;
};

}  // namespace qorv
