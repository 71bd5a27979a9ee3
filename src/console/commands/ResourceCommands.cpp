/*
 * Changes and prints the player's resources, adjusts a few timing values and opens up the world
 * map. Resource commands alter the local balances first and then send the balances as a whole
 * through SyncResources, whereas AddXP sends just the amount to add. The map commands send an
 * action and then make the same kind of change locally while an IgnoreUnlockRequirements object is
 * alive. The log commands read local data and send nothing.
 */
#include "console/commands/ResourceCommands.h"

#include <algorithm>
#include <limits>

#include "client/town/TownClientManager.h"
#include "client/world/WorldMapClientManager.h"
#include "console/CSR.h"
#include "console/commands/ConsoleGame.h"
#include "console/commands/DescribeCommand.h"
#include "foundation/text/Fill.h"
#include "net/ServerActionManager.h"
#include "net/server_actions/CSRActions.h"
#include "services/guild/QorvGuildManager.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/combat/GameLogicProcessManager.h"
#include "simulation/economy/crystals/CrystalInstance.h"
#include "simulation/economy/crystals/CrystalInventory.h"
#include "simulation/economy/currency/PurchaseInfo.h"
#include "simulation/economy/currency/ResourceCollection.h"
#include "simulation/economy/progression/Experience.h"
#include "simulation/game/GameInstance.h"
#include "simulation/guild/GuildSafe.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/world/MapPOIData.h"
#include "simulation/world/PlayerMapData.h"
#include "simulation/world/RegionData.h"
#include "ui/flow/QorvUICentralizer.h"

namespace qorv {

QORV_DESCRIBE(ResourceCommands) {
  Command(type, "AddGold", &Self::AddGold, "AddGold <amount>").Parameter("a_amount");
  Command(type, "AddDust", &Self::AddDust, "AddDust <amount>").Parameter("a_amount");
  Command(type, "AddTP", &Self::AddTP, "AddTP <amount>").Parameter("a_amount");
  Command(type, "ClearResources", &Self::ClearResources, "");
  Command(type, "AddXP", &Self::AddXP, "AddXP <amount>").Parameter("a_amount");
  Command(type, "SetCombatSpeed", &Self::SetCombatSpeed, "SetCombatSpeed <multiplier>").Parameter("a_multiplier");
  Command(type, "SetSuspendTimeout", &Self::SetSuspendTimeout, "SetSuspendTimeout <seconds>").Parameter("a_seconds");
  Command(type, "LogTownVersion", &Self::LogTownVersion, "LogTownVersion");
  Command(type, "LogCurrencies", &Self::LogCurrencies, "LogCurrencies");
  Command(type, "LogCrystalInventory", &Self::LogCrystalInventory, "LogCrystalInventory");
  Command(type, "ResetGuildSafeAlert", &Self::ResetGuildSafeAlert, "ResetGuildSafeAlert <forceImmediateCheck>")
      .Parameter("a_forceImmediateCheck");
  Command(type, "UnlockAllPOI", &Self::UnlockAllPOI, "Unlock All POIs/Regions");
  Command(type, "CompleteAllPOIs", &Self::CompleteAllPOIs, "Complete each poi");
  Command(type, "CompleteAllPOIsInRegion", &Self::CompleteAllPOIsInRegion, "")
      .Parameter("a_regionID")
      .Parameter("a_mainlineOnly");
}

// --- Resources ---

// The action refers to the player's balances, so it contains their values at the time of sending.
static void SyncResources() {
  // Callers must change the balances before they call this, otherwise the old values are sent.
  const auto action = New<CSRSyncResourcesAction>();
  action->m_quantities = ConsoleGame::Info().Resources;
  ConsoleGame::Send(action);
}

// Applies a signed change to one resource. The sign picks between increment and decrement, so each
// of those receives an amount that is not negative, and both are booked with the same purchase
// info.
static void AddResource(Enums::RTYPE a_type, int32_t a_amount, const char* a_transactionType, const char* a_details) {
  PlayerInfoData& info = ConsoleGame::Info();
  const Ref<PurchaseInfo> booking = ConsoleGame::CreatePurchaseInfo(a_transactionType, a_details);
  if (a_amount > 0) {
    info.IncrementResource(a_type, a_amount, booking.Get());
  } else {
    constexpr int64_t c_most = std::numeric_limits<int32_t>::max();
    // An amount of -5 is subtracted as 5. The negation is done in 64 bits because the opposite of
    // -2147483648 does not fit in 32; that input is cut to 2147483647. Zero also comes here and
    // subtracts nothing.
    info.DecrementResource(a_type, static_cast<int32_t>(std::min(-int64_t{a_amount}, c_most)), booking.Get());
  }
  SyncResources();
}

void ResourceCommands::AddGold(int32_t a_amount) {
  AddResource(Enums::RTYPE::GOLD, a_amount, "Csr", "CSR Command to give gold");
  // Gold is pushed at once. AddDust and AddTP leave their action to the next regular push.
  ServerActionManager::PushActionsToVTSImmediately();
}
void ResourceCommands::AddDust(int32_t a_amount) {
  AddResource(Enums::RTYPE::DUST, a_amount, "Csr", "CSR Command to give dust");
}
void ResourceCommands::AddTP(int32_t a_amount) {
  AddResource(Enums::RTYPE::TP, a_amount, "CSR", "CSR Command to give TP");
}
void ResourceCommands::ClearResources() {
  ConsoleGame::Info().ClearInventory();
  // Sends the balances after the clearing, so the server receives the emptied state.
  SyncResources();
}

void ResourceCommands::AddXP(int32_t a_amount) {
  // The experience object is fetched before the action is sent, so the town's data is reached
  // before the server is told anything.
  const Ref<Experience> experience = ConsoleGame::PlayerTown().Data->XP;
  const auto action = New<CSRSyncXPAction>();
  // This is the amount to add and not the new total, so sending the action twice would count it
  // twice.
  action->m_amount = a_amount;
  ConsoleGame::Send(action);
  experience->AddTownXpPoints(a_amount, 0);
}

void ResourceCommands::LogTownVersion() {
  CSR::Status(Fill("TownVersion:{0}", ConsoleGame::PlayerTown().Data->Version));
}
void ResourceCommands::LogCurrencies() {
  // Prints four chosen currencies and not the whole collection; a new one has to be added to the
  // list by hand.
  const Ref<ResourceCollection> resources = ConsoleGame::Info().Resources;
  for (const Enums::RTYPE type : {Enums::RTYPE::GOLD, Enums::RTYPE::FOOD, Enums::RTYPE::TP, Enums::RTYPE::DUST}) {
    CSR::Error(Fill("Currency[{0}]:{1}", Value(type).ToText(), resources->Get(type)));
  }
}
void ResourceCommands::LogCrystalInventory() {
  const Ref<CrystalInventory> inventory = ConsoleGame::Info().CrystalInventory;
  // A player without an inventory object gets no output, not even a count of 0.
  if (!inventory) return;
  CSR::Error(Fill("Crystal Count:{0}", inventory->CrystalCount()));
  for (int32_t i = 0; i < inventory->CrystalCount(); ++i) {
    CSR::Error(Fill("    Crystal[{0}] = {1}", i, inventory->GetCrystalAtIndex(i)->ToText()));
  }
}

// --- Time ---

void ResourceCommands::SetCombatSpeed(int32_t a_multiplier) {
  // The multiplier must be at least 1, so this command cannot slow combat down or halt it.
  if (a_multiplier < 1) return CSR::Error("Please choose a value  > 0");
  if (!ConsoleGame::Combat().InCombat()) {
    return CSR::Error("You must be in combat to use SetCombatSpeed CSRCommand");
  }
  // The combat check above comes first because the value is set on the logic of the current game.
  ConsoleGame::Game().Logic->FrameRateMultiplier = a_multiplier;
}
void ResourceCommands::SetSuspendTimeout(int32_t a_seconds) {
  // The value is kept by the town client in seconds as a float; no action is sent.
  Ref(TownClientManager::Instance())->m_suspendTimeoutSeconds = static_cast<float>(a_seconds);
}

// Moves the last-seen time to just before the guild safe started, so that the start counts as
// later than the last look.
void ResourceCommands::ResetGuildSafeAlert(bool a_forceImmediateCheck) {
  const QorvGuildManager* guilds = QorvGuildManager::Instance();
  const GuildSafePackage* package = guilds ? guilds->GuildSafeInfo() : nullptr;
  // Without a guild manager, package or safe there is no start time to work from, and the
  // last-seen time stays as it is.
  if (package && package->GuildSafe) {
    // A safe that started at 12:00:00 gives a last-seen time of 11:59:59. One second is enough to
    // put the start after it.
    ConsoleGame::Info().SetGuildSafeAlertLastSeen(package->GuildSafe->StartTime() - TimeSpan::FromSeconds(1));
  }
  // Runs after the time has been changed, so the check works with the new value. It is made even
  // if there was no safe above.
  if (a_forceImmediateCheck) Ref(QorvUICentralizer::Instance())->CSRForceCheckGuildSafeStatus();
}

// --- World map ---

void ResourceCommands::UnlockAllPOI() {
  const Ref<PlayerMapData> map = ConsoleGame::Data().MapData;
  ConsoleGame::Send<CSRUnlockPOIsAction>();
  // The object must have a name: an unnamed temporary would be destroyed at the end of its own
  // statement, before the loop below runs. As a local variable it lasts until the method returns.
  const WorldMapClientManager::IgnoreUnlockRequirements ignore;
  for (const Ref<RegionData>& region : map->RegionsData) {
    // The region is unlocked before its points, so no point is opened inside a region that is
    // still closed.
    region->SetIsUnlocked(true);
    for (const Ref<MapPOIData>& point : region->m_pois) point->UnlockMapPOI();
  }
}
void ResourceCommands::CompleteAllPOIs() {
  PlayerData& player = ConsoleGame::Data();
  ConsoleGame::Send<CSRCompleteAllPOIsAction>();
  const WorldMapClientManager::IgnoreUnlockRequirements ignore;
  // Applies the completion to the local player data, with the action's own static method. Keep it
  // after the line above, whose object must be alive while it runs.
  CSRCompleteAllPOIsAction::Execute(player);
}
void ResourceCommands::CompleteAllPOIsInRegion(int32_t a_regionID, bool a_mainlineOnly) {
  PlayerData& player = ConsoleGame::Data();
  const auto action = New<CSRCompleteAllPOIsInRegionAction>();
  action->m_regionID = a_regionID;
  action->m_mainlineOnly = a_mainlineOnly;
  ConsoleGame::Send(action);
  // As in the commands above, the object covers the local change but not the sending of the
  // action.
  const WorldMapClientManager::IgnoreUnlockRequirements ignore;
  // Gets the same region and flag as the action, so that client and server complete the same
  // points.
  CSRCompleteAllPOIsInRegionAction::Execute(a_regionID, a_mainlineOnly, player);
}

}  // namespace qorv
