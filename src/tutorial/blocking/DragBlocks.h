// Steps that disable dragging while their StatefulActionList runs.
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

// Disables dragging of all cards in the town editor, except those with the given object names.
class BlockBldgCardDragAction : public DragBlockAction {
  QORV_TYPE(BlockBldgCardDragAction, DragBlockAction)
 public:
  bool CanStart() override;
  void Start() override;

 private:
  std::vector<std::string> m_exceptions;
};

// Disables dragging of all visible cards in the town editor.
class BlockBuildingDragAndDropAction : public DragBlockAction {
  QORV_TYPE(BlockBuildingDragAndDropAction, DragBlockAction)
 public:
  bool CanStart() override;
  void Start() override;
};

// Disables dragging of units in the army bar, except those with the given template ids.
class BlockDragAndDropAction : public DragBlockAction {
  QORV_TYPE(BlockDragAndDropAction, DragBlockAction)
 public:
  bool CanStart() override;
  void Start() override;

 private:
  std::vector<int32_t> m_exceptions;
};

// Disables dragging of the cards and slots in the arsenal.
class TurnOffDraggableUnitsAction : public DragBlockAction {
  QORV_TYPE(TurnOffDraggableUnitsAction, DragBlockAction)
 public:
  bool CanStart() override;
  void Start() override;
};

// Disables dragging of the arsenal cards with the given object names.
class TurnOffExtendedInputAction : public DragBlockAction {
  QORV_TYPE(TurnOffExtendedInputAction, DragBlockAction)
 public:
  bool CanStart() override;
  void Start() override;

 private:
  std::vector<std::string> m_buttonNames;
};

// Disables the arsenal slots with the given object names: nothing can be dropped on them.
class TurnOffUnitManagementSlotAction : public DragBlockAction {
  QORV_TYPE(TurnOffUnitManagementSlotAction, DragBlockAction)
 public:
  bool CanStart() override;
  void Start() override;

 private:
  std::vector<std::string> m_slotNames;
};

// Disables dragging of all crystals, in the inventory and on units.
class TurnOffCrystalDragAction : public DragBlockAction {
  QORV_TYPE(TurnOffCrystalDragAction, DragBlockAction)
 public:
  bool CanStart() override;
  void Start() override;
};

}  // namespace qorv
