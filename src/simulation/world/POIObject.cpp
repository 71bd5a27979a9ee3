/*
 * Describes the fields of the layout objects to the type system, gives each kind its color and
 * copies the objects. Buildings and monster groups store a TemplateID; Template() looks it up in
 * BuildingManager or UnitManager when asked and keeps the result in a mutable Ref. Code that uses
 * Template() has to expect null if the id is unknown. A copy does not receive the Location, so the
 * caller of Copy has to place it.
 */
#include "simulation/world/POIObject.h"

#include <algorithm>

#include "foundation/types/Describe.h"
#include "simulation/town/buildings/BuildingManager.h"
#include "simulation/units/TowerDataTemplate.h"
#include "simulation/units/UnitManager.h"
#include "simulation/units/UnitTemplate.h"
#include "simulation/world/POIGrid.h"

namespace qorv {

QORV_DESCRIBE(POIObject) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(Size, Location);
}
QORV_DESCRIBE(POIRoad) {
  type.Namespace("QorvSim.Common");
}
QORV_DESCRIBE(POIWall) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(Tier);
}
QORV_DESCRIBE(POIGate) {
  type.Namespace("QorvSim.Common");
}
QORV_DESCRIBE(POIBuilding) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(Tier, HP, ResourcesAvail, LootTemplateID, IsDefenseTower, MainPOIBuilding, m_starValue, TemplateID, m_id,
              SupportBuildingIDs);
}
QORV_DESCRIBE(POIMonsterGroup) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(TemplateID, m_count, m_level, m_wander, m_useRoads, OnRoad);
}
QORV_DESCRIBE(POILargeObjectPlaceholder) {
  type.Namespace("QorvSim.Common");
}

// --- Colors for a layout editor ---

Color POIObject::DefaultColor() const {
  return Color::White;
}
Color POIRoad::DefaultColor() const {
  return {0.6f, 0.4f, 0.2f};
}
Color POIWall::DefaultColor() const {
  return {0.6f, 0.6f, 0.6f};
}
Color POIGate::DefaultColor() const {
  return {0.35f, 0.35f, 0.35f};
}
Color POIBuilding::DefaultColor() const {
  return {0, 1, 1};
}
Color POIMonsterGroup::DefaultColor() const {
  return {0.8f, 0, 0};
}
Color POILargeObjectPlaceholder::DefaultColor() const {
  return {1, 0.92f, 0.016f};
}

// --- Walls ---

Ref<POIObject> POIWall::Copy() const {
  auto copy = New<POIWall>();
  copy->Tier = Tier;
  return copy;
}
Ref<POIObject> POIGate::Copy() const {
  auto copy = New<POIGate>();
  copy->Tier = Tier;
  return copy;
}

// --- Buildings ---

POIBuilding::POIBuilding() = default;
POIBuilding::~POIBuilding() = default;

POIBuilding::POIBuilding(int32_t a_templateID, IntVector2 a_size, int32_t /*a_maxTier*/, int32_t a_id,
                         bool a_mainPOIBuilding)
    : MainPOIBuilding(a_mainPOIBuilding), TemplateID(a_templateID), m_id(a_id) {
  Size = a_size;
}

Ref<POIObject> POIBuilding::Copy() const {
  // The copy keeps m_id, so two buildings in one grid share an id until RequestBuildingID is
  // called. The 1 goes to a parameter that the constructor ignores.
  auto copy = New<POIBuilding>(TemplateID, Size, 1, m_id, MainPOIBuilding);
  copy->Tier = Tier;
  copy->HP = HP;
  copy->LootTemplateID = LootTemplateID;
  copy->IsDefenseTower = IsDefenseTower;
  return copy;
}

BuildingTemplate* POIBuilding::Template() const {
  const BuildingManager& manager = BuildingManager::Get();
  // A tower is looked up on each call. Other buildings reuse the cached template until TemplateID
  // differs from it.
  if (IsDefenseTower) {
    m_template = manager.FindTowerData(TemplateID);
  } else if (!m_template || m_template->TemplateID != TemplateID) {
    m_template = manager.FindBuilding(TemplateID);
  }
  return m_template.Get();
}
std::string POIBuilding::Identifier() const {
  const BuildingTemplate* kind = Template();
  return kind ? kind->Identifier() : std::string();
}
int32_t POIBuilding::MaxTier() const {
  const auto* tower = As<TowerDataTemplate>(Template());
  // One tier for each health entry, so 5 entries give 5 tiers.
  return tower ? static_cast<int32_t>(tower->m_healthAtLevel.size()) : 1;
}
int32_t POIBuilding::SetDefaultHP() {
  const Ref<BuildingTemplate> kind = BuildingManager::Get().FindBuilding(TemplateID);
  // The health depends on Tier, which must be set first. Without a template HP keeps its old
  // value.
  if (kind) HP = kind->GetHealthForLevel(Tier);
  return HP;
}
void POIBuilding::RequestBuildingID(POIGrid& a_grid) {
  // The counter is raised before it is read, so the first id of a new grid is 1.
  // SupportBuildingIDs of other buildings are not adapted to the new id.
  m_id = a_grid.GetNextBuildingID();
}

// --- Monsters ---

POIMonsterGroup::POIMonsterGroup() = default;
POIMonsterGroup::~POIMonsterGroup() = default;

POIMonsterGroup::POIMonsterGroup(const UnitTemplate* a_unitTemplate) {
  if (!a_unitTemplate) return;
  TemplateID = a_unitTemplate->UnitTemplateID;
  // A template with id 42 and no DebugName gives "Creature: 42".
  DebugName = a_unitTemplate->DebugName.empty() ? "Creature: " + std::to_string(TemplateID) : a_unitTemplate->DebugName;
  m_count = 1;
}

Ref<POIObject> POIMonsterGroup::Copy() const {
  auto copy = New<POIMonsterGroup>();
  copy->TemplateID = TemplateID;
  copy->SetCount(m_count);
  copy->DebugName = DebugName;
  copy->OnRoad = OnRoad;
  // SetLevel raises values below 1, so a group with the default level 0 gives a copy with level 1.
  copy->SetLevel(m_level);
  return copy;
}

UnitTemplate* POIMonsterGroup::Template() const {
  // The first template found is kept, so TemplateID must be set before the first call.
  if (!m_template) m_template = UnitManager::Get().FindUnit(TemplateID);
  return m_template.Get();
}

}  // namespace qorv
