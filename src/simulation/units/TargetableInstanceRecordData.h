// Identifies a unit or building in the recording of a battle by its instance id. The instance is looked up in the town
// in which the battle is played back.
#pragma once

#include <cstdint>

#include "foundation/Ref.h"

namespace qorv {

class GameInstance;
class TargetableInstance;

class TargetableInstanceRecordData : public Object {
  QORV_TYPE(TargetableInstanceRecordData, Object)
 public:
  int32_t InstanceID() const { return m_instanceID; }
  // Returns null if there is no such instance in the current town.
  virtual Ref<TargetableInstance> GetInstance(GameInstance& a_game) const = 0;

 protected:
  TargetableInstanceRecordData() = default;
  explicit TargetableInstanceRecordData(int32_t a_instanceID) : m_instanceID(a_instanceID) {}

 private:
  int32_t m_instanceID = 0;
};

class UnitInstanceRecordData : public TargetableInstanceRecordData {
  QORV_TYPE(UnitInstanceRecordData, TargetableInstanceRecordData)
 protected:
  using TargetableInstanceRecordData::TargetableInstanceRecordData;
};

class AttackerUnitInstanceRecordData : public UnitInstanceRecordData {
  QORV_TYPE(AttackerUnitInstanceRecordData, UnitInstanceRecordData)
 public:
  AttackerUnitInstanceRecordData() = default;
  explicit AttackerUnitInstanceRecordData(int32_t a_instanceID) : UnitInstanceRecordData(a_instanceID) {}
  Ref<TargetableInstance> GetInstance(GameInstance& a_game) const override;
};

class DefenderUnitInstanceRecordData : public UnitInstanceRecordData {
  QORV_TYPE(DefenderUnitInstanceRecordData, UnitInstanceRecordData)
 public:
  DefenderUnitInstanceRecordData() = default;
  explicit DefenderUnitInstanceRecordData(int32_t a_instanceID) : UnitInstanceRecordData(a_instanceID) {}
  Ref<TargetableInstance> GetInstance(GameInstance& a_game) const override;
};

}  // namespace qorv
