// Checks that there is a creator for each product in the shop, and that the data of all creators exists.
#include <gmock/gmock.h>

#include "foundation/files/Files.h"
#include "foundation/json/Json.h"
#include "localisation/LocalizationText.h"
#include "simulation/economy/crystals/CrystalAttributeManager.h"
#include "simulation/economy/safes/SafeManager.h"
#include "simulation/game/GameDataContainer.h"
#include "simulation/player/PlayerRecords.h"
#include "store/shop/goods/CrateCreator.h"
#include "store/shop/goods/CrystalPackCreator.h"
#include "store/shop/goods/EventBoosterCreator.h"
#include "store/shop/goods/QorvTokenCreator.h"
#include "store/shop/goods/StoredPurchase.h"
#include "tests/support/TestScreens.h"

namespace qorv {

TEST(ItemFactory, ContainsCreatorsForAllProducts) {
  const TestGame game("Trained");
  const Factory& factory = Factory::ItemFactory();
  const auto check = [&](const Json& a_items, bool a_areOffers) {
    for (const Json& item : a_items.Items()) {
      std::set<std::string> products;
      for (const Json& product : item["products"].Items()) {
        const std::string name = product["itemId"].AsText().value_or("");
        EXPECT_TRUE(factory.GetCreator<Creator>(name)) << item["sku"].ToText() << " " << name;
        EXPECT_TRUE(products.insert(name).second) << item["sku"].ToText() << " has it twice: " << name;
        EXPECT_FALSE(a_areOffers && factory.GetCreator<QorvTokenCreator>(name))
            << item["sku"].ToText() << " must contain a safe with these tokens, because offers do not show " << name;
        const bool isBooster = factory.GetCreator<EventBoosterCreator>(name);
        EXPECT_FALSE(a_areOffers && isBooster)
            << item["sku"].ToText() << " must not contain boosters for events, because offers do not show " << name;
        const auto* goods = factory.GetCreator<QorvStoreCreator>(name);
        EXPECT_FALSE(a_areOffers && goods && !isBooster && goods->OpenImmediate())
            << item["sku"].ToText() << " needs a product with \"m_openImmediate\": false, because offers do not show "
            << "what is in " << name;
      }
    }
  };
  check(Json::Parse(Files::Read("content/server/Catalog.json"))["bundles"], false);
  const Json offers = Json::Parse(Files::Read("content/server/Offers.json"));
  for (const Json& group : offers["offers"].Items()) check(group["items"], true);
  EXPECT_GT(factory.AllCreators().size(), 20U);
  for (const Ref<Factory::ICreator>& creator : factory.AllCreators()) {
    const auto* goods = factory.GetCreator<IItemDisplayProvider>(creator->Name());
    ASSERT_TRUE(goods) << creator->Name();
    if (const auto* store = dynamic_cast<const QorvStoreCreator*>(goods)) {
      EXPECT_EQ(store->ID(), CrateCreator::CreateTID(creator->Name())) << creator->Name();
    }
    if (const auto* crate = dynamic_cast<const CrateCreator*>(goods)) {
      EXPECT_TRUE(SafeManager::Find(crate->CrateID())) << creator->Name();
      EXPECT_EQ(crate->ItemType->Kind(), PurchaseType::Consumable);
    }
    if (const auto* pack = dynamic_cast<const CrystalPackCreator*>(goods)) {
      EXPECT_GT(pack->GetUniqueItemQuantity(), 0);
      for (const int32_t id : pack->GetUniqueItemTemplateIDs()) {
        EXPECT_TRUE(CrystalAttributeManager::Get().GetClientGenerator(id)) << creator->Name();
      }
    }
    if (const auto* booster = dynamic_cast<const EventBoosterCreator*>(goods)) {
      const std::optional<ItemDisplayData> display = booster->GetItemDisplayData();
      EXPECT_TRUE(display && display->Image != 0) << "letters show no picture of " << creator->Name();
    }
    const bool isToken = dynamic_cast<const QorvTokenCreator*>(goods) != nullptr;
    EXPECT_TRUE(!isToken || goods->GetItemTemplateID() > 0) << creator->Name();
  }
}

TEST(StoredPurchase, NameOfCrystalPackDescribesItsContents) {
  const TestGame game("Trained");
  const auto pack = New<StorageCrystalPack>();
  pack->m_genIDs = {1, 2};
  EXPECT_EQ(StoredPurchase::GetName(*pack), "2 crystals");
  EXPECT_EQ(StoredPurchase::GetRarity(*pack), Enums::RARITY::COMMON);
  pack->m_rarityCount = {0, 0, 3, 1, 0};
  EXPECT_EQ(StoredPurchase::GetName(*pack), "1 EPIC crystal and 3 RARE crystals");
  EXPECT_EQ(StoredPurchase::GetRarity(*pack), Enums::RARITY::EPIC);
  EXPECT_EQ(StoredPurchase::GetIcon(*pack), GameDataContainer::Instance()->GetMeteorRarityIcon(Enums::RARITY::EPIC));
}

}  // namespace qorv
