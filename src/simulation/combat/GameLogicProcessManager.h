// The clock of the simulation: turns the time of each frame into whole ticks, 30 a second, and calls every process once
// per tick, in the order in which they joined. It also rations path searches. GameInstance has one, as Logic.
#pragma once

#include <array>
#include <unordered_map>
#include <vector>

#include "foundation/Ref.h"
#include "foundation/time/DateTime.h"

namespace qorv {

class GameInstance;
class LogSubSystem;
class UnitInstance;

class GameLogicProcessManager : public Object {
  QORV_TYPE(GameLogicProcessManager, Object)
 public:
  class IProcess {
   public:
    virtual ~IProcess() = default;
    virtual void LogicUpdate() = 0;
  };

  static constexpr int32_t MAX_PATHFINDS_PER_FRAME = 5;
  static constexpr int32_t c_elapsedFrameCap = 8;
  static constexpr int32_t c_maxSuspendCatchUpFrames = 6300;  // 210 seconds
  static constexpr int32_t c_ticksPerSecond = 30;
  static LogSubSystem& SubSys;

  GameInstance* Game = nullptr;
  int32_t FrameRateMultiplier = 1;  // 0: paused, 4: fast

  void ResetFrameCount();
  void Update(float a_deltaTime);  // once per frame, with its seconds
  void UpdateFixed();              // one tick
  int32_t FrameNumber() const { return m_frameCount; }
  bool PerformingCatchUp() const { return m_performingCatchUp; }
  void SetPerformingCatchUp(bool a_performs) { m_performingCatchUp = a_performs; }

  // The device sleeps and wakes. A battle catches up in the next frame; elsewhere a long absence has the player's data
  // loaded again.
  void DevicePause();
  void DeviceResume();
  void SimulatePauseTime(int32_t a_seconds);

  // Both count from the next tick on; who is removed is not called any more. Who comes back before that keeps its
  // place. One that rests has its place, but nothing to do until it is woken: walls, before an effect acts on them.
  void AddProcess(InterfaceRef<IProcess> a_process, bool a_rests = false);
  void WakeProcess(const IProcess& a_process);
  void RemoveProcess(const InterfaceRef<IProcess>& a_process);
  void ClearActiveProcesses();

  // Whether the unit may search a path now. a_shouldReserve: else it may in one of the next ticks, which is kept for
  // it.
  bool CanPerformPathfindsThisFrame(const UnitInstance& a_requestor, bool a_shouldReserve);
  void ReleasePathFindReservation(const UnitInstance& a_requestor);

 private:
  using Processes = std::vector<InterfaceRef<IProcess>>;
  struct ActiveProcess {
    InterfaceRef<IProcess> process;
    bool rests = false;
  };
  using ActiveProcesses = std::vector<ActiveProcess>;
  ActiveProcess* FindProcess(const IProcess* a_process);

  void Tick();
  // Ticks of battle that the absence took.
  int32_t MissedTicks(TimeSpan a_absence, int32_t a_limit) const;
  void RequestPathfind(const UnitInstance& a_requestor, bool a_shouldReserve);
  int32_t& ReservationsAt(int32_t a_tick) {
    return m_pathFindReservationCounts[static_cast<size_t>(a_tick) % m_pathFindReservationCounts.size()];
  }

  int32_t m_frameCount = 0;
  // Seconds, and the ticks that were run for them. Whole minutes are taken off both: the sum stays exact for days.
  float m_time = 0;
  int32_t m_ticksForTime = 0;
  bool m_performingCatchUp = false;
  int32_t m_suspendCatchUpFrames = 0;  // run at once in the next frame
  DateTime m_suspendTime;
  bool m_devicePaused = false;
  bool m_forceReconnect = false;
  ActiveProcesses m_activeProcesses;
  ActiveProcesses m_newProcesses;
  Processes m_removedProcesses;
  ActiveProcesses m_cleared;  // in this tick: one of them may still run
  bool m_isTicking = false;
  int32_t m_pathFindsThisFrame = 0;
  // The unit is kept with its tick: one that is made later must not stand at its address, and wait in its place.
  struct Reservation {
    Ref<const Object> unit;
    int32_t tick = 0;
  };
  std::unordered_map<const UnitInstance*, Reservation> m_reservedPathFindFrames;
  std::array<int32_t, 30> m_pathFindReservationCounts{};  // by tick
};

}  // namespace qorv
