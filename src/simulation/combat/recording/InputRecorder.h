// Records the inputs of a battle and plays them back. In a live battle, inputs also take effect at the start of the
// next tick and through the same code, so that a replay executes them in the same tick.
//
//   recorder.StartRecording(town);  ...  recorder.StopRecording();  // called by CombatManager
//   recorder.SetRecording(record->m_replayData);
//   recorder.PreparePlayback(record, nullptr);  // then start the battle like any other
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
  static InputRecorder* Instance();  // the instance set by LockInstance; may be null
  void LockInstance();

  GameInstance* Game = nullptr;
  bool ActOnDeathNotices = false;  // if true, only death records kill units and destroy buildings in a replay
  // There is no event log, so it cannot be enabled.
  bool LoggingEnabled() const { return false; }
  void SetLoggingEnabled(bool /*a_enabled*/) {}

  State CurrentState() const { return m_state; }
  bool IsRecording() const { return m_state == State::Recording; }
  bool IsPlayback() const { return m_state == State::Playback; }
  int32_t FrameNumber() const;

  // --- Recording ---
  void StartRecording(TownInstance& a_town);
  void StopRecording();
  // Ignored if no battle is being recorded.
  void Record(Ref<InputRecord> a_record);
  void FilterDeathRecords();  // removes all UnitDeathRecords

  // --- Playback ---
  // Loads the recording's town, or a_targetTown, with its defenders, registers the powers of the army, and shows the
  // town for scouting. a_pvpRecord describes the attacker and may be null. Throws std::runtime_error if the recording
  // has no army.
  void PreparePlayback(Ref<BattleRecordPvP> a_pvpRecord, Ref<TownData> a_targetTown);
  void PreparePreviousPlayback() { PreparePlayback(m_previousPvpRecord, nullptr); }
  void StartPlayback();
  // Returns true if a_town is a copy of the player's own town, loaded for the replay of an attack on it.
  bool IsAttackedHome(const TownInstance& a_town) const;
  // Sets ReplayDeathFrame of a building that is added during a replay.
  void SetReplayDeathFrame(BuildingInstance& a_building) const;
  void StopPlayback() { m_state = State::Stopped; }  // called at the end of the recording
  void EndPlayback();
  // Executes the recorded inputs that are due. Called at the start of each tick, in live battles and in replays.
  void Playback();

  // --- Current recording; kept after the battle ---
  BattleRecording* Recording() const;
  void SetRecording(Ref<BattleRecording> a_recording);
  void LoadRecording(Ref<BattleRecording> a_recording) { SetRecording(std::move(a_recording)); }
  // Save and load the recording as a file. a_name must not contain a path. Return false on failure. If the file cannot
  // be read, the current recording is kept; if it contains no recording, the current one becomes null.
  bool SaveRecording(const std::string& a_name) const;
  bool LoadRecording(const std::string& a_name);
  static std::string RecordingFolder();

  int32_t GetArmyIndex(int32_t a_citizenID) const;    // -1 if the army has no such unit
  CitizenData* GetArmyMember(int32_t a_index) const;  // null if out of range
  const Army& GetArmyList() const;

  // --- Unit ids, in order of creation; citizens have a separate range ---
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
  std::deque<Ref<InputRecord>> m_pendingRecords;    // recorded since the last tick
  std::vector<Ref<InputRecord>> m_combinedRecords;  // sorted by tick
  size_t m_playbackPos = 0;
  std::optional<int32_t> m_playbackSeed;  // seed to restore after the replay; empty if there is none
  Ref<BattleRecordPvP> m_previousPvpRecord;
  Ref<TownData> m_attackedHome;  // null if the last replay did not show an attack on the player's town
  int32_t m_nextCreatureID = 0;
  int32_t m_nextCitizenID = 0;
};

}  // namespace qorv
