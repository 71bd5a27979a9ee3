#include "tutorial/blocking/InputBlocks.h"

#include <algorithm>

#include "client/combat/CitizenRenderBehavior.h"
#include "client/input/InputManager.h"
#include "client/world/POINode.h"
#include "client/world/RegionInstance.h"
#include "client/world/RegionMap.h"
#include "client/world/WorldMap.h"
#include "client/world/WorldMapClientManager.h"
#include "client/world/WorldMap_RegionObject.h"
#include "engine/view/RayBox.h"
#include "foundation/types/Describe.h"
#include "tutorial/TutorialTargets.h"
#include "ui/army/ArsenalTokenDragger.h"

namespace qorv {

QORV_DESCRIBE(BlockAllMapInteractionAction) {}
QORV_DESCRIBE(BlockBuildingInteractionAction) {}
QORV_DESCRIBE(BlockCameraDragAction) {}
QORV_DESCRIBE(BlockCitizenQuestPromptAction) {}
QORV_DESCRIBE(BlockDropUnitDeploymentAction) {}
QORV_DESCRIBE(BlockUnitDraggerBtnInteractionAction) {}
QORV_DESCRIBE(BlockRegionMapInteraction) {}
QORV_DESCRIBE(BlockWorldMapInteraction) {
  QORV_FIELDS(m_exceptions);
}
QORV_DESCRIBE(DisableRegionUnlockHighlightAction) {}

static WorldMapClientManager* Maps() {
  return WorldMapClientManager::HasInstance() ? WorldMapClientManager::Instance() : nullptr;
}

bool BlockAllMapInteractionAction::CanStart() {
  return Maps() != nullptr;
}
void BlockAllMapInteractionAction::Start() {
  if (Maps()) Maps()->BlockMapInteraction = true;
}
void BlockAllMapInteractionAction::CleanUp() {
  if (Maps()) Maps()->BlockMapInteraction = false;
}

void BlockBuildingInteractionAction::Start() {
  if (InputManager* input = InputManager::Instance()) input->SetCanSelectBuildings(false);
}
void BlockBuildingInteractionAction::CleanUp() {
  if (InputManager* input = InputManager::Instance()) input->SetCanSelectBuildings(true);
}

void BlockCameraDragAction::Start() {
  if (InputManager* input = InputManager::Instance()) input->SetCanDragCamera(false);
}
void BlockCameraDragAction::CleanUp() {
  if (InputManager* input = InputManager::Instance()) input->SetCanDragCamera(true);
}

void BlockCitizenQuestPromptAction::Start() {
  CitizenRenderBehavior::BlockQuestPrompt = true;
}
void BlockCitizenQuestPromptAction::CleanUp() {
  CitizenRenderBehavior::BlockQuestPrompt = false;
}

bool BlockDropUnitDeploymentAction::CanStart() {
  return InputManager::HasInstance();
}
void BlockDropUnitDeploymentAction::Start() {
  if (InputManager* input = InputManager::Instance()) input->m_blockUnitDeployment = true;
}
void BlockDropUnitDeploymentAction::CleanUp() {
  if (InputManager* input = InputManager::Instance()) input->m_blockUnitDeployment = false;
}

void BlockUnitDraggerBtnInteractionAction::Start() {
  ArsenalTokenDragger::m_blockButtonReactivate = true;
}
void BlockUnitDraggerBtnInteractionAction::CleanUp() {
  ArsenalTokenDragger::m_blockButtonReactivate = false;
}

static void SetPointsActive(const RegionMap* a_map, bool a_active) {
  if (!a_map) return;
  for (const Ref<POINode>& point : a_map->POINodes()) {
    if (point) point->Active = a_active;
  }
}
bool BlockRegionMapInteraction::CanStart() {
  return Maps() && Maps()->WorldMapState() == WORLDMAP_STATE::OPEN_REGION;
}
void BlockRegionMapInteraction::Start() {
  SetPointsActive(TutorialTargets::OpenRegionMap(), false);
}
void BlockRegionMapInteraction::CleanUp() {
  const RegionInstance* region = Maps() ? Maps()->CurrentRegion() : nullptr;
  if (region) SetPointsActive(region->RegionMap(), true);
}

bool BlockWorldMapInteraction::CanStart() {
  if (!Maps() || Maps()->WorldMapState() != WORLDMAP_STATE::OPEN_WORLD) return false;
  const WorldMap* map = Maps()->WorldMapObject();
  return map && map->Owner().Shown();
}
void BlockWorldMapInteraction::Start() {
  const WorldMap* map = Maps() ? Maps()->WorldMapObject() : nullptr;
  if (!map) return;
  for (const Ref<WorldMap_RegionObject>& region : map->Regions()) {
    if (!region || std::ranges::count(m_exceptions, region->RegionID()) > 0) continue;
    m_shapes.SwitchOffAnyway(region->Owner().GetInChildren<RayBox>());
  }
}
void BlockWorldMapInteraction::CleanUp() {
  m_shapes.Restore();
}

void DisableRegionUnlockHighlightAction::Start() {
  WorldMap_RegionObject::UnlockHighlightDisabled = true;
}
void DisableRegionUnlockHighlightAction::CleanUp() {
  WorldMap_RegionObject::UnlockHighlightDisabled = false;
}

}  // namespace qorv
