#include "ui/chat/ChatHUDView.h"

#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"

namespace qorv {

QORV_DESCRIBE(ChatHUDView) {
  QORV_FIELDS(m_ChatError_NotChannelMember);
}

ChatHUDView::ChatHUDView() = default;
ChatHUDView::~ChatHUDView() = default;

LocalizationText* ChatHUDView::ChatError_NotChannelMember() const {
  return m_ChatError_NotChannelMember.Get();
}

void ChatHUDView::InitChat() {}

}  // namespace qorv
