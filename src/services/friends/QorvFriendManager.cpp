#include "services/friends/QorvFriendManager.h"

#include "client/NotBuilt.h"
#include "foundation/ids/GUID.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "services/friends/SocialGift.h"
#include "services/mailbox/QorvMailboxManager.h"
#include "store/purchases/Creator.h"

namespace qorv {

QORV_DESCRIBE(QorvFriendManager) {
  type.Implements<IFriendManager>();
}

// The goods of a mail have its key for a reference: under that they are owed until they have come.
static void CreateSocialGift(const SocialGift& a_gift, const std::string& a_reason) {
  auto* creator = Factory::ItemFactory().GetCreator<Creator>(a_gift.SKU());
  if (!creator) return;
  const QorvMailboxManager* mailbox = QorvMailboxManager::InstanceAsQorvMailboxManager();
  Creator::StoreCreateParams params;
  params.Quantity = a_gift.Quantity();
  params.TransRefNum = mailbox ? mailbox->GetCollectingMessageKey() : "";
  params.Reason = LedgerReason::Gift;
  params.GameDetail = a_reason;
  if (params.TransRefNum.empty()) {
    GUID reference;
    reference.GenerateID();
    params.TransRefNum = reference.ToString();
  }
  creator->Create(params);
}
void QorvFriendManager::OnEnabled() {
  SocialGift::SetCollector(&CreateSocialGift);
}
bool QorvFriendManager::IsGiftValid(const SocialGift* a_gift) {
  return a_gift && Factory::ItemFactory().GetCreator<Creator>(a_gift->SKU());
}

void QorvFriendManager::GetFriendTown(IAuthUser* /*a_user*/, bool /*a_isGuildMate*/) {
  NotBuilt("QorvFriendManager::GetFriendTown");
}

void QorvFriendManager::NotifyGiftsReceived(const std::string& /*a_title*/, const std::string& /*a_body*/,
                                            const std::vector<Ref<SocialGift>>& /*a_gifts*/) {
  if (GiftsReceived) GiftsReceived();
}

}  // namespace qorv
