// The part of QorvGuildManager that loads the members of guilds.
#include <algorithm>

#include "foundation/json/JsonRecords.h"
#include "foundation/logging/Guarded.h"
#include "net/ClientConfig.h"
#include "net/PersistManager.h"
#include "net/QVWWW.h"
#include "net/ports/LoginIDsPort.h"
#include "platform/tasks/Runnable.h"
#include "services/friends/PlayerHandle.h"
#include "services/guild/QorvGuildManager.h"
#include "services/login/ClientSocial.h"
#include "services/login/ClientUser.h"

namespace qorv {

void QorvGuildManager::GetGuildMembers(const std::string& a_guildID, std::function<void(const Members*)> a_onLoad) {
  const std::string url = ClientConfig::Get().GetVeskarURL("GuildService") + "getMembers";
  Runnable::Run(GetGuildMemberList(url, a_guildID, std::move(a_onLoad)), "Guild member fetch");
}

// Updates the avatar, the name and the last activity of a player who is already loaded. A record without linked
// accounts would remove those of the player.
static void UpdateUser(const Json& a_member, const std::string& a_id) {
  ClientSocial* social = a_member.Find("authenticators") ? ClientSocial::Active() : nullptr;
  if (!social || !social->TryGetUser(a_id) || a_id == GuildManager::LocalPlayerHandleID()) return;
  social->StoreUsers({PlayerHandle::CreateFromJSON(a_member)});
}

Routine QorvGuildManager::GetGuildMemberList(std::string a_url, std::string a_guildID,
                                             std::function<void(const Members*)> a_onLoad) {
  WebForm form;
  const std::string contact = LoginIDsPort::Get().CID();
  form.Add("cid", contact);
  form.Add("guildId", a_guildID);
  const Ref<QVWWW::Request> request = QVWWW::RequestContentsWithTransaction(a_url, contact, std::move(form));
  co_await request;
  const Json& list = request->json()["members"];
  if (!list.IsArray()) {
    if (a_onLoad) a_onLoad(nullptr);
    co_return;
  }
  Members members;
  std::vector<std::string> ids;
  for (const Json& item : list.Items()) {
    Guarded(nullptr, "reading a guild member", [&] {
      const auto member = FromJson<Ref<QorvGuildMemberInfo>>(item, QVServiceClient::SerializerSettings());
      if (!member) return;
      members.push_back(member);
      ids.push_back(member->PlayerID);
      UpdateUser(item, member->PlayerID);
    });
  }
  // The game server's summaries are newer than the data of the guild service.
  const auto onSummaries = [members, a_onLoad](const PersistManager::Summaries& a_summaries) {
    for (size_t i = 0; i < std::min(a_summaries.size(), members.size()); ++i) {
      if (a_summaries[i]) members[i]->SetFromPlayerSummaryData(a_summaries[i]);
    }
    if (a_onLoad) a_onLoad(&members);
  };
  if (PersistManager* summaries = PersistManager::Instance()) {
    summaries->GetPlayerSummaryInfo(ids, onSummaries);
  } else {
    onSummaries({});
  }
}

void QorvGuildManager::CheckPlayerGuildMembersUpdateResponse(const Members& a_memberList) {
  m_playerGuildMembers = a_memberList;
  const auto own = std::ranges::find_if(a_memberList, [](const Ref<QorvGuildMemberInfo>& a_member) {
    return a_member->PlayerID == LocalPlayerHandleID();
  });
  m_playerGuildMemberInfo = own == a_memberList.end() ? nullptr : *own;
  OnPlayerGuildMembersUpdated.Raise();
}

void QorvGuildManager::OnRemovedOtherPlayer(const std::string& a_otherPlayerID) {
  if (!m_playerGuildMembers) return;
  std::erase_if(*m_playerGuildMembers,
                [&](const Ref<QorvGuildMemberInfo>& a_member) { return a_member->PlayerID == a_otherPlayerID; });
  if (QorvGuildInfo* guild = LocalGuildInfo()) guild->MemberCount = static_cast<int32_t>(m_playerGuildMembers->size());
  ++m_stateVersion;        // a running update may still contain the member
  ForceGuildInfoUpdate();  // the guild's score has changed, too
}

void QorvGuildManager::ReconcileGuildScore(const std::string& a_guildID) {
  SendCommand("ReconcileGuildScore", {{"a_guildID", Value(a_guildID)}}, [](const Response*) {});
}
void QorvGuildManager::RemoveGuildMaster() {
  SendCommand("CSRRemoveGuildMaster", {}, [](const Response*) {});
}

}  // namespace qorv
