#include "tests/simulation/combat/TestPlayer.h"

namespace qorv {

TestPlayer::TestPlayer() : player(New<PlayerData>()), map(New<WorldMapManager>()), local(New<LocalData>()) {
  player->Info = New<PlayerInfoData>();
  player->Info->Army = New<TownArmyList>(TownArmyList::Seats{0, c_soldier});
  player->PvP = New<PvPData>();
  player->Challenges = New<ChallengeData>();
  player->MapData = New<PlayerMapData>();
  player->PlayerExhaustionData = New<PlayerExhaustionData>();
  game->Player = New<PlayerInstance>(player, game.Get(), "me");
  player->Town = data;
  data->TownName = "Home";
  location.TownArmyOverride = nullptr;
}

TestPlayer::~TestPlayer() = default;

GameInstance* TestPlayer::Game() const {
  return game.Get();
}

LocalData* TestPlayer::LocalDataContainer() const {
  return local.Get();
}

bool TestPlayer::GameInitialized() const {
  return true;
}

std::string TestPlayer::HandleID() const {
  return "me";
}

}  // namespace qorv
