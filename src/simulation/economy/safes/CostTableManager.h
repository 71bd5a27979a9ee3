// The costs of actions. A CostTableAddress refers to one cost by table and index. Live events can replace tables
// temporarily (see CostTableData).
#pragma once

#include <map>
#include <string>
#include <vector>

#include "foundation/types/Enums.h"
#include "simulation/game/CoreManager.h"

namespace qorv {

class CostTableTemplate : public Object {
  QORV_TYPE(CostTableTemplate, Object)
 public:
  int32_t GetBaseCost(int32_t a_costTableIndex) const;  // indices beyond the end use the last value

  std::string m_debugName;
  int32_t m_templateID = 0;
  Enums::RTYPE m_resourceType = Enums::RTYPE::GOLD;
  std::vector<int32_t> m_costValues;
  bool m_hasPayThroughMinimum = false;
};

class CostTableAddress {
  QORV_STRUCT(CostTableAddress)
 public:
  CostTableAddress() = default;
  CostTableAddress(int32_t a_templateID, int32_t a_index) : TemplateID(a_templateID), Index(a_index) {}

  CostTableTemplate* Template() const;  // null if there is none
  // These return NONE, -1 and true if the table does not exist.
  Enums::RTYPE CostType() const;
  int32_t Cost() const;
  bool HasPayThroughMinimum() const;

  int32_t TemplateID = 0;
  int32_t Index = 0;

 private:
  mutable Ref<CostTableTemplate> m_template;
};

// The asset with the cost tables.
class CostTableManifestContainer : public TemplateObject {
  QORV_TYPE(CostTableManifestContainer, TemplateObject)
 public:
  std::vector<Ref<CostTableTemplate>> m_costTableTemplates;
};

class CostTableManager : public ManagerOf<CostTableManager> {
  QORV_TYPE(CostTableManager, CoreManager)
 public:
  static constexpr int32_t COST_TABLE_MANIFEST_TID = 589040957;

  class CostTableManifest : public CoreManifest {
    QORV_TYPE(CostTableManifest, CoreManifest)
   public:
    bool InitFromAsset(TemplateObject* a_asset) override;
    void OnPostLoad();

    std::vector<Ref<CostTableTemplate>> m_costTableTemplates;
    std::map<int32_t, Ref<CostTableTemplate>> CostTableTemplateMap;  // the first of duplicates is kept
  };

  CostTableManager();
  ~CostTableManager() override;
  void InitializeManager() override;

  bool IsValidCostTableTemplateID(int32_t a_templateId) const { return GetCostTableTemplate(a_templateId) != nullptr; }
  CostTableTemplate* GetCostTableTemplate(int32_t a_templateId) const;

  Ref<CostTableManifest> Manifest;
};

}  // namespace qorv
