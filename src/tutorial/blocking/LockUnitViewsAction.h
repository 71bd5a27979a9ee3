// Steps that disable the cards and slots of all units and towers in the arsenal, except the given ones.
#pragma once

#include <vector>

#include "tutorial/StatefulAction.h"
#include "tutorial/blocking/SwitchedOff.h"

namespace qorv {

class ArsenalTokenEntry;

// The common base class. Derived classes choose the cards that stay usable.
class LockUnitViewsBase : public StatefulAction {
  QORV_TYPE(LockUnitViewsBase, StatefulAction)
 public:
  bool CanStart() override;
  void Start() override;
  void CleanUp() override;

 protected:
  virtual bool IsFree(int32_t a_unitID) const = 0;
  virtual bool AreTowersFree() const = 0;  // true if IsFree refers to towers, false if it refers to units

 private:
  bool StaysUsable(const ArsenalTokenEntry& a_card) const;

  LockedControls m_buttons;
  NonInteractiveVisuals m_images;
};

class LockUnitViewsAction : public LockUnitViewsBase {
  QORV_TYPE(LockUnitViewsAction, LockUnitViewsBase)
 public:
  enum class UnitType : int32_t { Citizen, Tower };

 protected:
  bool IsFree(int32_t a_unitID) const override { return a_unitID == m_unitID; }
  bool AreTowersFree() const override { return m_unitType == UnitType::Tower; }

 private:
  int32_t m_unitID = 0;
  UnitType m_unitType = UnitType::Citizen;
};
QORV_ENUM(LockUnitViewsAction::UnitType)

class UnitViewIteractableAction : public LockUnitViewsBase {
  QORV_TYPE(UnitViewIteractableAction, LockUnitViewsBase)
 public:
  enum class UnitType : int32_t { Citizen, Tower };

 protected:
  bool IsFree(int32_t a_unitID) const override;
  bool AreTowersFree() const override { return m_unitType == UnitType::Tower; }

 private:
  std::vector<int32_t> m_unitIDs;
  UnitType m_unitType = UnitType::Citizen;
};
QORV_ENUM(UnitViewIteractableAction::UnitType)

}  // namespace qorv
