#include "simulation/player/PlayerData.h"

#include <gmock/gmock.h>

#include "foundation/json/JsonError.h"
#include "net/server_actions/RewardActions.h"
#include "serialization/json/QSJsonReader.h"
#include "simulation/economy/progression/Experience.h"
#include "simulation/game/SystemStatus.h"
#include "simulation/player/AnalyticsData.h"
#include "simulation/player/PlayerRecords.h"
#include "simulation/ports/PlayerSetUpPort.h"
#include "tests/simulation/economy/TestEconomy.h"

namespace qorv {
namespace {

using testing::ElementsAre;

// Reads the player like the client does from the server's response.
Ref<PlayerData> Decode(const std::string& a_json) {
  Ref<PlayerData> player;
  QSJsonReader reader(a_json);
  reader.ProcessObject([&](QSJsonReader& a_reader, const std::string& a_name) {
    if (a_name == "Obj") player = New<PlayerData>(a_reader);
  });
  return player;
}

TEST(PlayerData, UsesDefaultsForMissingFields) {
  const auto player = Decode(
      R"({"Obj": {"Info": {"x": {"a": [1, {"b": 2}]}, "m_lastAccessTime": null, "m_surveyMapsCompleted": 3},
          "PlayerExhaustionData": null, "Town": null}, "Other": [1]})");
  ASSERT_TRUE(player);
  EXPECT_EQ(player->Info->SurveyMapsCompleted(), 3);
  EXPECT_FALSE(player->Info->LastAccessTime);
  EXPECT_FALSE(player->PlayerExhaustionData);
  ASSERT_TRUE(player->Town);
  EXPECT_EQ(player->Town->Rows(), 32);
  EXPECT_EQ(player->Town->Columns(), 32);
  EXPECT_EQ(player->Town->XP->Level(), 1);
  ASSERT_TRUE(player->PvP);
  EXPECT_TRUE(player->Analytics && player->QorvEventData);
  EXPECT_FALSE(player->MapData || player->Challenges || player->SystemStatus || player->ClientGuildData);
  // The default is the earliest date, not 1970.
  EXPECT_LT(player->Info->NewspaperLastSeen()->AsEpochTime(), -6e13);
  EXPECT_TRUE(player->Info->ConvertPNData);
  EXPECT_FALSE(player->Info->Resources || player->Info->Army || player->Info->CrystalInventory);

  const auto plain = New<PlayerInfoData>();
  EXPECT_TRUE(plain->Resources && plain->Army && plain->CrystalInventory && plain->TokenGiftingData);
}

TEST(PlayerData, ThrowsOnValuesOfWrongType) {
  for (const char* info : {R"("m_lastAccessTime": 5)", R"("m_surveyMapsCompleted": "3")", R"("HasRenamedTown": 1)",
                           R"("m_newspaperLastSeenTime": null)"}) {
    EXPECT_THROW(Decode(std::string(R"({"Obj": {"Info": {)") + info + "}}}"), JsonError) << info;
  }
  EXPECT_EQ(Decode(R"({"Obj": {"Info": {"m_lastAccessTime": 5.0}}})")->Info->LastAccessTime->AsEpochTime(), 5);
}

TEST(PlayerData, KeepsLastCollectedCrates) {
  PlayerData player;
  for (int32_t id = 1; id <= 10; ++id) player.LogSurvivalCrate(id);
  player.LogSurvivalCrate(5);
  EXPECT_THAT(player.CollectedRewards(), ElementsAre(3, 4, 5, 6, 7, 8, 9, 10));
}

TEST(PlayerData, AcceptsCurrentRankDataAsNew) {
  PlayerData player;
  std::vector<std::pair<PvPData*, PvPData*>> told;
  player.OnPvPRankUpdated.Add(nullptr, [&](PvPData* a_old, PvPData* a_new) { told.emplace_back(a_old, a_new); });
  PvPData* standing = player.PvP.Get();
  player.SetNewPvPRankData(player.PvP);
  EXPECT_THAT(told, ElementsAre(std::pair(standing, standing)));
  EXPECT_EQ(player.PvP.Get(), standing);
}

TEST(PurchaseStorageData, AddsStoredItemsToMailbox) {
  struct : PlayerSetUpPort {
    void AddToMailbox(StorageItem& a_item) override { items.emplace_back(&a_item); }
    std::vector<Ref<StorageItem>> items;
  } mail;
  const PlayerSetUpPort::Installation installed(mail);
  const auto player = Decode(R"({"Obj": {"Info": {"m_purchaseStorage": {"x": {}, "m_storedItems": [
      {"m_itemID": 9, "$type": "A.StorageCrystalPack, B", "m_itemID": 4, "m_genIDs": [7, 8], "m_rarityCount": null},
      5, {"m_itemID": 1},
      {"$type": "Safe", "m_bundleName": "Big", "m_itemID": 5, "m_isNew": true, "m_safeID": 20, "m_bandID": 3}]},
      "m_surveyMapsCompleted": 2}}})");
  EXPECT_EQ(player->Info->SurveyMapsCompleted(), 2);
  player->Info->PurchaseStorage->LoadStorageToMailbox();
  ASSERT_EQ(mail.items.size(), 2u);
  const auto* pack = As<StorageCrystalPack>(mail.items[0].Get());
  ASSERT_TRUE(pack);
  EXPECT_EQ(pack->m_itemID, 4);
  EXPECT_THAT(pack->m_genIDs, ElementsAre(7, 8));
  const auto* safe = As<StorageSafe>(mail.items[1].Get());
  ASSERT_TRUE(safe);
  EXPECT_EQ(safe->m_bundleName, "Big");
  EXPECT_TRUE(safe->m_isNew);
  EXPECT_EQ(safe->m_safeID, 20);
  EXPECT_EQ(TestEconomy::ActionCount<MarkStorageItemsViewedAction>(), 1);
}

TEST(SystemStatus, ParsesEnabledOfferTypes) {
  SystemStatus status;
  status.m_enabledDMOfferTypes = "Single,,Random,Double,alacarte";
  EXPECT_TRUE(status.IsDMGroupEnabled(DMOfferGroupType::Single));
  EXPECT_TRUE(status.IsDMGroupEnabled(DMOfferGroupType::Random));
  EXPECT_FALSE(status.IsDMGroupEnabled(DMOfferGroupType::Multiple));
  EXPECT_FALSE(status.IsDMGroupEnabled(DMOfferGroupType::AlaCarte));
}

}  // namespace
}  // namespace qorv
