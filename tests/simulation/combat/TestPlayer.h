// A fight of a real player: with seats, safes, currencies, a standing and a map, and with what is kept on the device.
#pragma once

#include "simulation/combat/TestFight.h"
#include "simulation/combat/TestServer.h"
#include "simulation/combat/reports/AttackLedgerManager.h"
#include "simulation/combat/reports/BattleRecordPvP.h"
#include "simulation/combat/reports/PvPTarget.h"
#include "simulation/economy/missions/ChallengeData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerExhaustionData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/ports/ClientPort.h"
#include "simulation/ports/LocalBattlePort.h"
#include "simulation/ports/LoginPort.h"
#include "simulation/world/MapPOIData.h"
#include "simulation/world/PlayerMapData.h"
#include "simulation/world/PvPData.h"
#include "simulation/world/RegionData.h"
#include "simulation/world/WorldMapManager.h"

namespace qorv {

class TestPlayer : public TestFight, public ClientPort, public LoginPort, public LocalBattlePort {
 public:
  Ref<PlayerData> player;
  Ref<WorldMapManager> map;
  std::string stored;  // the last battle, as the device keeps it

  TestPlayer();
  ~TestPlayer() override;

  GameInstance* Game() const override;
  bool GameInitialized() const override;
  std::string HandleID() const override;
  Ref<BattleRecordPvP> LastActivePvPBattle() const override;
  void SetLastActivePvPBattle(Ref<BattleRecordPvP> a_battle) override;

  // The record of a battle that was sent.
  template <class T>
  static Ref<T> Sent(const std::string& a_url) {
    const auto request = TestServer::Find(a_url);
    if (!request) return nullptr;
    return SerializerBridge::FromJson(*request->Params()[0].second.template Get<std::string>()).template GetObject<T>();
  }
  const ClientPort::Installation clientPort{*this};
  const LoginPort::Installation loginPort{*this};
  const LocalBattlePort::Installation localBattlePort{*this};
};

}  // namespace qorv
