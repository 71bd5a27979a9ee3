// A player with a ledger, templates for safes, loot and crystals, and a mission that records all mission events.
//
//   TestEconomy economy;
//   economy.Safe(20, 14400, 100);
//   economy.Info().IncrementResource(...);
//   EXPECT_EQ(economy.Booked(), ...);
#pragma once

#include <fmt/format.h>

#include "driver/TestClock.h"
#include "engine/content/Asset.h"
#include "engine/content/Content.h"
#include "net/ServerActionManager.h"
#include "net/TimeUtility.h"
#include "net/VTSServerTime.h"
#include "net/server_actions/ServerAction.h"
#include "serialization/json/QSJsonReader.h"
#include "simulation/economy/currency/Currency.h"
#include "simulation/economy/currency/Ledger.h"
#include "simulation/economy/currency/QorvCurrencyManager.h"
#include "simulation/economy/missions/MissionManager.h"
#include "simulation/economy/missions/PlayerMissionData.h"
#include "simulation/economy/progression/LevelInfoManager.h"
#include "simulation/economy/rewards/LootManager.h"
#include "simulation/economy/rules/EventParticipant.h"
#include "simulation/economy/rules/ResultList.h"
#include "simulation/economy/safes/SafeManager.h"
#include "simulation/ports/AnalyticsPort.h"
#include "tests/simulation/combat/TestPlayer.h"
#include "tests/simulation/economy/missions/TestMission.h"

namespace qorv {

class TestEconomy : public TestPlayer, public TestMission, public AnalyticsPort {
 public:
  static constexpr int32_t c_unit = 7;
  static constexpr const char* c_unitTokens = "QV-QS-RESOURCE-1";

  TestClock clock;
  Ref<SafeManager> safes;
  Ref<LootManager> loot;
  Ref<LevelInfoManager> levels;
  Ref<QorvCurrencyManager> currencies;
  std::vector<std::string> analytics;

  TestEconomy();
  ~TestEconomy() override;

  PlayerInfoData& Info() const { return *player->Info; }

  void SetServerTime();
  void Wait(TimeSpan a_time);

  // Creates a safe template and loot amounts with the same id.
  SafeTemplate& Safe(int32_t a_id, int32_t a_unlockTime, int32_t a_unlockCost);

  // Returns the pending ledger entries as text, such as "QV-QS-PREMIUM-1 -51 Purchase".
  static std::vector<std::string> Booked();

  // Returns the latest waiting action of type T, or null.
  template <class T>
  static Ref<T> Action() {
    const auto& actions = ServerActionManager::Get().WaitingActions();
    for (auto action = actions.rbegin(); action != actions.rend(); ++action) {
      if (T* found = As<T>(action->Get())) return Ref<T>(found);
    }
    return nullptr;
  }
  template <class T>
  static int64_t ActionCount() {
    return std::ranges::count_if(ServerActionManager::Get().WaitingActions(),
                                 [](const Ref<ServerAction>& a_action) { return As<T>(a_action.Get()) != nullptr; });
  }

  // --- AnalyticsPort ---
  void SafeOpen(int32_t a_templateID, int32_t a_secondsSkipped, int32_t a_secondsWaited) override;
  void RegisterForPushNotifications() override;
  void ArtifactSlot(int32_t a_ownerTemplateID, int32_t a_newID, int32_t a_oldID) override;
  void ArtifactRemovedEvent(int32_t, int32_t a_dustBefore, int32_t a_level) override;
  const AnalyticsPort::Installation analyticsPort{*this};
};

}  // namespace qorv
