#include "services/chat/ChatRecords.h"

#include "foundation/types/Describe.h"
#include "services/friends/PlayerHandle.h"

namespace qorv {

QORV_DESCRIBE(Chat::Message) {
  type.Namespace("Platform.Chat");
  QORV_FIELDS(Text, FromSystem, Moderated, ChannelName, CreateTime, ExternalID, FromCSR, Author, AuthorID);
}
QORV_DESCRIBE(Chat::ChannelGroup) {
  type.Namespace("Platform.Chat");
}

Chat::Message::Message() = default;
Chat::Message::~Message() = default;

}  // namespace qorv
