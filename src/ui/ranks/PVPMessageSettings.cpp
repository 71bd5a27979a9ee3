#include "ui/ranks/PVPMessageSettings.h"

#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"

namespace qorv {

QORV_DESCRIBE(PVPMessageInfo) {
  QORV_FIELDS(m_id, m_message);
}
QORV_DESCRIBE(PVPMessageSettings) {
  QORV_FIELDS(m_useCleanSpeak, m_victoryMessages, m_failureMessages);
}

PVPMessageInfo::PVPMessageInfo() = default;
PVPMessageInfo::~PVPMessageInfo() = default;
PVPMessageSettings::PVPMessageSettings() = default;
PVPMessageSettings::~PVPMessageSettings() = default;

PVPMessageInfo* PVPMessageSettings::Find(const Messages& a_messages, int32_t a_index) {
  const auto index = static_cast<size_t>(a_index);  // a negative index becomes larger than any list
  return index < a_messages.size() ? a_messages[index].Get() : nullptr;
}

LocalizationText* PVPMessageSettings::GetMessageFromId(int32_t a_id) const {
  for (const Messages* messages : {&m_victoryMessages, &m_failureMessages}) {
    for (const Ref<PVPMessageInfo>& message : *messages) {
      if (message && message->Id() == a_id) return message->Message();
    }
  }
  return nullptr;
}

}  // namespace qorv
