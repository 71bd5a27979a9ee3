// Records the inputs of a battle, and plays them back. Also in a live battle an input takes effect at the start of the
// next tick and by the same code, so that a replay has it in the same tick.
//
//   recorder.StartRecording(town);  ...  recorder.StopRecording();  // both by the combat
//   recorder.SetRecording(record->m_replayData);
//   recorder.PreparePlayback(record, nullptr);  // then the battle is started as any other
#pragma once

#include <cstdint>
#include <deque>
#include <optional>
#include <string>
#include <vector>

#include "foundation/Ref.h"
#include "foundation/math/FixedValue.h"

namespace qorv {

class BattleRecordPvP;
class BattleRecording;
class BuildingInstance;
class CitizenData;
class GameInstance;
class InputRecord;
class LogSubSystem;
class TownData;
class TownInstance;

class InputRecorder : public Object {
  QORV_TYPE(InputRecorder, Object)
 public:
  enum class State : int32_t { Stopped, Recording, Playback, PlaybackEndReached };
  using BattleRecording = qorv::BattleRecording;
  using Army = std::optional<std::vector<Ref<CitizenData>>>;

  static constexpr int32_t c_combatFrameRate = 30;
  static constexpr FixedValue COMBAT_FRAME_RATE{c_combatFrameRate};  // ticks per second
  static constexpr FixedValue COMBAT_FRAME_TIME = FixedValue::ONE / COMBAT_FRAME_RATE;
  static constexpr int32_t c_citizenOffset = 256;
  static constexpr float FramesToSeconds(int32_t a_frames) { return static_cast<float>(a_frames) / 30.0f; }
  static LogSubSystem& SubSys;

  InputRecorder();
  ~InputRecorder() override;
  static InputRecorder* Instance();  // the locked one; may be none
  void LockInstance();

  GameInstance* Game = nullptr;
  bool ActOnDeathNotices = false;  // deaths in a replay come from their records only
  // The log of events is an editor's tool. Here it cannot be switched on.
  bool LoggingEnabled() const { return false; }
  void SetLoggingEnabled(bool /*a_enabled*/) {}

  State CurrentState() const { return m_state; }
  bool IsRecording() const { return m_state == State::Recording; }
  bool IsPlayback() const { return m_state == State::Playback; }
  int32_t FrameNumber() const;

  // --- Recording ---
  void StartRecording(TownInstance& a_town);
  void StopRecording();
  // Ignored unless a battle is being recorded.
  void Record(Ref<InputRecord> a_record);
  void FilterDeathRecords();  // those of units

  // --- Playing back ---
  // Loads the recording's town, or the given one, with its defenders and powers, and shows it for scouting. The record
  // names the attacker; it may be none. Throws for a recording without an army.
  void PreparePlayback(Ref<BattleRecordPvP> a_pvpRecord, Ref<TownData> a_targetTown);
  void PreparePreviousPlayback() { PreparePlayback(m_previousPvpRecord, nullptr); }
  void StartPlayback();
  // Buildings that join the battle have fallen in their own ticks, too.
  void TellWhenItFell(BuildingInstance& a_building) const;
  void StopPlayback() { m_state = State::Stopped; }  // at the end of the recording
  void EndPlayback();
  // At the start of each tick, live or not.
  void Playback();

  // --- The recording that is made or played; stays after the battle ---
  BattleRecording* Recording() const;
  void SetRecording(Ref<BattleRecording> a_recording);
  void LoadRecording(Ref<BattleRecording> a_recording) { SetRecording(std::move(a_recording)); }
  // Files of that name, which must be a plain one. False when it could not be done. One that cannot be found leaves the
  // recording that is held; one that holds none leaves none.
  bool SaveRecording(const std::string& a_name) const;
  bool LoadRecording(const std::string& a_name);
  static std::string RecordingFolder();

  int32_t GetArmyIndex(int32_t a_citizenID) const;    // -1: not in it
  CitizenData* GetArmyMember(int32_t a_index) const;  // none outside of it
  const Army& GetArmyList() const;

  // --- Ids of units, in the order of their making; citizens have their own ---
  int32_t GetNextCreatureID() { return m_nextCreatureID++; }
  int32_t GetNextCitizenID() { return c_citizenOffset + m_nextCitizenID++; }
  void ResetUnitIDs() { m_nextCreatureID = m_nextCitizenID = 0; }

 private:
  void PlaceStartingUnits();
  void PlayPending();
  void PlayDue();
  void CombineRecords();
  Ref<TownData> ReadTown() const;
  void SetUpTown(TownData& a_town);

  Ref<BattleRecording> m_record;
  State m_state = State::Stopped;
  std::deque<Ref<InputRecord>> m_pendingRecords;    // since the last tick
  std::vector<Ref<InputRecord>> m_combinedRecords;  // by tick
  size_t m_playbackPos = 0;
  std::optional<int32_t> m_playbackSeed;  // in force before the replay; none without one
  Ref<BattleRecordPvP> m_previousPvpRecord;
  int32_t m_nextCreatureID = 0;
  int32_t m_nextCitizenID = 0;
};

}  // namespace qorv
