// Close friends: each player has a few slots for friends whom he has invited or who have invited him. Victories of both
// fill a shared progress bar, whose rewards each of them can collect. Each reward that is reached also counts for the
// bar over all friends.
//
// A player's slots are stored in the format that the client reads.
#include "server/CloseFriends.h"

#include <algorithm>
#include <span>

#include "foundation/files/Cipher.h"
#include "serialization/json/QSJsonReader.h"
#include "server/GameServer.h"
#include "server/Loot.h"
#include "server/PlayerGame.h"
#include "simulation/economy/rewards/LootRewards.h"
#include "simulation/economy/rewards/LootTableRewards.h"
#include "simulation/economy/safes/CrateData.h"
#include "simulation/economy/safes/SafeManager.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/world/PvPData.h"
#include "simulation/world/events/RewardProgressBarInstance.h"
#include "simulation/world/events/RewardProgressBarTemplate.h"

namespace qorv {
namespace {

using Bar = RewardProgressBarInstance;

// The numbers are stored in the slots as `m_state` and read by the client, so the order must not
// change: Empty is 0, Pending 1 and Filled 2.
enum State { Empty, Pending, Filled };
// Used both to create records and to check indices. Stored records keep the number of slots with
// which they were created, so a larger value here would let Slot reach past the end of their
// arrays.
constexpr int32_t c_slotCount = 4;
constexpr int32_t c_friendBar = 901;  // template ids
constexpr int32_t c_globalBar = 902;
// Sent in place of a slot index to address the bar over all friends. BarOf understands it, while
// FriendSlots::Slot refuses it as out of range.
constexpr int32_t c_globalSlot = -1;

// Builds a separate object from the record by way of JSON text. Changes to it have no effect on
// the record until they are written back with PlayerGame::ToRecord.
Ref<Bar> Read(const Json& a_bar) {
  QSJsonReader reader(a_bar.ToText());
  return New<Bar>(reader);
}

Json NewBar(int32_t a_template) {
  return PlayerGame::ToRecord(New<Bar>(a_template, 0));
}

// The member "isAccepted" is missing here on purpose of the flow: a slot replaced by this one no
// longer counts as accepted.
Json EmptySlot(int32_t a_index) {
  return Json::Object({{"m_handleID", ""},
                       {"m_state", int32_t(Empty)},
                       {"m_inviteExpireTime", 0.0},
                       {"m_rewardProgressBar", NewBar(c_friendBar)},
                       {"m_currencyPool", Json::Object()},
                       {"m_slotIndex", a_index},
                       {"m_inviter", false},
                       {"m_inviteID", ""}});
}

// Keeps nothing but the index. The friend, the invitation, the progress and the uncollected
// currency pool are dropped, so whatever is still needed must be read before.
void Clear(Json& a_slot) {
  a_slot = EmptySlot(Number(a_slot, "m_slotIndex"));
}

// The slots of a player, without expired invitations. Changes must be saved with Store.
class FriendSlots {
 public:
  // Loads the record, or builds a new one in memory if the player has none. Each object holds its
  // own copy of the record: with two objects for one player, the later Store would overwrite the
  // changes of the earlier one.
  FriendSlots(GameServer& a_server, const std::string& a_handle) : m_server(a_server), m_handle(a_handle) {
    const auto rows = a_server.State().Query("select record from close_friends where handle = ?", a_handle);
    if (!rows.empty()) {
      m_record = Json::Parse(rows[0].Text("record"));
      // Expired invitations disappear from the copy in memory at each load, so the other methods
      // never see them. The database keeps them until the next Store.
      RemoveExpired();
      return;
    }
    Json slots = Json::Array();
    for (int32_t i = 0; i < c_slotCount; ++i) slots.Add(EmptySlot(i));
    m_record = Json::Object({{"m_globalProgressBar", NewBar(c_globalBar)},
                             {"m_slots", slots},
                             {"m_benefits", Json::Object()},
                             {"m_completedCloseFriends", Json::Array()},
                             {"m_suspendedCloseFriends", Json::Array()}});
  }
  // Writes the whole record, not only the changed slot. A Refusal thrown before this call
  // therefore leaves the stored data as it was.
  void Store() {
    m_server.State().Execute("insert or replace into close_friends values (?, ?)", m_handle, m_record.ToText());
  }

  // The references and pointers returned by this and the following methods lead into `m_record`.
  // They must not outlive the object.
  Json& At(const char* a_name) { return Player::Member(m_record, a_name); }
  const Json& Record() const { return m_record; }
  std::span<Json> All() { return Player::Items(At("m_slots")); }
  Json& Slot(int32_t a_index) {
    // Also refuses -1, so callers that accept the global bar have to handle it before they come
    // here.
    if (a_index < 0 || a_index >= c_slotCount)
      throw Refusal("BadParameters", "Unknown slot " + std::to_string(a_index) + ".");
    return All()[static_cast<size_t>(a_index)];
  }
  // Returns the slot in which the member has this value, or null.
  Json* Find(const char* a_member, const std::string& a_text) {
    // Looks at the handle or id only, not at the state, so pending slots are found too. An empty
    // text finds nothing; otherwise an invitation without a target would match the first empty
    // slot, whose members are empty as well.
    for (Json& slot : All()) {
      if (!a_text.empty() && TextIn(slot, a_member) == a_text) return &slot;
    }
    return nullptr;
  }
  // Pending slots are not free: an open invitation reserves its place until it is confirmed,
  // cancelled or expired.
  Json* FindFree() {
    for (Json& slot : All()) {
      if (Number(slot, "m_state") == Empty) return &slot;
    }
    return nullptr;
  }

 private:
  // Accepted invitations do not expire: they wait until the inviter's client confirms them.
  void RemoveExpired() {
    for (Json& slot : All()) {
      const bool isOver = slot["m_inviteExpireTime"].AsNumber().value_or(0) < m_server.Milliseconds();
      const bool isAccepted = slot["isAccepted"].AsBool().value_or(false);
      // The state has to be checked as well, because filled slots have an expiry time of 0 and
      // would otherwise count as over.
      if (Number(slot, "m_state") == Pending && isOver && !isAccepted) Clear(slot);
    }
  }

  GameServer& m_server;
  // A copy, because callers also pass handles that they have just read from another record.
  const std::string m_handle;
  Json m_record;
};

// Starts from a cleared slot, so the bar begins at 0, the pool is empty and the id of the
// invitation is gone. The id can then no longer be used to cancel or confirm.
void Fill(Json& a_slot, const std::string& a_friend, bool a_isInviter) {
  Clear(a_slot);
  a_slot.Set("m_state", int32_t(Filled));
  a_slot.Set("m_handleID", a_friend);
  a_slot.Set("m_inviter", a_isInviter);
}

// --- Invitations ---

// If there is no target, the client creates a link with the id, which invites somebody who does not play yet.
Json Invite(ServerCall& a_call) {
  const std::string target = a_call.Text("a_inviteTargetID");
  // An empty target is allowed for links and skips the lookup. The check for existing friends
  // below finds nothing for it either, so several links can be open at once in different slots.
  if (!target.empty()) a_call.server.RequirePlayer(target);
  if (target == a_call.Caller().handle) throw Refusal("BadParameters", "Players cannot invite themselves.");
  FriendSlots own(a_call.server, a_call.Caller().handle);
  if (own.Find("m_handleID", target)) throw Refusal("AlreadyCloseFriend", "The players are already close friends.");
  Json& slot = own.Slot(a_call.Int("a_slotIndex"));
  if (Number(slot, "m_state") != Empty) throw Refusal("CloseFriendSlotsFull", "The slot is not empty.");
  const std::string id = Cipher::NewGuid();
  slot.Set("m_state", int32_t(Pending));
  slot.Set("m_handleID", target);
  slot.Set("m_inviter", true);
  slot.Set("m_inviteID", id);
  // The time is absolute, in milliseconds: 7 days add 604,800,000 to the current time.
  slot.Set("m_inviteExpireTime", a_call.server.Milliseconds() + TimeSpan::FromDays(7).TotalMilliseconds());
  // The slot is reserved from here on. All refusals come before, so a failed request takes no
  // slot.
  own.Store();
  a_call.statusMessage = id;
  return Json::Object({{"m_ID", id}});
}

// Returns the slot that was reserved for the invitation.
Json& FindInvitation(FriendSlots& a_inviter, const std::string& a_id) {
  // Ids of expired invitations are refused as well, since loading the inviter's slots has already
  // removed them.
  Json* slot = a_inviter.Find("m_inviteID", a_id);
  if (!slot) throw Refusal("InvalidCFInvite", "There is no such invitation.");
  return *slot;
}

// The inviter's client is notified by mail and confirms the friendship.
Json Accept(ServerCall& a_call) {
  // Checks both players but changes only the inviter's slot, which is marked as accepted. The
  // slots of the caller are filled later by Confirm. If the call is repeated before that, it
  // passes the checks again, stores the same values and sends another mail.
  const Player& inviter = a_call.server.RequirePlayer(a_call.Text("a_inviteSourceID"));
  const std::string self = a_call.Caller().handle;
  if (inviter.handle == self) throw Refusal("InvalidCFInvite", "Players cannot invite themselves.");
  FriendSlots friendSlots(a_call.server, inviter.handle);
  Json& slot = FindInvitation(friendSlots, a_call.Text("a_inviteID"));
  const std::string target = TextIn(slot, "m_handleID");
  if (!target.empty() && target != self) throw Refusal("InvalidCFInvite", "Another player was invited.");
  // Only for links. For an invitation with a target, the search would find the reserved slot
  // itself, which already has the caller's handle.
  if (target.empty() && friendSlots.Find("m_handleID", self))
    throw Refusal("AlreadyCloseFriend", "The players are already close friends.");
  FriendSlots own(a_call.server, self);
  const Json* held = own.Find("m_handleID", inviter.handle);  // the inviter may already have finished this friendship
  if (held && Number(*held, "m_state") == Filled)
    throw Refusal("AlreadyCloseFriend", "The players are already close friends.");
  // If the caller has a pending invitation to the inviter, no free slot is needed, because Confirm
  // reuses that one.
  if (!held && !own.FindFree()) throw Refusal("CloseFriendSlotsFull", "The player has no empty slot.");
  // For a link, this is the moment at which the invitation is bound to a player. Confirm compares
  // this handle with the one it receives.
  slot.Set("m_handleID", self);
  slot.Set("isAccepted", true);  // used by the server only
  // Stored before the mail is sent, so that the inviter's client finds the accepted state when it
  // reacts.
  friendSlots.Store();
  a_call.server.Notify(inviter.handle, "CloseFriendInviteConfirmation",
                       Json::Object({{"CloseFriendInviteTarget", self}, {"CloseFriendInviteID", slot["m_inviteID"]}}));
  return "";
}

// If the friend has filled all slots meanwhile, the invitation ends.
Json Confirm(ServerCall& a_call) {
  const std::string self = a_call.Caller().handle;
  const std::string other = a_call.server.RequirePlayer(a_call.Text("a_inviteTargetID")).handle;
  FriendSlots own(a_call.server, self);
  Json& slot = FindInvitation(own, a_call.Text("a_inviteID"));
  // The handle alone is not enough: a player who was invited by name is already in the slot before
  // he has accepted.
  if (TextIn(slot, "m_handleID") != other || !slot["isAccepted"].AsBool().value_or(false)) {
    throw Refusal("InvalidCFInvite", "The invitation was not accepted.");
  }
  FriendSlots theirs(a_call.server, other);
  // Reusing the slot of a mutual invitation keeps the friend from occupying two slots with the
  // same player. The invitation it held ends, because Fill replaces the slot.
  Json* theirSlot = theirs.Find("m_handleID", self);  // in case they have invited each other
  if (!theirSlot) theirSlot = theirs.FindFree();
  if (!theirSlot) {
    // Releases the inviter's reserved slot. An accepted invitation does not expire, so it would
    // otherwise stay there until it is cancelled.
    Clear(slot);
    own.Store();
    return "";
  }
  Fill(slot, other, true);
  Fill(*theirSlot, self, false);
  own.Store();
  theirs.Store();
  return "";
}

Json Cancel(ServerCall& a_call) {
  FriendSlots own(a_call.server, a_call.Caller().handle);
  // Filled slots cannot be cleared this way, since their invitation id is empty and Find ignores
  // empty texts.
  Clear(FindInvitation(own, a_call.Text("a_inviteID")));
  own.Store();
  return "";
}

// Tells the receiver about a crate and names the friend it comes from. Used for daily benefits and
// for rewards left over when a friendship ends.
void SendSafe(GameServer& a_server, const std::string& a_receiver, const std::string& a_sender, int32_t a_safe) {
  a_server.Notify(a_receiver, "CloseFriendLootBenefit",
                  Json::Object({{"LootBenefits", a_safe}, {"BenefitSender", a_sender}}));
}

Json Remove(ServerCall& a_call) {
  if (!CloseFriends::EndFriendship(a_call.server, a_call.Caller().handle, a_call.Text("a_friendID"))) {
    throw Refusal("BadParameters", "The players are not close friends.");
  }
  return "";
}

// --- Data for the client ---

Json Describe(GameServer& a_server, const Player& a_player) {
  FriendSlots friendSlots(a_server, a_player.handle);
  // Saves a newly built record and the removal of expired invitations, even though this call only
  // reads otherwise.
  friendSlots.Store();
  // Works on a copy, so that the members added for the client below are not stored. Names, levels
  // and ranks are looked up anew each time and cannot become outdated in the record.
  Json record = friendSlots.Record();
  Json free = Json::Array();
  for (Json& slot : Player::Items(Player::Member(record, "m_slots"))) {
    // The flag is for the server only and must not reach the client.
    slot.Remove("isAccepted");
    if (Number(slot, "m_state") == Empty) free.Add(slot["m_slotIndex"]);
    const Player* other = a_server.FindByHandle(TextIn(slot, "m_handleID"));
    slot.Set("m_townName", other ? other->name : "");
    slot.Set("m_townLevel", other ? other->Level() : 0);
    slot.Set("m_pvpRank", other ? other->Band() : 0);
  }
  record.Set("m_emptySlotIndices", free);
  return record;
}

Json GetData(ServerCall& a_call) {
  return Describe(a_call.server, a_call.Caller());
}
Json GetDataOf(ServerCall& a_call) {
  return Describe(a_call.server, a_call.server.RequirePlayer(a_call.Text("a_playerID")));
}

// --- Progress bars ---

Json& BarOf(FriendSlots& a_friendSlots, int32_t a_slot) {
  return a_slot == c_globalSlot ? a_friendSlots.At("m_globalProgressBar")
                                : Player::Member(a_friendSlots.Slot(a_slot), "m_rewardProgressBar");
}

// Adds points and completes the breakpoints that they reach. Returns the number of newly completed ones. Collected
// breakpoints stay unchanged.
int32_t Advance(Json& a_bar, int32_t a_amount) {
  const Ref<Bar> bar = Read(a_bar);
  const RewardProgressBarTemplate* kind = bar->Template();
  if (!kind) return 0;
  // Adds in 64 bits, because the sum of two 32-bit numbers may overflow. The clamp then keeps it
  // within the bar: 4 + 3 with a maximum of 5 gives 5.
  const int64_t wanted = int64_t{bar->Progress()} + a_amount;
  const auto progress = static_cast<int32_t>(std::clamp<int64_t>(wanted, 0, kind->GetMaximumProgress()));
  Bar::States states;
  int32_t reached = 0;
  for (int32_t i = 0; i < bar->BreakpointCount(); ++i) {
    const bool isReached = kind->m_breakpoints[static_cast<size_t>(i)]->m_value <= progress;
    const auto old = bar->GetBreakpointState(i);
    // Only breakpoints not yet completed can change. With breakpoints at 2 and 5, a step from 3 to
    // 5 completes the second and returns 1; the first was completed before and is not counted
    // again. A negative amount lowers the progress but takes no completed breakpoint back.
    const bool isNew = old == Bar::BreakpointState::NotComplete && isReached;
    states.push_back(isNew ? Bar::BreakpointState::Complete : old);
    reached += isNew;
  }
  a_bar = PlayerGame::ToRecord(New<Bar>(bar->TemplateID(), progress, states));
  return reached;
}

// Each breakpoint newly completed on the friend's bar is worth one point on the global bar. The
// slot must belong to the given slots, and the caller has to store them.
void AdvanceFriend(FriendSlots& a_friendSlots, Json& a_slot, int32_t a_amount) {
  const int32_t medals = Advance(Player::Member(a_slot, "m_rewardProgressBar"), a_amount);
  if (medals > 0) Advance(a_friendSlots.At("m_globalProgressBar"), medals);
}

Json AdvanceSlot(ServerCall& a_call) {
  FriendSlots own(a_call.server, a_call.Caller().handle);
  const int32_t slot = a_call.Int("a_slotIndex");
  const int32_t amount = a_call.Int("a_amount");
  // The global slot must be tested first, because Slot refuses its index.
  if (slot != c_globalSlot && Number(own.Slot(slot), "m_state") != Filled) {
    throw Refusal("BadParameters", "There is no friend in the slot.");
  }
  // The cast gives both branches the type void, as the conditional operator requires here; the
  // count returned for the global bar is not needed.
  slot == c_globalSlot ? static_cast<void>(Advance(BarOf(own, slot), amount))
                       : AdvanceFriend(own, own.Slot(slot), amount);
  own.Store();
  return "";
}

// Once all rewards are collected, the friendship is complete and its slot becomes free.
void CompleteIfDone(FriendSlots& a_friendSlots, int32_t a_slot) {
  if (a_slot == c_globalSlot || !Read(BarOf(a_friendSlots, a_slot))->HasCollectedAllRewards()) return;
  // The handle must be added before Clear, which empties it. Only this player's slot becomes free:
  // the friend keeps his until he has collected his own rewards. The global bar is never replaced.
  a_friendSlots.At("m_completedCloseFriends").Add(a_friendSlots.Slot(a_slot)["m_handleID"]);
  Clear(a_friendSlots.Slot(a_slot));
}

Json CollectReward(ServerCall& a_call) {
  const int32_t slot = a_call.Int("a_slotIndex");
  const int32_t index = a_call.Int("a_breakpointIndex");
  FriendSlots own(a_call.server, a_call.Caller().handle);
  Json& record = BarOf(own, slot);
  const Ref<Bar> bar = Read(record);
  // Requires exactly Complete, so a breakpoint that has been collected already pays nothing a
  // second time.
  if (!bar->Template() || bar->GetBreakpointState(index) != Bar::BreakpointState::Complete) {
    throw Refusal("BadParameters", "There is no reward to collect.");
  }
  PlayerGame game(a_call.server, a_call.Caller());
  Json rewards = Json::Array();
  Json ids = Json::Array();
  for (const int32_t id : bar->Template()->m_breakpoints[static_cast<size_t>(index)]->m_rewardIDs) {
    const SafeTemplate* safe = SafeManager::Find(id);
    // Ids without a template are skipped in both lists, which keeps rewards and ids parallel. The
    // breakpoint still becomes collected.
    if (!safe) continue;
    // The contents depend on the player's band at the time of collecting, not when the breakpoint
    // was reached.
    const CrateData crate(*safe, game.Data().PvP->CurrentBandID());
    const Ref<LootTableRewards> rolled = Loot::Roll(game, *safe, *crate.AmountsTemplate());
    rewards.Add(PlayerGame::ToRecord(rolled));
    ids.Add(id);
    Loot::Grant(game, *rolled);
  }
  game.Store();
  bar->SetBreakpointCollected(index, nullptr);
  // Must come before CompleteIfDone, which reads the bar from the record again. That call may
  // replace the slot, so `record` is not used after it.
  record = PlayerGame::ToRecord(bar);
  CompleteIfDone(own, slot);
  own.Store();
  return Json::Object({{"m_rewards", rewards}, {"m_rewardIDs", ids}});
}

// Returns the collected amounts by resource name.
Json CollectPool(ServerCall& a_call) {
  FriendSlots own(a_call.server, a_call.Caller().handle);
  Json& pool = Player::Member(own.Slot(a_call.Int("a_slotIndex")), "m_currencyPool");
  // A copy, because `pool` refers to the record and is emptied on the next line. The loop and the
  // response need the amounts.
  const Json collected = pool;
  pool = Json::Object();
  for (const JsonMember& resource : collected.Members()) {
    a_call.Caller().Add(resource.name, resource.value.AsInt64().value_or(0));
  }
  own.Store();
  return collected;
}

Json NotifyAccepted(ServerCall& a_call) {
  a_call.server.Notify(a_call.server.RequirePlayer(a_call.Text("a_friendID")).handle, "CloseFriendAcceptInvitePN",
                       Json::Object());
  return "";
}
Json NotifyFriendRequest(ServerCall& a_call) {
  a_call.server.Notify(a_call.server.RequirePlayer(a_call.Text("a_receiverId")).handle, "FriendRequestReceivedPN",
                       Json::Object());
  return "";
}

// --- Benefits: the first victory of each day gives every close friend a crate, which improves until there is a day
// without a victory ---

constexpr const char* c_benefit = "1";
// Indexed by the step in the chain: 21 on the first day, 22 on the second and 23 from the third
// on.
constexpr int32_t c_crates[] = {21, 22, 23};

void ShareVictory(GameServer& a_server, FriendSlots& a_own, const std::string& a_winner) {
  constexpr auto c_lastStep = static_cast<int32_t>(std::size(c_crates)) - 1;
  Json& benefit = Player::Member(a_own.At("m_benefits"), c_benefit);
  const double reset = benefit["m_chainResetTime"].AsNumber().value_or(0);
  // The stored reset time is the end of the day after the last shared victory. After a victory on
  // day 1 it is the end of day 2: another victory on day 1 returns early, one on day 2 continues
  // the chain, and one on day 3 finds it in the past and starts again at step 0.
  const auto tomorrow = static_cast<double>(a_server.DayEnd().ToUnixMilliseconds());
  const double next = tomorrow + TimeSpan::FromDays(1).TotalMilliseconds();
  if (reset >= next) return;  // already shared today
  // The last step is kept for as long as the chain lasts, so the index stays within `c_crates`. A
  // player without an entry has a reset time of 0 and begins at step 0.
  const int32_t step = reset < tomorrow ? 0 : std::min(Number(benefit, "m_chainIndex") + 1, c_lastStep);
  benefit = Json::Object({{"m_completionCount", Number(benefit, "m_completionCount") + 1},
                          {"m_chainIndex", step},
                          {"m_chainResetTime", next}});
  for (const Json& slot : a_own.All()) {
    if (Number(slot, "m_state") == Filled) SendSafe(a_server, TextIn(slot, "m_handleID"), a_winner, c_crates[step]);
  }
}

}  // namespace

void CloseFriends::AddVictory(GameServer& a_server, const std::string& a_winner) {
  constexpr int32_t c_points = 1;
  constexpr int64_t c_gold = 5;
  // Both sides gain points, but the gold goes only into the friend's pool, where he collects it
  // with CollectPool. The winner's record stays loaded during the loop and is stored once at the
  // end.
  FriendSlots own(a_server, a_winner);
  bool hasFriends = false;
  for (Json& slot : own.All()) {
    if (Number(slot, "m_state") != Filled) continue;
    hasFriends = true;
    AdvanceFriend(own, slot, c_points);
    FriendSlots theirs(a_server, TextIn(slot, "m_handleID"));
    Json* mirror = theirs.Find("m_handleID", a_winner);
    // The friend may have completed his side and freed the slot already. The winner's own bar has
    // advanced nevertheless.
    if (!mirror) continue;
    AdvanceFriend(theirs, *mirror, c_points);
    Json& pool = Player::Member(*mirror, "m_currencyPool");
    pool.Set("GOLD", pool["GOLD"].AsInt64().value_or(0) + c_gold);
    theirs.Store();
  }
  // Without friends nothing has changed, and the day's benefit is not used up.
  if (!hasFriends) return;
  ShareVictory(a_server, own, a_winner);
  own.Store();
}

bool CloseFriends::EndFriendship(GameServer& a_server, const std::string& a_one, const std::string& a_other) {
  if (!IsInSlotOf(a_server, a_other, a_one)) return false;
  // Does the same for both sides, each with its own record. A side without the slot is skipped,
  // for example after it has completed the friendship.
  for (const auto& [who, whom] : {std::pair(a_one, a_other), std::pair(a_other, a_one)}) {
    FriendSlots friendSlots(a_server, who);
    Json* slot = friendSlots.Find("m_handleID", whom);
    if (!slot) continue;
    const Ref<Bar> bar = Read((*slot)["m_rewardProgressBar"]);
    int32_t medals = 0;
    for (int32_t i = 0; i < bar->BreakpointCount(); ++i) {
      const Bar::BreakpointState state = bar->GetBreakpointState(i);
      // Counts collected breakpoints too, while only those completed but not collected are sent as
      // crates below. The slot is about to be cleared, so these rewards could not be collected
      // later.
      medals += state != Bar::BreakpointState::NotComplete;
      if (state != Bar::BreakpointState::Complete) continue;
      for (const int32_t safe : bar->Template()->m_breakpoints[static_cast<size_t>(i)]->m_rewardIDs) {
        SendSafe(a_server, who, whom, safe);
      }
    }
    Json former = Json::Array();
    // Merges an earlier friendship with the same player into a single entry: 2 medals from before
    // and 3 from now give one entry with 5. The list is built anew, because the old one is being
    // read.
    for (const Json& one : friendSlots.Record()["m_suspendedCloseFriends"].Items()) {
      const bool isHe = TextIn(one, "m_handleID") == whom;
      if (isHe) medals += Number(one, "m_medalCount");
      if (!isHe) former.Add(one);
    }
    former.Add(Json::Object({{"m_handleID", whom}, {"m_medalCount", medals}}));
    friendSlots.At("m_suspendedCloseFriends") = former;
    Clear(*slot);
    friendSlots.Store();
  }
  return true;
}

bool CloseFriends::IsInSlotOf(GameServer& a_server, const std::string& a_friend, const std::string& a_player) {
  // The temporary object ends with this expression, so the pointer may be compared with null but
  // not kept.
  return FriendSlots(a_server, a_player).Find("m_handleID", a_friend) != nullptr;
}

void AddCloseFriendCalls(GameServer::Calls& a_game) {
  const std::pair<const char*, GameServer::Call> calls[] = {
      {"AcceptCloseFriendInvite", &Accept}, {"AdvanceSlotProgressBar", &AdvanceSlot},
      {"CancelCloseFriendInvite", &Cancel}, {"CollectPooledCurrencyFromSlot", &CollectPool},
      {"CollectReward", &CollectReward},    {"ConfirmCloseFriendInvite", &Confirm},
      {"GetCloseFriendsData", &GetData},    {"GetCloseFriendsDataForPlayer", &GetDataOf},
      {"InviteCloseFriend", &Invite},       {"NotifyNormalFriendRequest", &NotifyFriendRequest},
      {"RemoveCloseFriend", &Remove},       {"SendCloseFriendAcceptInvitePN", &NotifyAccepted},
  };
  // The table holds the short names; the key for Accept, for example, becomes
  // "CloseFriendsAPI/AcceptCloseFriendInvite".
  for (const auto& [name, call] : calls) a_game["CloseFriendsAPI/" + std::string(name)] = call;
}

}  // namespace qorv
