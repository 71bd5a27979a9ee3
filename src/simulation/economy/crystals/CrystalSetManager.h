// The sets of crystals. Enough pieces of one set on a unit bring a bonus in battle; the more pieces, the better.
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

// A named text.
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

// From so many pieces on.
class CrystalSetEffectData : public Object {
  QORV_TYPE(CrystalSetEffectData, Object)
 public:
  CrystalSetEffectData() = default;
  CrystalSetEffectData(int32_t a_requiredSetPieces, FixedValue a_effectChance)
      : RequiredSetPieces(a_requiredSetPieces), EffectChance(a_effectChance) {}
  void InitializeMadlibEntries(const std::vector<std::string>& a_keys, const std::vector<std::string>& a_values);

  int32_t RequiredSetPieces = 0;
  std::vector<Ref<CrystalSetResultData>> SetResultData;
  FixedValue EffectChance;                     // of each trigger; 1 is nearly always
  std::vector<Ref<KEYVALUE>> m_madLibEntries;  // for the text
};

class CrystalSetTemplate : public Object {
  QORV_TYPE(CrystalSetTemplate, Object)
 public:
  static constexpr const char* CRYSTAL_SET_NAME_TABLE = "CrystalSetName";
  static constexpr const char* CRYSTAL_SET_TEXT_TABLE = "CrystalSetText";
  static constexpr const char* CRYSTAL_SET_SHORT_DESC_TABLE = "CrystalSetShortDescription";

  CrystalSetTemplate();
  ~CrystalSetTemplate() override;

  CrystalSetEffectData* GetSetEffectData(int32_t a_matchingSetCount) const;  // none for too few pieces
  std::string GetDisplayText(int32_t a_matchingSetCount) const;
  std::vector<int32_t> GetSetPieceRequirements() const;

  int32_t SetIndex = 0;
  std::string DebugName;
  Enums::CrystalSetEffectCategory EffectCategory = Enums::CrystalSetEffectCategory::None;  // what triggers it
  std::vector<Ref<CrystalSetEffectData>> EffectData;                                       // fewest pieces first
  Ref<LocalizationText> DisplayName;
  Ref<LocalizationText> ShortDescription;
  Ref<LocalizationText> m_displayText;
  int32_t m_combatIconTID = 0;
};

// The authored asset.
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
    std::map<int32_t, Ref<CrystalSetTemplate>> SetDataMap;  // of two with one index the first counts
  };

  CrystalSetManager();
  ~CrystalSetManager() override;
  void InitializeManager() override;
  static CrystalSetTemplate* Find(int32_t a_setIndex);  // also without a manager

  Ref<CrystalSetManifest> Manifest;
};

}  // namespace qorv
