// The part of LocalPlayerHandle for the small gifts that friends send each other. SocialGift grants their contents.
#include <algorithm>

#include "foundation/text/Fill.h"
#include "platform/tasks/Runnable.h"
#include "services/friends/LocalPlayerHandle.h"
#include "services/login/LoginIDs.h"

namespace qorv {

using enum PlayerHandleResult;
using Gifts = LocalPlayerHandle::Gifts;

// --- Parsing responses ---

void LocalPlayerHandle::ReadGiftStats(const Json& a_records) {
  AllGiftStats stats;
  for (const Json& record : a_records.Items()) {
    const std::string name = record["giftName"].AsText().value_or("");
    if (!name.empty()) stats[name] = SocialGiftStats::CreateFromJSON(record);
  }
  if (stats == m_giftStats) return;
  m_giftStats = std::move(stats);
  OnGiftStatsUpdated.Raise();
}

static Gifts NamesIn(const Json& a_friends, const char* a_list) {
  Gifts gifts;
  for (const Json& record : a_friends.Items()) {
    std::vector<std::string> names;
    for (const Json& gift : record[a_list].Items()) {
      std::string name = (gift.IsObject() ? gift["giftName"] : gift).AsText().value_or("");
      if (!name.empty()) names.push_back(std::move(name));
    }
    std::ranges::sort(names);
    const std::string id = record["playerId"].AsText().value_or("");
    if (!names.empty() && !id.empty()) gifts[id] = std::move(names);
  }
  return gifts;
}
bool LocalPlayerHandle::ReadGifts(const Json& a_friends) {
  Gifts received = NamesIn(a_friends, "receivedSocialGifts");
  Gifts sent = NamesIn(a_friends, "sentSocialGifts");
  if (received == m_receivedGifts && sent == m_sentGifts) return false;
  m_receivedGifts = std::move(received);
  m_sentGifts = std::move(sent);
  return true;
}

// --- Gift statistics ---

std::optional<SocialGiftStats> LocalPlayerHandle::GetSocialGiftStats(const std::string& a_giftName) const {
  const auto found = m_giftStats.find(a_giftName);
  return found == m_giftStats.end() ? std::nullopt : std::optional(found->second);
}
void LocalPlayerHandle::ModifyGiftStats(const std::string& a_giftName, int32_t a_amount,
                                        SocialGiftStats::Modification a_modification) {
  if (a_amount != 0 && a_giftName.empty()) {
    for (auto& [name, stats] : m_giftStats) stats = a_modification(stats, a_amount);
  } else if (a_amount != 0) {
    if (a_amount < 0 && !m_giftStats.contains(a_giftName)) {
      throw std::invalid_argument(Fill("Unknown gift type '{0}'", a_giftName));
    }
    SocialGiftStats& stats = m_giftStats[a_giftName];
    stats = a_modification(stats, a_amount);
  }
  OnGiftStatsUpdated.Raise();
}

bool LocalPlayerHandle::HasGift(const IAuthUser* a_user) const {
  const PlayerHandle* handle = a_user ? a_user->playerHandle() : nullptr;
  return handle && !handle->id().empty() && m_receivedGifts.contains(handle->id());
}
bool LocalPlayerHandle::SentGiftToAll(const std::string& a_giftName) const {
  return std::ranges::all_of(m_friends, [&](const std::string& a_friend) {
    const auto sent = m_sentGifts.find(a_friend);
    return sent != m_sentGifts.end() && std::ranges::find(sent->second, a_giftName) != sent->second.end();
  });
}

// --- Collecting ---

void LocalPlayerHandle::CollectGifts(IAuthUser* a_friend, RequestCallback a_onDone, std::string a_giftName) {
  Runnable::Run(CollectPendingGifts(this, Hold(a_friend), std::move(a_giftName), std::move(a_onDone)),
                "CollectPendingGifts");
}

// Removes the collected gifts from m_receivedGifts and returns them. If only one kind of gift is collected, a friend's
// entry remains until the next poll, even if it is empty.
Gifts LocalPlayerHandle::TakeGifts(const std::string& a_friendID, const std::string& a_giftName) {
  Gifts taken;
  for (auto& [id, names] : m_receivedGifts) {
    if (!a_friendID.empty() && id != a_friendID) continue;
    if (a_giftName.empty()) {
      taken[id] = names;
      continue;
    }
    taken[id].resize(std::erase(names, a_giftName), a_giftName);
  }
  if (a_giftName.empty()) {
    for (const auto& [id, names] : taken) m_receivedGifts.erase(id);
  }
  return taken;
}

Routine LocalPlayerHandle::CollectPendingGifts(HandleRef a_self, User a_friend, std::string a_giftName,
                                               RequestCallback a_onDone) {
  const auto tell = [&a_onDone](PlayerHandleResult a_result) {
    if (a_onDone) a_onDone(a_result);
  };
  if (a_friend && !IsKnown(a_friend)) co_return tell(MissingRequired);
  const std::string friendID = a_friend ? a_friend->playerHandle()->id() : "";
  const Gifts taken = a_self->TakeGifts(friendID, a_giftName);
  OnFriendListUpdated.Raise();

  const PauseRelationshipPolling pause;
  WebForm form = LoginIDs::Form();
  if (!a_giftName.empty()) form.Add("giftNames", a_giftName);
  if (!friendID.empty()) form.Add("playerIds", friendID);
  const Ref<QVWWW::Request> request = PostToFriends("collectPendingGifts", std::move(form));
  co_await request;
  Json reply;
  PlayerHandleResult result = ParseResponse(*request, reply);
  if (result != Success) {
    for (const auto& [id, names] : taken) {
      std::vector<std::string>& list = a_self->m_receivedGifts[id];
      list.insert(list.end(), names.begin(), names.end());
    }
    a_self->m_mayHaveLostGifts = true;
    OnFriendListUpdated.Raise();
    co_return tell(result);
  }
  int64_t total = 0;
  for (const Json& record : reply["result"].Items()) {
    const Ref<SocialGift> gift = SocialGift::CreateFromJSON(record);
    if (!gift) continue;
    total += gift->Quantity();
    gift->Collect("ReceiveSocialGift");
  }
  if (reply["result"].Items().empty()) result = MissingRequired;
  a_self->ModifyGiftStats(a_giftName, static_cast<int32_t>(std::min<int64_t>(total, INT32_MAX)),
                          &SocialGiftStats::ModifyQuantityReceived);
  tell(result);
}

// --- Sending ---

void LocalPlayerHandle::SendGifts(RequestCallback a_onDone, std::string a_giftName) {
  Runnable::Run(SendSocialGift(this, std::move(a_giftName), std::move(a_onDone)), "SendSocialGift");
}
Routine LocalPlayerHandle::SendSocialGift(HandleRef a_self, std::string a_giftName, RequestCallback a_onDone) {
  const Gifts before = a_self->m_sentGifts;
  std::vector<std::string> names;
  if (!a_giftName.empty()) names.push_back(a_giftName);
  for (const auto& [name, stats] : a_self->m_giftStats) {
    if (a_giftName.empty()) names.push_back(name);
  }
  for (const std::string& id : a_self->m_friends) {
    for (const std::string& name : names) {
      std::vector<std::string>& sent = a_self->m_sentGifts[id];
      const auto place = std::ranges::lower_bound(sent, name);
      if (place == sent.end() || *place != name) sent.insert(place, name);
    }
  }
  OnFriendListUpdated.Raise();

  const PauseRelationshipPolling pause;
  WebForm form = LoginIDs::Form();
  if (!a_giftName.empty()) form.Add("giftName", a_giftName);
  const Ref<QVWWW::Request> request = PostToFriends("sendSocialGift", std::move(form));
  co_await request;
  Json reply;
  const PlayerHandleResult result = ParseResponse(*request, reply);
  if (result != Success) {
    a_self->m_sentGifts = before;
    OnFriendListUpdated.Raise();
  }
  for (const Json& record : reply["socialGifts"].Items()) {
    const Ref<SocialGift> gift = result == Success ? SocialGift::CreateFromJSON(record) : nullptr;
    if (!gift) continue;
    gift->Collect("SendSocialGift");
    a_self->ModifyGiftStats(gift->Name(), gift->Quantity(), &SocialGiftStats::ModifyQuantityReceived);
  }
  if (a_onDone) a_onDone(result);
}

}  // namespace qorv
