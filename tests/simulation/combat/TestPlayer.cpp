#include "tests/simulation/combat/TestPlayer.h"

namespace qorv {

TestPlayer::TestPlayer() : player(New<PlayerData>()), map(New<WorldMapManager>()) {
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

bool TestPlayer::GameInitialized() const {
  return true;
}

std::string TestPlayer::HandleID() const {
  return "me";
}

Ref<BattleRecordPvP> TestPlayer::LastActivePvPBattle() const {
  return SerializerBridge::FromJson(stored).GetObject<BattleRecordPvP>();
}

void TestPlayer::SetLastActivePvPBattle(Ref<BattleRecordPvP> a_battle) {
  stored = a_battle ? SerializerBridge::ToJson(a_battle) : "";
}

}  // namespace qorv
