#include "console/commands/CloseFriendCommands.h"

#include <functional>
#include <optional>
#include <utility>
#include <vector>

#include "console/CSR.h"
#include "console/CSRCommands.h"
#include "console/commands/ConsoleGame.h"
#include "console/commands/DescribeCommand.h"
#include "foundation/ids/GUID.h"
#include "foundation/text/Fill.h"
#include "localisation/LocalizationText.h"
#include "services/friends/CloseFriendsDisplayData.h"
#include "services/friends/CloseFriendsManager.h"
#include "services/friends/PlayerHandle.h"
#include "simulation/economy/rewards/LootTableRewards.h"
#include "simulation/world/events/RewardProgressBarInstance.h"

namespace qorv {

QORV_DESCRIBE(CloseFriendCommands) {
  Command(type, "InviteCloseFriend", &Self::InviteCloseFriend)
      .Parameter("a_inviteTargetName")
      .Parameter("a_slotIndex")
      .Parameter("a_isNewUser");
  Command(type, "AcceptCloseFriendInvite", &Self::AcceptCloseFriendInvite)
      .Parameter("a_inviteSourceName")
      .Parameter("a_inviteID");
  Command(type, "CancelCloseFriendInvite", &Self::CancelCloseFriendInvite).Parameter("a_inviteID");
  Command(type, "RemoveCloseFriend", &Self::RemoveCloseFriend).Parameter("a_friendName");
  Command(type, "SendCloseFriendNotification", &Self::SendCloseFriendNotification).Parameter("a_friendID");
  Command(type, "CollectCloseFriendReward", &Self::CollectCloseFriendReward)
      .Parameter("a_slotIndex")
      .Parameter("a_breakpointIndex");
  Command(type, "CollectCurrencyFromCloseFriendPool", &Self::CollectCurrencyFromCloseFriendPool)
      .Parameter("a_slotIndex");
  Command(type, "DisplayCloseFriendsData", &Self::DisplayCloseFriendsData);
  Command(type, "DisplayCloseFriendsDataForPlayer", &Self::DisplayCloseFriendsDataForPlayer).Parameter("a_playerName");
  Command(type, "AdvanceCloseFriendSlotProgressBar", &Self::AdvanceCloseFriendSlotProgressBar)
      .Parameter("a_slotIndex")
      .Parameter("a_amount");
}

static CloseFriendsManager& Friends() {
  ConsoleGame::Player();
  return *Ref(CloseFriendsManager::Instance());
}

// Calls a_onFound with the handle id of the player. If there is no such player, only prints an error.
static void Find(const std::string& a_name, std::function<void(const std::string&)> a_onFound) {
  Friends();
  const auto onLoaded =
      [a_name, a_onFound = std::move(a_onFound)](const std::optional<std::vector<Ref<PlayerHandle>>>& a_handles) {
        const Ref<PlayerHandle> first = a_handles && !a_handles->empty() ? a_handles->front() : nullptr;
        if (!first) return CSR::Error("Found no player by the name " + a_name);
        a_onFound(first->id());
      };
  PlayerHandle::LoadPlayerHandlesByHandleName({a_name}, onLoaded);
}

// PrintStatus and Fail return callbacks that print a_text. The console does not show the error messages of the service.
static CloseFriendsManager::Done PrintStatus(std::string a_text) {
  return [text = std::move(a_text)] { CSR::Status(text); };
}
static CloseFriendsManager::Error Fail(std::string a_text) {
  return [text = std::move(a_text)](const std::string&) { CSR::Error(text); };
}

// --- Invitations and friends ---

void CloseFriendCommands::InviteCloseFriend(const std::string& a_inviteTargetName, int32_t a_slotIndex,
                                            bool a_isNewUser) {
  Find(a_inviteTargetName, [=](const std::string& a_id) {
    const auto onInvited = [a_id](const GUID& a_invite) {
      CSR::Status(Fill("Successfully sent invite to: {0} inviteID: {1}", a_id, a_invite.ToString()));
    };
    Friends().InviteCloseFriend(a_id, a_slotIndex, a_isNewUser, onInvited,
                                [a_id] { CSR::Error("Failed to send invite to: " + a_id); });
  });
}
void CloseFriendCommands::AcceptCloseFriendInvite(const std::string& a_inviteSourceName,
                                                  const std::string& a_inviteID) {
  Find(a_inviteSourceName, [a_inviteID](const std::string& a_id) {
    Friends().AcceptCloseFriendInvite(a_id, a_inviteID, PrintStatus("Successfully accepted invite from: " + a_id),
                                      Fail("Failed to accept invite from: " + a_id));
  });
}
void CloseFriendCommands::CancelCloseFriendInvite(const std::string& a_inviteID) {
  GUID id;
  if (!GUID::TryParse(a_inviteID, id)) return CSR::Error(Fill("{0} is not a valid GUID", a_inviteID));
  Friends().CancelCloseFriendInvite(a_inviteID, PrintStatus("Successfully cancelled invite ID: " + a_inviteID),
                                    Fail("Failed to cancel invite ID: " + a_inviteID));
}
void CloseFriendCommands::RemoveCloseFriend(const std::string& a_friendName) {
  Find(a_friendName, [](const std::string& a_id) {
    Friends().RemoveCloseFriend(a_id, PrintStatus(Fill("Successfully removed {0} from close friend slot", a_id)),
                                Fail(Fill("Failed to remove {0} from close friend slot", a_id)));
  });
}
void CloseFriendCommands::SendCloseFriendNotification(const std::string& a_friendID) {
  Friends().SendCloseFriendAcceptInvitePN(
      a_friendID, PrintStatus("Successfully sent close friend notification to friend: " + a_friendID),
      Fail("Failed to send close friend notification to friend: " + a_friendID));
}

// --- Rewards ---

void CloseFriendCommands::CollectCloseFriendReward(int32_t a_slotIndex, int32_t a_breakpointIndex) {
  const auto onDone = [](const CloseFriendsManager::Rewards& a_rewards) {
    CSR::Status(Fill("Successfully collected rewards.  Count={0}", a_rewards.size()));
  };
  Friends().CollectReward(a_slotIndex, a_breakpointIndex, onDone, [=](const Ref<LocalizationText>&) {
    CSR::Error(Fill("Failed to collect rewards for {0} {1}", a_slotIndex, a_breakpointIndex));
  });
}
void CloseFriendCommands::CollectCurrencyFromCloseFriendPool(int32_t a_slotIndex) {
  const auto onDone = [](const CloseFriendsManager::Resources& a_collected) {
    for (const auto& [type, amount] : a_collected) {
      CSR::Status(Fill("Collected {0} {1}", Value(type).ToText(), amount));
    }
  };
  Friends().CollectPooledCurrencyFromSlot(a_slotIndex, onDone,
                                          Fail(Fill("failed to collect currency from slot: {0}", a_slotIndex)));
}
void CloseFriendCommands::AdvanceCloseFriendSlotProgressBar(int32_t a_slotIndex, int32_t a_amount) {
  Friends().AdvanceSlotProgressBar(
      a_slotIndex, a_amount,
      PrintStatus(Fill("Successfully advanced progress bar for slot {0} by {1}", a_slotIndex, a_amount)),
      Fail(Fill("failed to advance progress bar for slot{0}", a_slotIndex)));
}

// --- Current state ---

static std::string TextOf(const Ref<RewardProgressBarInstance>& a_bar) {
  return a_bar ? a_bar->ToString() : "";
}

static void LogSlot(const SlotDisplayData& a_slot) {
  using State = Enums::CloseFriendSlotState;
  CSR::Status("<====== BEGIN SLOT ======>");
  CSR::Status("FriendID: " + a_slot.m_handleID);
  CSR::Status("STATE: " + Value(a_slot.m_state).ToText());
  if (a_slot.m_state == State::Pending) {
    CSR::Status(Fill("Expire Time: {0}", a_slot.m_inviteExpireTime.AsDateTime()));
  }
  CSR::Status("Progress Bar: " + TextOf(a_slot.m_rewardProgressBar));
  if (a_slot.m_state == State::Filled) {
    for (const auto& [type, amount] : a_slot.m_currencyPool) {
      CSR::Status(Fill("{0} Pool Amount {1}", Value(type).ToText(), amount));
    }
  }
  if (a_slot.m_state != State::Pending) {
    CSR::Status("Town Name: " + a_slot.m_townName);
    CSR::Status(Fill("Town Level: {0}", a_slot.m_townLevel));
    CSR::Status(Fill("PVP Rank: {0}", a_slot.m_pvpRank));
  }
  CSR::Status("<====== END   SLOT ======>");
}

static void LogCloseFriendsData(const Ref<CloseFriendsDisplayData>& a_data) {
  CSR::Status("Global ProgressBar: " + TextOf(a_data->m_globalProgressBar));
  CSR::Status(Fill("Benefit count: {0}", a_data->m_benefits.size()));
  for (const auto& [id, benefit] : a_data->m_benefits) {
    CSR::Status(Fill("ID: {0} STATE: {1}", id, benefit ? benefit->ToString() : ""));
  }
  const auto list = [](const auto& a_items) { return CSRCommands::ListAsCommaSeparatedString(a_items); };
  CSR::Status("Empty FriendSlots: " + list(a_data->m_emptySlotIndices));
  CSR::Status("Completed FriendSlots: " + list(a_data->m_completedCloseFriends));
  CSR::Status("Suspended FriendSlots: " + list(a_data->m_suspendedCloseFriends));
  for (const Ref<SlotDisplayData>& slot : a_data->m_slots) LogSlot(*slot);
}

void CloseFriendCommands::DisplayCloseFriendsData() {
  Friends().GetCloseFriendsData(&LogCloseFriendsData, Fail("Failed to retrieve close friends data"));
}
void CloseFriendCommands::DisplayCloseFriendsDataForPlayer(const std::string& a_playerName) {
  Find(a_playerName, [](const std::string& a_id) {
    Friends().GetCloseFriendsDataForPlayer(a_id, &LogCloseFriendsData, Fail("Failed to retrieve close friends data"));
  });
}

}  // namespace qorv
