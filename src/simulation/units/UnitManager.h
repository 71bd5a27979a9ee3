// Loads all unit templates from one manifest at start-up and finds them.
#pragma once

#include <map>
#include <string>
#include <unordered_map>
#include <vector>

#include "serialization/ETLAttributes.h"
#include "simulation/game/CoreManager.h"
#include "simulation/units/UnitTemplate.h"

namespace qorv {

// The authored asset that contains all unit templates.
class UnitManifestContainer : public TemplateObject {
  QORV_TYPE(UnitManifestContainer, TemplateObject)
 public:
  UnitManifestContainer() = default;
  std::vector<Ref<UnitTemplate>> m_templates;
};

class UnitManager : public ManagerOf<UnitManager>, public IETLGenerator {
  QORV_TYPE(UnitManager, CoreManager)
 public:
  static constexpr int32_t UNIT_MANIFEST_TID = 1254059265;

  class UnitManifest : public CoreManifest {
    QORV_TYPE(UnitManifest, CoreManifest)
   public:
    UnitManifest() = default;

    std::vector<Ref<UnitTemplate>> UnitTemplates;

    // Built after loading. If several templates have the same id, the last one counts.
    std::unordered_map<int32_t, Ref<UnitTemplate>> UnitDictionary;
    std::map<int32_t, std::vector<Ref<UnitTemplate>>> BandRewardDictionary;
    std::map<std::string, Ref<UnitTemplate>> ResourceIDMap;
    int32_t CitizenCount = 0;

    bool InitFromAsset(TemplateObject* a_asset) override;
    void OnPostLoad();
  };

  UnitManager();
  ~UnitManager() override;

  Ref<UnitManifest> Manifest;

  void InitializeManager() override;
  // Return null if there is no match.
  Ref<UnitTemplate> FindUnit(int32_t a_templateID) const;
  Ref<UnitTemplate> FindUnit(const std::string& a_debugName) const;
  const std::vector<Ref<UnitTemplate>>* GetNewUnitsAtPvPBand(int32_t a_band) const;
  bool IsUnitResource(const std::string& a_tokenResourceID) const;
  Ref<UnitTemplate> GetResourceTemplate(const std::string& a_tokenResourceID) const;
  int32_t CitizenCount() const { return Manifest ? Manifest->CitizenCount : 0; }
  std::vector<Ref<Object>> GetETLObjects() override;

  static int32_t GetNumberUnitFactions(const std::vector<int32_t>& a_units, Enums::FACTION a_faction);
};

}  // namespace qorv
