// A fight of a player with complete data: army seats, safes, currencies, PvP rank, map data, and the data that are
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
#include "simulation/ports/LoginPort.h"
#include "simulation/world/MapPOIData.h"
#include "simulation/world/PlayerMapData.h"
#include "simulation/world/PvPData.h"
#include "simulation/world/RegionData.h"
#include "simulation/world/WorldMapManager.h"
#include "storage/LocalData.h"
#include "tests/simulation/combat/TestFight.h"
#include "tests/simulation/combat/TestServer.h"

namespace qorv {

class TestPlayer : public TestFight, public ClientPort, public LoginPort {
 public:
  Ref<PlayerData> player;
  Ref<WorldMapManager> map;
  Ref<LocalData> local;

  TestPlayer();
  ~TestPlayer() override;

  GameInstance* Game() const override;
  LocalData* LocalDataContainer() const override;
  bool GameInitialized() const override;
  std::string HandleID() const override;

  // Returns the battle record that the client has sent to that URL, or null.
  template <class T>
  static Ref<T> Sent(const std::string& a_url) {
    const auto request = TestServer::Find(a_url);
    if (!request) return nullptr;
    return SerializerBridge::FromJson(*request->Params()[0].second.template Get<std::string>()).template GetObject<T>();
  }
  const ClientPort::Installation clientPort{*this};
  const LoginPort::Installation loginPort{*this};
};

}  // namespace qorv
