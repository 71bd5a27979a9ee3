/*
 * Packs the data of one occurrence into a single participant and hands it first to the player's
 * missions and then to the player's live events, depending on the requested receivers.
 * TownOfPlayer supplies a record with the current town for such a call.
 */
#include "simulation/economy/missions/TellMissions.h"

#include "simulation/economy/missions/MissionEvents.h"
#include "simulation/economy/missions/PlayerMissionData.h"
#include "simulation/economy/rules/GameEventParticipant.h"
#include "simulation/game/Current.h"
#include "simulation/game/GameInstance.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"

namespace qorv {

void TellMissions(std::initializer_list<Ref<ServerShared::EventData>> a_records, ToldTo a_whom) {
  GameInstance* game = Current::Game();
  const Ref<PlayerInstance> player = game ? game->Player : nullptr;
  if (!player) return;
  const auto event = New<GameEventParticipant>(game);
  for (const Ref<ServerShared::EventData>& record : a_records) {
    if (record) event->AddData(record);
  }
  const Ref<PlayerMissionData> missions(PlayerMissionData::Current());
  // Without mission data this step is skipped, but the live events below are still told.
  if (missions && a_whom != ToldTo::LiveEvents) missions->HandleMissionEvent(*event);
  if (a_whom != ToldTo::Missions) player->HandleQorvEventMissionEvent(*event);
}

Ref<ServerShared::EventData> TownOfPlayer() {
  const auto town = New<MissionTownData>();
  const GameInstance* game = Current::Game();
  // Without a game or town the record is still returned, with TownData as its constructor left it.
  if (game && game->PlayerTown) town->TownData = game->PlayerTown->Data;
  return town;
}

}  // namespace qorv
