/*
 * Sets the player's level, band, rating, defense reward timer and crystal access. A typical
 * command checks its input, changes the local data, sends a matching CSR action and then refreshes
 * the top bar, since the display has to follow the new values. SetCurrentDefenseRewardDuration
 * works the other way round and changes local data when the server's answer arrives. LevelUp and
 * UnlockArtifactAccess send no action from here.
 */
#include "console/commands/ProgressCommands.h"

#include <algorithm>

#include "client/town/TownClientManager.h"
#include "console/CSR.h"
#include "console/commands/ConsoleGame.h"
#include "console/commands/DescribeCommand.h"
#include "foundation/math/CutToInt32.h"
#include "foundation/text/Fill.h"
#include "net/ServerActionManager.h"
#include "net/server_actions/CSRActions.h"
#include "services/friends/QorvUserManager.h"
#include "simulation/economy/missions/ChallengeData.h"
#include "simulation/economy/missions/MissionEvents.h"
#include "simulation/economy/missions/TellMissions.h"
#include "simulation/economy/progression/Experience.h"
#include "simulation/game/GameInstance.h"
#include "simulation/game/SyncedTimer.h"
#include "simulation/player/PlayerData.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownDataManager.h"
#include "simulation/town/TownInstance.h"
#include "simulation/world/PvPData.h"
#include "simulation/world/PvPRankManager.h"
#include "ui/base/GameSettings.h"
#include "ui/hud/TownNameAndLevel.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"
#include "ui/ranks/RankSettings.h"

namespace qorv {

QORV_DESCRIBE(ProgressCommands) {
  Command(type, "SetLevel", &Self::SetLevel, "SetLevel (int Level)").Parameter("a_level");
  Command(type, "SetPvPBand", &Self::SetPvPBand, "SetPvPBand <BandID>").Parameter("a_bandID");
  Command(type, "SetELO", &Self::SetELO, "SetELO <ELOScore>").Parameter("a_elo");
  Command(type, "LevelUp", &Self::LevelUp);
  Command(type, "SetCurrentDefenseRewardDuration", &Self::SetCurrentDefenseRewardDuration).Parameter("a_minutes");
  Command(type, "UnlockArtifactAccess", &Self::UnlockArtifactAccess);
}

// Guards updates of the top bar that make sense while the player's own town is on screen.
static bool IsHome() {
  return Ref(TownClientManager::Instance())->TownMode() == TownMode::Home;
}
static WorldRegionTownNameHUDUI& TopBar() {
  return *Ref(WorldRegionTownNameHUDUI::Instance());
}

void ProgressCommands::SetLevel(int32_t a_level) {
  TownData& town = *ConsoleGame::PlayerTown().Data;
  // Levels outside 1 to the maximum are ignored without a message. With a maximum of 20, both 0
  // and 21 change nothing.
  if (a_level < 1 || a_level > TownDataManager::Get().MaxTownLevel()) return;
  const auto experience = New<Experience>(a_level);
  experience->Changed = town.XP->Changed;  // keeps the listeners of the old object
  // The old object must still be in place when its listeners are copied, so the exchange comes
  // after that line.
  town.XP = experience;
  const auto action = New<CSRSetPlayerLevelAction>();
  action->m_level = a_level;
  ConsoleGame::Send(action);
  // The level number and the bar are set directly from the new values, so they do not depend on a
  // change event of the replaced object.
  TopBar().UpdateLevelNumber(a_level);
  TopBar().UpdateXPBar(*experience);
}
void ProgressCommands::LevelUp() {
  ConsoleGame::PlayerTown().Data->XP->LevelUp();
}

void ProgressCommands::SetPvPBand(int32_t a_bandID) {
  const PlayerData& player = ConsoleGame::Data();
  const PvPBandTemplate* band = PvPRankManager::Get().GetPvPBand(a_bandID);
  // The ID is compared as well as the pointer, so a lookup that returns a different band than the
  // one asked for is rejected too.
  if (!band || band->ID != a_bandID) return CSR::Error(Fill("Unable to set pvp band to {0}", a_bandID));
  player.PvP->SetCurrentBandID(a_bandID);
  if (IsHome()) TopBar().TownNameplate()->SetRank(a_bandID);
  const auto action = New<CSRSetPlayerPvPBandAction>();
  action->m_bandID = a_bandID;
  action->m_playerID = QorvUserManager::LocalPlayerHandleID();
  ConsoleGame::Send(action);

  const auto rank = New<MissionPvPRankData>();
  // The missions are told last, because RankData refers to the player's PvP data, which by now
  // holds the new band.
  rank->RankData = player.PvP;
  TellMissions({rank}, ToldTo::Missions);
}

// Converts the displayed rating into the stored one by removing the band's share. With band 3 and
// a multiplier of 100, an input of 1250 is stored as 950 and reported as 950 + 300 = 1250. An
// input of 200 is less than the share of 300, so 0 is stored and 300 is reported.
void ProgressCommands::SetELO(int32_t a_elo) {
  PvPData& standing = *ConsoleGame::Data().PvP;
  const int32_t band = standing.CurrentBandID();
  // The product is formed in 64 bits, and so is the subtraction below, so neither can wrap before
  // CutToInt32 brings the result back to 32 bits.
  const int64_t ofBand = int64_t{band} * GameSettings::Ranks().EloAmountRankMultiplier();
  const int32_t stored = CutToInt32(std::max(a_elo - ofBand, int64_t{0}));
  CSR::Status(Fill("Setting ELO to {0}, rank {1} ( = {2})", stored, band, stored + ofBand));
  standing.Shared->ELO = stored;
  const auto action = New<CSRSetPlayerELOAction>();
  action->m_elo = stored;
  action->m_playerID = QorvUserManager::LocalPlayerHandleID();
  ConsoleGame::Send(action);
  // Displays the town name again after the rating has changed, if the player is at home.
  if (IsHome()) TopBar().DisplayTownName(ConsoleGame::CurrentTown().DisplayName());
}

void ProgressCommands::SetCurrentDefenseRewardDuration(int32_t a_minutes) {
  ConsoleGame::Data();
  const auto action = New<CSRSetDefenseRewardTimerAction>();
  action->m_minutes = a_minutes;
  // The new timer comes from the server, so the local one is replaced in this handler and not
  // before. A result that is no SyncedTimer leaves the old timer running.
  action->OnActionProcessed = [](ServerAction&, const Value& a_result) {
    if (auto* timer = a_result.GetObject<SyncedTimer>()) ConsoleGame::Data().PvP->CSR_SetDefenseRewardTimer(timer);
  };
  ConsoleGame::Send(action);
  // Pushes the action now, so the answer with the timer is not held up by the queue.
  ServerActionManager::PushActionsToVTSImmediately();
}

void ProgressCommands::UnlockArtifactAccess() {
  // Changes the flag in the local challenge data; the command name says artifact, the flag
  // concerns crystals.
  ConsoleGame::Data().Challenges->SetCrystalAccessGranted(true);
}

}  // namespace qorv
