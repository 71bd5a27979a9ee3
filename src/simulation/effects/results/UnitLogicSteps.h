// Steps that pause, move and resume a unit. They use the unit's priority lock: pausing acquires it for the source of
// the effect, only that source can move or resume the unit, and resuming releases it.
#pragma once

#include "foundation/math/FixedVectors.h"
#include "foundation/types/Enums.h"

namespace qorv {

class CombatEffectParticipant;
class CombatResultTargetData;
class TargetableInstance;
class UnitInstance;

class CombatResultPauseLogic : public Object {
  QORV_TYPE(CombatResultPauseLogic, Object)
 public:
  enum class DisplayModifications : int32_t { None, FaceTargetLocation, Hide };

  CombatResultPauseLogic() = default;
  CombatResultPauseLogic(Enums::CombatEffectTarget a_targetToPause, DisplayModifications a_displayModification,
                         Enums::CombatResultPriority a_priority)
      : m_targetToPause(a_targetToPause), m_displayModification(a_displayModification), m_priority(a_priority) {}

  bool IsDataValid() const { return m_targetToPause != Enums::CombatEffectTarget::None; }
  void PauseLogic(CombatEffectParticipant& a_participant);

 private:
  Enums::CombatEffectTarget m_targetToPause = Enums::CombatEffectTarget::None;
  DisplayModifications m_displayModification = DisplayModifications::None;
  Enums::CombatResultPriority m_priority = Enums::CombatResultPriority::None;
};

class CombatResultResumeLogic : public Object {
  QORV_TYPE(CombatResultResumeLogic, Object)
 public:
  // Bit flags.
  enum class ResumeActions : int32_t { None, ShowUnit, ResetAttack };

  CombatResultResumeLogic() = default;
  CombatResultResumeLogic(Enums::CombatEffectTarget a_targetToResume, ResumeActions a_resumeActions,
                          Enums::CombatResultPriority a_priority)
      : m_targetToResume(a_targetToResume), m_resumeActions(a_resumeActions), m_priority(a_priority) {}

  bool IsDataValid() const { return m_targetToResume != Enums::CombatEffectTarget::None; }
  void ResumeLogic(CombatEffectParticipant& a_participant);

  static void ResumeUnitLogic(UnitInstance& a_unit, const TargetableInstance* a_source,
                              Enums::CombatResultPriority a_priority, ResumeActions a_actions);
  static constexpr bool ContainsAction(ResumeActions a_data, ResumeActions a_actions) {
    const auto data = static_cast<int32_t>(a_data);
    const auto actions = static_cast<int32_t>(a_actions);
    return data != 0 && (data & actions) == actions;
  }

 private:
  Enums::CombatEffectTarget m_targetToResume = Enums::CombatEffectTarget::None;
  ResumeActions m_resumeActions = ResumeActions::None;
  Enums::CombatResultPriority m_priority = Enums::CombatResultPriority::None;
};

class CombatResultChangeUnitPosition : public Object {
  QORV_TYPE(CombatResultChangeUnitPosition, Object)
 public:
  using ResumeActions = CombatResultResumeLogic::ResumeActions;

  CombatResultChangeUnitPosition() = default;
  CombatResultChangeUnitPosition(Enums::CombatEffectTarget a_teleportTarget, Enums::CombatEffectTarget a_destination,
                                 int32_t a_frameDelay, Enums::CombatResultPriority a_resumePriority,
                                 ResumeActions a_resumeActions)
      : m_teleportTarget(a_teleportTarget),
        m_destination(a_destination),
        m_frameDelay(a_frameDelay),
        m_resumePriority(a_resumePriority),
        m_resumeActions(a_resumeActions) {}

  bool IsDataValid() const {
    return m_teleportTarget != Enums::CombatEffectTarget::None && m_destination != Enums::CombatEffectTarget::None;
  }
  void ExecuteResult(CombatEffectParticipant& a_participant);

 private:
  void MoveUnit(FixedVector3 a_position, UnitInstance& a_unit, TargetableInstance& a_source) const;
  FixedVector3 GetPosition(CombatEffectParticipant& a_participant, UnitInstance& a_unit,
                           const CombatResultTargetData& a_data) const;
  FixedVector3 GetPositionFromData(CombatEffectParticipant& a_participant, UnitInstance& a_unit) const;

  Enums::CombatEffectTarget m_teleportTarget = Enums::CombatEffectTarget::None;
  // If this selects a paired tower, the unit moves to its support building. Otherwise it moves to the target position
  // or to the origin of the effect.
  Enums::CombatEffectTarget m_destination = Enums::CombatEffectTarget::None;
  int32_t m_frameDelay = 0;  // ticks
  // A delayed move must resume the unit with these values, because a separate resume step would release the lock before
  // the move.
  Enums::CombatResultPriority m_resumePriority = Enums::CombatResultPriority::None;
  ResumeActions m_resumeActions = ResumeActions::None;
};

QORV_ENUM(CombatResultPauseLogic::DisplayModifications)
QORV_ENUM(CombatResultResumeLogic::ResumeActions)

}  // namespace qorv
