// Steps that keep cards from being dragged as long as their list runs.
#pragma once

#include <string>
#include <vector>

#include "tutorial/StatefulAction.h"
#include "tutorial/blocking/SwitchedOff.h"

namespace qorv {

class DragBlockAction : public StatefulAction {
  QORV_TYPE(DragBlockAction, StatefulAction)
 public:
  void CleanUp() override { m_draggers.Restore(); }

 protected:
  DisabledParts m_draggers;
};

// The cards of the town editor but those of some names.
class BlockBldgCardDragAction : public DragBlockAction {
  QORV_TYPE(BlockBldgCardDragAction, DragBlockAction)
 public:
  bool CanStart() override;
  void Start() override;

 private:
  std::vector<std::string> m_exceptions;
};

// All cards of the town editor that are seen.
class BlockBuildingDragAndDropAction : public DragBlockAction {
  QORV_TYPE(BlockBuildingDragAndDropAction, DragBlockAction)
 public:
  bool CanStart() override;
  void Start() override;
};

// The units of the army bar but some.
class BlockDragAndDropAction : public DragBlockAction {
  QORV_TYPE(BlockDragAndDropAction, DragBlockAction)
 public:
  bool CanStart() override;
  void Start() override;

 private:
  std::vector<int32_t> m_exceptions;
};

// The cards and seats of the arsenal.
class TurnOffDraggableUnitsAction : public DragBlockAction {
  QORV_TYPE(TurnOffDraggableUnitsAction, DragBlockAction)
 public:
  bool CanStart() override;
  void Start() override;
};

// Cards of the arsenal by the names of their objects.
class TurnOffExtendedInputAction : public DragBlockAction {
  QORV_TYPE(TurnOffExtendedInputAction, DragBlockAction)
 public:
  bool CanStart() override;
  void Start() override;

 private:
  std::vector<std::string> m_buttonNames;
};

// Seats of the arsenal by the names of their objects; they take nobody either.
class TurnOffUnitManagementSlotAction : public DragBlockAction {
  QORV_TYPE(TurnOffUnitManagementSlotAction, DragBlockAction)
 public:
  bool CanStart() override;
  void Start() override;

 private:
  std::vector<std::string> m_slotNames;
};

// All crystals, in the inventory and on units.
class TurnOffCrystalDragAction : public DragBlockAction {
  QORV_TYPE(TurnOffCrystalDragAction, DragBlockAction)
 public:
  bool CanStart() override;
  void Start() override;
};

}  // namespace qorv
