// A player whose balances are booked, with safes, loot and crystals of its own kinds, and a mission that writes down
// what missions hear.
//
//   TestEconomy economy;
//   economy.Safe(20, 14400, 100);
//   economy.Info().IncrementResource(...);
//   EXPECT_EQ(economy.Booked(), ...);
#pragma once

#include <fmt/format.h>

#include "engine/content/Asset.h"
#include "engine/content/Content.h"
#include "net/ServerActionManager.h"
#include "net/TimeUtility.h"
#include "net/VTSServerTime.h"
#include "net/server_actions/ServerAction.h"
#include "serialization/json/QSJsonReader.h"
#include "simulation/combat/TestPlayer.h"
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
#include "support/TestClock.h"

namespace qorv {

class TestEconomy : public TestPlayer, public AnalyticsPort {
 public:
  static constexpr int32_t c_unit = 7;
  static constexpr const char* c_unitTokens = "QV-QS-RESOURCE-1";

  TestClock clock;
  Ref<SafeManager> safes = New<SafeManager>();
  Ref<LootManager> loot = New<LootManager>();
  Ref<LevelInfoManager> levels = New<LevelInfoManager>();
  Ref<MissionManager> missions = New<MissionManager>();
  Ref<QorvCurrencyManager> currencies;
  std::vector<Ref<ServerShared::EventParticipant>> heard;  // by the missions
  std::vector<std::string> analytics;

  TestEconomy() {
    safes->Manifest = New<SafeManager::SafeManifest>();
    loot->LootTables = New<LootManager::LootManifest>();
    loot->GeneratedLootTables = New<LootManager::GeneratedLootManifest>();
    loot->AmountsManifest = New<LootManager::LootAmountsManifest>();
    loot->HistoryManifest = New<LootManager::LootHistoryManifest>();

    UnitTemplate& unit = AddUnitKind(c_unit);
    unit.IsCitizen = true;
    unit.Rarity = Enums::RARITY::RARE;
    unit.SetTokenResourceID(c_unitTokens);
    units->Manifest->OnPostLoad();
    Content::Add("Currencies", 0, New<TextResource>("QS\nBasic:Gold:0\nBasic:Dust:0\nPremium:TP:0\nResource:7:0\n"));
    Content::Add("ItemTypes", 0,
                 New<TextResource>("SafeUnlock:Consumable\nCrystalUnequip:Consumable\nCrystalLevelChance:Consumable"));
    currencies = New<QorvCurrencyManager>();
    currencies->StartExchange();

    const auto mission = New<MissionGroupTemplate>();
    mission->m_templateID = 1;
    mission->m_goal = 1;
    mission->m_results = New<ServerShared::ResultList>();
    mission->m_results->AddResult(New<Listener>(heard));
    missions->m_missionManifest->MissionGroupTemplates = {mission};
    missions->m_missionManifest->OnPostLoad();
    QSJsonReader reader(R"({"m_missionGroups":[{"TID":1}]})");
    player->Challenges->m_playerMissionData = New<PlayerMissionData>(reader);
    AnalyticsPort::Install(this);
    SetServerTime();
  }
  ~TestEconomy() override { AnalyticsPort::Install(nullptr); }

  PlayerInfoData& Info() const { return *player->Info; }

  void SetServerTime() {
    VTSServerTimeResponse response;
    response.UTCNow = clock.Utc();
    VTSServerTime::Instance()->HandleResponse(&response);
  }
  void Wait(TimeSpan a_time) {
    clock.Pass(a_time.TotalSeconds());
    SetServerTime();
  }

  // A kind of safe, with amounts of the same id.
  SafeTemplate& Safe(int32_t a_id, int32_t a_unlockTime, int32_t a_unlockCost) {
    const auto amounts = New<LootAmountsTemplate>();
    amounts->m_templateID = a_id;
    amounts->m_unlockTime = a_unlockTime;
    amounts->m_unlockCost = a_unlockCost;
    loot->AmountsManifest->AmountTemplates.push_back(amounts);
    loot->AmountsManifest->OnPostLoad();
    const auto safe = New<SafeTemplate>();
    safe->TemplateID = safe->m_lootAmountID = a_id;
    safes->Manifest->SafeTemplates.push_back(safe);
    safes->Manifest->OnPostLoad();
    return *safe;
  }

  // What the ledger was told, as "QV-QS-PREMIUM-1 -51 Purchase".
  static std::vector<std::string> Booked() {
    std::vector<std::string> lines;
    for (const Ref<Ledger::Entry>& entry : Ledger::PendingEntries()) {
      lines.push_back(fmt::format("{} {} {}", entry->currencyType, entry->amount, Value(entry->reason).ToText()));
    }
    return lines;
  }

  // The latest action of that kind; may be none.
  template <class T>
  static Ref<T> Action() {
    const auto& actions = ServerActionManager::Instance()->WaitingActions();
    for (auto action = actions.rbegin(); action != actions.rend(); ++action) {
      if (T* found = As<T>(action->Get())) return Ref<T>(found);
    }
    return nullptr;
  }
  template <class T>
  static int64_t ActionCount() {
    return std::ranges::count_if(ServerActionManager::Instance()->WaitingActions(),
                                 [](const Ref<ServerAction>& a_action) { return As<T>(a_action.Get()) != nullptr; });
  }

  // The latest record of that kind that the missions heard.
  template <class T>
  T* Heard() const {
    for (auto event = heard.rbegin(); event != heard.rend(); ++event) {
      if (T* data = (*event)->GetDataByType<T>()) return data;
    }
    return nullptr;
  }

  // --- As the analytics ---
  void SafeOpen(int32_t a_templateID, int32_t a_secondsSkipped, int32_t a_secondsWaited) override {
    analytics.push_back(fmt::format("safe {} skipped {} waited {}", a_templateID, a_secondsSkipped, a_secondsWaited));
  }
  void RegisterForPushNotifications() override { analytics.push_back("push"); }
  void ArtifactSlot(int32_t a_ownerTemplateID, int32_t a_newID, int32_t a_oldID) override {
    analytics.push_back(fmt::format("slot of {}: {} for {}", a_ownerTemplateID, a_newID, a_oldID));
  }
  void ArtifactRemovedEvent(int32_t, int32_t a_dustBefore, int32_t a_level) override {
    analytics.push_back(fmt::format("sold at {} of level {}", a_dustBefore, a_level));
  }

 private:
  struct Listener : ServerShared::Result {
    explicit Listener(std::vector<Ref<ServerShared::EventParticipant>>& a_heard) : heard(a_heard) {}
    bool RunResult(ServerShared::EventParticipant& a_event) override { return heard.emplace_back(&a_event), true; }
    std::vector<Ref<ServerShared::EventParticipant>>& heard;
  };
};

}  // namespace qorv
