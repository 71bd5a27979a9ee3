#include "simulation/units/BuildingDataDefenseTower.h"

#include <algorithm>
#include <array>
#include <string_view>

#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "foundation/types/QuickAs.h"
#include "serialization/json/QSJsonReader.h"
#include "serialization/json/RecordMarks.h"
#include "simulation/combat/recording/InputRecorder.h"
#include "simulation/game/GameInstance.h"
#include "simulation/player/DefenseTowerUnitData.h"
#include "simulation/ports/BuildingViewPort.h"
#include "simulation/ports/TowerViewPort.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/town/buildings/BuildingManager.h"
#include "simulation/town/grid/BuildingTileOccupant.h"
#include "simulation/town/grid/GridData.h"
#include "simulation/units/BuildingDataTowerSupport.h"
#include "simulation/units/CombatProtection.h"
#include "simulation/units/TowerDataTemplate.h"

namespace qorv {

QORV_DESCRIBE(BuildingDataDefenseTower) {
  type.Namespace("QorvSim.Common");
  type.With(MadeBy(&Self::ReadTower));
}
QORV_DESCRIBE(BuildingDataLinkedDefenseTower) {
  type.Namespace("QorvSim.Common");
}
QORV_DESCRIBE(BuildingDataArtilleryDefenseTower) {
  type.Namespace("QorvSim.Common");
  type.Add("m_targetBuildingIDs", &Self::m_targetBuildingIDs).InJson();
}
QORV_DESCRIBE(BuildingDataSatelliteTower) {
  type.Namespace("QorvSim.Common");
  type.Add("m_satelliteTowerIDs", &Self::m_satelliteTowerIDs).InJson();
}
QORV_DESCRIBE(BuildingDataShieldGenerator) {
  type.Namespace("QorvSim.Common");
  type.Add("m_targetBuildingIDs", &Self::m_targetBuildingIDs).InJson();
}
QORV_DESCRIBE(BuildingDataMultiDefenseTower) {
  type.Namespace("QorvSim.Common");
  type.Add("m_copyIds", &Self::m_copyIds).InJson();
}
QORV_DESCRIBE(BuildingDataPairedDefenseTower) {
  type.Namespace("QorvSim.Common");
  type.Add("SupportBuildingID", &Self::SupportBuildingID).InJson();
}
QORV_DESCRIBE(BuildingDataTeleportTower) {
  type.Namespace("QorvSim.Common");
}

LogSubSystem& BuildingDataDefenseTower::SubSys = LogSubSystem::Create("BuildingDataDefenseTower", LogLevel::All);

BuildingDataDefenseTower::BuildingDataDefenseTower() : m_attackCooldownModifier(New<ScalableIntPropertyModifier>()) {}
BuildingDataDefenseTower::BuildingDataDefenseTower(Ref<BuildingTemplate> a_template, TownData* a_townData)
    : BuildingData(std::move(a_template), a_townData), m_attackCooldownModifier(New<ScalableIntPropertyModifier>()) {
  Init();
}
BuildingDataDefenseTower::~BuildingDataDefenseTower() = default;

// Creates the variant whose name is part of the type tag. The tag should be the first member, because ReadTower
// discards what it has read before the tag.
static Ref<BuildingDataDefenseTower> CreateByTag(std::string_view a_tag) {
  using Make = Ref<BuildingDataDefenseTower> (*)();
  static const std::array<std::pair<std::string_view, Make>, 6> kinds = {{
      {"BuildingDataMultiDefenseTower",
       [] { return Ref<BuildingDataDefenseTower>(New<BuildingDataMultiDefenseTower>()); }},
      {"BuildingDataPairedDefenseTower",
       [] { return Ref<BuildingDataDefenseTower>(New<BuildingDataPairedDefenseTower>()); }},
      {"BuildingDataArtilleryDefenseTower",
       [] { return Ref<BuildingDataDefenseTower>(New<BuildingDataArtilleryDefenseTower>()); }},
      {"BuildingDataSatelliteTower", [] { return Ref<BuildingDataDefenseTower>(New<BuildingDataSatelliteTower>()); }},
      {"BuildingDataShieldGenerator", [] { return Ref<BuildingDataDefenseTower>(New<BuildingDataShieldGenerator>()); }},
      {"BuildingDataTeleportTower", [] { return Ref<BuildingDataDefenseTower>(New<BuildingDataTeleportTower>()); }},
  }};
  for (const auto& [name, make] : kinds) {
    if (a_tag.find(name) != std::string_view::npos) return make();
  }
  return nullptr;
}

Ref<BuildingDataDefenseTower> BuildingDataDefenseTower::ReadTower(QSJsonReader& a_reader) {
  Ref<BuildingDataDefenseTower> tower;
  a_reader.ProcessObject([&](QSJsonReader& a_value, const std::string& a_name) {
    if (a_name == "$type") {
      if (Ref<BuildingDataDefenseTower> tagged = CreateByTag(a_value.ValueAsString())) tower = std::move(tagged);
      return;
    }
    if (!tower) tower = New<BuildingDataDefenseTower>();
    a_value.ReadMember(*tower, a_name);
  });
  return tower;
}

TowerDataTemplate* BuildingDataDefenseTower::DataTemplate() const {
  return QuickAs<TowerDataTemplate>(Template());
}
Ref<BuildingTemplate> BuildingDataDefenseTower::LoadTemplate() const {
  return BuildingManager::Get().FindTowerData(m_templateId);
}

void BuildingDataDefenseTower::Init() {
  if (AppearanceID() < 1) {
    if (const BuildingTemplate* tower = Template()) SetAppearanceID(tower->DefaultAppearanceID);
  } else {
    AppearanceTemplate();  // looks up and caches the template
  }
}

int32_t BuildingDataDefenseTower::Level() const {
  return TowerData ? TowerData->Level : 0;
}
int32_t BuildingDataDefenseTower::GetHealthForLevel(int32_t a_level) const {
  const TowerDataTemplate* tower = DataTemplate();
  return tower ? tower->GetHealthForLevel(a_level) : 0;
}

InterfaceRef<BuildingView> BuildingDataDefenseTower::Instantiate() const {
  InterfaceRef<BuildingView> view = BuildingData::Instantiate();
  const TowerDataTemplate* tower = DataTemplate();
  if (!view || !tower) return view;
  const InterfaceRef<TowerView> part = TowerViewPort::Get().AddView(*view, tower->m_maxRotSpeed >= 1);
  if (part) part->SetTowerData(*this);
  return view;
}

int32_t BuildingDataDefenseTower::GetBaseAttackCooldownInTicks() const {
  const TowerDataTemplate* tower = DataTemplate();
  return tower ? (tower->m_cooldown * InputRecorder::COMBAT_FRAME_RATE).ToInt() : 0;
}
int32_t BuildingDataDefenseTower::GetModifiedAttackCooldownInTicks() const {
  const int32_t ticks = m_attackCooldownModifier->ModifyBaseValue(GetBaseAttackCooldownInTicks());
  return ticks == 0 ? 1 : ticks;
}
void BuildingDataDefenseTower::AddAttackCooldownPercentModifier(
    const PropertyModifierDelegate<FixedValue>& a_modifier) {
  m_attackCooldownModifier->AddScalarModifier(a_modifier);
}
void BuildingDataDefenseTower::RemoveAttackCooldownPercentModifier(
    const PropertyModifierDelegate<FixedValue>& a_modifier) {
  m_attackCooldownModifier->RemoveScalarModifier(a_modifier);
}
void BuildingDataDefenseTower::OnEndCombat(BuildingInstance& /*a_building*/) {
  ResetAllProperties();
}

std::optional<BuildingDataDefenseTower::Buildings> BuildingDataDefenseTower::CreateAndLinkSupportBuildingInstances(
    BuildingInstance& a_mainBuilding) {
  return Buildings{&a_mainBuilding};
}
int32_t BuildingDataDefenseTower::ExpectedLinkedCount() const {
  const TowerDataTemplate* tower = DataTemplate();
  return tower ? tower->m_numCopies : 0;
}
int32_t BuildingDataDefenseTower::SupportTemplateID() const {
  const TowerDataTemplate* tower = DataTemplate();
  return tower ? tower->SupportBuildingTemplateID : -1;
}

TownData* BuildingDataDefenseTower::CurrentTown() const {
  return Game && Game->CurrentTown ? Game->CurrentTown->Data.Get() : nullptr;
}
BuildingInstance* BuildingDataDefenseTower::Find(int32_t a_buildingID) const {
  const TownData* town = CurrentTown();
  const BuildingTileOccupant* found = town && town->Grid ? town->Grid->FindBuilding(a_buildingID) : nullptr;
  return found ? found->BuildingInstance() : nullptr;
}

// --- BuildingDataLinkedDefenseTower ---

void BuildingDataLinkedDefenseTower::PostConstructInit(GameInstance* a_game) {
  BuildingData::PostConstructInit(a_game);
  const TownData* town = CurrentTown();
  std::vector<int32_t>& links = Links();
  if (!town || static_cast<int32_t>(links.size()) >= BuildingDataDefenseTower::ExpectedLinkedCount()) return;
  for (const Ref<BuildingData>& building : town->Grid->AllBuildings()) {
    const BuildingTemplate* kind = building->Template();
    if (kind && kind->TemplateID == SupportTemplateID()) links.push_back(building->m_buildingId);
  }
}

void BuildingDataLinkedDefenseTower::OnStartCombat(BuildingInstance& a_building) {
  for (int32_t id : Links()) {
    BuildingInstance* linked = Find(id);
    if (!linked) continue;
    CombatProtection::Protect(*linked, a_building);
    OnProtected(*linked);
  }
}
void BuildingDataLinkedDefenseTower::OnEndCombat(BuildingInstance& /*a_building*/) {
  for (int32_t id : Links()) {
    if (BuildingInstance* linked = Find(id)) CombatProtection::Unprotect(*linked);
  }
}
void BuildingDataLinkedDefenseTower::OnDestruction(BuildingInstance& /*a_building*/, TargetableInstance* a_destroyer) {
  for (int32_t id : std::vector<int32_t>(Links())) {
    if (const Ref<BuildingInstance> linked = Find(id)) {
      CombatProtection::Unprotect(*linked);
      linked->Destroy(false, a_destroyer);
    }
  }
}

std::optional<BuildingDataDefenseTower::Buildings> BuildingDataLinkedDefenseTower::CreateLinkedBuildings(
    BuildingInstance& a_mainBuilding) {
  const TowerDataTemplate* tower = DataTemplate();
  if (!tower) return std::nullopt;
  Buildings buildings{&a_mainBuilding};
  if (tower->m_numCopies < 1) return buildings;
  TownData* town = CurrentTown();
  if (!town) return std::nullopt;

  for (int32_t i = 0; i < tower->m_numCopies; ++i) {
    const Ref<BuildingDataTowerSupport> support = tower->CreateSupportBuildingData(town);
    if (!support) return std::nullopt;
    buildings.push_back(New<BuildingInstance>(support, Game, a_mainBuilding.Level()));
    Links().push_back(support->m_buildingId);
    support->SupportedTowerID = m_buildingId;
  }
  return buildings;
}

// --- BuildingDataArtilleryDefenseTower ---

void BuildingDataArtilleryDefenseTower::PostConstructInit(GameInstance* a_game) {
  BuildingDataLinkedDefenseTower::PostConstructInit(a_game);
  if (!CurrentTown()) return;
  for (int32_t id : m_targetBuildingIDs) {
    const BuildingInstance* target = Find(id);
    const auto satellite = target ? As<BuildingDataTowerSupportSatellite>(target->Data) : nullptr;
    if (satellite && satellite->SupportedTowerID == 0) satellite->SupportedTowerID = m_buildingId;
  }
}
void BuildingDataArtilleryDefenseTower::OnProtected(BuildingInstance& a_linked) {
  m_targetPositions.push_back(a_linked.Position());
}
void BuildingDataArtilleryDefenseTower::OnEndCombat(BuildingInstance& a_building) {
  BuildingDataLinkedDefenseTower::OnEndCombat(a_building);
  m_targetPositions.clear();
}
std::optional<BuildingDataDefenseTower::Buildings>
BuildingDataArtilleryDefenseTower::CreateAndLinkSupportBuildingInstances(BuildingInstance& a_mainBuilding) {
  return CreateLinkedBuildings(a_mainBuilding);
}

// --- BuildingDataSatelliteTower ---

void BuildingDataSatelliteTower::OnProtected(BuildingInstance& a_linked) {
  const auto found = std::find(SatelliteTowers.begin(), SatelliteTowers.end(), &a_linked);
  if (found == SatelliteTowers.end()) SatelliteTowers.push_back(&a_linked);
}
const BuildingDataDefenseTower::Buildings& BuildingDataSatelliteTower::GetSatelliteTowers() {
  if (static_cast<int32_t>(SatelliteTowers.size()) == ExpectedLinkedCount()) return SatelliteTowers;
  SatelliteTowers.clear();
  for (int32_t id : m_satelliteTowerIDs) {
    if (BuildingInstance* satellite = Find(id)) SatelliteTowers.push_back(satellite);
  }
  return SatelliteTowers;
}
std::optional<BuildingDataDefenseTower::Buildings> BuildingDataSatelliteTower::CreateAndLinkSupportBuildingInstances(
    BuildingInstance& a_mainBuilding) {
  return CreateLinkedBuildings(a_mainBuilding);
}

// --- BuildingDataMultiDefenseTower ---

void BuildingDataMultiDefenseTower::PostConstructInit(GameInstance* a_game) {
  BuildingData::PostConstructInit(a_game);
  const TownData* town = CurrentTown();
  if (!town || static_cast<int32_t>(m_copyIds.size()) >= ExpectedLinkedCount()) return;
  m_copyIds.clear();
  for (const Ref<BuildingData>& building : town->Grid->AllBuildings()) {
    if (As<BuildingDataMultiDefenseTower>(building) && building->m_templateId == m_templateId &&
        building->m_buildingId != m_buildingId) {
      m_copyIds.push_back(building->m_buildingId);
    }
  }
}
bool BuildingDataMultiDefenseTower::IsCopy(const std::vector<Ref<TargetableInstance>>& a_allTargets) const {
  return std::any_of(a_allTargets.begin(), a_allTargets.end(), [this](const Ref<TargetableInstance>& a_target) {
    return As<BuildingInstance>(a_target) &&
           std::find(m_copyIds.begin(), m_copyIds.end(), a_target->InstanceID()) != m_copyIds.end();
  });
}
std::optional<BuildingDataDefenseTower::Buildings> BuildingDataMultiDefenseTower::CreateAndLinkSupportBuildingInstances(
    BuildingInstance& a_mainBuilding) {
  const TowerDataTemplate* tower = DataTemplate();
  if (!tower) return std::nullopt;
  Buildings buildings{&a_mainBuilding};
  if (tower->m_numCopies < 1) return buildings;
  TownData* town = CurrentTown();
  if (!town) return std::nullopt;

  std::vector<Ref<BuildingDataMultiDefenseTower>> group{this};
  for (int32_t i = 0; i < tower->m_numCopies; ++i) {
    Ref<BuildingDataMultiDefenseTower> copy = tower->CreateCopyTowerData(town);
    if (!copy) return std::nullopt;
    copy->TowerData = TowerData;
    buildings.push_back(New<BuildingInstance>(copy, Game, a_mainBuilding.Level()));
    group.push_back(std::move(copy));
  }
  for (size_t a = 0; a < group.size(); ++a) {
    for (size_t b = a + 1; b < group.size(); ++b) {
      group[a]->m_copyIds.push_back(group[b]->m_buildingId);
      group[b]->m_copyIds.push_back(group[a]->m_buildingId);
    }
  }
  return buildings;
}

// --- BuildingDataPairedDefenseTower ---

void BuildingDataPairedDefenseTower::LinkData(BuildingDataTowerSupport& a_support) {
  a_support.LinkData(*this);
}
void BuildingDataPairedDefenseTower::PostConstructInit(GameInstance* a_game) {
  BuildingData::PostConstructInit(a_game);
  const TownData* town = CurrentTown();
  if (!town) return;
  for (const Ref<BuildingTileOccupant>& occupant : town->Grid->GetBuildings(false)) {
    const Ref<BuildingDataTowerSupport> support =
        As<BuildingDataTowerSupport>(Ref<BuildingData>(occupant->BuildingData()));
    if (!support) continue;
    const bool isMine =
        SupportBuildingID == 0 ? support->SupportedTowerID == m_buildingId : support->m_buildingId == SupportBuildingID;
    if (!isMine) continue;
    SupportBuildingID = support->m_buildingId;
    support->LinkData(*this);
    return;
  }
}
std::optional<BuildingDataDefenseTower::Buildings>
BuildingDataPairedDefenseTower::CreateAndLinkSupportBuildingInstances(BuildingInstance& a_mainBuilding) {
  const TowerDataTemplate* tower = DataTemplate();
  TownData* town = CurrentTown();
  const Ref<BuildingDataTowerSupport> support = tower && town ? tower->CreateSupportBuildingData(town) : nullptr;
  if (!support) return std::nullopt;
  Buildings buildings{&a_mainBuilding, New<BuildingInstance>(support, Game, a_mainBuilding.Level())};
  SupportBuildingID = support->m_buildingId;
  support->SupportedTowerID = m_buildingId;
  LinkData(*support);
  return buildings;
}

// --- BuildingDataTeleportTower ---

void BuildingDataTeleportTower::OnStartCombat(BuildingInstance& a_building) {
  if (BuildingInstance* support = Find(SupportBuildingID)) CombatProtection::Protect(*support, a_building);
}
void BuildingDataTeleportTower::OnEndCombat(BuildingInstance& /*a_building*/) {
  if (BuildingInstance* support = Find(SupportBuildingID)) CombatProtection::Unprotect(*support);
}
void BuildingDataTeleportTower::OnDestruction(BuildingInstance& a_building, TargetableInstance* a_destroyer) {
  BuildingData::OnDestruction(a_building, a_destroyer);
  if (const Ref<BuildingInstance> support = Find(SupportBuildingID)) {
    CombatProtection::Unprotect(*support);
    support->Destroy(false, a_destroyer);
  }
}

}  // namespace qorv
