#include "tests/simulation/economy/TestEconomy.h"

namespace qorv {

TestEconomy::TestEconomy()
    : TestMission(*player), safes(New<SafeManager>()), loot(New<LootManager>()), levels(New<LevelInfoManager>()) {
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

  SetServerTime();
}

TestEconomy::~TestEconomy() {
  Ledger::Stop();  // its thread uses members that are about to be destroyed
}

void TestEconomy::SetServerTime() {
  VTSServerTimeResponse response;
  response.UTCNow = clock.Utc();
  VTSServerTime::Get().HandleResponse(&response);
}

void TestEconomy::Wait(TimeSpan a_time) {
  clock.Pass(a_time.TotalSeconds());
  SetServerTime();
}

SafeTemplate& TestEconomy::Safe(int32_t a_id, int32_t a_unlockTime, int32_t a_unlockCost) {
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

std::vector<std::string> TestEconomy::Booked() {
  std::vector<std::string> lines;
  for (const Ref<Ledger::Entry>& entry : Ledger::PendingEntries()) {
    lines.push_back(fmt::format("{} {} {}", entry->currencyType, entry->amount, Value(entry->reason).ToText()));
  }
  return lines;
}

void TestEconomy::SafeOpen(int32_t a_templateID, int32_t a_secondsSkipped, int32_t a_secondsWaited) {
  analytics.push_back(fmt::format("safe {} skipped {} waited {}", a_templateID, a_secondsSkipped, a_secondsWaited));
}

void TestEconomy::RegisterForPushNotifications() {
  analytics.push_back("push");
}

void TestEconomy::ArtifactSlot(int32_t a_ownerTemplateID, int32_t a_newID, int32_t a_oldID) {
  analytics.push_back(fmt::format("slot of {}: {} for {}", a_ownerTemplateID, a_newID, a_oldID));
}

void TestEconomy::ArtifactRemovedEvent(int32_t, int32_t a_dustBefore, int32_t a_level) {
  analytics.push_back(fmt::format("sold at {} of level {}", a_dustBefore, a_level));
}

}  // namespace qorv
