// The predefined messages that an attacker can send to the attacked player. Loaded from the content and referenced by
// QorvSimClient.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/content/TemplateObject.h"

namespace qorv {

class LocalizationText;

class PVPMessageInfo final : public Object {
  QORV_TYPE(PVPMessageInfo, Object)
 public:
  PVPMessageInfo();
  ~PVPMessageInfo() override;
  int32_t Id() const { return m_id; }
  LocalizationText* Message() const { return m_message.Get(); }

 private:
  // Set by the content.
  int32_t m_id = 0;  // starts at 1; lower ids mean the player's own text
  Ref<LocalizationText> m_message;
};

class PVPMessageSettings final : public TemplateObject {
  QORV_TYPE(PVPMessageSettings, TemplateObject)
 public:
  PVPMessageSettings();
  ~PVPMessageSettings() override;

  bool UseCleanSpeak() const { return m_useCleanSpeak; }
  int32_t VictoryMessageCount() const { return static_cast<int32_t>(m_victoryMessages.size()); }
  int32_t FailureMessageCount() const { return static_cast<int32_t>(m_failureMessages.size()); }
  // Return null if the index is out of range.
  PVPMessageInfo* GetVictoryMessage(int32_t a_index) const { return Find(m_victoryMessages, a_index); }
  PVPMessageInfo* GetFailureMessage(int32_t a_index) const { return Find(m_failureMessages, a_index); }
  LocalizationText* GetMessageFromId(int32_t a_id) const;

 private:
  using Messages = std::vector<Ref<PVPMessageInfo>>;
  static PVPMessageInfo* Find(const Messages& a_messages, int32_t a_index);

  // Set by the content.
  bool m_useCleanSpeak = false;
  Messages m_victoryMessages;
  Messages m_failureMessages;
};

}  // namespace qorv
