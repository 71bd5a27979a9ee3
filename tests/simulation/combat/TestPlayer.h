// A fight of a player with complete data: army seats, safes, currencies, PvP rank, map data, and the battle that is
// stored on the device.
#pragma once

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
#include "tests/simulation/combat/TestFight.h"
#include "tests/simulation/combat/TestServer.h"

namespace qorv {

class TestPlayer : public TestFight, public ClientPort, public LoginPort, public LocalBattlePort {
 public:
  Ref<PlayerData> player;
  Ref<WorldMapManager> map;
  std::string stored;  // JSON of the last active PvP battle, as stored on the device

  TestPlayer();
  ~TestPlayer() override;

  GameInstance* Game() const override;
  bool GameInitialized() const override;
  std::string HandleID() const override;
  Ref<BattleRecordPvP> LastActivePvPBattle() const override;
  void SetLastActivePvPBattle(Ref<BattleRecordPvP> a_battle) override;

  // Returns the battle record that the client has sent to that URL, or null.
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
