/*
 * Keeps popups above places in the town, in the deployment zone and on the maps. A typical step
 * finds its object in CanStart, creates the popup in Start below the canvas content or the
 * tutorial layer, and calls UpdatePopup, which converts a world position to the canvas.
 * CheckResult repeats this, so the popup stays in place when the camera moves. UpdatePopup needs
 * an existing popup, hence the checks before it is called.
 */
#include "tutorial/popups/WorldPopups.h"

#include <algorithm>

#include "client/combat/CitizenRenderBehavior.h"
#include "client/world/POINode.h"
#include "client/world/RegionMap.h"
#include "client/world/WorldMap.h"
#include "client/world/WorldMapClientManager.h"
#include "client/world/WorldMap_RegionObject.h"
#include "engine/screen/ScreenRect.h"
#include "foundation/types/Describe.h"
#include "simulation/game/Current.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/town/grid/BuildingTileOccupant.h"
#include "simulation/town/grid/GridData.h"
#include "simulation/units/CitizenInstance.h"
#include "tutorial/TutorialManager.h"
#include "tutorial/TutorialTargets.h"
#include "ui/base/MainUICanvas.h"
#include "ui/missions/QuestPrompt.h"

namespace qorv {

QORV_DESCRIBE(WorldPopupAction) {}
QORV_DESCRIBE(AttachPopupToBuildingAction) {
  QORV_FIELDS(m_BldgTID);
}
QORV_DESCRIBE(AttachPopupToDeploymentZone) {}
QORV_DESCRIBE(AttachPopupToPOINodeAction) {
  QORV_FIELDS(m_poiID);
}
QORV_DESCRIBE(AttachPopupToQuestPromptAction) {
  QORV_FIELDS(m_citizenID);
}
QORV_DESCRIBE(AttachPopupToWorldMapRegionAction) {
  QORV_FIELDS(m_regionID);
}
QORV_DESCRIBE(PlacePopupAtWorldPosAction) {
  QORV_FIELDS(m_worldPos);
}

SceneObject* WorldPopupAction::Content() {
  const MainUICanvas* canvas = MainUICanvas::Instance();
  return canvas && canvas->OffsetTransform() ? &canvas->OffsetTransform()->Owner() : nullptr;
}
// Null if there is no tutorial manager. CreatePopup accepts that and creates nothing, so the Start
// methods that use this layer end early.
SceneObject* WorldPopupAction::Layer() {
  return TutorialManager::HasInstance() ? TutorialManager::Instance()->TutorialTransform() : nullptr;
}

static Vector3 OnCanvas(Vector3 a_worldPosition) {
  const MainUICanvas* canvas = MainUICanvas::Instance();
  return canvas ? canvas->WorldToCanvas(a_worldPosition) : Vector3();
}
void WorldPopupAction::PlaceAt(Vector3 a_worldPosition) {
  m_popupInstance->SetLocalPosition(OnCanvas(a_worldPosition));
}

StatefulAction::ActionResult WorldPopupAction::CheckResult(GameInstance*) {
  if (m_popupInstance) UpdatePopup();
  return Succeeded;
}

// --- Town ---

// Returns the last building with this template id, or null.
static const BuildingInstance* FindBuilding(int32_t a_templateID) {
  const TownInstance* town = Current::Town();
  if (!town) return nullptr;
  const BuildingInstance* found = nullptr;
  for (const Ref<BuildingTileOccupant>& tile : town->Data->Grid->GetBuildings(true)) {
    const BuildingInstance* building = tile->BuildingInstance();
    if (building && building->TemplateID() == a_templateID) found = building;
  }
  return found;
}
// Only tells whether the building exists; Start searches again to get its position.
bool AttachPopupToBuildingAction::CanStart() {
  return FindBuilding(m_BldgTID);
}
void AttachPopupToBuildingAction::Start() {
  if (!CreatePopup(Content())) return;
  const BuildingInstance* building = FindBuilding(m_BldgTID);
  const SceneObject* view = building ? building->ViewTransform() : nullptr;
  if (view) m_target = view->Position();
  UpdatePopup();
  TurnAndMirror();
}

bool AttachPopupToDeploymentZone::CanStart() {
  return TutorialTargets::DeploymentZone().has_value();
}
// m_positionOffset is in world units here: a zone at (10, 0, 5) and an offset of (2, 3) give (12,
// 0, 8). If the zone has vanished since CanStart, the popup goes to the origin of its parent.
void AttachPopupToDeploymentZone::Start() {
  if (!CreatePopup(Content())) return;
  if (const auto zone = TutorialTargets::DeploymentZone()) {
    m_target = *zone + Vector3(m_positionOffset.x, 0, m_positionOffset.y);
    UpdatePopup();
  } else {
    m_popupInstance->SetLocalPosition({});
  }
  TurnAndMirror();
}

static QuestPrompt* PromptOf(const CitizenInstance* a_citizen) {
  // The cast yields null for a null view and for views of another class, so such citizens count as
  // having no prompt.
  const auto* view = dynamic_cast<CitizenRenderBehavior*>(UnitRenderBehavior::Of(a_citizen));
  return view ? view->QuestPrompt() : nullptr;
}

AttachPopupToQuestPromptAction::AttachPopupToQuestPromptAction() = default;
AttachPopupToQuestPromptAction::~AttachPopupToQuestPromptAction() = default;

// Ids below 1 mean any citizen: the first one with a prompt is taken, in the order of
// ActiveCitizens. The old prompt is dropped first, so a failed search leaves none behind.
bool AttachPopupToQuestPromptAction::CanStart() {
  const TownInstance* town = Current::PlayerTown();
  m_questPrompt = nullptr;
  if (!town) return false;
  if (m_citizenID >= 1) {
    m_questPrompt = PromptOf(town->GetActiveCitizenByID(m_citizenID));
  } else {
    for (const Ref<CitizenInstance>& citizen : town->ActiveCitizens()) {
      if (!m_questPrompt) m_questPrompt = PromptOf(citizen.Get());
    }
  }
  return m_questPrompt != nullptr;
}
void AttachPopupToQuestPromptAction::Start() {
  if (!CreatePopup(Layer())) return;
  UpdatePopup();
  m_popupInstance->Turn(Vector3::Forward, m_rotation);
}
// If the prompt is gone, the popup stays at its last place. The centre of the corners is used
// because the prompt's position need not be in its middle; without a ScreenRect, the bounds are
// just that position. The offset is added after the conversion, so it is in canvas units and does
// not change with the camera's distance.
void AttachPopupToQuestPromptAction::UpdatePopup() {
  if (!m_questPrompt) return;
  const SceneObject& prompt = m_questPrompt->Owner();
  Bounds bounds(prompt.Position(), Vector3());
  if (const ScreenRect* rect = prompt.Rect()) {
    for (const Vector3 corner : rect->Corners()) bounds.Encapsulate(corner);
  }
  m_popupInstance->SetLocalPosition(OnCanvas(bounds.center) + Vector3(m_positionOffset, 0));
}
void AttachPopupToQuestPromptAction::CleanUp() {
  m_questPrompt = nullptr;
  PopupAction::CleanUp();
}

// --- Maps ---

bool AttachPopupToPOINodeAction::CanStart() {
  const RegionMap* map = TutorialTargets::OpenRegionMap();
  const POINode* node = map ? map->GetPOINode(m_poiID) : nullptr;
  m_attachTarget = node ? &node->Owner() : nullptr;
  return node;
}
void AttachPopupToPOINodeAction::Start() {
  if (!CreatePopup(Layer())) return;
  UpdatePopup();
  TurnAndMirror();
}
void AttachPopupToPOINodeAction::UpdatePopup() {
  // The node can disappear while the popup is still shown; the popup then keeps its place.
  if (!m_attachTarget) return;
  m_popupInstance->SetLocalPosition(OnCanvas(m_attachTarget->Position()) + Vector3(m_positionOffset, 0));
}

bool AttachPopupToWorldMapRegionAction::CanStart() {
  const WorldMapClientManager* map = WorldMapClientManager::Instance();
  const WorldMap* world = map && map->WorldMapState() == WORLDMAP_STATE::OPEN_WORLD ? map->WorldMapObject() : nullptr;
  // Cleared before the first return, so that a closed map leaves no target from an earlier search.
  m_attachTarget = nullptr;
  if (!world) return false;
  const auto region =
      std::ranges::find(world->Regions(), m_regionID, [](const auto& a_region) { return a_region->RegionID(); });
  // An unknown id and a region without a node both end with a null target, so the step cannot
  // start.
  if (region != world->Regions().end()) m_attachTarget = (*region)->RegionNode();
  return m_attachTarget != nullptr;
}
void AttachPopupToWorldMapRegionAction::Start() {
  if (!CreatePopup(Layer())) return;
  UpdatePopup();
  TurnAndMirror();
}
void AttachPopupToWorldMapRegionAction::UpdatePopup() {
  if (!m_attachTarget) return;
  m_popupInstance->SetLocalPosition(OnCanvas(m_attachTarget->Position()) + Vector3(m_positionOffset, 0));
}

// --- World positions ---

void PlacePopupAtWorldPosAction::Start() {
  if (CreatePopup(Layer())) UpdatePopup();
}
// m_worldPos is fixed, but its place on the canvas depends on the camera, so it is converted again
// at each check.
void PlacePopupAtWorldPosAction::UpdatePopup() {
  PlaceAt(m_worldPos);
}

}  // namespace qorv
