#include "ui/friends/PlayerProfileTokenEntry.h"

#include "engine/screen/Picture.h"
#include "engine/view/Material.h"
#include "foundation/types/Describe.h"
#include "simulation/player/CitizenData.h"
#include "simulation/units/TowerDataTemplate.h"
#include "simulation/units/UnitTemplate.h"
#include "ui/base/Screens.h"
#include "ui/base/icons/SpriteDisplayData.h"
#include "ui/flow/CommonLooks.h"

namespace qorv {

QORV_DESCRIBE(PlayerProfileTokenEntry) {
  QORV_FIELDS(m_portrait);
}

PlayerProfileTokenEntry::PlayerProfileTokenEntry() = default;
PlayerProfileTokenEntry::~PlayerProfileTokenEntry() = default;

void PlayerProfileTokenEntry::Init(const UnitTemplate* a_unit) {
  if (a_unit) SpriteDisplayData::UpdateImage(m_portrait, a_unit->GetIcon());
}
void PlayerProfileTokenEntry::Init(const TowerDataTemplate* a_tower) {
  if (a_tower) SpriteDisplayData::UpdateImage(m_portrait, a_tower->GetInspectionIcon());
}

void PlayerProfileTokenEntry::LoadDefenseTowerData(const TowerDataTemplate* a_tower) {
  if (!a_tower) return;
  m_CitizenData = nullptr;
  m_LockedUnitTemplate = nullptr;
  Init(a_tower);
  SetPortraitGreyScale();
}
void PlayerProfileTokenEntry::LoadCitizenData(Ref<UnitTemplate> a_unit) {
  m_CitizenData = nullptr;
  m_LockedUnitTemplate = std::move(a_unit);
  UpdateCitizenData(nullptr);
}
void PlayerProfileTokenEntry::UpdateCitizenData(const CitizenData* a_citizen) {
  const bool isKnown = a_citizen && m_CitizenData;
  if (isKnown && a_citizen->TemplateID() != m_CitizenData->TemplateID()) return;
  const UnitTemplate* unit = isKnown ? a_citizen->Template() : m_LockedUnitTemplate.Get();
  if (!unit) return;
  Init(unit);
  SetPortraitGreyScale();
}
void PlayerProfileTokenEntry::SetPortraitGreyScale() {
  if (!m_portrait) return;
  if (Screens::Looks()) m_portrait->SetMaterial(Ref<Material>(Screens::Looks()->RecommendedMaterial()));
  m_portrait->SetColor(m_portrait->GetSprite() ? Color::White : Color::Clear);
}

}  // namespace qorv
