#include "simulation/economy/safes/CostTableManager.h"

#include <algorithm>

#include "foundation/collections/FindIn.h"
#include "foundation/json/JsonMarks.h"
#include "foundation/types/Describe.h"
#include "simulation/game/TakeList.h"

namespace qorv {

QORV_DESCRIBE(CostTableTemplate) {
  QORV_FIELDS(m_debugName, m_templateID, m_resourceType, m_costValues, m_hasPayThroughMinimum);
}
QORV_DESCRIBE_STRUCT(CostTableAddress) {
  QORV_FIELDS(TemplateID, Index);
}
QORV_DESCRIBE(CostTableManifestContainer) {
  QORV_FIELDS(m_costTableTemplates);
}
QORV_DESCRIBE(CostTableManager) {}
QORV_DESCRIBE(CostTableManager::CostTableManifest) {
  type.In<CostTableManager>();
  QORV_FIELDS(m_costTableTemplates);
  type.Method("OnPostLoad", &Self::OnPostLoad).With(New<JsonAfterRead>());
}

int32_t CostTableTemplate::GetBaseCost(int32_t a_costTableIndex) const {
  if (a_costTableIndex < 0 || m_costValues.empty()) return 0;
  return m_costValues[std::min(static_cast<size_t>(a_costTableIndex), m_costValues.size() - 1)];
}

CostTableTemplate* CostTableAddress::Template() const {
  if (!m_template) {
    m_template = CostTableManager::Get().GetCostTableTemplate(TemplateID);
  }
  return m_template.Get();
}
Enums::RTYPE CostTableAddress::CostType() const {
  return Template() ? m_template->m_resourceType : Enums::RTYPE::NONE;
}
int32_t CostTableAddress::Cost() const {
  return Template() ? m_template->GetBaseCost(Index) : -1;
}
bool CostTableAddress::HasPayThroughMinimum() const {
  return !Template() || m_template->m_hasPayThroughMinimum;
}

bool CostTableManager::CostTableManifest::InitFromAsset(TemplateObject* a_asset) {
  return TakeList(*this, m_costTableTemplates, a_asset, &CostTableManifestContainer::m_costTableTemplates);
}

void CostTableManager::CostTableManifest::OnPostLoad() {
  CostTableTemplateMap.clear();
  for (const auto& table : m_costTableTemplates) CostTableTemplateMap.emplace(table->m_templateID, table);
}

CostTableManager::CostTableManager() {
  InitializeManager();
}
CostTableManager::~CostTableManager() = default;

void CostTableManager::InitializeManager() {
  Manifest = LoadManifestJSON<CostTableManifest>(COST_TABLE_MANIFEST_TID);
}

CostTableTemplate* CostTableManager::GetCostTableTemplate(int32_t a_templateId) const {
  if (a_templateId <= 0 || !Manifest) return nullptr;
  return FindIn(Manifest->CostTableTemplateMap, a_templateId);
}

}  // namespace qorv
