// Records the inputs of a battle, and plays them back. Also in a live battle an input takes effect at the start of the
// next tick and by the same code, so that a replay has it in the same tick.
#pragma once

#include <cstdint>
#include <deque>

#include "foundation/Ref.h"
#include "foundation/math/FixedValue.h"

namespace qorv {

class GameInstance;
class InputRecord;
class LogSubSystem;

class InputRecorder : public Object {
  QORV_TYPE(InputRecorder, Object)
 public:
  enum class State : int32_t { Stopped, Recording, Playback, PlaybackEndReached };

  static constexpr int32_t c_combatFrameRate = 30;
  static constexpr FixedValue COMBAT_FRAME_RATE{c_combatFrameRate};  // ticks per second
  static constexpr FixedValue COMBAT_FRAME_TIME = FixedValue::ONE / COMBAT_FRAME_RATE;
  static constexpr int32_t c_citizenOffset = 256;
  static constexpr float FramesToSeconds(int32_t a_frames) { return static_cast<float>(a_frames) / 30.0f; }
  static LogSubSystem& SubSys;

  InputRecorder();
  ~InputRecorder() override;

  GameInstance* Game = nullptr;
  bool ActOnDeathNotices = false;  // deaths in a replay come from their records only

  State CurrentState() const { return m_state; }
  bool IsRecording() const { return m_state == State::Recording; }
  bool IsPlayback() const { return m_state == State::Playback; }
  int32_t FrameNumber() const;

  // Ignored unless a battle is being recorded.
  void Record(Ref<InputRecord> a_record);
  // At the start of each tick.
  void Playback();

  // Ids of units, in the order of their making; citizens have their own.
  int32_t GetNextCreatureID() { return m_nextCreatureID++; }
  int32_t GetNextCitizenID() { return c_citizenOffset + m_nextCitizenID++; }
  void ResetUnitIDs() { m_nextCreatureID = m_nextCitizenID = 0; }

 private:
  State m_state = State::Stopped;
  std::deque<Ref<InputRecord>> m_pendingRecords;  // since the last tick
  int32_t m_nextCreatureID = 0;
  int32_t m_nextCitizenID = 0;
};

}  // namespace qorv
