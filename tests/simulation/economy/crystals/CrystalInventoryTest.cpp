#include "simulation/economy/crystals/CrystalInventory.h"

#include <gmock/gmock.h>

#include "foundation/ids/HashAlgorithms.h"
#include "net/server_actions/CrystalActions.h"
#include "serialization/json/QSJsonReader.h"
#include "simulation/economy/missions/MissionEvents.h"
#include "simulation/player/CitizenData.h"
#include "tests/simulation/economy/TestEconomy.h"
#include "tests/simulation/economy/crystals/TestCrystals.h"

namespace qorv {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
constexpr auto DUST = Enums::RTYPE::DUST;
using enum Enums::RARITY;

struct CrystalInventoryTest : testing::Test {
  CrystalInventoryTest() { economy.Info().CrystalInventory = New<CrystalInventory>(); }
  CrystalInventory& Bag() { return *economy.Info().CrystalInventory; }
  CrystalSlotData& Slots() { return *citizen->CrystalSlotData; }
  int32_t Dust() { return economy.Info().GetResourceBalance(DUST); }
  void Equip(int32_t a_index, int32_t a_slot, int32_t a_price) {
    Slots().RequestEquipCrystal(a_index, DUST, a_price, nullptr, 0, a_price, false, a_slot,
                                [this](bool a_changed) { answers.push_back(a_changed); });
  }

  TestEconomy economy;
  TestCrystals crystals;
  Ref<CitizenData> citizen = New<CitizenData>(TestEconomy::c_unit, 1);
  std::vector<bool> answers;
};

}  // namespace

TEST_F(CrystalInventoryTest, CompleteSetReportsLowestRarity) {
  TestCrystals::Wear(Slots(), {TestCrystals::Crystal(1, "", 0, RARE), TestCrystals::Crystal(2, "", 0, EPIC),
                               TestCrystals::Crystal(3, "", 0, RARE), TestCrystals::Crystal(4, "", 0, LEGENDARY)});
  EXPECT_FALSE(TestEconomy::Action<EquipRarityAction>());
  Bag().AddExistingCrystal(TestCrystals::Crystal(5, "", 0, COMMON));
  Equip(0, 4, 0);
  const auto request = TestServer::Find("CrystalAPI/EquipCrystal");
  ASSERT_TRUE(request);
  EXPECT_EQ(
      QVServiceClient::ToJson(request->Params()[0].second),
      R"({"PrimaryType":3,"PrimaryAmount":0,"SecondaryAmount":0,"Index":0,"OwnerResourceID":"QV-QS-RESOURCE-1"})");
  EXPECT_EQ(Bag().CrystalCount(), 1);
  TestServer::Answer("CrystalAPI/EquipCrystal", R"({"PrimaryType":3,"PrimaryAmount":0,"SecondaryAmount":0})");
  EXPECT_THAT(answers, ElementsAre(true));
  EXPECT_THAT(TestEconomy::Booked(), IsEmpty());
  EXPECT_EQ(Bag().CrystalCount(), 0);
  ASSERT_TRUE(economy.Heard<MissionCrystalRarityEquipData>());
  EXPECT_EQ(economy.Heard<MissionCrystalRarityEquipData>()->m_equippedRarity, COMMON);
  EXPECT_EQ(TestEconomy::Action<EquipRarityAction>()->m_equippedRarity, COMMON);
}

TEST_F(CrystalInventoryTest, PaysForReplacingAfterServerConfirms) {
  economy.Info().IncrementResource(DUST, 100);
  const auto old = TestCrystals::Crystal(2, "old"), better = TestCrystals::Crystal(2, "new");
  TestCrystals::Wear(Slots(), {old});
  Bag().AddExistingCrystal(better);
  Equip(0, 1, 30);
  TestServer::Answer("CrystalAPI/EquipCrystal", R"({"PrimaryType":3,"PrimaryAmount":20,"SecondaryAmount":0})");
  EXPECT_EQ(Slots().GetCrystalInSlot(1), old.Get());  // the server returned another price
  Equip(0, 1, 30);
  TestServer::Answer("CrystalAPI/EquipCrystal", R"({"PrimaryType":3,"PrimaryAmount":30,"SecondaryAmount":0})");
  EXPECT_EQ(Slots().GetCrystalInSlot(1), better.Get());
  EXPECT_EQ(Bag().GetCrystalAtIndex(0), old.Get());
  ASSERT_EQ(Ledger::PendingEntries().size(), 1u);
  EXPECT_EQ(Ledger::PendingEntries()[0]->itemId, static_cast<uint32_t>(old->AttributeData->GenerateID()));
  EXPECT_EQ(Ledger::PendingEntries()[0]->itemType, "CrystalUnequip");
  EXPECT_EQ(economy.analytics.back(),
            fmt::format("slot of 7: {} for {}", better->AttributeData->GenerateID(), old->AttributeData->GenerateID()));

  const auto remove = [&](const char* a_reply) {
    Slots().RequestUnEquipCrystal(1, DUST, 10, nullptr, 0, 10, false,
                                  [&](bool a_changed) { answers.push_back(a_changed); });
    TestServer::Answer("CrystalAPI/UnEquipCrystal", a_reply);
  };
  remove(R"({"PrimaryType":3,"PrimaryAmount":10,"SecondaryAmount":0})");
  EXPECT_FALSE(Slots().GetCrystalInSlot(1));
  EXPECT_EQ(Dust(), 60);
  EXPECT_THAT(answers, ElementsAre(false, true, true));
  Slots().RequestUnEquipCrystal(1, DUST, 0, nullptr, 1, 0, false,
                                [&](bool a_changed) { answers.push_back(a_changed); });
  EXPECT_FALSE(answers.back());
  EXPECT_EQ(TestServer::Count("CrystalAPI/UnEquipCrystal"), 0u);
}

TEST_F(CrystalInventoryTest, CallbackReceivesFalseIfRequestFails) {
  Bag().AddExistingCrystal(TestCrystals::Crystal(1));
  Equip(0, 0, 0);
  TestServer::Refuse("CrystalAPI/EquipCrystal");
  EXPECT_THAT(answers, ElementsAre(false));
  TestCrystals::Wear(Slots(), {TestCrystals::Crystal(2)});
  Slots().RequestUnEquipCrystal(1, DUST, 0, nullptr, 0, 0, false,
                                [&](bool a_changed) { answers.push_back(a_changed); });
  TestServer::Refuse("CrystalAPI/UnEquipCrystal");
  EXPECT_THAT(answers, ElementsAre(false, false));
  EXPECT_TRUE(Slots().GetCrystalInSlot(1));
}

TEST_F(CrystalInventoryTest, ChargesForFailedUpgrade) {
  economy.Info().IncrementResource(DUST, 1200);
  const auto crystal = TestCrystals::Crystal(1);
  EXPECT_FALSE(crystal->RequestLevelUp(Bag(), DUST, 500, nullptr, 0, nullptr));
  Bag().AddExistingCrystal(crystal);
  EXPECT_FALSE(crystal->RequestLevelUp(Bag(), DUST, 400, nullptr, 100, nullptr));
  EXPECT_EQ(TestServer::Count("CrystalAPI/UpgradeInventoryCrystal"), 0u);
  int32_t called = 0;
  EXPECT_TRUE(crystal->RequestLevelUp(Bag(), DUST, 500, nullptr, 0, [&](const auto*) { ++called; }));
  TestServer::Answer("CrystalAPI/UpgradeInventoryCrystal", R"({"Success":false,"DustRequired":500})");
  EXPECT_EQ(called, 1);
  EXPECT_EQ(Dust(), 700);
  EXPECT_EQ(crystal->Level, 1);
  EXPECT_THAT(TestEconomy::Booked(), ElementsAre("QV-QS-BASIC-2 -500 Purchase"));
  const Ledger::Entry& entry = *Ledger::PendingEntries()[0];
  EXPECT_EQ(entry.itemType, "CrystalLevelChance");
  EXPECT_EQ(entry.gameDetails, "PurchaseUpgradeCrystal:Fail");
  ASSERT_TRUE(economy.Heard<MissionUpgradeCrystalLevelData>());
  EXPECT_FALSE(economy.Heard<MissionUpgradeCrystalLevelData>()->UpgradeSuccess);

  TestCrystals::Wear(Slots(), {crystal});
  EXPECT_TRUE(crystal->RequestLevelUp(Slots(), DUST, 500, nullptr, 0, nullptr));
  TestServer::Answer("CrystalAPI/UpgradeSlotCrystal", R"({"Success":true,"DustRequired":500})");
  EXPECT_EQ(crystal->Level, 2);
  EXPECT_EQ(Dust(), 200);
}

TEST_F(CrystalInventoryTest, SellingPaysImmediately) {
  for (int32_t slot = 1; slot <= 5; ++slot) Bag().AddExistingCrystal(TestCrystals::Crystal(slot));
  EXPECT_TRUE(Bag().SellCrystal(2, economy.Info()));
  EXPECT_EQ(Dust(), 40);
  EXPECT_EQ(Bag().CrystalCount(), 4);
  EXPECT_EQ(Bag().GetCrystalAtIndex(2)->AttributeData->Slot, 4);
  const auto action = TestEconomy::Action<SellCrystalInInventoryAction>();
  EXPECT_EQ(action->m_crystalInventoryIndex, 2);
  EXPECT_EQ(action->m_crystalSlot, 3);
  EXPECT_THAT(economy.analytics, ElementsAre("sold at 0 of level 1"));
  EXPECT_THAT(TestEconomy::Booked(), ElementsAre("QV-QS-BASIC-2 40 Reward"));
  EXPECT_TRUE(economy.Heard<MissionCrystalSoldData>());
  for (const int32_t index : {4, -1}) EXPECT_FALSE(Bag().SellCrystal(index, economy.Info()));
  EXPECT_EQ(Dust(), 40);
}

TEST_F(CrystalInventoryTest, FullInventoryAcceptsOneMoreCrystal) {
  const auto attributes = TestCrystals::Crystal(1, "", 0, EPIC)->AttributeData;
  attributes->SetIsNew(false);
  for (int32_t i = 0; i < 5; ++i) Bag().AddNewCrystal(New<CrystalAttributeData>(*attributes));
  EXPECT_TRUE(Bag().IsCrystalSlotAvalible());
  Bag().AddNewCrystal(attributes);
  EXPECT_FALSE(Bag().IsCrystalSlotAvalible());
  EXPECT_TRUE(attributes->IsNew());
  EXPECT_TRUE(economy.Heard<MissionCrystalGainedData>());
  EXPECT_THAT(Bag().TotalCrystalsCollected(), ElementsAre(0, 0, 0, 6, 0));
  EXPECT_EQ(Bag().GetNewCrystalWithAttributeData(attributes.Get()), Bag().GetCrystalAtIndex(5));
  EXPECT_EQ(Bag().GetIndexOfCrystal(TestCrystals::Crystal(1).Get()), -1);

  TestCrystals::Wear(Slots(), {TestCrystals::Crystal(2)});
  EXPECT_FALSE(Slots().RemoveCrystal(1, Bag()));
  EXPECT_TRUE(Bag().UpgradeInventoryCapacity());
  EXPECT_FALSE(Bag().UpgradeInventoryCapacity());
  EXPECT_EQ(TestEconomy::ActionCount<LevelCrystalInventory>(), 1);
  EXPECT_TRUE(Slots().RemoveCrystal(1, Bag()));
}

TEST_F(CrystalInventoryTest, EquipsOnlyMatchingCrystals) {
  CrystalSlotData slots(Enums::FACTION::TECH);
  const struct {
    int32_t slot;
    Enums::FACTION faction;
    bool fits;
  } cases[] = {{1, Enums::FACTION::GENERIC, true},
               {5, Enums::FACTION::TECH, true},
               {1, Enums::FACTION::ALIEN, false},
               {0, Enums::FACTION::TECH, false},
               {6, Enums::FACTION::TECH, false}};
  for (const auto& [slot, faction, fits] : cases) {
    const auto crystal = TestCrystals::Crystal(slot);
    crystal->AttributeData->Faction = faction;
    EXPECT_EQ(slots.IsValid(crystal.Get()), fits) << slot;
  }
  EXPECT_FALSE(slots.IsValid(nullptr));
}

TEST(CrystalRecords, ReadBothSlotFormats) {
  const std::string crystal = R"({"AttributeData":{"S":2,"FAC":3,"RAR":2,"IDX":5,"PMN":"P","SMN":["A","B"],"FLG":1},)"
                              R"("Level":4})";
  const std::string text = R"({"FAC":3,"CRY":[null,)" + crystal + ",null,null,null," + crystal + "," + crystal + "]}";
  QSJsonReader reader(text);
  const auto read = New<CrystalSlotData>(reader);
  const auto received = QVServiceClient::ServiceResponse(0, text).Get<Ref<CrystalSlotData>>();
  for (const Ref<CrystalSlotData>& slots : {read, received}) {
    ASSERT_TRUE(slots);
    EXPECT_FALSE(slots->GetCrystalInSlot(0));
    EXPECT_FALSE(slots->GetCrystalInSlot(5));
    const CrystalInstance* worn = slots->GetCrystalInSlot(1);
    ASSERT_TRUE(worn);
    EXPECT_EQ(worn->ToString(),
              "Crystal Level 4 Attributes: Slot:2 Faction:TECH Rarity:RARE SetIndex:5 PrimaryModifierName:P "
              "SecondaryModifierNames[A][B]");
    EXPECT_TRUE(worn->IsNew());
    EXPECT_EQ(worn->GetSecondaryPropertyModiferNameAtIndex(2), "<unknown>");
  }
  const auto old = QVServiceClient::ServiceResponse(0, R"({"Slot":3,"Rarity":2,"SetIndex":5,"m_new":true})")
                       .Get<Ref<CrystalAttributeData>>();
  ASSERT_TRUE(old);
  EXPECT_EQ(old->Slot, 3);
  EXPECT_TRUE(old->IsNew());
  EXPECT_EQ(old->GenerateID(), HashAlgorithms::DJBHash("CrID:3:RARE:5:"));
}

}  // namespace qorv
