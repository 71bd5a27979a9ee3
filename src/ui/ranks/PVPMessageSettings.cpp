#include "ui/ranks/PVPMessageSettings.h"

#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"

namespace qorv {

QORV_DESCRIBE(PVPMessageInfo) {
  type.Add("m_id", &Self::m_id);
  type.Add("m_message", &Self::m_message);
}
QORV_DESCRIBE(PVPMessageSettings) {
  type.Add("m_useCleanSpeak", &Self::m_useCleanSpeak);
  type.Add("m_victoryMessages", &Self::m_victoryMessages);
  type.Add("m_failureMessages", &Self::m_failureMessages);
}

PVPMessageInfo::PVPMessageInfo() = default;
PVPMessageInfo::~PVPMessageInfo() = default;
PVPMessageSettings::PVPMessageSettings() = default;
PVPMessageSettings::~PVPMessageSettings() = default;

PVPMessageInfo* PVPMessageSettings::Find(const Messages& a_messages, int32_t a_index) {
  const auto index = static_cast<size_t>(a_index);  // one below 0 lies beyond the list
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
