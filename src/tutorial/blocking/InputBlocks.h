// Steps that disable input in the world while their StatefulActionList runs: moving the camera, selecting buildings,
// deploying units, opening regions and points of interest. Most of them set a global flag. If two running steps set the
// same flag, it is reset as soon as one of them is cleaned up.
#pragma once

#include <vector>

#include "tutorial/StatefulAction.h"
#include "tutorial/blocking/SwitchedOff.h"

namespace qorv {

class BlockAllMapInteractionAction : public StatefulAction {
  QORV_TYPE(BlockAllMapInteractionAction, StatefulAction)
 public:
  bool CanStart() override;
  void Start() override;
  void CleanUp() override;
};

class BlockBuildingInteractionAction : public StatefulAction {
  QORV_TYPE(BlockBuildingInteractionAction, StatefulAction)
 public:
  void Start() override;
  void CleanUp() override;
};

class BlockCameraDragAction : public StatefulAction {
  QORV_TYPE(BlockCameraDragAction, StatefulAction)
 public:
  void Start() override;
  void CleanUp() override;
};

class BlockCitizenQuestPromptAction : public StatefulAction {
  QORV_TYPE(BlockCitizenQuestPromptAction, StatefulAction)
 public:
  void Start() override;
  void CleanUp() override;
};

// Prevents deploying units by tapping on the ground. Dragging them there is still possible.
class BlockDropUnitDeploymentAction : public StatefulAction {
  QORV_TYPE(BlockDropUnitDeploymentAction, StatefulAction)
 public:
  bool CanStart() override;
  void Start() override;
  void CleanUp() override;
};

// Keeps the buttons of arsenal cards disabled after the cards have been dragged.
class BlockUnitDraggerBtnInteractionAction : public StatefulAction {
  QORV_TYPE(BlockUnitDraggerBtnInteractionAction, StatefulAction)
 public:
  void Start() override;
  void CleanUp() override;
};

// Disables the points of interest of the open region. CleanUp enables those of WorldMapClientManager::CurrentRegion,
// which may be another region by then.
class BlockRegionMapInteraction : public StatefulAction {
  QORV_TYPE(BlockRegionMapInteraction, StatefulAction)
 public:
  bool CanStart() override;
  void Start() override;
  void CleanUp() override;
};

// Disables all regions of the world map except the given ones.
class BlockWorldMapInteraction : public StatefulAction {
  QORV_TYPE(BlockWorldMapInteraction, StatefulAction)
 public:
  bool CanStart() override;
  void Start() override;
  void CleanUp() override;

 private:
  std::vector<int32_t> m_exceptions;

  DisabledParts m_shapes;
};

class DisableRegionUnlockHighlightAction : public StatefulAction {
  QORV_TYPE(DisableRegionUnlockHighlightAction, StatefulAction)
 public:
  void Start() override;
  void CleanUp() override;
};

}  // namespace qorv
