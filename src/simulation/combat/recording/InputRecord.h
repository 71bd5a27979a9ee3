// An input or event of a recorded battle, with the tick in which it takes effect.
#pragma once

#include <string>

#include "foundation/math/FixedVectors.h"
#include "simulation/units/TargetableInstanceRecordData.h"

namespace qorv {

class GameInstance;

class InputRecord : public Object {
  QORV_TYPE(InputRecord, Object)
 public:
  int32_t m_frameNumber = 0;
  FixedVector3 m_position;  // position in the town; zero if there is none
  GameInstance* Game = nullptr;

  // True if the record must also be executed in the live battle, at the start of the next tick. Other records describe
  // something that has already happened there.
  virtual bool ExecuteWhenRecorded() const { return false; }
  virtual void Playback() = 0;
  virtual std::string PrintRecord() const { return "Record not created"; }

 protected:
  InputRecord() = default;
  explicit InputRecord(GameInstance* a_game);  // uses the current tick
};

// Records that a unit was killed by ForceDeath. Playback only kills it if InputRecorder::ActOnDeathNotices is set.
class UnitDeathRecord : public InputRecord {
  QORV_TYPE(UnitDeathRecord, InputRecord)
 public:
  UnitDeathRecord() = default;
  UnitDeathRecord(GameInstance* a_game, Ref<TargetableInstanceRecordData> a_unit,
                  Ref<TargetableInstanceRecordData> a_source);

  void Playback() override;
  std::string PrintRecord() const override;

 private:
  Ref<TargetableInstanceRecordData> m_unitRecord;
  Ref<TargetableInstanceRecordData> m_sourceRecord;  // may be null
};

// The last record of each recording. Playing it back ends the replay.
class EndOfBattleRecord final : public InputRecord {
  QORV_TYPE(EndOfBattleRecord, InputRecord)
 public:
  EndOfBattleRecord() = default;
  explicit EndOfBattleRecord(GameInstance* a_game) : InputRecord(a_game) {}

  void Playback() override;
  std::string PrintRecord() const override;
};

}  // namespace qorv
