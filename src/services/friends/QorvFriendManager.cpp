#include "services/friends/QorvFriendManager.h"

#include <algorithm>
#include <memory>
#include <ranges>
#include <set>

#include "engine/scene/SceneObject.h"
#include "engine/view/Sprite.h"
#include "foundation/Busy.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "net/PersistManager.h"
#include "services/friends/CloseFriendsManager.h"
#include "services/friends/QorvUserManager.h"
#include "services/friends/SocialGift.h"
#include "services/mailbox/QorvMailboxManager.h"
#include "simulation/economy/currency/Ledger.h"
#include "simulation/economy/progression/Experience.h"
#include "simulation/player/PlayerData.h"
#include "simulation/town/TownData.h"
#include "simulation/world/PvPData.h"
#include "store/purchases/Creator.h"

namespace qorv {

QORV_DESCRIBE(QorvFriendManager) {
  type.Implements<IFriendManager>();
  QORV_FIELDS(m_defaultIcon);
  QORV_METHODS(CreateSingleton);
}

QorvFriendManager::QorvFriendManager() = default;
QorvFriendManager::~QorvFriendManager() = default;

// The content file that creates QorvUserManager also contains this component.
Ref<QorvFriendManager> QorvFriendManager::CreateSingleton() {
  const QorvUserManager* users = QorvUserManager::Instance();
  return users ? users->Owner().Get<QorvFriendManager>() : nullptr;
}

static const LocalPlayerHandle* Player() {
  return QorvUserManager::LocalPlayerHandle();
}
bool QorvFriendManager::HasLocalPlayerHandle() {
  return Player() != nullptr;
}
bool QorvFriendManager::HasUsername() {
  return Player() && Player()->isValidHandle();
}
Ref<Sprite> QorvFriendManager::DefaultIcon() const {
  return m_defaultIcon;
}

// --- Player summaries ---

static Ref<PlayerSummaryData> OwnSummary() {
  Ref<PlayerSummaryData> summary = New<PlayerSummaryData>();
  const PlayerData* player = PlayerData::Current();
  if (player && player->PvP) {
    summary->PvPRank = player->PvP->CurrentBandID();
    summary->ELO = player->PvP->Shared->ELO;
  }
  if (player && player->Town) summary->TownLevel = player->Town->XP->Level();
  return summary;
}

QorvFriendData* QorvFriendManager::GetFriendData(IAuthUser* a_user) {
  const PlayerHandle* handle = a_user ? a_user->playerHandle() : nullptr;
  if (!handle || !handle->isValidHandle()) return nullptr;
  const InterfaceRef<IAuthUser> user(Ref<Object>(dynamic_cast<Object*>(a_user)), a_user);
  if (dynamic_cast<IAuthLocalUser*>(a_user)) {
    if (!m_localPlayerFriendData) m_localPlayerFriendData = New<QorvFriendData>(user);
    m_localPlayerFriendData->SetUser(user);
    m_localPlayerFriendData->SetFriendData(OwnSummary());
    return m_localPlayerFriendData.Get();
  }
  const auto known = std::ranges::find(m_friendDataList, handle->id(), &QorvFriendData::HandleID);
  if (known != m_friendDataList.end()) {
    (*known)->SetUser(user);
    return known->Get();
  }
  return m_friendDataList.emplace_back(New<QorvFriendData>(user)).Get();
}
void QorvFriendManager::RemoveFriendData(QorvFriendData* a_data) {
  std::erase(m_friendDataList, Ref<QorvFriendData>(a_data));
}

bool QorvFriendManager::UpdateFriends(std::function<void()> a_onFriendsUpdated, bool a_forceUpdate) {
  if (m_updatingFriends && !a_forceUpdate) return false;
  if (std::ranges::none_of(m_friendDataList, &QorvFriendData::UpdateNeeded)) return false;
  Start(UpdateFriendsCR(std::move(a_onFriendsUpdated)));
  return true;
}

// Also updates players who are added while this routine runs, because UpdateFriends refuses a second update.
Routine QorvFriendManager::UpdateFriendsCR(std::function<void()> a_onFriendsUpdated) {
  {
    const Busy busy(m_updatingFriends);
    std::set<std::string> asked;
    while (true) {
      co_await NextFrame();
      std::vector<std::string> ids;
      for (const Ref<QorvFriendData>& one : m_friendDataList) {
        if (ids.size() == UPDATE_BATCHING_LIMIT) break;
        const std::string id = one->UpdateNeeded() ? one->HandleID() : "";
        if (!id.empty() && asked.insert(id).second) ids.push_back(id);
      }
      if (ids.empty()) break;
      const auto isAnswered = std::make_shared<bool>(false);
      const std::function<void()> onAnswer = [isAnswered] { *isAnswered = true; };
      SendGetFriendData(std::move(ids), onAnswer);
      co_await While([&isAnswered] { return !*isAnswered; });
    }
  }
  if (a_onFriendsUpdated) a_onFriendsUpdated();
}

void QorvFriendManager::SendGetFriendData(std::vector<std::string> a_friendIDs,
                                          std::function<void()> a_onRequestFinished) {
  PersistManager::Get().GetPlayerSummaryInfo(
      a_friendIDs, [self = Ref(this), a_friendIDs, a_onRequestFinished](const PersistManager::Summaries& a_summaries) {
        for (size_t i = 0; self && i < std::min(a_friendIDs.size(), a_summaries.size()); ++i) {
          const auto found = std::ranges::find(self->m_friendDataList, a_friendIDs[i], &QorvFriendData::HandleID);
          if (found != self->m_friendDataList.end()) Ref(*found)->SetFriendData(a_summaries[i]);
        }
        if (a_onRequestFinished) a_onRequestFinished();
      });
}

// --- Friends ---

bool QorvFriendManager::CanAddMoreFriends() {
  return Player() && Player()->CurrentFriendCount() < Player()->MaximumFriendCount();
}

bool QorvFriendManager::IsFriendListLoaded() {
  return Player() && Player()->MaximumFriendCount() > 0;
}

void QorvFriendManager::SendFriendRequest(IAuthUser* a_user, RequestCallback a_onRequestComplete) {
  LocalPlayerHandle* player = QorvUserManager::LocalPlayerHandle();
  if (!player || !a_user) return;
  const int32_t most = player->MaximumFriendCount();
  if (most > 0 && player->CurrentFriendCount() >= most) return;
  if (player->HasFriendRequest(a_user)) return player->AcceptFriendRequest(a_user, std::move(a_onRequestComplete));
  player->SendFriendRequest(a_user, [id = a_user->id(), a_onRequestComplete](PlayerHandleResult a_result) {
    if (a_onRequestComplete) a_onRequestComplete(a_result);
    if (CloseFriendsManager* friends = CloseFriendsManager::Instance()) friends->NotifyReceiverOfFriendRequest(id);
  });
}

void QorvFriendManager::GetRecommendedFriends(const RecommendCriteria& a_criteria, int32_t a_maxExpected,
                                              bool a_alreadyFriends) {
  if (std::exchange(m_requestingRecFriends, true)) return;
  const auto onFound = [self = Ref(this)](const PlatformUsers& a_users) {
    if (!self) return;
    self->m_requestingRecFriends = false;  // reset first: a listener may search again
    self->OnRecFriendsRetrieved.Raise(a_users);
  };
  LocalPlayerHandle::FindRecommendedFriends(a_alreadyFriends, a_maxExpected, onFound, {a_criteria});
}

// --- Gifts ---

// Goods from a mail use the mail's key as their transaction reference. MailboxManager has recorded them as owed under
// this key, and StoreGrant recognizes them by it.
static void CreateSocialGift(const SocialGift& a_gift, const std::string& a_reason) {
  auto* creator = Factory::ItemFactory().GetCreator<Creator>(a_gift.SKU());
  if (!creator) return;
  const QorvMailboxManager* mailbox = QorvMailboxManager::InstanceAsQorvMailboxManager();
  Creator::StoreCreateParams params;
  params.Quantity = a_gift.Quantity();
  const bool isFromMail = a_reason != "ReceiveSocialGift" && a_reason != "SendSocialGift";
  params.TransRefNum = mailbox && isFromMail ? mailbox->GetCollectingMessageKey() : "";
  params.Reason = LedgerReason::Gift;
  params.GameDetail = a_reason;
  if (params.TransRefNum.empty()) params.TransRefNum = Ledger::CreateNewTransactionRefNum();
  creator->Create(params);
}
void QorvFriendManager::OnEnabled() {
  SocialGift::SetCollector(&CreateSocialGift);
}
bool QorvFriendManager::IsGiftValid(const SocialGift* a_gift) {
  return a_gift && Factory::ItemFactory().GetCreator<Creator>(a_gift->SKU());
}
void QorvFriendManager::NotifyGiftsReceived(const std::string& /*a_title*/, const std::string& /*a_body*/,
                                            const std::vector<Ref<SocialGift>>& /*a_gifts*/) {
  if (const auto listener = std::exchange(GiftsReceived, nullptr)) listener();
}

// Returns true if the total quantity of all gifts is below the total maximum. A total maximum of 0 means no limit.
static bool HasRoom(int32_t SocialGiftStats::* a_quantity, int32_t SocialGiftStats::* a_most) {
  int64_t quantity = 0;
  int64_t most = 0;
  for (const SocialGiftStats& stats : std::views::values(Player()->GiftStats())) {
    quantity += stats.*a_quantity;
    most += stats.*a_most;
  }
  return most == 0 || quantity < most;
}
bool QorvFriendManager::CanCollectSocialGifts() {
  return Player() && !Player()->SocialGifts().empty() &&
         HasRoom(&SocialGiftStats::QuantityReceived, &SocialGiftStats::MaxQuantityReceived);
}
bool QorvFriendManager::CanSendSocialGifts() {
  return Player() && Player()->CurrentFriendCount() > 0 &&
         HasRoom(&SocialGiftStats::QuantitySent, &SocialGiftStats::MaxQuantitySent) &&
         std::ranges::any_of(std::views::keys(Player()->GiftStats()),
                             [](const std::string& a_name) { return !Player()->SentGiftToAll(a_name); });
}

}  // namespace qorv
