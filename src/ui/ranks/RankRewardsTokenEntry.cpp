#include "ui/ranks/RankRewardsTokenEntry.h"

#include "foundation/types/Describe.h"
#include "simulation/units/TowerDataTemplate.h"
#include "simulation/units/UnitTemplate.h"
#include "ui/army/TokenView.h"
#include "ui/army/UnitDetailsUI.h"
#include "ui/base/GameSettings.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/UIManager.h"

namespace qorv {

QORV_DESCRIBE(RankRewardsTokenEntry) {
  QORV_FIELDS(m_face);
  QORV_METHODS(OnEntryClicked);
}

RankRewardsTokenEntry::RankRewardsTokenEntry() = default;
RankRewardsTokenEntry::~RankRewardsTokenEntry() = default;

UnitTemplate* RankRewardsTokenEntry::GetCitizenTemplate() const {
  return m_unit.Get();
}
TowerDataTemplate* RankRewardsTokenEntry::GetTowerDataTemplate() const {
  return m_tower.Get();
}

void RankRewardsTokenEntry::LoadCitizenData(UnitTemplate& a_template) {
  ClearData();
  m_unit = &a_template;
  if (m_face) m_face->Init(&a_template, true, true);
  m_initialized = true;
}
void RankRewardsTokenEntry::LoadDefenseTowerData(TowerDataTemplate& a_template) {
  ClearData();
  m_tower = &a_template;
  if (m_face) m_face->Init(&a_template, true, true);
  m_initialized = true;
}
void RankRewardsTokenEntry::ClearData() {
  if (m_face) m_face->Clear();
  m_unit = nullptr;
  m_tower = nullptr;
  m_initialized = false;
}

void RankRewardsTokenEntry::OnEntryClicked() {
  if (!m_initialized) return;
  auto* details = UIManager::Get().OpenUI<UnitDetailsUI>(GameSettings::Screens().UnitDetailsNoCharUITID());
  if (!details) return;
  details->TurnOnClickBlocker(true);
  details->SkipUIRendererCleanup = true;
  m_unit ? details->DisplayCitizen(m_unit.Get(), false) : details->DisplayTower(m_tower.Get());
}

}  // namespace qorv
