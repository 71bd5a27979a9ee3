#include "simulation/town/buildings/BuildingData.h"

#include <algorithm>

#include "foundation/json/JsonMarks.h"
#include "foundation/types/Describe.h"
#include "foundation/types/FieldAttributes.h"
#include "localisation/LocalizationText.h"
#include "serialization/json/QSJsonReader.h"
#include "serialization/json/RecordMarks.h"
#include "simulation/effects/status/StatusEffectSet.h"
#include "simulation/game/GameInstance.h"
#include "simulation/ports/BuildingViewPort.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingAppearanceTemplate.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/town/buildings/BuildingManager.h"
#include "simulation/town/buildings/BuildingTemplate.h"
#include "simulation/town/grid/GridData.h"
#include "simulation/units/BuildingDataTowerSupport.h"
#include "simulation/units/TowerDataTemplate.h"

namespace qorv {

QORV_DESCRIBE_ENUM(BuildingData::BuildingFlags) {
  QORV_MEMBERS(BuildingData::BuildingFlags, None, StarBuilding, Fodder);
}

QORV_DESCRIBE(BuildingData) {
  type.Namespace("QorvSim.Common");
  type.With(New<JsonOptIn>());
  type.With(New<PropertyFlagsAttribute>(PropertyFlags::PF_SAVE));
  type.Add("m_buildingId", &Self::m_buildingId).JsonName("BID").AlsoRead("m_buildingId");
  type.Add("m_templateId", &Self::m_templateId).JsonName("TID").AlsoRead("m_templateId");
  type.Property("AppearanceID", &Self::AppearanceID, &Self::SetAppearanceID).JsonName("AID");
  type.Add("m_flags", &Self::m_flags).JsonName("FLG");
  type.Add("m_gridPos", &Self::m_gridPos).JsonName("POS").With(ReadBy<Self>([](Self& a_data, QSJsonReader& a_reader) {
    a_data.m_gridPos = IntVector2(a_reader.ValueAsString());
  }));
  type.Add("m_appearanceID", &Self::m_appearanceID).JsonReadOnly();
  type.Property("m_MainPOI", &Self::StarBuilding, &Self::SetStarBuilding).JsonReadOnly();
  type.With(MadeBy(&Self::ReadBuilding));
}
QORV_DESCRIBE(BuildingDataFodder) {
  type.Namespace("QorvSim.Common");
}
QORV_DESCRIBE(BuildingDataStarBuilding) {
  type.Namespace("QorvSim.Common");
}

BuildingData::BuildingData() = default;
BuildingData::~BuildingData() = default;

BuildingData::BuildingData(Ref<BuildingTemplate> a_template, TownData* a_townData) {
  SetUp(std::move(a_template), a_townData);
}
BuildingData::BuildingData(QSJsonReader& a_reader) {
  a_reader.ReadRecord(*this);
}
BuildingData::BuildingData(const BuildingDataStarBuilding& a_old) {
  CopyOldRecord(a_old);
  SetStarBuilding(true);
}
BuildingData::BuildingData(const BuildingDataFodder& a_old) {
  CopyOldRecord(a_old);
  SetIsFodder(true);
}

void BuildingData::SetUp(Ref<BuildingTemplate> a_template, TownData* a_townData) {
  SetTemplate(std::move(a_template));
  if (m_template->IsStarBuilding()) SetStarBuilding(true);
  if (a_townData) m_buildingId = a_townData->Grid->AllocBuildingId();
  SetAppearanceID(m_template->DefaultAppearanceID);
}

void BuildingData::CopyOldRecord(const BuildingData& a_old) {
  m_buildingId = a_old.m_buildingId;
  m_templateId = a_old.m_templateId;
  m_appearanceID = a_old.m_appearanceID;
  m_flags = a_old.m_flags;
  m_gridPos = a_old.m_gridPos;
}

Ref<BuildingData> BuildingData::CreateBuilding(int32_t a_templateId, TownData* a_townData) {
  const Ref<BuildingTemplate> found = BuildingManager::Get().FindBuilding(a_templateId);
  return found ? found->CreateData(a_townData) : nullptr;
}
Ref<BuildingData> BuildingData::CreateTower(int32_t a_templateId, TownData* a_townData) {
  const Ref<BuildingTemplate> found = BuildingManager::Get().FindTowerData(a_templateId);
  return found ? found->CreateData(a_townData) : nullptr;
}

// --- Reading ---

static Ref<BuildingData> MakeByTypeTag(const std::string& a_tag) {
  const auto names = [&](std::string_view a_class) { return a_tag.find(a_class) != std::string::npos; };
  // BuildingDataTowerSupport must be checked last: its name is part of the others.
  if (names("BuildingDataTowerSupportShieldGenerator")) return New<BuildingDataTowerSupportShieldGenerator>();
  if (names("BuildingDataTowerSupportTeleportDestination")) return New<BuildingDataTowerSupportTeleportDestination>();
  if (names("BuildingDataTowerSupportSatellite")) return New<BuildingDataTowerSupportSatellite>();
  if (names("BuildingDataTowerSupport")) return New<BuildingDataTowerSupport>();
  return nullptr;
}

Ref<BuildingData> BuildingData::ReadBuilding(QSJsonReader& a_reader) {
  Ref<BuildingData> record;
  a_reader.ProcessObject([&](QSJsonReader& a_member, const std::string& a_name) {
    if (a_name == "$type") {
      if (Ref<BuildingData> ofKind = MakeByTypeTag(a_member.ValueAsString())) record = ofKind;
      return;
    }
    if (!record) record = New<BuildingData>();
    a_member.ReadMember(*record, a_name);
  });
  return record;
}

void BuildingData::PostConstructInit(GameInstance* a_game) {
  Game = a_game;
  m_template = LoadTemplate();
  m_isPlaced = true;
  if (m_appearanceID != 0) {
    m_appearanceTemplate = BuildingManager::Get().GetAppearanceTemplate(m_appearanceID);
  } else if (m_template) {
    SetAppearanceID(m_template->DefaultAppearanceID);
  }
  if (!m_template) return;
  if (m_template->IsStarBuilding()) SetStarBuilding(true);
  if (a_game && a_game->CurrentTown && m_buildingId == 0) {
    m_buildingId = a_game->CurrentTown->Data->Grid->AllocBuildingId();
  }
}

// --- Template and appearance ---

Ref<BuildingTemplate> BuildingData::LoadTemplate() const {
  return BuildingManager::Get().FindBuilding(m_templateId);
}
void BuildingData::SetTemplate(Ref<BuildingTemplate> a_template) {
  m_template = std::move(a_template);
  m_templateId = m_template->TemplateID;
}

void BuildingData::SetAppearanceID(int32_t a_id) {
  if (a_id < 1) return;
  if (Ref<BuildingAppearanceTemplate> found = BuildingManager::Get().GetAppearanceTemplate(a_id)) {
    m_appearanceID = a_id;
    m_appearanceTemplate = found;
  }
}
BuildingAppearanceTemplate* BuildingData::AppearanceTemplate() const {
  if (!m_appearanceTemplate) m_appearanceTemplate = BuildingManager::Get().GetAppearanceTemplate(m_appearanceID);
  if (!m_appearanceTemplate && Template()) {
    m_appearanceTemplate = BuildingManager::Get().GetAppearanceTemplate(Template()->DefaultAppearanceID);
  }
  return m_appearanceTemplate.Get();
}
void BuildingData::SetAppearanceTemplate(Ref<BuildingAppearanceTemplate> a_appearance) {
  m_appearanceTemplate = std::move(a_appearance);
  m_appearanceID = m_appearanceTemplate ? m_appearanceTemplate->m_templateID : 0;
}

void BuildingData::SetFlag(BuildingFlags a_flag, bool a_on) {
  const auto flags = static_cast<int32_t>(m_flags);
  const auto flag = static_cast<int32_t>(a_flag);
  m_flags = static_cast<BuildingFlags>(a_on ? flags | flag : flags & ~flag);
}

LocalizationText* BuildingData::GetName() const {
  BuildingAppearanceTemplate* appearance = AppearanceTemplate();
  return appearance ? appearance->m_displayName.Get() : nullptr;
}

void BuildingData::CopyFrom(const BuildingData& a_other) {
  m_buildingId = a_other.m_buildingId;
  m_isPlaced = a_other.m_isPlaced;
}
void BuildingData::SetBuildingTemplate(int32_t a_appearanceID, Ref<BuildingTemplate> a_newTemplate) {
  if (a_newTemplate) SetTemplate(std::move(a_newTemplate));
  SetAppearanceID(a_appearanceID);
}
void BuildingData::ChangeTemplate(const BuildingAppearanceTemplate& a_appearance) {
  SetAppearanceID(a_appearance.m_templateID);
}

std::vector<Ref<BuildingAppearanceTemplate>> BuildingData::GetAlternativeBuildings(bool a_removeSelf,
                                                                                   bool /*a_sort*/) const {
  const BuildingAppearanceTemplate* current = AppearanceTemplate();
  if (!IsFodder() || !current) return {};
  const auto* all = BuildingManager::Get().GetBuildingAppearances(current->m_buildingTemplateID);
  if (!all) return {};
  std::vector<Ref<BuildingAppearanceTemplate>> result = *all;
  if (a_removeSelf) std::erase(result, Ref<BuildingAppearanceTemplate>(AppearanceTemplate()));
  return result;
}

int32_t BuildingData::GetHealthForLevel(int32_t a_level) const {
  return Template()->GetHealthForLevel(a_level);
}

InterfaceRef<BuildingView> BuildingData::Instantiate() const {
  const BuildingAppearanceTemplate* appearance = AppearanceTemplate();
  return appearance ? appearance->Instantiate() : nullptr;
}

void BuildingData::OnDestruction(BuildingInstance& a_building, TargetableInstance* /*a_destroyer*/) {
  a_building.StatusEffects()->ClearStatusEffects();
}

}  // namespace qorv
