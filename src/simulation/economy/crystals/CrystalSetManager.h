// The crystal sets. A unit that wears enough crystals of one set gets a bonus in battle, which increases with the
// number of crystals.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "foundation/math/FixedValue.h"
#include "foundation/types/Enums.h"
#include "simulation/game/CoreManager.h"

namespace qorv {

class CombatEffectLevelResults;
class CombatResultEffectInfo;
class LocalizationText;
class SerializedCombatResultEffectInfo;

// A key and its text.
class KEYVALUE : public Object {
  QORV_TYPE(KEYVALUE, Object)
 public:
  KEYVALUE() = default;
  KEYVALUE(std::string a_key, std::string a_value) : key(std::move(a_key)), value(std::move(a_value)) {}
  std::string key;
  std::string value;
};

class CrystalSetResultData : public Object {
  QORV_TYPE(CrystalSetResultData, Object)
 public:
  CrystalSetResultData();
  explicit CrystalSetResultData(Ref<SerializedCombatResultEffectInfo> a_info);
  ~CrystalSetResultData() override;
  CombatResultEffectInfo* ResultEffectInfo() const;

  Ref<CombatEffectLevelResults> EffectResults;

 private:
  Ref<SerializedCombatResultEffectInfo> m_internalResultEffectInfo;
};

// The bonus for a number of crystals of the same set.
class CrystalSetEffectData : public Object {
  QORV_TYPE(CrystalSetEffectData, Object)
 public:
  CrystalSetEffectData() = default;
  CrystalSetEffectData(int32_t a_requiredSetPieces, FixedValue a_effectChance)
      : RequiredSetPieces(a_requiredSetPieces), EffectChance(a_effectChance) {}
  void InitializeMadlibEntries(const std::vector<std::string>& a_keys, const std::vector<std::string>& a_values);

  int32_t RequiredSetPieces = 0;
  std::vector<Ref<CrystalSetResultData>> SetResultData;
  FixedValue EffectChance;                     // for each trigger; 1 can still fail, though rarely
  std::vector<Ref<KEYVALUE>> m_madLibEntries;  // arguments of the display text
};

class CrystalSetTemplate : public Object {
  QORV_TYPE(CrystalSetTemplate, Object)
 public:
  static constexpr const char* CRYSTAL_SET_NAME_TABLE = "CrystalSetName";
  static constexpr const char* CRYSTAL_SET_TEXT_TABLE = "CrystalSetText";
  static constexpr const char* CRYSTAL_SET_SHORT_DESC_TABLE = "CrystalSetShortDescription";

  CrystalSetTemplate();
  ~CrystalSetTemplate() override;

  CrystalSetEffectData* GetSetEffectData(int32_t a_matchingSetCount) const;  // null for too few crystals
  std::string GetDisplayText(int32_t a_matchingSetCount) const;
  std::vector<int32_t> GetSetPieceRequirements() const;

  int32_t SetIndex = 0;
  std::string DebugName;
  Enums::CrystalSetEffectCategory EffectCategory = Enums::CrystalSetEffectCategory::None;  // what triggers the bonus
  std::vector<Ref<CrystalSetEffectData>> EffectData;  // by RequiredSetPieces, ascending
  Ref<LocalizationText> DisplayName;
  Ref<LocalizationText> ShortDescription;  // not used
  Ref<LocalizationText> m_displayText;
  int32_t m_combatIconTID = 0;
};

// The asset with the sets.
class CrystalSetManifestContainer : public TemplateObject {
  QORV_TYPE(CrystalSetManifestContainer, TemplateObject)
 public:
  std::vector<Ref<CrystalSetTemplate>> m_setData;
};

class CrystalSetManager : public ManagerOf<CrystalSetManager> {
  QORV_TYPE(CrystalSetManager, CoreManager)
 public:
  static constexpr int32_t CRYSTAL_SET_MANIFEST_TID = 1440578261;

  class CrystalSetManifest : public CoreManifest {
    QORV_TYPE(CrystalSetManifest, CoreManifest)
   public:
    bool InitFromAsset(TemplateObject* a_asset) override;
    void OnPostLoad();

    std::vector<Ref<CrystalSetTemplate>> m_setData;
    std::map<int32_t, Ref<CrystalSetTemplate>> SetDataMap;  // the first of duplicates is kept
  };

  CrystalSetManager();
  ~CrystalSetManager() override;
  void InitializeManager() override;
  static CrystalSetTemplate* Find(int32_t a_setIndex);  // may return null

  Ref<CrystalSetManifest> Manifest;
};

}  // namespace qorv
