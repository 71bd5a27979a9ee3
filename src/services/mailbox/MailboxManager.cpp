#include "services/mailbox/MailboxManager.h"

#include "client/NotBuilt.h"
#include "foundation/types/Describe.h"
#include "services/login/LoginInterfaces.h"

namespace qorv {

QORV_DESCRIBE(MailboxManager) {
  type.Implements<IMailboxManager>();
}

MailboxManager::MailboxManager() = default;
MailboxManager::~MailboxManager() = default;

void MailboxManager::Init() {}
void MailboxManager::Flush() {}
void MailboxManager::DownloadMail() {}
void MailboxManager::PauseMailCheck() {}
void MailboxManager::ResumeMailCheck() {}

bool MailboxManager::HasMail() const {
  return false;
}
bool MailboxManager::HasUnreadMail() const {
  return false;
}
MailboxManager::Entries MailboxManager::Mail() const {
  return {};
}
IAuthUser* MailboxManager::GetSender(const std::string& /*a_id*/) const {
  return nullptr;
}
void MailboxManager::MarkAllAsRead() {}

void MailboxManager::AddMessage(Ref<MailFactory::MessageData> /*a_data*/, InterfaceRef<IAuthUser> /*a_sender*/) {
  NotBuilt("MailboxManager::AddMessage");
}
void MailboxManager::CollectMessage(const std::string& /*a_key*/, bool /*a_silent*/) {
  NotBuilt("MailboxManager::CollectMessage");
}
void MailboxManager::DeleteMessage(const std::string& /*a_key*/) {
  NotBuilt("MailboxManager::DeleteMessage");
}
void MailboxManager::RemoveMessage(const std::string& /*a_key*/, std::function<void(bool)> /*a_onRemoved*/) {}

void MailboxManager::SendCustomerSupportNotice(IAuthUser* /*a_toUser*/, const std::string& /*a_subject*/,
                                               const std::string& /*a_body*/,
                                               const std::vector<Ref<SocialGift>>& /*a_gifts*/,
                                               SendMessageCallback /*a_callback*/) {
  NotBuilt("MailboxManager::SendCustomerSupportNotice");
}
void MailboxManager::SendPNMessage(IAuthUser* /*a_toUser*/, const std::string& /*a_contentName*/,
                                   const std::vector<std::pair<std::string, std::string>>& /*a_replacements*/) {
  NotBuilt("MailboxManager::SendPNMessage");
}

}  // namespace qorv
