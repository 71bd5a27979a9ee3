// The content about crystals: tables of slots and sets for random choices, modifiers by name, and what screens can show
// about each generator.
#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "simulation/economy/crystals/CrystalPropertyModifier.h"
#include "simulation/game/CoreManager.h"

namespace qorv {

class RandomManager;
namespace ServerShared {
class EventParticipant;
class RequirementList;
}  // namespace ServerShared

// One possible result of a table: a value and the conditions under which it may be chosen. The
// weight is kept outside, in the pair that refers to the option.
class CrystalAttributeOptionInt : public Object {
  QORV_TYPE(CrystalAttributeOptionInt, Object)
 public:
  CrystalAttributeOptionInt();
  CrystalAttributeOptionInt(int32_t a_value, Ref<ServerShared::RequirementList> a_requirements);
  ~CrystalAttributeOptionInt() override;
  bool TestRequirements(ServerShared::EventParticipant& a_participant) const;

  int32_t m_value = 0;  // slot or set index
  // Both constructors set a list. TestRequirements also accepts null and then returns true.
  Ref<ServerShared::RequirementList> m_requirements;
};

// Ties an option to its weight. SelectOption works with a separate list of weights, so a failed
// requirement does not change the Weight stored here.
class RandomPairCrystalAttributeOptionInt : public Object {
  QORV_TYPE(RandomPairCrystalAttributeOptionInt, Object)
 public:
  Ref<CrystalAttributeOptionInt> Option;
  int32_t Weight = 1;
};

// Holds the pairs and makes the weighted choice, but does not check requirements. Callers that
// need them pass altered weights.
class SelectRandomCrystalAttributeOptionInt : public Object {
  QORV_TYPE(SelectRandomCrystalAttributeOptionInt, Object)
 public:
  void AddOption(Ref<CrystalAttributeOptionInt> a_option, int32_t a_weight);
  // Returns null and sets a_index to -1 if all weights are 0. Always draws one random number.
  CrystalAttributeOptionInt* Select(RandomManager& a_random, const std::vector<int32_t>& a_alteredWeights,
                                    int32_t& a_index) const;
  // Uses the stored weights as they are, so it can return an option whose requirements fail.
  CrystalAttributeOptionInt* Select(RandomManager& a_random) const;
  void RemoveOption(const CrystalAttributeOptionInt* a_option);

  // The position of a pair links it to its entry in the list of weights, so the order must not
  // change between building the weights and using the index.
  std::vector<Ref<RandomPairCrystalAttributeOptionInt>> Options;
};

// Adds the requirements to the weighted choice: it tests each option first and hands the adjusted
// weights to m_options.
class CrystalAttributeOptionListInt : public Object {
  QORV_TYPE(CrystalAttributeOptionListInt, Object)
 public:
  // Starts with an empty list rather than null, because the methods use m_options without checking
  // it.
  CrystalAttributeOptionListInt() : m_options(New<SelectRandomCrystalAttributeOptionInt>()) {}

  // The weight comes first here, but second in the AddOption that this calls.
  void AddOption(int32_t a_weight, Ref<CrystalAttributeOptionInt> a_option) {
    m_options->AddOption(std::move(a_option), a_weight);
  }
  // a_participant must be a GameEventParticipant. Returns -1 if no option is possible.
  int32_t SelectOption(ServerShared::EventParticipant& a_participant) const;
  // Ignores weights and draws nothing, so it fits a display of what the participant could get. It
  // accepts any kind of participant.
  std::vector<int32_t> GetValidOptionValues(ServerShared::EventParticipant& a_participant) const;
  // Ignores requirements and leaves out options whose weight is 0 or less. Neither list removes
  // duplicates.
  std::vector<int32_t> GetAllPossibleValues() const;

  Ref<SelectRandomCrystalAttributeOptionInt> m_options;
};

// A named table as it stands in the content. OnPostLoad uses the name as the key and the options
// as the value of a map.
class CrystalAttributeTableTemplateInt : public Object {
  QORV_TYPE(CrystalAttributeTableTemplateInt, Object)
 public:
  CrystalAttributeTableTemplateInt() = default;
  CrystalAttributeTableTemplateInt(std::string a_name, Ref<CrystalAttributeOptionListInt> a_options)
      : m_tableName(std::move(a_name)), m_attributeOptions(std::move(a_options)) {}
  const std::string& TableName() const { return m_tableName; }
  // The pointer does not own the options; they live as long as something holds a Ref to them.
  CrystalAttributeOptionListInt* Options() const { return m_attributeOptions.Get(); }

  std::string m_tableName;
  Ref<CrystalAttributeOptionListInt> m_attributeOptions;
};

class ClientGeneratorInformation : public Object {
  QORV_TYPE(ClientGeneratorInformation, Object)
 public:
  // Compares enum values, so the order of PossibleRarity does not matter.
  Enums::RARITY LowestPossibleRarity() const;  // NONE if PossibleRarity is empty

  std::string DebugName;
  // The key in ClientGenerators, so it should differ between generators: a later one with the same
  // id cannot be found by GetClientGenerator.
  int32_t GeneratorID = 0;
  std::vector<Enums::RARITY> PossibleRarity;
  Enums::FACTION Faction = Enums::FACTION::MILITARY;
  std::string SlotTable;
};

// The asset with the tables.
class CrystalAttributeManifestContainer : public TemplateObject {
  QORV_TYPE(CrystalAttributeManifestContainer, TemplateObject)
 public:
  std::vector<Ref<CrystalAttributeTableTemplateInt>> m_setIndexEntries;
  std::vector<Ref<CrystalAttributeTableTemplateInt>> m_slotEntries;
  std::vector<Ref<CrystalPropertyModifierTemplate>> m_propertyModifierEntries;
  std::vector<Ref<ClientGeneratorInformation>> m_clientGenerators;
};

// Answers lookups by name or id from a single manifest. The lookups are const and do not change
// the content, though a draw advances the random numbers of the game.
class CrystalAttributeManager : public ManagerOf<CrystalAttributeManager> {
  QORV_TYPE(CrystalAttributeManager, CoreManager)
 public:
  static constexpr int32_t CRYSTAL_ATTRIBUTE_MANIFEST_TID = 629395801;
  using Tables = std::map<std::string, Ref<CrystalAttributeOptionListInt>, std::less<>>;

  // If several entries have the same key, the first one is used.
  class CrystalAttributeManifest : public CoreManifest {
    QORV_TYPE(CrystalAttributeManifest, CoreManifest)
   public:
    // Returns false and changes nothing if a_asset is not a CrystalAttributeManifestContainer.
    // Otherwise it replaces all four lists and rebuilds the maps.
    bool InitFromAsset(TemplateObject* a_asset) override;
    // Rebuilds the maps below from the lists. Call it after any change to the lists, or lookups
    // keep returning the old content.
    void OnPostLoad();

    std::vector<Ref<ClientGeneratorInformation>> m_clientGenerators;  // only read from the asset, not from JSON
    std::vector<Ref<CrystalAttributeTableTemplateInt>> m_setIndexEntries;
    std::vector<Ref<CrystalAttributeTableTemplateInt>> m_slotEntries;
    std::vector<Ref<CrystalPropertyModifierTemplate>> m_propertyModifierEntries;

    // This map and those below are derived from the lists above. They share the objects with the
    // lists, so a change inside an option shows in both, but an added or removed entry does not.
    std::map<int32_t, Ref<ClientGeneratorInformation>> ClientGenerators;
    // Tables compares with std::less<>, so a std::string_view can be looked up without making a
    // std::string.
    Tables SetIndexTables;
    Tables SlotTables;
    std::map<std::string, Ref<CrystalPropertyModifierTemplate>, std::less<>> PropertyModifierTemplates;
  };

  CrystalAttributeManager();
  ~CrystalAttributeManager() override;
  // Replaces Manifest, so plain pointers from earlier lookups may no longer be valid afterwards.
  void InitializeManager() override;

  // Returns null if no entry has this name. The pointer belongs to the manifest.
  CrystalAttributeTableTemplateInt* GetSlotEntryFromTable(std::string_view a_tableName) const;
  // Both return -1 if the table does not exist or no option is possible.
  int32_t GetSlotFromTable(std::string_view a_tableName, ServerShared::EventParticipant& a_participant) const;
  int32_t GetSetIndexFromTable(std::string_view a_tableName, ServerShared::EventParticipant& a_participant) const;
  // Returns a pointer that the manifest owns, or null for an unknown id.
  ClientGeneratorInformation* GetClientGenerator(int32_t a_generatorID) const;
  // Has no value if the table is unknown. No random number is drawn.
  std::optional<std::vector<int32_t>> GetAllValidSlotOptions(std::string_view a_tableName) const;
  Ref<CrystalPropertyModifierTemplate> GetModifierTemplate(std::string_view a_templateName) const;
  static Ref<CrystalPropertyModifierTemplate> FindModifier(std::string_view a_templateName);  // may return null

  // Not null once InitializeManager has run, even if loading failed. Code that replaces it must
  // keep it so, because the lookups do not check.
  Ref<CrystalAttributeManifest> Manifest;
};

}  // namespace qorv
