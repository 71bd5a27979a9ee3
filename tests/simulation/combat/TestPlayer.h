// A fight of a real player: with seats, safes, currencies, a standing and a map, and with what is kept on the device.
#pragma once

#include "simulation/combat/AttackLedgerManager.h"
#include "simulation/combat/BattleRecordPvP.h"
#include "simulation/combat/PvPTarget.h"
#include "simulation/combat/TestFight.h"
#include "simulation/combat/TestServer.h"
#include "simulation/economy/missions/ChallengeData.h"
#include "simulation/ports/ClientPort.h"
#include "simulation/ports/LocalBattlePort.h"
#include "simulation/ports/LoginPort.h"
#include "simulation/state/PlayerData.h"
#include "simulation/state/PlayerExhaustionData.h"
#include "simulation/state/PlayerInfoData.h"
#include "simulation/state/PlayerInstance.h"
#include "simulation/world/MapPOIData.h"
#include "simulation/world/PlayerMapData.h"
#include "simulation/world/PvPData.h"
#include "simulation/world/RegionData.h"
#include "simulation/world/WorldMapManager.h"

namespace qorv {

class TestPlayer : public TestFight, public ClientPort, public LoginPort, public LocalBattlePort {
 public:
  Ref<PlayerData> player = New<PlayerData>();
  Ref<WorldMapManager> map = New<WorldMapManager>();
  std::string stored;  // the last battle, as the device keeps it

  TestPlayer() {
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
    ClientPort::Install(this);
    LoginPort::Install(this);
    LocalBattlePort::Install(this);
  }
  ~TestPlayer() override {
    ClientPort::Install(nullptr);
    LoginPort::Install(nullptr);
    LocalBattlePort::Install(nullptr);
  }

  GameInstance* Game() const override { return game.Get(); }
  bool GameInitialized() const override { return true; }
  std::string HandleID() const override { return "me"; }
  Ref<BattleRecordPvP> LastActivePvPBattle() const override {
    return SerializerBridge::FromJson(stored).GetObject<BattleRecordPvP>();
  }
  void SetLastActivePvPBattle(Ref<BattleRecordPvP> a_battle) override {
    stored = a_battle ? SerializerBridge::ToJson(a_battle) : "";
  }

  // The record of a battle that was sent.
  template <class T>
  static Ref<T> Sent(const std::string& a_url) {
    const auto request = TestServer::Find(a_url);
    if (!request) return nullptr;
    return SerializerBridge::FromJson(*request->Params()[0].second.template Get<std::string>()).template GetObject<T>();
  }
};

}  // namespace qorv
