// Pausing, moving and resuming a unit. The three work together through the unit's priority lock: a pause takes it for
// the effect's source, only that source can move or resume the unit, and a resume releases it.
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
  // A set of bits.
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
  // A paired tower leads to its support building; anything else to the aimed point or the origin.
  Enums::CombatEffectTarget m_destination = Enums::CombatEffectTarget::None;
  int32_t m_frameDelay = 0;  // in ticks
  // A delayed move has to resume the unit through these: a resume step would release the lock before the move.
  Enums::CombatResultPriority m_resumePriority = Enums::CombatResultPriority::None;
  ResumeActions m_resumeActions = ResumeActions::None;
};

QORV_ENUM(CombatResultPauseLogic::DisplayModifications)
QORV_ENUM(CombatResultResumeLogic::ResumeActions)

}  // namespace qorv
