// Steps that wait for a tap: anywhere, on a building, on a seat or a crystal of the arsenal; and for what a screen
// tells.
#pragma once

#include "tutorial/waiting/ListenerAction.h"

namespace qorv {

class ArsenalSelectedUnitEntry;
class Button;
class MapPOIData;
enum class InputType : int32_t;

// A tap that begins after the step has.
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

// A place for crystals in the list of units.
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

// The seat of a unit.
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

// Any safe. Afterwards taps beside what is open close it again, whoever had switched that off.
class SafeOpenedAction : public ListenerAction {
  QORV_TYPE(SafeOpenedAction, ListenerAction)
 protected:
  void Listen() override;
  void StopListening() override;

 private:
  void SafeOpenedEvent() { Happen(); }
};

// Until a unit is shown among the rewards, or they are closed.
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

// Until nothing is open any more that a tap beside it closes.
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
