// Lets the player send a message to the opponent after an attack. It starts with a random predefined message, which the
// player can replace with another one or with their own text. The back key also sends the message; the close button
// sends an empty one, which the opponent does not see.
#pragma once

#include <string>
#include <vector>

#include "foundation/events/Event.h"
#include "ui/base/QorvBaseUI.h"

namespace qorv {

class LocalizedText;
class Picture;
class PVPMessageInfo;
class QorvInputField;
class Routine;

class PVPMessageUI final : public QorvBaseUI {
  QORV_TYPE(PVPMessageUI, QorvBaseUI)
 public:
  PVPMessageUI();
  ~PVPMessageUI() override;

  void Init(bool a_victory, const std::string& a_opponentTownName);

  void CycleMessage();
  void OnCycleMessageButton();
  void OnEndEdit(const std::string& a_message);
  void OnContinueButton() { BackButtonClicked(); }
  void OnCloseButton();
  void BackButtonClicked() override;

  void OnStarted() override;
  void OnDestroyed() override;

 private:
  void PopulateInputField(const PVPMessageInfo* a_info);
  void UploadMessage() const;
  Routine LoadDidiCR(const Ref<Picture>& a_portrait);

  // Set by the .tree file.
  Ref<QorvInputField> m_inputField;
  Ref<Picture> m_didiImage;
  Ref<LocalizedText> m_titleText;

  // Indices of the messages that were not offered yet. Refilled after each message was offered once.
  std::vector<int32_t> m_victoryMessageIndexes;
  std::vector<int32_t> m_failureMessageIndexes;
  bool m_victory = false;
  int32_t m_messageId = -1;  // -1: the player's own text
  int32_t m_refreshCount = 0;
  EventToken m_validator;
};

}  // namespace qorv
