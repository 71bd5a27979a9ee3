#include "ui/chat/BlockedLines.h"

#include "services/chat/ChatRecords.h"
#include "services/friends/LocalPlayerHandle.h"
#include "services/friends/QorvUserManager.h"
#include "services/login/ClientSocial.h"
#include "services/login/ClientUser.h"
#include "ui/widgets/CullToRect.h"

namespace qorv {

static bool IsBlocked(const Chat::Message& a_message) {
  const LocalPlayerHandle* player = QorvUserManager::LocalPlayerHandle();
  const ClientSocial* social = ClientSocial::Active();
  if (a_message.FromSystem || !player || !social) return false;
  const Ref<ClientUser> author = social->TryGetUser(a_message.AuthorID);
  return author && player->HasBlockedUser(author.Get());
}

void BlockedLines::Drop(QorvChat::Messages& a_messages, CullToRect* a_rows) {
  std::erase_if(a_messages, [a_rows](const Ref<Chat::Message>& a_message) {
    const bool isBlocked = IsBlocked(*a_message);
    if (isBlocked && a_rows) a_rows->RemoveCullNodeOf(a_message.Get());
    return isBlocked;
  });
}

}  // namespace qorv
