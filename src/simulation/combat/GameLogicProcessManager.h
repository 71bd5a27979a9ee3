// Runs the simulation. Converts the time of each frame into whole logic ticks, 30 per second, and calls each process
// once per tick, in the order in which the processes were added. Also limits the number of path searches per tick.
// Accessible as GameInstance::Logic.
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
  int32_t FrameRateMultiplier = 1;  // speed of the simulation; 0: paused

  void ResetFrameCount();
  void Update(float a_deltaTime);  // call once per frame with its duration in seconds
  void UpdateFixed();              // runs one tick
  int32_t FrameNumber() const { return m_frameCount; }
  bool PerformingCatchUp() const { return m_performingCatchUp; }
  void SetPerformingCatchUp(bool a_performs) { m_performingCatchUp = a_performs; }

  // Call these when the device suspends and resumes the program. In a battle, and while the player scouts, the missed
  // ticks run in the next frame. Otherwise, the player's data is reloaded after a long absence.
  void DevicePause();
  void DeviceResume();
  void SimulatePauseTime(int32_t a_seconds);
  // True from the return after a long absence until the reload begins, at the earliest in the next Update().
  bool IsReloadDue() const { return m_forceReconnect; }
  // Returns false while a reload of the player's data would interrupt him: during a battle and its summary, while he
  // edits the town or tests its defence, and while he opens a safe or meteor.
  bool CanReload() const;

  // A process that another process adds runs from the next tick on. Removed processes are not called any more; if they
  // are added again before the next tick, they keep their place in the order. A sleeping process keeps its place too,
  // but is not called until WakeProcess. For example, buildings without a tower sleep until an effect acts on them.
  void AddProcess(InterfaceRef<IProcess> a_process, bool a_isSleeping = false);
  void WakeProcess(const IProcess& a_process);
  void RemoveProcess(const InterfaceRef<IProcess>& a_process);
  void ClearActiveProcesses();

  // Returns true if the unit may search a path in this tick. Otherwise, if a_shouldReserve is true, reserves a search
  // for it in one of the next ticks.
  bool CanPerformPathfindsThisFrame(const UnitInstance& a_requestor, bool a_shouldReserve);
  void ReleasePathFindReservation(const UnitInstance& a_requestor);

 private:
  using Processes = std::vector<InterfaceRef<IProcess>>;
  struct ActiveProcess {
    InterfaceRef<IProcess> process;
    bool isSleeping = false;
  };
  using ActiveProcesses = std::vector<ActiveProcess>;
  ActiveProcess* FindProcess(const IProcess* a_process);

  void Tick();
  // Returns the number of ticks missed during an absence, at most a_limit.
  int32_t MissedTicks(TimeSpan a_absence, int32_t a_limit) const;
  void RequestPathfind(const UnitInstance& a_requestor, bool a_shouldReserve);
  int32_t& ReservationsAt(int32_t a_tick) {
    return m_pathFindReservationCounts[static_cast<size_t>(a_tick) % m_pathFindReservationCounts.size()];
  }

  int32_t m_frameCount = 0;
  // Elapsed seconds, and the ticks that were run for them. Both are reduced by whole minutes, so that the float stays
  // precise.
  float m_time = 0;
  int32_t m_ticksForTime = 0;
  bool m_performingCatchUp = false;
  int32_t m_suspendCatchUpFrames = 0;  // ticks to run in the next frame
  DateTime m_suspendTime;
  bool m_devicePaused = false;
  bool m_forceReconnect = false;  // reload the player as soon as CanReload() returns true
  ActiveProcesses m_activeProcesses;
  ActiveProcesses m_newProcesses;
  Processes m_removedProcesses;
  ActiveProcesses m_cleared;  // removed during this tick; kept alive because one of them may be running
  bool m_isTicking = false;
  int32_t m_pathFindsThisFrame = 0;
  // Holds a reference to the unit, so that no new unit can get the same address and inherit the reservation.
  struct Reservation {
    Ref<const Object> unit;
    int32_t tick = 0;
  };
  std::unordered_map<const UnitInstance*, Reservation> m_reservedPathFindFrames;
  std::array<int32_t, 30> m_pathFindReservationCounts{};  // by tick
};

}  // namespace qorv
