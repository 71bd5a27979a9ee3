// One input of a recorded battle, or one thing that happened in it, with the tick in which it takes effect.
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
  FixedVector3 m_position;  // in the town; zero for what has no place
  GameInstance* Game = nullptr;

  // Also in the live battle, at the start of the next tick. The others take effect by themselves there.
  virtual bool ExecuteWhenRecorded() const { return false; }
  virtual void Playback() = 0;
  virtual std::string PrintRecord() const { return "Record not created"; }

 protected:
  InputRecord() = default;
  explicit InputRecord(GameInstance* a_game);  // of the present tick
};

// A unit that was killed outright. Only enforced when the recorder acts on death notices.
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
  Ref<TargetableInstanceRecordData> m_sourceRecord;  // may be none
};

// Closes every recording. Played back, it ends the replay.
class EndOfBattleRecord final : public InputRecord {
  QORV_TYPE(EndOfBattleRecord, InputRecord)
 public:
  EndOfBattleRecord() = default;
  explicit EndOfBattleRecord(GameInstance* a_game) : InputRecord(a_game) {}

  void Playback() override;
  std::string PrintRecord() const override;
};

}  // namespace qorv
