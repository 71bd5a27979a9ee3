// Steps that switch off what fingers do in the world as long as their list runs: move the view, select buildings, send
// units, open regions and points of the map. These are plain switches: where two steps use one, the first that is
// cleaned up switches it on again for both.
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

// Units are then sent by dragging alone.
class BlockDropUnitDeploymentAction : public StatefulAction {
  QORV_TYPE(BlockDropUnitDeploymentAction, StatefulAction)
 public:
  bool CanStart() override;
  void Start() override;
  void CleanUp() override;
};

// Cards of the arsenal stay locked after they were dragged.
class BlockUnitDraggerBtnInteractionAction : public StatefulAction {
  QORV_TYPE(BlockUnitDraggerBtnInteractionAction, StatefulAction)
 public:
  void Start() override;
  void CleanUp() override;
};

// The points of the open region. Afterwards those of the region that is open then can be tapped.
class BlockRegionMapInteraction : public StatefulAction {
  QORV_TYPE(BlockRegionMapInteraction, StatefulAction)
 public:
  bool CanStart() override;
  void Start() override;
  void CleanUp() override;
};

// All regions but some.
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
