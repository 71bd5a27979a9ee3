/*
 * Loads the tables of slots and sets, the modifiers and the generator information, and draws
 * values from the tables. The content comes from JSON or from a container asset; in both cases the
 * entry lists are filled first and OnPostLoad then builds the maps from them. A draw goes from
 * GetSlotFromTable or GetSetIndexFromTable to SelectOption, which gives options with failed
 * requirements a weight of 0, and on to Select. The maps do not follow later changes to the lists,
 * so OnPostLoad must run again after such a change.
 */
#include "simulation/economy/crystals/CrystalAttributeManager.h"

#include <algorithm>

#include "foundation/collections/FindIn.h"
#include "foundation/json/JsonMarks.h"
#include "foundation/types/Describe.h"
#include "simulation/economy/rules/GameEventParticipant.h"
#include "simulation/economy/rules/RequirementList.h"
#include "simulation/game/GameInstance.h"
#include "simulation/game/RandomManager.h"
#include "simulation/game/SelectRandom.h"

namespace qorv {

QORV_DESCRIBE(CrystalAttributeOptionInt) {
  type.With(New<JsonOptIn>());
  type.Add("m_value", &Self::m_value).InJson();
  type.Add("m_requirements", &Self::m_requirements).InJson();
}
QORV_DESCRIBE(RandomPairCrystalAttributeOptionInt) {
  type.With(New<JsonOptIn>());
  type.Add("Option", &Self::Option).InJson();
  type.Add("Weight", &Self::Weight).InJson();
}
QORV_DESCRIBE(SelectRandomCrystalAttributeOptionInt) {
  type.With(New<JsonOptIn>());
  type.Add("Options", &Self::Options).InJson();
}
QORV_DESCRIBE(CrystalAttributeOptionListInt) {
  type.With(New<JsonOptIn>());
  type.Add("m_options", &Self::m_options).InJson();
}
QORV_DESCRIBE(CrystalAttributeTableTemplateInt) {
  type.With(New<JsonOptIn>());
  type.Add("m_tableName", &Self::m_tableName).InJson();
  type.Add("m_attributeOptions", &Self::m_attributeOptions).InJson();
}
QORV_DESCRIBE(ClientGeneratorInformation) {
  QORV_FIELDS(DebugName, GeneratorID, PossibleRarity, Faction, SlotTable);
}
QORV_DESCRIBE(CrystalAttributeManifestContainer) {
  QORV_FIELDS(m_setIndexEntries, m_slotEntries, m_propertyModifierEntries, m_clientGenerators);
}
QORV_DESCRIBE(CrystalAttributeManager) {}
QORV_DESCRIBE(CrystalAttributeManager::CrystalAttributeManifest) {
  type.In<CrystalAttributeManager>();
  type.With(New<JsonOptIn>());
  type.Add("m_setIndexEntries", &Self::m_setIndexEntries).InJson();
  type.Add("m_slotEntries", &Self::m_slotEntries).InJson();
  type.Add("m_propertyModifierEntries", &Self::m_propertyModifierEntries).InJson();
  // The maps are not described as JSON, so they have to be built once the lists have been read.
  type.Method("OnPostLoad", &Self::OnPostLoad).With(New<JsonAfterRead>());
}

// --- Options ---

CrystalAttributeOptionInt::CrystalAttributeOptionInt() : m_requirements(New<ServerShared::RequirementList>()) {}
// The default constructor runs first and creates an empty requirement list. A null argument leaves
// that list in place.
CrystalAttributeOptionInt::CrystalAttributeOptionInt(int32_t a_value, Ref<ServerShared::RequirementList> a_requirements)
    : CrystalAttributeOptionInt() {
  m_value = a_value;
  if (a_requirements) m_requirements = std::move(a_requirements);
}
// Defined here because the header only declares RequirementList, while this file includes its
// definition.
CrystalAttributeOptionInt::~CrystalAttributeOptionInt() = default;

bool CrystalAttributeOptionInt::TestRequirements(ServerShared::EventParticipant& a_participant) const {
  // An option with a null list counts as having no requirements and passes.
  return !m_requirements || m_requirements->TestRequirement(a_participant);
}

void SelectRandomCrystalAttributeOptionInt::AddOption(Ref<CrystalAttributeOptionInt> a_option, int32_t a_weight) {
  const auto pair = New<RandomPairCrystalAttributeOptionInt>();
  pair->Option = std::move(a_option);
  pair->Weight = a_weight;
  Options.push_back(pair);
}

CrystalAttributeOptionInt* SelectRandomCrystalAttributeOptionInt::Select(RandomManager& a_random,
                                                                         const std::vector<int32_t>& a_alteredWeights,
                                                                         int32_t& a_index) const {
  // The index is a position in a_alteredWeights and is then used in Options, so both must have the
  // same length and order.
  a_index = SelectRandom<>::SelectRandomIndex(a_random, a_alteredWeights);
  return a_index < 0 ? nullptr : Options[static_cast<size_t>(a_index)]->Option.Get();
}

CrystalAttributeOptionInt* SelectRandomCrystalAttributeOptionInt::Select(RandomManager& a_random) const {
  std::vector<int32_t> weights;
  for (const auto& pair : Options) weights.push_back(pair->Weight);
  int32_t index = -1;
  return Select(a_random, weights, index);
}

void SelectRandomCrystalAttributeOptionInt::RemoveOption(const CrystalAttributeOptionInt* a_option) {
  // Compares pointers, not values: another option with the same m_value stays. If the same option
  // was added several times, all its pairs are removed. Later pairs move up, so indexes from
  // earlier draws no longer fit.
  std::erase_if(Options, [&](const auto& a_pair) { return a_pair->Option.Get() == a_option; });
}

int32_t CrystalAttributeOptionListInt::SelectOption(ServerShared::EventParticipant& a_participant) const {
  std::vector<int32_t> weights;
  for (const auto& pair : m_options->Options) {
    // A failed option gets weight 0 instead of being left out, so that indexes still match
    // Options. With weights 5, 3, 2 and a failed second option, the list is 5, 0, 2, and index 2
    // still means the third option.
    weights.push_back(pair->Option->TestRequirements(a_participant) ? pair->Weight : 0);
  }
  // The cast throws std::bad_cast if the participant is of another type. The draw uses the random
  // numbers of the game itself, so each call advances their sequence.
  auto& event = dynamic_cast<GameEventParticipant&>(a_participant);
  int32_t index = -1;
  const CrystalAttributeOptionInt* option = m_options->Select(*event.Game->Random, weights, index);
  return option ? option->m_value : -1;
}

// Looks only at requirements, not at weights, so an option of weight 0 is listed if it passes.
// Values shared by several options appear several times.
std::vector<int32_t> CrystalAttributeOptionListInt::GetValidOptionValues(
    ServerShared::EventParticipant& a_participant) const {
  std::vector<int32_t> values;
  for (const auto& pair : m_options->Options) {
    if (pair->Option->TestRequirements(a_participant)) values.push_back(pair->Option->m_value);
  }
  return values;
}

// Looks only at weights, the reverse of GetValidOptionValues. Given value 1 with weight 0 that
// passes and value 2 with weight 4 that fails, this returns 2, while GetValidOptionValues returns
// 1.
std::vector<int32_t> CrystalAttributeOptionListInt::GetAllPossibleValues() const {
  std::vector<int32_t> values;
  for (const auto& pair : m_options->Options) {
    if (pair->Weight > 0) values.push_back(pair->Option->m_value);
  }
  return values;
}

Enums::RARITY ClientGeneratorInformation::LowestPossibleRarity() const {
  // The empty case needs its own answer because std::ranges::min requires at least one element.
  // Lowest means the smallest enum value.
  return PossibleRarity.empty() ? Enums::RARITY::NONE : std::ranges::min(PossibleRarity);
}

// --- CrystalAttributeManager ---

bool CrystalAttributeManager::CrystalAttributeManifest::InitFromAsset(TemplateObject* a_asset) {
  const auto* container = As<CrystalAttributeManifestContainer>(a_asset);
  // Returns before any list is touched, so the manifest keeps its content.
  if (!container) return false;
  m_setIndexEntries = container->m_setIndexEntries;
  m_slotEntries = container->m_slotEntries;
  m_propertyModifierEntries = container->m_propertyModifierEntries;
  m_clientGenerators = container->m_clientGenerators;
  // Must follow the assignments above, since the maps are built from these lists.
  OnPostLoad();
  return true;
}

void CrystalAttributeManager::CrystalAttributeManifest::OnPostLoad() {
  // Clearing first lets this run repeatedly. Otherwise emplace would keep the old entries whose
  // keys are still in use.
  SlotTables.clear();
  SetIndexTables.clear();
  ClientGenerators.clear();
  PropertyModifierTemplates.clear();
  // emplace does not overwrite. The first of two tables with the same name wins, which matches the
  // search in GetSlotEntryFromTable.
  for (const auto& table : m_slotEntries) SlotTables.emplace(table->m_tableName, table->m_attributeOptions);
  for (const auto& table : m_setIndexEntries) SetIndexTables.emplace(table->m_tableName, table->m_attributeOptions);
  for (const auto& generator : m_clientGenerators) ClientGenerators.emplace(generator->GeneratorID, generator);
  for (const auto& kind : m_propertyModifierEntries) PropertyModifierTemplates.emplace(kind->ModifierName, kind);
}

CrystalAttributeManager::CrystalAttributeManager() {
  // During construction, a virtual call runs the version of this class, not an override in a
  // derived class.
  InitializeManager();
}
CrystalAttributeManager::~CrystalAttributeManager() = default;

void CrystalAttributeManager::InitializeManager() {
  Manifest = LoadManifestJSON<CrystalAttributeManifest>(CRYSTAL_ATTRIBUTE_MANIFEST_TID);
  // An empty manifest replaces one that failed to load. The lookups read Manifest without a null
  // check, and then simply find nothing.
  if (!Manifest) Manifest = New<CrystalAttributeManifest>();
}

// Searches the list instead of the map, because the map holds only the options and not the entry
// with its name.
CrystalAttributeTableTemplateInt* CrystalAttributeManager::GetSlotEntryFromTable(std::string_view a_tableName) const {
  for (const auto& table : Manifest->m_slotEntries) {
    if (table->m_tableName == a_tableName) return table.Get();
  }
  return nullptr;
}

int32_t CrystalAttributeManager::GetSlotFromTable(std::string_view a_tableName,
                                                  ServerShared::EventParticipant& a_participant) const {
  const auto* table = FindIn(Manifest->SlotTables, a_tableName);
  // An unknown table returns -1 without drawing a random number. A known table draws one even if
  // no option is possible, so the two cases leave the random sequence in different states.
  return table ? table->SelectOption(a_participant) : -1;
}

int32_t CrystalAttributeManager::GetSetIndexFromTable(std::string_view a_tableName,
                                                      ServerShared::EventParticipant& a_participant) const {
  const auto* table = FindIn(Manifest->SetIndexTables, a_tableName);
  return table ? table->SelectOption(a_participant) : -1;
}

ClientGeneratorInformation* CrystalAttributeManager::GetClientGenerator(int32_t a_generatorID) const {
  return FindIn(Manifest->ClientGenerators, a_generatorID);
}

std::optional<std::vector<int32_t>> CrystalAttributeManager::GetAllValidSlotOptions(
    std::string_view a_tableName) const {
  const auto* table = FindIn(Manifest->SlotTables, a_tableName);
  // No value means that the table does not exist; an empty list means that it exists but no option
  // passes.
  if (!table) return std::nullopt;
  // The requirements are tested against a new participant without any added data. A plain
  // EventParticipant is enough here, since GetValidOptionValues does not cast it as SelectOption
  // does.
  return table->GetValidOptionValues(*New<ServerShared::EventParticipant>());
}

Ref<CrystalPropertyModifierTemplate> CrystalAttributeManager::GetModifierTemplate(
    std::string_view a_templateName) const {
  return FindIn(Manifest->PropertyModifierTemplates, a_templateName);
}

// Static, so that callers such as CrystalAttributeGenerator need no manager of their own.
Ref<CrystalPropertyModifierTemplate> CrystalAttributeManager::FindModifier(std::string_view a_templateName) {
  return Get().GetModifierTemplate(a_templateName);
}

}  // namespace qorv
