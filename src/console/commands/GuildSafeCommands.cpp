/*
 * Changes the safe of the player's guild and handles requests for tokens. The safe commands put
 * the id of the local guild into an action and send it. Starting the event and setting its
 * remaining time then reload the guild information, while adding stars updates the loaded safe
 * directly. Token requests and donations go through the guild manager, and the commands that lift
 * waiting times send actions.
 */
#include "console/commands/GuildSafeCommands.h"

#include <algorithm>
#include <functional>

#include "console/CSR.h"
#include "console/commands/ConsoleGame.h"
#include "console/commands/DescribeCommand.h"
#include "foundation/ids/GUID.h"
#include "foundation/text/Fill.h"
#include "localisation/LocalizationText.h"
#include "net/ServerActionManager.h"
#include "net/server_actions/CSRActions.h"
#include "services/guild/QorvGuildManager.h"
#include "simulation/guild/GuildConfig.h"
#include "simulation/guild/GuildSafe.h"
#include "simulation/guild/PlayerGuildData.h"
#include "simulation/guild/TokenRequest.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/DefenseTowerUnitData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "ui/events/ProgressNotificationManager.h"

namespace qorv {

// Only the safe commands have a usage text. It gives the unit of a_length, which the parameter
// name does not show.
QORV_DESCRIBE(GuildSafeCommands) {
  Command(type, "StartGuildSafeEvent", &Self::StartGuildSafeEvent, "StartGuildSafeEvent Length(in minutes)")
      .Parameter("a_length");
  Command(type, "SetGuildSafeTimeRemaining", &Self::SetGuildSafeTimeRemaining,
          "SetGuildSafeTimeRemaining Length(in minutes)")
      .Parameter("a_length");
  Command(type, "AddStarsToGuildSafe", &Self::AddStarsToGuildSafe, "AddStarsToGuildSafe <stars>").Parameter("a_amount");
  Command(type, "SetGuildSafeInactive", &Self::SetGuildSafeInactive, "SetGuildSafeInactive Length(in minutes)")
      .Parameter("a_length");
  Command(type, "RequestTokens", &Self::RequestTokens).Parameter("a_templateID").Parameter("a_amount");
  Command(type, "DonateTokens", &Self::DonateTokens).Parameter("a_requestID").Parameter("a_amount");
  Command(type, "CompleteTokenActionDelay", &Self::CompleteTokenActionDelay);
  Command(type, "ResetTokenRequestTime", &Self::ResetTokenRequestTime);
  Command(type, "DismissTokenRequest", &Self::DismissTokenRequest);
}

// --- Guild safe ---

// Creates an action for the player's guild. If the player is not in a guild, prints a message and returns null.
template <class Action>
static Ref<Action> ForGuild(int32_t a_length) {
  // The guild is looked up for every command, so the action goes to the guild that is loaded at
  // that moment.
  const QorvGuildInfo* guild = ConsoleGame::Guilds().LocalGuildInfo();
  if (!guild) {
    CSR::Status("Player not a member of any guild!");
    return nullptr;
  }
  // Action must have the fields m_guildID and m_length. The length is passed on in minutes,
  // without conversion.
  const auto action = New<Action>();
  action->m_guildID = guild->GuildID;
  action->m_length = a_length;
  return action;
}

// Sends the action, and loads the information about the guild again when the server has processed it.
static void SendAndReloadGuild(const Ref<ServerAction>& a_action) {
  // ForGuild returns null when there is no guild and has already printed the reason, so callers
  // can pass its result on untested.
  if (!a_action) return;
  // Set before the action is sent, so that it is in place whenever the action is processed. The
  // guild manager is fetched again at that time and not captured.
  a_action->OnActionProcessed = [](ServerAction&, const Value&) { ConsoleGame::Guilds().ForceGuildInfoUpdate(); };
  ConsoleGame::Send(a_action);
  // Pushes the queued actions now, so the reload does not have to wait for a later push.
  ServerActionManager::PushActionsToVTSImmediately();
}

void GuildSafeCommands::StartGuildSafeEvent(int32_t a_length) {
  SendAndReloadGuild(ForGuild<ChangeGuildSafeToActiveAction>(a_length));
}
void GuildSafeCommands::SetGuildSafeTimeRemaining(int32_t a_length) {
  SendAndReloadGuild(ForGuild<SetTimeRemainingGuildSafeAction>(a_length));
}
void GuildSafeCommands::SetGuildSafeInactive(int32_t a_length) {
  // Only sends the action. Unlike the two commands above, it neither pushes it immediately nor
  // reloads the guild.
  if (const auto action = ForGuild<ChangeGuildSafeToInactiveAction>(a_length)) ConsoleGame::Send(action);
}

void GuildSafeCommands::AddStarsToGuildSafe(int32_t a_amount) {
  const QorvGuildInfo* guild = ConsoleGame::Guilds().LocalGuildInfo();
  // Without a guild the command ends without a message, as it does not use ForGuild. Its action
  // has a player and a number of stars in place of a length.
  if (!guild) return;
  // The qorv:: is needed, because inside this class the plain name refers to the method and not to
  // the action.
  const auto action = New<qorv::AddStarsToGuildSafe>();
  action->m_guildID = guild->GuildID;
  action->m_playerID = GuildManager::LocalPlayerHandleID();
  action->m_starsToAdd = a_amount;
  ConsoleGame::Send(action);
  // The stars are also added to the loaded safe, so the local total changes without a reload. The
  // package can be missing, or be there without a safe, and then only the action is sent.
  const GuildSafePackage* package = ConsoleGame::Guilds().GuildSafeInfo();
  if (!package || !package->GuildSafe) return;
  package->GuildSafe->AddStars(a_amount, action->m_playerID);
  // HasInstance is tested first, so the notification is skipped when there is no manager to show
  // it.
  if (ProgressNotificationManager::HasInstance()) ProgressNotificationManager::Instance()->QueueGuildSafeNotification();
}

// --- Tokens ---

void GuildSafeCommands::RequestTokens(int32_t a_templateID, int32_t a_amount) {
  const TownData& town = *ConsoleGame::PlayerTown().Data;
  const std::string player = GuildManager::LocalPlayerHandleID();
  Ref<TokenRequestData> request;
  // The id can belong to a citizen or to a defense tower. Citizens are searched first, so an id
  // found in both gives a request for the citizen.
  if (const CitizenData* citizen = town.GetCitizenDataByID(a_templateID)) {
    request = New<CitizenTokenRequestData>(*citizen, a_amount, player);
  } else if (const DefenseTowerUnitData* tower = town.GetTowerDataByID(a_templateID)) {
    request = New<TowerTokenRequestData>(*tower, a_amount, player);
  } else {
    return CSR::Error(
        Fill("Trying to request tokens for citizen: {0} which the player has not yet unlocked", a_templateID));
  }
  // The callback is called with a reason on failure. A null reason means success and is printed as
  // "Success".
  ConsoleGame::Guilds().MakeTokenRequest(request, [](const Ref<LocalizationText>& a_why) {
    CSR::Status("MakeTokenRequest Result = " + (a_why ? a_why->Text() : "Success"));
  });
}

void GuildSafeCommands::DonateTokens(const std::string& a_requestID, int32_t a_amount) {
  // The id typed on the console is text and is converted to a GUID, the type the manager expects.
  ConsoleGame::Guilds().DonateTokens(GUID(a_requestID), a_amount, nullptr, nullptr);
}

void GuildSafeCommands::CompleteTokenActionDelay() {
  const QorvGuildManager& guilds = ConsoleGame::Guilds();
  // The server gets its own action, since the loop below changes only the data held by the client.
  ConsoleGame::Send<CSRCompleteTokenActionDelayAction>();
  // Update the data that was loaded with the player, and the newer data from the guild service.
  for (PlayerGuildData* player : {ConsoleGame::Data().ClientGuildData.Get(), guilds.PlayerGuildData()}) {
    // Either of the two can be null, and the other is still updated.
    if (player) player->CompleteTokenActionDelay(guilds.GetGuildConfig());
  }
  ServerActionManager::PushActionsToVTSImmediately();
}
void GuildSafeCommands::ResetTokenRequestTime() {
  // Completes the delay as well, so that neither waiting time is left. Its action is pushed before
  // the reset is sent.
  CompleteTokenActionDelay();
  const auto action = New<CSRResetTokenRequestTime>();
  action->m_guildID = ConsoleGame::Guilds().LocalPlayerGuildID();
  action->m_playerID = GuildManager::LocalPlayerHandleID();
  ConsoleGame::Send(action);
}
void GuildSafeCommands::DismissTokenRequest() {
  ConsoleGame::Guilds().CSRDismissTokenRequest();
}

}  // namespace qorv
