// Steps that wait for a tap, for example on a building or on a slot in the arsenal, or for an event of a screen.
#pragma once

#include "tutorial/waiting/ListenerAction.h"

namespace qorv {

class ArsenalSelectedUnitEntry;
class Button;
class MapPOIData;
enum class InputType : int32_t;

// Waits for a tap anywhere. The tap must begin after the start of the step.
class ScreenTapAction : public ListenerAction {
  QORV_TYPE(ScreenTapAction, ListenerAction)
 public:
  bool CanStart() override;

 protected:
  void Listen() override;
  void StopListening() override;

 private:
  void InputRecorded(InputType a_type);
};

class BuildingSelectedAction : public ListenerAction {
  QORV_TYPE(BuildingSelectedAction, ListenerAction)
 public:
  bool CanStart() override;

 protected:
  void Listen() override;
  void StopListening() override;

 private:
  void BuildingSelected();

  int32_t m_BldgTID = 0;
};

// Waits for a tap on a crystal slot of the unit in the arsenal.
class UnitCrystalSlotListenAction : public ListenerAction {
  QORV_TYPE(UnitCrystalSlotListenAction, ListenerAction)
 public:
  UnitCrystalSlotListenAction();
  ~UnitCrystalSlotListenAction() override;

  bool CanStart() override;

 protected:
  void Listen() override;
  void StopListening() override;

 private:
  void OnSlotClicked() { Happen(); }

  int32_t m_unitID = 0;
  int32_t m_slotID = 0;

  Ref<Button> m_button;
};

// Waits for a tap on the slot of the unit in the arsenal.
class UnitManagementSlotSelected : public ListenerAction {
  QORV_TYPE(UnitManagementSlotSelected, ListenerAction)
 public:
  UnitManagementSlotSelected();
  ~UnitManagementSlotSelected() override;

  bool CanStart() override;

 protected:
  void Listen() override;
  void StopListening() override;

 private:
  void CardSelected(ArsenalSelectedUnitEntry* a_seat);

  int32_t m_unitID = 0;

  Ref<ArsenalSelectedUnitEntry> m_seat;
};

// Waits until any safe is opened. CleanUp enables the HUDClickBarrier, even if another step has disabled it.
class SafeOpenedAction : public ListenerAction {
  QORV_TYPE(SafeOpenedAction, ListenerAction)
 protected:
  void Listen() override;
  void StopListening() override;

 private:
  void SafeOpenedEvent() { Happen(); }
};

// Waits until the unit is shown among the rewards of a safe, or SafeOpenUI is closed.
class UnitDisplayedInLootTableRewardViewAction : public ListenerAction {
  QORV_TYPE(UnitDisplayedInLootTableRewardViewAction, ListenerAction)
 public:
  bool CanStart() override;
  ActionResult CheckResult(GameInstance* a_game) override;

 protected:
  void Listen() override;
  void StopListening() override;

 private:
  void UnitDisplayed(int32_t a_unitID);

  int32_t m_unitID = 0;
};

// Waits until the HUDClickBarrier is hidden, that is, until no panel is open that a tap outside would close.
class WaitForHUDClickBarrierAction : public ListenerAction {
  QORV_TYPE(WaitForHUDClickBarrierAction, ListenerAction)
 protected:
  void Listen() override;
  void StopListening() override;

 private:
  void BarrierHidden() { Happen(); }
};

class POICompletedAction : public ListenerAction {
  QORV_TYPE(POICompletedAction, ListenerAction)
 public:
  POICompletedAction();
  ~POICompletedAction() override;

  bool CanStart() override;

 protected:
  void Listen() override;
  void StopListening() override;

 private:
  void StateChanged();

  int32_t m_poiID = 0;

  Ref<MapPOIData> m_point;
};

}  // namespace qorv
