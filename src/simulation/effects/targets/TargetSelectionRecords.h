// Data for the target selection of an effect: where it starts and lands, which part of its range counts, and the
// selected targets.
#pragma once

#include <vector>

#include "foundation/math/FixedVectors.h"
#include "simulation/effects/CombatEffectData.h"
#include "simulation/effects/timing/CombatResultEffectInfo.h"

namespace qorv {

class BuildingDataSatelliteTower;

class TargetSelectionData : public CombatEffectData {
  QORV_TYPE(TargetSelectionData, CombatEffectData)
 public:
  TargetSelectionData();
  ~TargetSelectionData() override;
  bool ShouldBeForwarded() const override { return false; }
  Ref<ServerShared::EventData> Clone() const override;

  std::vector<Ref<TargetableInstance>> m_selectedTargets;
};

// The position at which the effect is aimed.
class TargetPositionData : public CombatEffectData {
  QORV_TYPE(TargetPositionData, CombatEffectData)
 public:
  explicit TargetPositionData(FixedVector3 a_position) : m_position(a_position) {}
  bool ShouldBeForwarded() const override { return false; }
  Ref<ServerShared::EventData> Clone() const override { return New<TargetPositionData>(m_position); }

  FixedVector3 Position() const { return m_position; }
  void SetPosition(FixedVector3 a_position) { m_position = a_position; }

 private:
  FixedVector3 m_position;
};

// The position at which the effect starts.
class OriginPositionData : public CombatEffectData {
  QORV_TYPE(OriginPositionData, CombatEffectData)
 public:
  explicit OriginPositionData(FixedVector3 a_position) : m_position(a_position) {}
  bool ShouldBeForwarded() const override { return false; }
  Ref<ServerShared::EventData> Clone() const override { return New<OriginPositionData>(m_position); }

  FixedVector3 Position() const { return m_position; }
  void OverrideOriginalOrigin(FixedVector3 a_position) { m_position = a_position; }

 private:
  FixedVector3 m_position;
};

// The unit or building that CombatTargetSelectRequirements tests.
class TargetEventData : public CombatEffectData {
  QORV_TYPE(TargetEventData, CombatEffectData)
 public:
  TargetEventData();
  explicit TargetEventData(Ref<TargetableInstance> a_unit);
  ~TargetEventData() override;
  bool ShouldBeForwarded() const override { return false; }
  TargetableInstance* Unit() const;
  void SetUnit(Ref<TargetableInstance> a_unit);

 private:
  Ref<TargetableInstance> m_unit;
};

// Limits the selection to a part of the range. Start and End are fractions of the full range.
class TargetSelectIntervalData : public CombatEffectData {
  QORV_TYPE(TargetSelectIntervalData, CombatEffectData)
 public:
  TargetSelectIntervalData() = default;
  TargetSelectIntervalData(FixedValue a_start, FixedValue a_end) : Start(a_start), End(a_end) {}
  bool ShouldBeForwarded() const override { return false; }
  Ref<ServerShared::EventData> Clone() const override { return New<TargetSelectIntervalData>(Start, End); }

  FixedValue Start = FixedValue::ZERO;
  FixedValue End = FixedValue::ONE;
};

// Selects whether the presentation uses the positions at the start or at the impact of the effect.
class PositionSelectTimeData : public CombatEffectData {
  QORV_TYPE(PositionSelectTimeData, CombatEffectData)
 public:
  explicit PositionSelectTimeData(qorv::PositionSelectTime a_time) : PositionSelectTime(a_time) {}
  bool ShouldBeForwarded() const override { return false; }
  Ref<ServerShared::EventData> Clone() const override { return New<PositionSelectTimeData>(PositionSelectTime); }

  qorv::PositionSelectTime PositionSelectTime;
};

// The satellites that define the area of a satellite tower.
class SatelliteTargetData : public CombatEffectData {
  QORV_TYPE(SatelliteTargetData, CombatEffectData)
 public:
  explicit SatelliteTargetData(std::vector<Ref<TargetableInstance>> a_satellites);
  explicit SatelliteTargetData(BuildingDataSatelliteTower& a_tower);
  ~SatelliteTargetData() override;
  bool ShouldBeForwarded() const override { return false; }

  std::vector<Ref<TargetableInstance>> m_satellites;
};

}  // namespace qorv
