/*
 * Adds, unlocks and opens safes and reports what they contain. Single safes go through Open, which
 * builds a safe for the current band and asks for its rewards without using a locksmith slot.
 * OpenAlotOfSafes splits an amount over four kinds of safe and runs a routine that opens them one
 * after another; the callback of each adds its rewards to a shared Loot object, which is printed
 * and logged at the end. GetSafeReport opens one crate and lists its rolls beside the loot tables
 * they came from.
 */
#include "console/commands/SafeCommands.h"

#include <algorithm>
#include <string>
#include <utility>
#include <vector>

#include "console/CSR.h"
#include "console/CSRCommands.h"
#include "console/commands/ConsoleGame.h"
#include "console/commands/DescribeCommand.h"
#include "foundation/files/Files.h"
#include "foundation/files/Folders.h"
#include "foundation/text/Fill.h"
#include "localisation/LocalizationText.h"
#include "net/server_actions/CSRActions.h"
#include "simulation/economy/currency/PurchaseInfo.h"
#include "simulation/economy/currency/TransactionID.h"
#include "simulation/economy/rewards/LootManager.h"
#include "simulation/economy/rewards/LootRewards.h"
#include "simulation/economy/rules/GameEventParticipant.h"
#include "simulation/economy/safes/Locksmith.h"
#include "simulation/economy/safes/SafeManager.h"
#include "simulation/game/GameInstance.h"
#include "simulation/game/SyncedTimer.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/town/buildings/BuildingManager.h"
#include "simulation/units/TowerDataTemplate.h"
#include "simulation/units/UnitManager.h"
#include "simulation/units/UnitTemplate.h"
#include "simulation/world/PvPData.h"
#include "ui/hud/TownHUDUI.h"

namespace qorv {

QORV_DESCRIBE(SafeCommands) {
  Command(type, "UnlockSafe", &Self::UnlockSafe);
  Command(type, "AddAndOpenSafe", &Self::AddAndOpenSafe, "AddAndOpenSafe <safeID> <amount>")
      .Parameter("a_id", 1)
      .Parameter("a_amount", 1);
  // The method has two overloads, so the cast is needed to pick the one that takes just the
  // amount.
  Command(type, "OpenAlotOfSafes", static_cast<void (*)(int32_t)>(&Self::OpenAlotOfSafes),
          "Opens <amount> of PvP safes distributed across common, rare, bigrare, and epic")
      .Parameter("a_amount");
  Command(type, "AddSafe", &Self::AddSafe, "AddSafe <safeID>").Parameter("a_id", 1);
  Command(type, "GetSurvivalSafe", &Self::GetSurvivalSafe);
  // The value -1 lies outside the ranks that GetSafeReport accepts, so where the rank matters it
  // leads to the error message and rank 1.
  Command(type, "GetSafeReport", &Self::GetSafeReport, "GetSafeReport <SafeID> <PvP>")
      .Parameter("a_safeID")
      .Parameter("a_pvpRank", -1);
}

static Ref<SafeTemplate> FindSafe(int32_t a_id) {
  return SafeManager::Get().GetSafeTemplate(a_id);
}
// Reads the band anew on each call, so a change made by SetPvPBand applies to the next safe.
static int32_t CurrentBand() {
  return ConsoleGame::Data().PvP->CurrentBandID();
}

void SafeCommands::Open(int32_t a_id, const std::function<void(const LootTableRewards*)>& a_onRewards) {
  const auto safe = New<SafeData>(*FindSafe(a_id), CurrentBand());
  // Location None and slot -1 mark a safe that is not stored anywhere.
  safe->GetRewards(CrateData::StorageLocation::None, -1, a_onRewards);
}

// Finishes the safes that are being unlocked at the moment; safes that have not been started stay
// locked.
void SafeCommands::UnlockSafe() {
  const Ref<Locksmith> locksmith = ConsoleGame::Info().Locksmith;
  ConsoleGame::Send<CSRUnlockSafesAction>();
  for (int32_t slot = 0; slot < locksmith->MaxCapacity(); ++slot) {
    const SafeData* safe = locksmith->GetSafe(slot);
    // Empty slots yield null and are passed over. The timer is touched only if the safe is
    // unlocking.
    if (safe && safe->IsUnlocking()) safe->UnlockTimer->ForceComplete();
  }
}

void SafeCommands::AddAndOpenSafe(int32_t a_id, int32_t a_amount) {
  // Requests the safes in a row without waiting for their rewards, in contrast to OpenAlotOfSafes.
  // An amount of 0 or less opens none.
  for (int32_t i = 0; i < a_amount; ++i) Open(a_id, nullptr);
}

// Grants the safe locally first and informs the server after that has worked.
void SafeCommands::AddSafe(int32_t a_id) {
  if (!FindSafe(a_id)) return CSR::Error(Fill(" {0} is an invalid template id for a safe", a_id));
  const Ref<PurchaseInfo> booking = ConsoleGame::CreatePurchaseInfo("CSR", Fill("CSR Add SafeID:{0}", a_id));
  // Gives this grant its own transaction ID before the booking is attached to the event, so the
  // event carries the complete record.
  booking->transactionReferenceNumber = GenerateTransactionID();
  const auto event = New<GameEventParticipant>(&ConsoleGame::Game());
  event->AddData(New<LootTablePurchaseData>(booking));
  const auto reward = New<SafeReward>(a_id);
  reward->GrantReward(*event);
  // The flag is read after GrantReward, when the outcome is known. Returning here keeps the action
  // from being sent for a safe that found no slot.
  if (reward->IsLost) return CSR::Error(Fill("The locksmith is full. Safe {0} was not added.", a_id));
  Ref(TownHUDUI::Instance())->RefreshLocksmith();
  const auto action = New<CSRAddSafeAction>();
  action->m_safeID = a_id;
  ConsoleGame::Send(action);
}

void SafeCommands::GetSurvivalSafe() {
  // The timer is fetched before the action is sent and completed afterwards, so the local check
  // below finds it finished.
  const Ref<SyncedTimer> timer = ConsoleGame::Data().PvP->NextReportTimer();
  ConsoleGame::Send<CSRGetSurvivalDataSafeAction>();
  if (timer) timer->ForceComplete();  // null if no reward is due
  Ref(TownHUDUI::Instance())->CheckSurvivalSafes();
}

// --- Opening many safes ---

namespace {

// Sums of amounts by id, in the order in which the ids were added.
class Totals {
 public:
  // After Add(7, 2), Add(3, 1) and Add(7, 5) the list holds 7 with 7 and 3 with 1. The search is
  // linear, which suits a small number of different IDs.
  void Add(int32_t a_id, int32_t a_amount) {
    auto found = std::ranges::find(m_amounts, a_id, &std::pair<int32_t, int32_t>::first);
    // An insertion can move the elements, so the iterator is replaced by the one that insert
    // returns before it is used below.
    if (found == m_amounts.end()) found = m_amounts.insert(found, {a_id, 0});
    found->second += a_amount;
  }
  auto begin() const { return m_amounts.begin(); }
  auto end() const { return m_amounts.end(); }

 private:
  std::vector<std::pair<int32_t, int32_t>> m_amounts;
};

// Collects the results of many safes. It is an Object held by Ref, so the routine and the
// callbacks can share one instance.
struct Loot : Object {
  Totals citizens;
  Totals towers;
  int32_t resources = 0;
  bool isProcessed = false;

  void AddRewards(const LootTableRewards* a_rewards) {
    // Set before the null check, because the routine waits for this flag: a safe without rewards
    // must end the wait as well.
    isProcessed = true;
    if (!a_rewards) return;
    for (const Ref<LootTableReward>& reward : a_rewards->Rewards) {
      if (const auto citizen = As<CitizenTokenReward>(reward)) {
        citizens.Add(citizen->CitizenTemplateId(), citizen->Amount);
      } else if (const auto tower = As<DefenseTowerTokenReward>(reward)) {
        towers.Add(tower->TowerDataTemplateId, tower->Amount);
      } else if (As<ResourceReward>(reward)) {
        // Amounts of all resource types go into this one sum. Rewards of other classes than the
        // three tested here are left out.
        resources += reward->Amount;
      }
    }
  }

  std::string Describe() const {
    // A unit or tower without a display name is listed with an empty name, so its ID still
    // appears.
    const auto name = [](LocalizationText* a_name) { return a_name ? a_name->Text() : ""; };
    std::string text =
        Fill("========RESOURCES===========\nGoo Rewarded {0}\n\n============UNITS==========\n", resources);
    for (const auto& [id, amount] : citizens) {
      const Ref<UnitTemplate> unit = UnitManager::Get().FindUnit(id);
      text += Fill("UnitID {0} {1} : {2} Tokens \n", id, name(unit->DisplayName()), amount);
    }
    text += "\n=============TOWERS============\n";
    for (const auto& [id, amount] : towers) {
      const Ref<TowerDataTemplate> tower = BuildingManager::Get().FindTowerData(id);
      text += Fill("TowerID {0} {1} : {2} Tokens \n", id, name(tower->DisplayName.Get()), amount);
    }
    return text;
  }
};

}  // namespace

// Splits the amount by 60ths: 13 are rare, 1 each is big rare and epic, and the rest is common.
// For 120 that gives 26 rare, 2 big rare, 2 epic and 120 - 26 - 4 = 90 common. Because common is
// the remainder, rounding down loses no safe: 50 gives 10 rare, none of the two best kinds and 40
// common.
void SafeCommands::OpenAlotOfSafes(int32_t a_amount) {
  const auto rare = static_cast<int32_t>(int64_t{13} * a_amount / 60);
  const int32_t few = a_amount / 60;
  CSRCommands::Run(OpenAlotOfSafes(a_amount - rare - 2 * few, rare, few, few, a_amount));
}

// Runs over many frames. The arguments are taken by value, so they remain valid after the command
// that started the routine has returned.
Routine SafeCommands::OpenAlotOfSafes(int32_t a_common, int32_t a_rare, int32_t a_bigRare, int32_t a_epic,
                                      int32_t a_total) {
  // Built before the first safe is opened, so it names the band at the start. The band is the last
  // argument although {5} appears second in the text.
  const std::string head =
      Fill("Opening {0} pvp safes at band {5}.\n|{1} Common | {2} Rare | {3} BigRare | {4} Epic|\n", a_total, a_common,
           a_rare, a_bigRare, a_epic, CurrentBand());
  const auto loot = New<Loot>();
  for (int32_t i = 0; i < a_total; ++i) {
    int32_t safe = 21;
    // Finds the safe ID from the position: end is where the current kind stops, and each limit
    // that i has reached raises the ID by one. With 90, 26, 2 and 2 safes, positions 0 to 89 use
    // 21, 90 to 115 use 22, 116 and 117 use 23, and 118 and 119 use 24.
    for (int32_t end = a_common; const int32_t count : {a_rare, a_bigRare, a_epic}) {
      if (i >= end) ++safe;
      end += count;
    }
    // Must come before Open: if the callback ran during that call, a later reset would erase its
    // signal and the wait would not end.
    loot->isProcessed = false;
    // The callback captures the Ref by value, so the Loot object exists for as long as a callback
    // might still use it.
    Open(safe, [loot](const LootTableRewards* a_rewards) { loot->AddRewards(a_rewards); });
    while (!loot->isProcessed) co_await NextFrame();  // open one safe at a time
  }
  const std::string text = head + loot->Describe();
  CSR::Status(text);
  Files::Replace(Folders::Files() + "/LootLog.txt", text + "\n");
}

// --- Report on a safe ---

static std::string Report(const SafeTemplate& a_safe, const LootAmountsTemplate* a_amounts,
                          const LootTableRewards& a_rewards) {
  std::string text = Fill("Safe Report ID {0} Rarity {1}\n==========LootAmountsTemplate==========\n{2}",
                          a_safe.TemplateID, Value(a_safe.Rarity).ToText(), a_amounts ? a_amounts->ToString() : "");
  text += "===============Rolls===================\n";
  // Entry and reward are matched by position, so the loop stops at the shorter list. With 3
  // entries and 2 rewards, 2 rolls are reported.
  const size_t rolls = std::min(a_safe.LootTableIDs.size(), a_rewards.Rewards.size());
  for (size_t i = 0; i < rolls; ++i) {
    const SafeTemplate::LootEntry& entry = *a_safe.LootTableIDs[i];
    const Ref<LootTableReward>& reward = a_rewards.Rewards[i];
    const LootTableTemplate* table = LootManager::Get().FindLoot(entry.m_lootTableID);
    text += Fill("Roll {0}: \n", i + 1);
    // Without a table there is nothing to list, so the roll is noted as invalid and the next one
    // follows.
    if (!table) {
      text += "Invalid LootTable ID for roll\n\n";
      continue;
    }
    text += Fill("REWARD : {0}\n\n", reward ? reward->ToText() : "Nothing rewarded");
    // An override above 0 takes the place of the loot amounts, so the report points that out for
    // this roll.
    if (entry.m_overrideAmount > 0) {
      text += Fill("OVERRIDDEN AMOUNT ({0} Tokens) LootAmounts Ignored\n", entry.m_overrideAmount);
    }
    text += "POSSIBLE REWARDS : " + table->ToString() + "\n";
  }
  return text;
}

// Builds the crate in one of two ways. A safe with its own loot amount ID uses that, and the rank
// is neither needed nor checked; otherwise the rank decides.
void SafeCommands::GetSafeReport(int32_t a_safeID, int32_t a_pvpRank) {
  const Ref<SafeTemplate> safe = FindSafe(a_safeID);
  if (!safe) return CSR::Error(Fill("Invalid safe ID {0}", a_safeID));
  Ref<CrateData> crate;
  if (safe->m_lootAmountID >= 1) {
    crate = New<CrateData>(a_safeID, safe->m_lootAmountID);
  } else {
    const bool isRank = a_pvpRank >= 0 && a_pvpRank <= 10;
    // The error does not end the command. A rank of 11, for example, is reported and the report is
    // then made for rank 1.
    if (!isRank) CSR::Error(Fill("Invalid PvP ({0}). Setting PvP to 1", a_pvpRank));
    crate = New<CrateData>(*safe, isRank ? a_pvpRank : 1);
  }
  // Taken from the crate beforehand and captured by Ref together with the safe, so the callback
  // can still use both after this method has returned.
  const Ref<LootAmountsTemplate> amounts = crate->AmountsTemplate();
  crate->GetRewards(
      CrateData::StorageLocation::None, -1,
      [safe, amounts](const LootTableRewards* a_rewards) {
        if (a_rewards) CSR::Status(Report(*safe, amounts.Get(), *a_rewards));
      },
      true);
}

}  // namespace qorv
