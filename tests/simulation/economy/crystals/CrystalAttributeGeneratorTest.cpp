#include "simulation/economy/crystals/CrystalAttributeGenerator.h"

#include <gmock/gmock.h>

#include "net/QVServiceClient.h"
#include "simulation/economy/crystals/CrystalRequirements.h"
#include "simulation/economy/rules/GameEventParticipant.h"
#include "simulation/economy/rules/RequirementList.h"
#include "tests/simulation/economy/crystals/TestCrystals.h"

namespace qorv {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

struct CrystalAttributeGeneratorTest : testing::Test {
  CrystalAttributeGeneratorTest() {
    game->Random = New<RandomManager>();
    generator->SlotProvider = New<FixedSlotAttributeProvider>(2);
    generator->FactionProvider = New<FixedFactionAttributeProvider>(Enums::FACTION::TECH);
    generator->RarityProvider = New<FixedRarityAttributeProvider>(Enums::RARITY::EPIC);
    generator->SetIndexProvider = New<FixedSetIndexAttributeProvider>(5);
    generator->PrimaryModifierProvider = New<FixedCrystalAttributeProvider<std::string>>("P");
    generator->SecondaryModifierProvider = New<FixedCrystalAttributeProvider<std::string>>("S");
  }
  // Creates a table with the options 10, 11, ... and these weights.
  Ref<CrystalAttributeOptionListInt> Table(const std::string& a_name, const std::vector<int32_t>& a_weights) {
    const auto options = New<CrystalAttributeOptionListInt>();
    int32_t value = 10;
    for (const int32_t weight : a_weights) options->AddOption(weight, New<CrystalAttributeOptionInt>(value++, nullptr));
    crystals.attributes->Manifest->m_setIndexEntries.push_back(New<CrystalAttributeTableTemplateInt>(a_name, options));
    crystals.attributes->Manifest->OnPostLoad();
    return options;
  }

  TestCrystals crystals;
  Ref<GameInstance> game = New<GameInstance>();
  Ref<GameEventParticipant> event = New<GameEventParticipant>(game.Get());
  Ref<CrystalAttributeGenerator> generator = New<CrystalAttributeGenerator>();
};

}  // namespace

TEST_F(CrystalAttributeGeneratorTest, UsesValuesOfFixedProviders) {
  const auto crystal = generator->GenerateData(*event);
  EXPECT_EQ(crystal->ToString(),
            "Slot:2 Faction:TECH Rarity:EPIC SetIndex:5 PrimaryModifierName:P SecondaryModifierNames[S][S][S]");
  EXPECT_TRUE(crystal->IsNew());
  EXPECT_FALSE(event->GetDataByType<CrystalAttributeGeneratorSlotData>());
  EXPECT_FALSE(event->GetDataByType<CrystalPropertyModifierData>());
  EXPECT_EQ(generator->GetRarity(), Enums::RARITY::EPIC);
  EXPECT_THAT(generator->GetAllPossibleSetIndexes(), ElementsAre(5));
  generator->RarityProvider = New<FixedRarityAttributeProvider>(Enums::RARITY::NONE);
  EXPECT_THAT(generator->GenerateData(*event)->SecondaryModifierNames, IsEmpty());
}

TEST_F(CrystalAttributeGeneratorTest, LaterProvidersSeeEarlierChoices) {
  using Category = TestCrystals::Category;
  using Kind = TestCrystals::Type;
  using Operator = TestCrystals::Operator;
  crystals.Modifier("P", Category::Instance, Kind::Damage, Operator::Flat, {});
  struct Seen final : ICrystalAttributeProvider<std::string> {
    std::string SelectAttribute(ServerShared::EventParticipant* a_event) override {
      const auto* chosen = a_event->GetDataByType<CrystalPropertyModifierData>();
      counts.push_back(chosen ? static_cast<int32_t>(chosen->m_existingTypes.size()) : -1);
      fits += ReqCrystalSlot({1, 2}).TestRequirement(*a_event) && !ReqCrystalSlot({3}).TestRequirement(*a_event);
      isThere += ReqCrystalPropertyModifierSelected(Category::Instance, Kind::Damage, Operator::Flat)
                     .TestRequirement(*a_event);
      isThere += ReqCrystalPropertyModifierSelected(Category::Instance, Kind::Damage, Operator::Percent)
                     .TestRequirement(*a_event);
      return "P";
    }
    std::vector<int32_t> counts;
    int32_t fits = 0, isThere = 0;
  };
  const auto seen = New<Seen>();
  generator->PrimaryModifierProvider = generator->SecondaryModifierProvider = seen;
  generator->GenerateData(*event);
  EXPECT_THAT(seen->counts, ElementsAre(-1, 1, 2, 3));
  EXPECT_EQ(seen->fits, 4);
  EXPECT_EQ(seen->isThere, 3);
}

TEST_F(CrystalAttributeGeneratorTest, DrawsOptionsByWeightAndRequirements) {
  const auto table = Table("Sets", {1, 2, 3});
  Table("Sets", {9});  // ignored: the first table with this name is used
  generator->SetIndexProvider = New<SetIndexTableCrystalAttributeProvider>("Sets");
  std::vector<int32_t> sets;
  for (int32_t i = 0; i < 5; ++i) sets.push_back(generator->GenerateData(*event)->SetIndex);
  EXPECT_THAT(sets, ElementsAre(12, 11, 12, 12, 12));

  const auto never = New<ServerShared::RequirementList>();
  never->AddRequirement(New<ReqCrystalSlot>(std::vector<int32_t>{2}));
  table->AddOption(1000, New<CrystalAttributeOptionInt>(99, never));
  table->AddOption(0, New<CrystalAttributeOptionInt>(98, nullptr));
  EXPECT_NE(generator->GenerateData(*event)->SetIndex, 99);
  EXPECT_THAT(table->GetValidOptionValues(*event), ElementsAre(10, 11, 12, 98));
  EXPECT_THAT(generator->GetAllPossibleSetIndexes(), ElementsAre(10, 11, 12, 99));

  generator->SetIndexProvider = New<SetIndexTableCrystalAttributeProvider>("None");
  EXPECT_EQ(generator->GenerateData(*event)->SetIndex, -1);
  EXPECT_THAT(generator->GetAllPossibleSetIndexes(), IsEmpty());
}

TEST_F(CrystalAttributeGeneratorTest, ReadsManifestFromJson) {
  const auto read = QVServiceClient::ServiceResponse(0, R"({
      "m_slotEntries":[{"m_tableName":"T","m_attributeOptions":{"m_options":{"Options":[
          {"Option":{"m_value":4}},{"Option":{"m_value":5},"Weight":0}]}}}],
      "m_clientGenerators":[{"GeneratorID":1}],
      "m_propertyModifierEntries":[{"ModifierName":"M","Category":1,"ModifierType":3,"Operator":1,
          "PropertyValues":[{"Rarity":1,"PrimaryValues":["4000","8000"],"SecondaryValue":"2000"}]}]})")
                        .Get<Ref<CrystalAttributeManager::CrystalAttributeManifest>>();
  ASSERT_TRUE(read);
  crystals.attributes->Manifest = read;
  EXPECT_EQ(crystals.attributes->GetSlotFromTable("T", *event), 4);
  EXPECT_EQ(crystals.attributes->GetSlotFromTable("U", *event), -1);
  EXPECT_THAT(*crystals.attributes->GetAllValidSlotOptions("T"), ElementsAre(4, 5));
  EXPECT_FALSE(crystals.attributes->GetAllValidSlotOptions(""));
  EXPECT_FALSE(crystals.attributes->GetClientGenerator(1));  // only read from the asset
  const auto* values = crystals.attributes->GetModifierTemplate("M")->GetValueTemplate(Enums::RARITY::EPIC);
  ASSERT_TRUE(values);
  EXPECT_EQ(values->GetPrimaryValue(7), FixedValue(2));
  EXPECT_EQ(values->GetPrimaryValue(0), FixedValue(0.5f));

  const auto made = QVServiceClient::ServiceResponse(0, R"({"GeneratorID":3,
      "SlotProvider":{"$type":"QorvSim.Common.SlotTableCrystalAttributeProvider","m_tableName":"T"},
      "RarityProvider":{"$type":"QorvSim.Common.FixedRarityAttributeProvider","m_value":2}})")
                        .Get<Ref<CrystalAttributeGenerator>>();
  ASSERT_TRUE(made);
  EXPECT_EQ(made->SlotProvider->SelectAttribute(event.Get()), 4);
  EXPECT_EQ(made->GetRarity(), Enums::RARITY::RARE);
}

}  // namespace qorv
