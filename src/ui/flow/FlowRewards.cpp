// The crate that was won in a battle, the end of quests, and the tokens that guild mates have given.
#include <algorithm>
#include <utility>

#include "client/start/LoadTimer.h"
#include "client/world/WorldMapClientManager.h"
#include "engine/routines/Routine.h"
#include "services/friends/QorvUserManager.h"
#include "services/guild/GuildInfo.h"
#include "services/guild/QorvGuildManager.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/economy/missions/QuestManager.h"
#include "simulation/economy/rewards/LootRewards.h"
#include "simulation/economy/safes/CrateData.h"
#include "simulation/game/Current.h"
#include "simulation/game/GameInstance.h"
#include "simulation/guild/TokenRequest.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "tutorial/TutorialManager.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/Screens.h"
#include "ui/base/UIUtils.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"
#include "ui/chat/ChatHUDView.h"
#include "ui/events/ProgressNotificationManager.h"
#include "ui/flow/QorvUICentralizer.h"
#include "ui/safes/LootRewardInfo.h"
#include "ui/safes/OpenMeteorUI.h"
#include "ui/safes/SafeOpenUI.h"

namespace qorv {

// --- The crate of a battle ---

void QorvUICentralizer::GetCrateRewards(Ref<CrateReward> a_crateReward, CrateHandler a_callback) {
  // Takes a copy of the callback, because GetCrateRewards may have returned by the time the
  // rewards arrive. An empty callback is allowed.
  const auto answer = [a_callback](LootTableRewards* a_rewards, CrateReward* a_reward) {
    if (a_callback) a_callback(a_rewards, a_reward);
  };
  const Ref<CrateData> crate = a_crateReward ? a_crateReward->Crate() : nullptr;
  if (!crate) {
    // The caller is answered even without a crate, so a flow that waits for the callback goes on.
    // The screens aren't prepared in this case.
    answer(nullptr, nullptr);
    return;
  }
  ShowCrateRewardScreenPrep(crate->Template.Get());
  constexpr auto c_nowhere = CrateData::StorageLocation::None;
  // Rewards that are already rolled are processed and answered within this call. Otherwise the
  // crate is asked for them, and the answer comes from its callback, which holds a_crateReward
  // until then. Callers must cope with both timings.
  if (const Ref<LootTableRewards> rolled = a_crateReward->RolledRewards) {
    crate->ProcessLootRewards(*rolled, c_nowhere);
    answer(rolled.Get(), a_crateReward.Get());
  } else {
    crate->GetRewards(c_nowhere, -1,
                      [answer, a_crateReward](LootTableRewards* a_rewards) { answer(a_rewards, a_crateReward.Get()); });
  }
}

// A meteor stays one until the next battle shows its results.
void QorvUICentralizer::ShowCrateRewardScreenPrep(SafeTemplate* a_template) {
  // A null template counts as no meteor but doesn't clear the flag.
  m_isMeteorReward = m_isMeteorReward || (a_template && a_template->IsMeteorSafe());
  SafeOpenUI::CloseSafeOpen();
  if (!m_isMeteorReward) {
    // OpenCrate passes this on to the ordinary safe screen, so a value left from an earlier crate
    // must not remain.
    SetSafeRewardForNoGold = false;
    return;
  }
  MainUICanvas* canvas = MainUICanvas::Instance();
  const QorvUISettings* screens = Screens::Settings();
  // A meteor screen that is already loaded is used again; KillSafeView clears the pointer and so
  // makes room for a new one.
  if (m_openMeteorUI || !canvas || !screens) return;
  LoadTimer::BeginTimingLoadEvent(LoadEvent::OpenMeteor);
  m_openMeteorUI = canvas->LoadAndInstantiateTID<OpenMeteorUI>(screens->OpenMeteorTID());
  // If loading fails, the pointer stays null, and OpenCrate then reports the crate as closed at
  // once.
  if (!m_openMeteorUI) return;
  m_openMeteorUI->SetSkipClose(true);
  UIUtils::SetActive(m_openMeteorUI, false);  // until the crate is opened
}

bool QorvUICentralizer::OpenCrate(const RewardInfos* a_rewards, SafePrefabType a_kind,
                                  std::function<void()> a_onClosed) {
  // Without rewards, or with a meteor whose screen is missing, the callback runs right here and is
  // not stored. The result tells only whether the reward is a meteor, not whether anything was
  // shown.
  if (!a_rewards || (m_isMeteorReward && !m_openMeteorUI)) {
    if (a_onClosed) a_onClosed();  // there is no reveal that could
    return m_isMeteorReward;
  }
  // The screens get no callback of their own: the crate counts as closed when the reveal begins to fade.
  m_crateClosedCallback = std::move(a_onClosed);
  if (m_isMeteorReward) {
    UIUtils::SetActive(m_openMeteorUI, true);
    // The fade comes after this call, so the handler carries a Ref to the centralizer and tests it
    // before use.
    m_openMeteorUI->del_fadeBeginCallback = [self = Ref(this)](bool a_fadeIn) {
      if (self) self->HandleSafeOpenUIFade(a_fadeIn);
    };
    m_openMeteorUI->Show(*a_rewards, nullptr);
  } else {
    const CombatManager* combat = Current::Combat();
    // Without a battle manager the crate is shown as not PvE.
    const bool isPvE = combat && combat->LastCombatLocation().IsPointOfInterest();
    SafeOpenUI::OpenSafeOpen(*a_rewards, nullptr, false, a_kind, isPvE, -1, SetSafeRewardForNoGold, true);
  }
  return m_isMeteorReward;
}

// Neither runs nor clears m_crateClosedCallback. The meteor flag stays set too, so OpenCrate shows
// no meteor until ShowCrateRewardScreenPrep has loaded the screen again.
void QorvUICentralizer::KillSafeView() {
  SafeOpenUI::CloseSafeOpen();
  if (m_openMeteorUI) Destroy(&m_openMeteorUI->Owner());
  m_openMeteorUI = nullptr;
}

void QorvUICentralizer::HandleSafeOpenUIFade(bool a_fadeIn) {
  // Only the fade out counts as closing; the fade in at the start of the reveal must not use up
  // the callback.
  if (a_fadeIn) return;
  using enum Location::LOCATIONTYPE;
  WorldMapClientManager* map = WorldMapClientManager::Instance();
  if (map && (m_combatLocation.Type == SUPPLYRUN || m_combatLocation.Type == EVENT)) map->ReturnToRegionMap();
  // The member is emptied before the call, so a second fade doesn't run the callback again, and a
  // callback that opens another crate can store its own without losing it. The map is sent back
  // first, so the callback runs after that.
  if (const std::function<void()> callback = std::exchange(m_crateClosedCallback, nullptr)) callback();
}

// --- The end of a quest ---

void QorvUICentralizer::ConcludeQuest(CitizenData& a_citizen, QuestTemplate* a_quest) {
  GameInstance* game = Current::Game();
  // If anything is missing, the quest isn't marked complete at all; there is no partial end.
  if (!game || !game->PlayerTown || !game->Player || !a_quest) return;
  game->PlayerTown->RefreshActiveCitizens(false);
  // The notifications are hidden while the quest changes and rebuilt at the end, when the
  // citizen's next quest is known. Refreshing earlier would still work from the old quest.
  game->PlayerTown->HideTownNotifications();
  game->Player->MarkQuestComplete(*a_quest);
  a_citizen.FindNextQuest(*game);
  game->PlayerTown->RefreshTownNotifications();
}

// --- Gifts of the guild ---

void QorvUICentralizer::UpdateGuildInfo(GuildHandler a_callback) {
  // Queued before the update is requested, so an answer that comes during the request already
  // finds it. Without a callback this only asks for fresh data.
  if (a_callback) m_awaitingUpdatedGuildInfo.push_back(std::move(a_callback));
  if (QorvGuildManager* guilds = QorvGuildManager::Instance()) guilds->ForceGuildInfoUpdate();
}

// The next account may have got gifts before the last one of this account came.
void QorvUICentralizer::ForgetGuild() {
  // The waiting callbacks are dropped without being called.
  m_awaitingUpdatedGuildInfo.clear();
  m_lastDonationTimeSeen = {};
}

static Ref<QorvGuildInfo> LocalGuild() {
  const QorvGuildManager* guilds = QorvGuildManager::Instance();
  return guilds ? guilds->LocalGuildInfo() : nullptr;
}

void QorvUICentralizer::OnGuildInfoRetrieved() {
  const Ref<QorvGuildInfo> guild = LocalGuild();
  // The list is emptied before the callbacks run: one that calls UpdateGuildInfo again goes into
  // the new list and waits for the next answer, and doesn't change the list being walked.
  const std::vector<GuildHandler> waiting = std::exchange(m_awaitingUpdatedGuildInfo, {});
  for (const GuildHandler& callback : waiting) callback(guild.Get());
  // This must come before CheckTokenDonationStatus. Both advance m_lastDonationTimeSeen, but only
  // this one credits the tokens; in the other order the gifts would already count as seen and
  // would not be added to the town.
  CheckForMyTokenRequest();
  CheckTokenDonationStatus();
}

static Ref<TokenRequest> FindMyTokenRequest() {
  const Ref<QorvGuildInfo> guild = LocalGuild();
  if (!guild || guild->ActiveTokenRequests().empty()) return nullptr;
  return guild->FindTokenRequestForPlayer(QorvUserManager::LocalPlayerHandleID());
}

// Without player data this is a default DateTime, and the same holds for a player with no recorded
// access.
static DateTime LastAccess() {
  const PlayerInstance* player = Current::Player();
  const PlayerInfoData* info = player && player->Data ? player->Data->Info.Get() : nullptr;
  return info && info->LastAccessTime ? info->LastAccessTime->AsDateTime() : DateTime();
}

// Since the player was last here, and since the last banner.
bool QorvUICentralizer::IsNew(const TokenDonation& a_donation) const {
  const DateTime time = a_donation.m_donationTime.AsDateTime();
  // Both comparisons are strict, so a gift with exactly the time of the last one seen is not new
  // and isn't credited twice.
  return time > LastAccess() && time > m_lastDonationTimeSeen;
}

void QorvUICentralizer::CheckForMyTokenRequest() {
  const Ref<TokenRequest> request = FindMyTokenRequest();
  const PlayerInstance* player = Current::Player();
  if (request && request->m_data && player && player->Data && player->Data->Town) {
    // A gift may reach the server while its answer is on the way: the next one brings it.
    DateTime newest = m_lastDonationTimeSeen;
    // The bound stays fixed during the loop, and the newest time is gathered aside, so the order
    // of the record doesn't matter. With the last seen at minute 0 and gifts at minutes 7 and 5,
    // both are credited and the newest becomes 7; moving the bound at once would skip the gift of
    // minute 5.
    for (const Ref<TokenDonation>& donation : request->m_data->DonationRecord()) {
      if (!donation || !IsNew(*donation)) continue;
      request->m_data->ModifyTokenAmount(*player->Data->Town, donation->m_amount, nullptr, false);
      newest = std::max(newest, donation->m_donationTime.AsDateTime());
    }
    // Moved on before the routine starts, since that may wait for a tutorial; a guild answer in
    // the meantime would otherwise credit the same gifts again. The old bound goes along for the
    // banner.
    const DateTime since = std::exchange(m_lastDonationTimeSeen, newest);
    if (newest > since) Start(DisplayNewDonations(request, since));
  }
  // Raised even if there is no request or nothing new, so listeners can also clear what they show.
  del_ReceivedTokenRequestUpdate.Raise();
}

// The request is taken by value, because the routine outlives its caller and a reference could
// dangle across the wait. Only the banner waits for the tutorial; the tokens are credited already.
Routine QorvUICentralizer::DisplayNewDonations(Ref<TokenRequest> a_request, DateTime a_since) {
  co_await While([] { return TutorialManager::HasInstance() && TutorialManager::Instance()->ActiveTutorial(); });
  AnnounceDonations(a_request, a_since);
}

// Announces new gifts at once, without waiting for a tutorial and without crediting tokens. Gifts
// that CheckForMyTokenRequest has just handled are no longer new here, so they don't get a second
// banner.
void QorvUICentralizer::CheckTokenDonationStatus() {
  const Ref<TokenRequest> request = FindMyTokenRequest();
  if (!request || !request->m_data) return;
  const std::vector<Ref<TokenDonation>>& donations = request->m_data->DonationRecord();
  DateTime newest = m_lastDonationTimeSeen;
  for (const Ref<TokenDonation>& donation : donations) {
    if (donation && IsNew(*donation)) newest = std::max(newest, donation->m_donationTime.AsDateTime());
  }
  const DateTime since = std::exchange(m_lastDonationTimeSeen, newest);
  if (newest > since) AnnounceDonations(request, since);
}

// Those that came since the last banner, and since the player was last here.
void QorvUICentralizer::AnnounceDonations(const Ref<TokenRequest>& a_request, DateTime a_since) {
  // The later of the two times is the bound. After ForgetGuild the first one is a default value,
  // and the last access then keeps old gifts out of the banner.
  ProgressNotificationManager::Instance()->QueueDonationNotification(a_request, std::max(a_since, LastAccess()), false);
}

// He may have changed to another guild meanwhile.
void QorvUICentralizer::OnNotMemberOfGuildChat() {
  if (!HasInstance() || !GuildManager::Instance()) return;
  // The channel is copied now, because the guild may be another one when the answer arrives.
  const std::string refused = GuildManager::Instance()->GuildMemberChatChannel();
  Instance()->UpdateGuildInfo([refused](QorvGuildInfo* a_guild) {
    // The error is shown only if the fresh guild data still names the refused channel. If the
    // channel is different by then, the refusal concerned an old one and nothing is shown.
    if (!a_guild || a_guild->MemberChatChannel != refused || !ChatHUDView::HasInstance()) return;
    QorvPlatformMessageBox::QorvOK(ChatHUDView::Instance()->ChatError_NotChannelMember);
  });
}

}  // namespace qorv
