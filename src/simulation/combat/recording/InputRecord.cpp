/*
 * Implements the common part of all records, which stamps them with the current tick, and the
 * records for unit deaths and the end of the battle. Playback finds units by their stored records
 * in the current game, so a unit that no longer exists is skipped.
 */
#include "simulation/combat/recording/InputRecord.h"

#include <fmt/format.h>

#include "foundation/types/Describe.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/combat/recording/InputRecorder.h"
#include "simulation/game/GameInstance.h"
#include "simulation/units/TargetableInstance.h"

namespace qorv {

QORV_DESCRIBE(InputRecord) {
  type.Namespace("QorvSim.Common");
  type.Add("m_frameNumber", &Self::m_frameNumber).JsonName("F");
  type.Add("m_position", &Self::m_position).JsonName("P");
}
QORV_DESCRIBE(UnitDeathRecord) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(m_unitRecord, m_sourceRecord);
}
QORV_DESCRIBE(EndOfBattleRecord) {
  type.Namespace("QorvSim.Common");
}

// The recorder must already exist in the game, because the tick is read from it.
InputRecord::InputRecord(GameInstance* a_game) : m_frameNumber(a_game->Input->FrameNumber()), Game(a_game) {}

UnitDeathRecord::UnitDeathRecord(GameInstance* a_game, Ref<TargetableInstanceRecordData> a_unit,
                                 Ref<TargetableInstanceRecordData> a_source)
    : InputRecord(a_game), m_unitRecord(std::move(a_unit)), m_sourceRecord(std::move(a_source)) {}

void UnitDeathRecord::Playback() {
  const Ref<TargetableInstance> unit = m_unitRecord ? m_unitRecord->GetInstance(*Game) : nullptr;
  if (!unit || !Game->Input->ActOnDeathNotices) return;
  const Ref<TargetableInstance> source = m_sourceRecord ? m_sourceRecord->GetInstance(*Game) : nullptr;
  // Deals damage equal to the current HP, so the unit's health at this point of the replay does
  // not matter. The source may be null.
  unit->ApplyDamage(source.Get(), unit->HP, nullptr, true);
}
std::string UnitDeathRecord::PrintRecord() const {
  // The side follows from the type of the unit record; whatever is not an attacker record is
  // printed as a defender.
  const bool isAttacker = static_cast<bool>(As<AttackerUnitInstanceRecordData>(m_unitRecord));
  return fmt::format("UnitDeathRecord : Unit ID {} - {} (FrameNumber:{})",
                     m_unitRecord ? m_unitRecord->InstanceID() : 0, isAttacker ? "Attacker" : "Defender",
                     m_frameNumber);
}

void EndOfBattleRecord::Playback() {
  Game->Input->StopPlayback();
  // Leaves no combat time, so that the battle ends along with the playback.
  Game->Combat->RemainingCombatTicks = 0;
}
std::string EndOfBattleRecord::PrintRecord() const {
  return fmt::format("EndOfBattleRecord : End at {}", m_frameNumber);
}

}  // namespace qorv
